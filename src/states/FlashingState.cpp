/*
 * Shows a warning text once and waits for one of two answers. Accept switches the flashing
 * preference off and saves it, back leaves the preference alone. Either answer sets leftState,
 * animates the text and then goes to TitleState.
 */
#include "states/FlashingState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "engine/objects/FlxFlicker.hpp"
#include "objects/Menus.hpp"
#include "states/TitleState.hpp"

namespace states {

namespace menus = objects::menus;

void FlashingState::create() {
    MusicBeatState::create();
    add(menus::veil(1));
    warnText = menus::text(0, 0, FlxG::width, 32, "center",
                           "Hey, watch out!\n\n"
                           "\t\t\tThis Mod contains some flashing lights!\n\n"
                           "\t\t\tPress ENTER to disable them now or go to Options Menu.\n\n"
                           "\t\t\tPress ESCAPE to ignore this message.\n\n"
                           "\t\t\tYou've been warned!");
    warnText->screenCenter(FlxAxes::Y);
    add(warnText);
}

void FlashingState::update(double elapsed) {
    // leave sets leftState at once, so keys pressed while the text still animates can't start a
    // second switch. If both keys come in one frame, back wins.
    if (!leftState) {
        const bool ignored = get_controls()->get_BACK();
        if (get_controls()->get_ACCEPT() || ignored) leave(ignored);
    }
    MusicBeatState::update(elapsed);
}

void FlashingState::leave(bool ignored) {
    leftState = true;
    skipNextTransIn = skipNextTransOut = true;
    const auto toTitle = [] { switchState(make<TitleState>()); };
    if (ignored) {
        menus::playSound("cancelMenu");
        FlxTween::tween(warnText, {{"alpha", 0}}, 1, {.onComplete = toTitle});
        return;
    }
    backend::ClientPrefs::data->flashing = false;
    backend::ClientPrefs::saveSettings();
    menus::playSound("confirmMenu");
    // The text flickers for one second and ends hidden, then the timer waits half a second: the
    // title comes about 1.5 seconds after the key.
    FlxFlicker::flicker(warnText, 1, 0.1, false, true, [toTitle] { make<FlxTimer>()->start(0.5, toTitle); });
}

} // namespace states

CLASS(states::FlashingState, "states.FlashingState", backend::MusicBeatState) {
    STATICS(leftState);
    MEMBERS(warnText);
}
