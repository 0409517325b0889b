/*
 * Builds the notes of a chart, moves them to their receptors and decides when they count as hit or
 * missed. A held note is a head followed by pieces, and each new piece stretches the piece before
 * it, so they have to be made in the order of the song. During play update sets the hit flags,
 * followStrumNote places the note from the song position, and clipToStrumNote cuts off what has
 * passed. Setting the type, texture or speed takes effect at once through the setters. Frames and
 * colours come from NoteSkin, and notes of a lane start out with one common palette.
 */
#include "objects/Note.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/NoteTypesConfig.hpp"
#include "backend/Paths.hpp"
#include "backend/animation/VexilAnimationController.hpp"
#include "objects/NoteSkin.hpp"
#include "objects/StrumNote.hpp"
#include "states/PlayState.hpp"

#include <cmath>
#include <numbers>

namespace objects {

using backend::ClientPrefs;
using backend::Conductor;
using states::PlayState;

namespace {
// A note that is 1000 ms away is 450 pixels away. The length of pieces and the scrolling both use
// it; if they differed, held notes would show gaps or overlaps.
constexpr double pixelsPerMs = 0.45; // at speed 1
constexpr double usualPiece = 44;    // the height that the play state gives to held pieces, but not to those of pixels

// A speed of 0 would flatten a piece for good and later be divided by. Negative speeds pass.
bool usable(double speed) { return std::isfinite(speed) && speed != 0; }
} // namespace

// Starting values from the song and the player's settings; note types can change them for a single
// note later.
void NoteSplashData::construct() {
    useRGBShader = !PlayState::SONG.disableNoteRGB();
    antialiasing = !PlayState::get_isPixelStage();
    a = ClientPrefs::data->splashAlpha;
}

void Note::construct(double time, int lane, const Ref<Note>& before, bool sustainPiece, bool forEditor,
                     const Value& speedSource) {
    FlxSprite::construct();
    // Has to be in place before reloadNote, which adds the animations to it.
    animation = make<backend::animation::VexilAnimationController>(this);
    antialiasing = ClientPrefs::data->antialiasing;
    // followStrumNote sets the position, so the engine needn't work out any velocity.
    moves = false;
    prevNote = before;
    // Without a note before it, get_prevNote gives this note, so the first one becomes its own
    // `nextNote`.
    get_prevNote()->nextNote = this;
    isSustainNote = sustainPiece;
    inEditor = forEditor;
    // The editor shows the times as they are in the chart, without the player's offset.
    strumTime = time + (inEditor ? 0 : ClientPrefs::data->noteOffset);
    noteData = lane;
    set_x((ClientPrefs::data->middleScroll ? PlayState::STRUM_X_MIDDLESCROLL : PlayState::STRUM_X) + 50);
    // Far off the screen until followStrumNote places it.
    set_y(-2000);
    // Entries below lane 0 get neither frames nor a shader.
    if (noteData > -1) {
        reloadNote();
        rgbShader = make<shaders::RGBShaderReference>(this, initializeGlobalRGBShader(noteData));
        if (PlayState::SONG.disableNoteRGB()) rgbShader->set_enabled(false);
        // Lanes are 112 pixels apart, so lane 2 starts 224 further right.
        set_x(x + swagWidth * noteData);
        if (!isSustainNote && noteData < int(colArray.size())) animation->play(laneColor() + "Scroll");
    }
    if (isSustainNote) becomePiece(speedSource);
    else {
        centerOffsets();
        origin->set(frameWidth * 0.5, frameHeight * 0.5);
    }
    // Last, because becomePiece and reloadNote change `offsetX`.
    set_x(x + offsetX);
}

// The last piece so far. The one before it was that until now and becomes exactly as long as its step: they are half
// transparent, so that an overlap shows as much as a gap.
void Note::becomePiece(const Value& speedSource) {
    const bool pixel = PlayState::get_isPixelStage();
    set_alpha(0.6);
    multAlpha = 0.6;
    hitsoundDisabled = true;
    flipY = ClientPrefs::data->downScroll;
    copyAngle = false;
    // Makes the early half of the hit window vanish: a piece counts only once its own time has
    // passed.
    earlyHitMult = 0;

    // Half of the old width is added and, after the change of frame, half of the new one taken
    // off, so that the centre stays. From 110 to 36 wide this moves the piece 37 to the right.
    offsetX += width / 2;
    animation->play(laneColor() + "holdend");
    updateHitbox();
    offsetX -= width / 2;
    if (pixel) offsetX += 30;

    const Ref<Note> before = get_prevNote();
    // A head keeps its size; only a piece is stretched.
    if (before->isSustainNote) {
        // Without a play state, and without a speed in the source, it counts as 1.
        const Value source = speedSource.isNull() ? Value(PlayState::instance) : speedSource;
        const double speed = source.isNull() ? 1 : source.get("songSpeed").or_(1.0);
        // The pixels that one step scrolls. With steps of 150 ms and a speed of 2 that is 135, so
        // a usual piece of 44 is stretched about 3.07 times.
        const double way = Conductor::stepCrochet * pixelsPerMs * (usable(speed) ? speed : 1);
        const double length = pixel ? *before->height : usualPiece;
        before->animation->play(before->laneColor() + "hold");
        // Pieces without a height, as when no frames were found, would divide by zero.
        if (length > 0) before->scale->set_y(before->scale->y * way / length);
        before->updateHitbox();
    }
    // reloadNote puts back the vertical scale of pieces, so the zoom has reached only their width
    // so far.
    if (pixel) {
        scale->set_y(scale->y * PlayState::daPixelZoom);
        updateHitbox();
    }
}

void Note::update(double elapsed) {
    FlxSprite::update(elapsed);
    const double now = Conductor::songPosition, window = Conductor::safeZoneOffset;
    const bool near = strumTime < now + window * earlyHitMult;
    // With a window of 160 and usual multipliers, a note at 10150 can be hit from just after 9990
    // until just before 10310.
    canBeHit = mustPress && near && strumTime > now - window * lateHitMult;
    // Both flags stay once they are set. The player's notes become too late after the whole
    // window, whatever `lateHitMult` says. The others hit themselves when their time comes, and a
    // piece already when it is near and the note before it was hit.
    if (mustPress) tooLate |= !wasGoodHit && strumTime < now - window;
    else if (near) wasGoodHit |= strumTime <= now || (isSustainNote && prevNote && prevNote->wasGoodHit);
    if (tooLate && !inEditor && alpha > 0.3) set_alpha(0.3);
}

void Note::destroy() {
    FlxSprite::destroy();
    // Set before endHold, which counts this note among the destroyed ones.
    destroyed = true;
    (parent ? *parent : *this).endHold();
}

// A head and its pieces hold each other until the last of them is destroyed.
void Note::endHold() {
    if (!destroyed || !tail) return;
    // From the back: if the pieces go in the order of the song, the last one still stands and the
    // search ends at once.
    for (size_t i = tail.size(); i-- > 0;)
        if (const auto piece = tail[i]; piece && !piece->destroyed) return;
    tail.clear();
}

std::string Note::set_noteType(const std::string& value) {
    // This and the colours are reset even if the type stays the same, and before the type gets to
    // change them.
    noteSplashData->texture = PlayState::SONG.get<Value>("splashSkin").to<Maybe<std::string>>();
    defaultRGB();
    if (noteData < 0 || noteType == value) return value;
    if (value == "Alt Animation") animSuffix = "-alt";
    else if (value == "GF Sing") gfNote = true;
    else if (value == "No Animation") noAnimation = noMissAnimation = true;
    else if (value == "Hurt Note") becomeHurtful();
    // After the built-in types, so that a config can override them. Types of a single character
    // are never looked up.
    if (value.size() > 1) backend::NoteTypesConfig::applyNoteTypeData(this, value);
    // Loaded now rather than at the first hit, and only if it is a special one that will be heard.
    if (hitsound != "hitsound" && ClientPrefs::data->hitsoundVolume > 0) backend::Paths::sound(hitsound);
    noteType = value;
    return value;
}

// Reads `mustPress` and `isSustainNote`, so both have to be set before the type. The shader
// exists, as set_noteType has turned away lanes below 0.
void Note::becomeHurtful() {
    ignoreNote = mustPress;
    rgbShader->set_r(int(0xFF101010));
    rgbShader->set_g(int(0xFFFF0000));
    rgbShader->set_b(int(0xFF990022));
    // The splash swaps the first two colours of the note.
    noteSplashData->r = int(0xFFFF0000);
    noteSplashData->g = int(0xFF101010);
    noteSplashData->texture = "noteSplashes/noteSplashes-electric";
    lowPriority = hitCausesMiss = true;
    missHealth = isSustainNote ? 0.25 : 0.1;
    hitsound = "cancelMenu";
    hitsoundChartEditor = false;
}

// Lanes beyond the colours start over: with four colours, lane 5 is 5 % 4 = 1, "blue".
std::string Note::laneColor() const { return colArray[size_t(noteData) % std::max<size_t>(colArray.size(), 1)]; }

void Note::defaultRGB() {
    if (noteData > -1 && rgbShader) NoteSkin::paint(*rgbShader, noteData);
}

std::string Note::set_texture(const std::string& value) {
    // An unchanged name loads nothing. A change to an empty one goes back to the skin of the chart
    // or the default.
    if (texture != value) reloadNote(value);
    return texture = value;
}

void Note::reloadNote(const std::string& skin, const std::string& postfix) {
    // The chart's skin counts only if none is asked for, and is taken without the postfix. Skin
    // "a" with postfix "-b" gives "a-b".
    const std::string ofChart = skin.empty() ? PlayState::SONG.arrowSkin() : "";
    const std::string wanted = ofChart.empty() ? (skin.empty() ? defaultNoteSkin : skin) + postfix : ofChart;
    // New frames drop the animations, so the name is kept to start the same one again at the end.
    const std::string playing = animation->curAnim ? *animation->curAnim->name : "";
    // setGraphicSize sets both scales, which would undo the length that becomePiece or
    // resizeByRatio gave to a piece.
    const double stretched = scale->y;
    set_frames(NoteSkin::find(wanted, getNoteSkinPostfix(), isSustainNote));
    if (PlayState::get_isPixelStage()) {
        setGraphicSize(int(frameWidth * PlayState::daPixelZoom));
        loadPixelNoteAnims();
        antialiasing = false;
        if (isSustainNote) {
            originalHeight = get_graphic() ? get_graphic()->get_height() / 2.0 : originalHeight;
            // Takes back the shift of the last load before applying the new one, so that reloading
            // doesn't push the piece further each time.
            offsetX += _lastNoteOffX;
            _lastNoteOffX = (frameWidth - 7) * PlayState::daPixelZoom / 2;
            offsetX -= _lastNoteOffX;
        }
    } else loadNoteAnims();
    if (isSustainNote) scale->set_y(stretched);
    updateHitbox();
    if (!playing.empty()) animation->play(playing, true);
}

void Note::loadNoteAnims() {
    const std::string color = laneColor();
    // The prefix of a head ends in "0" to match "purple0000" but not "purple hold piece0000".
    if (isSustainNote) {
        attemptToAddAnimationByPrefix("purpleholdend", "pruple end hold"); // so it is spelt in many skins
        attemptToAddAnimationByPrefix(color + "holdend", color + " hold end");
        attemptToAddAnimationByPrefix(color + "hold", color + " hold piece");
    } else animation->addByPrefix(color + "Scroll", color + "0");
    // A frame 160 wide becomes 112, exactly one lane.
    setGraphicSize(int(frameWidth * 0.7));
    updateHitbox();
}

// Sheets have four columns, so adding 4 means one row down. In lane 2 a piece takes frame 2 and
// its end frame 6; a head takes frame 6 of its own sheet.
void Note::loadPixelNoteAnims() {
    const std::string color = laneColor();
    if (isSustainNote) {
        animation->add(color + "holdend", {noteData + 4}, 24);
        animation->add(color + "hold", {noteData}, 24);
    } else animation->add(color + "Scroll", {noteData + 4}, 24);
}

// Without such frames it changes nothing.
void Note::attemptToAddAnimationByPrefix(const std::string& name, const std::string& prefix, Or<double, 24.0> frameRate,
                                         Or<bool, true> looped) {
    animation->addByPrefix(name, prefix, frameRate.value, looped.value);
}

void Note::resizeByRatio(double ratio) {
    // The end of a held note keeps its shape; only the pieces before it follow the speed.
    if (!isSustainNote || !animation->curAnim || animation->curAnim->name->ends_with("end")) return;
    scale->set_y(scale->y * ratio);
    updateHitbox();
}

// Speeds that no length can follow, 0 above all, are kept, but the next usable one is compared to the last such.
double Note::set_multSpeed(double value) {
    // From 1 to 0 nothing is resized and 1 is remembered; from 0 to 2 the ratio is then 2 / 1.
    if (usable(multSpeed)) drawnSpeed = multSpeed;
    if (usable(value)) resizeByRatio(value / drawnSpeed);
    return multSpeed = value;
}

void Note::followStrumNote(const Ref<StrumNote>& strum, double, Or<double, 1.0> songSpeed) {
    // Negative while the note is still to come: 1000 ms ahead at speed 2 it is -900. Scrolling up
    // turns the sign, so that with a direction of 90 degrees the note is 900 below its receptor;
    // scrolling down leaves it above.
    distance = (Conductor::songPosition - strumTime) * pixelsPerMs * songSpeed * multSpeed;
    if (!strum->downScroll) distance = -distance;
    const double way = strum->direction * std::numbers::pi / 180;
    // 90 degrees is the straight way, at which the note isn't turned.
    if (copyAngle) angle = strum->direction - 90 + strum->angle + offsetAngle;
    if (copyAlpha) set_alpha(strum->alpha * multAlpha);
    if (copyX) set_x(strum->x + offsetX + std::cos(way) * distance);
    if (!copyY) return;
    double newY = strum->y + offsetY + correctionOffset + std::sin(way) * distance;
    if (strum->downScroll && isSustainNote) {
        if (PlayState::get_isPixelStage()) newY -= PlayState::daPixelZoom * 9.5;
        // Puts the lower edge of the piece at the middle of the receptor. One that is 135 high
        // moves up by 135 - 56 = 79.
        newY -= frameHeight * scale->y - swagWidth / 2;
    }
    set_y(newY);
}

// What of a held note has passed the receptor isn't drawn.
void Note::clipToStrumNote(const Ref<StrumNote>& strum) {
    // A player's piece is also cut if it wasn't hit itself but the note before it was and its own
    // window is closed. Notes of the others are cut unless they are ignored.
    const bool held = mustPress ? wasGoodHit || (prevNote && prevNote->wasGoodHit && !canBeHit) : !ignoreNote;
    if (!isSustainNote || !held) return;
    const double center = strum->y + offsetY + swagWidth / 2;
    // The rectangle is used again each frame; the first one covers the whole frame.
    const Ref<FlxRect> clip = clipRect ? *clipRect : make<FlxRect>(0, 0, frameWidth, frameHeight);
    if (strum->downScroll) {
        if (y - offset->y * scale->y + height >= center) {
            clip->width = frameWidth;
            // The rectangle counts in unscaled frame pixels. With the piece at 300, the middle at
            // 400 and a scale of 2, 50 rows remain. They are the last rows of the frame, as the
            // flipped picture shows those at the top.
            clip->height = (center - y) / scale->y;
            clip->y = frameHeight - clip->height;
        }
    } else if (y + offset->y * scale->y <= center) {
        // Scrolling up, the rows above the middle go: at 350 with the middle at 400 and a scale of
        // 2, the first 25.
        clip->y = (center - y) / scale->y;
        clip->width = width / scale->x;
        clip->height = height / scale->y - clip->y;
    }
    // Set again even if it is the same object, since the sprite only notices changes through the
    // setter.
    set_clipRect(clip);
}

Ref<shaders::RGBPalette> Note::initializeGlobalRGBShader(int lane) {
    // A palette is painted once per lane and then shared. Lanes below 0 get a new one at each call
    // that isn't stored.
    if (const auto known = globalRgbShaders[size_t(lane)]) return known;
    const auto palette = make<shaders::RGBPalette>();
    NoteSkin::paint(*palette, lane);
    if (lane > -1) globalRgbShaders.set(size_t(lane), palette);
    return palette;
}

Ref<shaders::RGBShaderReference> Note::set_rgbShader(const Value& value) {
    return rgbShader = rgbShader ? rgbShader->replacedBy(value) : value.to<Ref<shaders::RGBShaderReference>>();
}

Ref<NoteSplashData> Note::set_noteSplashData(const Value& value) {
    const auto data = backend::objectOf<NoteSplashData>(value);
    // Refusing null here lets the other code use the splash data without asking.
    if (!data) throw Error("noteSplashData can't be " + value.toString() + ", write noteSplashData.disabled = true");
    return noteSplashData = data;
}

std::string Note::getNoteSkinPostfix() {
    return NoteSkin::postfixOf(ClientPrefs::data->noteSkin, ClientPrefs::defaultData->noteSkin);
}

} // namespace objects

