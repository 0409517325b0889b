#pragma once

#include "backend/MusicBeatState.hpp"

class FlxText;

namespace objects {
class Alphabet;
class Note;
class StrumNote;
} // namespace objects

namespace shaders {
class RGBPalette;
}

namespace options {

class ControllerPointer;

// Changes the three colours of each lane's notes: by a wheel, a palette, or digits.
class NotesSubState : public backend::MusicBeatSubstate {
public:
    NotesSubState();
    ~NotesSubState() override;

    void construct();
    void update(double elapsed) override;
    void close() override;

    void spawnNotes();
    void updateNotes(bool instant = false);
    void updateColors(const Maybe<int>& specific = {}); // the wheel may go on showing another colour
    void updateTip();
    void changeSelectionMode(int change = 0);
    void changeSelectionNote(int change = 0);
    void centerHexTypeLine();

    Ref<shaders::RGBPalette> getShader() const;
    int getShaderColor() const;
    void setShaderColor(int value) const;
    Ref<objects::Alphabet> makeColorAlphabet(double x = 0, double y = 0);

    double pointerX() const;
    double pointerY() const;
    Ref<FlxPoint> pointerFlxPoint() const;
    bool pointerOverlaps(const Ref<FlxBasic>& object) const;

    bool onModeColumn = true; // left and right change the part, not the lane
    int curSelectedMode = 0;  // the part: main colour, highlight, outline
    int curSelectedNote = 0;  // the lane
    bool onPixel = false;
    List<List<int>> dataArray{Null()}; // the preferences' own list
    Ref<FlxSprite> hexTypeLine;
    int hexTypeNum = -1; // the digit that is typed next, -1 while nobody types
    double hexTypeVisibleTimer = 0;
    Ref<FlxSprite> copyButton, pasteButton;
    Ref<FlxSprite> colorGradient, colorGradientSelector, colorPalette, colorWheel, colorWheelSelector;
    Ref<objects::Alphabet> alphabetR, alphabetG, alphabetB, alphabetHex;
    Ref<FlxSprite> modeBG, notesBG;
    Ref<ControllerPointer> controllerPointer;
    bool _lastControllerMode = false;
    Ref<FlxText> tipTxt;
    int _storedColor = 0; // as it was when a drag began
    Ref<FlxSprite> holdingOnObj;
    Map<std::string> allowedTypeKeys; // what a key types into a colour
    Ref<FlxSprite> skinNote;          // switches between usual and pixel notes
    Ref<GroupFor<FlxSprite>> modeNotes;
    Ref<GroupFor<objects::StrumNote>> myNotes;
    Ref<objects::Note> bigNote;

private:
    void addPickers();
    void addTexts();
    void spawnSkinButton();
    void spawnParts();
    void spawnReceptors();
    void spawnBigNote();
    void showLane();

    bool followDevice();
    void switchSkin();
    void navigate(bool switched);
    void startTyping(double x);
    void typeDigits(double elapsed);
    void stopTyping();
    void copyColor() const;
    void pasteColor();
    void pointAt(bool moved, bool clicked);
    void click();
    void chooseNote(const FlxTypedGroup& group, int& selected);
    bool pointsAtDigits() const;
    void pickFromPalette();
    void drag(bool moved);
    void dragWheel();
    void dragGradient();
    void resetColors();
    void pick(int color);
};

} // namespace options
