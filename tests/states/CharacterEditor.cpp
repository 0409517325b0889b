/*
 * Works the character editor the way a person does, with keys, clicks and typed fields, and
 * compares what it shows with the character files it writes. A Tuner writes a picture and a
 * character file, opens the editor on it and keeps a reference to the state, through which the
 * cases look at its fields. Opening again makes a new state, so what was taken from the one before
 * no longer tells anything about the editor on show. Names of files are relative, and characters
 * come from assets/shared as well as from mods.
 */
#include "Editor.hpp"
#include "engine/animation/FlxAnimate.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Band.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/CharacterFile.hpp"
#include "objects/HealthIcon.hpp"
#include "states/Song.hpp"
#include "states/editors/CharacterEditorState.hpp"

using states::editors::CharacterEditorState;

namespace {
// The entries called own mean nothing to the editor; they are there to see that saving keeps what
// it doesn't know. The offsets 5, -3 and 1, 2 are the starting points of the numbers in the cases
// below.
constexpr const char* dad = R"({"image": "dad", "scale": 1, "sing_duration": 6.1, "position": [30, -20],
    "healthicon": "dad", "flip_x": true, "healthbar_colors": [1, 2, 3], "own": 7, "animations": [
    {"anim": "idle", "name": "idle", "fps": 24, "loop": false, "indices": [], "offsets": [5, -3], "own": 8},
    {"anim": "singLEFT", "name": "left", "fps": 24, "loop": true, "indices": [0, 1], "offsets": [1, 2]}]})";

// Somebody who works on a singer in whose picture all frames are 100 pixels wide and high.
class Tuner : public Editor {
public:
    // The name is that of the character file alone. Other files can be given, but the picture made
    // here is always dad, with four frames of idle and two of left. It has to be there before the
    // editor opens.
    explicit Tuner(const std::string& name = "dad", const char* file = dad) {
        Band::atlas("dad", 100, {"idle0000", "idle0001", "idle0002", "idle0003", "left0000", "left0001"});
        files::write("assets/shared/characters/" + name + ".json", file);
        open(name);
    }
    void open(const std::string& name) {
        FlxG::switchState(make<CharacterEditorState>(name, false));
        // The change of state takes some time, and asking for the new state before it is over
        // would not find it.
        pass(1.5);
        editor = now<CharacterEditorState>();
    }
    // Needs an animation to be chosen: curAnim is used as an index without a check, so a case with
    // an empty list can't ask for this.
    std::string offsets() const {
        return json::print(editor->anims[size_t(editor->curAnim)].get("offsets").to<Value>());
    }
    // Puts a space behind each name, also the last one, so an empty list gives an empty string.
    std::string names() const {
        std::string all;
        for (const Value& entry : editor->anims) all += entry.get("anim").toString() + " ";
        return all;
    }
    // The menu hands its callback the index as text, so the character has to be in the list.
    void choose(const std::string& character) {
        editor->charDropDown->callback(std::to_string(editor->characterList.indexOf(character)));
    }
    void keys(const std::string& names) { Visitor::type(names); }
    // A button on a page of a box.
    void button(const Ref<FlxUITabMenu>& box, double x, double y) {
        // The place is given from the corner of the page, which begins 20 below the top of its
        // box. For a box at 50, a button at 27 is clicked at 97. The page has to be the one on
        // show.
        click(make<FlxObject>(box->x + x, box->y + 20 + y));
    }
    // The typed number counts once ENTER is pressed, which also gives the keys back to the editor.
    void set(const Ref<FlxUINumericStepper>& stepper, std::string_view number) {
        retype(*stepper->textField, number);
        press({FlxKey::ENTER});
    }

    Ref<CharacterEditorState> editor;
};
} // namespace

