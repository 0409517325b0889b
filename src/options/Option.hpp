#pragma once

#include "core/Class.hpp"

namespace objects {
class Alphabet;
}

namespace options {

// A row in a list of options: the kind of its value, its range, and how it is shown. The value itself lies elsewhere.
class Option : public Object {
public:
    Option();
    ~Option() override;

    // Bound to the preference of that name.
    void construct(const std::string& name = "", const Maybe<std::string>& description = {},
                   const std::string& variable = "", const Maybe<std::string>& type = {},
                   const List<std::string>& options = List<std::string>(Null()));
    void destroy() override;

    void change() const;
    Value get_text() const;
    std::string set_text(const Maybe<std::string>& value);
    static const char* kindOf(const std::string& type); // of the names that files use
    virtual std::string get_type();                     // "bool", "int", "float", "percent", "string" or "keybind"
    bool isNumber();

    static const char* device(); // the half of a key pair that is in use: "keyboard" or "gamepad"

    Ref<objects::Alphabet> child; // shows the value
    Function onChange;
    std::string type = "bool";
    double scrollSpeed = 50; // units a second while a key is held
    std::string variable;
    Value defaultValue;
    int curOption = 0; // the place of the value in `options`
    MaybeList<std::string> options;
    Value changeValue = 1; // by one press
    Value minValue, maxValue;
    int decimals = 1;
    std::string displayFormat = "%v"; // %v is the value, %d the default
    std::string description, name = "Unknown";
    Ref<Record> defaultKeys, keys; // `keyboard` and `gamepad`, by their names
    Function getValue, setValue;

protected:
    void describe(const std::string& label, const std::string& key, const std::string& kind,
                  const List<std::string>& choices, const Value& standard);
    void settle(); // where there is no value yet, it becomes the default
};

} // namespace options
