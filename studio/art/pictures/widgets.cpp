// The small things of menus and of the display over the stage: bars, the checkbox, selector arrows, the lock.
#include "kit/Atlas.hpp"
#include "kit/Letters.hpp"
#include "kit/Notes.hpp"
#include "kit/Pen.hpp"

using namespace art;

namespace {

constexpr Color PAPER = hex(0xFFE9C8), SHADOW = hex(0xF0A03C);

// A frame of ink around a clear inside with a glint on it. The program's fills begin 3 pixels inside the picture.
void bar(const std::filesystem::path& file, int width, int height, int ink) {
    const Canvas canvas(width, height);
    const Path inside = slab(ink, ink, width - 2 * ink, height - 2 * ink, (height - 2 * ink) / 2.0);
    fill(canvas, slab(0, 0, width, height, 10), INK);
    cairo_set_operator(canvas, CAIRO_OPERATOR_CLEAR);
    fill(canvas, inside, INK);
    cairo_set_operator(canvas, CAIRO_OPERATOR_OVER);
    inside.trace(canvas);
    cairo_clip(canvas);
    const double clear = height - 2 * ink;
    fill(canvas, slab(ink, ink + clear * .15, width - 2 * ink, clear * .25, 2), hex(0xFFFFFF, .35));
    fill(canvas, slab(ink, ink + clear * .75, width - 2 * ink, clear, 0), hex(0x2B1238, .25));
    canvas.write(file);
}

// The box is 110 wide in the middle of which the tick grows; beyond 1 it swings over.
void checkbox(cairo_t* cr, double box, double tick, bool on) {
    cairo_translate(cr, 55, 55);
    stand(cr, {}, [&](Pen& pen) {
        pen.in(scale(box, box), [&] {
            pen.part(slab(-48, -48, 96, 96, 22), on ? MINT : PAPER);
            pen.patch(slab(-33, -33, 66, 66, 12), on ? hex(0x27A596) : hex(0xE7C3B0));
        });
    });
    if (tick <= 0) return;
    stand(cr, {}, [&](Pen& pen) {
        pen.in(move(2, 4) * turn((1 - tick) * 30) * scale(tick, tick), [&] {
            pen.part(cut({{-40, -6, 9}, {-24, -22, 9}, {-7, -4, 5}, {38, -52, 9}, {56, -36, 9}, {-6, 32, 9}}), WHITE);
        });
    });
}

void drawCheckbox(const std::filesystem::path& images) {
    Atlas atlas;
    // The program moves each animation by its own offset and shows it at .9, so each leaves that much room around a box
    // that stays where it is.
    const auto frame = [&](const std::string& name, double left, double up, double box, double tick, bool on) {
        const double x = left / .9, y = (up - 2) / .9;
        atlas.add(
            name, int(110 + 2 * x), int(110 + 2 * y),
            [&](cairo_t* cr) {
                cairo_translate(cr, x, y);
                checkbox(cr, box, tick, on);
            },
            20);
    };
    frame("checkbox", 0, 2, 1, 0, false);
    for (const auto& [box, tick] : {std::pair{.86, .2}, {.94, .7}, {1.08, 1.2}, {1.04, 1.12}, {.99, .96}, {1., 1.}})
        frame("checkbox anim", 34, 25, box, tick, true);
    frame("checkbox finish", 3, 12, 1, 1, true);
    for (const auto& [box, tick] : {std::pair{.92, .8}, {.88, .45}, {.96, 0.}, {1.04, 0.}, {1., 0.}})
        frame("checkbox anim reverse", 25, 28, box, tick, tick > 0);
    atlas.write(images / "checkboxanim");
}

void drawSelector(const std::filesystem::path& images) {
    Atlas atlas;
    const auto add = [&](const std::string& name, const Figure& figure) {
        atlas.add(name, 48, 85, [&](cairo_t* cr) { stand(cr, {24, 42.5}, figure, {.weight = .8}); });
    };
    add("lock", [](Pen& pen) {
        pen.rod(line({{-11, 0}, {-11, -14}, {0, -26}, {11, -14}, {11, 0}}), 11, hex(0xCFC3E6));
        pen.part(slab(-19, -4, 38, 34, 9), GOLD);
        pen.patch(oval(0, 10, 5, 5), INK);
        pen.patch(card({{-2.5, 10}, {2.5, 10}, {4, 21}, {-4, 21}}, 1), INK);
    });
    for (const double side : {-1.0, 1.0}) {
        const std::string way = side < 0 ? "left" : "right";
        const auto arrow = [side](double size, Color color) {
            return [=](Pen& pen) {
                pen.in(scale(side * size, size), [&] {
                    pen.part(cut({{-18, -36, 9}, {18, 0, 9}, {-18, 36, 9}}), color);
                });
            };
        };
        add("arrow " + way, arrow(1, GOLD));
        add("arrow push " + way, arrow(.84, SHADOW));
    }
    atlas.write(images / "campaign_menu_UI_assets");
}

// Stands in where a mod or an award brings no picture.
void drawUnknown(const std::filesystem::path& images) {
    const Canvas canvas(150, 150);
    stand(canvas, {75, 75}, [](Pen& pen) {
        pen.part(slab(-65, -65, 130, 130, 30), hex(0x6C3FA0));
        pen.patch(slab(-50, -50, 100, 100, 18), hex(0x4D2C7D));
    });
    write(canvas, {75, 108}, "?", {98, GOLDEN});
    canvas.write(images / "unknownMod.png");
}

// The sample mod is there to be taken apart: so is its arrow.
void drawSample(const std::filesystem::path& mod) {
    const Canvas canvas(150, 150);
    stand(canvas, {75, 75}, [](Pen& pen) {
        pen.part(slab(-65, -65, 130, 130, 30), hex(0x1FC2AE));
        const auto lift = [](double y) { return move(0, y) * scale(.6, .36); };
        pen.in(lift(32), [&] { pen.part(arrow(0, 1.05), GOLD); });
        pen.in(lift(2), [&] { pen.part(arrow(0), LANES[3].main); });
        pen.in(lift(-32), [&] { pen.rod(chevron(0), 15, WHITE); });
    });
    canvas.write(mod / "pack.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    bar(images / "healthBar.png", 614, 34, 7);
    bar(images / "timeBar.png", 400, 20, 3);
    drawCheckbox(images);
    drawSelector(images);
    drawUnknown(images);
    drawSample(assets.parent_path() / "mods/sample");
}