TEST_CASE("Keys and mouse move the offsets of the animation on show") {
    using enum platform::InputEvent::Kind;
    Tuner player;
    const auto& editor = *player.editor;
    // An opponent stands at 100, and the 30 from its file is added.
    CHECK(editor.character->x == 130);
    player.press({FlxKey::LEFT});
    // An arrow alone moves by 1 and with SHIFT by 10: 5 + 1 = 6 and -3 + 10 = 7.
    player.press({FlxKey::SHIFT, FlxKey::UP});
    CHECK(player.offsets() == "[6,7]");
    CHECK(editor.animsTxtGroup->items[0]->text == "idle: [6,7]");
    player.keys("RIGHT=1.1"); // 0.5 seconds of repeats
    // The press itself counts 1 and half a second at 60 frames adds 30 more. The tolerance leaves
    // room for about one frame.
    CHECK(editor.character->offset->x == doctest::Approx(6 - 31).epsilon(0.05));

    player.press({FlxKey::CONTROL, FlxKey::Z}); // nothing was pasted
    player.press({FlxKey::CONTROL, FlxKey::C});
    // Taken from the editor and not written out, as the number of repeats may differ by one.
    const std::string copied = player.offsets();
    player.press({FlxKey::CONTROL, FlxKey::R});
    CHECK(player.offsets() == "[0,0]");
    player.press({FlxKey::CONTROL, FlxKey::Z});
    CHECK(player.offsets() == copied);
    player.press({FlxKey::W}); // the last one
    CHECK(editor.curAnim == 1);
    CHECK(editor.animsTxtGroup->items[1]->color == int(0xFF00FF00));
    // Undoing belongs to the animation that was changed, so on this one nothing may happen.
    player.press({FlxKey::CONTROL, FlxKey::Z}); // it was another's
    CHECK(player.offsets() == "[1,2]");
    player.press({FlxKey::CONTROL, FlxKey::V});
    CHECK(player.offsets() == copied);
    // Back to 0, 0, so that the drag below starts from a known place.
    player.press({FlxKey::CONTROL, FlxKey::R});

    // The pointer gets a frame to arrive before the button goes down, so the drag is measured from
    // 300, 300.
    FlxG::game->take({.kind = PointerMove, .x = 300, .y = 300});
    player.pass(1 / 60.0);
    FlxG::game->take({.kind = PointerDown, .code = 2, .x = 300, .y = 300});
    FlxG::game->take({.kind = PointerMove, .x = 310.75, .y = 280});
    player.pass(1 / 60.0);
    FlxG::game->take({.kind = PointerUp, .code = 2, .x = 310.75, .y = 280});
    // The pointer went 10.75 to the right and 20 up, so the offset becomes -10.75, 20. The list
    // cuts the fraction off, to -10 and not to -11, while the character keeps it.
    CHECK(player.offsets() == "[-10,20]");
    CHECK(editor.character->animOffsets.get("singLEFT")[0] == -10.75);
}

