#include "states/Song.hpp"

// Nothing that a screen hands out, such as the callback of a button, may keep it.
TEST_CASE("a screen that was left is gone") {
    for (const Class* type : Class::all()) {
        if (!type->isA(classOf<FlxState>()) || type->isA(classOf<FlxSubState>())) continue;
        CAPTURE(type->name);
        Song song(R"({"song": "Test", "bpm": 120, "notes": []})");
        FlxG::switchState(type->create().to<Ref<FlxState>>());
        song.pass(1);
        const Weak<FlxState> left = *FlxG::state;
        CHECK(left);
        FlxG::switchState(make<FlxState>());
        song.pass(0.1);
        CHECK(!left);
    }
}
