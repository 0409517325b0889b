/*
 * Drives timers and tweens by hand, with managers that are made anew for each Clock case and time
 * that passes only when a test says so. The tests write down callbacks and values and compare them
 * with what the given steps must yield. Lamp is the object whose members the tweens look up by
 * name. Some cases also compare the number of living objects with that at the start, to see that
 * finished timers and tweens let go of what they held.
 */
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxPoint.hpp"

#include <doctest/doctest.h>
#include <fmt/format.h>

namespace {
struct Clock {
    Clock() {
        FlxTimer::globalManager = make<FlxTimerManager>();
        FlxTween::globalManager = make<FlxTweenManager>();
        if (!FlxG::log) FlxG::log = make<LogFrontEnd>();
        // Counted last, so that the managers and the log belong to the starting number. A log made
        // here stays for later cases.
        alive = Object::alive;
    }
    ~Clock() {
        FlxTimer::globalManager = nullptr;
        FlxTween::globalManager = nullptr;
    }
    void pass(double seconds) {
        FlxTimer::globalManager->update(seconds);
        FlxTween::globalManager->update(seconds);
    }
    int alive;
};

struct Lamp : Object {
    // light is written through set_light, which allows at most 1. watts has no such setter, and a
    // tween can't write it.
    Watched<double, Lamp> light{1}, watts{5};
    Ref<FlxPoint> scale = make<FlxPoint>(1, 1);
    std::string name = "lamp";
    double set_light(double value) { return light = std::min(value, 1.0); }
};
} // namespace
CLASS(Lamp, "test.Lamp", Object) { MEMBERS(light, watts, scale, name); }

TEST_CASE_FIXTURE(Clock, "A timer counts every loop of a frame, calls back once and carries the rest over") {
    std::vector<std::string> calls;
    // The negative time counts as 0.5. At 1.3 two loops are over and make one call, "2 2 false";
    // 1.6 completes the third. The next 9 seconds hold far more loops, but only the fourth is
    // left, and after it nothing is called.
    const auto timer = make<FlxTimer>()->start(
        -0.5,
        [&](const Ref<FlxTimer>& self) {
            calls.push_back(fmt::format("{} {} {}", *self->elapsedLoops, self->get_loopsLeft(), *self->finished));
        },
        4);
    pass(0.4);
    CHECK(calls.empty());
    pass(0.9); // 1.3
    pass(0.3); // 1.6
    pass(9);
    pass(9);
    CHECK(calls == std::vector<std::string>{"2 2 false", "3 1 false", "4 0 true"});
}

TEST_CASE_FIXTURE(Clock, "A timer may be reset, and everything cleared, from a callback") {
    int calls = 0;
    make<FlxTimer>()->start(0.3, [&](const Ref<FlxTimer>& self) {
        // The first two calls start the timer again and the third lets it end, though two seconds
        // would have room for more.
        if (++calls < 3) self->reset();
    });
    for (int i = 0; i < 20; ++i) pass(0.1);
    CHECK(calls == 3);

    make<FlxTimer>()->start(
        0, [&] { ++calls; }, 0); // endless: once a frame
    for (int i = 0; i < 5; ++i) pass(0.1);
    CHECK(calls == 8);

    // All three timers are due in the next frame. The endless one comes first and makes 9 of the
    // 8, then the list is cleared, and the last one must not run although its time has come.
    make<FlxTimer>()->start(0.1, [] { FlxTimer::globalManager->clear(); });
    make<FlxTimer>()->start(0.1, [&] { calls = 100; });
    pass(1);
    pass(1);
    CHECK(calls == 9);
    CHECK(Object::alive == alive);
}

TEST_CASE_FIXTURE(Clock, "A tween reads its start after the delay, writes through setters and arrives exactly") {
    const auto lamp = make<Lamp>();
    std::string story;
    const auto tween = FlxTween::tween(
        lamp, {{"light", 0.1}, {"scale.x", 3}}, 1,
        {.ease = FlxEase::backOut,
         .startDelay = 0.5,
         .onStart = [&] { story += "start "; },
         .onUpdate = [&] { story += "."; },
         .onComplete = [&](const Ref<FlxTween>& self) { story += *self->finished ? " end" : " too early"; }});
    pass(0.4);
    // Happens during the delay, so the tween of x sets out from 2. The y of 5 shows that "scale.x"
    // touches nothing else.
    lamp->scale->set(2, 5);
    // One second has passed, half of it after the delay. backOut is already beyond its target
    // there.
    pass(0.6);
    CHECK(lamp->scale->x > 2.5);
    CHECK(lamp->scale->y == 5);
    pass(0.7);
    CHECK(*lamp->light == 0.1);
    CHECK(*lamp->scale->x == 3);
    // One dot for each update after the start: the waiting step adds none, and the last step adds
    // one before the end.
    CHECK(story == "start .. end");
    pass(1);
    CHECK(story == "start .. end");
}

