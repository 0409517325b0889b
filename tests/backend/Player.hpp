#pragma once

#include "Content.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Difficulty.hpp"
#include "engine/screens/FlxGame.hpp"
#include "platform/Machine.hpp"

// A game with its save open, on a computer that only remembers what it is told.
class Player : public Content {
public:
    Player(std::initializer_list<std::pair<const char*, const char*>> contents = {});
    ~Player();

    void openSave() { FlxG::save->bind("brisko", "Corvanta/VexilEngine"); }
    // What the disk holds, once the frame is over.
    Ref<Record> saved(const std::string& slot = "brisko");
    void key(int code, bool down = true);
    void pad(int button, bool down = true, int id = 0);

    platform::StandInMachine* machine;
};
