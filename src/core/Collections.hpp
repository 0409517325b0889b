#pragma once

#include "core/Dict.hpp"
#include "core/Stack.hpp"

#include <vector>

// What an element becomes when it enters a typed list or map. Also the mark by which typed code knows its own lists.
using Coerce = Value (*)(const Value&);

// A list as scripts see it. Typed code reaches it through List<T>.
class ListData : public Counted {
public:
    ListData() = default;
    explicit ListData(std::vector<Value> items)
        : items(std::move(items)) {}

    // Past the end is 0 or false in lists of such, and nothing in all others.
    Value at(size_t index) const {
        if (index < items.size()) return items[index];
        const Value none = coerced({});
        return none.isString() ? Value() : none;
    }
    void put(size_t index, const Value& value); // grows to reach the index; beyond `most` entries an error
    void push(const Value& value) { items.push_back(coerced(value)); }
    Value coerced(const Value& value) const { return coerce ? coerce(value) : value; }

    static constexpr size_t most = 1 << 24;
    std::vector<Value> items;
    Coerce coerce = nullptr;
};

// A map with keys of any kind.
class MapData : public Counted {
public:
    Value at(const Value& key) const;
    void put(const Value& key, const Value& value) { entries.set(key, coerce ? coerce(value) : value); }

    Dict entries;
    Coerce coerce = nullptr;
};

// Named fields in the order in which they came: what JSON objects and `{a: 1}` are.
class Record : public Counted {
public:
    Record() = default;
    Record(std::initializer_list<std::pair<const char*, Value>> fields) {
        for (const auto& [name, value] : fields) set(name, value);
    }

    bool has(std::string_view name) const { return entries.findText(name); }
    Value get(std::string_view name) const {
        const Value* value = entries.findText(name);
        return value ? *value : Value();
    }
    void set(std::string_view name, const Value& value) { entries.setText(name, value); }
    void remove(std::string_view name) { entries.erase(Value(name)); }

    Dict entries;
};

struct Null {}; // List<T>(Null()) refers to no list at all

// A list whose elements are of one type. A handle: copies share the list, as everywhere in scripts. Reading past the
// end gives an empty element. A walk reads the length anew at each step and holds the list and the element at hand, so
// the list may change meanwhile.
template <class T> class List {
public:
    List()
        : data(new ListData) {
        data->coerce = mark();
    }
    List(Null) {}
    List(std::initializer_list<T> items)
        : List() {
        for (const T& item : items) push(item);
    }
    explicit List(Ref<ListData> data)
        : data(std::move(data)) {}

    size_t size() const { return data->items.size(); }
    bool empty() const { return data->items.empty(); }
    explicit operator bool() const { return bool(data); }
    bool operator==(const List& other) const { return data == other.data; }

    T operator[](size_t index) const {
        const ListData& list = *data;
        return index < list.items.size() ? element(list, index) : T();
    }
    T back() const { return (*this)[size() - 1]; }

    void set(size_t index, const T& value) const { data->put(index, Value(value)); }
    void push(const T& value) const { data->push(Value(value)); }
    void insert(size_t index, const T& value) const {
        data->items.insert(data->items.begin() + std::min(index, size()), data->coerced(Value(value)));
    }
    void erase(size_t index) const {
        if (index >= size()) return;
        const Value old = std::move(data->items[index]);
        data->items.erase(data->items.begin() + index);
    }
    void clear() const { const auto old = std::exchange(data->items, {}); }
    void resize(size_t size) const { data->items.resize(size, data->coerced({})); }

    // -1 when it isn't there.
    int indexOf(const T& value) const {
        const Value wanted(value);
        for (size_t i = 0; i < size(); ++i)
            if (data->items[i] == wanted) return int(i);
        return -1;
    }
    bool contains(const T& value) const { return indexOf(value) >= 0; }
    bool remove(const T& value) const {
        const int index = indexOf(value);
        if (index >= 0) erase(index);
        return index >= 0;
    }

    struct End {};
    struct Walk {
        Ref<ListData> data;
        size_t index = 0;
        T operator*() const { return element(*data, index); }
        Walk& operator++() {
            ++index;
            return *this;
        }
        bool operator==(End) const { return index >= data->items.size(); }
    };
    Walk begin() const {
        checkStack(); // scripts can put a group into itself, and each walk leads into another
        return {data.operator->()};
    }
    End end() const { return {}; }

    Ref<ListData> data;

private:
    static constexpr Coerce mark() {
        if constexpr (std::is_same_v<T, Value>) return nullptr;
        else return [](const Value& value) { return Value(value.to<T>()); };
    }
    // A list of our own type holds nothing else, so no test is needed.
    static T element(const ListData& list, size_t index) {
        const Value& value = list.items[index];
        if constexpr (requires { Convert<T>::trusted(value); })
            if (list.coerce == mark()) return Convert<T>::trusted(value);
        return value.to<T>();
    }
};

// A map from text to one type, shared in the same way.
template <class T> class Map {
public:
    Map()
        : data(new MapData) {
        if constexpr (!std::is_same_v<T, Value>) data->coerce = [](const Value& value) { return Value(value.to<T>()); };
    }
    Map(Null) {}
    Map(std::initializer_list<std::pair<const char*, T>> items)
        : Map() {
        for (const auto& [key, value] : items) set(key, value);
    }
    explicit Map(Ref<MapData> data)
        : data(std::move(data)) {}

    size_t size() const { return data->entries.size(); }
    explicit operator bool() const { return bool(data); }
    bool has(std::string_view key) const { return data->entries.findText(key); }
    T get(std::string_view key) const {
        const Value* value = data->entries.findText(key);
        return value ? value->to<T>() : T();
    }
    void set(std::string_view key, const T& value) const { data->put(Value(key), Value(value)); }
    bool remove(std::string_view key) const { return data->entries.erase(Value(key)); }
    void clear() const { data->entries.clear(); }

    // A snapshot: the map may change while it is walked.
    std::vector<std::pair<std::string, T>> all() const {
        std::vector<std::pair<std::string, T>> pairs;
        for (const Dict::Entry& entry : data->entries.all())
            if (entry.live) pairs.emplace_back(entry.key.toString(), entry.value.to<T>());
        return pairs;
    }

    Ref<MapData> data;
};
