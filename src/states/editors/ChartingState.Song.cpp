/*
 * Builds the song's tab and looks after whole charts: loading, saving, the autosave and the
 * history. Loading a chart goes through openAnew, which hands it to PlayState::SONG and starts the
 * state over; loadEvents replaces only the events of the open one. The history is text: latest is
 * the chart as last remembered, and undos and redos hold what came before and after it. Edits
 * arrive at rememberChange, directly or through chartChanged. changedAgo is negative while no
 * change waits for the autosave.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "backend/VexilCamera.hpp"
#include "core/Json.hpp"
#include "core/Sort.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxSave.hpp"
#include "objects/Menus.hpp"
#include "states/PlayState.hpp"
#include "states/editors/ContentFiles.hpp"
#include "states/editors/Form.hpp"
#include "substates/Prompt.hpp"

namespace states::editors {

using backend::ChartSection, backend::ChartSong, backend::Paths, backend::Song;

void ChartingState::addSongUI() {
    Form form(this, UI_box, "Song", &ChartingState::_song);
    form.labelHeight = 15;
    // The title, the characters and the stage don't alter the grid, so they call rememberChange
    // without the redraw of chartChanged.
    UI_songTitle = form.field(10, 10, 70, Key("song"), "", &ChartingState::rememberChange);
    form.check(10, 25, "Has voice track", Key("needsVoices"), &ChartingState::chartChanged);
    form.button(320, 310, "Clear events", asks(&ChartingState::clearEvents), FlxColor::RED);
    form.button(320, 340, "Clear notes", asks(&ChartingState::clearSong), FlxColor::RED);
    form.button(110, 8, "Save", &ChartingState::saveLevel);
    form.button(110, 38, "Save Events", &ChartingState::saveEvents);
    form.button(200, 8, "Reload Audio", &ChartingState::reloadAudio);
    form.button(200, 38, "Reload JSON", asks(&ChartingState::reloadChart));
    form.button(200, 68, "Load Autosave", &ChartingState::loadAutosave);
    form.button(200, 98, "Load Events", &ChartingState::loadEvents);
    const Steps tempos{.by = 1, .min = 1, .max = 400, .decimals = 3};
    const Steps speeds{.by = 0.1, .min = 0.1, .max = 10, .decimals = 2};
    form.stepper(10, 70, tempos, Key("bpm"), "Song BPM:", &ChartingState::tempoChanged)->name = "song_bpm";
    form.stepper(10, 105, speeds, Key{.name = "speed", .absent = 1}, "Song Speed:", &ChartingState::measuresChanged)
        ->name = "song_speed";
    form.text(110, 55, "Song Offset:");

    const auto characters = contentNames("characters", "data/characterList.txt", "-dead");
    const auto character = [&](double y, const char* label, const char* name) {
        form.dropDown(10, y, characters, Key(name), label, [](ChartingState& editor) {
            editor.rememberChange();
            editor.updateJsonData();
            editor.updateHeads();
        });
    };
    character(150, "Boyfriend:", "player1");
    character(190, "Girlfriend:", "gfVersion");
    character(230, "Opponent:", "player2");
    auto stages = contentNames("stages", "data/stageList.txt");
    if (stages.empty()) stages.push("stage");
    stageDropDown = form.dropDown(150, 150, stages, Key("stage"), "Stage:", &ChartingState::rememberChange);

    initVexilCamera()->follow(camPos, FlxCamera::LOCKON, 999.0);
}

// Does it once the player agrees that work may be lost.
std::function<void(ChartingState&)> ChartingState::asks(void (ChartingState::*action)()) {
    // The answer comes later, when this call is long over, so the prompt's callback holds the
    // editor by a Ref of its own.
    return [action](ChartingState& editor) {
        editor.openSubState(make<substates::Prompt>(
            "This action will clear current progress.\n\nProceed?", 0,
            [self = Ref(&editor), action] { (self.get()->*action)(); }, nullptr, editor.ignoreWarnings));
    };
}

void ChartingState::reloadAudio() {
    lastSong = currentSongName = Paths::formatToSongPath(UI_songTitle->text);
    updateJsonData();
    loadSong();
    // Whether a next section is previewed depends on the length of the music, so the grid is made
    // after the new audio is loaded.
    reloadGridLayer();
}

void ChartingState::reloadChart() {
    // A chart that knows its file is read from there again, another one is sought by the name of
    // its song.
    const std::string file = Song::fileOf(_song);
    if (file.empty()) loadJson(_song.song());
    else openAnew([&] { return Song::loadFile(file); });
}

void ChartingState::loadJson(const std::string& song) {
    openAnew([&] { return Song::loadChart(song); });
}

void ChartingState::loadAutosave() {
    const Ref<Record>& store = FlxG::save->data;
    if (store->get("autosave").isNull()) return say("There is no autosave yet.");
    openAnew([&] {
        const ChartSong chart(Song::parseJSONshit(store->get("autosave").to<std::string>()).to<Ref<Record>>());
        // Thrown within openAnew, so text without a list of notes ends as a message and the open
        // chart stays.
        if (!chart || chart.get<Value>("notes").kind() != Kind::List) throw Error("The autosave holds no chart");
        Song::onLoadJson(chart);
        // Gives the chart back the file it belonged to, by which nameOfFile and reloadChart go.
        Song::setFile(chart, store->get("autosaveFile").to<std::string>());
        return chart;
    });
}

void ChartingState::openAnew(const std::function<ChartSong()>& load) {
    try {
        // If load throws, nothing has been assigned yet and the editor goes on with the chart it
        // has. Only after a success is the waiting change dropped, as it belongs to the chart
        // being left.
        PlayState::SONG = load();
        changedAgo = -1;
        resetState();
    } catch (const Error& error) { explain(error.message); }
}

// The events that all charts of a song share.
void ChartingState::loadEvents() {
    if (!Paths::songFile(_song.song(), "events.json")) return;
    try {
        // The file is read before anything is set, so an error leaves the old events in place.
        _song.set("events", Song::loadFromJson("events", _song.song()).events());
    } catch (const Error& error) { return explain(error.message); }
    mendEvents();
    // The selection may be an event of the list just replaced, and editing it would no longer
    // reach the chart.
    curSelectedNote = List<Value>(Null());
    changeEventSelected();
    changeSection(curSec);
    chartChanged();
}

void ChartingState::explain(const std::string& error) {
    // missingText is null unless a message is showing. A second error within the five seconds uses
    // the same text again and stops the old timer, which would take the new message away too
    // early.
    if (missingText) missingTextTimer->cancel();
    else add(missingText = objects::menus::outlined(50, 0, FlxG::width - 100, 24, "center", "", 2));
    objects::menus::explainChart(error, missingText);
    missingTextTimer = make<FlxTimer>()->start(5, [self = Ref(this)] {
        self->remove(self->missingText, true);
        // The field is emptied as the text is destroyed, so that the next error makes a new one.
        std::exchange(self->missingText, nullptr)->destroy();
    });
}

void ChartingState::clearSong() {
    for (const ChartSection& section : _song.notes()) section.set("sectionNotes", List<Value>());
    reselect();
    chartChanged();
}

void ChartingState::saveLevel() { save(_song.data, nameOfFile()); }

void ChartingState::saveEvents() { save(new Record{{"events", _song.events()}}, "events.json"); }

// Lets the player choose where.
void ChartingState::save(const Ref<Record>& song, const std::string& name) {
    // Events stand in the order they were placed in, so they are sorted by time first. This
    // reorders the open chart's own list, not a copy.
    sortSafely(_song.events().data->items, [this](const Value& a, const Value& b) { return sortByTime(a, b) < 0; });
    saveFile({Ref(new Record{{"song", song}}), inFolder(name)});
}

void ChartingState::saved(const std::string& path, const std::string& file) {
    // Saving the events alone must not make events.json the file of the chart, or the next save of
    // the chart would suggest that name.
    if (path != inFolder("events.json")) Song::setFile(_song, file);
}

std::string ChartingState::inFolder(const std::string& name) const {
    return "data/" + Paths::songFolder(_song.song()) + "/" + name;
}

std::string ChartingState::nameOfFile() const {
    const std::string file = Song::fileOf(_song);
    // Only the name behind the last slash is used. Without a slash, rfind gives npos, and npos + 1
    // is 0, which takes the whole text.
    return file.empty() ? Paths::formatToSongPath(_song.song()) + ".json" : file.substr(file.rfind('/') + 1);
}

// So that neither a crash nor leaving costs an evening.
void ChartingState::autosaveSong() {
    // Wrapped in "song" like a saved chart, which is how loadAutosave has it parsed.
    FlxG::save->data->set("autosave", json::print(Ref<Record>(new Record{{"song", _song.data}})));
    FlxG::save->data->set("autosaveFile", Song::fileOf(_song));
    changedAgo = FlxG::save->flush() ? -1 : 0; // a full disk may have room again in a minute
}

void ChartingState::chartChanged() {
    // Drawing comes first, as it can mend the types of notes, and the text remembered next should
    // have them mended.
    updateGrid();
    rememberChange();
}

// For the autosave, and to be taken back. All that is typed into one field, or done by one stepper, is one change.
void ChartingState::rememberChange() {
    // -1 becomes 0, but a change already waiting keeps its age, so steady work doesn't put the
    // autosave off.
    changedAgo = std::max(changedAgo, 0.0);
    const std::string now = json::print(_song.data);
    // An edit that leaves the same text isn't a step, and it doesn't cost the redos.
    if (now == latest) return;
    const Ref<Widget> widget = Focus::inHand();
    // Typing "abc" into one field adds to undos once, with the chart from before the "a"; the
    // later letters only move latest on. Without a widget in hand every change is a step. At 100
    // steps the oldest one goes.
    if (!widget || widget != changedBy.get()) {
        constexpr size_t most = 100;
        if (undos.size() == most) undos.erase(0);
        undos.push(latest);
    }
    changedBy = widget;
    latest = now;
    // What could be redone followed from a chart that has now gone another way.
    redos.clear();
}

void ChartingState::undo() { restore(undos, redos); }

void ChartingState::redo() { restore(redos, undos); }

// Undo and redo are the same with the lists swapped: the current text goes onto one, and the last
// of the other becomes the chart.
void ChartingState::restore(const List<std::string>& from, const List<std::string>& to) {
    if (from.empty()) return;
    to.push(latest);
    const double tempo = _song.bpm();
    // Only the entries are replaced and the record stays, so whoever holds it sees the restored
    // chart.
    _song.data->entries = json::parse(from.back()).to<Ref<Record>>()->entries;
    from.erase(from.size() - 1);
    // The order matters: the sections are mended and the selection and tempo map brought up to
    // date before the grid and the widgets are drawn from them.
    mendSections();
    reselect();
    backend::Conductor::mapBPMChanges(_song);
    reloadGridLayer();
    updateJsonData();
    updateSectionUI();
    if (_song.bpm() != tempo) showTempo();
    latest = json::print(_song.data); // drawing has mended types
    // The next change is then a step of its own, even if it comes from the widget used last.
    changedBy = nullptr;
    changedAgo = std::max(changedAgo, 0.0);
}

} // namespace states::editors
