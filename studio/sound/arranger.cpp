/*
 * Turns a score written as rows of words and signs into timed notes, drum strokes, volumes and
 * events. arrange() first spreads the chords of all sections over the steps, then sends each row
 * to the method that reads its kind: melodies, grooves or cues. Notes count in steps until the
 * end, when they are converted to seconds. The members section, row and bar are shared: the loops
 * set them, the readers find their step by them and place() puts them into words. Input refused
 * here throws std::invalid_argument and leaves the score half filled.
 */
#include "arranger.hpp"
#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <stdexcept>

namespace {

template <class... Args> [[noreturn]] void complain(fmt::format_string<Args...> text, Args&&... args) {
    throw std::invalid_argument(fmt::format(text, std::forward<Args>(args)...));
}

constexpr std::string_view marks = "#b!~"; // stand before a note and take no step of their own

int stepsIn(const std::string& bar) {
    return int(std::ranges::count_if(bar, [](char c) { return marks.find(c) == marks.npos; }));
}

const std::map<char, int> drumKeys = {
    {'k', 36}, {'s', 38}, {'r', 37}, {'c', 39}, {'h', 42}, {'o', 46}, {'p', 44}, {'C', 49}, {'D', 57}, {'R', 51},
    {'B', 53}, {'Z', 52}, {'l', 41}, {'m', 45}, {'n', 47}, {'t', 50}, {'a', 54}, {'w', 56}, {'g', 70}, {'y', 69},
    {'i', 76}, {'j', 77}, {'q', 75}, {'T', 81}, {'u', 63}, {'v', 64}, {'e', 60}, {'f', 61},
};

// In "o:x.o." the first o names a drum and the later one is a stroke of half force; this reads the
// strokes. '.' gives 0, which drums() leaves out.
double drumForce(char sign) {
    static const std::map<char, double> forces = {{'X', 1}, {'x', .8}, {'o', .5}, {'.', 0}};
    const auto force = forces.find(sign);
    if (force == forces.end()) complain("'{}' is no stroke", sign);
    return force->second;
}

// The chord's tone of that index above its bass note; an octave if the chord has none.
int above(const Chord& chord, size_t index) {
    // Counts from the bass, which need not be the root: root 0, bass 7 and tone 4 give -3, brought
    // to 9.
    return index < chord.tones.size() ? remainder(chord.root - chord.bass + chord.tones[index], 12) : 12;
}

int fifth(const Chord& chord) { return above(chord, chord.tones.size() > 2 ? 2 : 1); }

} // namespace

std::string Arranger::place() const {
    return section ? fmt::format("section {}, row {}, bar {}", section->name, row, bar + 1) : "the head";
}

void Arranger::arrange() {
    if (score.scale.empty()) complain("no key");
    if (!score.shots.empty() && !std::ranges::count(score.parts, score.shots, &Part::name))
        complain("no part '{}' to fire with", score.shots);
    if (score.loop) {
        // A copy, because a vector must not be given a range of its own elements to insert. Two
        // more rounds make three in all.
        const auto once = score.sections;
        for (int round = 1; round < 3; round++) score.sections.insert(score.sections.end(), once.begin(), once.end());
    }
    for (auto& section : score.sections) harmony(section); // first, as basses look ahead
    for (const auto& section : score.sections) rows(section);
    auto inSeconds = [&](std::vector<Note>& notes) {
        for (auto& note : notes) {
            note.start = score.time(note.at);
            // Both ends are turned into time and subtracted, so the length is right wherever the
            // note starts. Drums and events get their seconds when they are made.
            note.duration = score.time(note.at + note.length) - note.start;
        }
    };
    inSeconds(score.opponent.notes);
    inSeconds(score.player.notes);
    for (auto& part : score.parts) inSeconds(part.notes);
    std::ranges::stable_sort(score.events, {}, &Event::start);
}

