/*
 * Builds the note colour menu and keeps its parts in step with the selected colour. construct
 * makes the fixed widgets and calls spawnNotes, which makes what depends on the skin and runs
 * again when the skin is switched. The selection is curSelectedNote for the lane and
 * curSelectedMode for one of its three colour parts, both used as indexes into dataArray, the
 * colours of the current skin. After a selection changes, updateNotes shows it and ends in
 * updateColors, which carries the colour to the texts, markers and palettes; a change of colour
 * alone needs only updateColors.
 */
#include "options/NotesSubState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxGradient.hpp"
#include "engine/objects/FlxSpriteUtil.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "options/ColorParts.hpp"
#include "options/ControllerPointer.hpp"
#include "options/MovingGrid.hpp"
#include "states/PlayState.hpp"

#include <cmath>
#include <fmt/format.h>
#include <numbers>

namespace options {

using backend::ClientPrefs, backend::Paths;
using objects::Alphabet, objects::Note, objects::StrumNote;
using states::PlayState;
namespace menus = objects::menus;

namespace {
Ref<FlxSprite> button(double x, const char* picture) {
    const auto sprite = make<FlxSprite>(x, 50, Paths::image(picture));
    sprite->set_alpha(0.6);
    return sprite;
}

Ref<FlxText> tip(double y, const std::string& words) { return menus::outlined(20, y, 0, 16, "left", words, 2); }

// A picture of a sheet, so wide.
Ref<FlxSprite> picture(double x, double y, const std::string& sheet, int frame, bool isPixel, double width) {
    const int side = isPixel ? 17 : 160;
    const auto sprite = make<FlxSprite>(x, y)->loadGraphic(Paths::image("noteColorMenu/" + sheet), true, side, side);
    sprite->antialiasing = ClientPrefs::data->antialiasing && !isPixel;
    sprite->animation->add("anim", {frame}, 24, true);
    sprite->animation->play("anim", true);
    // Setting the size changes the scale alone; the hitbox must follow, or pointer tests would go
    // by the unscaled frame.
    sprite->setGraphicSize(width);
    sprite->updateHitbox();
    return sprite;
}

const char* sheetOf(bool isPixel) { return isPixel ? "notePixel" : "note"; }

void destroyAll(FlxTypedGroup& group) {
    group.forEachAlive([](const Ref<FlxBasic>& old) {
        old->kill();
        old->destroy();
    });
    group.clear();
}

// The style of the stage decides how notes are made.
struct StageStyle {
    // While an object of this type lives, stageUI names the wanted skin; its end sets normal, not
    // whatever stood there before.
    explicit StageStyle(bool isPixel) { PlayState::stageUI = isPixel ? "pixel" : "normal"; }
    ~StageStyle() { PlayState::stageUI = "normal"; }
};
} // namespace

NotesSubState::NotesSubState() = default;
NotesSubState::~NotesSubState() = default;

void NotesSubState::construct() {
    // Codes of neighbouring keys follow each other, so counting up from the first reaches the
    // rest: A + 2 is the key C and maps to the text C. Both sets of digit keys lead to the same
    // ten texts.
    for (const auto& [first, digits] :
         {std::pair(FlxKey::ZERO, "0123456789"), {FlxKey::NUMPADZERO, "0123456789"}, {FlxKey::A, "ABCDEF"}})
        for (int i = 0; digits[i]; ++i) allowedTypeKeys.data->put(first + i, std::string(1, digits[i]));
    MusicBeatSubstate::construct();
    backend::DiscordClient::changePresence("Note Colors Menu");
    add(menus::background("menuDesat", int(0xFFEA71FD)));
    add(make<MovingGrid>());
    add(modeBG = menus::shade(215, 85, 315, 115, 0.4));
    add(notesBG = menus::shade(140, 190, 480, 125, 0.4));
    modeBG->visible = notesBG->visible = false;
    // Both groups have to exist before spawnNotes empties and fills them, and the texts before
    // updateNotes writes the colour into them.
    add(modeNotes = make<GroupFor<FlxSprite>>());
    add(myNotes = make<GroupFor<StrumNote>>());
    addPickers();
    addTexts();
    spawnNotes();
    updateNotes(true);
    menus::playSound("scrollMenu", 0.6);

    add(tip(FlxG::height - 60, "Press RELOAD to Reset the selected Note Part."));
    add(tipTxt = tip(FlxG::height - 36, ""));
    updateTip();
    // Added last so that it is drawn over everything else.
    add(controllerPointer = make<ControllerPointer>());
    _lastControllerMode = get_controls()->controllerMode;
    controllerPointer->visible = _lastControllerMode;
    FlxG::mouse->set_visible(!_lastControllerMode);
}

void NotesSubState::addPickers() {
    add(menus::shade(720, 0, FlxG::width - 720, FlxG::height, 0.25));
    add(menus::shade(750, 160, FlxG::width - 780, 540, 0.25));
    const auto key = make<Alphabet>(50, 86, "CTRL", false);
    key->set_alignment(objects::Alignment::CENTERED);
    key->setScale(0.4);
    add(key);
    add(copyButton = button(760, "noteColorMenu/copy"));
    add(pasteButton = button(1180, "noteColorMenu/paste"));

    colorGradient = FlxGradient::createGradientFlxSprite(60, 360, {FlxColor::WHITE, FlxColor::BLACK});
    colorGradient->setPosition(780, 200);
    add(colorGradient);
    add(colorGradientSelector = make<FlxSprite>(770, 200)->makeGraphic(80, 10));
    // The bar is 10 high, so an offset of 5 puts its middle on the y that updateColors sets.
    colorGradientSelector->offset->set_y(5);

    colorPalette = make<FlxSprite>(820, 580, Paths::image("noteColorMenu/palette", "", false));
    // One pixel of the picture becomes a 20 by 20 swatch, and without smoothing its edges stay
    // sharp. pickFromPalette divides by this same scale.
    colorPalette->scale->set(20, 20);
    colorPalette->updateHitbox();
    colorPalette->antialiasing = false;
    add(colorPalette);
    colorWheel = make<FlxSprite>(860, 200, Paths::image("noteColorMenu/colorWheel"));
    colorWheel->setGraphicSize(360, 360);
    colorWheel->updateHitbox();
    add(colorWheel);
    // The last argument asks for a bitmap of its own, since the circle is drawn into it and a
    // cached one could be shared with other sprites.
    colorWheelSelector = make<FlxSprite>()->makeGraphic(16, 16, FlxColor::TRANSPARENT, true);
    FlxSpriteUtil::drawCircle(colorWheelSelector, 8, 8, 8);
    colorWheelSelector->offset->set(8, 8);
    colorWheelSelector->set_alpha(0.6);
    add(colorWheelSelector);
}

void NotesSubState::addTexts() {
    alphabetR = makeColorAlphabet(880, 90);
    alphabetG = makeColorAlphabet(980, 90);
    alphabetB = makeColorAlphabet(1080, 90);
    alphabetHex = makeColorAlphabet(980, 35);
    add(hexTypeLine = make<FlxSprite>(0, 20)->makeGraphic(5, 62));
    hexTypeLine->visible = false;
}

Ref<Alphabet> NotesSubState::makeColorAlphabet(double x, double y) {
    const auto text = make<Alphabet>(x, y, "", true);
    text->set_alignment(objects::Alignment::CENTERED);
    text->setScale(0.6);
    add(text);
    return text;
}

void NotesSubState::spawnNotes() {
    // Needs a name to live until the end of the function, so that the receptors and the big note
    // are made under the chosen skin.
    const StageStyle style(onPixel);
    // Comes before the spawning, which counts the lanes in this list. The receptors in turn come
    // before the big note, which takes its palette from the shaders set up with them.
    dataArray = onPixel ? ClientPrefs::data->arrowRGBPixel : ClientPrefs::data->arrowRGB;
    spawnSkinButton();
    spawnParts();
    spawnReceptors();
    spawnBigNote();
    _storedColor = getShaderColor();
}

// It shows what a click leads to.
void NotesSubState::spawnSkinButton() {
    const auto old = std::exchange(skinNote, picture(48, 24, sheetOf(!onPixel), 0, !onPixel, 68));
    // The first time there is no old button, and the new one is simply added. Later it takes the
    // old one's place in the draw order: remove without a second argument leaves an empty slot,
    // which insert fills.
    const int place = members.indexOf(old);
    if (place < 0) add(skinNote);
    else {
        remove(old);
        old->destroy();
        insert(place, skinNote);
    }
}

void NotesSubState::spawnParts() {
    destroyAll(*modeNotes);
    for (int part = 0; part < 3; ++part) {
        const auto note = picture(230 + 100 * part, 100, sheetOf(onPixel), part, onPixel, 85);
        note->ID = part;
        modeNotes->add(note);
    }
}

void NotesSubState::spawnReceptors() {
    destroyAll(*myNotes);
    Note::globalRgbShaders = {};
    const int lanes = int(dataArray.size());
    for (int lane = 0; lane < lanes; ++lane) {
        Note::initializeGlobalRGBShader(lane);
        // The lanes share 480 pixels: with four of them, lane 2 stands at 150 + 120 * 2 = 390.
        // Writing 480.0 keeps the division from dropping a fraction.
        const auto receptor = make<StrumNote>(150 + 480.0 / lanes * lane, 200, lane, 0);
        receptor->useRGBShader = true;
        receptor->setGraphicSize(102);
        receptor->updateHitbox();
        receptor->ID = lane;
        myNotes->add(receptor);
    }
}

void NotesSubState::spawnBigNote() {
    if (bigNote) {
        remove(bigNote, true);
        bigNote->destroy();
    }
    bigNote = make<Note>(0, 0, nullptr, false, true);
    bigNote->setPosition(250, 325);
    bigNote->setGraphicSize(250);
    bigNote->updateHitbox();
    for (int lane = 0; lane < int(Note::colArray.size()); ++lane) {
        const std::string name = "note" + std::to_string(lane);
        // Pixel frames for the lanes start at index 4, so lane 2 shows frame 6. The others are
        // found by name, where the added 0 demands that digit right after the name from colArray.
        if (onPixel) bigNote->animation->add(name, {lane + 4}, 24, true);
        else bigNote->animation->addByPrefix(name, Note::colArray[size_t(lane)] + "0", 24, true);
    }
    insert(members.indexOf(myNotes) + 1, bigNote);
    showLane();
}

// Has to run whenever curSelectedNote changes or the shaders are made anew, or the big note would
// go on using the old palette.
void NotesSubState::showLane() {
    bigNote->rgbShader->parent = getShader();
    bigNote->shader = getShader()->shader;
}

Ref<shaders::RGBPalette> NotesSubState::getShader() const { return Note::globalRgbShaders[size_t(curSelectedNote)]; }

int NotesSubState::getShaderColor() const { return dataArray[size_t(curSelectedNote)][size_t(curSelectedMode)]; }

void NotesSubState::setShaderColor(int value) const {
    dataArray[size_t(curSelectedNote)].set(size_t(curSelectedMode), value);
}

void NotesSubState::updateNotes(bool instant) {
    for (const auto& part : modeNotes->items) part->set_alpha(part->ID == curSelectedMode ? 1 : menus::unchosen);
    for (const auto& receptor : myNotes->items) {
        const bool isChosen = receptor->ID == curSelectedNote;
        const char* name = isChosen ? "confirm" : "pressed";
        receptor->set_alpha(isChosen ? 1 : menus::unchosen);
        // A receptor that already plays the right animation is not restarted, so choosing another
        // colour part does not replay them.
        if (const auto playing = *receptor->animation->curAnim; !playing || playing->name != name)
            receptor->playAnim(name, true);
        if (instant && receptor->animation->curAnim) receptor->animation->finish();
    }
    bigNote->animation->play("note" + std::to_string(curSelectedNote), true);
    updateColors();
}

void NotesSubState::updateColors(const Maybe<int>& specific) {
    // specific replaces the colour for the wheel's marker only: dragGradient passes the one the
    // drag began with, because black has no hue or saturation to place it by.
    const int color = getShaderColor(), ofWheel = specific.value_or(color);
    // The mask drops the higher bits that the shift leaves: 0xFFEA71FD gives 234, 113 and 253.
    alphabetR->set_text(std::to_string(color >> 16 & 255));
    alphabetG->set_text(std::to_string(color >> 8 & 255));
    alphabetB->set_text(std::to_string(color & 255));
    alphabetHex->set_text(hexOf(color));
    for (const auto& letter : alphabetHex->letters) letter->set_color(color);

    const double brightness = brightnessOf(color);
    colorWheel->set_color(FlxColor::fromHSB(0, 0, brightness));
    // Brightness 0.75 puts the marker a quarter of the way down, at 200 + 360 * 0.25 = 290, the
    // same place that dragGradient reads as 0.75.
    colorGradientSelector->set_y(colorGradient->y + colorGradient->height * (1 - brightness));
    // The reverse of dragWheel: hue 0 points up and full saturation reaches the rim. Hue 90 with
    // saturation 1 on a wheel 360 wide lands 180 to the right of the middle, level with it.
    const double angle = hueOf(ofWheel) * std::numbers::pi / 180, distance = saturationOf(ofWheel) / 2;
    const auto middle = colorWheel->getMidpoint();
    colorWheelSelector->setPosition(middle->x + std::sin(angle) * colorWheel->width * distance,
                                    middle->y - std::cos(angle) * colorWheel->height * distance);

    // Writes only the selected part, so the other two keep their colours; this is why resetColors
    // steps curSelectedMode through the parts.
    const auto paint = [&](auto& palette) {
        if (curSelectedMode == 0) palette.set_r(color);
        else if (curSelectedMode == 1) palette.set_g(color);
        else palette.set_b(color);
    };
    paint(*myNotes->items[size_t(curSelectedNote)]->rgbShader);
    paint(*getShader());
}

void NotesSubState::changeSelectionMode(int change) {
    curSelectedMode = menus::wrapped(curSelectedMode + change, 3);
    modeBG->visible = true;
    notesBG->visible = false;
    updateNotes();
    menus::playSound("scrollMenu");
}

void NotesSubState::changeSelectionNote(int change) {
    curSelectedNote = menus::wrapped(curSelectedNote + change, dataArray.size());
    modeBG->visible = false;
    notesBG->visible = true;
    showLane();
    updateNotes();
    menus::playSound("scrollMenu");
}

void NotesSubState::updateTip() {
    const char* key = get_controls()->controllerMode ? "Left Shoulder Button" : "Shift";
    tipTxt->set_text(std::string("Hold ") + key + " + Press RESET key to fully reset the selected Note.");
}

void NotesSubState::close() {
    // Gives the volume keys back should the menu close in the middle of typing; they would stay
    // off otherwise.
    stopTyping();
    Note::globalRgbShaders = {}; // the next screen makes them from the colours that it needs
    FlxG::mouse->set_visible(false);
    MusicBeatSubstate::close();
}

} // namespace options

CLASS(options::NotesSubState, "options.NotesSubState", backend::MusicBeatSubstate) {
    MEMBERS(onModeColumn, curSelectedMode, curSelectedNote, onPixel, dataArray, hexTypeLine, hexTypeNum,
            hexTypeVisibleTimer, copyButton, pasteButton, colorGradient, colorGradientSelector, colorPalette,
            colorWheel, colorWheelSelector, alphabetR, alphabetG, alphabetB, alphabetHex, modeBG, notesBG,
            controllerPointer, _lastControllerMode, tipTxt, _storedColor, holdingOnObj, allowedTypeKeys, skinNote,
            modeNotes, myNotes, bigNote, spawnNotes, updateNotes, updateColors, updateTip, changeSelectionMode,
            changeSelectionNote, centerHexTypeLine, getShader, getShaderColor, setShaderColor, makeColorAlphabet,
            pointerX, pointerY, pointerFlxPoint, pointerOverlaps);
}
