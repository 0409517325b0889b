/*
 * Draws sprites and compares single pixels of the result, for placement, camera, colours, clips,
 * graphics and atlases. The Drawn fixture supplies add(), which puts a sprite on the screen, and
 * at(), which gives the colour shown at a point. The pictures from quarters() are red and green
 * above, blue and white below, so one pixel near a corner tells how a sprite was turned or
 * flipped. Sprites stay on the screen within a test, so later checks build on earlier changes.
 */
#include "engine/Picture.hpp"

#include "TestFolder.hpp"
#include "core/Trace.hpp"
#include "engine/pictures/FlxAtlasFrames.hpp"

#include <filesystem>

TEST_CASE_FIXTURE(Drawn, "A sprite is drawn at its place, scaled, turned and flipped") {
    const auto sprite = add(make<FlxSprite>(20, 10, quarters(10)));
    CHECK(at(21, 11) == red);
    CHECK(at(39, 29) == white);
    CHECK(at(40, 29) == black);
    CHECK(sprite->width == 20);

    // Scaling leaves the hitbox and the middle alone, so the picture now reaches from 10 to 50.
    sprite->scale->set(2, 1); // about its middle at 30, 20
    CHECK(at(11, 11) == red);
    CHECK(at(49, 11) == green);
    CHECK(at(51, 11) == black);
    sprite->updateHitbox(); // now its left edge is at 20 again
    CHECK(sprite->width == 40);
    CHECK(at(21, 11) == red);
    CHECK(at(59, 29) == white);

    sprite->scale->set(1, 1);
    sprite->updateHitbox();
    sprite->angle = 90;
    // A clockwise quarter turn brings the lower left corner to the upper left.
    CHECK(at(21, 11) == blue);
    CHECK(at(39, 11) == red);
    sprite->angle = 0;
    sprite->flipX = true;
    CHECK(at(21, 11) == green);
    sprite->flipY = true;
    CHECK(at(21, 11) == white);
    // The offset is subtracted from the place, so -100 moves the picture right from 21 to 121.
    sprite->offset->set(-100, 0);
    CHECK(at(121, 11) == white);
}

TEST_CASE_FIXTURE(Drawn, "The scroll moves sprites by their factor, zoom keeps the middle") {
    const auto near = add(make<FlxSprite>(100, 50)->makeGraphic(10, 10, int(0xFFFF0000)));
    const auto fixed = add(make<FlxSprite>(0, 0)->makeGraphic(10, 10, int(0xFF00FF00)));
    fixed->scrollFactor->set(0, 0);
    FlxG::get_camera()->scroll->set(50, 0);
    CHECK(at(55, 55) == red);
    CHECK(at(5, 5) == green);
    FlxG::get_camera()->scroll->set(0, 0);
    FlxG::get_camera()->set_zoom(2);
    // The middle of the view is 100, 50, just where this sprite begins, so that corner stays and
    // the sprite grows to 120, 70. The other one, at the far corner, is pushed out of view.
    CHECK(at(119, 69) == red);
    CHECK(at(99, 49) == black);
    CHECK(at(5, 5) == black);
}

TEST_CASE_FIXTURE(Drawn, "Tint, alpha and clip") {
    const auto sprite = add(make<FlxSprite>(0, 0, quarters(10)));
    sprite->set_alpha(0.5);
    CHECK(at(15, 15) == "808080");
    // Alpha is limited to 1, so the tint below shows at full strength.
    sprite->set_alpha(7);
    sprite->set_color(int(0xFF00FF00));
    CHECK(at(15, 15) == green);
    // As a colour, -1 is opaque white, which leaves the picture untinted.
    sprite->set_color(-1);
    // Offsets are added after the colours are multiplied, so red without any blue becomes magenta.
    sprite->colorTransform->blueOffset = 255;
    CHECK(at(5, 5) == "FF00FF");
    sprite->colorTransform->blueOffset = 0;

    const auto clipped = [&](double x, double y, double width, double height) {
        sprite->set_clipRect(make<FlxRect>(x, y, width, height));
    };
    clipped(5, 0, 100, 100);
    CHECK(at(4, 4) == black);
    CHECK(at(5, 4) == red);
    sprite->flipX = true; // the clip belongs to the picture, so it turns with it
    // The clip leaves out the picture's first 5 columns. Flipped, in a width of 20, these are the
    // columns from 15 on.
    CHECK(at(16, 4) == black);
    CHECK(at(14, 4) == red);
    // No comparison holds for NaN, so a mere test for a width of zero or less would let it
    // through.
    for (const double width : {0.0, -5.0, std::nan("")}) {
        clipped(0, 0, width, 20);
        CHECK(at(15, 4) == black);
    }
}

