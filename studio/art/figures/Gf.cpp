/*
 * Draws a barn owl girl who sits on a loudspeaker or alone, and makes the poses for her singing,
 * dancing and moods. The drawing functions differ in the Outfit they choose: dressed() draws the
 * loudspeaker, its decoration and then her on top, while sitting() draws just her, with (0, 0) as
 * her seat. The pose functions start from gfIdle(), directly or through one another, and either
 * change single values or blend whole poses by frame. A pose's fling reaches the loudspeaker's
 * cones through dressed(), so a pose moves the seat as well as the singer.
 */
#include "figures/Gf.hpp"
#include "figures/Loudspeaker.hpp"
#include "figures/Winter.hpp"
#include <cmath>

namespace art {
namespace {

constexpr Color FEATHERS = hex(0xE8A152), SPECK = hex(0xB36B35), FACE = hex(0xFFF6E6), RIM = hex(0xD98A45),
    DRESS = hex(0x4F8FF0), POCKET = hex(0x3B6FD1), CLAW = hex(0xF5A63A), PHONES = hex(0xFF5F7E),
    YELLOW = hex(0xFFD34D), KNIT = hex(0xE8456B), CLOTH = hex(0x2E9460), PLUME = hex(0xFF5F7E);

// What she puts on, each drawn over its place.
struct Outfit {
    // Called inside the neck's transform, after the head, so it moves with the head and lies over
    // the headphones.
    void (*head)(Pen&) = nullptr;
    // Called in the seat's coordinates, over the wings and under the head, so it stays with the
    // body.
    void (*neck)(Pen&) = nullptr;
    // Called in the loudspeaker's coordinates, before she sits down. Only dressed() calls it;
    // sitting() passes it over.
    void (*loudspeaker)(Pen&) = nullptr;
};

// Her seat is at y 0: the body rises to negative y, the legs hang down to positive y. A hook of
// the outfit that is null is skipped.
struct BarnOwl {
    Pen& pen;
    const Pose& pose;
    const Outfit outfit = {};

