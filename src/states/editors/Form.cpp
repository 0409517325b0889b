/*
 * Builds the tab boxes for forms, and reads and writes the record entries that a `Key` stands for.
 */
#include "states/editors/Form.hpp"

namespace states::editors {

Ref<FlxUITabMenu> tabBox(std::initializer_list<const char*> names, double width, double height) {
    List<Ref<Record>> tabs;
    for (const char* name : names) tabs.push(new Record{{"name", name}, {"label", name}});
    const auto box = make<FlxUITabMenu>(nullptr, List<Ref<FlxUIButton>>(Null()), tabs, nullptr, true);
    box->resize(width, height);
    return box;
}

Value Key::in(const Value& record) const {
    const Value entry = record.at(name), value = parts ? entry.or_(List<Value>()).data->at(size_t(part)) : entry;
    // A missing entry reads as `absent`, but the record itself stays as it was.
    return value.isNull() ? absent : value;
}

void Key::set(const Value& record, const Value& value) const {
    if (!parts) return record.put(name, value);
    const auto list = record.at(name).or_(List<Value>());
    // Fills up before the write: number 7 as part 1 of 3 in an empty list gives [0, 7, 0].
    while (list.size() < size_t(parts))
        list.push(value.isString() ? Value("") : Value(0)); // readers count on all of them
    list.data->put(size_t(part), value);
    record.put(name, list);
}

} // namespace states::editors
