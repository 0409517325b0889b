#include "states/ComingState.hpp"

#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/MainMenuState.hpp"

namespace states {

Ref<FlxState> ComingState::unless(const char* screen) {
    const Class* type = Class::byName(screen);
    return type ? type->create().to<Ref<FlxState>>() : make<ComingState>();
}

void ComingState::create() {
    const auto background = make<FlxSprite>(0, 0, Value(backend::Paths::image("menuDesat")));
    background->set_color(int(0xFF7A4FB5));
    background->setGraphicSize(background->width * backend::CoolUtil::screenGrowth());
    background->updateHitbox();
    background->screenCenter();
    add(background);
    const auto text = make<FlxText>(0, 0, FlxG::width, "This screen isn't here yet. Press any key to go back.");
    text->setFormat("VCR OSD Mono", 32, FlxColor::WHITE, "center", FlxTextBorderStyle::OUTLINE, FlxColor::BLACK);
    text->screenCenter();
    add(text);
    MusicBeatState::create();
}

void ComingState::update(double elapsed) {
    const int any = FlxGamepadInputID::ANY, pressed = FlxInputState::JUST_PRESSED;
    if (!left && (FlxG::keys->justPressed->ANY() || FlxG::gamepads->anyHasState(any, pressed))) {
        left = true;
        FlxG::sound->play(backend::Paths::sound("cancelMenu"));
        // Whoever leaves a song for this screen has stopped its music.
        if (!FlxG::sound->music || !FlxG::sound->music->get_playing())
            FlxG::sound->playMusic(backend::Paths::music("freakyMenu"));
        switchState(make<MainMenuState>());
    }
    MusicBeatState::update(elapsed);
}

} // namespace states

CLASS(states::ComingState, "states.ComingState", backend::MusicBeatState) {}
