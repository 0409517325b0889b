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

#include <cmath>

namespace states {

using backend::ChartNote;
using backend::ChartSection;
using backend::ClientPrefs;
using backend::Conductor;
using backend::Paths;
using objects::Note;

namespace {
bool usable(double speed) { return std::isfinite(speed) && speed != 0; }

bool isNote(const ChartNote& entry) {
    return entry.list && entry.list->at(0).isNumber() && std::isfinite(entry.time()) && std::isfinite(entry.length()) &&
           entry.list->at(1).to<double>() >= 0;
}

// Notes or events, stable: a head stays before its first piece.
void sortByStrumTime(const Ref<ListData>& list) {
    sortSafely(list->items, [](const Value& a, const Value& b) { return PlayState::sortByTime(a, b) < 0; });
}

// The events that all charts of a song share.
List<Value> eventsFile(const std::string& song) {
    const std::string file = "data/" + song + "/events.json";
    if (!Paths::find(Paths::modFolders(file)) && !Paths::find(Paths::getSharedPath(file))) return {};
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

void PlayState::generateSong(const Value&) {
    readSpeed();
    Conductor::set_bpm(SONG.bpm());
    curSong = SONG.song();
    loadTracks();
    notes = make<GroupFor<Note>>();
    noteGroup->add(notes);
    makeEvents(eventsFile(songName));
    makeNotes();
    makeEvents(SONG.events());
    sortByStrumTime(unspawnNotes.data);
    generatedMusic = true;
}

void PlayState::readSpeed() {
    if (!(SONG.speed() > 0) || !std::isfinite(SONG.speed())) SONG.set("speed", 1.0);
    const double ofChart = SONG.speed();
    const double chosen = ClientPrefs::getGameplaySetting("scrollspeed").to<double>();
    songSpeedType = ClientPrefs::getGameplaySetting("scrolltype").to<std::string>();
    set_songSpeed(songSpeedType == "multiplicative" ? ofChart * chosen
                  : songSpeedType == "constant"     ? chosen
                                                    : ofChart);
}

// What is missing or can't be read is silent.
void PlayState::loadTracks() {
    for (Ref<FlxSound>* track : {&vocals, &opponentVocals, &inst}) FlxG::sound->list->add(*track = make<FlxSound>());
    inst->loadEmbedded(Paths::inst(SONG.song()));
    if (SONG.needsVoices()) {
        const auto voicesOf = [](const objects::Character& singer, const char* otherwise) {
            return Paths::voices(SONG.song(), singer.vocalsFile.empty() ? otherwise : singer.vocalsFile);
        };
        const auto own = voicesOf(*boyfriend, "Player");
        vocals->loadEmbedded(own ? own : Paths::voices(SONG.song()));
        if (const auto other = voicesOf(*dad, "Opponent")) opponentVocals->loadEmbedded(other);
    }
    vocals->set_pitch(playbackRate);
    opponentVocals->set_pitch(playbackRate);
}

double PlayState::lengthWithoutMusic() const {
    double last = 0;
    for (const ChartSection& section : SONG.notes())
        for (const Value& list : section.sectionNotes())
            if (const ChartNote entry(list); isNote(entry)) last = std::max(last, entry.time() + 1000);
    return std::max({last, vocals->get_length(), opponentVocals->get_length()});
}

void PlayState::makeNotes() {
    const double end = inst->get_length() > 0 ? inst->get_length() : lengthWithoutMusic();
    int broken = 0;
    for (const ChartSection& section : SONG.notes())
        for (const Value& list : section.sectionNotes()) {
            const ChartNote entry(list);
            isNote(entry) ? makeNote(entry, section, end) : void(++broken);
        }
    if (broken) trace(SONG.song() + ": left out " + std::to_string(broken) + " notes without a time or lane");
}

void PlayState::makeNote(const ChartNote& entry, const ChartSection& section, double end) {
    const double data = entry.list->at(1).to<double>();
    const auto head = make<Note>(entry.time(), int(std::fmod(data, 4)), unspawnNotes.back());
    head->mustPress = section.mustHitSection() != (data > 3);
    head->sustainLength = std::min(entry.length(), std::max(end - entry.time(), 0.0));
    head->gfNote = section.gfSection() && data < 4;
    head->set_noteType(entry.type());
    head->scrollFactor->set();
    unspawnNotes.push(head);

    const int steps = int(head->sustainLength / Conductor::stepCrochet);
    for (int step = 0; steps > 0 && step <= steps; ++step)
        makePiece(head, entry.time() + Conductor::stepCrochet * step);
    moveToSide(*head);
    if (!noteTypes.contains(entry.type())) noteTypes.push(entry.type());
}

void PlayState::makePiece(const Ref<Note>& head, double time) {
    const Ref<Note> before = unspawnNotes.back();
    const auto piece = make<Note>(time, head->noteData, before, true);
    piece->mustPress = head->mustPress;
    piece->gfNote = head->gfNote;
    piece->set_noteType(head->noteType);
    piece->scrollFactor->set();
    piece->parent = head;
    unspawnNotes.push(piece);
    head->tail.push(piece);

    const bool pixel = get_isPixelStage();
    piece->correctionOffset = !pixel && ClientPrefs::data->downScroll ? 0 : head->height / 2;
    if (before->isSustainNote) {
        if (!pixel && before->frameHeight > 0)
            before->scale->set_y(before->scale->y * Note::SUSTAIN_SIZE / before->frameHeight);
        before->scale->set_y(before->scale->y / playbackRate);
        before->updateHitbox();
    }
    moveToSide(*piece);
}

// The player's lanes lie on the right half. With middle scroll they take the middle, and the others' part around them.
void PlayState::moveToSide(Note& note) {
    if (note.mustPress) note.set_x(note.x + FlxG::width / 2);
    else if (ClientPrefs::data->middleScroll) note.set_x(note.x + 310 + (note.noteData > 1 ? FlxG::width / 2 + 25 : 0));
}

void PlayState::makeEvents(const List<Value>& events) {
    for (const Value& entry : events) {
        const auto event = entry.to<List<Value>>();
        if (!event) continue;
        const auto parts = event[1].to<List<Value>>();
        for (size_t i = 0; parts && i < parts.size(); ++i) makeEvent(event, int(i));
    }
}

// One part of a chart's event: [time, [[name, value 1, value 2], …]].
void PlayState::makeEvent(const List<Value>& event, int index) {
    const Value part = event[1].at(index);
    const Ref<Record> entry = new Record{{"strumTime", event[0].to<double>() + ClientPrefs::data->noteOffset},
                                         {"event", part.at(0).to<std::string>()},
                                         {"value1", part.at(1)},
                                         {"value2", part.at(2)}};
    eventNotes.push(entry);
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
    if (eventsPushed && eventsPushed.contains(name)) return;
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
        addCharacterToList(value2, isGf ? 2 : isDad ? 1 : parseInt(who).value_or(0));
    } else if (name == "Play Sound") Paths::sound(value1);
    stagesFunc([event](const Ref<backend::BaseStage>& stage) { stage->eventPushedUnique(event); });
}

// How many ms before its time it must fire.
double PlayState::eventEarlyTrigger(const Ref<Record>& event) {
    const Value answer = callOnScripts("eventEarlyTrigger", argumentsOf(*event), true, {}, {0.0});
    if (!answer.isNull() && answer != vexillua::LuaUtils::Function_Continue && answer.to<double>() != 0)
        return answer.to<double>();
    return event->get("event") == "Kill Henchmen" ? 280 : 0;
}

void PlayState::orderEvents() {
    if (eventNotes.size() < 2) return;
    for (const auto& event : eventNotes)
        if (event) event->set("strumTime", event->get("strumTime").to<double>() - eventEarlyTrigger(event));
    sortByStrumTime(eventNotes.data);
}

void PlayState::checkEventNote() {
    while (!eventNotes.empty()) {
        const auto event = eventNotes[0];
        if (event) {
            const double time = event->get("strumTime").to<double>();
            if (Conductor::songPosition < time) return;
            triggerEvent(event->get("event").to<std::string>(), event->get("value1").to<std::string>(),
                         event->get("value2").to<std::string>(), time);
        }
        eventNotes.erase(0);
    }
}

namespace {
void hide(Note& note) {
    note.active = note.visible = false;
    note.ignoreNote = true;
}
} // namespace

void PlayState::KillNotes() {
    while (!notes->items.empty()) {
        const auto note = notes->items[0];
        if (note) {
            note->active = note->visible = false;
            invalidateNote(note);
        } else notes->items.erase(0);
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
        if (!isEarly(note)) {
            later.push(note);
            continue;
        }
        hide(*note);
        note->kill();
        note->destroy();
    }
    std::swap(unspawnNotes.data->items, later.data->items);
    for (size_t i = notes->items.size(); i-- > 0;)
        if (const auto note = notes->items[i]; isEarly(note)) {
            hide(*note);
            invalidateNote(note);
        }
}

double PlayState::set_songSpeed(double value) {
    if (usable(value)) {
        if (generatedMusic) resizeNotes(value / drawnSpeed);
        drawnSpeed = value;
    }
    noteKillOffset = usable(value) ? std::max(Conductor::stepCrochet, 350 / value * playbackRate) : 350;
    return songSpeed = value;
}

double PlayState::set_playbackRate(double value) {
    if (!std::isfinite(value) || value <= 0) return playbackRate;
    if (generatedMusic) {
        for (const auto& track : {vocals, opponentVocals, FlxG::sound->music})
            if (track) track->set_pitch(value);
        resizeNotes(playbackRate / value);
    }
    playbackRate = value;
    FlxG::animationTimeScale = value;
    Conductor::safeZoneOffset = ClientPrefs::data->safeFrames / 60 * 1000 * value;
    setOnScripts("playbackRate", value);
    return value;
}

void PlayState::resizeNotes(double ratio) {
    if (ratio == 1) return;
    for (const auto& list : {notes->items, unspawnNotes})
        for (const auto& note : list)
            if (note) note->resizeByRatio(ratio);
}

} // namespace states
