#pragma once

#include <string>
#include <vector>

namespace vexillua {

// docs/scripting.md: every hook and callback in one line each, from the tables that the game itself goes by.
std::string scriptingGuide();
// docs/classes.md: the names of all that scripts reach. What methods take stands in the sources, the folder src/.
std::string classGuide(const std::string& sources);

// A function that the game calls in scripts that have it.
struct Hook {
    const char* name;
    const char* arguments;
    const char* purpose;
    const char* haxeArguments = nullptr; // where scripts in the Haxe syntax get others
};
extern const std::vector<Hook> hooks;

// Names by subject.
struct Variables {
    const char* about;
    const char* names; // with blanks between them
};
extern const std::vector<Variables> variables; // that Lua scripts find
extern const std::vector<Variables> objects;   // of a song

} // namespace vexillua
