/*
 * Finds the frames for a skin name and the colours for a lane, both depending on whether the stage
 * is a pixel one. The search tries several names in turn, and each result, even a failed one, is
 * remembered by image until the screen changes.
 */
#include "objects/NoteSkin.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "objects/Note.hpp"
#include "states/PlayState.hpp"

#include <unordered_map>

namespace objects {

using backend::ClientPrefs;
using backend::Paths;
using states::PlayState;

namespace {
struct Known {
    // Remembers failures too, or each note would look for the same absent file again.
    bool missing = false;
    Weak<FlxFramesCollection> frames; // their graphic keeps them
};

std::unordered_map<std::string, Known>& knownHere() {
    static std::unordered_map<std::string, Known> known;
    static Weak<FlxState> screen;
    // The first question on a new screen empties the list, so pictures added meanwhile are found.
    if (screen.get() != *FlxG::state) {
        known.clear();
        screen = *FlxG::state;
    }
    return known;
}

std::string folder() { return PlayState::get_isPixelStage() ? "pixelUI/" : ""; }
bool isPicture(const std::string& image) { return Paths::fileExists("images/" + image + ".png", "IMAGE"); }

Ref<FlxFramesCollection> load(const std::string& image, bool held) {
    if (!isPicture(image)) return nullptr;
    if (!PlayState::get_isPixelStage()) return Paths::getSparrowAtlas(image);
    const auto sheet = Paths::image(image);
    if (!sheet) return nullptr;
    // Four columns for the lanes; heads have five rows and held pieces two. A head sheet of 64 by
    // 80 gives frames of 16 by 16.
    return FlxTileFrames::fromGraphic(sheet, sheet->get_width() / 4, sheet->get_height() / (held ? 2 : 5));
}

Ref<FlxFramesCollection> framesOf(const std::string& image, bool held) {
    // The name suffices as key: `held` only matters on pixel stages, where "ENDS" is already part
    // of it.
    Known& known = knownHere()[image];
    auto frames = known.frames.get();
    // Frames that were freed meanwhile aren't missing, so they are loaded again.
    if (frames || known.missing) return frames;
    frames = load(image, held);
    known = {!frames, frames};
    return frames;
}
} // namespace

Ref<FlxFramesCollection> NoteSkin::find(const std::string& skin, const std::string& postfix, bool held) {
    const std::string place = folder(), ends = held && PlayState::get_isPixelStage() ? "ENDS" : "";
    for (const std::string& name : {skin + ends + postfix, skin + ends, Note::defaultNoteSkin + ends})
        if (const auto frames = framesOf(place + name, held)) return frames;
    return nullptr;
}

bool NoteSkin::exists(const std::string& skin) { return isPicture(folder() + skin); }

std::string NoteSkin::postfixOf(const std::string& chosen, const std::string& usual) {
    return chosen == usual ? "" : "-" + replaceAll(toLower(trim(chosen)), " ", "_");
}

List<int> NoteSkin::colorsOf(int lane) {
    const auto& data = *ClientPrefs::data;
    const List<List<int>>& lanes = PlayState::get_isPixelStage() ? data.arrowRGBPixel : data.arrowRGB;
    // Lanes without colours give a null list, and paint then leaves the palette as it is.
    return lane >= 0 && lane < int(lanes.size()) ? lanes[size_t(lane)] : List<int>(Null());
}

} // namespace objects
