/*
 * Builds the dark arcade and, for the first showing of "winter-horrorland" in story mode, puts a
 * cutscene before the countdown. The cutscene takes the place of the normal start, so its last
 * step has to call startCountdown.
 */
#include "states/stages/MallEvil.hpp"

#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxColor.hpp"

namespace states::stages {

void MallEvil::create() {
    addBackdrop("christmas/evilBG", -400, -500, 0.2, 0.2, 0.8);
    addProp("christmas/evilTree", 300, -300, 0.2, 0.2);
    addBackdrop("christmas/evilSnow", -200, 700);
    setDefaultGF("gf-christmas");
    if (get_isStoryMode() && !get_seenCutscene() && get_songName() == "winter-horrorland")
        setStartCallback([self = Ref(this)] { self->winterHorrorlandCutscene(); });
}

void MallEvil::winterHorrorlandCutscene() {
    get_camHUD()->visible = false;
    set_inCutscene(true);
    FlxG::sound->play(backend::Paths::sound("Lights_Turn_On"));
    const auto camera = FlxG::get_camera();
    camera->set_zoom(1.5);
    camera->focusOn(make<FlxPoint>(400, -2050));
    const auto black = addSheet(FlxColor::BLACK);
    FlxTween::tween(black, {{"alpha", 0}}, 0.7, {.onComplete = [self = Ref(this), black] { self->remove(black); }});
    // The black sheet has faded after 0.7 seconds, so the view is clear when this fires at 0.8.
    // The zoom then eases from 1.5 to the stage's own value, and the countdown begins about 3.3
    // seconds after the start.
    make<FlxTimer>()->start(0.8, [self = Ref(this), camera] {
        self->get_camHUD()->visible = true;
        FlxTween::tween(camera, {{"zoom", self->get_defaultCamZoom()}}, 2.5,
                        {.ease = FlxEase::quadInOut, .onComplete = [self] { self->startCountdown(); }});
    });
}

STAGE("mallEvil", MallEvil)

} // namespace states::stages

CLASS(states::stages::MallEvil, "states.stages.MallEvil", backend::BaseStage) { MEMBERS(winterHorrorlandCutscene); }
