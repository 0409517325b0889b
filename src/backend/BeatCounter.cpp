/*
 * Derives step, beat and section from the song position, for full screens and dialogs alike. count
 * runs the chain once a frame: the step comes first, the beat follows from it, and the section
 * moves forward or is recounted depending on which way the step went. Without a song, sections
 * stay as they are.
 */
#include "backend/BeatCounter.hpp"

#include "backend/ClientPrefs.hpp"
#include "engine/screens/FlxState.hpp"
#include "states/PlayState.hpp"

#include <cmath>

namespace backend {

template <class Screen> void BeatCounter<Screen>::count() {
    const int oldStep = curStep;
    updateCurStep();
    updateBeat();
    if (curStep == oldStep) return;
    // Going from step 10 to 13 calls this once, with curStep and curBeat already at their new
    // values.
    if (curStep > 0) stepHit();
    if (!states::PlayState::SONG) return;
    oldStep < curStep ? updateSection() : rollbackSection();
}

template <class Screen> double BeatCounter<Screen>::getBeatsOnSection() const {
    return Conductor::getSectionBeats(states::PlayState::SONG, curSection);
}

template <class Screen> void BeatCounter<Screen>::updateCurStep() {
    const auto tempo = Conductor::tempoAt(Conductor::songPosition);
    const double time = Conductor::songPosition - ClientPrefs::data->noteOffset - tempo.songTime;
    const double steps = time / tempo.stepCrochet;
    const int first = toInt(tempo.stepTime);
    curDecStep = first + steps;
    curStep = std::min(toInt(first + std::floor(steps)), Conductor::farthestStep);
}

template <class Screen> void BeatCounter<Screen>::updateBeat() {
    // Rounds down before the start, too: step -1 is beat -1, where whole-number division would
    // give 0.
    curBeat = int(std::floor(curStep / 4.0));
    curDecBeat = curDecStep / 4;
}

template <class Screen> void BeatCounter<Screen>::updateSection() {
    const auto& song = states::PlayState::SONG;
    const int reached = std::min(curStep, Conductor::farthestStep); // scripts call this, too
    if (stepsToDo < 1) stepsToDo = Conductor::getSectionSteps(song, curSection);
    while (reached >= stepsToDo) {
        ++curSection;
        const int steps = Conductor::getSectionSteps(song, curSection);
        if (curSection >= int(song.notes().size())) { // the chart is over: all that were passed count as one
            // If step 100 is reached with stepsToDo at 64 and 16 steps a section, more is 36 / 16
            // = 2, and stepsToDo ends at 64 + 32 + 16 = 112.
            const int more = (reached - stepsToDo) / steps;
            curSection += more;
            stepsToDo += more * steps;
        }
        stepsToDo += steps;
        sectionHit();
    }
}

template <class Screen> void BeatCounter<Screen>::rollbackSection() {
    if (curStep < 0) return;
    const int last = curSection;
    // Sections may differ in length, so they are counted again from the first.
    curSection = stepsToDo = 0;
    for (const ChartSection& section : states::PlayState::SONG.notes()) {
        if (!section) continue;
        stepsToDo += Conductor::getSectionSteps(states::PlayState::SONG, curSection);
        if (stepsToDo > curStep) break;
        ++curSection;
    }
    if (curSection > last) sectionHit();
}

// The bodies are in this source file, so each base class in use needs its line here, or linking
// fails.
template class BeatCounter<FlxUIState>;
template class BeatCounter<FlxSubState>;

} // namespace backend
