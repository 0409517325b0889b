/*
 * Tests how sprite animations are put together from named frames and how they run over time.
 * Animated provides a sprite with seven frames whose places in the sheet are 0 to 6, and the tests
 * compare those places, not pictures. Time moves only through the sprite's update, which steps the
 * animation and calls finishCallback when one that doesn't loop has ended.
 */
#include "engine/Picture.hpp"
#include "engine/pictures/FlxAtlasFrames.hpp"

namespace {
// A sprite with frames of one pixel: "idle0003", "idle0001", "idle alt0002", "Idle0001", "run", "run", "idle10 loop".
struct Animated : Drawn {
    Ref<FlxSprite> sprite = add(make<FlxSprite>());
    // Bound to the controller of the sprite above, so it must be declared after it.
    FlxAnimationController& animation = *sprite->animation;

    Animated() {
        const auto graphic = FlxGraphic::fromBitmapData(make<BitmapData>(7, 1));
        sprite->set_frames(FlxAtlasFrames::fromSpriteSheetPacker(
            graphic, "idle0003 = 0 0 1 1\nidle0001 = 1 0 1 1\nidle alt0002 = 2 0 1 1\nIdle0001 = 3 0 1 1\n"
                     "run = 4 0 1 1\nrun = 5 0 1 1\nidle10 loop = 6 0 1 1"));
    }
    // Joins the places without a separator, which stays readable because all of them are single
    // digits. An unknown name gives an empty text.
    std::string framesOf(const std::string& name) {
        const auto found = animation.getByName(name);
        std::string text;
        if (found)
            for (const int place : *found->frames) text += std::to_string(place);
        return text;
    }
};
} // namespace

TEST_CASE_FIXTURE(Animated, "Animations are found by prefix, indices and places") {
    animation.addByPrefix("idle", "idle");
    // Sorted by number: idle alt0002 counts as 0, then come 1, 3 and 10, which stand at places 2,
    // 1, 0 and 6. Idle0001 is missing because case matters.
    CHECK(framesOf("idle") == "2106"); // no number directly behind the prefix counts as 0
    animation.addByPrefix("run", "run");
    CHECK(framesOf("run") == "45");
    // Each index must match prefix, number and ending exactly, with leading zeros ignored. 10
    // fails for lack of " loop" and 7 doesn't exist; the repeated 3 is used twice.
    animation.addByIndices("some", "idle", {10, 3, 1, 3, 7}, "");
    CHECK(framesOf("some") == "010");
    animation.addByIndices("loop", "idle", {10}, " loop");
    CHECK(framesOf("loop") == "6");
    animation.add("places", {5, 99, -1, 0});
    CHECK(framesOf("places") == "50");
    // When nothing matches, an older animation of that name stays as it was.
    animation.addByPrefix("places", "nothing");
    CHECK(framesOf("places") == "50");
    const auto copy = make<FlxSprite>();
    copy->animation->copyFrom(&animation);
    CHECK(copy->animation->getByName("run"));
}

TEST_CASE_FIXTURE(Animated, "Playing, finishing and looping") {
    std::string finished;
    animation.finishCallback = [&](const std::string& name) { finished += name + " "; };
    animation.add("loop", {0, 1, 2}, 10);
    animation.add("once", {3, 4, 5}, 10, false);
    // At 10 frames a second each lasts 0.1 seconds, so two steps of 0.05 move on by one.
    const auto after = [&](double seconds) {
        sprite->update(seconds);
        return animation.get_frameIndex();
    };
    animation.play("unknown");
    CHECK(!*animation.curAnim);
    animation.play("loop");
    CHECK(animation.get_frameIndex() == 0);
    CHECK(after(0.05) == 0);
    CHECK(after(0.05) == 1);
    // Playing what already runs doesn't start it again unless forced.
    animation.play("loop");
    CHECK(animation.get_frameIndex() == 1);
    animation.play("loop", true);
    CHECK(animation.get_frameIndex() == 0);
    // Four whole frames pass: 1, 2, 0 and 1.
    CHECK(after(0.45) == 1);

    animation.play("once", false, false, 1);
    // The last frame is showing but hasn't had its time yet, so nothing has finished.
    CHECK(after(0.11) == 5);
    CHECK(finished == "");
    CHECK(after(5) == 5);
    CHECK(finished == "once ");
    animation.play("once");
    CHECK(animation.get_frameIndex() == 3);
    animation.play("once", true, true);
    CHECK(animation.get_frameIndex() == 5);
    // Jumps to where the animation would end, which is the first frame when it plays backwards,
    // and reports that as well.
    animation.finish();
    CHECK(animation.get_frameIndex() == 3);
    CHECK(finished == "once once ");
    animation.curAnim->reverse();
    CHECK(after(0.1) == 4);

    animation.pause();
    CHECK(after(1) == 4);
    animation.resume();
    CHECK(after(0) == 4);
    FlxG::animationTimeScale = 2;
    animation.timeScale = 0.5;
    // The two scales multiply to 1, so the usual 0.1 seconds make one frame.
    CHECK(after(0.1) == 5);
    // Shared by all animations, so it is put back before going on.
    FlxG::animationTimeScale = 1;
    for (const double rate : {0.0, -5.0, std::nan("")}) {
        animation.curAnim->frameRate = rate;
        CHECK(after(10) == 5);
    }
    animation.curAnim->frameRate = 1e300; // ends all the same
    after(10);

    animation.play("loop", true);
    animation.curAnim->set_curFrame(1);
    animation.add("loop", {6, 5, 4}, 10); // the new frames go on where the old ones were
    CHECK(animation.get_frameIndex() == 5);
    CHECK(after(0.2) == 4);
    animation.add("loop", {0, 1, 2}, 10);

    // Replaces itself while it is being called, and starts another animation from within the
    // update.
    animation.finishCallback = [&](const std::string&) {
        animation.finishCallback = nullptr;
        animation.play("loop");
    };
    animation.play("once", true);
    // once ends after 0.3 seconds; the remaining 0.7 aren't spent on the new animation, which is
    // still at its first frame.
    CHECK(after(1) == 0);
    CHECK(animation.curAnim->name == "loop");
    sprite->loadGraphic(quarters(1));
    // New graphics take the old animations with them, as their places would mean nothing in the
    // new frames.
    CHECK(!animation.getByName("loop"));
    CHECK(animation.get_frameIndex() == 0);
}

TEST_CASE_FIXTURE(Drawn, "Frames may bring their own duration") {
    const auto sprite = add(make<FlxSprite>());
    sprite->set_frames(FlxAtlasFrames::fromTexturePackerJson(FlxGraphic::fromBitmapData(quarters(1)), R"({"frames": [
        {"filename": "a0", "frame": {"x":0,"y":0,"w":1,"h":1}, "duration": 500},
        {"filename": "a1", "frame": {"x":1,"y":0,"w":1,"h":1}, "duration": 100}]})",
                                                             true));
    // At 24 a second a frame would last about 0.04 seconds. The 500 milliseconds given for the
    // first one win: it still shows at 0.4 seconds and is gone at 0.55.
    sprite->animation->addByPrefix("a", "a", 24);
    sprite->animation->play("a");
    sprite->update(0.4);
    CHECK(sprite->animation->get_frameIndex() == 0);
    sprite->update(0.15);
    CHECK(sprite->animation->get_frameIndex() == 1);
}
