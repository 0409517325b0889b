/*
 * Declares the editor for dialogue lines on top of DialoguePreview, which owns the portrait and
 * the bubble. The selected line is not stored: line() looks it up in dialogueFile by curSelected
 * each time, so it stays right when the file is replaced or lines move.
 */
#pragma once

#include "cutscenes/DialogueBoxVexil.hpp"
#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "states/editors/DialoguePreview.hpp"

namespace states::editors {

// Edits the lines of a dialogue.
class DialogueEditorState : public DialoguePreview {
public:
    static inline std::string DEFAULT_TEXT = "coolswag", DEFAULT_BUBBLETYPE = "normal";
    static inline double DEFAULT_SPEED = 0.05;

    void create() override;
    void update(double elapsed) override;

    void addEditorBox();
    void addDialogueLineUI();
    cutscenes::DialogueLine copyDefaultLine() const;

    // Reads the checkbox and not the line, so the checkbox has to be up to date first.
    void updateTextBox() { showBubble(angryCheckbox->checked); }
    void reloadCharacter();
    void reloadText(bool skipDialogue);
    void changeText(int add = 0); // to another line
    void characterAnimSpeed() { character->talkAt(speedStepper->value); }
    void loadDialogue() { openFile(); }
    void saveDialogue() { saveFile(); }

    Ref<FlxText> selectedText, tooLong, noPortrait; // which line is on show; why it looks odd
    cutscenes::DialogueLine defaultLine;
    // Holds the list under "dialogue", which must never be empty, as line() indexes it unchecked.
    Ref<Record> dialogueFile;
    Ref<FlxUITabMenu> UI_box;
    Ref<FlxUIInputText> characterInputText, lineInputText;
    Ref<FlxUICheckBox> angryCheckbox;
    Ref<FlxUINumericStepper> speedStepper;
    Ref<FlxUIInputText> soundInputText;
    int curSelected = 0;

private:
    // The path is where a save is proposed within a mod, and its folder also names the slot for
    // kept work.
    Work work() override { return {dialogueFile, "data/dialogue.json"}; }
    bool accepts(const Record& file) override;
    void take(const Ref<Record>& file, const std::string& name) override;

    List<cutscenes::DialogueLine> lines() const;
    cutscenes::DialogueLine line() const { return lines()[size_t(curSelected)]; }
    void addTexts();
    void markAngry();
    void changePortrait();
    void changeSound();
    void changeSpeed(double speed);

    void readKeys();
    void removeLine();
    void insertLine();
};

} // namespace states::editors
