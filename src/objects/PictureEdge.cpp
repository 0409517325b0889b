/*
 * Draws the outermost column of another sprite's frame a thousand pixels wide, taking that
 * sprite's frames, place, scale and alpha anew whenever it draws.
 */
#include "objects/PictureEdge.hpp"

namespace objects {

void PictureEdge::construct(const Ref<FlxSprite>& beside, bool onRight) {
    FlxSprite::construct();
    picture = beside;
    right = onRight;
}

void PictureEdge::draw() {
    if (!picture || !picture->visible || !picture->frames) return;
    constexpr double reach = 1000, overlap = 1;
    if (frames != picture->frames) set_frames(picture->frames);
    const double column = right ? frameWidth - 1 : 0;
    set_clipRect(make<FlxRect>(column, 0, 1, frameHeight));
    scrollFactor = picture->scrollFactor;
    scale->set(reach, picture->scale->y);
    origin->set();
    // With the origin at zero, column 1279 of a 1280 wide frame lands 1279 * 1000 to the right of
    // x, so the right side takes that back.
    setPosition(right ? picture->x + picture->width - column * reach - overlap : picture->x - reach + overlap,
                picture->y);
    set_alpha(picture->alpha);
    FlxSprite::draw();
}

void PictureEdge::destroy() {
    picture = nullptr;
    FlxSprite::destroy();
}

} // namespace objects
