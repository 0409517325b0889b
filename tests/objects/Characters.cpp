/*
 * Checks characters, health icons and bars against small files that each test writes before it
 * makes the object. Time passes only through the seconds handed to update(), so animations and
 * timers can be followed to a hundredth of a second. Shots and singing also depend on the
 * Conductor's static values, which the tests set themselves. Several tests go on using an object
 * whose files are broken or which is already destroyed; there the calls merely have to return.
 */
#include "Band.hpp"

#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"

#include <doctest/doctest.h>

using backend::Conductor;
using objects::Bar;
using objects::Character;
using objects::HealthIcon;
using objects::Note;

namespace {
// A character with these animations of one frame each, in an atlas of its own.
void character(const std::string& name, std::initializer_list<std::string> animations, const std::string& more = "") {
    // The text given as more goes in front of "animations", so it must end with a comma.
    std::string text =
        "{\"image\": \"" + name + "\", \"scale\": 1, \"sing_duration\": 4, " + more + "\"animations\": [";
    // The second offset is the length of the animation's name, which lets a test see whose offsets
    // are applied: "singLEFT" gives 8. One frame at 10 fps lasts 0.1 s.
    for (const std::string& animation : animations)
        text += "{\"anim\": \"" + animation +
                "\", \"name\": \"pose\", \"fps\": 10, \"loop\": false, \"offsets\": [3, " +
                std::to_string(animation.size()) + "]},";
    // This turns the comma after the last animation into the closing bracket, so the list needs at
    // least one entry; with none, the opening bracket would be overwritten.
    text.back() = ']';
    files::write("assets/shared/characters/" + name + ".json", text + "}");
    Band::atlas(name, 200, {"pose0000"});
}

std::string pose(const Character& character) { return character.getAnimationName(); }
} // namespace

TEST_CASE_FIXTURE(Band, "Broken character files leave a character that stands there") {
    atlas("figure", 200, {"pose0000", "pose0001"});
    // Text that isn't a JSON object is logged as an error and leaves scale 1, while an empty
    // object loads quietly and leaves scale 0. Values of the wrong type fall back one by one:
    // "scale": true gives 1, and a position of [5] still sets x. In the last case all three
    // animations get offsets, even "gone", whose name matches no frame.
    const struct {
        const char *text, *icon;
        double scale, x;
        size_t animations;
        const char* log;
    } cases[] = {
        {"", "face", 1, 0, 0, "Error loading character file of \"odd\""},
        {"[1, 2]", "face", 1, 0, 0, "Error loading character file of \"odd\""},
        {"{", "face", 1, 0, 0, "Error loading character file of \"odd\""},
        {"{}", "face", 0, 0, 0, ""},
        {R"({"image": null, "position": 7, "healthicon": 3, "animations": {}, "scale": 2})", "face", 2, 0, 0, ""},
        {R"({"image": "lost", "position": [], "healthicon": "odd", "scale": 1, "animations": [null, {"anim": "idle"},
            {"name": "pose"}, 5]})",
         "odd", 1, 0, 0, "odd has an animation without a name"},
        {R"({"image": "figure", "position": [5], "scale": true, "animations": [{"anim": "idle", "name": "pose",
            "fps": 23.9, "loop": 1, "indices": [], "offsets": [1]}, {"anim": "gone", "name": "nothing", "fps": "x",
            "indices": [9, -1, null]}, {"anim": "all", "name": ""}]})",
         "face", 1, 5, 3, ""},
    };
    for (const auto& expected : cases) {
        CAPTURE(expected.text);
        files::write("assets/shared/characters/odd.json", expected.text);
        // Otherwise a message from the case before could satisfy said() below.
        log().clear();
        const auto odd = make<Character>(0, 0, std::string("odd"));
        CHECK(odd->healthIcon == expected.icon);
        CHECK(odd->scale->x == expected.scale);
        CHECK(odd->positionArray[0] == expected.x);
        CHECK(odd->animOffsets.size() == expected.animations);
        // An empty log text means that the log isn't looked at, not that it has to be empty.
        CHECK((!*expected.log || said(expected.log)));
        // Nothing is compared from here on: playing, dancing and drawing must get by without
        // usable animations, and also after destroy().
        odd->playAnim("idle", true);
        odd->update(0.1);
        odd->dance();
        odd->draw();
        odd->destroy();
        odd->update(0.1);
        odd->playAnim("idle");
        odd->dance();
    }
}

TEST_CASE_FIXTURE(Band, "Who has no file is the shadow of the default character") {
    // The file says flip_x true. The player flag turns that round, so the stranger ends up
    // unflipped, while the default character, made without the flag, stays flipped.
    character("bf", {"idle"}, "\"flip_x\": true, \"healthbar_colors\": [1, 2, 3], ");
    const auto stranger = make<Character>(0, 0, std::string("stranger"), true);
    // The name asked for is kept, although picture and colours come from the file of "bf".
    CHECK(stranger->curCharacter == "stranger");
    CHECK(stranger->imageFile == "bf");
    CHECK(*stranger->color == int(0xFF000000));
    CHECK(stranger->alpha == 0.6);
    CHECK(!stranger->flipX);
    CHECK(make<Character>()->flipX);
    CHECK(stranger->healthColorArray[2] == 3);
}

