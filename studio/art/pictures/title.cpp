// The title: the logo that jumps with the beat, the prompt, and the emblem of the intro's joke.
#include "kit/Atlas.hpp"
#include "kit/Letters.hpp"
#include "kit/Pen.hpp"

using namespace art;

namespace {

constexpr double SIZE = 111; // of the logo's letters
// All are shares of SIZE: the ink is 9.4 wide, the drop 11.1 deep and the cream rim beyond the ink
// 5. The frame in drawLogo() is fixed and does not follow SIZE.
constexpr double EDGE = SIZE * .085, DROP = SIZE * .1, HALO = SIZE * .045;
constexpr Color CREAM = {1, .95, .84}, EMBER = hex(0xFF8A3C);

// TEMPOVIA on a shallow arch. The O is a loudspeaker with the fennec's ears.
struct Logo {
    static constexpr const char* text = "TEMPOVIA";
    // Index of the O in text: the letter loops leave it out and drawSpeaker() fills its place. The
    // loops count to 8, so text, lifts and tilts need eight entries each.
    static constexpr int speaker = 4;
    static constexpr double lifts[] = {.02, -.03, .03, -.02, .04, -.03, .02, -.01},
                            tilts[] = {-5, 3, -3, 4, 0, -4, 4, -3};

    double beat; // 1 on the beat: how far the cone jumps and the ears stand up

    // Gives a letter's place relative to the middle of the word. In the end before holds the
    // widths of all letters to the left plus half its own.
    static Matrix place(int index) {
        double before = 0, total = 0;
        for (int i = 0; i < 8; i++) {
            const double width = advance(std::string(1, text[i]), SIZE) - SIZE * .012;
            before += i < index ? width : i == index ? width / 2 : 0;
            total += width;
        }
        const double x = before - total / 2;
        // With a total of 640 and x at -280, the first letter sinks by 12.25 for the arch, besides
        // its own 2.2, and turns by -5 - 3.9 degrees.
        return move(x, lifts[index] * SIZE + x * x / total * .1) * turn(tilts[index] + x / total * 9);
    }

    void drawSpeaker(Pen& pen) const {
        // Drawn for letters of size 100, then scaled by 1.11. The move of .36 goes from the line
        // the letters stand on up to the middle of the capitals.
        pen.in(place(speaker) * move(0, -SIZE * .36) * scale(SIZE / 100, SIZE / 100), [&] {
            for (const double side : {-1.0, 1.0})
                pen.in(move(side * 19, -27) * scale(side, 1) * turn(30 - beat * 10), [&] {
                    pen.part(blob({{-15, 8}, {-21, -18}, {-12, -46}, {7, -64}, {22, -42}, {24, -14}, {15, 8}}),
                             hex(0xF9B96A), [&] {
                                 pen.patch(
                                     blob({{-7, 8}, {-12, -18}, {-4, -38}, {7, -51}, {15, -36}, {16, -14}, {9, 8}}),
                                     hex(0xF27F6E));
                             });
                });
            // The ears are done, so the box covers their roots. On the beat the cone grows from 30
            // to 34 and the dome from 12 to 16, inside a box that stays at 40.
            const double jump = beat * 4;
            pen.part(oval(0, 0, 40, 40), GOLD);
            pen.part(oval(0, 0, 30 + jump, 30 + jump), hex(0xFF6F5C), {}, {5, 3, true, INK});
            pen.part(oval(0, -jump * .4, 12 + jump, 12 + jump), hex(0xFFF3D0), {}, {4, 2, true, INK});
        });
    }

    // Everything in one colour, `reach` wider than it is, with the drop below.
    void drawShadow(cairo_t* cr, Color color, double reach) const {
        // Five copies 2.8 apart; as reach is at least 9.4, they run together into one solid side.
        for (const double down : {0.0, .25, .5, .75, 1.0}) {
            cairo_save(cr);
            cairo_translate(cr, 0, down * DROP);
            // The speaker has colours of its own, so it goes into a group first and just its
            // coverage is used, as a mask for the one colour.
            cairo_push_group(cr);
            Pen pen{cr};
            pen.contour = true;
            pen.outer = reach;
            drawSpeaker(pen);
            cairo_pattern_t* shape = cairo_pop_group(cr);
            // Must follow the pop, which brings back the state from before the group. The colour
            // then serves the letters below as well.
            setColor(cr, color);
            cairo_mask(cr, shape);
            cairo_pattern_destroy(shape);
            for (int i = 0; i < 8; i++) {
                if (i == speaker) continue;
                letters(std::string(1, text[i]), SIZE).by(place(i)).trace(cr);
                // Half of a stroke lies inside the letter: twice reach leaves reach outside, and
                // the fill closes the middle.
                cairo_set_line_width(cr, reach * 2);
                cairo_stroke_preserve(cr);
                cairo_fill(cr);
            }
            cairo_restore(cr);
        }
    }

