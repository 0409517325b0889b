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
    // The same for a text, looked for first at `place`, where such tables had it before. That is then where it is.
    Value* find(const Value& text, size_t& place) {
        const auto isIt = [&](const Entry& entry) {
            return entry.key.isString() && entry.key.asReference() == text.asReference();
        };
        return place < entries.size() && isIt(entries[place]) ? &entries[place].value : search(text, place);
    }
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
    Value* search(const Value& key, size_t& place);
    template <class Matches> size_t locate(size_t hash, Matches matches) const;
    void append(Value key, size_t hash, const Value& value);
    void enter(size_t entry);
    void rebuild();

    std::vector<Entry> entries;
    std::vector<uint32_t> slots; // places in `entries`, only for larger tables
    size_t count = 0;
};

size_t hashText(std::string_view text);
