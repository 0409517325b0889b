/*
 * Builds a sprite by setting its position through the base class.
 */
#include "engine/FlxSprite.hpp"

void FlxSprite::construct(double atX, double atY, const Value&) { FlxObject::construct(atX, atY); }

CLASS(FlxSprite, "flixel.FlxSprite", FlxObject) { MEMBERS(scale, offset, origin); }