CLASS(objects::NoteSplashData, "objects.NoteSplashData", Object) {
    MEMBERS(disabled, texture, useGlobalShader, useRGBShader, antialiasing, r, g, b, a);
}

CLASS(objects::Note, "objects.Note", FlxSprite) {
    MEMBERS(extraData, strumTime, noteData, mustPress, canBeHit, tooLate, wasGoodHit, missed, ignoreNote, hitByOpponent,
            noteWasHit, prevNote, nextNote, spawned, tail, parent, blockHit, sustainLength, isSustainNote, noteType,
            eventName, eventLength, eventVal1, eventVal2, rgbShader, inEditor, animSuffix, gfNote, earlyHitMult,
            lateHitMult, lowPriority, noteSplashData);
    MEMBERS(offsetX, offsetY, offsetAngle, multAlpha, multSpeed, copyX, copyY, copyAngle, copyAlpha, hitHealth,
            missHealth, rating, ratingMod, ratingDisabled, texture, noAnimation, noMissAnimation, hitCausesMiss,
            distance, hitsoundDisabled, hitsoundChartEditor, hitsound);
    MEMBERS(resizeByRatio, defaultRGB, _lastNoteOffX, originalHeight, correctionOffset, reloadNote, loadNoteAnims,
            loadPixelNoteAnims, attemptToAddAnimationByPrefix, update, destroy, followStrumNote, clipToStrumNote);
    STATICS(globalRgbShaders, SUSTAIN_SIZE, swagWidth, colArray, defaultNoteSkin, initializeGlobalRGBShader,
            _lastValidChecked, getNoteSkinPostfix);
}
