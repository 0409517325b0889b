/*
 * Turns keys and gamepad buttons into presses and releases of lanes, and finds the note that a
 * press hits. Keyboard events come in through onKeyPress and onKeyRelease; in controller mode
 * these do nothing and keysCheck polls the buttons instead. Both ways meet in keyPressed and
 * keyReleased. keyPressed sets the clock to the music's time, lets noteFor choose among the notes
 * within reach, and passes the choice to goodNoteHit. Holds are not hit by presses but by
 * keysCheck, from the lanes that are down.
 */
#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "core/Sort.hpp"
#include "engine/window/EventDispatcher.hpp"
#include "objects/Character.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs, backend::Conductor, backend::Controls, objects::Note, vexillua::LuaUtils;

int PlayState::sortHitNotes(const Ref<Note>& a, const Ref<Note>& b) {
    // A low priority note at 1000 sorts behind a normal one at 1100. noteFor corrects for this
    // when the two are apart in time.
    if (a->lowPriority != b->lowPriority) return a->lowPriority ? 1 : -1;
    return a->strumTime < b->strumTime ? -1 : a->strumTime > b->strumTime;
}

int PlayState::getKeyFromEvent(const List<std::string>& names, int key) {
    if (key == FlxKey::NONE) return -1;
    // If a key is bound to several lanes, the first one in names wins.
    for (size_t lane = 0; lane < names.size(); ++lane)
        if (const auto keys = Controls::instance->keyboardBinds.get(names[lane]); keys && keys.contains(key))
            return int(lane);
    return -1;
}

void PlayState::onKeyPress(const Ref<KeyboardEvent>& event) {
    if (get_controls()->controllerMode) return;
    // A held key may repeat its event, but it is no longer JUST_PRESSED then, so it makes no
    // second press.
    if (FlxG::keys->checkStatus(event->keyCode, FlxInputState::JUST_PRESSED))
        keyPressed(getKeyFromEvent(keysArray, event->keyCode));
}

void PlayState::onKeyRelease(const Ref<KeyboardEvent>& event) {
    if (!get_controls()->controllerMode) keyReleased(getKeyFromEvent(keysArray, event->keyCode));
}

namespace {
bool canHit(const PlayState& play, const Ref<Note>& note) {
    // noteData is used as an index before the other flags are read, so it must lie within
    // strumsBlocked.
    return note && !play.strumsBlocked[size_t(note->noteData)] && note->canBeHit && note->mustPress && !note->tooLate &&
           !note->wasGoodHit && !note->blockHit;
}

// While a press is judged the song's position is that of the music, not of the last frame.
class MusicTime {
public:
    MusicTime() {
        const auto& music = FlxG::sound->music;
        // During the countdown the position is negative and is left alone, as it is when no music
        // plays.
        if (frame >= 0 && music && music->get_playing()) Conductor::songPosition = music->get_time();
    }
    // The destructor puts the frame's position back on leaving the scope, however that happens.
    ~MusicTime() { Conductor::songPosition = frame; }

    // Initialised before the constructor's body runs, so it keeps the old position that the body
    // then overwrites.
    const double frame = Conductor::songPosition;
};

// Notes look at the clock once a frame. Those that have come within reach since then can be hit, too.
void reachNotes(const PlayState& play, double lastLook) {
    for (const auto& note : play.notes->items) {
        if (!note || !note->mustPress) continue;
        const double reach = Conductor::safeZoneOffset * note->earlyHitMult;
        // With a reach of 166, a last look at 1000 and the music now at 1010, notes from 1166 up
        // to but not including 1176 become hittable.
        if (note->strumTime >= lastLook + reach && note->strumTime < Conductor::songPosition + reach)
            note->canBeHit = true;
    }
}
} // namespace