    void tail() const {
        pen.part(blob({{-100, -2}, {-84, -22}, {0, -28}, {84, -22}, {100, -2}, {84, 10}, {0, 14}, {-84, 10}}), YELLOW);
    }
    // Legs dangle over the edge.
    void leg(double side) const {
        // Times side, so a positive step spreads both feet and a negative one draws them together.
        // Step 24 puts the ankles at x 43.6 and -43.6, step -24 at 24.4 and -24.4, both lifted by
        // 4.8.
        const double kick = side * pose.step;
        const Point ankle{side * 34 + kick * .4, 50 - std::abs(kick) * .2};
        pen.part(limb({side * 30, 12}, ankle, 0, 32, 28, 20), FACE);
        pen.in(move(ankle) * turn(-kick * .8), [&] {
            pen.part(blob({{-12, -6}, {12, -6}, {18, 10}, {25, 22}, {12, 20, true}, {6, 29}, {0, 21, true}, {-6, 29},
                {-12, 20, true}, {-25, 22}, {-18, 10}}), CLAW, {}, {4, 0});
        });
    }
    void body() const {
        pen.part(blob({{-44, -116}, {0, -128}, {44, -116}, {64, -60}, {60, -10}, {0, 4}, {-60, -10}, {-64, -60}}),
            FEATHERS, [&] {
            pen.patch(blob({{-30, -130}, {30, -130}, {44, -70}, {0, -40}, {-44, -70}}), FACE);
            pen.spots({{-16, -98}, {4, -92}, {22, -100}, {-4, -106}}, 3.4, 3.4, SPECK);
        });
        const Path dress = blob({{-36, -82, true}, {0, -76}, {36, -82, true}, {46, -46}, {74, -10}, {82, 20}, {40, 30},
            {0, 26}, {-40, 30}, {-82, 20}, {-74, -10}, {-46, -46}});
        pen.part(dress, DRESS, [&] {
            pen.stroke(line({{-90, 12}, {0, 18}, {90, 12}}), 7, YELLOW);
            pen.part(blob({{-18, -58, true}, {0, -54}, {18, -58, true}, {16, -36}, {0, -26}, {-16, -36}}), POCKET, {},
                FLAT);
        });
        for (const double side : {-1.0, 1.0}) {
            pen.rod(line({{side * 34, -80}, {side * 38, -104}, {side * 30, -120}}), 9, DRESS);
            pen.part(oval(side * 32, -76, 6.5, 6.5), YELLOW, {}, FLAT);
        }
    }
    void wing(const Arm& arm, double side) const {
        // The specks below sit on the straight way from shoulder to hand, at .3, .5 and .7 of it,
        // so they spread out as the wing reaches further.
        const Point shoulder{side * 46, -98}, way = arm.at - shoulder, along = forearm(shoulder, arm);
        pen.part(limb(shoulder, arm.at, arm.bow, 44, 46, 30), FEATHERS, [&] { pen.spots({shoulder + way * .3,
            shoulder + way * .5, shoulder + way * .7}, 4, 4, SPECK); });
        pen.in(wrist(arm, along, side, false), [&] { plume(pen, FEATHERS, .66, arm.hand != Hand::Open); });
    }
    void draw() const {
        tail();
        leg(-1);
        leg(1);
        body();
        wing(pose.back, -1);
        wing(pose.front, 1);
        if (outfit.neck) outfit.neck(pen);
        pen.in(neck(pose, {0, -178}), [&] {
            gfHead(pen, pose);
            if (outfit.head) outfit.head(pen);
        });
    }
};

void sitting(Pen& pen, const Pose& pose, const Outfit& outfit) {
    bent(pen, pose, 110, [&] { BarnOwl{pen, pose, outfit}.draw(); });
}
void dressed(Pen& pen, const Pose& pose, const Outfit& outfit) {
    loudspeaker(pen, pose.fling);
    if (outfit.loudspeaker) outfit.loudspeaker(pen);
    // Lifts her seat from the ground to the top of the box. The decoration was drawn before, so
    // legs and dress hang over it.
    pen.in(move(0, LOUDSPEAKER_TOP), [&] { sitting(pen, pose, outfit); });
}

void redHat(Pen& pen) {
    pen.in(move(-30, -98) * turn(-16), [&] { bobbleHat(pen, KNIT); });
}
void redScarf(Pen& pen) {
    pen.in(move(0, -112), [&] { scarf(pen, KNIT); });
}
void fairyLights(Pen& pen) {
    constexpr unsigned colors[] = {0xA45CFF, 0x2EB6FF, 0x5CDB4A, 0xFF4B68};
    for (const double side : {-1.0, 1.0}) // snow
        pen.part(blob({{side * 110, -308}, {side * 180, -326}, {side * 244, -312}, {side * 250, -284},
            {side * 226, -268}, {side * 208, -288}, {side * 170, -282}, {side * 140, -292}}), hex(0xFFFFFF));
    // Four loops, each 111 wide: the string is up at -242 at x -222, -111, 0, 111 and 222, and
    // sags to -212 halfway between.
    const auto swag = [](double x) { return -242 + 30 * std::abs(std::sin((x + 222) / 111 * 3.14159265)); };
    std::vector<Node> string;
    // 18.5 is a sixth of a loop, so a point falls on each place where the string is held up, and
    // the 24th step ends exactly at 222. Another step could cut off those corners.
    for (double x = -222; x <= 222; x += 18.5) string.push_back({x, swag(x)});
    pen.stroke(line(string), 5);
    for (int i = 0; i < 12; i++) {
        // Three bulbs to a loop, starting half their spacing after its beginning, so none hangs
        // where two loops meet. With four colors and three bulbs, the colors shift from loop to
        // loop.
        const double x = -203.5 + i * 37;
        pen.part(oval(x, swag(x) + 9, 9, 12), hex(colors[i % 4]), {}, {3, 3});
    }
}

void littleShako(Pen& pen) {
    pen.in(move(-18, -104) * turn(-10), [&] {
        // The plume comes before the hat, which hides its root; the visor comes last, over the
        // hat's lower edge.
        pen.part(blob({{-8, -60}, {-30, -84}, {-22, -130, true}, {10, -118}, {22, -88}, {10, -60}}), PLUME);
        pen.part(card({{-44, 6}, {-40, -62}, {40, -62}, {44, 6}}, 10), CLOTH, [&] {
            pen.stroke(line({{-50, -52}, {50, -52}}), 9, YELLOW);
            pen.part(oval(0, -24, 12, 12), YELLOW, {}, FLAT);
        });
        pen.part(blob({{-50, 2}, {0, -6}, {56, 2}, {60, 14}, {0, 12}, {-50, 14}}), INK);
    });
}
void flags(Pen& pen) {
    constexpr unsigned colors[] = {0xE8456B, 0xFFF6E6, 0x2E9460};
    for (int i = 0; i < 8; i++) {
        // 52 from flag to flag at a width of 50 leaves a gap of 2. The cord is drawn afterwards
        // and covers their upper edges.
        const double x = -208 + i * 52;
        pen.part(card({{x, -288}, {x + 50, -288}, {x + 25, -238}}, 4), hex(colors[i % 3]), {}, {4, 3});
    }
    pen.stroke(line({{-236, -288}, {236, -288}}), 7, YELLOW);
}

} // namespace

void gf(Pen& pen, const Pose& pose) { dressed(pen, pose, {}); }
void gfAlone(Pen& pen, const Pose& pose) { sitting(pen, pose, {}); }
void gfInWind(Pen& pen, const Pose& pose) {
    // The pose is const, so a copy takes the wind. It replaces the ears the pose came with: fling
    // 0 gives 1 and fling 1 gives 1.4, both enough for gfHead() to draw the ruffled crown.
    Pose blown = pose;
    blown.ears = 1 + pose.fling * .4;
    dressed(pen, blown, {});
}
void gfInWinter(Pen& pen, const Pose& pose) { dressed(pen, pose, {redHat, redScarf, fairyLights}); }
void gfInBand(Pen& pen, const Pose& pose) { dressed(pen, pose, {littleShako, nullptr, flags}); }

Sheet gfSheet(const std::string& name, double pixel) {
    Sheet sheet = onLoudspeaker(name, SITTING, "gf", 0xE8A152, pixel);
    sheet.shift[1] -= 24; // a little further back, so that ratings leave her eyes free
    return sheet;
}

void gfHead(Pen& pen, const Pose& pose) {
    if (pose.ears > .1) { // the wind ruffles her crown
        // Scales the tips of the crown sideways only, so stronger wind makes it longer, not
        // higher: ears 1 puts the furthest tip at x -128. It is drawn before the skull, which
        // covers the roots.
        const double blow = pose.ears * -40;
        pen.part(blob({{50, -70}, {24, -122}, {blow, -158, true}, {blow * .6, -128, true}, {blow * 2.4, -142, true},
            {blow * 1.7, -114, true}, {blow * 3.2, -108, true}, {-78, -50}, {0, -40}}), FEATHERS);
    }
    pen.part(blob({{0, -86}, {56, -72}, {92, -24}, {94, 20}, {64, 58}, {0, 74}, {-64, 58}, {-94, 20}, {-92, -24},
        {-56, -72}}), FEATHERS, [&] { pen.spots({{-20, -74}, {4, -78}, {26, -72}, {-2, -66}, {-40, -66}, {46, -62}},
        3.6, 3.6, SPECK); });
    // The face lies wholly within the skull, so it adds nothing to a contour.
    if (!pen.contour) {
        const Path heart = blob({{3, -38, true}, {34, -60}, {72, -44}, {80, 0}, {54, 44}, {3, 68, true}, {-48, 44},
            {-74, 0}, {-66, -44}, {-28, -60}});
        pen.part(heart, FACE, [&] {
            pen.patch(oval(-50, 26, 14, 9), hex(0xFF9DA0, .8));
            pen.patch(oval(56, 26, 14, 9), hex(0xFF9DA0, .8));
        }, {6, 0, true, RIM});
    }
    // The tilts are opposite, so a raised or lowered brow changes both eyes symmetrically; at brow
    // 0 they are level.
    eye(pen, {-32, -2, 20, 25, INK, .86, FACE}, pose, -.3 * pose.brow);
    eye(pen, {38, -2, 20, 25, INK, .86, FACE}, pose, .3 * pose.brow);
    // Eyes, lashes and beak are centred on x 3, the headphones on 0. A pixel drawing goes without
    // lashes, which are no wider than an inner line.
    if (!pen.pixel) for (const double side : {-1.0, 1.0}) { // lashes
        pen.stroke(line({{3 + side * 50, -12}, {3 + side * 60, -19}}), pen.inner);
        pen.stroke(line({{3 + side * 46, -20}, {3 + side * 54, -29}}), pen.inner);
    }
    pen.in(move(3, 22), [&] { beak(pen, pose.mouth, hex(0xFF9F6B), .6); });
    pen.rod(curve({{-97, -2}, {-74, -76}, {0, -107}, {74, -76}, {97, -2}}, false, .39), 17, PHONES);
    for (const double side : {-1.0, 1.0})
        pen.part(oval(side * 97, 4, 22, 36), PHONES, [&] { pen.patch(oval(side * 104, 4, 12, 23), YELLOW); });
    if (pose.sweat) sweat(pen, {-70, -60});
}

namespace {
Pose gfIdle() {
    Pose s;
    s.look = {0, .1}, s.mic = 0;
    s.back = {{-104, -10}, 0, Hand::Fist, 10}, s.front = {{104, -10}, 0, Hand::Fist, -10};
    return s;
}
} // namespace

Pose gfBop(double side, double hit) {
    Pose s = gfIdle();
    // The nod goes against the bend and keeps her head nearly upright. hit scales the lean, the
    // head's shift, the kick and the cones' push, but not the raised wing below, which is fully up
    // even at a small hit.
    s.bend = side * 7 * hit, s.nod = -side * 9 * hit, s.head = {side * 6 * hit, 4 * hit}, s.look = {side * .4, .1},
        s.step = side * 24 * hit, s.fling = hit;
    s.mouth = Mouth::Eh;
    (side < 0 ? s.back : s.front) = {{side * 122, -104}, 0, Hand::Open, side * -26};
    return s;
}

Pose gfPose(Dir dir) {
    Pose s = gfIdle();
    // Idle, Up and Down do not use side. For Front and Back it mirrors the whole pose except the
    // step, whose sign spreads her feet to the right and draws them together to the left.
    const double side = dir == Dir::Front ? 1 : -1;
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
    case Dir::Back:
        s.bend = side * 20, s.nod = side * 6, s.head = {side * 14, 0}, s.look = {side, 0}, s.step = side * 40,
            s.fling = .6, s.mouth = Mouth::Ee;
        (side < 0 ? s.back : s.front) = {{side * 158, -124}, 0, Hand::Open, side * -8};
        (side < 0 ? s.front : s.back) = {{side * -92, -52}, side * 20, Hand::Fist, side * 26};
        break;
    case Dir::Up:
        s.squash = 1.12, s.look = {0, -1}, s.head = {0, -6}, s.fling = 1, s.mouth = Mouth::Ah, s.step = 10;
        s.back = {{-138, -214}, 0, Hand::Open, 22}, s.front = {{138, -214}, 0, Hand::Open, -22};
        break;
    case Dir::Down:
        s.squash = .8, s.look = {0, 1}, s.head = {0, 26}, s.fling = .3, s.mouth = Mouth::Oh, s.step = -14;
        s.back = {{-128, -26}, 0, Hand::Open, -30}, s.front = {{128, -26}, 0, Hand::Open, 30};
        break;
    }
    return s;
}

