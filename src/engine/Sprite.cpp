/*
 * Registers the sprite's position, scale, visibility and filters under its class name.
 */
#include "engine/Sprite.hpp"

CLASS(Sprite, "openfl.display.Sprite", Object) { MEMBERS(x, y, scaleX, scaleY, visible, filters); }