void PlayState::keyPressed(int lane) {
    // A key that belongs to no lane arrives as -1 and ends here.
    if (cpuControlled || paused || inCutscene || lane < 0 || lane >= playerStrums->get_length() || !generatedMusic ||
        endingSong || boyfriend->stunned)
        return;
    if (callOnScripts("onKeyPressPre", {lane}) == LuaUtils::Function_Stop) return;
    {
        // Lives to the closing brace, so the hit or miss is judged in music time, while the strum
        // animation and onKeyPress get the frame's position again.
        const MusicTime exact;
        // Looks back by one frame's length in song time: at 0.016 seconds and rate 1 that is 16
        // before the frame's position.
        reachNotes(*this, exact.frame - FlxG::elapsed * 1000 * playbackRate);
        if (const auto note = noteFor(lane)) goodNoteHit(note);
        else if (!ClientPrefs::data->ghostTapping) {
            callOnScripts("onGhostTap", {lane});
            noteMissPress(lane);
        }
        if (!keysPressed.contains(lane)) keysPressed.push(lane);
    }
    const auto strum = playerStrums->items[size_t(lane)];
    // A strum that already plays "confirm" keeps it; "pressed" would cover it up.
    const bool shines = strum && *strum->animation->curAnim && strum->animation->curAnim->name == "confirm";
    if (strum && !strumsBlocked[size_t(lane)] && !shines) {
        strum->playAnim("pressed");
        strum->resetAnim = 0;
    }
    callOnScripts("onKeyPress", {lane});
}

// The earliest note that a press in this lane can hit. One that lies on top of it goes without a trace.
Ref<Note> PlayState::noteFor(int lane) {
    std::vector<Ref<Note>> found;
    for (const auto& note : notes->items)
        if (canHit(*this, note) && !note->isSustainNote && note->noteData == lane) found.push_back(note);
    if (found.empty()) return nullptr;
    sortSafely(found, [](const Ref<Note>& a, const Ref<Note>& b) { return sortHitNotes(a, b) < 0; });
    if (found.size() == 1) return found[0];
    // Notes at 1000 and 1000.5 count as one: the second is dropped and the first is hit. Further
    // apart, the earlier one wins, so a low priority note at 1000 goes before a normal one at
    // 1100.
    if (std::abs(found[1]->strumTime - found[0]->strumTime) < 1) dropDouble(found[1]);
    else if (found[1]->strumTime < found[0]->strumTime) return found[1];
    return found[0];
}

void PlayState::dropDouble(const Ref<Note>& note) {
    // The tail is blocked as well, so canHit refuses the hold pieces of a note whose head is gone.
    for (const auto& piece : note->tail)
        if (piece && piece->mustPress) piece->ignoreNote = piece->blockHit = true;
    invalidateNote(note);
}

void PlayState::keyReleased(int lane) {
    if (cpuControlled || !startedCountdown || paused || lane < 0 || lane >= playerStrums->get_length()) return;
    if (callOnScripts("onKeyReleasePre", {lane}) == LuaUtils::Function_Stop) return;
    // A lane without a strum skips the animation, but the scripts still hear of the release.
    if (const auto strum = playerStrums->items[size_t(lane)]) {
        strum->playAnim("static");
        strum->resetAnim = 0;
    }
    callOnScripts("onKeyRelease", {lane});
}

// What is held, and the gamepads, which send no events.
void PlayState::keysCheck() {
    const auto controls = get_controls();
    const size_t lanes = keysArray.size();
    bool anyHeld = false;
    std::vector<char> held(lanes), pressed(lanes), released(lanes);
    for (size_t lane = 0; lane < lanes; ++lane) {
        const std::string action = keysArray[lane];
        anyHeld |= held[lane] = controls->pressed(action);
        // held is filled in both modes, but pressed and released stay empty for the keyboard,
        // whose events have already been handled.
        if (!controls->controllerMode) continue;
        pressed[lane] = controls->justPressed(action);
        released[lane] = controls->justReleased(action);
    }
    // Presses come before the holds, so the head of a hold is tried before its pieces ask for
    // parent->wasGoodHit.
    for (size_t lane = 0; lane < lanes; ++lane)
        if (pressed[lane] && !strumsBlocked[lane]) keyPressed(int(lane));

    if (startedCountdown && !inCutscene && !boyfriend->stunned && generatedMusic) {
        // A piece is hit when its lane is down, with no new press needed. Under guitarHeroSustains
        // its head must have been hit first.
        for (const auto& note : notes->items)
            if (canHit(*this, note) && note->isSustainNote && size_t(note->noteData) < lanes &&
                held[size_t(note->noteData)] && (!guitarHeroSustains || (note->parent && note->parent->wasGoodHit)))
                goodNoteHit(note);
        if (!anyHeld || endingSong) playerDance();
        else checkForAchievement({"oversinging"});
    }
    // The keyboard gets no further than this. With a gamepad, one released lane also releases the
    // blocked lanes.
    if (std::ranges::find(released, true) == released.end()) return;
    for (size_t lane = 0; lane < lanes; ++lane)
        if (released[lane] || strumsBlocked[lane]) keyReleased(int(lane));
}

} // namespace states
