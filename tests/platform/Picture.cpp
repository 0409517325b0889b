/*
 * Reads PNG pictures from files and from bytes written into the code and compares their pixels
 * with known colours. pixelOf() turns 0xAARRGGBB into the form a Picture stores, and color() gives
 * it back. Broken input has to end in a std::runtime_error whose message names the file and fits
 * on one line.
 */
#include "platform/Picture.hpp"

#include "TestFolder.hpp"

#include <doctest/doctest.h>
#include <stdexcept>

using platform::Picture;

namespace {
// The view points into the string, which has to live through the call. The number says by how much
// the picture is made smaller.
Picture decode(const std::string& file, int times = 1) {
    return Picture::decode({reinterpret_cast<const uint8_t*>(file.data()), file.size()}, times);
}
} // namespace

TEST_CASE("Pictures survive a file, and broken ones say what is wrong in one line") {
    const TestFolder folder;
    Picture picture(4, 4, Picture::pixelOf(0xFF00FF00));
    picture.fill(2, 2, 2, 2, Picture::pixelOf(0x80FFFFFF));
    picture.savePng("a.png");
    const Picture read = Picture::load("a.png");
    CHECK(read.pixels == picture.pixels);
    CHECK(read.color(3, 3) == 0x80FFFFFF);
    // One step to the right of the picture reads as 0 and not as the first pixel of the next row.
    CHECK(read.color(4, 0) == 0);

    const std::string good = files::read("a.png").value();
    std::vector<std::string> all{"text", good};
    // Width and height are four bytes each from 16 and from 20, highest byte first, so this makes
    // both 0x7F000004.
    all.back()[16] = all.back()[20] = 0x7F; // 2 billion pixels a side
    all.push_back(good);
    all.back()[17] = all.back()[21] = 0x3F; // 16,128 a side
    // Cuts the file at each length up to the start of its last chunk, which has four bytes of
    // length before its name. That chunk holds no pixels, so a cut inside it isn't tried.
    for (size_t length = 0; length < good.find("IEND") - 4; ++length) all.push_back(good.substr(0, length));
    for (const std::string& broken : all) {
        CAPTURE(broken.size());
        files::write("a.png", broken);
        // Stays empty if nothing is thrown, and then the first check below fails.
        std::string message;
        try {
            Picture::load("a.png");
        } catch (const std::runtime_error& error) { message = error.what(); }
        CHECK(message.starts_with("Picture \"a.png"));
        CHECK(message.find('\n') == std::string::npos);
    }
    CHECK_THROWS_AS(Picture::load("none.png"), std::runtime_error);
}

TEST_CASE("A grey picture may have a transparent colour") {
    using namespace std::string_literals;
    // The bytes contain zeros, so the literal needs its s: as a plain C string it would end at the
    // first of them.
    const Picture picture = decode("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\2\0\0\0\1\b\0\0\0\0\xD1\x49\x20\x56"
                                   "\0\0\0\2tRNS\0\x20\x4D\xFD\xED\xF0\0\0\0\vIDATx\xDA\x63\xA8\x57\0\0\1!\0\xA0"
                                   "\xCD*\xEC\x4F\0\0\0\0IEND\xAE\x42\x60\x82"s);
    CHECK(picture.color(0, 0) == 0xFF7F7F7F);
    // Not just the alpha is 0 but the colour as well.
    CHECK(picture.color(1, 0) == 0);
}

TEST_CASE("Of 16 bits a colour the nearest 8 remain, and of half a grey always the same") {
    using namespace std::string_literals;
    const Picture picture = decode("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\2\0\0\0\1\x10\2\0\0\0+\xD0\x34\x9E"
                                   "\0\0\0\x15IDATx\xDA\x63\xA8\xFF\xDF\xC0\xD0\xD0\xC0\xC8\xD8\xC8\xF0\xFF?\0\"\x82"
                                   "\5\x80\x92i\t2\0\0\0\0IEND\xAE\x42`\x82"s);
    CHECK(picture.color(0, 0) == 0xFF7F7F80); // 7FFF, 8000, 8080
    // 8100 is 33024, and 33024 / 257 is just below 128.5, so 80 is nearest. Taking the upper byte
    // would give 81.
    CHECK(picture.color(1, 0) == 0xFF0180FF); // 0101, 8100, FFFF
}

TEST_CASE("A picture can be read smaller") {
    const TestFolder folder;
    Picture picture(5, 3, Picture::pixelOf(0xFF000000));
    picture.fill(0, 0, 1, 2, Picture::pixelOf(0xFFFF0000));
    picture.fill(4, 2, 1, 1, Picture::pixelOf(0xFF0000FF));
    picture.savePng("a.png");
    const Picture small = Picture::load("a.png", 2);
    // Sizes are rounded up: 5 / 2 becomes 3 and 3 / 2 becomes 2, so the last column and row keep a
    // block of their own.
    CHECK(small.width == 3);
    CHECK(small.height == 2);
    // Two of the four pixels in this block are red and two are black, hence half of the red.
    CHECK(small.color(0, 0) == 0xFF800000);
    CHECK(small.color(1, 0) == 0xFF000000);
    // The corner block has a single pixel. The mean is taken over the pixels that exist; over four
    // it would be a dark blue.
    CHECK(small.color(2, 1) == 0xFF0000FF); // all that is left for the corner
}

TEST_CASE("An interlaced picture arrives whole") {
    using namespace std::string_literals;
    const std::string file("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\5\0\0\0\3\b\6\0\0\1,1\xF5n\0\0\0\x1AIDAT\b"
                           "\xD7\x63`\xF8\xCF\xF0\x9F\1\x13\xFCg`\xA8g\xC0\5\xFE\xA3\xE8\0\0\xD9U\5{.\x9F"
                           "\x44\xDD\0\0\0\0IEND\xAE\x42`\x82"s);
    const Picture picture = decode(file);
    CHECK(picture.color(0, 0) == 0xFF00FF00);
    CHECK(picture.color(1, 1) == 0xFF0000FF);
    CHECK(picture.color(4, 2) == 0x7FFF0000);
    CHECK(picture.color(3, 2) == 0);
    // Interlaced pixels come in several passes, so a block of 2 by 2 isn't complete until late.
    // Shrinking while reading has to give the same as shrinking the finished picture.
    CHECK(decode(file, 2).pixels == picture.shrunk(2).pixels);
}
