/*
 * Plays symbols of a texture atlas and draws them piece by piece. Loading builds a whole atlas and
 * hands it to the player, which keeps the flattened pieces of the frame on show. Playing, updating
 * and setting a frame rebuild those pieces through one function, and drawing only places, masks
 * and tints them. A current symbol is the sign that something runs, so loading and destroying
 * clear it.
 */
#include "engine/animation/FlxAnimate.hpp"

#include "engine/FlxG.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/window/Assets.hpp"
#include "platform/Gpu.hpp"

#include <numeric>

using platform::Affine;

void FlxAnim::load(TextureAtlas loaded) {
    atlas = std::move(loaded);
    curSymbol = Maybe<std::string>();
    // Until something plays, the first frame of the main symbol is shown. Only this picture gets
    // the stage's placement; played symbols are displaced by their own x and y.
    pieces = atlas.flatten(atlas.mainSymbol, 0);
    for (auto& piece : pieces) piece.place = atlas.stagePlace * piece.place;
}

void FlxAnim::destroy() {
    atlas = {};
    animations.clear();
    pieces.clear();
    curSymbol = Maybe<std::string>();
    onComplete = nullptr;
}

void FlxAnim::addBySymbol(const std::string& name, const std::string& symbol, const Maybe<double>& frameRate,
                          Or<bool, true> looped, double x, double y) {
    // The symbol isn't looked up until it plays, so animations can be added before the atlas is
    // loaded, and they survive a new one.
    animations[name] = {symbol, {}, frameRate, looped, x, y};
}

void FlxAnim::addBySymbolIndices(const std::string& name, const std::string& symbol, const List<int>& indices,
                                 const Maybe<double>& frameRate, Or<bool, true> looped, double x, double y) {
    addBySymbol(name, symbol, frameRate, looped, x, y);
    // Without a list the whole symbol plays. An empty list has the same effect, because find()
    // takes an empty wish as all frames.
    if (!indices) return;
    for (const int index : indices) animations[name].wanted.push_back(index);
}

void FlxAnim::remove(const std::string& name) { animations.erase(name); }

// A symbol, else a label of the main timeline.
bool FlxAnim::find(Animation& animation) const {
    animation.found = atlas.findSymbol(animation.symbol);
    std::vector<int> all;
    if (animation.found >= 0) {
        all.resize(size_t(atlas.lengthOf(animation.found)));
        std::iota(all.begin(), all.end(), 0);
    } else {
        all = atlas.framesOfLabel(animation.symbol);
        animation.found = atlas.mainSymbol;
    }
    animation.frames = animation.wanted.empty() ? all : std::vector<int>();
    // The indices count within the symbol or label, not along the main timeline. If a label covers
    // frames 10 to 14, index 2 becomes frame 12 and index 5 is dropped.
    for (const int index : animation.wanted)
        if (index >= 0 && index < int(all.size())) animation.frames.push_back(all[size_t(index)]);
    // An animation without frames is refused here, so whatever plays has at least one and the
    // clamps to the last frame have a valid range.
    return !animation.frames.empty();
}

void FlxAnim::play(const std::string& name, bool force, bool backwards, int frame) {
    const bool same = running() && *lastPlayedAnim == name && reversed == backwards;
    // Done before the early return, so that playing the animation that already runs also resumes
    // it.
    paused = false;
    if (same && !force && !finished) return;
    const auto known = animations.find(name);
    // A name that wasn't added is tried as a symbol or label itself, looped and at the atlas's
    // rate.
    Animation next = known == animations.end() ? Animation{name, {}, {}} : known->second;
    // The search works on a copy, so after a failure the previous animation is still intact.
    if (name.empty() || !find(next)) return FlxG::log->warn("There is no animation \"" + name + "\"", true);
    playing = std::move(next);
    lastPlayedAnim = name;
    curSymbol = atlas.nameOf(playing.found);
    reversed = backwards;
    finished = false;
    time = 0;
    const int last = get_length() - 1, start = std::clamp(frame, 0, last);
    // The start counts in the direction of play: of 10 frames, frame 2 played backwards begins at
    // 9 - 2 = 7.
    show(reversed ? last - start : start);
}

