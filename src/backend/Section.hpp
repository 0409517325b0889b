#pragma once

#include "core/Class.hpp"

namespace backend {

// A chart's section as scripts make it. Loaded charts hold records instead, see ChartSection.
class Section : public Object {
public:
    void construct(Or<double, 4.0> beats = {});

    List<Value> sectionNotes;
    double sectionBeats = 4;
    bool gfSection = false;
    bool mustHitSection = true;
};

} // namespace backend
