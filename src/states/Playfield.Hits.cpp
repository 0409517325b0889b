/*
 * Turns keyboard and gamepad input into hits and misses on the notes of a playfield. A press
 * becomes a lane, the clock is set to the moment of that press, and the best note in reach goes to
 * `goodNoteHit`; hold pieces get there through `keysCheck` while their key is down. The flags on a
 * note (`canBeHit`, `tooLate`, `wasGoodHit`, `blockHit`) are the state shared by these steps: they
 * decide whether it can be hit, and keep it from counting twice.
 */
#include "states/Playfield.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "core/Sort.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/window/EventDispatcher.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "states/PlayState.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs, backend::Conductor, backend::Controls, backend::Paths, objects::Note;

// Adding and removing use the same stored listeners, so a later call with false finds what was
// added. Without a stage only the gamepads are handled.
void Playfield::listenToKeys(bool listen) {
    if (const Ref<Stage> stage = FlxG::game->get_stage())
        for (const auto& [event, listener] : {std::pair("keyDown", pressListener), std::pair("keyUp", releaseListener)})
            listen ? stage->addEventListener(event, listener) : stage->removeEventListener(event, listener);
    const auto& pads = FlxG::gamepads->buttonChanged;
    listen ? pads->add(padListener) : pads->remove(padListener);
}

void Playfield::onKeyPress(const Ref<KeyboardEvent>& event) {
    const int lane = PlayState::getKeyFromEvent(keysArray, event->keyCode);
    // The last device that played a lane decides the mode; `onPadButton` sets it the other way.
    if (lane >= 0) Controls::instance->controllerMode = false;
    if (FlxG::keys->checkStatus(event->keyCode, FlxInputState::JUST_PRESSED)) keyPressed(lane);
}

void Playfield::onKeyRelease(const Ref<KeyboardEvent>& event) {
    keyReleased(PlayState::getKeyFromEvent(keysArray, event->keyCode));
}

void Playfield::onPadButton(int button, bool down) {
    const auto isBound = [button](const std::string& action) {
        const auto buttons = Controls::instance->gamepadBinds.get(action);
        return buttons && buttons.contains(button);
    };
    // The first lane bound to the button wins. A button bound to none leaves the mode alone.
    size_t lane = 0;
    while (lane < keysArray.size() && !isBound(keysArray[lane])) ++lane;
    if (lane == keysArray.size()) return;
    Controls::instance->controllerMode = true;
    // A release passes even for a blocked lane, so that its receptor can't stay pressed.
    if (!down) keyReleased(int(lane));
    else if (!strumsBlocked[lane]) keyPressed(int(lane));
}

namespace {
// While a press is judged the song's position is that of the music when the key went down, not of the last frame.
class MusicTime {
public:
    MusicTime() {
        const auto& music = FlxG::sound->music;
        // Before the song's start, or without running music, the frame's position stays in force.
        if (frame < 0 || !music || !music->get_playing()) return;
        const double now = music->get_time(), waited = FlxG::keys->waited * 1000 * music->pitch;
        // With the frame at 1000, the music at 1020 and a wait of 12 ms at pitch 1, the press
        // counts at 1008. A wait of 30 ms would give 990 and is raised to 1000.
        Conductor::songPosition = std::min(now, std::max(now - waited, frame)); // notes were moved in that frame
    }
    ~MusicTime() { Conductor::songPosition = frame; }

    const double frame = Conductor::songPosition;
};
} // namespace

void Playfield::keyPressed(int lane) {
    {
        // The clock goes back to the frame's position at the end of this block, also when nothing
        // was hit.
        const MusicTime exact;
        reachNotes(exact.frame - FlxG::elapsed * 1000 * playbackRate);
        if (const auto note = noteFor(lane)) goodNoteHit(note);
        else pressedNothing(lane);
    }
    const auto strum = playerStrums->items[size_t(lane)];
    // A hit has just started "confirm" on this receptor; "pressed" would cover it up.
    const bool shines = strum && strum->animation->curAnim && strum->animation->curAnim->name == "confirm";
    if (!strum || strumsBlocked[size_t(lane)] || shines) return;
    strum->playAnim("pressed");
    strum->resetAnim = 0;
}

