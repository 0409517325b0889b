/*
 * Draws the parts that widgets are made of into a camera's draw list. at() turns a widget's
 * logical places into boxes of whole screen pixels; the shapes are then built from plain
 * rectangles through fill(), layer upon layer, so the order of calls decides what is seen. Text
 * takes another path: it is arranged in one shared layout and placed by a transform.
 */
#include "engine/ui/Painter.hpp"

#include "engine/FlxG.hpp"
#include "engine/text/TextLayout.hpp"

#include <cmath>

using namespace paint;

// Blends each colour channel by itself: a share of 0 gives `a`, 1 gives `b`, and black with white
// at 0.5 gives 128 in each. The share must stay from 0 to 1, or a channel spills into its
// neighbours. Bits above the 24 of the colour are dropped.
int paint::mix(int a, int b, double share) {
    int mixed = 0;
    for (const int shift : {16, 8, 0}) {
        const int from = a >> shift & 255, to = b >> shift & 255;
        mixed |= int(std::lround(from + (to - from) * share)) << shift;
    }
    return mixed;
}

Painter::Painter(FlxCamera& camera, double x, double y, double alpha)
    : camera(camera)
    , x(x)
    , y(y)
    , alpha(alpha)
    , scale(camera.view().a) {}

// Rounds the edges, not the sizes, so boxes that touch in logical pixels touch on the screen, too.
// At scale 1.5 from 0, widths 0 to 5 and 5 to 10 become 0 to 8 and 8 to 15.
Box Painter::at(double left, double top, double width, double height) const {
    const auto across = [&](double place) { return int(std::lround(camera.view().tx + (x + place) * scale)); };
    const auto down = [&](double place) { return int(std::lround(camera.view().ty + (y + place) * scale)); };
    return {across(left), down(top), across(left + width), down(top + height)};
}

// At least one pixel, so outlines do not vanish at small scales.
int Painter::line() const { return std::max(1, int(std::lround(scale))); }

void Painter::fill(const Box& box, int color, double strength) {
    // Callers count on this: round() and sign() can produce empty or reversed boxes.
    if (box.right <= box.left || box.bottom <= box.top) return;
    camera.list().fill({float(box.left), float(box.top), float(box.right - box.left), float(box.bottom - box.top)},
                       platform::Tint::of(color, alpha * strength));
}

// A row of pixels for each step of the corners, one rectangle for the rest.
void Painter::round(const Box& box, double radius, int color, int corners, int rim) {
    const double reach = radius * scale;
    const int rows = int(std::ceil(reach));
    for (int row = 0; row < rows; ++row) {
        const double up = reach - row - 0.5;
        // How far the arc lies from the side at the middle of this row. A reach of 3 gives insets
        // of 1, 0 and 0. The max() keeps the root real where the reach is below 0.25.
        const int inset = int(std::lround(reach - std::sqrt(std::max(0.0, reach * reach - up * up))));
        // The bits of `corners` go clockwise: 1 top left, 2 top right, 4 bottom right, 8 bottom
        // left.
        const auto edge = [&](int corner) { return corners & corner ? inset : 0; };
        fill({box.left + edge(1), box.top + row, box.right - edge(2), box.top + row + 1}, color);
        fill({box.left + edge(8), box.bottom - row - 1, box.right - edge(4), box.bottom - row}, color);
    }
    const Box rest = box.in(0, rows, 0, rows);
    // With a rim the middle stays unpainted. The rim is measured from the box's edge, corner rows
    // included, so below the top rows a strip appears only if it is wider than they are tall.
    if (!rim) return fill(rest, color);
    fill({rest.left, rest.top, rest.left + rim, rest.bottom}, color);
    fill({rest.right - rim, rest.top, rest.right, rest.bottom}, color);
    fill({rest.left + rim, rest.top, rest.right - rim, box.top + rim}, color);
    fill({rest.left + rim, box.bottom - rim, rest.right - rim, rest.bottom}, color);
}

// Reaches one line beyond the box; paint it before the things it surrounds.
void Painter::ring(const Box& box, double radius, int corners) { round(box.in(-line()), radius + 1, GOLD, corners); }

// Enamel: light from above, a lip below that is gone while it is pressed.
void Painter::key(const Box& box, State state, int face, int corners) {
    const int thin = line();
    // The layers shrink inwards and each leaves a strip of the one before. At rest that is a light
    // line above the face and a lip of two lines below it; pressed, it is a dark line above and no
    // lip.
    const Box inside = box.in(thin);
    round(box, 3, INK, corners);
    if (state == State::Down) {
        round(inside, 2, mix(face, INK, 0.6), corners);
        round(inside.in(0, thin, 0, 0), 2, mix(face, INK, 0.25), corners);
        return;
    }
    if (state == State::Over) face = mix(face, WHITE, 0.1);
    round(inside, 2, mix(face, INK, 0.45), corners);
    round(inside.in(0, 0, 0, 2 * thin), 2, mix(face, WHITE, 0.3), corners);
    round(inside.in(0, thin, 0, 2 * thin), 2, face, corners);
}

