/*
 * Puts a script behind an object whose host reads results instead of catching exceptions. Code
 * reaches it from a file or as plain text and goes through doString(), which leaves either
 * returnValue or parsingException filled; call() reports the same way in a result object of its
 * own. After destroy() the script pointer is null, and the methods that use it check for that
 * first.
 */
#include "interpreter/SScript.hpp"

#include "core/Files.hpp"

namespace tea {

void SScript::construct(const std::string& path, Or<bool, true> withPreset, Or<bool, true> start) {
    const auto file = files::findInside(path);
    const auto code = file ? files::read(*file) : file;
    if (code) scriptFile = path;
    text = code.value_or(path);
    script = std::make_unique<interpreter::Script>(scriptFile);
    // The preset comes before the code runs, since the code may already use its names.
    if (withPreset) preset();
    if (start) execute();
}

void SScript::preset() {
    if (script) script->preset();
}

void SScript::execute() { doString(text); }

void SScript::doString(const std::string& code) {
    // Kept so that a later execute() repeats the code that was given last.
    text = code;
    // Both results are cleared first, so a failed run shows no value from the run before, and a
    // good one no old exception.
    returnValue = {};
    parsingException = nullptr;
    try {
        if (script) returnValue = script->run(code);
    } catch (const Error& error) { parsingException = make<SScriptException>(error.message); }
}

void SScript::destroy() { script = nullptr; }

bool SScript::exists(const std::string& name) const { return script && script->exists(name); }

bool SScript::hasFunction(const std::string& name) const {
    return script && script->get(name).kind() == Kind::Function;
}

void SScript::set(const std::string& name, const Value& value) {
    if (script) script->set(name, value);
}

Ref<ScriptCallResult> SScript::call(const std::string& name, const List<Value>& arguments) {
    const auto result = make<ScriptCallResult>();
    result->calledFunction = name;
    try {
        // This also catches a destroyed script, for which exists() is false, so the script pointer
        // is valid on the next line.
        if (!exists(name)) throw Error("There is no function " + name);
        result->returnValue = script->call(name, arguments ? Arguments(arguments.data->items) : Arguments());
        result->succeeded = true;
    } catch (const Error& error) { result->exceptions.push(make<SScriptException>(error.message)); }
    return result;
}

void SScript::setSpecialObject(const Value& object, Or<bool, true> includeFunctions,
                               const List<std::string>& exclusions) {
    std::vector<std::string> names;
    if (exclusions)
        for (const std::string& name : exclusions) names.push_back(name);
    if (script) script->setSpecialObject(object, includeFunctions, std::move(names));
}

} // namespace tea

CLASS(SScriptException, "SScriptException", Object) { MEMBERS(message); }
CLASS(ScriptCallResult, "ScriptCallResult", Object) { MEMBERS(succeeded, returnValue, exceptions, calledFunction); }
CLASS(tea::SScript, "tea.SScript", Object) {
    MEMBERS(scriptFile, returnValue, parsingException, preset, execute, doString, exists, set, call, setSpecialObject);
    STATICS(globalVariables);
}
