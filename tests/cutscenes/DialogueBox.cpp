/*
 * Drives the text dialogue of pixel songs through key presses and checks who speaks, what is shown
 * and when it ends. TextDialogue supplies the portraits and a started song, and its open method
 * adds a box whose three callbacks raise the counters the tests read.
 */
#include "cutscenes/DialogueBox.hpp"

#include "engine/text/FlxText.hpp"
#include "objects/Band.hpp"
#include "states/Song.hpp"

#include <doctest/doctest.h>

using cutscenes::DialogueBox;

namespace {
// A pixel song with a dialogue before it.
class TextDialogue : public Song {
public:
    explicit TextDialogue(const std::string& song)
        : Song(fmt::format(R"({{"song": "{}", "bpm": 100, "notes": []}})", song)) {
        Band::atlas("weeb/senpaiPortrait", 10, {"Senpai Portrait Enter0000"});
        Band::atlas("weeb/bfPortrait", 10, {"Boyfriend portrait enter0000"});
        start()->canPause = false;
    }
    Ref<DialogueBox> open(const List<std::string>& lines) {
        // The box's callbacks point into this fixture, so it mustn't run on after the song is
        // gone. They are set before the box is added, as one without lines finishes within the
        // first tenth of a second.
        const auto box = make<DialogueBox>(false, lines);
        box->nextDialogueThing = [this] { ++shown; };
        box->skipDialogueThing = [this] { ++skipped; };
        box->finishThing = [this] { ++finished; };
        states::PlayState::instance->add(box);
        pass(0.1);
        return box;
    }
    int shown = 0, skipped = 0, finished = 0;
};
} // namespace

TEST_CASE("Lines of text dialogues name who speaks") {
    // The speaker is what stands between the first two colons, and the text begins two characters
    // after the length of that name, even if the line has another form. For "bf:hello" the speaker
    // is hello, and 5 + 2 = 7 leaves only the o.
    const struct {
        const char *line, *speaker, *text;
        bool left, right;
    } cases[] = {
        {":bf:Beep: boop!", "bf", "Beep: boop!", false, true},
        {":dad: Hi ", "dad", "Hi", true, false},
        {":gf:Hi", "gf", "Hi", true, false}, // nobody leaves for her
        {"::Hello", "", "Hello", true, false},
        {"Hello", "none", "llo", true, false},
        {"日本語", "none", "語", true, false}, // characters, not bytes
        {"bf:hello", "hello", "o", true, false},
        {"", "none", "", true, false},
    };
    TextDialogue song("Senpai");
    List<std::string> lines;
    for (const auto& each : cases) lines.push(each.line);
    const auto box = song.open(lines);
    for (const auto& expected : cases) {
        CAPTURE(expected.line);
        song.press({FlxKey::ENTER}); // completes it
        CHECK(box->curCharacter.value_or("none") == expected.speaker);
        CHECK(*box->swagDialogue->text == expected.text);
        CHECK(box->portraitLeft->visible == expected.left);
        CHECK(box->portraitRight->visible == expected.right);
        CHECK(box->handSelect->visible);
        // The last line stays open, so the checks below can see that nothing has finished yet.
        if (box->dialogueList.size() > 1) song.press({FlxKey::ENTER});
    }
    // Eight calls for eight lines, although the loop moves on only seven times.
    CHECK(song.shown == std::size(cases));
    CHECK(song.finished == 0);
    song.press({FlxKey::ENTER});
    song.press({FlxKey::ENTER});
    // The closing fade takes its time: the end is reported between 1.4 and 1.6 seconds, and a
    // second accept doesn't hurry it.
    song.pass(1.4);
    CHECK(song.finished == 0);
    song.pass(0.2);
    CHECK(song.finished == 1);
    CHECK_FALSE(box->exists);
}

TEST_CASE("A text dialogue ends before any song, also without lines or a listener") {
    TextDialogue song("Some other song");
    CHECK_FALSE(song.open({})->exists);
    CHECK(song.finished == 1);
    const auto box = song.open({":dad:Hi"});
    CHECK(box->portraitLeft->visible);
    // The box must close even when nobody wants to hear of it.
    box->finishThing = nullptr;
    for (int i = 0; i < 2; ++i) song.press({FlxKey::ENTER});
    song.pass(1.6);
    CHECK_FALSE(box->exists);
}
