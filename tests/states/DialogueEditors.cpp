#include "Editor.hpp"
#include "backend/DiscordClient.hpp"
#include "objects/Band.hpp"
#include "objects/TypedAlphabet.hpp"
#include "states/editors/DialogueCharacterEditorState.hpp"
#include "states/editors/DialogueEditorState.hpp"

using namespace states::editors;
using cutscenes::DialogueBoxVexil;

namespace {
// A modder who has two portraits and one that is broken.
class Writer : public Editor {
public:
    // The gaps are deliberate. "talk" has no idle_offsets, "shout" has no loop_offsets and one
    // number instead of two in idle_offsets, dad has no animations, and odd.json breaks off after
    // a colon. The atlas is 100 wide and a portrait is drawn at 0.7 of that times its scale, so bf
    // is 70 wide and dad, at scale 2, is 140. Most positions and widths expected below follow from
    // this.
    Writer()
        : Editor({{"assets/shared/images/dialogue/bf.json",
                   R"({"image": "figure", "dialogue_pos": "right", "scale": 1, "position": [0, 0], "animations": [
                       {"anim": "talk", "loop_name": "loop", "loop_offsets": [1, 2], "idle_name": "idle"},
                       {"anim": "shout", "loop_name": "loop", "idle_name": "idle", "idle_offsets": [3.7]}]})"},
                  {"mods/images/dialogue/dad.json",
                   R"({"image": "figure", "dialogue_pos": "left", "scale": 2, "position": [5, -7], "animations": []})"},
                  {"mods/images/dialogue/odd.json", "{\"image\": "}}) {
        Band::atlas("dialogue/figure", 100, {"loop0000", "loop0001", "idle0000"});
        Band::atlas("speech_bubble", 100,
                    {"speech bubble normal0000", "AHH speech bubble0000", "speech bubble middle0000",
                     "AHH Speech Bubble middle0000"});
    }
    // Needs a portrait with a current animation, so it can't be used while dad is shown. An
    // expression at rest has "-IDLE" after its name, and one that is speaking has the bare name.
    template <class Screen> std::string playing(const Ref<Screen>& editor) {
        return editor->character->animation->curAnim->name;
    }
};

std::string print(const Value& value) { return json::print(value); }
} // namespace

