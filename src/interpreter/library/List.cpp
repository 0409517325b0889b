// The list that scripts call `List`, which is no array: it only knows its ends.
#include "core/Iterator.hpp"

namespace haxe::ds {
class List : public Object {
public:
    // Joins at the back, while push joins at the front and pop takes from the front. After add(1),
    // add(2) and push(0) the items are 0, 1, 2, and pop gives 0.
    void add(const Value& item) { items.push(item); }
    void push(const Value& item) { items.insert(0, item); }
    Value first() const { return items[0]; }
    Value last() const { return items.back(); }
    Value pop() {
        const Value taken = first();
        items.erase(0);
        return taken;
    }
    bool remove(const Value& item) { return items.remove(item); }
    void clear() { items.clear(); }
    bool isEmpty() const { return items.empty(); }
    int get_length() const { return int(items.size()); }
    Ref<Iterator> iterator() const { return make<Iterator>(items.data); }
    // filter and map call the array's own method by name and pass the result through from, so that
    // scripts get a List back and not an array.
    Ref<List> filter(const Function& wanted) const { return from(Value(items).call("filter", {wanted})); }
    Ref<List> map(const Function& change) const { return from(Value(items).call("map", {change})); }
    std::string join(const std::string& separator) const { return Value(items).call("join", {separator}).toString(); }
    std::string toString() const override { return "{" + join(", ") + "}"; }

private:
    static Ref<List> from(const Value& list) {
        const auto made = make<List>();
        made->items = list.to<::List<Value>>();
        // The leading :: picks the array type, since a plain List in here would be this class
        // itself.
        return made;
    }
    ::List<Value> items;
};
} // namespace haxe::ds

CLASS(haxe::ds::List, "haxe.ds.List", Object) {
    MEMBERS(length, add, push, first, last, pop, remove, clear, isEmpty, iterator, filter, map, join);
}
ALSO_CLASS(haxe::ds::List, "List")
