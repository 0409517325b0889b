/*
 * Builds the screen on which a character is edited. `construct` only notes which character to open
 * and where to go afterwards, and `create` then assembles everything from back to front, since
 * what is added later is drawn on top. The order is also one of data: `loadBG` sets the two places
 * at which `addSilhouettes` puts its figures, and `addReadings` needs the character for its icon.
 * What belongs to the stage is seen by the editor's own camera, while readings, help and boxes go
 * through `addToScreen` to a second one. The macros at the end list the members under the class's
 * dotted name.
 */
#include "states/editors/CharacterEditorState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "backend/VexilCamera.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/pictures/FlxAssets.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/BGSprite.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Menus.hpp"
#include "states/editors/Form.hpp"

namespace states::editors {

using backend::ClientPrefs, backend::Paths;
using Self = CharacterEditorState;

namespace {
// Split at the line breaks by `addHelpScreen`. The lines with only tabs still take their place in
// the count, so two commands that follow each other stand 32 pixels apart and not 16.
constexpr const char* help = "CAMERA\n\t\t\n"
                             "E/Q - Camera Zoom In/Out\n\t\t\n"
                             "J/K/L/I - Move Camera\n\t\t\n"
                             "R - Reset Camera Zoom\n\t\t\n"
                             "\n\t\t\n"
                             "CHARACTER\n\t\t\n"
                             "Ctrl + R - Reset Current Offset\n\t\t\n"
                             "Ctrl + C - Copy Current Offset\n\t\t\n"
                             "Ctrl + V - Paste Copied Offset on Current Animation\n\t\t\n"
                             "Ctrl + Z - Undo Last Paste or Reset\n\t\t\n"
                             "W/S - Previous/Next Animation\n\t\t\n"
                             "Space - Replay Animation\n\t\t\n"
                             "Arrow Keys/Mouse & Right Click - Move Offset\n\t\t\n"
                             "A/D - Frame Advance (Back/Forward)\n\t\t\n"
                             "\n\t\t\n"
                             "OTHER\n\t\t\n"
                             "F12 - Toggle Silhouettes\n\t\t\n"
                             "Hold Shift - Move Offsets 10x faster and Camera 4x faster\n\t\t\n"
                             "Hold Control - Move camera 4x slower";
} // namespace

// Defaulted here and not in the header, which only declares Bar, Character and HealthIcon. Here
// they are complete types.
Self::CharacterEditorState() = default;
Self::~CharacterEditorState() = default;

void Self::construct(const Maybe<std::string>& name, Or<bool, true> goToPlayState) {
    EditorFiles::construct();
    // Without a name the default character is opened.
    _char = name.value_or(objects::Character::DEFAULT_CHARACTER);
    _goToPlayState = goToPlayState;
}

void Self::create() {
    // Read once, so that both clearings happen or neither does. The first comes before the new
    // pictures are loaded, the second when the screen has taken what it needs.
    const bool clears = ClientPrefs::data->cacheOnGPU;
    if (clears) Paths::clearStoredMemory();
    if (FlxG::sound->music) FlxG::sound->music->stop();
    camEditor = initVexilCamera();
    camHUD = make<FlxCamera>();
    camHUD->bgColor = FlxColor::TRANSPARENT;
    // With false it is no default camera: a sprite that names no camera isn't drawn on it. Only
    // what sets it explicitly, as `addToScreen` does, appears there.
    FlxG::cameras->add(camHUD, false);

    loadBG();
    // Exists from here on, before the character is loaded, but is added only by `addReadings`, so
    // that the list is drawn in front of the health bar and icon.
    animsTxtGroup = make<GroupFor<FlxText>>();
    addSilhouettes();
    ghost = make<FlxSprite>();
    ghost->visible = false;
    ghost->set_alpha(ghostAlpha);
    add(ghost);
    addCharacter();
    cameraFollowPointer = make<FlxSprite>(0, 0, FlxAssets::get_GraphicCursorCross());
    cameraFollowPointer->setGraphicSize(40, 40);
    cameraFollowPointer->updateHitbox();
    add(cameraFollowPointer);
    addReadings();
    addHelpScreen();
    FlxG::mouse->set_visible(true);
    makeUIMenu();

    // The pointer and the bar are brought up to date only now, because both the character and
    // these objects have to exist first.
    updatePointerPos();
    updateHealthBar();
    character->finishAnimation();
    if (clears) Paths::clearUnusedMemory();
    EditorFiles::create();
}

void Self::loadBG() {
    // The stage's pictures are looked up in the folder of `assetFolder`. The level that was
    // current is kept and put back at the end, so that later lookups aren't affected.
    const auto level = std::exchange(Paths::currentLevel, assetFolder);
    const auto prop = [this](const char* picture, double x, double y, double size) {
        const auto made = make<objects::BGSprite>(picture, x, y, 0.9, 0.9);
        made->setGraphicSize(int(made->width * size));
        // `setGraphicSize` changes only the scale. Without this the sprite would keep the width,
        // height and offset of the unscaled picture.
        made->updateHitbox();
        made->endless = true;
        add(made);
    };
    prop("stageback", -600, -200, 1);
    prop("stagefront", -650, 600, 1.1);
    // The silhouettes are placed by these two points, so they have to be set before
    // `addSilhouettes` runs.
    dadPosition->set(100, 100);
    bfPosition->set(770, 100);
    Paths::currentLevel = level;
}

void Self::addSilhouettes() {
    silhouettes = make<FlxSpriteGroup>();
    const auto silhouette = [this](const char* picture, double x, double y, double offsetX, double offsetY) {
        const auto made = make<FlxSprite>(x, y, Paths::image(std::string("editors/silhouette") + picture));
        made->antialiasing = ClientPrefs::data->antialiasing;
        // They never move or animate, so their update is skipped. They are still drawn.
        made->active = false;
        // An offset is subtracted when drawing: with -4 and 1, the figure at 100, 100 appears at
        // 104, 99.
        made->offset->set(offsetX, offsetY);
        silhouettes->add(made);
    };
    silhouette("Dad", dadPosition->x, dadPosition->y, -4, 1);
    silhouette("BF", bfPosition->x, bfPosition->y + 350, -6, 2);
    silhouettes->set_alpha(0.25);
    add(silhouettes);
}

// Hands the part back with its own type, so that it can be made, added and kept in one expression.
// The camera is set first, which keeps the part out of the editor camera's zoom and movement.
template <class Part> Ref<Part> Self::addToScreen(const Ref<Part>& part) {
    part->cameras = {camHUD};
    add(part);
    return part;
}

Ref<FlxText> Self::text(double width, const std::string& words, const std::string& alignment) const {
    const auto made = make<FlxText>(0, 0, width, words);
    made->setFormat({}, 16, FlxColor::WHITE, alignment, FlxTextBorderStyle::OUTLINE_FAST, FlxColor::BLACK);
    // Called without numbers, it sets both factors to 0, so the text doesn't scroll with a camera.
    made->scrollFactor->set();
    // Centered both ways. Callers that then set only y keep the text in the middle of the screen's
    // width.
    made->screenCenter();
    return made;
}

void Self::addReadings() {
    healthBar = addToScreen(make<objects::Bar>(30, FlxG::height - 75));
    healthBar->scrollFactor->set();
    healthIcon = addToScreen(make<objects::HealthIcon>(character->healthIcon, false, false));
    healthIcon->set_y(FlxG::height - 150);
    addToScreen(animsTxtGroup);
    // The field is 300 wide, starts 300 before the right edge and is aligned right, so the words
    // end at the edge of the screen.
    addToScreen(text(300, "Press F1 for Help", "right"))->setPosition(FlxG::width - 300, FlxG::height - 24);
    cameraZoomText = addToScreen(text(200, "Zoom: 1x"));
    cameraZoomText->set_y(50);
    frameAdvanceText = addToScreen(text(350, ""));
    frameAdvanceText->set_y(75);
}

void Self::addHelpScreen() {
    // The veil goes in before the texts, or it would cover them. Both come after the readings and
    // before the boxes, which therefore stay in front of the help.
    helpBg = addToScreen(objects::menus::veil());
    helpTexts = addToScreen(make<FlxSpriteGroup>());
    const auto lines = split(help, "\n");
    for (size_t i = 0; i < lines.size(); ++i) {
        // Skips the empty entries that stand between the groups. Their index still counts, which
        // leaves the gap.
        if (lines[i].size() < 2) continue;
        const auto line = text(600, std::string(lines[i]));
        // Counted from the middle of the screen. Of 37 entries the first is moved by (0 - 18.5) *
        // 16 = -296 and the last by (36 - 18.5) * 16 = 280. The index is made a double before
        // subtracting, as an unsigned difference would wrap around in the upper half.
        line->set_y(line->y + (double(i) - double(lines.size()) / 2) * 16);
        helpTexts->add(line);
    }
    helpBg->visible = helpTexts->visible = false;
}

void Self::makeUIMenu() {
    UI_box = tabBox({"Ghost", "Settings"}, 250, 120);
    UI_box->setPosition(FlxG::width - 275, 25);
    UI_characterbox = tabBox({"Character", "Animations"}, 350, 280);
    // Placed from the first box, which has to have its position by now. It starts 375 before the
    // right edge and is 350 wide, so it ends 25 before it, just as the upper box does (275 - 250).
    UI_characterbox->setPosition(UI_box->x - 100, UI_box->y + UI_box->height);
    addToScreen(UI_characterbox);
    addToScreen(UI_box);
    addGhostUI();
    addSettingsUI();
    addAnimationsUI();
    addCharacterUI();
    // Selected after the pages have been added, as a page can't be shown before it is there.
    UI_box->set_selected_tab_id("Settings");
    UI_characterbox->set_selected_tab_id("Character");
}

} // namespace states::editors

