/*
 * Runs a sprite in from one side so that it arrives at strumTime, then plays a shot clip and kills
 * the sprite when that ends. The place comes from the song's clock and not from velocity, so it
 * keeps to the music whatever the frame rate. A caller has to set strumTime itself, as resetShit
 * leaves it alone.
 */
#include "states/stages/objects/TankmenBG.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"

namespace states::stages::objects {

void TankmenBG::construct(double atX, double atY, bool facingRight) {
    FlxSprite::construct(atX, atY);
    goingRight = facingRight;
    set_frames(backend::Paths::getSparrowAtlas("tankmanKilled1"));
    animation->addByPrefix("run", "tankman running", 24);
    animation->addByPrefix("shot", "John Shot " + std::to_string(FlxG::random->int_(1, 2)), 24, false);
    animation->play("run");
    // A random first frame keeps several runners out of step; the upper bound is inclusive, hence
    // the - 1.
    if (const Ref<FlxAnimation> run = animation->curAnim)
        run->set_curFrame(FlxG::random->int_(0, run->get_numFrames() - 1));
    antialiasing = backend::ClientPrefs::data->antialiasing;
    scale->set(0.8, 0.8);
    updateHitbox();
}

void TankmenBG::resetShit(double atX, double atY, bool toRight) {
    setPosition(atX, atY);
    goingRight = flipX = toRight;
    endingOffset = FlxG::random->float_(50, 200);
    tankSpeed = FlxG::random->float_(0.6, 1);
}

void TankmenBG::update(double elapsed) {
    FlxSprite::update(elapsed);
    visible = x > -0.5 * FlxG::width && x < 1.2 * FlxG::width;
    const Ref<FlxAnimation> shown = animation->curAnim;
    const double late = backend::Conductor::songPosition - strumTime; // negative before the shot
    if (shown && shown->name == "run") {
        // A second early, at speed 0.6, width 1280 and endingOffset 100, a man going right is at
        // 25.6 - 100 - 600 = -674.4, still left of the -640 where he becomes visible.
        const double way = late * tankSpeed;
        set_x(goingRight ? 0.02 * FlxG::width - endingOffset + way : 0.74 * FlxG::width + endingOffset - way);
    } else if (!shown || shown->finished) kill();
    if (late <= 0) return;
    animation->play("shot");
    if (goingRight) offset->set(300, 200);
}

} // namespace states::stages::objects

CLASS(states::stages::objects::TankmenBG, "states.stages.objects.TankmenBG", FlxSprite) {
    STATICS(animationNotes);
    MEMBERS(tankSpeed, endingOffset, goingRight, strumTime, resetShit);
}
