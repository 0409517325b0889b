/*
 * Declares the freeplay page of the week editor. Songs, names and icons are matched by position,
 * and curSelected is the common index into all three.
 */
#pragma once

#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "objects/Alphabet.hpp"
#include "objects/HealthIcon.hpp"
#include "states/editors/WeekPage.hpp"

namespace states::editors {

// The other page of the week editor: how the songs of the week look in freeplay.
class WeekEditorFreeplayState : public WeekPage {
public:
    // An empty week makes the page start with a newly created one.
    void construct(const backend::WeekFileData& week = {});
    void create() override;
    void update(double elapsed) override;

    void addEditorBox();
    void addFreeplayUI();
    void changeSelection(int change = 0);
    void updateBG();

    Ref<FlxSprite> bg;
    Ref<GroupFor<objects::Alphabet>> grpSongs;
    // Runs parallel to grpSongs->items; the editor also checks it to see whether there are any
    // songs.
    List<Ref<objects::HealthIcon>> iconArray;
    int curSelected = 0;
    Ref<FlxUITabMenu> UI_box;
    Ref<FlxUINumericStepper> bgColorStepperR, bgColorStepperG, bgColorStepperB;
    Ref<FlxUIInputText> iconInputText;

private:
    // Red, green, blue, in the order of the parts in a song's colour list.
    std::array<Ref<FlxUINumericStepper>, 3> colorSteppers() const;
    void addSongs();
    void changeIcon(const std::string& name);
    void copyColor() const;
    void pasteColor();
    void readKeys();
};

} // namespace states::editors
