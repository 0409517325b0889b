/*
 * Gives scripts small text helpers and random numbers. The text calls work on the string alone,
 * while the random ones draw from the engine's shared FlxG::random. Numbers to leave out arrive as
 * one text, which excluded() cuts at the commas and turns into a list with the parser it is
 * handed.
 */
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "vexillua/Callbacks.hpp"

namespace vexillua {

namespace {
// "1, 4, 7" as a list. An empty text excludes nothing, an empty piece excludes 0.
template <class T, class Parse> List<T> excluded(const std::string& text, const Parse& parse) {
    // The const holds only for the handle: push still fills the list it refers to.
    const List<T> values;
    if (!text.empty())
        for (const std::string_view piece : split(text, ",")) values.push(parse(trim(piece)));
    return values;
}

// A piece that isn't a number counts as 0. If the draw still yields an excluded number, min is
// returned even when it is excluded itself: from 1 to 3 without "1, 2, 3" gives 1.
int getRandomInt(int min, Or<int, 2147483647> max, const std::string& exclusions) {
    const auto gaps = excluded<int>(exclusions, [](std::string_view piece) { return parseInt(piece).value_or(0); });
    const int drawn = FlxG::random->int_(min, max, gaps);
    return gaps.contains(drawn) ? min : drawn; // nothing was left
}

double getRandomFloat(double min, Or<double, 1.0> max, const std::string& exclusions) {
    return FlxG::random->float_(min, max, excluded<double>(exclusions, parseFloat));
}
} // namespace

Callbacks extraFunctions() {
    return {
        {"stringStartsWith", "text, start", "Whether the text begins with the other.",
         [](const std::string& text, const std::string& start) { return text.starts_with(start); }},
        {"stringEndsWith", "text, ending", "Whether the text ends with the other.",
         [](const std::string& text, const std::string& ending) { return text.ends_with(ending); }},
        {"stringSplit", "text, separator", "The pieces between the separators, as a list.",
         [](const std::string& text, const std::string& separator) { return Value(text).call("split", {separator}); }},
        {"stringTrim", "text", "The text without blanks around it.",
         [](const std::string& text) { return std::string(trim(text)); }},
        {"getRandomInt", "min, max = 2147483647, exclude = \"\"",
         "A whole number from min to max that is none of the excluded: \"2, 5\".", getRandomInt},
        {"getRandomFloat", "min, max = 1, exclude = \"\"", "A number between min and max.", getRandomFloat},
        {"getRandomBool", "chance = 50", "True in that many of 100 cases.",
         [](Or<double, 50.0> chance) { return FlxG::random->bool_(chance); }},
    };
}

} // namespace vexillua