TEST_CASE("The camera of the character editor, its frames and its help") {
    Tuner player;
    const auto& editor = *player.editor;
    const auto& scroll = editor.camEditor->scroll;
    const double left = scroll->x;
    player.keys("L=1");
    CHECK(scroll->x == doctest::Approx(left + 500).epsilon(0.02));
    player.keys("E=2");
    CHECK(editor.camEditor->zoom == 3);
    CHECK(editor.cameraZoomText->text == "Zoom: 3x");
    player.keys("R");
    CHECK(editor.cameraZoomText->text == "Zoom: 1x");

    // Types some keys and tells what the line about the frames says after them.
    const auto frames = [&](const char* keys) {
        player.keys(keys);
        return *editor.frameAdvanceText->text;
    };
    CHECK(frames("D") == "Frames: ( 0 / 3 )"); // it stood at its end
    // Steps go round: one back from the first frame is the last.
    CHECK(frames("A") == "Frames: ( 3 / 3 )");
    player.press({FlxKey::SHIFT, FlxKey::A});
    // The other animation has two frames and starts at its first, wherever the one before stood.
    CHECK(frames("W") == "Frames: ( 0 / 1 )");
    // Empties the character behind the back of the editor. The keys for frames must then lead to a
    // message and not to a crash.
    player.editor->character->animation->clear();
    CHECK(frames("A SPACE D") == "ERROR: No Animation Found");

    player.click(editor.vocalsInputText);
    const double before = scroll->x;
    // J would move the camera, F12 hide the silhouettes and ESCAPE leave the editor. While a field
    // is being typed in, none of that may happen.
    player.press({FlxKey::J, FlxKey::F12, FlxKey::ESCAPE}); // the field's
    CHECK(scroll->x == before);
    CHECK(editor.silhouettes->visible);
    // ENTER leaves the field, and from then on the same keys reach the editor.
    player.keys("ENTER F12 F1");
    CHECK(!editor.silhouettes->visible);
    CHECK(editor.helpTexts->visible);
    player.keys("ESCAPE");
    CHECK(!editor.helpTexts->visible);
    player.click(editor.charDropDown);
    CHECK(editor.charDropDown->get_listOpen());
    // ESCAPE closes what is open before it leaves: the help first, then the menu here. With
    // neither open and no question on the screen, the next one goes back to the menu of editors.
    player.keys("ESCAPE");
    CHECK(!editor.charDropDown->get_listOpen());
    CHECK(!*editor.subState);
    player.keys("ESCAPE");
    player.pass(2);
    CHECK(player.screen() == "states.editors.MasterEditorMenu");
}

TEST_CASE("Animations are added, replaced and removed") {
    Tuner player;
    const auto& editor = *player.editor;
    const auto& box = editor.UI_characterbox;
    box->set_selected_tab_id("Animations");
    // Fills in the form, presses its button and returns the indices that the chosen animation ends
    // up with. The prefix is always left, which has the frames 0 and 1.
    const auto update = [&](const char* name, const char* indices) {
        player.retype(editor.animationInputText, name);
        editor.animationNameInputText->set_text("left");
        editor.animationIndicesInputText->set_text(indices);
        player.button(box, 70, 220);
        return json::print(editor.anims[size_t(editor.curAnim)].get("indices").to<Value>());
    };
    update("singUP", "");
    CHECK(player.names() == "idle singLEFT singUP ");
    CHECK(player.offsets() == "[0,0]");
    CHECK(editor.character->getAnimationName() == "singUP");
    // A single index counts as none. Empty places and negative numbers are dropped, letters are
    // read as 0, and 0x1 is read as 1.
    const std::pair<const char*, const char*> lists[] = {{"1", "[]"},        {"1, 0", "[1,0]"}, {"1,,0", "[1,0]"},
                                                         {" a,1 ", "[0,1]"}, {"-1,1", "[1]"},   {"0x1,", "[1]"}};
    for (const auto& [written, indices] : lists) {
        CAPTURE(written);
        CHECK(update("idle", written) == indices);
        // An animation of the same name is replaced where it stands, and its offsets stay.
        CHECK(player.names() == "idle singLEFT singUP ");
        CHECK(player.offsets() == "[5,-3]"); // it keeps its place
        // The field shows what was understood, not what was typed.
        CHECK("[" + *editor.animationIndicesInputText->text + "]" == indices);
        CHECK(*editor.animationDropDown->selectedLabel == "idle");
    }
    player.editor->addAnimation("wave", "left", 24, false, List<int>(Null())); // as scripts leave them out
    // A missing list means all frames of the prefix, here two. The animation goes to the character
    // and not into the list of the editor, which still has three entries below.
    CHECK(editor.character->animation->getByName("wave")->get_numFrames() == 2);
    // Takes the keys away from the text field; otherwise the S would be typed into it.
    player.press({FlxKey::ENTER});
    player.press({FlxKey::S});
    CHECK(*editor.animationDropDown->selectedLabel == "singLEFT");
    CHECK(*editor.animationIndicesInputText->text == "0,1");
    CHECK(editor.animationLoopCheckBox->checked);

    editor.animationInputText->set_text("");
    player.button(box, 70, 220);
    // Without a name nothing is added.
    CHECK(editor.anims.size() == 3);
    editor.anims.push(editor.anims[1]); // two of one name
    // Removes until nothing is left. A name that isn't there must change nothing, and the doubled
    // one must not stay behind.
    for (const char* name : {"singLEFT", "nothing", "singLEFT", "idle", "singUP"}) {
        player.retype(editor.animationInputText, name);
        player.button(box, 180, 220);
    }
    CHECK(player.names() == "");
    CHECK(*editor.animationDropDown->selectedLabel == "NO ANIMATIONS");
    // With no animations left, neither the menu nor the keys may reach into the empty list.
    editor.animationDropDown->callback("0");
    player.press({FlxKey::LEFT, FlxKey::S});
    for (const auto& line : editor.animsTxtGroup->items) CHECK(!line->exists);

    update("hey", "");
    player.press({FlxKey::LEFT});
    player.button(editor.UI_box, 140, 50); // the template has no such animation
    // There are changes to lose, so the template isn't loaded until the question is answered.
    CHECK(player.names() == "hey ");
    player.agree();
    update("hey", "");
    // An animation added afterwards under the same name must not get back the offset it had
    // before.
    CHECK(player.offsets() == "[0,0]");
    CHECK(editor.character->offset->x == 0);
}

