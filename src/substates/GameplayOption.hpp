#pragma once

#include "core/Class.hpp"

namespace objects {
class Alphabet;
}

namespace substates {

// A row of the gameplay changers. Its value lives in the preferences alone.
class GameplayOption : public Object {
public:
    GameplayOption();
    ~GameplayOption() override;

    void construct(const std::string& name = "", const std::string& variable = "", const Maybe<std::string>& type = {},
                   const Value& defaultValue = {}, const List<std::string>& options = List<std::string>(Null()));
    void destroy() override;

    Value getValue() const;
    void setValue(const Value& value) const;
    void change() const;
    void setChild(const Ref<objects::Alphabet>& widget);
    Value get_text() const;
    std::string set_text(const Maybe<std::string>& value);
    std::string get_type(); // "bool", "int", "float", "percent" or "string"
    bool isNumber();

    Ref<objects::Alphabet> child; // shows the value
    Function onChange;
    std::string type = "bool";
    double scrollSpeed = 50; // units a second while a key is held
    std::string variable;    // the key in the preferences
    Value defaultValue;
    int curOption = 0; // the place of the value in `options`
    List<std::string> options{Null()};
    Value changeValue = 1; // by one press
    Value minValue, maxValue;
    int decimals = 1;
    std::string displayFormat = "%v"; // %v is the value, %d the default
    std::string name = "Unknown";
};

} // namespace substates
