#pragma once

#include "backend/Controls.hpp"
#include "backend/Player.hpp"
#include "core/Json.hpp"
#include "states/PlayState.hpp"

// A chart that is about to be played, in a game folder with these files.
class Song : public Player {
public:
    explicit Song(const std::string& chart, std::initializer_list<std::pair<const char*, const char*>> files = {})
        : Player(files) {
        openSave();
        backend::Controls::instance = make<backend::Controls>();
        states::PlayState::SONG = json::parse(chart).to<backend::ChartSong>();
        states::PlayState::isStoryMode = states::PlayState::chartingMode = false;
        states::PlayState::startOnTime = 0;
    }
    ~Song() { states::PlayState::SONG = {}; }

    Ref<states::PlayState> start() {
        FlxTransitionableState::skipNextTransOut = true;
        FlxG::switchState(make<states::PlayState>());
        FlxG::game->step(0);
        return states::PlayState::instance;
    }
    void pass(double seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) FlxG::game->step(1 / 60.0);
    }
};
