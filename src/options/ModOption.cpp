/*
 * Turns an entry of a mod's settings into an option that reads and writes the mod's save through
 * getValue and setValue. construct checks the entry, throws an Error if it can't be used, and then
 * takes one of two ways. A key binding keeps a record with one half for the keyboard and one for
 * gamepads, anything else a single value. Texts that stand for a switch or a number are converted
 * first by typed.
 */
#include "options/ModOption.hpp"

#include "core/TextTools.hpp"

#include <cstdlib>

namespace options {

namespace {
// A field that is null gives `otherwise`, but an empty text stays empty.
std::string textOf(const Value& entry, const char* name, const std::string& otherwise) {
    const Value text = entry.get(name);
    return text.isNull() ? otherwise : text.toString();
}

List<std::string> choicesOf(const Value& entry) {
    const Value choices = entry.get("options");
    // A null list, not an empty one, tells construct that there were no choices.
    if (choices.kind() != Kind::List) return List<std::string>(Null());
    List<std::string> texts;
    for (const Value& choice : choices.to<List<Value>>()) texts.push(choice.toString());
    return texts;
}
} // namespace

void ModOption::construct(const Value& entry, const Map<Value>& save) {
    if (entry.kind() != Kind::Record) throw Error("a setting must be an object, not " + entry.toString());
    const std::string key = textOf(entry, "save", "");
    if (key.empty()) throw Error("a setting has no \"save\"");
    // Has to be set before get_type is asked for the kind, on which the rest depends.
    type = textOf(entry, "type", "bool");
    const std::string kind = get_type();
    const auto choices = choicesOf(entry);
    if (kind == "string" && !choices) throw Error("the setting \"" + key + "\" has no list of \"options\"");
    describe(textOf(entry, "name", key), key, kind, choices, {});
    description = textOf(entry, "description", "No description provided.");
    kind == "keybind" ? bindKeys(entry, save) : bindValue(entry, save);
}

Value ModOption::typed(const Value& entry, const Value& value) {
    const std::string kind = kindOf(textOf(entry, "type", "bool")), text = toLower(trim(value.toString()));
    // What isn't text passes unchanged, and so do the kinds that are kept as text.
    if (!value.isString() || kind == "string" || kind == "keybind") return value;
    // " True " becomes true, while "yes" stays a text, which bindValue then finds unfit.
    if (kind == "bool") return text == "true" || text == "false" ? Value(text == "true") : value;
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    // Something was left behind the number: "4" is converted, "4px" is not.
    if (text.empty() || *end) return value;
    return kind == "int" ? Value(toInt(number)) : Value(number);
}

void ModOption::bindKeys(const Value& entry, const Map<Value>& save) {
    const Value stored = save.get(variable);
    if (stored.kind() == Kind::Record) keys = stored.to<Ref<Record>>();
    for (const char* half : {"keyboard", "gamepad"}) {
        defaultKeys->set(half, textOf(entry, half, "NONE"));
        // A record from the save keeps its keys; the defaults fill `keys` only if there was none.
        if (stored.kind() != Kind::Record) keys->set(half, defaultKeys->get(half));
    }
    // Has to come after the loop, which would put the default in its place.
    if (stored.isString()) keys->set("keyboard", stored); // a key's name alone will do
    save.set(variable, keys);
    // The device is asked for at each call, so the option follows a change between keyboard and
    // gamepad.
    getValue = [keys = keys] { return keys->get(device()).or_(Value("NONE")); };
    setValue = [keys = keys](const Value& name) { keys->set(device(), name); };
}

void ModOption::bindValue(const Value& entry, const Map<Value>& save) {
    // Whole and broken numbers are different kinds but may stand in for each other.
    const auto fits = [this](const Value& value) {
        return value.kind() == defaultValue.kind() || (value.isNumber() && defaultValue.isNumber());
    };
    const Value standard = typed(entry, entry.get("value"));
    // A default such as 4 is taken as "4" here. For other types, one that doesn't fit is dropped.
    if (type == "string" && !standard.isNull()) defaultValue = standard.toString();
    else if (fits(standard)) defaultValue = standard;
    if (!entry.get("format").isNull()) displayFormat = entry.get("format").toString();
    if (entry.get("min").isNumber()) minValue = entry.get("min");
    if (entry.get("max").isNumber()) maxValue = entry.get("max");
    if (entry.get("step").isNumber()) changeValue = entry.get("step");
    if (entry.has("scroll")) scrollSpeed = entry.get("scroll").to<double>();
    // 20 becomes 15 and -1 becomes 0.
    if (entry.has("decimals")) decimals = std::clamp(entry.get("decimals").to<int>(), 0, 15);

    getValue = [save, key = variable] { return save.get(key); };
    setValue = [save, key = variable](const Value& value) { save.set(key, value); };
    setValue(typed(entry, getValue()));
    // A value of the wrong kind counts as none. settle comes last, when default, limits and both
    // functions are in place.
    if (!fits(getValue())) setValue(Value());
    settle();
}

} // namespace options

CLASS(options::ModOption, "options.ModOption", options::Option) {}
