// A score: one text from which the band, both voices and the charts follow.
#pragma once
#include "harmony.hpp"
#include "text.hpp"
#include <map>

struct Note {
    int at, length; // in steps of the grid
    int key;
    double force = 1;
    bool slur = false, accent = false;
    int lane = 0;                   // the arrow of the hard chart, and so the syllable
    double start = 0, duration = 0; // in seconds
    double end() const { return start + duration; }
};

struct Hit {
    double start;
    int key;
    double force;
};

enum class Role { bass, comp, line };

struct Part {
    std::string name;
    Role role;
    int program, centre;
    double level = 0, pan = 0;
    std::vector<Note> notes;
};

struct Singer {
    std::string voice;
    int centre = 60;
    std::vector<Note> notes;
};

struct Event {
    double start;
    std::string name, value1, value2;
};

struct Section {
    std::string name;
    int bars = 0, shift = 0;
    std::map<std::string, std::string> rows;
    int first = 0; // step
};

// Who stands where while the song plays.
struct Cast {
    std::string stage, opponent, player, girlfriend;
};

struct Grooves {
    std::map<std::string, std::string> drum, bass, comp;
    bool add(const Words& statement);
};

struct Score {
    std::string title;
    Cast cast;
    double speeds[3] = {1.2, 1.5, 1.9}; // scroll speed of easy, normal, hard
    double efforts[2] = {12, 20};       // the most that easy and normal ask for, in five seconds
    double paces[2] = {9, 9};           // and in the whole song, in arrows a second
    double bpm = 120, swing = .5;
    int bar = 16, beat = 4, swingUnit = 4; // in steps
    int tonic = 0;
    std::vector<int> scale;
    int kit = 0;
    double drumLevel = 0, reverb = 1.2, loudness = -14, tail = 3;
    bool loop = false;
    std::vector<Section> sections;
    std::vector<Part> parts;
    std::vector<Hit> drums;
    Singer opponent, player;
    std::string shots; // the part that pico fires along with, if he is on the stage
    std::vector<Event> events;
    std::vector<Chord> chords;        // one a step
    std::vector<double> volume;       // dB, one a bar
    std::vector<std::string> written; // each bar as it stands in the text, to tell repeats

    int steps() const { return int(chords.size()); }
    double time(double step) const; // in seconds, swung
    double beatLength() const { return 60 / bpm; }
};

Grooves readGrooves(const std::filesystem::path&);

// Throws a complaint that names section, row and bar. A loop comes back three times round, so that the middle one has
// the tail of the round before and the early notes of the next.
Score readScore(const std::filesystem::path&, Grooves);
