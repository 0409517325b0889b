#pragma once

#include "engine/ui/FlxUIInputText.hpp"
#include "states/Visitor.hpp"
#include "substates/Prompt.hpp"

// Somebody who works with forms.
class Editor : public Visitor {
public:
    using Kind = platform::InputEvent::Kind;
    using Visitor::Visitor;
    void click(const Ref<FlxObject>& widget) {
        const double x = widget->x + 5, y = widget->y + 8;
        for (const auto kind : {Kind::PointerMove, Kind::PointerDown, Kind::PointerUp})
            FlxG::game->take({.kind = kind, .x = x, .y = y});
        pass(1 / 60.0);
    }
    // As a keyboard does: key down, letter, key up.
    void type(std::string_view text) {
        for (const char letter : text) {
            const int code = FlxKey::fromString(letter == ' ' ? "SPACE" : std::string(1, letter));
            if (code >= 0) key(code);
            FlxG::game->take({.kind = Kind::Text, .text = std::string(1, letter)});
            if (code >= 0) key(code, false);
        }
        pass(1 / 60.0);
    }
    void retype(const Ref<FlxUIInputText>& field, std::string_view text) {
        click(field);
        press({FlxKey::CONTROL, FlxKey::A});
        type(text);
    }
    // What `act` logs when its file dialog is answered with this path, or cancelled.
    template <class Act> std::string answer(const std::string& path, Act act) {
        log().clear();
        machine->answers = {path.empty() ? "" : (std::filesystem::current_path() / path).string()};
        act();
        pass(1 / 60.0);
        std::string all;
        for (const std::string& line : log()) all += line.substr(line.find(": ") + 2) + "|";
        return all;
    }
    // When an editor asks about what isn't saved.
    void agree() {
        const auto prompt = (*FlxG::state->subState).as<substates::Prompt>();
        REQUIRE(prompt);
        click(prompt->buttonAccept);
        pass(1 / 60.0);
    }
    void goOnWithoutSaving() {
        press({FlxKey::ESCAPE});
        agree();
        pass(2);
    }
    // Past the wipe that a screen begins with.
    template <class T> Ref<T> open() {
        const auto screen = enter<T>();
        pass(1);
        return screen;
    }
};
