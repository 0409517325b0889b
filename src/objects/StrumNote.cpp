/*
 * Shows a lane's receptor and plays its resting, pressed and lit animations. Construction picks a
 * skin and sets the texture, which loads the frames and adds the animations of the pixel or the
 * normal style. Joining a group then starts the resting animation and moves the receptor to its
 * lane and side. Later playAnim switches both picture and recolouring, and update brings it back
 * to rest when resetAnim runs out.
 */
#include "objects/StrumNote.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/animation/VexilAnimationController.hpp"
#include "engine/FlxG.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSkin.hpp"
#include "states/PlayState.hpp"

namespace objects {

using states::PlayState;

namespace {
constexpr const char* colors[] = {"purple", "blue", "green", "red"}; // by lane
}

void StrumNote::construct(double atX, double atY, int lane, int side) {
    FlxSprite::construct(atX, atY);
    animation = make<backend::animation::VexilAnimationController>(this);
    rgbShader = make<shaders::RGBShaderReference>(this, Note::initializeGlobalRGBShader(lane));
    rgbShader->set_enabled(false);
    useRGBShader = !PlayState::SONG.disableNoteRGB();
    NoteSkin::paint(*rgbShader, lane);
    player = side;
    // Has to be set before the texture, since loading the skin picks the animations by lane.
    noteData = lane;

    // The chart's skin counts only if its name has two characters or more, and the variant with
    // the postfix only if it exists.
    const std::string ofChart = PlayState::SONG.arrowSkin();
    const std::string skin = ofChart.size() > 1 ? ofChart : Note::defaultNoteSkin;
    const std::string chosen = skin + Note::getNoteSkinPostfix();
    set_texture(NoteSkin::exists(chosen) ? chosen : skin);
    scrollFactor->set();
}

void StrumNote::update(double elapsed) {
    if (resetAnim > 0 && (resetAnim -= elapsed) <= 0) {
        resetAnim = 0;
        playAnim("static");
    }
    FlxSprite::update(elapsed);
}

std::string StrumNote::set_texture(const std::string& value) {
    if (texture == value) return value;
    texture = value;
    reloadNote();
    return value;
}

void StrumNote::reloadNote() {
    // New frames drop the old animations, so the name of the one playing is kept and started again
    // once the new ones are added.
    const std::string playing = animation->curAnim ? *animation->curAnim->name : "";
    set_frames(NoteSkin::find(texture));
    if (PlayState::get_isPixelStage()) {
        antialiasing = false;
        setGraphicSize(int(frameWidth * PlayState::daPixelZoom));
        addPixelAnimations();
    } else {
        antialiasing = backend::ClientPrefs::data->antialiasing;
        setGraphicSize(int(frameWidth * 0.7));
        addAnimations();
    }
    updateHitbox();
    if (!playing.empty()) playAnim(playing, true);
}

void StrumNote::addAnimations() {
    constexpr const char* directions[] = {"left", "down", "up", "right"};
    constexpr const char* arrows[] = {"arrowLEFT", "arrowDOWN", "arrowUP", "arrowRIGHT"};
    for (int i = 0; i < 4; ++i) animation->addByPrefix(colors[i], arrows[i]);
    const int lane = std::abs(noteData % 4);
    const std::string direction = directions[lane];
    animation->addByPrefix("static", arrows[lane]);
    animation->addByPrefix("pressed", direction + " press", 24, false);
    animation->addByPrefix("confirm", direction + " confirm", 24, false);
}

// The sheet has four columns: a row of resting arrows, two of pressed and two of lit ones.
void StrumNote::addPixelAnimations() {
    for (int i = 0; i < 4; ++i) animation->add(colors[i], {4 + i});
    const int lane = std::abs(noteData % 4);
    // Lane 2 rests on frame 2, is pressed with 6 and 10 and lights up with 14 and 18.
    animation->add("static", {lane});
    animation->add("pressed", {4 + lane, 8 + lane}, 12, false);
    animation->add("confirm", {12 + lane, 16 + lane}, 24, false);
}

void StrumNote::postAddedToGroup() {
    playAnim("static");
    // This adds to x, so a second call would move the receptor again. On a 1280 wide screen player
    // 1 stands 640 further right than player 0.
    set_x(x + Note::swagWidth * noteData + 50 + FlxG::width / 2.0 * player);
    ID = noteData;
}

Ref<shaders::RGBShaderReference> StrumNote::set_rgbShader(const Value& value) {
    useRGBShader = !value.isNull();
    return rgbShader = rgbShader->replacedBy(value);
}

void StrumNote::playAnim(const std::string& name, bool force) {
    animation->play(name, force);
    const Ref<FlxAnimation> playing = animation->curAnim;
    if (playing) {
        // Frames can differ in size from one animation to the next, so offset and origin are set
        // anew to keep the arrow centred.
        centerOffsets();
        origin->set(frameWidth * 0.5, frameHeight * 0.5);
    }
    // At rest, or with no animation, recolouring is off and the art shows its own colours.
    if (useRGBShader) rgbShader->set_enabled(playing && playing->name != "static");
}

} // namespace objects

CLASS(objects::StrumNote, "objects.StrumNote", FlxSprite) {
    MEMBERS(rgbShader, resetAnim, noteData, direction, downScroll, sustainReduce, player, texture, useRGBShader,
            reloadNote, postAddedToGroup, update, playAnim);
}
