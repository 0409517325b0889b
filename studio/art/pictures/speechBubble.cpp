// The bubble in which portraits speak, calm or angry, with its tail up to one side or up in the middle.
#include "kit/Atlas.hpp"
#include "kit/Pen.hpp"
#include <cmath>

using namespace art;

namespace {

// Two flags make four kinds. Shapes and tail are given in coordinates of the paper, and draw()
// shifts them by paper() into the larger canvas that the angry kinds need.
struct Bubble {
    bool angry, middle;

    // Angry ones reach further out; the program moves them so that the paper stays in place.
    int width() const { return angry ? 1290 : 1200; }
    int height() const { return angry ? 430 : 360; }
    // The angry canvas is 90 wider, 45 on each side, and 70 higher. With the tail at the side all
    // 70 lie above the paper, with the tail in the middle 30 above and 40 below.
    Point paper() const { return {angry ? 45.0 : 0.0, !angry ? 0.0 : middle ? 30.0 : 70.0}; }
    Point tail() const { return middle ? Point{600, 14} : Point{1010, 14}; }

    // Frames differ by a slight tremble.
    Path calmShape(int frame) const {
        const double x = tail().x, lean = middle ? 0 : 40;
        const Path shape = cut({{14, 62, 70},
                                {x - 62, 62, 12},
                                {x + lean, 14, 8},
                                {x + 50, 62, 12},
                                {1186, 62, 70},
                                {1186, 346, 70},
                                {14, 346, 70}});
        // Each point is moved by at most 2.5 either way. A step of 2.1 is about a third of a full
        // wave, so after three frames the tremble is nearly back at its start.
        return shape.map([frame](Point p) {
            return p + Point{std::sin(p.y / 60 + frame * 2.1) * 2.5, std::sin(p.x / 150 + frame * 2.1) * 2.5};
        });
    }
    Path angrySpikes(int frame) const {
        std::vector<Corner> corners;
        // Adds a valley and a tip for each spike but not the end point `to`, with which the next
        // side begins. The sides must therefore follow one another clockwise.
        const auto side = [&](Point from, Point to, int spikes) {
            // The direction turned by a right angle. Going right along the top it points up, out
            // of the bubble; going round the other way would turn the spikes inwards.
            const Point out = Point{(to - from).y, -(to - from).x} * (1 / length(to - from));
            for (int i = 0; i < spikes; i++) {
                // The tips reach 24, 42 and 33 outwards in frame 0 and exchange these lengths from
                // frame to frame.
                const double extra = (i * 2 + frame) % 3 * 9;
                const Point valley = from + (to - from) * (double(i) / spikes),
                            tip = from + (to - from) * ((i + .5) / spikes) + out * (24 + extra);
                corners.push_back({valley.x, valley.y, 4});
                corners.push_back({tip.x, tip.y, 3});
            }
        };
        const Point top = tail();
        side({24, 74}, {top.x - 60, 74}, middle ? 5 : 8);
        corners.push_back({top.x - 60, 74, 4});
        corners.push_back({top.x + (middle ? 0 : 40), top.y - 20, 4});
        // The counts keep the spikes about equally broad: with the tail at the side, 926 / 8 and
        // 116 / 1 both come to about 116.
        side({top.x + 50, 74}, {1176, 74}, middle ? 5 : 1);
        side({1176, 74}, {1176, 318}, 2);
        side({1176, 318}, {24, 318}, 11);
        side({24, 318}, {24, 74}, 2);
        return cut(corners);
    }

    // Opens out of the tip of its tail.
    void draw(cairo_t* cr, int frame, double size) const {
        cairo_translate(cr, paper().x, paper().y);
        stand(cr, tail(), [&](Pen& pen) {
            // The tail is brought to the origin before scaling, so it stays in place while the
            // paper grows.
            pen.in(scale(size, size) * move(tail() * -1), [&] {
                const Path shape = angry ? angrySpikes(frame) : calmShape(frame);
                pen.part(shape, angry ? hex(0xFFE0D2) : WHITE, {}, {9, 0, true, INK});
            });
        });
    }
};

} // namespace

void draw(const std::filesystem::path& assets) {
    const struct {
        Bubble bubble;
        const char *loop, *open;
    } kinds[] = {{{false, false}, "speech bubble normal", "Speech Bubble Normal Open"},
                 {{true, false}, "AHH speech bubble", "speech bubble loud open"},
                 {{false, true}, "speech bubble middle", "Speech Bubble Middle Open"},
                 {{true, true}, "AHH Speech Bubble middle", "speech bubble Middle loud open"}};
    Atlas atlas;
    for (const auto& [bubble, loop, open] : kinds) {
        const auto add = [&](const char* name, int frame, double size) {
            atlas.add(
                name, bubble.width(), bubble.height(), [&](cairo_t* cr) { bubble.draw(cr, frame, size); }, 40);
        };
        // Twelve frames for every kind: a calm one holds each of its three shapes for 4 frames, an
        // angry one for 2 and goes round twice.
        for (int i = 0; i < 12; i++) add(loop, i / (bubble.angry ? 2 : 4) % 3, 1);
        // Shoots a little past its size and settles at 1 with shape 0, the very picture with which
        // the loop begins.
        for (const double size : {.12, .5, .85, 1.02, 1.0}) add(open, 0, size);
    }
    atlas.write(assets / "shared/images/speech_bubble");
}
