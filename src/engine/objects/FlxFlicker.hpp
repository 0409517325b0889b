#pragma once

#include "engine/objects/FlxObject.hpp"

class FlxFlicker {
public:
    // Without a duration it goes on for ever.
    static void flicker(const Ref<FlxObject>& object, Or<double, 1.0> duration = {}, Or<double, 0.1> interval = {},
                        Or<bool, true> endVisible = {}, Or<bool, true> forceRestart = {},
                        const Function& onComplete = {});
    static void stopFlickering(const Ref<FlxObject>& object); // leaves it visible
    static bool isFlickering(const Ref<FlxObject>& object);
};
