/*
 * Fills the preferences from a list of values, matched to the fields by position.
 */
#include "backend/SaveVariables.hpp"

namespace backend {

void SaveVariables::construct(Arguments values) {
    const auto fields = classOf<SaveVariables>().fields();
    // The shorter of the two lengths sets the end: missing values leave the defaults, surplus ones
    // are ignored. As position is all that links a value to its field, a new member in the middle
    // shifts those after it.
    for (size_t i = 0; i < std::min(values.size(), fields.size()); ++i)
        if (!values[i].isNull()) fields[i].store(this, values[i]);
}

} // namespace backend

CLASS(backend::SaveVariables, "backend.SaveVariables") {
    MEMBERS(downScroll, middleScroll, opponentStrums, showFPS, flashing, autoPause, antialiasing, noteSkin, splashSkin,
            splashAlpha, lowQuality, shaders, cacheOnGPU, framerate, camZooms, hideHud, noteOffset, arrowRGB,
            arrowRGBPixel, ghostTapping, timeBarType, scoreZoom, noReset, healthBarAlpha, hitsoundVolume, pauseMusic,
            checkForUpdates, comboStacking, gameplaySettings, comboOffset, ratingOffset, sickWindow, goodWindow,
            badWindow, safeFrames, guitarHeroSustains, discordRPC);
}
