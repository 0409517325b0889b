#include "Display.hpp"
#include "SoundFolder.hpp"
#include "engine/screens/FlxGame.hpp"
#include "platform/Gpu.hpp"
#include "platform/Machine.hpp"

#include <doctest/doctest.h>

namespace {

struct SoundScreen : FlxState {};

// A game on the virtual clock, at 10 frames a second.
class SoundGame : public SoundFolder {
public:
    SoundGame() {
        platform::Machine::replace(std::make_unique<platform::StandInMachine>());
        make<FlxGame>(1280, 720, Class::byName("test.SoundScreen"))->start();
    }
    // The game ends while its machine is still there, and the log goes before the objects are
    // counted.
    ~SoundGame() {
        FlxG::game->end();
        FlxG::log = nullptr;
        platform::Machine::replace(nullptr);
        CHECK(Object::alive <= alive); // other tests may have left managers behind
    }

    void frames(int count) {
        for (int i = 0; i < count; ++i) {
            platform::mixer().advance(0.1);
            FlxG::game->step(0.1);
        }
    }
    static Ref<Sound> sound(double seconds) {
        const std::string name = "mods/" + std::to_string(seconds) + ".wav";
        std::filesystem::create_directory("mods");
        // The length is passed in samples: 0.25 seconds at 44100 a second are 11025.
        write(name, int(seconds * platform::Mixer::rate));
        return Sound::fromFile(name);
    }

private:
    // Initialized before the constructor's body runs, so it counts what was alive before this
    // game. A log left by an earlier test is dropped first and can't hide a leak.
    const int alive = [] {
        FlxG::log = nullptr;
        return Object::alive;
    }();
};

} // namespace

CLASS(SoundScreen, "test.SoundScreen", FlxState) {}

TEST_CASE("sounds complete in the frame that follows their end") {
    SoundGame game;
    int ends = 0, loops = 0;
    const auto once = FlxG::sound->play(game.sound(0.25), {}, false, {}, {}, [&] { ++ends; });
    const auto looped = FlxG::sound->play(game.sound(0.25), {}, true, {}, {}, [&] {
        ++loops;
        // The position has already wrapped when the callback runs. The first loop ends at 250 ms
        // and is noticed at 300, so 50 is read.
        CHECK(FlxG::sound->list->members.back().as<FlxSound>()->get_time() < 100);
    });
    game.frames(2);
    CHECK(ends + loops == 0);
    game.frames(1);
    CHECK(ends == 1);
    CHECK_FALSE(once->exists);
    CHECK(FlxG::sound->list->get_length() == 1);
    game.frames(7);
    CHECK(ends == 1);
    // Ten frames are one second, which is four times 0.25.
    CHECK(loops == 4);
    looped->stop();
    game.frames(3);
    CHECK(loops == 4);
    CHECK(FlxG::sound->list->get_length() == 0);

    // One that starts again in its completion stays.
    const auto again = FlxG::sound->play(game.sound(0.1));
    again->onComplete = [&] {
        // ends starts at 1 here: the first two completions make it 2 and 3 and start the sound
        // again, the third makes it 4 and lets it go.
        if (++ends < 4) again->play(true);
    };
    game.frames(2);
    CHECK(ends == 3);
    CHECK(again->exists);
    game.frames(1);
    CHECK(ends == 4);
    CHECK_FALSE(again->exists);
}

TEST_CASE("a sound that ended stays at its end until it is told otherwise") {
    SoundGame game;
    const auto sound = FlxG::sound->load(game.sound(0.25));
    int ends = 0;
    sound->onComplete = [&] { ++ends; };
    sound->play();
    game.frames(5);
    sound->pause();
    // Without force, play() goes on from where the sound is. That is its end, so it neither sounds
    // nor completes again.
    sound->play();
    game.frames(1);
    CHECK_FALSE(sound->get_playing());
    CHECK(sound->get_time() == 250);
    sound->play(true);
    CHECK(sound->get_playing());
    CHECK(sound->get_time() == 0);
    game.frames(5);
    // Moving it away from the end is enough for a plain play() to start there.
    sound->set_time(50);
    sound->play();
    CHECK(sound->get_time() == 50);
    game.frames(5);
    // One completion each from the first play, the forced one and the one from 50 ms.
    CHECK(ends == 3);

    sound->play(true, 100);
    game.frames(1);
    sound->pause();
    CHECK(*sound->paused);
    game.frames(5);
    // 100 ms at the start and one frame make 200, and the pause adds nothing. The frame after
    // resume() passes the end at 250.
    CHECK(sound->get_time() == doctest::Approx(200));
    sound->resume();
    game.frames(1);
    CHECK(ends == 4);
}

