#pragma once

#include "engine/animation/FlxAnimate.hpp"

namespace objects {

class CharacterAnimData;

// Somebody who sings and dances, as a character file describes: from a sheet or from a texture atlas.
class Character : public FlxSprite {
public:
    void construct(double x = 0, double y = 0, const Maybe<std::string>& character = {}, bool isPlayer = false);
    void update(double elapsed) override;
    void draw() override;
    void destroy() override;

    static inline std::string DEFAULT_CHARACTER = "bf"; // stands in for who has no file

    Map<List<double>> animOffsets; // x and y by animation
    bool debugMode = false;        // in an editor: no dancing, no timers
    Map<Value> extraData;
    bool isPlayer = false;
    std::string curCharacter = "bf";
    double holdTimer = 0, heyTimer = 0; // seconds of singing; seconds left of a timed pose
    bool specialAnim = false;           // dancing waits for it
    List<Value> animationNotes;         // when to shoot
    bool stunned = false;
    double singDuration = 4; // steps
    std::string idleSuffix;
    bool danceIdle = false, skipDance = false; // from side to side; not at all

    std::string healthIcon = "face";
    List<Value> animationsArray;
    List<double> positionArray{0, 0}, cameraPosition{0, 0};
    List<int> healthColorArray{255, 0, 0};
    bool hasMissAnimations = false;
    std::string vocalsFile, imageFile;
    double jsonScale = 1;
    bool noAntialiasing = false, originalFlipX = false;
    Maybe<bool> editorIsPlayer;

    bool danced = false; // the side it is on
    int danceEveryNumBeats = 2;
    bool settingCharacterUp = true;
    bool isAnimateAtlas = false;
    Ref<FlxAnimate> atlas; // then it has this instead of frames of its own

    // What it was loaded from. An editor that changes it calls `takeValues`, which leaves picture and animations alone.
    Ref<Record> file = new Record;
    void takeValues();
    void loadCharacterFile(const Value& description);
    void dance();
    void playAnim(const std::string& name, bool force = false, bool reversed = false, int frame = 0);
    void pose(const std::string& name, double seconds = 0); // dancing waits for its end, or for that long
    void recalculateDanceIdle();
    void addOffset(const std::string& name, double x = 0, double y = 0);
    void quickAnimAdd(const std::string& name, const std::string& prefix);
    // Loads `imageFile` at its own size. The animations of the picture before are gone.
    void loadImage();
    // Of the frames with that prefix, or of that symbol; without indices of all of them.
    void addAnimation(const std::string& name, const std::string& prefix, double frameRate, bool looped,
                      const List<int>& indices);
    void removeAnimation(const std::string& name);
    void loadMappedAnims();
    int sortAnims(const Value& a, const Value& b);

    // The same questions for both kinds of picture.
    bool isAnimationNull() const;
    bool isAnimationFinished() const;
    std::string getAnimationName() const;
    void finishAnimation();
    bool get_animPaused() const;
    bool set_animPaused(bool value);

    void copyAtlasValues();
    void destroyAtlas();

private:
    void loadFile();
    void readAnimation(const CharacterAnimData& data);
    void endPose(double elapsed);
    void endSinging(double elapsed);
    void shoot();
};

} // namespace objects