TEST_CASE("A saved character is the one on the screen, in the game and in the editor") {
    Tuner player;
    const auto& editor = *player.editor;
    // The icon has to exist before its name is typed.
    Band::picture("icons/pico", 300, 150);
    CHECK(*editor.flipXCheckBox->checked);
    player.press({FlxKey::LEFT});
    player.retype(editor.vocalsInputText, "low");
    player.retype(editor.healthIconInputText, "pico");
    player.set(editor.positionYStepper, "45");
    player.set(editor.positionCameraXStepper, "-7");
    player.set(editor.healthColorStepperG, "199.6");
    player.set(editor.scaleStepper, "0.5");
    player.click(editor.noAntialiasingCheckBox);
    player.click(editor.check_player);
    // Players stand at 770, and the 30 from the file is added here too.
    CHECK(editor.character->x == 800);
    // 199.6 is rounded to 200, which is C8 in the middle of the colour.
    CHECK(*editor.healthBar->leftBar->color == int(0xFF01C803));

    const auto save = [&] { player.button(editor.UI_characterbox, 225, 225); };
    // The answer is a folder, and the editor adds the name of the character to it.
    CHECK(player.answer("mods/characters/", save) == "Successfully saved file.|");
    const std::string saved = files::read("mods/characters/dad.json").value_or("");
    // What was in the file keeps its order, unknown entries included, and what the editor adds
    // comes behind it.
    CHECK(json::print(json::parse(saved)) ==
          R"({"image":"dad","scale":0.5,"sing_duration":6.1,"position":[30,45],"healthicon":"pico","flip_x":true,)"
          R"("healthbar_colors":[1,200,3],"own":7,"animations":[)"
          R"({"anim":"idle","name":"idle","fps":24,"loop":false,"indices":[],"offsets":[6,-3],"own":8},)"
          R"({"anim":"singLEFT","name":"left","fps":24,"loop":true,"indices":[0,1],"offsets":[1,2]}],)"
          R"("vocals_file":"low","no_antialiasing":true,"camera_position":[-7,0],"_editor_isPlayer":true})");
    const auto singer = make<objects::Character>(0, 0, std::string("dad"));
    // Loaded the way the game does it: 100 pixels at a scale of 0.5.
    CHECK(singer->width == 50);
    CHECK(singer->healthIcon == "pico");

    player.open("dad");
    // open() asks for an opponent, so the side must come from the saved file.
    CHECK(player.editor->character->isPlayer);
    CHECK(*player.editor->vocalsInputText->text == "low");
    const auto saveAgain = [&] { player.editor->saveCharacter(); };
    player.answer("again/", saveAgain);
    // Compares the text itself: saving without a change has to give the same file, byte for byte.
    CHECK(files::read("again/dad.json") == saved);

    backend::Mods::currentModDirectory = "own";
    // Saved under a new name among the characters of the current mod, it joins the list and
    // becomes the one being edited.
    player.answer("mods/own/characters/new.json", saveAgain);
    CHECK(player.editor->characterList.contains("new"));
    CHECK(player.editor->_char == "new");
    player.answer("elsewhere/", saveAgain);
    // A later save proposes the new name.
    CHECK(files::isFile("elsewhere/new.json"));
}