void Playfield::keyReleased(int lane) {
    const auto strum = playerStrums->items[size_t(lane)];
    if (!strum) return;
    strum->playAnim("static");
    strum->resetAnim = 0;
}

// Notes look at the clock once a frame. Those that have come within reach since then can be hit, too.
void Playfield::reachNotes(double lastLook) {
    for (const auto& note : notes->items) {
        if (!note || !note->mustPress) continue;
        const double reach = Conductor::safeZoneOffset * note->earlyHitMult;
        // With a reach of 160, a last look at 984 and a press at 1008, notes from 1144 up to but
        // not including 1168 become hittable. Earlier ones keep the flag they have.
        if (note->strumTime >= lastLook + reach && note->strumTime < Conductor::songPosition + reach)
            note->canBeHit = true;
    }
}

bool Playfield::canHit(const Ref<Note>& note) const {
    return note && !strumsBlocked[size_t(note->noteData)] && note->canBeHit && note->mustPress && !note->tooLate &&
           !note->wasGoodHit && !note->blockHit;
}

// The earliest note that a press in this lane can hit. One that lies on top of it goes without a trace.
Ref<Note> Playfield::noteFor(int lane) {
    std::vector<Ref<Note>> found;
    for (const auto& note : notes->items)
        if (canHit(note) && !note->isSustainNote && note->noteData == lane) found.push_back(note);
    if (found.empty()) return nullptr;
    sortSafely(found, [](const Ref<Note>& a, const Ref<Note>& b) { return PlayState::sortHitNotes(a, b) < 0; });
    if (found.size() == 1) return found[0];
    // Less than 1 ms apart counts as one note: of 1000 and 1000.5 the second is dropped. Further
    // apart, the earlier of the first two is taken, whichever way `sortHitNotes` ranked them.
    if (std::abs(found[1]->strumTime - found[0]->strumTime) < 1) dropDouble(found[1]);
    else if (found[1]->strumTime < found[0]->strumTime) return found[1];
    return found[0];
}

void Playfield::dropDouble(const Ref<Note>& note) {
    // Hold pieces stay in the list but are barred from `canHit`; only the head is invalidated
    // here.
    for (const auto& piece : note->tail)
        if (piece && piece->mustPress) piece->ignoreNote = piece->blockHit = true;
    invalidateNote(note);
}

void Playfield::keysCheck() {
    std::vector<char> held;
    for (const std::string& action : keysArray) held.push_back(Controls::instance->pressed(action));
    holdNotes(held);
}

void Playfield::holdNotes(const std::vector<char>& held) {
    eachNote([&](const Ref<Note>& note) {
        // Hold pieces need no new press. With `guitarHeroSustains` they also need a head that was
        // hit.
        if (canHit(note) && note->isSustainNote && size_t(note->noteData) < held.size() &&
            held[size_t(note->noteData)] && (!guitarHeroSustains || (note->parent && note->parent->wasGoodHit)))
            goodNoteHit(note);
    });
}

// How long a receptor shines for a note that nobody holds a key for.
static double shineTime(double rate) { return Conductor::stepCrochet * 1.25 / 1000 / rate; }

