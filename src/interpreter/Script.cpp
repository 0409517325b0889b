#include "interpreter/Script.hpp"

#include "interpreter/Compiler.hpp"
#include "interpreter/Machine.hpp"
#include "interpreter/Parser.hpp"

namespace interpreter {

Script::Script(std::string name)
    : name(std::move(name)) {}

void Script::preset() {
    set("trace", Function([](const Value& text) {
            std::fprintf(stderr, "%s: %s\n", Machine::get().place().c_str(), text.toString().c_str());
        }));
}

Value Script::run(const std::string& code) {
    if (names->ended) return {};
    const Source source{name, code};
    const Ref<Code> compiled = Compiler(source, names).program(Parser(source).parse());
    return Machine::get().call(new Closure(compiled), {});
}

Value Script::get(std::string_view name) const {
    const Variable* known = names->find(name);
    return known ? known->value : Value();
}

void Script::set(std::string_view name, const Value& value) {
    if (Parser::isReserved(name)) throw Error("A script's variable can't be called " + std::string(name));
    if (!names->ended) names->define(name, value);
}

Value Script::call(std::string_view name, Arguments arguments) { return get(name).invoke(arguments); }

void Script::setSpecialObject(const Value& object, bool withFunctions, std::vector<std::string> exclusions) {
    names->setSpecial(object, withFunctions, std::move(exclusions));
}

void Script::destroy() {
    if (!names->ended) Machine::get().end(names);
}

} // namespace interpreter
