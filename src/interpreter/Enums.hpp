#pragma once

#include "core/Class.hpp"

namespace interpreter {

// An enum of a script: each case a value, or a function that makes values when it has arguments. Scripts with the same
// enum share it, for its values may outlive them.
const Class& makeEnum(std::string_view name, const std::vector<std::pair<std::string_view, int>>& cases);

// What Type.typeof answers with.
const Class& valueTypes();

bool isEnumCase(const Value& value);
// Whether a value is that case, or was made by it.
bool isOfCase(const Value& value, const Value& enumCase);

} // namespace interpreter
