// A badge for each row of the credits: what it does for the game, not whose it is.
#include "kit/Canvas.hpp"
#include "kit/Letters.hpp"
#include "kit/Pen.hpp"

using namespace art;

namespace {

// Draws small signs about the origin and saves one PNG for each row of a table. A sign is a
// function that lays parts on a Pen from back to front, so later shapes cover earlier ones and
// hide their joins. The table ties a file name and a plate colour to such a sign. draw goes
// through it, paints the plate, stands the sign on it a little reduced and writes the result.
constexpr Color PAPER = hex(0xFFE9C8), STEEL = hex(0xCFC3E6), SHADOW = hex(0x4D2C7D), CORAL = hex(0xFF5F7E);

// Two letters of that font, without lines inside, as some are thin.
Figure letter(const char* font) {
    // The closure keeps the pointer and not the characters, so what font points to must outlive
    // the Figure, as a string literal does.
    return [font](Pen& pen) { pen.part(letters("Aa", 78, font).by(move(0, 27)), WHITE, {}, {0, 0, false}); };
}
void piano(Pen& pen) {
    pen.part(slab(-46, -32, 92, 64, 8), WHITE, [&] {
        // Lines at -23, 0 and 23 split the 92 wide slab into four white keys of 23; the black
        // keys, 14 wide, sit across the same three lines.
        for (const double x : {-23.0, 0.0, 23.0}) pen.stroke(line({{x, -32}, {x, 32}}), 3.5);
        for (const double x : {-23.0, 0.0, 23.0}) pen.patch(slab(x - 7, -34, 14, 38, 4), INK);
    });
}
void twoTones(Pen& pen) {
    pen.rod(line({{-22, 24}, {-22, -32, true}, {32, -40, true}, {32, 14}}), 13, GOLD);
    // A head's centre lies 10 left of its stem's foot and 2 below it (-22, 24 gives -32, 26), so
    // an oval reaching 17 to either side covers the end of the rod.
    for (const Point head : {Point{-32, 26}, Point{22, 16}}) pen.part(oval(head.x, head.y, 17, 13, -20), GOLD);
}
void brush(Pen& pen) {
    // Built upright and turned as a whole. The handle ends at 4 where the collar has begun at -2,
    // and the collar ends at 16 where the hair has begun at 14, so no gap opens between them.
    pen.in(turn(40), [&] {
        pen.part(slab(-8, -58, 16, 62, 7), GOLD);
        pen.part(slab(-13, -2, 26, 18, 5), STEEL);
        pen.part(blob({{-13, 14}, {13, 14}, {15, 34}, {0, 60, true}, {-15, 34}}), CORAL);
    });
}
void landscape(Pen& pen) {
    pen.part(slab(-46, -38, 92, 76, 10), GOLD);
    pen.part(slab(-34, -26, 68, 52, 4), hex(0x8FD3F5), [&] {
        pen.patch(oval(16, -10, 9, 9), WHITE);
        pen.patch(blob({{-50, 30}, {-14, -8}, {12, 14}, {24, 6}, {50, 34}, {0, 50}}), hex(0x3F9E6A));
    });
}
void window(Pen& pen) {
    pen.part(slab(-46, -38, 92, 76, 12), PAPER, [&] {
        pen.patch(slab(-50, -42, 100, 26, 0), SHADOW);
        for (int i = 0; i < 3; i++) pen.patch(oval(-32 + i * 15, -27, 5, 5), i == 0 ? CORAL : i == 1 ? GOLD : MINT);
    });
    pen.stroke(line({{-26, 4}, {20, 4}}), 7, hex(0xC98FB0));
    pen.stroke(line({{-26, 20}, {4, 20}}), 7, hex(0xC98FB0));
}
void chip(Pen& pen) {
    // Three pins above the body, turned by quarters, make twelve. They start at -30, inside the
    // body's edge at -34, so the body has to come after them to cover their inner ends.
    for (const double degrees : {0.0, 90.0, 180.0, 270.0})
        for (const double x : {-20.0, 0.0, 20.0})
            pen.in(turn(degrees), [&] { pen.rod(line({{x, -30}, {x, -46}}), 9, GOLD); });
    pen.part(slab(-34, -34, 68, 68, 10), SHADOW, [&] { pen.patch(slab(-17, -17, 34, 34, 6), MINT); });
}
void nib(Pen& pen) {
    pen.in(turn(35), [&] {
        pen.part(slab(-17, -58, 34, 28, 7), CORAL);
        pen.part(blob({{-17, -30, true}, {17, -30, true}, {25, 4}, {0, 58, true}, {-25, 4}}), STEEL);
        pen.stroke(line({{0, 6}, {0, 48}}), 5);
        pen.patch(oval(0, 2, 6.5, 6.5), INK);
    });
}
void loudspeaker(Pen& pen) {
    pen.part(slab(-34, -48, 68, 96, 14), SHADOW);
    pen.part(oval(0, 16, 24, 24), CORAL, [&] { pen.patch(oval(0, 16, 10, 10), INK); });
    pen.part(oval(0, -26, 12, 12), CORAL, [&] { pen.patch(oval(0, -26, 4.5, 4.5), INK); });
}
void cassette(Pen& pen) {
    pen.part(slab(-50, -34, 100, 68, 10), PAPER, [&] { pen.patch(slab(-52, 16, 104, 20, 0), CORAL); });
    pen.part(slab(-32, -18, 64, 26, 13), SHADOW, {}, FLAT);
    for (const double x : {-19.0, 19.0}) pen.patch(oval(x, -5, 7.5, 7.5), WHITE);
}
void suitcase(Pen& pen) {
    pen.rod(line({{-16, -28}, {-16, -44}, {16, -44}, {16, -28}}), 11, SHADOW);
    pen.part(slab(-48, -30, 96, 66, 12), hex(0xE8A152));
    // x is the left edge, not the middle: 12 wide straps from -34 to -22 and from 22 to 34 mirror
    // each other.
    for (const double x : {-34.0, 22.0}) pen.part(slab(x, -30, 12, 66, 2), hex(0xB06A5C), {}, FLAT);
    pen.part(slab(-9, -6, 18, 16, 4), GOLD, {}, FLAT);
}
void scroll(Pen& pen) {
    pen.part(slab(-32, -40, 64, 80, 4), PAPER);
    // The middle line starts further in, at -8, and the last one stops short, at 6. Comparing
    // doubles with == works here because y comes straight from the list of whole numbers.
    for (const double y : {-20.0, -4.0, 12.0})
        pen.stroke(line({{y == -4 ? -8.0 : -20.0, y}, {y == 12 ? 6.0 : 20.0, y}}), 6, hex(0xA45CFF));
    for (const double y : {-42.0, 42.0}) pen.part(slab(-43, y - 10, 86, 20, 10), GOLD);
}
void lens(Pen& pen) {
    pen.rod(line({{16, 16}, {42, 42}}), 20, GOLD);
    pen.part(oval(-9, -9, 35, 35), STEEL);
    pen.part(oval(-9, -9, 23, 23), hex(0x8FD3F5), [&] { pen.patch(oval(-18, -18, 7, 7), WHITE); });
}
void abacus(Pen& pen) {
    pen.part(slab(-46, -42, 92, 84, 12), GOLD);
    pen.part(slab(-34, -30, 68, 60, 4), PAPER, {}, FLAT);
    // Places along the rod, a row for each rod. Neighbours are at least 16 apart and a bead is 13
    // wide, so they never overlap.
    constexpr double beads[3][3] = {{-24, -8, 22}, {-24, 6, 22}, {-8, 8, 24}};
    for (int row = 0; row < 3; row++) {
        const double y = -18 + row * 18;
        pen.stroke(line({{-34, y}, {34, y}}), 3.5);
        for (const double x : beads[row]) pen.patch(oval(x, y, 6.5, 8), row == 1 ? hex(0x2EB6FF) : CORAL);
    }
}
void plaster(Pen& pen) {
    // The square pad looks the same after a quarter turn, so the pads of both strips coincide and
    // the second hides the crossing. The holes below are drawn outside the turn and stay in an
    // upright grid.
    for (const double degrees : {-45.0, 45.0})
        pen.in(turn(degrees), [&] {
            pen.part(slab(-54, -17, 108, 34, 17), hex(0xFFC79A),
                     [&] { pen.patch(slab(-17, -17, 34, 34, 0), hex(0xFFE2C4)); });
        });
    for (const double x : {-6.0, 6.0})
        for (const double y : {-6.0, 6.0}) pen.patch(oval(x, y, 2.8, 2.8), hex(0xB06A5C));
}
void gear(Pen& pen) {
    // A slab reaches from -52 to 52 and so makes two opposite teeth; four of them, 45 degrees
    // apart, give eight.
    for (int tooth = 0; tooth < 4; tooth++)
        pen.in(turn(tooth * 45), [&] { pen.part(slab(-11, -52, 22, 104, 6), STEEL); });
    // Without a line of its own the disc merges with the teeth; a line would cut them off from the
    // body.
    pen.part(oval(0, 0, 37, 37), STEEL, {}, {.line = false});
    pen.part(oval(0, 0, 15, 15), SHADOW);
}
void ruler(Pen& pen) {
    pen.part(cut({{-42, 42, 8}, {-42, -46, 8}, {46, 42, 8}}), GOLD, [&] {
        for (const double y : {-14.0, 2.0, 18.0}) pen.stroke(line({{-44, y}, {-30, y}}), 5);
    });
    pen.part(cut({{-20, 22, 4}, {-20, 2, 4}, {1, 22, 4}}), SHADOW);
}
void bolt(Pen& pen) {
    pen.part(cut({{10, -56, 5}, {-32, 8, 5}, {-6, 8, 3}, {-14, 56, 5}, {32, -14, 5}, {6, -14, 3}}), GOLD);
}
void tick(Pen& pen) {
    pen.part(slab(-40, -40, 80, 80, 16), WHITE);
    pen.stroke(line({{-20, 2}, {-5, 18, true}, {24, -18}}), 14, hex(0x3CB54A));
}

// name becomes the file name, so two rows with the same one would write to the same path.
const struct {
    const char* name;
    unsigned color;
    Figure sign;
} badges[] = {
    {"round-letter", 0xFF7FB0, letter(ROUND)},
    {"dotted-letter", 0x7C5AB4, letter(DOTS)},
    {"small-letter", 0x4FB3A5, letter(PLAIN)},
    {"plain-letter", 0xF0A03C, letter("Open Sans")},
    {"piano", 0xF2784B, piano},
    {"tones", 0x5B8DEF, twoTones},
    {"brush", 0x7ED0C8, brush},
    {"landscape", 0x7652B8, landscape},
    {"window", 0x4C7FD0, window},
    {"chip", 0x8E6FD8, chip},
    {"nib", 0x4FB37A, nib},
    {"loudspeaker", 0xFF9F43, loudspeaker},
    {"cassette", 0x5FA8D3, cassette},
    {"suitcase", 0xE0637C, suitcase},
    {"scroll", 0x3F5FBF, scroll},
    {"lens", 0xC98B4B, lens},
    {"abacus", 0x3FA7A0, abacus},
    {"plaster", 0xD71A39, plaster},
    {"gear", 0xB05FC0, gear},
    {"ruler", 0x5AA469, ruler},
    {"bolt", 0x6C7A89, bolt},
    {"tick", 0xFF86AE, tick},
};

} // namespace

void draw(const std::filesystem::path& assets) {
    for (const auto& [name, color, sign] : badges) {
        const Canvas canvas(150, 150);
        // The plate runs from 12 to 138 on the canvas, which leaves a margin of 12 on all sides.
        // It has to be painted before the sign.
        stand(canvas, {75, 75}, [&](Pen& pen) { pen.part(slab(-63, -63, 126, 126, 38), hex(color)); });
        stand(canvas, {75, 75}, sign, {.size = .86});
        canvas.write(assets / "shared/images/credits" / (std::string(name) + ".png"));
    }
}
