#pragma once

#include "backend/Countdown.hpp"
#include "backend/MusicBeatState.hpp"
#include "objects/BGSprite.hpp"

class FlxCamera;
class FlxSpriteGroup;
class FlxSubState;

namespace objects {
class Character;
}

namespace backend {

// An event that happens in a song. A number is null where its value doesn't begin with one.
struct SongEvent {
    std::string name, value1, value2;
    Maybe<double> number1, number2;
    double time = 0;

    // What a stage's event does is mostly chosen by its first value, rounded. Without a number that is 0.
    int mode() const;
};

// Base of the built-in stages. A stage isn't drawn itself: it puts its props on the screen that it belongs to and hears
// of the song there. Most stages are written for the play state, but some show their scenery on other screens, where
// whatever that screen lacks reads as null, false or 0.
//
// To write one, derive from it in `states/stages/` and override the hooks you need. `create` calls `addBackdrop` or
// `addProp` for each piece of scenery, from the farthest to the nearest. What only an event needs is made when
// `eventPushed` brings the first of them, so it may be missing in `onEvent`: scripts can cause events that no chart
// has. At the end of its file `STAGE("tank", Tank)` says which name charts give it; `assets/shared/stages/tank.json`
// says where the singers stand.
class BaseStage : public FlxBasic {
public:
    static bool announce(const std::string& name, void (*open)());
    static void open(const std::string& name); // on the present screen, if there is a stage of that name

    void construct();

    virtual void create() {}     // before there are characters
    virtual void createPost() {} // behind the characters, before notes and events
    virtual void countdownTick(Countdown /*count*/, int /*number*/) {}
    virtual void stepHit() {}
    virtual void beatHit() {}
    virtual void sectionHit() {}
    virtual void closeSubState() {}
    virtual void openSubState(const Ref<FlxSubState>& /*dialog*/) {}
    virtual void eventPushed(const Ref<Record>& /*event*/) {}       // the first of each name
    virtual void eventPushedUnique(const Ref<Record>& /*event*/) {} // each
    virtual void onEvent(const SongEvent&) {}
    virtual Ref<Sound> lastWords() { return nullptr; } // the opponent's when the player has died, over soft music
    // The same for scripts.
    virtual void eventCalled(const std::string& name, const std::string& value1, const std::string& value2,
                             const Maybe<double>& number1, const Maybe<double>& number2, double time) final;

    // Adds a picture, `size` times as large as its file. With animations it is an atlas, and the first of them plays.
    Ref<objects::BGSprite> addProp(const std::string& image, double x, double y, double scrollX = 1, double scrollY = 1,
                                   double size = 1, const List<std::string>& animations = List<std::string>(Null()),
                                   bool looped = false);
    // The same for a picture that goes on beyond its left and right edge as its mirror image, in windows of any width.
    Ref<objects::BGSprite> addBackdrop(const std::string& image, double x, double y, double scrollX = 1,
                                       double scrollY = 1, double size = 1,
                                       const List<std::string>& animations = List<std::string>(Null()));
    // Adds a sheet of one colour over everything that is there, wherever the camera looks.
    Ref<objects::BGSprite> addSheet(int color);

    void add(const Ref<FlxBasic>& object);
    void remove(const Ref<FlxBasic>& object);
    void insert(int position, const Ref<FlxBasic>& object);
    void addBehindGF(const Ref<FlxBasic>& object) { addBehind("gfGroup", object); }
    void addBehindBF(const Ref<FlxBasic>& object) { addBehind("boyfriendGroup", object); }
    void addBehindDad(const Ref<FlxBasic>& object) { addBehind("dadGroup", object); }
    void setDefaultGF(const std::string& name); // unless the chart names one

    // These reach the play state only.
    void setStartCallback(const Function& call);
    void setEndCallback(const Function& call);
    bool startCountdown();
    bool endSong();
    void moveCamera(bool isDad);
    void moveCameraSection();

    // What the screen has under that name.
    bool get_paused() const { return ofGame<bool>("paused"); }
    std::string get_songName() const { return ofGame<std::string>("songName"); }
    bool get_isStoryMode() const;
    bool get_seenCutscene() const;
    bool get_inCutscene() const { return ofGame<bool>("inCutscene"); }
    bool set_inCutscene(bool value);
    bool get_canPause() const { return ofGame<bool>("canPause"); }
    bool set_canPause(bool value);
    List<Ref<FlxBasic>> get_members() const;
    Ref<objects::Character> get_boyfriend() const;
    Ref<objects::Character> get_dad() const;
    Ref<objects::Character> get_gf() const;
    Ref<FlxSpriteGroup> get_boyfriendGroup() const;
    Ref<FlxSpriteGroup> get_dadGroup() const;
    Ref<FlxSpriteGroup> get_gfGroup() const;
    Ref<FlxCamera> get_camGame() const;
    Ref<FlxCamera> get_camHUD() const;
    Ref<FlxCamera> get_camOther() const;
    double get_defaultCamZoom() const { return ofGame<double>("defaultCamZoom"); }
    double set_defaultCamZoom(double value);
    Ref<FlxObject> get_camFollow() const;

    Ref<MusicBeatState> set_game(const Ref<MusicBeatState>& value);
    Watched<Ref<MusicBeatState>, BaseStage> game;
    bool onPlayState = false;
    // As of the last step, beat or section that the stage was told of.
    int curBeat = 0, curStep = 0, curSection = 0;
    double curDecBeat = 0, curDecStep = 0;

protected:
    // What the screen has under any other name.
    template <class T> T ofGame(const char* name) const { return screen().get(name).to<T>(); }

private:
    Value screen() const;
    void addBehind(const char* group, const Ref<FlxBasic>& object);
};

#define STAGE(name, Type)                                                                                              \
    static const bool JOIN(stage, __COUNTER__) = backend::BaseStage::announce(name, [] { make<Type>(); });

} // namespace backend