// Also a way to end it: the last frame of one that doesn't loop.
int FlxAnim::set_curFrame(int value) {
    if (!running()) return curFrame;
    show(value);
    // Setting an earlier frame clears the mark again, so a finished animation goes on from there.
    // Unlike update(), this doesn't call onComplete.
    finished = !playing.looped && curFrame == (reversed ? 0 : get_length() - 1);
    return curFrame;
}

void FlxAnim::show(int frame) {
    curFrame = std::clamp(frame, 0, get_length() - 1);
    // curFrame is a position in the animation's own list, which gives the frame of the symbol to
    // flatten.
    pieces = atlas.flatten(playing.found, playing.frames[size_t(*curFrame)]);
    const Affine place{1, 0, 0, 1, playing.x, playing.y};
    for (auto& piece : pieces) piece.place = place * piece.place;
}

void FlxAnim::update(double elapsed) {
    const double rate = playing.frameRate.value_or(atlas.frameRate);
    // Written as a negated comparison so that a rate that is not a number also holds the frame.
    if (!get_isPlaying() || !(rate > 0)) return;
    // Time is counted in frames, not seconds: 0.1 s at a rate of 24 adds 2.4, which moves on 2
    // frames and keeps 0.4.
    time += elapsed * rate;
    // The limit keeps the conversion to int in range after a huge step, and the remainder below is
    // cut to 1 for the same case.
    const double passed = std::floor(std::min(time, 1e6));
    if (passed < 1) return;
    time = std::min(time - passed, 1.0);
    const int last = get_length() - 1, next = reversed ? curFrame - int(passed) : curFrame + int(passed);
    if (next >= 0 && next <= last) return show(next);
    // The remainder of a negative number is negative, hence the added length: of 10 frames, 3
    // steps back from frame 1 give -2, then 8.
    if (playing.looped) return show((next % (last + 1) + last + 1) % (last + 1));
    show(reversed ? 0 : last);
    // Set before the callback, which may play something else; set afterwards, it would end that
    // new animation at once.
    finished = true;
    if (const Function done = onComplete) done();
}

void FlxAnimate::construct(double atX, double atY, const Maybe<std::string>& path, const Value& newSettings) {
    FlxSprite::construct(atX, atY);
    settings = newSettings;
    if (path) loadAtlasEx(*path);
}

void FlxAnimate::loadAtlasEx(const Value& graphic, const Maybe<std::string>& spritemapText,
                             const Maybe<std::string>& animationText) {
    const std::string id = graphic.isString() ? graphic.asString() : "", folder = id + "/";
    std::optional<std::string> animation = animationText;
    // Filled apart from the one in use, so an error thrown below leaves the old figure as it was.
    TextureAtlas atlas;
    bool hasSprites = false;
    const auto add = [&](const Ref<FlxGraphic>& picture, const std::string& map) {
        if (picture) atlas.addSprites(picture, map);
        hasSprites |= bool(picture);
    };
    if (!graphic.isString()) {
        if (spritemapText) add(FlxGraphic::from(graphic), *spritemapText);
    } else {
        if (!animation) animation = Assets::read(folder + "Animation.json");
        // The pictures may be spread over several sheets, with or without a number; numbers that
        // don't exist are skipped.
        for (const char* number : {"", "1", "2", "3", "4", "5", "6", "7", "8", "9"}) {
            const std::string name = folder + "spritemap" + number;
            const auto map = spritemapText ? *spritemapText : Assets::read(name + ".json");
            if (map && Assets::fileOf(name + ".png")) add(FlxGraphic::fromAsset(name + ".png"), *map);
        }
    }
    if (!hasSprites || !animation) throw Error("The texture atlas can't be read: " + (id.empty() ? "no texts" : id));
    atlas.readAnimation(*animation);
    anim->load(std::move(atlas));
}

