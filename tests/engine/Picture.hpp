#pragma once

#include "Display.hpp"
#include "engine/objects/FlxSprite.hpp"
#include "engine/screens/FlxGame.hpp"
#include "platform/Gpu.hpp"

#include <doctest/doctest.h>
#include <fmt/format.h>

// As `at` gives them.
inline const std::string black = "000000", red = "FF0000", green = "00FF00", blue = "0000FF", white = "FFFFFF";

// A game of 200 x 100 pixels with an empty screen, drawn for real on a window that nobody sees.
class Drawn {
public:
    Drawn() { game->start(); }
    ~Drawn() {
        game->end();
        FlxG::log = nullptr;
    }

    template <class T> Ref<T> add(const Ref<T>& object) {
        (*FlxG::state)->add(object);
        return object;
    }
    // The colour at that place in the next picture.
    std::string at(int x, int y) {
        game->draw();
        return fmt::format("{:06X}", gpu.read().color(x, y) & 0xFFFFFF);
    }
    int drawCalls() {
        gpu.present();
        game->draw();
        gpu.present();
        return gpu.drawCalls();
    }

    platform::Gpu gpu{display()};
    Ref<FlxGame> game = make<FlxGame>(200, 100, &classOf<FlxState>());
};

// Red, green on top, blue, white below, each a square of that size.
inline Ref<BitmapData> quarters(int side) {
    platform::Picture picture(side * 2, side * 2);
    const uint32_t colors[] = {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0xFFFFFFFF};
    for (int i = 0; i < 4; i++)
        picture.fill(i % 2 * side, i / 2 * side, side, side, platform::Picture::pixelOf(colors[i]));
    return BitmapData::fromPicture(picture);
}
