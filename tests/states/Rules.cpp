/*
 * Checks rules of play as a table: each row names a fragment of the chart, a gameplay setting, a
 * function that plays the situation and the text it should return. For every row the test builds a
 * new Show with the files it needs, switches the setting on, starts the song and compares the
 * text. The functions work on the running PlayState::instance, so they need a started show. Rows
 * come in groups that differ in one thing, which shows that this thing made the difference.
 */
#include "backend/WeekData.hpp"
#include "engine/objects/FlxObject.hpp"
#include "objects/Band.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"
#include "states/Song.hpp"

#include <doctest/doctest.h>

using states::PlayState;

// What a song does with its chart and the player's settings, each beside what it does without.

namespace {
// A song whose singers, faces and voices are there.
class Show : public Song {
public:
    // The left and alt frames give the opponent two ways to sing the same lane. The week "second"
    // is locked until "first" is finished, which is what nextWeek asks about. The music is ten
    // seconds long, so it still plays when musicOfDeath listens after about two.
    explicit Show(const std::string& chart)
        : Song(chart, {{"assets/shared/characters/dad.json", R"({"image": "singer", "animations": [
                           {"anim": "singLEFT", "name": "left", "offsets": [0, 0]},
                           {"anim": "singLEFT-alt", "name": "alt", "offsets": [0, 0]}]})"},
                       {"assets/shared/characters/bf-dead.json", R"({"image": "singer", "scale": 1, "animations": [
                           {"anim": "firstDeath", "name": "left", "fps": 24, "offsets": [0, 0]},
                           {"anim": "deathConfirm", "name": "left", "offsets": [0, 0]}]})"},
                       {"assets/shared/weeks/first.json", R"({"songs": [["Test", "dad", [0, 0, 0]]]})"},
                       {"assets/shared/weeks/second.json", R"({"songs": [["Test", "dad", [0, 0, 0]]],
                           "startUnlocked": false, "weekBefore": "first"})"}}) {
        Band::atlas("singer", 10, {"left0000", "alt0000"});
        Band::picture("icons/icon-face", 300, 150);
        record(10);
        for (const char* folder : {"music", "sounds/zorvaGameover"})
            std::filesystem::create_directories(std::string("assets/shared/") + folder);
        SoundFolder::write("assets/shared/music/gameOver.ogg", 10 * platform::Mixer::rate);
        for (int i = 1; i <= 25; ++i)
            SoundFolder::write(fmt::format("assets/shared/sounds/zorvaGameover/zorvaGameover-{}.ogg", i),
                               platform::Mixer::rate);
    }
    // nextWeek switches this static flag on, and the next row must not start in story mode.
    ~Show() { PlayState::isStoryMode = false; }
};

std::string dies(Show& show) {
    PlayState::instance->set_health(0);
    show.pass(0.1);
    return PlayState::instance->isDead ? "dead" : "alive";
}

std::string faces(double health) {
    PlayState::instance->set_health(health);
    // Frame 0 is the calm face. No time passes between setting the health and looking, so the
    // setter itself has to change the icons.
    const auto face = [](const auto& icon) { return icon->animation->curAnim->curFrame == 0 ? "calm" : "losing"; };
    return fmt::format("{}, {}", face(PlayState::instance->iconP1), face(PlayState::instance->iconP2));
}

std::string opponentSings(Show& show) {
    while (PlayState::instance->startingSong) show.pass(0.1);
    // The note is at 500 ms. The loop may overshoot the start by up to 0.1 s, so this looks 0.6 to
    // 0.7 s into the song, soon after the note was sung.
    show.pass(0.6);
    return PlayState::instance->dad->getAnimationName();
}

std::string looksAt(Show&) {
    const auto state = PlayState::instance;
    const auto distance = [&](const Ref<objects::Character>& singer) {
        return std::abs(singer->getMidpoint()->x - state->camFollow->x);
    };
    // The camera is right on the girlfriend's middle but beside that of the other two, so for them
    // the nearer one counts.
    if (distance(state->gf) < 1) return "gf";
    return distance(state->boyfriend) < distance(state->dad) ? "boyfriend" : "dad";
}

std::string nextWeek(Show& show) {
    PlayState::isStoryMode = true;
    // With one song in the list, finishing it finishes the week.
    PlayState::storyPlaylist = {"Test"};
    PlayState::storyWeek = 0;
    backend::WeekData::reloadWeekFiles(true);
    PlayState::instance->finishSong();
    show.pass(2);
    return show.now<states::StoryMenuState>()->weekIsLocked("second") ? "locked" : "open";
}

// Once the opponent has had his say.
std::string musicOfDeath(Show& show, bool confirms) {
    // The answer isn't needed, but the call lets 0.1 s pass, enough for the death to begin.
    dies(show);
    show.pass(0.5);
    if (confirms) show.press({FlxKey::ENTER});
    show.pass(1.5);
    return FlxG::sound->music->get_playing() ? fmt::format("{:.1f}", *FlxG::sound->music->volume) : "silent";
}

struct Rule {
    // section is a piece of JSON that goes in front of sectionNotes and so has to end with a
    // comma. An empty setting leaves the settings alone.
    std::string rule, section, setting;
    std::function<std::string(Show&)> plays;
    std::string shows;
};

const Rule rules[] = {
    {"without practice mode", "", "", dies, "dead"},
    {"practice mode", "", "practice", dies, "alive"},
    {"losing", "", "", [](Show&) { return faces(0.3); }, "losing, calm"},
    {"nobody loses", "", "", [](Show&) { return faces(1); }, "calm, calm"},
    {"winning", "", "", [](Show&) { return faces(1.7); }, "calm, losing"},
    {"a section", "", "", opponentSings, "singLEFT"},
    {"a section with other animations", R"("altAnim": true,)", "", opponentSings, "singLEFT-alt"},
    {"the player's section", R"("mustHitSection": true,)", "", looksAt, "boyfriend"},
    {"the opponent's section", "", "", looksAt, "dad"},
    {"the girlfriend's section", R"("gfSection": true,)", "", looksAt, "gf"},
    {"a finished week", "", "", nextWeek, "open"},
    {"a practised week", "", "practice", nextWeek, "locked"},
    {"dead", "", "", [](Show& show) { return musicOfDeath(show, false); }, "1.0"},
    {"dead, and about to try again", "", "", [](Show& show) { return musicOfDeath(show, true); }, "silent"},
};
} // namespace

TEST_CASE("rules of a song") {
    for (const auto& [rule, section, setting, plays, shows] : rules) {
        CAPTURE(rule);
        // Doubled braces are plain ones for fmt, so {{{} is an opening brace followed by the row's
        // section.
        Show show(fmt::format(R"({{"song": "Test", "bpm": 120, "stage": "tank", "player2": "dad",
            "notes": [{{{} "sectionNotes": [[500, 0, 0]]}}]}})",
                              section));
        // Set once the show exists and before it starts, so that the state finds it when it is
        // created.
        if (!setting.empty()) backend::ClientPrefs::data->gameplaySettings.set(setting, true);
        show.start();
        CHECK(plays(show) == shows);
    }
}
