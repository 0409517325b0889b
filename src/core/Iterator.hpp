#pragma once

#include "core/Class.hpp"

// Walks a list, which may change meanwhile. What `iterator()` and `keys()` return.
class Iterator : public Object {
public:
    void construct(Ref<ListData> walked = {}) { list = std::move(walked); }
    bool hasNext() const { return list && at < list->items.size(); }
    Value next() { return list ? list->at(at++) : Value(); }

    Ref<ListData> list;
    size_t at = 0;
};