void Arranger::harmony(Section& section) {
    this->section = &section;
    row = "ch", bar = 0;
    // Read before this section's chords go in; all its bars are counted from here.
    section.first = score.steps();
    // The last section's chord carries over, already shifted. A '.' at the start holds it as it
    // sounds, even if this section has another shift.
    Chord current = score.chords.empty() ? Chord() : score.chords.back();
    for (const auto& names : eachBar(section.rows["ch"])) {
        const auto parts = split(names, ",");
        if (score.bar % parts.size()) complain("'{}' does not divide the bar", names);
        for (const auto& name : parts) {
            if (name != ".") {
                current = chord(name);
                current.root = remainder(current.root + section.shift, 12);
                current.bass = remainder(current.bass + section.shift, 12);
            }
            if (current.tones.empty()) complain("no chord yet");
            // One entry per step, so score.chords can be read by step: in a bar of 16 two names
            // fill 8 each, and three are refused.
            score.chords.insert(score.chords.end(), score.bar / parts.size(), current);
        }
        bar++;
    }
}

void Arranger::rows(const Section& section) {
    this->section = &section;
    written.assign(section.bars, "");
    for (const auto& [name, text] : section.rows) {
        row = name, bar = 0;
        const auto found = std::ranges::find(score.parts, name, &Part::name);
        Part* part = found == score.parts.end() ? nullptr : &*found;
        if (name == "ev") cues(text);
        else if (name == "opp") tune(text, score.opponent.centre, score.opponent.notes);
        else if (name == "you") tune(text, score.player.centre, score.player.notes);
        else if (part && part->role == Role::line) tune(text, part->centre, part->notes);
        else
            for (const auto& word : eachBar(text)) {
                written[bar] += name + word;
                play(word, part);
                bar++;
            }
    }
    score.written.insert(score.written.end(), written.begin(), written.end());
}

// What one word stands for in its bar.
void Arranger::play(const std::string& word, Part* part) {
    const int from = section->first + bar * score.bar;
    if (row == "vol") {
        // One value for each bar of the whole song, as harmony() has been through all sections by
        // now.
        score.volume.resize(score.steps() / score.bar);
        score.volume[from / score.bar] = number(word);
    } else if (row == "ch" || word == ".") return;
    else if (row == "dr") drums(word, from);
    else if (!part) complain("no such part");
    else if (part->role == Role::bass) bass(word, from, *part);
    else comp(word, from, *part);
}

// "tango*3 fill": one word a bar; a short list starts over.
Words Arranger::eachBar(const std::string& text) {
    Words given, all;
    for (const auto& word : split(text)) {
        const size_t star = word.find('*');
        given.insert(given.end(), star == word.npos ? 1 : int(number(word.substr(star + 1))), word.substr(0, star));
    }
    if (given.empty()) complain("nothing in it");
    if (int(given.size()) > section->bars) complain("{} bars, the section has {}", given.size(), section->bars);
    // In a section of 6 bars, "tango*3 fill" gives tango three times, fill, then tango twice.
    for (int i = 0; i < section->bars; i++) all.push_back(given[i % given.size()]);
    return all;
}

// Puts motifs in place of "@name", "@name+2", "@name-1", moved along the scale.
std::string Arranger::expand(const std::string& tune) const {
    std::string out;
    for (size_t i = 0; i < tune.size();) {
        if (tune[i] != '@') {
            out += tune[i++];
            continue;
        }
        const size_t start = ++i;
        while (i < tune.size() && std::isalnum(tune[i])) i++;
        const auto motif = motifs.find(tune.substr(start, i - start));
        if (motif == motifs.end()) complain("no motif '{}'", tune.substr(start, i - start));
        int shift = 0;
        // The shift is a single digit: in "@a+12" it is 1, and the 2 stays behind as a sign of the
        // tune.
        if (i + 1 < tune.size() && (tune[i] == '+' || tune[i] == '-')) {
            shift = (tune[i] == '+' ? 1 : -1) * (tune[i + 1] - '0');
            i += 2;
        }
        for (char sign : motif->second) {
            const size_t rung = ladder.find(sign);
            // rung is unsigned, so a sum below 0 wraps to a huge number and this one test guards
            // both ends: rung 1 with a shift of -2 is refused.
            if (rung != ladder.npos && rung + shift >= ladder.size()) complain("the motif leaves the ladder");
            out += rung == ladder.npos ? sign : ladder[rung + shift];
        }
    }
    return out;
}

