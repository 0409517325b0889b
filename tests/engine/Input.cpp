/*
 * Feeds made-up platform events to a running game and checks what keys, pads and mouse report. The
 * state Listener writes what it sees into the shared string seen, and the Game fixture starts and
 * ends the game around each case. Events count as soon as take() gets them, while just-pressed
 * marks last through the next step, so the order of take, check and step matters. The last case
 * turns SDL events into key codes without a game.
 */
#include "engine/screens/FlxGame.hpp"
#include "platform/Machine.hpp"

#include <doctest/doctest.h>

using platform::InputEvent;
using enum platform::InputEvent::Kind;

namespace {
std::string seen; // by the screen, in each of its updates

class Listener : public FlxState {
    void update(double) override {
        const auto& keys = FlxG::keys;
        // A plus is a new press, an a is held and a minus is a release; the space marks one
        // update, even an empty one.
        seen += keys->justPressed->A() ? "+" : "";
        seen += keys->pressed->A() ? "a" : "";
        seen += keys->justReleased->A() ? "-" : "";
        seen += " ";
    }
};
} // namespace
CLASS(Listener, "test.Listener", FlxState) {}

namespace {
struct Game {
    Ref<FlxGame> game = make<FlxGame>(1280, 720, &classOf<Listener>());
    Game() {
        game->start();
        // seen outlives a case, so whatever an earlier game or the start itself wrote must go.
        seen.clear();
    }
    ~Game() { game->end(); }
    void key(int code, bool down) { game->take({.kind = down ? KeyDown : KeyUp, .code = code}); }
    void step() { game->step(1 / 60.0); }
};
} // namespace

TEST_CASE_FIXTURE(Game, "A press counts from its arrival to the end of the next update") {
    key(FlxKey::A, true);
    CHECK(FlxG::keys->justPressed->A());
    CHECK(FlxG::keys->firstJustPressed() == FlxKey::A);
    // A repeat leaves the fresh press as it is, and the one after the step must not make a new
    // press.
    game->take({.kind = KeyDown, .code = FlxKey::A, .repeated = true});
    step();
    CHECK(!FlxG::keys->justPressed->A());
    game->take({.kind = KeyDown, .code = FlxKey::A, .repeated = true});
    CHECK(!FlxG::keys->justPressed->A());
    step();
    key(FlxKey::A, false);
    step();
    step();
    key(FlxKey::A, true); // a tap between two frames isn't lost
    key(FlxKey::A, false);
    step();
    step();
    // Six steps: pressed, held, released, nothing, then press and release together as +a-, and
    // nothing again.
    CHECK(seen == "+a a -  +a-  ");
}

TEST_CASE_FIXTURE(Game, "A change of dialogs forgets presses, not what is held") {
    key(FlxKey::A, true);
    (*FlxG::state)->openSubState(make<FlxSubState>());
    step();
    CHECK(!FlxG::keys->justPressed->ANY());
    CHECK(FlxG::keys->pressed->A());
    CHECK(FlxG::keys->checkStatus(FlxKey::ANY, FlxInputState::PRESSED));
}

TEST_CASE_FIXTURE(Game, "Keys and buttons by name and number") {
    key(13, true);
    const Value pressed = Value(FlxG::keys).get("pressed");
    CHECK(pressed.get("ENTER") == Value(true));
    CHECK(pressed.get("ANY") == Value(true));
    CHECK(pressed.get("NONE") == Value(false));
    CHECK(pressed.get("enter").isNull());
    CHECK(FlxKey::fromString("numpadOne") == 97);
    CHECK(FlxKey::fromString("?") == -1);
    CHECK(Value(FlxKey::toString(301)) == Value("PRINTSCREEN"));
    CHECK(Value(FlxKey::toString(0)).isNull());
    CHECK(Value(Class::byName("flixel.input.keyboard.FlxKey")).get("X") == Value(88));
    CHECK(FlxG::keys->checkKeyArrayState({-1, 13}, FlxInputState::PRESSED));
    // An unknown key, -1, must not count as released, and a null list matches nothing.
    CHECK(!FlxG::keys->checkKeyArrayState({-1}, FlxInputState::RELEASED));
    CHECK(!FlxG::keys->checkKeyArrayState(List<int>(Null()), FlxInputState::RELEASED));
}

