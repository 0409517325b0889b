#include "Main.hpp"
#include "ManifestResources.hpp"
#include "core/Stack.hpp"
#include "engine/FlxG.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/window/Application.hpp"
#include "engine/window/System.hpp"
#include "interpreter/Host.hpp"
#include "platform/Machine.hpp"
#include "vexillua/HScript.hpp"

#include <iostream>
#include <malloc.h>
#include <sys/resource.h>

// Ask machines with two graphics cards for the faster one.
extern "C" {
[[gnu::visibility("default")]] uint32_t NvOptimusEnablement = 1;
[[gnu::visibility("default")]] uint32_t AmdPowerXpressRequestHighPerformance = 1;
}

namespace {
// Scripts live by the same clocks and the same chance as the game, and their authors see what goes wrong.
void connectScripts() {
    interpreter::host.seconds = [] { return platform::Machine::current().seconds(); };
    interpreter::host.date = [] { return platform::Machine::current().date(); };
    interpreter::host.random = [] { return FlxG::random->float_(); };
    interpreter::host.memory = [] { // a picture lies in memory and on the graphics card, which may be the same
        return int64_t(platform::Machine::memory()) - 2 * platform::Machine::loaded;
    };
    interpreter::host.report = [](const std::string& error) { vexillua::HScript::report(error, FlxColor::RED); };
}

Ref<Record> windowAttributes() {
    const Ref context = new Record{{"antialiasing", 0}, {"background", 0}, {"colorDepth", 32}, {"depth", true},
                                   {"hardware", true},  {"stencil", true}, {"type", {}},       {"vsync", false}};
    return new Record{{"allowHighDPI", false},
                      {"alwaysOnTop", false},
                      {"borderless", false},
                      {"element", {}},
                      {"frameRate", {}},
                      {"fullscreen", false},
                      {"height", 720},
                      {"hidden", false},
                      {"maximized", false},
                      {"minimized", false},
                      {"parameters", Ref(new Record)},
                      {"resizable", true},
                      {"title", "Tempovia: Vexil Engine"},
                      {"width", 1280},
                      {"x", {}},
                      {"y", {}},
                      {"context", context}};
}
} // namespace

int ApplicationMain::run(int count, char** arguments) {
    // Old pictures and sounds go back to the system at once. By itself the C library would keep more from song to song.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // That ends what it learns by itself. It would return and fetch again, in each frame, what drivers need to draw.
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
    mallopt(M_ARENA_MAX, 2); // some thirty threads would each keep memory of their own
    // Music keeps its files open. Beyond the usual 1024 even a save would fail; the system gives more to those who ask.
    rlimit openFiles;
    getrlimit(RLIMIT_NOFILE, &openFiles);
    openFiles.rlim_cur = openFiles.rlim_max;
    setrlimit(RLIMIT_NOFILE, &openFiles);
    int code = 0;
    try {
        System::arguments.assign(arguments + 1, arguments + count);
        main();
        code = Application::current->exec();
        if (FlxG::game) FlxG::game->end(); // while all that it uses is still there
    } catch (const std::exception& error) {
        if (const auto* thrown = dynamic_cast<const Error*>(&error))
            for (const StackPlace& place : placesOf(thrown->stack))
                if (place.line) std::cout << "Called from " << place.file << " line " << place.line << std::endl;
        platform::Machine::current().alert(error.what(), "Error");
        return -1;
    }
    return code;
}

void ApplicationMain::main() {
    System::__registerEntryPoint("VexilEngine", [](const Ref<Record>& config) { create(config); });
    create();
}

void ApplicationMain::create(const Ref<Record>& config) {
    const auto application = make<Application>();
    ManifestResources::init(config);
    connectScripts();
    application->meta = {{"build", "2"},
                         {"company", "Corvanta"},
                         {"file", "VexilEngine"},
                         {"name", "Tempovia: Vexil Engine"},
                         {"packageName", "com.corvanta.vexilengine"},
                         {"version", "0.2.8"}};
    const auto attributes = windowAttributes();
    const Value context = attributes->get("context");
    if (config)
        for (const Dict::Entry& entry : config->entries.all())
            for (const Value& target : {Value(attributes), context})
                if (entry.live && target.has(entry.key.toString())) {
                    target.set(entry.key.toString(), entry.value);
                    break;
                }
    System::__parseArguments(attributes);
    application->createWindow(attributes);
    if (const auto icon = BitmapData::fromFile("assets/icon.png")) application->window->window->setIcon(icon->pixels());
    application->preload(ManifestResources::preloadLibraries, ManifestResources::preloadLibraryNames,
                         make<FlxPreloader>(), [] { start(Application::current->window->stage); });
}

void ApplicationMain::start(const Ref<Stage>& stage) {
    Main::main();
    stage->broadcast(make<Event>("resize"));
    if (Application::current->window->get_fullscreen()) stage->dispatchEvent(make<Event>("fullScreen"));
}
