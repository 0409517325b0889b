#include "core/Ref.hpp"

#include "core/Error.hpp"

Counted::~Counted() {
    if (!cell) return;
    cell->target = nullptr;
    releaseCell(cell);
}

// An object that ends may let go of others, and these of more: a long chain of them waits in a queue, for nested calls
// would fill the stack.
void Counted::end() const {
    constexpr int deepest = 100;
    static thread_local int depth = 0;
    static thread_local std::vector<const Counted*> waiting;
    references = dying; // what the destructor hands out must not end the object again
    if (cell) cell->target = nullptr;
    if (depth == deepest) {
        waiting.push_back(this);
        return;
    }
    ++depth;
    delete this;
    while (depth == 1 && !waiting.empty()) {
        const Counted* next = waiting.back();
        waiting.pop_back();
        delete next;
    }
    --depth;
}

// The object holds one reference to its cell itself.
Counted::Cell* Counted::weakCell() const {
    if (!cell) cell = new Cell{this, 1};
    ++cell->references;
    return cell;
}

void Counted::releaseCell(Cell* cell) {
    if (--cell->references == 0) delete cell;
}

void throwNull() { throw Error("Null Object Reference"); }
