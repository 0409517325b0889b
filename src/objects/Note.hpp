#pragma once

#include "shaders/RGBPalette.hpp"

namespace objects {

class StrumNote;

// What a hit on a note bursts into.
class NoteSplashData : public Object {
public:
    void construct();

    bool disabled = false;
    Maybe<std::string> texture;   // that of the song without one
    bool useGlobalShader = false; // the lane's colours, not the note's own
    bool useRGBShader = true, antialiasing = true;
    int r = -1, g = -1, b = -1; // -1 leaves the note's colour
    double a = 1;
};

// A note of the chart, or one piece of a held note. It scrolls to its receptor and knows when it can be hit.
class Note : public FlxSprite {
public:
    // The previous held piece is stretched by the `songSpeed` of the speed source, by default the play state.
    void construct(double strumTime, int noteData, const Ref<Note>& prevNote = {}, bool sustainPiece = false,
                   bool inEditor = false, const Value& speedSource = {});
    void update(double elapsed) override;
    void destroy() override;

    Map<Value> extraData;
    double strumTime = 0; // ms
    int noteData = 0;     // the lane, below 0 for entries of the chart editor that aren't notes
    bool mustPress = false, canBeHit = false, tooLate = false;
    bool wasGoodHit = false, missed = false, ignoreNote = false;
    bool hitByOpponent = false, noteWasHit = false;
    // Held pieces ask those before them after these were hit and destroyed, so both links keep their note.
    Ref<Note> prevNote; // to scripts the first one is its own
    Ref<Note> get_prevNote() { return prevNote ? prevNote : this; }
    Weak<Note> nextNote;
    bool spawned = false;
    List<Ref<Note>> tail; // the pieces behind a head
    Ref<Note> parent;     // the head of a piece
    bool blockHit = false;
    double sustainLength = 0; // ms
    bool isSustainNote = false;
    Watched<Maybe<std::string>, Note> noteType;
    std::string set_noteType(const std::string& value);

    std::string eventName;
    int eventLength = 0;
    std::string eventVal1, eventVal2;

    Ref<shaders::RGBShaderReference> rgbShader; // null only for what isn't a note
    Ref<shaders::RGBShaderReference> set_rgbShader(const Value& value);
    bool inEditor = false;
    std::string animSuffix;
    bool gfNote = false;
    double earlyHitMult = 1, lateHitMult = 1;
    bool lowPriority = false;
    Always<NoteSplashData> noteSplashData = make<NoteSplashData>();
    Ref<NoteSplashData> set_noteSplashData(const Value& value);

    double offsetX = 0, offsetY = 0, offsetAngle = 0, multAlpha = 1;
    Watched<double, Note> multSpeed{1};
    bool copyX = true, copyY = true, copyAngle = true, copyAlpha = true;
    double hitHealth = 0.023, missHealth = 0.0475;
    std::string rating = "unknown";
    double ratingMod = 0;
    bool ratingDisabled = false;
    Watched<std::string, Note> texture;
    bool noAnimation = false, noMissAnimation = false, hitCausesMiss = false;
    double distance = 2000;
    bool hitsoundDisabled = false, hitsoundChartEditor = true;
    std::string hitsound = "hitsound";

    double set_multSpeed(double value);
    void resizeByRatio(double ratio);
    std::string set_texture(const std::string& value);
    void defaultRGB();
    double _lastNoteOffX = 0, originalHeight = 6, correctionOffset = 0;
    void reloadNote(const std::string& skin = "", const std::string& postfix = "");
    void loadNoteAnims();
    void loadPixelNoteAnims();
    void attemptToAddAnimationByPrefix(const std::string& name, const std::string& prefix,
                                       Or<double, 24.0> frameRate = {}, Or<bool, true> looped = {});
    void followStrumNote(const Ref<StrumNote>& strum, double ignored = 0, Or<double, 1.0> songSpeed = {});
    void clipToStrumNote(const Ref<StrumNote>& strum);

    static inline List<Ref<shaders::RGBPalette>> globalRgbShaders; // by lane, made at first use
    static inline int SUSTAIN_SIZE = 44;
    static inline double swagWidth = 160 * 0.7;
    static inline List<std::string> colArray = {"purple", "blue", "green", "red"};
    static inline std::string defaultNoteSkin = "noteSkins/NOTE_assets";
    static Ref<shaders::RGBPalette> initializeGlobalRGBShader(int lane);
    static inline Maybe<std::string> _lastValidChecked; // only stored
    static std::string getNoteSkinPostfix();

private:
    void becomePiece(const Value& speedSource);
    void becomeHurtful();
    void endHold();
    std::string laneColor() const;

    double drawnSpeed = 1; // the last `multSpeed` that a length could follow
    bool destroyed = false;
};

} // namespace objects
