/*
 * Plays one short song under different settings and checks that each setting shows in the play
 * state. Performance holds the song and the key presses; a row of the effects table names a
 * setting, a new value, a function that reads the outcome, and the readings expected before and
 * after. The rows are first read one after another from a single song with the usual settings,
 * then each from a song of its own after its setting was saved and loaded. Some readers trigger
 * events or end the song, so the order of the rows matters. The last test compares the table with
 * the fields of SaveVariables.
 */
#include "Main.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Rating.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Band.hpp"
#include "objects/Bar.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "states/Song.hpp"
#include "states/stages/Philly.hpp"
#include "substates/PauseSubState.hpp"

#include <set>

using backend::ClientPrefs;
using states::PlayState;

namespace {
// Misses a hold, taps where there is no note, then hits three notes: 100 ms late, 80 and 38 ms early.
class Performance : public Song {
public:
    // The note at 60000 is far beyond the last press, so it still waits in unspawnNotes when a row
    // asks for its time or antialiasing. The event at 50000 doesn't come up either, but it makes
    // the stage prepare the glow that other rows look at.
    Performance()
        : Song(R"({"song": "Test", "bpm": 240, "stage": "philly", "events": [[50000, [["Philly Glow", "", ""]]]],
                   "notes": [{"mustHitSection": true, "sectionNotes": [
                       [200, 3, 300], [1200, 0, 0], [1400, 1, 0], [1380, 2, 0], [60000, 0, 0]]}]})") {
        record(3);
        for (const char* skin : {"noteSkins/NOTE_assets", "noteSkins/NOTE_assets-chip"}) Band::noteSkin(skin);
        Band::picture("picture", 4, 4);
        files::write("assets/shared/shaders/wave.frag", "void main() {}");
        std::filesystem::create_directories("assets/shared/sounds");
        SoundFolder::write("assets/shared/sounds/hitsound.ogg", platform::Mixer::rate);
        Main::fpsVar = make<debug::FPSCounter>();
    }

    // The setting as the game finds it the next time that it starts.
    void restartWith(const std::string& setting, const Value& value) {
        // Sets the member by its name as text, since the table knows settings by name alone.
        Value(ClientPrefs::data).set(setting, value);
        // The value must be stored before the data is replaced by a fresh object. A setting that
        // saving or loading leaves out comes back with its default, and its row fails.
        ClientPrefs::saveSettings();
        ClientPrefs::data = new backend::SaveVariables;
        ClientPrefs::loadPrefs();
    }
    // Settings must be in place before this call, as many are read while the state is built. It
    // returns shortly after 1342 ms into the song, which is why the time text is expected to say
    // 0:01.
    PlayState& play() {
        const auto state = start();
        while (state->startingSong) pass(0.01);
        pressAt(900, FlxKey::S);
        pressAt(1300, FlxKey::A);
        pressAt(1320, FlxKey::S);
        pressAt(1342, FlxKey::W);
        return *state;
    }

private:
    // Runs whole frames until the music has reached the time, so a press can come up to a frame,
    // about 17 ms, later than asked.
    void pressAt(double time, int code) {
        while (FlxG::sound->music->get_time() < time) pass(1 / 60.0);
        for (const bool down : {true, false}) key(code, down);
    }
};

// Joins the counts from the tightest rating to the loosest. Usually 38 ms falls in the first
// window, 80 in the second and 100 in the third: "1 1 1 0 ". A ratingOffset of 30 makes the early
// hits 68 and 110 ms and the late one 70, so "0 2 1 0 ". With 3 safeFrames, 50 ms, just the hit at
// 38 remains.
Value hits(PlayState& state) {
    std::string counts;
    for (const auto& rating : state.ratingsData) counts += std::to_string(rating->hits) + " ";
    return counts;
}

const auto receptor = [](PlayState& state) { return state.playerStrums->items[0]; };
const auto splash = [](PlayState& state) { return state.grpNoteSplashes->members[0].as<objects::NoteSplash>(); };
const auto philly = [](PlayState& state) { return state.stages[0].as<states::stages::Philly>(); };

struct Effect {
    std::string setting;
    Value value;
    // A plain function pointer, so a reader can't capture anything and works from the state and
    // globals. It may also change the state, which later rows of the shared song then see.
    Value (*look)(PlayState&);
    // Compared as text, so a whole number here matches a double that prints alike.
    Value before, after;
};