TEST_CASE("a missing sound ends at once, but missing music never does") {
    SoundGame game;
    CHECK_FALSE(Sound::fromFile("missing.ogg"));
    int ends = 0;
    // Looping is asked for, yet without samples there is nothing to repeat, so it completes once
    // in the next frame.
    FlxG::sound->play(nullptr, {}, true, {}, {}, [&] { ++ends; });
    game.frames(1);
    CHECK(ends == 1);

    FlxG::sound->playMusic(nullptr, {}, false);
    FlxG::sound->music->onComplete = [&] { ++ends; };
    game.frames(100);
    CHECK(ends == 1);
    CHECK(FlxG::sound->music->get_playing());
    CHECK(FlxG::sound->music->get_length() == 0);
    // The time runs on without samples, 100 frames of 100 ms, so what follows the music's clock
    // still moves.
    CHECK(FlxG::sound->music->get_time() == doctest::Approx(10000));
}

TEST_CASE("the music slot keeps its object and forgets the rest") {
    SoundGame game;
    FlxG::sound->playMusic(game.sound(1), {}, false);
    const auto music = FlxG::sound->music;
    music->onComplete = [] { FAIL("it was replaced"); };
    music->set_pitch(2);
    music->fadeOut(1);
    // At double pitch 0.8 of the 1 second has been played, so the music hasn't ended by itself
    // before it is replaced.
    game.frames(4);
    FlxG::sound->playMusic(game.sound(2), 0.5);
    CHECK(FlxG::sound->music == music);
    CHECK(music->pitch == 1.0);
    game.frames(10);
    // The old fade had 0.6 seconds left. Had it survived, it would have pulled the volume down
    // within these ten frames.
    CHECK(music->volume == 0.5);
    // With the old pitch of 2 this would be twice as far.
    CHECK(music->get_time() == doctest::Approx(1000));
}

TEST_CASE("a fade waits while its sound is paused") {
    SoundGame game;
    const auto sound = FlxG::sound->load(game.sound(5));
    CHECK_FALSE(*sound->fadeTween);
    sound->fadeIn(1, 0, 0.8);
    CHECK(sound->get_playing());
    game.frames(5);
    CHECK(sound->volume == doctest::Approx(0.4));
    sound->pause();
    game.frames(5);
    CHECK(sound->volume == doctest::Approx(0.4));
    sound->resume();
    // One frame more than the five that remain, because ten times 0.1 adds up to slightly less
    // than 1 in floating point.
    game.frames(6);
    CHECK(sound->volume == 0.8);
    sound->fadeOut(1);
    game.frames(5);
    CHECK(sound->volume == doctest::Approx(0.4));
    (*sound->fadeTween)->cancel();
    game.frames(5);
    CHECK(sound->volume == doctest::Approx(0.4));
    CHECK(sound->get_playing());
}

TEST_CASE("a screen switch ends all sounds but the music and those that persist") {
    SoundGame game;
    FlxG::sound->playMusic(game.sound(5));
    const auto sound = FlxG::sound->play(game.sound(5)), persisting = FlxG::sound->play(game.sound(5));
    persisting->persist = true;
    game.frames(1);
    // The switch happens in the next step, which also destroys the sounds that don't persist.
    FlxG::switchState(make<SoundScreen>());
    game.frames(1);
    CHECK_FALSE(sound->get_playing());
    CHECK(persisting->get_playing());
    CHECK(FlxG::sound->music->get_playing());

    // Whoever still holds it may call anything.
    sound->play();
    sound->set_time(3);
    sound->fadeIn(1);
    sound->stop();
    sound->destroy();
}

