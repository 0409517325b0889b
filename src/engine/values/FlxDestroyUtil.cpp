/*
 * Calls an object's destroy by name unless it is null, and returns null.
 */
#include "engine/values/FlxDestroyUtil.hpp"

#include "core/Class.hpp"

Value FlxDestroyUtil::destroy(const Value& object) {
    if (!object.isNull()) object.call("destroy");
    return {};
}

CLASS(FlxDestroyUtil, "flixel.util.FlxDestroyUtil") { STATICS(destroy); }
