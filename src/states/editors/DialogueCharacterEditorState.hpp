/*
 * Declares an editor whose state is mostly widgets around a single record. That record lives in
 * the character's jsonFile, and file() hands it out, so the preview, the ghosts and saving work on
 * the same data. Opening goes through accepts and take, saving through work, while the public
 * methods are the steps that build the boxes and refresh what they show.
 */
#pragma once

#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUIDropDownMenu.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "states/editors/DialoguePreview.hpp"

namespace states::editors {

// Edits a portrait for dialogues. One tab shows it talking, the other its expressions over each other: red while it
// talks, blue when it is done.
class DialogueCharacterEditorState : public DialoguePreview {
public:
    // Read again at each change of tab, so a text replaced while the editor runs shows up then.
    static inline std::string TIP_TEXT_MAIN =
        "JKLI - Move camera (Hold Shift to move 4x faster)\n\t\nQ/E - Zoom out/in\n\t\nR - Reset Camera\n\t\n"
        "H - Toggle Speech Bubble\n\t\nSpace - Reset text";
    static inline std::string TIP_TEXT_OFFSET =
        "JKLI - Move camera (Hold Shift to move 4x faster)\n\t\nQ/E - Zoom out/in\n\t\nR - Reset Camera\n\t\n"
        "H - Toggle Ghosts\n\t\nWASD - Move Looping animation offset (Red)\n\t\n"
        "Arrow Keys - Move Idle/Finished animation offset (Blue)\n\t\nHold Shift to move offsets 10x faster";
    static inline std::string DEFAULT_TEXT = "Lorem ipsum dolor sit amet";

    void create() override;
    void update(double elapsed) override;

    void addEditorBox();
    void addTypeUI();
    void addCharacterUI();
    void addAnimationsUI();

    void updateCharTypeBox();
    void updateTextBox() { showBubble(false); }
    void reloadCharacter();
    void reloadAnimationsDropDown();
    void loadCharacter() { openFile(); }
    void saveCharacter() { saveFile(); }

    Ref<FlxText> tipText, offsetLoopText, offsetIdleText;
    Ref<FlxCamera> camGame, camHUD;
    Ref<FlxSpriteGroup> mainGroup, hudGroup; // the portrait; what it says
    Ref<cutscenes::DialogueCharacter> ghostLoop, ghostIdle;
    Ref<FlxUITabMenu> UI_typebox, UI_mainbox;
    Ref<FlxUICheckBox> leftCheckbox, centerCheckbox, rightCheckbox;
    Maybe<std::string> curSelectedAnim; // whose offsets are edited
    // Names in the rows of the drop-down, in the same order. Holds one empty name when the file
    // has no animations.
    List<std::string> animationArray;
    Ref<FlxUIDropDownMenu> animationDropDown;
    Ref<FlxUIInputText> animationInputText, loopInputText, idleInputText, imageInputText;
    Ref<FlxUINumericStepper> scaleStepper, xStepper, yStepper;
    int currentGhosts = 0; // on show: both, the blue one, the red one
    // The tab that followTab handled last. readKeys compares it with the open one.
    std::string lastTab = "Character";

private:
    Work work() override;
    // A JSON file counts as a portrait when it has a dialogue_pos, whatever the value.
    bool accepts(const Record& file) override { return !file.get("dialogue_pos").isNull(); }
    void take(const Ref<Record>& file, const std::string& name) override;
    // Returns a copy of the wrapper, but its data is the same record, so set on the result changes
    // the edited file.
    cutscenes::DialogueCharacterFile file() const { return character->jsonFile; }

    Ref<cutscenes::DialogueCharacter> addGhost(int color);
    void addTexts();
    void reloadImage();

    void selectAnimation(const std::string& name);
    void pickAnimation(const std::string& name);
    void showGhosts(const std::string& name);
    void showOffsets();
    // Updates the animation instead if the name is taken.
    void addAnimation();
    void removeAnimation();
    void reloadAnimations();
    void listAnimations();
    int indexOf(const std::string& name) const; // -1 when there is none

    void readKeys(double elapsed);
    void moveView(double elapsed);
    // Call it only while curSelectedAnim names an animation the character has.
    void moveOffsets();
    void cycleGhosts();
    void followTab();
    bool isOnTab(const char* name) const { return UI_mainbox->get_selected_tab_id() == name; }
};

} // namespace states::editors
