/*
 * Reveals a text glyph by glyph, with a sound, and calls back at the end. Setting a text hides its
 * glyphs and starts the count over; update then shows the next one when the delay has passed, and
 * finishText shows the rest at once. Both ways end in finish.
 */
#include "objects/TypedAlphabet.hpp"

#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"

namespace objects {

void TypedAlphabet::construct(double atX, double atY, const std::string& newText, Or<double, 0.05> seconds,
                              bool isBold) {
    Alphabet::construct(atX, atY, newText, isBold);
    delay = seconds;
}

std::string TypedAlphabet::set_text(const std::string& value) {
    Alphabet::set_text(value);
    resetDialogue();
    return text;
}

void TypedAlphabet::resetDialogue() {
    _curLetter = -1;
    finishedText = false;
    _timeToUpdate = 0;
    for (const auto& letter : letters)
        if (letter) letter->visible = false;
}

void TypedAlphabet::showCharacterUpTo(int index) {
    const int last = std::min(index, int(letters.size()) - 1);
    for (int i = std::max(_curLetter, 0); i <= last; ++i)
        if (const auto letter = letters[size_t(i)]) letter->visible = true;
}

void TypedAlphabet::update(double elapsed) {
    if (!finishedText) {
        bool heard = false;
        // The time restarts from zero after a glyph, so with a positive delay a long frame still
        // shows only one, while a delay of 0 runs through the whole text in a single update.
        for (_timeToUpdate += elapsed; _timeToUpdate >= delay; _timeToUpdate = 0) {
            showCharacterUpTo(_curLetter + 1);
            // Fast texts are heard at every second glyph only.
            if (!std::exchange(heard, true) && (delay > 0.025 || _curLetter % 2 == 0)) playSound();
            ++_curLetter;
            // Three glyphs are done when _curLetter reaches 2. The cast gives an empty text a
            // limit of -1, so its first step finishes it.
            if (_curLetter < int(letters.size()) - 1) continue;
            finish();
            break; // the callback may have set a new text
        }
    }
    Alphabet::update(elapsed);
}

void TypedAlphabet::finishText() {
    if (finishedText) return;
    showCharacterUpTo(int(letters.size()) - 1);
    playSound();
    finish();
}

void TypedAlphabet::finish() {
    // Both fields are set before the callback, which may set a new text and so reset them.
    finishedText = true;
    _timeToUpdate = 0;
    if (onFinish) onFinish();
}

void TypedAlphabet::playSound() {
    if (!sound.empty()) FlxG::sound->play(backend::Paths::sound(sound), volume);
}

} // namespace objects

CLASS(objects::TypedAlphabet, "objects.TypedAlphabet", objects::Alphabet) {
    MEMBERS(onFinish, finishedText, delay, sound, volume, _curLetter, _timeToUpdate, showCharacterUpTo, resetDialogue,
            finishText);
}
