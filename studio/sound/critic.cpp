/*
 * Judges a score by its notes and by the arrows made from them. complaints() runs a Critic over
 * the tunes, the duet, the arrows of each difficulty and the form, and returns what it found as
 * lines of text, empty if there is nothing to object to. figures() objects to nothing: it prints
 * statistics of the same notes and arrows. Both look up the chord of a note by its step.
 */
#include "critic.hpp"
#include "arrows.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <set>

namespace {

// Needs at least one section, and sections in order of their first step, since the last one that
// fits wins. Bars and steps count from 1: with bars of 16, step 85 in a section from 64 is 21
// inside, so bar 2 step 6.
std::string placeOf(const Score& score, int step) {
    const Section* section = &score.sections[0];
    for (const Section& other : score.sections)
        if (other.first <= step) section = &other;
    const int inside = step - section->first;
    return fmt::format("{} bar {} step {}", section->name, inside / score.bar + 1, inside % score.bar + 1);
}

bool strong(const Score& score, const Note& note) { return note.at % score.beat == 0 || note.length >= score.beat; }

// A tone of the chord, or a semitone above one?
bool inChord(const Chord& chord, int key, int above = 0) {
    // Octaves don't matter, because this remainder is never negative. Over a C chord key 65 is a
    // semitone above the third: 65 - 0 - 4 = 61, which leaves 1.
    return std::ranges::any_of(chord.tones, [&](int tone) { return remainder(key - chord.root - tone, 12) == above; });
}

class Critic {
public:
    explicit Critic(const Score& score)
        : score(score) {}
    Words found;

    void tune(const std::string& name, const std::vector<Note>& notes) {
        for (size_t i = 0; i < notes.size(); i++) {
            const Note &note = notes[i], *next = i + 1 < notes.size() ? &notes[i + 1] : nullptr;
            // A dissonance may stand if the next note follows without a gap, one or two semitones
            // lower.
            const bool resolves =
                next && next->at == note.at + note.length && note.key > next->key && note.key - next->key < 3;
            const Chord& chord = score.chords[note.at];
            // A tone of the chord can itself be a semitone above another, as C is above the B of
            // CM7, so those are ruled out before the clash is looked for.
            if (strong(score, note) && note.length * 2 >= score.beat && !resolves && !inChord(chord, note.key) &&
                inChord(chord, note.key, 1))
                complain(note.at, "{} rubs against {}", name, chord.name);
            // Only leaps beyond an octave count, and a rest of a beat or more excuses them.
            if (next && next->at - note.at - note.length < score.beat && std::abs(next->key - note.key) > 12)
                complain(next->at, "{} leaps {} semitones", name, next->key - note.key);
        }
    }

    void duet() {
        for (const Note& a : score.opponent.notes)
            for (const Note& b : score.player.notes) {
                // Notes that only touch don't overlap. Distances are taken within the octave, so
                // keys 60 and 74 are 2 apart and clash; 10 apart clashes only if both start
                // together. The place given is the later start, where the overlap begins.
                if (a.at >= b.at + b.length || b.at >= a.at + a.length) continue;
                const int apart = std::abs(a.key - b.key) % 12;
                if (apart == 1 || apart == 2 || apart == 11 || (apart == 10 && a.at == b.at))
                    complain(std::max(a.at, b.at), "the voices sing a second");
            }
    }

    // The list must be in order of start, because the inner loop stops at the first arrow half a
    // second past the hold. For that to miss nothing, `repeat` mustn't exceed .5. After a hold of
    // .4 s the lane is free again .47 s from its start, or later if `repeat` asks for more.
    void hands(const std::vector<Arrow>& list, int level) { // nothing a hand can't do
        for (size_t i = 0; i < list.size(); i++)
            for (size_t k = i + 1; k < list.size() && list[k].start < list[i].start + list[i].hold + .5; k++) {
                if (list[i].lane != list[k].lane) continue;
                if (list[k].start - list[i].start < std::max(difficulties[level].repeat, list[i].hold + .07))
                    complain(list[k].at, "chart{} asks for a lane again too soon", difficulties[level].suffix);
            }
    }

    void form() {
        const auto& opponent = score.opponent.notes;
        const auto& player = score.player.notes;
        if (!player.empty() && (opponent.empty() || player[0].at < opponent[0].at))
            found.push_back("the player sings first");
        const std::set<std::string> different(score.written.begin(), score.written.end());
        // Three quarters of the bars must differ: of 16, 12 will do (48 < 48 is false) and 11
        // won't. A piece without notes for the player is spared.
        if (!player.empty() && different.size() * 4 < score.written.size() * 3)
            found.push_back(fmt::format("only {} of {} bars are different", different.size(), score.written.size()));
    }

private:
    const Score& score;

