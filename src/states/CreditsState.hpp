#pragma once

#include "backend/MusicBeatState.hpp"

class FlxText;
class FlxTween;

namespace objects {
class Alphabet;
class AttachedSprite;
} // namespace objects

namespace states {

// A row: what the list shows, an icon, a description, a link, a colour, and the mod that has the icon. With its first
// part alone it is a title.
using CreditsEntry = List<std::string>;

// Who made the mods that are on, and what the game is made with.
class CreditsState : public backend::MusicBeatState {
public:
    CreditsState();
    ~CreditsState() override;

    void create() override;
    void update(double elapsed) override;

    void pushModCreditsToList(const std::string& folder);
    bool unselectableCheck(int index) const;
    void changeSelection(int change = 0);

    int curSelected = -1;
    Ref<GroupFor<objects::Alphabet>> grpOptions;
    List<Ref<objects::AttachedSprite>> iconArray;
    List<CreditsEntry> creditsStuff;
    Ref<FlxSprite> bg;
    Ref<FlxText> descText;
    int intendedColor = 0;
    Ref<FlxTween> colorTween;
    Ref<objects::AttachedSprite> descBox;
    double offsetThing = -75;
    bool quitting = false;
    double holdTime = 0;
    Ref<FlxTween> moveTween;

private:
    std::string part(int index, size_t place) const; // "" where the row ends before it
    int colorOf(int index) const;
    void addRow(int index);
    void addIcon(const Ref<objects::Alphabet>& label, int index);
    void addDescription();
    void handleInput(double elapsed);
    void leave();
    void moveLabels(double elapsed);

    double glided = 0; // the row that is in the middle by now
};

} // namespace states
