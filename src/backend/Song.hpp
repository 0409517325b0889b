#pragma once

#include "backend/Chart.hpp"

namespace backend {

// Loads charts. An object of it is a chart as scripts make it.
class Song : public Object {
public:
    void construct(const std::string& song = "", const List<Value>& notes = {}, double bpm = 0);

    std::string song;
    List<Value> notes;
    MaybeList<Value> events;
    double bpm = 0;
    bool needsVoices = true;
    Maybe<std::string> arrowSkin, splashSkin;
    Maybe<std::string> gameOverChar, gameOverSound, gameOverLoop, gameOverEnd;
    bool disableNoteRGB = false;
    double speed = 1;
    Maybe<std::string> stage;
    std::string player1 = "bf", player2 = "dad", gfVersion = "gf";

    // The chart of a song, by its name as players read it, at the present difficulty or that one.
    static ChartSong loadChart(const std::string& song, const Maybe<int>& difficulty = {});
    // The chart data/FOLDER/NAME.json of the mods or the game, both names made keys; "events" is the file of a song's
    // events. Chooses the asset folder of the chart's stage. Throws when there is none or it is broken.
    static ChartSong loadFromJson(const std::string& name, const std::string& folder = "");
    static ChartSong loadFile(const std::string& file); // the same, from wherever it lies
    // The file that a chart came from or was saved to. None for a new one, nor once it has another title.
    static std::string fileOf(const ChartSong& chart);
    static void setFile(const ChartSong& chart, const std::string& file);
    // The error of a chart that couldn't be loaded, as the player shall read it.
    static std::string explain(const std::string& error);
    static Value parseJSONshit(const std::string& text);
    static void onLoadJson(const ChartSong& chart);
};

} // namespace backend