TEST_CASE_FIXTURE(Writer, "A dialogue is written line by line, and shown as a song shows it") {
    const auto editor = open<DialogueEditorState>();
    const auto line = [&](size_t index) { return print(editor->dialogueFile->get("dialogue").at(index)); };
    const std::string fresh =
        R"({"sound":"","speed":0.05,"portrait":"bf","boxState":"normal","expression":"talk","text":"coolswag"})";
    CHECK(print(editor->dialogueFile) == "{\"dialogue\":[" + fresh + "]}");
    CHECK(*editor->selectedText->text == "Line: (1 / 1) - Press A or D to scroll");
    CHECK(*editor->animText->text == "Animation: talk (1 / 2) - Press W or S to scroll");
    // A portrait on the right ends 100 before the screen's edge: 1280 - 70 wide - 100 = 1110.
    CHECK(*editor->character->x == 1280 - 70 - 100);
    CHECK(!editor->box->flipX);
    CHECK(editor->daText->finishedText);
    CHECK(playing(editor) == "talk-IDLE");

    press({FlxKey::W});
    CHECK(playing(editor) == "shout-IDLE");
    press({FlxKey::SPACE});
    CHECK(playing(editor) == "shout");
    press({FlxKey::P});
    CHECK(line(1) == fresh);
    CHECK(editor->curSelected == 1);

    // dad stands on the left, where x starts at -60 and y at 60. His position [5, -7] makes that
    // -55 and 53, and the bubble is mirrored to point at him.
    retype(editor->characterInputText, "dad");
    CHECK(*editor->character->x == -55);
    CHECK(*editor->character->y == 53);
    CHECK(*editor->character->width == 140);
    CHECK(editor->box->flipX);
    CHECK(*editor->animText->text == "ERROR! NO ANIMATIONS FOUND");
    CHECK(*editor->noPortrait->text == "");
    // A name without a file gets a message on the screen, while a file that exists but can't be
    // parsed is reported in the log and bf's figure takes its place. The line itself keeps the
    // name as typed, as the record further down shows with "odd".
    retype(editor->characterInputText, "dat");
    CHECK(*editor->noPortrait->text == "There is no images/dialogue/dat.json");
    log().clear();
    retype(editor->characterInputText, "odd"); // shows the usual one
    CHECK(said("portrait \"odd\"") > 0);
    CHECK(*editor->character->x == 1280 - 70 - 100);
    // While a field has the focus, O is a letter and not the command that removes a line. Without
    // this step the letters of later commands would end up in the field.
    press({FlxKey::ESCAPE, FlxKey::O}); // leaves the field, not the editor
    CHECK(!Focus::isTyping());

    retype(editor->lineInputText, "ab");
    editor->lineInputText->set_caretIndex(1);
    // ENTER in this field puts a backslash and an "n" at the caret instead of leaving it. With the
    // caret between "a" and "b", the "c" typed next lands behind them: the field and the file hold
    // the two characters, the bubble shows a real line break.
    press({FlxKey::ENTER});
    type("c");
    CHECK(*editor->lineInputText->text == "a\\ncb");
    CHECK(*editor->daText->text == "a\ncb");
    CHECK(editor->daText->finishedText);
    retype(editor->soundInputText, " ");
    CHECK(editor->daText->sound == " ");
    press({FlxKey::ENTER});
    click(editor->angryCheckbox);
    CHECK(*editor->box->animation->curAnim->name == "angry");
    // The focus is set by hand before the old number is typed over. ENTER then commits 0.2 to the
    // line, and the portrait's animation follows the typing speed, here with 12 frames a second.
    editor->speedStepper->textField->set_hasFocus(true);
    retype(*editor->speedStepper->textField, "0.2");
    press({FlxKey::ENTER});
    CHECK(editor->character->animation->curAnim->frameRate == 12);
    CHECK(line(1) ==
          R"({"sound":" ","speed":0.2,"portrait":"odd","boxState":"angry","expression":"talk","text":"a\\ncb"})");

    // Four rows fit into the bubble and nine don't. The first pair is spelled out because the
    // element type is deduced from it; the second, in bare braces, takes that type over.
    for (const auto& [text, fits] : {std::pair("1\\n2\\n3\\n4", true), {"1\\n2\\n3\\n4\\n5\\n6\\n7\\n8\\n9", false}}) {
        retype(editor->lineInputText, text);
        CHECK(editor->tooLong->visible != fits);
    }
    press({FlxKey::ENTER, FlxKey::ESCAPE});

    // Two lines are enough to see both ends wrap: D goes from 1 on to 0, and A from 0 back to 1.
    press({FlxKey::D});
    CHECK(editor->curSelected == 0);
    CHECK(*editor->lineInputText->text == "coolswag");
    CHECK(*editor->animText->text == "Animation: shout (2 / 2) - Press W or S to scroll");
    press({FlxKey::A});
    CHECK(editor->curSelected == 1);
    CHECK(editor->daText->sound == "dialogue");
    press({FlxKey::O});
    CHECK(editor->curSelected == 0);
    press({FlxKey::O});
    CHECK(print(editor->dialogueFile) == "{\"dialogue\":[" + fresh + "]}");
    // The record is back to what it was at the start, so ESCAPE leads out without a prompt. P
    // comes while the screen is already leaving and must not add a line any more.
    press({FlxKey::ESCAPE});
    press({FlxKey::P});
    CHECK(editor->dialogueFile->get("dialogue").size() == 1);
    pass(2);
    CHECK(screen() == "states.editors.MasterEditorMenu");
}

