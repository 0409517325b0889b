/*
 * Fills the Note, Charting and Data tabs and carries what is entered there to the selected note,
 * the saved settings or the song. A Form ties controls to their target: those of the Charting tab
 * to FlxG::save->data where they have a key, those of the Data tab to _song. The give methods
 * write into curSelectedNote by place (0 time, 2 length, 3 type), and updateNoteUI takes the same
 * places back to the controls. findNoteTypes has to run before addNoteUI, since a type's number is
 * its place in curNoteTypes.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/values/FlxSave.hpp"
#include "states/editors/Form.hpp"

#include <cmath>

namespace states::editors {

using backend::Conductor, backend::Mods, backend::Paths;

void ChartingState::findNoteTypes() {
    // Built-in types go first, so their numbers stay the same whatever the mods add.
    for (const std::string& type : noteTypeList) curNoteTypes.push(type);
    for (const std::string& folder : Mods::directoriesWithFile(Paths::getSharedPath(), "custom_notetypes"))
        for (const std::string& file : files::list(folder)) {
            // Without a dot rfind gives the largest size_t, and min turns that into the length:
            // the name is then the whole file name, the ending is empty and the file is passed
            // over. "Hurt.lua" splits into "Hurt" and ".lua".
            const size_t dot = std::min(file.rfind('.'), file.size());
            const std::string name = file.substr(0, dot), kind = toLower(trim(file.substr(dot)));
            const bool isType = kind == ".lua" || kind == ".hx" || (kind == ".txt" && toLower(name) != "readme");
            // A type may have both a script and a text file, or come from several folders; it is
            // listed once, at its first place.
            if (isType && !curNoteTypes.contains(name)) curNoteTypes.push(name);
        }
}

void ChartingState::addNoteUI() {
    Form form(this, UI_box, "Note");
    form.labelHeight = 15;
    // A quarter of a beat. With beats of 400 ms this is 100, so the stepper moves by 50 and ends
    // at 6400 ms, which is 16 beats.
    const double step = Conductor::calculateCrochet(tempoOfSong()) / 4;
    stepperSusLength = form.stepper(10, 25, {.by = step / 2, .min = 0, .max = step * 64}, 0,
                                    "Sustain length:", &ChartingState::giveLength);
    stepperSusLength->name = "note_susLength";
    strumTimeInputText = form.field(10, 65, 180, "0", "Strum time (in miliseconds):", &ChartingState::giveTime);
    const List<std::string> labels;
    // Labels go in by number, so that the number handed to chooseNoteType fits curNoteTypes too.
    for (int type = 0; type < int(curNoteTypes.size()); ++type) labels.push(typeLabel(type));
    noteTypeDropDown = form.dropDown(10, 105, labels, &ChartingState::chooseNoteType, "Note type:");
}

// Type 0 has an empty label, and so has the -1 that updateNoteUI gets for a type missing from the
// list; neither reaches the lookup.
std::string ChartingState::typeLabel(int type) const {
    return type > 0 ? fmt::format("{}. {}", type, curNoteTypes[size_t(type)]) : "";
}

void ChartingState::chooseNoteType(int type) {
    // Kept even with no note selected, when giveType changes nothing.
    currentType = type;
    giveType(type);
}

// To the note that is selected, if it is one.
void ChartingState::giveType(int type) {
    if (!isNoteSelected()) return;
    curSelectedNote.set(3, curNoteTypes[size_t(type)]);
    chartChanged();
}

void ChartingState::giveLength(double length) {
    if (!isNoteSelected()) return;
    curSelectedNote.set(2, length);
    chartChanged();
}

void ChartingState::giveTime(const std::string& written) {
    // Asks for less than giveLength does: an event has a time as well, so it may be moved here,
    // while length and type are for notes.
    if (!curSelectedNote) return;
    const double time = parseFloat(written);
    // Text that isn't a number counts as 0, since a NaN in the chart would compare unequal to
    // itself and isSelected could not find the note again.
    curSelectedNote.set(0, std::isnan(time) ? 0 : time);
    chartChanged();
}

void ChartingState::updateNoteUI() {
    if (!curSelectedNote) return;
    if (const auto events = selectedEvents()) {
        // An empty list stands in when curEventSelected points past the events there are, so the
        // reads below still have a list to ask.
        const auto event = events[size_t(curEventSelected)].or_(List<Value>());
        eventDropDown->set_selectedLabel(event[0].to<std::string>());
        // Has to follow set_selectedLabel, because selectedId tells which entry that call has
        // chosen. For entry 0, or an id that isn't a number, the old description stays.
        if (const int index = parseInt(*eventDropDown->selectedId).value_or(0);
            index > 0 && index < int(eventStuff.size()))
            descText->set_text(eventStuff[size_t(index)].at(1).to<std::string>());
        value1InputText->set_text(event[1].to<std::string>());
        value2InputText->set_text(event[2].to<std::string>());
    } else {
        stepperSusLength->set_value(curSelectedNote[2].to<double>());
        // A note without a type leaves currentType and the drop-down as they were.
        if (!curSelectedNote[3].isNull()) {
            currentType = curNoteTypes.indexOf(curSelectedNote[3].to<std::string>());
            noteTypeDropDown->set_selectedLabel(typeLabel(currentType));
        }
    }
    strumTimeInputText->set_text(numberText(curSelectedNote[0].to<double>()));
}

void ChartingState::addChartingUI() {
    Form form(this, UI_box, "Charting", [](auto&) { return FlxG::save->data; });
    form.labelHeight = 15;
    const auto kept = [](const char* name) { // for the next time
        // Writes the default once, so the box finds a value under its key; a setting that is
        // already there is left alone.
        if (FlxG::save->data->get(name).isNull()) FlxG::save->data->set(name, false);
        return Key(name);
    };
    const auto volume = [&](double x, const char* label, const char* name, const Ref<FlxSound>& track) {
        // Starts from the track's present volume, so loadSong must have made the tracks before
        // this tab is built.
        const auto made = form.stepper(x, 250, {.by = 0.1, .min = 0, .max = 1, .decimals = 1}, *track->volume, label,
                                       &ChartingState::setVolumes);
        made->name = name;
        return made;
    };
    const auto mute = [&](double x, double y, const char* label) {
        return form.check(x, y, label, false, &ChartingState::setVolumes);
    };
    const auto waveform = [&](double x, const char* label, const char* name) {
        const auto choose = [name](ChartingState& editor) { editor.chooseWaveform(name); };
        return form.check(x, 90, label, kept(name), choose, 85);
    };
    sliderRate = form.slider(120, 120, 150, "playbackSpeed", {.min = 0.5, .max = 3, .decimals = 2}, "Playback Rate");

    metronome = form.check(10, 15, "Metronome Enabled", kept("chart_metronome"));
    disableAutoScrolling =
        form.check(130, 15, "Disable Autoscroll (Not Recommended)", kept("chart_noAutoScroll"), nullptr, 120);
    metronomeStepper = form.stepper(15, 55, {.by = 5, .min = 1, .max = 1500, .decimals = 1}, _song.bpm(), "BPM:");
    metronomeOffsetStepper = form.stepper(115, 55, {.by = 25, .min = 0, .max = 1000, .decimals = 1}, 0, "Offset (ms):");
    waveform(10, "Waveform\n(Instrumental)", "chart_waveformInst");
    waveform(110, "Waveform\n(Main Vocals)", "chart_waveformVoices");
    waveform(210, "Waveform\n(Opp. Vocals)", "chart_waveformOppVoices");
    instVolume = volume(15, "Inst Volume", "inst_volume", FlxG::sound->music);
    voicesVolume = volume(115, "Main Vocals", "voices_volume", vocals);
    voicesOppVolume = volume(215, "Opp. Vocals", "voices_opp_volume", opponentVocals);
    check_mute_inst = mute(10, 280, "Mute Instrumental (in editor)");
    check_mute_vocals = mute(10, 310, "Mute Main Vocals (in editor)");
    check_mute_vocals_opponent = mute(130, 310, "Mute Opp. Vocals (in editor)");
    // vortex is reached without the editor, being shared by the whole class, and takeChart reads
    // the same setting back when the editor opens. The grid is rebuilt at once to follow the
    // change.
    check_vortex = form.check(10, 160, "Vortex Editor (BETA)", kept("chart_vortex"), [](auto& editor, bool checked) {
        vortex = checked;
        editor.reloadGridLayer();
    });
    mouseScrollingQuant = form.check(10, 190, "Mouse Scrolling Quantization", kept("mouseScrollingQuant"),
                                     [](auto& editor, bool checked) { editor.mouseQuant = checked; });
    // The callback above answers to changes of the box, so the stored setting is taken over here
    // for the start.
    mouseQuant = mouseScrollingQuant->checked;
    check_warnings = form.check(10, 120, "Ignore Progress Warnings", kept("ignoreWarnings"),
                                [](auto& editor, bool checked) { editor.ignoreWarnings = checked; });
    playSoundBf = form.check(10, 340, "Play Sound (Boyfriend notes)", kept("chart_playSoundBf"));
    playSoundDad = form.check(130, 340, "Play Sound (Opponent notes)", kept("chart_playSoundDad"));
}

// One at a time.
void ChartingState::chooseWaveform(const std::string& name) {
    // Spares the chosen setting, which its box has just written: ticking leaves this one on, and
    // unticking leaves none.
    for (const char* other : {"chart_waveformInst", "chart_waveformVoices", "chart_waveformOppVoices"})
        if (other != name) FlxG::save->data->set(other, false);
    // Both calls come after the clearing: the boxes are to show the new settings, and
    // updateWaveform picks its track by them.
    showValues();
    updateWaveform();
}

void ChartingState::addDataUI() {
    Form form(this, UI_box, "Data", &ChartingState::_song);
    form.labelHeight = 15;
    const auto field = [&](double y, const char* label, const char* name) { // half a name needs no drawing
        return form.field(10, y, 150, Key(name), label, &ChartingState::rememberChange);
    };
    gameOverCharacterInputText = field(25, "Game Over Character Name:", "gameOverChar");
    gameOverSoundInputText = field(60, "Game Over Death Sound (sounds/):", "gameOverSound");
    gameOverLoopInputText = field(95, "Game Over Loop Music (music/):", "gameOverLoop");
    gameOverEndInputText = field(130, "Game Over Retry Music (music/):", "gameOverEnd");
    form.check(10, 170, "Disable Note RGB", Key("disableNoteRGB"), &ChartingState::chartChanged);
    // Draws the notes again with the texture names from the two fields below, which on their own
    // just remember the change.
    form.button(15, 335, "Change Notes", &ChartingState::updateGrid);
    noteSkinInputText = field(280, "Note Texture:", "arrowSkin");
    noteSplashesInputText = field(315, "Note Splashes Texture:", "splashSkin");
}

// Sections last longer or shorter.
void ChartingState::measuresChanged() {
    // Comes before the grid, so that nothing is laid out by the old tempo map.
    Conductor::mapBPMChanges(_song);
    reloadGridLayer();
    rememberChange();
}

void ChartingState::tempoChanged() {
    measuresChanged();
    showTempo();
}

void ChartingState::showTempo() const {
    // An eighth of a beat, rounded up to whole milliseconds: beats of 400 ms give 50, and at 170
    // BPM 352.9 / 8 = 44.1 becomes 45.
    stepperSusLength->stepSize = std::ceil(Conductor::calculateCrochet(tempoOfSong()) / 8);
    // This replaces a tempo that was set by hand for the metronome.
    metronomeStepper->set_value(_song.bpm());
}

} // namespace states::editors
