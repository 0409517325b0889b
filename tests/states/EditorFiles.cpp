/*
 * Checks what the editors share: loading and saving through a file dialog, the folder and name
 * proposed for a file, the question about unsaved work and the copy kept of it, and the menu that
 * leads to the editors. Most cases use the menu character editor as the example, and templates
 * repeat a case for several editors. An Editor object plays the user and brings the files of the
 * case with it. The dialog is answered either at once through answer() or by keys, and which mod
 * is chosen lives in static state that outlasts a screen.
 */
#include "Editor.hpp"
#include "core/TextTools.hpp"
#include "engine/text/FlxText.hpp"
#include "states/editors/CharacterEditorState.hpp"
#include "states/editors/DialogueCharacterEditorState.hpp"
#include "states/editors/DialogueEditorState.hpp"
#include "states/editors/MasterEditorMenu.hpp"
#include "states/editors/MenuCharacterEditorState.hpp"
#include "states/editors/NoteSplashDebugState.hpp"
#include "states/editors/WeekEditorFreeplayState.hpp"
#include "states/editors/WeekEditorState.hpp"

using namespace states::editors;

// The steps share one editor. Its record must come through the refused and broken files untouched
// before a good one replaces it, and the expected texts depend on that order.
TEST_CASE("Editors open and save their files") {
    Editor player({{"week7_tank.json",
                    R"({"idle_anim":"i","confirm_anim":"","own":[1.5,{}],"image":"a","scale":0.3,"flipX":true})"},
                   {"half.json", R"({"idle_anim":"i","confirm_anim":null})"},
                   {"broken.json", R"({"idle_anim":"i",)"},
                   {"list.json", "[1]"}});
    const auto editor = player.open<MenuCharacterEditorState>();
    const auto load = [&] { editor->loadCharacter(); };
    const auto save = [&] { editor->saveCharacter(); };
    const std::string saved = "Successfully saved file.|";

    // An answer that ends in a slash is a folder, and the proposed name is added to it: "Menu_Dad"
    // becomes dad.json.
    CHECK(player.answer("new/", save) == saved);
    CHECK(*editor->notice->text == "Saved to new/dad.json");
    CHECK(files::read("new/dad.json") ==
          "{\n\t\"idle_anim\": \"M Dad Idle\",\n\t\"image\": \"Menu_Dad\",\n\t\"position\": [\n"
          "\t\t0,\n\t\t0\n\t],\n\t\"flipX\": false,\n\t\"scale\": 1,\n"
          "\t\"confirm_anim\": \"M Dad Idle\"\n}");
    const auto before = editor->characterFile;
    CHECK(player.answer("", load) == "Cancelled file loading.|");
    CHECK(player.answer("", save) == "");
    // Both parse, but one has null for a name that is needed and the other isn't an object. They
    // are turned down without a word, while a file that can't be read or parsed is named in the
    // log.
    for (const char* refused : {"half.json", "list.json"}) CHECK(player.answer(refused, load) == "");
    for (const char* broken : {"broken.json", "missing.json", "new/"})
        CHECK(player.answer(broken, load).find(broken) != std::string::npos);
    CHECK(editor->characterFile == before);
    // The dialog has to be let go after each answer, failed ones included, because an open one
    // keeps the next from opening.
    CHECK(!editor->_file);

    CHECK(player.answer("week7_tank.json", load).starts_with("Successfully loaded file: week7_tank|"));
    CHECK(*editor->idleInputText->text == "i");
    CHECK(editor->scaleStepper->value == 0.3);
    CHECK(*editor->flipXCheckbox->checked);
    // In doubles 0.1 + 0.2 is 0.30000000000000004, and the file must still say 0.3. The control
    // character has to come out as an escape, or the saved text wouldn't be valid JSON.
    editor->characterFile->set("scale", 0.1 + 0.2);
    editor->characterFile->set("idle_anim", "\x01");
    // What follows the last slash counts, trimmed and in small letters, which gives "boss". The
    // record keeps "a" as its image, since set_text() changes the field alone.
    editor->imageInputText->set_text(" menu_BF / Alt_big/ Boss ");
    CHECK(player.answer("new/", save) == saved);
    CHECK(files::read("new/boss.json") ==
          "{\n\t\"idle_anim\": \"\\u0001\",\n\t\"confirm_anim\": \"\",\n\t\"own\": [\n\t\t1.5,\n\t\t{}\n\t],\n"
          "\t\"image\": \"a\",\n\t\"scale\": 0.3,\n\t\"flipX\": true\n}");
    // No folder can be made under /proc, so writing is bound to fail.
    CHECK(player.answer("/proc/none/", save).starts_with("Can't write"));
    CHECK(player.answer("/proc/none/", save).find("Problem") == std::string::npos); // said once
    CHECK(editor->notice->text->starts_with("Can't write /proc/none/boss.json: "));
}

