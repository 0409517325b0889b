/*
 * Draws small pictures, plain fills and shaders with a real Gpu and compares single pixels read
 * back with colours worked out by hand. Each case is a Screen, which collects draws as a DrawList
 * and owns the Gpu they go to; at() submits what has been collected and then reads the current
 * target. A draw therefore doesn't reach a pixel until at() or submit() runs, and the target and
 * clip that count are the ones set at that moment. Expected colours are written as 0xAARRGGBB.
 */
#include "platform/Gpu.hpp"

#include "Display.hpp"
#include <cstdlib>
#include <doctest/doctest.h>
#include <filesystem>
#include <fstream>

using namespace platform;

// A real renderer on a window that nobody sees.
struct Screen : DrawList {
    Gpu gpu{display()};

    // Opaque black at the start, so a pixel that no draw reaches reads 0xFF000000.
    Screen() { gpu.clear({0, 0, 0, 1}); }
    // Counts on submit() leaving the list empty: several at() in a row would otherwise lay a half
    // transparent draw over itself and make it brighter with each call.
    uint32_t at(int x, int y) {
        gpu.submit(*this);
        return gpu.read().color(x, y);
    }
};

// Compares the four channels one by one, since a difference in the whole number would mix them up.
// 0xFF804000 and 0xFF7F4101 are near, as no channel is more than 1 off. The casts to int matter:
// an unsigned difference would wrap around below zero.
static bool near(uint32_t a, uint32_t b, int distance = 2) {
    for (int shift = 0; shift < 32; shift += 8)
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > distance) return false;
    return true;
}

// Names its first argument twice, so an at() given to it can run again for the message and has to
// show the same pixel then.
#define CHECK_COLOR(a, b) CHECK_MESSAGE(near(a, b), std::hex, (a), " is not ", (b))

// Red and green above, blue and half transparent white below, so that a mirrored or turned picture
// shows in the colours. Over black the white one becomes 0x80 in each channel.
static Picture quarters() {
    Picture picture(4, 4);
    picture.fill(0, 0, 2, 2, Picture::pixelOf(0xFFFF0000));
    picture.fill(2, 0, 2, 2, Picture::pixelOf(0xFF00FF00));
    picture.fill(0, 2, 2, 2, Picture::pixelOf(0xFF0000FF));
    picture.fill(2, 2, 2, 2, Picture::pixelOf(0x80FFFFFF));
    return picture;
}

TEST_CASE_FIXTURE(Screen, "A picture lands where its transform says, on the window and on a texture") {
    const auto picture = std::make_shared<Texture>(quarters());
    const auto canvas = std::make_shared<Texture>(64, 48);
    // The null pointer stands for the window, so both kinds of target go through the same checks.
    for (const std::shared_ptr<Texture>& target : {std::shared_ptr<Texture>(), canvas}) {
        gpu.setTarget(target);
        gpu.clear({0, 0, 0, 1});
        draw({.texture = picture.get(), .smooth = false}, {0, 0, 4, 4}, {2, 0, 0, 2, 10, 20});
        // Only the green quarter, turned a quarter clockwise and three times as large.
        draw({.texture = picture.get(), .smooth = false}, {2, 0, 2, 2}, {0, 3, -3, 0, 40, 5});
        CHECK_COLOR(at(11, 21), 0xFFFF0000);
        CHECK_COLOR(at(16, 21), 0xFF00FF00);
        CHECK_COLOR(at(11, 26), 0xFF0000FF);
        CHECK_COLOR(at(16, 26), 0xFF808080);
        // The first pixel past the corner: 10 + 4 * 2 = 18 and 20 + 4 * 2 = 28.
        CHECK_COLOR(at(18, 28), 0xFF000000);
        // Here x is 40 - 3 * row and y is 5 + 3 * column. The 2 by 2 quarter covers x from 34 to
        // 39 and y from 5 to 10, which makes (40, 5) the first pixel beside it.
        CHECK_COLOR(at(34, 5), 0xFF00FF00);
        CHECK_COLOR(at(39, 10), 0xFF00FF00);
        CHECK_COLOR(at(40, 5), 0xFF000000);
    }
    gpu.setTarget(nullptr);
    draw({.texture = canvas.get()}, {0, 0, 64, 48}, {});
    CHECK_COLOR(at(11, 21), 0xFFFF0000);
}

