/*
 * Builds the table of callbacks with which a Lua script changes the running song: its counters,
 * health and rating, characters and assets loaded ahead, events, dialogue, restart and exit.
 * Nearly everything is passed on to PlayState::instance, read when a callback runs, so these
 * functions need a song to be there. change and read make the functions for the counters from a
 * pointer to the member. The functions that leave the song first stop its updates and the camera,
 * or hand that over to PlayState.
 */
#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "cutscenes/DialogueBoxVexil.hpp"
#include "engine/FlxG.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/window/Assets.hpp"
#include "states/PlayState.hpp"
#include "substates/PauseSubState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using backend::Paths, states::PlayState;

namespace {
// A counter changed here is seen at once, on the screen and by every script.
Function change(int PlayState::*counter, bool adds) {
    // One body serves score, misses and hits, both for adding and for setting; the two captured
    // arguments decide which.
    return [=](int value) {
        PlayState& song = *PlayState::instance;
        // Adding is done unsigned, because signed overflow is undefined in C++. A counter at
        // 2147483647 plus 1 wraps to -2147483648.
        song.*counter = adds ? int(uint32_t(song.*counter) + uint32_t(value)) : value;
        // Has to follow the store, as the rating is worked out from the counters.
        song.RecalculateRating();
    };
}
// Returns a function rather than a value, so the counter is read when the script asks and not when
// the table is built.
Function read(int PlayState::*counter) {
    return [=] { return (*PlayState::instance).*counter; };
}

// The kind is compared in lower case: "DAD" gives 1, "gf" and "Girlfriend" give 2. Whatever else
// comes, "bf" or a misspelt kind, gives 0.
void addCharacterToList(const std::string& name, const std::string& kind) {
    const std::string who = toLower(kind);
    PlayState::instance->addCharacterToList(name, who == "dad" ? 1 : who == "gf" || who == "girlfriend" ? 2 : 0);
}

bool triggerEvent(const std::string& name, const Value& value1, const Value& value2) {
    // Events get their values as text, whatever type the script passed. Null stays null instead of
    // turning into a text, so an event can tell a value left out from an empty one.
    const auto text = [](const Value& value) { return value.isNull() ? Value() : Value(value.toString()); };
    // The event is given the current position as its time, as if the chart held it right here.
    PlayState::instance->triggerEvent(name, text(value1), text(value2), backend::Conductor::songPosition);
    return true;
}

bool restartSong(bool skipTransition) {
    // Set before the restart is asked for, so that the state doesn't go on updating underneath
    // what follows.
    PlayState::instance->persistentUpdate = false;
    FlxG::get_camera()->set_followLerp(0);
    substates::PauseSubState::restartSong(skipTransition);
    return true;
}

bool exitSong(bool skipTransition) {
    // Held as a Ref, so the flags below are set on the song this call began with.
    const Ref<PlayState> song = PlayState::instance;
    // Both flags are static and outlive this song, so they are set before leaving and cover the
    // way out as well as the way into the menu. Without skipTransition they are left as they are,
    // not cleared.
    if (skipTransition) FlxTransitionableState::skipNextTransIn = FlxTransitionableState::skipNextTransOut = true;
    song->persistentUpdate = false;
    song->paused = song->transitioning = true; // nobody sings on behind the wipe
    PlayState::leaveForMenu();
    FlxG::get_camera()->set_followLerp(0);
    return true;
}

// Returns whether a dialogue was opened. The name comes without its ending; ".json" is added here,
// and the file is looked up for the current song.
bool startDialogue(const std::string& name, const std::string& music) {
    const auto tell = [](const std::string& text, int color) {
        BriskoLua::luaTrace("startDialogue: " + text, false, false, color);
    };
    const Ref<PlayState> song = PlayState::instance;
    const auto file = Paths::songFile(PlayState::SONG.song(), name + ".json");
    // The message comes before the test, so a script's author sees which file was looked for even
    // when it is missing.
    tell("Trying to load dialogue: " + file.value_or(name + ".json"), FlxColor::WHITE);
    if (!file) {
        complain("startDialogue: Dialogue file not found");
        // Called even without a file, because the song waits for the dialogue to be over before it
        // goes on.
        song->startDialogue(nullptr, music); // goes on without one
        return false;
    }
    const Ref<Record> dialogue = cutscenes::DialogueBoxVexil::parseDialogue(*file);
    // A file without "dialogue" throws, and that test has to come before size() is asked. One with
    // an empty list is complained about instead, and the song's startDialogue isn't called.
    const Value lines = dialogue->get("dialogue");
    if (lines.isNull()) throwNull();
    if (lines.size() == 0) {
        complain("startDialogue: Your dialogue file is badly formatted!");
        return false;
    }
    song->startDialogue(dialogue, music);
    tell("Successfully loaded dialogue", FlxColor::GREEN);
    return true;
}
} // namespace

