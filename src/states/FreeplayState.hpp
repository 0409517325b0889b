/*
 * Keeps what the song list needs from frame to frame and from visit to visit. The statics remember
 * the selection, the difficulty name and the preview's vocals after the screen is gone. songs,
 * grpSongs and iconArray run in parallel under one index. lerpSelected, lerpScore and lerpRating
 * are the shown values that follow curSelected, intendedScore and intendedRating.
 */
#pragma once

#include "backend/Difficulty.hpp"
#include "backend/MusicBeatState.hpp"

class FlxSprite;
class FlxText;
class FlxTween;

namespace objects {
class Alphabet;
class HealthIcon;
class MusicPlayer;
} // namespace objects

namespace states {

class SongMetadata;

// The list of all songs: plays one, or lets the player listen to it.
class FreeplayState : public backend::MusicBeatState {
public:
    static inline int curSelected = 0;
    static inline std::string lastDifficultyName = backend::Difficulty::getDefault();
    static inline Ref<FlxSound> vocals; // of the preview, outlives the screen
    static void destroyFreeplayVocals();

    // Defined in the .cpp, where the types merely declared above are complete.
    FreeplayState();
    ~FreeplayState() override;

    void create() override;
    void update(double elapsed) override;
    void destroy() override;
    void closeSubState() override;

    void addSong(const std::string& name, int week, const Maybe<std::string>& character, int color);
    static bool weekIsLocked(const std::string& name);
    void changeSelection(int change = 0, Or<bool, true> playSound = {});
    void changeDiff(int change = 0);
    void _updateSongLastDifficulty();
    void positionHighscore();
    void updateTexts(double elapsed = 0);

    List<Ref<SongMetadata>> songs;
    double lerpSelected = 0; // glides to the selection
    // An index into Difficulty::list, which changes with the song; -1 until the first selection is
    // made.
    int curDifficulty = -1;
    Ref<FlxSprite> scoreBG;
    Ref<FlxText> scoreText, diffText;
    int lerpScore = 0;
    // A share of 1, multiplied by 100 when shown.
    double lerpRating = 0;
    int intendedScore = 0;
    double intendedRating = 0;
    Ref<GroupFor<objects::Alphabet>> grpSongs;
    List<Ref<objects::HealthIcon>> iconArray;
    Ref<FlxSprite> bg;
    // The colour the background has or is moving to.
    int intendedColor = 0;
    Ref<FlxTween> colorTween;
    Ref<FlxSprite> missingTextBG;
    Ref<FlxText> missingText;
    std::string bottomString;
    Ref<FlxText> bottomText;
    Ref<FlxSprite> bottomBG;
    Ref<objects::MusicPlayer> player;
    // The index of the song being previewed, -1 when there is none.
    int instPlaying = -1;
    double holdTime = 0;
    int _drawDistance = 4; // rows shown above and below the selection
    // The rows switched on by the last updateTexts, which the next call hides first.
    List<int> _lastVisibles;

private:
    void listSongs();
    void addBackground();
    void addRows();
    void addTexts();
    void showHelp();
    void addEmptyNotice();
    void chooseFirst();

    Ref<SongMetadata> song() const;
    int difficultyFor(const SongMetadata& song, const List<std::string>& previous) const;
    void tintBackground(int color);
    void stopTinting();

    void showScore(double elapsed);
    void handleInput(double elapsed);
    void scroll(double elapsed);
    void openDialog(const Ref<FlxSubState>& dialog);
    void leave();
    bool loadChart();
    void startSong();
    void startPreview();
    void endPreview();

    // The device the help text was last written for.
    bool helpForGamepad = false;
    bool covered = false; // by a dialog, whose words would lie on the rows
};

} // namespace states
