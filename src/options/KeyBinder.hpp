#pragma once

#include "engine/objects/FlxGroup.hpp"

class FlxSprite;

namespace objects {
class Alphabet;
}

namespace options {

// What pages that bind keys have in common: the question that lies over the page, and the player's answer to it.
class KeyBinder {
public:
    Ref<FlxSprite> bindingBlack;
    Ref<objects::Alphabet> bindingText, bindingText2;
    double holdingEsc = 0; // seconds that the key to cancel or to delete has been held

    virtual void closeBinding() = 0;
    // Draws the square and the triangle of a PS4 pad, which the game's font doesn't have.
    void playstationCheck(const Ref<objects::Alphabet>& text);

protected:
    ~KeyBinder() = default;
    virtual bool bindsGamepad() const = 0;
    virtual void bind(int key) = 0; // or button; NONE deletes

    void ask(FlxTypedGroup& page, const std::string& name, int pageColor);
    void listen(double elapsed);
    void stopAsking(FlxTypedGroup& page);
    void fitKeyName(const Ref<objects::Alphabet>& text, double width);

private:
    Ref<FlxSprite> ground; // hides the page, whose letters would show between those of the question
};

} // namespace options
