#pragma once

#include "options/Option.hpp"

namespace options {

// A setting that a mod declares. Its value lies in the save, among those of its mod.
class ModOption : public Option {
public:
    // An entry of data/settings.json. An error says what makes it useless.
    void construct(const Value& entry = {}, const Map<Value>& save = Map<Value>(Null()));
    // A text such as "true" or "4" as what the entry says that it is.
    static Value typed(const Value& entry, const Value& value);

private:
    void bindKeys(const Value& entry, const Map<Value>& save);
    void bindValue(const Value& entry, const Map<Value>& save);
};

} // namespace options
