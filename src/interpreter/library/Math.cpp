/*
 * Gives scripts their maths functions and constants, mostly by handing the number to the C++
 * library. The functions keep no state here; random numbers are drawn from the interpreter's host.
 * Rounding comes in two sorts: floor, ceil and round pass through toInt, while their partners
 * starting with f leave the result a double.
 */
#include "core/Class.hpp"
#include "interpreter/Host.hpp"

#include <cmath>

// Numbers as scripts know them: whole results are integers.
struct Math {
    static constexpr double PI = 3.14159265358979323846, POSITIVE_INFINITY = HUGE_VAL, NEGATIVE_INFINITY = -HUGE_VAL,
                            NaN = NAN;
    // An integer stays an integer: abs(-3) gives the integer 3, and -3.0 gives a double.
    static Value abs(const Value& number) {
        return number.kind() == Kind::Int ? Value(std::abs(number.asInt())) : Value(std::abs(number.to<double>()));
    }
    // Returns one of the two values unconverted, so min(2, 3.5) is still the integer 2. NaN wins
    // from either side: a is tested for it, and a NaN in b makes the comparison false, which picks
    // b.
    static Value min(const Value& a, const Value& b) { return isNaN(a) || a.to<double>() < b.to<double>() ? a : b; }
    static Value max(const Value& a, const Value& b) { return isNaN(a) || a.to<double>() > b.to<double>() ? a : b; }
    static int floor(double number) { return toInt(std::floor(number)); }
    static int ceil(double number) { return toInt(std::ceil(number)); }
    // 2.5 gives 3 and -2.5 gives -2, where std::round would give -3.
    static int round(double number) { return toInt(std::floor(number + 0.5)); } // halves go up
    static double ffloor(double number) { return std::floor(number); }
    static double fceil(double number) { return std::ceil(number); }
    static double fround(double number) { return std::floor(number + 0.5); }
    static double sin(double angle) { return std::sin(angle); }
    static double cos(double angle) { return std::cos(angle); }
    static double tan(double angle) { return std::tan(angle); }
    static double asin(double number) { return std::asin(number); }
    static double acos(double number) { return std::acos(number); }
    static double atan(double number) { return std::atan(number); }
    static double atan2(double y, double x) { return std::atan2(y, x); }
    static double sqrt(double number) { return std::sqrt(number); }
    static double pow(double base, double exponent) { return std::pow(base, exponent); }
    static double exp(double number) { return std::exp(number); }
    static double log(double number) { return std::log(number); }
    static bool isNaN(const Value& number) { return std::isnan(number.to<double>()); }
    static bool isFinite(double number) { return std::isfinite(number); }
    static double random() { return interpreter::host.random(); }
};

CLASS(Math, "Math") {
    STATICS(PI, POSITIVE_INFINITY, NEGATIVE_INFINITY, NaN, abs, min, max, floor, ceil, round, ffloor, fceil, fround,
            sin, cos, tan, asin, acos, atan, atan2, sqrt, pow, exp, log, isNaN, isFinite, random);
}
