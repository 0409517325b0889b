#include "states/OutdatedState.hpp"

#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/MainMenuState.hpp"
#include "states/TitleState.hpp"

namespace states {

namespace {
constexpr const char* releasePage = "https://github.com/corvanta/tempovia/releases";
}

void OutdatedState::create() {
    MusicBeatState::create();
    leftState = false;
    add(make<FlxSprite>()->makeGraphic(FlxG::width, FlxG::height, FlxColor::BLACK));
    warnText = make<FlxText>(0, 0, FlxG::width,
                             "Sup bro, looks like you're running an   \n\n\t\t\toutdated version of Vexil Engine (" +
                                 MainMenuState::vexilEngineVersion + "),\n\n\t\t\tplease update to " +
                                 TitleState::updateVersion +
                                 "!\n\n\t\t\tPress ESCAPE to proceed anyway.\n\n\t\t\t\n\n\t\t\t"
                                 "Thank you for using the Engine!",
                             32);
    warnText->setFormat("VCR OSD Mono", 32, FlxColor::WHITE, "center");
    warnText->screenCenter(FlxAxes::Y);
    add(warnText);
}

void OutdatedState::update(double elapsed) {
    if (!leftState) {
        const bool accepted = get_controls()->get_ACCEPT();
        leftState = accepted || get_controls()->get_BACK();
        if (accepted) backend::CoolUtil::browserLoad(releasePage);
        if (leftState) {
            FlxG::sound->play(backend::Paths::sound("cancelMenu"));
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
