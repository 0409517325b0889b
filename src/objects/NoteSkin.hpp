#pragma once

#include "engine/pictures/FlxFrame.hpp"

namespace objects {

// Finds the pictures of notes and receptors in the style of the stage. A song has notes by the ten thousand, so what
// was found stays known for as long as the screen is there.
class NoteSkin {
public:
    // The skin with the postfix, else without it, else the default skin, else nothing. On pixel stages held notes have
    // sheets of their own.
    static Ref<FlxFramesCollection> find(const std::string& skin, const std::string& postfix = "", bool held = false);
    static bool exists(const std::string& skin);
    // How the files of a chosen skin end: "-my_skin" for "My Skin", nothing for the usual one.
    static std::string postfixOf(const std::string& chosen, const std::string& usual);

    // Gives a palette, or a sprite's view of one, the colours that the player chose for a lane.
    static void paint(auto& palette, int lane) {
        const List<int> colors = colorsOf(lane);
        if (!colors) return;
        palette.set_r(colors[0]);
        palette.set_g(colors[1]);
        palette.set_b(colors[2]);
    }

private:
    static List<int> colorsOf(int lane); // no list for a lane that has none
};

} // namespace objects