TEST_CASE_FIXTURE(Band, "Dancing, singing and what ends them") {
    character("dad", {"idle", "singLEFT", "singLEFTmiss", "singUP", "singUP-loop", "hey"});
    character("gf", {"danceLeft", "danceRight", "singLEFT", "idle-alt"});
    Conductor::stepCrochet = 150;

    const auto dad = make<Character>(0, 0, std::string("dad"));
    CHECK(pose(*dad) == "idle");
    // A single idle animation is danced every second beat, a pair of danceLeft and danceRight on
    // every beat, as with "gf" below.
    CHECK(dad->danceEveryNumBeats == 2);
    CHECK(dad->hasMissAnimations);
    dad->playAnim("singLEFT", true);
    CHECK(dad->offset->y == 8);
    // With steps of 150 ms, 4.4 steps are 0.66 s: after 0.6 s the character still sings, after
    // 0.67 s it has gone back to idle and the timer starts again from 0.
    dad->update(0.6);
    CHECK(pose(*dad) == "singLEFT");
    dad->update(0.07); // 4.4 steps
    CHECK(pose(*dad) == "idle");
    CHECK(dad->holdTimer == 0);

    dad->playAnim("singLEFTmiss", true);
    // The first update runs the 0.1 s animation to its end, and the second, which takes no time,
    // lets the character react to it. The idle that follows counts as finished at once.
    dad->update(0.2);
    dad->update(0);
    CHECK(pose(*dad) == "idle");
    CHECK(dad->isAnimationFinished());
    // An animation that has ended passes into the one with the same name plus "-loop", if there is
    // one.
    dad->playAnim("singUP", true);
    dad->update(0.2);
    dad->update(0);
    CHECK(pose(*dad) == "singUP-loop");

    dad->playAnim("hey", true);
    // While specialAnim is set, dance() changes nothing. After 0.5 s the timer has 0.1 s left, so
    // the next 0.11 s use it up and bring idle back.
    dad->specialAnim = true;
    dad->heyTimer = 0.6;
    dad->update(0.5);
    dad->dance();
    CHECK(pose(*dad) == "hey");
    dad->update(0.11);
    CHECK(pose(*dad) == "idle");

    const auto bf = make<Character>(0, 0, std::string("dad"), true);
    bf->playAnim("singLEFT", true);
    bf->update(5);
    CHECK(pose(*bf) == "singLEFT"); // the play state ends it

    const auto gf = make<Character>(0, 0, std::string("gf"));
    // Making the character has already danced once, to the right, so the next dance() goes left.
    CHECK(pose(*gf) == "danceRight");
    CHECK(gf->danceEveryNumBeats == 1);
    gf->playAnim("singLEFT");
    gf->dance();
    CHECK(pose(*gf) == "danceLeft");
    gf->idleSuffix = "-alt";
    // The suffix counts only once this has looked at the animations again. There is no
    // danceLeft-alt or danceRight-alt, so the pair gives way to idle-alt and its two beats.
    gf->recalculateDanceIdle();
    CHECK(gf->danceEveryNumBeats == 2);
    gf->dance();
    CHECK(pose(*gf) == "idle-alt");
}

TEST_CASE_FIXTURE(Band, "A figure from a texture atlas behaves like one from a sheet") {
    character("doll", {"idle", "singLEFT", "singLEFT-loop"});
    doll("pose", 3);
    // Animation.json alone still marks the character as one with a texture atlas, but without the
    // sprite map no animation can start, and update() has to cope with that.
    std::filesystem::remove("assets/shared/images/doll/spritemap1.json");
    const auto broken = make<Character>(0, 0, std::string("doll"));
    CHECK(broken->isAnimateAtlas);
    CHECK(broken->isAnimationNull());
    broken->update(1);

    // This call has to come before the next line, whose variable hides the fixture's function of
    // the same name.
    doll("pose", 3);
    const auto doll = make<Character>(50, 60, std::string("doll"));
    CHECK(pose(*doll) == "idle");
    CHECK(!doll->isAnimationFinished());
    doll->finishAnimation();
    CHECK(doll->isAnimationFinished());
    doll->playAnim("singLEFT", true);
    doll->set_animPaused(true);
    doll->update(0.1);
    CHECK(pose(*doll) == "singLEFT");
    doll->set_animPaused(false);
    // Three frames are over within 0.4 s even at 10 fps. Unlike with a sheet, the same update that
    // ends the animation moves on to the loop.
    doll->update(0.4);
    CHECK(pose(*doll) == "singLEFT-loop");
    doll->set_alpha(0.5);
    // The inner atlas is compared after a draw, when it must show the character's position, alpha
    // and colours.
    doll->draw();
    CHECK(doll->atlas->x == 50);
    CHECK(doll->atlas->alpha == 0.5);
    doll->colorTransform->redMultiplier = 0.3;
    doll->draw();
    CHECK(doll->atlas->colorTransform->redMultiplier == 0.3);
    doll->destroy();
    doll->update(0.1);
    doll->dance();
}

