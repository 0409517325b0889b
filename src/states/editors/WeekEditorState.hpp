#pragma once

#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "states/WeekView.hpp"
#include "states/editors/WeekPage.hpp"

namespace objects {
class MenuItem;
}

namespace states::editors {

// Edits a week as the story menu shows it. The freeplay page edits the same record, and both open and save it here.
class WeekEditorState : public WeekPage, public WeekView {
public:
    static inline std::string weekFileName = "week1";
    static inline backend::WeekFileData loadedWeek; // until the page on screen takes it

    static void loadWeek();
    static void saveWeek(const backend::WeekFileData& week);

    WeekEditorState();
    ~WeekEditorState() override;

    // Without a week it begins a new one.
    void construct(const backend::WeekFileData& week = {});
    void create() override;
    void update(double elapsed) override;

    void addEditorBox();
    void addWeekUI();
    void addOtherUI();

    void reloadAllShit();
    void reloadBG();
    void reloadWeekThing();
    void recalculateStuffPosition();
    void updateText();

    Ref<FlxSprite> lock;
    Ref<objects::MenuItem> weekThing; // its title
    Ref<FlxText> missingFileText;
    Ref<FlxUITabMenu> UI_box;
    List<Ref<FlxUIInputText>> blockPressWhileTypingOn;
    Ref<FlxUIInputText> songsInputText, backgroundInputText, displayNameInputText, weekNameInputText, weekFileInputText;
    Ref<FlxUIInputText> opponentInputText, boyfriendInputText, girlfriendInputText;
    Ref<FlxUICheckBox> hideCheckbox;
    Ref<FlxUIInputText> weekBeforeInputText, difficultiesInputText;
    Ref<FlxUICheckBox> lockedCheckbox, hiddenUntilUnlockCheckbox;

private:
    void addTitle();
    void writeSongs(const std::string& names);
    void showLock();
};

} // namespace states::editors
