/*
 * Turns a chart into the notes and timed events of a song, and fires or clears them as it plays.
 * generateSong() gathers events from the shared file and from the chart into eventNotes; each
 * passes through eventPushed(), which announces and preloads it. orderEvents() then moves them to
 * their firing times and sorts them, and checkEventNote() relies on that order, as it takes events
 * from the front and stops at the first one not yet due.
 */
#include "states/PlayState.hpp"

#include "backend/BaseStage.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "core/Sort.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "objects/Character.hpp"
#include "objects/Note.hpp"
#include "vexillua/LuaUtils.hpp"

namespace states {

using backend::ClientPrefs;
using backend::Conductor;
using backend::Paths;
using objects::Note;

namespace {
// The events that all charts of a song share.
List<Value> eventsFile(const std::string& song) {
    // Having no such file is normal and gives an empty list. One that fails to load is logged and
    // treated the same way, so the song still starts.
    if (!Paths::songFile(song, "events.json")) return {};
    try {
        return backend::Song::loadFromJson("events", song).events();
    } catch (const Error& error) { trace("Events of " + song + ": " + error.message); }
    return {};
}

double timeOf(const Value& entry) {
    if (const auto* record = entry.kind() == Kind::Record ? static_cast<const Record*>(entry.asReference()) : nullptr)
        return record->get("strumTime").to<double>();
    if (const auto note = entry.to<Ref<Note>>()) return note->strumTime;
    return entry.get("strumTime").to<double>();
}
} // namespace

int PlayState::sortByTime(const Value& a, const Value& b) {
    return FlxSort::byValues(FlxSort::ASCENDING, timeOf(a), timeOf(b));
}

// The characters must exist already, since their vocalsFile picks the tracks. generatedMusic is
// set last: until then makeEvent() appends without sorting, which would be wasted work for each
// entry of a whole chart.
void PlayState::generateSong(const Value&) {
    readSpeed();
    Conductor::set_bpm(SONG.bpm());
    curSong = SONG.song();
    loadTracks(boyfriend->vocalsFile, dad->vocalsFile);
    notes = make<GroupFor<Note>>();
    noteGroup->add(notes);
    makeEvents(eventsFile(SONG.song()));
    makeNotes();
    makeEvents(SONG.events());
    generatedMusic = true;
}

void PlayState::makeEvents(const List<Value>& events) {
    for (const Value& entry : events) {
        const auto event = entry.to<List<Value>>();
        // Entries that are no list, and events whose second element is none, are skipped without a
        // word.
        if (!event) continue;
        const auto parts = event[1].to<List<Value>>();
        for (size_t i = 0; parts && i < parts.size(); ++i) makeEvent(event, int(i));
    }
}

// One part of a chart's event: [time, [[name, value 1, value 2], …]].
void PlayState::makeEvent(const List<Value>& event, int index) {
    const Value part = event[1].at(index);
    // An event moves with the player's note offset: one at 1000 ms with an offset of 20 is stored
    // at 1020.
    const Ref<Record> entry = new Record{{"strumTime", event[0].to<double>() + ClientPrefs::data->noteOffset},
                                         {"event", part.at(0).to<std::string>()},
                                         {"value1", part.at(1)},
                                         {"value2", part.at(2)}};
    eventNotes.push(entry);
    // Once the song is generated, a late event has to be put in its place at once, or it would
    // wait behind later ones.
    if (generatedMusic) sortByStrumTime(eventNotes.data);
    eventPushed(entry);
    callOnScripts("onEventPushed", argumentsOf(*entry));
}

List<Value> PlayState::argumentsOf(const Record& event) {
    return {event.get("event"), event.get("value1").to<std::string>(), event.get("value2").to<std::string>(),
            event.get("strumTime")};
}

void PlayState::eventPushed(const Ref<Record>& event) {
    eventPushedUnique(event);
    const auto name = event->get("event").to<std::string>();
    // Despite the names, eventPushedUnique() above runs for every event, while what follows runs
    // just once for each event name.
    if (!eventsAnnounced.insert(name).second) return;
    stagesFunc([event](const Ref<backend::BaseStage>& stage) { stage->eventPushed(event); });
    if (eventsPushed) eventsPushed.push(name);
}

// Loads what the event will need.
void PlayState::eventPushedUnique(const Ref<Record>& event) {
    const auto name = event->get("event").to<std::string>();
    const auto value1 = event->get("value1").to<std::string>(), value2 = event->get("value2").to<std::string>();
    if (name == "Change Character") {
        const std::string who = toLower(trim(value1));
        const bool isGf = who == "gf" || who == "girlfriend";
        const bool isDad = who == "dad" || who == "opponent";
        // The slots are 0 for the player, 1 for the opponent and 2 for the girlfriend. A digit is
        // taken as it stands, and a word that is none of the above means the player.
        addCharacterToList(value2, isGf ? 2 : isDad ? 1 : parseInt(who).value_or(0));
    } else if (name == "Play Sound") Paths::sound(value1);
    stagesFunc([event](const Ref<backend::BaseStage>& stage) { stage->eventPushedUnique(event); });
}

// How many ms before its time it must fire.
double PlayState::eventEarlyTrigger(const Ref<Record>& event) {
    const Value none = vexillua::LuaUtils::Function_Continue;
    const Value answer = callOnScripts("eventEarlyTrigger", argumentsOf(*event), true, {}, {0.0, none});
    // A script's answer wins unless it is null, the continue value or 0; then the built-in lead
    // applies.
    if (!answer.isNull() && answer != none && answer.to<double>() != 0) return answer.to<double>();
    return event->get("event") == "Kill Henchmen" ? 280 : 0;
}

// Run this once per set of events, as each run subtracts the lead again. "Kill Henchmen" at 5000
// moves to 4720 and so passes an event at 4800, which is why the sorting comes after the
// subtraction.
void PlayState::orderEvents() {
    for (const auto& event : eventNotes)
        if (event) event->set("strumTime", event->get("strumTime").to<double>() - eventEarlyTrigger(event));
    sortByStrumTime(eventNotes.data);
}

void PlayState::checkEventNote() {
    while (!eventNotes.empty()) {
        const auto event = eventNotes[0];
        if (!event) {
            eventNotes.erase(0);
            continue;
        }
        const double time = event->get("strumTime").to<double>();
        // Everything behind this event is later still, so the rest needn't be looked at.
        if (Conductor::songPosition < time) return;
        triggerEvent(event->get("event").to<std::string>(), event->get("value1").to<std::string>(),
                     event->get("value2").to<std::string>(), time);
        eventNotes.remove(event); // a script may have put another one in front
    }
}

void PlayState::KillNotes() {
    // The loop ends only because invalidateNote() takes the note out of the list; null entries are
    // erased by hand for the same reason.
    while (!notes->items.empty()) {
        if (const auto note = notes->items[0]) invalidateNote(note);
        else notes->items.erase(0);
    }
    for (const auto& note : unspawnNotes)
        if (note) note->destroy(); // else held notes and their heads keep each other
    unspawnNotes = {};
    eventNotes = {};
}

// Without counting them as missed.
void PlayState::clearNotesBefore(double time) {
    const auto isEarly = [time](const Ref<Note>& note) { return note && note->strumTime - 350 < time; };
    const List<Ref<Note>> later;
    for (const auto& note : unspawnNotes) {
        if (isEarly(note)) note->destroy();
        else later.push(note);
    }
    // Swaps the contents, not the list, so whoever shares unspawnNotes sees the shortened one.
    std::swap(unspawnNotes.data->items, later.data->items);
    // Backwards, because invalidating a note removes it and shifts those behind it.
    for (size_t i = notes->items.size(); i-- > 0;)
        if (const auto note = notes->items[i]; isEarly(note)) invalidateNote(note);
}

double PlayState::set_playbackRate(double value) {
    Playfield::set_playbackRate(value);
    // Reads the stored rate back instead of using `value`, so that animations, scripts and the
    // caller agree with what the base class kept.
    FlxG::animationTimeScale = playbackRate;
    setOnScripts("playbackRate", *playbackRate);
    return playbackRate;
}

} // namespace states
