/*
 * Draws the notes and events of the open section with a faded preview of the next, and changes the
 * chart when they are placed, picked or removed. The chart's lists are what counts: an edit
 * changes a list and then has updateGrid make the sprites anew. A sprite has no link to its entry,
 * so laneOf and entryAt find that again by time and lane. updateGrid sets shown, next and the
 * Conductor's tempo before it draws, because setupNoteData and setupSusNote measure by them.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxPoint.hpp"
#include "engine/values/FlxSort.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "states/editors/AttachedFlxText.hpp"

#include <cmath>

namespace states::editors {

using backend::Conductor, backend::Paths, objects::Note;

namespace {
// An event is a time and a list, a note is a time, a lane, a length and maybe a type. So the third
// item tells them apart, and a note has to have a length there, even if it is 0.
bool isEvent(const List<Value>& entry) { return entry[2].isNull(); }

// clear only lets go of the members, so the sprites are destroyed before it.
void empty(const Ref<FlxTypedGroup>& group) {
    group->forEach([](const Ref<FlxBasic>& old) { old->destroy(); });
    group->clear();
}

Ref<AttachedFlxText> label(const Ref<Note>& note, double width, int size, const std::string& alignment,
                           const std::string& words, double x, double y) {
    const auto text = make<AttachedFlxText>(0, 0, width, words, size);
    text->setFormat(Paths::font("vcr.ttf"), size, FlxColor::WHITE, alignment, FlxTextBorderStyle::OUTLINE_FAST,
                    FlxColor::BLACK);
    text->sprTracker = note;
    text->xAdd = x;
    text->yAdd = y;
    return text;
}
} // namespace

// Everything is drawn anew: nothing in the grid can stand where the chart doesn't have it.
void ChartingState::updateGrid() {
    for (const Ref<FlxTypedGroup>& group : std::initializer_list<Ref<FlxTypedGroup>>{
             curRenderedNotes, curRenderedSustains, curRenderedNoteType, nextRenderedNotes, nextRenderedSustains})
        empty(group);
    shown = beginOf(curSec);
    next = beginOf(curSec + 1);
    // stepCrochet follows from the tempo, and heights and holds are measured in it, so this has to
    // come before the first note is made.
    Conductor::set_bpm(shown.tempo);
    for (const Value& entry : section().sectionNotes()) showNote(entry.to<List<Value>>());
    if (curSec + 1 < int(_song.notes().size()))
        for (const Value& entry : _song.notes()[size_t(curSec + 1)].sectionNotes()) showNext(entry.to<List<Value>>());
    // On the last section, beginOf gives the end of the chart for both next.time and this, so the
    // range is empty and no event is previewed.
    const double end = sectionStartTime(2);
    for (const Value& event : _song.events()) {
        if (isWithin(event, shown.time, next.time)) showEvent(event.to<List<Value>>());
        else if (isWithin(event, next.time, end)) showNext(event.to<List<Value>>());
    }
}

bool ChartingState::isWithin(const Value& event, double from, double to) {
    // hair makes up for rounding, so that an event a trifle before the border still counts. The
    // end is left out, which puts an event on a border into the later section and not into both.
    const double time = event.at(0).to<double>() + hair;
    return time >= from && time < to;
}

void ChartingState::showNote(const List<Value>& entry) {
    const auto note = setupNoteData(entry, false);
    // Lanes 0 to 3 are those of the side that the section belongs to, 4 to 7 those of the other.
    // With mustHitSection, lane 2 gives true != false, the player's, and lane 5 gives true !=
    // true, the opponent's.
    note->mustPress = section().mustHitSection() != (entry[1].to<int>() > 3);
    curRenderedNotes->add(note);
    if (note->sustainLength > 0) curRenderedSustains->add(setupSusNote(note, getSectionBeats()));
    const std::string kind = (*note->noteType).value_or("");
    if (kind.empty()) return;
    // A name that isn't in the list gives -1 and is shown as "?"; the entry keeps it.
    const int type = curNoteTypes.indexOf(kind);
    curRenderedNoteType->add(label(note, 100, 24, "center", type < 0 ? "?" : std::to_string(type), -32, 6));
}

void ChartingState::showEvent(const List<Value>& entry) {
    const auto note = setupNoteData(entry, false);
    curRenderedNotes->add(note);
    const bool several = note->eventLength > 1;
    const std::string words =
        several ? fmt::format("{} Events:\n{}", note->eventLength, note->eventName)
                : fmt::format("Event: {} ({} ms)\nValue 1: {}\nValue 2: {}", note->eventName,
                              numberText(std::floor(note->strumTime)), note->eventVal1, note->eventVal2);
    const auto text = label(note, 400, 12, "right", words, -410, several ? 8 : 0);
    const double room = FlxG::width / 2 - CAM_OFFSET - 15; // to the edge of the screen
    // The text is to end 10 pixels left of the note: -410 + 400 = -10. When it is narrowed to fit,
    // its offset has to shrink with it.
    if (text->wordsWidth() > room) {
        text->set_fieldWidth(room);
        text->xAdd = -10 - room;
    }
    curRenderedNoteType->add(text);
}

void ChartingState::showNext(const List<Value>& entry) {
    const auto note = setupNoteData(entry, true);
    // setupSusNote divides by the step of the shown section, so the length is put into that tempo.
    // A hold of 500 ms at 240 is 8 steps of 62.5; with 120 shown it becomes 1000 ms, again 8 steps
    // of 125.
    note->sustainLength *= next.tempo / shown.tempo;
    note->set_alpha(0.6);
    nextRenderedNotes->add(note);
    if (note->sustainLength > 0) nextRenderedSustains->add(setupSusNote(note, getSectionBeats(curSec + 1)));
}

// A type by its number becomes a name, and the usual one needs none.
static void mendType(const List<Value>& entry, const List<std::string>& types) {
    // The entry is the chart's own, so merely drawing a note can rewrite it. An empty name is
    // dropped only as the last item: with a fifth behind it, that one would move into its place. A
    // type that is neither text nor number counts as number 0.
    if (entry.size() < 4) return;
    if (!entry[3].isString()) {
        const int number = entry[3].isNumber() ? entry[3].to<int>() : 0;
        entry.set(3, number >= 0 && number < int(types.size()) ? types[size_t(number)] : "");
    }
    if (entry.size() == 4 && entry[3] == Value("")) entry.erase(3);
}

Ref<Note> ChartingState::setupNoteData(const List<Value>& entry, bool isNextSection) {
    const bool event = isEvent(entry);
    const int lane = event ? -1 : entry[1].to<int>();
    const auto note = make<Note>(entry[0].to<double>(), lane < 0 ? -1 : lane % 4, nullptr, false, true);
    if (event) {
        const auto parts = entry[1].or_(List<Value>());
        note->eventName = getEventName(parts);
        note->eventLength = int(parts.size());
        // The values are shown for a single event only. parts may also be empty here, which the
        // fallback to an empty list covers.
        if (parts.size() < 2) {
            const auto only = parts[0].or_(List<Value>());
            note->eventVal1 = only[1].to<std::string>();
            note->eventVal2 = only[2].to<std::string>();
        }
    } else {
        // Comes before the type is read below, which has to be a name by then.
        mendType(entry, curNoteTypes);
        note->sustainLength = entry[2].to<double>();
        note->set_noteType(entry[3].to<std::string>());
    }
    if (lane < 0) note->loadGraphic(Paths::image("eventArrow"));
    note->setGraphicSize(GRID_SIZE, GRID_SIZE);
    note->updateHitbox();
    note->set_width(GRID_SIZE); // to be clicked without a picture, too
    note->set_height(GRID_SIZE);

    // Column 0 is for events, whose lane is -1; lanes 0 to 7 take columns 1 to 8.
    double column = lane + 1.0;
    // Who sings stays on his side of the grid.
    if (isNextSection && !event && section().mustHitSection() != _song.notes()[size_t(curSec + 1)].mustHitSection())
        column += lane > 3 ? -4 : 4;
    note->set_x(column * GRID_SIZE);
    const Begin& begin = isNextSection ? next : shown;
    // The time since the section's own start is stretched to the shown tempo. With 4 beats at 120
    // shown and 240 next, a note 250 ms into the next section gives 2000 + 250 * 240 / 120 = 2500
    // ms, which is step 20: 16 of this section and 4 of the next. For a note of the shown section
    // this is just its time since the start.
    const double time = begin.time - shown.time + (note->strumTime - begin.time) * begin.tempo / shown.tempo;
    note->set_y(std::max(-150.0, getYfromStrumNotes(time, 4))); // with any number of beats
    return note;
}

Ref<FlxSprite> ChartingState::setupSusNote(const Ref<Note>& note, double) {
    const double cell = GRID_SIZE * zoom(), half = GRID_SIZE / 2.0;
    const double steps = note->sustainLength / Conductor::stepCrochet;
    constexpr double most = 60'000; // more than any two sections
    // The bar starts in the middle of the note and ends at the bottom of the cell its last step is
    // in. With cells of 40 at zoom 1, 2 steps give 80 + 40 - 20 = 100, from 20 down to 120. The
    // lower bound keeps a very short hold visible.
    const double height = std::clamp(std::floor(cell * steps + cell - half), std::floor(cell / 2 + half), most);
    return make<FlxSprite>(note->x + half - 4, note->y + half)->makeGraphic(8, int(height));
}

// Of the chart, for one that is drawn.
int ChartingState::laneOf(const Note& note) const {
    // The reverse of what showNote does: a noteData of 1 whose mustPress differs from
    // mustHitSection was lane 5. It holds for the shown section only, and an event stays at -1.
    return note.noteData + (note.noteData > -1 && note.mustPress != section().mustHitSection() ? 4 : 0);
}

void ChartingState::addNote(const Maybe<double>& strum, const Maybe<int>& data, const Maybe<int>& type) {
    // getStrumTime sees sixteen steps in the grid, so the height is scaled first: the bottom of a
    // grid of 3 beats becomes 16 * 3 / 4 = 12 steps.
    const double atPointer = sectionStartTime() + getStrumTime(dummyArrow->y * getSectionBeats() / 4, false);
    const double time = strum.value_or(atPointer);
    // The leftmost column gives -1, which stands for an event below.
    const int lane = data.value_or(toInt(std::floor((FlxG::mouse->get_x() - GRID_SIZE) / GRID_SIZE)));
    const int number = type.value_or(currentType);
    if (lane > -1) {
        const auto notes = section().sectionNotes();
        const auto add = [&](int to) {
            const List<Value> entry{time, to, 0, number >= 0 ? Value(curNoteTypes[size_t(number)]) : Value()};
            notes.push(entry);
            return entry;
        };
        curSelectedNote = add(lane);
        // The twin goes to the same arrow of the other side, 1 to 5 and 6 to 2. The note under the
        // pointer stays the selected one.
        if (FlxG::keys->pressed->CONTROL()) add((lane + 4) % 8);
    } else {
        const List<Value> events; // filled by hand: in braces a single list would be taken for its copy
        events.push(List<Value>{eventStuff[size_t(parseInt(*eventDropDown->selectedId).value_or(0))].at(0),
                                value1InputText->text, value2InputText->text});
        curSelectedNote = List<Value>{time, events};
        _song.events().push(curSelectedNote);
        curEventSelected = 0;
    }
    changeEventSelected();
    chartChanged();
}

List<Value> ChartingState::entryAt(double time, int lane, const List<Value>& but) const {
    for (const Value& value : lane < 0 ? _song.events() : section().sectionNotes()) {
        const auto entry = value.to<List<Value>>();
        // Times are compared exactly, which works because a sprite is made with the time of its
        // entry. Events are sought in the whole song, notes only in the open section. If none
        // fits, the null list returned counts as false.
        if (!(entry == but) && entry[0].to<double>() == time && (lane < 0 || entry[1].to<int>() == lane)) return entry;
    }
    return List<Value>(Null());
}

void ChartingState::deleteNote(const Ref<Note>& note) {
    const auto entry = entryAt(note->strumTime, laneOf(*note));
    if (!entry) return;
    (note->noteData < 0 ? _song.events() : section().sectionNotes()).remove(entry);
    if (entry == curSelectedNote) {
        curSelectedNote = List<Value>(Null());
        if (note->noteData < 0) changeEventSelected();
    }
    chartChanged();
}

void ChartingState::selectNote(const Ref<Note>& note) {
    // The selected entry is passed over, so that clicking again reaches another one at the same
    // time and lane. If there is no other, the selection stays.
    if (const auto entry = entryAt(note->strumTime, laneOf(*note), curSelectedNote)) {
        curSelectedNote = entry;
        if (isEvent(entry)) curEventSelected = int(entry[1].size()) - 1;
    }
    changeEventSelected();
    updateGrid();
}

// What was selected may have gone, or have a twin in its place.
void ChartingState::reselect() {
    // After an undo the chart consists of new lists, and an entry kept from before would take
    // edits that no longer reach the chart. So it is looked up again by its time and lane.
    if (curSelectedNote)
        curSelectedNote =
            entryAt(curSelectedNote[0].to<double>(), isNoteSelected() ? curSelectedNote[1].to<int>() : -1);
    changeEventSelected();
}

// What is out of sight isn't selected any more: choosing an event or a type for the next one would change it. A hold
// can still be drawn out from there.
void ChartingState::letGo() {
    if (!curSelectedNote || isDrawnOut()) return;
    // An event is checked against shown and next, so updateGrid must have run for the new section
    // before this.
    const bool isShown = isNoteSelected() ? section().sectionNotes().contains(curSelectedNote)
                                          : isWithin(curSelectedNote, shown.time, next.time);
    if (isShown) return;
    curSelectedNote = List<Value>(Null());
    changeEventSelected();
}

void ChartingState::doANoteThing(double time, int lane, int type) {
    const auto strum = strumLineNotes->items[size_t(lane)];
    // One pixel inside the cell at the strum line. Lanes 1 and 5 share a noteData, so only the
    // place tells them apart. A note found there is removed, otherwise one is added.
    const auto place = make<FlxPoint>(strum->x + 1, strumLine->y + 1);
    for (const auto& note : curRenderedNotes->items)
        if (note && note->alive && note->noteData == lane % 4 && note->overlapsPoint(place)) return deleteNote(note);
    addNote(time, lane, type);
}

void ChartingState::changeNoteSustain(double amount) {
    // Whole ms are added, 62.5 as 63 and -62.5 as -62, and the length stops at 0. An event has no
    // length and is left alone.
    if (isNoteSelected()) curSelectedNote.set(2, std::max(0.0, curSelectedNote[2].to<double>() + std::ceil(amount)));
    updateNoteUI();
    chartChanged();
}

List<Value> ChartingState::getNotes() {
    List<Value> lists;
    for (const backend::ChartSection& section : _song.notes()) lists.push(section.sectionNotes());
    return lists;
}

int ChartingState::sortByTime(const Value& a, const Value& b) {
    return FlxSort::byValues(FlxSort::ASCENDING, a.at(0).to<double>(), b.at(0).to<double>());
}

} // namespace states::editors