TEST_CASE_FIXTURE(Screen, "Tint multiplies and adds in straight colours") {
    const auto picture = std::make_shared<Texture>(quarters());
    // Four factors come first, then four summands. Half transparent white times 0 plus red gives
    // red at half alpha, 0x80 over black; added after premultiplying it would be full red. In the
    // last case 3 - 0.5 = 2.5 is cut to 1 at the end; cut before the sum it would give 0.5.
    const struct {
        Tint tint;
        Rect source;
        uint32_t result;
    } cases[] = {
        {{0.5f, 1, 1, 1}, {0, 0, 1, 1}, 0xFF800000},
        {{1, 1, 1, 0.5f}, {0, 0, 1, 1}, 0xFF800000},
        {{1, 1, 1, 1, 0, 0.5f, 0, 0}, {0, 0, 1, 1}, 0xFFFF8000},
        {{0, 0, 0, 1, 1, 0, 0, 0}, {3, 3, 1, 1}, 0xFF800000},
        {{1, 1, 1, 1, 0, 0, 0, -1}, {0, 0, 1, 1}, 0xFF000000},
        {{3, 1, 1, 1, -0.5f, 0, 0, 0}, {0, 0, 1, 1}, 0xFFFF0000},
    };
    for (const auto& [tint, source, result] : cases) {
        // Results with alpha mix with what lies below, so the colour of the case before has to go.
        gpu.clear({0, 0, 0, 1});
        draw({.texture = picture.get(), .smooth = false}, source, {8, 0, 0, 8, 0, 0}, tint);
        CHECK_COLOR(at(4, 4), result);
    }
}

TEST_CASE_FIXTURE(Screen, "Blend modes") {
    // The ground is 0x40 in each channel and the brush 0x80, 0x40, 0. Screen gives 1 - 0.5 * 0.75
    // = 0.625 or 0xA0 for red, and Subtract takes the brush from the ground and stops at 0.
    const std::pair<Blend, uint32_t> cases[] = {
        {Blend::Normal, 0xFF804000},   {Blend::Add, 0xFFC08040},    {Blend::Lighten, 0xFF804040},
        {Blend::Multiply, 0xFF201000}, {Blend::Screen, 0xFFA07040}, {Blend::Subtract, 0xFF000040},
    };
    for (const auto& [blend, result] : cases) {
        gpu.clear({0.25f, 0.25f, 0.25f, 1});
        draw({.blend = blend}, {0, 0, 1, 1}, {8, 0, 0, 8, 0, 0}, {0.5f, 0.25f, 0, 1});
        CHECK_COLOR(at(4, 4), result);
    }
}

TEST_CASE_FIXTURE(Screen, "Nothing is drawn outside of the clip") {
    const auto canvas = std::make_shared<Texture>(64, 48);
    for (const std::shared_ptr<Texture>& target : {std::shared_ptr<Texture>(), canvas}) {
        gpu.setTarget(target);
        gpu.clear({0, 0, 0, 1});
        gpu.setClip(Rect{10, 5, 20, 10});
        fill({0, 0, 64, 48}, {});
        // Has to happen while the clip is set. Left to at(), the fill would be drawn after the
        // clip is gone and cover the whole target.
        gpu.submit(*this);
        gpu.setClip(std::nullopt);
        CHECK(at(10, 5) == 0xFFFFFFFF);
        CHECK(at(29, 14) == 0xFFFFFFFF);
        CHECK(at(9, 5) == 0xFF000000);
        CHECK(at(10, 4) == 0xFF000000);
        CHECK(at(30, 14) == 0xFF000000);
        CHECK(at(29, 15) == 0xFF000000);
    }
}

TEST_CASE_FIXTURE(Screen, "A texture that goes before it is drawn is drawn all the same") {
    // The constructor takes a stored pixel with red in its lowest byte, unlike pixelOf(), so this
    // one reads back as 0xFFFF0000.
    auto texture = std::make_shared<Texture>(Picture(4, 4, 0xFF0000FF));
    draw({.texture = texture.get()}, {0, 0, 4, 4}, {});
    // Lets go of the test's own reference while the draw is still waiting in the list for at().
    texture.reset();
    CHECK(at(2, 2) == 0xFFFF0000);
}

TEST_CASE_FIXTURE(Screen, "Quads are drawn together while nothing but their place and tint changes") {
    const auto picture = std::make_shared<Texture>(quarters());
    for (int i = 0; i < 1000; i++)
        draw({.texture = picture.get()}, {0, 0, 4, 4}, {1, 0, 0, 1, double(i % 60), 0}, {1, 0.5f, 1, 1});
    fill({0, 0, 1, 1}, {});
    gpu.submit(*this);
    gpu.present();
    // One call for the thousand quads of one picture and one for the fill, which has no texture.
    CHECK(gpu.drawCalls() == 2);
}

