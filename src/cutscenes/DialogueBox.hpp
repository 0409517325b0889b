#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"

class FlxText;
class FlxTypeText;

namespace cutscenes {

struct DialogueLook;

// The dialogue before songs in pixel art. Its lines are written ":dad:text" or ":bf:text"; who speaks stands on his
// side of the screen above a box, in which the text types itself.
class DialogueBox : public FlxSpriteGroup {
public:
    DialogueBox();
    ~DialogueBox() override;

    void construct(bool talkingRight = false, const List<std::string>& lines = {});
    void update(double elapsed) override;
    void startDialogue(); // with the first line of the list
    void cleanDialog();   // takes it apart

    Ref<FlxSprite> box;
    Maybe<std::string> curCharacter{""};
    List<std::string> dialogueList; // from the present line on
    Ref<FlxTypeText> swagDialogue;
    Ref<FlxText> dropText; // its shadow
    Function finishThing, nextDialogueThing, skipDialogueThing;
    Ref<FlxSprite> portraitLeft, portraitRight, handSelect, bgFade;
    bool dialogueOpened = false, dialogueStarted = false, dialogueEnded = false, isEnding = false;

private:
    void addVeil();
    void addFace();
    Ref<FlxSprite> addPortrait(const std::string& image, const std::string& frames, double x);
    void addBox();
    void addText();
    void open();
    void showSpeaker();
    void goOn();
    void close();
    void fade();
    void finish();

    const DialogueLook* look;
};

} // namespace cutscenes
