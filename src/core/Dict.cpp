/*
 * Keeps entries in a vector in order of insertion and, once there are more than eight, finds them
 * through `slots`, a hash index with linear probing. Removal only marks an entry dead; `rebuild`
 * later drops the dead ones and makes the index anew, which changes places.
 */
#include "core/Dict.hpp"

namespace {
constexpr size_t none = ~size_t(0);
constexpr size_t smallTable = 8; // up to here a walk is faster than a hash index
constexpr uint32_t empty = ~uint32_t(0);
} // namespace

size_t hashText(std::string_view text) { return std::hash<std::string_view>()(text); }

// A probe ends at the first empty slot, so there must always be one: `append` keeps at least twice
// as many slots as entries.
template <class Matches> size_t Dict::locate(size_t hash, Matches matches) const {
    const auto fits = [&](const Entry& entry) { return entry.hash == hash && entry.live && matches(entry.key); };
    if (slots.empty()) {
        for (size_t i = 0; i < entries.size(); ++i)
            if (fits(entries[i])) return i;
        return none;
    }
    // Works as a remainder because the number of slots is a power of two.
    const size_t mask = slots.size() - 1;
    for (size_t slot = hash & mask; slots[slot] != empty; slot = (slot + 1) & mask)
        if (fits(entries[slots[slot]])) return slots[slot];
    return none;
}

const Value* Dict::find(const Value& key) const {
    size_t place;
    return const_cast<Dict*>(this)->search(key, place);
}

// A miss leaves `place` at `none`, which is beyond any entry, so the next `find` searches again.
Value* Dict::search(const Value& key, size_t& place) {
    place = locate(key.hash(), [&](const Value& other) { return other == key; });
    return place == none ? nullptr : &entries[place].value;
}

const Value* Dict::findText(std::string_view name) const {
    const size_t at =
        locate(hashText(name), [&](const Value& key) { return key.isString() && key.asString() == name; });
    return at == none ? nullptr : &entries[at].value;
}

void Dict::set(const Value& key, const Value& value) {
    const size_t hash = key.hash();
    const size_t at = locate(hash, [&](const Value& other) { return other == key; });
    if (at == none) return append(key, hash, value);
    const Value old = std::exchange(entries[at].value, value); // its end may reach back into this table
}

void Dict::setText(std::string_view name, const Value& value) {
    const size_t hash = hashText(name);
    const size_t at = locate(hash, [&](const Value& key) { return key.isString() && key.asString() == name; });
    if (at == none) return append(name, hash, value);
    const Value old = std::exchange(entries[at].value, value);
}

bool Dict::erase(const Value& key) {
    const size_t at = locate(key.hash(), [&](const Value& other) { return other == key; });
    if (at == none) return false;
    // The slot keeps pointing here: emptying it would cut off keys that were placed further along
    // the same probe.
    entries[at].live = false;
    --count;
    // Both end on return, when the table is consistent again.
    const Value oldKey = std::exchange(entries[at].key, {}), oldValue = std::exchange(entries[at].value, {});
    return true;
}

void Dict::clear() {
    const auto old = std::exchange(entries, {});
    slots.clear();
    count = 0;
}

void Dict::append(Value key, size_t hash, const Value& value) {
    // When the vector is full and over a quarter is dead, compacts instead of growing: with 16
    // entries, from 11 live ones down.
    if (entries.size() == entries.capacity() && count < entries.size() * 3 / 4) rebuild();
    entries.push_back({std::move(key), value, hash, true});
    ++count;
    if (entries.size() <= smallTable) return;
    // The new entry is already in the vector, so the rebuild indexes it too.
    if (slots.size() < entries.size() * 2) return rebuild();
    enter(entries.size() - 1);
}

void Dict::enter(size_t entry) {
    const size_t mask = slots.size() - 1;
    size_t slot = entries[entry].hash & mask;
    while (slots[slot] != empty) slot = (slot + 1) & mask;
    slots[slot] = uint32_t(entry);
}

void Dict::rebuild() {
    std::erase_if(entries, [](const Entry& entry) { return !entry.live; });
    slots.clear();
    if (entries.size() <= smallTable) return;
    // Leaves room to grow: 9 entries get 64 slots, enough until the 33rd.
    size_t size = 32;
    while (size < entries.size() * 4) size *= 2;
    slots.assign(size, empty);
    for (size_t i = 0; i < entries.size(); ++i) enter(i);
}
