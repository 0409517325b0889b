/*
 * Carries out what follows from presses, hits and misses: script hooks, singing, health and score.
 * keyPressed, keyReleased and holdNotes put guards and hooks around the Playfield versions of the
 * same methods. An empty press runs from pressedNothing through noteMissPress to noteMissCommon,
 * which resets the combo and lowers health and score. The singing methods restart holdTimer, which
 * playerDance compares with a limit to end the pose.
 */
#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "objects/Character.hpp"
#include "objects/Note.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs, backend::Conductor, backend::Controls, backend::Paths, objects::Character, objects::Note,
    vexillua::LuaUtils;

namespace {
// A missing character counts as having no animation, so callers need no null test of their own.
bool has(const Ref<Character>& character, const char* animation) {
    return character && character->animOffsets.has(animation);
}

// Lanes above 3 share the last name: lane 5 gives names[3]. A lane of -1 gives names[1].
std::string singing(const List<std::string>& names, int lane) { return names[size_t(std::abs(std::min(lane, 3)))]; }
} // namespace

int PlayState::sortHitNotes(const Ref<Note>& a, const Ref<Note>& b) {
    // Priority outranks time: a low priority note sorts behind the others even if it comes
    // earlier.
    if (a->lowPriority != b->lowPriority) return a->lowPriority ? 1 : -1;
    return FlxSort::byValues(FlxSort::ASCENDING, a->strumTime, b->strumTime);
}

int PlayState::getKeyFromEvent(const List<std::string>& names, int key) {
    // NONE is turned away before the search, so it cannot match a binding. The callers take -1 as
    // no lane.
    if (key == FlxKey::NONE) return -1;
    for (size_t lane = 0; lane < names.size(); ++lane)
        if (const auto keys = Controls::instance->keyboardBinds.get(names[lane]); keys && keys.contains(key))
            return int(lane);
    return -1;
}

void PlayState::keyPressed(int lane) {
    if (cpuControlled || paused || inCutscene || lane < 0 || lane >= playerStrums->get_length() || !generatedMusic ||
        endingSong || boyfriend->stunned)
        return;
    // Function_Stop here drops the press completely: Playfield never sees it and keysPressed stays
    // as it is.
    if (callOnScripts("onKeyPressPre", {lane}) == LuaUtils::Function_Stop) return;
    Playfield::keyPressed(lane);
    if (!keysPressed.contains(lane)) keysPressed.push(lane);
    callOnScripts("onKeyPress", {lane});
}

void PlayState::pressedNothing(int lane) {
    // With ghost tapping on, an empty press costs nothing, and onGhostTap is not called either.
    if (ClientPrefs::data->ghostTapping) return;
    callOnScripts("onGhostTap", {lane});
    noteMissPress(lane);
}

void PlayState::keyReleased(int lane) {
    // Unlike keyPressed this does not ask for stunned or endingSong, so a key let go then is still
    // released.
    if (cpuControlled || !startedCountdown || paused || lane < 0 || lane >= playerStrums->get_length()) return;
    if (callOnScripts("onKeyReleasePre", {lane}) == LuaUtils::Function_Stop) return;
    Playfield::keyReleased(lane);
    callOnScripts("onKeyRelease", {lane});
}

void PlayState::holdNotes(const std::vector<char>& held) {
    if (!startedCountdown || inCutscene || boyfriend->stunned || !generatedMusic) return;
    Playfield::holdNotes(held);
    // With no lane held, or once the song is ending, the player may fall back from singing to
    // dancing.
    if (endingSong || std::ranges::find(held, true) == held.end()) playerDance();
    else checkForAchievement({"oversinging"});
}

// Lua scripts hear of the note by its place, the others get it itself, unless Lua stopped them.
void PlayState::tellOfNote(const char* hook, const Ref<Note>& note) {
    // Leaves before the search for the note's place when there is no script to tell.
    if (luaArray.empty() && hscriptArray.empty()) return;
    const Value answer = callOnLuas(
        hook, {notes->members.indexOf(note), std::abs(note->noteData), *note->noteType, note->isSustainNote});
    if (answer != LuaUtils::Function_Stop && answer != LuaUtils::Function_StopHScript &&
        answer != LuaUtils::Function_StopAll)
        callOnHScript(hook, {note});
}

void PlayState::noteSpawned(const Ref<Note>& note) {
    // The lane goes out with its sign, unlike in tellOfNote, and Lua's answer does not keep the
    // note from HScript.
    if (!luaArray.empty())
        callOnLuas("onSpawnNote", {notes->members.indexOf(note), note->noteData, *note->noteType, note->isSustainNote,
                                   note->strumTime});
    if (!hscriptArray.empty()) callOnHScript("onSpawnNote", {note});
}

