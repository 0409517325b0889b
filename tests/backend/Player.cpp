#include "Player.hpp"

#include "backend/DiscordClient.hpp"
#include "engine/window/Application.hpp"

using namespace backend;

namespace {
// The game creates its first screen from a class name, so even an empty one has to be registered.
struct EmptyScreen : FlxState {};
} // namespace
CLASS(EmptyScreen, "test.EmptyScreen", FlxState) {}

Player::Player(std::initializer_list<std::pair<const char*, const char*>> contents)
    : Content(contents) {
    auto standIn = std::make_unique<platform::StandInMachine>();
    // Kept as a bare pointer because the ownership moves on below. It is good for as long as this
    // machine isn't replaced.
    machine = standIn.get();
    machine->folder = std::filesystem::current_path() / "home";
    platform::Machine::replace(std::move(standIn));
    make<Application>()->meta = {{"company", "Corvanta"}, {"file", "VexilEngine"}};
    make<FlxGame>(1280, 720, Class::byName("test.EmptyScreen"))->start();

    ClientPrefs::data->discordRPC = false;
    Difficulty::resetList();
}

Player::~Player() {
    FlxG::save->flush(); // waits for what is still being written: the folder ends with the test
    FlxG::game->end();
    DiscordClient::shutdown();
    Application::current = nullptr;
    platform::Machine::replace(nullptr);
}

Ref<Record> Player::saved(const std::string& slot) {
    // A frame has to pass first, as the save is written with it. The second FlxSave then reads the
    // file itself and not the data the game holds in memory.
    FlxG::game->step(0.1);
    const auto other = make<FlxSave>();
    other->bind(slot, "Corvanta/VexilEngine");
    return other->data;
}

void Player::key(int code, bool down) {
    using Kind = platform::InputEvent::Kind;
    FlxG::game->take({.kind = down ? Kind::KeyDown : Kind::KeyUp, .code = code});
}

void Player::pad(int button, bool down, int id) {
    using Kind = platform::InputEvent::Kind;
    FlxG::game->take({.kind = down ? Kind::PadDown : Kind::PadUp, .code = button, .pad = id});
}
