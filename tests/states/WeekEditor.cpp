/*
 * Works the week editor's two pages, the story page and the freeplay page, as a user would: it
 * types into fields, clicks and answers file dialogs. After an edit it looks at the page's
 * weekFile, printed as JSON, and at the sprites and texts that show it. Both pages take a week
 * file, so a test can carry one week from page to page. The name of the file is static in
 * WeekEditorState and outlives a page.
 */
#include "Editor.hpp"
#include "backend/Mods.hpp"
#include "backend/WeekData.hpp"
#include "engine/window/Clipboard.hpp"
#include "objects/Band.hpp"
#include "objects/MenuItem.hpp"
#include "states/editors/WeekEditorFreeplayState.hpp"
#include "states/editors/WeekEditorState.hpp"

using namespace states::editors;

namespace {
class WeekMaker : public Editor {
public:
    using Editor::Editor;
    // The path stands in for the user's choice while loadWeek runs, so a test needs no real
    // dialog.
    void load(const std::string& path) {
        answer(path, [] { WeekEditorState::loadWeek(); });
    }
    // As printed JSON a whole field is compared at once, with the order and the types of its
    // values.
    template <class Page> static std::string part(const Ref<Page>& page, const char* key) {
        return json::print(page->weekFile.data->get(key));
    }
};
} // namespace

TEST_CASE("A week is edited as the story menu shows it") {
    WeekMaker player;
    Band::picture("storymenu/mine", 200, 40);
    Band::picture("menubackgrounds/menu_sea", 1280, 386);
    const auto editor = player.open<WeekEditorState>();
    // Only a folder is answered here; the file found in it afterwards, week1.json, has the
    // editor's own name for the week.
    player.answer("mods/weeks/", [&] { editor->saveWeek(editor->weekFile); });
    // The entries are read in file order, because a saved week must start with songs and end with
    // startUnlocked.
    const auto keys = json::parse(files::read("mods/weeks/week1.json").value()).to<Ref<Record>>()->entries.all();
    CHECK(keys.front().key == Value("songs"));
    CHECK(keys.back().key == Value("startUnlocked"));
    CHECK(*editor->songsInputText->text == "Soundcheck, Fresh, Feather Duel");
    CHECK(*editor->missingFileText->text == "MISSING FILE: images/storymenu/week1.png");
    CHECK(editor->missingFileText->visible);
    CHECK(!editor->bgSprite->visible);
    CHECK(!editor->lock->visible);

    // The text is cut at commas and the pieces are trimmed. A blank piece still makes a song, with
    // an empty name, so the places of the others hold: four pieces give four songs.
    player.retype(editor->songsInputText, "one, ,three,four ");
    CHECK(player.part(editor, "songs") == R"([["one","dad",[146,113,253]],["","dad",[146,113,253]],)"
                                          R"(["three","dad",[146,113,253]],["four","dad",[146,113,253]]])");
    // The nameless second song leaves an empty line in the list.
    CHECK(*editor->txtTracklist->text == "ONE\n\nTHREE\nFOUR\n");
    // A blank is trimmed to an empty name, which hides the third figure but keeps its place in the
    // list.
    player.retype(editor->girlfriendInputText, " ");
    CHECK(player.part(editor, "weekCharacters") == R"(["dad","bf",""])");
    CHECK(!editor->grpWeekCharacters->items[2]->visible);
    // Trimmed, this finds the picture menu_sea made above; until now there was no background to
    // show.
    player.retype(editor->backgroundInputText, " sea");
    CHECK(editor->bgSprite->visible);
    player.retype(editor->displayNameInputText, "The Sea ");
    CHECK(*editor->txtWeekTitle->text == "THE SEA");
    player.press({FlxKey::ESCAPE}); // the field's
    // With the blank trimmed, the name leads to the picture storymenu/mine, so the title appears
    // and the message about the missing file goes.
    player.retype(editor->weekFileInputText, "mine ");
    CHECK(editor->weekThing->visible);
    CHECK(!editor->missingFileText->visible);
    player.click(editor->hideCheckbox);
    CHECK(player.part(editor, "hideStoryMode") == "true");

    editor->UI_box->set_selected_tab_id("Other");
    // The tab needs a frame to come up before its checkboxes can be clicked.
    player.pass(1 / 60.0);
    player.click(editor->lockedCheckbox);
    CHECK(editor->lock->visible);
    CHECK(editor->hiddenUntilUnlockCheckbox->alpha == 1);
    // The checkbox says locked, the file says unlocked, so ticking it writes false.
    CHECK(player.part(editor, "startUnlocked") == "false");
    player.retype(editor->difficultiesInputText, "Easy, Mad");
    // Unlike the songs, the difficulties stay one string, commas included.
    CHECK(player.part(editor, "difficulties") == "\"Easy, Mad\"");
    player.answer("mods/weeks/", [&] { editor->saveWeek(editor->weekFile); });
    // Read back through the loader of WeekData, the file must give the very data the editor holds.
    const auto saved = backend::WeekData::getWeekFile("mods/weeks/mine.json");
    CHECK(json::print(saved.data) == json::print(editor->weekFile.data));
    backend::Mods::currentModDirectory = "own";
    WeekEditorState::weekFileName = "a/b"; // the game looks in no folder below
    player.answer("", [&] { editor->saveWeek(editor->weekFile); });
    CHECK(player.machine->asked.folder.ends_with("mods/weeks"));
    // Only the last part of a/b is offered as the file's name.
    CHECK(player.machine->asked.name == "b.json");
    // ENTER ends the typing first; the ESCAPE after it then reaches the page and leads out to the
    // menu.
    player.press({FlxKey::ENTER});
    CHECK(!Focus::isTyping());
    player.press({FlxKey::ESCAPE});
    player.pass(2);
    CHECK(player.screen() == "states.editors.MasterEditorMenu");
}