void PlayState::playerSings(const Ref<Note>& note) {
    // Notes that cause a miss when hit bring no singing, at most the "hurt" pose.
    if (note->hitCausesMiss) {
        if (!note->noMissAnimation && note->noteType == "Hurt Note" && has(boyfriend, "hurt")) boyfriend->pose("hurt");
        return;
    }
    const auto& character = note->gfNote ? gf : boyfriend;
    if (note->noAnimation || !character) return;
    const char* cheer = note->gfNote ? "cheer" : "hey";
    character->playAnim(singing(singAnimations, std::abs(note->noteData)) + note->animSuffix, true);
    character->holdTimer = 0;
    // Comes after playAnim, so the cheer replaces the singing pose just started.
    if (note->noteType == "Hey!" && has(character, cheer)) character->pose(cheer, 0.6);
}

void PlayState::reward(const Ref<Note>& note) {
    // With guitarHeroSustains on, the pieces of a hold give no health.
    if (!guitarHeroSustains || !note->isSustainNote) set_health(health + note->hitHealth * healthGain);
}

void PlayState::opponentSings(const Ref<Note>& note) {
    if (songName != "tutorial") camZooming = true;
    const backend::ChartSection section = SONG.notes()[size_t(std::max(curSection, 0))];
    // Returns before noAnimation and gfNote are looked at, so dad poses whatever these say.
    if (note->noteType == "Hey!" && has(dad, "hey")) return dad->pose("hey", 0.6);
    const auto& character = note->gfNote ? gf : dad;
    if (note->noAnimation || !character) return;
    // In such a section "-alt" replaces the note's own suffix rather than adding to it.
    const bool other = section.altAnim() && !section.gfSection();
    character->playAnim(singing(singAnimations, note->noteData) + (other ? "-alt" : note->animSuffix), true);
    character->holdTimer = 0;
}

void PlayState::noteMissCommon(int lane, const Ref<Note>& note) {
    // A press without a note costs 1. When dropHold answers 0, nothing is charged: combo, health
    // and score stay untouched.
    const int cost = note ? dropHold(note) : 1;
    if (!cost) return;
    if (instakillOnMiss) {
        backend::Tracks{vocals, opponentVocals}.set_volume(0);
        // A death here does not end the method; the miss below is still counted.
        doDeathCheck(true);
    }
    const int lastCombo = std::exchange(combo, 0);
    // With missHealth 0.1, a cost of 3 and healthLoss 1, health falls by 0.3. The score still
    // loses just 10 and songMisses rises by one, whatever the cost.
    set_health(health - (note ? note->missHealth : 0.05) * cost * healthLoss);
    if (!practiceMode) songScore -= 10;
    if (!endingSong) ++songMisses;
    ++totalPlayed;
    RecalculateRating(true);

    const bool gfSings = (note && note->gfNote) || SONG.notes()[size_t(std::max(curSection, 0))].gfSection();
    const auto& character = gfSings ? gf : boyfriend;
    if (character && (!note || !note->noMissAnimation) && character->hasMissAnimations) {
        character->playAnim(singing(singAnimations, lane) + "miss" + (note ? note->animSuffix : ""), true);
        // Uses the combo from before the reset, so gf turns sad when a run of 6 or more breaks,
        // unless she is the one who missed.
        if (character != gf && lastCombo > 5 && has(gf, "sad")) gf->pose("sad");
    }
    vocals->set_volume(0);
}

void PlayState::noteMissPress(Or<int, 1> lane) {
    // Tested here too, for callers that do not come through pressedNothing.
    if (ClientPrefs::data->ghostTapping) return;
    noteMissCommon(lane);
    const std::string sound = "missnote" + std::to_string(FlxG::random->int_(1, 3));
    FlxG::sound->play(Paths::sound(sound), FlxG::random->float_(0.1, 0.2));
    callOnScripts("noteMissPress", {lane.value});
}

void PlayState::playerDance() {
    const auto& music = FlxG::sound->music;
    const double pitch = music ? *music->pitch : 1.0;
    const std::string playing = boyfriend->getAnimationName();
    // With a stepCrochet of 125, pitch 1 and singDuration 4 the limit is 0.55. Pitch 2 halves it
    // to 0.275, so poses end sooner in faster music. Miss animations are left to play on.
    if (boyfriend->holdTimer > Conductor::stepCrochet * 0.0011 / pitch * boyfriend->singDuration &&
        playing.starts_with("sing") && !playing.ends_with("miss"))
        boyfriend->dance();
}

} // namespace states