TEST_CASE("What one types into a new dialog replaces the proposed name") {
    Editor player;
    const auto editor = player.open<MenuCharacterEditorState>();
    // Opens the dialog through the button and not through answer(), so that it waits for the keys.
    // The text typed first takes the place of the proposed name, and ".json" is added to it.
    player.click(make<FlxObject>((FlxG::width - 80) / 2 + 60, 480)); // "Save Character"
    player.type("rook");
    player.press({FlxKey::ENTER});
    player.pass(1 / 60.0);
    CHECK(files::isFile("mods/images/menucharacters/rook.json"));
}

TEST_CASE("A dialog outlives its editor") {
    Editor player;
    const auto editor = player.open<MenuCharacterEditorState>();
    editor->saveCharacter();
    // Holds on to the dialog, to tell below whether the second request opened another one in its
    // place.
    const auto dialog = editor->_file;
    editor->loadCharacter(); // not while the first is open
    CHECK(editor->_file == dialog);
    player.enter<MasterEditorMenu>();
    // _file is shared by the editors, so it must be empty after a change of screen, or the next
    // editor couldn't open a dialog. The one on the screen still saves on ENTER, but nobody is
    // left to report the success.
    CHECK(!EditorFiles::_file);
    player.log().clear();
    player.press({FlxKey::ENTER});
    player.pass(1 / 60.0);
    CHECK(files::isFile("mods/images/menucharacters/dad.json"));
    CHECK(player.said("uccessfully") == 0);
}

TEST_CASE("What came from a mod goes back there, anything new to the chosen one") {
    const char* figure = R"({"idle_anim":"i","confirm_anim":"c","image":"Menu_Rook"})";
    Editor player({{"mods/a/pack.json", "{}"}, {"mods/b/images/menucharacters/old.json", figure}});
    backend::Mods::currentModDirectory = "a";
    auto editor = player.open<MenuCharacterEditorState>();
    // Returns the path that the dialog was opened with, not the one it was answered with. Without
    // an argument the dialog is cancelled, so that asking saves nothing.
    const auto proposed = [&](const std::string& answer = "") {
        player.answer(answer, [&] { editor->saveCharacter(); });
        return files::shortened(player.machine->asked.folder + "/" + player.machine->asked.name);
    };
    const std::string a = "mods/a/images/menucharacters/", b = "mods/b/images/menucharacters/";
    CHECK(proposed() == a + "dad.json");
    CHECK(!files::isFolder("mods/a/images")); // nothing was saved
    // The file lies in mod b although a is chosen. From here on b is proposed, even when a new
    // image changes the name to crow.json, and after saving as mine.json that name is kept.
    player.answer(b + "old.json", [&] { editor->loadCharacter(); });
    CHECK(proposed() == b + "old.json");
    player.retype(editor->imageInputText, "Menu_Crow");
    CHECK(proposed(b + "mine.json") == b + "crow.json");
    CHECK(proposed() == b + "mine.json");
    // This file lies outside any images/menucharacters folder and directly in mods, so the next
    // proposal is the usual folder below mods itself.
    player.answer("mods/lonely.json", [&] { editor->saveCharacter(); });
    player.retype(editor->imageInputText, "Menu_Owl");
    CHECK(proposed("mods/") == "mods/images/menucharacters/owl.json");
    // ENTER leaves the text field, as ESCAPE would otherwise be spent on that. The last answer
    // saved the work, so the editor closes without asking.
    player.press({FlxKey::ENTER});
    player.press({FlxKey::ESCAPE});
    player.pass(2);
    CHECK(player.screen() == "states.editors.MasterEditorMenu");
    editor = player.open<MenuCharacterEditorState>();
    CHECK(proposed() == a + "dad.json");
    // The choice made earlier is remembered apart from this variable, so emptying it doesn't move
    // new files out of a.
    backend::Mods::currentModDirectory = ""; // as in a song of the game
    CHECK(proposed() == a + "dad.json");
}

