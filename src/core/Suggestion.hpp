#pragma once

#include "core/Value.hpp"

// The end of an error about a name that a value doesn't have: ", did you mean alpha?", or nothing.
std::string suggestion(const Value& value, std::string_view name);
