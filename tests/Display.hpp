#pragma once

#include "platform/Window.hpp"

// The window of all tests that draw, for real but seen by nobody. It stays open to the end: what graphics drivers still
// hold when they're unloaded would count as lost memory.
inline platform::Window& display() {
    static auto* window = new platform::Window({.width = 200, .height = 100, .offscreen = true});
    return *window;
}
