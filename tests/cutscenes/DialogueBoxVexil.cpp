/*
 * Tests the dialogue with typed text and sliding portraits, from its JSON lines to its closing.
 * The Dialogue fixture writes portrait files and makes picture atlases, then open turns a list of
 * lines into a box and runs its first moments. From there pass moves time and press accepts, once
 * to complete a line that is still being typed and once to go on. The portraits must be written
 * before open, because the box loads them as it is made.
 */
#include "cutscenes/DialogueBoxVexil.hpp"

#include "cutscenes/DialogueCharacter.hpp"
#include "objects/Band.hpp"
#include "objects/TypedAlphabet.hpp"
#include "states/Song.hpp"

#include <doctest/doctest.h>

using cutscenes::DialogueBoxVexil;
using cutscenes::DialogueCharacter;

namespace {
// A song with a dialogue over it.
class Dialogue : public Song {
public:
    Dialogue()
        : Song(R"({"song": "Test", "bpm": 100, "notes": [{"sectionNotes": [[90000, 0, 0]]}]})") {
        // talk has separate pictures and offsets for speaking and idling. mute names the same
        // picture for both and gives just one of two idle offsets, to try what happens with
        // incomplete data.
        portrait("bf", R"({"image": "figure", "dialogue_pos": "right", "scale": 1, "position": [10, 0], "animations": [
            {"anim": "talk", "loop_name": "loop", "loop_offsets": [1, 2], "idle_name": "idle", "idle_offsets": [3, 4]},
            {"anim": "mute", "loop_name": "idle", "idle_name": "idle", "idle_offsets": [5]}]})");
        portrait("dad", R"({"image": "figure", "dialogue_pos": "left", "scale": 1, "animations": []})");
        Band::atlas("dialogue/figure", 100, {"loop0000", "loop0001", "idle0000"});
        Band::atlas("speech_bubble", 100,
                    {"speech bubble normal0000", "Speech Bubble Normal Open0000", "Speech Bubble Normal Open0001",
                     "AHH speech bubble0000"});
        start()->canPause = false; // as before the count-in
    }
    // Writing a name again replaces its file, which lets one test try several contents for the
    // same portrait.
    static void portrait(const std::string& name, const std::string& text) {
        files::write("assets/shared/images/dialogue/" + name + ".json", text);
    }
    Ref<DialogueBoxVexil> open(const std::string& lines) {
        // Only the lines are passed; the object around them is added here. They are parsed
        // strictly, so a slip in a test's text throws at once.
        const auto box = make<DialogueBoxVexil>(json::parse("{\"dialogue\": " + lines + "}").to<Ref<Record>>());
        box->finishThing = [this] { ++finished; };
        box->nextDialogueThing = [this] { ++shown; };
        states::PlayState::instance->add(box);
        pass(0.05);
        return box;
    }
    int finished = 0, shown = 0;
};
} // namespace

TEST_CASE_FIXTURE(Dialogue, "speakers come in turn; accept completes a line, then shows the next") {
    // At a speed of 9 the single letter is still to come after a second, so the first accept has a
    // line to complete. The second line gives only a portrait, to bring out the defaults, and the
    // third a blank sound.
    const auto box = open(R"([{"portrait": "bf", "text": "a", "speed": 9}, {"portrait": "dad"},
        {"portrait": "dad", "boxState": "angry", "sound": " "}])");
    const auto bf = box->arrayCharacters[0], dad = box->arrayCharacters[1];
    // Three lines but two speakers, as each portrait is loaded once. The one not speaking waits
    // offsetPos away from its place.
    CHECK(box->arrayCharacters.size() == 2);
    pass(1);
    CHECK(*bf->x == bf->startingPos);
    CHECK(*dad->x == dad->startingPos + box->offsetPos);
    CHECK_FALSE(box->daText->finishedText);
    CHECK(bf->animation->curAnim->frameRate == 12);
    press({FlxKey::ENTER});
    CHECK(box->daText->finishedText);
    CHECK(shown == 0);

    press({FlxKey::ENTER});
    CHECK(shown == 1);
    pass(1);
    CHECK(*dad->x == dad->startingPos);
    CHECK(box->box->flipX);
    CHECK(*box->box->animation->curAnim->name == "normal");
    // The defaults are written into the list that was passed in, not into a copy.
    const Value line = box->dialogueList->get("dialogue").at(1);
    CHECK(json::print(line) == R"({"portrait":"dad","text":" ","boxState":"normal","speed":0.05})");
    // One accept is enough here: the second line's blank text takes 0.05 seconds to type and a
    // whole second has passed.
    press({FlxKey::ENTER});
    CHECK(*box->box->animation->curAnim->name == "angry");
    CHECK(box->daText->sound == "dialogue");

    pass(1);
    press({FlxKey::ENTER});
    pass(2);
    CHECK(finished == 1);
    CHECK_FALSE(box->exists);
    CHECK_FALSE(box->bgFade);
}

