/*
 * Keeps what the story menu has on screen and the choice made in it. The statics outlive a visit,
 * so that the next one begins with the same week and difficulty, while the other fields last as
 * long as the state. WeekView adds the title, songs, figures and scenery of the chosen week.
 */
#pragma once

#include "backend/MusicBeatState.hpp"
#include "states/WeekView.hpp"

class FlxTween;

namespace backend {
class WeekData;
}
namespace objects {
class MenuItem;
}

namespace states {

// The list of weeks. Starts one in story mode.
class StoryMenuState : public backend::MusicBeatState, public WeekView {
public:
    static inline int curWeek = 0;         // a place in the list shown
    static inline Map<bool> weekCompleted; // by file name
    static inline std::string lastDifficultyName;

    StoryMenuState();
    ~StoryMenuState() override;

    void create() override;
    void update(double elapsed) override;
    void closeSubState() override;

    void changeWeek(int change = 0);
    void changeDifficulty(int change = 0);
    void selectWeek();
    void updateText();
    static bool weekIsLocked(const std::string& name);

    Ref<FlxText> scoreText;
    // A place in Difficulty::list, whose contents change with the week.
    int curDifficulty = 1;
    Ref<GroupFor<objects::MenuItem>> grpWeekText;
    Ref<GroupFor<FlxSprite>> grpLocks; // each with the place of its week as ID
    Ref<FlxGroup> difficultySelectors;
    Ref<FlxSprite> sprDifficulty, leftArrow, rightArrow;
    List<Ref<backend::WeekData>> loadedWeeks;
    bool movedBack = false, selectedWeek = false, stopspamming = false;
    // Null unless the difficulty's picture is moving in.
    Ref<FlxTween> tweenDifficulty;
    // The number on show, which runs after the stored one.
    int lerpScore = 0, intendedScore = 0;

private:
    void addWeeks();
    void addLock(const Ref<objects::MenuItem>& item, int place);
    void addSelector();
    void addCover();
    void addEmptyNotice();
    void showScore(double elapsed);
    void handleInput();
    void openDialog(const Ref<FlxSubState>& dialog);
    void goBack();
    bool loadSong();
    void celebrate();
    Ref<backend::WeekData> week() const;

    // Stays null when there are no weeks.
    Ref<FlxSprite> cover;
};

} // namespace states