TEST_CASE("A week file may lack anything but its marks, and keeps what nobody knows") {
    // Here are a key the editor does not know, a number in place of the characters, a song with
    // nothing but a name, one that is no list at all, and a colour of one part.
    const char* odd = R"({"own":{"a":[1.5]},"weekName":"","weekCharacters":7,"songs":[["a"],"b",["c","mom",[1]]]})";
    WeekMaker player({{"odd.json", odd},
                      {"bare.json", R"({"weekName":"w","weekCharacters":["dad","bf"]})"},
                      {"none.json", R"({"weekCharacters":["dad"],"weekName":null})"}});
    auto editor = player.open<WeekEditorState>();
    // A weekName of null counts as missing: the file is not taken and the name stays week1.
    player.load("none.json");
    CHECK(WeekEditorState::weekFileName == "week1");
    player.load("odd.json");
    CHECK(*editor->weekFileInputText->text == "odd");
    // The entry "b" is a plain string and no list, so it shows as a song without a name.
    CHECK(*editor->songsInputText->text == "a, , c");
    CHECK(*editor->opponentInputText->text == "");

    // Looking at a song changes nothing, an edit completes it.
    auto page = make<WeekEditorFreeplayState>(editor->weekFile);
    FlxG::switchState(page);
    player.pass(1);
    // Three steps through three songs lead round to the first again. The fourth, below, stops at
    // the second, the plain string.
    for (int i = 0; i < 3; ++i) player.press({FlxKey::DOWN});
    CHECK(json::print(page->weekFile.data) == odd);
    player.press({FlxKey::DOWN});
    CHECK(*page->iconInputText->text == "dad");
    player.retype(page->iconInputText, "x");
    // Only the edited song is filled up, with an empty name and the usual colour; its neighbours
    // stay as short as they were.
    CHECK(player.part(page, "songs") == R"([["a"],["","x",[146,113,253]],["c","mom",[1]]])");

    player.load("bare.json");
    // Loading replaces the page, so after a frame the new one has to be fetched; the old reference
    // would still show the week before.
    player.pass(1 / 60.0);
    page = player.now<WeekEditorFreeplayState>();
    CHECK(page->iconArray.empty());
    // With no songs there is nothing to select. Moving, typing an icon and pasting a colour must
    // neither fail nor add a songs entry to the file.
    player.press({FlxKey::DOWN});
    player.retype(page->iconInputText, "x");
    Clipboard::set_text("1,2,3");
    page->updateBG();
    CHECK(json::print(page->weekFile.data) == R"({"weekName":"w","weekCharacters":["dad","bf"]})");

    FlxG::switchState(make<WeekEditorState>(page->weekFile));
    player.pass(1);
    editor = player.now<WeekEditorState>();
    CHECK(*editor->weekFileInputText->text == "bare");
    // The file names two characters, yet the third figure is there and shows bf.
    CHECK(*editor->grpWeekCharacters->items[2]->character == "bf");
    player.retype(editor->songsInputText, "n");
    player.retype(editor->opponentInputText, "m");
    CHECK(player.part(editor, "songs") == R"([["n","dad",[146,113,253]]])");
    // The first edit fills the list up to three: dad becomes m, bf stays, and the missing third is
    // written as an empty name.
    CHECK(player.part(editor, "weekCharacters") == R"(["m","bf",""])");

    player.press({FlxKey::ENTER});
    player.goOnWithoutSaving();
    // A page opened anew begins with the default week, not with the one last loaded.
    editor = player.open<WeekEditorState>();
    CHECK(*editor->weekFileInputText->text == "week1");
    CHECK(*editor->displayNameInputText->text == "Your New Week");
}

