/*
 * Measures and draws texts and reads the results back, either as sizes or as single pixels given
 * as six hex digits. The early cases build on one piece of arithmetic: letters of a known width
 * plus a margin of 2 pixels on each side. Later ones go through borders, clipping, the place of a
 * letter, fonts that can't be loaded, typed text and plain shapes. Changes are made through
 * setters and checked at once, so nothing here waits for a frame unless a test steps the time
 * itself.
 */
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"

#include "TestFolder.hpp"
#include "core/Trace.hpp"
#include "engine/Picture.hpp"
#include "engine/pictures/FlxAssets.hpp"
#include "engine/window/TextField.hpp"

// In the built-in font a digit is 6 pixels wide at size 8, which is drawn as 10, and 9 at size 16.
TEST_CASE_FIXTURE(Drawn, "A text's size is known right after a change") {
    // A field width of 0 lets the text grow with its content. Five digits give 5 * 6 + 4 = 34, and
    // subtracting the same 4 from the height leaves one bare line.
    const auto text = make<FlxText>(0, 0, 0, "12345");
    const double lineHeight = text->height - 4;
    CHECK(text->width == 5 * 6 + 4);
    // The longest line decides the width. There are four lines: "12", an empty one, the ten digits
    // and another empty one behind the final break, where \r\n counts once.
    text->set_text("12\n\n1234567890\r\n");
    CHECK(text->width == 10 * 6 + 4);
    CHECK(text->height == 4 * lineHeight + 4);
    text->set_size(16);
    CHECK(text->width == 10 * 9 + 4);

    // Back to size 8, since the line height measured at the start holds only there. The field is
    // then fixed at 52 pixels, room for exactly eight digits.
    text->setFormat({}, 8);
    text->set_fieldWidth(8 * 6 + 4);
    const std::pair<const char*, int> wrapped[] = {
        {"12345678", 1},           {"1234 678", 1},
        {"1234 6789", 2},          {"12345678   ", 1},
        {"1234-678 9", 2},         {"1234567890", 2},
        {"1 2345678 1", 3},        {"", 1},
        {"1234 67 90 1234 67", 3}, {"12345678 12345678 12345678 1", 4},
        {"\xE3\x81\x82", 1},       {"a\tb", 1},
        {"\xFF\xFE", 1},           {"1234\u00AD5\uFE0F67\u200B8", 1},
    };
    // Eight columns: "1234 678" just fits, "1234 6789" breaks at its space, and ten digits without
    // a space break inside the word. Spaces at the end don't open a line, and an empty text still
    // has one. The last row fits because the soft hyphen, the variation selector and the
    // zero-width space take no room.
    for (const auto& [content, lines] : wrapped) {
        CAPTURE(content);
        text->set_text(content);
        CHECK(text->height == lines * lineHeight + 4);
        CHECK(text->width == 52);
    }
    text->set_alignment("center");
    text->set_text("\t1234567");
    CHECK(text->height == lineHeight + 4); // tabs don't push what stands in the middle
    CHECK(text->get_fieldWidth() == 52);
    // Without automatic size the height stays that of the one line before, though three are set. A
    // height given by hand is taken as it is, without margins.
    text->set_autoSize(false);
    text->set_text("1\n2\n3");
    CHECK(text->height == lineHeight + 4);
    text->set_fieldHeight(90);
    CHECK(text->height == 90);
}