TEST_CASE_FIXTURE(Drawn, "A plain graphic has no pixels until somebody draws on it") {
    const auto wide = add(make<FlxSprite>()->makeGraphic(60000, 50, int(0xFF0000FF)));
    CHECK(at(199, 49) == blue);
    // The colour can be told without storing 60000 by 50 pixels.
    CHECK(wide->get_pixels()->getPixel32(59999, 0) == int(0xFF0000FF));
    // Drawing on it would need real pixels, which fails at this size. The graphic has to stay
    // usable afterwards.
    CHECK_THROWS_AS(wide->get_pixels()->fillRect(make<FlxRect>(0, 0, 1, 1), 0), Error);
    CHECK(at(199, 49) == blue);

    const auto one = add(make<FlxSprite>()->makeGraphic(10, 10)), other = add(make<FlxSprite>(50)->makeGraphic(10, 10));
    one->get_pixels()->fillRect(make<FlxRect>(0, 0, 5, 5), int(0xFFFF0000));
    // The right edge is -1e300 + 1e300 = 0. Numbers like these don't fit an int, so they have to
    // be cut to the picture before they are converted.
    one->get_pixels()->fillRect(make<FlxRect>(-1e300, std::nan(""), 1e300, 1e300), 0); // nothing of it lies there
    CHECK(at(4, 4) == red);
    CHECK(at(5, 5) == white);
    // Both sprites asked for the same size and colour, yet drawing on one must leave the other
    // white.
    CHECK(at(54, 4) == white);
}

TEST_CASE_FIXTURE(Drawn, "Pictures kept only by the graphics card are read back") {
    const auto bitmap = quarters(4);
    const auto texture = make<Context3D>()->createRectangleTexture(8, 8);
    texture->uploadFromBitmapData(bitmap);
    // From here on only the texture has the pixels.
    bitmap->dispose();
    const auto kept = BitmapData::fromTexture(texture);
    CHECK(kept->get_image().isNull());
    add(make<FlxSprite>(0, 0, kept));
    CHECK(at(6, 1) == green);
    // Asking for a pixel has to fetch them from the graphics card, with the row order unchanged.
    CHECK(kept->getPixel32(6, 1) == int(0xFF00FF00));
}

TEST_CASE_FIXTURE(Drawn, "A file with too many pixels is shown in its size, but coarser") {
    const TestFolder folder;
    std::filesystem::create_directory("assets");
    quarters(40)->pixels().savePng("assets/a.png");
    // The file has 80 x 80 = 6400 pixels and 100 are allowed, so a stored pixel covers at least 8
    // x 8 of them.
    const auto bitmap = BitmapData::fromFile("assets/a.png", 100);
    const auto sprite = add(make<FlxSprite>())->loadGraphic(FlxGraphic::fromBitmapData(bitmap));
    CHECK(sprite->width == 80);
    CHECK(at(38, 38) == red);
    CHECK(at(41, 41) == white);
    CHECK(at(79, 1) == green);
    // Pixels are still addressed in the size of the file, not in that of the stored picture.
    CHECK(bitmap->getPixel32(79, 1) == int(0xFF00FF00));
}

