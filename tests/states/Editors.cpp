/*
 * Drives two editors with keys, clicks and typed text, and checks their records, messages and
 * sprites as it goes. The first case takes a figure of the story menu from its default record to a
 * loaded picture, and then gives it malformed positions. The second places splashes by lane and
 * variant, saves them, and goes through ways in which opening and saving fail. Within a case the
 * steps build on each other: each counts on the selection, focus and offsets left by those before
 * it.
 */
#include "Editor.hpp"
#include "objects/Band.hpp"
#include "states/editors/MasterEditorMenu.hpp"
#include "states/editors/MenuCharacterEditorState.hpp"
#include "states/editors/NoteSplashDebugState.hpp"

using namespace states::editors;
using enum platform::InputEvent::Kind;

TEST_CASE("A figure of the story menu is edited where it will stand") {
    Editor player;
    Band::atlas("menucharacters/Menu_BF", 100, {"M BF Idle0000", "M BF Confirm0000", "M BF Confirm0001"});
    const auto editor = player.open<MenuCharacterEditorState>();
    const auto record = [&] { return json::print(Value(editor->characterFile)); };
    const auto figure = [&](int type) { return editor->grpWeekCharacters->items[size_t(type)]; };
    // A fresh record already names a picture, and uses one animation both for idling and for
    // confirming.
    CHECK(record() == R"({"idle_anim":"M Dad Idle","image":"Menu_Dad","position":[0,0],"flipX":false,"scale":1,)"
                      R"("confirm_anim":"M Dad Idle"})");
    CHECK(*editor->txtOffsets->text == "[0,0]");

    // A key moves by 1, and with SHIFT by 10. LEFT adds to x and DOWN takes from y, because an
    // offset shifts a picture the other way: [0,0] becomes [1,0], then [1,-10].
    player.press({FlxKey::LEFT});
    player.press({FlxKey::SHIFT, FlxKey::DOWN});
    CHECK(*editor->txtOffsets->text == "[1,-10]");
    CHECK(figure(0)->offset->y == -10);

    // The record stays and is applied to the figure now selected. So figure 1 gets the y of -10,
    // while the one left behind is dimmed.
    player.click(editor->boyfriendCheckbox);
    CHECK(editor->curTypeSelected == 1);
    CHECK(!editor->opponentCheckbox->checked);
    CHECK(figure(0)->alpha == 0.2);
    CHECK(figure(1)->offset->y == -10);

    player.retype(editor->imageInputText, "Menu_BF");
    // With the focus in a field these keys must neither move the figure nor leave the editor. The
    // record further down still has [1,-10].
    player.press({FlxKey::LEFT, FlxKey::ESCAPE}); // the field's
    player.retype(editor->idleInputText, "M BF Idle");
    player.retype(editor->confirmInputText, "M BF Confirm");
    // ENTER gives up the focus but loads no picture, so the figure is still without frames.
    player.press({FlxKey::ENTER});
    CHECK(!Focus::isTyping());
    CHECK(!*figure(1)->frames);
    player.click(editor->flipXCheckbox);
    editor->scaleStepper->textField->set_hasFocus(true);
    player.retype(*editor->scaleStepper->textField, "0.5"); // loads it anew
    CHECK(record() == R"({"idle_anim":"M BF Idle","image":"Menu_BF","position":[1,-10],"flipX":true,"scale":0.5,)"
                      R"("confirm_anim":"M BF Confirm"})");
    // The atlas was made with a size of 100, and half of that is 50.
    CHECK(figure(1)->width == 50);
    CHECK(figure(1)->flipX);
    CHECK(*figure(1)->animation->curAnim->name == "idle");
    // The stepper's field still has the focus, so ENTER has to come before SPACE can play an
    // animation.
    player.press({FlxKey::ENTER});
    player.press({FlxKey::SPACE});
    CHECK(*figure(1)->animation->curAnim->name == "confirm");
    // Confirming has only two frames, and idling follows when they are over.
    player.pass(0.2);
    CHECK(*figure(1)->animation->curAnim->name == "idle");

    // A position as a file may hold it, the key pressed, and the position afterwards. Fractions
    // are cut towards zero: 2.5 becomes 2, from which RIGHT takes 1, and -1.5 becomes -1. A
    // missing coordinate counts as 0, and what isn't a list starts as [0,0]. Elements beyond the
    // second are kept, and a list that holds x alone doesn't grow when only x changes.
    const struct {
        const char* position;
        int key;
        const char* then;
    } steps[] = {{"[2.5,-1.5]", FlxKey::RIGHT, "[1,-1]"},  {"[5]", FlxKey::UP, "[5,1]"},
                 {"[]", FlxKey::DOWN, "[0,-1]"},           {"null", FlxKey::UP, "[0,1]"},
                 {"\"x\"", FlxKey::LEFT, "[1,0]"},         {"[1,2,3.9]", FlxKey::UP, "[1,3,3]"},
                 {"[1e99]", FlxKey::LEFT, "[-2147483648]"}};
    for (const auto& [position, key, then] : steps) {
        CAPTURE(position);
        editor->characterFile->set("position", json::parse(position));
        player.press({key});
        CHECK(json::print(editor->characterFile->get("position")) == then);
    }
    player.goOnWithoutSaving();
    CHECK(player.now<MenuCharacterEditorState>() == nullptr);
}

