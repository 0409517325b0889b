// The entries of the main menu: their words, and larger, in gold and bobbing once a beat, when they are chosen.
#include "kit/Atlas.hpp"
#include "kit/Letters.hpp"
#include "kit/Notes.hpp"
#include <cmath>
#include <numbers>

using namespace art;

namespace {

// Writes an atlas for each menu entry, with one still frame and BEAT frames for the chosen state.
// drawEntry measures the text to size its frames, then drives the word and the two pointers beside
// it from a single cosine.
constexpr int BEAT = 12; // frames

void pointer(cairo_t* cr, double x, double y, double degrees) {
    cairo_save(cr);
    cairo_translate(cr, x, y);
    cairo_scale(cr, .62, .62);
    note(cr, degrees, LANES[3]);
    cairo_restore(cr);
}

void drawEntry(const std::filesystem::path& folder, const std::string& name, const std::string& text) {
    const Word still{76, PLAIN_ENAMEL}, chosen{94, GOLDEN, .022, -1.5};
    Atlas atlas;
    atlas.add(name + " basic", int(width(text, still)) + 20, 110, [&](cairo_t* cr) {
        write(cr, {width(text, still) / 2 + 10, 76}, text, still);
    });
    const double half = width(text, chosen) / 2;
    for (int frame = 0; frame < BEAT; frame++) {
        // Runs from 1 to -1 at frame 6 and back, so the last frame leads into the first.
        const double swing = std::cos(frame * 2 * std::numbers::pi / BEAT);
        atlas.add(
            name + " white", int(half * 2) + 220, 120,
            [&](cairo_t* cr) {
                // A fresh copy each time, since the factors would otherwise pile up from frame to
                // frame.
                Word word = chosen;
                word.bounce *= swing;
                word.tilt *= swing;
                // Half the frame's width, with 110 on either side of the word for the pointers.
                // Those stand 52 from the word and move by 5, in opposite directions.
                const double middle = half + 110;
                write(cr, {middle, 84}, text, word);
                pointer(cr, middle - half - 52 + swing * 5, 56, 90);
                pointer(cr, middle + half + 52 - swing * 5, 56, -90);
            },
            20);
    }
    atlas.write(folder / ("menu_" + name));
}

} // namespace

void draw(const std::filesystem::path& assets) {
    constexpr std::pair<const char*, const char*> entries[] = {
        {"story_mode", "Story"}, {"freeplay", "Free play"}, {"mods", "Mods"},      {"awards", "Awards"},
        {"credits", "Credits"},  {"donate", "Donate"},      {"options", "Options"}};
    for (const auto& [name, text] : entries) drawEntry(assets / "shared/images/mainmenu", name, text);
}