TEST_CASE_FIXTURE(Drawn, "Graphics leave the cache with the last sprite that shows them, unless they're kept") {
    const auto graphic = FlxGraphic::fromBitmapData(quarters(4), false, std::string("key"));
    // The key decides: the new bitmap is ignored and the cached graphic returned, unless a unique
    // one is asked for as in the next line.
    CHECK(FlxGraphic::fromBitmapData(quarters(4), false, std::string("key")) == graphic);
    CHECK(FlxGraphic::fromBitmapData(quarters(4), true, std::string("key")) != graphic);
    const auto one = add(make<FlxSprite>(0, 0, graphic)), other = make<FlxSprite>(0, 0, graphic);
    CHECK(*one->frames == *other->frames);
    // Loading what it already shows must not upset the count of users. After the other sprite
    // goes, this one still keeps the graphic cached.
    one->loadGraphic(graphic);
    other->destroy();
    CHECK(FlxG::bitmap->cache.has("key"));
    graphic->destroy();
    CHECK(!FlxG::bitmap->cache.has("key"));
    // The graphic has left the cache, but the sprite that shows it can still be drawn.
    CHECK(at(1, 1) == red);

    const auto kept = FlxGraphic::fromBitmapData(quarters(4), false, std::string("kept"));
    kept->persist = true;
    make<FlxSprite>(0, 0, kept)->destroy();
    CHECK(FlxG::bitmap->cache.has("kept"));
}

TEST_CASE_FIXTURE(Drawn, "One side is enough to cut a strip into frames") {
    const auto strip = FlxGraphic::fromBitmapData(make<BitmapData>(16, 4));
    const struct {
        int width, height, frameWidth, frameHeight;
    } cuts[] = {{8, 0, 8, 4}, {2, 0, 2, 2}, {0, 4, 4, 4}, {0, 0, 4, 4}};
    for (const auto& cut : cuts) {
        const auto sprite = make<FlxSprite>()->loadGraphic(strip, true, cut.width, cut.height);
        CHECK(sprite->frameWidth == cut.frameWidth);
        CHECK(sprite->frameHeight == cut.frameHeight);
    }
}

TEST_CASE_FIXTURE(Drawn, "A sprite without a picture is legal, a destroyed one harmless") {
    const auto sprite = add(make<FlxSprite>(0, 0, Value("no such picture")));
    // Runs once without a picture and once after destroy(), when the sprite is still on the screen
    // and so gets drawn by at().
    const auto use = [&] {
        sprite->animation->play("nothing");
        sprite->animation->addByPrefix("idle", "idle");
        sprite->set_alpha(0.5);
        sprite->scale->set(2, 2);
        sprite->updateHitbox();
        sprite->update(0.1);
        sprite->draw();
        CHECK(at(0, 0) == black);
    };
    use();
    sprite->makeGraphic(10, 10);
    sprite->destroy();
    use();
    sprite->destroy();
}

TEST_CASE_FIXTURE(Drawn, "Equal pictures are drawn together") {
    const auto graphic = FlxGraphic::fromBitmapData(quarters(4));
    // Neither place nor angle may split the batch, and for the plain ones below neither size nor
    // colour.
    for (int i = 0; i < 100; ++i) add(make<FlxSprite>(i, i, graphic))->angle = i;
    for (int i = 0; i < 100; ++i) add(make<FlxSprite>(i, i)->makeGraphic(i + 1, 5, i * 1000));
    CHECK(drawCalls() == 3); // the background, which is plain, then these two
}

