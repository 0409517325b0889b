#pragma once

#include "backend/Chart.hpp"
#include "backend/Tracks.hpp"
#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUIDropDownMenu.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUISlider.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "states/editors/EditorFiles.hpp"

class AudioBuffer;
class Bytes;
class FlxTimer;

namespace objects {
class AttachedSprite;
class HealthIcon;
class Note;
class StrumNote;
} // namespace objects

namespace states::editors {

class AttachedFlxText;

// Where songs are charted, section by section, while they play.
//
// One class over several files: ChartingState.cpp (the screen), .Frame (the frame update and the keys), .Grid (where
// times lie), .Notes (what stands on the grid, placing and selecting it), .Waveform, .Sections (moving through the song
// and the tools for a section), .Song (the chart's files, and taking back changes), .Sound (music, voices and what is
// heard beside them), .Events, .Tabs (the other pages of the box), .Names (the table of all of it).
class ChartingState : public EditorFiles {
public:
    static inline List<std::string>& noteTypeList = backend::ChartNote::types; // here scripts look for them
    static inline int GRID_SIZE = 40;                                          // pixels, a cell is a step high
    static inline int curSec = 0;
    static inline std::string lastSong;                // the one charted last
    static inline int quantization = 16, curQuant = 3; // notes in four beats to snap to, and its place in the list
    static inline bool vortex = false;                 // number keys place notes at the play line

    static List<Value> builtInEvents(); // [name, description]

    ChartingState();
    ~ChartingState() override;

    void create() override;
    void update(double elapsed) override;
    void destroy() override;
    void closeSubState() override;

    backend::ChartSong _song;
    // A list of the chart: [time, lane, length, type] is a note, [time, [[name, value 1, value 2], …]] an event.
    MaybeList<Value> curSelectedNote;
    bool ignoreWarnings = false;
    std::string text; // the help
    Ref<FlxUITabMenu> UI_box;
    List<Ref<FlxUIInputText>> blockPressWhileTypingOn;
    List<Ref<FlxUINumericStepper>> blockPressWhileTypingOnStepper;
    List<Ref<FlxUIDropDownMenu>> blockPressWhileScrolling;

    // The grid and what moves over it
    Ref<FlxText> bpmTxt, zoomTxt;
    Ref<FlxObject> camPos;
    int CAM_OFFSET = 360; // from the play line's corner to the middle of the screen
    Ref<FlxSprite> strumLine, dummyArrow, gridBG, nextGridBG;
    Ref<objects::AttachedSprite> quant;
    Ref<GroupFor<objects::StrumNote>> strumLineNotes;
    Ref<FlxTypedGroup> gridLayer;
    Ref<objects::HealthIcon> leftIcon, rightIcon;
    int columns = 9, curZoom = 2;
    List<double> zoomList{0.25, 0.5, 1, 2, 3, 4, 6, 8, 12, 16, 24};
    List<int> quantizations{4, 8, 12, 16, 20, 24, 32, 48, 64, 96, 192};
    double lastSecBeats = 0, lastSecBeatsNext = 0; // for which the grid was made
    double getStrumTime(double y, Or<bool, true> zoomed = {});
    double getYfromStrum(double time, Or<bool, true> zoomed = {});
    double getYfromStrumNotes(double time, double beats);
    double getSectionBeats(const Maybe<int>& section = {});
    double sectionStartTime(int add = 0);
    int recalculateSteps(double add = 0);
    void updateZoom();
    void strumLineUpdateY();
    void reloadGridLayer();
    void updateHeads();

    // Notes and events
    List<std::string> curNoteTypes;
    int currentType = 0; // of new notes
    Ref<GroupFor<FlxSprite>> curRenderedSustains, nextRenderedSustains;
    Ref<GroupFor<objects::Note>> curRenderedNotes, nextRenderedNotes;
    Ref<GroupFor<AttachedFlxText>> curRenderedNoteType;
    double colorSine = 0;
    void updateGrid();
    Ref<objects::Note> setupNoteData(const List<Value>& entry, bool isNextSection);
    Ref<FlxSprite> setupSusNote(const Ref<objects::Note>& note, double beats);
    void addNote(const Maybe<double>& time = {}, const Maybe<int>& lane = {}, const Maybe<int>& type = {});
    void deleteNote(const Ref<objects::Note>& note);
    void selectNote(const Ref<objects::Note>& note);
    void doANoteThing(double time, int lane, int type);
    void changeNoteSustain(double amount);
    List<Value> getNotes();
    int sortByTime(const Value& a, const Value& b);
    List<std::string> undos, redos; // the chart as it was, as JSON, the latest last
    void undo();
    void redo();

