#pragma once

#include "backend/Fields.hpp"
#include "engine/objects/FlxSprite.hpp"

namespace cutscenes {

// An expression of a portrait: a loop while it talks, a pose when it is done, each with its offset.
class DialogueAnimation : public backend::Fields {
public:
    using Fields::Fields;
    std::string anim() const { return get<std::string>("anim"); }
    std::string loop_name() const { return get<std::string>("loop_name"); }
    List<double> loop_offsets() const { return get<List<double>>("loop_offsets"); }
    std::string idle_name() const { return get<std::string>("idle_name"); }
    List<double> idle_offsets() const { return get<List<double>>("idle_offsets"); }
};

class DialogueCharacterFile : public backend::Fields {
public:
    using Fields::Fields;
    std::string image() const { return get<std::string>("image"); }
    std::string dialogue_pos() const { return get<std::string>("dialogue_pos"); } // "left", "center" or "right"
    bool no_antialiasing() const { return get("no_antialiasing", false); }
    double scale() const { return get("scale", 1.0); } // of 0.7
    List<double> position() const { return get<List<double>>("position"); }
    List<DialogueAnimation> animations() const { return get<List<DialogueAnimation>>("animations"); }
};

// Somebody who speaks in a dialogue, as a file of images/dialogue/ describes.
class DialogueCharacter : public FlxSprite {
public:
    static inline std::string IDLE_SUFFIX = "-IDLE"; // behind the name of an expression: its pose
    static inline std::string DEFAULT_CHARACTER = "bf";
    static inline double DEFAULT_SCALE = 0.7;

    void construct(double x = 0, double y = 0, const Maybe<std::string>& character = {});
    void reloadCharacterJson(const std::string& character);
    void reloadAnimations(); // and whether they are drawn smoothly
    // Without a name that it knows, any expression.
    void playAnim(const Maybe<std::string>& name = {}, bool playIdle = false);
    bool animationIsLoop() const;
    void moveLips(bool saidAll); // the loop again and again, then the pose
    void talkAt(double secondsALetter);

    DialogueCharacterFile jsonFile;
    Map<DialogueAnimation> dialogueAnimations;
    double startingPos = 0; // where it rests, along the way on which it enters
    bool isGhost = false;   // in an editor: it talks without end
    std::string curCharacter = DEFAULT_CHARACTER;
    int skiptimer = 0, skipping = 0; // for scripts
};

} // namespace cutscenes
