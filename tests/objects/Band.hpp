/*
 * Starts a 1280 by 720 game with an empty song and a hit window of 100, and gives tests the means
 * to write pictures, atlases and skins below the game's image folder. A test writes its files
 * first and makes the objects that load them afterwards. The song, the hit window and the loaded
 * assets are static and outlive a single object, so the constructor sets the first two afresh, and
 * the destructor drops the assets before it ends the game.
 */
#pragma once

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Content.hpp"
#include "engine/screens/FlxGame.hpp"
#include "objects/Note.hpp"
#include "platform/Picture.hpp"
#include "states/PlayState.hpp"

#include <fmt/format.h>

// A game folder with these files, where a song is about to be played.
class Band : public Content {
public:
    Band(std::initializer_list<std::pair<const char*, const char*>> contents = {})
        : Content(contents) {
        // Members are initialized before this body runs, so game exists already; song and hit
        // window are in place before start().
        states::PlayState::SONG = backend::ChartSong(new Record);
        backend::Conductor::safeZoneOffset = 100;
        game->start();
    }
    ~Band() {
        // Emptying the list of assets in use comes first, so that clearUnusedMemory() no longer
        // finds them there.
        backend::Paths::localTrackedAssets = {};
        backend::Paths::clearUnusedMemory();
        game->end();
    }

    // A white picture below the game's images.
    static void picture(const std::string& name, int width, int height) {
        const std::string file = "assets/shared/images/" + name + ".png";
        std::filesystem::create_directories(std::filesystem::path(file).parent_path());
        platform::Picture(width, height, 0xFFFFFFFF).savePng(file);
    }
    // An atlas of white frames, side by side.
    static void atlas(const std::string& name, int side, const std::vector<std::string>& frames) {
        std::string text = "<TextureAtlas>\n";
        // Frame i begins at i * side, and the final x is the sheet's width: three frames of side
        // 10 start at 0, 10 and 20 in a picture of 30 by 10.
        int x = 0;
        for (const std::string& frame : frames) {
            text += fmt::format("<SubTexture name=\"{}\" x=\"{}\" y=\"0\" width=\"{}\" height=\"{}\"/>\n", frame, x,
                                side, side);
            x += side;
        }
        files::write("assets/shared/images/" + name + ".xml", text + "</TextureAtlas>");
        picture(name, x, side);
    }
    // A texture atlas called "doll" with one symbol, which shows a square for so many frames.
    static void doll(const std::string& symbol, int frames) {
        // The length goes into DU of a single entry, so three frames are one entry with DU 3.
        const std::string folder = "assets/shared/images/doll/";
        files::write(folder + "Animation.json",
                     R"({"AN": {"SN": "stage", "TL": {"L": []}}, "MD": {"FRT": 24}, "SD": {"S": [{"SN": ")" + symbol +
                         R"(", "TL": {"L": [{"FR": [{"I": 0, "DU": )" + std::to_string(frames) +
                         R"(, "E": [{"ASI": {"N": "part"}}]}]}]}}]}})");
        files::write(folder + "spritemap1.json", R"({"ATLAS": {"SPRITES": [
            {"SPRITE": {"name": "part", "x": 0, "y": 0, "w": 10, "h": 10, "rotated": false}}]}})");
        picture("doll/spritemap1", 10, 10);
    }
    // Only the left and up receptors get press and confirm frames here, so a test that lights one
    // up needs one of these.
    static void noteSkin(const std::string& name = "noteSkins/NOTE_assets", int side = 100) {
        atlas(name, side, {"purple0000",       "purple hold piece0000", "purple hold end0000",
                           "blue0000",         "blue hold piece0000",   "blue hold end0000",
                           "green0000",        "green hold piece0000",  "green hold end0000",
                           "red0000",          "red hold piece0000",    "red hold end0000",
                           "arrowLEFT0000",    "arrowDOWN0000",         "arrowUP0000",
                           "arrowRIGHT0000",   "left press0000",        "left confirm0000",
                           "left confirm0001", "up press0000",          "up confirm0000"});
    }

    Ref<FlxGame> game = make<FlxGame>(1280, 720, &classOf<FlxState>());
};
