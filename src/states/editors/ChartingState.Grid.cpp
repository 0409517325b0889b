/*
 * Turns song time into heights on the grid and back, and builds the backdrop that the notes stand
 * on. Where a section starts is found by walking the chart from its first section in beginOf;
 * sectionStartTime, the strum line and the preview of the next section rest on that walk.
 * reloadGridLayer makes the grids first, then the lines measured by them, and then has updateGrid
 * place the notes. lastSecBeats and lastSecBeatsNext keep the lengths the grids were built for, so
 * that changing the section can tell whether they still fit.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxGradient.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxMath.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Menus.hpp"

#include <cmath>

namespace states::editors {

using backend::Conductor;

namespace {
// As wide as a section of 16 steps, in ms.
double sixteenSteps() { return 16 * Conductor::stepCrochet; }

Ref<FlxSprite> line(double x, double y, int width, int height, int color) {
    const auto sprite = make<FlxSprite>(x, y)->makeGraphic(width, height, color);
    sprite->antialiasing = false;
    return sprite;
}
} // namespace

double ChartingState::zoom() const { return zoomList[size_t(curZoom)]; }

// Takes the grid's height as sixteen steps whatever beats the section has, so a caller scales by
// beats / 4 itself.
double ChartingState::getStrumTime(double y, Or<bool, true> zoomed) {
    const double height = gridBG->height * (zoomed ? zoom() : 1);
    return FlxMath::remapToRange(y, gridBG->y, gridBG->y + height, 0, sixteenSteps());
}

double ChartingState::getYfromStrum(double time, Or<bool, true> zoomed) {
    const double height = gridBG->height * (zoomed ? zoom() : 1);
    return FlxMath::remapToRange(time, 0, sixteenSteps(), gridBG->y, gridBG->y + height);
}

// The beats cancel out: a step is GRID_SIZE * zoom() high for any length but zero. At zoom 2, a
// time 3 steps in lies 6 cells below the top.
double ChartingState::getYfromStrumNotes(double time, double beats) {
    const double steps = beats * 4;
    return GRID_SIZE * steps * zoom() * (time / (steps * Conductor::stepCrochet)) + gridBG->y;
}

double ChartingState::getSectionBeats(const Maybe<int>& section) {
    return Conductor::getSectionBeats(_song, section.value_or(curSec));
}

// beginOf divides by this, so a chart without a tempo takes the Conductor's instead of 0.
double ChartingState::tempoOfSong() const { return _song.bpm() > 0 ? _song.bpm() : *Conductor::bpm; }

// By exact beats, so that notes stay in the sections they were placed in. The song's clock lets a section end on the
// nearest step.
ChartingState::Begin ChartingState::beginOf(int index) const {
    // index counts down to the wanted section, whose own tempo is still taken but whose length
    // isn't added. At a tempo of 120, 4 beats add 60000 / 120 * 4 = 2000 ms, so section 1 begins
    // at 2000. An index past the end gives the end of the chart, a negative one gives 0.
    Begin begin{0, tempoOfSong()};
    for (const backend::ChartSection& section : _song.notes()) {
        if (section.changeBPM() && section.bpm() > 0) begin.tempo = section.bpm();
        if (index-- <= 0) break;
        begin.time += 60000 / begin.tempo * section.sectionBeats();
    }
    return begin;
}

double ChartingState::sectionStartTime(int add) { return beginOf(curSec + add).time; }

int ChartingState::recalculateSteps(double add) {
    const double steps = Conductor::getStep(FlxG::sound->music->get_time() + hair) + add / Conductor::stepCrochet;
    // Rounding comes before the floor, so that 7.9996 counts as step 8 and not as 7.
    curDecStep = FlxMath::roundDecimal(steps, 3);
    curStep = toInt(std::floor(curDecStep));
    updateBeat();
    return curStep;
}

void ChartingState::updateZoom() {
    const double factor = zoom();
    // A factor of 0.25 reads "4 / 1", one of 2 reads "1 / 2". The added half rounds to the nearest
    // whole number, as 1 / factor may be inexact.
    zoomTxt->set_text("Zoom: " +
                      (factor < 1 ? numberText(std::floor(1 / factor + 0.5)) + " / 1" : "1 / " + numberText(factor)));
    reloadGridLayer();
}

void ChartingState::strumLineUpdateY() {
    // gridBG has the zoom in its rows already, so the time is divided by it to undo the factor in
    // getYfromStrum. fmod leaves the zoom as it is while sixteen steps last longer than that many
    // ms. With 3 beats at zoom 1 the grid is 12 cells high: step 6 gives 12 * 6 / 16 = 4.5, and
    // 4.5 / 0.75 = 6 cells.
    const double time = (Conductor::songPosition - sectionStartTime()) / std::fmod(zoom(), sixteenSteps());
    strumLine->set_y(getYfromStrum(time) / std::max(getSectionBeats() / 4, 0.001));
}

// Of cells that are pixels blown up.
Ref<FlxSprite> ChartingState::checkerboard(double beats) const {
    constexpr double most = 10'000; // a mistyped length would fill the memory
    // A cell is one pixel until it is scaled: 4 beats at zoom 2 make 32 rows. The lower bound
    // leaves one row where there are no beats.
    const int rows = int(std::clamp(beats * 4 * zoom(), 1.0, most));
    const auto grid = FlxGridOverlay::create(1, 1, columns, rows);
    grid->antialiasing = false;
    grid->scale->set(GRID_SIZE, GRID_SIZE);
    grid->updateHitbox();
    return grid;
}

void ChartingState::reloadGridLayer() {
    gridLayer->forEach([](const Ref<FlxBasic>& old) { old->destroy(); });
    gridLayer->clear();
    lastSecBeats = getSectionBeats();
    lastSecBeatsNext = beatsOfNext();
    gridBG = checkerboard(lastSecBeats);
    const int height = int(gridBG->height);
    int both = height;
    // With nothing to come, nextGridBG is a single clear pixel instead of null, and both stays
    // equal to height, which leaves out the shade as well.
    if (lastSecBeatsNext > 0) {
        nextGridBG = checkerboard(lastSecBeatsNext);
        both += int(nextGridBG->height);
    } else nextGridBG = line(0, 0, 1, 1, 0);
    nextGridBG->set_y(gridBG->height);
    gridLayer->add(nextGridBG);
    gridLayer->add(gridBG);
    if (both > height)
        gridLayer->add(objects::menus::shade(0, gridBG->height, GRID_SIZE * columns, both - height, 0.4));
    gridLayer->add(line(gridBG->x + gridBG->width - GRID_SIZE * 4, 0, 2, both, FlxColor::BLACK));
    for (int beat = 1; vortex && beat < int(lastSecBeats); ++beat)
        gridLayer->add(line(gridBG->x, GRID_SIZE * 4 * zoom() * beat, int(gridBG->width), 1, 0x44FF0000));
    gridLayer->add(line(gridBG->x + GRID_SIZE, 0, 2, both, FlxColor::BLACK));
    updateGrid();
    if (showsWaveform()) updateWaveform();
}

// None where the music has ended.
double ChartingState::beatsOfNext() {
    return sectionStartTime(1) > FlxG::sound->music->get_length() ? 0 : getSectionBeats(curSec + 1);
}

void ChartingState::updateHeads() {
    const backend::ChartSection section = this->section();
    const auto icon = [this](const char* name) { return characterData->get(name).to<std::string>(); };
    const bool own = section.mustHitSection();
    // A gfSection replaces the left head alone; the right one still goes by mustHitSection.
    leftIcon->changeIcon(section.gfSection() ? "gf" : icon(own ? "iconP1" : "iconP2"));
    rightIcon->changeIcon(icon(own ? "iconP2" : "iconP1"));
}

} // namespace states::editors
