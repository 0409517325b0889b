#pragma once

#include "backend/MusicBeatState.hpp"

class FlxObject;

namespace objects {
class Character;
}

namespace substates {

// What follows the player's death: a fall, then a loop until the player tries again or gives up.
class GameOverSubstate : public backend::MusicBeatSubstate {
public:
    static void resetVariables(); // to the usual ones or those of the chart

    // Stages and scripts may choose others for the song.
    static inline std::string characterName = "bf-dead", deathSoundName = "brk_loss_sfx", loopSoundName = "gameOver",
                              endSoundName = "gameOverEnd";
    static inline Ref<GameOverSubstate> instance;

    GameOverSubstate();
    ~GameOverSubstate() override;

    void create() override;
    void update(double elapsed) override;
    void destroy() override;

    void coolStartDeath(Or<double, 1.0> volume = {}); // the music of the loop
    void endBullshit();                               // tries again

    Ref<objects::Character> boyfriend;
    Ref<FlxObject> camFollow;
    bool moveCamera = false, playingDeathSound = false, startedDeath = false, isEnding = false;
    std::string stageSuffix; // for scripts, as are the next two
    double charX = 0, charY = 0;

private:
    void placeBoyfriend();
    void showDeath();
    void startLoop();
    void giveUp();
};

} // namespace substates