// "Whole" means that one bad entry, such as the null in [{}, null], refuses the good ones beside
// it as well. A refusal logs nothing, which is why load() returns an empty string for it.
TEST_CASE_FIXTURE(Writer, "A dialogue's file is taken whole or not at all") {
    const auto editor = open<DialogueEditorState>();
    // A second line is added so that index 1 is selected, which shows below that loading keeps the
    // index where the new file has such a line.
    press({FlxKey::P});
    const auto load = [&](const std::string& text) {
        files::write("loaded.json", text);
        return answer("loaded.json", [&] { editor->loadDialogue(); });
    };
    const auto before = editor->dialogueFile;
    for (const char* refused : {"{}", R"({"dialogue": null})", R"({"dialogue": []})", R"({"dialogue": "line"})",
                                R"({"dialogue": [{}, null]})", R"({"dialogue": [7]})"}) {
        CAPTURE(refused);
        CHECK(load(refused) == "");
        CHECK(editor->dialogueFile == before);
    }
    const std::string lines = R"({"own":1,"dialogue":[{"text":"a","speed":2,"mine":[]},{"sound":"b"},{}]})";
    CHECK(load(lines).starts_with("Successfully loaded file: loaded|"));
    CHECK(editor->curSelected == 1);
    CHECK(*editor->soundInputText->text == "b");
    // The line on show, {"sound":"b"}, has no speed, so the stepper shows 0 without writing it
    // into the record.
    CHECK(editor->speedStepper->value == 0);
    press({FlxKey::A});
    // The file's speed of 2 is beyond the stepper's range and is shown as 0.5. The saved text
    // proves that showing it doesn't change it: 2 is still there, as are the unknown keys "own"
    // and "mine".
    CHECK(editor->speedStepper->value == 0.5);
    CHECK(answer("new/", [&] { editor->saveDialogue(); }) == "Successfully saved file.|");
    CHECK(print(json::parse(*files::read("new/dialogue.json"))) ==
          R"({"own":1,"dialogue":[{"text":"a","speed":2,"mine":[],"sound":""},{"sound":"b"},{}]})");
    // A at index 0 wraps to index 2 of three lines. The file loaded next has one line, so the
    // index has to come down to 0 or it would point past the end.
    press({FlxKey::A});
    CHECK(load(R"({"dialogue":[{"text":"only"}]})") != "");
    CHECK(editor->curSelected == 0);
}

