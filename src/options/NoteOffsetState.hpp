#pragma once

#include "backend/MusicBeatState.hpp"

class FlxSpriteGroup;
class FlxText;
class FlxTween;

namespace objects {
class Alphabet;
class Bar;
class Character;
} // namespace objects

namespace options {

class ControllerPointer;

// On a stage, to a beat: where ratings and combos appear, and how late the music is heard.
class NoteOffsetState : public backend::MusicBeatState {
public:
    NoteOffsetState();
    ~NoteOffsetState() override;

    void create() override;
    void update(double elapsed) override;
    void beatHit() override;

    void repositionCombo();
    void createTexts();
    void reloadTexts();
    void updateMode();
    void updateNoteDelay();

    std::string stageDirectory = "week1";
    Ref<objects::Character> boyfriend, gf;
    Ref<FlxCamera> camHUD, camGame, camOther;
    Ref<FlxText> coolText; // never shown, only its place counts
    Ref<FlxSprite> rating;
    Ref<FlxSpriteGroup> comboNums;
    Ref<GroupFor<FlxText>> dumbTexts;
    double barPercent = 0; // the delay, not rounded yet
    int delayMin = -500, delayMax = 500;
    Ref<objects::Bar> timeBar;
    Ref<FlxText> timeTxt;
    Ref<objects::Alphabet> beatText;
    Ref<FlxTween> beatTween, zoomTween;
    Ref<FlxText> changeModeText;
    Ref<ControllerPointer> controllerPointer;
    bool _lastControllerMode = false;
    double holdTime = 0;
    bool onComboMenu = true;
    Maybe<bool> holdingObjectType; // true for the numbers, false for the rating
    Ref<FlxPoint> startMousePos = make<FlxPoint>(), startComboOffset = make<FlxPoint>();
    int lastBeatHit = -1;

private:
    void addStage();
    void addCombo();
    void addDelay();
    void addTitle();
    void addToHud(const Ref<FlxBasic>& object);

    void moveByKeys(int step);
    void moveByPointer(double elapsed);
    bool grabs(const FlxSprite& object, const FlxPoint& point) const;
    void changeDelay(double elapsed, int step);
    void setDelay(double value);
    void leave();
    void run(Ref<FlxTween> NoteOffsetState::*tween, const Ref<FlxBasic>& object, const char* field, double target,
             const Function& ease);
};

} // namespace options