TEST_CASE_FIXTURE(Drawn, "Letters, borders and what is done to the whole") {
    // A letter that fills its box as well as any.
    const auto text = add(make<FlxText>(10, 10, 0, "H", 64));
    // Walks along row 50 to the first white pixel and goes 2 further, away from the blended edge
    // of the stem. If nothing white is found the result is 62, which the REQUIRE below refuses.
    const int stemX = [&] {
        int x = 10;
        while (at(x, 50) != white && x < 60) ++x;
        return x + 2;
    }();
    REQUIRE(stemX < 60);
    text->set_color(FlxColor::RED);
    CHECK(at(stemX, 50) == red);
    text->set_borderStyle(FlxTextBorderStyle::OUTLINE);
    text->set_borderSize(6);
    // This point lies 4 pixels left of the stem and so within a border of 6. Black could also be
    // the empty screen; the green one below proves that a border is there.
    CHECK(at(stemX - 6, 50) == black);
    text->set_borderColor(FlxColor::LIME);
    CHECK(at(stemX - 6, 50) == green);
    CHECK(at(stemX, 50) == red);
    text->set_alpha(0.5); // the border doesn't shine through the letters
    CHECK(at(stemX, 50) == "800000");
    CHECK(at(stemX - 6, 50) == "008000");
    // The rectangle counts from the text's own corner at x = 10, so it ends on the screen at stemX
    // - 3: the letter is cut away and the border to its left stays.
    text->set_clipRect(make<FlxRect>(0, 0, stemX - 10 - 3, 100));
    CHECK(at(stemX, 50) == black);
    CHECK(at(stemX - 6, 50) == "008000");
    text->set_clipRect(nullptr);
    text->set_alpha(1);
    text->set_borderStyle(FlxTextBorderStyle::SHADOW);
    // The border colour is still lime, so black means that a shadow leaves the left side empty.
    CHECK(at(stemX - 6, 50) == black);

    text->set_borderStyle(FlxTextBorderStyle::NONE);
    const auto picture = text->get_pixels();
    CHECK(picture->width == text->width);
    // The picture starts at the text's corner, so the screen point (stemX, 50) becomes (stemX -
    // 10, 40).
    CHECK(picture->getPixel32(stemX - 10, 40) == FlxColor::RED);
    text->destroy();
    text->set_text("still harmless");
    CHECK(at(stemX, 50) == black);
    CHECK(Value(make<FlxText>(0, 0, 0, "1")).get("pixels").get("width") == Value(10));
}

TEST_CASE_FIXTURE(Drawn, "A text knows where its letters stand") {
    // The width holds two digits, so "12 34" wraps at its space and the text has four lines.
    // Offset 2, the space, stands behind "12" at 2 + 2 * 6 = 14; 6 is the empty line, and 8 is the
    // end, which 99 also gets.
    const auto text = make<FlxText>(0, 0, 2 * 6 + 4, "12 34\n\n5");
    const double line = (text->height - 4) / 4;
    const struct {
        size_t offset;
        double x, y;
    } places[] = {{0, 2, 0}, {1, 8, 0}, {2, 14, 0}, {3, 2, 1}, {5, 14, 1}, {6, 2, 2}, {7, 2, 3}, {8, 8, 3}, {99, 8, 3}};
    for (const auto& [offset, x, y] : places) {
        CAPTURE(offset);
        CHECK(text->placeOf(offset).x == x);
        CHECK(text->placeOf(offset).y == 2 + y * line);
        // One pixel inward, to be clearly within the letter. The row with 99 is left out because
        // its place belongs to offset 8.
        if (offset < 9) CHECK(text->letterAt(x + 1, 2 + y * line + 1) == offset);
    }
    CHECK(text->letterAt(-50, -50) == 0);
    CHECK(text->letterAt(500, 500) == 8);
}

TEST_CASE_FIXTURE(Drawn, "A font that can't be read is another one") {
    const auto text = make<FlxText>(0, 0, 0, "1234");
    text->set_font("assets/fonts/missing.ttf");
    CHECK(text->width == 28);
    // The name that was asked for is kept, even though the built-in font does the drawing.
    CHECK(Value(text).get("font") == Value("assets/fonts/missing.ttf"));
    // Even one that can be read, when it doesn't belong to the game.
    CHECK(platform::Font::orBuiltIn("/usr/share/fonts/truetype/hermit/Hermit-bold.otf") == platform::Font::find(""));
    FlxAssets::registerFont("missing.ttf", std::string()); // the built-in one keeps its name
    FlxAssets::registerFont("assets/gone.ttf", std::string("Gone"));
    // Empties the log, so that the six requests below are counted alone. They leave one message
    // together.
    takeLog();
    for (int i = 0; i < 3; ++i) text->set_font(std::string("Gone"));
    for (int i = 0; i < 3; ++i) platform::Font::orBuiltIn("Gone");
    CHECK(takeLog().size() == 1);
    text->set_font({});
    CHECK(text->width == 28);
}

