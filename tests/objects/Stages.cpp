/*
 * Runs stages on a small screen instead of the whole play state. The screen is switched to and
 * stepped before a stage is made, because a stage joins the screen that is current; from then on
 * it reads and changes the screen's members, such as the zoom.
 */
#include "Band.hpp"

#include "objects/Character.hpp"
#include "states/stages/StageWeek1.hpp"

#include <doctest/doctest.h>

using backend::BaseStage;
using states::stages::StageWeek1;

namespace {
// A screen with some of what the play state has.
struct Hall : backend::MusicBeatState {
    // The two places tell the checks whom the light stands on: 100 or 700.
    Ref<objects::Character> dad = make<objects::Character>(100), boyfriend = make<objects::Character>(700);
    double defaultCamZoom = 1;
    void create() override {}
};
} // namespace

CLASS(Hall, "test.Hall", backend::MusicBeatState) { MEMBERS(dad, boyfriend, defaultCamZoom); }

TEST_CASE_FIXTURE(Band, "The spotlight") {
    const auto hall = make<Hall>();
    FlxG::switchState(hall);
    game->step(0);
    const auto stage = make<StageWeek1>();
    CHECK(hall->stages[0] == stage);
    CHECK(hall->members.size() == 5);
    const auto event = [&](Maybe<double> mode) { stage->eventCalled("Dadbattle Spotlight", "", "", mode, {}, 0); };

    event(1); // no song has made its things yet
    CHECK(hall->defaultCamZoom == 1);
    stage->eventPushed(new Record{{"event", "Another"}});
    CHECK(!stage->dadbattleFog);
    stage->eventPushed(new Record{{"event", "Dadbattle Spotlight"}});
    const struct {
        Maybe<double> mode;
        bool visible;
        double zoom, x;
    } cases[] = {{0.5, true, 1.12, 100}, {2.0, true, 1.12, 100}, {2.5, true, 1.12, 700},
                 {{}, false, 1, 700},    {3.0, false, 1, 700},   {1.0, true, 1.12, 100}};
    // The rows share one stage, so their order counts: the empty mode hides the light but leaves
    // it at 700, where 2.5 put it. The zoom goes to 1.12 once and isn't raised again by the second
    // row.
    for (const auto& expected : cases) {
        event(expected.mode);
        CHECK(stage->dadbattleLight->visible == expected.visible);
        CHECK(hall->defaultCamZoom == doctest::Approx(expected.zoom));
        CHECK(stage->dadbattleLight->x == expected.x);
    }
    for (int i = 0; i < 20; ++i) game->step(0.1); // the smoke of the last round doesn't hide this one's
    CHECK(stage->dadbattleFog->visible);
    CHECK(stage->dadbattleFog->alpha == doctest::Approx(0.7));
    CHECK(stage->dadbattleLight->alpha == 0.375);
}

TEST_CASE_FIXTURE(Band, "What a screen lacks reads as nothing") {
    FlxG::switchState(make<Hall>());
    game->step(0);
    const auto stage = make<BaseStage>();
    CHECK(!stage->onPlayState);
    CHECK(!stage->get_gf());
    CHECK(stage->get_dad());
    CHECK(!stage->get_canPause());
    CHECK(!stage->startCountdown());
    // The first default stays; a later one doesn't replace it.
    stage->setDefaultGF("gf-car");
    stage->setDefaultGF("gf");
    CHECK(states::PlayState::SONG.gfVersion() == "gf-car");
    // The screen has no gf to put this behind, yet it must be added all the same.
    stage->addBehindGF(make<FlxBasic>());
    CHECK(stage->get_members().size() == 1);
}
