#pragma once

#include "interpreter/Names.hpp"

#include <string>

namespace interpreter {

// One script: its code, run once or in several pieces, and all it knows by name. Errors leave it as ScriptError.
class Script {
public:
    explicit Script(std::string name); // for errors, most often its file
    ~Script() { destroy(); }
    Script(const Script&) = delete;

    // The names of the base library that aren't classes, such as trace.
    void preset();
    // The value is an explicit return's or the last expression's.
    Value run(const std::string& code);
    bool exists(std::string_view name) const { return names->find(name); }
    Value get(std::string_view name) const;
    void set(std::string_view name, const Value& value);
    Value call(std::string_view name, Arguments arguments = {});
    // Its fields are what names mean that the script doesn't know otherwise.
    void setSpecialObject(const Value& object, bool withFunctions = true, std::vector<std::string> exclusions = {});
    // From now on its functions do nothing. One that runs comes to its end first.
    void destroy();

private:
    std::string name;
    Ref<Names> names = new Names;
};

} // namespace interpreter
