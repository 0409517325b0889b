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
    const Value entry = record.at(name), value = part < 0 ? entry : entry.or_(List<Value>()).data->at(size_t(part));
    return value.isNull() ? absent : value;
}

void Key::set(const Value& record, const Value& value) const {
    if (part < 0) return record.put(name, value);
    const auto parts = record.at(name).or_(List<Value>());
    parts.data->put(size_t(part), value);
    record.put(name, parts);
}

} // namespace states::editors
