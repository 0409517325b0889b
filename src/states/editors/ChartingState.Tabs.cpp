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
    for (const std::string& type : noteTypeList) curNoteTypes.push(type);
    for (const std::string& folder : Mods::directoriesWithFile(Paths::getSharedPath(), "custom_notetypes"))
        for (const std::string& file : files::list(folder)) {
            const size_t dot = std::min(file.rfind('.'), file.size());
            const std::string name = file.substr(0, dot), kind = toLower(trim(file.substr(dot)));
            const bool isType = kind == ".lua" || kind == ".hx" || (kind == ".txt" && toLower(name) != "readme");
            if (isType && !curNoteTypes.contains(name)) curNoteTypes.push(name);
        }
}

void ChartingState::addNoteUI() {
    Form form(this, UI_box, "Note");
    form.labelHeight = 15;
    const double step = Conductor::stepCrochet;
    stepperSusLength = form.stepper(10, 25, {.by = step / 2, .min = 0, .max = step * 64}, 0, "Sustain length:");
    stepperSusLength->name = "note_susLength";
    strumTimeInputText = form.field(10, 65, 180, "0", "Strum time (in miliseconds):");
    const List<std::string> labels;
    for (int type = 0; type < int(curNoteTypes.size()); ++type) labels.push(typeLabel(type));
    noteTypeDropDown = form.dropDown(10, 105, labels, &ChartingState::chooseNoteType, "Note type:");
}

std::string ChartingState::typeLabel(int type) const {
    return type > 0 ? fmt::format("{}. {}", type, curNoteTypes[size_t(type)]) : "";
}

void ChartingState::chooseNoteType(int type) {
    currentType = type;
    giveType(type);
}

// To the note that is selected, if it is one.
void ChartingState::giveType(int type) {
    if (!isNoteSelected()) return;
    curSelectedNote.set(3, curNoteTypes[size_t(type)]);
    chartChanged();
}

void ChartingState::updateNoteUI() {
    if (!curSelectedNote) return;
    if (const auto events = selectedEvents()) {
        const auto event = events[size_t(curEventSelected)].or_(List<Value>());
        eventDropDown->set_selectedLabel(event[0].to<std::string>());
        if (const int index = parseInt(*eventDropDown->selectedId).value_or(0);
            index > 0 && index < int(eventStuff.size()))
            descText->set_text(eventStuff[size_t(index)].at(1).to<std::string>());
        value1InputText->set_text(event[1].to<std::string>());
        value2InputText->set_text(event[2].to<std::string>());
    } else {
        stepperSusLength->set_value(curSelectedNote[2].to<double>());
        if (!curSelectedNote[3].isNull()) {
            currentType = curNoteTypes.indexOf(curSelectedNote[3].to<std::string>());
            noteTypeDropDown->set_selectedLabel(typeLabel(currentType));
        }
    }
    strumTimeInputText->set_text(numberText(curSelectedNote[0].to<double>()));
}

void ChartingState::addChartingUI() {
    Form form(this, UI_box, "Charting");
    form.labelHeight = 15;
    const auto box = [&](double x, double y, const char* label, int width = 100) {
        return form.check(x, y, label, false, nullptr, width);
    };
    // One that keeps its state under that name for the next time.
    const auto saved = [&](double x, double y, const char* label, const char* name, int width = 100) {
        const auto& store = FlxG::save->data;
        if (store->get(name).isNull()) store->set(name, false);
        const auto made = box(x, y, label, width);
        made->name = name;
        made->set_checked(store->get(name).to<bool>());
        return made;
    };
    const auto volume = [&](double x, const char* label, const char* name, const Ref<FlxSound>& track) {
        const auto made = form.stepper(x, 250, {.by = 0.1, .min = 0, .max = 1, .decimals = 1}, track->volume, label);
        made->name = name;
        return made;
    };
    sliderRate = form.slider(120, 120, 150, "playbackSpeed", {.min = 0.5, .max = 3, .decimals = 2}, "Playback Rate");

    metronome = saved(10, 15, "Metronome Enabled", "chart_metronome");
    disableAutoScrolling = saved(130, 15, "Disable Autoscroll (Not Recommended)", "chart_noAutoScroll", 120);
    metronomeStepper = form.stepper(15, 55, {.by = 5, .min = 1, .max = 1500, .decimals = 1}, _song.bpm(), "BPM:");
    metronomeOffsetStepper = form.stepper(115, 55, {.by = 25, .min = 0, .max = 1000, .decimals = 1}, 0, "Offset (ms):");
    waveformBoxes = {saved(10, 90, "Waveform\n(Instrumental)", "chart_waveformInst", 85),
                     saved(110, 90, "Waveform\n(Main Vocals)", "chart_waveformVoices", 85),
                     saved(210, 90, "Waveform\n(Opp. Vocals)", "chart_waveformOppVoices", 85)};
    instVolume = volume(15, "Inst Volume", "inst_volume", FlxG::sound->music);
    voicesVolume = volume(115, "Main Vocals", "voices_volume", vocals);
    voicesOppVolume = volume(215, "Opp. Vocals", "voices_opp_volume", opponentVocals);
    check_mute_inst = box(10, 280, "Mute Instrumental (in editor)");
    check_mute_vocals = box(10, 310, "Mute Main Vocals (in editor)");
    check_mute_vocals_opponent = box(130, 310, "Mute Opp. Vocals (in editor)");
    check_vortex = saved(10, 160, "Vortex Editor (BETA)", "chart_vortex");
    mouseScrollingQuant = saved(10, 190, "Mouse Scrolling Quantization", "mouseScrollingQuant");
    check_warnings = saved(10, 120, "Ignore Progress Warnings", "ignoreWarnings");
    playSoundBf = saved(10, 340, "Play Sound (Boyfriend notes)", "chart_playSoundBf");
    playSoundDad = saved(130, 340, "Play Sound (Opponent notes)", "chart_playSoundDad");
    mouseQuant = mouseScrollingQuant->checked;
    for (const size_t box : {1, 2}) // one at a time, whatever was saved
        if (waveformBoxes[box - 1]->checked) waveformBoxes[box]->set_checked(false);
}