TEST_CASE_FIXTURE(Clock, "Types of tweens") {
    using enum FlxTweenType;
    // Quarters and halves are exact in binary, so the values can be compared without tolerance.
    // PINGPONG, for instance, reaches 8 after two steps and 0 after four, which makes two
    // completions in five steps.
    const struct {
        FlxTweenType type;
        std::vector<double> values; // every quarter of a second of a tween of half a second from 0 to 8
        int completions;
    } cases[] = {
        {ONESHOT, {4, 8, 8, 8, 8}, 1},  {BACKWARD, {4, 0, 0, 0, 0}, 1}, {LOOPING, {4, 8, 4, 8, 4}, 2},
        {PINGPONG, {4, 8, 4, 0, 4}, 2}, {PERSIST, {4, 8, 8, 8, 8}, 1},
    };
    for (const auto& [type, expected, completions] : cases) {
        double value = 0;
        int ends = 0, listed = 0;
        std::vector<double> values;
        FlxTween::num(0, 8, 0.5, {.type = type, .onComplete = [&] { ++ends; }}, [&](double now) { value = now; });
        for (size_t i = 0; i < expected.size(); ++i) {
            pass(0.25);
            values.push_back(value);
        }
        CHECK(values == expected);
        CHECK(ends == completions);
        FlxTween::globalManager->forEach([&] { ++listed; });
        // Only ONESHOT and BACKWARD leave the manager when they are done; PERSIST stands still at
        // 8 but stays listed.
        CHECK(listed == (type != ONESHOT && type != BACKWARD));
        FlxTween::globalManager->clear();
    }
}

TEST_CASE_FIXTURE(Clock, "Tweens of nothing, of what is no number and of no duration end by themselves") {
    {
        const auto lamp = make<Lamp>();
        bool completed = false;
        // A text, a number without a setter, a missing member and three paths that lead nowhere.
        // Each tween is finished after one update without calling onComplete.
        for (const char* path : {"name", "watts", "nothing", "scale.z", "name.x", "nothing.x"}) {
            const auto tween = FlxTween::tween(lamp, {{path, 1}}, 1, {.onComplete = [&] { completed = true; }});
            pass(0.1);
            CHECK(*tween->finished);
        }
        CHECK(!completed);
        // Even without a duration the end waits for the next update, so the caller can finish its
        // own work first.
        FlxTween::tween(lamp, {{"light", 0.5}}, 0, {.onComplete = [&] { completed = true; }});
        CHECK(!completed);
        pass(0.01);
        CHECK(completed);
        CHECK(*lamp->light == 0.5);

        // The way scripts take: class, function and options are all found by name. quadIn gives
        // 0.5 * 0.5 = 0.25 half-way, hence 1.25 between 1 and 2.
        Value type = Class::byName("flixel.tweens.FlxTween");
        const Ref record = new Record{{"a", 1}};
        type.call("tween", {record, Ref(new Record{{"a", 2}}), 1,
                            Ref(new Record{{"ease", Value(Class::byName("flixel.tweens.FlxEase")).get("quadIn")}})});
        pass(0.5);
        CHECK(record->get("a") == Value(1.25));
        // Would set completed back to false if a cancelled tween still reported its end.
        const auto cancelled = FlxTween::num(0, 1, 1, {.onComplete = [&] { completed = false; }});
        cancelled->cancel();
        pass(2);
        CHECK(completed);
    }
    // Stands behind the inner block, because the lamp, the record and the tweens held there must
    // be gone before counting.
    CHECK(Object::alive == alive);
}

TEST_CASE("Every ease begins at 0, ends at 1 and is in the middle half-way") {
    const Class* eases = Class::byName("flixel.tweens.FlxEase");
    // The loop tests whatever the class lists, so the number has to be changed along with the
    // list; it catches an ease that drops out unnoticed.
    CHECK(eases->statics().size() == 37);
    for (const Member& ease : eases->statics()) {
        CAPTURE(ease.name);
        const auto at = [&](double t) { return ease.call(nullptr, std::vector<Value>{t}).to<double>(); };
        CHECK(at(0) == doctest::Approx(0).epsilon(0.001));
        CHECK(at(1) == doctest::Approx(1).epsilon(0.001));
        // Only those that ease at both ends pass through the middle at 0.5.
        if (ease.name.ends_with("InOut")) CHECK(at(0.5) == doctest::Approx(0.5).epsilon(0.001));
    }
    // The second arc of the bounce: 7.5625 * (0.5 - 1.5 / 2.75)² + 0.75.
    CHECK(FlxEase::bounceOut(0.5) == doctest::Approx(0.765625));
    // 3 * 0.25² - 2 * 0.25³ = 0.1875 - 0.03125.
    CHECK(FlxEase::smoothStepInOut(0.25) == doctest::Approx(0.15625));
    // The wave is at its peak there, so 2 to the power of -10 * 0.2 is added to 1 in full.
    CHECK(FlxEase::elasticOut(0.2) == doctest::Approx(1.25));
}
