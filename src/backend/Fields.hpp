#pragma once

#include "core/Class.hpp"

namespace backend {

// What a record or an object holds: scripts may put their own `Section` or `Song` where files have records.
inline Ref<Record> recordOf(const Value& value) {
    if (value.kind() != Kind::Object) return value.to<Ref<Record>>();
    const Ref record = new Record;
    for (const Member& field : value.type()->fields()) record->set(field.name, value.get(field.name));
    return record;
}

// An object of that class, or a new one from a record of its fields. Scripts give either.
template <class T> Ref<T> objectOf(const Value& value) {
    const auto record = value.to<Ref<Record>>();
    if (!record) return value.to<Ref<T>>();
    const Value made = make<T>();
    for (const Dict::Entry& entry : record->entries.all())
        if (entry.live) made.set(entry.key.toString(), entry.value);
    return made.to<Ref<T>>();
}

// Base of the typed names over a record that files, scripts and editors share. What is absent or of a wrong kind reads
// as its default; so does everything of no record at all.
class Fields {
public:
    Fields() = default;
    explicit Fields(Ref<Record> data)
        : data(std::move(data)) {}

    explicit operator bool() const { return bool(data); }
    template <class T> T get(std::string_view name, T fallback = {}) const {
        return data ? data->get(name).or_<T>(std::move(fallback)) : fallback;
    }
    void set(std::string_view name, const Value& value) const { data->set(name, value); }

    Ref<Record> data;
};

} // namespace backend

template <class T> struct Convert<T, std::enable_if_t<std::is_base_of_v<backend::Fields, T>>> {
    static Value from(const T& fields) { return fields.data; }
    static T to(const Value& value) { return T(backend::recordOf(value)); }
    static bool fits(const Value& value) { return value.kind() == Kind::Record || value.kind() == Kind::Object; }
};
