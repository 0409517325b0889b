#include "arrows.hpp"
#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr double apart = 9; // seconds: the first note of a phrase follows nothing

struct Syllable {
    size_t note;
    double height; // 0 to 3 inside its phrase
    double gap;    // seconds since the syllable before in this phrase
    int leap;      // semitones from it
    int arch;      // semitones from the one before that
    bool last;     // of its phrase
    bool summit;   // the top of a phrase long enough to have one
};

// A rest of a beat parts phrases, so the same motif always gets the same arrows.
std::vector<Syllable> phrases(const Score& score, const std::vector<Note>& notes, const std::vector<size_t>& used) {
    std::vector<Syllable> syllables;
    const auto [lowest, highest] = std::ranges::minmax_element(notes, {}, &Note::key);
    for (size_t start = 0, end; start < used.size(); start = end) {
        int low = notes[used[start]].key, high = low;
        for (end = start + 1; end < used.size(); end++) {
            const Note &note = notes[used[end]], &before = notes[used[end - 1]];
            if (note.start - before.end() >= score.beatLength() * .99) break;
            low = std::min(low, note.key), high = std::max(high, note.key);
        }
        const bool few = end - start < 4; // too few notes to stretch over all lanes: they lie as in the whole tune
        const int bottom = few ? lowest->key : low, top = few ? highest->key : high;
        for (size_t i = start; i < end; i++) {
            const Note &note = notes[used[i]], &before = notes[used[i > start ? i - 1 : i]];
            const int earlier = notes[used[i > start + 1 ? i - 2 : i]].key;
            const double height = top > bottom ? 3.0 * (note.key - bottom) / (top - bottom) : 1.5;
            syllables.push_back({used[i], height, i > start ? note.start - before.start : apart, note.key - before.key,
                                 note.key - earlier, i + 1 == end, note.key == high && end - start > 4});
        }
    }
    return syllables;
}

// What a hand dislikes about going from one lane to the next: the arrows should move as the tune does.
double moveCost(const Syllable& syllable, int from, int to, double repeat) {
    const int moved = to - from, leap = std::abs(syllable.leap);
    if (moved == 0 && syllable.gap < repeat) return 1000;
    if (leap == 0) return moved == 0 ? 0 : 1.2;
    if (moved == 0) return 2.2;
    if ((moved > 0) != (syllable.leap > 0)) return 2 - .25 * std::abs(moved);
    const double wanted = leap <= 2 ? 1 : leap <= 5 ? 1.5 : leap <= 9 ? 2 : 3;
    return .3 * std::fabs(std::abs(moved) - wanted);
}

double threeCost(const Syllable& middle, const Syllable& last, int first, int second, int third) {
    double cost = first == second && second == third ? .9 : 0;
    if ((first == third) != (last.arch == 0)) cost += .4; // a tune that returns finds its lane again
    const bool oneHand = first / 2 == second / 2 && second / 2 == third / 2;
    if (oneHand && middle.gap < .2 && last.gap < .2) cost += .7;
    const bool oneFinger = (second == 1 && third == 2) || (second == 2 && third == 1); // on the arrow keys
    if (oneFinger && last.gap < .15) cost += .5;
    return cost;
}

// The cheapest lanes, by dynamic programming over the last two: a state is 4 * the lane before + the lane now.
std::vector<int> cheapest(const std::vector<Syllable>& syllables, double repeat, const std::vector<Note>* preferred,
                          const std::array<double, 4>& bonus) {
    const size_t count = syllables.size();
    std::vector<std::array<double, 16>> cost(count);
    std::vector<std::array<int, 16>> origin(count);
    for (size_t i = 0; i < count; i++)
        for (int state = 0; state < 16; state++) {
            const int before = state / 4, lane = state % 4;
            const Syllable& syllable = syllables[i];
            double here = .35 * std::fabs(lane - syllable.height) - bonus[lane];
            if (preferred && (*preferred)[syllable.note].lane != lane) here += .5;
            if (syllable.gap < apart) here += moveCost(syllable, before, lane, repeat);
            double least = i ? 1e9 : 0;
            for (int first = 0; i && first < 4; first++) {
                double path = cost[i - 1][first * 4 + before];
                if (i > 1 && syllable.gap < apart && syllables[i - 1].gap < apart)
                    path += threeCost(syllables[i - 1], syllable, first, before, lane);
                if (path < least) least = path, origin[i][state] = first * 4 + before;
            }
            cost[i][state] = least + here;
        }
    std::vector<int> lanes(count);
    if (!count) return lanes;
    int state = int(std::ranges::min_element(cost.back()) - cost.back().begin());
    for (size_t i = count; i--; state = origin[i][state]) lanes[i] = state % 4;
    return lanes;
}

