/*
 * Offers list operations on whatever a script can loop over. Each function first collects the
 * items with itemsOf(), so callbacks work on a snapshot and may change the source without
 * disturbing the loop. That also means that the source is read to its end, or to the longest list
 * allowed, even when the first item would settle the answer. Several functions then call the
 * method of the same name on the collected list.
 */
#include "interpreter/Operations.hpp"

#include <algorithm>

namespace {
// Whatever a `for` goes through.
std::vector<Value> itemsOf(const Value& source) {
    constexpr size_t most = ListData::most;
    // startEach() and nextEach() keep the state of the loop in these five places. The source goes
    // into the first, and each item is picked up from places[3].
    Value places[5] = {source};
    std::vector<Value> items;
    interpreter::operations::startEach(places, false);
    while (items.size() < most && interpreter::operations::nextEach(places, false)) items.push_back(places[3]);
    return items;
}

Value listOf(std::vector<Value> items) { return Value(Ref(new ListData(std::move(items)))); }
} // namespace

// Functions for everything that can be gone through.
struct Lambda {
    // The result is a new list even if the source is one already, so changes to it don't reach the
    // source.
    static Value array(const Value& source) { return listOf(itemsOf(source)); }
    static Value map(const Value& source, const Function& change) { return array(source).call("map", {change}); }
    // The function gets the index first, then the item.
    static Value mapi(const Value& source, const Function& change) {
        std::vector<Value> items = itemsOf(source);
        for (size_t i = 0; i < items.size(); ++i) items[i] = change(int(i), items[i]);
        return listOf(std::move(items));
    }
    // Opens one level only: [[1, 2], [3, [4]]] becomes [1, 2, 3, [4]]. Each part has to be
    // something that can be looped over itself.
    static Value flatten(const Value& source) {
        std::vector<Value> all;
        for (const Value& part : itemsOf(source)) {
            std::ranges::copy(itemsOf(part), std::back_inserter(all));
            // Checked after each part, so the collected items can exceed the limit by one part at
            // most.
            if (all.size() > ListData::most) throw Error("This list is too long");
        }
        return listOf(std::move(all));
    }
    static Value flatMap(const Value& source, const Function& change) { return flatten(map(source, change)); }
    static Value filter(const Value& source, const Function& wanted) { return array(source).call("filter", {wanted}); }
    static bool has(const Value& source, const Value& item) { return indexOf(source, item) >= 0; }
    static bool exists(const Value& source, const Function& wanted) { return findIndex(source, wanted) >= 0; }
    // Stops at the first item that fails, and is true for an empty source.
    static bool foreach (const Value& source, const Function& holds) {
        return std::ranges::all_of(itemsOf(source), [&](const Value& item) { return holds(item).to<bool>(); });
    }
    static void iter(const Value& source, const Function& action) {
        for (const Value& item : itemsOf(source)) action(item);
    }
    // `join` gets the item first and the result so far second. Starting at 10 and subtracting each
    // item of [1, 2, 3] goes through 9 and 7 to 4. An empty source gives `first`.
    static Value fold(const Value& source, const Function& join, const Value& first) {
        Value result = first;
        for (const Value& item : itemsOf(source)) result = join(item, result);
        return result;
    }
    // Without a function all items count.
    static int count(const Value& source, const Function& wanted = {}) {
        return int(std::ranges::count_if(itemsOf(source),
                                         [&](const Value& item) { return !wanted || wanted(item).to<bool>(); }));
    }
    static bool empty(const Value& source) { return itemsOf(source).empty(); }
    static int indexOf(const Value& source, const Value& item) {
        return array(source).call("indexOf", {item}).to<int>();
    }
    // Null can mean that nothing was found or that the item found is null; findIndex() tells these
    // apart with its -1.
    static Value find(const Value& source, const Function& wanted) {
        for (const Value& item : itemsOf(source))
            if (wanted(item).to<bool>()) return item;
        return {};
    }
    static int findIndex(const Value& source, const Function& wanted) {
        const std::vector<Value> items = itemsOf(source);
        const auto found = std::ranges::find_if(items, [&](const Value& item) { return wanted(item).to<bool>(); });
        return found == items.end() ? -1 : int(found - items.begin());
    }
    // The second source is collected too, so both can be of different kinds, and neither is
    // changed.
    static Value concat(const Value& source, const Value& other) {
        return array(source).call("concat", {array(other)});
    }
};

CLASS(Lambda, "Lambda") {
    STATICS(array, map, mapi, flatten, flatMap, filter, has, exists, foreach, iter, fold, count, empty, indexOf, find,
            findIndex, concat);
}
