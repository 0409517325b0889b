/*
 * Builds the ghost, settings and character tabs and handles what is done in them. A ghost is a
 * still copy of the frame on show, held by one of two sprites depending on whether the character
 * is an Animate atlas. The fields of the character tab are tied to keys of the character's file;
 * their callbacks let the character read the file again and then refresh what depends on it.
 * Loading another character or the same one anew first goes through unlessUnsaved.
 */
#include "states/editors/CharacterEditorState.hpp"

#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "core/Trace.hpp"
#include "engine/animation/FlxAnimate.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"
#include "objects/CharacterFile.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Menus.hpp"
#include "states/editors/Form.hpp"

namespace states::editors {

using backend::Paths;
using Self = CharacterEditorState;

void Self::addGhostUI() {
    Form form(this, UI_box, "Ghost");
    form.button(25, 15, "Make Ghost", &Self::makeGhost);
    highlightCheckBox = form.check(125, 15, "Highlight Ghost", false, &Self::styleGhosts);
    form.slider(10, 40, 210, "ghostAlpha", {.min = 0, .max = 1, .decimals = 2}, "Opacity:", &Self::styleGhosts);
}

void Self::makeGhost() {
    // Both ways of copying read the current animation and its frame.
    if (character->isAnimationNull()) return;
    try {
        character->isAnimateAtlas ? copyAtlasFrame() : copyFrame();
    } catch (const Error& error) { return trace("No ghost of " + character->imageFile + ": " + error.message); }
    // One ghost is shown at a time, so the sprite of the other kind is hidden. After an Error this
    // isn't reached, and an earlier ghost stays visible.
    const Ref<FlxSprite> other = character->isAnimateAtlas ? ghost : animateGhost;
    if (other) other->visible = false;
    // animateGhost can still be null here, if copyAtlasFrame found no selected entry.
    if (const Ref<FlxSprite> made = character->isAnimateAtlas ? animateGhost : ghost) {
        made->setPosition(character->x, character->y);
        made->antialiasing = character->antialiasing;
        made->flipX = character->flipX;
        made->scale->copyFrom(character->scale);
        // updateHitbox sets offset and origin itself, so both are copied after it.
        made->updateHitbox();
        made->offset->copyFrom(character->offset);
        made->origin->copyFrom(character->origin);
        made->visible = true;
    }
    styleGhosts();
    trace("created ghost image");
}

void Self::copyFrame() {
    const Ref<FlxAnimation> playing = character->animation->curAnim;
    // Frames come before the animations, because setting frames drops the animations a sprite has.
    ghost->set_frames(*character->frames);
    ghost->animation->copyFrom(character->animation);
    // Started at the character's present frame and paused at once, so the ghost stands still.
    ghost->animation->play(playing->name, true, false, playing->curFrame);
    ghost->animation->pause();
}

void Self::copyAtlasFrame() {
    const auto entry = selected();
    if (!entry) return;
    if (!animateGhost) {
        animateGhost = make<FlxAnimate>(ghost->x, ghost->y);
        animateGhost->showPivot = false;
        animateGhost->active = false;
        // Takes the place of ghost in members, which puts both kinds at the same depth.
        insert(members.indexOf(ghost), animateGhost);
    }
    // An atlas is loaded again only if the image differs from the last one. The name is noted
    // after loading, so an Error on the way means another try next time.
    if (animateGhostImage != character->imageFile) {
        Paths::loadAnimateAtlas(animateGhost, character->imageFile);
        animateGhostImage = character->imageFile;
    }
    const auto& atlas = *animateGhost->anim;
    // An entry without indices plays the whole symbol, otherwise just the listed frames.
    if (entry.indices().empty()) atlas->addBySymbol("anim", entry.name(), 0.0, false);
    else atlas->addBySymbolIndices("anim", entry.name(), entry.indices(), 0.0, false);
    atlas->play("anim", true, false, character->atlas->anim->curFrame);
    atlas->pause();
}

void Self::styleGhosts() {
    // Added to red, green and blue alike: 100 becomes 225, and 200 stops at 255.
    const double light = highlightCheckBox->checked ? 125 : 0;
    for (const Ref<FlxSprite>& each : {ghost, Ref<FlxSprite>(animateGhost)}) {
        if (!each) continue;
        each->set_alpha(ghostAlpha);
        auto& tint = *each->colorTransform;
        tint.redOffset = tint.greenOffset = tint.blueOffset = light;
    }
}

void Self::addSettingsUI() {
    Form form(this, UI_box, "Settings");
    // The side is asked of the character, not of its file; work writes it into the record to be
    // saved.
    check_player = form.check(
        10, 60, "Playable Character", [](Self& editor) { return editor.character->isPlayer; }, &Self::switchSides);
    form.button(140, 20, "Reload Char", &Self::reloadCharacter);
    form.button(140, 50, "Load Template", &Self::loadTemplate, FlxColor::RED)->label->set_color(FlxColor::WHITE);
    charDropDown = form.dropDown(10, 30, {""}, &Self::chooseCharacter, "Character:");
    reloadCharacterDropDown();
}

// Turning both values keeps the rule from addCharacter that flipX equals isPlayer !=
// originalFlipX. The character is moved before the pointer, which is placed from its midpoint.
void Self::switchSides() {
    character->isPlayer = !character->isPlayer;
    character->flipX = !character->flipX;
    updateCharacterPositions();
    updatePointerPos(false);
}

void Self::reloadCharacter() {
    unlessUnsaved([this] {
        addCharacter(true);
        showCharacter();
    });
}

void Self::chooseCharacter(int index) {
    const std::string name = characterList[size_t(index)];
    if (name.empty()) return;
    // The file may have gone since the list was made, so the list is read again and the present
    // character stays.
    if (!Paths::find(Paths::getPath("characters/" + name + ".json", "TEXT", "", true))) {
        reloadCharacterDropDown();
        return objects::menus::playSound("cancelMenu");
    }
    charDropDown->set_selectedLabel(_char); // until it is agreed
    unlessUnsaved([this, name] {
        // Must be set before addCharacter, which loads whatever _char names.
        _char = name;
        addCharacter();
        showCharacter();
    });
}

void Self::showCharacter() {
    updatePointerPos();
    reloadCharacterOptions();
    reloadCharacterDropDown();
}

void Self::addCharacterUI() {
    // The file is asked for through a function, since addCharacter replaces the character and its
    // file with it.
    Form form(this, UI_characterbox, "Character", [](Self& editor) { return editor.character->file; });
    const Steps pixels{.by = 10, .min = -9000, .max = 9000}, shades{.by = 20, .min = 0, .max = 255, .whole = true};
    const Steps sizes{.by = 0.1, .min = 0.05, .max = 10, .decimals = 1};
    const Steps lengths{.by = 0.1, .min = 0, .max = 999, .decimals = 1};
    const auto change = &Self::takeChange;
    // The new scale must be read from the file before the image is rebuilt with it. The midpoint
    // moves with the size, so the pointer follows, but the view doesn't jump.
    const auto resize = [](Self& editor) {
        editor.takeChange();
        editor.reloadCharacterImage();
        editor.updatePointerPos(false);
    };
    // Here the view does jump to the pointer, which shows the effect of the new camera position.
    const auto look = [](Self& editor) {
        editor.takeChange();
        editor.updatePointerPos();
    };
    imageInputText = form.field(15, 30, 200, Key("image"), "Image file name:", change);
    form.button(225, 27, "Reload Image", &Self::reloadImage);
    form.button(225, 57, "Get Icon Color", &Self::takeIconColor);
    healthIconInputText = form.field(15, 65, 75, Key("healthicon"), "Health icon name:", change);
    vocalsInputText = form.field(15, 100, 75, Key("vocals_file"), "Vocals File Postfix:", change);
    singDurationStepper = form.stepper(15, 145, lengths, Key("sing_duration"), "Sing Animation length:", change);
    scaleStepper = form.stepper(15, 185, sizes, Key("scale"), "Scale:", resize);
    flipXCheckBox = form.check(95, 145, "Flip X", Key("flip_x"), change, 50);
    noAntialiasingCheckBox = form.check(95, 185, "No Antialiasing", Key("no_antialiasing"), change, 80);
    positionXStepper = form.stepper(205, 145, pixels, Key("position", 0, 2), "Character X/Y:", change);
    positionYStepper = form.stepper(265, 145, pixels, Key("position", 1, 2), "", change);
    positionCameraXStepper = form.stepper(205, 185, pixels, Key("camera_position", 0, 2), "Camera X/Y:", look);
    positionCameraYStepper = form.stepper(265, 185, pixels, Key("camera_position", 1, 2), "", look);
    healthColorStepperR = form.stepper(15, 225, shades, Key("healthbar_colors", 0, 3), "Health bar R/G/B:", change);
    healthColorStepperG = form.stepper(80, 225, shades, Key("healthbar_colors", 1, 3), "", change);
    healthColorStepperB = form.stepper(145, 225, shades, Key("healthbar_colors", 2, 3), "", change);
    form.button(225, 225, "Save Character", &Self::saveCharacter);
}

// The singer is as its file says by now.
void Self::takeChange() {
    character->takeValues();
    updateCharacterPositions();
    updateHealthBar();
}

void Self::reloadImage() {
    character->file->set("image", imageInputText->text);
    takeChange();
    refreshImage(character->imageFile);
    // Emptied so that the next atlas ghost loads its image again, even under the same name.
    animateGhostImage = {};
    reloadCharacterImage();
}

void Self::takeIconColor() {
    const int color = backend::CoolUtil::dominantColor(healthIcon);
    // Takes the color apart by bytes: 0xFFAF66CE gives 175, 102 and 206. The masks also remove the
    // alpha above red.
    character->file->set("healthbar_colors", List<int>{color >> 16 & 255, color >> 8 & 255, color & 255});
    takeChange();
    // takeChange doesn't touch the fields, so the new shades are put into the steppers here.
    showValues();
}

} // namespace states::editors
