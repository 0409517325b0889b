/*
 * Follows notes and receptors through a song: where they are placed, when they can be hit, how
 * types and skins change them, and how held notes are stretched and cut. A note learns of its
 * predecessor when it is made, and a held piece also changes the one before it, so the order in
 * which notes are made matters. Lane palettes, preferences and the song are static and shared by
 * all notes. Tests that need pictures write a skin first; the others work with notes that have
 * none.
 */
#include "Band.hpp"

#include "objects/StrumNote.hpp"

#include <doctest/doctest.h>

using backend::ClientPrefs;
using backend::Conductor;
using doctest::Approx;
using objects::Note;
using objects::StrumNote;
using states::PlayState;

TEST_CASE_FIXTURE(Band, "A note begins off screen in its lane, with the player's offset") {
    noteSkin();
    // The offset is added while a note is being made, so it has to be set before.
    ClientPrefs::data->noteOffset = 30;
    const auto note = make<Note>(1000, 2);
    // The skin's frames of 100 are shown at 0.7, hence the width of 70. Middle scroll moves the
    // same lane 320 to the left, from 316 to -4.
    CHECK(note->x == 316);
    CHECK(note->y == -2000);
    CHECK(note->width == 70);
    CHECK(note->strumTime == 1030);
    CHECK(*note->animation->curAnim->name == "greenScroll");
    ClientPrefs::data->middleScroll = true;
    CHECK(make<Note>(0, 2)->x == -4);
    // The last flag leaves the offset out, so the time stays as given.
    CHECK(make<Note>(1000, 2, nullptr, false, true)->strumTime == 1000);
    CHECK(!*make<Note>(0, -1)->frames); // an entry of the editor
}

TEST_CASE_FIXTURE(Band, "Notes follow their receptor") {
    noteSkin();
    const auto strum = make<StrumNote>(100, 50, 0, 0);
    strum->angle = 10;
    strum->set_alpha(0.5);
    // A note due at 1000 is 450 away at speed 1 and 900 at speed 2, so y is 50 + 450 = 500 or 50 +
    // 900 = 950. With downScroll the distance is subtracted, and a direction of 0 turns it
    // sideways, to x = 100 + 450. At speed 0 the note lies on its receptor. A held piece with
    // downScroll moves up by another 44.
    const struct {
        bool downScroll, held;
        double direction, speed, x, y;
    } cases[] = {
        {false, false, 90, 1, 100, 500}, {true, false, 90, 1, 100, -400}, {false, false, 90, 2, 100, 950},
        {false, false, 0, 1, 550, 50},   {false, false, 90, 0, 100, 50},  {true, true, 90, 1, 100, -400 - (100 - 56)},
    };
    for (const auto& expected : cases) {
        CAPTURE(expected.direction);
        CAPTURE(expected.speed);
        strum->downScroll = expected.downScroll;
        strum->direction = expected.direction;
        const auto note = make<Note>(1000, 0, make<Note>(900, 0), expected.held);
        // Without its own sideways offset the note's x depends on the receptor alone.
        note->offsetX = 0;
        note->followStrumNote(strum, 0, expected.speed);
        CHECK(note->x == Approx(expected.x));
        CHECK(note->y == Approx(expected.y));
        // A held piece ignores the receptor's tilt and has 0.6 of its alpha: 0.5 * 0.6 = 0.3.
        CHECK(note->angle == (expected.held ? 0 : expected.direction - 90 + 10));
        CHECK(note->alpha == Approx(expected.held ? 0.3 : 0.5));
    }
}

TEST_CASE_FIXTURE(Band, "When a note can be hit") {
    // The note is due at 1000 and the window is 100 to each side, multiplied by early and late.
    // With early at 0.5 it opens after 950, so 940 is too soon. A late of 2 keeps the note within
    // reach at 1150, but tooLate goes by the plain 100 and is set as well. Notes that aren't the
    // player's can't be hit; they count as hit once their time has come.
    const struct {
        bool mustPress, held;
        double position, early, late;
        bool canBeHit, tooLate, wasGoodHit;
    } cases[] = {
        {true, false, 900, 1, 1, false, false, false}, // the edge is outside
        {true, false, 901, 1, 1, true, false, false},    {true, false, 1099, 1, 1, true, false, false},
        {true, false, 1101, 1, 1, false, true, false},   {true, false, 1150, 1, 2, true, true, false},
        {true, false, 940, 0.5, 1, false, false, false}, {true, true, 999, 0, 1, false, false, false},
        {true, true, 1001, 0, 1, true, false, false},    {false, false, 999, 1, 1, false, false, false},
        {false, false, 1000, 1, 1, false, false, true},
    };
    for (const auto& expected : cases) {
        CAPTURE(expected.position);
        const auto note = make<Note>(1000, 0, make<Note>(900, 0), expected.held);
        note->mustPress = expected.mustPress;
        note->earlyHitMult = expected.early;
        note->lateHitMult = expected.late;
        Conductor::songPosition = expected.position;
        note->update(0);
        CHECK(note->canBeHit == expected.canBeHit);
        CHECK(note->tooLate == expected.tooLate);
        CHECK(note->wasGoodHit == expected.wasGoodHit);
        // A missed note fades, which makes alpha a second sign of tooLate.
        CHECK((note->alpha <= 0.3) == expected.tooLate);
    }
}

