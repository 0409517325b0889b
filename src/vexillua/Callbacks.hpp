#pragma once

#include "core/Class.hpp"

#include <vector>

namespace vexillua {

// A function that every Lua script may call by name. The guide for modders is made of these lines, too.
struct Callback {
    const char* name;
    const char* arguments; // as a modder reads them: "tag, x = 0, y = 0"
    const char* purpose;   // what it does and returns, in one line
    Function call;         // a nil argument arrives as null, so `Or<…>` and `Maybe<…>` give it a default
};
using Callbacks = std::vector<Callback>;

struct CallbackFamily {
    const char* title;
    Callbacks callbacks;
};

// One table for all scripts, made once. No function in it may depend on the script or song of that moment:
// `BriskoLua::caller` is the script that calls, `PlayState::instance` its song.
const std::vector<CallbackFamily>& callbackFamilies();

// Each family lists its callbacks in the file of its name.
Callbacks scriptFunctions();
Callbacks spriteFunctions();
Callbacks displayFunctions();
Callbacks tweenFunctions();
Callbacks timerFunctions();
Callbacks songFunctions();
Callbacks cameraFunctions();
Callbacks soundFunctions();
Callbacks flxAnimateFunctions();
Callbacks reflectionFunctions();
Callbacks textFunctions();
Callbacks inputFunctions();
Callbacks fileFunctions();
Callbacks extraFunctions();
Callbacks shaderFunctions();
Callbacks deprecatedFunctions();

} // namespace vexillua
