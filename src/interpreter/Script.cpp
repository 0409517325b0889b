/*
 * Takes source text through parser and compiler and runs the outcome as a closure. Every run
 * compiles against the same Names object, which is also what get(), set() and call() work on, so
 * the host and all pieces of a script share one set of variables. Once those names have ended,
 * run() gives null and set() changes nothing.
 */
#include "interpreter/Script.hpp"

#include "core/Trace.hpp"
#include "interpreter/Compiler.hpp"
#include "interpreter/Enums.hpp"
#include "interpreter/Execution.hpp"
#include "interpreter/Parser.hpp"

namespace interpreter {

Script::Script(std::string name)
    : name(std::move(name)) {}

namespace {
// Joins its arguments to one line, so that trace(1, 2) shows "1, 2", and adds the place the
// execution has reached.
class Trace : public FunctionData {
    Value call(Arguments arguments) override {
        std::string text;
        for (const Value& part : arguments) text += (text.empty() ? "" : ", ") + part.toString();
        trace(text, Execution::get().place());
        return {};
    }
};
} // namespace

void Script::preset() {
    set("trace", Ref<FunctionData>(new Trace));
    set("ValueType", &valueTypes());
    // Each constant also gets a variable of its own, so scripts can leave out the "ValueType."
    // before it.
    for (const Member& one : valueTypes().statics()) set(one.name, one.constant);
}

Value Script::run(const std::string& code) {
    if (names->ended) return {};
    const Source source{name, code};
    // The tree's names point into source.text, so `source` has to live until the compiler is done.
    const Ref<Code> compiled = Compiler(source, names).program(Parser(source).parse());
    return Execution::get().call(new Closure(compiled), {});
}

Value Script::get(std::string_view name) const {
    // An unknown name gives null, just like a variable that holds null; exists() tells them apart.
    const Variable* known = names->find(name);
    return known ? *known->at : Value();
}

void Script::set(std::string_view name, const Value& value) {
    if (Parser::isReserved(name)) throw Error("A script's variable can't be called " + std::string(name));
    if (!names->ended) names->define(name, value);
}

Value Script::call(std::string_view name, Arguments arguments) {
    const Value function = get(name);
    if (const auto own = function.to<Ref<FunctionData>>().as<Closure>()) return Execution::get().call(own, arguments);
    return function.invoke(arguments);
}

void Script::setSpecialObject(const Value& object, bool withFunctions, std::vector<std::string> exclusions) {
    names->setSpecial(object, withFunctions, std::move(exclusions));
}

void Script::destroy() {
    // The check lets destroy() be called repeatedly, as the destructor calls it again.
    if (!names->ended) Execution::get().end(names);
}

} // namespace interpreter