    template <class... Args> void complain(int step, fmt::format_string<Args...> text, Args&&... args) {
        found.push_back(fmt::format("{}: {}", placeOf(score, step), fmt::format(text, std::forward<Args>(args)...)));
    }
};

// Arrows a second from one step to another, not counting the bars without any.
double density(const Score& score, const std::vector<Arrow>& arrows, int from, int to) {
    std::set<int> bars;
    int count = 0;
    for (const Arrow& arrow : arrows)
        if (arrow.at >= from && arrow.at < to) count++, bars.insert(arrow.at / score.bar);
    // Each bar with arrows counts once: 12 arrows in two bars of 2 s make 3 a second. With no
    // arrows there are no bars either, hence the 0.
    return count ? count / (bars.size() * score.time(score.bar)) : 0;
}

std::string chart(const Score& score, const char* who, const std::vector<Arrow>& list, int level) {
    int holds = 0, lanes[4] = {}, worst = 0;
    for (const Arrow& arrow : list) {
        holds += arrow.hold > 0;
        lanes[arrow.lane]++;
        const auto soon = [&](const Arrow& other) {
            return other.start >= arrow.start && other.start < arrow.start + 1;
        };
        // The fullest second can always be taken to begin at an arrow, so trying each one as its
        // start is enough.
        worst = std::max(worst, int(std::ranges::count_if(list, soon)));
    }
    std::string text = fmt::format(
        "  {}{:<6}{:4} arrows, {:.2f} a second, effort {:.1f}, {} in the worst second, {} holds, lanes {}\n", who,
        difficulties[level].suffix, list.size(), pace(score, list), effort(list), worst, holds, fmt::join(lanes, " "));
    text += fmt::format("             where somebody sings {:.1f} a second:", density(score, list, 0, score.steps()));
    for (size_t i = 0; i < score.sections.size(); i++) {
        const int end = i + 1 < score.sections.size() ? score.sections[i + 1].first : score.steps();
        if (const double here = density(score, list, score.sections[i].first, end))
            text += fmt::format(" {} {:.1f}", score.sections[i].name, here);
    }
    return text + '\n';
}

} // namespace

Words complaints(const Score& score) {
    Critic critic(score);
    critic.tune("the opponent", score.opponent.notes);
    critic.tune("the player", score.player.notes);
    for (const Part& part : score.parts)
        if (part.role == Role::line) critic.tune(part.name, part.notes);
    critic.duet();
    for (int level = 0; level <= hard; level++) {
        const auto [opponent, player] = arrows(score, level);
        critic.hands(opponent, level);
        critic.hands(player, level);
    }
    critic.form();
    return critic.found;
}

std::string figures(const Score& score) {
    std::string text =
        fmt::format("{}: {} bars, {:.1f} s\n", score.title, score.steps() / score.bar, score.time(score.steps()));
    // Indexed by level up to `hard` below, so a new difficulty needs its entry here.
    const Chart charts[] = {arrows(score, 0), arrows(score, 1), arrows(score, hard)};
    for (const bool player : {false, true}) {
        const char* who = player ? "you" : "opp";
        const auto& notes = player ? score.player.notes : score.opponent.notes;
        int all = 0, fitting = 0, low = 200, high = 0, before = 0, steps = 0;
        for (const Note& note : notes) {
            low = std::min(low, note.key), high = std::max(high, note.key);
            // A repeated key is no step. The first note is compared with 0, which counts as a step
            // only for keys 1 and 2.
            steps += note.key != before && std::abs(note.key - before) < 3;
            before = note.key;
            if (!strong(score, note)) continue;
            all++;
            fitting += inChord(score.chords[note.at], note.key);
        }
        // Without strong notes the side is left out, charts included; this also keeps both
        // divisions below from dividing by zero.
        if (!all) continue;
        text +=
            fmt::format("  {}: {} notes, keys {} to {}, {} % move by step, {} % of the strong ones are in the chord\n",
                        who, notes.size(), low, high, 100 * steps / notes.size(), 100 * fitting / all);
        for (int level = 0; level <= hard; level++)
            text += chart(score, who, player ? charts[level].player : charts[level].opponent, level);
    }
    return text;
}
