/*
 * Checks how Assets finds, keeps and refuses files in a fresh test folder: a bitmap stays the same
 * object until its cache entry is cleared.
 */
#include "engine/window/Assets.hpp"

#include "TestFolder.hpp"

#include <doctest/doctest.h>

TEST_CASE("Assets are read once, and missing ones are errors") {
    const TestFolder folder;
    std::filesystem::create_directories("assets/images");
    platform::Picture(3, 2).savePng("assets/images/Dot.png");
    // The id is in small letters although the file is Dot.png, so the lookup must ignore case.
    const std::string id = "week_assets:assets/images/dot.png";
    const auto bitmap = Assets::getBitmapData(id);
    CHECK(bitmap->width == 3);
    CHECK(Assets::getBitmapData(id) == bitmap);
    Assets::get_cache()->clear("week_assets:");
    CHECK(Assets::getBitmapData(id) != bitmap);
    Assets::get_cache()->clear();
    CHECK_THROWS_AS(Assets::getBitmapData("assets/../../dot.png"), Error);

    std::string heard;
    Assets::loadSound("assets/missing.ogg")
        ->onComplete([&] { heard = "loaded"; })
        ->onError([&](const std::string& error) { heard = error; });
    CHECK(heard == "There is no asset assets/missing.ogg");
}
