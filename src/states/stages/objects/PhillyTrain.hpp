#pragma once

#include "engine/sound/FlxSound.hpp"
#include "objects/BGSprite.hpp"

namespace states::stages::objects {

// A train that passes now and then. It is heard long before it is seen.
class PhillyTrain : public ::objects::BGSprite {
public:
    void construct(double x = 0, double y = 0, const std::string& image = "philly/train",
                   const std::string& soundName = "train_passes");
    void update(double elapsed) override;

    void beatHit(int curBeat);
    void start();
    void restart(); // parks it until the next time

    Ref<FlxSound> sound;
    bool moving = false, startedMoving = false, finishing = false; // heard; seen; its end is seen
    double frameTiming = 0;
    int cars = 8;     // still to come
    int cooldown = 0; // beats since the last one

private:
    void move();
};

} // namespace states::stages::objects