void FlxAnimate::update(double elapsed) {
    FlxSprite::update(elapsed);
    anim->update(elapsed * FlxG::animationTimeScale);
}

void FlxAnimate::destroy() {
    anim->destroy();
    FlxSprite::destroy();
}

void FlxAnimate::draw() {
    if (isShown()) drawOnCameras();
}

namespace {
// Shows a piece only where another one is. It works from picture to picture, wherever the figure stands.
const std::string maskShader = R"(
#pragma header
uniform vec3 toMaskX, toMaskY;
uniform vec4 area;
uniform vec2 maskSize;
uniform sampler2D mask;
void main() {
    vec3 pixel = vec3(openfl_TextureCoordv * openfl_TextureSize, 1.0);
    vec2 place = vec2(dot(toMaskX, pixel), dot(toMaskY, pixel));
    bool inside = all(greaterThanEqual(place, area.xy)) && all(lessThan(place, area.zw));
    gl_FragColor = inside ? flixel_texture2D(bitmap, openfl_TextureCoordv) * texture2D(mask, place / maskSize).a : vec4(0.0);
})";

platform::UniformValues maskValues(const TextureAtlas::Piece& piece) {
    const TextureAtlas::Piece& mask = *piece.mask;
    const platform::Rect& area = mask.frame->source;
    // Read from right to left: from the piece's bitmap pixels to the figure, then back into the
    // mask's bitmap pixels. The figure's own place on the screen would cancel out, so it isn't
    // needed.
    const Affine to = (mask.place * mask.frame->fromBitmap()).inverse() * piece.place * piece.frame->fromBitmap();
    const auto& bitmap = mask.frame->bitmap;
    // The order has to match the uniforms of the shader: two rows of three, the four edges of the
    // mask's area, then the size of its bitmap.
    return {.numbers = {float(to.a), float(to.c), float(to.tx), float(to.b), float(to.d), float(to.ty), area.x, area.y,
                        area.x + area.width, area.y + area.height, float(bitmap->width), float(bitmap->height)},
            .textures = {bitmap->texture()}};
}
} // namespace

void FlxAnimate::drawOn(FlxCamera& camera) {
    const Affine place = placeOn(camera);
    const platform::Tint own = colorTransform->tint();
    platform::Brush brush = brushFor(nullptr);
    for (const auto& piece : anim->pieces) {
        const auto& texture = piece.frame->bitmap->texture();
        const Affine on = place * piece.place;
        if (!texture || !camera.sees(on, piece.frame->width, piece.frame->height)) continue;
        brush.texture = texture.get();
        // Declared outside the condition because the brush only points to it, and it must last
        // until the piece is drawn.
        platform::UniformValues mask;
        // A shader set on the sprite takes precedence, and masks are then not applied. Otherwise
        // both fields are written for each piece, so that an unmasked one doesn't inherit the mask
        // before it.
        if (!shader) {
            brush.program = piece.mask ? platform::Gpu::current()->program(maskShader).get() : nullptr;
            brush.values = piece.mask ? &(mask = maskValues(piece)) : nullptr;
        }
        piece.frame->draw(camera.list(), brush, on, TextureAtlas::combined(own, piece.tint));
    }
    if (!showPivot) return;
    // Two bars, 12 by 2 and 2 by 12, each centred on the origin, form a cross.
    for (const Affine& bar : {Affine{12, 0, 0, 2, -6, -1}, Affine{2, 0, 0, 12, -1, -6}})
        camera.list().draw({}, {0, 0, 1, 1}, place * Affine{1, 0, 0, 1, origin->x, origin->y} * bar, {0, 0, 1, 1});
}

CLASS(FlxAnim, "flxanimate.animate.FlxAnim", Object) {
    MEMBERS(curSymbol, lastPlayedAnim, finished, isPlaying, length, curFrame, onComplete, addBySymbol,
            addBySymbolIndices, remove, play, pause, resume);
}
CLASS(FlxAnimate, "flxanimate.FlxAnimate", FlxSprite) { MEMBERS(anim, showPivot, loadAtlasEx); }
