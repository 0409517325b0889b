#pragma once

#include "backend/MusicBeatState.hpp"

class FlxSprite;

namespace states {

// The hub: from here the player gets to every other screen, and back.
class MainMenuState : public backend::MusicBeatState {
public:
    static inline std::string vexilEngineVersion = "0.7.3";
    static inline int curSelected = 0;

    void create() override;
    void update(double elapsed) override;
    void changeItem(int step = 0);

    Ref<GroupFor<FlxSprite>> menuItems;
    List<std::string> optionShit = {"story_mode", "freeplay", "mods", "awards", "credits", "donate", "options"};
    Ref<FlxSprite> magenta; // flickers when an entry is chosen
    Ref<FlxObject> camFollow;
    bool selectedSomethin = false;

private:
    void addItems();
    void addVersions();
    void raiseMusic(double elapsed) const;
    void handleInput();
    void accept();
    void openChosen() const;
};

} // namespace states
