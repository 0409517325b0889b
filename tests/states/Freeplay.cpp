/*
 * Plays through the freeplay menu with weeks, a chart and sounds written for each case, and checks
 * the list, the difficulty, the dialogs, the start of a song and the player for listening. Keys go
 * in through the visitor, time is passed by hand so that fades and glides can finish, and the
 * state of the menu is read directly. The chosen song and the voices are static members of the
 * state, so they don't belong to one menu object.
 */
#include "states/FreeplayState.hpp"

#include "SoundFolder.hpp"
#include "Visitor.hpp"
#include "backend/Difficulty.hpp"
#include "backend/Highscore.hpp"
#include "backend/StageData.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Alphabet.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/MusicPlayer.hpp"
#include "states/LoadingState.hpp"
#include "states/SongMetadata.hpp"

using namespace states;
using backend::Difficulty;

namespace {
// Each file stands for one rule of the list. "locked" waits for a week that wasn't finished, and
// "hidden" is open but keeps out of freeplay. The icons and colors of the others are partly
// missing or out of range. Anna has a chart for the hard difficulty only, so the normal one is the
// case of a missing file.
const std::initializer_list<std::pair<const char*, const char*>> weeks = {
    {"assets/shared/weeks/weekList.txt", "locked\nusual\nother\nhidden"},
    {"assets/shared/weeks/locked.json", R"({"songs": [["Locked", "a"]], "weekBefore": "usual"})"},
    {"assets/shared/weeks/usual.json",
     R"({"songs": [["Anna", "a", [300, 0, -1]], ["Carl", null, [1]]], "startUnlocked": true})"},
    {"assets/shared/weeks/other.json",
     R"({"songs": [["Bert", ""]], "startUnlocked": true, "difficulties": "Normal, Extra"})"},
    {"assets/shared/weeks/hidden.json", R"({"songs": [["Hidden", "a"]], "startUnlocked": true, "hideFreeplay": true})"},
    {"assets/shared/data/anna/anna-hard.json",
     R"({"song": {"song": "Anna", "bpm": 100, "notes": [], "needsVoices": true, "stage": "room"}})"},
    {"assets/shared/stages/room.json", R"({"directory": "Cellar"})"},
};

// The voices are held by a static member and would outlive the test. They are destroyed here,
// before the base class takes down the game they play in.
class Listener : public Visitor {
public:
    Listener(std::initializer_list<std::pair<const char*, const char*>> contents = weeks)
        : Visitor(contents) {}
    ~Listener() { FreeplayState::destroyFreeplayVocals(); }
};
} // namespace

TEST_CASE("Freeplay lists the songs that are open") {
    Listener player;
    const auto menu = player.enter<FreeplayState>();
    std::string names;
    for (const auto& song : menu->songs) names += song->songName + " ";
    CHECK(names == "Anna Carl Bert ");
    // Parts of a color are kept within 0 to 255, so [300, 0, -1] becomes FF 00 00.
    CHECK(menu->songs[0]->color == int(0xFFFF0000));
    // A list with fewer than three parts isn't used at all, and the default color takes its place.
    CHECK(menu->songs[1]->color == int(0xFF9271FD));
    // Weeks are counted with the closed ones: "locked" is 0, "usual" is 1 and "other" is 2.
    CHECK(menu->songs[2]->week == 2);
    // Both a null and an empty icon fall back to this character.
    CHECK(menu->iconArray[1]->getCharacter() == "bf");
    CHECK(menu->iconArray[2]->getCharacter() == "bf");
}

