/*
 * Reacts to the music's steps, beats and sections: characters dance, icons bounce, the cameras
 * bump and turn to whoever sings. The hit methods pass the new position on to the base class and
 * the scripts, and sectionHit() leads through moveCameraSection() to lookAt(), which moves
 * camFollow. Nothing moves the camera between sections while isCameraOnForcedPos is set.
 */
#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs, backend::Conductor, objects::Character;

void PlayState::stepHit() {
    if (!isLeaving()) stayWithMusic();
    MusicBeatState::stepHit();
    // The base class hears of every call, but scripts are not told of the same step twice in a
    // row.
    if (curStep == lastStepHit) return;
    lastStepHit = curStep;
    setOnScripts("curStep", curStep);
    callOnScripts("onStepHit");
}

void PlayState::beatHit() {
    // Stricter than stepHit(): an earlier beat is dropped as well, so when the position jumps back
    // nothing bounces until the song passes lastBeatHit again.
    if (lastBeatHit >= curBeat) return;
    if (generatedMusic) orderNotes();
    for (const auto& icon : {iconP1, iconP2}) {
        icon->scale->set(1.2, 1.2);
        icon->updateHitbox();
    }
    characterBopper(curBeat);
    MusicBeatState::beatHit();
    lastBeatHit = curBeat;
    setOnScripts("curBeat", curBeat);
    callOnScripts("onBeatHit");
}

// A period of 0 means no dancing and must be tested before the modulo, which would divide by zero.
// With gfSpeed 2 and danceEveryNumBeats 1 the period is 2, so she dances on beats 0, 2, 4. Singing
// and stunned characters are left alone.
void PlayState::characterBopper(int beat) {
    const auto bop = [beat](const Ref<Character>& character, int period) {
        if (character && period != 0 && beat % period == 0 && !character->getAnimationName().starts_with("sing") &&
            !character->stunned)
            character->dance();
    };
    if (gf) bop(gf, toInt(std::floor(gfSpeed * gf->danceEveryNumBeats + 0.5)));
    if (boyfriend) bop(boyfriend, boyfriend->danceEveryNumBeats);
    if (dad) bop(dad, dad->danceEveryNumBeats);
}

void PlayState::shrinkIcons(double elapsed) {
    for (const auto& icon : {iconP1, iconP2}) {
        // Exponential decay towards 1, which gives the same result for one long frame as for
        // several short ones. From 1.2, after 0.1 s at rate 1, the factor is exp(−0.9) ≈ 0.41 and
        // the scale about 1.08.
        const double scale = std::lerp(1.0, *icon->scale->x, std::exp(-elapsed * 9 * playbackRate));
        icon->scale->set(scale, scale);
        icon->updateHitbox();
    }
}

void PlayState::placeIcons() {
    constexpr double size = 150, overlap = 26;
    // At scale 1 the left edges are 26 pixels left of barCenter for iconP1 and 75 + 52 = 127 for
    // iconP2.
    iconP1->set_x(healthBar->barCenter + (size * iconP1->scale->x - size) / 2 - overlap);
    iconP2->set_x(healthBar->barCenter - size * iconP2->scale->x / 2 - overlap * 2);
}

void PlayState::changeTempo(double bpm) {
    Conductor::set_bpm(bpm);
    setOnScripts("curBpm", *Conductor::bpm);
    setOnScripts("crochet", Conductor::crochet);
    setOnScripts("stepCrochet", Conductor::stepCrochet);
}

void PlayState::sectionHit() {
    // A negative curSection counts as section 0.
    const backend::ChartSection section = SONG.notes()[size_t(std::max(curSection, 0))];
    if (section) {
        if (generatedMusic && !endingSong && !isCameraOnForcedPos) moveCameraSection();
        // The game camera's zoom decides for both cameras. At 1.34 and a multiplier of 1 it still
        // grows, to 1.355; after that neither is bumped until it has dropped below 1.35.
        if (camZooming && FlxG::get_camera()->zoom < 1.35 && ClientPrefs::data->camZooms) {
            FlxG::get_camera()->set_zoom(FlxG::get_camera()->zoom + 0.015 * camZoomingMult);
            camHUD->set_zoom(camHUD->zoom + 0.03 * camZoomingMult);
        }
        if (section.changeBPM()) changeTempo(section.bpm());
        setOnScripts("mustHitSection", section.mustHitSection());
        setOnScripts("altAnim", section.altAnim());
        setOnScripts("gfSection", section.gfSection());
    }
    MusicBeatState::sectionHit();
    setOnScripts("curSection", curSection);
    callOnScripts("onSectionHit");
}

void PlayState::moveCameraSection(const Maybe<int>& index) {
    const backend::ChartSection section = SONG.notes()[size_t(std::max(index.value_or(curSection), 0))];
    if (!section) return;
    if (gf && section.gfSection()) {
        lookAt(gf, 0, 0, 1, girlfriendCameraOffset);
        tweenCamIn();
        callOnScripts("onMoveCamera", {"gf"});
        return;
    }
    moveCamera(!section.mustHitSection());
    callOnScripts("onMoveCamera", {section.mustHitSection() ? "boyfriend" : "dad"});
}

// The character's own camera position counts the other way for one who looks to the left.
void PlayState::lookAt(const Ref<Character>& character, double x, double y, int side, const List<double>& offset) {
    const auto middle = character->getMidpoint();
    const auto& own = character->cameraPosition;
    const auto at = [](const List<double>& list, size_t place) { return list ? list[place] : 0.0; };
    camFollow->setPosition(middle->x + x + side * at(own, 0) + at(offset, 0),
                           middle->y + y + at(own, 1) + at(offset, 1));
}

void PlayState::moveCamera(bool isDad) {
    if (isDad) {
        lookAt(dad, 150, -100, 1, opponentCameraOffset);
        return tweenCamIn();
    }
    lookAt(boyfriend, -100, -100, -1, boyfriendCameraOffset);
    zoomLesson(1);
}

void PlayState::tweenCamIn() { zoomLesson(1.3); }

// In the tutorial the camera leans in on who teaches.
void PlayState::zoomLesson(double zoom) {
    const auto camera = FlxG::get_camera();
    // A running tween isn't replaced, so a request that comes meanwhile is dropped.
    if (songName != "tutorial" || cameraTwn || camera->zoom == zoom) return;
    // Four steps, from ms to seconds: a stepCrochet of 125 gives 0.5 s. cameraTwn must be cleared
    // at the end, or the guard above would block each later zoom.
    cameraTwn = FlxTween::tween(
        camera, {{"zoom", zoom}}, Conductor::stepCrochet * 4 / 1000,
        {.ease = FlxEase::elasticInOut, .onComplete = [self = Ref(this)] { self->cameraTwn = nullptr; }});
}

} // namespace states
