/*
 * Follows a player's death from the first pose to a new try or back to the menu. The fixture
 * starts a song, takes all health away and hands each test a game over that has just opened. From
 * there the tests let time pass and look at the pose, at whether PlayState::instance is still the
 * same song, and at the count of deaths.
 */
#include "substates/GameOverSubstate.hpp"

#include "objects/Band.hpp"
#include "objects/Character.hpp"
#include "states/Song.hpp"

#include <doctest/doctest.h>

using states::PlayState;
using substates::GameOverSubstate;

namespace {
// A song whose player has just died, with a figure for it.
class Death : public Song {
public:
    Death()
        : Song(R"({"song": "Test", "bpm": 100, "notes": []})",
               {{"assets/shared/characters/bf-dead.json", R"({"image": "dead", "scale": 1, "animations": [
                    {"anim": "firstDeath", "name": "fall", "fps": 24, "loop": false, "offsets": [0, 0]},
                    {"anim": "deathLoop", "name": "lie", "fps": 24, "loop": true, "offsets": [0, 0]},
                    {"anim": "deathConfirm", "name": "rise", "fps": 24, "loop": false, "offsets": [0, 0]}]})"}}) {
        // The fall has two frames, which at 24 a second last about 0.08 seconds. The 0.05 seconds
        // after the death are therefore enough for the game over to open but not for the fall to
        // end.
        Band::atlas("dead", 10, {"fall0000", "fall0001", "lie0000", "rise0000"});
        start();
        pass(0.5);
        PlayState::instance->set_health(0);
        pass(0.05);
    }
    // Needs an open game over; once the next try has begun, instance is empty.
    std::string pose() const { return GameOverSubstate::instance->boyfriend->getAnimationName(); }
};
} // namespace

TEST_CASE_FIXTURE(Death, "who died lies there until another try begins") {
    // Kept to tell the old song from the one that replaces it.
    const auto dead = PlayState::instance;
    CHECK(PlayState::deathCounter == 1);
    CHECK(pose() == "firstDeath");
    pass(0.5);
    CHECK(pose() == "deathLoop");
    press({FlxKey::ENTER});
    CHECK(pose() == "deathConfirm");
    pass(2);
    // The next try waits for the figure to rise and the screen to change: after 2 seconds the old
    // song is still there, after 4 it is gone.
    CHECK(PlayState::instance == dead);
    pass(2);
    CHECK(PlayState::instance != dead);
    CHECK_FALSE(PlayState::instance->isDead);
    CHECK_FALSE(GameOverSubstate::instance);
    CHECK(PlayState::deathCounter == 1);
}

TEST_CASE_FIXTURE(Death, "who gives up while the next try is about to begin stays in the menu") {
    press({FlxKey::ENTER});
    // By now the retry is under way but the new song is not there yet. ESCAPE has to call it off,
    // and the 3 seconds after it would bring the song up if it did not.
    pass(2.4);
    press({FlxKey::ESCAPE});
    pass(3);
    CHECK(screen() == "states.FreeplayState");
    CHECK(PlayState::deathCounter == 0);
}

TEST_CASE_FIXTURE(Death, "a dead figure from a texture atlas lies there as well") {
    files::write("assets/shared/characters/doll.json", R"({"image": "doll", "scale": 1, "animations": [
        {"anim": "firstDeath", "name": "fall", "fps": 24, "loop": false, "offsets": [0, 0]},
        {"anim": "deathLoop", "name": "fall", "fps": 24, "loop": true, "offsets": [0, 0]}]})");
    Band::doll("fall", 15);
    // The name is static and has to be set before the substate that uses it is made.
    GameOverSubstate::characterName = "doll";
    PlayState::instance->openSubState(make<GameOverSubstate>());
    pass(0.3);
    CHECK(pose() == "firstDeath");
    pass(0.5);
    CHECK(pose() == "deathLoop");
    CHECK(GameOverSubstate::instance->moveCamera);
    CHECK(FlxG::sound->music->get_playing());
}

TEST_CASE("a chart chooses its game over, blank names choose nothing") {
    // Two blanks and null both leave the default. " crash" is not blank, so it is taken as it
    // stands, with its leading space.
    PlayState::SONG = json::parse(R"({"gameOverChar": "  ", "gameOverSound": " crash", "gameOverEnd": null})")
                          .to<backend::ChartSong>();
    GameOverSubstate::resetVariables();
    CHECK(GameOverSubstate::characterName == "bf-dead");
    CHECK(GameOverSubstate::deathSoundName == " crash");
    CHECK(GameOverSubstate::endSoundName == "gameOverEnd");
}