TEST_CASE_TEMPLATE("Nobody is asked who has only looked at an editor", T, CharacterEditorState, WeekEditorState,
                   WeekEditorFreeplayState, MenuCharacterEditorState, DialogueEditorState, DialogueCharacterEditorState,
                   NoteSplashDebugState) {
    Editor player;
    player.enter<MasterEditorMenu>();
    const auto editor = player.open<T>();
    // Not each of these editors has the member, so the branch is compiled just for those that do.
    // Set to false, it makes ESCAPE lead to the list of editors like the others.
    if constexpr (requires { editor->_goToPlayState; }) editor->_goToPlayState = false;
    player.press({FlxKey::ESCAPE});
    player.pass(2);
    CHECK(player.screen() == "states.editors.MasterEditorMenu");
}

TEST_CASE("Work that isn't saved outlives the window, and is only lost when the player agrees") {
    Editor player({{"mods/a/pack.json", "{}"}});
    backend::Mods::currentModDirectory = "a";
    auto editor = player.open<MenuCharacterEditorState>();
    const auto reopen = [&] { editor = player.open<MenuCharacterEditorState>(); };
    player.retype(editor->imageInputText, "Menu_Crow");
    player.press({FlxKey::ENTER});
    player.press({FlxKey::ESCAPE});
    const auto prompt = (*editor->subState).as<substates::Prompt>();
    REQUIRE(prompt);
    // "No" keeps the editor, and it has to be the same object with the work still in it, not one
    // opened anew.
    player.click(prompt->buttonNo);
    player.pass(1 / 60.0);
    CHECK(player.now<MenuCharacterEditorState>() == editor);

    player.enter<MasterEditorMenu>(); // it ends unasked, as when the window is closed
    // The copy is kept under the folder of the files it belongs to, together with the name that
    // would be proposed: "Menu_Crow" gives "crow".
    CHECK(player.saved()->get("autosave images/menucharacters").get("name") == Value("crow"));
    reopen();
    CHECK(*editor->imageInputText->text == "Menu_Crow");
    CHECK(editor->notice->text->find("weren't saved") != std::string::npos);
    // Work that was brought back still counts as unsaved, so ESCAPE asks again. Agreeing drops the
    // kept copy too, and the editor opened next starts with its usual figure.
    player.goOnWithoutSaving();
    reopen();
    CHECK(*editor->imageInputText->text == "Menu_Dad");
}

