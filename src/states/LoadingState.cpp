/*
 * Leads to another state, with or without a waiting screen. loadAndSwitchState sets the asset
 * folder, switches straight to the target and reads the singers' pictures ahead. A LoadingState,
 * given its target by construct, instead shows a picture and a bar while sounds and a library
 * load. Each thing waited for is an entry in callbacks, and onLoad switches to the target when
 * they are through.
 */
#include "states/LoadingState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "backend/StageData.hpp"
#include "core/Json.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/window/Assets.hpp"
#include "objects/CharacterFile.hpp"
#include "states/MultiCallback.hpp"
#include "states/PlayState.hpp"

namespace states {

using backend::Paths;
using backend::StageData;

namespace {
constexpr double fadeSeconds = 0.5;

void stop(const Ref<FlxSound>& music) {
    if (music) music->stop();
}

// What can't be loaded counts as done, so that nobody waits for it.
void wait(const Ref<Future>& loading, const Function& done) {
    // done is called on success and on failure alike, so a broken sound leaves a trace but can't
    // hold the screen up.
    loading->onComplete(done)->onError([done](const Value& error) {
        trace("Not loaded: " + error.toString());
        done();
    });
}

// The pictures of those who sing are the largest of a song. They are decoded while the wipe still runs.
void loadSingersAhead() try {
    const auto& song = PlayState::SONG;
    if (!song) return;
    for (const std::string& name : {song.player1(), song.player2(), song.gfVersion()}) {
        const auto text = Paths::getTextFromFile("characters/" + name + ".json");
        if (!text) continue;
        const auto file = json::parse(*text).to<objects::CharacterFileData>();
        // Asks for the file first, so that a missing picture is passed over. An Error at one
        // singer, however, ends the loop for the rest, as the try spans the whole function.
        if (file && Paths::fileExists("images/" + file.image() + ".png", "IMAGE")) Paths::image(file.image());
    }
} catch (const Error&) {} // the song itself says what is wrong
} // namespace

LoadingState::LoadingState() = default;
LoadingState::~LoadingState() = default;

void LoadingState::loadAndSwitchState(const Ref<FlxState>& target, bool stopMusic) {
    // getNextState runs before the switch and sets the folder in which the singers are then looked
    // up. The switch is requested before the slow reading, which can thus overlap with the wipe.
    switchState(getNextState(target, stopMusic));
    loadSingersAhead();
}

Ref<FlxState> LoadingState::getNextState(const Ref<FlxState>& target, bool stopMusic) {
    // Taking the value also empties it, so a forced folder counts for one switch only.
    const std::string forced = std::exchange(StageData::forceNextDirectory, {}).value_or("");
    const std::string directory = forced.empty() ? "shared" : forced;
    Paths::setCurrentLevel(directory);
    trace("Setting asset folder to " + directory);
    if (stopMusic) stop(FlxG::sound->music);
    return target;
}

Ref<Sound> LoadingState::getSongPath() { return Paths::inst(PlayState::SONG.song()); }

Ref<Sound> LoadingState::getVocalPath() { return Paths::voices(PlayState::SONG.song()); }

Ref<Future> LoadingState::initSongsManifest() { return Assets::loadLibrary("songs"); }

void LoadingState::construct(const Ref<FlxState>& newTarget, bool stopsMusic, const std::string& folder) {
    target = newTarget;
    stopMusic = stopsMusic;
    directory = folder;
}

// Without the usual wipe: its camera fades in.
void LoadingState::create() {
    const bool smooth = backend::ClientPrefs::data->antialiasing;
    const auto background = make<FlxSprite>()->makeGraphic(FlxG::width, FlxG::height, int(0xFFCAFF4D));
    background->antialiasing = smooth;
    add(background);

    briskay = make<FlxSprite>(0, 0, Value(Paths::getPath("images/briskay.png", "IMAGE")));
    briskay->setGraphicSize(0, FlxG::height);
    // screenCenter works with the hitbox, so that has to follow the new size first.
    briskay->updateHitbox();
    briskay->antialiasing = smooth;
    briskay->scrollFactor->set();
    briskay->screenCenter();
    add(briskay);

    loadBar = make<FlxSprite>(0, FlxG::height - 20)->makeGraphic(FlxG::width, 10, int(0xFFFF16D2));
    loadBar->screenCenter(FlxAxes::X);
    add(loadBar);
    // The strong reference keeps this screen alive until the library is there.
    initSongsManifest()->onComplete([self = Ref(this)] { self->startLoading(); });
}

void LoadingState::startLoading() {
    // Weak, because this screen owns callbacks: a strong reference would make the two hold each
    // other for good.
    callbacks = make<MultiCallback>([self = Weak<LoadingState>(this)] {
        if (const auto screen = self.get()) screen->onLoad();
    });
    // This entry stays open until the timer below fires, so quick loading can't end the screen
    // before the fade and MIN_TIME are over.
    const Function introduced = callbacks->add("introComplete");
    if (PlayState::SONG) {
        const auto check = [this](Ref<Sound> (*load)()) {
            load();
            checkLoadSong(Paths::localTrackedAssets.back()); // the key under which it is kept
        };
        check(getSongPath);
        if (PlayState::SONG.needsVoices()) check(getVocalPath);
    }
    if (!directory.empty() && directory != "shared") checkLibrary("week_assets");
    const auto camera = FlxG::get_camera();
    camera->fade(camera->bgColor, fadeSeconds, true);
    make<FlxTimer>()->start(fadeSeconds + MIN_TIME, introduced);
}

// A library already known adds no wait, and one without a path throws. Otherwise an entry is added
// that ends with the loading.
void LoadingState::checkLibrary(const std::string& library) {
    const bool known = bool(Assets::getLibrary(library));
    trace(known ? "true" : "false");
    if (known) return;
    if (!Assets::get_libraryPaths().has(library)) throw Error("Missing library: " + library);
    wait(Assets::loadLibrary(library), callbacks->add("library:" + library));
}

void LoadingState::checkLoadSong(const std::string& path) {
    // A sound in the cache gets no entry and so doesn't count in the bar.
    if (Assets::get_cache()->hasSound(path)) return;
    // Added now and not in the timer, so that the entry is counted before anything can finish.
    const Function done = callbacks->add("song:" + path);
    const Ref<Sound> loaded = Paths::currentTrackedSounds.get(path);
    // In the next frame, when all that is to be waited for is known.
    make<FlxTimer>()->start(0, [=] { wait(loaded ? Future::completed(loaded) : Assets::loadSound(path), done); });
}

void LoadingState::setPictureWidth(double width) {
    briskay->setGraphicSize(toInt(width));
    briskay->updateHitbox();
    briskay->screenCenter();
}

void LoadingState::update(double elapsed) {
    MusicBeatState::update(elapsed);
    // Each frame keeps 90% of the excess width. At 1280 the goal is 1126.4, so a width of 1226
    // shrinks to 1216. Accept adds 60 pixels, which then fade away in the same manner.
    const double wanted = 0.88 * FlxG::width;
    setPictureWidth(wanted + 0.9 * (briskay->width - wanted));
    if (get_controls()->get_ACCEPT()) setPictureWidth(briskay->width + 60);
    // Null until startLoading has run, and again after destroy.
    if (!callbacks) return;
    // With 1 of 4 entries left the goal is 0.75, and the bar goes half the way each frame: from
    // 0.5 to 0.625. The length isn't 0 here, since startLoading adds its first entry right after
    // making callbacks.
    targetShit = 1 - double(callbacks->numRemaining) / callbacks->length;
    loadBar->scale->set_x(loadBar->scale->x + 0.5 * (targetShit - loadBar->scale->x));
}

void LoadingState::onLoad() {
    if (stopMusic) stop(FlxG::sound->music);
    switchState(target);
}

void LoadingState::destroy() {
    MusicBeatState::destroy();
    // Lets go of the entries and the target, which would otherwise live as long as this object.
    callbacks = nullptr;
    target = nullptr;
}

} // namespace states

CLASS(states::LoadingState, "states.LoadingState", backend::MusicBeatState) {
    STATICS(MIN_TIME, loadAndSwitchState, getNextState, getSongPath, getVocalPath, initSongsManifest);
    MEMBERS(target, stopMusic, directory, callbacks, targetShit, briskay, loadBar, checkLibrary, checkLoadSong, onLoad);
}
