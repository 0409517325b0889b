// Turns the rows of a score's sections into chords, notes, hits and events.
#pragma once
#include "random.hpp"
#include "score.hpp"

using Motifs = std::map<std::string, std::string>;
using Events = std::map<std::string, std::string>; // short name in the score, name in the chart

class Arranger {
public:
    Arranger(Score& score, const Grooves& grooves, const Motifs& motifs, const Events& events)
        : score(score)
        , grooves(grooves)
        , motifs(motifs)
        , events(events) {}
    void arrange();
    std::string place() const;

private:
    Score& score;
    const Grooves& grooves;
    const Motifs& motifs;
    const Events& events;
    Random random{7};
    const Section* section = nullptr;
    std::string row;
    int bar = 0;
    Words written;                                    // the section's bars as they stand in the text
    std::map<std::string, std::vector<int>> voicings; // the last one of each part

    void harmony(Section&);
    void rows(const Section&);
    void play(const std::string& word, Part*);
    void tune(const std::string& text, int centre, std::vector<Note>&);
    void tuneBar(const std::string& text, int from, int centre, std::vector<Note>&);
    void drums(const std::string& names, int from);
    void bass(const std::string& name, int from, Part&);
    void comp(const std::string& name, int from, Part&);
    void cues(const std::string& text);
    int bassKey(char sign, int step, const Part&) const;
    int approach(int step, int from, int centre) const;

    Words eachBar(const std::string& text);
    std::string expand(const std::string& tune) const;
    std::string grid(const std::map<std::string, std::string>&, const std::string& name) const;
};
