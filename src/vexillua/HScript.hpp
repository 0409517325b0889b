#pragma once

#include "interpreter/SScript.hpp"
#include "vexillua/Callbacks.hpp"

namespace vexillua {

class BriskoLua;

// A running script in the Haxe syntax: a file that the song started, or code that a Lua script brought along.
class HScript : public tea::SScript {
public:
    // The parent is a Lua script, or anything with `scriptName` and `modFolder`. Where there is no such file, its name
    // is the code. The fields of `varsToBring` become variables.
    void construct(const Value& parent = {}, const std::string& file = "", const Value& varsToBring = {});
    void preset() override;
    void destroy() override;

    // Calls a function. This one tells of what goes wrong and then returns null; the other leaves that to the caller.
    Ref<ScriptCallResult> executeCode(const Maybe<std::string>& function = {},
                                      const List<Value>& arguments = List<Value>(Null()));
    Ref<ScriptCallResult> executeFunction(const Maybe<std::string>& function = {},
                                          const List<Value>& arguments = List<Value>(Null()));

    Maybe<std::string> modFolder;
    Weak<BriskoLua> parentLua;
    Maybe<std::string> origin; // the name in errors: its file, else that of the Lua script; null once it has ended
    Value varsToBring;

    // What Lua scripts call to use code in the Haxe syntax, each with a script of its own.
    static Callbacks implement();
    static void initHaxeModule(const Ref<BriskoLua>& parent);
    static Ref<HScript> initHaxeModuleCode(const Ref<BriskoLua>& parent, const std::string& code,
                                           const Value& varsToBring = {});

    // A line on the screen where there is a song, else in the log.
    static void report(const std::string& text, int color);

    // What every script finds under these names: classes, and functions. Those without code are methods of the script.
    static const std::vector<std::pair<const char*, const char*>> presetClasses;
    static const Callbacks& presetFunctions();
    Value getModSetting(const std::string& setting, const Maybe<std::string>& mod = {}) const;
    void createGlobalCallback(const std::string& name, const Function& call);
    void createCallback(const std::string& name, const Function& call, const Ref<BriskoLua>& script = {});
    void addHaxeLibrary(const std::string& name, const std::string& package = "");

private:
    Function lend(const std::string& name, const Function& call);
    std::vector<std::shared_ptr<Function>> lent; // to Lua scripts, until this one ends
};

} // namespace vexillua
