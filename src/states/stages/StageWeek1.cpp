#include "states/stages/StageWeek1.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/MusicBeatState.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "objects/Character.hpp"

#include <cmath>

namespace states::stages {

using ::objects::BGSprite;

void StageWeek1::create() {
    constexpr struct {
        const char* image;
        double x, y, scroll, size;
        bool mirrored, detail;
    } layers[] = {
        {"stageback", -600, -200, 0.9, 1, false, false},      {"stagefront", -650, 600, 0.9, 1.1, false, false},
        {"stage_light", -125, -100, 0.9, 1.1, false, true},   {"stage_light", 1225, -100, 0.9, 1.1, true, true},
        {"stagecurtains", -500, -300, 1.3, 0.9, false, true},
    };
    for (const auto& layer : layers) {
        if (layer.detail && backend::ClientPrefs::data->lowQuality) continue;
        const auto sprite = make<BGSprite>(layer.image, layer.x, layer.y, layer.scroll, layer.scroll);
        if (layer.size != 1) {
            sprite->setGraphicSize(int(sprite->width * layer.size));
            sprite->updateHitbox();
        }
        sprite->flipX = layer.mirrored;
        add(sprite);
    }
}

void StageWeek1::eventPushed(const Ref<Record>& event) {
    if (event->get("event") != "Dadbattle Spotlight") return;
    dadbattleBlack = make<BGSprite>("", -800, -400, 0, 0);
    dadbattleBlack->makeGraphic(FlxG::width * 2, FlxG::height * 2, int(0xFF000000));
    dadbattleBlack->set_alpha(0.25);
    dadbattleLight = make<BGSprite>("spotlight", 400, -400);
    dadbattleLight->set_alpha(0.375);
    dadbattleLight->set_blend(BlendMode::ADD);
    dadbattleFog = make<objects::DadBattleFog>();
    for (const Ref<FlxSprite>& part :
         std::initializer_list<Ref<FlxSprite>>{dadbattleBlack, dadbattleLight, dadbattleFog}) {
        part->visible = false;
        add(part);
    }
}

// 1 switches it on, 2 moves it to the opponent, 3 to the player, anything else switches it off.
void StageWeek1::eventCalled(const std::string& name, const std::string&, const std::string&,
                             const Maybe<double>& number, const Maybe<double>&, double) {
    if (name != "Dadbattle Spotlight" || !dadbattleFog) return;
    const double mode = std::floor(number.value_or(0) + 0.5);
    if (mode != 1 && mode != 2 && mode != 3) return turnOff();
    if (mode == 1) {
        dadbattleBlack->visible = dadbattleLight->visible = dadbattleFog->visible = true;
        set_defaultCamZoom(get_defaultCamZoom() + 0.12);
    }
    if (const auto singer = mode == 3 ? get_boyfriend() : get_dad()) lightUp(*singer);
    fadeFog(0.7, 1.5, FlxEase::quadInOut, nullptr);
}

void StageWeek1::lightUp(const ::objects::Character& singer) {
    const auto light = dadbattleLight;
    light->set_alpha(0); // it blinks when it moves
    make<FlxTimer>()->start(0.12, [light] { light->set_alpha(0.375); });
    light->setPosition(singer.getGraphicMidpoint()->x - light->width / 2,
                       singer.y + singer.height - light->height + 50);
}

void StageWeek1::turnOff() {
    dadbattleBlack->visible = dadbattleLight->visible = false;
    set_defaultCamZoom(get_defaultCamZoom() - 0.12);
    fadeFog(0, 0.7, nullptr, [fog = dadbattleFog] { fog->visible = false; });
}

void StageWeek1::fadeFog(double alpha, double seconds, const Function& ease, const Function& onComplete) {
    if (fogFade) fogFade->cancel();
    fogFade = FlxTween::tween(dadbattleFog, {{"alpha", alpha}}, seconds, {.ease = ease, .onComplete = onComplete});
}

} // namespace states::stages

CLASS(states::stages::StageWeek1, "states.stages.StageWeek1", backend::BaseStage) {
    MEMBERS(dadbattleBlack, dadbattleLight, dadbattleFog, create, eventPushed, eventCalled);
}