void ChartingState::addDataUI() {
    Form form(this, UI_box, "Data");
    form.labelHeight = 15;
    const auto field = [&](double y, const char* label, const char* name) {
        const auto made = form.field(10, y, 150, _song.get<Value>(name).to<std::string>(), label);
        made->name = name; // its place in the chart
        return made;
    };
    gameOverCharacterInputText = field(25, "Game Over Character Name:", "gameOverChar");
    gameOverSoundInputText = field(60, "Game Over Death Sound (sounds/):", "gameOverSound");
    gameOverLoopInputText = field(95, "Game Over Loop Music (music/):", "gameOverLoop");
    gameOverEndInputText = field(130, "Game Over Retry Music (music/):", "gameOverEnd");
    form.check(10, 170, "Disable Note RGB", _song.disableNoteRGB());
    form.button(15, 335, "Change Notes", &ChartingState::updateGrid);
    noteSkinInputText = field(280, "Note Texture:", "arrowSkin");
    noteSplashesInputText = field(315, "Note Splashes Texture:", "splashSkin");
}

void ChartingState::getEvent(const std::string& name, const Value& sender, const Value&, const List<Value>&) {
    if (name == "click_check_box") {
        if (const auto box = sender.to<Ref<FlxUICheckBox>>()) checkBoxClicked(box);
    } else if (name == "change_numeric_stepper") {
        if (const auto stepper = sender.to<Ref<FlxUINumericStepper>>()) stepperChanged(stepper->name, stepper->value);
    } else if (name == "change_input_text") {
        if (const auto field = sender.to<Ref<FlxUIInputText>>()) textChanged(field);
    }
}

void ChartingState::checkBoxClicked(const Ref<FlxUICheckBox>& box) {
    constexpr struct {
        const char *label, *field;
        bool ofSong;
    } chartFields[] = {{"Must hit section", "mustHitSection", false},
                       {"GF section", "gfSection", false},
                       {"Change BPM", "changeBPM", false},
                       {"Alt Animation", "altAnim", false},
                       {"Has voice track", "needsVoices", true},
                       {"Disable Note RGB", "disableNoteRGB", true}};
    for (const auto& [label, field, ofSong] : chartFields)
        if (box->label->text == std::string(label)) {
            (ofSong ? _song.data : section().data)->set(field, box->checked);
            if (field == std::string("changeBPM")) {
                FlxG::log->add("changed bpm shit");
                measuresChanged();
            } else chartChanged();
            return updateHeads();
        }
    if (waveformBoxes.contains(box)) {
        for (const auto& other : waveformBoxes) {
            if (other != box) other->set_checked(false);
            FlxG::save->data->set(other->name, other->checked);
        }
        return updateWaveform();
    }
    if (!box->name.empty()) FlxG::save->data->set(box->name, box->checked);
    mouseQuant = mouseScrollingQuant->checked;
    ignoreWarnings = check_warnings->checked;
    setVolumes();
    if (vortex == check_vortex->checked) return;
    vortex = check_vortex->checked;
    reloadGridLayer();
}

void ChartingState::stepperChanged(const std::string& name, double value) {
    if (name.ends_with("_volume")) return setVolumes();
    if (name == "note_susLength") {
        if (!isNoteSelected()) return;
        curSelectedNote.set(2, value);
        return chartChanged();
    }
    if (name == "song_speed") _song.set("speed", value);
    else if (name == "song_bpm") _song.set("bpm", value);
    else if (name == "section_bpm") section().set("bpm", value);
    else if (name == "section_beats") section().set("sectionBeats", value);
    else return;
    measuresChanged();
    if (name != "song_bpm") return;
    stepperSusLength->stepSize = std::ceil(Conductor::stepCrochet / 2);
    metronomeStepper->set_value(value);
}

// Sections last longer or shorter.
void ChartingState::measuresChanged() {
    Conductor::mapBPMChanges(_song);
    rememberChange();
    reloadGridLayer();
    takeSnapshot();
}

void ChartingState::textChanged(const Ref<FlxUIInputText>& field) {
    if (!field->name.empty()) { // half a name needs no drawing
        _song.set(field->name, field->text);
        return rememberChange();
    }
    const auto events = selectedEvents();
    if (field == strumTimeInputText && curSelectedNote) {
        const double time = parseFloat(*field->text);
        curSelectedNote.set(0, std::isnan(time) ? 0 : time);
    } else if (events && curEventSelected < int(events.size()) &&
               (field == value1InputText || field == value2InputText))
        events[size_t(curEventSelected)].put(field == value1InputText ? 1 : 2, field->text);
    else return;
    chartChanged();
}

} // namespace states::editors
