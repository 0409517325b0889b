/*
 * Declares an editor in which three figures share one set of input widgets. curTypeSelected says
 * which figure the widgets and the offset keys work on, and characterFile holds the record whose
 * values are shown. Opening and saving go through EditorFiles, which calls back into the private
 * overrides work, accepts and take.
 */
#pragma once

#include "engine/text/FlxText.hpp"
#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "objects/MenuCharacter.hpp"
#include "states/editors/EditorFiles.hpp"

namespace states::editors {

// Edits the figures that stand for a week in the story menu, at the places where they will stand.
class MenuCharacterEditorState : public EditorFiles {
public:
    void create() override;
    void update(double elapsed) override;

    void addEditorBox();
    void addTypeUI();
    void addCharacterUI();

    void updateCharTypeBox();
    void updateCharacters();
    void reloadSelectedCharacter();
    void updateOffset();
    void loadCharacter() { openFile(); }
    void saveCharacter() { saveFile(); }

    // The order matters: curTypeSelected is used directly as an index into this group.
    Ref<GroupFor<objects::MenuCharacter>> grpWeekCharacters; // opponent, player, girlfriend
    Ref<Record> characterFile;
    Ref<FlxText> txtOffsets;
    List<std::string> defaultCharacters{"dad", "bf", "gf"};
    Ref<FlxUITabMenu> UI_typebox, UI_mainbox;
    List<Ref<FlxUIInputText>> blockPressWhileTypingOn;
    Ref<FlxUICheckBox> opponentCheckbox, boyfriendCheckbox, girlfriendCheckbox;
    int curTypeSelected = 0; // which of the three is edited
    Ref<FlxUIInputText> imageInputText, idleInputText, confirmInputText;
    Ref<FlxUINumericStepper> scaleStepper;
    Ref<FlxUICheckBox> flipXCheckbox;

private:
    Work work() override;
    bool accepts(const Record& file) override;
    void take(const Ref<Record>& file, const std::string& name) override;
    // Needs the group to be filled and curTypeSelected to lie within it, since the index isn't
    // checked here.
    Ref<objects::MenuCharacter> selected() const { return grpWeekCharacters->items[size_t(curTypeSelected)]; }
    // Reads from characterFile on each call, so it needs a record to be set.
    std::string textOf(const char* key) const { return characterFile->get(key).to<std::string>(); }
    void showPresence();
    void reloadImage();
    void readKeys();
    void move(size_t axis, int by);
};

} // namespace states::editors
