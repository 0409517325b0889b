#pragma once

#include "states/Visitor.hpp"

// Somebody who plays a song with that chart.
class Song : public Visitor {
public:
    explicit Song(const std::string& chart, std::initializer_list<std::pair<const char*, const char*>> files = {})
        : Visitor(files) {
        states::PlayState::SONG = json::parse(chart).to<backend::ChartSong>();
        states::PlayState::isStoryMode = states::PlayState::chartingMode = false;
        states::PlayState::startOnTime = 0;
    }

    Ref<states::PlayState> start() {
        FlxTransitionableState::skipNextTransOut = true;
        FlxG::switchState(make<states::PlayState>());
        FlxG::game->step(0);
        return states::PlayState::instance;
    }
    // One after the other.
    void pressEach(std::initializer_list<int> keys) {
        for (const int code : keys) press({code});
    }
};
