#pragma once

#include "backend/Conductor.hpp"

namespace backend {

// Turns the song position into steps, beats and sections and calls the hooks: what screens and dialogs have in common.
template <class Screen> class BeatCounter : public Screen {
public:
    virtual void stepHit() = 0;
    virtual void beatHit() = 0;
    virtual void sectionHit() = 0;

    double getBeatsOnSection() const;
    void updateCurStep();
    void updateBeat();
    void updateSection();
    void rollbackSection();

    int curSection = 0;
    int stepsToDo = 0; // where the current section ends
    int curStep = 0, curBeat = 0;
    double curDecStep = 0, curDecBeat = 0;

protected:
    // One frame of counting. Of the steps passed in it only the one reached is reported, of the sections each.
    void count();
};

} // namespace backend
