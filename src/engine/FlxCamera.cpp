/*
 * Sets up the place, size and zoom of a camera.
 */
#include "engine/FlxCamera.hpp"

#include "engine/FlxG.hpp"

void FlxCamera::construct(int atX, int atY, int newWidth, int newHeight, Or<double, 1.0> newZoom) {
    x = atX;
    y = atY;
    // A width or height of 0 stands for that of the game.
    width = newWidth ? newWidth : FlxG::width;
    height = newHeight ? newHeight : FlxG::height;
    zoom = newZoom;
}

void FlxCamera::fill(int) {}

CLASS(FlxCamera, "flixel.FlxCamera", FlxBasic) { MEMBERS(x, y, width, height, scroll, zoom, bgColor); }
