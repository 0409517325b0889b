#pragma once

#include "backend/MusicBeatState.hpp"

namespace objects {
class Alphabet;
}

namespace substates {

// Base of the questions over a menu. "No" is chosen until the player thinks better of it.
class YesNoSubState : public backend::MusicBeatSubstate {
public:
    YesNoSubState();
    ~YesNoSubState() override;
    void update(double elapsed) override;
    virtual void updateOptions();

    bool onYes = false;
    Ref<objects::Alphabet> yesText, noText;

protected:
    void addAnswers(double y);
    virtual void answer() = 0; // on whichever was chosen; the dialog closes by itself
};

} // namespace substates
