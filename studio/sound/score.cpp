// Reads the head of a score and its sections; arranger.cpp turns their rows into notes.
#include "score.hpp"
#include "arranger.hpp"
#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <functional>
#include <set>
#include <stdexcept>

namespace {

// For words that must be there: a short statement ends in a complaint instead of a read past the
// end.
const std::string& word(const Words& words, size_t index) {
    if (index >= words.size()) throw std::invalid_argument(fmt::format("'{}' says too little", join(words, 0)));
    return words[index];
}

double value(const Words& words, size_t index) { return number(word(words, index)); }

// "part low bass 33 40 -6 25" gives program 33, centre 40, level -6 and pan .25, as the pan is
// written in percent. Level and pan may be left out and are then 0.
Part part(const Words& words) {
    static const std::map<std::string, Role> roles = {{"bass", Role::bass}, {"comp", Role::comp}, {"line", Role::line}};
    static const std::set<std::string> taken = {"ch", "dr", "vol", "opp", "you", "ev"};
    const auto role = roles.find(word(words, 2));
    // The words can be indexed directly from here on, since word() has already made sure that
    // index 2 exists.
    if (role == roles.end()) throw std::invalid_argument(fmt::format("no role '{}'", words[2]));
    if (taken.contains(words[1])) throw std::invalid_argument(fmt::format("no part can be called '{}'", words[1]));
    return {words[1],
            role->second,
            int(value(words, 3)),
            int(value(words, 4)),
            number(words, 5, 0),
            number(words, 6, 0) / 100,
            {}};
}

// Takes the statements one by one, and their order gives them meaning. Up to the first "==" a
// statement is an entry of the head or a groove; after it, everything but another "==" is a row of
// the latest section, even if it begins with a word of the head.
struct Reader {
    Score& score;
    Grooves& grooves;
    Motifs motifs;
    Events events;
    std::set<std::string> replaced; // rows that this section has written anew

    void read(const Words& words) {
        if (words[0] == "==") return section(words);
        if (!score.sections.empty()) return row(words);
        const auto entry = heads().find(words[0]);
        if (entry != heads().end()) return entry->second(*this, words);
        // Grooves come last, so a word of the head wins over them. They land in the same grooves
        // that the arranger gets later.
        if (!grooves.add(words)) throw std::invalid_argument(fmt::format("what is '{}'?", words[0]));
    }

    void section(const Words& words) { // "== name 8 [+2]", or "== name = other [+2]"
        Section section;
        // The third word tells the two forms apart, so a missing one is a complaint in either.
        if (word(words, 2) != "=") {
            section.bars = int(value(words, 2));
            section.shift = int(number(words, 3, 0));
        } else {
            // The copy takes bars and rows as they stand now, from the first section of that name,
            // so the other one must come earlier in the text. Its shift isn't inherited: without a
            // number of its own the copy has shift 0.
            const auto other = std::ranges::find(score.sections, word(words, 3), &Section::name);
            if (other == score.sections.end()) throw std::invalid_argument(fmt::format("no section '{}'", words[3]));
            section = *other;
            section.shift = int(number(words, 4, 0));
        }
        section.name = words[1];
        score.sections.push_back(section);
        // Rows that came with a copy thus count as not yet written, and the first new row of the
        // same name replaces the old one instead of adding to it.
        replaced.clear();
    }

    void row(const Words& words) { // written twice in one section it goes on
        auto& row = score.sections.back().rows[words[0]];
        // insert() reports true just for the first row of this name in the section; later ones
        // find the text and go on behind it.
        if (replaced.insert(words[0]).second) row.clear();
        // Rows divided into bars go on with a new bar: "a | b" and then "c" make "a | b | c".
        // Without a bar line, "a b" and "c" make "a b c".
        if (!row.empty()) row += row.find('|') != row.npos ? " | " : " ";
        row += join(words, 1);
    }