// Health goes through set_health instead of straight into the field, also when adding, where the
// new value is worked out from the current one. The setRating functions do write their fields
// directly and don't call RecalculateRating, unlike the counters. getColorFromHex puts a "#" in
// front, so "FF0000" is read as "#FF0000". The precache functions drop what they load; the call is
// made for its effect on the cache.
Callbacks songFunctions() {
    return {
        {"addScore", "value = 0", "Adds to the score.", change(&PlayState::songScore, true)},
        {"addMisses", "value = 0", "Adds to the misses.", change(&PlayState::songMisses, true)},
        {"addHits", "value = 0", "Adds to the hits.", change(&PlayState::songHits, true)},
        {"setScore", "value = 0", "Sets the score.", change(&PlayState::songScore, false)},
        {"setMisses", "value = 0", "Sets the misses.", change(&PlayState::songMisses, false)},
        {"setHits", "value = 0", "Sets the hits.", change(&PlayState::songHits, false)},
        {"getScore", "", "The score.", read(&PlayState::songScore)},
        {"getMisses", "", "The misses.", read(&PlayState::songMisses)},
        {"getHits", "", "The hits.", read(&PlayState::songHits)},
        {"setHealth", "value = 0", "Sets the health: 0 is lost, 1 the middle, 2 full.",
         [](double value) { PlayState::instance->set_health(value); }},
        {"addHealth", "value = 0", "Adds to the health.",
         [](double value) { PlayState::instance->set_health(PlayState::instance->health + value); }},
        {"getHealth", "", "The health, from 0 to 2.", [] { return *PlayState::instance->health; }},
        {"FlxColor", "color",
         "The number of a colour: a name as \"red\", or \"#\" or \"0x\" with six or "
         "eight digits. nil for anything else.",
         FlxColor::fromString},
        {"getColorFromName", "color", "The same as FlxColor.", FlxColor::fromString},
        {"getColorFromString", "color", "The same as FlxColor.", FlxColor::fromString},
        {"getColorFromHex", "color", "The number of a colour of six or eight digits.",
         [](const std::string& digits) { return FlxColor::fromString("#" + digits); }},
        {"addCharacterToList", "name, type", "Loads a character ahead, as \"bf\", \"dad\" or \"gf\".",
         addCharacterToList},
        {"precacheImage", "name, allowGPU = true", "Loads an image ahead.",
         [](const std::string& name, Or<bool, true> allowGPU) { LuaUtils::findImage(name, allowGPU); }},
        {"precacheSound", "name", "Loads a sound ahead.", [](const std::string& name) { Paths::sound(name); }},
        {"precacheMusic", "name", "Loads music ahead.", [](const std::string& name) { Paths::music(name); }},
        {"triggerEvent", "name, value1, value2",
         "Does what that event of a chart does. One of your own only has its script if the chart holds it, too; else "
         "start that by addLuaScript(\"custom_events/…\").",
         triggerEvent},
        {"startCountdown", "", "Starts the countdown, where onStartCountdown has held it back.",
         [] {
             // The true returned doesn't tell whether the countdown really began.
             PlayState::instance->startCountdown();
             return true;
         }},
        {"endSong", "", "Ends the song, as if all notes had been played.",
         [] {
             // The order matters: the notes are dealt with while the song still runs, and endSong
             // comes last because it may lead out of this state.
             PlayState::instance->KillNotes();
             PlayState::instance->endSong();
             return true;
         }},
        {"restartSong", "skipTransition = false", "Begins the song again.", restartSong},
        {"exitSong", "skipTransition = false", "Leaves for the menu.", exitSong},
        {"getSongPosition", "", "Where the song is, in milliseconds.", [] { return backend::Conductor::songPosition; }},
        {"setRatingPercent", "value", "Sets the accuracy, from 0 to 1, until the next note.",
         [](double value) { PlayState::instance->ratingPercent = value; }},
        {"setRatingName", "value", "Sets the name of the rating until the next note.",
         [](const std::string& value) { PlayState::instance->ratingName = value; }},
        {"setRatingFC", "value", "Sets the full-combo label until the next note.",
         [](const Maybe<std::string>& value) { PlayState::instance->ratingFC = value; }},
        {"startDialogue", "dialogueFile, music = nil",
         "Opens a dialogue from the song's data folder. Afterwards the countdown starts or the song ends; a song that "
         "runs goes on, with its own music.",
         startDialogue},
        {"startVideo", "videoFile", "Plays no video: starts the countdown, or ends the song.",
         [] {
             // The function takes no parameter, so the file a script names has no effect. The call
             // is still needed, as a script that held back the countdown for a video relies on it
             // to go on.
             PlayState::instance->startVideo("");
             return true;
         }},
    };
}

} // namespace vexillua