TEST_CASE_FIXTURE(Band, "Shots come at their times, if there are any") {
    character("pico-speaker", {"shoot1", "shoot2", "shoot3", "shoot4"});
    CHECK(make<Character>(0, 0, std::string("pico-speaker"))->animationNotes.empty());

    // The song's name leads to its folder in lower case: "Guns" is looked up in data/guns.
    states::PlayState::SONG.set("song", "Guns");
    files::write("assets/shared/data/guns/picospeaker.json",
                 R"({"song": {"song": "Guns", "notes": [{"sectionNotes": [[200, 1], [100, 5]]}]}})");
    const auto pico = make<Character>(0, 0, std::string("pico-speaker"));
    REQUIRE(pico->animationNotes.size() == 2);
    CHECK(pose(*pico) == "shoot1");
    // Both shots are due at 300, but each update fires just one, the earliest first, although the
    // file lists 200 before 100. The shot at 100 has the number 5 and picks shoot3 or shoot4, the
    // one at 200 has 1 and picks shoot1 or shoot2.
    Conductor::songPosition = 300;
    pico->update(0.01);
    CHECK((pose(*pico) == "shoot3" || pose(*pico) == "shoot4"));
    pico->update(0.01);
    CHECK((pose(*pico) == "shoot1" || pose(*pico) == "shoot2"));
    pico->update(1);
    pico->update(1); // a short animation repeats whole
    CHECK(pico->animationNotes.empty());
}

TEST_CASE_FIXTURE(Band, "Icons") {
    // Both spellings are found, with "icon-" before the name and without. The sheet of 360 by 180
    // holds two frames of 180, and the offset takes up half of what exceeds 150: (180 - 150) / 2 =
    // 15. An odd width of 301 still gives two frames of 150.
    picture("icons/bf", 360, 180);
    picture("icons/icon-dad-pixel", 301, 150);
    const auto icon = make<HealthIcon>(std::string("bf"), true);
    CHECK(icon->frameWidth == 180);
    CHECK(icon->offset->x == 15);
    CHECK(icon->animation->curAnim->flipX);
    CHECK(icon->antialiasing);
    icon->changeIcon("dad-pixel");
    CHECK(icon->frameWidth == 150);
    CHECK(!icon->antialiasing);
    // With no picture to turn to, the icon keeps the one it has.
    icon->changeIcon("nobody"); // and no face either
    CHECK(icon->frameWidth == 150);
    picture("icons/icon-face", 300, 150);
    icon->changeIcon("nobody else");
    CHECK(icon->get_graphic()->key->ends_with("icon-face.png"));
    // The icon remembers the name asked for, even when it shows the face.
    CHECK(Value(icon).get("char") == "nobody else");

    icon->sprTracker = make<FlxSprite>(100, 200);
    icon->sprTracker->set_width(400);
    icon->update(0);
    // The icon stands 12 to the right of its tracker and 30 above it: 100 + 400 + 12 and 200 - 30.
    CHECK(icon->x == 512);
    CHECK(icon->y == 170);
}

TEST_CASE_FIXTURE(Band, "Where the colours of a bar meet") {
    picture("healthBar", 100, 20);
    // The bar reads this variable through a reference, so it is declared first and outlives the
    // bar.
    double value = 0;
    const auto bar = make<Bar>(
        10, 0, "healthBar", [&] { return value; }, 0, 2);
    // The picture is 100 wide and the colours fill 94 of it, starting 3 from the left. A value of
    // 0.5 out of 2 is 25 percent, so the left part is 23.5 wide and the colours meet at 10 + 3 +
    // 23.5 = 36.5. Filled from the right, the left part keeps the other 70.5. Values outside the
    // bounds are clamped, and an empty range or NAN counts as 0 percent.
    const struct {
        double value, min, max;
        bool leftToRight;
        double percent, left, center;
    } cases[] = {
        {0.5, 0, 2, true, 25, 23.5, 36.5}, {0.5, 0, 2, false, 25, 70.5, 83.5}, {7, 0, 2, true, 100, 94, 107},
        {-7, 0, 2, true, 0, 0, 13},        {1, 1, 1, true, 0, 0, 13},          {NAN, 0, 2, true, 0, 0, 13},
    };
    for (const auto& expected : cases) {
        CAPTURE(expected.value);
        value = expected.value;
        bar->setBounds(expected.min, expected.max);
        bar->set_leftToRight(expected.leftToRight);
        bar->update(0);
        CHECK(bar->percent == expected.percent);
        CHECK(bar->leftBar->clipRect->width == expected.left);
        CHECK(bar->rightBar->clipRect->width == 94 - expected.left);
        CHECK(bar->barCenter == expected.center);
    }
    const auto bare = make<Bar>(0, 0, "lost");
    bare->set_percent(50);
    CHECK(bare->barWidth == 0);
    bare->draw();
}
