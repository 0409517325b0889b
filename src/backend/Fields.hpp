#pragma once

#include "core/Class.hpp"

namespace backend {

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
    static T to(const Value& value) { return T(value.to<Ref<Record>>()); }
    static bool fits(const Value& value) { return value.kind() == Kind::Record; }
};