TEST_CASE("Freeplay keeps the difficulty while songs offer it") {
    struct Step {
        const char *keys, *song, *difficulty;
    };
    // Each step goes on from the one before. HARD isn't offered by Bert, who starts at NORMAL.
    // Back from EXTRA, Anna returns to the HARD chosen there earlier. Carl offers HARD too and
    // keeps it, and RIGHT wraps round to EASY, which goes along to Anna. After HOME the difficulty
    // is still the NORMAL of Bert, so LEFT leads to EASY.
    const Step steps[] = {
        {"", "Anna", "< NORMAL >"},        {"RIGHT", "Anna", "< HARD >"}, {"UP", "Bert", "< NORMAL >"},
        {"RIGHT", "Bert", "< EXTRA >"},    {"DOWN", "Anna", "< HARD >"},  {"DOWN", "Carl", "< HARD >"},
        {"RIGHT", "Carl", "< EASY >"},     {"UP", "Anna", "< EASY >"},    {"END", "Bert", "< NORMAL >"},
        {"HOME LEFT", "Anna", "< EASY >"},
    };
    Listener player;
    const auto menu = player.enter<FreeplayState>();
    for (const Step& step : steps) {
        player.type(step.keys);
        CAPTURE(step.keys);
        CHECK(menu->songs[size_t(menu->curSelected)]->songName == step.song);
        CHECK(*menu->diffText->text == step.difficulty);
    }
}

TEST_CASE("Held keys and the wheel scroll through freeplay") {
    std::string songs;
    for (int i = 0; i < 20; ++i) songs += R"(["Song", "a"],)";
    // JSON allows no comma after the last element.
    songs.pop_back();
    const std::string week = R"({"startUnlocked": true, "songs": [)" + songs + "]}";
    Listener player({{"assets/shared/weeks/weekList.txt", "many"}, {"assets/shared/weeks/many.json", week.c_str()}});
    const auto menu = player.enter<FreeplayState>();
    const auto hold = [&](int code, double seconds) {
        player.key(code);
        player.pass(seconds);
        player.key(code, false);
        // The key is up during this pause, so the next hold begins with a press of its own.
        player.pass(0.1);
        return FreeplayState::curSelected;
    };
    // That makes 1 + 5 = 6: the repeating starts about half a second after the press.
    CHECK(hold(FlxKey::DOWN, 0.95) == 6); // one by the press, then one each tenth of a second
    // With SHIFT a press moves by three songs. A hold of 0.1 seconds is too short to repeat, so
    // these go from 6 to 3 to 0, and then to the last song rather than to three before the end.
    player.key(FlxKey::SHIFT);
    CHECK(hold(FlxKey::UP, 0.1) == 3);
    CHECK(hold(FlxKey::UP, 0.1) == 0);
    CHECK(hold(FlxKey::UP, 0.1) == 19); // beyond an end lies the other one
    // SHIFT is let go before the wheel turns, which then moves by one song for each unit: 19 - 2 =
    // 17.
    player.key(FlxKey::SHIFT, false);
    FlxG::game->take({.kind = platform::InputEvent::Kind::Wheel, .y = 2});
    player.pass(1);
    CHECK(FreeplayState::curSelected == 17);

    // Only rows near the chosen one are drawn. After 17 there are just 18 and 19, which leaves
    // four rows above it.
    int shown = 0;
    for (const auto& row : menu->grpSongs->items) shown += row->visible;
    CHECK(shown == 7);
    // The row glides to its place, so it is compared with a tolerance after a second of rest.
    CHECK(menu->grpSongs->items[17]->y == doctest::Approx(320).epsilon(0.001));
}

TEST_CASE("The list of songs makes room for the words of a dialog") {
    Listener player;
    const auto menu = player.enter<FreeplayState>();
    // R and CONTROL each open a dialog, and ESCAPE closes it. Names and icons have to vanish and
    // come back together.
    for (const auto& [key, visible] : {std::pair("R", false), {"ESCAPE", true}, {"CONTROL", false}, {"ESCAPE", true}}) {
        player.type(key);
        player.pass(0.1);
        CHECK(menu->grpSongs->items[0]->visible == visible);
        CHECK(menu->iconArray[0]->visible == visible);
    }
}

