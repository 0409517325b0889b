/*
 * Plays the current chart from the place where the song stands, in a substate over the screen that
 * opened it. construct() builds the field, the texts and the notes, then update() counts one beat
 * down before startSong() lets the tracks sound. From then on the clock follows moveClock(), and
 * each frame spawns notes, checks keys and moves notes in that order. The music's end, or ESCAPE
 * at any time, leads to endSong(), which closes the substate; destroy() gives back the keys and
 * the mouse.
 */
#include "states/editors/EditorPlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/CharacterFile.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "states/PlayState.hpp"

namespace states::editors {

using backend::ClientPrefs, backend::Conductor, backend::Paths, objects::Note;

EditorPlayState::EditorPlayState()
    : Playfield(*static_cast<Object*>(this)) {}

void EditorPlayState::construct(Or<double, 1.0> rate) {
    MusicBeatSubstate::construct();
    startingSong = true;
    // Has to be read before generateSong(), which leaves out the notes before this place.
    startPos = Conductor::songPosition;
    // One beat in milliseconds is the lead-in. It is taken before generateSong() sets the tempo of
    // the song again.
    timerToStart = startOffset = Conductor::crochet;
    keysArray = {"note_left", "note_down", "note_up", "note_right"};
    guitarHeroSustains = ClientPrefs::data->guitarHeroSustains;
    if (FlxG::sound->music) FlxG::sound->music->stop();
    set_playbackRate(rate);
    cachePopUpScore();
    if (ClientPrefs::data->hitsoundVolume > 0) Paths::sound("hitsound");

    const auto background = objects::menus::background("menuDesat", int(0xFF101010));
    background->scrollFactor->set();
    background->set_alpha(0.9);
    add(background);
    add(comboGroup = make<FlxSpriteGroup>());
    comboGroup->scrollFactor->set();
    add(strumLineNotes);
    add(grpNoteSplashes);
    grpNoteSplashes->add(objects::NoteSplash::unseen());
    generateStaticArrows(0);
    generateStaticArrows(1);

    const double width = FlxG::width - 20;
    // With downscroll the arrows are at the bottom, so the score goes to the top.
    const bool down = ClientPrefs::data->downScroll; // away from the arrows
    add(scoreTxt = objects::menus::outlined(10, down ? 20 : FlxG::height - 50, width, 20, "center", "", 1.25));
    add(dataTxt = objects::menus::outlined(10, down ? 70 : 490, width, 20, "center", "Section: 0", 1.25));
    add(objects::menus::outlined(10, FlxG::height - 24, 0, 16, "left", "Press ESC to Go Back to Chart Editor", 2));
    scoreTxt->visible = !ClientPrefs::data->hideHud;
    FlxG::mouse->set_visible(false);

    generateSong(PlayState::SONG.song());
    listenToKeys(true);
    backend::DiscordClient::changePresence("Playtesting on Chart Editor", PlayState::SONG.song(), "", true, songLength);
    RecalculateRating();
}

void EditorPlayState::generateSong(const std::string&) {
    const auto& song = PlayState::SONG;
    readSpeed();
    Conductor::set_bpm(song.bpm());
    loadTracks(loadCharacterFile(song.player1()).get("vocals_file").to<std::string>(),
               loadCharacterFile(song.player2()).get("vocals_file").to<std::string>());
    // Silent until startSong() raises the volume.
    tracks().set_volume(0);
    add(notes = make<GroupFor<Note>>());
    // The half millisecond keeps a note on the very spot: with the start at 1000.2, a note at 1000
    // is past the limit of 999.7 and stays in.
    makeNotes(startPos - 0.5); // neither the note nor the music's place is exact
}

Value EditorPlayState::loadCharacterFile(const std::string& name) {
    bool failed = false;
    return objects::readCharacterFile(name, failed);
}

void EditorPlayState::update(double elapsed) {
    if (get_controls()->get_BACK() || FlxG::keys->justPressed->ESCAPE()) {
        endSong();
        // Skips the rest of the frame, since endSong() has destroyed the vocals by now.
        return MusicBeatSubstate::update(elapsed);
    }
    if (startingSong) {
        timerToStart -= elapsed * 1000;
        // Runs up to startPos from one beat before it: with a start at 8000 and a beat of 500, the
        // position goes from 7500 to 8000. Notes already move during this time.
        Conductor::songPosition = startPos - timerToStart;
        if (timerToStart < 0) startSong();
    } else moveClock(elapsed);
    spawnNotes();
    keysCheck();
    eachNote([this](const Ref<Note>& note) { moveNote(note); });

    // Takes the player's note offset out again and turns milliseconds into seconds.
    const double time = (Conductor::songPosition - ClientPrefs::data->noteOffset) / 1000;
    const std::string gap = "\n\t\t\t\t\t\t\n";
    dataTxt->set_text(fmt::format("Time: {} / {}{}Section: {}{}Beat: {}{}Step: {}",
                                  numberText(backend::CoolUtil::floorDecimal(time, 1)), numberText(songLength / 1000),
                                  gap, curSection, gap, curBeat, gap, curStep));
    MusicBeatSubstate::update(elapsed);
}

void EditorPlayState::stepHit() {
    stayWithMusic();
    MusicBeatSubstate::stepHit();
    lastStepHit = curStep;
}

void EditorPlayState::beatHit() {
    // A beat that was already handled, or an earlier one after the clock was set back, doesn't
    // sort the notes again.
    if (lastBeatHit >= curBeat) return;
    orderNotes();
    lastBeatHit = curBeat;
}

void EditorPlayState::sectionHit() {
    const backend::ChartSection section = PlayState::SONG.notes()[size_t(curSection)];
    // A section without its own tempo keeps the one before.
    if (section.changeBPM()) Conductor::set_bpm(section.bpm());
}

void EditorPlayState::startSong() {
    // The weak reference lets the music's end arrive after the screen is gone; then nothing
    // happens.
    startMusic([self = Weak(this)] {
        if (self) self->finishSong();
    });
    tracks().set_volume(1);
    tracks().set_time(startPos);
    tracks().play();
}

// With a positive offset the notes lag behind the music, so the last ones get that time to be
// played: 120 ms make a timer of 0.12 s. Zero or less ends at once.
void EditorPlayState::finishSong() {
    const int wait = ClientPrefs::data->noteOffset;
    if (wait <= 0) return endSong();
    finishTimer = make<FlxTimer>()->start(wait / 1000.0, [self = Weak(this)] {
        if (self) self->endSong();
    });
}

void EditorPlayState::endSong() {
    // The key, the end of the music and the timer can each lead here. Only the first call does the
    // work, so the vocals aren't destroyed twice.
    if (std::exchange(endingSong, true)) return;
    vocals->destroy();
    opponentVocals->destroy();
    if (finishTimer) finishTimer->cancel();
    close();
}

// Undoes what construct() took, the key listeners and the hidden mouse, before the base is torn
// down.
void EditorPlayState::destroy() {
    listenToKeys(false);
    FlxG::mouse->set_visible(true);
    for (const auto& note : unspawnNotes) note->destroy(); // else held notes and their heads keep each other
    unspawnNotes.clear();
    MusicBeatSubstate::destroy();
}

void EditorPlayState::keyPressed(int lane) {
    // A negative lane is a key that belongs to no arrow. Nothing counts once the song is ending.
    if (lane >= 0 && !endingSong) Playfield::keyPressed(lane);
}

void EditorPlayState::noteMissCommon(int, const Ref<Note>& note) {
    // Without a note the miss counts directly. With one, dropHold() decides, and a false means
    // that this miss adds nothing.
    if (note && !dropHold(note)) return;
    ++songMisses;
    ++totalPlayed;
    combo = 0;
    RecalculateRating();
    vocals->set_volume(0);
}

void EditorPlayState::RecalculateRating(bool) {
    // Before the first note there is nothing to divide by, and ratingPercent stays as it is.
    // Later, 3.5 points from 4 notes give 0.875. The label is worked out before updateScore(),
    // which prints it.
    if (totalPlayed != 0) ratingPercent = std::clamp(totalNotesHit / totalPlayed, 0.0, 1.0);
    fullComboUpdate();
    updateScore();
}

void EditorPlayState::fullComboUpdate() {
    const std::string label = fullCombo();
    // An empty label from fullCombo() is shown as "Clear".
    ratingFC = label.empty() ? "Clear" : label;
}

void EditorPlayState::updateScore() {
    // Cut to two decimals and not rounded up, so 2 of 3 shows 66.66. Until a note has counted, the
    // text has a question mark instead.
    const std::string percent = numberText(backend::CoolUtil::floorDecimal(ratingPercent * 100, 2));
    scoreTxt->set_text(fmt::format("Hits: {} | Misses: {} | Rating: {}", songHits, songMisses,
                                   totalPlayed == 0 ? "?" : percent + "% - " + ratingFC.value_or("")));
}

} // namespace states::editors

CLASS(states::editors::EditorPlayState, "states.editors.EditorPlayState", backend::MusicBeatSubstate) {
    MEMBERS(finishTimer, noteKillOffset, spawnTime, startingSong, playbackRate, vocals, opponentVocals, inst, notes,
            unspawnNotes, ratingsData, strumLineNotes, opponentStrums, playerStrums, grpNoteSplashes, combo, keysArray,
            songHits, songMisses, songLength, songSpeed, totalPlayed, totalNotesHit, ratingPercent, ratingFC, showCombo,
            showComboNum, showRating, startOffset, startPos, timerToStart, scoreTxt, dataTxt, guitarHeroSustains,
            lastStepHit, lastBeatHit);
    MEMBERS(generateSong, generateStaticArrows, loadCharacterFile, startSong, resyncVocals, finishSong, endSong,
            RecalculateRating, cachePopUpScore, onKeyPress, onKeyRelease, keysCheck, keyPressed, keyReleased,
            goodNoteHit, opponentNoteHit, noteMiss, invalidateNote, popUpScore, fullComboUpdate, spawnNoteSplash,
            spawnNoteSplashOnNote, updateScore);
    MEMBERS(update, stepHit, beatHit, sectionHit, destroy);
}