// A lane that the tune hardly finds is made cheaper all through the song, until an eighth of the arrows lie there.
std::vector<int> lanes(const std::vector<Syllable>& syllables, double repeat, const std::vector<Note>* preferred) {
    std::array<double, 4> bonus{};
    while (true) {
        auto found = cheapest(syllables, repeat, preferred, bonus);
        std::array<size_t, 4> used{};
        for (const int lane : found) used[lane]++;
        const auto rarest = std::ranges::min_element(used) - used.begin();
        if (used[rarest] * 8 >= found.size() || bonus[rarest] > 1) return found;
        bonus[rarest] += .1;
    }
}

std::vector<size_t> syllablesOf(const std::vector<Note>& notes) { // a slurred note belongs to the hold before it
    std::vector<size_t> heads;
    for (size_t i = 0; i < notes.size(); i++)
        if (!notes[i].slur) heads.push_back(i);
    return heads;
}

using Picked = std::array<std::vector<size_t>, 2>; // syllables of the opponent and of the player

std::array<const std::vector<Note>*, 2> singersOf(const Score& score) {
    return {&score.opponent.notes, &score.player.notes};
}

double weight(const Score& score, const std::vector<Note>& notes, size_t index) {
    const Note& note = notes[index];
    const int inBeat = note.at % score.beat;
    const bool afterRest = index == 0 || notes[index - 1].at + notes[index - 1].length < note.at;
    double weight = inBeat * 2 == score.beat ? 1.5 : 0;
    if (inBeat == 0 || note.length * 4 >= score.beat * 3) weight = 3; // a long note stands out off the beat, too
    if (afterRest && note.length * 2 >= score.beat) weight = 3.5;
    if (note.at % score.bar == 0) weight = 4;
    weight += std::min(1.5 * note.length / score.beat, 3.0); // the notes that a phrase lands on
    weight += .01 * (note.at % score.bar);                   // of two alike the later one
    if (note.at % score.bar * 2 == score.bar) weight += .5;
    if (note.accent) weight += 1;
    if (index == 0 || note.start - notes[index - 1].start > score.beatLength() * 1.5) weight += 1.2;
    return weight;
}

// A hold ends a sixteenth early, so that the hand can move; the game counts it in whole sixteenths.
double holdOf(const Score& score, int steps, double least) {
    const double beats = double(steps) / score.beat, sixteenth = score.beatLength() / 4;
    if (beats < least || beats * score.beatLength() < .5) return 0;
    return std::floor((beats * score.beatLength() - std::max(sixteenth, .12)) / sixteenth + .01) * sixteenth;
}

// Accents and the summits of phrases are for both hands, if there is time. Returns the other hand's lane, or -1.
int secondLane(const Score& score, const Note& note, const std::vector<Syllable>& syllables,
               const std::vector<int>& lanes, size_t i) {
    const bool summit = syllables[i].summit && note.at % score.beat == 0;
    const bool first = syllables[i].gap == apart, last = syllables[i].last;
    const double free = std::max(score.beatLength() * .45, difficulties[hard].repeat);
    if (!(note.accent || summit) || syllables[i].gap < free || (!last && syllables[i + 1].gap < free)) return -1;
    int second = (lanes[i] + 2) % 4;
    auto taken = [&] { return (!first && lanes[i - 1] == second) || (!last && lanes[i + 1] == second); };
    if (lanes[i] % 3 == 0 && (taken() || note.at % score.bar == 0)) second = 3 - lanes[i]; // never up and down
    return taken() ? -1 : second;
}

// A slurred note is a tap while the hold before it goes on: never up and down at once, else where the tune goes.
int besideLane(int held, bool rises) {
    const int low = held == 0 ? 2 : 0, high = held == 3 ? 1 : 3;
    return rises ? high : low;
}

std::vector<Arrow> arrowsFor(const Score& score, const std::vector<Note>& notes, const std::vector<size_t>& used,
                             int level) {
    const Difficulty& difficulty = difficulties[level];
    const auto syllables = phrases(score, notes, used);
    const auto found = lanes(syllables, difficulty.repeat, level == hard ? nullptr : &notes);
    std::vector<Arrow> arrows;
    for (size_t i = 0; i < used.size(); i++) {
        const Note& note = notes[used[i]];
        size_t next = used[i] + 1;
        while (next < notes.size() && notes[next].slur) next++;
        int end = notes[next - 1].at + notes[next - 1].length;
        if (i + 1 < used.size()) end = std::min(end, notes[used[i + 1]].at);
        const bool lands = syllables[i].last && note.at % score.beat == 0;
        const double hold = std::min(holdOf(score, end - note.at, lands ? difficulty.landing : 1.5),
                                     difficulty.longest * score.beatLength());
        arrows.push_back({note.at, note.start, hold, found[i]});
        if (level != hard) continue;
        for (size_t slurred = used[i] + 1; hold > 0 && slurred < next; slurred++) {
            const int lane = besideLane(found[i], notes[slurred].key > notes[slurred - 1].key);
            arrows.push_back({notes[slurred].at, notes[slurred].start, 0, lane});
        }
        const int second = next == used[i] + 1 ? secondLane(score, note, syllables, found, i) : -1;
        if (second >= 0) arrows.push_back({note.at, note.start, 0, second});
    }
    return arrows;
}