// What each setting changes for somebody who plays.
const Effect effects[] = {
    {"downScroll", true, [](PlayState& state) -> Value { return *receptor(state)->y; }, 50, 570},
    {"middleScroll", true, [](PlayState& state) -> Value { return receptor(state)->x < 640; }, false, true},
    {"opponentStrums", false, [](PlayState& state) -> Value { return *state.opponentStrums->items[0]->alpha; }, 1, 0},
    {"ghostTapping", false, [](PlayState& state) -> Value { return state.songMisses; }, 1, 2},
    {"guitarHeroSustains", false, [](PlayState& state) -> Value { return state.songMisses > 1; }, false, true},
    {"ratingOffset", 30, hits, "1 1 1 0 ", "0 2 1 0 "},
    {"sickWindow", 15, hits, "1 1 1 0 ", "0 2 1 0 "},
    {"goodWindow", 50, hits, "1 1 1 0 ", "1 0 2 0 "},
    {"badWindow", 95, hits, "1 1 1 0 ", "1 1 0 1 "},
    {"safeFrames", 3, hits, "1 1 1 0 ", "1 0 0 0 "},
    {"hitsoundVolume", 0.5,
     [](PlayState&) -> Value {
         // The list can have empty places. Three notes are hit, and neither the tap beside a note
         // nor the missed hold ticks, so 3 is expected; at the usual volume no sound is at 0.5.
         int ticks = 0;
         for (const auto& sound : FlxG::sound->list->members) ticks += sound && sound.as<FlxSound>()->volume == 0.5;
         return ticks;
     },
     0, 3},
    {"autoPause", false, [](PlayState&) -> Value { return FlxG::autoPause; }, true, false},

    {"lowQuality", true,
     [](PlayState& state) -> Value {
         state.triggerEvent("Philly Glow", "2", "");
         return philly(state)->phillyGlowParticles->get_length() > 0;
     },
     true, false},
    {"antialiasing", false, [](PlayState& state) -> Value { return state.unspawnNotes[0]->antialiasing; }, true, false},
    {"shaders", false, [](PlayState& state) -> Value { return state.initLuaShader("wave"); }, true, false},
    {"cacheOnGPU", true,
     [](PlayState&) -> Value { return backend::Paths::image("picture")->bitmap->get_image().isNull(); }, false, true},
    {"framerate", 120, [](PlayState&) -> Value { return FlxG::drawFramerate; }, 60, 120},

    {"noteSkin", "Chip", [](PlayState& state) -> Value { return *receptor(state)->texture; }, "noteSkins/NOTE_assets",
     "noteSkins/NOTE_assets-chip"},
    {"splashSkin", "Electric", [](PlayState& state) -> Value { return splash(state)->_textureLoaded; },
     "noteSplashes/noteSplashes", "noteSplashes/noteSplashes-electric"},
    {"splashAlpha", 0.3, [](PlayState& state) -> Value { return *splash(state)->alpha; }, 0.6, 0.3},
    {"hideHud", true, [](PlayState& state) -> Value { return state.scoreTxt->visible; }, true, false},
    {"timeBarType", "Song Name", [](PlayState& state) -> Value { return *state.timeTxt->text; }, "0:01", "Test"},
    {"timeBarType", "Disabled", [](PlayState& state) -> Value { return state.timeBar->visible; }, true, false},
    {"flashing", false, [](PlayState& state) -> Value { return philly(state)->phillyGlowGradient->intendedAlpha; }, 1,
     0.7},
    {"camZooms", false,
     [](PlayState& state) -> Value {
         // Taken before the event, because the zoom may not be at rest after the song so far.
         const double before = state.camHUD->zoom;
         state.triggerEvent("Add Camera Zoom", "", "0.2");
         return state.camHUD->zoom > before;
     },
     true, false},
    {"scoreZoom", false, [](PlayState& state) -> Value { return state.scoreTxt->scale->x > 1; }, true, false},
    {"healthBarAlpha", 0.5, [](PlayState& state) -> Value { return *state.healthBar->alpha; }, 1, 0.5},
    {"showFPS", false, [](PlayState&) -> Value { return Main::fpsVar->visible; }, true, false},
    {"discordRPC", true, [](PlayState&) -> Value { return backend::DiscordClient::isInitialized; }, false, true},
    {"comboStacking", false, [](PlayState& state) -> Value { return state.comboGroup->get_length(); }, 12, 4},

    {"noteOffset", 40, [](PlayState& state) -> Value { return state.unspawnNotes[0]->strumTime; }, 60000, 60040},
    {"comboOffset", List<int>{400, 0, 0, 0},
     [](PlayState& state) -> Value { return state.comboGroup->members[0]->x > 640; }, false, true},
    {"arrowRGB", List<List<int>>{{1, 2, 3}, {1, 2, 3}, {1, 2, 3}, {1, 2, 3}},
     [](PlayState&) -> Value { return *objects::Note::globalRgbShaders[0]->r; }, int(0xFFC24B99), 1},

    // These two end the song.
    {"pauseMusic", "Breakfast",
     [](PlayState& state) -> Value {
         state.openPauseMenu();
         // The menu opens during the next step, not within openPauseMenu, so subState can't be
         // read before it.
         FlxG::game->step(0);
         return (*state.subState).as<substates::PauseSubState>()->getPauseSong();
     },
     "tea-time", "breakfast"},
    {"noReset", true,
     [](PlayState& state) -> Value {
         // In the shared song the row above leaves its pause menu open, and R has to reach the
         // play state. In a song of its own there is nothing to close.
         if (state.subState) state.closeSubState();
         FlxG::game->take({.kind = platform::InputEvent::Kind::KeyDown, .code = FlxKey::R});
         FlxG::game->step(0);
         return state.isDead;
     },
     true, false},
};
} // namespace

TEST_CASE("Every setting changes what it says, also after a restart") {
    {
        // One song for all rows. Its block ends before the next loop, so this game is gone when
        // others are made.
        Performance usual;
        auto& state = usual.play();
        for (const Effect& effect : effects) {
            CAPTURE(effect.setting);
            CHECK(effect.look(state).toString() == effect.before.toString());
        }
    }
    for (const Effect& effect : effects) {
        CAPTURE(effect.setting);
        // A new game for each row, so that no setting or triggered event of one row can touch
        // another.
        Performance changed;
        changed.restartWith(effect.setting, effect.value);
        CHECK(effect.look(changed.play()).toString() == effect.after.toString());
    }
}

TEST_CASE("No setting is without an effect") {
    const std::set<std::string_view> elsewhere = {
        "arrowRGBPixel",    // as `arrowRGB`, in songs of pixels
        "checkForUpdates",  // asked on the title screen
        "gameplaySettings", // the rules of a song
    };
    // Walks the registered fields, so a newly added setting fails here until it has a row above or
    // a place among the exceptions.
    for (const Member& field : classOf<backend::SaveVariables>().fields()) {
        CAPTURE(std::string(field.name));
        CHECK((elsewhere.contains(field.name) || std::ranges::count(effects, field.name, &Effect::setting)));
    }
}
