/*
 * Moves between sections, builds their tab, and copies, pastes and rearranges what they hold. What
 * goes from one section to another passes through a Move, made by moveOf from the beginnings of
 * both, so that it keeps its step when the tempos differ. notesCopied and sectionToCopy belong
 * together: the times in the list mean something only relative to that section. The edits work on
 * the chart's own lists and end in chartChanged, which redraws and remembers.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/editors/Form.hpp"

#include <cmath>

namespace states::editors {

using backend::ChartSection, backend::Conductor;

namespace {
// A List is shared when it is passed on, which is also why a const one can be filled. Without a
// copy, a pasted event and its source would be one list, and editing one would change both. What
// isn't a list gives an empty one.
List<Value> copyOf(const Value& entry) {
    const List<Value> copy;
    for (const Value& item : entry.or_(List<Value>())) copy.push(item);
    return copy;
}

// The events of one time, each copied.
List<Value> copyOfEvents(const Value& events) {
    const List<Value> copies;
    for (const Value& event : events.or_(List<Value>())) copies.push(copyOf(event));
    return copies;
}

double timeOf(const Value& entry) { return entry.at(0).to<double>(); }
} // namespace

// curSec has to be within the chart. What is returned refers to the chart's section, so setting a
// value on it changes the chart.
ChartSection ChartingState::section() const { return _song.notes()[size_t(curSec)]; }

// The tempo is filled in from the start, but beginOf heeds it only once changeBPM is set.
ChartSection ChartingState::newSection(double beats) const {
    return ChartSection(new Record{{"sectionBeats", beats},
                                   {"bpm", _song.bpm()},
                                   {"changeBPM", false},
                                   {"mustHitSection", true},
                                   {"gfSection", false},
                                   {"sectionNotes", List<Value>()},
                                   {"altAnim", false}});
}

void ChartingState::addSection(Or<double, 4.0> beats) { _song.notes().push(newSection(beats)); }

// What lies outside of the song is its beginning.
void ChartingState::changeSection(int index, Or<bool, true> updateMusic) {
    if (_song.notes().empty()) return;
    const bool exists = index >= 0 && index < int(_song.notes().size());
    curSec = exists ? index : 0;
    // With an index outside of the song the music is moved even if the caller didn't ask for it,
    // as it would be far from section 0 otherwise.
    if (updateMusic || !exists) seek(sectionStartTime());
    // New grids are needed only if the length of this section or of the next differs from what is
    // drawn; otherwise new notes and a new waveform do.
    if (getSectionBeats() == lastSecBeats && beatsOfNext() == lastSecBeatsNext) {
        updateGrid();
        updateWaveform();
    } else reloadGridLayer();
    letGo();
    updateSectionUI();
}

void ChartingState::resetSection(bool songBeginning) { changeSection(songBeginning ? 0 : curSec); }

void ChartingState::updateSectionUI() {
    showValues();
    updateHeads();
}

void ChartingState::addSectionUI() {
    Form form(this, UI_box, "Section", &ChartingState::section);
    form.labelHeight = 15;
    const auto check = [&](double x, double y, const char* label, const char* key, const char* name) {
        const auto box = form.check(x, y, label, Key(key), [](ChartingState& editor) {
            editor.chartChanged();
            editor.updateHeads();
        });
        box->name = name;
        return box;
    };
    stepperBeats =
        form.stepper(10, 100, {.by = 1, .min = 1, .max = 7, .decimals = 2}, Key{.name = "sectionBeats", .absent = 4},
                     "Beats per Section:", &ChartingState::measuresChanged);
    stepperBeats->name = "section_beats";
    stepperSectionBPM = form.stepper(10, 150, {.by = 1, .min = 0, .max = 999, .decimals = 1}, Key("bpm"), "",
                                     &ChartingState::measuresChanged);
    stepperSectionBPM->name = "section_bpm";
    // A section without a change of its own shows the tempo that is in force instead of the stored
    // one, which has no effect.
    if (!section().changeBPM()) stepperSectionBPM->set_value(*Conductor::bpm);
    check_mustHitSection = check(10, 15, "Must hit section", "mustHitSection", "check_mustHit");
    check_gfSection = check(10, 37, "GF section", "gfSection", "check_gf");
    check_altAnim = check(130, 37, "Alt Animation", "altAnim", "check_altAnim");
    check_changeBPM = form.check(10, 130, "Change BPM", Key("changeBPM"), [](ChartingState& editor) {
        FlxG::log->add("changed bpm shit");
        editor.measuresChanged();
    });
    check_changeBPM->name = "check_changeBPM";

    form.button(10, 190, "Copy Section", &ChartingState::copySection);
    form.button(110, 190, "Paste Section", &ChartingState::pasteSection);
    form.button(210, 190, "Clear", &ChartingState::clearSection, FlxColor::RED);
    // These two boxes limit pasting and clearing. Copying takes both kinds whatever they say, so
    // the choice can still be made when pasting.
    takeNotes = form.check(10, 215, "Notes", true);
    takeEvents = form.check(110, 215, "Events", true);
    form.button(10, 255, "Swap section", &ChartingState::swapSection);
    sectionsBack = form.stepper(110, 285, {.by = 1, .min = -999, .max = 999}, 1);
    const auto copyLast = form.button(10, 285, "Copy last section", &ChartingState::copyLastSection);
    copyLast->setGraphicSize(80, 30);
    copyLast->updateHitbox();
    form.button(10, 330, "Duet Notes", &ChartingState::duetNotes);
    form.button(110, 330, "Mirror Notes", &ChartingState::mirrorNotes);
}

// Takes what stands in one section to the same place of another, whatever their tempos and what lies between them.
struct ChartingState::Move {
    // Beginnings of both sections in ms, and the source's tempo divided by the target's. From 2000
    // ms at 120 to 8000 ms at 240, stretch is 0.5: a note at 2500, 4 steps in, goes to 8000 + 500
    // * 0.5 = 8250, which is 4 steps in again.
    double from, to, stretch;
    double time(const Value& entry) const { return to + (timeOf(entry) - from) * stretch; }
    // events is the place of the list within the entry: 1 in the chart, 2 in notesCopied, where
    // the lane -1 stands before it.
    List<Value> event(const Value& entry, int events) const { return {time(entry), copyOfEvents(entry.at(events))}; }
    List<Value> note(const Value& entry) const {
        return {time(entry), entry.at(1), entry.at(2).to<double>() * stretch, entry.at(3)};
    }
};

ChartingState::Move ChartingState::moveOf(int from, int to) const {
    const Begin source = beginOf(from), target = beginOf(to);
    return {source.time, target.time, source.tempo / target.tempo};
}

void ChartingState::copySection() {
    // A new list each time, so nothing is left of the last copy. Events go in with a lane of -1,
    // by which pasteSection tells them from notes.
    notesCopied = List<Value>();
    sectionToCopy = curSec;
    for (const Value& note : section().sectionNotes()) notesCopied.push(note);
    for (const Value& event : _song.events())
        if (isWithin(event, sectionStartTime(), sectionStartTime(1)))
            notesCopied.push(List<Value>{timeOf(event), -1, copyOfEvents(event.at(1))});
}

void ChartingState::pasteSection() {
    if (!notesCopied || notesCopied.empty()) return;
    const Move move = moveOf(sectionToCopy, curSec);
    for (const Value& copied : notesCopied) {
        if (copied.at(1).to<double>() < 0) {
            if (takeEvents->checked) _song.events().push(move.event(copied, 2));
        } else if (takeNotes->checked) {
            const List<Value> note = move.note(copied);
            // Move::note makes four items, so a fifth one is carried over here.
            if (!copied.at(4).isNull()) note.push(copied.at(4));
            section().sectionNotes().push(note);
        }
    }
    chartChanged();
}

void ChartingState::clearSection() {
    if (takeNotes->checked) section().set("sectionNotes", List<Value>());
    const double from = sectionStartTime(), to = sectionStartTime(1);
    if (takeEvents->checked)
        std::erase_if(_song.events().data->items, [&](const Value& event) { return isWithin(event, from, to); });
    // The selected entry may have been among those removed, so it is sought again before the
    // redraw.
    reselect();
    chartChanged();
}

// Gives every note of the section another lane.
void ChartingState::changeLanes(double (*lane)(double)) {
    // Changes the lane within the entry, so a selected note stays selected.
    for (const Value& note : section().sectionNotes()) note.put(1, lane(note.at(1).to<double>()));
    chartChanged();
}

void ChartingState::swapSection() {
    // Lane 1 becomes 5, and 6 becomes 10 % 8 = 2.
    changeLanes([](double lane) { return std::fmod(lane + 4, 8); });
}

void ChartingState::mirrorNotes() {
    // Turns each half over by itself: lane 1 becomes 3 - 1 = 2, lane 6 becomes 3 - 2 + 4 = 5.
    changeLanes([](double lane) { return 3 - std::fmod(lane, 4) + (lane > 3 ? 4 : 0); });
}

void ChartingState::duetNotes() {
    const auto notes = section().sectionNotes();
    // The count is taken beforehand, as the loop adds to the list it reads and would otherwise
    // copy its own copies without end.
    for (size_t i = 0, count = notes.size(); i < count; ++i) {
        const int lane = notes[i].at(1).to<int>();
        notes.push(List<Value>{notes[i].at(0), lane < 4 ? lane + 4 : lane - 4, notes[i].at(2), notes[i].at(3)});
    }
    chartChanged();
}

void ChartingState::copyLastSection() {
    const int count = int(sectionsBack->value);
    // Keeps to - count from falling below 0. A negative count takes from a later section instead,
    // which may not exist, hence the test of source.
    const int to = std::max(curSec, count);
    const ChartSection source = _song.notes()[size_t(to - count)], target = _song.notes()[size_t(to)];
    // With 0, source and target would be the same section, and the loop below would add to the
    // list it walks through.
    if (count == 0 || !source || !target) return;
    const Move move = moveOf(to - count, to);
    for (const Value& note : source.sectionNotes()) target.sectionNotes().push(move.note(note));
    const auto events = _song.events();
    const double from = sectionStartTime(-count), end = sectionStartTime(1 - count);
    // Here too the end is fixed first, since the copies join the same list.
    for (size_t i = 0, all = events.size(); i < all; ++i)
        if (isWithin(events[i], from, end)) events.push(move.event(events[i], 1));
    chartChanged();
}

} // namespace states::editors
