#include "core/Ref.hpp"

#include "core/Error.hpp"

Counted::~Counted() {
    if (!cell) return;
    cell->target = nullptr;
    releaseCell(cell);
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
