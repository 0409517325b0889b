#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"

class FlxText;
class FlxTween;

namespace objects {
class Bar;
}

namespace states {

// The achievements in a grid: what they are for, and how far the player has come.
class AchievementsMenuState : public backend::MusicBeatState {
public:
    AchievementsMenuState();
    ~AchievementsMenuState() override;

    void create() override;
    void update(double elapsed) override;

    // One entry: `name` (its id), `displayName`, `description`, `curProgress`, `maxProgress`, `decProgress`,
    // `unlocked`, `ID` and `mod`.
    Ref<Record> makeAchievement(const std::string& id, const Ref<Record>& data, bool unlocked,
                                const Maybe<std::string>& mod = {}) const;
    static int sortByID(const Ref<Record>& a, const Ref<Record>& b);
    void _changeSelection();
    void moveBar(double percent);

    int curSelected = 0;
    List<Ref<Record>> options;
    Ref<FlxSpriteGroup> grpOptions; // their icons
    Ref<FlxText> nameText, descText, progressTxt;
    Ref<objects::Bar> progressBar;
    Ref<FlxObject> camFollow;
    Watched<int, AchievementsMenuState> MAX_PER_ROW{4};
    int set_MAX_PER_ROW(int value) { return MAX_PER_ROW = std::max(value, 1); }
    bool goingBack = false;
    Ref<FlxTween> barTween;

private:
    void listAchievements();
    void addIcons();
    void addPanel();
    void followChosen() const;
    void moveInRow(int step);
    void moveToRow(int step);
};

} // namespace states
