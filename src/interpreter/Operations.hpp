#pragma once

#include "interpreter/Code.hpp"

// What instructions mean for values that `Execution` has no short way for.
namespace interpreter::operations {

Value arithmetic(Opcode op, const Value& left, const Value& right);
Value negate(const Value& value);
bool less(const Value& left, const Value& right);
bool lessOrEqual(const Value& left, const Value& right);
bool isOfType(const Value& value, const Value& type);
std::string join(Arguments parts);

Value getField(Site& site, const Value& object);
void setField(Site& site, const Value& object, const Value& value);
Value getIndex(const Value& object, const Value& key);
void setIndex(const Value& object, const Value& key, const Value& value);
Value create(const Value& type, Arguments arguments);

// Puts something to walk, its position and perhaps its keys into three registers.
void startEach(Value* place, bool withKey);
// Puts the next item, or key and item, into the two registers after these. False at the end.
bool nextEach(Value* place, bool withKey);

} // namespace interpreter::operations