TEST_CASE("A song starts from freeplay, or says why it can't") {
    Listener player;
    const auto menu = player.enter<FreeplayState>();
    // The score is for difficulty 2, the hard one. The menu starts at the normal one, for which
    // there is no chart, so the first ENTER fails.
    backend::Highscore::saveScore("Anna", 1234, 2, 0.953);
    player.type("ENTER");
    CHECK(menu->missingText->visible);
    CHECK(*menu->missingText->text == "ERROR WHILE LOADING CHART:\nMissing file: anna/anna.json");
    // Another difficulty takes the message away, and selects the one that has both the chart and
    // the score.
    player.type("RIGHT");
    CHECK(!menu->missingText->visible);
    // Gives the shown score time to reach its value.
    player.pass(1);
    CHECK(*menu->scoreText->text == "PERSONAL BEST: 1234 (95.30%)");

    // If more than one acted, a song would start or two dialogs would open. Still being in
    // freeplay, with one ESCAPE enough to go on, shows that a dialog won.
    player.press({FlxKey::ENTER, FlxKey::R, FlxKey::CONTROL}); // one of them acts
    player.pass(1);
    CHECK(player.screen() == "states.FreeplayState");
    player.press({FlxKey::ESCAPE});
    player.pass(0.2);

    // The stage of the chart names the folder "Cellar", which becomes the level in lower case as
    // soon as the song is chosen.
    player.type("ENTER");
    CHECK(*backend::Paths::currentLevel == "cellar"); // where the assets of its stage are
    CHECK(PlayState::storyDifficulty == 2);
    player.pass(1);
    CHECK(player.screen() == "states.PlayState");
    LoadingState::getNextState({}); // that holds for one song
    CHECK(*backend::Paths::currentLevel == "shared");
}

TEST_CASE("Songs can be listened to") {
    Listener player;
    std::filesystem::create_directories("assets/songs/anna");
    // A length is given in samples, so the music lasts four seconds and the voices two. The
    // difference is what the later steps rely on.
    SoundFolder::write("assets/songs/anna/Inst.ogg", platform::Mixer::rate * 4);
    SoundFolder::write("assets/songs/anna/Voices.ogg", platform::Mixer::rate * 2);
    const auto menu = player.enter<FreeplayState>();
    const auto music = [] { return FlxG::sound->music; };
    const auto voices = [] { return FreeplayState::vocals; };

    player.type("SPACE"); // there is no chart for this difficulty
    CHECK(menu->missingText->visible);
    CHECK(!menu->player->playingMusic);

    player.type("RIGHT SPACE");
    player.pass(1);
    CHECK(music()->get_time() == doctest::Approx(1000).epsilon(0.1));
    // Times are in milliseconds, and the two sounds may drift apart by less than 5 of them.
    CHECK(std::abs(music()->get_time() - voices()->get_time()) < 5);
    player.type("ENTER DOWN"); // neither starts nor chooses
    CHECK(FreeplayState::curSelected == 0);
    CHECK(player.screen() == "states.FreeplayState");
    // While music plays, DOWN lowers its speed by 0.05 instead of choosing the next song.
    CHECK(menu->player->playbackRate == 0.95);

    // R starts over, and LEFT would jump back beyond the start. The time stops at the beginning,
    // and the music goes on playing.
    player.type("R LEFT"); // from the beginning, and not before it
    CHECK(music()->get_time() < 100);
    CHECK(music()->get_playing());
    // Two jumps and half a second lead past the end of the voices at two seconds. Two seconds
    // later the music has passed its own end at four and begun again, and the voices must be with
    // it.
    player.type("RIGHT RIGHT"); // the voices end, rest, and come back with the music
    player.pass(0.5);
    CHECK(music()->get_time() > 2000);
    CHECK(!voices()->get_playing());
    player.pass(2);
    CHECK(music()->get_time() < 2000);
    CHECK(std::abs(music()->get_time() - voices()->get_time()) < 5);

    player.type("SPACE");
    CHECK(music()->paused);
    // The first ESCAPE only ends the listening and lets go of the voices. The menu stays.
    player.type("ESCAPE");
    CHECK(!menu->player->playingMusic);
    CHECK(!voices());
    CHECK(player.screen() == "states.FreeplayState");
}

TEST_CASE("Freeplay without songs leads back") {
    Listener player({{"assets/shared/weeks/weekList.txt", ""}});
    const auto menu = player.enter<FreeplayState>();
    // Each of these keys would act on the chosen song, and here there is none to look up. The menu
    // must neither leave nor fail.
    player.type("DOWN RIGHT SPACE ENTER R CONTROL HOME");
    player.pass(1);
    CHECK(player.screen() == "states.FreeplayState");
    player.type("ESCAPE");
    player.pass(1);
    CHECK(player.screen() == "states.MainMenuState");
}
