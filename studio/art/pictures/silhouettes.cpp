// Where bf and dad stand, for those who place other characters: their outlines in the character editor.
#include "figures/Bf.hpp"
#include "figures/Dad.hpp"
#include "kit/Canvas.hpp"

using namespace art;

namespace {

void picture(const std::filesystem::path& file, int width, int height, Point soles, double size, bool left,
             const Figure& figure) {
    const Canvas canvas(width, height);
    cairo_translate(canvas, soles.x, soles.y);
    cairo_scale(canvas, left ? -size : size, size);
    Pen pen{canvas};
    pen.contour = true;
    pen.outer /= size;
    figure(pen);
    canvas.write(file);
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path folder = assets / "shared/images/editors";
    // The editor moves the pictures by 6, -2 and 4, -1.
    picture(folder / "silhouetteBF.png", 560, 445, {280 - 6, 430 + 2}, 1, true,
            [](Pen& pen) { bf(pen, bfPose(Dir::Idle)); });
    picture(folder / "silhouetteDad.png", 400, 795, {200 - 4, 780 + 1}, .92, false,
            [](Pen& pen) { dad(pen, dadPose(Dir::Idle)); });
}
