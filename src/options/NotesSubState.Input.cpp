/*
 * Turns each frame's keyboard, mouse and gamepad input into changes of the selected note colour.
 * update runs its stages in a fixed order: device switch, typing or navigation, hovering,
 * clicking, then dragging or reset. hexTypeNum holds the typing state, -1 when off and otherwise
 * the digit from 0 to 5 that the next key replaces, while holdingOnObj is the wheel or gradient
 * being dragged. Finished edits go through pick, which also renews _storedColor; drags write the
 * colour directly and keep _storedColor as their fixed starting point until release.
 */
#include "options/NotesSubState.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxMath.hpp"
#include "engine/window/Clipboard.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "options/ColorParts.hpp"
#include "options/ControllerPointer.hpp"

namespace options {

using backend::ClientPrefs;

namespace {
void playSound(const char* name) { objects::menus::playSound(name, 0.6); }

double rightOf(const objects::AlphaCharacter& letter) { return letter.x - letter.offset->x + letter.width; }
} // namespace

void NotesSubState::update(double elapsed) {
    const auto controls = get_controls();
    // Read once, before anything changes it: a key that ends typing in typeDigits must not count
    // in the same frame as navigation, accept or reset.
    const bool typing = hexTypeNum >= 0;
    if (!typing && controls->get_BACK()) {
        objects::menus::playSound("cancelMenu");
        return close();
    }
    MusicBeatSubstate::update(elapsed);

    const bool switched = followDevice();
    const bool stickMoved = controllerPointer->follow(elapsed);
    const bool accepts = controls->get_ACCEPT(); // from now on the mode is that of the device that said so
    // Accept on a gamepad acts as a click where the pointer is; on the keyboard, outside typing,
    // it starts typing at the first digit instead.
    const bool clicked = FlxG::mouse->get_justPressed() || (accepts && controls->controllerMode);
    if (typing) typeDigits(elapsed);
    else {
        if (FlxG::keys->justPressed->CONTROL()) switchSkin();
        navigate(switched);
        if (accepts && !controls->controllerMode) startTyping(0);
    }
    const bool moved = stickMoved || FlxG::mouse->get_deltaX() != 0 || FlxG::mouse->get_deltaY() != 0;
    pointAt(moved, clicked);
    if (clicked) click();
    // A fresh click counts as movement, so the colour under the pointer is taken at once. Reset is
    // ignored while something is held.
    if (holdingOnObj) drag(moved || clicked);
    else if (hexTypeNum < 0 && !typing && controls->get_RESET()) resetColors();
}

// Whether the player has just taken up the gamepad.
bool NotesSubState::followDevice() {
    const bool mouseUsed = FlxG::mouse->get_justPressed() || FlxG::mouse->get_moved();
    if (!controllerPointer->switches(_lastControllerMode, mouseUsed)) return false;
    const bool mode = _lastControllerMode;
    FlxG::mouse->set_visible(!mode);
    controllerPointer->visible = mode;
    updateTip();
    return mode;
}

double NotesSubState::pointerX() const {
    return get_controls()->controllerMode ? *controllerPointer->x : FlxG::mouse->get_x();
}

double NotesSubState::pointerY() const {
    return get_controls()->controllerMode ? *controllerPointer->y : FlxG::mouse->get_y();
}

Ref<FlxPoint> NotesSubState::pointerFlxPoint() const {
    return get_controls()->controllerMode ? controllerPointer->getScreenPosition() : FlxG::mouse->getScreenPosition();
}

bool NotesSubState::pointerOverlaps(const Ref<FlxBasic>& object) const {
    return get_controls()->controllerMode ? FlxG::overlap(controllerPointer, object) : FlxG::mouse->overlaps(object);
}

void NotesSubState::switchSkin() {
    onPixel = !onPixel;
    spawnNotes();
    updateNotes(true);
    playSound("scrollMenu");
}

// The stick moves the pointer, not the selection.
void NotesSubState::navigate(bool switched) {
    const auto controls = get_controls();
    // A press is dropped while the stick is tilted along its axis, and also in the frame that took
    // up the gamepad, so that waking it does not move the selection.
    int move = 0;
    if (controllerPointer->stickX == 0 && !switched)
        move = controls->get_UI_LEFT_P() ? -1 : controls->get_UI_RIGHT_P() ? 1 : 0;
    if (controllerPointer->stickY == 0 && !switched && (controls->get_UI_UP_P() || controls->get_UI_DOWN_P())) {
        onModeColumn = !onModeColumn;
        modeBG->visible = onModeColumn;
        notesBG->visible = !onModeColumn;
    }
    if (move != 0) onModeColumn ? changeSelectionMode(move) : changeSelectionNote(move);
    hexTypeLine->visible = false;
}

void NotesSubState::startTyping(double x) {
    hexTypeNum = 0;
    // Each letter that ends at or left of x moves the cursor one digit on: with x between the
    // second and third letters the sum is 2, and the third digit is next. A point past six letters
    // would give 6, hence the cap at 5.
    for (const auto& letter : alphabetHex->letters) hexTypeNum += rightOf(*letter) <= x;
    hexTypeNum = std::min(hexTypeNum, 5);
    hexTypeLine->visible = true;
    centerHexTypeLine();
    ClientPrefs::toggleVolumeKeys(false); // digits are among them
}

void NotesSubState::stopTyping() {
    if (hexTypeNum < 0) return;
    hexTypeNum = -1;
    hexTypeLine->visible = false;
    ClientPrefs::toggleVolumeKeys(true);
}

void NotesSubState::typeDigits(double elapsed) {
    hexTypeVisibleTimer += elapsed;
    // Half a second on, half a second off: at 0.3 the product is cut to 0 and the line shows, at
    // 0.7 to 1 and it is hidden.
    hexTypeLine->visible = int(hexTypeVisibleTimer * 2) % 2 == 0;
    if (FlxG::keys->justPressed->LEFT()) --hexTypeNum;
    else if (FlxG::keys->justPressed->RIGHT()) ++hexTypeNum;
    else if (const Value* digit = allowedTypeKeys.data->entries.find(FlxG::keys->firstJustPressed())) {
        const std::string digits = hexOf(getShaderColor()).replace(size_t(hexTypeNum), 1, digit->toString());
        if (const auto color = FlxColor::fromString("#" + digits)) pick(*color);
        ++hexTypeNum;
    } else {
        if (FlxG::keys->justPressed->ENTER() || FlxG::keys->justPressed->ESCAPE() ||
            get_controls()->_myGamepadJustPressed(ClientPrefs::gamepadBinds.get("back")))
            stopTyping();
        return;
    }
    playSound("scrollMenu");
    // Typing the last digit, or stepping right from it, brings the cursor to 6 and ends typing.
    // Stepping left from the first gives -1, the mark for not typing, so it is lifted back to 0.
    if (hexTypeNum > 5) return stopTyping();
    hexTypeNum = std::max(hexTypeNum, 0);
    centerHexTypeLine();
}

void NotesSubState::centerHexTypeLine() {
    const auto& letters = alphabetHex->letters;
    // Reads the letters as they now stand, so a new colour must be picked before this runs. At 0
    // there is no letter before the cursor, and the left edge of the first one serves.
    const double at =
        hexTypeNum > 0 ? rightOf(*letters[size_t(hexTypeNum) - 1]) : letters[0]->x - letters[0]->offset->x;
    hexTypeLine->set_x(at + hexTypeLine->width);
    hexTypeLine->visible = true;
    hexTypeVisibleTimer = 0;
}

void NotesSubState::copyColor() const {
    // The copying itself happens while this message is put together, so removing the trace would
    // remove the copy.
    trace("copied: " + Clipboard::set_text(hexOf(getShaderColor())));
    playSound("scrollMenu");
}

void NotesSubState::pasteColor() {
    // Upper case comes first so that 0x is found as 0X: 0xff8800 becomes FF8800. An empty
    // clipboard fails the length test below and only plays the cancel sound.
    std::string digits = toUpper(trim(Clipboard::get_text().value_or("")));
    for (const char* mark : {"#", "0X"}) digits = replaceAll(digits, mark, "");
    const auto color = digits.size() == 6 ? FlxColor::fromString("#" + digits) : Maybe<int>();
    playSound(color ? "scrollMenu" : "cancelMenu");
    if (color) pick(*color);
}

void NotesSubState::pick(int color) {
    setShaderColor(color);
    _storedColor = color;
    updateColors();
}

void NotesSubState::pointAt(bool moved, bool clicked) {
    if (moved) {
        copyButton->set_alpha(0.6);
        pasteButton->set_alpha(0.6);
    }
    const bool onCopy = pointerOverlaps(copyButton);
    if (!onCopy && !pointerOverlaps(pasteButton)) return;
    (onCopy ? copyButton : pasteButton)->set_alpha(1);
    if (clicked) onCopy ? copyColor() : pasteColor();
    stopTyping();
}

void NotesSubState::click() {
    stopTyping();
    if (pointerOverlaps(modeNotes)) chooseNote(*modeNotes, curSelectedMode);
    else if (pointerOverlaps(myNotes)) chooseNote(*myNotes, curSelectedNote);
    else if (pointerOverlaps(colorWheel) || pointerOverlaps(colorGradient)) {
        _storedColor = getShaderColor();
        holdingOnObj = pointerOverlaps(colorWheel) ? colorWheel : colorGradient;
    } else if (pointerOverlaps(colorPalette)) pickFromPalette();
    else if (pointerOverlaps(skinNote)) switchSkin();
    else if (pointsAtDigits()) startTyping(pointerX());
    else holdingOnObj = nullptr;
}

bool NotesSubState::pointsAtDigits() const {
    // With the line at y 20 and 62 high, a pointer at 81 still counts and one at 82 does not.
    const double x = pointerX(), y = pointerY() - hexTypeLine->y;
    return y >= 0 && y < hexTypeLine->height && x >= 916 &&
           x <= std::max(1084.0, rightOf(*alphabetHex->letters.back()));
}

void NotesSubState::chooseNote(const FlxTypedGroup& group, int& selected) {
    for (const auto& note : group.members) {
        if (note->ID == selected || !pointerOverlaps(note)) continue;
        selected = note->ID;
        // selected refers to one of the two selection fields, so comparing addresses tells which
        // row was clicked.
        onModeColumn = &selected == &curSelectedMode;
        modeBG->visible = notesBG->visible = false;
        showLane();
        updateNotes();
        playSound("scrollMenu");
    }
}

void NotesSubState::pickFromPalette() {
    const Ref<BitmapData> colors = colorPalette->get_pixels();
    if (!colors) return;
    const auto cell = [](double place, double scale, int count) {
        return std::clamp(int(place / scale), 0, count - 1); // a gamepad's pointer may touch the edge from outside
    };
    // The picture is drawn enlarged, so the distance is divided by the scale to get back to its
    // own pixels: 45 across at scale 20 is 2.25, column 2.
    const int column = cell(pointerX() - colorPalette->x, colorPalette->scale->x, colors->width);
    const int row = cell(pointerY() - colorPalette->y, colorPalette->scale->y, colors->height);
    pick(colors->getPixel32(column, row) | FlxColor::BLACK);
    playSound("scrollMenu");
}

void NotesSubState::drag(bool moved) {
    const auto controls = get_controls();
    if (FlxG::mouse->get_justReleased() || (controls->controllerMode && controls->justReleased("accept"))) {
        holdingOnObj = nullptr;
        // Picking the colour already set makes it the new _storedColor and brings the wheel's
        // marker back to the real colour.
        pick(getShaderColor());
        playSound("scrollMenu");
    } else if (moved) holdingOnObj == colorWheel ? dragWheel() : dragGradient();
}

// Hue by the angle, from the top clockwise; saturation by the distance from the middle.
void NotesSubState::dragWheel() {
    const auto middle = colorWheel->getMidpoint(), point = pointerFlxPoint();
    // Both differences run from the pointer to the middle. Straight above, x is 0 and y positive,
    // so the angle is 90 and the hue 0; straight right, x is negative, the angle 180 and the hue
    // 90.
    const double x = middle->x - point->x, y = middle->y - point->y;
    const int angle = FlxMath::wrap(int(std::atan2(y, x) * 180 / std::numbers::pi), 0, 360);
    const double saturation = std::min(1.0, std::hypot(x, y) * 2 / colorWheel->width);
    const double hue = saturation == 0 ? 0 : FlxMath::wrap(angle - 90, 0, 360);
    setShaderColor(FlxColor::fromHSB(hue, saturation, brightnessOf(_storedColor)));
    updateColors();
}

// The wheel goes on showing the colour that the drag began with: black has none.
void NotesSubState::dragGradient() {
    // On a gradient at y 200 and 360 high, a pointer at 290 gives depth 0.25 and brightness 0.75;
    // beyond the ends the brightness stops at 1 or 0.
    const double depth = (pointerY() - colorGradient->y) / colorGradient->height;
    setShaderColor(FlxColor::fromHSB(hueOf(_storedColor), saturationOf(_storedColor), 1 - std::clamp(depth, 0.0, 1.0)));
    updateColors(_storedColor);
}

void NotesSubState::resetColors() {
    const auto& usual = *ClientPrefs::defaultData;
    const List<int> colors = (onPixel ? usual.arrowRGBPixel : usual.arrowRGB)[size_t(curSelectedNote)];
    const bool all = FlxG::keys->pressed->SHIFT() ||
                     FlxG::gamepads->anyHasState(FlxGamepadInputID::LEFT_SHOULDER, FlxInputState::PRESSED);
    const int chosen = curSelectedMode;
    // pick writes to the part in curSelectedMode, so the loop steps that field through the parts,
    // and the player's choice is put back afterwards.
    for (int part = 0; part < 3; ++part) {
        curSelectedMode = part;
        if (!all && part != chosen) continue;
        pick(colors[size_t(part)]);
    }
    curSelectedMode = chosen;
    updateColors();
    playSound("cancelMenu");
}

} // namespace options
