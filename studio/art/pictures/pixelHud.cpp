// What lies over the stage where everything is pixel art: notes, words and digits, all at their own size.
#include "kit/Canvas.hpp"
#include "kit/Dots.hpp"
#include "kit/Notes.hpp"

using namespace art;

namespace {

// Turns texts of dots into the pictures of the pixel stage: a sheet of arrows, the trails of held
// notes, three arrows for the colour page, and words and digits. An arrow is drawn only once,
// pointing up; pixelArrow() turns it for the lane and takes its colours from a Tones, so a step of
// an animation is just another set of tones. Words and digits go through one helper in
// drawWords(), which decides whether a plate lies behind them. The three parts share no state, and
// one dot is one pixel of the files.
constexpr int CELL = 17;
// Pointing up: o outline, m main colour, h highlight.
constexpr std::string_view ARROW = ".................\n"
                                   ".......ooo.......\n"
                                   "......ommmo......\n"
                                   ".....ommmmmo.....\n"
                                   "....ommmmmmmo....\n"
                                   "...ommmmhmmmmo...\n"
                                   "..ommmmhhhmmmmo..\n"
                                   ".ommmmhhmhhmmmmo.\n"
                                   "ommmmhhmmmhhmmmmo\n"
                                   "ommmhhmmmmmhhmmmo\n"
                                   "ommmhmmmommmhmmmo\n"
                                   "ommmmmmooommmmmmo\n"
                                   "ommmmmo...ommmmmo\n"
                                   "ommmmo.....ommmmo\n"
                                   ".ommo.......ommo.\n"
                                   "..oo.........oo..\n"
                                   ".................\n";
// All rows are alike, and the end piece begins with the same row, so trail and end meet without a
// seam. Rows are 7 dots and a line break, hence the step of 8 in drawNotes().
constexpr std::string_view TRAIL = "ommhmmo\nommhmmo\nommhmmo\nommhmmo\nommhmmo\nommhmmo\n";
constexpr std::string_view TRAIL_END = "ommhmmo\nommhmmo\nommhmmo\nommmmmo\n.ommmo.\n..ooo..\n";

// The tones in which a step of an animation shows the parts of an arrow.
struct Tones {
    Color outline, body, rim, shade, chevron;
};
constexpr Lane STONE{hex(0x5B4A86), hex(0xCFC3E6), INK};
Tones lit(const Lane& lane) { return {lane.outline, lane.main, lane.rim(), lane.shade(), lane.highlight}; }

void pixelArrow(cairo_t* cr, int lane, const Tones& tones) {
    // Takes a place in the finished picture and looks up the dot of the drawing that lands there.
    // The lanes 0 to 3 point left, down, up and right: in lane 0 the tip, column 8 of row 1, is
    // found at x = 1, y = 8.
    const auto at = [&](int x, int y) { // the drawing, turned to the lane's direction
        const int last = CELL - 1;
        const std::pair<int, int> turned[] = {{last - y, x}, {last - x, last - y}, {x, y}, {y, last - x}};
        const auto [column, row] = turned[lane];
        // Neighbours are asked for beyond the edge too, such as y - 1 in the top row. They count
        // as empty; without this the index would hit a line break or another row.
        if (row < 0 || row > last || column < 0 || column > last) return '.';
        // Each row of the text is one longer than CELL because of its line break.
        return ARROW[size_t(row) * (CELL + 1) + column];
    };
    for (int y = 0; y < CELL; y++)
        for (int x = 0; x < CELL; x++) {
            const char part = at(x, y);
            if (part == '.') continue;
            // The neighbours are those in the turned picture, so the rim is on top and the shade
            // below in all four directions. Pointing up, dot (8, 2) has the outline above it and
            // gets the rim, (8, 9) has the notch below it and gets the shade, and (7, 3) stays
            // plain. Where both would fit, the rim wins.
            const Color body = at(x, y - 1) == 'o' ? tones.rim : at(x, y + 1) == 'o' ? tones.shade : tones.body;
            dot(cr, x, y, part == 'o' ? tones.outline : part == 'h' ? tones.chevron : body);
        }
}

void drawNotes(const std::filesystem::path& folder) {
    const Lane& c = CHANNELS;
    // One entry per row of the sheet, from the top; a row's four arrows differ only in direction.
    // The order within an entry is that of Tones: outline, body, rim, shade, chevron.
    const Tones rows[] = {lit(STONE),
                          lit(c),
                          {c.outline, c.shade(), c.main, c.outline, c.main},
                          {c.highlight, c.highlight, c.highlight, c.highlight, c.main},
                          {c.outline, c.highlight, c.highlight, c.rim(), c.main}};
    const Canvas sheet(4 * CELL, 5 * CELL), ends(4 * 7, 2 * 6);
    for (int lane = 0; lane < 4; lane++) {
        for (int row = 0; row < 5; row++) {
            cairo_save(sheet);
            cairo_translate(sheet, lane * CELL, row * CELL);
            pixelArrow(sheet, lane, rows[row]);
            cairo_restore(sheet);
        }
        for (int y = 0; y < 12; y++)
            for (int x = 0; x < 7; x++) {
                // The upper six rows come from the trail, the lower six from its end: y = 8 reads
                // row 2 of the end. Trails are not turned, so all four lanes get the same one.
                const char part = (y < 6 ? TRAIL : TRAIL_END)[size_t(y % 6) * 8 + x];
                if (part != '.')
                    dot(ends, lane * 7 + x, y, part == 'o' ? c.outline : part == 'h' ? c.highlight : c.main);
            }
    }
    sheet.write(folder / "pixelUI/noteSkins/NOTE_assets.png");
    ends.write(folder / "pixelUI/noteSkins/NOTE_assetsENDS.png");
}

// For the page that sets the colours: an arrow of stone in which one part after the other shines.
void drawNoteParts(const std::filesystem::path& folder) {
    const Color dark = hex(0x37264F), stone = hex(0x6C5A8C), pale = hex(0x9484B0);
    const Tones parts[] = {
        {dark, GOLD, GOLD, GOLD, pale}, {dark, stone, stone, stone, WHITE}, {GOLD, stone, stone, stone, pale}};
    const Canvas canvas(3 * CELL, CELL);
    for (const Tones& tones : parts) {
        // Lane 2 is the drawing as it stands. The translation after it adds up, which puts the
        // arrows at 0, 17 and 34.
        pixelArrow(canvas, 2, tones);
        cairo_translate(canvas, CELL, 0);
    }
    canvas.write(folder / "noteColorMenu/notePixel.png");
}

// The place in the list is the digit itself, as drawWords() names the files by it.
constexpr std::string_view DIGITS[] = {
    ".###.\n##.##\n##.##\n##.##\n##.##\n##.##\n.###.\n", "..##.\n.###.\n..##.\n..##.\n..##.\n..##.\n.####\n",
    ".###.\n##.##\n...##\n..##.\n.##..\n##...\n#####\n", "####.\n...##\n...##\n.###.\n...##\n...##\n####.\n",
    "##.##\n##.##\n##.##\n#####\n...##\n...##\n...##\n", "#####\n##...\n####.\n...##\n...##\n##.##\n.###.\n",
    ".###.\n##...\n####.\n##.##\n##.##\n##.##\n.###.\n", "#####\n...##\n...##\n..##.\n..##.\n.##..\n.##..\n",
    ".###.\n##.##\n##.##\n.###.\n##.##\n##.##\n.###.\n", ".###.\n##.##\n##.##\n##.##\n.####\n...##\n.###.\n"};

// As under the ratings of the other stages.
void plate(const Canvas& canvas) {
    const int width = canvas.width(), height = canvas.height();
    // Two crossing blocks leave the four corner dots open, which rounds the plate. The fill then
    // spares one row of ink at the top and two at the bottom, so the lower edge looks thicker.
    block(canvas, 1, 0, width - 2, height, INK);
    block(canvas, 0, 1, width, height - 2, INK);
    block(canvas, 1, 1, width - 2, height - 3, hex(0x42286B));
    block(canvas, 1, 1, width - 2, 1, hex(0x5A3A8C));
}

void drawWords(const std::filesystem::path& folder) {
    const Enamel mint{hex(0xB8F5E6), hex(0x3CCFB8)}, lilac{hex(0xE3CCFF), hex(0xA98BE0)},
        slate{hex(0xC7CBE0), hex(0x8087B0)};
    const Enamel rose{hex(0xFFFFFF), hex(0xFFD9E2)};
    const struct {
        const char *file, *text;
        Enamel enamel;
        bool large;
    } words[] = {{"sick", "BRAVO!", GOLDEN, false}, {"good", "NICE", mint, false},   {"bad", "SHAKY", lilac, false},
                 {"shit", "FLAT", slate, false},    {"combo", "COMBO", rose, false}, {"ready", "READY?", rose, true},
                 {"set", "SET", mint, true},        {"date", "GO!", GOLDEN, true}};
    const auto picture = [&](const std::string& file, const Dots& dots, const Enamel& enamel, int width, int height) {
        const Canvas canvas(width, height);
        // Large words get a canvas just two dots wider than themselves, which is not enough for a
        // plate. The small ones have 58, so each word narrower than 56 dots gets one.
        const bool onPlate = width > dots.width + 2;
        if (onPlate) plate(canvas);
        // Odd remainders go below and to the right: the three spare rows of a large word become
        // one above and two below.
        write(canvas, (width - dots.width) / 2, (height - dots.height) / 2, dots, enamel);
        canvas.write(folder / (file + "-pixel.png"));
    };
    for (const auto& [file, text, enamel, large] : words) {
        const Dots word = pixelWord(text, 1), big = word.doubled();
        if (large) picture(file, big, enamel, big.width + 2, big.height + 3);
        else picture(file, word, enamel, 58, 20);
    }
    for (int i = 0; i < 10; i++) picture("num" + std::to_string(i), Dots(DIGITS[i]), rose, 9, 12);
}

} // namespace

void draw(const std::filesystem::path& assets) {
    drawNotes(assets / "shared/images");
    drawNoteParts(assets / "shared/images");
    drawWords(assets / "shared/images/pixelUI");
}
