#pragma once

#include "interpreter/Code.hpp"

namespace interpreter {

// What scripts make and what may end up holding itself. It stands in a list, where the collector finds it.
class Tracked {
public:
    Tracked(const Tracked&) = delete;

protected:
    Tracked(Counted* self, Kind kind);
    ~Tracked();

private:
    friend class Collector;
    bool isContainer() const { return own != Kind::Null && own != Kind::Function; }

    Counted* self;
    Kind own; // Null for captured variables, which no value holds
    size_t index;
};

// Empties what nothing outside of it holds any more.
class Collector {
public:
    // Cheap enough for every frame: looks at functions and their variables, and only once enough of them came up.
    static void afterFrame();
    // Lists, maps and records too: at the end of a script.
    static void everything();

private:
    friend class Tracked;
    struct Node;
    static void collect(bool withContainers);
    // Functions and captured variables, or the rest. Never destroyed: static variables may hold some until the end.
    static std::vector<Tracked*>& tracked(bool containers);
    static inline size_t enough = 10'000;
};

// A list, map or record that a script made.
template <class Data, Kind kind> class Made final : public Data, Tracked {
public:
    Made()
        : Tracked(this, kind) {}
    static Value make() { return Value(kind, new Made); }
};
using MadeList = Made<ListData, Kind::List>;
using MadeMap = Made<MapData, Kind::Map>;
using MadeRecord = Made<Record, Kind::Record>;

// A variable that functions captured from the one around them.
class Captured final : public Shared, Tracked {
public:
    Captured(Value* place, Ref<Shared> outer)
        : Tracked(this, Kind::Null) {
        open(place, std::move(outer));
    }
};

// A function of a script with the variables it captured.
class Closure final : public FunctionData, Tracked {
public:
    explicit Closure(Ref<Code> code)
        : Tracked(this, Kind::Function)
        , code(std::move(code)) {}
    Value call(Arguments arguments) override;

    const Ref<Code> code;
    std::vector<Ref<Shared>> cells;
};

} // namespace interpreter
