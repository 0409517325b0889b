#pragma once

#include "backend/ClientPrefs.hpp"
#include "backend/Fields.hpp"
#include "backend/MusicBeatState.hpp"

class FlxSprite;
class FlxSpriteGroup;

namespace shaders {
class ColorSwap;
}

namespace states {

// Where things stand on the title screen, and the tempo of its music.
class TitleScreenFileData : public backend::Fields {
public:
    using Fields::Fields;
    static TitleScreenFileData load();

    double titlex() const { return get("titlex", 0.0); }
    double titley() const { return get("titley", 0.0); }
    double startx() const { return get("startx", 0.0); }
    double starty() const { return get("starty", 0.0); }
    double gfx() const { return get("gfx", 0.0); }
    double gfy() const { return get("gfy", 0.0); }
    std::string backgroundSprite() const { return get<std::string>("backgroundSprite"); }
    bool hasBackground() const { return !backgroundSprite().empty() && backgroundSprite() != "none"; }
    double bpm() const;
};

// The first screen. Loads what the player has saved, then plays an intro to the beats of the menu music.
class TitleState : public backend::MusicBeatState {
public:
    static inline List<int>& muteKeys = backend::ClientPrefs::muteKeys; // here scripts look for them
    static inline List<int>& volumeDownKeys = backend::ClientPrefs::volumeDownKeys;
    static inline List<int>& volumeUpKeys = backend::ClientPrefs::volumeUpKeys;
    static inline bool initialized = false; // the intro was there; later titles begin without it
    static inline std::string updateVersion;
    static inline bool playJingle = false;
    static inline bool closedState = false; // it was left once; the intro's lines don't come again

    TitleState();
    ~TitleState() override;

    void create() override;
    void update(double elapsed) override;
    void beatHit() override;

    void startIntro();
    void skipIntro();
    List<List<std::string>> getIntroTextShit() const;
    void createCoolText(const List<std::string>& lines, double offset = 0);
    void addMoreText(const std::string& text, double offset = 0);
    void deleteCoolText();

    Ref<FlxSprite> blackScreen;
    Ref<FlxSpriteGroup> credGroup, textGroup; // the whole intro, and its present lines
    Ref<FlxSprite> portalLogo;
    List<int> titleTextColors = {int(0xFF33FFFF), int(0xFF3333CC)};
    List<double> titleTextAlphas = {1, 0.64};
    List<std::string> curWacky;
    bool mustUpdate = false;
    TitleScreenFileData titleJSON;
    Ref<FlxSprite> logoBl, gfDance, titleText;
    bool danceLeft = false;
    Ref<shaders::ColorSwap> swagShader;
    bool transitioning = false;
    bool newTitle = false; // the prompt can pulse
    double titleTimer = 0;
    int sickBeats = 0;
    bool skippedIntro = false;

private:
    void loadSaved();
    void loadPictures() const;
    void addBackground();
    void addDancers();
    void addPrompt();
    void addIntro();
    void showIntroStep(int beat);
    void addLine(const std::string& text, size_t row, double offset);
    void pulsePrompt();
    void confirm();
    void playEasterEgg();
    void removeIntro(double flashSeconds);
};

} // namespace states