TEST_CASE("Another scale or picture leaves the offsets alone") {
    Tuner player;
    const auto& editor = *player.editor;
    const auto& character = editor.character;
    // Copies the numbers, because the scroll itself is an object that the camera goes on changing.
    const auto scroll = make<FlxPoint>(editor.camEditor->scroll->x, editor.camEditor->scroll->y);
    player.set(editor.scaleStepper, "2");
    CHECK(character->width == 200);
    // The middle moves with the size: 130 for the place, half of the 200 pixels and another 150.
    // The camera must not jump along.
    CHECK(editor.cameraFollowPointer->x == 130 + 100 + 150);
    CHECK(editor.camEditor->scroll->x == scroll->x);
    player.press({FlxKey::LEFT});
    // One key press is still 1 at double scale.
    CHECK(player.offsets() == "[6,-3]");

    Band::atlas("big", 300, {"idle0000", "idle0001"});
    player.retype(editor.imageInputText, "big");
    // Typing a name doesn't load anything; the button beside the field does.
    CHECK(character->width == 200); // not yet
    player.button(editor.UI_characterbox, 225, 27);
    CHECK(character->width == 600);
    CHECK(character->getAnimationName() == "idle");
    // The offset stays 6 although the picture is three times as wide.
    CHECK(character->offset->x == 6);
    Band::atlas("big", 250, {"idle0000"}); // somebody draws on it meanwhile
    player.button(editor.UI_characterbox, 225, 27);
    // 250 * 2: the picture is read from the file again, not taken from memory.
    CHECK(character->width == 500);
    files::write("assets/shared/images/big.png", "half a picture");
    player.button(editor.UI_characterbox, 225, 27);
    // A damaged picture leaves a character without animation. The repaired one has to load
    // afterwards, so the failure must not be remembered.
    CHECK(character->isAnimationNull());
    Band::atlas("big", 200, {"idle0000"});
    player.button(editor.UI_characterbox, 225, 27);
    CHECK(character->width == 400);
    player.retype(editor.imageInputText, "lost");
    player.button(editor.UI_characterbox, 225, 27);
    CHECK(character->isAnimationNull());
    CHECK(*editor.notice->text == "There is no images/lost.png");
    player.pass(0.1);
    // The message has to stay when the next frames write the line about the frames anew.
    CHECK(*editor.frameAdvanceText->text == "There is no images/lost.png");
}

