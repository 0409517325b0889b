/*
 * Turns key codes and gamepad button ids into labels short enough for a menu. Both methods look in
 * a fixed table first or after a check for digits, and fall back on the engine's own name, which
 * `plainName` makes readable. Button labels also depend on the active gamepad, so the same id can
 * give another text once another pad is in use.
 */
#include "backend/InputFormatter.hpp"

#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"

#include <map>

namespace backend {

namespace {
// SCROLL_LOCK becomes "Scroll Lock".
std::string plainName(const Maybe<std::string>& name) {
    // The engine has no name for this code; it reads the same as an unbound key.
    if (!name) return "---";
    std::string label;
    // Two underscores in a row give an empty word. The `min` keeps `substr` from starting beyond
    // its end, which would throw.
    for (const std::string_view word : split(*name, "_"))
        label += (label.empty() ? "" : " ") + toUpper(word.substr(0, 1)) +
                 toLower(word.substr(std::min<size_t>(1, word.size())));
    return label;
}

// One button's labels by pad family; `other` serves every model that is neither PS4 nor XInput.
struct ButtonLabels {
    const char *ps4, *xinput, *other;
};
} // namespace

std::string InputFormatter::getKeyName(int key) {
    // Built at the first call and kept. Codes that are absent here, and are no digits, get their
    // label from `plainName`.
    static const std::map<int, const char*> labels = {
        {FlxKey::NONE, "---"},
        {FlxKey::BACKSPACE, "BckSpc"},
        {FlxKey::CONTROL, "Ctrl"},
        {FlxKey::ALT, "Alt"},
        {FlxKey::CAPSLOCK, "Caps"},
        {FlxKey::PAGEUP, "PgUp"},
        {FlxKey::PAGEDOWN, "PgDown"},
        {FlxKey::NUMPADMULTIPLY, "#*"},
        {FlxKey::NUMPADPLUS, "#+"},
        {FlxKey::NUMPADMINUS, "#-"},
        {FlxKey::NUMPADPERIOD, "#."},
        {FlxKey::SEMICOLON, ";"},
        {FlxKey::COMMA, ","},
        {FlxKey::PERIOD, "."},
        {FlxKey::GRAVEACCENT, "`"},
        {FlxKey::LBRACKET, "["},
        {FlxKey::RBRACKET, "]"},
        {FlxKey::QUOTE, "'"},
        {FlxKey::PRINTSCREEN, "PrtScrn"},
    };
    // Relies on the ten digit codes being consecutive: `ZERO` + 7 gives "7". The numpad range
    // below works the same way and gives "#7", so that the two sevens can be told apart.
    if (key >= FlxKey::ZERO && key <= FlxKey::NINE) return std::to_string(key - FlxKey::ZERO);
    if (key >= FlxKey::NUMPADZERO && key <= FlxKey::NUMPADNINE) return "#" + std::to_string(key - FlxKey::NUMPADZERO);
    const auto label = labels.find(key);
    return label == labels.end() ? plainName(FlxKey::toString(key)) : label->second;
}

std::string InputFormatter::getGamepadName(int button) {
    using Pad = FlxGamepadInputID;
    // Each trigger is listed under two ids, as a button and as a trigger, with the same labels, so
    // a binding reads alike whichever one was recorded.
    static const std::map<int, ButtonLabels> labels = {
        {Pad::NONE, {"---", "---", "---"}},
        {Pad::A, {"X", "A", "Action Down"}},
        {Pad::B, {"O", "B", "Action Right"}},
        {Pad::X, {"[", "X", "Action Left"}},
        {Pad::Y, {"]", "Y", "Action Up"}},
        {Pad::LEFT_SHOULDER, {"L1", "LB", "L. Bumper"}},
        {Pad::RIGHT_SHOULDER, {"R1", "RB", "R. Bumper"}},
        {Pad::BACK, {"Share", "Back", "Select"}},
        {Pad::START, {"Options", "Start", "Start"}},
        {Pad::LEFT_STICK_CLICK, {"L3", "LS", "Analog Click"}},
        {Pad::RIGHT_STICK_CLICK, {"R3", "RS", "C. Click"}},
        {Pad::DPAD_UP, {"D. Up", "D. Up", "D. Up"}},
        {Pad::DPAD_DOWN, {"D. Down", "D. Down", "D. Down"}},
        {Pad::DPAD_LEFT, {"D. Left", "D. Left", "D. Left"}},
        {Pad::DPAD_RIGHT, {"D. Right", "D. Right", "D. Right"}},
        {Pad::LEFT_TRIGGER_BUTTON, {"L2", "LT", "L. Trigger"}},
        {Pad::LEFT_TRIGGER, {"L2", "LT", "L. Trigger"}},
        {Pad::RIGHT_TRIGGER_BUTTON, {"R2", "RT", "R. Trigger"}},
        {Pad::RIGHT_TRIGGER, {"R2", "RT", "R. Trigger"}},
        {Pad::LEFT_STICK_DIGITAL_UP, {"Up", "Up", "Up"}},
        {Pad::LEFT_STICK_DIGITAL_RIGHT, {"Right", "Right", "Right"}},
        {Pad::LEFT_STICK_DIGITAL_DOWN, {"Down", "Down", "Down"}},
        {Pad::LEFT_STICK_DIGITAL_LEFT, {"Left", "Left", "Left"}},
        {Pad::RIGHT_STICK_DIGITAL_UP, {"C. Up", "C. Up", "C. Up"}},
        {Pad::RIGHT_STICK_DIGITAL_RIGHT, {"C. Right", "C. Right", "C. Right"}},
        {Pad::RIGHT_STICK_DIGITAL_DOWN, {"C. Down", "C. Down", "C. Down"}},
        {Pad::RIGHT_STICK_DIGITAL_LEFT, {"C. Left", "C. Left", "C. Left"}},
    };
    const auto label = labels.find(button);
    // Buttons outside the table read the same on every pad, so the model isn't needed for them.
    if (label == labels.end()) return plainName(Pad::toString(button));
    // Looked up at each call and not kept: text already on screen has to be asked for again after
    // a change of pad.
    const Ref<FlxGamepad> pad = FlxG::gamepads->get_firstActive();
    // Without an active pad the general labels apply.
    const FlxGamepadModel model = pad ? pad->model : FlxGamepadModel::UNKNOWN;
    // For `Pad::A` this gives "X" on a PS4 pad, "A" on an XInput pad and "Action Down" otherwise.
    return model == FlxGamepadModel::PS4      ? label->second.ps4
           : model == FlxGamepadModel::XINPUT ? label->second.xinput
                                              : label->second.other;
}

} // namespace backend

CLASS(backend::InputFormatter, "backend.InputFormatter") { STATICS(getKeyName, getGamepadName); }
