#pragma once

#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUIDropDownMenu.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "states/editors/EditorFiles.hpp"

class FlxAnimate;

namespace objects {
class Bar;
class Character;
class CharacterAnimData;
class HealthIcon;
} // namespace objects

namespace states::editors {

// Where a singer gets a picture, animations and a place, on a stage like that of a song.
//
// One class over several files: CharacterEditorState.cpp (the screen), .Frame (keys, mouse and camera), .Tabs (the
// pages of both boxes), .Animations (the list of animations and its page), .Character (loading, showing and saving).
class CharacterEditorState : public EditorFiles {
public:
    CharacterEditorState();
    ~CharacterEditorState() override;

    void construct(const Maybe<std::string>& character = {}, Or<bool, true> goToPlayState = {});
    void create() override;
    void update(double elapsed) override;

    Ref<objects::Character> character;
    Ref<FlxSprite> ghost; // a frame of the character that stays for comparison
    Ref<FlxAnimate> animateGhost;
    Maybe<std::string> animateGhostImage; // which atlas it has
    Ref<FlxSprite> cameraFollowPointer;   // where the camera looks when the character sings
    Ref<FlxSpriteGroup> silhouettes;
    Ref<FlxPoint> dadPosition = make<FlxPoint>(), bfPosition = make<FlxPoint>();
    Ref<FlxSprite> helpBg;
    Ref<FlxSpriteGroup> helpTexts;
    Ref<FlxText> cameraZoomText, frameAdvanceText;
    Ref<objects::Bar> healthBar;
    Ref<objects::HealthIcon> healthIcon;
    List<double> copiedOffset{0, 0};
    std::string _char;
    bool _goToPlayState = true; // when it is left
    MaybeList<Value> anims;     // the character's own list
    Ref<GroupFor<FlxText>> animsTxtGroup;
    int curAnim = 0;
    Ref<FlxCamera> camEditor, camHUD;
    Ref<FlxUITabMenu> UI_box, UI_characterbox;
    double ghostAlpha = 0.6;
    double holdingArrowsTime = 0, holdingArrowsElapsed = 0, holdingFrameTime = 0, holdingFrameElapsed = 0; // seconds
    MaybeList<double> undoOffsets;
    std::string assetFolder = "week1"; // with the pictures of the stage
    List<std::string> characterList;
    bool isAnimateSprite = false; // for scripts

    Ref<FlxUICheckBox> check_player;
    Ref<FlxUIDropDownMenu> charDropDown, animationDropDown;
    Ref<FlxUIInputText> animationInputText, animationNameInputText, animationIndicesInputText;
    Ref<FlxUINumericStepper> animationFramerate;
    Ref<FlxUICheckBox> animationLoopCheckBox;
    Ref<FlxUIInputText> imageInputText, healthIconInputText, vocalsInputText;
    Ref<FlxUINumericStepper> singDurationStepper, scaleStepper, positionXStepper, positionYStepper,
        positionCameraXStepper, positionCameraYStepper;
    Ref<FlxUICheckBox> flipXCheckBox, noAntialiasingCheckBox;
    Ref<FlxUINumericStepper> healthColorStepperR, healthColorStepperG, healthColorStepperB;

    void loadBG();
    void addHelpScreen();
    void makeUIMenu();
    void addGhostUI();
    void addSettingsUI();
    void addAnimationsUI();
    void addCharacterUI();

    void addCharacter(bool reload = false);
    void reloadCharacterImage();
    void reloadCharacterDropDown();
    void reloadCharacterOptions();
    void reloadAnimList();
    void reloadAnimationDropDown();
    bool predictCharacterIsNotPlayer(const std::string& name);
    void updateCharacterPositions();
    void updatePointerPos(Or<bool, true> snap = {}); // with the camera, if it snaps
    void updateHealthBar();
    void updatePresence();
    void updateTextColors();

    void addAnimation(const std::string& anim, const std::string& name, double fps, bool loop,
                      const List<int>& indices);
    Ref<Record> newAnim(const std::string& anim, const std::string& name);
    void saveCharacter() { saveFile(); }

private:
    // The parts of `create`.
    template <class Part> Ref<Part> addToScreen(const Ref<Part>& part); // in front of the stage, at rest
    Ref<FlxText> text(double width, const std::string& words, const std::string& alignment = "center") const;
    void addSilhouettes();
    void addReadings();

    // The parts of `update`.
    void moveCamera(double elapsed);
    void chooseAnimation();
    void editOffset(double elapsed);
    bool moveOffset(double elapsed);
    bool copyOffset();
    void storeOffset();
    void stepFrames(double elapsed);
    void readScreenKeys();

    objects::CharacterAnimData selected() const;
    void editSelected(); // in the fields
    void fillAnimationFields(int index);
    int indexOf(const std::string& animation) const;
    void updateAnimation();
    void removeAnimation();
    List<int> writtenIndices() const;

    void makeGhost();
    void copyFrame();
    void copyAtlasFrame();
    void styleGhosts();
    Ref<FlxUICheckBox> highlightCheckBox;

    void switchSides();
    void chooseCharacter(int index);
    void reloadCharacter();
    void showCharacter();
    void loadTemplate();
    bool unnamed = false; // made from the template
    void show(const Ref<Record>& file);
    void reloadImage();
    void takeIconColor();
    void completeFile();
    void takeChange();

    Work work() override;
    void take(const Ref<Record>& file, const std::string& name) override;
    bool wants(const std::string& name) override { return !_goToPlayState || name == _char; }
    void goBack() override;
    void saved(const std::string& path, const std::string& file) override;
};

} // namespace states::editors
