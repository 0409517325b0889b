// Single words and digits: ratings, the countdown, the names of weeks and difficulties.
#include "kit/Canvas.hpp"
#include "kit/Letters.hpp"

using namespace art;

namespace {

constexpr Enamel JADE{hex(0xB8F5E6), hex(0x3CCFB8)}, LILAC{hex(0xE3CCFF), hex(0xA98BE0)},
    SLATE{hex(0xC7CBE0), hex(0x8087B0)};
constexpr Enamel ROSE{hex(0xFFFFFF), hex(0xFFD9E2)}, LEAF{hex(0xDDF7A6), hex(0x7ED957)},
    CORAL{hex(0xFFB0A6), hex(0xFF5F7E)};

// The larger a word, the thinner its outline for its size.
constexpr Enamel thin(Enamel enamel, double edge = .062) {
    enamel.edge = enamel.drop = edge;
    return enamel;
}

struct Sign {
    const char *file, *text;
    int width, height;
    Word word;
    bool onPlate = false;
};
const Sign signs[] = {
    {"sick", "BRAVO!", 330, 130, {74, GOLDEN, .03, -3}, true},
    {"good", "NICE", 330, 130, {74, JADE, .03, -3}, true},
    {"bad", "SHAKY", 330, 130, {74, LILAC, .04, 2}, true},
    {"shit", "FLAT", 330, 130, {74, SLATE, .03, 4}, true},
    {"combo", "COMBO", 330, 130, {68, ROSE, .025, -3}, true},
    {"ready", "READY?", 800, 300, {190, thin(ROSE), .03, -4}},
    {"set", "SET", 600, 340, {230, thin(JADE), .03, 3}},
    {"go", "GO!", 700, 400, {290, thin(GOLDEN), .03, -5}},
    {"Menu_Tracks", "TRACKS", 230, 50, {42, CORAL, 0, 0, 1}},
    {"menudifficulties/easy", "EASY", 308, 70, {58, LEAF, .02, 0, 1}},
    {"menudifficulties/normal", "NORMAL", 308, 70, {58, GOLDEN, .02, 0, 1}},
    {"menudifficulties/hard", "HARD", 308, 70, {58, CORAL, .02, 0, 1}},
    {"storymenu/tutorial", "TUTORIAL", 410, 100, {66, PLAIN_ENAMEL, .02, 0, 1}},
    {"storymenu/week1", "WEEK 1", 410, 100, {80, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week2", "WEEK 2", 410, 100, {80, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week3", "WEEK 3", 410, 100, {80, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week4", "WEEK 4", 410, 100, {80, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week5", "WEEK 5", 410, 100, {80, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week6", "WEEK 6", 410, 100, {80, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week7", "WEEK 7", 410, 100, {80, PLAIN_ENAMEL, .02, 0, 2}},
};

// Covers what jumped up before it, so that never two words are read as one.
void plate(const Canvas& canvas) {
    const int width = canvas.width(), height = canvas.height();
    fill(canvas, slab(1, 1, width - 2, height - 2, 24), INK);
    fill(canvas, slab(7, 7, width - 14, height - 18, 18), hex(0x5A3A8C));
    fill(canvas, slab(7, 11, width - 14, height - 22, 18), hex(0x42286B));
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    const auto picture = [&](const std::string& file, const char* text, int width, int height, const Word& word,
                             bool onPlate) {
        const Canvas canvas(width, height);
        if (onPlate) plate(canvas);
        // Capitals are .71 of the size high; the drop weighs the word down a little.
        write(canvas, {width / 2.0, height / 2.0 + word.size * (.355 - word.enamel.drop / 2)}, text, word);
        canvas.write(images / (file + ".png"));
    };
    for (const Sign& sign : signs) picture(sign.file, sign.text, sign.width, sign.height, sign.word, sign.onPlate);
    for (char digit = '0'; digit <= '9'; digit++)
        picture(std::string("num") + digit, std::string(1, digit).c_str(), 86, 115, {80, thin(ROSE, .07)}, true);
}