TEST_CASE("The list of editors leads to each, and chooses a mod") {
    // The round through the mods is "b c", the long name, none, "A". "Images" and the plain file
    // are not met on the way, as neither is a mod's folder.
    Editor player(
        {{"mods/b c/x.txt", ""},
         {"mods/A/x.txt", ""},
         {"mods/Images/x.txt", ""},
         {"mods/file", ""},
         {"mods/d that has a name with so many words that they take more than a line of the screen/x.txt", ""}});
    backend::Mods::currentModDirectory = "b c";
    const auto menu = player.open<MasterEditorMenu>();
    CHECK(*menu->directoryTxt->text == "< LOADED MOD DIRECTORY: B C >");
    player.press({FlxKey::RIGHT});
    // The long name is broken into several rows, and the last of them must not slip below the
    // screen.
    CHECK(menu->directoryTxt->y + menu->directoryTxt->height <= FlxG::height);
    player.press({FlxKey::RIGHT});
    CHECK(*menu->directoryTxt->text == "< NO MOD DIRECTORY LOADED >");
    CHECK(backend::Mods::currentModDirectory == "");
    player.press({FlxKey::RIGHT});
    CHECK(backend::Mods::currentModDirectory == "A");
    // UP at the first entry wraps to the one with index 6. The chosen entry is opaque and the
    // others are dimmed.
    player.press({FlxKey::UP});
    CHECK(menu->curSelected == 6);
    CHECK(menu->grpTexts->items[6]->alpha == 1);
    CHECK(menu->grpTexts->items[0]->alpha == 0.6);
    player.press({FlxKey::ENTER});
    player.pass(2);
    CHECK(player.screen() == "states.editors.NoteSplashDebugState");
    CHECK(backend::Mods::currentModDirectory == "A");
    // The menu puts back the mod that was chosen in it, whatever has set the variable since.
    backend::Mods::currentModDirectory = "b c"; // by a song, or the main menu
    player.open<MasterEditorMenu>();
    CHECK(backend::Mods::currentModDirectory == "A");
}

TEST_CASE("A prompt runs what its button says, and asks nobody when it needn't") {
    Editor player;
    const auto screen = player.open<MasterEditorMenu>();
    std::string ran;
    // With `anyway` the prompt runs its first action by itself and closes. Without it, the prompt
    // stays until a button is clicked. `ran` collects the calls in order, so an action that runs
    // twice would show.
    const auto open = [&](bool anyway) {
        const auto prompt = make<substates::Prompt>(
            "Sure?", 0, [&] { ran += "ok "; }, [&] { ran += "no "; }, anyway);
        screen->openSubState(prompt);
        player.pass(1 / 60.0);
        return prompt;
    };
    open(true);
    player.pass(1 / 60.0);
    CHECK(ran == "ok ");
    CHECK(!*screen->subState);
    auto prompt = open(false);
    player.press({FlxKey::ENTER, FlxKey::ESCAPE}); // only the mouse answers
    player.pass(1 / 60.0);
    CHECK(*screen->subState == prompt);
    player.click(prompt->buttonNo);
    player.pass(1 / 60.0);
    CHECK(ran == "ok no ");
    CHECK(!*screen->subState);
    // click() already lets a frame pass, which is enough for the action to run.
    player.click(open(false)->buttonAccept);
    CHECK(ran == "ok no ok ");
}

TEST_CASE_TEMPLATE("An editor opens as ever when the work kept for it is damaged", T, CharacterEditorState,
                   WeekEditorState, MenuCharacterEditorState, DialogueEditorState, DialogueCharacterEditorState,
                   NoteSplashDebugState) {
    Editor player;
    // From a wrong type at the top, through a missing and an empty record, to one whose inner
    // lists are numbers, each text gets one step further into the reading of a kept copy.
    for (const char* kept : {"[0]", R"({"name": "x"})", R"({"name": "x", "record": {}})",
                             R"({"name": 1, "file": [], "record": {"dialogue": 1, "animations": 1, "offsets": 1}})"}) {
        CAPTURE(kept);
        // All the slots are damaged for each editor, so the case needn't know which one belongs to
        // T. They are set again in each round, as an editor may have changed its own.
        for (const char* slot :
             {"characters", "weeks", "images/menucharacters", "data", "images/dialogue", "images/noteSplashes"})
            FlxG::save->data->set(std::string("autosave ") + slot, json::parse(kept));
        const auto editor = player.open<T>();
        player.pass(0.1);
        CHECK(player.now<T>() == editor);
    }
}
