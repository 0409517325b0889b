#pragma once

#include "engine/screens/FlxCamera.hpp"

// The colours of widgets: violet is pressed, paper is read and written on, gold is what is chosen or has the keyboard.
namespace paint {
inline constexpr int INK = 0x2B1238, WHITE = 0xFFFFFF, PAPER = 0xFFF1D8, GOLD = 0xFFC93C, CHOSEN = 0xFFDB92,
                     CARET = 0xD71A39, KEY = 0x7652B8, GROUND = 0x3C2A55, STRIP = 0x2A1B3E, RIM = 0x7C5AB4,
                     QUIET = 0xCDBCEB;
int mix(int a, int b, double share);

// Of window pixels.
struct Box {
    int left, top, right, bottom;
    Box in(int by) const { return in(by, by, by, by); }
    Box in(int l, int t, int r, int b) const { return {left + l, top + t, right - r, bottom - b}; }
};
enum Corners { None = 0, Left = 9, Right = 6, Top = 3, Bottom = 12, All = 15 };
enum class State { Rest, Over, Down };
} // namespace paint

// Draws widgets on a camera from plain rectangles. Each edge lies on a whole pixel of the window, and a line is at
// least one wide, so everything is sharp at every size. Places count from the widget's corner.
class Painter {
public:
    Painter(FlxCamera& camera, double x, double y, double alpha);

    paint::Box at(double x, double y, double width, double height) const;
    int line() const; // how wide one is

    void fill(const paint::Box& box, int color, double strength = 1);
    // With a rim only that much of it, so that nothing shines through what is drawn inside.
    void round(const paint::Box& box, double radius, int color, int corners = paint::All, int rim = 0);

    void ring(const paint::Box& box, double radius, int corners = paint::All); // around what has the keyboard
    void key(const paint::Box& box, paint::State state, int face = paint::KEY, int corners = paint::All);
    void paper(const paint::Box& box, paint::State state, int color = paint::PAPER, int corners = paint::All);
    void panel(const paint::Box& box, double radius = 4);

    // Shows which share of a list is in view.
    void scrollBar(const paint::Box& box, double from, double share);

    void chevron(double x, double y, int color, bool up = false); // 8 x 6
    void tick(double x, double y, int color);                     // 7 x 7
    void sign(double x, double y, bool plus, int color);          // 6 x 6 around that place

    // In the built-in font. What is wider than the room is cut off.
    void write(double x, double baseLine, const std::string& text, int color, double room = 0);
    static double widthOf(const std::string& text);

private:
    FlxCamera& camera;
    double x, y, alpha, scale;
};
