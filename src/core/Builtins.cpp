// What scripts, property paths and the game call on lists, maps and enum values. Strings have a file of their own.
#include "core/Iterator.hpp"
#include "core/Sort.hpp"

#include <climits>

namespace {
using Items = std::vector<Value>;

// Takes the items by value: callers move in what they have built, or pass a member and thereby get
// a copy.
Ref<ListData> listOf(Items items) { return new ListData(std::move(items)); }

// A position that may count from the end, within the list.
size_t place(const ListData& list, int64_t position) {
    const auto size = int64_t(list.items.size());
    // In a list of 5, -2 gives 3, -9 gives 0 and 8 gives 5. The result may be the size itself,
    // which suits inserting and the end of a range but not reading an item.
    return size_t(std::clamp(position < 0 ? position + size : position, int64_t(0), size));
}

Value take(ListData& list, size_t index) {
    // Covers an empty list too, and the wrapped index that pop passes for one. The result is null
    // then.
    if (index >= list.items.size()) return {};
    const Value taken = std::move(list.items[index]);
    list.items.erase(list.items.begin() + ptrdiff_t(index));
    return taken;
}

// Both ends must have gone through place. A range that runs backwards gives an empty list.
Items part(const ListData& list, size_t from, size_t to) {
    return from < to ? Items(list.items.begin() + ptrdiff_t(from), list.items.begin() + ptrdiff_t(to)) : Items();
}

// Starts at a place that may count from the end, but the result counts from the front. It is -1
// when nothing equals the wanted value.
int find(const ListData& list, const Value& wanted, int64_t from) {
    const auto start = list.items.begin() + ptrdiff_t(place(list, from));
    const auto found = std::find(start, list.items.end(), wanted);
    return found == list.items.end() ? -1 : int(found - list.items.begin());
}

int findLast(const ListData& list, const Value& wanted, int64_t from) {
    // With 4 items, -1 starts at 3 and a huge number is capped to 3. A start of -6 becomes -2, so
    // the loop doesn't run and the result is -1. place won't do here, as it would raise that start
    // to 0 and look at the first item.
    for (auto i = std::min(from < 0 ? from + int64_t(list.items.size()) : from, int64_t(list.items.size()) - 1); i >= 0;
         --i)
        if (list.items[size_t(i)] == wanted) return int(i);
    return -1;
}

std::string join(const ListData& list, const std::string& separator) {
    std::string text;
    for (size_t i = 0; i < list.items.size(); ++i) {
        if (i) text += separator;
        text += list.items[i].toString();
        // Asked after each item and not once at the end, so the check comes while the text is
        // still growing.
        Text::checked(text.size());
    }
    return text;
}

// Needs at least as many values as keys. The records are built beforehand, so later changes to the
// list or map don't show in the loop.
Ref<Iterator> pairs(const Items& keys, const Items& values) {
    Items records;
    for (size_t i = 0; i < keys.size(); ++i) records.push_back(Ref(new Record{{"key", keys[i]}, {"value", values[i]}}));
    return make<Iterator>(listOf(std::move(records)));
}

Items column(const MapData& map, Value Dict::Entry::*member) {
    Items items;
    for (const Dict::Entry& entry : map.entries.all())
        if (entry.live) items.push_back(entry.*member);
    return items;
}
} // namespace

namespace {
// The name `_` in a script: a gap among the arguments of `bind`.
class Gap {};

// What bind returns: a function together with arguments it already knows, where gaps are filled at
// the call.
class PartlyCalled : public FunctionData {
public:
    // Holds the function and copies the arguments, as both are needed long after the call of bind
    // has ended.
    PartlyCalled(FunctionData& function, Arguments known)
        : function(Ref(&function))
        , known(known.begin(), known.end()) {}

