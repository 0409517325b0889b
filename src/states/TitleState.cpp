#include "states/TitleState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Highscore.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"

namespace states {

void TitleState::create() {
    backend::Paths::clearStoredMemory();
    backend::Mods::pushGlobalMods();
    backend::Mods::loadTopMod();
    FlxG::save->bind("brisko", backend::CoolUtil::getSavePath());
    backend::ClientPrefs::loadPrefs();
    backend::Highscore::load();

    const auto background = make<FlxSprite>(0, 0, Value(backend::Paths::image("menuDesat")));
    background->set_color(int(0xFF7A4FB5));
    add(background);
    const auto logo = make<FlxSprite>();
    logo->set_frames(backend::Paths::getSparrowAtlas("logoBumpin"));
    logo->animation->addByPrefix("bump", "logo bumpin", 24);
    logo->animation->play("bump");
    logo->updateHitbox();
    logo->screenCenter();
    add(logo);
    MusicBeatState::create();
}

} // namespace states

CLASS(states::TitleState, "states.TitleState", backend::MusicBeatState) {
    STATICS(muteKeys, volumeDownKeys, volumeUpKeys);
}