TEST_CASE("voices that are set to the music's time stay with it") {
    SoundGame game;
    FlxG::sound->playMusic(game.sound(9));
    const auto vocals = FlxG::sound->load(game.sound(8));
    game.frames(7);
    vocals->pause();
    vocals->set_time(FlxG::sound->music->get_time());
    vocals->set_pitch(1.5);
    FlxG::sound->music->set_pitch(1.5);
    vocals->play();
    // 700 ms plus ten frames of 100 at pitch 1.5 give 2200.
    game.frames(10);
    CHECK(vocals->get_time() == doctest::Approx(2200));
    // The tolerance is far below one sample, which lasts about 0.023 ms, so the two may not drift
    // apart at all.
    CHECK(vocals->get_time() == doctest::Approx(FlxG::sound->music->get_time()).epsilon(1e-9));
}

TEST_CASE("decoded samples can be read as bytes") {
    SoundGame game;
    const Value buffer = Value(game.sound(1)).get("buffer");
    CHECK(buffer.get("sampleRate") == Value(44100));
    const Value data = buffer.get("data");
    CHECK(data.get("length") == Value(2 * 44100));
    // Samples take two bytes, and the one at index 20000 has that value.
    CHECK(data.call("getUInt16", {2 * 20000}) == Value(20000));
    // An odd offset takes the high byte of sample 300 as its low one and the low byte of sample
    // 301 as its high one: 1 + 45 * 256 = 11521.
    CHECK(data.call("getUInt16", {2 * 300 + 1}) == Value((300 >> 8) | (301 & 255) << 8));
    // Reading just past the end gives 0 instead of failing.
    CHECK(data.call("getUInt16", {2 * 44100}) == Value(0));
}

TEST_CASE("the volume keys work whatever is open, and the save remembers") {
    SoundGame game;
    // Both events arrive before the frame, so a key pressed and released between two steps must
    // still count.
    const auto press = [&](int key) {
        FlxG::game->take({.kind = platform::InputEvent::Kind::KeyDown, .code = key});
        FlxG::game->take({.kind = platform::InputEvent::Kind::KeyUp, .code = key});
        game.frames(1);
    };
    const auto& sound = FlxG::sound;
    press(FlxKey::MINUS);
    CHECK(sound->volume == 1.0);
    sound->muteKeys.push(FlxKey::ZERO);
    sound->volumeUpKeys.push(FlxKey::PLUS);
    sound->volumeDownKeys.push(FlxKey::MINUS);
    for (int i = 0; i < 3; ++i) press(FlxKey::MINUS);
    // Compared exactly: plain subtraction would leave 0.7000000000000001, so the volume has to be
    // rounded.
    CHECK(sound->volume == 0.7);

    FlxG::save->bind("sound", "test");
    press(FlxKey::ZERO);
    CHECK(*sound->muted);
    CHECK((*FlxG::save->data)->get("mute") == Value(true));
    // Turning it up also ends the muting, and goes on from 0.7.
    press(FlxKey::PLUS);
    CHECK_FALSE(*sound->muted);
    CHECK((*FlxG::save->data)->get("volume") == Value(0.8));
    CHECK((*FlxG::save->data)->get("mute") == Value(false));
    // Two presses reach 1, and the other two must not go beyond.
    for (int i = 0; i < 4; ++i) press(FlxKey::PLUS);
    CHECK(sound->volume == 1.0);
}

TEST_CASE("the volume is shown above the game for a second") {
    // Declared before the game, so it is destroyed after it.
    platform::Gpu gpu(display());
    SoundGame game;
    FlxG::game->resize(200, 100);
    // Lets the given time pass for the display, then draws and looks at a pixel in the middle of
    // the top edge. Times add up over the calls: 800 and 200 make the full second.
    const auto visible = [&](double milliseconds) {
        FlxG::sound->level->__enterFrame(milliseconds);
        FlxG::game->drawTree({});
        return gpu.read().color(100, 1) == 0xFF2B1238;
    };
    CHECK_FALSE(visible(0));
    FlxG::sound->level->show(0.5, false);
    CHECK(visible(800));
    CHECK_FALSE(visible(200));
}
