/*
 * Opens songs on particular stages and drives their effects by hand, through events, beats or
 * direct calls, to check how these run, pause and come to rest. Show builds a chart around a
 * stage's name, and open() starts it and hands back the stage as its own type. Chance is kept out
 * by starting an effect directly or by asking so often that it has to happen. Pauses in the middle
 * show that effects run on the song's time and not on the player's.
 */
#include "backend/Achievements.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"
#include "states/Song.hpp"
#include "states/stages/Limo.hpp"
#include "states/stages/Philly.hpp"
#include "states/stages/Spooky.hpp"

#include <doctest/doctest.h>

using backend::Achievements;
using backend::ClientPrefs;
using states::PlayState;
using states::stages::HenchmenKillState;

namespace {
// A song of a minute on that stage.
struct Show : Song {
    // The events are pasted between the brackets of a JSON list, so they must be list elements or
    // nothing. The lone note at 60000 ms gives the song something to wait for while a test runs.
    Show(const std::string& stage, const std::string& events = "", const std::string& name = "Test")
        : Song(R"({"song": ")" + name + R"(", "bpm": 120, "stage": ")" + stage + R"(", "events": [)" + events +
               R"(], "notes": [{"sectionNotes": [[60000, 0, 0]]}]})") {}
    template <class Stage> Ref<Stage> open() { return start()->stages[0].template as<Stage>(); }
};

// All the code that a new stage needs.
struct Attic : backend::BaseStage {
    void create() override { addSheet(FlxColor::BLUE); }
};
// Ties the class to the name that a chart gives as its "stage", which is how open() finds it.
STAGE("attic", Attic)
} // namespace

TEST_CASE("a stage announces its own name") {
    Show show("attic");
    CHECK(show.open<Attic>());
}

TEST_CASE("a train is heard, pauses with the song, and is seen") {
    Show show("philly");
    std::filesystem::create_directories("assets/shared/sounds");
    SoundFolder::write("assets/shared/sounds/train_passes.ogg", 8 * platform::Mixer::rate);
    const auto train = show.open<states::stages::Philly>()->phillyTrain;
    const auto state = PlayState::instance;
    for (int beat = 0; beat < 8; ++beat) train->beatHit(4);
    CHECK(!train->moving); // it waits for eight beats, whatever the dice say
    // Started directly, past the dice, so the times below count from here: at 4 s the train is
    // heard but still waits at 2000, by 5 s it is in view, and by 7 s it has gone and is back at
    // 1480.
    train->start();
    show.pass(3);
    state->openPauseMenu();
    show.pass(5);
    CHECK(!train->sound->get_playing());
    state->closeSubState();
    show.pass(1);
    CHECK(train->sound->get_playing());
    CHECK(train->x == 2000);
    show.pass(1);
    CHECK(train->startedMoving);
    CHECK(train->x < 1280);
    show.pass(2);
    CHECK(!train->moving);
    CHECK(train->x == 1480);
    state->openPauseMenu();
    // The sound lasts 8 s and 7 have been heard. Had it run on through this second it would be
    // over at 8.1, so its playing below shows that it pauses even after the train has gone.
    show.pass(1);
    state->closeSubState();
    show.pass(0.1);
    CHECK(train->sound->get_playing());
}

TEST_CASE("a glow that no chart announced is ignored") {
    Show show("philly");
    const auto stage = show.open<states::stages::Philly>();
    for (const char* mode : {"1", "2", "0"}) PlayState::instance->triggerEvent("Philly Glow", mode, "");
    CHECK(stage->curLightEvent == -1);
}

TEST_CASE("the glow tints the singers and leaves nobody tinted") {
    Show show("philly", R"([9000, [["Philly Glow", "", ""]]])");
    const auto stage = show.open<states::stages::Philly>();
    const auto state = PlayState::instance;
    const auto glow = [&](const char* mode) { state->triggerEvent("Philly Glow", mode, ""); };
    const double zoom = state->camGame->zoom;
    // Modes are rounded: 0.4 counts as 0, which does nothing while the glow is off, and 0.5 counts
    // as 1 and lights it. Lighting it again changes the colour but must not add the zoom of 0.5
    // twice.
    glow("0.4"); // it isn't on
    CHECK(state->camGame->zoom == zoom);
    glow("0.5");
    const int first = stage->curLightEvent, tint = state->boyfriend->color;
    CHECK(stage->phillyGlowGradient->visible);
    CHECK(state->camGame->zoom == zoom + 0.5);
    CHECK(tint != FlxColor::WHITE);
    glow("1");
    CHECK(stage->curLightEvent != first);
    CHECK(state->boyfriend->color != tint);
    CHECK(state->camGame->zoom == zoom + 0.5);

    glow("2");
    const int particles = stage->phillyGlowParticles->get_length();
    CHECK((particles >= 24 && particles <= 36 && particles % 3 == 0));
    show.pass(2.5);
    CHECK(stage->phillyGlowParticles->get_length() == 0);
    const auto lights = stage->phillyGlowGradient;
    state->makeEvent({9000, List<List<Value>>{{"Philly Glow", "", ""}}}, 0);
    CHECK(stage->phillyGlowGradient == lights); // others would leave these on for ever

    // Kept because state->dad is another character after the event. Both must be white at the end,
    // the one who left during the glow and the one who came.
    const auto replaced = state->dad;
    state->triggerEvent("Change Character", "dad", "other");
    glow("");
    CHECK(!stage->phillyGlowGradient->visible);
    for (const auto& singer : {replaced, state->dad, state->gf, state->boyfriend})
        CHECK(singer->color == FlxColor::WHITE);
}

