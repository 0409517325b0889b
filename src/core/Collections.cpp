/*
 * Writes list entries, filling gaps with the list's own empty value, and looks up map entries.
 */
#include "core/Class.hpp"

void ListData::put(size_t index, const Value& value) {
    // A negative index arrives as a huge one; the cast shows it as -1 again.
    if (index >= most) throw Error("A list can't be that long: " + std::to_string(int64_t(index)));
    if (index >= items.size()) items.resize(index + 1, coerced({}));
    const Value old = std::exchange(items[index], coerced(value)); // its end may change this list
}

Value MapData::at(const Value& key) const {
    const Value* value = entries.find(key);
    return value ? *value : Value();
}
