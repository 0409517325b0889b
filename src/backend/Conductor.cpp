/*
 * Converts between song time, steps and beats when the tempo changes on the way. mapBPMChanges
 * walks the sections of a chart once and notes where each new tempo begins, by step and by time.
 * The conversions then look up the last change that has begun and count on from there; before the
 * first change they use the present bpm from step 0. The map must therefore be rebuilt for each
 * chart.
 */
#include "backend/Conductor.hpp"

#include "core/Trace.hpp"

#include <cmath>

namespace backend {

namespace {
// Mistyped ones would make pieces of holds and sections without end.
bool isTempo(double bpm) { return bpm > 0 && bpm <= 10'000; }

double number(const Ref<Record>& entry, const char* field) { return entry->get(field).to<double>(); }

Ref<Record> change(int stepTime, double songTime, double bpm, double stepCrochet) {
    return new Record{{"stepTime", stepTime}, {"songTime", songTime}, {"bpm", bpm}, {"stepCrochet", stepCrochet}};
}

// Halves go up; no section is shorter than nothing.
int stepsIn(double beats) { return std::clamp(toInt(std::floor(beats * 4 + 0.5)), 0, 1 << 16); }

// The last entry of the map that has begun at that place, if any has.
Ref<Record> inForce(const char* field, double place) {
    // Doesn't stop at the first match, so the latest change that has begun wins; this relies on
    // the entries being in order.
    Ref<Record> found;
    for (const auto& entry : Conductor::bpmChangeMap)
        if (entry && !entry->get(field).isNull() && place >= number(entry, field)) found = entry;
    return found;
}

Ref<Record> orPresent(const Ref<Record>& found) {
    return found ? found : change(0, 0, Conductor::bpm, Conductor::stepCrochet);
}

// The same fallback as orPresent, but without making a record.
Conductor::Tempo tempoOf(const Ref<Record>& entry) {
    if (!entry) return {0, 0, Conductor::bpm, Conductor::stepCrochet};
    return {number(entry, "stepTime"), number(entry, "songTime"), number(entry, "bpm"), number(entry, "stepCrochet")};
}
} // namespace

// A tempo that no clock can follow leaves the one in force.
double Conductor::set_bpm(double newBpm) {
    if (!isTempo(newBpm)) return bpm;
    // At 120 beats a minute crochet becomes 500 ms and stepCrochet 125 ms.
    crochet = calculateCrochet(newBpm);
    stepCrochet = crochet / 4;
    return bpm = newBpm;
}

Ref<Record> Conductor::getBPMFromSeconds(double time) { return orPresent(inForce("songTime", time)); }

Ref<Record> Conductor::getBPMFromStep(double step) { return orPresent(inForce("stepTime", step)); }

Conductor::Tempo Conductor::tempoAt(double time) { return tempoOf(inForce("songTime", time)); }

double Conductor::getStep(double time) {
    const Tempo tempo = tempoAt(time);
    // If 120 bpm begins at step 64 and 9600 ms, then 9850 ms is 64 + 250 / 125 = step 66. Times
    // before 0 give negative steps.
    return tempo.stepTime + (time - tempo.songTime) / tempo.stepCrochet;
}

// Only the milliseconds are rounded down.
double Conductor::getStepRounded(double time) {
    const Tempo tempo = tempoAt(time);
    return tempo.stepTime + std::floor(time - tempo.songTime) / tempo.stepCrochet;
}

// Rounds down, not towards zero, so the time just before the song is beat -1.
int Conductor::getBeatRounded(double time) { return toInt(std::floor(getStepRounded(time) / 4)); }

double Conductor::beatToSeconds(double beat) {
    const double step = beat * 4;
    const Tempo tempo = tempoOf(inForce("stepTime", step));
    // The result is in milliseconds: 8 steps into 120 bpm make 8 / 2 / 4 * 1000 = 1000.
    return tempo.songTime + (step - tempo.stepTime) / (tempo.bpm / 60) / 4 * 1000;
}

double Conductor::getCrotchetAtTime(double time) { return tempoAt(time).stepCrochet * 4; }

double Conductor::getSectionBeats(const ChartSong& song, int section) {
    return section < 0 ? 4 : song.notes()[size_t(section)].sectionBeats();
}

int Conductor::getSectionSteps(const ChartSong& song, int section) { return stepsIn(getSectionBeats(song, section)); }

void Conductor::mapBPMChanges(const ChartSong& song) {
    bpmChangeMap = {};
    // An unusable tempo in the chart leaves the present one as the start.
    double tempo = isTempo(song.bpm()) ? song.bpm() : *bpm;
    int steps = 0;
    double time = 0;
    for (const ChartSection& section : song.notes()) {
        // Noted before the section's length is added, because the tempo holds from its first step.
        if (section.changeBPM() && isTempo(section.bpm()) && section.bpm() != tempo) {
            tempo = section.bpm();
            bpmChangeMap.push(change(steps, time, tempo, calculateCrochet(tempo) / 4));
        }
        // Time grows by whole steps, too, so it stays in line with the step count: 3.9 beats count
        // as 16 steps.
        const int length = stepsIn(section.sectionBeats());
        // Before the cut the sum is at most 2^30 + 2^16, which an int can hold.
        steps = std::min(steps + length, farthestStep);
        time += calculateCrochet(tempo) / 4 * length;
    }
    trace("new BPM map BUDDY " + Value(bpmChangeMap).toString());
}

Value Conductor::judgeNote(const List<Value>& ratings, double difference) {
    const size_t count = ratings ? ratings.size() : 0;
    // Stops short of the last rating, which needs no window because it takes whatever is left. The
    // first fit wins, so windows have to go from narrow to wide. The difference counts with its
    // sign.
    for (size_t i = 0; i + 1 < count; ++i) {
        const Value window = ratings[i].get("hitWindow");
        if (window.isNumber() && difference <= window.asNumber()) return ratings[i];
    }
    return count ? ratings.back() : Value();
}

} // namespace backend

CLASS(backend::Conductor, "backend.Conductor") {
    STATICS(bpm, crochet, stepCrochet, songPosition, offset, safeZoneOffset, bpmChangeMap, judgeNote, getCrotchetAtTime,
            getBPMFromSeconds, getBPMFromStep, beatToSeconds, getStep, getStepRounded, getBeat, getBeatRounded,
            getSectionBeats, mapBPMChanges, calculateCrochet);
}
