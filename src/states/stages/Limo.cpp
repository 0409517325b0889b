/*
 * Builds the limousine stage and runs two things on it: a car that races past by chance on a beat,
 * and an event in which a barrier sweeps the dancers off the second limousine. The event merely
 * sets limoKillingState; update then moves it from state to state until the limousine is back in
 * place and WAIT admits the next event. With low quality on, makeDancers isn't called and its
 * fields stay null, which update, beatHit and killHenchmen test for.
 */
#include "states/stages/Limo.hpp"

#include "backend/Achievements.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"

#include <cmath>

namespace states::stages {

using backend::Paths;
using ::objects::BGSprite;

namespace {
constexpr double depth = 0.4; // of everything on the other lane: how fast it scrolls
constexpr double gap = 370;   // between two dancers
constexpr double restingX = -150;

Ref<BGSprite> moving(const std::string& image, double x, double y, const std::string& animation, bool looped = false) {
    return make<BGSprite>(image, x, y, depth, depth, List<std::string>{animation}, looped);
}
} // namespace

void Limo::create() {
    addBackdrop("limo/limoSunset", -120, -50, 0.1, 0.1);
    if (!backend::ClientPrefs::data->lowQuality) makeDancers();
    fastCar = make<BGSprite>("limo/fastCarLol", -300, 160);
    fastCar->active = true;
    for (const char* sound : {"carPass0", "carPass1"}) Paths::sound(sound);
}

// The heights hang on each other: the limousine at 480 puts the dancers at 80, and the barrier at
// 220 puts the first body at 90.
void Limo::makeDancers() {
    limoMetalPole = addProp("gore/metalPole", -500, 220, depth, depth);
    add(bgLimo = moving("limo/bgLimo", restingX, 480, "background limo pink", true));
    add(limoCorpse = moving("gore/noooooo", -500, limoMetalPole->y - 130, "Henchmen on rail", true));
    add(limoCorpseTwo = moving("gore/noooooo", -500, limoMetalPole->y, "henchmen death", true));
    add(grpLimoDancers = make<GroupFor<objects::BackgroundDancer>>());
    for (int i = 0; i < 5; ++i) {
        const auto dancer = make<objects::BackgroundDancer>(0, bgLimo->y - 400);
        dancer->scrollFactor->set(depth, depth);
        grpLimoDancers->add(dancer);
    }
    dancersParenting();
    limoLight = addProp("gore/coldHeartKiller", limoMetalPole->x - 180, limoMetalPole->y - 80, depth, depth);
    add(grpLimoParticles = make<GroupFor<BGSprite>>());
    // The pictures and the sound are there before they are needed.
    const auto feathers = moving("gore/stupidBlood", -400, -400, "blood");
    // Flixel doesn't draw a sprite with alpha 0, so a trace of it is left. clearParticles takes it
    // away when its animation is over.
    feathers->set_alpha(0.01);
    grpLimoParticles->add(feathers);
    Paths::sound("dancerdeath");
    resetLimoKill();
    setDefaultGF("gf-car");
}

void Limo::createPost() {
    resetFastCar();
    addBehindGF(fastCar);
    addBehindGF(make<BGSprite>("limo/limoDrive", -120, 550, 1, 1, List<std::string>{"Limo stage"}, true));
}

void Limo::beatHit() {
    if (grpLimoDancers)
        for (const auto& dancer : grpLimoDancers->items)
            if (dancer) dancer->dance();
    if (FlxG::random->bool_(10) && fastCarCanDrive) fastCarDrive();
}

// It crosses the view within a few frames.
void Limo::fastCarDrive() {
    FlxG::sound->play(Paths::soundRandom("carPass", 0, 1), 0.7);
    // Dividing by the frame time makes the step per frame the same at any frame rate: 170 to 220
    // times 3 is 510 to 660 pixels. From -12600 the car reaches x 0 after some 20 to 25 frames.
    fastCar->velocity->set_x(FlxG::random->int_(170, 220) / FlxG::elapsed * 3);
    fastCarCanDrive = false;
    carTimer = make<FlxTimer>()->start(2, [self = Ref(this)] {
        self->resetFastCar();
        self->carTimer = nullptr;
    });
}

void Limo::resetFastCar() {
    fastCar->setPosition(-12600, FlxG::random->int_(140, 250));
    fastCar->velocity->set_x(0);
    fastCarCanDrive = true;
}

void Limo::openSubState(const Ref<FlxSubState>&) {
    // The two seconds must not run on during a pause. closeSubState resumes them and needs
    // get_paused to be still true then.
    if (get_paused() && carTimer) carTimer->active = false;
}

void Limo::closeSubState() {
    if (get_paused() && carTimer) carTimer->active = true;
}

void Limo::onEvent(const backend::SongEvent& event) {
    if (event.name == "Kill Henchmen") killHenchmen();
}

void Limo::killHenchmen() {
    // An event during the sweep or the return is ignored, so it neither counts nor restarts the
    // barrier.
    if (!limoMetalPole || limoKillingState != HenchmenKillState::WAIT) return;
    limoMetalPole->set_x(-400);
    limoMetalPole->visible = limoLight->visible = true;
    limoCorpse->visible = limoCorpseTwo->visible = false;
    limoKillingState = HenchmenKillState::KILLING;
    const double kills = backend::Achievements::addScore("roadkill_enthusiast");
    FlxG::log->add("Henchmen kills: " + Value(kills).toString());
}

void Limo::resetLimoKill() {
    for (const auto& part : {limoMetalPole, limoLight, limoCorpse, limoCorpseTwo}) {
        if (!part) continue;
        part->set_x(-500);
        part->visible = false;
    }
}

void Limo::dancersParenting() {
    if (!grpLimoDancers) return;
    // With the limousine at rest at -150 they stand at 170, 540, 910, 1280 and 1650. The sweep
    // relies on these places.
    for (size_t i = 0; i < grpLimoDancers->items.size(); ++i)
        if (const auto dancer = grpLimoDancers->items[i]) dancer->set_x(gap * double(i) + dancersDiff + bgLimo->x);
}

void Limo::update(double elapsed) {
    if (!bgLimo) return;
    clearParticles();
    // A positive speed drives to the left, a negative one to the right.
    const auto drive = [&] { bgLimo->set_x(bgLimo->x - limoSpeed * elapsed); };
    const auto enter = [&](HenchmenKillState state, double speed) {
        limoKillingState = state;
        limoSpeed = speed;
    };
    switch (limoKillingState) {
    case HenchmenKillState::WAIT:
        return;
    case HenchmenKillState::KILLING:
        sweep(elapsed);
        if (limoMetalPole->x <= FlxG::width * 2) return;
        resetLimoKill();
        return enter(HenchmenKillState::SPEEDING_OFFSCREEN, 800);
    case HenchmenKillState::SPEEDING_OFFSCREEN:
        // From 800 the speed turns negative after 0.2 seconds, so the limousine slips about 80
        // pixels to the left and then leaves on the right. The dancers stay where the sweep has
        // thrown them, out of view.
        limoSpeed -= 4000 * elapsed;
        drive();
        if (bgLimo->x > FlxG::width * 1.5) enter(HenchmenKillState::SPEEDING, 3000);
        return;
    case HenchmenKillState::SPEEDING:
        // It returns from the right at 3000, slows to no less than 1000 and runs past its resting
        // place to -275. From here the dancers ride along again.
        limoSpeed = std::max(limoSpeed - 2000 * elapsed, 1000.0);
        drive();
        if (bgLimo->x < -275) enter(HenchmenKillState::STOPPING, 800);
        return dancersParenting();
    case HenchmenKillState::STOPPING:
        // The distance left shrinks by the factor exp(-9 * elapsed), so the pace doesn't depend on
        // the frame rate. It would never quite reach zero, hence the snap into place within half a
        // pixel, after about 0.6 seconds.
        bgLimo->set_x(std::lerp(restingX, bgLimo->x, std::exp(-9 * elapsed)));
        if (std::floor(bgLimo->x + 0.5) == restingX) {
            bgLimo->set_x(restingX);
            limoKillingState = HenchmenKillState::WAIT;
        }
        return dancersParenting();
    }
}

// The barrier comes from the left and takes one after the other with it.
void Limo::sweep(double elapsed) {
    limoMetalPole->set_x(limoMetalPole->x + 5000 * elapsed);
    limoLight->set_x(limoMetalPole->x - 180);
    limoCorpse->set_x(limoLight->x - 50);
    limoCorpseTwo->set_x(limoLight->x + 35);
    for (int i = 0; i < int(grpLimoDancers->items.size()); ++i) {
        const auto dancer = grpLimoDancers->items[size_t(i)];
        // Dancer i stands at gap * i + 170 and is hit when the light has passed that point, the
        // third one at 910. Those already thrown are beyond 1.5 screen widths and are skipped.
        if (!dancer || dancer->x >= FlxG::width * 1.5 || limoLight->x <= gap * i + 170) continue;
        // The flying pieces start from the dancer's old position, so the hit must come before the
        // move.
        hit(i, *dancer);
        dancer->set_x(dancer->x + FlxG::width * 2);
    }
}

// The first and fourth dancers burst into pieces, the second and third uncover a body that moves
// with the barrier, and the fifth just vanishes.
void Limo::hit(int index, const objects::BackgroundDancer& dancer) {
    if (index == 0) FlxG::sound->play(Paths::sound("dancerdeath"), 0.5);
    if (index == 0 || index == 3) burst(dancer, index == 3 ? " 2 " : " ");
    if (index == 1) limoCorpse->visible = true;
    if (index == 2) limoCorpseTwo->visible = true;
}

void Limo::burst(const objects::BackgroundDancer& dancer, const std::string& variant) {
    const auto fly = [&](double x, double y, const std::string& part) {
        // The variant brings its own spaces, which gives "hench leg spin PINK" or "hench leg spin
        // 2 PINK".
        grpLimoParticles->add(
            moving("gore/noooooo", dancer.x + x, dancer.y + y, "hench " + part + " spin" + variant + "PINK"));
    };
    fly(200, 0, "leg");
    fly(160, 200, "arm");
    fly(0, 50, "head");
    const auto feathers = moving("gore/stupidBlood", dancer.x - 110, dancer.y + 20, "blood");
    feathers->flipX = true;
    feathers->angle = -57.5;
    grpLimoParticles->add(feathers);
}

void Limo::clearParticles() {
    const auto& particles = grpLimoParticles->items;
    // Backwards, because remove closes the gap and shifts the later entries down.
    for (size_t i = particles.size(); i-- > 0;) {
        const auto particle = particles[i];
        if (!particle) continue;
        if (const Ref<FlxAnimation> flight = particle->animation->curAnim; flight && !flight->finished) continue;
        particle->kill();
        grpLimoParticles->remove(particle, true);
        particle->destroy();
    }
}

STAGE("limo", Limo)

} // namespace states::stages

ENUM(states::stages::HenchmenKillState, "states.stages.HenchmenKillState", WAIT, KILLING, SPEEDING_OFFSCREEN, SPEEDING,
     STOPPING)

CLASS(states::stages::Limo, "states.stages.Limo", backend::BaseStage) {
    MEMBERS(grpLimoDancers, fastCar, fastCarCanDrive, limoKillingState, limoMetalPole, limoLight, limoCorpse,
            limoCorpseTwo, bgLimo, grpLimoParticles, dancersDiff, limoSpeed, carTimer, dancersParenting, fastCarDrive,
            killHenchmen, resetFastCar, resetLimoKill);
}