TEST_CASE("the dancers are swept away and come back") {
    Show show("limo");
    Achievements::load();
    const double before = Achievements::getScore("roadkill_enthusiast");
    const auto stage = show.open<states::stages::Limo>();
    CHECK(PlayState::instance->gf->curCharacter == "gf-car");
    // One string for all the places, so a single comparison covers the whole row. At rest the
    // dancers stand 370 apart, from 170 to 1650.
    const auto places = [&] {
        List<double> all;
        for (const auto& dancer : stage->grpLimoDancers->items) all.push(dancer->x);
        return json::print(all);
    };
    const std::string atRest = places();
    CHECK(atRest == "[170,540,910,1280,1650]");
    std::vector<HenchmenKillState> course{HenchmenKillState::WAIT};
    for (int frame = 0; frame < 600; ++frame) {
        if (frame < 60) PlayState::instance->triggerEvent("Kill Henchmen", "", ""); // only the first one counts
        show.pass(1 / 60.0);
        // Noting a state only when it differs from the last turns 600 frames into the short
        // sequence that is compared below.
        if (stage->limoKillingState != course.back()) course.push_back(stage->limoKillingState);
        if (stage->limoKillingState == HenchmenKillState::SPEEDING_OFFSCREEN) CHECK(places() != atRest);
    }
    using enum HenchmenKillState;
    CHECK(course == std::vector{WAIT, KILLING, SPEEDING_OFFSCREEN, SPEEDING, STOPPING, WAIT});
    CHECK(places() == atRest);
    CHECK(Achievements::getScore("roadkill_enthusiast") == before + 1);
}

TEST_CASE("a car passes once in two seconds, pauses aside") {
    Show show("limo");
    // Needed only while the stage is built, and put back at once because the preferences are
    // shared with the tests that follow.
    ClientPrefs::data->lowQuality = true; // which leaves the dancers out
    const auto stage = show.open<states::stages::Limo>();
    ClientPrefs::data->lowQuality = false;
    PlayState::instance->triggerEvent("Kill Henchmen", "", "");
    CHECK(!stage->grpLimoDancers);
    CHECK(PlayState::instance->gf->curCharacter == "gf");
    stage->fastCarDrive();
    show.pass(1);
    CHECK(stage->fastCar->x > 1280);
    PlayState::instance->openPauseMenu();
    show.pass(5);
    PlayState::instance->closeSubState();
    // With the second before the pause this makes 1.9 s of song, just short of two. The next 0.2 s
    // cross the limit, and the five paused seconds don't count.
    show.pass(0.9);
    CHECK(!stage->fastCarCanDrive);
    show.pass(0.2);
    CHECK(stage->fastCarCanDrive);
    CHECK(stage->fastCar->x == -12600);
}

TEST_CASE("lightning strikes after some quiet beats") {
    Show show("spooky");
    const auto stage = show.open<states::stages::Spooky>();
    // Repeats one beat 200 times, so that a strike left to chance practically must come if the
    // beat allows it. The result is the beat of the latest strike.
    const auto beats = [&](int beat) {
        stage->curBeat = beat;
        for (int i = 0; i < 200; ++i) stage->beatHit();
        return stage->lightningStrikeBeat;
    };
    CHECK(beats(8) == 0);
    CHECK(beats(9) == 9);
    CHECK(beats(9 + stage->lightningOffset) == 9);
    // A strike needs more quiet beats than the offset: after one at 9, beat 9 + offset is too
    // early and the next one will do. The sum is taken before the call, so a strike that picks a
    // new offset can't shift it.
    const int next = 10 + stage->lightningOffset;
    CHECK(beats(next) == next);
    show.pass(0.1);
    CHECK(stage->halloweenWhite->alpha > 0.4);
    show.pass(0.5);
    CHECK(stage->halloweenWhite->alpha == 0);
}

TEST_CASE("thunder opens \"monster\" once in a story") {
    Show show("spooky", "", "Monster");
    // The first round has the scene before it, with the HUD hidden and the countdown held back.
    // The second must start counting at once.
    for (const bool seen : {false, true}) {
        PlayState::isStoryMode = true;
        PlayState::seenCutscene = seen;
        const auto state = show.start();
        CHECK(state->inCutscene == !seen);
        CHECK(state->camHUD->visible == seen);
        CHECK(state->startedCountdown == seen);
        show.pass(1.2);
        CHECK(state->startedCountdown);
        CHECK(state->camHUD->visible);
        CHECK(!state->inCutscene);
    }
}
