/*
 * Builds a character from its description file and runs its poses. The picture is either a sprite
 * sheet played by `animation` or an Animate atlas played by `atlas`; isAnimateAtlas tells which,
 * and the methods for playing and querying animations branch on it. Loading takes the values, then
 * the picture, then the animations, and fills animOffsets, which also serves as the list of known
 * animations. After that, update ends poses and singing in turn and sends the character back to
 * dance.
 */
#include "objects/Character.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "backend/animation/VexilAnimationController.hpp"
#include "core/Sort.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/window/Assets.hpp"
#include "objects/CharacterFile.hpp"
#include "states/PlayState.hpp"
#include "states/stages/objects/TankmenBG.hpp"

namespace objects {

using backend::ClientPrefs;
using backend::Conductor;
using backend::Paths;
using states::PlayState;

void Character::construct(double atX, double atY, const Maybe<std::string>& character, bool ofPlayer) {
    FlxSprite::construct(atX, atY);
    // Must be in place before loadFile, which adds the animations to it.
    animation = make<backend::animation::VexilAnimationController>(this);
    curCharacter = character.value_or("bf");
    isPlayer = ofPlayer;
    loadFile();

    for (const char* miss : {"singLEFTmiss", "singDOWNmiss", "singUPmiss", "singRIGHTmiss"})
        hasMissAnimations |= animOffsets.has(miss);
    recalculateDanceIdle();
    dance();
    if (curCharacter != "pico-speaker") return;
    // From here on only shoot chooses this character's animations, so dance must not interfere.
    skipDance = true;
    loadMappedAnims();
    playAnim("shoot1");
}

// Who has no file is the shadow of the default character.
void Character::loadFile() {
    try {
        bool missing = false;
        const auto file = openCharacterFile(curCharacter, missing);
        if (missing) {
            set_color(int(0xFF000000));
            set_alpha(0.6);
        }
        loadCharacterFile(file.data);
    } catch (const Error& error) {
        // A broken file doesn't stop the game: the character stays with whatever was loaded before
        // the error.
        trace("Error loading character file of \"" + curCharacter + "\": " + error.message);
    }
}

void Character::loadCharacterFile(const Value& description) {
    const auto data = description.to<CharacterFileData>();
    if (!data) throw Error("it holds no character");
    file = data.data;
    takeValues();
    loadImage();
    // loadImage has put the scale back to 1, so the file's scale is applied after it, and the
    // hitbox is measured again.
    if (jsonScale != 1) {
        scale->set(jsonScale, jsonScale);
        updateHitbox();
    }
    animationsArray = data.animations();
    for (const Value& entry : animationsArray) readAnimation(entry.to<CharacterAnimData>());
    if (isAnimateAtlas) copyAtlasValues();
}

void Character::takeValues() {
    const CharacterFileData data(file);
    imageFile = data.image();
    jsonScale = data.scale();
    positionArray = data.position();
    cameraPosition = data.camera_position();
    healthIcon = data.healthicon();
    singDuration = data.sing_duration();
    healthColorArray = data.healthbar_colors();
    vocalsFile = data.vocals_file();
    editorIsPlayer = data._editor_isPlayer();

    originalFlipX = data.flip_x();
    // The player's side turns the picture round: where the file says true, the player gets false
    // and anyone else true.
    flipX = data.flip_x(!isPlayer) != isPlayer;
    noAntialiasing = data.no_antialiasing();
    antialiasing = ClientPrefs::data->antialiasing && !noAntialiasing;
}

// Can be called again for another picture: the old atlas, frames, scale and size are cleared
// first, so that none of them affects the new one. An Animation.json in the picture's folder
// decides for the Animate atlas.
void Character::loadImage() {
    destroyAtlas();
    set_frames(nullptr);
    setFrameSize(0, 0);
    scale->set(1, 1);
    updateHitbox();
    const std::string path = Paths::getPath("images/" + imageFile + "/Animation.json", "TEXT", "", true);
    if (!Assets::exists(path)) return void(set_frames(Paths::getAtlas(imageFile)));
    isAnimateAtlas = true;
    atlas = make<FlxAnimate>();
    atlas->showPivot = false;
    try {
        // If loading fails, a warning is logged and the character still counts as an atlas one.
        Paths::loadAnimateAtlas(atlas, imageFile);
    } catch (const Error& error) { FlxG::log->warn("Could not load atlas " + imageFile + ": " + error.message, true); }
}

void Character::readAnimation(const CharacterAnimData& data) {
    if (!data.isNamed()) return trace(curCharacter + " has an animation without a name");
    addAnimation(data.anim(), data.name(), data.fps(), data.loop(), data.indices());
    const List<double> offsets = data.offsets();
    if (offsets.size() > 1) addOffset(data.anim(), offsets[0], offsets[1]);
    else addOffset(data.anim());
}

void Character::addAnimation(const std::string& name, const std::string& prefix, double frameRate, bool looped,
                             const List<int>& indices) {
    // A missing list and an empty one both mean the whole animation, not one without frames.
    const bool isWhole = !indices || indices.empty();
    if (isAnimateAtlas) {
        if (isWhole) atlas->anim->addBySymbol(name, prefix, frameRate, looped);
        else atlas->anim->addBySymbolIndices(name, prefix, indices, frameRate, looped);
    } else if (isWhole) animation->addByPrefix(name, prefix, frameRate, looped);
    else animation->addByIndices(name, prefix, indices, "", frameRate, looped);
}

void Character::removeAnimation(const std::string& name) {
    if (isAnimateAtlas) atlas->anim->remove(name);
    else animation->remove(name);
}

void Character::addOffset(const std::string& name, double offsetX, double offsetY) {
    animOffsets.set(name, {offsetX, offsetY});
}

void Character::quickAnimAdd(const std::string& name, const std::string& prefix) {
    animation->addByPrefix(name, prefix, 24, false);
}

void Character::playAnim(const std::string& name, bool force, bool reversed, int frame) {
    // A newly played animation is an ordinary one unless the caller marks it afterwards, as pose
    // does.
    specialAnim = false;
    if (isAnimateAtlas) atlas->anim->play(name, force, reversed, frame);
    else animation->play(name, force, reversed, frame);
    // An animation without an entry keeps the offset of the one before.
    if (const auto place = animOffsets.get(name); animOffsets.has(name)) offset->set(place[0], place[1]);
    if (curCharacter != "gf" && !curCharacter.starts_with("gf-")) return;
    if (name == "singLEFT") danced = true; // so she goes on dancing to the side where she sang
    else if (name == "singRIGHT") danced = false;
    else if (name == "singUP" || name == "singDOWN") danced = !danced;
}

// Holds an animation against dance. With seconds given, a timer runs first; without them, the pose
// ends when its animation does. The mark is set after playAnim, which would clear it.
void Character::pose(const std::string& name, double seconds) {
    playAnim(name, true);
    specialAnim = true;
    if (seconds > 0) heyTimer = seconds;
}

void Character::dance() {
    if (debugMode || skipDance || specialAnim) return;
    if (danceIdle) {
        // Turned over before it is used: when danced is true, the next call makes it false and
        // plays danceLeft.
        danced = !danced;
        // If neither this pair nor an idle animation exists for the suffix, the current animation
        // stays.
        playAnim((danced ? "danceRight" : "danceLeft") + idleSuffix);
    } else if (animOffsets.has("idle" + idleSuffix)) playAnim("idle" + idleSuffix);
}

// Who dances from side to side does so twice as often.
void Character::recalculateDanceIdle() {
    const bool before = danceIdle;
    danceIdle = animOffsets.has("danceLeft" + idleSuffix) && animOffsets.has("danceRight" + idleSuffix);
    if (settingCharacterUp) danceEveryNumBeats = danceIdle ? 1 : 2;
    else if (danceIdle != before)
        danceEveryNumBeats = int(std::max(danceEveryNumBeats * (danceIdle ? 0.5 : 2.0), 1.0) + 0.5);
    settingCharacterUp = false;
}

void Character::update(double elapsed) {
    if (isAnimateAtlas) atlas->update(elapsed);
    if (!debugMode && !isAnimationNull()) {
        endPose(elapsed);
        if (curCharacter == "pico-speaker") shoot();
        endSinging(elapsed);
        // Read again here, because the three calls above may have started another animation.
        const std::string name = getAnimationName();
        if (isAnimationFinished() && animOffsets.has(name + "-loop")) playAnim(name + "-loop");
    }
    FlxSprite::update(elapsed);
}

void Character::endPose(double elapsed) {
    const std::string name = getAnimationName();
    if (heyTimer > 0) {
        // The timer follows the speed of the song: at a playback rate of 2, 0.6 seconds pass in
        // 0.3.
        heyTimer -= elapsed * (PlayState::instance ? *PlayState::instance->playbackRate : 1);
        if (heyTimer > 0) return;
        heyTimer = 0;
        // Only these two are cut off by the timer. Other special poses stay until their animation
        // is finished, which the next branch checks from the following frame on.
        if (!specialAnim || (name != "hey" && name != "cheer")) return;
        specialAnim = false;
        dance();
    } else if (specialAnim && isAnimationFinished()) {
        specialAnim = false;
        dance();
    } else if (name.ends_with("miss") && isAnimationFinished()) {
        dance();
        // Puts whatever plays now on its last frame, so after a miss the dance shows its end
        // position at once.
        finishAnimation();
    }
}

void Character::shoot() {
    // Looks only at the earliest shot and fires at most one per frame, which is why the list must
    // be sorted by time.
    if (!animationNotes.empty() && Conductor::songPosition > animationNotes[0].at(0).to<double>()) {
        // A second value above 2 picks shoot3 or shoot4, otherwise shoot1 or shoot2, with chance
        // deciding within the pair.
        const int side = animationNotes[0].at(1).to<double>() > 2 ? 3 : 1;
        playAnim("shoot" + std::to_string(side + FlxG::random->int_(0, 1)), true);
        animationNotes.erase(0);
    }
    if (!isAnimationFinished()) return; // else the last frames repeat until the next shot
    // Of 24 frames the last three repeat, starting from 21; a very short animation starts from 0.
    const int length = isAnimateAtlas ? atlas->anim->get_length() : animation->curAnim->get_numFrames();
    playAnim(getAnimationName(), false, false, std::max(length - 3, 0));
}

// The player's pose ends when the key is released.
void Character::endSinging(double elapsed) {
    if (getAnimationName().starts_with("sing")) holdTimer += elapsed;
    else if (isPlayer) holdTimer = 0;
    const double pitch = FlxG::sound->music ? *FlxG::sound->music->pitch : 1;
    // With a stepCrochet of 150 and a singDuration of 4 the limit is 0.66, and a pitch of 2 halves
    // it. Someone who isn't singing has a timer of 0 and so stays below it. For the player the
    // timer is only counted here.
    if (isPlayer || holdTimer < 0.0011 / pitch * Conductor::stepCrochet * singDuration) return;
    dance();
    holdTimer = 0;
}

// The shots of "pico-speaker" are a chart of their own beside the song's.
void Character::loadMappedAnims() {
    // If the chart can't be read, the list stays empty and shoot merely repeats the last frames.
    try {
        for (const auto& section : backend::Song::loadFromJson("picospeaker", PlayState::SONG.song()).notes())
            for (const Value& note : section.sectionNotes()) animationNotes.push(note);
    } catch (const Error& error) { trace(curCharacter + " has nothing to shoot at: " + error.message); }
    states::stages::objects::TankmenBG::animationNotes = animationNotes;
    sortSafely(animationNotes.data->items, [&](const Value& a, const Value& b) { return sortAnims(a, b) < 0; });
}

int Character::sortAnims(const Value& a, const Value& b) {
    return FlxSort::byValues(FlxSort::ASCENDING, a.at(0).to<double>(), b.at(0).to<double>());
}

// The other queries ask this first, so that they never reach into an animation that isn't there.
bool Character::isAnimationNull() const { return isAnimateAtlas ? !*atlas->anim->curSymbol : !animation->curAnim; }

bool Character::isAnimationFinished() const {
    if (isAnimationNull()) return false;
    return isAnimateAtlas ? *atlas->anim->finished : *animation->curAnim->finished;
}

std::string Character::getAnimationName() const {
    if (isAnimationNull()) return "";
    return isAnimateAtlas ? (*atlas->anim->lastPlayedAnim).value_or("") : *animation->curAnim->name;
}

void Character::finishAnimation() {
    if (isAnimationNull()) return;
    // Frames count from 0, so the last one is the length less one.
    if (isAnimateAtlas) atlas->anim->set_curFrame(atlas->anim->get_length() - 1);
    else animation->curAnim->finish();
}

bool Character::get_animPaused() const {
    if (isAnimationNull()) return false;
    return isAnimateAtlas ? !atlas->anim->get_isPlaying() : animation->curAnim->paused;
}

bool Character::set_animPaused(bool value) {
    // With no animation there is nothing to pause, and the value isn't remembered.
    if (isAnimationNull()) return value;
    if (!isAnimateAtlas) animation->curAnim->paused = value;
    else if (value) atlas->anim->pause();
    else atlas->anim->resume();
    return value;
}

void Character::draw() {
    if (!isAnimateAtlas) return FlxSprite::draw();
    // Copied right before drawing, so changes made after update still show in this frame.
    copyAtlasValues();
    atlas->draw();
}

// The points and the tint are the same objects, so the atlas follows them by itself. Setting its alpha and colour would
// undo what somebody has done to the tint.
void Character::copyAtlasValues() {
    atlas->cameras = cameras;
    atlas->scrollFactor = scrollFactor;
    atlas->scale = scale;
    atlas->offset = offset;
    atlas->origin = origin;
    atlas->setPosition(x, y);
    atlas->angle = angle;
    atlas->visible = visible;
    atlas->flipX = flipX;
    atlas->flipY = flipY;
    atlas->shader = shader;
    atlas->antialiasing = antialiasing;
    atlas->colorTransform = colorTransform;
    Plain::store(atlas->alpha, *alpha);
    Plain::store(atlas->color, *color);
}

// Does no harm without an atlas. Clearing the flag sends the animation methods back to
// `animation`, which loadImage needs when a sprite sheet follows.
void Character::destroyAtlas() {
    if (atlas) atlas->destroy();
    atlas = nullptr;
    isAnimateAtlas = false;
}

void Character::destroy() {
    FlxSprite::destroy();
    destroyAtlas();
}

} // namespace objects

CLASS(objects::Character, "objects.Character", FlxSprite) {
    MEMBERS(animOffsets, debugMode, extraData, isPlayer, curCharacter, holdTimer, heyTimer, specialAnim, animationNotes,
            stunned, singDuration, idleSuffix, danceIdle, skipDance, healthIcon, animationsArray, positionArray,
            cameraPosition, healthColorArray, hasMissAnimations, vocalsFile, imageFile, jsonScale, noAntialiasing,
            originalFlipX, editorIsPlayer);
    MEMBERS(loadCharacterFile, update, isAnimationNull, getAnimationName, isAnimationFinished, finishAnimation,
            animPaused, danced, dance, playAnim, loadMappedAnims, sortAnims, danceEveryNumBeats, settingCharacterUp,
            recalculateDanceIdle, addOffset, quickAnimAdd, isAnimateAtlas, atlas, draw, copyAtlasValues, destroy,
            destroyAtlas);
    STATICS(DEFAULT_CHARACTER);
}
