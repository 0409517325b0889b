/*
 * Shows the burst over a receptor when a note is hit. setupNoteSplash prepares a splash for one
 * hit: it places it, loads the skin if that changed, takes over the colours and plays a random
 * variant for the lane. loadAnims finds the frames and counts the variants, while precacheConfig
 * reads the text file beside the picture for the prefix, speeds and offsets. update kills the
 * splash once its animation is over. The configs are shared by all splashes.
 */
#include "objects/NoteSplash.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "backend/animation/VexilAnimationController.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxMath.hpp"
#include "engine/window/Assets.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSkin.hpp"
#include "states/PlayState.hpp"

#include <cmath>

namespace objects {

using backend::ClientPrefs;
using backend::Paths;
using states::PlayState;

namespace {
std::string usualSkin() { return NoteSplash::defaultNoteSplash + NoteSplash::getSplashSkinPostfix(); }

// The skin of the chart comes before the one that the player chose.
std::string skinOfSong() {
    const std::string ofChart = PlayState::SONG.splashSkin();
    return ofChart.empty() ? usualSkin() : ofChart;
}

// An offset that can't be read is none.
double numberAt(const std::vector<std::string_view>& fields, size_t index) {
    const double number = index < fields.size() ? parseFloat(fields[index]) : 0;
    return std::isfinite(number) ? number : 0;
}
} // namespace

void NoteSplash::construct(double atX, double atY) {
    FlxSprite::construct(atX, atY);
    animation = make<backend::animation::VexilAnimationController>(this);
    rgbShader = make<PixelSplashShaderRef>();
    // The sprite draws with the shader of this reference, so copying a palette into it recolours
    // the splash.
    shader = rgbShader->shader;
    _configLoaded = skinOfSong();
    // Only the config is read here; the frames come with loadAnims.
    precacheConfig(*_configLoaded);
    // Without arguments this is 0, so the splash stays in place when the camera scrolls.
    scrollFactor->set();
}

Ref<NoteSplash> NoteSplash::unseen() {
    const auto splash = make<NoteSplash>(100, 100);
    splash->loadAnims(*splash->_configLoaded);
    // Not 0, because sprites that are wholly transparent aren't drawn, and this one should be, to
    // have the picture ready before the first hit.
    splash->set_alpha(0.000001);
    return splash;
}

void NoteSplash::setupNoteSplash(double atX, double atY, int lane, const Ref<Note>& note) {
    const Ref<NoteSplashData> data = note ? Ref<NoteSplashData>(note->noteSplashData) : nullptr;
    setPosition(atX - Note::swagWidth * 0.95, atY - Note::swagWidth);
    aliveTime = 0;

    // The note's own texture comes first, then the chart's, then the player's.
    const std::string skin = data && !data->texture.value_or("").empty() ? *data->texture : skinOfSong();
    // Loading is skipped for the same skin, but its config is fetched again, as another one may
    // have been put into `configs` since.
    if (_textureLoaded != skin) loadAnims(skin);
    else if (const auto replaced = configs.get(_configLoaded.value_or(""))) config = replaced;
    // Keeps the name that was asked for, while `_configLoaded` has the one that was found. A skin
    // that fell back to another thus isn't searched again at each hit.
    _textureLoaded = skin;

    rgbShader->copyValues(paletteFor(lane, note));
    set_alpha(data ? data->a : ClientPrefs::data->splashAlpha);
    if (data) antialiasing = data->antialiasing;
    // After the note's wish, so that pixel stages and the player's setting have the last word.
    if (PlayState::get_isPixelStage() || !ClientPrefs::data->antialiasing) antialiasing = false;

    const int variant = FlxG::random->int_(1, maxAnims);
    animation->play("note" + std::to_string(lane) + "-" + std::to_string(variant), true);
    int slowest = 22, fastest = 26;
    if (config) {
        const auto& offsets = config->offsets;
        // The offsets go through all lanes of variant 1, then those of variant 2. With four lanes,
        // variant 2 in lane 3 has place 1 * 4 + 3 = 7. If only four offsets are given, 7 wraps to
        // 3, so the variants share them.
        const int place = (variant - 1) * int(Note::colArray.size()) + lane;
        const List<double> own =
            offsets.empty() ? List<double>() : offsets[size_t(FlxMath::wrap(place, 0, int(offsets.size()) - 1))];
        offset->set(10, 10);
        // The config's numbers are added to a base of 10, they don't replace it.
        if (own) offset->set(10 + own[0], 10 + own[1]);
        slowest = config->minFps.value_or(0);
        fastest = config->maxFps.value_or(0);
    } else offset->set(-48, -45);
    if (animation->curAnim) animation->curAnim->frameRate = FlxG::random->int_(slowest, fastest);
}

// Colours of its own for the splash are given to the note, too.
Ref<shaders::RGBPalette> NoteSplash::paletteFor(int lane, const Ref<Note>& note) {
    // No palette if the note or the song does without these colours.
    if ((note && !note->noteSplashData->useRGBShader) || PlayState::SONG.disableNoteRGB()) return nullptr;
    // The lane's palette is only looked up, not made, so there may be none yet.
    if (!note || note->noteSplashData->useGlobalShader || !note->rgbShader)
        return lane >= 0 ? Note::globalRgbShaders[size_t(lane)] : nullptr;
    const NoteSplashData& data = *note->noteSplashData;
    // Each colour counts by itself; -1 keeps what the note has.
    if (data.r != -1) note->rgbShader->set_r(data.r);
    if (data.g != -1) note->rgbShader->set_g(data.g);
    if (data.b != -1) note->rgbShader->set_b(data.b);
    return note->rgbShader->parent;
}

Ref<SplashConfigData> NoteSplash::loadAnims(const std::string& wanted, const std::string& prefix) {
    maxAnims = 0;
    std::string skin;
    // Tries the wanted skin, then the player's, then the default, and stops at the first with
    // frames. The config is that of the skin found, so that offsets fit the picture.
    for (const std::string& candidate : {wanted, usualSkin(), defaultNoteSplash}) {
        skin = candidate;
        set_frames(Paths::getSparrowAtlas(skin));
        if (frames) break;
    }
    config = precacheConfig(skin);
    _configLoaded = skin;
    // A given prefix wins over the config's. Variants are then counted from 1 until one is
    // incomplete: with 1 and 2 there for each lane but no 3, `maxAnims` is 2.
    const std::string start = !prefix.empty() ? prefix : config ? config->anim : "note splash";
    while (addVariant(start, std::to_string(maxAnims + 1))) ++maxAnims;
    return config;
}

// Whether every lane has it.
bool NoteSplash::addVariant(const std::string& prefix, const std::string& variant) {
    // Ends at the first lane without frames. Animations already added for lanes before it stay,
    // but aren't chosen, as the variant isn't counted.
    for (size_t lane = 0; lane < Note::colArray.size(); ++lane)
        if (!addAnimAndCheck("note" + std::to_string(lane) + "-" + variant,
                             prefix + " " + Note::colArray[lane] + " " + variant))
            return false;
    // Without colours nothing is checked, and a true here would keep loadAnims counting forever.
    return !Note::colArray.empty();
}

bool NoteSplash::addAnimAndCheck(const std::string& name, const std::string& prefix, Or<int, 24> frameRate,
                                 bool looped) {
    if (!frames || frames->withPrefix(prefix).empty()) return false;
    animation->addByPrefix(name, prefix, frameRate.value, looped);
    return true;
}

Ref<PixelSplashShaderRef> NoteSplash::set_rgbShader(const Value& value) {
    const auto other = value.to<Ref<PixelSplashShaderRef>>();
    // Null is refused too, since setupNoteSplash uses the shader without asking.
    if (!other) throw Error("rgbShader of a splash can't be " + value.toString() + ", its colours are its note's");
    return rgbShader = other;
}

void NoteSplash::update(double elapsed) {
    aliveTime += elapsed;
    const Ref<FlxAnimation> playing = animation->curAnim;
    // An animation at speed 0, which a config without rates can lead to, never finishes. Such a
    // splash goes after `buggedKillTime` instead.
    const bool stands = !playing || !(playing->frameRate > 0);
    // The animation moves on in FlxSprite::update below, so its end is noticed one update later.
    if (playing && playing->finished) kill();
    else if (stands && aliveTime >= buggedKillTime) kill();
    FlxSprite::update(elapsed);
}

void NoteSplash::destroy() {
    // Empties the list for all splashes; a config needed afterwards is read from its file again.
    configs.clear();
    FlxSprite::destroy();
}

Ref<SplashConfigData> NoteSplash::precacheConfig(const std::string& skin) {
    // Only configs that were found are remembered; a missing file is looked for at each call.
    if (const auto known = configs.get(skin)) return known;
    const auto text = Assets::read(Paths::getPath("images/" + skin + ".txt", "TEXT", "", true));
    if (!text) return nullptr;
    const std::vector<std::string> lines = linesOf(*text);
    const auto config = make<SplashConfigData>();
    // The first line is the prefix, the second the slowest and fastest rate, such as "22 26", and
    // each further one an offset, such as "10 -5".
    config->anim = lines[0];
    if (lines.size() > 1) {
        const auto rates = split(lines[1], " ");
        // A rate that can't be read keeps the config's default.
        if (const auto rate = parseInt(rates[0])) config->minFps = *rate;
        if (const auto rate = rates.size() > 1 ? parseInt(rates[1]) : std::nullopt) config->maxFps = *rate;
    }
    for (size_t i = 2; i < lines.size(); ++i) {
        const auto fields = split(lines[i], " ");
        // Even a line without numbers adds an offset of 0, so that those after it keep their
        // places.
        config->offsets.push({numberAt(fields, 0), numberAt(fields, 1)});
    }
    configs.set(skin, config);
    return config;
}

std::string NoteSplash::getSplashSkinPostfix() {
    return NoteSkin::postfixOf(ClientPrefs::data->splashSkin, ClientPrefs::defaultData->splashSkin);
}

} // namespace objects

// Scripts give records, too.
Ref<objects::SplashConfigData> Convert<Ref<objects::SplashConfigData>>::to(const Value& value) {
    if (value.kind() == Kind::Record) return backend::objectOf<objects::SplashConfigData>(value);
    return static_cast<objects::SplashConfigData*>(toObject(value, classOf<objects::SplashConfigData>()));
}

CLASS(objects::SplashConfigData, "objects.SplashConfigData", Object) { MEMBERS(anim, minFps, maxFps, offsets); }

CLASS(objects::NoteSplash, "objects.NoteSplash", FlxSprite) {
    MEMBERS(rgbShader, idleAnim, _textureLoaded, _configLoaded, destroy, maxAnims, setupNoteSplash, loadAnims,
            addAnimAndCheck, update);
    // `configs` can be filled by skin name from scripts, and setupNoteSplash takes up the change
    // at the next hit.
    STATICS(defaultNoteSplash, configs, getSplashSkinPostfix, precacheConfig, aliveTime, buggedKillTime);
}
