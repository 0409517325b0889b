/*
 * Draws a button whose look follows its focus and which calls onClick when pressed. update() takes
 * the focus from the pointer unless ignoreCheck is set or a controller is in use, and
 * set_onFocus() passes a change on to setButtonVisibility(), which does the colouring. Switching
 * the button on or off renews the look without focus and makes the next update() skip clicks.
 */
#include "states/MenuButton.hpp"

#include "backend/Controls.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxSpriteUtil.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Menus.hpp"

namespace states {

namespace menus = objects::menus;
using objects::Alphabet;

MenuButton::MenuButton() = default;
MenuButton::~MenuButton() = default;

// A label takes precedence over an image, and with neither the button is a bare background. The
// look is applied last, when the parts it colours exist.
void MenuButton::construct(double atX, double atY, int width, int height, const Maybe<std::string>& label,
                           const Ref<FlxGraphic>& image, const Function& click, int frameWidth, int frameHeight) {
    FlxSpriteGroup::construct(atX, atY);
    // The graphic is asked for as unique because the rounded shape is drawn into it; a shared one
    // would carry that drawing to others of its size. The shape is white so that set_color() can
    // tint it.
    bg = make<FlxSprite>()->makeGraphic(width, height, FlxColor::TRANSPARENT, true);
    FlxSpriteUtil::drawRoundRect(bg, 0, 0, width, height, 15, 15, FlxColor::WHITE);
    bg->set_color(FlxColor::BLACK);
    add(bg);

    if (label) {
        textOn = addLabel(*label, false, 0.6, 30);
        textOff = addLabel(*label, true, 0.52, 0);
    } else if (image) {
        icon = make<FlxSprite>();
        // One positive frame size is enough to cut the image into frames; otherwise it is loaded
        // whole.
        icon->loadGraphic(image, frameWidth > 0 || frameHeight > 0, frameWidth, frameHeight);
        centerOnBg(icon);
        add(icon);
    }
    onClick = click;
    setButtonVisibility(false);
}

Ref<Alphabet> MenuButton::addLabel(const std::string& label, bool bold, double scale, double lift) {
    // Scale and text must be set before centring, which goes by the finished width and height.
    const auto text = make<Alphabet>(0, 0, "", bold);
    text->setScale(scale);
    text->set_text(label);
    centerOnBg(text);
    text->set_y(text->y - lift);
    add(text);
    return text;
}

// The callbacks may hold on to the screen that owns the button, so they are let go here.
void MenuButton::destroy() {
    FlxSpriteGroup::destroy();
    onClick = focusChangeCallback = nullptr;
}

// Before the sprite joins the button, which then puts it into its place.
void MenuButton::centerOnBg(const Ref<FlxSprite>& sprite) const {
    sprite->setPosition((bg->width - sprite->get_width()) / 2, (bg->height - sprite->get_height()) / 2);
}

void MenuButton::setButtonVisibility(bool focused) {
    const int back = focused ? FlxColor::WHITE : FlxColor::BLACK, front = focused ? FlxColor::BLACK : FlxColor::WHITE;
    const double strength = focused ? 1 : menus::unchosen;
    // A group's alpha multiplies into its parts, so it goes back to 1 before they get their own
    // values. A disabled button is dimmed at the end instead: its background comes to 0.6 * 0.4 =
    // 0.24.
    set_alpha(1);
    bg->set_color(back);
    bg->set_alpha(focused ? 0.8 : 0.6);
    if (textOn && textOff) {
        textOn->set_alpha(strength);
        textOff->set_alpha(strength);
        textOn->visible = focused;
        textOff->visible = !focused;
    } else if (icon) {
        icon->set_alpha(strength);
        icon->set_color(front);
    }
    if (!enabled) set_alpha(0.4);
    if (focusChangeCallback) focusChangeCallback(focused);
}

// The value is stored even while the button is disabled, but the look changes just when the value
// does and the button is enabled.
bool MenuButton::set_onFocus(bool value) {
    const bool before = onFocus;
    onFocus = value;
    if (value != before && enabled) setButtonVisibility(value);
    return value;
}

// Renews the look even when the value is the same as before. Switching on also asks update() to
// look where the pointer is, as it may already rest on the button.
bool MenuButton::set_enabled(bool value) {
    enabled = value;
    setButtonVisibility(false);
    _needACheck = value;
    return value;
}

void MenuButton::update(double elapsed) {
    const Ref<MenuButton> self(this); // a click may end the screen
    FlxSpriteGroup::update(elapsed);
    if (!enabled) return void(set_onFocus(false));

    const auto& mouse = FlxG::mouse;
    const bool byPointer = !backend::Controls::instance->controllerMode;
    const bool points = mouse->get_moved() || mouse->get_justPressed(); // one that rests may have lost it to a key
    if (!ignoreCheck && byPointer && points && mouse->visible) set_onFocus(mouse->overlaps(this));
    // The request is used up here. In that frame the look is taken from the pointer's place and no
    // click is passed on, so the press that enabled the button can't trigger it too.
    if (!std::exchange(_needACheck, false)) {
        if (onFocus && onClick && mouse->get_justPressed()) onClick();
    } else if (byPointer && !ignoreCheck) setButtonVisibility(mouse->overlaps(this));
}

} // namespace states

CLASS(states::MenuButton, "states.MenuButton", FlxSpriteGroup) {
    MEMBERS(bg, textOn, textOff, icon, onClick, enabled, focusChangeCallback, onFocus, ignoreCheck, _needACheck,
            centerOnBg, setButtonVisibility);
}
