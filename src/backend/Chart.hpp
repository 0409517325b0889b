#pragma once

#include "backend/Fields.hpp"

namespace backend {

// One note: [time in ms, lane 0 to 7, hold length in ms, type].
class ChartNote {
public:
    explicit ChartNote(const Value& list)
        : list(list.to<Ref<ListData>>()) {}

    double time() const { return at(0).to<double>(); }
    int lane() const { return at(1).to<int>(); }
    double length() const { return at(2).to<double>(); }
    std::string type() const; // in the chart also the number of one of the game's own

    static inline List<std::string> types = {"",        "Alt Animation", "Hey!", "Hurt Note",
                                             "GF Sing", "No Animation"}; // the game's own, by those numbers

    Ref<ListData> list;

private:
    Value at(size_t index) const { return list ? list->at(index) : Value(); }
};

class ChartSection : public Fields {
public:
    using Fields::Fields;
    List<Value> sectionNotes() const { return get("sectionNotes", List<Value>()); }
    double sectionBeats() const { return get("sectionBeats", 4.0); }
    bool mustHitSection() const { return get("mustHitSection", false); }
    bool gfSection() const { return get("gfSection", false); }
    bool altAnim() const { return get("altAnim", false); }
    bool changeBPM() const { return get("changeBPM", false); }
    double bpm() const { return get("bpm", 0.0); }
};

// The chart of one song at one difficulty. An event in it is [time in ms, [[name, value 1, value 2], …]].
class ChartSong : public Fields {
public:
    using Fields::Fields;
    std::string song() const { return get<std::string>("song"); }
    List<ChartSection> notes() const { return get("notes", List<ChartSection>()); }
    List<Value> events() const { return get("events", List<Value>()); }
    double bpm() const { return get("bpm", 0.0); }
    double speed() const { return get("speed", 1.0); }
    bool needsVoices() const { return get("needsVoices", false); }
    bool disableNoteRGB() const { return get("disableNoteRGB", false); }
    std::string arrowSkin() const { return get<std::string>("arrowSkin"); }
    std::string splashSkin() const { return get<std::string>("splashSkin"); }
    std::string stage() const { return get<std::string>("stage"); }
    std::string player1() const { return get<std::string>("player1"); }
    std::string player2() const { return get<std::string>("player2"); }
    std::string gfVersion() const { return get<std::string>("gfVersion"); }
    std::string gameOverChar() const { return get<std::string>("gameOverChar"); }
    std::string gameOverSound() const { return get<std::string>("gameOverSound"); }
    std::string gameOverLoop() const { return get<std::string>("gameOverLoop"); }
    std::string gameOverEnd() const { return get<std::string>("gameOverEnd"); }
};

} // namespace backend
