#pragma once

#include "backend/MusicBeatState.hpp"

namespace objects {
class Alphabet;
class AttachedText;
class CheckboxThingie;
} // namespace objects

namespace substates {

class GameplayOption;

// Changes how all songs are played.
class GameplayChangersSubstate : public backend::MusicBeatSubstate {
public:
    static bool wanted(); // CONTROL, or Y on a gamepad, was pressed

    GameplayChangersSubstate();
    ~GameplayChangersSubstate() override;

    void construct();
    void update(double elapsed) override;
    void destroy() override;

    void getOptions();
    Ref<GameplayOption> getOptionByName(const std::string& name) const;
    void changeSelection(int change = 0);
    void reloadCheckboxes();
    void updateTextFrom(const Ref<GameplayOption>& option);
    void clearHold();

    Ref<GameplayOption> curOption;
    int curSelected = 0;
    List<Ref<GameplayOption>> optionsArray;
    Ref<GroupFor<objects::Alphabet>> grpOptions;
    Ref<GroupFor<objects::CheckboxThingie>> checkboxGroup;
    Ref<GroupFor<objects::AttachedText>> grpTexts;
    int nextAccept = 5; // updates left in which values stay as they are
    double holdTime = 0, holdValue = 0;

private:
    void addRow(const Ref<GameplayOption>& option, int place);
    void followScrollType();
    void changeValues(double elapsed);
    void toggle();
    void press(bool left);
    void hold(bool left, double elapsed);
    void resetAll();
};

} // namespace substates
