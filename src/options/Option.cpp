/*
 * Ties a row of an options list to one preference, so that the list can read, change and show it
 * without knowing where it is stored. Construction first fills in kind, range and default, then
 * installs the two accessor functions, and last writes the default where the preference has no
 * value yet. The kind decides how the value is reached: key bindings go through the half for the
 * device in use, other kinds straight to the preference.
 */
#include "options/Option.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "core/TextTools.hpp"
#include "objects/Alphabet.hpp"

namespace options {

using backend::ClientPrefs;

namespace {
// Used when a preference has no default of its own. A kind without a standard here gives null,
// which describe() replaces with "" for key bindings.
Value standardFor(const std::string& type, const List<std::string>& choices) {
    if (type == "bool") return false;
    if (type == "int" || type == "float") return 0;
    if (type == "percent") return 1;
    if (type == "string") return choices ? choices[0] : "";
    return {};
}

Ref<Record> noKeys() { return new Record{{"keyboard", "NONE"}, {"gamepad", "NONE"}}; }
} // namespace

Option::Option() = default;
Option::~Option() = default;

void Option::construct(const std::string& label, const Maybe<std::string>& text, const std::string& key,
                       const Maybe<std::string>& kind, const List<std::string>& choices) {
    description = text.value_or("");
    // A choice goes back to the first one, whatever the preference begins with.
    const bool isChoice = kind && *kind == "string" && !choices.empty();
    describe(label, key, kind.value_or("bool"), choices, isChoice ? Value() : Value(ClientPrefs::defaultData).get(key));

    // The functions are stored in the option itself, so a strong reference in them would keep it
    // alive for good.
    const auto self = Weak(this);
    getValue = [self] {
        // The device is looked up at each call, so the same option yields another key once the
        // player picks up a gamepad.
        const Value value = Value(ClientPrefs::data).get(self->variable);
        return self->get_type() == "keybind" ? value.get(device()) : value;
    };
    setValue = [self](const Value& value) {
        const Value preferences = ClientPrefs::data;
        if (self->get_type() == "keybind") preferences.get(self->variable).set(device(), value);
        else preferences.set(self->variable, value);
    };
    settle();
}

void Option::describe(const std::string& label, const std::string& key, const std::string& kind,
                      const List<std::string>& choices, const Value& standard) {
    name = label;
    variable = key;
    type = kind;
    options = choices;
    defaultValue = standard.isNull() ? standardFor(kind, choices) : standard;
    // Percentages are stored as fractions: a step of 0.01 is one percent on the screen, which
    // needs two decimals.
    if (kind == "percent") {
        displayFormat = "%v%";
        changeValue = 0.01;
        minValue = 0;
        maxValue = 1;
        scrollSpeed = 0.5;
        decimals = 2;
    } else if (kind == "keybind") {
        defaultValue = "";
        // Two separate records, so that a key set in one doesn't appear in the other.
        defaultKeys = noKeys();
        keys = noKeys();
    }
}

void Option::settle() {
    if (getValue().isNull()) setValue(defaultValue);
    // A value that isn't among the choices has index -1 and counts as place 0. The stored value
    // stays as it is until the player chooses.
    if (type == "string") curOption = std::max(0, options.indexOf(getValue().toString()));
}

void Option::destroy() {
    child = nullptr;
    onChange = {};
}

void Option::change() const {
    if (onChange) onChange();
}

Value Option::get_text() const { return child ? Value(*child->text) : Value(); }

std::string Option::set_text(const Maybe<std::string>& value) {
    if (child) child->set_text(value.value_or(""));
    return value.value_or("");
}

// Case and outer spaces don't matter, so " Integer" gives "int". An unknown name counts as a
// switch.
const char* Option::kindOf(const std::string& type) {
    static const std::map<std::string, const char*, std::less<>> kinds = {
        {"int", "int"},       {"integer", "int"}, {"float", "float"}, {"fl", "float"},        {"percent", "percent"},
        {"string", "string"}, {"str", "string"},  {"key", "keybind"}, {"keybind", "keybind"},
    };
    const auto kind = kinds.find(toLower(trim(type)));
    return kind == kinds.end() ? "bool" : kind->second;
}

// Also writes the uniform name back into the field, so a kind that was set as "fl" reads "float"
// from then on.
std::string Option::get_type() { return type = kindOf(type); }

bool Option::isNumber() {
    const std::string kind = get_type();
    return kind == "int" || kind == "float" || kind == "percent";
}

const char* Option::device() { return backend::Controls::instance->controllerMode ? "gamepad" : "keyboard"; }

} // namespace options

CLASS(options::Option, "options.Option", Object) {
    MEMBERS(child, text, onChange, type, scrollSpeed, variable, defaultValue, curOption, options, changeValue, minValue,
            maxValue, decimals, displayFormat, description, name, defaultKeys, keys, getValue, setValue, change);
}
