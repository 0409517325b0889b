#pragma once

#include "core/Value.hpp"

// What a path like `states.PlayState.instance.notes.members[0].x` leads to. It begins with the full name of a class or
// with `state`, the current screen.
struct Path {
    explicit Path(const std::string& text);

    Value get() const;
    void set(const Value& value) const;
    Value call(Arguments arguments) const;

private:
    Value owner; // of the last part; the whole result when there is no part left
    Value last;  // a name or an index, null when there is none
};
