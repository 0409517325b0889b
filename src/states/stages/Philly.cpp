/*
 * Builds the roof over the town, lights its windows in a new colour on every fourth beat and lets
 * them fade until the next. For songs with the "Philly Glow" event, eventPushed prepares hidden
 * layers behind the street, and onEvent shows, recolours or hides them. The windows and the glow
 * draw from the same list of colours, but each remembers its own last one. Without that event the
 * glow fields stay null, which update and onEvent test for.
 */
#include "states/stages/Philly.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"

#include <cmath>

namespace states::stages {

using backend::ClientPrefs;
using ::objects::BGSprite;
using ::objects::Character;

namespace {
// The colour with each channel changed by that rule.
template <class Rule> int repainted(int color, const Rule& rule) {
    // Adding a half before floor rounds to the nearest whole number.
    const auto channel = [&](int shift) { return toInt(std::floor(rule(color >> shift & 0xFF) + 0.5)); };
    return FlxColor::fromRGB(channel(16), channel(8), channel(0));
}

// Pulls each channel towards the brightest one, which keeps the hue and the brightness. At 0.5 the
// channels 49, 162, 253 become 151, 208, 253.
int paler(int color, double saturation) {
    const int brightest = std::max({color >> 16 & 0xFF, color >> 8 & 0xFF, color & 0xFF});
    return repainted(color, [=](int channel) { return brightest - (brightest - channel) * saturation; });
}

// Scales the channels alike: at 0.5, 49, 162, 253 become 25, 81, 127.
int darker(int color, double brightness) {
    return repainted(color, [=](int channel) { return channel * brightness; });
}
} // namespace

void Philly::create() {
    const bool detailed = !ClientPrefs::data->lowQuality;
    if (detailed) addBackdrop("philly/sky", -100, (720 - FlxG::height) / 10.0, 0.1, 0.1); // higher in high windows
    addBackdrop("philly/city", -10, 0, 0.3, 0.3, 0.85);
    phillyLightsColors = {int(0xFF31A2FD), int(0xFF31FD8C), int(0xFFFB33F5), int(0xFFFD4531), int(0xFFFBA633)};
    phillyWindow = addBackdrop("philly/window", -10, 0, 0.3, 0.3, 0.85);
    phillyWindow->set_alpha(0);
    if (detailed) addBackdrop("philly/behindTrain", -40, 50);
    add(phillyTrain = make<objects::PhillyTrain>(2000, 360));
    phillyStreet = addBackdrop("philly/street", -40, 50);
}

void Philly::update(double) {
    // The crochet is the length of a beat in milliseconds. At 600 the windows lose 0.9 of their
    // alpha per second and are dark after about 1.1 seconds, well before the next light 2.4
    // seconds on. Flixel keeps alpha from falling below 0.
    phillyWindow->set_alpha(phillyWindow->alpha - backend::Conductor::crochet / 1000 * FlxG::elapsed * 1.5);
    if (!phillyGlowParticles) return;
    const auto& particles = phillyGlowParticles->items;
    // Backwards, so that removing one doesn't make the loop skip its neighbour.
    for (size_t i = particles.size(); i-- > 0;) {
        const auto particle = particles[i];
        if (!particle || particle->alpha > 0) continue;
        particle->kill();
        phillyGlowParticles->remove(particle, true);
        particle->destroy();
    }
}

// One that isn't on now.
int Philly::nextColor(int& light) {
    // The current index is left out of the draw: after 2 it can be 0, 1, 3 or 4. At -1 nothing is
    // left out. The result is written back through the reference.
    light = FlxG::random->int_(0, int(phillyLightsColors.size()) - 1, {light});
    return phillyLightsColors[size_t(light)];
}

void Philly::beatHit() {
    phillyTrain->beatHit(curBeat);
    if (curBeat % 4 != 0) return;
    phillyWindow->set_color(nextColor(curLight));
    phillyWindow->set_alpha(1);
}

void Philly::openSubState(const Ref<FlxSubState>&) {
    if (get_paused()) phillyTrain->sound->pause();
}

void Philly::eventPushed(const Ref<Record>& event) {
    if (event->get("event") != "Philly Glow") return;
    // Taken before anything is inserted. Each insert pushes the street one place on, so the four
    // layers end up directly behind it, in the order of the array, and the black covers the town
    // but not the street.
    const int street = get_members().indexOf(phillyStreet);
    // Twice the screen in both directions and begun half a screen early, so it reaches half a
    // screen past each edge.
    blammedLightsBlack = make<FlxSprite>(-FlxG::width * 0.5, -FlxG::height * 0.5);
    blammedLightsBlack->makeGraphic(FlxG::width * 2, FlxG::height * 2, FlxColor::BLACK);
    phillyGlowGradient = make<objects::PhillyGlowGradient>(-400, 225);
    if (!ClientPrefs::data->flashing) phillyGlowGradient->intendedAlpha = 0.7;
    backend::Paths::image("philly/particle");
    phillyGlowParticles = make<GroupFor<objects::PhillyGlowParticle>>();
    // The black hides the ordinary windows, so the glow has its own copy in front of it, at the
    // same place and scale.
    phillyWindowEvent = make<BGSprite>("philly/window", phillyWindow->x, phillyWindow->y, 0.3, 0.3);
    phillyWindowEvent->setGraphicSize(int(phillyWindowEvent->width * 0.85));
    phillyWindowEvent->updateHitbox();
    phillyWindowEvent->endless = true;
    const Ref<FlxBasic> layers[] = {blammedLightsBlack, phillyGlowGradient, phillyGlowParticles, phillyWindowEvent};
    for (int i = 0; i < 4; ++i) insert(street + i, layers[i]);
    showGlow(false);
}

// 0 switches the glow off, 1 on or to the next colour, 2 lets particles fly.
void Philly::onEvent(const backend::SongEvent& event) {
    if (event.name != "Philly Glow" || !phillyGlowGradient) return;
    // Modes below 0 count as 0, and those above 2 do nothing.
    const int mode = event.mode();
    if (mode <= 0) stopGlow();
    else if (mode == 1) glowInNextColor();
    else if (mode == 2) burst();
}

void Philly::doFlash() {
    // With flashing off the flash is still there, but half transparent.
    FlxG::get_camera()->flash(ClientPrefs::data->flashing ? FlxColor::WHITE : int(0x80FFFFFF), 0.15, nullptr, true);
}

void Philly::switchGlow(bool on) {
    doFlash();
    if (ClientPrefs::data->camZooms) {
        const auto scene = FlxG::get_camera(), hud = get_camHUD();
        scene->set_zoom(scene->zoom + 0.5);
        hud->set_zoom(hud->zoom + 0.1);
    }
    showGlow(on);
}

void Philly::showGlow(bool shown) {
    blammedLightsBlack->set_alpha(1); // a script may have faded it
    blammedLightsBlack->visible = phillyWindowEvent->visible = shown;
    phillyGlowGradient->visible = phillyGlowParticles->visible = shown;
}

void Philly::glowInNextColor() {
    const int color = nextColor(curLightEvent);
    const bool flashing = ClientPrefs::data->flashing;
    // Switching on brings its own flash and zoom. If the glow is on already, the change of colour
    // flashes in the new colour instead, with its alpha byte set to 0x40, a quarter; with flashing
    // off there is none.
    if (!phillyGlowGradient->visible) switchGlow(true);
    else if (flashing) FlxG::get_camera()->flash((color & 0xFFFFFF) | 0x40000000, 0.5, nullptr, true);

    for (const auto& singer : {get_boyfriend(), get_gf(), get_dad()})
        if (singer) singer->set_color(paler(color, flashing ? 0.75 : 0.5));
    // Particles already in the air change too, so that they match those of the next burst.
    for (const auto& particle : phillyGlowParticles->items)
        if (particle) particle->set_color(color);
    phillyGlowGradient->set_color(color);
    phillyWindowEvent->set_color(color);
    phillyStreet->set_color(darker(color, 0.5));
}

void Philly::stopGlow() {
    if (!phillyGlowGradient->visible) return;
    switchGlow(false);
    // Forgets the last colour, so the next glow may begin with any of them.
    curLightEvent = -1;
    // In Flixel white is no tint at all, so this gives the picture its own colours back.
    phillyStreet->set_color(FlxColor::WHITE);
    // Those who were replaced meanwhile, too.
    for (const auto& group : {get_boyfriendGroup(), get_gfGroup(), get_dadGroup()})
        for (const auto& member : group->members)
            if (const auto singer = member.as<Character>()) singer->set_color(FlxColor::WHITE);
}

void Philly::burst() {
    phillyGlowGradient->bop();
    if (ClientPrefs::data->lowQuality) return;
    const auto random = FlxG::random;
    const int columns = random->int_(8, 12);
    const double width = phillyGlowGradient->width / columns;
    const int color = phillyLightsColors[size_t(curLightEvent)]; // none while it is off
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < columns; ++column) {
            // Each particle strays up to a fifth of a column to either side. With 8 to 12 columns,
            // three rows make 24 to 36 of them.
            const double x = -400 + width * column + random->float_(-width / 5, width / 5);
            // The rows are 40 apart but stray by up to 125, so they blend into one cloud from 200
            // to 405 below originalY.
            const double y = phillyGlowGradient->originalY + 200 + 40 * row + random->float_(0, 125);
            phillyGlowParticles->add(make<objects::PhillyGlowParticle>(x, y, color));
        }
}

STAGE("philly", Philly)

} // namespace states::stages

CLASS(states::stages::Philly, "states.stages.Philly", backend::BaseStage) {
    MEMBERS(phillyLightsColors, phillyWindow, phillyStreet, phillyTrain, curLight, blammedLightsBlack,
            phillyGlowGradient, phillyGlowParticles, phillyWindowEvent, curLightEvent, doFlash);
}
