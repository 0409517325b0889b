/*
 * Ends the process, reports memory, and lets the command line override window attributes. For the
 * last, each stored argument is split into name and value, both are converted by the helpers, and
 * the result replaces an entry that the attributes or their context already have. The arguments
 * must therefore be stored before the attributes are parsed.
 */
#include "engine/window/System.hpp"

#include "core/TextTools.hpp"
#include "engine/values/FlxSave.hpp"
#include "platform/Gpu.hpp"
#include "platform/Machine.hpp"

namespace {
// "allow-high-dpi" as "allowHighDPI", and the two that are called otherwise.
std::string attributeName(const std::string& dashed) {
    if (dashed == "depth-buffer") return "depth";
    if (dashed == "stencil-buffer") return "stencil";
    if (dashed == "allow-high-dpi") return "allowHighDPI";
    std::string name;
    // The first word stays as it is and the others get a capital: "always-on-top" becomes
    // "alwaysOnTop".
    for (const std::string_view word : split(dashed, "-"))
        name += name.empty() ? std::string(word) : toUpper(word.substr(0, 1)) + std::string(word.substr(1));
    return name;
}

Value attributeValue(std::string_view text) {
    // Quotes go first, so a quoted true still becomes a boolean and a quoted 5 a number.
    if (text.size() >= 2 && (text[0] == '"' || text[0] == '\'') && text.back() == text[0])
        text = text.substr(1, text.size() - 2);
    if (text == "true" || text == "false") return text == "true";
    // Digits, dots and minus signs only: "-1.5" is a number, while "1e5" stays a text because of
    // its letter.
    const bool isNumber = !text.empty() && text.find_first_not_of("-.0123456789") == std::string_view::npos;
    return isNumber ? Value(std::strtod(std::string(text).c_str(), nullptr)) : Value(text);
}
} // namespace

void System::exit(int code) {
    // Must come before _Exit, which runs no exit handlers that could still write the saves.
    FlxSave::flushAll();
    std::_Exit(code); // no destructors: other threads still play and draw
}

double System::get_totalMemory() { return double(platform::Machine::memory()); }

void System::gc() {
    if (const auto gpu = platform::Gpu::current()) gpu->trim();
}

void System::__parseArguments(const Ref<Record>& attributes) {
    constexpr std::string_view prefix = "--window-";
    const auto context = attributes->get("context").to<Ref<Record>>();
    for (const std::string& argument : arguments) {
        // The first equals sign divides, so a value may contain more of them.
        const size_t equals = argument.find('=');
        if (!argument.starts_with(prefix) || equals == std::string::npos) continue;
        const std::string name = attributeName(argument.substr(prefix.size(), equals - prefix.size()));
        const Value value = attributeValue(std::string_view(argument).substr(equals + 1));
        // The window's own attributes come before those of the context, and a name that neither
        // has is ignored.
        if (attributes->has(name)) attributes->set(name, value);
        else if (context && context->has(name)) context->set(name, value);
    }
}

CLASS(System, "lime.system.System") { STATICS(exit, totalMemory, gc, __parseArguments, __registerEntryPoint); }