TEST_CASE("Characters are chosen by name and stand on their own side") {
    Tuner player;
    Band::atlas("characters/BOYFRIEND", 100, {"BF idle dance0000", "BF NOTE LEFT0000"});
    const char* plain = R"({"image": "dad", "scale": 1, "animations": []})";
    for (const char* name : {"bf", "gf-car", "Pico.x", "lead-player"})
        files::write("mods/characters/" + std::string(name) + ".json", plain);
    // Files that aren't characters stay out of the list, while the ending of the next one counts
    // in capitals too.
    files::write("mods/characters/notes.txt", "");
    files::write("mods/characters/own.JSON", R"({"image": "dad", "scale": 1, "_editor_isPlayer": true})");
    files::write("assets/shared/data/characterList.txt", "gone\n  dad \n\ndad");
    player.open("dad");
    const auto& editor = *player.editor;
    // The names of the text file come first and in its order, without spaces, empty lines and
    // doubles. The others follow, sorted without regard to capitals, and lose just the last
    // ending, so Pico.x keeps its dot.
    CHECK(Value(editor.characterList).toString() == "[gone,dad,bf,gf-car,lead-player,own,Pico.x]");
    // The new character has to take the place of the old one among the members, or it would be
    // drawn before or behind the wrong things.
    const int depth = editor.members.indexOf(editor.character);
    // The name decides for bf and lead-player, while own has its side in its file.
    const std::pair<const char*, bool> sides[] = {
        {"bf", true}, {"gf-car", false}, {"own", true}, {"Pico.x", false}, {"lead-player", true}};
    for (const auto& [name, isPlayer] : sides) {
        CAPTURE(name);
        player.choose(name);
        CHECK(editor._char == name);
        CHECK(editor.character->isPlayer == isPlayer);
        CHECK(editor.check_player->checked == isPlayer);
        CHECK(editor.character->x == (isPlayer ? 770 : 100));
        CHECK(editor.members.indexOf(editor.character) == depth);
    }
    player.choose("gone");
    // The list names it but it has no file, so the editor stays with the character it has.
    CHECK(editor._char == "lead-player");

    // Goes past the menu, as a script may, and must find the side in the file all the same.
    player.editor->_char = "own";
    player.editor->addCharacter();
    CHECK(editor.check_player->checked);
    player.choose("lead-player");

    player.click(editor.check_player);
    player.button(editor.UI_box, 140, 20); // from its file, but on this side
    player.agree();
    // The character is loaded anew from its file, but the side chosen by hand is not undone.
    CHECK(!editor.character->isPlayer);
    player.button(editor.UI_box, 140, 50); // the template
    CHECK(player.names() == "idle singLEFT singDOWN singUP singRIGHT ");
    CHECK(*editor.healthIconInputText->text == "face");
    CHECK(editor.healthColorStepperB->value == 161);
    CHECK(editor._char == "lead-player");

    // The template is somebody new.
    player.retype(editor.imageInputText, "characters/Rook");
    // The name for the file now comes from the last part of the picture and not from lead-player,
    // whose file would otherwise be written over.
    player.answer("new/", [&] { player.editor->saveCharacter(); });
    CHECK(files::isFile("new/Rook.json"));
}

TEST_CASE("A character file is saved with all that others may count on") {
    // Lists too short or too long, fractions, a number in place of a truth value and null.
    Tuner player("half", R"({"image": "dad", "scale": 1, "position": [3], "healthbar_colors": [1.5, 2.5, 3.5, 255],
        "no_antialiasing": 1, "vocals_file": null})");
    player.set(player.editor->positionXStepper, "7");
    player.set(player.editor->healthColorStepperG, "20.5");
    player.answer("new/", [&] { player.editor->saveCharacter(); });
    // Untouched colours lose their fraction, while the typed 20.5 becomes 21; the fourth entry
    // stays. The missing second coordinate becomes 0, the 1 is no truth value and becomes false,
    // and entries that were missing come last.
    CHECK(json::print(json::parse(files::read("new/half.json").value_or(""))) ==
          R"({"image":"dad","scale":1,"position":[7,0],"healthbar_colors":[1,21,3,255],"no_antialiasing":false,)"
          R"("vocals_file":"","healthicon":"face","flip_x":true,"camera_position":[0,0],"sing_duration":0,)"
          R"("animations":[],"_editor_isPlayer":false})");
}

TEST_CASE("Work that a closed window left behind is gone on with on the same side") {
    Tuner player;
    player.press({FlxKey::LEFT});
    // Leaves without saving and asks for bf, but the unsaved work on dad comes back, offset and
    // side included.
    player.open("bf");
    CHECK(player.editor->_char == "dad");
    CHECK(player.offsets() == "[6,-3]");
    CHECK(!player.editor->check_player->checked);
    CHECK(player.editor->character->x == 130);
    CHECK(player.editor->character->flipX);
}

