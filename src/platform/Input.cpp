/*
 * Translates SDL events into the game's own, one at a time, and gives nothing for those that the
 * game needn't hear of. Three things are remembered between calls: the open pads by their SDL id,
 * how many keys of each code are down, and how long the latest key was on its way. That delay
 * comes from a raw window system message and goes to the next key event, so events must be passed
 * on in the order in which they arrive.
 */
#include "platform/Input.hpp"

#include "platform/Codes.hpp"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include <SDL_syswm.h> // last, for it defines the most common words

namespace platform {

using Kind = InputEvent::Kind;

// 0 means that the key has no code; both callers test for that.
static int keyCode(SDL_Keycode key) {
    static const std::unordered_map<SDL_Keycode, int> codes{
#define KEY(name, code, key) {key, code},
        FOR_EACH_KEY(KEY)
#undef KEY
        // The right one of a pair, and signs that other keyboards have a key for.
        {SDLK_RSHIFT, 16},
        {SDLK_RCTRL, 17},
        {SDLK_RALT, 18},
        {SDLK_KP_ENTER, 13},
        {SDLK_PLUS, 187},
    };
    const auto found = codes.find(key);
    return found == codes.end() ? 0 : found->second;
}

// By what the key types, else by its place on the keyboard: so letters and digits work in every alphabet.
static int keyCode(const SDL_Keysym& key) {
    // Built once, at the first call. SDL numbers the places of 1 to 9 in a row with 0 after 9,
    // unlike the characters, so 0 stands among the signs.
    static const std::unordered_map<SDL_Scancode, SDL_Keycode> places = [] {
        std::unordered_map<SDL_Scancode, SDL_Keycode> keys;
        for (int i = 0; i < 26; ++i) keys[SDL_Scancode(SDL_SCANCODE_A + i)] = SDLK_a + i;
        for (int i = 0; i < 9; ++i) keys[SDL_Scancode(SDL_SCANCODE_1 + i)] = SDLK_1 + i;
        const std::pair<SDL_Scancode, SDL_Keycode> signs[] = {
            {SDL_SCANCODE_0, SDLK_0},
            {SDL_SCANCODE_MINUS, SDLK_MINUS},
            {SDL_SCANCODE_EQUALS, SDLK_EQUALS},
            {SDL_SCANCODE_LEFTBRACKET, SDLK_LEFTBRACKET},
            {SDL_SCANCODE_RIGHTBRACKET, SDLK_RIGHTBRACKET},
            {SDL_SCANCODE_BACKSLASH, SDLK_BACKSLASH},
            {SDL_SCANCODE_SEMICOLON, SDLK_SEMICOLON},
            {SDL_SCANCODE_APOSTROPHE, SDLK_QUOTE},
            {SDL_SCANCODE_GRAVE, SDLK_BACKQUOTE},
            {SDL_SCANCODE_COMMA, SDLK_COMMA},
            {SDL_SCANCODE_PERIOD, SDLK_PERIOD},
            {SDL_SCANCODE_SLASH, SDLK_SLASH},
        };
        keys.insert(std::begin(signs), std::end(signs));
        return keys;
    }();
    // A Cyrillic letter that isn't in the table falls through to the key's place and gets the code
    // of the Latin letter there. A Latin letter on a rearranged keyboard is found at once and
    // keeps the code of what it types.
    if (const int code = keyCode(key.sym)) return code;
    const auto place = places.find(key.scancode);
    return place == places.end() ? 0 : keyCode(place->second);
}

static int padCode(uint8_t button) {
    static const std::unordered_map<int, int> codes{
#define BUTTON(name, code, button) {button, code},
        FOR_EACH_PAD_BUTTON(BUTTON)
#undef BUTTON
    };
    const auto found = codes.find(button);
    // Unknown buttons give -1 here, not 0 as with keys, and padButton in translate() drops them.
    return found == codes.end() ? -1 : found->second;
}

Input::Input() {
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0"); // by place, not by what is printed on them
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);                  // without pads the game is played all the same
}

