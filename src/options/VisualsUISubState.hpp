#pragma once

#include "options/BaseOptionsMenu.hpp"

class FlxTween;

namespace objects {
class StrumNote;
}

namespace options {

// How songs look. Four receptors show the chosen skin.
class VisualsUISubState : public BaseOptionsMenu {
public:
    VisualsUISubState();
    ~VisualsUISubState() override;

    void construct();
    void destroy() override;
    void changeSelection(int change = 0) override;
    void onChangeNoteSkin();
    void changeNoteSkin(const Ref<objects::StrumNote>& note);
    void onChangeFPSCounter();
    void onChangePauseMusic();

    int noteOptionID = -1; // the row of the note skins, if there are any
    Ref<GroupFor<objects::StrumNote>> notes;
    List<Ref<FlxTween>> notesTween;
    double noteY = 90;
    bool changedMusic = false;

private:
    void addReceptors();
    void addSkins();
    void addRest();
};

} // namespace options