TEST_CASE("Broken characters can be opened, and saved without loss") {
    const char* odd = R"({"image": "dad", "position": [1], "healthbar_colors": 5, "animations": [null, 7, {"anim": "x"},
        {"anim": "idle", "name": "idle", "offsets": 3}, {"name": "left"}]})";
    Tuner player("odd", odd);
    // Goes through all five entries and around to the first, changing each on the way. None of
    // them may stop the editor, whether or not it is an animation.
    for (const char* keys : {"S LEFT", "S LEFT", "S LEFT", "S LEFT", "S UP D SPACE"}) player.keys(keys);
    player.button(player.editor->UI_characterbox, 225, 27);
    player.editor->animationDropDown->callback("1");
    // An empty answer is a dialog closed without a choice; saving again after it has to work.
    player.answer("", [&] { player.editor->saveCharacter(); });
    player.answer("odd/", [&] { player.editor->saveCharacter(); });
    const Value saved = json::parse(files::read("odd/odd.json").value_or(""));
    // Entries that are no use as animations are written back as they were. Just idle changes: its
    // 3 is no list and counts as 0, 0, and one press of LEFT makes that 1, 0.
    CHECK(json::print(saved.get("animations").to<Value>()) ==
          R"([null,7,{"anim":"x"},{"anim":"idle","name":"idle","offsets":[1,0]},{"name":"left"}])");
}

TEST_CASE("A ghost keeps the frame it was made of") {
    Tuner player;
    const auto& editor = *player.editor;
    CHECK(editor.ghost->alpha == 0.6);
    editor.UI_box->set_selected_tab_id("Ghost");
    const auto make = [&] { player.button(editor.UI_box, 25, 15); };
    // The first D goes from the last frame round to frame 0, and LEFT makes the offset 6. The
    // ghost has to keep both while the character moves on.
    player.keys("D LEFT");
    make();
    player.keys("D RIGHT");
    CHECK(editor.ghost->visible);
    CHECK(editor.ghost->animation->get_frameIndex() == 0);
    CHECK(editor.ghost->offset->x == 6);
    player.button(editor.UI_box, 125, 15); // highlights it
    CHECK(editor.ghost->colorTransform->redOffset == 125);

    Band::doll("idle", 3);
    player.retype(editor.imageInputText, "doll");
    player.button(editor.UI_characterbox, 225, 27);
    // A doll is drawn by FlxAnimate and not from frames of a sheet, but its frames are counted in
    // the same line.
    CHECK(*editor.frameAdvanceText->text == "Frames: ( 0 / 2 )");
    player.keys("D");
    make();
    // The two kinds of ghost take turns: the new one hides the old and takes over its highlight.
    CHECK(!editor.ghost->visible);
    REQUIRE(editor.animateGhost);
    CHECK(editor.animateGhost->anim->curFrame == 1);
    CHECK(editor.animateGhost->colorTransform->redOffset == 125);
    player.retype(editor.imageInputText, "dol"); // nothing is there
    make();
    // The ghost is made of the picture that is loaded, not of the name in the field.
    CHECK(*editor.animateGhostImage == "doll");
}

TEST_CASE("From a song, the character editor leads back to it") {
    Song song(R"({"song": "Test", "bpm": 100, "player2": "dad", "notes": []})");
    song.record(10);
    song.start()->openCharacterEditor();
    song.pass(2);
    REQUIRE(song.now<CharacterEditorState>());
    // The character is the player2 of the song.
    CHECK(song.now<CharacterEditorState>()->_char == "dad");
    song.press({FlxKey::ESCAPE});
    song.pass(2);
    // Opened from the menu, ESCAPE leads to the menu of editors; from here it has to lead into the
    // song.
    CHECK(song.now<states::PlayState>());
}
