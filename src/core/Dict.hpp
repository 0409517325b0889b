#pragma once

#include "core/Value.hpp"

#include <vector>

// The table inside maps and records: keeps the order in which keys came.
class Dict {
public:
    struct Entry {
        Value key, value;
        size_t hash;
        bool live;
    };

    const Value* find(const Value& key) const;
    const Value* findText(std::string_view name) const;
    void set(const Value& key, const Value& value);
    void setText(std::string_view name, const Value& value);
    bool erase(const Value& key);
    void clear();
    size_t size() const { return count; }
    void reserve(size_t size) { entries.reserve(size); }

    // Entries in their order, the removed ones among them with `live` false. An insertion may move them.
    const std::vector<Entry>& all() const { return entries; }

private:
    template <class Matches> size_t locate(size_t hash, Matches matches) const;
    void append(Value key, size_t hash, const Value& value);
    void enter(size_t entry);
    void rebuild();

    std::vector<Entry> entries;
    std::vector<uint32_t> slots; // places in `entries`, only for larger tables
    size_t count = 0;
};

size_t hashText(std::string_view text);
