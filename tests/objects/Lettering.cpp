/*
 * Checks how text is laid out, typed and attached to other sprites, with an atlas so plain that
 * each position can be worked out by hand. Places are mostly compared relative to the text, so
 * that scale and alignment show up as simple distances. Motion and typing depend on the time
 * handed to update(), which the tests split up to show what the frame rate may and may not change.
 */
#include "Band.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/AttachedText.hpp"
#include "objects/CheckboxThingie.hpp"
#include "objects/MenuItem.hpp"
#include "objects/TypedAlphabet.hpp"

#include <doctest/doctest.h>

using namespace objects;

namespace {
// Every letter is 10 pixels wide and high.
class Letters : public Band {
public:
    Letters() {
        // Letters left out of this atlas, such as "c", let the tests reach the question mark that
        // stands in for them.
        atlas("alphabet", 10,
              {"a bold0000", "b bold0000", "a lowercase0000", "a uppercase0000", "_ normal0000", "question bold0000",
               "question normal0000", "apostrophe normal0000"});
    }
};

std::string placesOf(const Alphabet& text) {
    std::string places;
    // A letter's offset is subtracted, as it is in drawing, so x is where the letter appears and
    // not where it is stored.
    for (const auto& letter : text.letters)
        places += fmt::format("{},{} ", letter->x - letter->offset->x - text.x, letter->y - text.y);
    return places;
}
} // namespace

TEST_CASE_FIXTURE(Letters, "Letters stand in rows") {
    struct Case {
        const char* text;
        bool bold;
        const char* places;
        int rows;
    };
    // Bold letters follow each other directly, normal ones with a gap of 2. A space takes 28, so
    // the b of "a b" stands at 10 + 28 = 38. An underscore is a space in bold but a letter in
    // normal style. Rows are 85 apart, and a backslash followed by n breaks the line as well. A
    // space before the break still shifts the next row, hence 28,85. A long run of spaces wraps by
    // itself.
    const Case cases[] = {
        {"ab", true, "0,0 10,0 ", 1},
        {"", true, "", 0},
        {"\n", true, "", 1},
        {"a b", true, "0,0 38,0 ", 1},
        {"  a ", true, "56,0 ", 1},
        {"a \nb", true, "0,0 28,85 ", 2},
        {"a\\na", true, "0,0 0,85 ", 2},
        {"a_b=", true, "0,0 38,0 ", 1},
        {"a_a", false, "0,0 12,0 24,0 ", 1},
        {"a                              a", false, "0,0 0,85 ", 2},
    };
    for (const auto& [text, bold, places, rows] : cases) {
        CAPTURE(text);
        const auto made = make<Alphabet>(100, 50, text, bold);
        CHECK(placesOf(*made) == places);
        CHECK(made->rows == rows);
    }
}

TEST_CASE_FIXTURE(Letters, "Letters choose their look by style and case") {
    const std::tuple<const char*, bool, const char*> cases[] = {
        {"a", false, "a lowercase"},     {"A", false, "a uppercase"},       {"A", true, "a bold"},
        {"=", false, "question normal"}, {"'", false, "apostrophe normal"}, {"c", false, "question normal"},
        {"c", true, "question bold"}};
    for (const auto& [character, bold, look] : cases) {
        CAPTURE(character);
        const auto letter = make<AlphaCharacter>();
        letter->setupAlphaCharacter(0, 0, Maybe<std::string>(character), Maybe<bool>(bold));
        CHECK(*letter->animation->curAnim->name == look);
        // All stand on one line, but for those that are raised.
        const double raised = std::string(character) == "'" ? 32 : 0;
        // Letters are 10 high, so a normal one is drawn from 100 to 110 and a bold one from 60 to
        // 70. The normal apostrophe ends 32 higher, at 78.
        CHECK(letter->y - letter->offset->y + letter->height == (bold ? 70 : 110) - raised);
    }
}

TEST_CASE_FIXTURE(Letters, "A text keeps its alignment through every change of its size") {
    const auto text = make<Alphabet>(100, 0, "ab\na");
    // Spaces around the name and its case don't matter. The rows are 20 and 10 wide, so centering
    // moves them left by 10 and 5, and right alignment by their full widths.
    text->setAlignmentFromString(" CENTERED ");
    CHECK(placesOf(*text) == "-10,0 0,0 -5,85 ");
    text->set_alignment(Alignment::RIGHT);
    CHECK(placesOf(*text) == "-20,0 -10,0 -10,85 ");

    // At scale 0 every width is 0, so the places have to be worked out anew from the letters' real
    // size when the scale returns.
    text->setScale(0);
    text->setScale(1);
    CHECK(placesOf(*text) == "-20,0 -10,0 -10,85 ");
    text->setScale(2);
    text->set_alignment(Alignment::LEFT);
    // Enlarged letters are drawn from their middle.
    CHECK(text->letters[1]->x - text->x == 20);
    CHECK(text->letters[1]->offset->x == text->letters[0]->offset->x);
    CHECK(text->letters[2]->y == 170);
    text->scale->set_y(3);
    // Setting one axis must not overwrite the other, even though y was changed directly on the
    // point.
    text->set_scaleX(1);
    CHECK(text->scale->y == 3);
}