TEST_CASE_FIXTURE(Band, "Types change what a note does and looks like") {
    noteSkin();
    // The type's name is also the name of its file, with one property and its value on each line.
    files::write("assets/shared/custom_notetypes/Ghost.txt", "multAlpha: 0.5\nhitHealth: 1");
    const auto head = make<Note>(0, 1), piece = make<Note>(100, 1, head, true), other = make<Note>(200, 1, piece);
    for (const auto& note : {head, piece}) {
        note->mustPress = true;
        note->set_noteType("Hurt Note");
    }
    CHECK(head->ignoreNote);
    // Missing the head costs 0.1, missing a held piece 0.25.
    CHECK(head->missHealth == 0.1);
    CHECK(piece->missHealth == 0.25);
    CHECK(*head->rgbShader->r == int(0xFF101010));
    CHECK(*other->rgbShader->r == int(0xFF00FFFF)); // only the hurtful ones have a palette of their own
    // An untouched note uses the very shader of its lane's shared palette, here that of lane 1.
    CHECK(other->shader == Note::globalRgbShaders[1]->shader);
    CHECK(head->shader != other->shader);

    head->set_noteType("Hurt Note"); // again: its colours are the lane's, its effects stay
    CHECK(*head->rgbShader->r == int(0xFF00FFFF));
    CHECK(head->hitCausesMiss);
    other->set_noteType("Ghost");
    CHECK(other->multAlpha == 0.5);
    CHECK(other->hitHealth == 1);
    CHECK(other->noteType == "Ghost");
}

TEST_CASE_FIXTURE(Band, "Held pieces are as long as their step, whatever speeds come") {
    noteSkin();
    const auto head = make<Note>(0, 0), first = make<Note>(0, 0, head, true);
    // A piece is stretched when the next one is made, by the speed given to that next one: second
    // brings 2 and makes first 150 * 0.45 * 2 = 135 long. A speed of 0 counts as 1, so third makes
    // second 67.5 long. The last piece becomes the end and keeps its scale of 1.
    const Value fast = Ref<Record>(new Record{{"songSpeed", 2.0}}), none = Ref<Record>(new Record{{"songSpeed", 0.0}});
    const auto second = make<Note>(150, 0, first, true, false, fast),
               third = make<Note>(300, 0, second, true, false, none);
    CHECK(head->scale->y == Approx(0.7));
    CHECK(first->scale->y * Note::SUSTAIN_SIZE == Approx(150 * 0.45 * 2));
    CHECK(second->scale->y * Note::SUSTAIN_SIZE == Approx(150 * 0.45));
    CHECK(third->scale->y == 1);
    CHECK(*first->animation->curAnim->name == "purplehold");
    CHECK(*third->animation->curAnim->name == "purpleholdend");

    // Zero, infinity and NAN may leave no trace: after them a speed of 4 still gives four times
    // the length at speed 1, 270.
    for (const double speed : {2.0, 0.0, double(INFINITY), double(NAN), 4.0}) {
        second->set_multSpeed(speed);
        third->set_multSpeed(speed);
        CHECK(std::isfinite(second->scale->y));
    }
    CHECK(second->scale->y * Note::SUSTAIN_SIZE == Approx(150 * 0.45 * 4));
    CHECK(third->scale->y == 1);
}

TEST_CASE_FIXTURE(Band, "Held notes are cut off at the receptor") {
    noteSkin();
    const auto strum = make<StrumNote>(0, 50, 0, 0);
    const auto piece = make<Note>(0, 0, make<Note>(0, 0), true);
    piece->mustPress = true;
    piece->set_y(76); // the receptor's middle lies at 106
    piece->clipToStrumNote(strum);
    // Before the note is hit nothing is cut, even if the piece already reaches past the receptor.
    CHECK(!*piece->clipRect);
    piece->wasGoodHit = true;
    piece->clipToStrumNote(strum);
    // The piece begins at 76, so the 30 above the middle at 106 are gone and 70 of its 100 remain.
    CHECK(piece->clipRect->y == 30);
    CHECK(piece->clipRect->height == 70);
    strum->downScroll = true;
    piece->clipToStrumNote(strum);
    // With downScroll the part above the middle is what remains: 30 high, taken from the far end
    // of the frame, at 100 - 30 = 70.
    CHECK(piece->clipRect->y == 70);
    CHECK(piece->clipRect->height == 30);
}