TEST_CASE("Songs get their colours and icons on the freeplay page") {
    WeekMaker player;
    const auto page = player.open<WeekEditorFreeplayState>();
    const auto color = [&] { return json::print(page->weekFile.song(size_t(page->curSelected))[2]); };
    const auto press = [&](double fromLeft) { // the buttons below the colours
        // click wants an object, so one is made that has only a place. At 0 from the left lies the
        // button that copies the colour, at 130 the one that pastes it.
        player.click(make<FlxObject>(page->bgColorStepperR->x + fromLeft, page->bgColorStepperR->y + 25));
    };
    // Up from the first song leads round to the last of the three, and down from there back to the
    // first.
    player.press({FlxKey::UP});
    CHECK(page->curSelected == 2);
    player.press({FlxKey::DOWN});
    CHECK(page->curSelected == 0);
    CHECK(page->iconArray[0]->alpha == 1);
    CHECK(page->iconArray[1]->alpha == 0.6);

    // The rows build on each other. 300 is cut to 255, -20 loses its sign and abc counts as 0. Two
    // numbers are too few, so the colour before them stays. Hexadecimal is read, the lowest int
    // ends as 255 and a fourth number is ignored.
    const std::pair<const char*, const char*> pasted[] = {{"300,-20,abc", "[255,20,0]"},
                                                          {"1,2", "[255,20,0]"},
                                                          {" 10 , 20 , 30 ", "[10,20,30]"},
                                                          {"0x10,0,-2147483648,9", "[16,0,255]"}};
    for (const auto& [text, then] : pasted) {
        CAPTURE(text);
        Clipboard::set_text(text);
        press(130);
        CHECK(color() == then);
    }
    page->weekFile.songs().set(1, json::parse(R"(["b","dad",[146.5,300,-1,"more"]])").to<List<Value>>());
    // Selecting the song brings its colour into range: 146.5 is rounded to 147, 300 becomes 255
    // and -1 becomes 0. What follows the three numbers is kept.
    player.press({FlxKey::DOWN});
    CHECK(color() == R"([147,255,0,"more"])");
    press(0);
    CHECK(Clipboard::get_text() == "147,255,0");
    player.retype(*page->bgColorStepperB->textField, "7");
    CHECK(color() == R"([147,255,7,"more"])");
    player.press({FlxKey::DOWN}); // digits stop no keys
    CHECK(page->curSelected == 2);
    player.press({FlxKey::ESCAPE}); // leaves the number, not the page
    CHECK(!Focus::isTyping());
    player.retype(page->iconInputText, "gf");
    // A text field, unlike the number, keeps DOWN to itself, even when ESCAPE ends the typing in
    // the same frame; otherwise the selection would go round to 0.
    player.press({FlxKey::DOWN, FlxKey::ESCAPE});
    CHECK(page->curSelected == 2);
    CHECK(page->weekFile.song(2)[1] == Value("gf"));
}
