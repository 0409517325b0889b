/*
 * Runs the stages through their events, opening scenes and endings without their pictures and
 * sounds. A StageSong puts a chart on the named stage and chooses story mode, then the tests start
 * it, let time pass and look at the state. The main concern is that a scene gives everything back:
 * the countdown runs, the HUD is visible and the singers are opaque.
 */
#include "Song.hpp"
#include "backend/BaseStage.hpp"
#include "cutscenes/DialogueBox.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "states/stages/Mall.hpp"

#include <fmt/format.h>

using states::PlayState;

namespace {
// A song on one of the game's stages, none of whose pictures and sounds are there.
class StageSong : public Song {
public:
    // The only note is at 90 s, well after the longest scene, which takes 35.5 s. The story flag
    // is static, so it is set either way and nothing is left from the song before.
    StageSong(const std::string& song, const std::string& stage, bool story = false)
        : Song(fmt::format(
              R"({{"song": "{}", "stage": "{}", "bpm": 120, "notes": [{{"sectionNotes": [[90000, 0, 0]]}}]}})", song,
              stage)) {
        PlayState::isStoryMode = story;
    }
};
} // namespace

TEST_CASE("Stages stand events that their song doesn't have, in any quality") {
    for (const std::string stage :
         {"stage", "spooky", "philly", "limo", "mall", "mallEvil", "school", "schoolEvil", "tank"})
        for (const bool low : {false, true}) {
            CAPTURE(stage);
            CAPTURE(low);
            StageSong song("Test", stage);
            backend::ClientPrefs::data->lowQuality = low;
            const auto state = song.start();
            // They fire on every stage, before any time has passed, so most of them meet a stage
            // that has no such thing.
            for (const char* event : {"Hey!", "BG Freaks Expression", "Trigger BG Ghouls", "Philly Glow",
                                      "Kill Henchmen", "Dadbattle Spotlight"})
                state->triggerEvent(event, "1", "");
            // The count-in takes 2.5 s at 120 bpm, so the stage also runs for 1.5 s of the song.
            song.pass(4);
            CHECK(song.screen() == "states.PlayState");
            CHECK(state->stages.size() == 1);
            CHECK(state->startedCountdown);
        }
}

TEST_CASE("Scenes end in the song, with everybody on the stage") {
    const struct {
        const char *song, *stage;
        // When the scene should be over. The test looks 0.1 s before and 0.1 s after: for 2.1 the
        // countdown must not have begun at 2.0, but the scene must be over at 2.2. With 0 there is
        // no wait.
        double seconds;
        const char* dialogue;
    } cases[] = {
        {"Senpai", "school", 2.1, nullptr},
        {"Senpai", "school", 2.1, ":dad:Hi"},
        {"Roses", "school", 2.1, ":dad:Hi"},
        {"Thorns", "schoolEvil", 0, nullptr},
        {"Thorns", "schoolEvil", 4.4, ":dad:Hi"},
        {"Winter Horrorland", "mallEvil", 3.3, nullptr},
        {"Ugh", "tank", 12, nullptr},
        {"Guns", "tank", 11.5, nullptr},
        {"Stress", "tank", 35.5, nullptr},
        {"Another", "tank", 0, nullptr},
    };
    for (const auto& [name, stage, seconds, dialogue] : cases) {
        CAPTURE(std::string(name));
        CAPTURE(dialogue);
        StageSong song(name, stage, true);
        const std::string key = backend::Paths::formatToSongPath(name);
        if (dialogue) files::write(fmt::format("assets/shared/data/{0}/{0}Dialogue.txt", key), dialogue);
        const auto state = song.start();
        FlxG::get_camera()->fade(int(0xFF000000), 60); // a script's, which no scene may wait for
        if (seconds > 0) {
            song.pass(seconds - 0.1);
            CHECK_FALSE(state->startedCountdown);
            song.pass(0.2);
        }
        if (dialogue) {
            CHECK(state->dialogueCount == 1);
            // One line of dialogue takes two presses to get through, and the box then needs time
            // to close before the countdown.
            for (int i = 0; i < 2; ++i) song.press({FlxKey::ENTER});
            song.pass(1.6);
        }
        CHECK(state->startedCountdown);
        CHECK_FALSE(state->inCutscene);
        CHECK(state->camHUD->visible);
        for (const auto& group : {state->boyfriendGroup, state->dadGroup, state->gfGroup}) CHECK(group->alpha == 1);
    }
}

TEST_CASE("Only the week's way to its dark end goes through the dark") {
    for (const char* next : {"", "Eggnog", "Winter Horrorland"}) {
        CAPTURE(std::string(next));
        StageSong song("Test", "mall", true);
        PlayState::storyPlaylist = {"Test"};
        if (*next) PlayState::storyPlaylist.push(next);
        const auto state = song.start();
        song.pass(0.1);
        // Called directly, without playing the song to its end.
        state->endCallback();
        const bool dark = std::string(next) == "Winter Horrorland";
        // On the way to Winter Horrorland the HUD goes away and the end waits. In the other two
        // cases the song ends at once. After 1.6 s it has ended in all three.
        CHECK(state->camHUD->visible != dark);
        CHECK(state->endingSong != dark);
        song.pass(1.6);
        CHECK(state->endingSong);
    }
}

TEST_CASE("The crowd cheers for everybody but the player") {
    StageSong song("Test", "mall");
    const auto state = song.start();
    const auto crowd = state->stages[0].as<states::stages::Mall>()->bottomBoppers;
    for (const auto& [who, cheers] :
         {std::pair("BF ", false), {"Boyfriend", false}, {"0", false}, {"gf", true}, {"", true}}) {
        // Without this, the 2 left by a name that cheers would count for the next one.
        crowd->heyTimer = 0;
        state->triggerEvent("Hey!", who, "2");
        // Names of the player are recognised in any case and with a space behind them, and "0"
        // means him as well. An empty name includes the crowd.
        CHECK(crowd->heyTimer == (cheers ? 2 : 0));
    }
    // The last name left the timer at 2 s. It has to stop at exactly 0 and not run on below it.
    song.pass(2.1);
    CHECK(crowd->heyTimer == 0);
}
