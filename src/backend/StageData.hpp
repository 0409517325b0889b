#pragma once

#include "backend/Chart.hpp"

namespace backend {

// What a stage file says. An absent position is that of the plain stage; `stageUI` and `directory` are empty then.
class StageFileData : public Fields {
public:
    using Fields::Fields;
    std::string directory() const { return get<std::string>("directory"); }
    double defaultZoom() const { return get("defaultZoom", 0.9); }
    bool isPixelStage() const { return get("isPixelStage", false); }
    std::string stageUI() const { return get<std::string>("stageUI"); }
    List<double> boyfriend() const { return pair("boyfriend", 770, 100); }
    List<double> girlfriend() const { return pair("girlfriend", 400, 130); }
    List<double> opponent() const { return pair("opponent", 100, 100); }
    bool hide_girlfriend() const { return get("hide_girlfriend", false); }
    List<double> camera_boyfriend() const { return pair("camera_boyfriend", 0, 0); }
    List<double> camera_opponent() const { return pair("camera_opponent", 0, 0); }
    List<double> camera_girlfriend() const { return pair("camera_girlfriend", 0, 0); }
    double camera_speed() const { return get("camera_speed", 1.0); }

private:
    List<double> pair(const char* name, double x, double y) const;
};

// Reads stage files and knows the stages of the game's own songs.
class StageData {
public:
    static StageFileData dummy();
    static StageFileData getStageFile(const std::string& stage); // nothing where there is none; throws when broken
    static void loadDirectory(const ChartSong& chart);
    static std::string vanillaSongStage(const std::string& song);

    static inline Maybe<std::string> forceNextDirectory; // the asset folder for the next song
};

} // namespace backend
