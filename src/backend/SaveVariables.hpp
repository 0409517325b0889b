/*
 * Holds the player's preferences as plain fields whose initial values are the defaults. Other code
 * reads them through ClientPrefs::data, partly by a name put together at run time, so a renamed
 * field can break a lookup without an error from the compiler.
 */
#pragma once

#include "core/Class.hpp"

namespace backend {

// Every preference with its default. The names are those of the save.
class SaveVariables : public Object {
public:
    // A value for each field in turn; null keeps the default.
    void construct(Arguments values = {});

    bool downScroll = false;
    bool middleScroll = false;
    bool opponentStrums = true;
    bool showFPS = true;
    bool flashing = true;
    bool autoPause = true;
    bool antialiasing = true;
    std::string noteSkin = "Default";
    std::string splashSkin = "Vexil";
    double splashAlpha = 0.6;
    bool lowQuality = false;
    bool shaders = true;
    // When on, Paths::cacheBitmap drops a picture's pixels from memory unless its caller forbids
    // it.
    bool cacheOnGPU = false;
    int framerate = 60;
    bool camZooms = true;
    bool hideHud = false;
    int noteOffset = 0; // ms
    // By lane: main colour, light colour, dark outline.
    List<List<int>> arrowRGB = {{int(0xFFC24B99), int(0xFFFFFFFF), int(0xFF3C1F56)},
                                {int(0xFF00FFFF), int(0xFFFFFFFF), int(0xFF1542B7)},
                                {int(0xFF12FA05), int(0xFFFFFFFF), int(0xFF0A4447)},
                                {int(0xFFF9393F), int(0xFFFFFFFF), int(0xFF651038)}};
    // Laid out as arrowRGB. The casts are needed as a colour with full alpha, such as 0xFFE276FF,
    // exceeds the largest int, and braces don't allow narrowing.
    List<List<int>> arrowRGBPixel = {{int(0xFFE276FF), int(0xFFFFF9FF), int(0xFF60008D)},
                                     {int(0xFF3DCAFF), int(0xFFF4FFFF), int(0xFF003060)},
                                     {int(0xFF71E300), int(0xFFF6FFE6), int(0xFF003100)},
                                     {int(0xFFFF884E), int(0xFFFFFAF5), int(0xFF6C0000)}};
    bool ghostTapping = true;
    std::string timeBarType = "Time Left";
    bool scoreZoom = true;
    bool noReset = false;
    double healthBarAlpha = 1;
    double hitsoundVolume = 0;
    std::string pauseMusic = "Tea Time";
    bool checkForUpdates = true;
    bool comboStacking = true;
    // One map for numbers, text and switches, so readers must know which kind each key holds.
    Map<Value> gameplaySettings = {{"scrollspeed", 1.0},   {"scrolltype", "multiplicative"},
                                   {"songspeed", 1.0},     {"healthgain", 1.0},
                                   {"healthloss", 1.0},    {"instakill", false},
                                   {"practice", false},    {"botplay", false},
                                   {"opponentplay", false}};
    List<int> comboOffset = {0, 0, 0, 0}; // rating x and y, numbers x and y
    int ratingOffset = 0;                 // ms
    // Milliseconds, from strict to lenient. Rating::construct finds them as the rating's name plus
    // "Window", so "good" needs goodWindow to be called just that.
    int sickWindow = 45, goodWindow = 90, badWindow = 135;
    double safeFrames = 10;
    bool guitarHeroSustains = true;
    bool discordRPC = true;
};

} // namespace backend
