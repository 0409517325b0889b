#include "states/editors/CharacterEditorState.hpp"

#include "backend/ClientPrefs.hpp"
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

#include <cmath>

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
    if (character->isAnimationNull()) return;
    try {
        character->isAnimateAtlas ? copyAtlasFrame() : copyFrame();
    } catch (const Error& error) { return trace("No ghost of " + character->imageFile + ": " + error.message); }
    const Ref<FlxSprite> other = character->isAnimateAtlas ? ghost : animateGhost;
    if (other) other->visible = false;
    if (const Ref<FlxSprite> made = character->isAnimateAtlas ? animateGhost : ghost) {
        made->setPosition(character->x, character->y);
        made->antialiasing = character->antialiasing;
        made->flipX = character->flipX;
        made->scale->copyFrom(character->scale);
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
    ghost->set_frames(*character->frames);
    ghost->animation->copyFrom(character->animation);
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
        insert(members.indexOf(ghost), animateGhost);
    }
    if (animateGhostImage != character->imageFile) {
        Paths::loadAnimateAtlas(animateGhost, character->imageFile);
        animateGhostImage = character->imageFile;
    }
    const auto& atlas = *animateGhost->anim;
    if (entry.indices().empty()) atlas->addBySymbol("anim", entry.name(), 0.0, false);
    else atlas->addBySymbolIndices("anim", entry.name(), entry.indices(), 0.0, false);
    atlas->play("anim", true, false, character->atlas->anim->curFrame);
    atlas->pause();
}

void Self::styleGhosts() {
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
    check_player = form.check(10, 60, "Playable Character", character->isPlayer, &Self::switchSides);
    form.button(140, 20, "Reload Char", &Self::reloadCharacter);
    form.button(140, 50, "Load Template", &Self::loadTemplate, FlxColor::RED)->label->set_color(FlxColor::WHITE);
    charDropDown = form.dropDown(10, 30, {""}, &Self::chooseCharacter, "Character:");
    reloadCharacterDropDown();
}

void Self::switchSides() {
    character->isPlayer = !character->isPlayer;
    character->flipX = !character->flipX;
    updateCharacterPositions();
    updatePointerPos(false);
}

void Self::reloadCharacter() {
    addCharacter(true);
    showCharacter();
}

void Self::chooseCharacter(int index) {
    const std::string name = characterList[size_t(index)];
    if (name.empty()) return;
    if (!Paths::find(Paths::getPath("characters/" + name + ".json", "TEXT", "", true))) {
        reloadCharacterDropDown();
        return objects::menus::playSound("cancelMenu");
    }
    _char = name;
    addCharacter();
    showCharacter();
}

void Self::showCharacter() {
    updatePointerPos();
    reloadCharacterOptions();
    reloadCharacterDropDown();
}

void Self::addCharacterUI() {
    Form form(this, UI_characterbox, "Character");
    const Steps pixels{.by = 10, .min = -9000, .max = 9000}, shades{.by = 20, .min = 0, .max = 255};
    imageInputText = form.field(15, 30, 200, character->imageFile, "Image file name:");
    form.button(225, 27, "Reload Image", &Self::reloadImage);
    form.button(225, 57, "Get Icon Color", &Self::takeIconColor);
    healthIconInputText = form.field(15, 65, 75, healthIcon->getCharacter(), "Health icon name:");
    vocalsInputText = form.field(15, 100, 75, character->vocalsFile, "Vocals File Postfix:");
    singDurationStepper = form.stepper(15, 145, {.by = 0.1, .min = 0, .max = 999, .decimals = 1},
                                       character->singDuration, "Sing Animation length:");
    scaleStepper =
        form.stepper(15, 185, {.by = 0.1, .min = 0.05, .max = 10, .decimals = 1}, character->jsonScale, "Scale:");
    flipXCheckBox = form.check(95, 145, "Flip X", character->flipX != character->isPlayer, &Self::flip, 50);
    noAntialiasingCheckBox = form.check(95, 185, "No Antialiasing", character->noAntialiasing, &Self::smooth, 80);
    positionXStepper = form.stepper(205, 145, pixels, character->positionArray[0], "Character X/Y:");
    positionYStepper = form.stepper(265, 145, pixels, character->positionArray[1]);
    positionCameraXStepper = form.stepper(205, 185, pixels, character->cameraPosition[0], "Camera X/Y:");
    positionCameraYStepper = form.stepper(265, 185, pixels, character->cameraPosition[1]);
    healthColorStepperR = form.stepper(15, 225, shades, character->healthColorArray[0], "Health bar R/G/B:");
    healthColorStepperG = form.stepper(80, 225, shades, character->healthColorArray[1]);
    healthColorStepperB = form.stepper(145, 225, shades, character->healthColorArray[2]);
    form.button(225, 225, "Save Character", &Self::saveCharacter);
}

void Self::reloadImage() {
    character->imageFile = imageInputText->text;
    forgetImage(character->imageFile);
    animateGhostImage = {};
    reloadCharacterImage();
}

void Self::takeIconColor() {
    const int color = backend::CoolUtil::dominantColor(healthIcon);
    for (size_t i = 0; i < 3; ++i) character->healthColorArray.set(i, color >> (16 - 8 * i) & 255);
    updateHealthBar();
}

void Self::flip() {
    character->originalFlipX = !character->originalFlipX;
    character->flipX = character->originalFlipX != character->isPlayer;
}

void Self::smooth() {
    character->noAntialiasing = noAntialiasingCheckBox->checked;
    character->antialiasing = !character->noAntialiasing && backend::ClientPrefs::data->antialiasing;
}

void Self::getEvent(const std::string& name, const Value& sender, const Value&, const List<Value>&) {
    if (name != "change_input_text" && name != "change_numeric_stepper") return;
    if (const auto field = sender.to<Ref<FlxUIInputText>>()) textChanged(field);
    if (const auto stepper = sender.to<Ref<FlxUINumericStepper>>()) stepperChanged(stepper);
}

void Self::textChanged(const Ref<FlxUIInputText>& field) {
    const std::string text = field->text;
    if (field == healthIconInputText) {
        const std::string before = healthIcon->getCharacter();
        healthIcon->changeIcon(text, false);
        character->healthIcon = text;
        if (healthIcon->getCharacter() != before) updatePresence();
    }
    if (field == vocalsInputText) character->vocalsFile = text;
    if (field == imageInputText) character->imageFile = text;
}

void Self::stepperChanged(const Ref<FlxUINumericStepper>& stepper) {
    const double value = stepper->value;
    if (stepper == singDurationStepper) character->singDuration = value;
    if (stepper == scaleStepper) {
        character->jsonScale = value;
        reloadCharacterImage();
        updatePointerPos(false);
    }
    for (size_t axis = 0; axis < 2; ++axis) {
        if (stepper == (axis ? positionYStepper : positionXStepper)) {
            character->positionArray.set(axis, value);
            updateCharacterPositions();
        }
        if (stepper == (axis ? positionCameraYStepper : positionCameraXStepper)) {
            character->cameraPosition.set(axis, value);
            updatePointerPos();
        }
    }
    const Ref<FlxUINumericStepper> shades[] = {healthColorStepperR, healthColorStepperG, healthColorStepperB};
    for (size_t i = 0; i < 3; ++i)
        if (stepper == shades[i]) {
            character->healthColorArray.set(i, int(std::floor(value + 0.5)));
            updateHealthBar();
        }
}

} // namespace states::editors
