/*
 * Checks ready-made sprites and effects, mostly by their pixels. Gradients, grids and shapes are
 * read from the sprite's own bitmap through pixel(), as whole ARGB numbers. Backdrops, bars and
 * trails are added to the state and read from the drawn screen with at(), as six hex digits
 * without alpha. What changes over time moves with game->step, 0.1 seconds a call.
 */
#include "engine/Picture.hpp"
#include "engine/objects/FlxBackdrop.hpp"
#include "engine/objects/FlxBar.hpp"
#include "engine/objects/FlxFlicker.hpp"
#include "engine/objects/FlxGradient.hpp"
#include "engine/objects/FlxSpriteUtil.hpp"
#include "engine/objects/FlxTrail.hpp"

static const int redColor = int(0xFFFF0000), blueColor = int(0xFF0000FF), blackColor = int(0xFF000000);

static int pixel(const Ref<FlxSprite>& sprite, int x, int y) { return sprite->get_pixels()->getPixel32(x, y); }

TEST_CASE_FIXTURE(Drawn, "Gradients") {
    const auto down = FlxGradient::createGradientFlxSprite(3, 101, {redColor, blackColor, blueColor});
    CHECK((pixel(down, 0, 0) >> 16 & 255) > 250);
    CHECK(pixel(down, 2, 50) == blackColor);
    CHECK((pixel(down, 2, 100) & 255) > 250);
    // Colour is taken at a pixel's middle: 25.5 / 101 is just past half of the way from red to
    // black, which leaves 126 of 255.
    CHECK((pixel(down, 1, 25) >> 16 & 255) == 126);
    const auto right = FlxGradient::createGradientFlxSprite(100, 2, {0, blackColor}, {}, 0);
    CHECK((pixel(right, 0, 1) >> 24 & 255) < 5);
    CHECK((pixel(right, 99, 1) >> 24 & 255) > 250);
    const auto steps = FlxGradient::createGradientFlxSprite(1, 100, {redColor, blueColor}, 50, {}, false);
    CHECK(pixel(steps, 0, 0) == pixel(steps, 0, 49));
    CHECK(pixel(steps, 0, 49) != pixel(steps, 0, 50));
    FlxGradient::createGradientFlxSprite(0, -5, {});
}

TEST_CASE_FIXTURE(Drawn, "Grids begin with the first colour and alternate") {
    const auto grid = FlxGridOverlay::create(10, 10, 25, 25, {}, redColor, blueColor);
    CHECK(pixel(grid, 9, 9) == redColor);
    CHECK(pixel(grid, 10, 9) == blueColor);
    CHECK(pixel(grid, 10, 10) == redColor);
    CHECK(pixel(grid, 24, 9) == redColor);
    // Without alternating, the second row begins with the same colour as the first.
    CHECK(pixel(FlxGridOverlay::create(10, 10, 25, 25, false, redColor, blueColor), 9, 10) == redColor);
}

TEST_CASE_FIXTURE(Drawn, "Shapes have round corners and smooth edges") {
    const auto sprite = make<FlxSprite>()->makeGraphic(40, 40, blackColor);
    CHECK(FlxSpriteUtil::drawCircle(sprite, 20, 20, 10, redColor) == sprite);
    CHECK(pixel(sprite, 20, 20) == redColor);
    CHECK(pixel(sprite, 20, 10) != blackColor);
    CHECK(pixel(sprite, 12, 12) == blackColor);
    // This pixel's middle is about 9.9 from the centre, so the edge at radius 10 covers it in
    // part; that of 12, 12 is at 10.6.
    const int edge = pixel(sprite, 13, 12) >> 16 & 255;
    CHECK(edge > 0);
    CHECK(edge < 255);
    // The 20 rounds the top right, so that corner stays black while the square top left is filled.
    FlxSpriteUtil::drawRoundRectCorners(sprite, 0, 0, 40, 40, 0, 20, 0, 0, blueColor);
    CHECK(pixel(sprite, 0, 0) == blueColor);
    CHECK(pixel(sprite, 39, 0) == blackColor);
    FlxSpriteUtil::drawRoundRect(sprite, -1e9, -5, 2e9, 1e12, 8, 8, redColor);
    CHECK(pixel(sprite, 39, 39) == redColor);
    const auto huge = make<FlxSprite>()->makeGraphic(16000, 16000, blackColor); // a gigabyte, once it had pixels
    CHECK_THROWS_AS(FlxSpriteUtil::drawCircle(huge, 20, 20, 10, redColor), Error);
}

