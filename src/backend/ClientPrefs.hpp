#pragma once

#include "backend/SaveVariables.hpp"
#include "engine/input/FlxKeyboard.hpp"

namespace backend {

// The preferences and bindings in force, and their way to and from the save.
class ClientPrefs {
public:
    static void loadPrefs();
    static void saveSettings();

    static void loadDefaultKeys();                           // remembers the bindings as the defaults
    static void resetKeys(const Maybe<bool>& gamepads = {}); // without a choice both devices
    static void clearInvalidKeys(const std::string& action);
    static void reloadVolumeKeys();
    static void toggleVolumeKeys(Or<bool, true> on = {});
    static int displayRate(); // frames a second that suit the display
    static void applyFramerate();
    // A gameplay changer's value, else its default, else the caller's own default if it says so.
    static Value getGameplaySetting(const std::string& name, const Value& defaultValue = {},
                                    bool customDefault = false);

    static inline Always<SaveVariables> data{new SaveVariables}, defaultData{new SaveVariables};

    // By action, the first entry is the main one.
    using Bindings = Map<List<int>>;
    static Bindings keyBinds, gamepadBinds;
    static inline Bindings defaultKeys{Null()}, defaultButtons{Null()};

    // For the volume, unless somebody types.
    static inline List<int> muteKeys = {FlxKey::ZERO};
    static inline List<int> volumeDownKeys = {FlxKey::NUMPADMINUS, FlxKey::MINUS};
    static inline List<int> volumeUpKeys = {FlxKey::NUMPADPLUS, FlxKey::PLUS};
};

} // namespace backend