Pose gfCheer(int frame) {
    // Holds pictures for two frames except around the third: frames 0 to 5 show 0, 0, 2, 3, 4, 4.
    Pose s = cheer(gfIdle(), gfPose(Dir::Down), gfPose(Dir::Up), frame == 3 ? 3 : frame / 2 * 2);
    // Keeps the hands mirrored, whatever turn the blend gave the front one.
    s.front.turn = -s.back.turn;
    return s;
}

Pose gfSad(int frame) {
    Pose s = gfIdle();
    s.bend = 4, s.squash = .93, s.head = {4, 20}, s.nod = -7, s.look = {.4, 1}, s.lid = .34, s.brow = 1,
        s.mouth = Mouth::Smile;
    s.back = {{-66, -18}, 0, Hand::Fist, 24}, s.front = {{66, -18}, 0, Hand::Fist, -24};
    // Idle is keyed at -1, before the first frame, so frame 0 has already begun to sink and does
    // not repeat the idle picture.
    return between({{-1, gfIdle()}, {2, s}}, frame);
}

Pose gfScared(int frame) {
    Pose s = gfIdle();
    // Two frames to the left, two to the right: -3, -3, 3, 3.
    s.squash = .92, s.shift = {frame / 2 % 2 ? 3.0 : -3.0, 0}, s.pupil = .5, s.look = {0, 0}, s.brow = 1,
        s.mouth = Mouth::Oh, s.sweat = true, s.step = -20;
    s.back = {{-84, -140}, 30, Hand::Open, 34}, s.front = {{84, -140}, -30, Hand::Open, -34};
    return s;
}