TEST_CASE_FIXTURE(Drawn, "A font whose file is being replaced still has all its letters") {
    const TestFolder folder;
    const std::string path = "assets/replaced.otf";
    files::write(path, files::read("/usr/share/fonts/truetype/hermit/Hermit-bold.otf").value());
    const auto text = make<FlxText>(0, 0, 0, "1234");
    text->set_font(path);
    const double width = text->width;
    // The four letters set next were not used before, so they must come from what was loaded and
    // not from the emptied file. In this font they are as wide as the digits.
    std::filesystem::resize_file(path, 0);
    text->set_text("abcd");
    CHECK(text->width == width);
}

TEST_CASE_FIXTURE(Drawn, "A typed text appears letter by letter") {
    const auto text = make<FlxTypeText>(0, 0, 0, "aäbcdef");
    int ends = 0;
    text->onComplete = [&] { ++ends; };
    text->update(1);
    CHECK(*text->text == "");
    text->start(0.1);
    // Two delays of 0.1 fit into 0.25, so two letters show. The "ä" has two bytes and counts as
    // one letter.
    text->update(0.25);
    CHECK(*text->text == "aä");
    // Skipping only leaves a note for the next update, which shows the rest even when no time
    // passes.
    text->skip();
    CHECK(ends == 0);
    text->update(0);
    CHECK(*text->text == "aäbcdef");
    text->update(1);
    CHECK(ends == 1);
    text->resetText("new");
    CHECK(*text->text == "");
    text->start();
    text->update(1);
    CHECK(ends == 2);
}

TEST_CASE_FIXTURE(Drawn, "Shapes and texts above the game") {
    const auto root = make<Sprite>(), child = make<Sprite>();
    root->addChild(child);
    child->x = 10;
    child->scaleX = 2;
    const auto graphics = child->get_graphics();
    graphics->beginFill(FlxColor::RED);
    graphics->drawRoundRect(0, 0, 20, 20, 10, 10);
    graphics->beginBitmapFill(quarters(4), make<Matrix>(1, 0, 0, 1, 30, 0), false);
    graphics->drawRect(30, 0, 100, 100);
    graphics->beginBitmapFill(quarters(4));
    graphics->drawRect(0, 40, 20, 20);
    gpu.clear({0, 0, 0, 1});
    root->drawTree({});
    const auto shown = gpu.read();
    // The child stands at x = 10 and is stretched to twice its width, so a point x of its drawing
    // appears at 10 + 2x. Screen 72 is drawing 31, pixel 1 of the picture that begins at 30; 82 is
    // pixel 6, and 90 is pixel 10, past its end, where a picture that doesn't repeat leaves
    // nothing.
    const auto color = [&](int x, int y) { return fmt::format("{:06X}", shown.color(x, y) & 0xFFFFFF); };
    CHECK(color(30, 10) == red);
    CHECK(color(10, 0) == black); // the corner
    CHECK(color(72, 2) == red);
    CHECK(color(82, 2) == green);
    CHECK(color(90, 2) == black);
    CHECK(color(12, 42) == red);
    CHECK(color(28, 50) == red);
    CHECK(color(50, 50) == black);
    CHECK_THROWS_AS(child->addChild(root), Error); // a tree without a root
    child->addEventListener("resize", nullptr);
    root->broadcast(make<Event>("resize"));

    Ref<Sprite> top = child; // as many levels as would fill the stack when they are drawn
    const auto pile = [&] {
        for (int i = 0; i < 50'000; ++i) {
            const auto above = make<Sprite>();
            above->addChild(top);
            top = above;
        }
    };
    // The refusal comes before top is moved on, so top still holds the highest sprite that was
    // accepted and the pile below it can be drawn.
    CHECK_THROWS_AS(pile(), Error);
    top->drawTree({});
}