// Keeps a share of each bar, the heaviest notes first, never too close together nor too hard. Bars of one rhythm keep
// the same notes, whoever sings them: an answer feels like its question, and a tune the same whenever it returns.
Picked thin(const Score& score, int level) {
    struct Head {
        int singer;
        size_t index;
        const Note* note;
        const std::vector<int>* rhythm; // of its bar
        double weight;
    };
    const Difficulty& difficulty = difficulties[level];
    const auto singers = singersOf(score);
    std::map<std::pair<int, int>, std::vector<int>> rhythms; // of each singer's bars
    std::vector<Head> heads;
    for (int singer : {0, 1})
        for (const size_t i : syllablesOf(*singers[singer])) {
            const Note& note = (*singers[singer])[i];
            auto& rhythm = rhythms[{singer, note.at / score.bar}];
            rhythm.push_back(note.at % score.bar);
            heads.push_back({singer, i, &note, &rhythm, weight(score, *singers[singer], i)});
        }

    auto fits = [&](const Head& head, const std::vector<size_t>& used) {
        const Note& note = *head.note;
        double room = std::ceil(head.rhythm->size() * difficulty.share);
        for (const size_t i : used) {
            const Note& other = (*singers[head.singer])[i];
            if (std::abs(other.at - note.at) < difficulty.closestBeats * score.beat) return false;
            if (std::fabs(other.start - note.start) < difficulty.closest) return false;
            room -= other.at / score.bar == note.at / score.bar;
        }
        return room > 0;
    };

    std::ranges::stable_sort(heads, std::greater(), &Head::weight);
    std::vector<std::vector<Head>> groups; // notes at one place of one rhythm
    std::map<std::pair<std::vector<int>, int>, size_t> places;
    for (const Head& head : heads) {
        const auto [place, isNew] = places.try_emplace({*head.rhythm, head.note->at % score.bar}, groups.size());
        if (isNew) groups.emplace_back();
        groups[place->second].push_back(head);
    }
    Picked picked;
    for (const auto& group : groups) {
        if (group[0].weight < difficulty.lightest) break;
        Picked more = picked;
        for (const Head& head : group) {
            auto& used = more[head.singer];
            if (fits(head, used)) used.insert(std::ranges::lower_bound(used, head.index), head.index);
        }
        const auto arrows = arrowsFor(score, *singers[1], more[1], level);
        if (effort(arrows) <= score.efforts[level] && pace(score, arrows) <= score.paces[level])
            picked = std::move(more);
    }
    return picked;
}

} // namespace

void assignLanes(const Score& score, std::vector<Note>& notes) {
    const auto syllables = phrases(score, notes, syllablesOf(notes));
    const auto found = lanes(syllables, difficulties[hard].repeat, nullptr);
    for (size_t i = 0; i < syllables.size(); i++) notes[syllables[i].note].lane = found[i];
}

double effort(const std::vector<Arrow>& arrows) {
    std::vector<double> costs; // a press is the harder, the later the same finger and the same hand pressed
    double finger[4] = {-9, -9, -9, -9}, hand[2] = {-9, -9};
    for (const auto& [at, start, hold, lane] : arrows) {
        costs.push_back(1 + 3 * std::exp((finger[lane] - start) / .15) + 3 * std::exp((hand[lane / 2] - start) / .1));
        finger[lane] = hand[lane / 2] = start;
    }
    double most = 0, sum = 0;
    for (size_t first = 0, end = 0; first < arrows.size(); sum -= costs[first++]) {
        while (end < arrows.size() && arrows[end].start < arrows[first].start + 5) sum += costs[end++];
        most = std::max(most, sum);
    }
    return most;
}

double pace(const Score& score, const std::vector<Arrow>& arrows) { return arrows.size() / score.time(score.steps()); }

Chart arrows(const Score& score, int level) {
    const auto& [opponent, player] = singersOf(score);
    const auto [asked, answered] =
        level == hard ? Picked{syllablesOf(*opponent), syllablesOf(*player)} : thin(score, level);
    return {arrowsFor(score, *opponent, asked, level), arrowsFor(score, *player, answered, level)};
}
