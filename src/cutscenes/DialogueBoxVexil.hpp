#pragma once

#include "backend/Fields.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"

namespace objects {
class Alphabet;
class TypedAlphabet;
} // namespace objects

namespace cutscenes {

class DialogueCharacter;

// A line of a dialogue file. What it leaves open is written into it when its turn comes.
class DialogueLine : public backend::Fields {
public:
    using Fields::Fields;
    void fillIn() const;
    Maybe<std::string> portrait() const { return data->get("portrait").to<Maybe<std::string>>(); }
    Maybe<std::string> expression() const { return data->get("expression").to<Maybe<std::string>>(); }
    std::string text() const { return get<std::string>("text"); }
    std::string boxState() const { return get<std::string>("boxState"); }
    double speed() const { return get<double>("speed"); } // seconds a letter
    std::string sound() const;
};

// A dialogue before or after a song: portraits of the speakers come and go, a bubble shows what they say.
class DialogueBoxVexil : public FlxTypedSpriteGroup {
public:
    static inline int DEFAULT_TEXT_X = 175, DEFAULT_TEXT_Y = 460;
    static inline int LONG_TEXT_ADD = 24; // more than two rows begin that much higher
    static inline double LEFT_CHAR_X = -60, RIGHT_CHAR_X = -100, DEFAULT_CHAR_Y = 60;

    // An error for what isn't there or no strict JSON.
    static Ref<Record> parseDialogue(const std::string& path);
    static void updateBoxOffsets(const Ref<FlxSprite>& bubble); // for the animation it plays

    // What a dialogue consists of, at its place on the screen. The editors show the same.
    static Ref<FlxSprite> makeBubble();
    static Ref<objects::TypedAlphabet> makeText();
    // As large as fits. False when there are too many words for that.
    static bool write(const Ref<objects::TypedAlphabet>& text, const std::string& words);
    static void place(const Ref<DialogueCharacter>& portrait); // where it rests, at its size

    DialogueBoxVexil();
    ~DialogueBoxVexil() override;

    void construct(const Ref<Record>& dialogueList = {}, const std::string& song = "");
    void update(double elapsed) override;
    void spawnCharacters();
    void startNextDialog();

    int scrollSpeed = 4000; // of the portraits, pixels a second
    Ref<Record> dialogueList;
    Function finishThing, nextDialogueThing, skipDialogueThing;
    Ref<FlxSprite> bgFade, box; // gone when the dialogue has closed
    List<Ref<DialogueCharacter>> arrayCharacters;
    int currentText = 0;     // the next line
    double offsetPos = -600; // from the place of a portrait to where it waits
    List<std::string> textBoxTypes = {"normal", "angry"};
    bool dialogueEnded = false;
    Ref<objects::TypedAlphabet> daText;
    bool fadesMusic = true;      // in the end
    bool ignoreThisFrame = true; // the press that led here isn't meant for the first line
    std::string closeSound = "dialogueClose";
    double closeVolume = 1;
    int lastCharacter = -1; // who speaks
    std::string lastBoxType;

    // For scripts.
    Ref<objects::Alphabet> dialogue;
    std::string textToType, curCharacter;
    bool dialogueStarted = false;

private:
    void addVeil();
    void addPortrait(const std::string& name);
    List<DialogueLine> lines() const;
    int speakerOf(const DialogueLine& line) const;
    void showBubble(int speaker, const std::string& kind);

    void talk(double elapsed);
    void goOn();
    void movePortraits(double elapsed);
    double wayOut(const DialogueCharacter& portrait) const;
    void close();
    void leave(double elapsed);
    void finish();
    void drop(Ref<FlxSprite>& part);
};

} // namespace cutscenes