void Playfield::goodNoteHit(const Ref<Note>& note) {
    // The bot passes over notes marked `ignoreNote`, while a player can still hit them.
    if (note->wasGoodHit || (cpuControlled && note->ignoreNote)) return;
    const int lane = std::abs(note->noteData);
    tellOfNote("goodNoteHitPre", note);
    note->wasGoodHit = true;
    if (ClientPrefs::data->hitsoundVolume > 0 && !note->hitsoundDisabled)
        FlxG::sound->play(Paths::sound(note->hitsound), ClientPrefs::data->hitsoundVolume);
    playerSings(note);
    // A hurtful note leaves here, after the singing but before combo, score, reward and the
    // closing hook.
    if (note->hitCausesMiss) return hitHurtfulNote(note);

    // A step of 150 ms gives 0.1875 seconds at normal rate and 0.125 at rate 1.5.
    if (cpuControlled) strumPlayAnim(false, lane, shineTime(playbackRate));
    else if (const auto strum = playerStrums->items[size_t(lane)]) strum->playAnim("confirm", true);
    vocals->set_volume(1);
    if (!note->isSustainNote) {
        combo = std::min(combo + 1, 9999);
        popUpScore(note);
    }
    reward(note);
    tellOfNote("goodNoteHit", note);
    // Hold pieces aren't invalidated on a hit; `wasGoodHit` keeps them from being hit again.
    if (!note->isSustainNote) invalidateNote(note);
}

void Playfield::hitHurtfulNote(const Ref<Note>& note) {
    noteMiss(note);
    if (note->isSustainNote) return;
    if (!note->noteSplashData->disabled) spawnNoteSplashOnNote(note);
    invalidateNote(note);
}

void Playfield::opponentNoteHit(const Ref<Note>& note) {
    tellOfNote("opponentNoteHitPre", note);
    opponentSings(note);
    // Without a separate opponent track, the main vocals are turned up for the opponent's notes as
    // well.
    if (opponentVocals->get_length() <= 0) vocals->set_volume(1);
    strumPlayAnim(true, std::abs(note->noteData), shineTime(playbackRate));
    note->hitByOpponent = true;
    tellOfNote("opponentNoteHit", note);
    if (!note->isSustainNote) invalidateNote(note);
}

void Playfield::noteMiss(const Ref<Note>& missed) {
    // Doubles in the same lane and of the same kind go first, so that notes at 2000 and 2000.4
    // cost one miss, not two.
    eachNote([&](const Ref<Note>& note) {
        if (note != missed && missed->mustPress && note->noteData == missed->noteData &&
            note->isSustainNote == missed->isSustainNote && std::abs(note->strumTime - missed->strumTime) < 1)
            dropDouble(note);
    });
    noteMissCommon(missed->noteData, missed);
    tellOfNote("noteMiss", missed);
}

static void giveUp(const Ref<Note>& piece) {
    piece->missed = piece->ignoreNote = piece->tooLate = true;
    piece->canBeHit = false;
}

// Returns how many notes the miss stands for. A missed head with five pieces gives 6 and marks
// them all, so that a later call for any of them gives 0.
int Playfield::dropHold(const Ref<Note>& note) {
    if (!guitarHeroSustains) return 1;
    if (note->missed) return 0;
    if (note->parent) {
        // The head was hit but the hold was let go: the other pieces are given up, and the whole
        // break counts as 1.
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

void Playfield::spawnNoteSplashOnNote(const Ref<Note>& note) {
    // A null note gives a null receptor, and so no splash.
    const auto strum = note ? playerStrums->items[size_t(std::abs(note->noteData))] : nullptr;
    if (strum) spawnNoteSplash(strum->x, strum->y, note->noteData, note);
}

void Playfield::spawnNoteSplash(double x, double y, int lane, const Ref<Note>& note) {
    const auto splash = grpNoteSplashes->recycle(&classOf<objects::NoteSplash>()).as<objects::NoteSplash>();
    splash->setupNoteSplash(x, y, lane, note);
    grpNoteSplashes->add(splash);
}

void Playfield::strumPlayAnim(bool isDad, int lane, double seconds) {
    const auto strum = (isDad ? opponentStrums : playerStrums)->items[size_t(lane)];
    if (!strum) return;
    strum->playAnim("confirm", true);
    strum->resetAnim = seconds;
}

} // namespace states