    // The waveform behind the lanes
    Ref<FlxSprite> waveformSprite;
    bool waveformPrinted = true;
    List<Value> wavData = silence(); // [left, right], each [lows, highs] by row
    int lastWaveformHeight = 0;
    void updateWaveform();
    List<Value> waveformData(const Ref<AudioBuffer>& buffer, const Ref<Bytes>& bytes, double time, double endTime,
                             Or<double, 1.0> multiply = {}, const List<Value>& array = List<Value>(Null()),
                             const Maybe<double>& steps = {});

    // Sections
    Ref<FlxUINumericStepper> stepperBeats, stepperSectionBPM;
    Ref<FlxUICheckBox> check_mustHitSection, check_gfSection, check_changeBPM, check_altAnim;
    int sectionToCopy = 0;
    MaybeList<Value> notesCopied;
    void addSection(Or<double, 4.0> beats = {});
    void changeSection(int section = 0, Or<bool, true> updateMusic = {});
    void resetSection(bool songBeginning = false);
    void updateSectionUI();
    void addSectionUI();

    // The chart's files and its sound
    std::string currentSongName;
    Ref<FlxSound> vocals, opponentVocals;
    double playbackSpeed = 1;
    Ref<Record> characterData = new Record{{"vocalsP1", {}}, {"vocalsP2", {}}, {"iconP1", {}}, {"iconP2", {}}};
    bool characterFailed = false;
    Ref<FlxText> missingText;
    Ref<FlxTimer> missingTextTimer;
    Ref<FlxUIInputText> UI_songTitle;
    Ref<FlxUIDropDownMenu> stageDropDown;
    bool playtesting = false;
    double playtestingTime = 0;
    Function playtestingOnComplete;
    void addSongUI();
    void updateJsonData();
    Value loadCharacterFile(const std::string& name);
    void loadSong();
    void generateSong();
    void loadJson(const std::string& song);
    void clearSong();
    void saveLevel();
    void autosaveSong();
    void pauseAndSetVocalsTime();

    // Events
    List<Value> eventStuff;   // [name, description]
    int curEventSelected = 0; // which one of those at that time
    Ref<FlxUIDropDownMenu> eventDropDown;
    Ref<FlxUIInputText> value1InputText, value2InputText;
    Ref<FlxText> descText, selectedEventText;
    void addEventsUI();
    void changeEventSelected(int change = 0);
    std::string getEventName(const List<Value>& events);
    void setAllLabelsOffset(const Ref<FlxButton>& button, double x, double y);
    void clearEvents();
    void saveEvents();

    // The other pages
    Ref<FlxUINumericStepper> stepperSusLength;
    Ref<FlxUIInputText> strumTimeInputText;
    Ref<FlxUIDropDownMenu> noteTypeDropDown;
    void addNoteUI();
    void updateNoteUI();

    Ref<FlxUICheckBox> metronome, disableAutoScrolling, mouseScrollingQuant, check_warnings, check_vortex, playSoundBf,
        playSoundDad, check_mute_inst, check_mute_vocals, check_mute_vocals_opponent;
    Ref<FlxUINumericStepper> metronomeStepper, metronomeOffsetStepper, instVolume, voicesVolume, voicesOppVolume;
    Ref<FlxUISlider> sliderRate;
    bool mouseQuant = false; // the wheel snaps, too
    double lastConductorPos = 0;
    void addChartingUI();

    Ref<FlxUIInputText> gameOverCharacterInputText, gameOverSoundInputText, gameOverLoopInputText, gameOverEndInputText,
        noteSkinInputText, noteSplashesInputText;
    void addDataUI();

private:
    // The parts of `create`.
    void takeChart();
    void showPresence();
    void addIcons();
    void addPlayLine();
    void addBox();
    void addHelp();
    Ref<FlxText> addText(double x, double y, const std::string& words = "");

