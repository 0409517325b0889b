/*
 * Shows a sprite that sways left and right on dance, and whose two clips can be rebuilt from
 * another look under the same names.
 */
#include "states/stages/objects/BackgroundGirls.hpp"

#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "states/PlayState.hpp"

namespace states::stages::objects {

void BackgroundGirls::construct(double atX, double atY) {
    FlxSprite::construct(atX, atY);
    set_frames(backend::Paths::getSparrowAtlas("weeb/bgFreaks"));
    // Must follow set_frames, since it cuts clips from the atlas. isPissed starts true, so this
    // first swap makes it false and picks the "BG girls group" look.
    swapDanceType();
    setGraphicSize(int(width * PlayState::daPixelZoom));
    updateHitbox();
    animation->play("danceLeft");
}

void BackgroundGirls::dance() {
    danceDir = !danceDir;
    animation->play(danceDir ? "danceRight" : "danceLeft", true);
}

void BackgroundGirls::swapDanceType() {
    isPissed = !isPissed;
    const std::string look = isPissed ? "BG fangirls dissuaded" : "BG girls group";
    animation->addByIndices("danceLeft", look, backend::CoolUtil::numberArray(14), "", 24, false);
    animation->addByIndices("danceRight", look, backend::CoolUtil::numberArray(30, 15), "", 24, false);
    // Puts the new look on show at once, not at the next beat.
    dance();
}

} // namespace states::stages::objects

CLASS(states::stages::objects::BackgroundGirls, "states.stages.objects.BackgroundGirls", FlxSprite) {
    MEMBERS(isPissed, danceDir, dance, swapDanceType);
}
