/*
 * Passes the assets folder to draw; wrong usage exits with 2, an exception with its message and 1.
 */
#include "kit/Canvas.hpp"
#include <cstdio>
#include <exception>

int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: %s ASSETS_FOLDER\n", arguments[0]);
        return 2;
    }
    try {
        draw(arguments[1]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", arguments[0], error.what());
        return 1;
    }
}
