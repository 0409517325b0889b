/*
 * Checks where a note splash is put, how fast it plays, when it ends and which colours it takes. A
 * case makes a small atlas and, if it needs one, a text file beside it, then calls setupNoteSplash
 * and reads the fields. Settings are shared through NoteSplash::configs under the skin's name, so
 * what one splash has read can hold for later ones.
 */
#include "Band.hpp"

#include "core/Json.hpp"
#include "objects/NoteSplash.hpp"

#include <doctest/doctest.h>

using objects::Note;
using objects::NoteSplash;

namespace {
// Two full sets of four colours and the start of a third. The expected maxAnims of 2 means that an
// unfinished set doesn't count.
void splashSkin(const std::string& name) {
    Band::atlas(name, 100,
                {"burst purple 10", "burst blue 10", "burst green 10", "burst red 10", "burst purple 20",
                 "burst blue 20", "burst green 20", "burst red 20", "burst purple 30"});
}
} // namespace

TEST_CASE_FIXTURE(Band, "What the file beside a splash says") {
    const std::string skin = "noteSplashes/noteSplashes";
    splashSkin(skin);
    const struct {
        const char* text;
        // Offsets add to a base of 10. The file's third line is for lane 0, so lane 1 takes "2
        // -3.5" from the fourth: 12 and 6.5. A missing or unreadable part adds nothing.
        double x, y; // of lane 1
        int slowest, fastest;
    } cases[] = {
        {"burst\n24 24\n1 1\n2 -3.5\n3 3\n4 4", 12, 6.5, 24, 24},
        {"burst\r\n24 24\r\n\r\n  2   \r\n", 12, 10, 24, 24},
        {"burst\n24 24", 10, 10, 24, 24},
        {"burst\n24 24\nx y\nx y", 10, 10, 24, 24},
        {"burst\n24  24\n0 0", 10, 10, 0, 24},
        {"burst", 10, 10, 0, 0},
    };
    for (const auto& expected : cases) {
        CAPTURE(expected.text);
        files::write("assets/shared/images/" + skin + ".txt", expected.text);
        const auto splash = make<NoteSplash>();
        splash->setupNoteSplash(0, 0, 1);
        CHECK(splash->maxAnims == 2);
        CHECK(splash->offset->x == expected.x);
        CHECK(splash->offset->y == expected.y);
        CHECK(splash->animation->curAnim->frameRate >= expected.slowest);
        CHECK(splash->animation->curAnim->frameRate <= expected.fastest);
        // Six seconds at most, so a splash that never ends fails the check instead of hanging the
        // test. One at 0 frames a second must end too.
        for (int i = 0; i < 60 && splash->alive; ++i) splash->update(0.1);
        CHECK(!splash->alive);
        splash->destroy(); // forgets the file
    }
}

TEST_CASE_FIXTURE(Band, "What a script puts in the file's place holds for splashes that are there already") {
    const std::string skin = "noteSplashes/noteSplashes";
    splashSkin(skin);
    files::write("assets/shared/images/" + skin + ".txt", "burst\n24 24\n1 1");
    const auto splash = make<NoteSplash>();
    splash->setupNoteSplash(0, 0);
    const auto other = make<objects::SplashConfigData>();
    other->offsets.push({5, 6});
    NoteSplash::configs.set(skin, other);
    splash->setupNoteSplash(0, 0);
    CHECK(splash->offset->x == 15);
    // A list of pairs gives 10 + 7 = 17; bare numbers aren't pairs and leave the 10.
    for (const auto& [record, x] : {std::pair(R"({"offsets": [[7, 8]]})", 17), {R"({"offsets": [7, 8]})", 10}}) {
        Value(NoteSplash::configs).call("set", {skin, json::parse(record)});
        splash->setupNoteSplash(0, 0);
        CHECK(splash->offset->x == x);
    }
}

TEST_CASE_FIXTURE(Band, "Splashes without pictures go by themselves") {
    const auto splash = make<NoteSplash>();
    // Without an atlas no animation can end the splash, so time must do it, between 0.3 and 0.6
    // seconds.
    splash->setupNoteSplash(0, 0, 0, make<Note>(0, 0));
    splash->update(0.3);
    CHECK(splash->alive);
    splash->update(0.3);
    CHECK(!splash->alive);
}

TEST_CASE_FIXTURE(Band, "A splash takes the colours of its note") {
    splashSkin("noteSplashes/noteSplashes");
    const auto splash = make<NoteSplash>();
    const auto red = [&] { return splash->rgbShader->shader->parameter("r")->value[0].to<double>() * 255; };
    const auto strength = [&] { return splash->rgbShader->shader->parameter("mult")->value[0].to<double>(); };
    const auto note = make<Note>(0, 0);
    splash->setupNoteSplash(0, 0, 0, note);
    CHECK(red() == doctest::Approx(0xC2));
    CHECK(strength() == 1);
    note->noteSplashData->r = int(0xFF102030);
    splash->setupNoteSplash(0, 0, 0, note);
    CHECK(red() == doctest::Approx(0x10));
    CHECK(*note->rgbShader->r == int(0xFF102030));
    // The last setup left 0x10 here; without a note the splash must not keep it.
    splash->setupNoteSplash(0, 0, 0);
    CHECK(red() == doctest::Approx(0xC2));
    note->noteSplashData->useRGBShader = false;
    splash->setupNoteSplash(0, 0, 0, note);
    CHECK(strength() == 0);
}
