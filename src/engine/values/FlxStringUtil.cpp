/*
 * Turns seconds and byte counts into short text for display.
 */
#include "engine/values/FlxStringUtil.hpp"

#include "core/Class.hpp"
#include "engine/values/FlxMath.hpp"

#include <cmath>
#include <fmt/format.h>

std::string FlxStringUtil::formatTime(double seconds, bool fractions) {
    constexpr double longest = 1e15, rounding = 1e-6;
    const double length = std::isnan(seconds) ? 0 : std::min(std::abs(seconds), longest);
    // The tiny addend saves a product that lands just below a whole number: 1.15 * 100 is
    // 114.99999999999999 and still gives 115.
    const auto hundredths = int64_t(length * 100 + rounding);
    // 65.25 seconds are 6525 hundredths: 6525 / 6000 gives 1 minute, 65 % 60 gives 5 seconds.
    std::string text = fmt::format("{}{}:{:02}", seconds <= -1 ? "-" : "", hundredths / 6000, hundredths / 100 % 60);
    if (fractions) text += fmt::format(".{:02}", hundredths % 100);
    return text;
}

std::string FlxStringUtil::formatBytes(double bytes, Or<int, 2> precision) {
    static constexpr const char* units[] = {"Bytes", "kB", "MB", "GB", "TB", "PB"};
    const char* const* unit = units;
    // 1536 is divided once and becomes 1.5 with kB; the last unit takes whatever is left.
    for (; bytes >= 1024 && unit != std::end(units) - 1; ++unit) bytes /= 1024;
    return numberText(FlxMath::roundDecimal(bytes, precision)) + *unit;
}

CLASS(FlxStringUtil, "flixel.util.FlxStringUtil") { STATICS(formatTime, formatBytes); }
