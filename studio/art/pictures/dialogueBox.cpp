// The boxes in which week 6 talks and who talks in them, in pixel art. A frame covers the screen; text begins 41 in and
// 84 down.
#include "figures/Bf.hpp"
#include "figures/Senpai.hpp"
#include "kit/Atlas.hpp"
#include "kit/Dots.hpp"
#include <cmath>

using namespace art;

namespace {

// Builds the pixel-art frames of the dialogue scenes: boxes that open, portraits that slide in, an
// angry speaker with his box, and a small pointer. draw feeds drawBox a list of opening amounts,
// and drawPortrait feeds bust a list of distances, one frame for each value. These frames share
// one size and use fixed places in it, so a portrait and a box line up when one is laid over the
// other. The pointer alone has a small canvas of its own.
constexpr int WIDTH = 230, HEIGHT = 125;

// Colours from the rim inwards; shade is a stripe near the lower edge of the paper.
struct Box {
    Color line, frame, trim, paper, shade;
};
constexpr Box calm{INK, hex(0x6A4AA8), hex(0xE3C6EE), hex(0xFFF1D6), hex(0xF2D3B8)};
constexpr Box haunted{hex(0x12061F), hex(0x7B2FD0), hex(0xFF3D5E), hex(0x1E0B33), hex(0x120620)};

// Corners are cut in steps of one pixel.
void plate(cairo_t* cr, double x, double y, double width, double height, Color color) {
    // Three overlapping blocks, each a pixel wider at both sides and a pixel shorter above and
    // below, make the steps. A plate 5 high has blocks of 5, 3 and 1.
    block(cr, x + 2, y, width - 4, height, color);
    block(cr, x + 1, y + 1, width - 2, height - 2, color);
    block(cr, x, y + 2, width, height - 4, color);
}

// `open` is how much of its height shows.
void drawBox(cairo_t* cr, const Box& box, double open) {
    cairo_set_antialias(cr, CAIRO_ANTIALIAS_NONE);
    // The box grows both ways from row 98, rounded to whole pixels: .45 gives a height of 22 from
    // row 87, and 1 gives 48 from row 74. Values above 1 overshoot, 1.06 to 51.
    const double height = std::round(48 * open), x = 30, y = 98 - std::round(height / 2), width = 170;
    // Too low for the nested plates, so a plain bar stands in; .1 gives a height of 5 and ends up
    // here.
    if (height < 8) return plate(cr, x + 20, 95, width - 40, 5, box.line);
    // Each plate covers the middle of the one before, which leaves rims of 1 pixel of line, 2 of
    // frame and 1 of trim.
    plate(cr, x, y, width, height, box.line);
    plate(cr, x + 1, y + 1, width - 2, height - 2, box.frame);
    plate(cr, x + 3, y + 3, width - 6, height - 6, box.trim);
    plate(cr, x + 4, y + 4, width - 8, height - 8, box.paper);
    block(cr, x + 6, y + height - 6, width - 12, 2, box.shade);
    // Corner pieces appear from full size on, so they show at 1.06 and 1.02 but not at .95.
    if (open < 1) return;
    for (const double corner : {x + 1, x + width - 8})
        for (const double edge : {y + 1, y + height - 8}) {
            block(cr, corner, edge, 7, 7, box.line);
            block(cr, corner + 1, edge + 1, 5, 5, box.trim);
            block(cr, corner + 2, edge + 2, 3, 3, box.frame);
        }
}

constexpr Box furious{INK, hex(0xC8304A), hex(0xFFD0B8), hex(0xFFF1D6), hex(0xF2B8A0)};

// Down to the waist, which the box hides.
void bust(cairo_t* cr, double x, const Figure& figure, bool left, double unit) {
    cairo_save(cr);
    cairo_set_antialias(cr, CAIRO_ANTIALIAS_NONE);
    // The clip ends at row 97, below the top of a full box at row 74, so the box hides the cut.
    // Restoring afterwards matters, as a box may be drawn next on the same context.
    cairo_rectangle(cr, -20, -20, WIDTH + 40, 20 + 97);
    cairo_clip(cr);
    stand(cr, {std::round(x), 115}, figure, {.left = left, .pixel = unit});
    cairo_restore(cr);
}

// Slides in from its side and swings back a little.
void drawPortrait(const std::filesystem::path& folder, const char* file, const char* name, const Figure& figure,
                  bool left, double unit) {
    Atlas atlas;
    // Distance from the resting place, passing it by 5 before settling at 0. The first frame is
    // off the screen: 172 + 70 = 242 is beyond the width, 62 - 70 = -8 before it.
    for (const double away : {70.0, 30.0, 8.0, -5.0, -3.0, 0.0})
        atlas.add(name, WIDTH, HEIGHT,
                  [&](cairo_t* cr) { bust(cr, left ? 172 + away : 62 - away, figure, left, unit); });
    atlas.write(folder / file);
}

void drawFuriousBox(const std::filesystem::path& folder) {
    Pose pose = senpaiPose(Dir::Front);
    pose.brow = -1;
    pose.mouth = Mouth::Ah;
    Atlas atlas;
    constexpr std::pair<double, double> shakes[] = {{0, 9}, {-3, -4}, {3, 2}, {-1, -1}, {0, 0}};
    for (const auto& [x, y] : shakes)
        atlas.add("SENPAI ANGRY IMPACT SPEECH instance 1", WIDTH, HEIGHT, [&](cairo_t* cr) {
            // Moves speaker and box together, so it must come before both; the box comes last to
            // cover the waist.
            cairo_translate(cr, x, y);
            bust(
                cr, 66, [&](Pen& pen) { senpai(pen, pose); }, false, 5);
            drawBox(cr, furious, 1);
        });
    atlas.write(folder / "pixelUI/dialogueBox-senpaiMad");
}

// A wing that points on.
constexpr std::string_view WING = "....ooo.........\n"
                                  "...owwwoo.......\n"
                                  "..owwwwwwoo.....\n"
                                  ".owwwwwwwwwoo...\n"
                                  "owwwwwwwwwwwwoo.\n"
                                  "owwwwwwwwwwwwwwo\n"
                                  "osswwwwwwwwwwoo.\n"
                                  "osswwwwwwwwoo...\n"
                                  ".osswwwwwwo.....\n"
                                  "..osswwwwo......\n"
                                  "...ossswo.......\n"
                                  "....oooo........\n"
                                  "................\n";

void drawWing(const std::filesystem::path& folder) {
    const Canvas canvas(16, 13);
    for (int y = 0; y < 13; y++)
        for (int x = 0; x < 16; x++) {
            // A row is 16 signs and a line break, hence 17 from one row to the next.
            const char part = WING[size_t(y) * 17 + x];
            // Dots stay transparent; any sign other than o and s turns white.
            if (part != '.') dot(canvas, x, y, part == 'o' ? INK : part == 's' ? hex(0xCFC3E6) : WHITE);
        }
    canvas.write(folder / "hand_textbox.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path school = assets / "shared/images/weeb", folder = school / "pixelUI";
    Atlas normal, evil;
    for (const double open : {.1, .45, .8, 1.06, 1.0})
        normal.add("Text Box Appear instance 1", WIDTH, HEIGHT, [&](cairo_t* cr) { drawBox(cr, calm, open); });
    // Flickers open and shut on the way, but like the calm list it ends at 1.0, the full box.
    for (const double open : {.1, .3, .1, .5, .2, .7, .9, .6, 1.06, .95, 1.02, 1.0})
        evil.add("Spirit Textbox spawn instance 1", WIDTH, HEIGHT, [&](cairo_t* cr) { drawBox(cr, haunted, open); });
    normal.write(folder / "dialogueBox-pixel");
    evil.write(folder / "dialogueBox-evil");
    drawWing(folder);
    drawFuriousBox(school);
    drawPortrait(
        school, "senpaiPortrait", "Senpai Portrait Enter", [](Pen& pen) { senpai(pen, senpaiPose(Dir::Idle)); }, false,
        5);
    drawPortrait(
        school, "bfPortrait", "Boyfriend portrait enter", [](Pen& pen) { bf(pen, bfPose(Dir::Idle)); }, true, 4);
}
