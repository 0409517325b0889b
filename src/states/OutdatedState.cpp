/*
 * Shows a warning over a black veil and waits for one key press: accepting opens the release page
 * and goes on to the main menu, going back just goes on. leftState is the latch between the two
 * phases, waiting and fading out.
 */
#include "states/OutdatedState.hpp"

#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "objects/Menus.hpp"
#include "states/MainMenuState.hpp"
#include "states/TitleState.hpp"

namespace states {

namespace menus = objects::menus;

namespace {
constexpr const char* releasePage = "https://github.com/corvanta/tempovia/releases";
}

void OutdatedState::create() {
    MusicBeatState::create();
    // The flag is static and still true after an earlier visit, in which case update() would
    // ignore the keys.
    leftState = false;
    add(menus::veil(1));
    warnText = menus::text(0, 0, FlxG::width, 32, "center",
                           "Sup bro, looks like you're running an   \n\n\t\t\toutdated version of Vexil Engine (" +
                               MainMenuState::vexilEngineVersion + "),\n\n\t\t\tplease update to " +
                               TitleState::updateVersion +
                               "!\n\n\t\t\tPress ESCAPE to proceed anyway.\n\n\t\t\t\n\n\t\t\t"
                               "Thank you for using the Engine!");
    warnText->screenCenter(FlxAxes::Y);
    add(warnText);
}

void OutdatedState::update(double elapsed) {
    if (!leftState) {
        const bool accepted = get_controls()->get_ACCEPT();
        // Set on the first press, so that further presses during the one second fade start no
        // second tween or switch.
        leftState = accepted || get_controls()->get_BACK();
        if (accepted) backend::CoolUtil::browserLoad(releasePage);
        if (leftState) {
            menus::playSound("cancelMenu");
            FlxTween::tween(warnText, {{"alpha", 0}}, 1, {.onComplete = [] { switchState(make<MainMenuState>()); }});
        }
    }
    MusicBeatState::update(elapsed);
}

} // namespace states

CLASS(states::OutdatedState, "states.OutdatedState", backend::MusicBeatState) {
    STATICS(leftState);
    MEMBERS(warnText);
}
