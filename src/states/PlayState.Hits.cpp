#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "objects/Character.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs, backend::Conductor, backend::Paths, objects::Character, objects::Note, vexillua::LuaUtils;

namespace {
void pose(const Ref<Character>& character, const std::string& name, double seconds = 0) {
    character->playAnim(name, true);
    character->specialAnim = true;
    if (seconds > 0) character->heyTimer = seconds;
}

bool has(const Ref<Character>& character, const char* animation) {
    return character && character->animOffsets.has(animation);
}

std::string singing(const List<std::string>& names, int lane) { return names[size_t(std::abs(std::min(lane, 3)))]; }

// How long a receptor shines for a note that nobody holds a key for.
double shineTime(double rate) { return Conductor::stepCrochet * 1.25 / 1000 / rate; }
} // namespace

// Lua scripts hear of the note by its place, the others get it itself, unless Lua stopped them.
void PlayState::tellOfNote(const char* hook, const Ref<Note>& note) {
    if (luaArray.empty() && hscriptArray.empty()) return;
    const Value answer = callOnLuas(
        hook, {notes->members.indexOf(note), std::abs(note->noteData), *note->noteType, note->isSustainNote});
    if (answer != LuaUtils::Function_Stop && answer != LuaUtils::Function_StopHScript &&
        answer != LuaUtils::Function_StopAll)
        callOnHScript(hook, {note});
}

void PlayState::goodNoteHit(const Ref<Note>& note) {
    if (note->wasGoodHit || (cpuControlled && note->ignoreNote)) return;
    const int lane = std::abs(note->noteData);
    tellOfNote("goodNoteHitPre", note);
    note->wasGoodHit = true;
    if (ClientPrefs::data->hitsoundVolume > 0 && !note->hitsoundDisabled)
        FlxG::sound->play(Paths::sound(note->hitsound), ClientPrefs::data->hitsoundVolume);
    if (note->hitCausesMiss) return hitHurtfulNote(note);

    if (!note->noAnimation) {
        const auto& character = note->gfNote ? gf : boyfriend;
        const char* cheer = note->gfNote ? "cheer" : "hey";
        if (character) {
            character->playAnim(singing(singAnimations, lane) + note->animSuffix, true);
            character->holdTimer = 0;
            if (note->noteType == "Hey!" && has(character, cheer)) pose(character, cheer, 0.6);
        }
    }
    if (cpuControlled) strumPlayAnim(false, lane, shineTime(playbackRate));
    else if (const auto strum = playerStrums->items[size_t(lane)]) strum->playAnim("confirm", true);
    vocals->set_volume(1);
    if (!note->isSustainNote) {
        combo = std::min(combo + 1, 9999);
        popUpScore(note);
    }
    if (!guitarHeroSustains || !note->isSustainNote) set_health(health + note->hitHealth * healthGain);
    tellOfNote("goodNoteHit", note);
    if (!note->isSustainNote) invalidateNote(note);
}

void PlayState::hitHurtfulNote(const Ref<Note>& note) {
    if (!note->noMissAnimation && note->noteType == "Hurt Note" && has(boyfriend, "hurt")) pose(boyfriend, "hurt");
    noteMiss(note);
    if (note->isSustainNote) return;
    if (!note->noteSplashData->disabled) spawnNoteSplashOnNote(note);
    invalidateNote(note);
}

void PlayState::opponentNoteHit(const Ref<Note>& note) {
    tellOfNote("opponentNoteHitPre", note);
    if (songName != "tutorial") camZooming = true;
    const backend::ChartSection section = SONG.notes()[size_t(std::max(curSection, 0))];
    if (note->noteType == "Hey!" && has(dad, "hey")) pose(dad, "hey", 0.6);
    else if (const auto& character = note->gfNote ? gf : dad; character && !note->noAnimation) {
        const bool other = section.altAnim() && !section.gfSection();
        character->playAnim(singing(singAnimations, note->noteData) + (other ? "-alt" : note->animSuffix), true);
        character->holdTimer = 0;
    }
    if (opponentVocals->get_length() <= 0) vocals->set_volume(1);
    strumPlayAnim(true, std::abs(note->noteData), shineTime(playbackRate));
    note->hitByOpponent = true;
    tellOfNote("opponentNoteHit", note);
    if (!note->isSustainNote) invalidateNote(note);
}