TEST_CASE_FIXTURE(Band, "A skin that isn't there makes way for the next one") {
    const auto graphic = [](const FlxSprite& sprite) {
        // Only the file's name is compared, so the folder doesn't show in the results.
        const auto shown = sprite.get_graphic();
        return shown ? std::filesystem::path(*shown->key).filename().string() : "none";
    };
    const auto looks = [&] {
        const auto head = make<Note>(0, 0);
        return graphic(*head) + " " + graphic(*make<Note>(0, 0, head, true)) + " " +
               graphic(*make<StrumNote>(0, 0, 0, 0));
    };
    // Changed files and settings are tried on a fresh screen, since a skin once looked up may be
    // remembered; step(0) carries out the switch without letting time pass.
    const auto again = [&] { // on a new screen
        FlxG::resetState();
        game->step(0);
        return looks();
    };
    CHECK(looks() == "none none none");
    noteSkin();
    CHECK(again() == "NOTE_assets.png NOTE_assets.png NOTE_assets.png");
    // The name is trimmed, put in lower case and joined with underscores: "My Skin " looks for
    // NOTE_assets-my_skin. Until that file exists, the default skin is shown.
    ClientPrefs::data->noteSkin = "My Skin ";
    CHECK(again() == "NOTE_assets.png NOTE_assets.png NOTE_assets.png");
    noteSkin("noteSkins/NOTE_assets-my_skin");
    CHECK(again() == "NOTE_assets-my_skin.png NOTE_assets-my_skin.png NOTE_assets-my_skin.png");
    // The song's skin goes before the player's. As it is missing, the default is next, not the
    // player's own skin, which does exist.
    PlayState::SONG.set("arrowSkin", "lost");
    CHECK(again() == "NOTE_assets.png NOTE_assets.png NOTE_assets.png");

    PlayState::SONG.set("arrowSkin", nullptr);
    PlayState::stageUI = "pixel";
    CHECK(again() == "none none none");
    // Pixel skins have no atlas but are cut by size: 68 is four lanes of 17, which are shown six
    // times as large. Held pieces come from a picture of their own, ending in ENDS.
    picture("pixelUI/noteSkins/NOTE_assets", 68, 85);
    picture("pixelUI/noteSkins/NOTE_assetsENDS", 28, 12);
    CHECK(again() == "NOTE_assets.png NOTE_assetsENDS.png NOTE_assets.png");
    const auto note = make<Note>(0, 0);
    CHECK(note->width == 17 * 6);
    CHECK(!note->antialiasing);
}

TEST_CASE_FIXTURE(Band, "Receptors light up and rest again") {
    noteSkin();
    const auto strum = make<StrumNote>(42, 50, 2, 1);
    // The receptor takes its final place only here. Player 1 stands half a screen to the right of
    // player 0: 316 + 640 = 956 in lane 2.
    strum->postAddedToGroup();
    CHECK(strum->x == 956);
    // At rest the receptor shows its own colours; the lane's palette is used only while it is lit
    // and goes again with "static".
    CHECK(!strum->shader);
    strum->playAnim("confirm", true);
    CHECK(strum->shader == Note::globalRgbShaders[2]->shader);
    // After 0.1 s there is 0.05 s left, so the light stays on; the next 0.1 s use it up, and the
    // timer stops at 0 instead of falling below.
    strum->resetAnim = 0.15;
    strum->update(0.1);
    CHECK(*strum->animation->curAnim->name == "confirm");
    strum->update(0.1);
    CHECK(*strum->animation->curAnim->name == "static");
    CHECK(strum->resetAnim == 0);
    CHECK(!strum->shader);
}

TEST_CASE_FIXTURE(Band, "A whole song of notes goes at once, deep as it is") {
    const int before = Object::alive;
    {
        std::vector<Ref<Note>> notes;
        for (int i = 0; i < 20000; ++i)
            notes.push_back(make<Note>(i, 0, notes.empty() ? nullptr : notes.back(), i % 4));
        for (size_t i = 0; i < notes.size(); i += 4)
            for (size_t piece = i + 1; piece < i + 4; ++piece) {
                notes[piece]->parent = notes[i];
                notes[i]->tail.push(notes[piece]);
            }
        // Parent and tail refer to each other, and such a ring would keep itself alive; destroy()
        // has to open it but leave prevNote in place.
        for (size_t i = 0; i < notes.size(); ++i) notes[i]->destroy();
        CHECK(notes[3]->prevNote == notes[2]); // it may still ask
        while (notes.size() > 1) notes.erase(notes.begin(), notes.end() - 1);
        // The one note left keeps the 19999 before it alive through prevNote. When the block ends,
        // this whole chain is released at once, and doing so by nested destructors could exhaust
        // the stack.
        CHECK(Object::alive > before + 20000);
    }
    // The lane palettes are static and would otherwise still count as alive.
    Note::globalRgbShaders.clear();
    CHECK(Object::alive == before);
}