TEST_CASE_FIXTURE(Screen, "A shader's uniforms start from its source and belong to each draw") {
    const auto program = gpu.program(R"(
        #pragma header
        uniform float red, green /* not , this */ = 0.5;
        uniform vec2 unused[3]; // uniform int neither;
        uniform sampler2D mask;
        uniform bool invert;
        uniform int steps[2];
        void main() {
            vec4 color = flixel_texture2D(bitmap, openfl_TextureCoordv) * texture2D(mask, openfl_TextureCoordv);
            color.rgb *= vec3(red, green, float(steps[1]) / 4.0);
            gl_FragColor = invert ? vec4(1.0 - color.rgb, 1.0) : color;
        })");
    REQUIRE(program->error() == "");
    // Sizes count single numbers, so three vec2 make 6. The sampler holds none and is left out
    // here, but it is the sixth of the uniforms below; the names inside the comments of the source
    // are not among them.
    const std::pair<std::string, int> sizes[] = {{"red", 1}, {"green", 1}, {"unused", 6}, {"invert", 1}, {"steps", 2}};
    for (const auto& [name, size] : sizes) {
        REQUIRE(program->uniform(name));
        CHECK(program->uniform(name)->size() == size);
    }
    CHECK(program->uniforms().size() == 6);

    const auto mask = std::make_shared<Texture>(Picture(1, 1, 0xFF00FFFF));
    UniformValues values = program->defaults();
    const auto set = [&](const char* name, int index, float value) {
        values.numbers[program->uniform(name)->place + index] = value;
    };
    set("red", 0, 1);
    set("steps", 1, 4);
    // The brush points at values that change between the draws, and they are submitted together
    // later. Each draw therefore has to take its own copy, or the three squares would look alike.
    const Brush brush{.program = program.get(), .values = &values};
    draw(brush, {0, 0, 1, 1}, {4, 0, 0, 4, 0, 0});
    values.textures[0] = mask;
    draw(brush, {0, 0, 1, 1}, {4, 0, 0, 4, 10, 0});
    set("invert", 0, 1);
    draw(brush, {0, 0, 1, 1}, {4, 0, 0, 4, 20, 0});
    // Without a mask the sampler reads white: red is 1, green keeps its 0.5 from the source and
    // blue is 4 / 4. The yellow mask then takes the blue away, and inverting that gives 0, 0.5, 1.
    CHECK_COLOR(at(2, 2), 0xFFFF80FF);
    CHECK_COLOR(at(12, 2), 0xFFFF8000);
    CHECK_COLOR(at(22, 2), 0xFF007FFF);
}

TEST_CASE_FIXTURE(Screen, "Either half of a program may be given") {
    const char* moved = R"(#pragma header
        void main(void) { gl_Position = openfl_Matrix * (openfl_Position + vec4(10.0, 0.0, 0.0, 0.0)); })";
    // The handle to the program is gone after this statement, before at() submits the draw. The
    // shift of 10 is in pixels of the target: the square lands at 10 to 14, not at 40 as it would
    // if scaled by 4.
    draw({.program = gpu.program("", moved).get()}, {0, 0, 1, 1}, {4, 0, 0, 4, 0, 0}, {1, 0, 0, 1});
    CHECK_COLOR(at(12, 2), 0xFFFF0000);
    CHECK_COLOR(at(2, 2), 0xFF000000);
}

TEST_CASE_FIXTURE(Screen, "Shaders may be written as phones want them, with macros and with newer functions") {
    const auto program = gpu.program(R"(#pragma header
        #extension GL_OES_standard_derivatives : enable
        precision mediump float;
        #define COUNT 2
        #define number float
        uniform highp number k[COUNT];
        void main() { gl_FragColor = vec4(k[0], k[1], 0.0, round(0.7)) * texture2D(bitmap, vec2(0.0)); })");
    CHECK(program->error() == "");
    REQUIRE(program->uniform("k"));
    platform::UniformValues values = program->defaults();
    // Replaces the whole list, which works because k is the sole uniform and COUNT makes it two
    // numbers long.
    values.numbers = {1, 0.5};
    draw({.program = program.get(), .values = &values}, {0, 0, 1, 1}, {4, 0, 0, 4, 0, 0});
    CHECK_COLOR(at(2, 2), 0xFFFF8000);
}

TEST_CASE_FIXTURE(Screen, "A shader that doesn't compile draws as none and names the line") {
    const auto program = gpu.program("#pragma header\n\nvoid main() { gl_FragColor = nonsense; }");
    CHECK_MESSAGE(program->error().find("0:3(") != std::string::npos, program->error());
    draw({.program = program.get()}, {0, 0, 1, 1}, {4, 0, 0, 4, 0, 0});
    CHECK(at(2, 2) == 0xFFFFFFFF);
}
