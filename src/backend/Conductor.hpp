#pragma once

#include "backend/Chart.hpp"

namespace backend {

// The song clock. Times are milliseconds, a beat is a quarter note, a step a quarter of a beat.
class Conductor {
public:
    static double set_bpm(double newBpm);
    static double calculateCrochet(double bpm) { return 60 / bpm * 1000; }

    // The tempo change in force: a record with stepTime, songTime, bpm, stepCrochet.
    static Ref<Record> getBPMFromSeconds(double time);
    static Ref<Record> getBPMFromStep(double step);
    struct Tempo {
        double stepTime, songTime, bpm, stepCrochet;
    };
    static Tempo tempoAt(double time); // the same, without a record for each frame

    static double getStep(double time);
    static double getStepRounded(double time);
    static double getBeat(double time) { return getStep(time) / 4; }
    static int getBeatRounded(double time);
    static double beatToSeconds(double beat);
    static double getCrotchetAtTime(double time);

    static double getSectionBeats(const ChartSong& song, int section);
    static int getSectionSteps(const ChartSong& song, int section); // rounded, halves up
    static void mapBPMChanges(const ChartSong& song);

    // The first rating whose window covers the difference, else the last one.
    static Value judgeNote(const List<Value>& ratings, double difference = 0);

    static constexpr int farthestStep = 1 << 30; // no song comes near it, but a script may set any time
    static inline Watched<double, Conductor> bpm{100};
    static inline double crochet = 600, stepCrochet = 150;
    static inline double songPosition = 0, offset = 0, safeZoneOffset = 0;
    static inline List<Ref<Record>> bpmChangeMap;
};

} // namespace backend
