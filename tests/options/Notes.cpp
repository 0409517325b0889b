/*
 * Works the page for note colours and the screen for delay and combo with simulated keys, mouse
 * and gamepad, then compares the preferences and what is shown. Painter puts the colour page over
 * the options screen; the last case enters its screen directly. Within a case the selection, the
 * mode and the colours carry over from step to step, so steps can't be moved or dropped without
 * changing the later results.
 */
#include "SoundFolder.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "options/ControllerPointer.hpp"
#include "options/NoteOffsetState.hpp"
#include "options/NotesSubState.hpp"
#include "options/OptionsState.hpp"
#include "states/Visitor.hpp"

using namespace options;
using backend::ClientPrefs;

namespace {
class Painter : public Visitor {
public:
    Painter() {
        enter<OptionsState>();
        pass(0.5);
        FlxG::state->openSubState(page = make<NotesSubState>());
        // The page opens in a later frame, so it can't take keys until some time has passed.
        pass(0.2);
    }
    std::string color() { return *page->alphabetHex->text; }
    int stored(size_t lane, size_t part) { return ClientPrefs::data->arrowRGB[lane][part]; }

    Ref<NotesSubState> page;
};
} // namespace

TEST_CASE("Colours of notes by keys") {
    Painter player;
    CHECK(player.color() == "C24B99");
    // The red part of C24B99 in decimal: 0xC2 = 194.
    CHECK(*player.page->alphabetR->text == "194");
    struct Step {
        const char *keys, *color;
    };
    // Each step goes on from where the last one ended. LEFT and RIGHT go through the parts of a
    // colour first, and through the lanes after DOWN.
    const Step steps[] = {
        {"LEFT", "3C1F56"},                          // the last part
        {"RIGHT DOWN RIGHT", "00FFFF"},              // the next lane
        {"LEFT LEFT", "F9393F"},                     // and round to the last
        {"ENTER ZERO BACKSPACE LEFT ONE", "19393F"}, // a typed digit moves on, other keys do nothing
        {"V CONTROL ESCAPE", "19393F"},              // leaves the digits, not the page
        {"CONTROL", "FF884E"},                       // pixel notes have their own
        {"CONTROL R", "F9393F"},
    };
    for (const Step& step : steps) {
        CAPTURE(step.keys);
        player.type(step.keys);
        CHECK(player.color() == step.color);
    }
    // ZERO was typed as a digit above, and it is also the key that mutes the sound. Typing must
    // not have reached the volume.
    CHECK(FlxG::sound->volume == 1);
    CHECK(!FlxG::sound->muted);
    // Leaves while pixel notes are shown, so the page has to put back the normal look and drop the
    // shared shaders itself.
    player.type("CONTROL ESCAPE");
    CHECK(!*FlxG::state->subState);
    CHECK(objects::Note::globalRgbShaders.empty());
    CHECK(states::PlayState::stageUI == "normal");
}

TEST_CASE("Keys choose colours again once the mouse is used, even if a stick is still tilted") {
    Painter player;
    // No event ever releases the stick, so it stays tilted for the whole case.
    FlxG::game->take(
        {.kind = platform::InputEvent::Kind::PadAxis, .code = FlxGamepadInputID::LEFT_ANALOG_STICK, .x = 1});
    player.type("@X");
    CHECK(player.page->controllerPointer->visible);
    player.point(300, 300);
    player.type("RIGHT");
    // One step from mode 0, so the key was heard despite the tilt.
    CHECK(player.page->curSelectedMode == 1);
    player.type("@X ENTER"); // the keyboard's, so it begins to type and clicks nowhere
    CHECK(player.page->hexTypeNum == 0);
}

TEST_CASE("The wheel, the gradient and typed digits") {
    Painter player;
    // The pictures are missing here, so the wheel gets its size by hand.
    const auto wheel = player.page->colorWheel;
    wheel->set_width(360);
    wheel->set_height(360);
    // White has full brightness, which the wheel keeps, so the colours below are at their
    // brightest.
    ClientPrefs::data->arrowRGB[0].set(0, int(0xFFFFFFFF));
    struct Place {
        double x, y;
        unsigned color;
    };
    // The drag has to begin on the wheel; the places after it lie outside and still count while
    // the button is down.
    player.point(1040, 380);
    player.button(true);
    // The hue runs clockwise from the top: red above, 90 degrees to the right gives 80FF00, and
    // straight below is close to cyan. Beyond the rim the saturation stays full.
    for (const Place& place : {Place{1040, 100, 0xFFFF0000}, {1239, 380, 0xFF80FF00}, {1040, 700, 0xFF00FBFF}}) {
        player.point(place.x, place.y);
        CHECK(unsigned(player.stored(0, 0)) == place.color);
    }
    // Without letting go, the wheel would keep the drag and the gradient would get nothing.
    player.button(false);
    player.point(810, 500);
    player.button(true);
    player.point(810, 700); // below the gradient
    player.button(false);
    CHECK(unsigned(player.stored(0, 0)) == 0xFF000000);
    // Half way up is half the brightness, 0x80. The black before it kept no hue, so the result is
    // grey.
    player.clickAt(810, 380);
    CHECK(unsigned(player.stored(0, 0)) == 0xFF808080);
}

TEST_CASE("Delay and combo") {
    Visitor player;
    std::filesystem::create_directories("assets/shared/music");
    SoundFolder::write("assets/shared/music/offsetSong.ogg", 20 * platform::Mixer::rate);
    // At 60 beats a minute a beat lasts one second and a step a quarter of it, which the waits
    // below count on.
    backend::Conductor::bpmChangeMap = {
        new Record{{"stepTime", 0}, {"songTime", 0.0}, {"bpm", 60}, {"stepCrochet", 250.0}}};
    const auto screen = player.enter<NoteOffsetState>();
    const auto offsets = [] { return Value(ClientPrefs::data->comboOffset).toString(); };
    // The arrows move the first pair of numbers and the letters the second, one at a time.
    player.type("LEFT UP D S");
    CHECK(offsets() == "[-1,1,1,-1]");
    // With SHIFT held a press counts ten: -1 - 10 = -11.
    player.key(FlxKey::SHIFT);
    player.type("LEFT");
    player.key(FlxKey::SHIFT, false);
    CHECK(offsets() == "[-11,1,1,-1]");
    CHECK(*screen->dumbTexts->items[1]->text == "[-11, 1]");
    player.type("R");
    CHECK(offsets() == "[0,0,0,0]");

    player.type("ENTER RIGHT");
    CHECK(ClientPrefs::data->noteOffset == 1);
    // One step from 1 to 2, then 100 a second for the second that remains after the first half:
    // about 102. The tolerance covers whole frames.
    player.type("RIGHT=1.5");
    CHECK(ClientPrefs::data->noteOffset == doctest::Approx(102).epsilon(0.03));
    // Eight seconds would lead well past -500, so this is the lower limit.
    player.type("LEFT=8");
    CHECK(ClientPrefs::data->noteOffset == -500);
    for (const int delay : {0, 100}) { // the second beat of the next bar, as late as the player says
        ClientPrefs::data->noteOffset = delay;
        // Starts the music over, so that the waits are counted from the first beat.
        FlxG::sound->music->set_time(0);
        player.pass(0.9 + delay / 1000.0);
        CHECK(screen->beatText->alpha < 0.1);
        player.pass(0.08);
        CHECK(screen->beatText->alpha > 0.9);
        player.pass(1.1);
    }
    player.type("ESCAPE");
    player.pass(2);
    CHECK(player.screen() == "options.OptionsState");
    CHECK(player.saved()->get("noteOffset") == Value(100));
}