Input::~Input() {
    // The controllers must be closed while their subsystem still runs.
    for (const auto& [id, pad] : pads) SDL_GameControllerClose(pad.controller);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

// In window pixels, which may be smaller than the units that the desktop counts in.
static InputEvent pointer(Kind kind, int x, int y, uint32_t windowId, int code = 0) {
    // With these ones, a position stays as it is when its window no longer exists. Otherwise it is
    // scaled: in a window 800 units and 1600 pixels wide, x 100 becomes 200. The max below keeps a
    // width or height of 0 from dividing.
    int width = 1, height = 1, pixelWidth = 1, pixelHeight = 1;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) {
        SDL_GetWindowSize(window, &width, &height);
        SDL_GL_GetDrawableSize(window, &pixelWidth, &pixelHeight);
    }
    return {.kind = kind,
            .code = code,
            .x = double(x) * pixelWidth / std::max(width, 1),
            .y = double(y) * pixelHeight / std::max(height, 1)};
}

std::optional<InputEvent> Input::translate(const SDL_Event& event) {
    const auto button = [&](Kind kind) -> std::optional<InputEvent> {
        const SDL_MouseButtonEvent& press = event.button;
        // SDL counts left, middle and right as 1, 2 and 3, which become 0, 1 and 2. Further
        // buttons, such as those at the side, are dropped.
        if (press.button < SDL_BUTTON_LEFT || press.button > SDL_BUTTON_RIGHT) return {};
        return pointer(kind, press.x, press.y, press.windowID, press.button - SDL_BUTTON_LEFT);
    };
    const auto padButton = [&](Kind kind) -> std::optional<InputEvent> {
        const auto pad = pads.find(event.cbutton.which);
        const int code = padCode(event.cbutton.button);
        // Pads that were never opened, or are already removed, have no number to report.
        if (pad == pads.end() || code < 0) return {};
        return InputEvent{.kind = kind, .code = code, .pad = pad->second.number};
    };
    switch (event.type) {
    case SDL_SYSWMEVENT:
        readTime(*event.syswm.msg);
        return {};
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return key(event.key);
    case SDL_TEXTINPUT:
        return InputEvent{.kind = Kind::Text, .text = event.text.text};
    case SDL_MOUSEMOTION:
        return pointer(Kind::PointerMove, event.motion.x, event.motion.y, event.motion.windowID);
    case SDL_MOUSEBUTTONDOWN:
        return button(Kind::PointerDown);
    case SDL_MOUSEBUTTONUP:
        return button(Kind::PointerUp);
    case SDL_MOUSEWHEEL:
        // SDL gives opposite signs when the system's scrolling is flipped; turning them back keeps
        // up positive.
        return InputEvent{.kind = Kind::Wheel,
                          .y =
                              double(event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -event.wheel.y : event.wheel.y)};
    case SDL_CONTROLLERDEVICEADDED:
        // Here `which` is the index of a device, but at removal it is the instance id, the key of
        // `pads`.
        return addPad(event.cdevice.which);
    case SDL_CONTROLLERDEVICEREMOVED:
        return removePad(event.cdevice.which);
    case SDL_CONTROLLERBUTTONDOWN:
        return padButton(Kind::PadDown);
    case SDL_CONTROLLERBUTTONUP:
        return padButton(Kind::PadUp);
    case SDL_CONTROLLERAXISMOTION:
        return axis(event.caxis);
    default:
        return {};
    }
}

