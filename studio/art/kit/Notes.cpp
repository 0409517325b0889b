/*
 * Draws an arrow note from a single outline: ink around it, then the main colour, two edges and a
 * chevron, with the arrow as the clip. The order matters, as each layer covers part of the one
 * before.
 */
#include "kit/Notes.hpp"

namespace art {

Path arrow(double degrees, double size) {
    const double k = size;
    return cut({{0, -67 * k, 24 * k},
                {71 * k, 4 * k, 16 * k},
                {71 * k, 62 * k, 18 * k},
                {0, 18 * k, 14 * k},
                {-71 * k, 62 * k, 18 * k},
                {-71 * k, 4 * k, 16 * k}})
        .by(turn(degrees));
}

Path chevron(double degrees) { return line({{-36, 13}, {0, -23, true}, {36, 13}}).by(turn(degrees)); }

void note(cairo_t* cr, double degrees, const Lane& lane) {
    const Path shape = arrow(degrees);
    // What a copy of the arrow, moved up or down after it was turned, leaves bare: the light stays above.
    const auto edge = [&](double down, Color color) {
        shape.by(move(0, down)).trace(cr);
        // Under the even-odd rule this square has the moved arrow as a hole, so paint lands
        // outside the copy and, through the clip, inside the note. Moving it up 13 bares the lower
        // edge, down 8 the upper.
        cairo_rectangle(cr, -200, -200, 400, 400);
        cairo_set_fill_rule(cr, CAIRO_FILL_RULE_EVEN_ODD);
        setColor(cr, color);
        cairo_fill(cr);
    };
    cairo_save(cr);
    shape.trace(cr);
    setColor(cr, lane.outline);
    cairo_set_line_width(cr, NOTE_OUTLINE * 2);
    cairo_stroke_preserve(cr);
    cairo_clip(cr);
    setColor(cr, lane.main);
    cairo_paint(cr);
    edge(-13, lane.shade());
    edge(8, lane.rim());
    cairo_restore(cr);
    chevron(degrees).trace(cr);
    setColor(cr, lane.highlight);
    cairo_set_line_width(cr, 15);
    cairo_stroke(cr);
}

} // namespace art
