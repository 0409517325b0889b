#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Small work on text that the standard library lacks. Blanks are whatever isn't visible in ASCII.
std::string_view trim(std::string_view text);
// Where a text stands in another, else npos: the first place from there on, or the last up to there. The time grows
// with both lengths, not with their product as that of std::string does.
size_t positionOf(std::string_view wanted, std::string_view text, size_t from = 0);
size_t lastPositionOf(std::string_view wanted, std::string_view text, size_t to = std::string_view::npos);
std::vector<std::string_view> split(std::string_view text, std::string_view separator);
std::vector<std::string> charactersOf(std::string_view text); // each in UTF-8
std::string replaceAll(std::string text, std::string_view from, std::string_view to);
std::string toLower(std::string_view text);
std::string toUpper(std::string_view text);
std::string withoutEntities(std::string text); // XML's "&lt;" and the like as the signs that they stand for

// A list file: the whole text trimmed, then each line. Empty lines between others stay; a blank text is one of them.
std::vector<std::string> linesOf(std::string_view text);

// The number a text begins with, as scripts read them: "12abc" is 12, "0x1F" is 31 as an integer, which wraps at 32
// bits so that colours keep theirs. Without one, nothing and NaN.
std::optional<int> parseInt(std::string_view text);
double parseFloat(std::string_view text);