TEST_CASE_FIXTURE(Letters, "Menu entries glide to their place, whatever the frame rate") {
    // The same 0.1 s passes in one step or in ten. The distance left shrinks by exp(-9.6 * time),
    // and ten such factors multiply to the same exp(-0.96). The entry goes from 90 to 130 and from
    // 320 to 632, the item from 0 to 600 at a rate of 10.2.
    for (const int frames : {1, 10}) {
        const auto entry = make<Alphabet>(90, 320, "a");
        entry->isMenuItem = true;
        entry->targetY = 2;
        const auto item = make<MenuItem>();
        item->targetY = 1;
        for (int i = 0; i < frames; ++i) {
            entry->update(0.1 / frames);
            item->update(0.1 / frames);
        }
        CHECK(entry->x == doctest::Approx(130 - 40 * std::exp(-0.96)));
        CHECK(entry->y == doctest::Approx(632 - 312 * std::exp(-0.96)));
        CHECK(item->y == doctest::Approx(600 - 600 * std::exp(-1.02)));
        entry->snapToPosition();
        CHECK(entry->letters[0]->x == 130);
    }
}

TEST_CASE_FIXTURE(Letters, "Typed letters appear one after another") {
    const auto text = make<TypedAlphabet>(0, 0, "aaa", 0.05);
    const auto shown = [&] {
        int count = 0;
        for (const auto& letter : text->letters) count += letter->visible;
        return count;
    };
    int finished = 0;
    text->onFinish = [&] { ++finished; };
    CHECK(shown() == 0);
    text->update(0.04);
    CHECK(shown() == 0);
    text->update(0.5); // a long frame shows one, too
    CHECK(shown() == 1);
    text->finishText();
    // The second call finds the text finished and must not report it again.
    text->finishText();
    CHECK(shown() == 3);
    CHECK(finished == 1);

    // The callback itself sets a new text. The empty text finishes in the first update and raises
    // the count to 2, and "aa" then has to start over instead of being taken for finished. With a
    // delay of 0, one update shows all its letters.
    text->onFinish = [&] {
        if (++finished == 2) text->set_text("aa");
    };
    text->delay = 0;
    text->set_text("");
    text->update(0.1);
    CHECK(finished == 2);
    CHECK(shown() == 0);
    text->update(0.1);
    CHECK(finished == 3);
    CHECK(shown() == 2);
    // The callback refers to finished, which goes out of scope before text does.
    text->onFinish = nullptr;
}

TEST_CASE_FIXTURE(Letters, "Attached texts, sprites and boxes follow") {
    atlas("checkboxanim", 10,
          {"checkbox00000", "checkbox anim reverse0000", "checkbox anim00000", "checkbox finish0000"});
    const auto leader = make<FlxSprite>(200, 100);
    leader->set_alpha(0.6);
    leader->visible = false;
    leader->angle = 10;
    const auto text = make<AttachedText>("aa", 5, 6, true, 0.5);
    const auto sprite = make<AttachedSprite>();
    const auto box = make<CheckboxThingie>(0, 0, true);
    // Without a tracker the offsets aren't applied, so the text stays at 0.
    text->update(0);
    CHECK(text->x == 0);
    text->sprTracker = sprite->sprTracker = box->sprTracker = leader;
    sprite->alphaMult = 0.5;
    sprite->angleAdd = 90;
    text->update(0);
    sprite->update(0);
    box->update(0);
    // The text begins at 200 + 5, and a letter at half size is 5 wide, which puts the second at
    // 210. Of the leader's looks the text takes only visibility here, while the sprite takes
    // alpha, 0.6 * 0.5, and angle, 10 + 90, but stays visible.
    CHECK(text->letters[1]->x == 210);
    CHECK(text->alpha == 1);
    CHECK(!text->visible);
    CHECK(sprite->alpha == doctest::Approx(0.3));
    CHECK(sprite->angle == 100);
    CHECK(sprite->visible);
    CHECK(box->x == 70);
    CHECK(box->y == 130);

    const auto pose = [&] { return *(*box->animation->curAnim)->name; };
    // A box made with true shows the final pose at once, without the movement that leads to it.
    CHECK(pose() == "checked");
    box->set_daValue(false);
    CHECK(pose() == "unchecking");
    box->update(0.1);
    CHECK(pose() == "unchecked");
    CHECK(box->offset->y == 2);
    // The change back comes before the first animation could end, and the latest value decides
    // what is shown.
    box->set_daValue(true);
    box->set_daValue(false);
    CHECK(pose() == "unchecking");
    box->destroy();
}