TEST_CASE_FIXTURE(Dialogue, "lines that are none are skipped; without any the dialogue closes") {
    // Only the object is a line, and its missing portrait becomes bf. With the nulls and the
    // number skipped, a single accept ends the dialogue; a list of nothing but null ends without
    // any.
    const auto box = open(R"([null, {"portrait": null}, 7, null])");
    CHECK(box->arrayCharacters[0]->curCharacter == "bf");
    pass(1);
    press({FlxKey::ENTER});
    pass(2);
    CHECK(finished == 1);
    open("[null]");
    pass(2);
    CHECK(finished == 2);
}

TEST_CASE_FIXTURE(Dialogue, "a portrait that is broken or incomplete doesn't stop the dialogue") {
    // The first three can't be read as a portrait at all and must be logged. The others are
    // objects with fields missing or of the wrong type, which are accepted without a message.
    const std::pair<const char*, const char*> cases[] = {
        {"", "Error loading the portrait \"odd\""},
        {"{", "Error loading the portrait \"odd\""},
        {"[1]", "Error loading the portrait \"odd\""},
        {"{}", ""},
        {R"({"image": 5, "position": "x", "scale": "big", "animations": [null, {}, 3]})", ""},
        {R"({"image": "figure", "position": [], "animations": [{"anim": "talk", "loop_name": "loop"}]})", ""},
    };
    for (const auto& [text, logged] : cases) {
        CAPTURE(text);
        portrait("odd", text);
        // The fixture lives through all the rounds, so log and counter start afresh in each.
        log().clear();
        finished = 0;
        const auto box = open(R"([{"portrait": "odd", "expression": "talk"}])");
        // Only a portrait that can't be read is replaced by the one that stands on the right; the
        // others keep their own data.
        CHECK((box->arrayCharacters[0]->jsonFile.dialogue_pos() == "right") == (*logged != 0)); // the usual one
        CHECK((!*logged || said(logged)));
        pass(1);
        press({FlxKey::ENTER});
        pass(2);
        CHECK(finished == 1);
    }
}

TEST_CASE_FIXTURE(Dialogue, "a portrait plays an expression with its offset, or any for a name it doesn't know") {
    // There is no file of this name, so the character keeps the name but gets the animations of
    // bf.
    const auto bf = make<DialogueCharacter>(0, 0, std::string("nobody"));
    CHECK(bf->curCharacter == "nobody");
    const struct {
        const char* name;
        bool idle;
        const char* playing;
        // The expected horizontal offset, different in each row. Only the speaking talk has 1, and
        // so it also tells below which one counts as looping; mute never does, as its two pictures
        // are the same.
        double x;
    } cases[] = {{"talk", false, "talk", 1}, {"talk", true, "talk-IDLE", 3}, {"mute", false, "mute-IDLE", 5}};
    for (const auto& expected : cases) {
        bf->playAnim(std::string(expected.name), expected.idle);
        CHECK(*bf->animation->curAnim->name == expected.playing);
        CHECK(*bf->offset->x == expected.x);
        CHECK(bf->animationIsLoop() == (expected.x == 1));
    }
    bf->playAnim(std::string("dance"));
    CHECK(bf->dialogueAnimations.has(bf->animationIsLoop() ? "talk" : "mute"));
}
