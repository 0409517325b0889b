/*
 * Lets the song selected in freeplay be heard, sought through and sped up or slowed down. Whoever
 * changes `playingMusic` has to call switchPlayMusic, which swaps the score display for the player
 * or back and ties the progress bar to the music. From then on update runs each frame: it rewrites
 * the title, lays everything out again, answers the keys and pulls the voices back to the music.
 * Seeking and rate changes go through Tracks, so that music and voices get the same order. The
 * freeplay state is held weakly, and its `holdTime` is shared with the seeking here.
 */
#include "objects/MusicPlayer.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "backend/Tracks.hpp"
#include "core/Utf16.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxBar.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxMath.hpp"
#include "engine/values/FlxStringUtil.hpp"
#include "objects/Menus.hpp"
#include "states/FreeplayState.hpp"
#include "states/SongMetadata.hpp"

#include <fmt/format.h>
#include <limits>

namespace objects {

using states::FreeplayState;

namespace {
// The bar's upper end while no song is attached to it.
constexpr double endless = std::numeric_limits<double>::infinity();
constexpr double rateStep = 0.05;

Ref<FlxSound> music() { return FlxG::sound->music; }
// Put together anew at each call, so that it holds the sounds that are current at that moment.
backend::Tracks tracks() { return {music(), FreeplayState::vocals}; }
} // namespace

MusicPlayer::MusicPlayer() = default;
MusicPlayer::~MusicPlayer() = default;

bool MusicPlayer::get_playing() const { return music()->get_playing(); }

bool MusicPlayer::get_paused() const { return music()->paused; }

void MusicPlayer::construct(const Ref<FreeplayState>& owner) {
    instance = owner;
    const double left = FlxG::width * 0.7;
    add(songBG = menus::shade(left - 6, 0, 1, 100));
    add(playbackBG = menus::shade(left - 6, 0, 1, 100));
    songTxt = menus::text(left, 5, 0, 32, "right");
    timeTxt = menus::text(left, songTxt->y + 60, 0, 32, "right");
    playbackTxt = menus::text(FlxG::width * 0.6, 20, 0, 32);
    add(songTxt);
    add(timeTxt);
    // Both arrows are the same sign, and positionSong tells them apart by `flipY` alone.
    for (const bool down : {false, true}) {
        const auto arrow = menus::text(0, 0, 0, 32, "center", "^");
        arrow->flipY = down;
        playbackSymbols.push(arrow);
        add(arrow);
    }
    progressBar = make<FlxBar>(timeTxt->x, timeTxt->y + timeTxt->height, 30, 8, Value(), "", 0, endless);
    progressBar->createFilledBar(FlxColor::WHITE, FlxColor::BLACK);
    add(progressBar);
    add(playbackTxt);
    // `playingMusic` is false at first, so this hides what was just added. It also touches the
    // owner's score texts, which therefore have to exist before the player is constructed.
    switchPlayMusic();
}

void MusicPlayer::switchPlayMusic() {
    const auto owner = instance.get();
    // While listening, the music goes on when the window loses focus; afterwards the player's own
    // setting counts again.
    FlxG::autoPause = !playingMusic && backend::ClientPrefs::data->autoPause;
    visible = active = playingMusic;
    owner->scoreBG->visible = owner->scoreText->visible = owner->diffText->visible = !playingMusic;
    for (const auto& member : members) member->visible = playingMusic;

    holdPitchTime = owner->holdTime = 0;
    wasPlaying = false;
    // Resets only the number. The sounds keep their pitch until setPlaybackRate is called.
    set_playbackRate(1);
    // Before positionSong, which measures this text to size its background.
    updatePlaybackTxt();
    if (playingMusic) {
        positionSong();
        progressBar->setRange(0, music()->get_length());
        // The bar reads `time` from the music by itself, in the same milliseconds as the range
        // above.
        progressBar->setParent(music(), "time");
        progressBar->numDivisions = 1600;
        updateTimeTxt();
    } else {
        progressBar->setRange(0, endless);
        progressBar->setParent({}, "");
        progressBar->numDivisions = 0;
        owner->positionHighscore();
    }
    progressBar->updateBar();
}

// Not a toggle: without an argument it pauses, even if the song is paused already.
void MusicPlayer::pauseOrResume(bool resume) {
    if (resume) tracks().play();
    else tracks().pause();
    positionSong();
}

std::string MusicPlayer::songName() const {
    const auto owner = instance.get();
    // Looked up at each call, so the title follows the selection. `curSelected` has to be a valid
    // index.
    return owner->songs[size_t(owner->curSelected)]->songName;
}

// The backgrounds are a pixel wide and stretched about their centre.
void MusicPlayer::positionSong() {
    // Counted in UTF-16 units, not bytes: "Für" has 3, though it takes 4 bytes.
    const int length = int(Utf16(songName()).length());
    // Names below five units get extra room. With 3 the title moves 27 pixels to the left, its
    // background grows by 18 and the time moves 2 to the right.
    const bool isShort = length < 5;
    // The order matters from here on: the background is measured from the title, and the time and
    // the playback box from the background. On a screen 1280 wide, a long name of 300 pixels
    // starts at 974; the background becomes 318 wide with its centre at 1121, and so reaches the
    // right edge.
    songTxt->set_x(FlxG::width - songTxt->width - 6 - (isShort ? length * 9 : 0));
    songBG->scale->set_x(FlxG::width - songTxt->x + 12 + (isShort ? length * 6 : 0));
    songBG->set_x(FlxG::width - songBG->scale->x / 2);
    timeTxt->set_x(int(songBG->x + songBG->width / 2) - timeTxt->width / 2 - (isShort ? length - 5 : 0));

    playbackBG->scale->set_x(playbackTxt->width + 30);
    // A whole width of its own away from the song's background, which leaves a gap of half that
    // width between the two.
    playbackBG->set_x(songBG->x - songBG->scale->x / 2 - playbackBG->scale->x);
    playbackTxt->setPosition(playbackBG->x - playbackTxt->width / 2, playbackTxt->height);

    progressBar->setGraphicSize(int(songTxt->width), 5);
    // The bar was made 30 wide and is stretched about its centre, hence the 15.
    progressBar->setPosition(songTxt->x + songTxt->width / 2 - 15, songTxt->y + songTxt->height + 10);
    if (isShort) {
        progressBar->scale->set_x(progressBar->scale->x + length / 2.0);
        progressBar->set_x(progressBar->x - (length - 10));
    }
    // The upper arrow sits 28 above the top of the text, the flipped one 16 below it.
    for (const auto& arrow : playbackSymbols) // both inside of the background
        arrow->setPosition(playbackTxt->x + playbackTxt->width / 2 - 10, playbackTxt->y - (arrow->flipY ? -16 : 28));
}

void MusicPlayer::updateTimeTxt() {
    // The sounds count in milliseconds, formatTime in seconds.
    const auto clock = [](double ms) { return FlxStringUtil::formatTime(ms / 1000); };
    timeTxt->set_text("< " + clock(music()->get_time()) + " / " + clock(music()->get_length()) + " >");
}

void MusicPlayer::updatePlaybackTxt() { playbackTxt->set_text(fmt::format("{:.2f}x", *playbackRate)); }

double MusicPlayer::set_playbackRate(double value) {
    // Rounding first keeps many steps of 0.05 from adding up to a crooked number; the limits then
    // hold for every caller.
    return playbackRate = std::clamp(FlxMath::roundDecimal(value, 2), 0.25, 3.0);
}

void MusicPlayer::setPlaybackRate() { tracks().set_pitch(playbackRate); }

void MusicPlayer::changeRate(double value) {
    // The sounds are given the stored rate, after rounding and limits, not `value` itself.
    set_playbackRate(value);
    setPlaybackRate();
}

// Doesn't check the range; the callers limit the time.
void MusicPlayer::seek(double time) {
    tracks().set_time(time);
    updateTimeTxt();
}

void MusicPlayer::update(double elapsed) {
    FlxTypedGroup::update(elapsed);
    if (!playingMusic) return;
    // A pause that only lasts while seeking isn't shown as one.
    songTxt->set_text("PLAYING: " + songName() + (get_paused() && !wasPlaying ? " (PAUSED)" : ""));
    // After the new title, as its width decides the whole layout.
    positionSong();
    answerSeeking(elapsed);
    answerRate(elapsed);
    resyncVocals();
    updatePlaybackTxt();
    if (instance->get_controls()->get_RESET()) {
        changeRate(1);
        seek(0);
    }
}

void MusicPlayer::answerSeeking(double elapsed) {
    const auto owner = instance.get();
    const auto controls = owner->get_controls();
    const double length = music()->get_length();
    const bool left = controls->get_UI_LEFT_P(), right = controls->get_UI_RIGHT_P();
    for (const auto& [pressed, step] : {std::pair(left, -1000), std::pair(right, 1000)}) {
        if (!pressed) continue;
        // Asked before the pause, which would make the answer false. It is only ever set here, so
        // a second press during the same seek doesn't forget that the song was playing.
        if (get_playing()) wasPlaying = true;
        pauseOrResume();
        curTime = std::clamp(music()->get_time() + step, 0.0, length);
        owner->holdTime = 0;
        seek(curTime);
    }
    updateTimeTxt();

    const bool back = controls->get_UI_LEFT();
    if (back || controls->get_UI_RIGHT()) {
        curTime += 40000 * menus::heldFor(owner->holdTime, elapsed) * (back ? -1 : 1);
        // Snaps to an end as soon as another jump of the same size would pass it. With a length of
        // 60000, the music at 59000 and `curTime` at 59600, the step is 600 and 60200 is too far,
        // so the end is taken.
        const double step = std::abs(curTime - music()->get_time());
        if (curTime + step > length) curTime = length;
        else if (curTime - step < 0) curTime = 0;
        seek(curTime);
    }
    if (controls->get_UI_LEFT_R() || controls->get_UI_RIGHT_R()) {
        seek(curTime);
        // The exchange makes it resume once, and a song that was paused before the seeking stays
        // paused.
        if (std::exchange(wasPlaying, false)) pauseOrResume(true);
    }
}

void MusicPlayer::answerRate(double elapsed) {
    const auto controls = instance->get_controls();
    const bool up = controls->get_UI_UP_P();
    if (up || controls->get_UI_DOWN_P()) {
        holdPitchTime = 0;
        changeRate(playbackRate + (up ? rateStep : -rateStep));
    }
    const bool faster = controls->get_UI_UP();
    if (!faster && !controls->get_UI_DOWN()) return;
    holdPitchTime += elapsed;
    // After 0.6 seconds of holding, each frame adds another step. A new press starts the wait
    // again.
    if (holdPitchTime > 0.6) changeRate(playbackRate + (faster ? rateStep : -rateStep));
}

// Voices that are shorter than the music rest until it starts over.
void MusicPlayer::resyncVocals() {
    const auto& vocals = FreeplayState::vocals;
    const double time = music()->get_time();
    if (!vocals || get_paused() || time <= 5 || time >= vocals->get_length()) return;
    // With the music at 10000 and the voices at 9990 the gap is 10, so both are told to play
    // again; smaller gaps than 5 ms are left alone.
    if (std::abs(time - vocals->get_time()) >= 5) tracks().play();
}

} // namespace objects

CLASS(objects::MusicPlayer, "objects.MusicPlayer", FlxTypedGroup) {
    MEMBERS(instance, playingMusic, curTime, songBG, songTxt, timeTxt, progressBar, playbackBG, playbackSymbols,
            playbackTxt, wasPlaying, holdPitchTime, playbackRate, playing, paused, switchPlayMusic, pauseOrResume,
            positionSong, updateTimeTxt, updatePlaybackTxt, setPlaybackRate);
}
