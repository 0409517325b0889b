/*
 * Lays out a plain stage and runs a spotlight with fog, driven by one chart event. eventPushed
 * prepares the dark sheet, the light and the fog, all hidden; onEvent then shows them, moves the
 * light between the singers or switches everything off. Fog fades share one tween, so a new one
 * takes the place of the last.
 */
#include "states/stages/StageWeek1.hpp"

#include "backend/ClientPrefs.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "objects/Character.hpp"

namespace states::stages {

void StageWeek1::create() {
    addBackdrop("stageback", -600, -200, 0.9, 0.9);
    addBackdrop("stagefront", -650, 600, 0.9, 0.9, 1.1);
    if (backend::ClientPrefs::data->lowQuality) return;
    addProp("stage_light", -125, -100, 0.9, 0.9, 1.1);
    addProp("stage_light", 1225, -100, 0.9, 0.9, 1.1)->flipX = true;
    addBackdrop("stagecurtains", -500, -300, 1.3, 1.3, 0.9);
}

void StageWeek1::eventPushed(const Ref<Record>& event) {
    if (event->get("event") != "Dadbattle Spotlight") return;
    dadbattleBlack = addSheet(int(0xFF000000));
    dadbattleBlack->set_alpha(0.25);
    dadbattleLight = addProp("spotlight", 400, -400);
    dadbattleLight->set_alpha(0.375);
    dadbattleLight->set_blend(BlendMode::ADD);
    add(dadbattleFog = make<objects::DadBattleFog>());
    dadbattleBlack->visible = dadbattleLight->visible = dadbattleFog->visible = false;
}

// 1 switches it on, 2 moves it to the opponent, 3 to the player, anything else switches it off.
void StageWeek1::onEvent(const backend::SongEvent& event) {
    // The fog is made last in eventPushed, so once it exists the sheet and the light do too.
    if (event.name != "Dadbattle Spotlight" || !dadbattleFog) return;
    const int mode = event.mode();
    if (mode < 1 || mode > 3) return turnOff();
    if (mode == 1) {
        dadbattleBlack->visible = dadbattleLight->visible = dadbattleFog->visible = true;
        // The step is relative, and turnOff takes the same 0.12 back: 0.9 becomes 1.02 and then
        // 0.9 again. A 1 therefore needs one switch-off to match it.
        set_defaultCamZoom(get_defaultCamZoom() + 0.12);
    }
    // Mode 1 comes through here as well, so the light starts out on the opponent.
    if (const auto singer = mode == 3 ? get_boyfriend() : get_dad()) lightUp(*singer);
    fadeFog(0.7, 1.5, FlxEase::quadInOut, nullptr);
}

void StageWeek1::lightUp(const ::objects::Character& singer) {
    const auto light = dadbattleLight;
    light->set_alpha(0); // it blinks when it moves
    make<FlxTimer>()->start(0.12, [light] { light->set_alpha(0.375); });
    // Centres the light on the singer and puts its lower edge 50 pixels below theirs. With a
    // midpoint of 700 and a light 400 wide, x is 500.
    light->setPosition(singer.getGraphicMidpoint()->x - light->width / 2,
                       singer.y + singer.height - light->height + 50);
}

void StageWeek1::turnOff() {
    dadbattleBlack->visible = dadbattleLight->visible = false;
    set_defaultCamZoom(get_defaultCamZoom() - 0.12);
    // The fog turns invisible only when its fade is complete, or it would vanish at once.
    fadeFog(0, 0.7, nullptr, [fog = dadbattleFog] { fog->visible = false; });
}

void StageWeek1::fadeFog(double alpha, double seconds, const Function& ease, const Function& onComplete) {
    // A cancelled tween doesn't call onComplete, so an unfinished switch-off can't hide fog that
    // has just been switched on again.
    if (fogFade) fogFade->cancel();
    fogFade = FlxTween::tween(dadbattleFog, {{"alpha", alpha}}, seconds, {.ease = ease, .onComplete = onComplete});
}

STAGE("stage", StageWeek1)

} // namespace states::stages

CLASS(states::stages::StageWeek1, "states.stages.StageWeek1", backend::BaseStage) {
    MEMBERS(dadbattleBlack, dadbattleLight, dadbattleFog);
}
