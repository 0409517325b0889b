#pragma once

#include "core/Class.hpp"
#include "interpreter/Script.hpp"

class SScriptException : public Object {
public:
    void construct(const std::string& text = "") { message = text; }
    std::string toString() const override { return message; }

    std::string message; // the place and what happened; the functions it went through follow line by line
};

class ScriptCallResult : public Object {
public:
    bool succeeded = false;
    Value returnValue;
    List<Ref<SScriptException>> exceptions;
    std::string calledFunction;
};

namespace tea {

// A script as the game's hosts know it: errors become results.
class SScript : public Object {
public:
    // Without a file at the path, that text is the code.
    void construct(const std::string& path = "", Or<bool, true> preset = {}, Or<bool, true> start = {});
    virtual void preset();
    void execute();
    void doString(const std::string& code);
    void destroy() override;

    bool exists(const std::string& name) const;
    bool hasFunction(const std::string& name) const;
    void set(const std::string& name, const Value& value);
    Ref<ScriptCallResult> call(const std::string& name, const List<Value>& arguments = Null());
    void setSpecialObject(const Value& object, Or<bool, true> includeFunctions = {},
                          const List<std::string>& exclusions = Null());

    std::string scriptFile;
    Value returnValue;
    Ref<SScriptException> parsingException;
    static inline Map<Value>& globalVariables = interpreter::Names::shared;

private:
    std::string text;
    std::unique_ptr<interpreter::Script> script;
};

} // namespace tea