TEST_CASE_FIXTURE(Game, "Pads") {
    using ID = FlxGamepadInputID;
    CHECK(!FlxG::gamepads->get_firstActive());
    game->take({.kind = PadDown, .code = ID::A, .pad = 3}); // of a pad that never came
    game->take({.kind = PadAdded, .pad = 1, .text = "PS4"});
    game->take({.kind = PadAdded, .pad = 0});
    // Pad 0 has no name, so it is UNKNOWN, and it comes first by number although pad 1 was there
    // before it.
    CHECK(FlxG::gamepads->get_firstActive()->model == FlxGamepadModel::UNKNOWN);

    game->take({.kind = PadAxis, .code = ID::LEFT_ANALOG_STICK, .x = 0.1, .y = -0.9, .pad = 1});
    const Ref<FlxGamepad> pad = FlxG::gamepads->get_lastActive();
    CHECK(pad->model == FlxGamepadModel::PS4);
    // A small tilt of 0.1 falls in the dead zone and reads 0; -0.9 passes unchanged and, being
    // negative, means up.
    CHECK(pad->getXAxis(ID::LEFT_ANALOG_STICK) == 0);
    CHECK(pad->getYAxis(ID::LEFT_ANALOG_STICK) == -0.9);
    CHECK(pad->justPressed->LEFT_STICK_DIGITAL_UP());
    CHECK(!pad->justPressed->LEFT_STICK_DIGITAL_DOWN());
    game->take({.kind = PadAxis, .code = ID::RIGHT_TRIGGER, .x = 1, .pad = 1});
    CHECK(FlxG::gamepads->anyHasState(ID::RIGHT_TRIGGER_BUTTON, FlxInputState::JUST_PRESSED));
    CHECK(FlxG::gamepads->anyHasState(ID::RIGHT_TRIGGER, FlxInputState::JUST_PRESSED));

    game->take({.kind = PadRemoved, .pad = 1});
    step();
    CHECK(!FlxG::gamepads->anyInput());
    CHECK(!pad->pressed->ANY());
    CHECK(FlxG::gamepads->get_active().size() == 1);
}

TEST_CASE_FIXTURE(Game, "The pointer follows the window's size and the cameras") {
    game->resize(1280, 1440); // the game lies in the middle, from 360 to 1080
    game->take({.kind = PointerDown, .code = 0, .x = 960, .y = 720});
    CHECK(*FlxG::mouse->screenX == 960);
    CHECK(*FlxG::mouse->screenY == 360);
    CHECK(FlxG::mouse->get_justPressed());
    CHECK(FlxG::mouse->get_deltaScreenX() == 960);

    const auto camera = FlxG::get_camera();
    camera->scroll->set(1000, 100);
    Value(camera).set("zoom", 2);
    // Zoom 2 halves the distance from the middle: 640 + (960 - 640) / 2 is 800, and the scroll of
    // 1000 makes it 1800 in the world.
    CHECK(FlxG::mouse->getScreenPosition()->x == 800);
    CHECK(FlxG::mouse->get_x() == 1800);
    CHECK(FlxG::mouse->get_y() == 460);

    const auto object = make<FlxObject>(790, 350, 20, 20);
    // The object is at 790 in the world, far from 1800; with a scroll factor of 0 it is compared
    // with the pointer's 800 in the view.
    CHECK(!FlxG::mouse->overlaps(object));
    object->scrollFactor->set(0, 0);
    CHECK(FlxG::mouse->overlaps(object));
    const auto group = make<FlxGroup>();
    group->add(make<FlxObject>());
    group->add(object);
    CHECK(FlxG::mouse->overlaps(group));
    object->exists = false;
    CHECK(!FlxG::mouse->overlaps(group));
    game->take({.kind = Wheel, .y = 1});
    CHECK(*FlxG::mouse->wheel == 1);
    step();
    CHECK(*FlxG::mouse->wheel == 0);
    CHECK(!FlxG::mouse->get_moved());
    // A window without height must not break the conversion of the next pointer event.
    game->resize(1280, 0);
    game->take({.kind = PointerMove, .x = 1, .y = 1});
}

TEST_CASE("Keys of other keyboards and both keys of a pair") {
    platform::Input input;
    // Gives the key code for a press, its negative for a release and 0 when the event yields
    // nothing.
    const auto send = [&](bool down, SDL_Scancode place, SDL_Keycode key, bool repeat = false) {
        SDL_Event event{.type = down ? SDL_KEYDOWN : SDL_KEYUP};
        event.key.repeat = repeat;
        event.key.keysym = {.scancode = place, .sym = key, .mod = 0, .unused = 0};
        const auto result = input.translate(event);
        return !result ? 0 : result->kind == KeyUp ? -result->code : result->code;
    };
    // The letter on the key decides; where it isn't a Latin one, or the key gives a sign like &,
    // its place does.
    CHECK(send(true, SDL_SCANCODE_Q, SDLK_a) == FlxKey::A);             // a French keyboard
    CHECK(send(true, SDL_SCANCODE_S, SDL_Keycode(0x44B)) == FlxKey::S); // a Russian one
    CHECK(send(true, SDL_SCANCODE_1, SDLK_AMPERSAND) == FlxKey::ONE);
    CHECK(send(true, SDL_SCANCODE_LSHIFT, SDLK_LSHIFT) == FlxKey::SHIFT);
    // The pair acts as one key: the second press adds nothing, and the release comes when the last
    // of them goes up.
    CHECK(send(true, SDL_SCANCODE_RSHIFT, SDLK_RSHIFT) == 0);
    CHECK(send(false, SDL_SCANCODE_LSHIFT, SDLK_LSHIFT) == 0);
    CHECK(send(false, SDL_SCANCODE_RSHIFT, SDLK_RSHIFT) == -FlxKey::SHIFT);
    CHECK(send(true, SDL_SCANCODE_VOLUMEUP, SDLK_VOLUMEUP) == 0);
}
