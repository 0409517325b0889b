#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace objects {

// Goes on beside a picture, for windows wider than it: its outermost column, stretched.
class PictureEdge : public FlxSprite {
public:
    void construct(const Ref<FlxSprite>& picture = {}, bool right = false);
    void draw() override;
    void destroy() override;

private:
    Ref<FlxSprite> picture;
    bool right = false;
};

} // namespace objects
