/*
 * Repeats a tile of two by two squares, half of them clear, which drifts right and down at 40
 * pixels a second and fades in.
 */
#include "options/MovingGrid.hpp"

#include "engine/objects/FlxGradient.hpp"
#include "engine/time/FlxTween.hpp"

namespace options {

void MovingGrid::construct() {
    const auto tile = FlxGridOverlay::create(80, 80, 160, 160, true, 0x33FFFFFF, 0);
    FlxBackdrop::construct(tile->get_graphic());
    velocity->set(40, 40);
    set_alpha(0);
    FlxTween::tween(this, {{"alpha", 1}}, 0.5, {.ease = FlxEase::quadOut});
}

} // namespace options

CLASS(options::MovingGrid, "options.MovingGrid", FlxBackdrop) {}
