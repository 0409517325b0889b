/*
 * Plays a cutscene of three seconds in steps of one and records its callbacks in a single string,
 * whose bars mark the ends of steps.
 */
#include "cutscenes/CutsceneHandler.hpp"

#include "states/Song.hpp"

#include <doctest/doctest.h>

using cutscenes::CutsceneHandler;

TEST_CASE("a cutscene calls by time, then cleans up") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": []})");
    const auto state = song.start();
    const auto scene = make<CutsceneHandler>();
    std::string calls;
    const auto say = [&](const char* what) { return [&calls, what] { calls += what; }; };
    scene->endTime = 3;
    scene->onStart = say("start ");
    scene->finishCallback = say("end ");
    scene->timer(2, say("c "));
    // The scene keeps this function, so holding the scene strongly would keep both alive for good.
    // The new timer's 0.5 has already passed at second 1, so it fires in the same step.
    scene->timer(1, [&, again = Weak(scene)] {
        calls += "a ";
        again->timer(0.5, say("late "));
    });
    scene->timer(2, say("d "));
    scene->timer(3, say("last "));
    scene->timer(9, say("never "));
    scene->timer(1.5, {});
    const auto owned = make<FlxSprite>(), free = make<FlxSprite>();
    state->add(owned);
    state->add(free);
    scene->push(owned);

    scene->update(100); // the first frame doesn't count
    CHECK(calls == "");
    for (int second = 0; second < 4; ++second) {
        if (scene->exists) scene->update(1);
        calls += "| ";
    }
    // At second 3 the finish callback comes before the timer due then; the later timer is dropped.
    CHECK(calls == "start a late | c d | end last | | ");
    CHECK_FALSE(state->members.contains(owned));
    CHECK_FALSE(state->members.contains(scene));
    CHECK(state->members.contains(free));
}
