#include "objects/Note.hpp"

#include "objects/StrumNote.hpp"

namespace objects {

Note::~Note() {}

void Note::construct(double strumTime, int noteData, const Ref<Note>& prevNote, bool sustainPiece, bool inEditor,
                     const Value&) {
    FlxSprite::construct();
    this->strumTime = strumTime;
    this->noteData = noteData;
    this->prevNote = prevNote;
    this->inEditor = inEditor;
    isSustainNote = sustainPiece;
}

void Note::update(double elapsed) { FlxSprite::update(elapsed); }
void Note::destroy() { FlxSprite::destroy(); }
Maybe<std::string> Note::set_noteType(const Maybe<std::string>& value) { return noteType = value, value; }
double Note::set_multSpeed(double value) { return multSpeed = value; }
void Note::resizeByRatio(double) {}
std::string Note::set_texture(const std::string& value) { return texture = value, value; }
void Note::defaultRGB() {}
void Note::reloadNote(const std::string&, const std::string&) {}
void Note::loadNoteAnims() {}
void Note::loadPixelNoteAnims() {}
void Note::attemptToAddAnimationByPrefix(const std::string&, const std::string&, Or<double, 24.0>, Or<bool, true>) {}
void Note::followStrumNote(const Ref<StrumNote>&, double, Or<double, 1.0>) {}
void Note::clipToStrumNote(const Ref<StrumNote>&) {}
Ref<FlxRect> Note::set_clipRect(const Ref<FlxRect>& value) { return FlxSprite::set_clipRect(value); }
Ref<shaders::RGBPalette> Note::initializeGlobalRGBShader(int) { return make<shaders::RGBPalette>(); }
std::string Note::getNoteSkinPostfix() { return ""; }

} // namespace objects

CLASS(objects::NoteSplashData, "objects.NoteSplashData", Object) {
    MEMBERS(disabled, texture, useGlobalShader, useRGBShader, antialiasing, r, g, b, a);
}

CLASS(objects::Note, "objects.Note", FlxSprite) {
    MEMBERS(extraData, strumTime, noteData, mustPress, canBeHit, tooLate, wasGoodHit, missed, ignoreNote, hitByOpponent,
            noteWasHit, prevNote, nextNote, spawned, tail, parent, blockHit, sustainLength, isSustainNote, noteType,
            eventName, eventLength, eventVal1, eventVal2, rgbShader, inEditor, animSuffix, gfNote, earlyHitMult,
            lateHitMult, lowPriority, noteSplashData);
    MEMBERS(offsetX, offsetY, offsetAngle, multAlpha, multSpeed, copyX, copyY, copyAngle, copyAlpha, hitHealth,
            missHealth, rating, ratingMod, ratingDisabled, texture, noAnimation, noMissAnimation, hitCausesMiss,
            distance, hitsoundDisabled, hitsoundChartEditor, hitsound);
    MEMBERS(set_multSpeed, resizeByRatio, set_texture, defaultRGB, set_noteType, _lastNoteOffX, originalHeight,
            correctionOffset, reloadNote, loadNoteAnims, loadPixelNoteAnims, attemptToAddAnimationByPrefix, update,
            destroy, followStrumNote, clipToStrumNote, set_clipRect);
    STATICS(globalRgbShaders, SUSTAIN_SIZE, swagWidth, colArray, defaultNoteSkin, initializeGlobalRGBShader,
            _lastValidChecked, getNoteSkinPostfix);
}
