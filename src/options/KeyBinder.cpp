/*
 * Puts the question for a new key or button over a page and turns the player's input into an
 * answer. The page calls ask once and then listen in each frame. When there is an answer, listen
 * hands it to the page's bind and ends with closeBinding; a cancelled question skips bind. The
 * volume keys are off from ask until stopAsking, so the two calls belong together. Cancel and
 * delete can be bound themselves, and what tells the two uses apart is how long they're held.
 */
#include "options/KeyBinder.hpp"

#include "backend/ClientPrefs.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTween.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Menus.hpp"

namespace options {

using objects::Alphabet;
using Pad = FlxGamepadInputID;

namespace {
// In the middle, smaller if it would run into the next one or off the screen.
Ref<Alphabet> line(double y, const std::string& words, bool bold) {
    const auto text = make<Alphabet>(FlxG::width / 2.0, y, words, bold);
    // Only plain text takes this way. The hint is bold and goes on to the second one, though it
    // has two lines.
    if (!bold && text->rows > 1) {
        text->setScale(0.8);
        text->set_text(words);
        text->screenCenter(FlxAxes::X);
        return text;
    }
    // Leaves 40 pixels on each side. On a screen 1280 wide, a line of 1500 is scaled by 1200 /
    // 1500 = 0.8, and one of 900 stays as it is.
    text->set_scaleX(std::min(1.0, (FlxG::width - 80) / text->width));
    text->set_alignment(objects::Alignment::CENTERED);
    return text;
}

bool anyPad(int button, int state) { return FlxG::gamepads->anyHasState(button, state); }

// A tap that began and ended between two frames isn't.
bool isHeld(int key, int button) {
    // Keyboard and gamepads both count, whichever of them the page binds.
    const auto has = [&](int state) { return FlxG::keys->checkStatus(key, state) || anyPad(button, state); };
    return has(FlxInputState::PRESSED) && !has(FlxInputState::JUST_RELEASED);
}

// Two buttons have a meaning while they're held, so they count when they're let go, all others when they're pressed.
int chosen(int pressed, int released, int cancel, int clear) {
    const auto isSpecial = [&](int code) { return code == cancel || code == clear; };
    // Negative codes mean that there is no key.
    if (pressed >= 0 && !isSpecial(pressed)) return pressed;
    // This NONE is returned for buttons as well, so it has to equal the one of the gamepads.
    return isSpecial(released) ? released : FlxKey::NONE;
}

int chosenButton() {
    // Triggers come before all other buttons, and the left one wins if both go down in the same
    // frame.
    for (const int trigger : {Pad::LEFT_TRIGGER, Pad::RIGHT_TRIGGER})
        if (anyPad(trigger, FlxInputState::JUST_PRESSED)) return trigger;
    for (const auto& pad : FlxG::gamepads->get_active()) {
        const int button = chosen(pad->firstJustPressed(), pad->firstJustReleased(), Pad::B, Pad::BACK);
        if (button != Pad::NONE) return button;
    }
    return Pad::NONE;
}
} // namespace

void KeyBinder::ask(FlxTypedGroup& page, const std::string& name, int pageColor) {
    ground = objects::menus::background("menuDesat", pageColor);
    // A single pixel stretched over the screen. Without updateHitbox it would grow around its
    // middle instead of from the corner.
    bindingBlack = make<FlxSprite>()->makeGraphic(1, 1);
    bindingBlack->scale->set(FlxG::width, FlxG::height);
    bindingBlack->updateHitbox();
    bindingBlack->set_alpha(0);
    FlxTween::tween(bindingBlack, {{"alpha", 0.6}}, 0.35);
    bindingText = line(160, "Rebinding " + name, false);
    bindingText2 = line(340, "Hold ESC to Cancel\nHold Backspace to Delete", true);
    page.add(ground);
    page.add(bindingBlack);
    page.add(bindingText);
    page.add(bindingText2);
    holdingEsc = 0;
    backend::ClientPrefs::toggleVolumeKeys(false); // they can be bound, too
    objects::menus::playSound("scrollMenu");
}

void KeyBinder::listen(double elapsed) {
    constexpr double patience = 0.5;
    const bool cancels = isHeld(FlxKey::ESCAPE, Pad::B), clears = isHeld(FlxKey::BACKSPACE, Pad::BACK);
    // While one of them is held, no other key is looked at. If both are, cancelling wins and the
    // binding stays.
    if (cancels || clears) {
        holdingEsc += elapsed;
        if (holdingEsc <= patience) return;
        if (!cancels) bind(FlxKey::NONE);
        objects::menus::playSound("cancelMenu");
    } else {
        // Let go before the time was up: the count starts over, and the release now makes it the
        // chosen key.
        holdingEsc = 0;
        const int key = bindsGamepad() ? chosenButton()
                                       : chosen(FlxG::keys->firstJustPressed(), FlxG::keys->firstJustReleased(),
                                                FlxKey::ESCAPE, FlxKey::BACKSPACE);
        if (key == FlxKey::NONE) return;
        bind(key);
        objects::menus::playSound("confirmMenu");
    }
    closeBinding();
}

void KeyBinder::stopAsking(FlxTypedGroup& page) {
    for (const Ref<FlxBasic>& part :
         std::initializer_list<Ref<FlxBasic>>{ground, bindingBlack, bindingText, bindingText2}) {
        part->destroy();
        page.remove(part, true);
    }
    // Gives the volume keys back, with bindings that may have just changed.
    backend::ClientPrefs::reloadVolumeKeys();
}

void KeyBinder::fitKeyName(const Ref<Alphabet>& text, double width) {
    // The width depends on the scale, so a text squeezed earlier has to be measured at full size.
    // With a limit of 230, one of 460 gets 0.5.
    text->set_scaleX(1);
    playstationCheck(text);
    text->set_scaleX(std::min(1.0, width / text->width));
}

void KeyBinder::playstationCheck(const Ref<Alphabet>& text) {
    const Ref<FlxGamepad> pad = FlxG::gamepads->get_firstActive();
    if (!bindsGamepad() || !pad || pad->model != FlxGamepadModel::PS4) return;
    if (text->text != "[" && text->text != "]") return;
    // The text is a single character here, so its first letter is all of it.
    const auto letter = text->letters[0];
    letter->set_image("alphabet_playstation");
    letter->updateHitbox();
    // Has to follow updateHitbox, which sets the offset anew.
    letter->offset->set(letter->offset->x + 4, letter->offset->y - 5);
}

} // namespace options
