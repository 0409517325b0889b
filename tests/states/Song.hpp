#pragma once

#include "SoundFolder.hpp"
#include "engine/window/EventDispatcher.hpp"
#include "states/Visitor.hpp"

// Somebody who plays a song with that chart.
class Song : public Visitor {
public:
    explicit Song(const std::string& chart, std::initializer_list<std::pair<const char*, const char*>> files = {})
        : Visitor(files) {
        states::PlayState::SONG = json::parse(chart).to<backend::ChartSong>();
    }
    ~Song() {
        backend::Paths::localTrackedAssets = {};
        backend::Paths::clearStoredMemory(); // the next one may have other music of that name
    }

    // Gives the song called "Test" music.
    void record(double seconds) {
        std::filesystem::create_directories("assets/songs/test");
        SoundFolder::write("assets/songs/test/Inst.ogg", int(seconds * platform::Mixer::rate));
    }
    Ref<states::PlayState> start() {
        FlxTransitionableState::skipNextTransOut = true;
        FlxG::switchState(make<states::PlayState>());
        FlxG::game->step(0);
        return states::PlayState::instance;
    }
    // As a key arrives between frames: its state changes first, then the listeners run.
    void key(int code, bool down = true) {
        Player::key(code, down);
        const auto event = make<KeyboardEvent>(down ? "keyDown" : "keyUp", code);
        if (const auto state = states::PlayState::instance)
            down ? state->onKeyPress(event) : state->onKeyRelease(event);
        platform::mixer().commit();
    }
    // One after the other.
    void pressEach(std::initializer_list<int> keys) {
        for (const int code : keys) press({code});
    }
};
