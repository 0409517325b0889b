#pragma once

#include "backend/MusicBeatState.hpp"
#include "options/KeyBinder.hpp"

class FlxTween;

namespace objects {
class AttachedSprite;
} // namespace objects

namespace options {

// Binds two keys and two gamepad buttons to each action. It reads fixed keys itself, so it works whatever is bound.
class ControlsSubState : public backend::MusicBeatSubstate, public KeyBinder {
public:
    static inline std::string defaultKey = "Reset to Default Keys";

    ControlsSubState();
    ~ControlsSubState() override;

    void construct();
    void update(double elapsed) override;

    void createTexts();
    void addCenteredText(const Ref<objects::Alphabet>& text, const List<Value>& row, int id);
    void addKeyText(const Ref<objects::Alphabet>& text, const List<Value>& row, int id);
    void updateText(int move = 0);
    void updateAlt(bool swap = false);
    void updateBind(int num, const std::string& text);
    void swapMode();
    void closeBinding() override;

    int curSelected = 0; // in `curOptions`
    bool curAlt = false; // the second column is chosen
    // Whether gamepads have it, its label, its action, its full name. Less for headings and gaps.
    List<List<Value>> options;
    List<int> curOptions;      // the rows that can be chosen, by their place in `options`
    List<int> curOptionsValid; // and by their place on the page
    Ref<FlxSprite> bg;
    Ref<GroupFor<objects::Alphabet>> grpDisplay, grpOptions, grpBinds;
    Ref<GroupFor<objects::AttachedSprite>> grpBlacks;
    Ref<objects::AttachedSprite> selectSpr;
    int keyboardColor = int(0xFF7192FD), gamepadColor = int(0xFFFD7194);
    bool onKeyboardMode = true;
    Ref<FlxSprite> controllerSpr;
    int lastID = 0; // the place of the last row
    bool binding = false;
    double timeForMoving = 0.1;
    Ref<FlxTween> colorTween;

private:
    bool bindsGamepad() const override { return !onKeyboardMode; }
    List<Value> chosenRow() const { return options[size_t(curOptions[size_t(curSelected)])]; }
    List<int> bindingsOf(const std::string& action) const;
    std::string nameOf(const std::string& action, size_t column) const;

    void browse();
    void activate();
    void bind(int key) override;
};

} // namespace options
