/*
 * Runs a frame of the chart editor. The music's time leads: `followMusic` derives the clock, the
 * play line and the camera from it, and keys and wheel move through the song by changing that
 * time. A frame first catches up with the music and turns the page, then reads the mouse and the
 * keys, and finally shows the result. The mouse is read in two steps, as `click` relies on what
 * `point` found out about the place under it. In the vortex mode the number keys place notes, and
 * the arrow keys glide to the next line instead of jumping.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "backend/StageData.hpp"
#include "engine/FlxG.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxMath.hpp"
#include "objects/AttachedText.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "states/LoadingState.hpp"
#include "states/PlayState.hpp"
#include "states/editors/EditorPlayState.hpp"

#include <cmath>

namespace states::editors {

using backend::Conductor, objects::menus::wrapped;

void ChartingState::update(double elapsed) {
    recalculateSteps();
    followMusic();
    turnPages();
    point();
    if (FlxG::mouse->get_justPressed()) click();
    // While a field of the boxes is in use, typed letters must not move the song or change notes.
    if (!widgetInUse()) {
        // Leaves out the rest of the frame, including the base's update, because another state or
        // the playtest takes over.
        if (goesElsewhere()) return;
        readBoxKeys();
        readSongKeys(elapsed);
        readEditKeys();
    }
    // A second time, because the keys may have moved the music since. Otherwise the readings and
    // `playNotes` would work with the old place.
    followMusic();
    readRate();
    completeWaveform();
    showPlace();
    playNotes(elapsed);
    tick();
    // The place of this frame, kept for the next one. It is overwritten only after `playNotes` and
    // `tick` have run.
    lastConductorPos = Conductor::songPosition;
    // Below zero the count stands still. From zero on it sums up the seconds of the frames, and at
    // 60 the chart is saved.
    if (changedAgo >= 0 && (changedAgo += elapsed) >= 60) autosaveSong();
    EditorState::update(elapsed);
}

// The clock, the play line and the camera stand where the music is.
void ChartingState::followMusic() {
    const auto& music = FlxG::sound->music;
    const double length = music->get_length();
    if (music->get_time() < 0) seek(0);
    else if (length > 0 && music->get_time() > length) changeSection();
    // Read after the two corrections above, as they may have moved the music.
    Conductor::songPosition = music->get_time();
    strumLineUpdateY();
    camPos->set_y(strumLine->y);
    for (const auto& strum : strumLineNotes->items) {
        strum->set_y(strumLine->y);
        strum->set_alpha(music->get_playing() ? 1 : 0.35);
        strum->visible = vortex;
    }
    quant->visible = vortex;
}

void ChartingState::turnPages() {
    if (disableAutoScrolling->checked) return;
    // Rounded up, so a line at 639.2 already counts as the end of a grid 640 high.
    if (std::ceil(strumLine->y) >= gridBG->height) {
        // At the last section there is no next one to turn to, so it is made first: with 4
        // sections and `curSec` 3, 3 + 1 >= 4.
        if (curSec + 1 >= int(_song.notes().size())) addSection();
        changeSection(curSec + 1, false);
    } else if (strumLine->y < -10) changeSection(curSec - 1, false);
}

void ChartingState::point() {
    // The height of a snapping line: one cell at a quantization of 16, half a cell at 32. The 16.0
    // keeps the division from being one of integers.
    const double x = FlxG::mouse->get_x(), y = FlxG::mouse->get_y(), row = GRID_SIZE * 16.0 / quantization;
    dummyArrow->visible =
        x > gridBG->x && x < gridBG->x + gridBG->width && y > gridBG->y && y < gridBG->y + gridBG->height;
    if (dummyArrow->visible)
        dummyArrow->setPosition(std::floor(x / GRID_SIZE) * GRID_SIZE,
                                FlxG::keys->pressed->SHIFT() ? y : std::floor(y / row) * row);
}

void ChartingState::click() {
    const auto& keys = FlxG::keys->pressed;
    bool onNote = false;
    const std::vector<Value> shown = curRenderedNotes->items.data->items; // it changes with the first one
    for (const Value& value : shown) {
        const auto note = value.to<Ref<objects::Note>>();
        if (!note || !note->alive || !FlxG::mouse->overlaps(note)) continue;
        onNote = true;
        // Without Control and Alt a click deletes whatever notes lie under the mouse. Control only
        // selects, and wins if both are held; Alt alone selects and gives the note the current
        // type.
        if (!keys->CONTROL() && !keys->ALT()) {
            deleteNote(note);
            continue;
        }
        const int type = currentType; // selecting takes over that of the note
        selectNote(note);
        if (keys->CONTROL()) continue;
        currentType = type;
        giveType(type);
        updateNoteUI();
    }
    // A new note needs an empty place within the grid. `point` has set the visibility earlier in
    // the same frame.
    if (onNote || !dummyArrow->visible) return;
    FlxG::log->add("added note");
    addNote();
}

// To the playtest, into the song or back to the menu. Each takes the music along.
bool ChartingState::goesElsewhere() {
    const auto& pressed = FlxG::keys->justPressed;
    if (pressed->ESCAPE()) playtest();
    else if (pressed->ENTER()) play();
    else if (pressed->BACKSPACE()) {
        autosaveSong();
        PlayState::chartingMode = false;
        leave();
    } else return false;
    return true;
}

void ChartingState::readBoxKeys() {
    const auto& pressed = FlxG::keys->justPressed;
    if (pressed->TAB()) {
        constexpr int tabs = 3; // those that are needed all the time
        const int tab = UI_box->selected_tab;
        const bool back = FlxG::keys->pressed->SHIFT();
        // Goes round among the first three: from 2 forwards to 0, from 0 backwards to 2. From a
        // tab behind them, such as 5, forwards also leads to 0, while backwards goes to 4.
        UI_box->set_selected_tab(back ? (tab > 0 ? tab - 1 : tabs - 1) : tab + 1 < tabs ? tab + 1 : 0);
    }
    const int before = curZoom;
    if (FlxG::keys->pressed->CONTROL()) {
        if (pressed->Z()) undo();
        if (pressed->Y()) redo();
    } else if (pressed->Z()) curZoom = std::max(0, curZoom - 1);
    if (pressed->X()) curZoom = std::min(int(zoomList.size()) - 1, curZoom + 1);
    if (curZoom != before) updateZoom();
}

void ChartingState::playtest() {
    const auto& music = FlxG::sound->music;
    autosaveSong();
    playtesting = true;
    // The place and the music's callback are put aside before the playtest opens and can replace
    // them. The voices are paused and silenced for that time.
    playtestingTime = Conductor::songPosition;
    playtestingOnComplete = music->onComplete;
    const backend::Tracks voices{vocals, opponentVocals};
    voices.pause();
    voices.set_volume(0);
    openSubState(make<EditorPlayState>(playbackSpeed));
}

void ChartingState::play() {
    autosaveSong();
    FlxG::mouse->set_visible(false);
    PlayState::SONG = _song;
    if (!PlayState::chartingMode) PlayState::isStoryMode = false; // else it completes the last week
    // Done with the chart that is about to be played, before the switch starts loading.
    backend::StageData::loadDirectory(_song);
    tracks().stop();
    LoadingState::loadAndSwitchState(make<PlayState>());
}

// Moving through the song.
void ChartingState::readSongKeys(double elapsed) {
    const auto &pressed = FlxG::keys->justPressed, &held = FlxG::keys->pressed;
    const auto& music = FlxG::sound->music;
    const int far = held->SHIFT() ? 4 : 1;
    if (pressed->SPACE()) playOrPause();
    if (pressed->R() && !held->ALT()) resetSection(held->SHIFT());
    // Up goes back. With `mouseQuant` it moves a line at a time, otherwise by 0.8 of a step per
    // notch: at 100 ms a step, 80 ms.
    if (const int wheel = FlxG::mouse->wheel)
        seek(mouseQuant ? snapTime(wheel > 0 ? -1 : 1) : music->get_time() - wheel * Conductor::stepCrochet * 0.8);
    if (held->W() || held->S())
        seek(music->get_time() + (held->W() ? -700 : 700) * elapsed * (held->CONTROL() ? 0.25 : far));
    if (pressed->UP() || pressed->DOWN()) {
        // An unfinished glide is brought to its end first, or `snapTime` would count from
        // somewhere on the way.
        endGlide();
        const double time = snapTime(pressed->UP() ? -1 : 1);
        if (vortex) glideTo(time);
        else seek(time);
    }
    if (pressed->D()) changeSection(curSec + far);
    // From the first section it goes round to the last one that the music reaches.
    if (pressed->A()) changeSection(curSec <= 0 ? lastSection() : curSec - far);
}

// That the music reaches.
int ChartingState::lastSection() {
    const double end = FlxG::sound->music->get_length();
    int last = int(_song.notes().size()) - 1;
    while (end > 0 && last > 0 && sectionStartTime(last - curSec) >= end) --last;
    return last;
}

// The next line to snap to, before or behind the music's place. Where no change of tempo has come yet, the clock would
// take its own tempo for that of the song's beginning.
double ChartingState::snapTime(int direction) const {
    // `snap` is the number of lines in a beat, 4 at a quantization of 16. Beat 2.3 is then first
    // rounded to 2.25, and from there the result is 2.5 or 2.0. Rounding to the nearest line keeps
    // a place like 2.2499, a trace before its line, from leading to the same line again.
    const double own = Conductor::bpm, snap = quantization / 4.0;
    Conductor::set_bpm(_song.bpm());
    const double beat = std::floor(Conductor::getBeat(FlxG::sound->music->get_time()) * snap + 0.5) / snap;
    const double time = Conductor::beatToSeconds(beat + direction / snap);
    // The tempo was changed only for the two conversions and is put back before anything else can
    // see it.
    Conductor::set_bpm(own);
    return std::max(0.0, time);
}

// The lanes whose number keys are in that state.
std::vector<int> ChartingState::lanesOf(int state) {
    std::vector<int> lanes;
    for (int lane = 0; lane < 8; ++lane)
        if (FlxG::keys->checkStatus(FlxKey::ONE + lane, state)) lanes.push_back(lane);
    return lanes;
}

// With its lane's key held, the selected note is drawn out to there.
void ChartingState::glideTo(double time) {
    // The tween alone moves the time now. Playing music would go on against it.
    FlxG::sound->music->pause();
    pauseAndSetVocalsTime();
    glideEnd = time;
    glide = FlxTween::tween(FlxG::sound->music, {{"time", time}}, 0.1, {.ease = FlxEase::circOut});
    if (!isDrawnOut()) return;
    // One step is taken off, as a note without length already fills its own. A note at 1000 drawn
    // to 1500 with steps of 125 ms gets 375. Before the note's own place the length stays 0.
    const double length = time - int(curSelectedNote[0].to<double>()) - Conductor::stepCrochet;
    curSelectedNote.set(2, std::max(0.0, length));
    chartChanged();
    updateNoteUI();
}

bool ChartingState::isDrawnOut() const {
    // Events have no lane to compare, so only a selected note goes on from here.
    if (!vortex || !isNoteSelected()) return false;
    return std::ranges::count(lanesOf(FlxInputState::PRESSED), curSelectedNote[1].to<int>()) > 0;
}

// Who is faster than the play line means the place where it is going.
void ChartingState::endGlide() {
    if (!glide || glide->finished) return;
    seek(glideEnd);
    // Brings the clock there at once: `readEditKeys` places its note at `Conductor::songPosition`
    // right after this.
    followMusic();
}

void ChartingState::readEditKeys() {
    const auto& pressed = FlxG::keys->justPressed;
    if (isNoteSelected()) {
        const double step = std::ceil(Conductor::stepCrochet); // Q takes back all that E gave
        if (pressed->E()) changeNoteSustain(step);
        if (pressed->Q()) changeNoteSustain(-step);
    }
    if (pressed->RIGHT()) curQuant = wrapped(curQuant + 1, quantizations.size());
    if (pressed->LEFT()) curQuant = wrapped(curQuant - 1, quantizations.size());
    // Always taken from the list by the index, so the number and the frame shown by `quant` belong
    // together.
    quantization = quantizations[size_t(curQuant)];
    quant->animation->play("q", true, false, curQuant);
    if (!vortex) return;
    const int type = currentType; // not that of the hurting note, which is selected afterwards
    for (const int lane : lanesOf(FlxInputState::JUST_PRESSED)) {
        // Before the clock is read in the next line, so that the note lands on the line being
        // glided to.
        endGlide();
        doANoteThing(Conductor::songPosition, lane, FlxG::keys->pressed->SHIFT() ? 3 : type);
        currentType = type;
    }
    if (!lanesOf(FlxInputState::JUST_RELEASED).empty()) letGo();
}

void ChartingState::readRate() {
    const auto& keys = *FlxG::keys;
    // With Shift the brackets count in every frame they are held, otherwise once for each press.
    // Both together cancel out. Alt with either sets the rate back to 1.
    const auto& state = keys.pressed->SHIFT() ? keys.pressed : keys.justPressed;
    double rate = playbackSpeed + 0.01 * (state->RBRACKET() - state->LBRACKET());
    if (keys.pressed->ALT() && (keys.pressed->LBRACKET() || keys.pressed->RBRACKET())) rate = 1;
    setRate(rate);
}

void ChartingState::showPlace() {
    // From milliseconds to seconds with two decimals: 83456 becomes 83.46.
    const auto seconds = [](double time) { return numberText(FlxMath::roundDecimal(time / 1000, 2)); };
    bpmTxt->set_text(fmt::format("{} / {}\nSection: {}\n\nBeat: {:.4}\n\nStep: {}\n\nBeat Snap: {}th",
                                 seconds(Conductor::songPosition), seconds(FlxG::sound->music->get_length()), curSec,
                                 numberText(curDecBeat), curStep, quantization));
}

} // namespace states::editors
