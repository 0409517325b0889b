/*
 * Sets up a section made by a script: stores its length in beats, 4 unless given, and traces it.
 */
#include "backend/Section.hpp"

#include "core/Trace.hpp"

namespace backend {

void Section::construct(Or<double, 4.0> beats) {
    sectionBeats = beats;
    trace("test created section: " + numberText(beats));
}

} // namespace backend

CLASS(backend::Section, "backend.Section", Object) { MEMBERS(sectionNotes, sectionBeats, gfSection, mustHitSection); }