void Arranger::tune(const std::string& text, int centre, std::vector<Note>& notes) {
    // Comes before the split at '|', so a motif may span several bars.
    std::string bars = expand(text);
    std::erase(bars, ' ');
    // With <= an empty text, or a '|' at the end, counts as one more, empty bar. Bars not written
    // stay silent; unlike in eachBar() nothing starts over.
    for (size_t start = 0; start <= bars.size(); bar++) {
        if (bar >= section->bars) complain("the section has {} bars", section->bars);
        const size_t end = std::min(bars.find('|', start), bars.size());
        const auto text = bars.substr(start, end - start);
        written[bar] += row + text;
        tuneBar(text, section->first + bar * score.bar, centre, notes);
        start = end + 1;
    }
}

void Arranger::tuneBar(const std::string& text, int from, int centre, std::vector<Note>& notes) {
    if (text.empty() || text == ".") return;
    if (stepsIn(text) != score.bar) complain("'{}' has {} steps, a bar has {}", text, stepsIn(text), score.bar);
    const int tonic = nearest(score.tonic, centre) + section->shift;
    Note next{from, 1, 0};
    int alteration = 0;
    for (char sign : text) {
        if (sign == '#' || sign == 'b') alteration += sign == '#' ? 1 : -1;
        else if (sign == '!') next.accent = true, next.force = 1.15;
        else if (sign == '~') next.slur = true;
        else {
            if (sign == '-') {
                // A note can be held across a bar line, as notes runs on through the song, but it
                // must end exactly where the '-' stands.
                if (notes.empty() || notes.back().at + notes.back().length != next.at)
                    complain("'-' after a rest in '{}'", text);
                notes.back().length++;
            } else if (sign != '.') {
                const size_t rung = ladder.find(sign);
                if (rung == ladder.npos) complain("'{}' in '{}' is no note", sign, text);
                // Two rungs below the tonic, step is -2, inScale 5 and the octave (-2 - 5) / 7 =
                // -1. If the scale has 9 at index 5, the key is tonic - 3. Subtracting inScale
                // first makes the division exact, below zero too.
                const int step = int(rung) - tonicRung, inScale = remainder(step, 7);
                if (next.at % score.beat && !next.accent) next.force = .92;
                next.key = tonic + 12 * ((step - inScale) / 7) + score.scale[inScale] + alteration;
                notes.push_back(next);
            }
            next = {next.at + 1, 1, 0};
            alteration = 0;
        }
    }
}

void Arranger::drums(const std::string& names, int from) {
    for (const auto& name : split(names, "+")) {
        const auto groove = grooves.drum.find(name);
        if (groove == grooves.drum.end()) complain("no groove '{}'", name);
        for (const auto& lane : split(groove->second)) {
            const auto drum = drumKeys.find(lane[0]);
            // Letter, colon and at least one stroke: with none, the test of the bar below would
            // divide by zero.
            if (drum == drumKeys.end() || lane.size() < 3 || lane[1] != ':')
                complain("'{}' in '{}' is no drum", lane, name);
            const auto strokes = lane.substr(2);
            if (score.bar % strokes.size()) complain("'{}' in '{}' does not divide the bar", lane, name);
            for (int i = 0; i < score.bar; i++)
                if (const double force = drumForce(strokes[i % strokes.size()]); force > 0)
                    score.drums.push_back({score.time(from + i), drum->second, random.near(force * .98, .04)});
        }
    }
}

std::string Arranger::grid(const std::map<std::string, std::string>& kind, const std::string& name) const {
    const auto groove = kind.find(name);
    if (groove == kind.end()) complain("no groove '{}'", name);
    if (score.bar % groove->second.size()) complain("'{}' does not divide the bar", name);
    std::string whole;
    while (int(whole.size()) < score.bar) whole += groove->second;
    return whole;
}

void Arranger::bass(const std::string& name, int from, Part& part) {
    for (int step = from; char sign : grid(grooves.bass, name)) {
        if (sign == '-') {
            if (part.notes.empty() || part.notes.back().at + part.notes.back().length != step)
                complain("'-' after a rest in '{}'", name);
            part.notes.back().length++;
        } else if (sign != '.') {
            const double force = random.near(step % score.beat ? .9 : 1, .03);
            // bassKey() runs before the new note goes in, so for 'n' the last note is still the
            // one before.
            part.notes.push_back({step, 1, bassKey(sign, step, part), force});
        }
        step++;
    }
}

