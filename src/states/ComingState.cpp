/*
 * Looks up a screen by its class name at run time and puts a plain notice in its place if there is
 * no such class. The notice waits for a key or gamepad button and then goes to the main menu.
 */
#include "states/ComingState.hpp"

#include "backend/Paths.hpp"
#include "objects/Menus.hpp"
#include "states/MainMenuState.hpp"

namespace states {

namespace menus = objects::menus;

Ref<FlxState> ComingState::unless(const char* screen) {
    // The name is resolved on each call, so a class takes over from the notice as soon as it is
    // registered under that name.
    const Class* type = Class::byName(screen);
    return type ? type->create().to<Ref<FlxState>>() : make<ComingState>();
}

void ComingState::create() {
    add(menus::background("menuDesat", int(0xFF7A4FB5)));
    const auto text =
        menus::outlined(0, 0, FlxG::width, 32, "center", "This screen isn't here yet. Press any key to go back.");
    text->screenCenter();
    add(text);
    MusicBeatState::create();
}

void ComingState::update(double elapsed) {
    const int any = FlxGamepadInputID::ANY, pressed = FlxInputState::JUST_PRESSED;
    // left lets only the first press through; later ones would play the sound and switch again
    // while this state still updates.
    if (!left && (FlxG::keys->justPressed->ANY() || FlxG::gamepads->anyHasState(any, pressed))) {
        left = true;
        menus::playSound("cancelMenu");
        // Whoever leaves a song for this screen has stopped its music.
        if (!FlxG::sound->music || !FlxG::sound->music->get_playing())
            FlxG::sound->playMusic(backend::Paths::music("freakyMenu"));
        switchState(make<MainMenuState>());
    }
    MusicBeatState::update(elapsed);
}

} // namespace states

CLASS(states::ComingState, "states.ComingState", backend::MusicBeatState) {}
