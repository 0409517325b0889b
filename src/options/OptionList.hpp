#pragma once

#include "backend/MusicBeatState.hpp"

class FlxSprite;

namespace objects {
class Alphabet;
class AttachedText;
class CheckboxThingie;
} // namespace objects

namespace options {

class Option;

// How the rows of a list look, and where the chosen one stands.
struct RowLook {
    double x, y;
    double switchShift; // how much further to the right those with a box are
    double gap;         // between a name and its value
    bool evenly;        // both get narrower if there is no room, not the value alone
    bool bold;
    double scale;
    double boxX, boxY;  // from where a box usually is
    double top, bottom; // rows fade towards these, as other texts may be there
};

// A list of options: up and down choose one; left, right and accept change it.
class OptionList : public backend::MusicBeatSubstate {
public:
    OptionList();
    ~OptionList() override;

    void update(double elapsed) override;
    void destroy() override;

    virtual void changeSelection(int change = 0);
    void reloadCheckboxes();
    virtual void updateTextFrom(const Ref<Option>& option);
    void clearHold();

    Ref<Option> curOption;
    int curSelected = 0;
    List<Ref<Option>> optionsArray;
    Ref<GroupFor<objects::Alphabet>> grpOptions; // the names
    Ref<GroupFor<objects::CheckboxThingie>> checkboxGroup;
    Ref<GroupFor<objects::AttachedText>> grpTexts; // the values
    int nextAccept = 5;                            // updates left in which values stay as they are
    double holdTime = 0, holdValue = 0;

protected:
    void addRows(const RowLook& look, bool inPlace);
    virtual void accept();                                 // on a row that left and right don't change
    virtual double heldValue() const { return holdValue; } // what is stored while a key is held
    virtual void resetValues() { resetValue(curOption); }
    void resetValue(const Ref<Option>& option);

private:
    void addRow(const Ref<Option>& option, int place);
    void addBox(const Option& option, const Ref<objects::Alphabet>& label, int place);
    void showRows();
    void changeValue(double elapsed);
    void press(int direction);
    void choose(int direction);
    void hold(int direction, double elapsed);
    void store(double number);

    RowLook look;
    // In rows: how far the list has scrolled, and how far it has opened out, from 0 to 1.
    double scrolled = 0, opened = 0;
};

} // namespace options