void Input::hearText(bool wanted) {
    // Does nothing when the state is already right, so it may be called again and again.
    if (wanted == bool(SDL_IsTextInputActive())) return;
    wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

// The window system's clock has a start of its own. The key that came fastest tells the difference.
void Input::readTime(const SDL_SysWMmsg& message) {
#ifdef SDL_VIDEO_DRIVER_X11
    if (message.subsystem != SDL_SYSWM_X11) return;
    const XEvent& event = message.msg.x11.event;
    if (event.type != KeyPress && event.type != KeyRelease) return;
    // Both are milliseconds in 32 bits, and unsigned subtraction stays right when either clock
    // wraps around.
    const uint32_t difference = SDL_GetTicks() - uint32_t(event.xkey.time);
    // The smallest difference so far counts as no delay. Differences of 5000, 5003, 4998 and 5008
    // give waits of 0, 0.003, 0 and 0.010 seconds. The signed comparison still finds the smaller
    // one across a wrap.
    if (!clockDifference || int32_t(difference - *clockDifference) < 0) clockDifference = difference;
    waited = (difference - *clockDifference) / 1000.0;
#endif
}

// Both keys of a pair are one to the game: down with the first, up with the last.
std::optional<InputEvent> Input::key(const SDL_KeyboardEvent& event) {
    const int code = keyCode(event.keysym);
    // Taken before any return, so that the delay of a key without a code can't stick to a later
    // one.
    const double late = std::exchange(waited, 0);
    if (!code) return {};
    // Repeats pass by the count below; otherwise a key that was held for long would need as many
    // releases.
    if (event.repeat) return InputEvent{.kind = Kind::KeyDown, .code = code, .repeated = true};
    int& count = held[code];
    if (event.type == SDL_KEYDOWN) {
        // With both shift keys, the first press counts to 1 and is reported, the second counts to
        // 2 and is not. The first release goes back to 1 in silence, and the last reaches 0 and
        // sends KeyUp.
        if (count++) return {};
        return InputEvent{.kind = Kind::KeyDown, .code = code, .waited = late};
    }
    // A release whose press was never seen is dropped, so the count can't go below 0.
    if (count == 0 || --count) return {};
    return InputEvent{.kind = Kind::KeyUp, .code = code, .waited = late};
}

std::optional<InputEvent> Input::addPad(int index) {
    SDL_GameController* controller = SDL_GameControllerOpen(index);
    if (!controller) return {};
    const SDL_JoystickID id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller));
    // Opening a controller that is already open only adds a reference, so this close gives that
    // one back and the pad stays usable.
    if (pads.contains(id)) {
        SDL_GameControllerClose(controller);
        return {};
    }
    // Fills gaps first: with 0 and 2 in use, the new pad becomes 1, and the others keep their
    // numbers.
    int number = 0;
    while (std::ranges::any_of(pads, [&](const auto& pad) { return pad.second.number == number; })) ++number;
    pads[id] = {controller, number};
    static const std::unordered_map<int, const char*> models{
        {SDL_CONTROLLER_TYPE_PS3, "PS4"},        {SDL_CONTROLLER_TYPE_PS4, "PS4"},
        {SDL_CONTROLLER_TYPE_PS5, "PS4"},        {SDL_CONTROLLER_TYPE_XBOX360, "XINPUT"},
        {SDL_CONTROLLER_TYPE_XBOXONE, "XINPUT"},
    };
    // A type that isn't in the table is still added, with an empty text.
    const auto model = models.find(SDL_GameControllerGetType(controller));
    return InputEvent{.kind = Kind::PadAdded, .pad = number, .text = model == models.end() ? "" : model->second};
}

std::optional<InputEvent> Input::removePad(SDL_JoystickID id) {
    const auto found = pads.find(id);
    if (found == pads.end()) return {};
    // A copy, since erasing destroys the entry while its controller and number are still needed.
    const Pad pad = found->second;
    pads.erase(found);
    SDL_GameControllerClose(pad.controller);
    return InputEvent{.kind = Kind::PadRemoved, .pad = pad.number};
}

// Sticks come one axis at a time; the event has both.
std::optional<InputEvent> Input::axis(const SDL_ControllerAxisEvent& event) {
    const auto pad = pads.find(event.which);
    if (pad == pads.end()) return {};
    // Asks the controller instead of the event, which only carries the axis that moved, so that
    // both halves of a stick are current.
    const auto value = [&](int axis) {
        const int reading = SDL_GameControllerGetAxis(pad->second.controller, SDL_GameControllerAxis(axis));
        // Readings go from -32768 to 32767, so the lowest one would come out slightly below -1.
        return std::max(reading / 32767.0, -1.0);
    };
    InputEvent moved{.kind = Kind::PadAxis, .pad = pad->second.number};
    switch (event.axis) {
    case SDL_CONTROLLER_AXIS_LEFTX:
    case SDL_CONTROLLER_AXIS_LEFTY:
        moved.code = 19;
        moved.x = value(SDL_CONTROLLER_AXIS_LEFTX);
        moved.y = value(SDL_CONTROLLER_AXIS_LEFTY);
        return moved;
    case SDL_CONTROLLER_AXIS_RIGHTX:
    case SDL_CONTROLLER_AXIS_RIGHTY:
        moved.code = 20;
        moved.x = value(SDL_CONTROLLER_AXIS_RIGHTX);
        moved.y = value(SDL_CONTROLLER_AXIS_RIGHTY);
        return moved;
    case SDL_CONTROLLER_AXIS_TRIGGERLEFT:
    case SDL_CONTROLLER_AXIS_TRIGGERRIGHT:
        // A trigger has a single axis: its value goes into x, and y stays 0.
        moved.code = event.axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT ? 17 : 18;
        moved.x = value(event.axis);
        return moved;
    default:
        return {};
    }
}

} // namespace platform
