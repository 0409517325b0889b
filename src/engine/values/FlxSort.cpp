/*
 * Orders objects by their y through byValues, where ASCENDING puts the smaller y first.
 */
#include "engine/values/FlxSort.hpp"

#include "engine/objects/FlxObject.hpp"

int FlxSort::byY(int order, const Ref<FlxObject>& a, const Ref<FlxObject>& b) { return byValues(order, a->y, b->y); }

CLASS(FlxSort, "flixel.util.FlxSort") { STATICS(ASCENDING, DESCENDING, byY, byValues); }