    void draw(cairo_t* cr) const {
        drawShadow(cr, CREAM, EDGE + HALO);
        drawShadow(cr, INK, EDGE);
        for (int i = 0; i < 8; i++)
            if (i != speaker) enamel(cr, letters(std::string(1, text[i]), SIZE).by(place(i)), SIZE, {GOLD, EMBER});
        Pen pen{cr};
        pen.inner = SIZE * .035;
        drawSpeaker(pen);
    }
};

void drawLogo(const std::filesystem::path& images) {
    Atlas atlas;
    for (const double beat : {1.0, .92, .72, .5, .33, .2, .1, .04, 0.0})
        atlas.add("logo bumpin", 680, 260, [&](cairo_t* cr) {
            // Moved before it is scaled, the logo grows from the middle of its base line, by 3.5
            // percent on the beat.
            cairo_translate(cr, 340, 176);
            cairo_scale(cr, 1 + beat * .035, 1 + beat * .035);
            Logo{beat}.draw(cr);
        });
    atlas.write(images / "logoBumpin");
}

// White, because the program colours it.
void drawPrompt(const std::filesystem::path& images) {
    Atlas atlas;
    const auto add = [&](const std::string& name, const Enamel& enamel) {
        atlas.add(name, 640, 100, [&](cairo_t* cr) { write(cr, {320, 70}, "Press Enter", {74, enamel, .015, 0, 2}); });
    };
    constexpr Enamel white{hex(0xFFFFFF), hex(0xE9E2F2)}, dim{hex(0x9C8FB5), hex(0x8377A0)};
    add("ENTER IDLE", white);
    for (const Enamel& enamel : {white, white, dim, dim}) add("ENTER PRESSED", enamel);
    add("ENTER FREEZE", white);
    atlas.write(images / "titleEnter");
}

// A ball that runs in circles, pleased with itself.
void drawEmblem(const std::filesystem::path& images) {
    const Canvas canvas(440, 400);
    stand(canvas, {220, 200}, [](Pen& pen) {
        const Path orbit = oval(0, 0, 196, 74, -18);
        const auto half = [&](double side) { // of the ring: the far one lies behind the ball
            cairo_save(pen.cr);
            // The cut runs along the ring's long axis. The rectangle is laid down while the axes
            // are turned; they turn back before the ring is drawn, since orbit has its own tilt.
            cairo_rotate(pen.cr, radians(-18));
            cairo_rectangle(pen.cr, -300, side < 0 ? -300 : 0, 600, 300);
            cairo_rotate(pen.cr, radians(18));
            cairo_set_antialias(pen.cr, CAIRO_ANTIALIAS_NONE); // or the seam shows
            cairo_clip(pen.cr);
            cairo_set_antialias(pen.cr, CAIRO_ANTIALIAS_DEFAULT);
            pen.rod(orbit, 30, GOLD);
            cairo_restore(pen.cr);
        };
        // Far half, ball, near half: this order is what puts the ball inside the ring.
        half(-1);
        pen.part(oval(0, 0, 118, 118), hex(0x35B6D6), [&] {
            pen.patch(
                blob({{-130, -40}, {-40, -52}, {50, -30}, {130, -48}, {130, -14}, {40, 2}, {-50, -20}, {-130, -8}}),
                hex(0x7BD8EA));
        });
        for (const double x : {-34.0, 44.0}) {
            pen.part(oval(x, -26, 25, 32), WHITE);
            pen.patch(oval(x + 7, -22, 14, 20), INK);
            pen.patch(oval(x + 12, -32, 6, 7), WHITE);
        }
        pen.part(blob({{-26, 18, true}, {6, 25}, {38, 16, true}, {8, 50}}), MOUTH);
        half(1);
        // Given along the ring's own axes: (186/196) squared plus (24/74) squared is about 1, so
        // the moon sits on the ring, on the near half by its left end.
        const Point moon = turn(-18)({-186, 24});
        pen.part(oval(moon.x, moon.y, 26, 26), hex(0xFF5F7E));
    });
    canvas.write(images / "orbiloo_logo.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    drawLogo(images);
    drawPrompt(images);
    drawEmblem(images);
}
