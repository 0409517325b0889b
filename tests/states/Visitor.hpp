/*
 * Plays the game from a test: key, gamepad and mouse events go in, then mixer and game are stepped
 * in sixtieths of a second so that the events take effect. The input helpers let a frame run after
 * each change, so the game sees a key go down and come up in different frames. The running game is
 * global, reached through FlxG, so a helper acts on whatever state is current.
 */
#pragma once

#include "backend/Controls.hpp"
#include "backend/Player.hpp"
#include "core/Json.hpp"
#include "platform/Mixer.hpp"
#include "states/FlashingState.hpp"
#include "states/MainMenuState.hpp"
#include "states/PlayState.hpp"
#include "states/StoryMenuState.hpp"
#include "states/TitleState.hpp"

#include <doctest/doctest.h>
#include <sstream>

// A player who walks through the menus.
class Visitor : public Player {
public:
    Visitor(std::initializer_list<std::pair<const char*, const char*>> contents = {})
        : Player(contents) {
        openSave();
        backend::Controls::instance = make<backend::Controls>();
        FlxG::game->take({.kind = platform::InputEvent::Kind::PadAdded});
    }

    template <class T> Ref<T> enter() {
        // The switch gets 30 frames to take place before the current state is read back as T.
        FlxG::switchState(make<T>());
        pass(0.5);
        return now<T>();
    }
    template <class T> Ref<T> now() { return (*FlxG::state).template as<T>(); }
    std::string screen() { return FlxG::state->type().name; }

    void pass(double seconds) {
        // A part of a frame counts as a whole one: pass(0.51) runs 31 frames, pass(0) none.
        for (int frame = 0; frame < seconds * 60; ++frame) {
            platform::mixer().advance(1 / 60.0);
            FlxG::game->step(1 / 60.0);
        }
    }
    // All of them in the same frame.
    void press(std::initializer_list<int> keys) {
        for (const int code : keys) key(code);
        pass(1 / 60.0);
        for (const int code : keys) key(code, false);
        pass(1 / 60.0);
    }
    void tap(int button) {
        pad(button);
        pass(1 / 60.0);
        pad(button, false);
        pass(1 / 60.0);
    }
    void point(double x, double y) {
        FlxG::game->take({.kind = platform::InputEvent::Kind::PointerMove, .x = x, .y = y});
        pass(1 / 60.0);
    }
    // The mouse's, wherever it points.
    void button(bool down) {
        using enum platform::InputEvent::Kind;
        // The event carries the pointer's present place, so pressing does not move it.
        FlxG::game->take(
            {.kind = down ? PointerDown : PointerUp, .x = FlxG::mouse->screenX, .y = FlxG::mouse->screenY});
        pass(1 / 60.0);
    }
    void clickAt(double x, double y) {
        point(x, y);
        button(true);
        button(false);
    }
    // Names of keys, one after the other; behind an @ those of gamepad buttons. One with a number is held for so many
    // seconds.
    void type(const std::string& words) {
        std::istringstream in(words);
        for (std::string word; in >> word;) {
            // "@A=0.5" holds the gamepad button A for 30 frames and then lets a frame go by
            // released. Without a number, find gives npos, substr takes the whole word, and the
            // key is held for a single frame. Something other than a number behind the = makes
            // stod throw.
            const size_t at = word.find('=');
            const std::string name = word.substr(0, at);
            const bool isPad = name.starts_with('@');
            const int code = isPad ? FlxGamepadInputID::fromString(name.substr(1)) : FlxKey::fromString(name);
            isPad ? pad(code) : key(code);
            pass(at == word.npos ? 1 / 60.0 : std::stod(word.substr(at + 1)));
            isPad ? pad(code, false) : key(code, false);
            pass(1 / 60.0);
        }
    }
};
