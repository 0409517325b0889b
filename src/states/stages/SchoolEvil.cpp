/*
 * Sets up one animated or still backdrop with a trail behind the opponent, and ghouls that fly
 * past when the chart asks for them. eventPushed makes the ghouls hidden, onEvent shows them, and
 * the end of their flight hides them again. On a first story showing with a dialogue, a chain of
 * timers and a sound callback leads from schoolIntro through breakMask to openDialogue, with the
 * HUD hidden until the end.
 */
#include "states/stages/SchoolEvil.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "cutscenes/DialogueBox.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxTrail.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"

namespace states::stages {

using backend::Paths;

void SchoolEvil::create() {
    PixelStage::create();
    const bool detailed = !backend::ClientPrefs::data->lowQuality;
    const auto school = detailed ? addProp("weeb/animatedEvilSchool", 400, 200, 0.8, 0.9, 1, {"background 2"}, true)
                                 : addProp("weeb/animatedEvilSchool_low", 400, 200, 0.8, 0.9);
    school->scale->set(PlayState::daPixelZoom, PlayState::daPixelZoom);
    school->antialiasing = false;
    school->endless = true;
    setDefaultGF("gf-pixel");
    FlxG::sound->playMusic(Paths::music("LunchboxScary"), 0.0);
    FlxG::sound->music->fadeIn(1, 0, 0.8);
    if (!get_isStoryMode() || get_seenCutscene()) return;
    initDoof();
    // openDialogue adds doof without testing it, so the intro may be registered only when initDoof
    // has made a box.
    if (doof) setStartCallback([self = Ref(this)] { self->schoolIntro(); });
}

void SchoolEvil::createPost() {
    PixelStage::createPost();
    addBehindDad(make<FlxTrail>(get_dad()));
}

void SchoolEvil::eventPushed(const Ref<Record>& event) {
    // Leaving here keeps bgGhouls null in low quality, which is what onEvent tests before it
    // touches them.
    if (event->get("event") != "Trigger BG Ghouls" || backend::ClientPrefs::data->lowQuality) return;
    const std::string flight = "BG freaks glitch instance";
    bgGhouls = make<::objects::BGSprite>("weeb/bgGhouls", -100, 190, 0.9, 0.9, List<std::string>{flight});
    bgGhouls->setGraphicSize(int(bgGhouls->width * PlayState::daPixelZoom));
    bgGhouls->updateHitbox();
    bgGhouls->visible = bgGhouls->antialiasing = false;
    // The sprite holds this callback through its animation, so a strong reference to the sprite
    // would keep it alive for good.
    bgGhouls->animation->finishCallback = [ghouls = Weak(bgGhouls), flight](const std::string& finished) {
        if (finished == flight) ghouls->visible = false;
    };
    addBehindGF(bgGhouls);
}

void SchoolEvil::onEvent(const backend::SongEvent& event) {
    if (event.name != "Trigger BG Ghouls" || !bgGhouls) return;
    // The flight is restarted from its beginning, so a second event during a flight doesn't carry
    // on from the middle.
    bgGhouls->dance(true);
    bgGhouls->visible = true;
}

void SchoolEvil::schoolIntro() {
    set_inCutscene(true);
    get_camHUD()->visible = false;
    const auto red = addSheet(int(0xFFFF1B31));
    const auto senpai = make<FlxSprite>();
    senpai->set_frames(Paths::getSparrowAtlas("weeb/senpaiCrazy"));
    senpai->animation->addByPrefix("idle", "Senpai Pre Explosion", 24, false);
    senpai->setGraphicSize(int(senpai->width * PlayState::daPixelZoom));
    senpai->scrollFactor->set();
    senpai->updateHitbox();
    senpai->screenCenter();
    senpai->set_x(senpai->x + 300);
    senpai->set_alpha(0);
    // The red sheet stands alone for 2.1 seconds. Then seven steps of 0.3 seconds raise the alpha
    // from 0 by 0.15 each, enough to reach full, and breakMask follows about 4.2 seconds after the
    // start.
    make<FlxTimer>()->start(2.1, [self = Ref(this), senpai, red] {
        self->add(senpai);
        constexpr int steps = 7;
        const auto appear = [self, senpai, red](const Ref<FlxTimer>& timer) {
            senpai->set_alpha(senpai->alpha + 0.15);
            if (timer->get_loopsLeft() == 0) self->breakMask(senpai, red);
        };
        make<FlxTimer>()->start(0.3, appear, steps);
    });
}

// All turns white, and when the sound is over, the dialogue comes.
void SchoolEvil::breakMask(const Ref<FlxSprite>& senpai, const Ref<FlxSprite>& red) {
    senpai->animation->play("idle");
    // The fade starts 3.2 seconds into the sound and takes 1.6, so the screen is fully white at
    // 4.8 if the sound lasts that long.
    const auto white = make<FlxTimer>()->start(3.2, [] { FlxG::get_camera()->fade(FlxColor::WHITE, 1.6); });
    FlxG::sound->play(Paths::sound("Senpai_Dies"), 1, false, {}, true, [self = Ref(this), senpai, red, white] {
        // Should the sound end before 3.2 seconds are over, this keeps the white fade from
        // starting on top of the dialogue.
        white->cancel();
        for (const auto& part : {senpai, red}) {
            self->remove(part);
            part->destroy();
        }
        self->openDialogue();
    });
}

void SchoolEvil::openDialogue() {
    constexpr double seconds = 0.01;
    // Runs the white fade backwards, forced so that it replaces the one breakMask began; without
    // it the camera would stay white.
    FlxG::get_camera()->fade(FlxColor::WHITE, seconds, true, {}, true);
    make<FlxTimer>()->start(seconds, [self = Ref(this)] {
        self->add(self->doof);
        self->get_camHUD()->visible = true;
    });
}

STAGE("schoolEvil", SchoolEvil)

} // namespace states::stages

CLASS(states::stages::SchoolEvil, "states.stages.SchoolEvil", states::stages::PixelStage) {
    MEMBERS(bgGhouls, schoolIntro);
}