TEST_CASE_FIXTURE(Drawn, "Frames trimmed and turned in their atlas are drawn as they were") {
    // A frame of 6 x 4 with a margin of 1: red left, blue right. It lies upright and once turned clockwise in the
    // atlas.
    platform::Picture picture(16, 16);
    const auto fill = [&](int x, int y, int width, int height, uint32_t color) {
        picture.fill(x, y, width, height, platform::Picture::pixelOf(color));
    };
    fill(0, 0, 2, 2, 0xFFFF0000), fill(2, 0, 2, 2, 0xFF0000FF);
    // Turned clockwise, the left half comes to lie on top, so red is above blue.
    fill(8, 0, 2, 2, 0xFFFF0000), fill(8, 2, 2, 2, 0xFF0000FF);
    const auto graphic = FlxGraphic::fromBitmapData(BitmapData::fromPicture(picture));
    // Both texts describe the same two frames. The XML gives the turned one's size as it lies in
    // the atlas, 2 x 4, and its margin as negative; the JSON gives the upright size, 4 x 2, and a
    // positive margin. Each also has entries that must not become frames: one commented out and
    // one cut off in the XML, and a bare number in the JSON.
    const char* descriptions[] = {
        R"(<?xml version="1.0"?><TextureAtlas imagePath="a&amp;b.png"><!-- <SubTexture name="no" width="1" height="1"/> -->
            <SubTexture name="a &quot;1&quot;" x="0" y="0" width="4" height="2" frameX="-1" frameY="-1" frameWidth="6" frameHeight="4"/>
            <SubTexture name='b' x='8' y='0' width='2' height='4' rotated='true' frameX='-1' frameY='-1' frameWidth='6' frameHeight='4'></SubTexture>
            <SubTexture name="broken" x="3" </TextureAtlas>)",
        R"({"frames": {"a \"1\"": {"frame": {"x":0,"y":0,"w":4,"h":2}, "trimmed": true, "rotated": false,
                "spriteSourceSize": {"x":1,"y":1,"w":4,"h":2}, "sourceSize": {"w":6,"h":4}, "duration": 100},
            "b": {"frame": {"x":8,"y":0,"w":4,"h":2}, "trimmed": true, "rotated": true,
                "spriteSourceSize": {"x":1,"y":1,"w":4,"h":2}, "sourceSize": {"w":6,"h":4}}, "c": 5}})",
    };
    for (const std::string text : descriptions) {
        const auto atlas = text[0] == '<' ? FlxAtlasFrames::fromSparrow(graphic, text)
                                          : FlxAtlasFrames::fromTexturePackerJson(graphic, text, true);
        REQUIRE(atlas->frames->size() == 2);
        // The quotes are escaped differently in the two formats and have to be decoded in both.
        CHECK(atlas->getByName("a \"1\""));
        const auto sprite = add(make<FlxSprite>());
        for (const auto& frame : *atlas->frames) {
            sprite->set_frames(atlas);
            sprite->set_frame(frame);
            CHECK(sprite->width == 6);
            CHECK(at(0, 1) == black);
            CHECK(at(1, 1) == red);
            CHECK(at(2, 2) == red);
            CHECK(at(3, 1) == blue);
            CHECK(at(5, 1) == black);
            // The clip counts from the corner of the whole frame, margin included. It keeps
            // columns 2 and 3 from row 2 on, and has to be turned along for the frame that lies on
            // its side.
            sprite->set_clipRect(make<FlxRect>(2, 2, 2, 2));
            CHECK(at(2, 1) == black);
            CHECK(at(2, 2) == red);
            CHECK(at(3, 2) == blue);
            CHECK(at(4, 2) == black);
            sprite->set_clipRect(nullptr);
        }
        // Taken away so that it can't show through under the sprite of the next atlas.
        sprite->destroy();
    }
    CHECK(FlxAtlasFrames::fromSparrow(nullptr, descriptions[0]) == nullptr);
    // Empties the log, so that the three below can be counted: each unreadable description gives
    // an empty atlas and one message.
    takeLog();
    CHECK(FlxAtlasFrames::fromSparrow(graphic, "missing.xml")->frames->empty());
    CHECK(FlxAtlasFrames::fromSparrow(graphic, "<html>Not found</html>")->frames->empty());
    CHECK(FlxAtlasFrames::fromTexturePackerJson(graphic, "{\"frames\": [")->frames->empty());
    CHECK(takeLog().size() == 3);
    // A line is a name and four numbers: x, y, width and height. The line with a single number is
    // dropped, and a carriage return before the line end does no harm.
    const auto packed = FlxAtlasFrames::fromSpriteSheetPacker(graphic, "a = 0 0 4 2\nb_1 = 8 0 2 4\r\nnonsense = 4\n");
    CHECK(packed->frames->size() == 2);
    CHECK(*(*packed->frames)[1]->name == "b_1");
    const auto endless = FlxAtlasFrames::fromSpriteSheetPacker(graphic, "a = 0 0 1e30 2");
    // The width is cut to 2^24, up to which a float still holds each whole number exactly.
    CHECK((*endless->frames)[0]->width == 1 << 24);
}
