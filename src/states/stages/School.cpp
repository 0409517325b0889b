/*
 * Stacks the school's pixel layers from back to front, starts the sound that goes with the song
 * and keeps the girls dancing to the beat. On a first story showing, create registers schoolIntro
 * as the start callback; that runs a timed fade and ends in either the dialogue box or the
 * countdown. The girls are made last and not in low quality, so the beat and event handlers test
 * for them before use.
 */
#include "states/stages/School.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "cutscenes/DialogueBox.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/PlayState.hpp"

namespace states::stages {

using backend::Paths;

void School::create() {
    PixelStage::create();
    addScenery();
    setDefaultGF("gf-pixel");
    const bool isRoses = get_songName() == "roses";
    if (get_songName() == "senpai") {
        FlxG::sound->playMusic(Paths::music("Lunchbox"), 0.0);
        FlxG::sound->music->fadeIn(1, 0, 0.8);
    } else if (isRoses) FlxG::sound->play(Paths::sound("ANGRY_TEXT_BOX"));
    if (!get_isStoryMode() || get_seenCutscene()) return;
    if (isRoses) FlxG::sound->play(Paths::sound("ANGRY"));
    initDoof();
    setStartCallback([self = Ref(this)] { self->schoolIntro(); });
}

// All layers are as wide as the sky, or a share of that.
void School::addScenery() {
    const bool detailed = !backend::ClientPrefs::data->lowQuality;
    const auto sky = addProp("weeb/weebSky", 0, 0, 0.1, 0.1);
    // The width is taken once, when the lambda is made, so scaling the sky itself doesn't change
    // what later layers get. A sky 300 wide at a zoom of 6 would give 1800, and a share of 0.8
    // then 1440.
    const auto fit = [width = int(sky->width * PlayState::daPixelZoom)](const Ref<FlxSprite>& layer, double share = 1) {
        layer->setGraphicSize(int(width * share));
        layer->updateHitbox();
        layer->antialiasing = false;
    };
    const auto school = addProp("weeb/weebSchool", -200, 0, 0.6, 0.9);
    const auto street = addProp("weeb/weebStreet", -200, 0, 0.95, 0.95);
    for (const auto& layer : {sky, school, street}) {
        fit(layer);
        layer->endless = true;
    }
    if (detailed) fit(addProp("weeb/weebTreesBack", -30, 130, 0.9, 0.9), 0.8);
    const auto trees = make<FlxSprite>(-580, -800);
    trees->set_frames(Paths::getPackerAtlas("weeb/weebTrees"));
    trees->animation->add("treeLoop", backend::CoolUtil::numberArray(19), 12);
    trees->animation->play("treeLoop");
    trees->scrollFactor->set(0.85, 0.85);
    fit(trees, 1.4);
    add(trees);
    // In low quality bgGirls stays null from here on.
    if (!detailed) return;
    fit(addProp("weeb/petals", -200, -40, 0.85, 0.85, 1, {"PETALS ALL"}, true));
    bgGirls = make<objects::BackgroundGirls>(-100, 190);
    bgGirls->scrollFactor->set(0.9, 0.9);
    add(bgGirls);
}

void School::onEvent(const backend::SongEvent& event) {
    if (event.name == "BG Freaks Expression" && bgGirls) bgGirls->swapDanceType();
}

void School::beatHit() {
    if (bgGirls) bgGirls->dance();
}

// The screen comes out of the dark, but for an angry prince.
void School::schoolIntro() {
    set_inCutscene(true);
    const auto black = addSheet(FlxColor::BLACK);
    // A hidden sheet still goes through the timer, so the other songs wait the same 7 × 0.3 = 2.1
    // seconds before anything follows.
    black->visible = get_songName() == "senpai";
    constexpr int steps = 7;
    const auto fade = [self = Ref(this), black](const Ref<FlxTimer>& timer) {
        black->set_alpha(black->alpha - 0.15);
        // Six steps take an alpha of 1 down to 0.1 and the seventh uses up the rest; that last
        // tick alone passes this line, so the dialogue or countdown starts once.
        if (timer->get_loopsLeft() > 0) return;
        if (self->doof) self->add(self->doof);
        else self->startCountdown();
        self->remove(black);
        black->destroy();
    };
    make<FlxTimer>()->start(0.3, fade, steps);
}

STAGE("school", School)

} // namespace states::stages

CLASS(states::stages::School, "states.stages.School", states::stages::PixelStage) { MEMBERS(bgGirls, schoolIntro); }
