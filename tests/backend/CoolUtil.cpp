/*
 * Checks what scripts may have the desktop open, and how numbers are cut to decimals. The machine
 * notes what it was asked to open instead of opening it.
 */
#include "backend/CoolUtil.hpp"

#include "Player.hpp"
#include "engine/window/Sprite.hpp"

#include <doctest/doctest.h>

using backend::CoolUtil;

TEST_CASE("the desktop opens addresses and folders for scripts, but no file") {
    Player player({{"mods/A/run.jar", ""}});
    for (const std::string file : {"mods/A/run.jar", "./a:b", "-x:y", "a.b:c", "file:///run.jar", "FILE:run.jar", ""})
        Lib::getURL(file);
    // A file given as a folder is refused too.
    CoolUtil::openFolder("mods/A/run.jar");
    CHECK(player.machine->opened.empty());

    Lib::getURL("mailto:a@b.org");
    CoolUtil::browserLoad("b.org/a\r");
    CoolUtil::openFolder("mods/A/");
    CHECK(player.machine->opened ==
          std::vector<std::string>{"mailto:a@b.org", "https://b.org/a", std::filesystem::current_path() / "mods/A"});
}

TEST_CASE("numbers are cut to decimals, not below what they are") {
    CHECK(CoolUtil::floorDecimal(0.29, 2) == 0.29); // .29 * 100 is 28.999999999999996
    CHECK(CoolUtil::floorDecimal(4321.123456789, 9) == 4321.123456789);
    CHECK(CoolUtil::floorDecimal(0.299, 2) == 0.29);
    // Cut means down, so a negative number moves away from zero.
    CHECK(CoolUtil::floorDecimal(-0.291, 2) == -0.3);
    CHECK(CoolUtil::floorDecimal(6e9, 0) == 6e9);
    // Times 10^20 this overflows a double, so it has to come back unchanged.
    CHECK(CoolUtil::floorDecimal(1e300, 20) == 1e300);
}
