/*
 * Declares the splash offset editor. loadFrames, reloadAnims and changeAnim build on each other in
 * that order: frames, then variants, then the one that plays. Most of the state hangs on config,
 * while curSelected and curAnim say which of its offsets is being edited.
 */
#pragma once

#include "engine/text/FlxText.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "states/editors/EditorFiles.hpp"

namespace states::editors {

// Places the splashes of a texture over the receptors, for the text file that lies beside it.
class NoteSplashDebugState : public EditorFiles {
public:
    void create() override;
    void destroy() override;
    void update(double elapsed) override;

    void loadFrames();
    void reloadAnims();
    // Tells whether the sprite has the animation afterwards, which is how reloadAnims notices the
    // last variant.
    bool addAnimAndCheck(const Ref<FlxSprite>& sprite, const std::string& name, const std::string& prefix,
                         Or<int, 24> frameRate = {}, bool looped = false);
    void changeAnim(int change = 0);
    void changeSelection(int change = 0);
    // The offsets themselves, not a copy. Those that are missing are made from the ones there are.
    List<double> selectedArray(Or<int, -1> lane = {});
    void updateOffsetText();
    void saveFile();

    static inline std::string defaultTexture = "noteSplashes";
    Ref<objects::SplashConfigData> config;
    // -1 while the animations run freely.
    int forceFrame = -1; // at which all splashes are held
    int curSelected = 0, maxNotes = 4;
    Ref<FlxSprite> selection;
    Ref<GroupFor<objects::StrumNote>> notes;
    Ref<GroupFor<FlxSprite>> splashes;
    Ref<FlxUIInputText> imageInputText, nameInputText;
    Ref<FlxUINumericStepper> stepperMinFps, stepperMaxFps;
    Ref<FlxText> offsetsText, curFrameText, curAnimText, savedText;
    // Refers to the entry inside config->offsets, so writing to it edits the config.
    // updateOffsetText must run after any change of lane, variant or config.
    MaybeList<double> selecArr;
    Ref<FlxSprite> missingTextBG;
    Ref<FlxText> missingText;
    // Counts from 1, like the variants in the picture's animation names.
    int curAnim = 1;
    // Both run down in askToSave: how long the message stays, and how long a second ENTER still
    // saves.
    double visibleTime = 0, pressEnterToSave = 0; // seconds
    std::string textureName = defaultTexture, texturePath;
    // Holds its own numbers, apart from the config, and is empty until something is copied.
    MaybeList<double> copiedArray;
    // maxAnims is 0 when the animation name fits nothing; the editing keys are then off.
    int maxAnims = 0, maxFrame = 0;

private:
    Work work() override;
    bool wants(const std::string& name) override { return lackOf("noteSplashes/" + name).empty(); }
    void take(const Ref<Record>& record, const std::string& name) override;

    void addNotes();
    void addForm();
    void addTexts();
    void showConfig();
    void openTexture(const std::string& name);
    void renameAnimation(const std::string& name);
    void setRates(double least, double most);
    void place(int lane);
    void readKeys(double elapsed);
    void moveOffset();
    void copyAndPaste();
    void askToSave(double elapsed);
    void holdFrame(int change);
};

} // namespace states::editors