TEST_CASE_FIXTURE(Writer, "A portrait is placed, and its expressions laid over each other") {
    const auto editor = open<DialogueCharacterEditorState>();
    const auto portrait = [&] { return editor->character->jsonFile.data; };
    const auto expression = [&](size_t index) { return print(portrait()->get("animations").at(index)); };
    // Stands in for a button that is found by its place: click() adds 5 and 8 to the position, so
    // buttonAt(10) is pressed 15 right of the box's edge and 38 below the top of the idle field.
    const auto buttonAt = [&](double x) { // below the fields
        return make<FlxObject>(editor->UI_mainbox->x + x, editor->idleInputText->y + 30);
    };
    const auto add = buttonAt(10), remove = buttonAt(100);
    const struct {
        Ref<FlxUICheckBox> side;
        double x;
        const char* bubble;
        bool mirrored;
    } sides[] = {{editor->leftCheckbox, -60, "normal", true},
                 {editor->centerCheckbox, 640 - 35, "center", false},
                 {editor->rightCheckbox, 1280 - 70 - 100, "normal", false}};
    // The order matters, as the last entry leaves the portrait on the right for the steps that
    // follow. In the centre, half of the 70 is taken off the middle: 640 - 35 = 605.
    for (const auto& [side, x, bubble, mirrored] : sides) {
        CAPTURE(x);
        click(side);
        CHECK(side->checked);
        CHECK(*editor->character->x == x);
        CHECK(*editor->box->animation->curAnim->name == bubble);
        CHECK(editor->box->flipX == mirrored);
    }
    // Picks "shout" before the position is edited, to see that a new x doesn't throw the choice
    // back to the first expression.
    press({FlxKey::W});
    editor->xStepper->textField->set_hasFocus(true);
    retype(*editor->xStepper->textField, "1");
    press({FlxKey::ENTER});
    CHECK(*editor->animText->text == "Animation: shout (2 / 2) - Press W or S to scroll");

    editor->UI_mainbox->set_selected_tab_id("Animations");
    pass(0.1);
    CHECK(editor->ghostIdle->alpha == 0.6);
    CHECK(*editor->animationInputText->text == "shout"); // the one on show
    // The list hands over an index as text, so "0" is "talk". A then moves its loop from 1 to 2,
    // which is checked again once "shout" has been edited, so that neither writes into the other's
    // offsets.
    editor->animationDropDown->callback("0");
    CHECK(*editor->offsetLoopText->text == "Loop: [1,2]");
    press({FlxKey::A});
    editor->animationDropDown->callback("1");
    CHECK(*editor->animationInputText->text == "shout");
    // SHIFT makes a step 10 instead of 1. D takes 10 off the loop's x, which starts at 0 because
    // "shout" has no loop_offsets; UP adds 10 to the idle's y, while its x of 3.7 is shown as 3.
    press({FlxKey::SHIFT, FlxKey::UP, FlxKey::D});
    CHECK(*editor->offsetLoopText->text == "Loop: [-10,0]");
    CHECK(*editor->offsetIdleText->text == "Idle: [3,10]");
    CHECK(editor->ghostIdle->offset->y == 10);
    CHECK(portrait()->get("animations").at(0).get("loop_offsets").at(0) == Value(2));
    // H goes round the views of the two ghosts: the first press hides the loop, the second shows
    // it at full strength.
    press({FlxKey::H});
    CHECK(!editor->ghostLoop->visible);
    press({FlxKey::H});
    CHECK(editor->ghostLoop->alpha == 1);
    press({FlxKey::H});

    // Whoever changes the side or the size goes on with the same expression.
    click(editor->leftCheckbox);
    press({FlxKey::LEFT});
    CHECK(*editor->offsetIdleText->text == "Idle: [4,10]");

    retype(editor->animationInputText, " new ");
    retype(editor->loopInputText, "loop");
    retype(editor->idleInputText, "idle");
    click(add);
    CHECK(expression(2) ==
          R"({"loop_name":"loop","idle_offsets":[0,0],"idle_name":"idle","anim":"new","loop_offsets":[0,0]})");
    // The name is known already, so the entry at index 2 is replaced and the count stays 3. Blanks
    // around an expression's name are dropped, but those in a loop's name are kept.
    retype(editor->loopInputText, "x ");
    click(add);
    CHECK(portrait()->get("animations").size() == 3);
    CHECK(portrait()->get("animations").at(2).get("loop_name") == Value("x "));
    // An unknown name removes nothing and stays in the field, whereas a successful removal empties
    // it.
    retype(editor->animationInputText, "nobody");
    click(remove);
    CHECK(*editor->animationInputText->text == "nobody");
    for (const char* name : {"shout", "talk", "new"}) {
        retype(editor->animationInputText, name);
        click(remove);
        CHECK(*editor->animationInputText->text == "");
    }
    // No expression is left now, so the keys for offsets, playing and scrolling have nothing to
    // act on. The limit on the log catches a complaint that is repeated in each frame of the two
    // seconds.
    press({FlxKey::UP});
    editor->UI_mainbox->set_selected_tab_id("Character");
    log().clear();
    pass(2);
    press({FlxKey::SPACE});
    press({FlxKey::S});
    CHECK(*editor->animText->text == "ERROR! NO ANIMATIONS FOUND");
    CHECK(log().size() < 10);
    goOnWithoutSaving();
    CHECK(screen() == "states.editors.MasterEditorMenu");
}

