/*
 * Joins the callback lists of the whole script interface into one table of titled families. A list
 * takes part only by being named here; declaring its function in the header does nothing by
 * itself.
 */
#include "vexillua/Callbacks.hpp"

#include "backend/Achievements.hpp"
#include "backend/DiscordClient.hpp"
#include "vexillua/CustomSubstate.hpp"
#include "vexillua/HScript.hpp"

namespace vexillua {

const std::vector<CallbackFamily>& callbackFamilies() {
    // Being static inside the function, the table is built on the first call and kept until the
    // program ends, so references to it stay valid. Its order is the order written here.
    static const std::vector<CallbackFamily> families{
        {"Scripts", scriptFunctions()},
        {"Sprites and animations", spriteFunctions()},
        {"Placing and looks", displayFunctions()},
        {"Tweens", tweenFunctions()},
        {"Timers and the mouse", timerFunctions()},
        {"The song", songFunctions()},
        {"Cameras and characters", cameraFunctions()},
        {"Sounds and music", soundFunctions()},
        {"Discord", backend::DiscordClient::luaCallbacks()},
        {"Code in the Haxe syntax", HScript::implement()},
        {"Achievements", backend::Achievements::luaCallbacks()},
        {"Texture atlases", flxAnimateFunctions()},
        {"Fields and methods by name", reflectionFunctions()},
        {"Texts", textFunctions()},
        {"Input", inputFunctions()},
        {"Saves and files", fileFunctions()},
        {"Strings and chance", extraFunctions()},
        {"Dialogs", CustomSubstate::implement()},
        {"Shaders", shaderFunctions()},
        {"Old names", deprecatedFunctions()},
    };
    return families;
}

} // namespace vexillua
