#include "objects/Character.hpp"

namespace objects {

void Character::construct(double x, double y, const Maybe<std::string>& character, bool ofPlayer) {
    FlxSprite::construct(x, y);
    if (character) curCharacter = *character;
    isPlayer = ofPlayer;
}

void Character::update(double elapsed) { FlxSprite::update(elapsed); }
void Character::draw() { FlxSprite::draw(); }
void Character::destroy() { FlxSprite::destroy(); }
void Character::loadCharacterFile(const Value&) {}
void Character::dance() {}
void Character::playAnim(const std::string&, bool, bool, int) {}
void Character::recalculateDanceIdle() {}
void Character::addOffset(const std::string& name, double x, double y) { animOffsets.set(name, {x, y}); }
void Character::quickAnimAdd(const std::string&, const std::string&) {}
void Character::loadMappedAnims() {}
int Character::sortAnims(const Value&, const Value&) { return 0; }
bool Character::isAnimationNull() const { return true; }
bool Character::isAnimationFinished() const { return false; }
std::string Character::getAnimationName() const { return ""; }
void Character::finishAnimation() {}
bool Character::get_animPaused() const { return false; }
bool Character::set_animPaused(bool value) { return value; }
void Character::copyAtlasValues() {}
void Character::destroyAtlas() {}

} // namespace objects

CLASS(objects::Character, "objects.Character", FlxSprite) {
    MEMBERS(animOffsets, debugMode, extraData, isPlayer, curCharacter, holdTimer, heyTimer, specialAnim, animationNotes,
            stunned, singDuration, idleSuffix, danceIdle, skipDance, healthIcon, animationsArray, positionArray,
            cameraPosition, healthColorArray, hasMissAnimations, vocalsFile, imageFile, jsonScale, noAntialiasing,
            originalFlipX, editorIsPlayer);
    MEMBERS(loadCharacterFile, update, isAnimationNull, getAnimationName, isAnimationFinished, finishAnimation,
            animPaused, get_animPaused, set_animPaused, danced, dance, playAnim, loadMappedAnims, sortAnims,
            danceEveryNumBeats, settingCharacterUp, recalculateDanceIdle, addOffset, quickAnimAdd, isAnimateAtlas,
            atlas, draw, copyAtlasValues, destroy, destroyAtlas);
    STATICS(DEFAULT_CHARACTER);
}
