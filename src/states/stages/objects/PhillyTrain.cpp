/*
 * Sends a train past at random beats. beatHit counts idle beats and calls start, which plays the
 * sound; update then lets move shift the sprite 400 pixels at a time once the sound is far enough
 * in. After the last car has gone by, restart parks the sprite and clears the flags for the next
 * run.
 */
#include "states/stages/objects/PhillyTrain.hpp"

#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"

namespace states::stages::objects {

namespace {
Ref<::objects::Character> girlfriend() { return PlayState::instance ? PlayState::instance->gf : nullptr; }
bool isPaused() { return PlayState::instance && PlayState::instance->paused; }

void blow(const Ref<::objects::Character>& hair, const char* animation) {
    hair->playAnim(animation);
    hair->specialAnim = true;
}
} // namespace

void PhillyTrain::construct(double atX, double atY, const std::string& image, const std::string& soundName) {
    BGSprite::construct(image, atX, atY);
    active = true;
    sound = make<FlxSound>()->loadEmbedded(backend::Paths::sound(soundName));
    FlxG::sound->list->add(sound);
}

void PhillyTrain::beatHit(int curBeat) {
    if (!moving) ++cooldown;
    // Starts on beats 4, 12, 20 and so on, with a 30 percent chance, after more than 8 idle beats.
    // As cooldown restarts between -4 and 0, that takes at least 9 to 13 beats.
    if (curBeat % 8 != 4 || !FlxG::random->bool_(30) || moving || cooldown <= 8) return;
    cooldown = FlxG::random->int_(-4, 0);
    start();
}

void PhillyTrain::start() {
    moving = true;
    if (!sound->get_playing()) sound->play(true);
}

void PhillyTrain::update(double elapsed) {
    if (!isPaused()) sound->resume(); // it is heard longer than seen
    if (moving) {
        frameTiming += elapsed;
        if (frameTiming >= 1 / 24.0) {
            frameTiming = 0;
            move();
        }
    }
    BGSprite::update(elapsed);
}

void PhillyTrain::move() {
    constexpr double hiddenFor = 4700; // ms
    if (sound->get_time() >= hiddenFor) {
        startedMoving = true;
        if (const auto gf = girlfriend()) blow(gf, "hairBlow");
    }
    if (!startedMoving) return;
    set_x(x - 400);
    // Jumping back makes one picture pass as many cars: from -1150 it goes to -1550, -1950, -2350
    // and back. The eighth jump brings cars to 0, and the train then runs on past -4000.
    if (x < -2000 && !finishing) {
        set_x(-1150);
        finishing = --cars <= 0;
    }
    if (x < -4000 && finishing) restart();
}

void PhillyTrain::restart() {
    if (const auto gf = girlfriend()) {
        gf->danced = false;
        blow(gf, "hairFall");
    }
    set_x(FlxG::width + 200);
    moving = finishing = startedMoving = false;
    cars = 8;
}

} // namespace states::stages::objects

CLASS(states::stages::objects::PhillyTrain, "states.stages.objects.PhillyTrain", ::objects::BGSprite) {
    MEMBERS(sound, moving, finishing, startedMoving, frameTiming, cars, cooldown, beatHit, start, restart);
}
