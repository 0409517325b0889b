/*
 * Sets up the game on the stage and handles its end, be it a closed window or an uncaught error.
 * `main` creates the root object, which waits for a stage if there is none yet, fits the game's
 * size to the window and then adds the game and the frame counter. The same setup registers the
 * handlers for errors, closing and resizing. An error during a song ends just the song; any other
 * is reported and ends the program.
 */
#include "Main.hpp"

#include "backend/Achievements.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/DiscordClient.hpp"
#include "core/Files.hpp"
#include "core/Stack.hpp"
#include "core/Trace.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/window/System.hpp"
#include "options/NoteOffsetState.hpp"
#include "options/OptionList.hpp"
#include "options/OptionsState.hpp"
#include "platform/Machine.hpp"
#include "states/ModsMenuState.hpp"
#include "states/PlayState.hpp"

#include <cmath>
#include <fmt/chrono.h>
#include <iostream>

void Main::main() { Lib::get_current()->addChild(make<Main>()); }

void Main::construct() {
    game = new Record{{"width", 1280},
                      {"height", 720},
                      {"initialState", Class::byName("states.TitleState")},
                      {"zoom", -1.0},
                      {"framerate", 60},
                      {"skipSplash", true},
                      {"startFullscreen", false}};
    // With a stage at hand the setup runs at once, otherwise as soon as this object is added to
    // one.
    if (get_stage()) init();
    else addEventListener("addedToStage", onStage);
}

void Main::init(const Ref<Event>&) {
    // Being added to a stage again must not set up a second game.
    removeEventListener("addedToStage", onStage);
    setupGame();
}

// The side that limits the picture keeps its length, the other one grows with the window.
void Main::fitToWindow() {
    const double width = game->get("width").to<int>(), height = game->get("height").to<int>();
    const double windowWidth = get_stage()->get_stageWidth(), windowHeight = get_stage()->get_stageHeight();
    // A zoom of -1 asks for fitting; any other stays as it is. A window without a size would lead
    // to a division by zero below.
    if (game->get("zoom") != Value(-1.0) || windowWidth <= 0 || windowHeight <= 0) return;
    const double ratioX = windowWidth / width, ratioY = windowHeight / height;
    // A window of 1920 by 1200 has the ratios 1.5 and 1.67. The zoom becomes 1.5, the width stays
    // 1280 and the height grows to 1200 / 1.5 = 800. With equal ratios both sides stay.
    game->set("zoom", std::min(ratioX, ratioY));
    if (ratioX < ratioY) game->set("height", int(std::ceil(windowHeight / ratioX)));
    if (ratioY < ratioX) game->set("width", int(std::ceil(windowWidth / ratioY)));
}

// Whoever closes the window leaves the page that is open, so that what was changed there is kept.
static void leavePage() {
    const Ref<FlxState> screen = FlxG::state;
    const Ref<FlxSubState> dialog = screen->subState;
    // On the options screen any open dialog is closed, elsewhere only a list of options.
    if (dialog && (screen.as<options::OptionsState>() || dialog.as<options::OptionList>())) dialog->close();
    if (screen.as<options::NoteOffsetState>()) backend::ClientPrefs::saveSettings();
    if (const auto mods = screen.as<states::ModsMenuState>()) mods->saveTxt();
}