Pose gfWind(int frame) {
    Pose s = gfIdle();
    // Changes sign every two frames, so bend goes between -13 and -11 and ears between .84 and
    // 1.16, always above the limit for the ruffled crown.
    const double gust = frame / 2 % 2 ? 1 : -1;
    s.bend = -12 + gust, s.nod = 7 + gust * 1.5, s.ears = 1 + gust * .16, s.lid = .5, s.look = {-.8, .2},
        s.mouth = Mouth::Grin, s.step = -34 - gust * 6;
    s.front = {{92, -158}, 0, Hand::Fist, -40};
    return s;
}

Pose gfCalm(int frame) {
    const Pose s = gfIdle();
    // Starts from the first picture of gfWind(), but with the front wing already lowered.
    Pose blown = gfWind(0), fallen = s;
    blown.front = s.front;
    // Everything overshoots idle a little before it settles. Ears below 0 also make gfHead() leave
    // the ruffled crown out.
    fallen.bend = 5, fallen.nod = -6, fallen.ears = -.3, fallen.lid = .2, fallen.mouth = Mouth::Eh;
    // Rounds down to 0, 4 and 8, so ten frames need three pictures, the last of them idle.
    return between({{-1, blown}, {3, fallen}, {8, s}}, frame / 4 * 4);
}

Pose gfDance(double side, int frame) {
    // Slow movements keep a picture for two frames: her loudspeaker makes every one of them large. They are the frames
    // that bop() keeps, for on the title bf dances with her.
    constexpr double way[BOP_FRAMES] = {.7, 1.07, 1.07, .96, .96, .96, .84, .84, .65, .65, .48, .48};
    // Only the first six frames are listed; the others are 0, so the cones are back at rest for
    // the second half of the beat.
    constexpr double push[BOP_FRAMES] = {1, .65, .65, .15, .15, .15};
    Pose s = gfBop(side, way[frame % BOP_FRAMES]);
    // Replaces the fling that gfBop() took from the lean. She is pressed down along with the
    // cones: squash is .95 on the beat, .9675 for the next two frames and 1 once they rest.
    s.fling = push[frame % BOP_FRAMES];
    s.squash = 1 - .05 * s.fling;
    return s;
}

} // namespace art
