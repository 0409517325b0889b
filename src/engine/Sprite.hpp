#pragma once

#include "engine/Shader.hpp"

// What lies above the game, in window pixels.
class Sprite : public Object {
public:
    double x = 0, y = 0, scaleX = 1, scaleY = 1;
    bool visible = true;
    List<Ref<BitmapFilter>> filters{Null()};
};