CLASS(GroupFor<FlxText>, "flixel.group.FlxTypedGroup<flixel.text.FlxText>", FlxTypedGroup) {}

CLASS(states::editors::CharacterEditorState, "states.editors.CharacterEditorState", backend::MusicBeatState) {
    // Three lists: the state of the editor, the widgets of the pages, and the methods. The private
    // members of the header are in none of them. A member that is renamed in the header has to be
    // renamed here too.
    MEMBERS(character, ghost, animateGhost, animateGhostImage, cameraFollowPointer, silhouettes, dadPosition,
            bfPosition, helpBg, helpTexts, cameraZoomText, frameAdvanceText, healthBar, healthIcon, copiedOffset, _char,
            _goToPlayState, anims, animsTxtGroup, curAnim, camEditor, camHUD, UI_box, UI_characterbox, ghostAlpha,
            holdingArrowsTime, holdingArrowsElapsed, holdingFrameTime, holdingFrameElapsed, undoOffsets, assetFolder,
            characterList, isAnimateSprite, _file);
    MEMBERS(check_player, charDropDown, animationDropDown, animationInputText, animationNameInputText,
            animationIndicesInputText, animationFramerate, animationLoopCheckBox, imageInputText, healthIconInputText,
            vocalsInputText, singDurationStepper, scaleStepper, positionXStepper, positionYStepper,
            positionCameraXStepper, positionCameraYStepper, flipXCheckBox, noAntialiasingCheckBox, healthColorStepperR,
            healthColorStepperG, healthColorStepperB);
    MEMBERS(loadBG, addHelpScreen, makeUIMenu, addGhostUI, addSettingsUI, addAnimationsUI, addCharacterUI, addCharacter,
            reloadCharacterImage, reloadCharacterDropDown, reloadCharacterOptions, reloadAnimList,
            reloadAnimationDropDown, predictCharacterIsNotPlayer, updateCharacterPositions, updatePointerPos,
            updateHealthBar, updatePresence, updateTextColors, addAnimation, newAnim, saveCharacter, onSaveComplete,
            onSaveCancel, onSaveError, getEvent);
}
