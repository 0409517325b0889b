#pragma once

#include "backend/Chart.hpp"
#include "backend/Tracks.hpp"
#include "engine/objects/FlxGroup.hpp"

class FlxSpriteGroup;
class FlxTimer;
class KeyboardEvent;

namespace backend {
class Rating;
}
namespace objects {
class Note;
class NoteSplash;
class StrumNote;
} // namespace objects

namespace states {

// Notes that scroll to receptors, the keys that hit them, and voices that stay with the music: what a song and the
// chart editor's playtest have in common. The screen calls its parts each frame and says what hits and misses mean.
//
// Playfield.cpp makes and moves the notes, .Hits judges keys and notes, .Score shows how well it went.
class Playfield {
public:
    explicit Playfield(Object& screen);
    virtual ~Playfield();

    // Notes and receptors
    Ref<GroupFor<objects::Note>> notes;    // those on their way to the receptors
    List<Ref<objects::Note>> unspawnNotes; // those to come, by time
    Ref<GroupFor<objects::StrumNote>> strumLineNotes, opponentStrums, playerStrums;
    Ref<GroupFor<objects::NoteSplash>> grpNoteSplashes;
    double noteKillOffset = 350, spawnTime = 2000; // ms after and before a note's time
    List<std::string> noteTypes;                   // that the chart has
    void generateStaticArrows(int player);
    void invalidateNote(const Ref<objects::Note>& note);

    // Speed and sound
    Watched<double, Playfield> songSpeed{1}, playbackRate{1};
    std::string songSpeedType = "multiplicative";
    Ref<FlxSound> inst, vocals, opponentVocals;
    double songLength = 0;
    bool startingSong = false, endingSong = false;
    Ref<FlxTimer> finishTimer;
    int lastStepHit = -1, lastBeatHit = -1;
    virtual double set_songSpeed(double value);
    virtual double set_playbackRate(double value);
    void resyncVocals();
    backend::Tracks tracks() const;

    // Keys and what they do to notes
    List<std::string> keysArray{Null()}; // the action of each lane
    List<bool> strumsBlocked;
    bool guitarHeroSustains = false, cpuControlled = false;
    void onKeyPress(const Ref<KeyboardEvent>& event);
    void onKeyRelease(const Ref<KeyboardEvent>& event);
    virtual void keyPressed(int lane);
    virtual void keyReleased(int lane);
    void keysCheck();
    void goodNoteHit(const Ref<objects::Note>& note);
    void opponentNoteHit(const Ref<objects::Note>& note);
    void noteMiss(const Ref<objects::Note>& note);
    virtual void noteMissCommon(int lane, const Ref<objects::Note>& note = {}) = 0;
    void strumPlayAnim(bool isDad, int lane, double seconds);
    void spawnNoteSplashOnNote(const Ref<objects::Note>& note);
    void spawnNoteSplash(double x, double y, int lane, const Ref<objects::Note>& note = {});

    // Score
    List<Ref<backend::Rating>> ratingsData;
    int combo = 0, songScore = 0, songHits = 0, songMisses = 0, totalPlayed = 0;
    double totalNotesHit = 0, ratingPercent = 0;
    Maybe<std::string> ratingFC;
    bool practiceMode = false;
    Ref<FlxSpriteGroup> comboGroup;
    bool showCombo = false, showComboNum = true, showRating = true;
    virtual void RecalculateRating(bool badHit = false) = 0;
    void cachePopUpScore();
    void popUpScore(const Ref<objects::Note>& note = {});

protected:
    // Where the screen may add something.
    virtual void tellOfNote(const char* hook, const Ref<objects::Note>& note);
    virtual void noteSpawned(const Ref<objects::Note>& note);
    virtual void showStrum(const Ref<objects::StrumNote>& strum, double alpha);
    virtual void playerSings(const Ref<objects::Note>& note);
    virtual void opponentSings(const Ref<objects::Note>& note);
    virtual void reward(const Ref<objects::Note>& note);
    virtual void pressedNothing(int lane);
    virtual void holdNotes(const std::vector<char>& held); // by lane

    void readSpeed();
    // By the endings of the voices' files; without one it is the usual.
    void loadTracks(const std::string& ownVoice, const std::string& otherVoice);
    void makeNotes(double from = -INFINITY);
    // Begins the song. The voices wait to be played.
    void startMusic(const Function& whenOver);
    static void sortByStrumTime(const Ref<ListData>& list); // notes or events
    // To the end of the voices, or a second after the last note.
    double lengthWithoutMusic() const;
    void listenToKeys(bool listen);

    void spawnNotes();
    void moveNote(const Ref<objects::Note>& note);
    // Every living note, also when notes come and go meanwhile.
    void eachNote(const std::function<void(const Ref<objects::Note>&)>& call);
    void orderNotes(); // those next to the receptors are drawn last
    void moveClock(double elapsed);
    void stayWithMusic(); // once a step

    // Where a hold counts as one note, missing any of it drops the rest. How many notes the miss costs, 0 if it was
    // counted before.
    int dropHold(const Ref<objects::Note>& note);
    std::string fullCombo() const;

private:
    void makeNote(const backend::ChartNote& entry, const backend::ChartSection& section, double end);
    void makePiece(const Ref<objects::Note>& head, double time);
    void resizeNotes(double ratio);
    bool hasDrifted() const;
    void onPadButton(int button, bool down);
    void reachNotes(double lastLook);
    bool canHit(const Ref<objects::Note>& note) const;
    Ref<objects::Note> noteFor(int lane);
    void dropDouble(const Ref<objects::Note>& note);
    void hitHurtfulNote(const Ref<objects::Note>& note);
    void countHit(backend::Rating& rating, const Ref<objects::Note>& note);
    void showPopUp(const std::string& image);
    void clearPopUps();

    Object& screen;
    const Function pressListener, releaseListener, padListener;
    double drawnSpeed = 1; // the last scroll speed that notes could follow
};

} // namespace states
