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
    double plate = 0; // its height, at the lower end: so ratings leave gf's face free
};
const Sign signs[] = {
    {"sick", "BRAVO!", 300, 214, {66, GOLDEN, .03, -3}, 104},
    {"good", "NICE", 300, 214, {66, JADE, .03, -3}, 104},
    {"bad", "SHAKY", 300, 214, {66, LILAC, .04, 2}, 104},
    {"shit", "FLAT", 300, 214, {66, SLATE, .03, 4}, 104},
    {"combo", "COMBO", 300, 214, {60, ROSE, .025, -3}, 104},
    {"ready", "READY?", 800, 300, {190, thin(ROSE), .03, -4}},
    {"set", "SET", 600, 340, {230, thin(JADE), .03, 3}},
    {"go", "GO!", 700, 400, {290, thin(GOLDEN), .03, -5}},
    {"Menu_Tracks", "TRACKS", 230, 50, {42, CORAL, 0, 0, 1}},
    {"menudifficulties/easy", "EASY", 308, 70, {58, LEAF, .02, 0, 1}},
    {"menudifficulties/normal", "NORMAL", 308, 70, {58, GOLDEN, .02, 0, 1}},
    {"menudifficulties/hard", "HARD", 308, 70, {58, CORAL, .02, 0, 1}},
    {"storymenu/tutorial", "TUTORIAL", 410, 82, {66, PLAIN_ENAMEL, .02, 0, 1}},
    {"storymenu/week1", "WEEK 1", 410, 82, {72, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week2", "WEEK 2", 410, 82, {72, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week3", "WEEK 3", 410, 82, {72, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week4", "WEEK 4", 410, 82, {72, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week5", "WEEK 5", 410, 82, {72, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week6", "WEEK 6", 410, 82, {72, PLAIN_ENAMEL, .02, 0, 2}},
    {"storymenu/week7", "WEEK 7", 410, 82, {72, PLAIN_ENAMEL, .02, 0, 2}},
};

// Covers what jumped up before it, so that never two words are read as one.
void plate(const Canvas& canvas, double height) {
    const double width = canvas.width(), top = canvas.height() - height;
    fill(canvas, slab(1, top + 1, width - 2, height - 2, 22), INK);
    fill(canvas, slab(7, top + 7, width - 14, height - 18, 16), hex(0x5A3A8C));
    fill(canvas, slab(7, top + 11, width - 14, height - 22, 16), hex(0x42286B));
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    const auto picture = [&](const Sign& sign, const std::string& file, const std::string& text) {
        const Canvas canvas(sign.width, sign.height);
        if (sign.plate > 0) plate(canvas, sign.plate);
        const double middle = sign.height - (sign.plate > 0 ? sign.plate : sign.height) / 2;
        // Capitals are .71 of the size high; the drop weighs the word down a little.
        write(canvas, {sign.width / 2.0, middle + sign.word.size * (.355 - sign.word.enamel.drop / 2)}, text,
              sign.word);
        canvas.write(images / (file + ".png"));
    };
    for (const Sign& sign : signs) picture(sign, sign.file, sign.text);
    const Sign digit{"num", "", 86, 115, {80, thin(ROSE, .07)}, 115};
    for (char number = '0'; number <= '9'; number++) picture(digit, std::string("num") + number, {number});
}
