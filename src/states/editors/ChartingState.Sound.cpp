/*
 * Loads the instrumental and the two voice tracks of a chart, and keeps them and
 * Conductor::songPosition at one moment. updateJsonData puts the voice endings in characterData
 * and loadSong reads them there, so it has to run first. loadSong then starts the music, mends the
 * sections, whose number can depend on the music's length, and seeks to the current one. While the
 * song runs, playNotes and tick react to what lies between lastConductorPos and songPosition.
 */
#include "states/editors/ChartingState.hpp"

#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/CharacterFile.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"

#include <cmath>
#include <numbers>

namespace states::editors {

using backend::Conductor, backend::Paths, backend::Tracks, objects::Note;

void ChartingState::updateJsonData() {
    for (const char* side : {"1", "2"}) {
        const objects::CharacterFileData file(
            loadCharacterFile(_song.get<std::string>("player" + std::string(side))).to<Ref<Record>>());
        // Reads characterFailed right after the load above, which hands that flag on; tested
        // earlier, it would speak of the file before.
        characterData->set("iconP" + std::string(side), characterFailed ? "face" : file.healthicon());
        characterData->set("vocalsP" + std::string(side), file.vocals_file());
    }
}

Value ChartingState::loadCharacterFile(const std::string& name) {
    return objects::readCharacterFile(name, characterFailed);
}

void ChartingState::loadSong() {
    for (Ref<FlxSound>* track : {&vocals, &opponentVocals}) {
        if (*track) (*track)->destroy();
        *track = make<FlxSound>();
        FlxG::sound->list->add(*track);
    }
    const auto ending = [this](const char* side) { return characterData->get(side).to<std::string>(); };
    vocals->loadEmbedded(Tracks::ownVoice(recorded(), ending("vocalsP1")));
    opponentVocals->loadEmbedded(Tracks::opponentVoice(recorded(), ending("vocalsP2")));
    generateSong();
    mendSections();
    // generateSong has started the music, and seek pauses it again, so a loaded song waits at the
    // section's start.
    seek(sectionStartTime());
}

// Whose music it is: a new title counts only after "Reload Audio". It finds folders that its key doesn't.
std::string ChartingState::recorded() const {
    const std::string title = _song.song();
    return Paths::formatToSongPath(title) == currentSongName ? title : currentSongName;
}

void ChartingState::generateSong() {
    FlxG::sound->playMusic(Paths::inst(recorded()), 0.6);
    // Replaces the 0.6 by the stepper's value. On the first load the steppers don't exist yet, so
    // 0.6 stays and becomes the number that the Inst Volume stepper shows.
    setVolumes();
    // The music belongs to FlxG::sound and can outlast this state, hence the weak reference: with
    // the editor gone, the end of the song does nothing.
    FlxG::sound->music->onComplete = [self = Weak(this)] {
        if (self) self->changeSection();
    };
}

// Puts new ones for what is none, and gives a new chart as many as the song is long.
void ChartingState::mendSections() {
    const auto sections = _song.notes();
    for (size_t i = 0; i < sections.size(); ++i)
        if (!sections[i]) sections.set(i, newSection(4));
    if (sections.empty()) addSection();
    // The cap on the tempo keeps the step of the loop below at 24 ms or more. At 150 BPM a section
    // lasts 4 * 60000 / 150 = 1600 ms, so 120000 ms of music give 75 calls of addSection. A chart
    // that came with a single section is filled up in the same way.
    const double length = FlxG::sound->music->get_length(), tempo = std::min(_song.bpm(), 10'000.0);
    if (sections.size() == 1 && tempo > 0) {
        trace("first load ever!!");
        for (double time = 0; time < length; time += 4 * 60000 / tempo) addSection();
    }
    // curSec may come from a longer chart. The clamp needs at least one section, which the lines
    // above provide.
    curSec = std::clamp(curSec, 0, int(sections.size()) - 1);
}

// As the steppers and boxes say, once they are there.
void ChartingState::setVolumes() {
    const auto set = [](const Ref<FlxSound>& track, const Ref<FlxUINumericStepper>& volume,
                        const Ref<FlxUICheckBox>& mute) {
        // A ticked mute box wins over the stepper, which keeps its number for when the box is
        // cleared.
        if (track && volume) track->set_volume(mute->checked ? 0 : *volume->value);
    };
    set(FlxG::sound->music, instVolume, check_mute_inst);
    set(vocals, voicesVolume, check_mute_vocals);
    set(opponentVocals, voicesOppVolume, check_mute_vocals_opponent);
}

Tracks ChartingState::tracks() const { return {FlxG::sound->music, vocals, opponentVocals}; }

// The music gets its new time before pauseAndSetVocalsTime runs, because the voices copy theirs
// from the music.
void ChartingState::seek(double time) {
    FlxG::sound->music->pause();
    FlxG::sound->music->set_time(time);
    Conductor::songPosition = time;
    pauseAndSetVocalsTime();
    recalculateSteps();
}

void ChartingState::pauseAndSetVocalsTime() {
    if (glide) glide->cancel();
    const Tracks voices{vocals, opponentVocals};
    voices.pause();
    voices.set_time(FlxG::sound->music->get_time());
}

void ChartingState::playOrPause() {
    if (glide) glide->cancel();
    if (FlxG::sound->music->get_playing()) tracks().pause();
    else tracks().play();
}

void ChartingState::setRate(double rate) {
    playbackSpeed = std::clamp(rate, 0.5, 3.0);
    tracks().set_pitch(playbackSpeed);
}

// Notes react as the song passes them.
void ChartingState::playNotes(double elapsed) {
    // One hitsound per direction and call: lanes 1 and 5 share place 1, so a double note isn't
    // played twice as loud.
    bool sounded[4] = {};
    for (const auto& note : curRenderedNotes->items) {
        if (!note || !note->alive) continue;
        const int lane = laneOf(*note);
        note->set_alpha(1);
        if (isSelected(*note)) {
            colorSine += elapsed;
            // Swings between 0.4 and 1, so the selected note pulses without going black.
            const double light = 0.7 + 0.3 * std::sin(std::numbers::pi * colorSine);
            note->set_color(FlxColor::fromRGBFloat(light, light, light));
        }
        if (note->strumTime > Conductor::songPosition) continue;
        note->set_alpha(0.4);
        // A note reacts in the call in which the song passes it: with lastConductorPos at 980 and
        // songPosition at 1000, one at 990 does and one at 980 doesn't. Negative lanes belong to
        // events, which have no strum to light up.
        if (note->strumTime <= lastConductorPos || !FlxG::sound->music->get_playing() || lane < 0) continue;
        const auto strum = strumLineNotes->items[size_t(lane)];
        strum->playAnim("confirm", true);
        // Seconds of real time, hence the division: a 300 ms hold at double speed gives (0.3 +
        // 0.15) / 2 = 0.225.
        strum->resetAnim = (note->sustainLength / 1000 + 0.15) / playbackSpeed;
        const bool wanted = (note->mustPress ? playSoundBf : playSoundDad)->checked && note->hitsoundChartEditor;
        // The order matters: an unwanted note must not use up the place in sounded, or it would
        // silence a wanted one in the same direction.
        if (!wanted || std::exchange(sounded[lane % 4], true)) continue;
        const bool sings = _song.player1() == "gf";
        const auto sound = Paths::sound(sings ? "GF_" + std::to_string(lane % 4 + 1) : note->hitsound);
        FlxG::sound->play(sound)->set_pan(lane < 4 ? -0.3 : 0.3);
    }
}

// Matches by time and lane instead of identity, as the selection is chart data and the note is a
// sprite. A null in place 2 marks an event, which fits notes with a negative lane.
bool ChartingState::isSelected(const Note& note) const {
    if (!curSelectedNote || curSelectedNote[0].to<double>() != note.strumTime) return false;
    const int lane = laneOf(note);
    return curSelectedNote[2].isNull() ? lane < 0 : curSelectedNote[1].to<int>() == lane;
}

void ChartingState::tick() const {
    if (!metronome->checked || Conductor::songPosition == lastConductorPos) return;
    const auto beat = [this](double time) {
        // Number of the beat that a time falls in. At 120 BPM without offset, 990 ms gives 1 and
        // 1010 ms gives 2, so passing from one to the other ticks. A jump over several beats ticks
        // once.
        return std::floor((time + metronomeOffsetStepper->value) * metronomeStepper->value / 60000);
    };
    if (beat(Conductor::songPosition) != beat(lastConductorPos)) FlxG::sound->play(Paths::sound("Metronome_Tick"));
}

} // namespace states::editors
