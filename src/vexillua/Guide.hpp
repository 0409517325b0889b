#pragma once

#include <string>
#include <vector>

namespace vexillua {

// docs/scripting.md: every hook and callback in one line each, from the tables that the game itself goes by.
std::string scriptingGuide();

// A function that the game calls in scripts that have it.
struct Hook {
    const char* name;
    const char* arguments;
    const char* purpose;
    const char* haxeArguments = nullptr; // where scripts in the Haxe syntax get others
};
extern const std::vector<Hook> hooks;

} // namespace vexillua