// dialogue_pos has to be there, but its value is free: "above" is accepted. What else is missing
// gets a default, such as a scale of 1.
TEST_CASE_FIXTURE(Writer, "A portrait's file may lack whatever it likes but its side") {
    const auto editor = open<DialogueCharacterEditorState>();
    const auto load = [&](const std::string& text) {
        files::write("loaded.json", text);
        return answer("loaded.json", [&] { editor->loadCharacter(); });
    };
    const auto before = editor->character->jsonFile.data;
    CHECK(load(R"({"image": "figure"})") == "");
    CHECK(editor->character->jsonFile.data == before);
    CHECK(load(R"({"dialogue_pos": "above"})").starts_with("Successfully loaded file: loaded|"));
    CHECK(*editor->imageInputText->text == "");
    CHECK(editor->scaleStepper->value == 1);
    CHECK(!editor->leftCheckbox->checked);
    CHECK(*editor->animText->text == "ERROR! NO ANIMATIONS FOUND");
    // The record has no position at this point, so typing a y must cope with that before the next
    // file replaces it.
    editor->yStepper->textField->set_hasFocus(true);
    retype(*editor->yStepper->textField, "30");
    Band::atlas("dialogue/sketch", 100, {"loop0000"});
    CHECK(load(R"({"dialogue_pos":"left","position":[20,-10],"scale":1.5,"image":"sketch","own":{}})") != "");
    CHECK(editor->xStepper->value == 20);
    CHECK(*editor->character->x == -40);
    // 100 * 0.7 * 1.5 = 105.
    CHECK(*editor->character->width == 105);

    // reloadCharacter() goes on with the image it already has and stays at 105. The button fetches
    // the image again, which makes it 200 * 0.7 * 1.5 = 210; the next file has no scale and gets
    // 140.
    Band::atlas("dialogue/sketch", 200, {"loop0000"}); // drawn anew meanwhile
    editor->reloadCharacter();
    CHECK(*editor->character->width == 105);
    click(make<FlxObject>(editor->UI_mainbox->x + 10, editor->scaleStepper->y + 60)); // "Reload Image"
    CHECK(*editor->character->width == 210);

    const std::pair<const char*, const char*> names[] = {
        {"Hero_Happy Face", "hero"}, {"Old Sage", "oldsage"}, {"  Imp_x ", "imp"}};
    CHECK(load(R"({"dialogue_pos":"left","image":"sketch","no_antialiasing":true})") != "");
    CHECK(*editor->character->width == 140);
    CHECK(!editor->character->antialiasing);
    // The proposed name is the image's name in small letters, without blanks and cut at the
    // underscore. set_text() changes the field but not the record, so each of the saved files
    // still says "sketch".
    for (const auto& [image, name] : names) {
        CAPTURE(image);
        editor->imageInputText->set_text(image);
        CHECK(answer("new/", [&] { editor->saveCharacter(); }) == "Successfully saved file.|");
        CHECK(print(json::parse(*files::read(std::string("new/") + name + ".json"))) ==
              R"({"dialogue_pos":"left","image":"sketch","no_antialiasing":true})");
    }
}

// There is little to compare here: the point is that the editors take these files, work through
// the keys and get to the end. CAPTURE names the file at which they didn't.
TEST_CASE_FIXTURE(Writer, "Whatever a file holds, both editors go on") {
    const std::initializer_list<int> keys[] = {{FlxKey::W},  {FlxKey::S}, {FlxKey::D},     {FlxKey::A}, {FlxKey::LEFT},
                                               {FlxKey::UP}, {FlxKey::H}, {FlxKey::SPACE}, {FlxKey::P}, {FlxKey::O}};
    // P comes before O so that the added line is removed again. In the portrait editor the same
    // keys mean different things on each tab, hence the round through both of them below.
    const auto use = [&] {
        for (const auto& key : keys) press(key);
        pass(0.5);
    };
    const auto lines = open<DialogueEditorState>();
    for (const char* line : {R"({"text":5,"speed":"fast","portrait":["x"],"boxState":{},"sound":3,"expression":7})",
                             R"({"text":"\\n\\n\\n\\n\\n","speed":-1e300,"portrait":"../../bf","sound":"../../x"})",
                             R"({"text":null,"speed":null,"portrait":null,"boxState":null,"sound":null})"}) {
        CAPTURE(line);
        files::write("loaded.json", fmt::format("{{\"dialogue\":[{}]}}", line));
        CHECK(answer("loaded.json", [&] { lines->loadDialogue(); }) != "");
        use();
    }
    const auto portraits = open<DialogueCharacterEditorState>();
    for (const char* portrait : {R"({"dialogue_pos":5,"animations":[1,null,{"anim":null},{"anim":[]}],"position":"x"})",
                                 R"({"dialogue_pos":"left","image":"figure","scale":1e300,"position":[1e300,null],
                                     "animations":[{"anim":"a","loop_name":"loop","loop_offsets":{},"idle_name":7}]})",
                                 R"({"dialogue_pos":"center","image":"../figure","scale":-1,"animations":{}})"}) {
        CAPTURE(portrait);
        files::write("loaded.json", portrait);
        CHECK(answer("loaded.json", [&] { portraits->loadCharacter(); }) != "");
        for (const char* tab : {"Animations", "Character"}) {
            portraits->UI_mainbox->set_selected_tab_id(tab);
            use();
        }
        click(portraits->centerCheckbox);
        // Counts what was logged since the file was answered, over both tabs and the click, so a
        // warning in each frame would go beyond it.
        CHECK(log().size() < 100);
        log().clear();
    }
}
