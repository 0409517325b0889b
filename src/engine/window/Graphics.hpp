#pragma once

#include "engine/pictures/BitmapData.hpp"

class Matrix : public Object {
public:
    void construct(Or<double, 1.0> newA = {}, double newB = 0, double newC = 0, Or<double, 1.0> newD = {},
                   double newTx = 0, double newTy = 0);
    platform::Affine affine() const { return {a, b, c, d, tx, ty}; }

    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
};

// Shapes drawn once and shown with their sprite in every frame.
class Graphics : public Object {
public:
    void beginFill(int color, Or<double, 1.0> alpha = {});
    // The matrix leads from the bitmap's pixels to those of the sprite.
    void beginBitmapFill(const Ref<BitmapData>& bitmap, const Ref<Matrix>& matrix = {}, Or<bool, true> repeat = {},
                         bool smooth = false);
    void endFill() { fill = {}; }
    void drawRect(double x, double y, double width, double height);
    void drawRoundRect(double x, double y, double width, double height, double ellipseWidth, double ellipseHeight);

    void draw(platform::DrawList& list, const platform::Affine& place) const;

private:
    struct Fill {
        Ref<BitmapData> bitmap; // without one nothing is drawn
        platform::Affine matrix = {};
        bool repeat = false, smooth = false;
        platform::Tint tint = {};
    };
    struct Shape {
        Fill fill;
        platform::Rect area;
        void draw(platform::DrawList& list, const platform::Affine& place) const;
    };
    Fill fill;
    std::vector<Shape> shapes;
};
