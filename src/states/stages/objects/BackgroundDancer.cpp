/*
 * Shows a sprite that sways between two short, unlooped clips cut from one atlas animation,
 * changing sides whenever dance is called from outside.
 */
#include "states/stages/objects/BackgroundDancer.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"

namespace states::stages::objects {

void BackgroundDancer::construct(double atX, double atY) {
    FlxSprite::construct(atX, atY);
    set_frames(backend::Paths::getSparrowAtlas("limo/limoDancer"));
    const std::string look = "bg dancer sketch PINK";
    animation->addByIndices("danceLeft", look, backend::CoolUtil::numberArray(15), "", 24, false);
    animation->addByIndices("danceRight", look, backend::CoolUtil::numberArray(30, 15), "", 24, false);
    animation->play("danceLeft");
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

// danceDir starts false while the left clip plays, so the first call turns it true and plays
// danceRight. The forced play restarts a clip even if it is still running.
void BackgroundDancer::dance() {
    danceDir = !danceDir;
    animation->play(danceDir ? "danceRight" : "danceLeft", true);
}

} // namespace states::stages::objects

CLASS(states::stages::objects::BackgroundDancer, "states.stages.objects.BackgroundDancer", FlxSprite) {
    MEMBERS(danceDir, dance);
}