void PlayState::noteMiss(const Ref<Note>& missed) {
    eachNote([&](const Ref<Note>& note) {
        if (note != missed && missed->mustPress && note->noteData == missed->noteData &&
            note->isSustainNote == missed->isSustainNote && std::abs(note->strumTime - missed->strumTime) < 1)
            dropDouble(note);
    });
    noteMissCommon(missed->noteData, missed);
    tellOfNote("noteMiss", missed);
}

namespace {
void giveUp(const Ref<Note>& piece) {
    piece->missed = piece->ignoreNote = piece->tooLate = true;
    piece->canBeHit = false;
}

// Where a hold counts as one note, missing any of it drops the rest. How many notes the miss costs, 0 if it was counted
// before.
int dropHold(const Ref<Note>& note) {
    if (note->missed) return 0;
    if (note->parent) {
        if (note->parent->wasGoodHit)
            for (const auto& piece : note->parent->tail)
                if (piece && piece != note) giveUp(piece);
        return 1;
    }
    if (note->tail.empty()) return 1;
    note->missed = true;
    note->canBeHit = false;
    note->set_alpha(0.35);
    for (const auto& piece : note->tail)
        if (piece) {
            piece->set_alpha(note->alpha);
            giveUp(piece);
        }
    return int(note->tail.size()) + 1;
}
} // namespace

void PlayState::noteMissCommon(int lane, const Ref<Note>& note) {
    double penalty = note ? note->missHealth : 0.05;
    if (guitarHeroSustains && note) {
        const int cost = dropHold(note);
        if (!cost) return;
        penalty *= cost;
    }
    if (instakillOnMiss) {
        vocals->set_volume(0);
        opponentVocals->set_volume(0);
        doDeathCheck(true);
    }
    const int lastCombo = std::exchange(combo, 0);
    set_health(health - penalty * healthLoss);
    if (!practiceMode) songScore -= 10;
    if (!endingSong) ++songMisses;
    ++totalPlayed;
    RecalculateRating(true);

    const bool gfSings = (note && note->gfNote) || SONG.notes()[size_t(std::max(curSection, 0))].gfSection();
    const auto& character = gfSings ? gf : boyfriend;
    if (character && (!note || !note->noMissAnimation) && character->hasMissAnimations) {
        character->playAnim(singing(singAnimations, lane) + "miss" + (note ? note->animSuffix : ""), true);
        if (character != gf && lastCombo > 5 && has(gf, "sad")) pose(gf, "sad");
    }
    vocals->set_volume(0);
}

void PlayState::noteMissPress(Or<int, 1> lane) {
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
    if (boyfriend->holdTimer > Conductor::stepCrochet * 0.0011 / pitch * boyfriend->singDuration &&
        playing.starts_with("sing") && !playing.ends_with("miss"))
        boyfriend->dance();
}

void PlayState::invalidateNote(const Ref<Note>& note) {
    const Ref<Note> held = note; // the list may hold it last
    held->kill();
    notes->remove(held, true);
    held->destroy();
}

void PlayState::spawnNoteSplashOnNote(const Ref<Note>& note) {
    const auto strum = note ? playerStrums->items[size_t(std::abs(note->noteData))] : nullptr;
    if (strum) spawnNoteSplash(strum->x, strum->y, note->noteData, note);
}

void PlayState::spawnNoteSplash(double x, double y, int lane, const Ref<Note>& note) {
    const auto splash = grpNoteSplashes->recycle(&classOf<objects::NoteSplash>()).as<objects::NoteSplash>();
    splash->setupNoteSplash(x, y, lane, note);
    grpNoteSplashes->add(splash);
}

void PlayState::strumPlayAnim(bool isDad, int lane, double seconds) {
    const auto strum = (isDad ? opponentStrums : playerStrums)->items[size_t(lane)];
    if (!strum) return;
    strum->playAnim("confirm", true);
    strum->resetAnim = seconds;
}

} // namespace states