TEST_CASE("Splashes are placed, and saved beside their picture") {
    Editor player;
    // Frames are named by color, variant and a number of four digits, such as "pop blue 20001" for
    // the second frame of variant 2. Variants count from 1, and with four colors of three frames
    // each, two variants make 24 frames.
    const auto atlas = [](const std::string& name, int variants) {
        std::vector<std::string> frames;
        for (int variant = 1; variant <= variants; ++variant)
            for (const char* color : {"purple", "blue", "green", "red"})
                for (int frame = 0; frame < 3; ++frame)
                    frames.push_back(fmt::format("pop {} {}000{}", color, variant, frame));
        Band::atlas(name, 100, frames);
    };
    atlas("noteSplashes/noteSplashes", 1);
    atlas("noteSplashes/mine", 2);
    const std::string picture = "assets/shared/images/noteSplashes/mine";
    std::filesystem::rename(picture + ".png", picture + ".PNG"); // as some systems write it
    // First the name of the animation, then the lowest and highest frame rate, then an offset for
    // each of the four lanes. The other picture gets no such file, so the editor has to do without
    // one there.
    files::write("assets/shared/images/noteSplashes/noteSplashes.txt", "pop\n20 24\n1 2\n3 4\n5 6\n7.5 8");
    const auto editor = player.open<NoteSplashDebugState>();
    CHECK(editor->maxAnims == 1);
    // A sprite stands 10 beyond the offset in the file: 7.5 + 10 = 17.5 for the last lane.
    CHECK(editor->splashes->items[3]->offset->x == 17.5);

    player.retype(editor->imageInputText, "mine");
    player.press({FlxKey::ENTER}); // opens it, and saves nothing
    CHECK(editor->maxAnims == 2);
    CHECK(!Focus::isTyping());
    // A step back from the first lane wraps round to the last. Offsets are numbered variant * 4 +
    // lane, both from 0, so after W the keys change number 1 * 4 + 3 = 7.
    player.press({FlxKey::A}); // the last lane
    player.press({FlxKey::W}); // the second variant
    // Number 7 starts as 1 2, like the first offset. Two keys at once make it 2 3, and SHIFT with
    // RIGHT takes 10 from x, which leaves -8 3.
    player.press({FlxKey::LEFT, FlxKey::UP});
    player.press({FlxKey::SHIFT, FlxKey::RIGHT});
    player.press({FlxKey::CONTROL, FlxKey::C});
    // D wraps from the last lane to the first, so the paste lands in number 4. The first sprite
    // shows it at once, at -8 + 10 = 2.
    player.press({FlxKey::D});
    player.press({FlxKey::CONTROL, FlxKey::V});
    CHECK(*editor->offsetsText->text == "[-8,3]");
    CHECK(editor->splashes->items[0]->offset->x == 2);
    player.press({FlxKey::E});
    player.press({FlxKey::E});
    CHECK(*editor->curFrameText->text == "Force Frame: 2 / 3\n(Press Q/E to change)");
    for (int i = 0; i < 6; ++i) player.click(*editor->stepperMinFps->textField); // takes no keyboard
    player.pass(1 / 60.0);
    CHECK(!Focus::isTyping());

    // Saving takes two presses. The question lapses together with its message, so the press after
    // the pause only asks again, and the file appears with the one that follows.
    player.press({FlxKey::ENTER});
    CHECK(*editor->savedText->text == "Press ENTER again to save.");
    player.pass(2.1);
    CHECK(!editor->savedText->visible);
    player.press({FlxKey::ENTER});
    const std::string file = picture + ".txt";
    CHECK(!files::isFile(file));
    player.press({FlxKey::ENTER});
    CHECK(*editor->savedText->text == "Saved to: " + file);
    // The first four offsets came along from the splashes opened before. Number 4 was pasted and
    // number 7 edited, while 5 and 6 repeat the first offset.
    CHECK(files::read(file) == "pop\n20 24\n1 2\n3 4\n5 6\n7.5 8\n-8 3\n1 2\n1 2\n-8 3");

    player.retype(editor->imageInputText, "gone");
    player.press({FlxKey::ENTER});
    CHECK(editor->missingText->visible);
    CHECK(editor->maxAnims == 2); // still the ones before
    // With the file gone, its absence afterwards proves that nothing was written. The field says
    // "gone" while the splashes of "mine" are still loaded, so saving is refused.
    std::filesystem::remove(file);
    player.press({FlxKey::ENTER});
    player.press({FlxKey::ENTER});
    CHECK(*editor->savedText->text == "Not saved: these are the splashes of mine");
    CHECK(!editor->missingText->visible); // two messages in one place can't be read
    CHECK(!files::isFile(file));
    player.retype(editor->imageInputText, "gone");
    player.press({FlxKey::ENTER});
    player.pass(2.6);
    CHECK(!editor->missingText->visible);
    player.retype(editor->imageInputText, "mine");
    player.press({FlxKey::ENTER});
    CHECK(!editor->savedText->visible);
    // A folder in the place of the file makes the write fail.
    std::filesystem::create_directories(file + "/in the way");
    player.press({FlxKey::ENTER});
    player.press({FlxKey::ENTER});
    CHECK(editor->savedText->text->starts_with("Can't write " + file));

    player.press({FlxKey::RIGHT});
    player.retype(editor->nameInputText, "nothing");
    CHECK(*editor->curAnimText->text == "INVALID ANIMATION NAME");
    // Leaves the field, so that the keys after it reach the editor while the name fits no
    // animation.
    player.press({FlxKey::ENTER});
    player.press({FlxKey::SPACE, FlxKey::ENTER});
    player.enter<MasterEditorMenu>(); // as when the window is closed
    // The new editor goes on with the picture, the name and the offsets of the one that was left
    // without an answer about saving.
    const auto again = player.open<NoteSplashDebugState>();
    CHECK(again->textureName == "mine");
    CHECK(*again->nameInputText->text == "nothing");
    CHECK(again->config->offsets[4][0] == 0);
    player.goOnWithoutSaving();
    CHECK(player.now<NoteSplashDebugState>() == nullptr);
    CHECK(objects::NoteSplash::configs.size() == 0); // what wasn't saved doesn't show in songs
}
