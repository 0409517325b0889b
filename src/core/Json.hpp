#pragma once

#include "core/Value.hpp"

// JSON text as values: objects become records, arrays lists. Keys keep their order and integers their 64 bits.
namespace json {
// An error with the line number for anything that isn't JSON, but for line breaks in strings: many files have them.
Value parse(std::string_view text);

// For files written by hand: also takes comments, single quotes, bare words, missing and extra commas, and whatever
// follows the value. Text without a value is null.
Value parseLenient(std::string_view text);

// Compact and exact; or for people, each entry on its own line behind that indent and numbers with 15 digits. With
// `keepFloats` all numbers are exact, and a float never looks like an integer.
std::string print(const Value& value, std::string_view indent = {}, bool keepFloats = false);
} // namespace json