    Value call(Arguments given) override {
        static const Value gap(Kind::Class, &classOf<Gap>());
        // Works on a copy, so the gaps are still there for the next call. With (_, 2) known, a
        // call with (1, 3) passes on (1, 2, 3), and a call with nothing passes on (null, 2).
        Items all = known;
        size_t next = 0;
        for (Value& one : all)
            if (one == gap) one = next < given.size() ? given[next++] : Value();
        // What the gaps didn't use follows at the end. next can't pass the number of given
        // arguments, as it grows only while there is one left.
        all.insert(all.end(), given.begin() + ptrdiff_t(next), given.end());
        return function.call(all);
    }

private:
    Function function;
    Items known;
};
} // namespace

CLASS(ListData, "Array") {
    GETTER(length, [](ListData& self) { return int(self.items.size()); });
    METHOD(push, [](ListData& self, const Value& item) {
        self.push(item);
        return int(self.items.size());
    });
    // On an empty list the subtraction wraps to the largest size_t, which take answers with null.
    METHOD(pop, [](ListData& self) { return take(self, self.items.size() - 1); });
    METHOD(shift, [](ListData& self) { return take(self, 0); });
    METHOD(unshift,
           [](ListData& self, const Value& item) { self.items.insert(self.items.begin(), self.coerced(item)); });
    // In a list of 3, -1 puts the item before the last one, and 9 puts it at the end.
    METHOD(insert, [](ListData& self, int at, const Value& item) {
        self.items.insert(self.items.begin() + ptrdiff_t(place(self, at)), self.coerced(item));
    });
    // Takes out the first match only and tells whether there was one.
    METHOD(remove, [](ListData& self, const Value& item) {
        const int at = find(self, item, 0);
        if (at >= 0) take(self, size_t(at));
        return at >= 0;
    });
    METHOD(splice, [](ListData& self, int at, int count) {
        // Added in 64 bits, so a huge count can't overflow, and then capped at the end. In a list
        // of 5, splice(-2, 9) takes places 3 and 4. A negative count takes nothing.
        const size_t from = place(self, at), to = place(self, int64_t(from) + std::max(count, 0));
        Items taken = part(self, from, to);
        self.items.erase(self.items.begin() + ptrdiff_t(from), self.items.begin() + ptrdiff_t(to));
        return listOf(std::move(taken));
    });
    // Without an end, INT_MAX is capped to the size. In a list of 5, slice(1, -1) copies places 1
    // to 3.
    METHOD(slice, [](ListData& self, int from, Or<int, INT_MAX> to = {}) {
        return listOf(part(self, place(self, from), place(self, int(to))));
    });
    METHOD(concat, [](ListData& self, const List<Value>& other) {
        Items all = self.items;
        // A null list adds nothing. Neither list is changed, as the result is a third one.
        if (other) all.insert(all.end(), other.data->items.begin(), other.data->items.end());
        return listOf(std::move(all));
    });
    METHOD(copy, [](ListData& self) { return listOf(self.items); });
    METHOD(join, [](ListData& self, const std::string& separator) { return join(self, separator); });
    METHOD(reverse, [](ListData& self) { std::ranges::reverse(self.items); });
    METHOD(sort, [](ListData& self, const Function& compare) {
        const Ref<ListData> held(&self); // the comparison may do anything, also to this list
        // Sorting a copy keeps the list whole while the comparison looks at it. The swap at the
        // end replaces the contents, including what the comparison changed in them, and isn't
        // reached if an error comes out of the sort.
        Items sorted = self.items;
        sortSafely(sorted, [&](const Value& a, const Value& b) { return compare(a, b).to<double>() < 0; });
        std::swap(self.items, sorted);
    });
    METHOD(indexOf, [](ListData& self, const Value& item, int from = 0) { return find(self, item, from); });
    METHOD(lastIndexOf, [](ListData& self, const Value& item, Or<int, INT_MAX> from = {}) {
        return findLast(self, item, int(from));
    });
    METHOD(contains, [](ListData& self, const Value& item) { return find(self, item, 0) >= 0; });
    METHOD(filter, [](ListData& self, const Function& wanted) {
        Items kept;
        // The loop goes through a reference of its own, so the list lives on even if the function
        // lets go of the last other one.
        for (const Value& item : List<Value>(Ref(&self)))
            if (wanted(item).to<bool>()) kept.push_back(item);
        return listOf(std::move(kept));
    });
    METHOD(map, [](ListData& self, const Function& change) {
        Items changed;
        for (const Value& item : List<Value>(Ref(&self))) changed.push_back(change(item));
        return listOf(std::move(changed));
    });
    // Gets the list itself, whereas the iterators of maps and of pairs run over copies.
    METHOD(iterator, [](ListData& self) { return make<Iterator>(Ref(&self)); });
    METHOD(keyValueIterator, [](ListData& self) {
        Items keys;
        for (size_t i = 0; i < self.items.size(); ++i) keys.push_back(int(i));
        return pairs(keys, self.items);
    });
    METHOD(resize, [](ListData& self, int size) {
        // Growing writes null to the last new place through put, so resize(5) writes to place 4. A
        // negative size empties the list.
        if (size > int(self.items.size())) self.put(size_t(size) - 1, {});
        else self.items.resize(size_t(std::max(size, 0)));
    });
    METHOD(toString, [](ListData& self) { return Value(Ref(&self)).toString(); });
}

