#pragma once

#include "backend/MusicBeatState.hpp"

class FlxSound;
class FlxSprite;
class FlxText;

namespace objects {
class Alphabet;
}

namespace substates {

// The menu over a paused song.
class PauseSubState : public backend::MusicBeatSubstate {
public:
    static inline Maybe<std::string> songName; // its music for this song, null for the player's choice
    static Maybe<std::string> getPauseSong();  // null for silence
    static void restartSong(bool noTrans = false);

    PauseSubState();
    ~PauseSubState() override;

    void create() override;
    void update(double elapsed) override;
    void destroy() override;

    void regenMenu();
    void changeSelection(int change = 0);
    void deleteSkipTimeText();
    void updateSkipTextStuff();
    void updateSkipTimeText();

    Ref<GroupFor<objects::Alphabet>> grpMenuShit; // the entries on show
    // The list on show is one of the next two, the same list and not a copy.
    List<std::string> menuItems;
    List<std::string> menuItemsOG = {"Resume", "Restart Song", "Change Difficulty", "Options", "Exit to menu"};
    List<std::string> difficultyChoices;
    int curSelected = 0;
    Ref<FlxSound> pauseMusic;
    Ref<FlxText> practiceText, skipTimeText;
    Ref<objects::Alphabet> skipTimeTracker; // the entry that the time stands beside
    double curTime;                         // ms to skip to
    Ref<FlxSprite> missingTextBG;
    Ref<FlxText> missingText; // what is wrong with the chosen chart
    double holdTime = 0;
    double cantUnpause = 0.1; // the button that paused may still be going down

private:
    void fillLists();
    void startMusic();
    void addSongInfo();
    void addModes();
    Ref<FlxText> addText(double y, const std::string& text);

    void choose(const std::string& item);
    void chooseDifficulty();
    void changeSkipTime(double elapsed);

    // What the entries do.
    void restart();
    void leaveCharting();
    void skipTime();
    void endSong();
    void togglePractice();
    void toggleBotplay();
    void showDifficulties();
    void openOptions();
    void exitToMenu();
};

} // namespace substates
