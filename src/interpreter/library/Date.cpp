/*
 * Gives scripts dates, helpers for them and a clock. A Date stores nothing but its milliseconds;
 * construct() turns calendar fields in local time into that number, and parts() turns it back
 * whenever a getter or format() asks. Dates made from a number go through fromTime(), which limits
 * the range. DateTools builds on these methods and makes new dates instead of changing the one it
 * gets.
 */
#include "core/Class.hpp"
#include "interpreter/Host.hpp"

#include <cmath>
#include <ctime>

// A moment, by default shown in the player's time zone. Its own time counts milliseconds since 1970.
class Date : public Object {
public:
    // Months count from 0, days from 1. mktime() carries fields that are out of range over into
    // the next ones, so (2024, 1, 30) becomes the 1st of March 2024.
    void construct(int year = 1970, int month = 0, int day = 1, int hour = 0, int minute = 0, int second = 0) {
        std::tm parts{};
        // The subtraction is done in 64 bits because a year near the lowest int would overflow in
        // 32.
        parts.tm_year = int(std::max<int64_t>(int64_t(year) - 1900, INT_MIN));
        parts.tm_mon = month;
        parts.tm_mday = day;
        parts.tm_hour = hour;
        parts.tm_min = minute;
        parts.tm_sec = second;
        // A negative value lets mktime() find out by itself whether daylight saving time applies.
        parts.tm_isdst = -1;
        time = double(std::mktime(&parts)) * 1000;
    }
    static Ref<Date> now() { return fromTime(interpreter::host.date() * 1000); }
    static Ref<Date> fromTime(double time) {
        const auto date = make<Date>();
        constexpr double farthest = 8.64e15; // some 270,000 years
        // NaN fails this comparison too and becomes 0. The limit keeps the conversion to whole
        // seconds in parts() within what time_t holds.
        date->time = std::abs(time) <= farthest ? time : 0;
        return date;
    }
    // "YYYY-MM-DD", with " hh:mm:ss" behind it, or only that.
    static Ref<Date> fromString(const std::string& text) {
        int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
        const int parts = std::sscanf(text.c_str(), "%d-%d-%d %d:%d:%d", &year, &month, &day, &hour, &minute, &second);
        // sscanf() returns how many numbers it read: 3 for "2024-03-05", 6 with a time behind it.
        // "12:30:00" stops after one number and goes on to the next attempt. The text counts
        // months from 1, the constructor from 0.
        if (parts == 3 || parts == 6) return make<Date>(year, month - 1, day, hour, minute, second);
        // A time alone is a distance from the start of 1970 in UTC, not a local time: "01:00:00"
        // gives 3,600,000.
        if (std::sscanf(text.c_str(), "%d:%d:%d", &hour, &minute, &second) == 3)
            return fromTime(1000.0 * (hour * 3600 + minute * 60 + second));
        throw Error("This is no date: " + text);
    }

    double getTime() const { return time; }
    int getFullYear() const { return parts().tm_year + 1900; }
    int getMonth() const { return parts().tm_mon; }
    int getDate() const { return parts().tm_mday; }
    // The day of the week, where 0 is Sunday.
    int getDay() const { return parts().tm_wday; }
    int getHours() const { return parts().tm_hour; }
    int getMinutes() const { return parts().tm_min; }
    int getSeconds() const { return parts().tm_sec; }
    std::string toString() const override { return format("%Y-%m-%d %H:%M:%S"); }

    std::string format(const std::string& pattern) const {
        if (pattern.empty()) return "";
        const std::tm now = parts();
        // strftime() returns 0 if the result doesn't fit, which would leave an empty text, so
        // there is ample room: 192 bytes for a pattern of 8 characters. The resize then cuts the
        // text to what was written.
        std::string text(pattern.size() * 16 + 64, '\0');
        text.resize(std::strftime(text.data(), text.size(), pattern.c_str(), &now));
        return text;
    }

private:
    std::tm parts() const {
        // Rounding down matters before 1970: -500 ms belongs to second -1, while a plain cast
        // would give 0.
        const auto seconds = std::time_t(std::floor(time / 1000));
        std::tm parts{};
        localtime_r(&seconds, &parts);
        return parts;
    }

    double time = 0;
};

CLASS(Date, "Date", Object) {
    MEMBERS(getTime, getFullYear, getMonth, getDate, getDay, getHours, getMinutes, getSeconds);
    STATICS(now, fromTime, fromString);
}

struct DateTools {
    static std::string format(const Ref<Date>& date, const std::string& pattern) { return date->format(pattern); }
    static Ref<Date> delta(const Ref<Date>& date, double time) { return Date::fromTime(date->getTime() + time); }
    static double seconds(double count) { return count * 1000; }
    static double minutes(double count) { return count * 60'000; }
    static double hours(double count) { return count * 3'600'000; }
    static double days(double count) { return count * 86'400'000; }
    static int getMonthDays(const Ref<Date>& date) {
        // Day 0 of the following month is the last day of this one: February 2024 asks for (2024,
        // 2, 0) and gets 29. In December month 12 carries over into the next year.
        return make<Date>(date->getFullYear(), date->getMonth() + 1, 0)->getDate();
    }
};

CLASS(DateTools, "DateTools") { STATICS(format, delta, seconds, minutes, hours, days, getMonthDays); }

namespace haxe {
struct Timer {
    static double stamp() { return interpreter::host.seconds(); }
};
} // namespace haxe

CLASS(haxe::Timer, "haxe.Timer") { STATICS(stamp); }
