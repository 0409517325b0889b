#include "substates/GameplayOption.hpp"

#include "backend/ClientPrefs.hpp"
#include "core/TextTools.hpp"
#include "objects/Alphabet.hpp"

namespace substates {

namespace {
Value standardFor(const std::string& type, const List<std::string>& options) {
    if (type == "bool") return false;
    if (type == "int" || type == "float") return 0;
    if (type == "percent") return 1;
    if (type == "string") return options ? options[0] : "";
    return {};
}
} // namespace

GameplayOption::GameplayOption() = default;
GameplayOption::~GameplayOption() = default;

void GameplayOption::construct(const std::string& label, const std::string& key, const Maybe<std::string>& kind,
                               const Value& standard, const List<std::string>& choices) {
    name = label;
    variable = key;
    type = kind.value_or("bool");
    options = choices;
    defaultValue = standard.isNull() ? standardFor(type, options) : standard;
    if (getValue().isNull()) setValue(defaultValue);

    if (type == "percent") {
        displayFormat = "%v%";
        changeValue = 0.01;
        minValue = 0;
        maxValue = 1;
        scrollSpeed = 0.5;
        decimals = 2;
    } else if (type == "string" && options) curOption = std::max(0, options.indexOf(getValue().toString()));
}

void GameplayOption::destroy() {
    child = nullptr;
    onChange = {};
}

Value GameplayOption::getValue() const { return backend::ClientPrefs::data->gameplaySettings.get(variable); }

void GameplayOption::setValue(const Value& value) const {
    backend::ClientPrefs::data->gameplaySettings.set(variable, value);
}

void GameplayOption::change() const {
    if (onChange) onChange();
}

void GameplayOption::setChild(const Ref<objects::Alphabet>& widget) { child = widget; }

Value GameplayOption::get_text() const { return child ? Value(*child->text) : Value(); }

std::string GameplayOption::set_text(const Maybe<std::string>& value) {
    if (child) child->set_text(value.value_or(""));
    return value.value_or("");
}

std::string GameplayOption::get_type() {
    const std::string word = toLower(trim(type));
    const bool known = word == "int" || word == "float" || word == "percent" || word == "string";
    return type = known ? word : word == "fl" ? "float" : word == "integer" ? "int" : word == "str" ? "string" : "bool";
}

bool GameplayOption::isNumber() {
    const std::string kind = get_type();
    return kind != "bool" && kind != "string";
}

} // namespace substates

CLASS(substates::GameplayOption, "substates.GameplayOption", Object) {
    MEMBERS(child, text, onChange, type, scrollSpeed, variable, defaultValue, curOption, options, changeValue, minValue,
            maxValue, decimals, displayFormat, name, change, getValue, setValue, setChild);
}
