#pragma once

#include "core/Class.hpp"

#include <set>

class FlxCamera;

namespace vexillua {

class HScript;
class LuaState;

// A running Lua script. It enters the play state's list by itself.
class BriskoLua : public Object {
public:
    BriskoLua();
    ~BriskoLua() override;
    void construct(const std::string& file = "");

    // The continue marker where there is no such function or nothing comes back.
    Value call(const std::string& function, const List<Value>& arguments = {});
    void set(const std::string& variable, const Value& value);
    Value get(const std::string& variable) const;
    void stop();
    bool initLuaShader(const std::string& name, Or<int, 120> glslVersion = {});
    // A function for this script only.
    void addLocalCallback(const std::string& name, const Function& call);

    static Maybe<std::string> findScript(const std::string& file, const std::string& extension = ".lua");
    static bool getBool(const std::string& variable); // of the script called last
    // Moves values of an object under a tag and tells of the end; the callback's name is for errors.
    static void oldTweenFunction(const std::string& tag, const std::string& object, const Ref<Record>& values,
                                 double duration, const std::string& ease, const std::string& callback);
    // A line on the screen, if that script wants to see them.
    static void luaTrace(const std::string& text, bool ignoreCheck = false, bool deprecated = false,
                         Or<int, -1> color = {});

    Ref<LuaState> lua;        // null once it has ended, or when it couldn't be loaded
    Ref<FlxCamera> camTarget; // for scripts that keep one here
    std::string scriptName;   // the path it was started with
    Maybe<std::string> modFolder;
    bool closed = false;
    Ref<HScript> hscript; // code in the Haxe syntax that it brought along
    Map<Function> callbacks;
    std::string lastCalledFunction;
    Map<List<Value>> runtimeShaders; // fragment and vertex source by name
    std::set<size_t> toldProblems;   // in the log, by their hashes: they may be long

    static inline Map<Function> customFunctions; // that other scripts offer to all of them
    static inline Weak<BriskoLua> lastCalledScript;
    static inline Ref<BriskoLua> caller; // whose callback is running, else null

private:
    void setGlobals(const std::string& file);
    void addCallbacks();
    bool load(const std::string& file);
    bool hasFailedBefore() const;
};

// What is wrong with a script: a red line on the screen if that script wants to see them, else one in the log.
void complain(const std::string& problem);
// What it seems to have misspelt: a red line on the screen if it wants to see them, once for each place in it.
void hint(const std::string& problem);
bool wantsHints(); // for those that take long to put into words
// A line in the log, once for each script: what it may not mind.
void logProblem(const std::string& problem);

} // namespace vexillua