    // The parts of `update`.
    void followMusic();
    void turnPages();
    void point();
    void click();
    bool goesElsewhere();
    void readBoxKeys();
    void readSongKeys(double elapsed);
    void readEditKeys();
    void readRate();
    void showPlace();
    void playNotes(double elapsed);
    void tick() const;

    void playtest();
    void play();
    backend::Tracks tracks() const;
    void playOrPause();
    void seek(double time);
    void setRate(double rate);
    void setVolumes();
    double snapTime(int direction) const;
    int lastSection();
    void glideTo(double time);
    void endGlide();
    Ref<FlxTween> glide;
    double glideEnd = 0; // ms
    static std::vector<int> lanesOf(int state);
    bool isDrawnOut() const;

    // Where a section begins, and its tempo.
    struct Begin {
        double time = 0, tempo = 100;
    };
    Begin beginOf(int section) const;
    double tempoOfSong() const;
    Begin shown, next; // as they are drawn
    // What stands on a line may lie so many ms before it: sums aren't exact, and files hold 15 digits.
    static constexpr double hair = 1e-6;

    double zoom() const;
    double beatsOfNext();
    Ref<FlxSprite> checkerboard(double beats) const;

    static bool isWithin(const Value& event, double from, double to);
    void showNote(const List<Value>& entry);
    void showEvent(const List<Value>& entry);
    void showNext(const List<Value>& entry);
    int laneOf(const objects::Note& note) const;
    // The first entry there on show, but for that one. Events have the lane -1.
    List<Value> entryAt(double time, int lane, const List<Value>& but = List<Value>(Null())) const;
    void reselect();
    void letGo();
    bool isSelected(const objects::Note& note) const;
    bool isNoteSelected() const { return curSelectedNote && !curSelectedNote[2].isNull(); } // not an event

    static List<Value> silence();
    bool showsWaveform() const;
    void drawWaveform(int width);
    void completeWaveform();
    std::shared_ptr<const platform::Recording> waveformAwaits;
    int64_t waveformStart = 0, waveformEnd = 0; // samples

    backend::ChartSection section() const; // on show
    backend::ChartSection newSection(double beats) const;
    void copySection();
    void pasteSection();
    void clearSection();
    void swapSection();
    void copyLastSection();
    void duetNotes();
    void mirrorNotes();
    void changeLanes(double (*lane)(double));
    struct Move;
    Move moveOf(int from, int to) const;
    Ref<FlxUICheckBox> takeNotes, takeEvents;
    Ref<FlxUINumericStepper> sectionsBack;

    std::function<void(ChartingState&)> asks(void (ChartingState::*action)());
    std::string recorded() const;
    void reloadAudio();
    void reloadChart();
    void loadAutosave();
    void loadEvents();
    void openAnew(const std::function<backend::ChartSong()>& load);
    void explain(const std::string& error);
    void save(const Ref<Record>& song, const std::string& name);
    void saved(const std::string& path, const std::string& file) override;
    std::string inFolder(const std::string& name) const; // of the song
    std::string nameOfFile() const;                      // of the chart
    void mendSections();
    void chartChanged();
    void measuresChanged();
    void tempoChanged();
    void showTempo() const;
    void rememberChange();
    void restore(const List<std::string>& from, const List<std::string>& to);
    std::string latest;     // the chart after the last change, as JSON
    Weak<Widget> changedBy; // which field or stepper made it, if one did
    double changedAgo = -1; // seconds since the first change that isn't in the autosave

    void findEvents();
    void mendEvents();
    List<Value> selectedEvents() const;
    void chooseEvent(int index);
    void changeEvent(int part, const Value& value);
    void addEvent();
    void removeEvent();

    void findNoteTypes();
    std::string typeLabel(int type) const;
    void chooseNoteType(int type);
    void giveType(int type);
    void giveLength(double length);
    void giveTime(const std::string& written);
    void chooseWaveform(const std::string& name);
};

} // namespace states::editors
