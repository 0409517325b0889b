/*
 * Checks the value helpers with fixed inputs, mostly at their edges: text for times and sizes,
 * ranges, seeded chance, colours and signals. The cases share nothing. Results are wrapped in
 * Value where null must be compared as well.
 */
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxMath.hpp"
#include "engine/values/FlxRandom.hpp"
#include "engine/values/FlxSignal.hpp"
#include "engine/values/FlxStringUtil.hpp"

#include <doctest/doctest.h>

TEST_CASE("Numbers as text") {
    CHECK(FlxStringUtil::formatTime(65.29) == "1:05");
    CHECK(FlxStringUtil::formatTime(65.29, true) == "1:05.29");
    CHECK(FlxStringUtil::formatTime(3600) == "60:00");
    CHECK(FlxStringUtil::formatTime(-5) == "-0:05");
    CHECK(FlxStringUtil::formatBytes(500) == "500Bytes");
    // A unit is 1024 of the one before: 5e9 divided by 1024 three times is 4.66.
    CHECK(FlxStringUtil::formatBytes(1536) == "1.5kB");
    CHECK(FlxStringUtil::formatBytes(5e9) == "4.66GB");
}

TEST_CASE("Ranges") {
    CHECK(FlxMath::wrap(-1, 0, 3) == 3);
    CHECK(FlxMath::wrap(4, 0, 3) == 0);
    // The range has three places, so -9 lies two whole rounds below -3.
    CHECK(FlxMath::wrap(-9, -3, -1) == -3);
    CHECK(FlxMath::wrap(5, 0, -1) == 0); // an empty list's last entry
    CHECK(FlxMath::bound(5, {}, 3) == 3);
    // A half goes up, not away from zero. In the next check, scaling by 1e20 would overflow, so
    // the number comes back as it is.
    CHECK(FlxMath::roundDecimal(-2.5, 0) == -2);
    CHECK(FlxMath::roundDecimal(1.005e300, 20) == 1.005e300);
}

TEST_CASE("Chance keeps to its bounds and follows from the seed") {
    const auto random = make<FlxRandom>(), twin = make<FlxRandom>();
    random->set_seed(5);
    twin->set_seed(5);
    int counts[4] = {};
    for (int i = 0; i < 4000; ++i) {
        // The bounds may be swapped, and a double or outside entry among the excluded changes
        // nothing: 0, 2 and 3 remain, about 1333 draws each.
        const int drawn = random->int_(3, 0, {1, 1, 7});
        REQUIRE(drawn == twin->int_(3, 0, {1, 1, 7}));
        ++counts[drawn];
    }
    CHECK(counts[1] == 0);
    for (const int place : {0, 2, 3}) CHECK(std::abs(counts[place] - 1333) < 150);
    // Nothing is left to draw, yet the result keeps to the bounds.
    CHECK(random->int_(2, 2, {2}) == 2);
    CHECK(random->int_() >= 0);
    for (int i = 0; i < 1000; ++i) {
        const double drawn = random->float_(1, -1);
        REQUIRE((drawn >= -1 && drawn < 1));
    }
    CHECK(Value(random).call("int", {4, 4}) == Value(4));
    CHECK(Value(random).call("bool", {0}) == Value(false));
    CHECK(random->getObject(List<Value>()).isNull());
}

TEST_CASE("Colours") {
    // Names ignore case and outer spaces; six digits are opaque, and a wrong length or a sign
    // gives null.
    const std::pair<const char*, Maybe<int>> texts[] = {
        {" Red ", 0xFFFF0000}, {"#102030", 0xFF102030}, {"0x80102030", 0x80102030},
        {"#12345", nullptr},   {"#12345G", nullptr},    {"fromInt", nullptr},
        {"", nullptr},         {"#+12345", nullptr},
    };
    for (const auto& [text, color] : texts) CHECK(Value(FlxColor::fromString(text)) == Value(color));
    CHECK(FlxColor::fromHSB(0, 1, 1) == FlxColor::RED);
    CHECK(FlxColor::fromHSB(-60, 1, 1) == FlxColor::MAGENTA);
    CHECK(FlxColor::fromHSB(180, 0.5, 1) == int(0xFF80FFFF));
    CHECK(FlxColor::fromHSL(120, 1, 0.5, 0) == 0x0000FF00);
    CHECK(FlxColor::fromCMYK(0, 1, 1, 0.5) == int(0xFF800000));
    CHECK(FlxColor::fromRGB(300, -5, 16) == int(0xFFFF0010));
}

TEST_CASE("Listeners may leave while a signal goes round") {
    const auto signal = make<FlxSignal>();
    std::string heard;
    Function second = [&](const Value& word) { heard += "2" + word.toString(); };
    const Function first = [&] {
        heard += "1";
        signal->remove(second);
    };
    signal->add(first);
    signal->add(second);
    signal->add(second);
    signal->dispatch("!");
    signal->dispatch("?");
    // second was added twice but is heard once, and still in the first round, although first has
    // just removed it.
    CHECK(heard == "12!1");
}
