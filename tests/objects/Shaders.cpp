/*
 * Checks the colour shaders by drawing a small picture with red, green, blue and white quarters
 * and reading single pixels back. A sprite holds only the shader, while palettes and swaps write
 * their values into it, so a change shows in the next pixel read without touching the sprite
 * again. Palettes can be shared between sprites, which is why one test compares shaders instead of
 * pixels.
 */
#include "engine/Picture.hpp"

#include "objects/PixelSplashShader.hpp"
#include "shaders/ColorSwap.hpp"

#include <doctest/doctest.h>

using shaders::ColorSwap;
using shaders::RGBPalette;
using shaders::RGBShaderReference;

TEST_CASE_FIXTURE(Drawn, "A palette replaces the masks red, green and blue") {
    const auto sprite = add(make<FlxSprite>(0, 0, quarters(10)));
    const auto palette = make<RGBPalette>();
    const auto colors = [&] { return at(5, 5) + " " + at(15, 5) + " " + at(5, 15) + " " + at(15, 15); };
    sprite->shader = palette->shader;
    CHECK(colors() == "FF0000 00FF00 0000FF FFFFFF");
    palette->set_r(int(0xFF102030));
    // The alpha of a palette colour is ignored. White is the sum of all three replacements, which
    // is cut off at FFFFFF.
    palette->set_g(int(0x00FFFFFF));
    palette->set_b(int(0xFF000080));
    CHECK(colors() == "102030 FFFFFF 000080 FFFFFF");
    palette->set_mult(0.5);
    // Half the palette's 80 and half the original FF give C0 in the blue quarter.
    CHECK(at(5, 15) == "0000C0");
    // Below 0 the strength is clamped, and 0 shows the original colours.
    palette->set_mult(-3);
    CHECK(palette->mult == 0);
    CHECK(colors() == "FF0000 00FF00 0000FF FFFFFF");
}

TEST_CASE("Sprites share a palette until one of them changes") {
    const auto shared = make<RGBPalette>();
    const auto first = make<FlxSprite>(), second = make<FlxSprite>();
    const auto view = make<RGBShaderReference>(first, shared), other = make<RGBShaderReference>(second, shared);
    // Setting the value it already has is no change, so both sprites keep the shared shader.
    view->set_r(shared->r);
    CHECK(first->shader == second->shader);
    // The first real change gives this sprite a palette of its own. It starts as a copy, so blue
    // stays as it was, and the green set next goes to the same copy.
    view->set_r(5);
    view->set_g(6);
    CHECK(first->shader != second->shader);
    CHECK(second->shader == shared->shader);
    CHECK(*shared->r == int(0xFFFF0000));
    CHECK(*view->parent->g == 6);
    CHECK(*view->parent->b == *shared->b);
    view->set_enabled(false);
    CHECK(!first->shader);
    view->set_enabled(true);
    CHECK(first->shader == view->parent->shader);
    // With allowNew off no copy is made, and the change reaches the shared palette itself.
    other->allowNew = false;
    other->set_mult(0.5);
    CHECK(shared->mult == 0.5);
}

TEST_CASE_FIXTURE(Drawn, "A splash shows its palette, or its own colours") {
    const auto sprite = add(make<FlxSprite>(0, 0, quarters(10)));
    const auto splash = make<objects::PixelSplashShaderRef>();
    const auto palette = make<RGBPalette>();
    sprite->shader = splash->shader;
    palette->set_r(int(0xFF102030));
    splash->copyValues(palette);
    CHECK(at(5, 5) == "102030");
    splash->copyValues(nullptr);
    CHECK(at(5, 5) == "FF0000");
    // One block of 20 by 20 covers the whole picture and takes its colour from its first corner,
    // so even the white quarter turns red.
    splash->shader->parameter("uBlocksize")->value = {20.0, 20.0};
    CHECK(at(15, 15) == "FF0000"); // the block's first corner
}

TEST_CASE_FIXTURE(Drawn, "Colours are shifted and outlined") {
    const auto sprite = add(make<FlxSprite>(0, 0, quarters(10)));
    const auto swap = make<ColorSwap>();
    sprite->shader = swap->shader;
    // Hue is a share of the full circle: 1 and -1 lead back to red, 0.5 to cyan. Without
    // saturation red becomes white, as its brightness stays full, and -2 goes no further than
    // that.
    const struct {
        double hue, saturation, brightness;
        const char* red;
    } cases[] = {{0, 0, 0, "FF0000"},  {1, 0, 0, "FF0000"},  {-1, 0, 0, "FF0000"},  {0.5, 0, 0, "00FFFF"},
                 {0, -2, 0, "FFFFFF"}, {0, 0, -1, "000000"}, {0, 0, -0.5, "800000"}};
    for (const auto& expected : cases) {
        swap->set_hue(expected.hue);
        swap->set_saturation(expected.saturation);
        swap->set_brightness(expected.brightness);
        CHECK(at(5, 5) == expected.red);
    }
    platform::Picture dot(20, 20);
    dot.fill(10, 10, 1, 1, 0xFF0000FF);
    sprite->loadGraphic(BitmapData::fromPicture(dot));
    // The picture holds a single dot at 10,10. The outline reaches three pixels from it, to 7 but
    // not to 6, and is pure white although brightness still stands at -0.5 from the last case.
    CHECK(at(7, 10) == "000000");
    swap->shader->parameter("awesomeOutline")->value = {true};
    CHECK(at(7, 10) == "FFFFFF");
    CHECK(at(6, 10) == "000000");
}
