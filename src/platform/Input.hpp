#pragma once

#include <SDL.h>
#include <map>
#include <optional>
#include <string>

namespace platform {

// Something the player did, in the game's own codes. Tests and the robot make them up.
struct InputEvent {
    enum class Kind {
        KeyDown,     // code; again and again with `repeated` while it is held
        KeyUp,       // code
        Text,        // text, as typed
        PointerMove, // x and y in window pixels
        PointerDown, // code 0, 1 or 2 for the left, the middle and the right button
        PointerUp,
        Wheel,      // y, up is positive
        PadAdded,   // pad; text says what it is: "PS4", "XINPUT" or nothing
        PadRemoved, // pad
        PadDown,    // pad, code
        PadUp,
        PadAxis, // pad, code of a stick with x and y from -1 to 1 (right and down), or of a trigger with x from 0 to 1
    };
    Kind kind;
    int code = 0;
    double x = 0, y = 0;
    int pad = 0;
    std::string text = {};
    bool repeated = false;
    double waited = 0; // seconds since the player did it, where the window system tells
};

// Turns the window's events into those above. Looks after the pads that are plugged in.
class Input {
public:
    Input();
    ~Input();
    Input(const Input&) = delete;
    Input& operator=(const Input&) = delete;

    std::optional<InputEvent> translate(const SDL_Event& event);
    static void showPointer(bool visible) { SDL_ShowCursor(visible ? SDL_ENABLE : SDL_DISABLE); }
    // Text only comes while somebody wants it: an input method would keep the keys for itself.
    static void hearText(bool wanted);

private:
    void readTime(const SDL_SysWMmsg& message);
    std::optional<InputEvent> key(const SDL_KeyboardEvent& event);
    std::optional<InputEvent> addPad(int index);
    std::optional<InputEvent> removePad(SDL_JoystickID id);
    std::optional<InputEvent> axis(const SDL_ControllerAxisEvent& event);

    struct Pad {
        SDL_GameController* controller;
        int number; // the lowest one that was free
    };
    std::map<SDL_JoystickID, Pad> pads;
    std::map<int, int> held; // how many keys of one code are down
    double waited = 0;       // of the key that comes next
    std::optional<uint32_t> clockDifference;
};

} // namespace platform
