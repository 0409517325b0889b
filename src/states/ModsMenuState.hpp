#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"

class FlxText;
class FlxTween;

namespace objects {
class Alphabet;
}

namespace states {

class MenuButton;
class ModItem;

// The installed mods in the order in which they load: switched on and off, moved, and set up.
//
// One class over three files: ModsMenuState.cpp (how it is built and what it shows), .Actions (what its buttons do),
// .Input (keys, pads and pointer).
class ModsMenuState : public backend::MusicBeatState {
public:
    ModsMenuState();
    ~ModsMenuState() override;

    void construct(const Maybe<std::string>& startMod = {});
    void create() override;
    void update(double elapsed) override;

    void reload();
    void saveTxt() const;
    Ref<MenuButton> getButton() const;
    void changeSelectedButton(int steps = 0);
    void changeSelectedMod(int steps = 0, bool fromWheel = false);
    void checkToggleButtons();
    void moveModToPosition(const Maybe<std::string>& folder = {}, int position = 0);
    void updateItemPositions();
    void updateModDisplayData();

    Ref<FlxSprite> bg, icon;
    Ref<objects::Alphabet> modName;
    Ref<FlxText> modDesc, modRestartText;
    Ref<Record> modsList; // folders: `enabled`, `disabled`, and `all` in their order
    Ref<FlxSprite> bgList;
    Ref<MenuButton> buttonReload, buttonEnableAll, buttonDisableAll;
    List<Ref<MenuButton>> buttons; // for the chosen mod: to the top, up, down, settings, on and off
    Ref<MenuButton> settingsButton;
    Ref<FlxSprite> bgTitle, bgDescription, bgButtons;
    Ref<FlxSpriteGroup> modsGroup;
    int curSelectedMod = 0;
    bool hoveringOnMods = true; // else the keys are on a button:
    int curSelectedButton = 0;  // −2 reloads, −1 switches all, from 0 those of `buttons`
    double modNameInitialY = 0;
    double noModsSine = 0; // degrees
    Ref<FlxText> noModsTxt;
    bool _lastControllerMode = false;
    Maybe<std::string> startMod;
    double nextAttempt = 1; // seconds until an empty list is read again
    bool holdingMod = false;
    Ref<FlxPoint> mouseOffsets = make<FlxPoint>(); // where the pointer holds the row
    double holdingElapsed = 0;
    bool gottaClickAgain = false; // before a row can be dragged
    double holdTime = 0;
    Ref<FlxTween> colorTween;
    int centerMod = 2; // the row in the middle of the five on show
    bool waitingToRestart = false;

private:
    List<std::string> folders(const char* which) const;
    Ref<ModItem> row(int index) const; // null where there is none
    Ref<ModItem> rowUnderPointer(int except = -1) const;
    bool isOff(const std::string& folder) const { return folders("disabled").contains(folder); }
    Function to(void (ModsMenuState::*action)()) const; // for a button, which doesn't keep the screen

    void addRows();
    void addButtonColumn();
    void addEmptyNotice();
    void addDetails();
    void addModButtons();
    Ref<FlxSprite> addPanel(double x, double y, int width, int height, double top, double bottom);
    void showIcon(const ModItem& row);
    void showName(const std::string& name);

    void enableAll() { switchAll(true); }
    void disableAll() { switchAll(false); }
    void switchAll(bool on);
    void switchMod(const std::string& folder, bool on) const;
    void toggle();
    void moveToTop() { moveModToPosition(); }
    void moveUp() { moveModToPosition({}, curSelectedMod - 1); }
    void moveDown() { moveModToPosition({}, curSelectedMod + 1); }
    void openSettings();

    void leave();
    void lookForMods(double elapsed);
    void followDevice();
    void press();
    void navigateList(double elapsed);
    void navigateButtons();
    void drag(double elapsed);
    void scrollWhileHolding(double elapsed);
    void drop();
    void mark(bool marked) const;
    void goToList();
    void goToButton(int index);

    bool leaving = false;
};

} // namespace states
