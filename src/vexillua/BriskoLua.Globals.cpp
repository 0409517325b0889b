/*
 * Gives a script its global variables by building one table of names and values and passing each
 * pair to set. The values come from the play state, the chart, the conductor, the week and
 * difficulty lists and the player's preferences. They are snapshots, so a later change has to be
 * set again before the script sees it. construct calls this before it loads the code, which can
 * therefore read them from its first line.
 */
#include "vexillua/BriskoLua.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Difficulty.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "backend/WeekData.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSplash.hpp"
#include "states/MainMenuState.hpp"
#include "states/PlayState.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using backend::Conductor, backend::Difficulty, backend::Paths, backend::WeekData, states::PlayState;

namespace {
// An index outside the list gives null instead of reading past its end: with three entries, 2
// gives the last one, while 3 and -1 give null.
Value entry(const List<std::string>& list, int index) {
    return index >= 0 && size_t(index) < list.size() ? Value(list[index]) : Value();
}

// An empty text becomes null, because Lua takes an empty string for true in a condition.
Value textOrNull(const std::string& text) { return text.empty() ? Value() : Value(text); }
} // namespace

// What a script finds at its start. The play state renews many of them as the song goes on.
void BriskoLua::setGlobals(const std::string& file) {
    // Needs a play state. construct has made sure of one before it comes here.
    const PlayState& song = *PlayState::instance;
    const auto& chart = PlayState::SONG;
    // Without a chart each field is null. The chart's own names go in here, and some differ from
    // those the script sees: "speed" becomes scrollSpeed and "player2" becomes dadName.
    const auto field = [&](const char* name) { return chart ? chart.data->get(name) : Value(); };
    const backend::SaveVariables& prefs = *backend::ClientPrefs::data;
    // Null when the difficulty isn't in the list, and then both difficultyName and difficultyPath
    // are null.
    const Value difficulty = entry(Difficulty::list, PlayState::storyDifficulty);
    // bpm is what the chart states, while curBpm is what the conductor has at this moment.
    // songLength is 0 as long as there is no music. Values that belong to the running song, such
    // as score, curBeat and cameraX, start at zero. The script may change luaDebugMode and
    // luaDeprecatedWarnings, which luaTrace reads back from it to decide what to show.
    const std::pair<const char*, Value> globals[] = {
        {"Function_StopLua", LuaUtils::Function_StopLua},
        {"Function_StopHScript", LuaUtils::Function_StopHScript},
        {"Function_StopAll", LuaUtils::Function_StopAll},
        {"Function_Stop", LuaUtils::Function_Stop},
        {"Function_Continue", LuaUtils::Function_Continue},
        {"luaDebugMode", false},
        {"luaDeprecatedWarnings", true},
        {"inChartEditor", false},

        {"curBpm", *Conductor::bpm},
        {"bpm", field("bpm")},
        {"scrollSpeed", field("speed")},
        {"crochet", Conductor::crochet},
        {"stepCrochet", Conductor::stepCrochet},
        {"songLength", FlxG::sound->music ? FlxG::sound->music->get_length() : 0.0},
        {"songName", field("song")},
        {"songPath", Paths::formatToSongPath(chart.song())},
        {"startedCountdown", false},
        {"curStage", field("stage")},
        {"isStoryMode", PlayState::isStoryMode},
        {"difficulty", PlayState::storyDifficulty},
        {"difficultyName", difficulty},
        {"difficultyPath", difficulty.isNull() ? Value() : Value(Paths::formatToSongPath(difficulty.toString()))},
        {"weekRaw", PlayState::storyWeek},
        {"week", entry(WeekData::weeksList, PlayState::storyWeek)},
        {"seenCutscene", PlayState::seenCutscene},
        {"hasVocals", field("needsVoices")},

        {"cameraX", 0},
        {"cameraY", 0},
        {"screenWidth", *FlxG::width},
        {"screenHeight", *FlxG::height},

        {"curSection", 0},
        {"curBeat", 0},
        {"curStep", 0},
        {"curDecBeat", 0},
        {"curDecStep", 0},
        {"score", 0},
        {"misses", 0},
        {"hits", 0},
        {"combo", 0},
        {"rating", 0},
        {"ratingName", ""},
        {"ratingFC", ""},
        {"version", std::string(trim(states::MainMenuState::vexilEngineVersion))},
        {"inGameOver", false},
        {"mustHitSection", false},
        {"altAnim", false},
        {"gfSection", false},

        {"healthGainMult", song.healthGain},
        {"healthLossMult", song.healthLoss},
        {"playbackRate", *song.playbackRate},
        {"guitarHeroSustains", song.guitarHeroSustains},
        {"instakillOnMiss", song.instakillOnMiss},
        {"botPlay", song.cpuControlled},
        {"practice", song.practiceMode},

        {"defaultBoyfriendX", song.BF_X},
        {"defaultBoyfriendY", song.BF_Y},
        {"defaultOpponentX", song.DAD_X},
        {"defaultOpponentY", song.DAD_Y},
        {"defaultGirlfriendX", song.GF_X},
        {"defaultGirlfriendY", song.GF_Y},
        {"boyfriendName", field("player1")},
        {"dadName", field("player2")},
        {"gfName", field("gfVersion")},

        {"downscroll", prefs.downScroll},
        {"middlescroll", prefs.middleScroll},
        {"framerate", prefs.framerate},
        {"ghostTapping", prefs.ghostTapping},
        {"hideHud", prefs.hideHud},
        {"timeBarType", prefs.timeBarType},
        {"scoreZoom", prefs.scoreZoom},
        {"cameraZoomOnBeat", prefs.camZooms},
        {"flashingLights", prefs.flashing},
        {"noteOffset", prefs.noteOffset},
        {"healthBarAlpha", prefs.healthBarAlpha},
        {"noResetButton", prefs.noReset},
        {"lowQuality", prefs.lowQuality},
        {"shadersEnabled", prefs.shaders},

        {"scriptName", file},
        {"currentModDirectory", textOrNull(backend::Mods::currentModDirectory)},
        {"noteSkin", prefs.noteSkin},
        {"noteSkinPostfix", objects::Note::getNoteSkinPostfix()},
        {"splashSkin", prefs.splashSkin},
        {"splashSkinPostfix", objects::NoteSplash::getSplashSkinPostfix()},
        {"splashAlpha", prefs.splashAlpha},
        {"buildTarget", LuaUtils::getBuildTarget()},
    };
    // A value that the state refuses brings a complaint from set, and the rest still follow.
    for (const auto& [name, value] : globals) set(name, value);
    // Makes sixteen names, from defaultPlayerStrumX0 to defaultOpponentStrumY3. The inner brackets
    // are needed: the axis and the number have to become a std::string first, since two bare
    // character pointers can't be added.
    for (int lane = 0; lane < 4; ++lane)
        for (const char* side : {"defaultPlayerStrum", "defaultOpponentStrum"})
            for (const char* axis : {"X", "Y"}) set(side + (axis + std::to_string(lane)), 0);
}

} // namespace vexillua
