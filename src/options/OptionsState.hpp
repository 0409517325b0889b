#pragma once

#include "backend/MusicBeatState.hpp"

namespace objects {
class Alphabet;
}

namespace options {

// The way to all pages of options, from the main menu and from a paused song.
class OptionsState : public backend::MusicBeatState {
public:
    static inline int curSelected = 0;
    static inline bool onPlayState = false; // the player comes from a paused song and goes back to it

    OptionsState();
    ~OptionsState() override;

    void create() override;
    void update(double elapsed) override;
    void closeSubState() override;
    void destroy() override;

    void changeSelection(int change = 0);
    void openSelectedSubstate(const std::string& label);

    List<std::string> options = {"Note Colors", "Controls",       "Adjust Delay and Combo",
                                 "Graphics",    "Visuals and UI", "Gameplay"};
    Ref<GroupFor<objects::Alphabet>> grpOptions;
    Ref<objects::Alphabet> selectorLeft, selectorRight;

private:
    void leave();
    bool leaving = false;
};

} // namespace options
