/*
 * Offers number formatting for times and sizes, without any state of its own.
 */
#pragma once

#include "core/Convert.hpp"

class FlxStringUtil {
public:
    static std::string formatTime(double seconds, bool fractions = false);   // 1:05, with fractions 1:05.25
    static std::string formatBytes(double bytes, Or<int, 2> precision = {}); // 1.5kB
};