void Main::setupGame() {
    // Has to come first, because the game below is made with the width and height that this may
    // change.
    fitToWindow();
    backend::Controls::instance = make<backend::Controls>();
    backend::ClientPrefs::loadDefaultKeys();
    backend::Achievements::load();

    const int rate = game->get("framerate").to<int>();
    addChild(make<FlxGame>(game->get("width").to<int>(), game->get("height").to<int>(),
                           game->get("initialState").to<const Class*>(), rate, rate, game->get("skipSplash").to<bool>(),
                           game->get("startFullscreen").to<bool>()));

    // Added after the game, so that it lies above it.
    fpsVar = make<debug::FPSCounter>(10, 3, 0xFFFFFF);
    addChild(fpsVar);
    get_stage()->align = "tl";
    get_stage()->scaleMode = "noScale";
    fpsVar->visible = backend::ClientPrefs::data->showFPS;

    Lib::get_current()->get_loaderInfo()->uncaughtErrorEvents->addEventListener(
        "uncaughtError", [self = Ref(this)](const Ref<UncaughtErrorEvent>& event) { self->onCrash(event); });
    backend::DiscordClient::prepare();
    Application::current->window->onClose->add(leavePage);
    // Bitmaps cached for the old window size no longer fit, so they are dropped for each camera
    // with filters and for the game itself.
    FlxG::signals->gameResized->add([] {
        for (const auto& camera : FlxG::cameras->list)
            if (camera && camera->filters) resetSpriteCache(camera->flashSprite);
        if (FlxG::game) resetSpriteCache(FlxG::game);
    });
}

void Main::resetSpriteCache(const Ref<Sprite>& sprite) { sprite->cacheBitmap = sprite->cacheBitmapData = {}; }

namespace {
constexpr const char* crashFolder = "./crash/";

// Only places in our own sources get into the report, with file and line. For the others, the
// function's name goes to the console.
std::string reportOf(const UncaughtErrorEvent& event) {
    std::string report;
    for (const StackPlace& place : placesOf(event.stack))
        if (place.file.starts_with("src/")) report += fmt::format("{} (line {})\n", place.file, place.line);
        else std::cout << place.function << std::endl;
    return report + "\nUncaught Error: " + event.error.toString() +
           "\nPlease report this error to the GitHub page: https://github.com/corvanta/tempovia\n\n"
           "> Crash Handler written by: Corvanta";
}

// A script can break any part of a song. That ends the song, not the game.
bool endsSong(const UncaughtErrorEvent& event) {
    const auto song = (*FlxG::state).as<states::PlayState>(); // `instance` is a script's to empty
    if (!song) return false;
    song->giveUp(event.error.toString());
    for (const StackPlace& place : placesOf(event.stack)) // it may be our own fault
        if (place.file.starts_with("src/")) writeLog(fmt::format("    {}:{}", place.file, place.line));
    return true;
}
} // namespace

// The last thing the program does. Each step stands alone: a folder that can't be written must not keep the report from
// the player, and an error in here ends everything at once.
void Main::onCrash(const Ref<UncaughtErrorEvent>& event) {
    if (endsSong(*event)) return;
    static bool crashed = false;
    // An error raised while the first is being reported comes back here and ends the program at
    // once, without running any more cleanup that could fail too.
    if (std::exchange(crashed, true)) std::_Exit(1);
    const auto attempt = [](const auto& step) {
        try {
            step();
        } catch (const std::exception& error) { std::cout << error.what() << std::endl; }
    };
    // The bare message is there first, so that something can be shown even if `reportOf` fails.
    std::string report = event->error.toString();
    attempt([&] { report = reportOf(*event); });
    std::cout << report << std::endl;
    attempt([&] {
        const auto now = std::time_t(platform::Machine::current().date());
        const std::string path =
            fmt::format("{}VexilEngine_{:%Y-%m-%d_%H'%M'%S}.txt", crashFolder, fmt::localtime(now));
        files::write(path, report + "\n");
        // Leaves out the "./" at the start of the path.
        std::cout << "Crash dump saved in " << path.substr(2) << std::endl;
    });
    attempt([&] { Application::current->window->alert(report, "Error!"); });
    attempt([] { backend::DiscordClient::shutdown(); });
    attempt([] { System::exit(1); });
    // Reached if the regular exit fails, so that the program can't go on after a crash.
    std::_Exit(1);
}

void DocumentClass::construct(const Ref<Sprite>& current) {
    // Comes before `construct`, which looks for a stage: if `current` is on one, the setup runs
    // right away.
    if (current) current->addChild(this);
    Main::construct();
}

CLASS(DocumentClass, "DocumentClass", Main) {}
CLASS(Main, "Main", Sprite) {
    STATICS(fpsVar, main, resetSpriteCache);
    MEMBERS(game, init, setupGame, onCrash);
}
