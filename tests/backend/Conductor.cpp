/*
 * Checks the song clock's arithmetic: times to steps and beats, tempo changes in a chart, the
 * length of sections and the rating of a hit. Times are in milliseconds, also those of
 * beatToSeconds, and four steps make a beat.
 */
#include "backend/Conductor.hpp"

#include "core/Json.hpp"

#include <cmath>
#include <doctest/doctest.h>
#include <limits>

using backend::Conductor;

namespace {
backend::ChartSong chart(const char* text) { return json::parse(text).to<backend::ChartSong>(); }
} // namespace

TEST_CASE("the song clock changes between time, steps and beats") {
    // At the starting tempo of 100 a beat lasts 600 and a step 150.
    CHECK(Conductor::getStep(1000) == doctest::Approx(1000 / 150.0));
    // It is the time that is cut to a whole number, not the step.
    CHECK(Conductor::getStepRounded(1000.9) == doctest::Approx(1000 / 150.0));
    CHECK(Conductor::getBeatRounded(1000.9) == 1);
    CHECK(Conductor::beatToSeconds(2) == 1200);

    Conductor::mapBPMChanges(chart(R"({"bpm": 120, "notes": [
        {"sectionBeats": 4}, {}, {"changeBPM": true, "bpm": 60}, null, {"changeBPM": true, "bpm": 60},
        {"sectionBeats": -1000000}, {"changeBPM": true, "bpm": 0}, {"changeBPM": true, "bpm": "fast"}]})"));
    REQUIRE(Conductor::bpmChangeMap.size() == 1);
    // Two sections of 4 beats, the second by default, are 32 steps of 125 at tempo 120, so 4000.
    // Repeating 60 is no change, and 0 or text is no tempo.
    CHECK(Value(Conductor::bpmChangeMap[0]).toString() ==
          "{stepTime : 32, songTime : 4000, bpm : 60, stepCrochet : 250}");
    CHECK(Conductor::getStep(4250) == 33);
    // Beat 9 is step 36, four steps of 250 after the change.
    CHECK(Conductor::beatToSeconds(9) == 5000);
    CHECK(Conductor::getCrotchetAtTime(4000) == 1000);
    CHECK(Conductor::getCrotchetAtTime(3999.9) == 600); // before the first change it is the live tempo
}

TEST_CASE("a tempo that no clock can follow is ignored") {
    Conductor::set_bpm(150);
    for (const double bpm : {0.0, -3.0, 1e6, std::numeric_limits<double>::infinity(), std::nan("")}) {
        CHECK(Conductor::set_bpm(bpm) == 150);
        CHECK(Conductor::crochet == 400);
    }
}

TEST_CASE("sections last whole steps") {
    const auto song = chart(R"({"notes": [{"sectionBeats": 2.5}, {"sectionBeats": 2.625}, {"sectionBeats": -4}]})");
    // 2.625 beats are 10.5 steps, rounded up to 11. A negative length gives 0, and a section past
    // the end has the usual 16.
    const int expected[] = {10, 11, 0, 16};
    for (int i = 0; i < 4; ++i) CHECK(Conductor::getSectionSteps(song, i) == expected[i]);
}

TEST_CASE("a rating covers its whole window and the last one the rest") {
    const auto rating = [](const char* name, const Value& window) {
        return Value(Ref(new Record{{"name", name}, {"hitWindow", window}}));
    };
    const List<Value> ratings{rating("sick", 45.0), rating("none", {}), rating("good", 90.0), rating("shit", 1.0)};
    // 45 is still inside its window. A rating without a window is passed over, and 90.5 falls to
    // the last one although its window is 1.
    const std::pair<double, const char*> cases[] = {{-5, "sick"}, {45, "sick"}, {45.1, "good"}, {90.5, "shit"}};
    for (const auto& [difference, name] : cases)
        CHECK(Conductor::judgeNote(ratings, difference).get("name").toString() == name);
    CHECK(Conductor::judgeNote(List<Value>()).isNull());
}
