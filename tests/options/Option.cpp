/*
 * Checks that an Option finds its default, its value and its place among the choices from the name
 * of a preference, and that setting it writes to ClientPrefs.
 */
#include "options/Option.hpp"

#include "backend/Controls.hpp"
#include "backend/Player.hpp"

#include <doctest/doctest.h>

using backend::ClientPrefs;
using options::Option;

TEST_CASE("Options are bound to preferences") {
    struct Case {
        const char *type, *variable;
        List<std::string> choices;
        Value standard, value;
        // Index of the value in choices: "Tea Time" is third, so 2. A value that isn't among them,
        // such as "Default", gives 0.
        int place;
    };
    // A null list stands for an option without choices, which is not the same as an empty list.
    const List<std::string> none{Null()}, songs = {"None", "Breakfast", "Tea Time"};
    const Case cases[] = {
        {"bool", "ghostTapping", none, true, true, 0},
        {"int", "badWindow", none, 135, 135, 0},
        {"percent", "splashAlpha", none, 0.6, 0.6, 0},
        {"string", "pauseMusic", songs, "None", "Tea Time", 2}, // back to the first choice
        {"string", "pauseMusic", List<std::string>(), "Tea Time", "Tea Time", 0},
        {" STR", "noteSkin", songs, "Default", "Default", 0},
    };
    Player player;
    for (const Case& one : cases) {
        CAPTURE(one.variable);
        const auto option = make<Option>("name", nullptr, one.variable, one.type, one.choices);
        CHECK(option->defaultValue == one.standard);
        CHECK(option->getValue() == one.value);
        CHECK(option->curOption == one.place);
    }
    const auto option = make<Option>("Bad", nullptr, "badWindow", "int");
    // The fraction is cut off, not rounded: 99, not 100.
    option->setValue(99.6);
    CHECK(ClientPrefs::data->badWindow == 99);
    // A wrong name fails when the option is made, not when it is first used.
    CHECK_THROWS(make<Option>("x", nullptr, "noSuchPreference", "int"));
}
