/*
 * Gets glyph outlines from cairo as Paths and paints them as lettering. letters() centres a text
 * on its advance, placed() sets a word's letters one by one, and write() draws their outlines and
 * then their faces. Measuring and tracing share one static context whose font is set anew by each
 * call, so none may rely on an earlier call's font, nor may two threads work here at once.
 */
#include "kit/Letters.hpp"
#include <memory>

namespace art {
namespace {

// Unbounded: on a small surface glyphs get lost.
cairo_t* fontContext(double size, const char* font) {
    static cairo_surface_t* surface = cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr);
    static cairo_t* cr = cairo_create(surface);
    cairo_select_font_face(cr, font, CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(cr, size);
    return cr;
}

Path fromCairo(const cairo_path_t& source) {
    Path path;
    Point at;
    // An element's length counts its header and its points, so this steps from header to header,
    // and the points start at index 1.
    for (int i = 0; i < source.num_data; i += source.data[i].header.length) {
        const cairo_path_data_t* data = &source.data[i];
        // A straight line is stored as a curve too, with its control points on its two ends.
        const auto point = [&](int k) { return Point{data[k].point.x, data[k].point.y}; };
        if (data->header.type == CAIRO_PATH_MOVE_TO) path.outlines.push_back({at = point(1), {}, true});
        else if (data->header.type == CAIRO_PATH_LINE_TO)
            path.outlines.back().segments.push_back({at, point(1), point(1)}), at = point(1);
        else if (data->header.type == CAIRO_PATH_CURVE_TO)
            path.outlines.back().segments.push_back({point(1), point(2), point(3)}), at = point(3);
    }
    // Cairo follows a closed outline with a bare move, which would stay behind as an outline
    // without segments.
    std::erase_if(path.outlines, [](const Path::Outline& outline) { return outline.segments.empty(); });
    return path;
}

// The letters of a word, each in its place.
std::vector<Path> placed(const std::string& text, const Word& word) {
    std::vector<Path> result;
    double x = -width(text, word) / 2;
    for (size_t i = 0; i < text.size(); i++) {
        const std::string letter(1, text[i]);
        // With a size of 100 and a bounce of .05, even letters sit 5 below the line, turned by
        // -3.5 degrees, and odd ones 5 above, turned by 3.5.
        const double step = advance(letter, word.size) + word.gap, side = i % 2 ? 1 : -1;
        result.push_back(letters(letter, word.size)
                             .by(move(x + step / 2, -side * word.bounce * word.size) * turn(side * word.bounce * 70)));
        x += step;
    }
    return result;
}

} // namespace

double advance(const std::string& text, double size, const char* font) {
    cairo_text_extents_t extents;
    cairo_text_extents(fontContext(size, font), text.c_str(), &extents);
    return extents.x_advance;
}

Path letters(const std::string& text, double size, const char* font) {
    cairo_t* cr = fontContext(size, font);
    cairo_new_path(cr);
    cairo_move_to(cr, -advance(text, size, font) / 2, 0);
    cairo_text_path(cr, text.c_str());
    const std::unique_ptr<cairo_path_t, decltype(&cairo_path_destroy)> path(cairo_copy_path(cr), cairo_path_destroy);
    return fromCairo(*path);
}

void outline(cairo_t* cr, const Path& letter, double size, const Enamel& enamel) {
    setColor(cr, enamel.ink);
    // Half of a stroke falls inside the path, hence the doubling.
    cairo_set_line_width(cr, size * enamel.edge * 2);
    // Copies between the letter and its full drop close the space, so the drop looks solid. At
    // size 100 and a drop of .09 they lie 0, 3.15, 6.3 and 9 lower.
    for (const double down : {0.0, .35, .7, 1.0}) {
        letter.by(move(0, down * size * enamel.drop)).trace(cr);
        cairo_stroke_preserve(cr);
        cairo_fill(cr);
    }
}

void enamel(cairo_t* cr, const Path& letter, double size, const Enamel& enamel) {
    const Path::Box box = letter.box();
    cairo_save(cr);
    letter.trace(cr);
    cairo_clip(cr);
    cairo_set_source_rgb(cr, 1, 1, 1);
    cairo_paint(cr);
    // What the letter, moved away from the lamp, leaves bare stays white. Fonts overlap their strokes, so no even-odd.
    letter.by(move(-size * .012, size * .035)).trace(cr);
    // Clips intersect, so both tones stay within the letter and its moved copy, and a white rim
    // remains above and to the right.
    cairo_clip(cr);
    setColor(cr, enamel.base);
    cairo_paint(cr);
    const double border = box.low.y + box.height() * .52, wave = size * .04, left = box.low.x - 40,
                 right = box.high.x + 40;
    blob({{left, box.low.y - 40},
          {right, box.low.y - 40},
          {right, border - wave},
          {(left + right) / 2, border + wave},
          {left, border - wave}})
        .trace(cr);
    setColor(cr, enamel.top);
    cairo_fill(cr);
    cairo_restore(cr);
}

double width(const std::string& text, const Word& word) {
    double sum = 0;
    // Must advance as placed() does, letter by letter with the gap, or the word is no longer
    // centred.
    for (const char letter : text) sum += advance(std::string(1, letter), word.size) + word.gap;
    return sum;
}

void write(cairo_t* cr, Point at, const std::string& text, const Word& word) {
    cairo_save(cr);
    cairo_translate(cr, at.x, at.y);
    cairo_rotate(cr, radians(word.tilt));
    const std::vector<Path> shapes = placed(text, word);
    // All outlines come before the first face, or a letter's ink would cover its neighbour.
    for (const Path& letter : shapes) outline(cr, letter, word.size, word.enamel);
    for (const Path& letter : shapes) enamel(cr, letter, word.size, word.enamel);
    cairo_restore(cr);
}

void caption(cairo_t* cr, Point at, const std::string& text, double size, Color color, double line) {
    const Path path = letters(text, size, PLAIN).by(move(at));
    path.trace(cr);
    setColor(cr, INK);
    cairo_set_line_width(cr, line * 2);
    cairo_stroke_preserve(cr);
    cairo_fill(cr);
    // Filling used up the path. The second fill hides the inner half of the stroke and leaves a
    // line of the given width outside.
    path.trace(cr);
    setColor(cr, color);
    cairo_fill(cr);
}

} // namespace art