// Flat, with a shadow inside of its upper edge.
void Painter::paper(const Box& box, State state, int color, int corners) {
    const int thin = line();
    if (state == State::Over) color = mix(color, WHITE, 0.5);
    if (state == State::Down) color = mix(color, INK, 0.2);
    round(box, 2, INK, corners);
    fill(box.in(thin), mix(color, INK, 0.25));
    // Starts one line lower than the fill before it, which leaves the shadow.
    fill(box.in(thin, 2 * thin, thin, thin), color);
}

void Painter::panel(const Box& box, double radius) {
    const int thin = line(), curve = int(std::ceil(radius * scale));
    // Each frame is only wide enough to pass under the next layer's rounded corners; the middle is
    // painted by the last call alone.
    round(box, radius, INK, All, 2 * thin + curve);
    round(box.in(2 * thin), radius - 1, RIM, All, thin + curve);
    round(box.in(3 * thin), radius - 2, GROUND);
}

void Painter::scrollBar(const Box& box, double from, double share) {
    fill(box, mix(PAPER, INK, 0.2));
    const int height = box.bottom - box.top;
    // `from` and `share` are fractions of the height: 0.25 and 0.5 on 100 pixels give a thumb from
    // 25 to 75. Their sum must not exceed 1, or the thumb leaves the bar.
    const Box thumb{box.left, box.top + int(height * from), box.right, box.top + int(height * (from + share))};
    round(thumb.in(line()), 2, KEY);
}

void Painter::chevron(double left, double top, int color, bool up) {
    const Box box = at(left, top, 8, 6);
    const int width = box.right - box.left, rise = (width - 1) / 2;
    const int thick = std::max(2, box.bottom - box.top - rise);
    // One upright strip for each pixel column. At 8 by 6 pixels the slopes are 0, 1, 2, 3, 3, 2,
    // 1, 0, each strip 3 tall; `up` turns them over.
    for (int i = 0; i < width; ++i) {
        const int slope = std::min(i, width - 1 - i), from = box.top + (up ? rise - slope : slope);
        fill({box.left + i, from, box.left + i + 1, from + thick}, color);
    }
}

void Painter::tick(double left, double top, int color) {
    const Box box = at(left, top, 7, 7);
    // The stroke goes down to column `turn` and then up to the top right. At scale 1 the strips
    // start at 2 in column 0, at 4 in column 2 and at 0 in column 6.
    const int width = box.right - box.left, turn = int(std::lround(2 * scale)), rise = width - 1 - turn;
    const int thick = box.bottom - box.top - rise;
    for (int i = 0; i < width; ++i) {
        const int from = box.top + rise - std::abs(i - turn);
        fill({box.left + i, from, box.left + i + 1, from + thick}, color);
    }
}

void Painter::sign(double middle, double center, bool plus, int color) {
    const Box bar = at(middle - 3, center - 1, 6, 2), post = at(middle - 1, center - 3, 2, 6);
    fill(bar, color);
    if (!plus) return;
    // The post is drawn in two pieces around the bar, so a translucent sign is not darker where
    // they cross.
    fill({post.left, post.top, post.right, bar.top}, color);
    fill({post.left, bar.bottom, post.right, post.bottom}, color);
}

namespace {
constexpr int letterSize = 10;

// The result is shared: the next call overwrites it, so use it up before arranging another text.
const TextLayout& arranged(const std::string& text) {
    static TextLayout layout; // keeps its memory from text to text
    layout.arrange(text, {platform::Font::find(""), letterSize}, 0);
    return layout;
}
} // namespace

double Painter::widthOf(const std::string& text) { return arranged(text).width(); }

void Painter::write(double left, double baseLine, const std::string& text, int color, double room) {
    const TextLayout& layout = arranged(text);
    // Cuts the text off at `room` from its left edge; with 0 it runs on freely.
    const platform::Rect shown{0, 0, float(room), float(layout.height())};
    layout.draw(camera.list(), {}, camera.view() * platform::Affine{1, 0, 0, 1, x + left, y + baseLine - layout.base()},
                FlxG::fit.scale, {.tint = platform::Tint::of(color, alpha), .clip = room > 0 ? &shown : nullptr});
}
