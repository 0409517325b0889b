#pragma once

#include "engine/window/Sprite.hpp"
#include "platform/DrawList.hpp"

// Comes down from the upper edge for a second when the player changes the volume.
class VolumeLevel : public Sprite {
public:
    void show(double volume, bool muted);
    void __enterFrame(double milliseconds) override;

private:
    void draw(const platform::Affine& place) override;
    // In logical pixels from the panel's upper left corner.
    void fill(double x, double y, double width, double height, int color);

    double volume = 0, left = 0; // ms
    bool muted = false;
    platform::Affine corner;
    platform::DrawList quads;
};
