/*
 * Shows the frame rate and the memory in use as text. Each counted frame leaves its time in a
 * list, and the length of that list after dropping what is older than a second is the rate.
 */
#include "debug/FPSCounter.hpp"

#include "engine/FlxG.hpp"
#include "engine/values/FlxStringUtil.hpp"
#include "engine/window/Sprite.hpp"
#include "engine/window/System.hpp"

namespace debug {

void FPSCounter::construct(Or<double, 10.0> atX, Or<double, 10.0> atY, int color) {
    TextField::construct();
    x = atX;
    y = atY;
    selectable = false;
    set_defaultTextFormat(make<TextFormat>("_sans", 14, color));
    autoSize = "left";
    multiline = true;
    set_text("FPS: ");
    updateText = [this] { // only this object calls it, and it holds the function
        set_text("FPS: " + std::to_string(currentFPS) + "\nMemory: " + FlxStringUtil::formatBytes(get_memoryMegas()));
        // Red below half the draw rate: at 60 that means from 29 down.
        set_textColor(currentFPS < FlxG::drawFramerate * 0.5 ? int(0xFFFF0000) : int(0xFFFFFFFF));
    };
}

double FPSCounter::get_memoryMegas() const { return System::get_totalMemory(); }

// About once a second a frame is left out.
void FPSCounter::__enterFrame(double milliseconds) {
    if (deltaTimeout > 1000) {
        deltaTimeout = 0;
        return;
    }
    const double now = Lib::getTimer();
    // The present time goes in first, so the loop below stops at the latest there and never
    // empties the list.
    times.push(now);
    while (times[0] < now - 1000) times.erase(0);
    // Capped, as the list can hold more entries than the set update rate.
    currentFPS = std::min(int(times.size()), int(FlxG::updateFramerate));
    if (updateText) updateText();
    deltaTimeout += milliseconds;
}

} // namespace debug

CLASS(debug::FPSCounter, "debug.FPSCounter", TextField) {
    MEMBERS(currentFPS, memoryMegas, times, deltaTimeout, updateText);
}
