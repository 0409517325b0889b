/*
 * Holds what the singing voice is made from: the formants of vowels, the sound of consonants and
 * the settings of each singer. Sounds are found by a single character, singers by their exact
 * name. The functions return references into constant tables, so callers need not copy what they
 * get. An unknown sound or singer raises std::invalid_argument.
 */
#include "singers.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <stdexcept>

namespace {

// Upper and lower case are different sounds: 'a' and 'A' have formants of their own.
const std::map<char, Formants> vowels = {
    {'a', {760, 1180, 2500, 3400}}, {'o', {470, 820, 2450, 3300}}, {'e', {530, 1880, 2520, 3500}},
    {'i', {290, 2260, 3000, 3600}}, {'u', {320, 900, 2250, 3300}}, {'A', {680, 1720, 2450, 3500}}, // as in "cat"
    {'U', {630, 1220, 2450, 3400}},                                                                // as in "cut"
};

// The values stand in the order of Consonant's fields. So 'b' is voiced at .12, has no breath and
// a noise of .25 around 900 Hz, lasts .034 seconds and is a stop. A row without a tenth value
// keeps the slide of .03; w, y, l and r open more slowly, in .07.
const std::map<char, Consonant> consonants = {
    {'b', {220, 750, 2200, .12, 0, .25, 900, .034, true}},
    {'d', {230, 1750, 2700, .12, 0, .35, 3800, .034, true}},
    {'g', {230, 2000, 2300, .10, 0, .30, 2200, .036, true}},
    {'p', {350, 750, 2200, 0, .5, .35, 1000, .060, true}},
    {'t', {350, 1800, 2700, 0, .5, .60, 4500, .065, true}},
    {'k', {350, 1900, 2300, 0, .5, .45, 2300, .065, true}},
    {'m', {260, 1000, 2200, .36, 0, 0, 0, .045, false}},
    {'n', {260, 1500, 2600, .36, 0, 0, 0, .045, false}},
    {'w', {300, 680, 2200, .36, 0, 0, 0, .045, false, .07}},
    {'y', {270, 2250, 3000, .36, 0, 0, 0, .045, false, .07}},
    {'l', {360, 1100, 2800, .36, 0, 0, 0, .045, false, .07}},
    {'r', {350, 1150, 1650, .36, 0, 0, 0, .055, false, .07}},
    {'h', {0, 0, 0, 0, .7, 0, 0, .045, false}},
    {'s', {350, 1800, 2700, 0, 0, .55, 6500, .090, false}},
    {'f', {350, 900, 2300, 0, .15, .25, 5000, .080, false}},
    {'T', {350, 1400, 2600, 0, .2, .30, 6000, .085, false}}, // "th"
    {'v', {260, 900, 2300, .45, .1, .08, 4000, .050, false}},
    {'z', {260, 1700, 2600, .22, 0, .2, 6500, .060, false}},
};

// clang-format off
constexpr Singing everybody[] = {
    // name     tract  tilt breath growl vibrato scoop drive twin bits  left  down  up    right
    {"hero",     1.20, 3200, -26, 0,    5.8, 22, -70,  1.2,  0, 0, {"bo", "da", "be", "di"}},
    {"heropx",   1.20, 4200, -40, 0,    6.0, 12, 0,    1.0,  0, 5, {"do", "da", "de", "di"}},
    {"star",     1.04, 3000, -24, .06,  5.6, 35, -130, 1.5,  0, 0, {"no", "na", "ne", "ni"}},
    {"smooth",   0.98, 2000, -24, 0,    5.0, 28, -90,  1.1,  0, 0, {"do", "da", "de", "du"}},
    {"diva",     1.03, 2600, -28, 0,    5.4, 45, -110, 1.0,  0, 0, {"lo", "la", "le", "li"}},
    {"twins",    1.26, 2400, -18, 0,    4.6, 30, -60,  1.0, 14, 0, {"wu", "wo", "we", "wi"}},
    {"beast",    0.84, 1700, -20, .45,  4.0, 30, -160, 2.6,  0, 0, {"go", "ga", "gA", "ge"}},
    {"courier",  1.10, 4000, -30, 0,    5.5, 8,  -40,  1.6,  0, 0, {"yo", "ya", "yA", "ye"}},
    {"pixel",    1.12, 4200, -40, 0,    6.5, 14, 0,    1.0,  0, 5, {"bo", "ba", "be", "bi"}},
    {"spirit",   0.92, 3000, -16, .25,  7.0, 40, -200, 2.0, -9, 4, {"zo", "za", "ze", "zi"}},
    {"sergeant", 0.95, 2600, -26, .12,  5.2, 18, -120, 1.9,  0, 0, {"ho", "ha", "hA", "he"}},
};
// clang-format on

template <class Table> const auto& lookUp(const Table& table, char sound) {
    // Both tables share this search. It uses find, since the tables are constant and operator[]
    // would have to add a missing entry.
    const auto entry = table.find(sound);
    if (entry == table.end()) throw std::invalid_argument(fmt::format("nobody can say '{}'", sound));
    return entry->second;
}

} // namespace

// Doesn't throw, so it can be asked first to choose between vowel() and consonant(): in "gA" it is
// false for 'g' and true for 'A'. False alone doesn't make a character a consonant; it may be in
// neither table.
bool isVowel(char sound) { return vowels.contains(sound); }
const Formants& vowel(char sound) { return lookUp(vowels, sound); }
const Consonant& consonant(char sound) { return lookUp(consonants, sound); }

const Singing& singing(std::string_view name) {
    // Compares the name field of each row in turn, case included, and stops at the first match.
    const auto singer = std::ranges::find(everybody, name, &Singing::name);
    if (singer == std::end(everybody)) throw std::invalid_argument(fmt::format("nobody is called '{}'", name));
    return *singer;
}
