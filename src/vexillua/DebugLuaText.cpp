/*
 * Shows one message on a dark plate, counts its repeats and removes itself when its time is up.
 * Both show and repeats end in write, which starts the six seconds anew, while update counts them
 * down.
 */
#include "vexillua/DebugLuaText.hpp"

#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/values/FlxColor.hpp"

namespace vexillua {

void DebugLuaText::construct() {
    FlxText::construct(10, 10, FlxG::width - 20, "", 16);
    setFormat(backend::Paths::font("vcr.ttf"), 16, FlxColor::WHITE, "left", FlxTextBorderStyle::OUTLINE,
              FlxColor::BLACK);
    set_borderSize(1);
    // With no arguments the factor is zero, so the line stays put when the camera scrolls.
    scrollFactor->set();
}

void DebugLuaText::show(const std::string& newMessage, int newColor) {
    message = newMessage;
    count = 1;
    // Two fifths of the way to white: pure red becomes (255, 102, 102).
    set_color(FlxColor::interpolate(newColor, FlxColor::WHITE, 0.4));
    write(message);
}

bool DebugLuaText::repeats(const std::string& other) {
    // A killed line takes no repeats, or they would be counted unseen.
    if (!alive || message != other) return false;
    write(fmt::format("{} (x{})", message, ++count));
    return true;
}

// No wider than it has to be, and not beyond the screen.
void DebugLuaText::write(const std::string& line) {
    const double widest = FlxG::width - 20;
    // Zero lets the text find its natural width, which is then measured against the limit.
    set_fieldWidth(0);
    set_text(line);
    if (width > widest) set_fieldWidth(widest);
    disableTime = 6;
    set_alpha(1);
}

void DebugLuaText::drawOn(FlxCamera& camera) {
    constexpr double margin = 4;
    const auto place = placeOn(camera);
    camera.list().fill({float(place.tx - margin * place.a), float(place.ty - place.d),
                        float((frameWidth + 2 * margin) * place.a), float((frameHeight + 2) * place.d)},
                       {.red = 0, .green = 0, .blue = 0, .alpha = float(0.7 * alpha)});
    FlxText::drawOn(camera);
}

void DebugLuaText::update(double elapsed) {
    FlxText::update(elapsed);
    disableTime = std::max(disableTime - elapsed, 0.0);
    // The seconds left serve as opacity: 0.4 left gives 0.4.
    if (disableTime < 1) set_alpha(disableTime);
    if (alpha == 0 || y >= FlxG::height) kill();
}

} // namespace vexillua

CLASS(vexillua::DebugLuaText, "vexillua.DebugLuaText", FlxText) { MEMBERS(disableTime); }
