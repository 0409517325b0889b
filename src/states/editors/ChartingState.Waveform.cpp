/*
 * Draws the loudness of one chosen track along the current section. updateWaveform wipes the
 * sprite, picks the track by the saved settings and has waveformData boil the section's samples
 * down to peaks per pixel row in wavData, which drawWaveform paints as bars. If the samples aren't
 * decoded yet, it notes the recording and the range of frames, and completeWaveform starts the
 * whole drawing again once they are ready.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "engine/FlxG.hpp"
#include "engine/pictures/BitmapData.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/values/FlxSave.hpp"

#include <array>
#include <cmath>

namespace states::editors {

using backend::Conductor;

namespace {
// How far the samples go down and up on the left and on the right.
using Reach = std::array<std::array<double, 2>, 2>;

// 65535 stands for 0.
double sample(int16_t stored) { return (stored < 0 ? stored + 1 : stored) / 65535.0; }

// [left, right], each [lows, highs] by row.
List<Value> tableOf(int rows) {
    const auto list = [&] {
        const List<Value> zeros;
        for (int row = 0; row < rows; ++row) zeros.push(0);
        return zeros;
    };
    const auto side = [&] { return List<Value>{list(), list()}; };
    return {side(), side()};
}

// Compares with true instead of converting, so a setting that was never stored counts as not
// chosen.
bool isChosen(const char* track) { return FlxG::save->data->get(track) == Value(true); }
} // namespace

List<Value> ChartingState::silence() { return tableOf(1); }

bool ChartingState::showsWaveform() const {
    return isChosen("chart_waveformInst") || isChosen("chart_waveformVoices") || isChosen("chart_waveformOppVoices");
}

void ChartingState::updateWaveform() {
    constexpr int tallest = 8000; // that every graphics card takes
    const int width = GRID_SIZE * 8, height = std::min(int(gridBG->height), tallest);
    // Also entered when the waveform has just been switched off, as the old picture must still be
    // wiped.
    if (waveformPrinted || showsWaveform()) {
        constexpr int clear = 0x00FFFFFF;
        if (height != lastWaveformHeight) waveformSprite->makeGraphic(width, height, clear, true);
        else waveformSprite->get_pixels()->fillRect(make<FlxRect>(0, 0, width, height), clear);
        lastWaveformHeight = height;
        // Stretches a capped picture over the whole grid: a grid 10000 high gets 8000 rows, each
        // 1.25 pixels tall.
        waveformSprite->setGraphicSize(width, gridBG->height);
        waveformSprite->updateHitbox();
    }
    waveformPrinted = false;
    // Forgets the earlier wait, or completeWaveform would draw again for a section that is no
    // longer shown.
    waveformAwaits = nullptr;
    if (!showsWaveform()) return;

    const auto& track = isChosen("chart_waveformVoices")      ? vocals
                        : isChosen("chart_waveformOppVoices") ? opponentVocals
                                                              : FlxG::sound->music;
    const double start = sectionStartTime(), end = start + Conductor::stepCrochet * std::round(getSectionBeats() * 4);
    // Empty lists, because waveformData adds to rows that exist and appends those that don't.
    // Without a track they stay empty and no bar is drawn.
    wavData = tableOf(0);
    if (track && track->sound) {
        const auto& recording = track->sound->recording;
        waveformData(track->sound->get_buffer(), {}, start, end, 1, wavData, height);
        waveformStart = std::max<int64_t>(0, int64_t(start * recording->rate / 1000));
        waveformEnd = std::min(recording->frames, int64_t(end * recording->rate / 1000));
        if (!recording->ready(waveformStart, waveformEnd)) waveformAwaits = recording;
    }
    drawWaveform(width);
    waveformPrinted = true;
}

// What wasn't decoded yet is drawn once it is there.
void ChartingState::completeWaveform() {
    if (waveformAwaits && waveformAwaits->ready(waveformStart, waveformEnd)) updateWaveform();
}

List<Value> ChartingState::waveformData(const Ref<AudioBuffer>& buffer, const Ref<Bytes>&, double time, double endTime,
                                        Or<double, 1.0> multiply, const List<Value>& array,
                                        const Maybe<double>& steps) {
    if (!buffer) return silence();
    // A given array is filled in place, which updateWaveform relies on: it ignores the result and
    // reads wavData.
    const List<Value> table = array ? array : silence();
    const platform::Recording& recording = *buffer->data->recording;
    const double perMs = recording.rate / 1000.0, most = steps.value_or(1280);
    // Frames per row: 1600 ms at 44100 Hz over 640 rows give 110.25, cut to 110. A span too short
    // for one frame per row gives 0 and leaves here, before the % below would divide by it.
    const int64_t perRow = int64_t((endTime - time) * perMs / most);
    if (perRow <= 0) return table;

    const int64_t known = recording.samples() ? recording.frames : 0;
    const int64_t bytes = recording.frames * recording.channels * 2; // here the rows end, too
    Reach reach{};
    size_t rows = 0;
    // Frames before the start, past the end or not yet decoded add nothing to the peaks, but still
    // make rows, so the bars keep their place in time.
    for (int64_t frame = int64_t(time * perMs); frame < bytes - 1 && double(rows) <= most; ++frame) {
        if (frame >= 0 && frame < known)
            for (const int side : {0, 1}) {
                // A mono recording serves both sides with its one channel.
                const int channel = std::min(side, recording.channels - 1);
                const double value = sample(recording.samples()[frame * recording.channels + channel]);
                double& end = reach[size_t(side)][value > 0];
                end = std::max(end, std::abs(value));
            }
        // Rows end at multiples of perRow, not counted from the start, so the first may be short:
        // from frame 1000 with 110 per row it ends at 1100, after 101 frames.
        if (frame % perRow != 0) continue;
        for (const size_t side : {0, 1})
            for (const size_t end : {0, 1}) {
                const auto list = table[side].at(int(end)).to<List<Value>>();
                const double value = reach[side][end] * multiply;
                if (rows >= list.size()) list.push(value);
                else list.set(rows, list[rows].to<double>() + value);
            }
        ++rows;
        reach = {};
    }
    return table;
}

void ChartingState::drawWaveform(int width) {
    const double half = width / 2.0;
    const auto reach = [&](int side, int end, int row) {
        // The cap and the halving keep two sides together within half the width. With a width of
        // 320, a full peak of 0.5 gives 142.9, halved to 71.4, and both sides reach 142.9 of the
        // 160 pixels.
        return std::min(wavData[size_t(side)].at(end).at(row).to<double>() * width / 1.12, half) / 2;
    };
    platform::Picture& picture = waveformSprite->get_pixels()->edit();
    // waveformData stops after its count has passed the height, so it can bring one row more than
    // the picture has.
    const int rows = std::min(int(wavData[0].at(0).size()), picture.height);
    for (int row = 0; row < rows; ++row) {
        const double left = reach(0, 0, row) + reach(1, 0, row), right = reach(0, 1, row) + reach(1, 1, row);
        picture.fill(int(half - left), row, int(left + right), 1, platform::Picture::pixelOf(0xFF0000FF));
    }
}

} // namespace states::editors
