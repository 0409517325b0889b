/*
 * Builds the arcade and lets its crowd and santa dance on beats and countdown ticks. A "Hey!"
 * event makes the lower crowd cheer. In story mode, if the cutscene hasn't been seen, the end of
 * the song goes through eggnogEndCutscene, which must call endSong itself on each path.
 */
#include "states/stages/Mall.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/PlayState.hpp"

namespace states::stages {

using backend::Paths;

void Mall::create() {
    const bool detailed = !backend::ClientPrefs::data->lowQuality;
    addBackdrop("christmas/bgWalls", -1000, -500, 0.2, 0.2, 0.8);
    if (detailed) {
        upperBoppers = addBackdrop("christmas/upperBop", -240, -90, 0.33, 0.33, 0.85, {"Upper Crowd Bob"});
        addBackdrop("christmas/bgEscalator", -1100, -600, 0.3, 0.3, 0.9);
    }
    addProp("christmas/christmasTree", 370, -250, 0.4, 0.4);
    add(bottomBoppers = make<objects::MallCrowd>(-300, 140));
    bottomBoppers->endless = true;
    addBackdrop("christmas/fgSnow", -600, 700);
    santa = addProp("christmas/santa", -840, 150, 1, 1, 1, {"santa idle in fear"});

    Paths::sound("Lights_Shut_off");
    setDefaultGF("gf-christmas");
    if (get_isStoryMode() && !get_seenCutscene()) setEndCallback([self = Ref(this)] { self->eggnogEndCutscene(); });
}

void Mall::everyoneDance() {
    // The list needs a single type, so the crowd is converted to its base class.
    for (const Ref<::objects::BGSprite>& dancer : {upperBoppers, Ref<::objects::BGSprite>(bottomBoppers), santa})
        if (dancer) dancer->dance(true);
}

void Mall::onEvent(const backend::SongEvent& event) {
    if (event.name != "Hey!") return;
    const std::string who = toLower(trim(event.value1));
    // These names mean the cheer is for the boyfriend alone. Case and outer blanks don't matter,
    // so " BF " counts too; any other value, even an empty one, makes the crowd cheer.
    if (who == "0" || who == "bf" || who == "boyfriend") return;
    bottomBoppers->animation->play("hey", true);
    bottomBoppers->heyTimer = event.number2.value_or(0);
}

void Mall::eggnogEndCutscene() {
    const std::string next = Paths::formatToSongPath(PlayState::storyPlaylist[1]);
    if (next != "winter-horrorland") return void(endSong());
    FlxG::sound->play(Paths::sound("Lights_Shut_off"));
    addSheet(FlxColor::BLACK);
    get_camHUD()->visible = false;
    set_inCutscene(true);
    set_canPause(false);
    // The song ends after 1.5 seconds in the dark. Pausing stays off until then.
    make<FlxTimer>()->start(1.5, [self = Ref(this)] { self->endSong(); });
}

STAGE("mall", Mall)

} // namespace states::stages

CLASS(states::stages::Mall, "states.stages.Mall", backend::BaseStage) {
    MEMBERS(upperBoppers, bottomBoppers, santa, everyoneDance, eggnogEndCutscene);
}