    using Head = std::function<void(Reader&, const Words&)>;
    static const std::map<std::string, Head>& heads();
};

const std::map<std::string, Reader::Head>& Reader::heads() {
    // Built at the first call and shared by all readers. An entry gets the whole statement, so its
    // arguments begin at index 1.
    static const std::map<std::string, Head> heads = {
        {"song", [](Reader& r, const Words& w) { r.score.title = join(w, 1); }},
        {"cast",
         [](Reader& r, const Words& w) {
             r.score.cast = {word(w, 1), word(w, 2), word(w, 3), word(w, 4)};
         }},
        {"speed",
         [](Reader& r, const Words& w) {
             for (int i : {0, 1, 2}) r.score.speeds[i] = value(w, i + 1);
         }},
        {"effort",
         [](Reader& r, const Words& w) {
             for (int i : {0, 1}) r.score.efforts[i] = value(w, i + 1);
         }},
        {"pace",
         [](Reader& r, const Words& w) {
             for (int i : {0, 1}) r.score.paces[i] = value(w, i + 1);
         }},
        {"bpm", [](Reader& r, const Words& w) { r.score.bpm = value(w, 1); }},
        {"key",
         [](Reader& r, const Words& w) {
             std::string_view tonic = word(w, 1);
             r.score.tonic = pitchClass(tonic);
             r.score.scale = scale(word(w, 2));
         }},
        {"bar",
         [](Reader& r, const Words& w) {
             r.score.bar = int(value(w, 1));
             // This also resets the unit of the swing, so a "swing" with a unit of its own must
             // come after "bar".
             r.score.beat = r.score.swingUnit = int(value(w, 2));
         }},
        {"swing",
         [](Reader& r, const Words& w) {
             // Written in percent: 50 is straight, and 60 gives the first half of each unit .6 of
             // its time. The unit falls back on the beat as it is known at this point.
             r.score.swing = value(w, 1) / 100;
             r.score.swingUnit = int(number(w, 2, r.score.beat));
         }},
        {"kit",
         [](Reader& r, const Words& w) {
             r.score.kit = int(value(w, 1));
             r.score.drumLevel = number(w, 2, 0);
         }},
        {"room", [](Reader& r, const Words& w) { r.score.reverb = value(w, 1); }},
        {"loud", [](Reader& r, const Words& w) { r.score.loudness = value(w, 1); }},
        {"tail", [](Reader& r, const Words& w) { r.score.tail = value(w, 1); }},
        {"loop", [](Reader& r, const Words&) { r.score.loop = true; }},
        {"sing",
         [](Reader& r, const Words& w) {
             (word(w, 1) == "you" ? r.score.player : r.score.opponent) = {word(w, 2), int(value(w, 3)), {}};
         }},
        {"part", [](Reader& r, const Words& w) { r.score.parts.push_back(part(w)); }},
        {"shots", [](Reader& r, const Words& w) { r.score.shots = word(w, 1); }},
        {"m", [](Reader& r, const Words& w) { r.motifs[word(w, 1)] = join(w, 2); }},
        {"event", [](Reader& r, const Words& w) { r.events[word(w, 1)] = join(w, 2); }},
    };
    return heads;
}

// Runs something and puts the place in front of its complaint.
template <class Do> void at(const std::string& place, Do&& act) {
    try {
        act();
    } catch (const std::invalid_argument& complaint) {
        // Only std::invalid_argument, a mistake in the text, gets the place. It leaves as a
        // std::runtime_error, so a handler for the first kind doesn't take it again.
        throw std::runtime_error(fmt::format("{}: {}", place, complaint.what()));
    }
}

} // namespace

// Returns false for an unknown kind or when name or content is missing, and leaves the complaint
// to the caller. A groove of the same kind and name replaces the earlier one, so a score can
// override those it was handed.
bool Grooves::add(const Words& words) {
    auto* kind = words[0] == "drum" ? &drum : words[0] == "bass" ? &bass : words[0] == "comp" ? &comp : nullptr;
    if (!kind || words.size() < 3) return false;
    (*kind)[words[1]] = join(words, 2);
    return true;
}

Grooves readGrooves(const std::filesystem::path& file) {
    Grooves grooves;
    for (const auto& [line, text] : statements(file))
        if (!grooves.add(split(text))) throw std::runtime_error(fmt::format("{}:{}: no groove", file.string(), line));
    return grooves;
}

double Score::time(double step) const {
    const double unit = std::floor(step / swingUnit), part = step / swingUnit - unit;
    const double swung = part < .5 ? part * 2 * swing : swing + (part - .5) * 2 * (1 - swing);
    return (unit + swung) * swingUnit * beatLength() / beat;
}

// The grooves come by value, so those that the score adds stay out of the caller's set.
Score readScore(const std::filesystem::path& file, Grooves grooves) {
    Score score;
    Reader reader{score, grooves, {}, {}, {}};
    for (const auto& [line, text] : statements(file))
        at(fmt::format("{}:{}", file.string(), line), [&] { reader.read(split(text)); });
    Arranger arranger(score, grooves, reader.motifs, reader.events);
    // All statements are read by now and no line is at hand, so the arranger itself says where it
    // was when it complained.
    try {
        arranger.arrange();
    } catch (const std::invalid_argument& complaint) {
        throw std::runtime_error(fmt::format("{}, {}: {}", file.string(), arranger.place(), complaint.what()));
    }
    return score;
}
