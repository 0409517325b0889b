#pragma once
#include "kit/Shape.hpp"
#include <string>

// Text as shapes, so that words take the same light and outline as the figures.
namespace art {

constexpr const char* ROUND = "Cherry Bomb";
constexpr const char* PLAIN = "Hermit";
constexpr const char* DOTS = "DotGothic16";

double advance(const std::string& text, double size, const char* font = ROUND);
// Stands on the base line, with x = 0 in the middle of its advance.
Path letters(const std::string& text, double size, const char* font = ROUND);

// The two flat tones of a letter and its outline, whose widths are shares of the letter's size.
struct Enamel {
    Color top = hex(0xFFE27A), base = hex(0xFFB02E);
    double edge = .085, drop = .09;
    Color ink = INK;
};
constexpr Enamel GOLDEN{};
constexpr Enamel PLAIN_ENAMEL{hex(0xFFF3E0), hex(0xF3D3E4)};

void outline(cairo_t* cr, const Path& letter, double size, const Enamel& enamel);
void enamel(cairo_t* cr, const Path& letter, double size, const Enamel& enamel);

struct Word {
    double size;
    Enamel enamel;
    double bounce = 0; // how far letters stand alternately above and below the line, as a share of the size
    double tilt = 0;   // degrees
    double gap = 0;    // between letters, beyond their advance
};
double width(const std::string& text, const Word& word);
// Centred on the point, which is on the base line.
void write(cairo_t* cr, Point at, const std::string& text, const Word& word);

// One flat colour with an even line around it.
void caption(cairo_t* cr, Point at, const std::string& text, double size, Color color = WHITE, double line = 2.6);

} // namespace art