TEST_CASE_FIXTURE(Drawn, "A backdrop covers the view wherever it is") {
    const auto backdrop = add(make<FlxBackdrop>(quarters(10)));
    for (const double place : {0.0, 5.0, -1e6, 1e6}) {
        backdrop->setPosition(place, place);
        for (const int x : {0, 199}) CHECK(at(x, 99) != black);
    }
    backdrop->setPosition(5, 0);
    // The tile is 20 wide, so 4 is one left of its start and shows the last column, green.
    CHECK(at(4, 5) == green);
    CHECK(at(5, 5) == red);
    CHECK(at(185, 85) == red);
    const auto row = make<FlxBackdrop>(quarters(10), FlxAxes::X, 10);
    (*FlxG::state)->clear();
    add(row);
    // With a gap of 10 the tiles start 30 apart, and along Y there is no second row.
    CHECK(at(31, 5) == red);
    CHECK(at(25, 5) == black);
    CHECK(at(31, 25) == black);
    row->scale->set(0, 0);
    CHECK(at(31, 5) == black);
}

TEST_CASE_FIXTURE(Drawn, "A bar shows its value") {
    const Ref<Record> owner = new Record{{"health", 0.5}};
    const auto bar = add(make<FlxBar>(0, 0, 100, 10, Value(owner), "health", 0, 2));
    bar->createFilledBar(redColor, blueColor);
    // 0.5 of 2 fills a quarter, 25 of 100 pixels.
    CHECK(at(24, 5) == blue);
    CHECK(at(26, 5) == red);
    owner->set("health", 99);
    game->step(0.1);
    CHECK(at(99, 5) == blue);
    bar->set_clipRect(make<FlxRect>(10, 0, 40, 5));
    CHECK(at(5, 2) + at(30, 2) + at(30, 7) + at(60, 2) == black + blue + black + black);
    bar->set_clipRect(nullptr);
    owner->set("health", 0.75);
    bar->numDivisions = 4;
    bar->updateBar();
    // 0.75 of 2 is 0.375, cut down to one of four parts, 25 pixels.
    CHECK(at(26, 5) == red);
    bar->setRange(0, std::numeric_limits<double>::infinity());
    CHECK(at(0, 5) == red);
    bar->setParent(nullptr, "");
    CHECK(at(0, 5) == red);
}

TEST_CASE_FIXTURE(Drawn, "A trail shows where the sprite was") {
    const auto sprite = make<FlxSprite>()->makeGraphic(10, 10);
    const auto trail = add(make<FlxTrail>(sprite, nullptr, 2, 1, 0.6, 0.2));
    CHECK(at(5, 5) == black);
    game->step(0.1);
    CHECK(at(5, 5) == "999999");
    sprite->set_x(50);
    game->step(0.1);
    // The newest copy has alpha 0.6, 153 or 99 in hex; the one before has 0.2 less, 102 or 66.
    // With two kept, the third step drops the first place.
    CHECK(at(55, 5) == "999999");
    CHECK(at(5, 5) == "666666");
    game->step(0.1);
    CHECK(at(5, 5) == black);
}

TEST_CASE_FIXTURE(Drawn, "Flicker ends as it was told") {
    const auto object = make<FlxObject>();
    int done = 0;
    const auto step = [&](int frames) {
        for (int i = 0; i < frames; ++i) game->step(0.1);
        return object->visible;
    };
    FlxFlicker::flicker(object, 0.5, 0.1, false, true, [&] { ++done; });
    CHECK(!step(1));
    CHECK(step(1));
    // The first flicker isn't restarted: it runs on and ends hidden, as it was told, and this call
    // changes nothing.
    FlxFlicker::flicker(object, 5, 0.1, true, false);
    CHECK(!step(4));
    CHECK(!step(1));
    CHECK(done == 1);
    // No duration means no end: after an even 100 changes the object is hidden again.
    FlxFlicker::flicker(object, 0, 0.1);
    CHECK(!step(100));
    CHECK(step(1));
    FlxFlicker::flicker(object, 0.1);
    step(5);
    CHECK(object->visible);
    CHECK_THROWS_AS(FlxFlicker::flicker(nullptr), Error); // at once, not in a later frame
}
