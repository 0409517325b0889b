#include "backend/CoolUtil.hpp"

#include "Player.hpp"
#include "engine/window/Sprite.hpp"

#include <doctest/doctest.h>

using backend::CoolUtil;

TEST_CASE("the desktop opens addresses and folders for scripts, but no file") {
    Player player({{"mods/A/run.jar", ""}});
    for (const std::string file : {"mods/A/run.jar", "./a:b", "-x:y", "a.b:c", "file:///run.jar", "FILE:run.jar", ""})
        Lib::getURL(file);
    CoolUtil::openFolder("mods/A/run.jar");
    CHECK(player.machine->opened.empty());

    Lib::getURL("mailto:a@b.org");
    CoolUtil::browserLoad("b.org/a\r");
    CoolUtil::openFolder("mods/A/");
    CHECK(player.machine->opened ==
          std::vector<std::string>{"mailto:a@b.org", "https://b.org/a", std::filesystem::current_path() / "mods/A"});
}
