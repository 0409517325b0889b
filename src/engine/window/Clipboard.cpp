/*
 * Passes text to and from the machine's clipboard, and turns empty text into null so that callers
 * have one case to check.
 */
#include "engine/window/Clipboard.hpp"

#include "platform/Machine.hpp"

Maybe<std::string> Clipboard::get_text() {
    const std::string text = platform::Machine::current().clipboard();
    return text.empty() ? Maybe<std::string>() : text;
}

std::string Clipboard::set_text(const std::string& value) {
    platform::Machine::current().setClipboard(value);
    return value;
}

CLASS(Clipboard, "lime.system.Clipboard") { STATICS(text); }