int Arranger::bassKey(char sign, int step, const Part& part) const {
    // With the root in the bass at 36 and tones 0, 4 and 7, '3' is 40, '5' 43, 'x' 31 and '8' 48.
    // '7' asks for a fourth tone; this chord has none, so it becomes the octave, 48.
    const Chord& chord = score.chords[step];
    const int root = nearest(chord.bass, part.centre);
    switch (sign) {
    case '1':
        return root;
    case '3':
        return root + above(chord, 1);
    case '5':
        return root + fifth(chord);
    case '7':
        return root + above(chord, 3);
    case '8':
        return root + 12;
    case 'x':
        return root + fifth(chord) - 12;
    case 'n':
        return approach(step, part.notes.empty() ? part.centre : part.notes.back().key, part.centre);
    default:
        complain("'{}' is no tone of a bass", sign);
    }
}

// A step of the scale next to the coming root, on the side where the bass is.
int Arranger::approach(int step, int from, int centre) const {
    // Finds the next step with another bass, across sections too, so the chords of the whole song
    // must be there. With no change left it aims at the present bass.
    int next = step;
    while (next < score.steps() && score.chords[next].bass == score.chords[step].bass) next++;
    const int root = nearest(score.chords[next < score.steps() ? next : step].bass, centre);
    const int side = from >= root ? 1 : -1;
    // The nearer tone is tried first. In a major scale on 0, towards 43 from above, 44 is outside
    // the scale and 45 is taken; from below 42 is outside and 41 is taken.
    for (int distance : {1, 2})
        if (std::ranges::count(score.scale, remainder(root + side * distance - score.tonic - section->shift, 12)))
            return root + side * distance;
    return root + side;
}

void Arranger::comp(const std::string& name, int from, Part& part) {
    // A reference, so the voicing lasts over bars and sections and the next one is worked out with
    // the last at hand.
    auto& voicing = voicings[part.name];
    std::vector<size_t> held; // notes that a '-' makes longer
    auto strike = [&](int step, int key, double force) {
        held.push_back(part.notes.size());
        part.notes.push_back({step, 1, key, force});
    };
    const std::string signs = grid(grooves.comp, name);
    for (int i = 0; i < score.bar; i++) {
        const int step = from + i;
        const char sign = signs[i];
        // Testing i first keeps step - 1 from falling below 0 at the start of the song. It also
        // catches a section's new shift, which leaves the chord names as they are.
        const bool changed = i == 0 || score.chords[step].name != score.chords[step - 1].name;
        if (changed) voicing = ::voicing(score.chords[step], part.centre, voicing);
        // held starts empty in each bar, so a '-' before the bar's first stroke lengthens nothing.
        if (sign == '-' && !(changed && i && !held.empty())) {
            for (size_t note : held) part.notes[note].length++;
            continue;
        }
        const bool again = sign == '-'; // held over a change it is struck anew
        held.clear();
        if (sign == '.') continue;
        const double force = again ? .85 : random.near(sign == 'X' ? 1.12 : step % score.beat ? .88 : 1, .04);
        if (again || sign == 'x' || sign == 'X') {
            for (int key : voicing) strike(step, key, force);
        } else if (sign >= '1' && sign <= '8') {
            // Digits beyond the voicing go on an octave higher: with three notes '5' is tone 4,
            // the second note plus 12.
            const int tone = sign - '1', count = int(voicing.size());
            strike(step, voicing[tone % count] + 12 * (tone / count), force);
        } else complain("'{}' in '{}' is no chord", sign, name);
    }
}

// "1=spot:1 4.8=hey:bf:0.6": bar, perhaps a step, event, its two values.
void Arranger::cues(const std::string& text) {
    for (const auto& cue : split(text)) {
        const auto sides = split(cue, "=");
        const auto when = split(sides[0], "."), what = split(sides.size() > 1 ? sides[1] : "", ":");
        const auto event = what.empty() ? events.end() : events.find(what[0]);
        if (event == events.end()) complain("'{}' is no event", cue);
        // Bars count from 1 and steps from 0: in a bar of 16, "4.8" is first + 3 * 16 + 8, so
        // first + 56.
        const int step = section->first + (int(number(when[0])) - 1) * score.bar + int(number(when, 1, 0));
        score.events.push_back(
            {score.time(step), event->second, what.size() > 1 ? what[1] : "", what.size() > 2 ? what[2] : ""});
    }
}