CLASS(MapData, "haxe.ds.StringMap") {
    METHOD(set, [](MapData& self, const Value& key, const Value& value) { self.put(key, value); });
    METHOD(get, [](MapData& self, const Value& key) { return self.at(key); });
    // Looks for the entry and not its value, so a key that holds null exists.
    METHOD(exists, [](MapData& self, const Value& key) { return self.entries.find(key) != nullptr; });
    METHOD(remove, [](MapData& self, const Value& key) { return self.entries.erase(key); });
    // Runs over a copy of the keys, so a script may remove entries while it loops.
    METHOD(keys, [](MapData& self) { return make<Iterator>(listOf(column(self, &Dict::Entry::key))); });
    METHOD(iterator, [](MapData& self) { return make<Iterator>(listOf(column(self, &Dict::Entry::value))); });
    METHOD(keyValueIterator,
           [](MapData& self) { return pairs(column(self, &Dict::Entry::key), column(self, &Dict::Entry::value)); });
    // The copy has entries of its own: setting or removing a key in one map leaves the other
    // alone.
    METHOD(copy, [](MapData& self) {
        const Ref<MapData> copy(new MapData);
        copy->entries = self.entries;
        return copy;
    });
    METHOD(clear, [](MapData& self) { self.entries.clear(); });
    METHOD(toString, [](MapData& self) { return Value(Ref(&self)).toString(); });
}

// The kinds of map that scripts can name are one type here, whatever their keys are.
ALSO_CLASS(MapData, "Map")
ALSO_CLASS(MapData, "haxe.ds.Map")
ALSO_CLASS(MapData, "haxe.ds.IntMap")
ALSO_CLASS(MapData, "haxe.ds.ObjectMap")
ALSO_CLASS(MapData, "haxe.ds.EnumValueMap")

CLASS(EnumValue, "EnumValue") {
    METHOD(getName, [](EnumValue& self) { return self.name; });
    METHOD(getIndex, [](EnumValue& self) { return self.index; });
    // A copy, so changing the list doesn't alter the enum value.
    METHOD(getParameters, [](EnumValue& self) { return listOf(self.arguments); });
}

CLASS(Iterator, "Iterator", Object) { MEMBERS(hasNext, next); }
CLASS(bool, "Bool") {}
CLASS(int, "Int") {}
CLASS(double, "Float") {}
CLASS(Value, "Dynamic") {}
CLASS(Record, "Record") {}
// Gives the gap its name in scripts. PartlyCalled recognizes it by comparing with this class.
CLASS(Gap, "_") {}
CLASS(FunctionData, "Function") {
    // Doesn't call the function yet. The result can be bound again, as it is a function like
    // others.
    METHOD(bind, [](FunctionData& self, Arguments known) {
        return Function(Ref<FunctionData>(new PartlyCalled(self, known)));
    });
}
CLASS(Class, "Class") {}
