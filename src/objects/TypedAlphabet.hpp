/*
 * Declares a text that update reveals over time, or finishText at once, with onFinish called at
 * the end.
 */
#pragma once

#include "objects/Alphabet.hpp"

namespace objects {

// A text whose glyphs appear one after another.
class TypedAlphabet : public Alphabet {
public:
    void construct(double x = 0, double y = 0, const std::string& text = "", Or<double, 0.05> delay = {},
                   bool bold = false);
    void update(double elapsed) override;
    std::string set_text(const std::string& value) override;

    void showCharacterUpTo(int index);
    void resetDialogue();
    void finishText();

    Function onFinish;
    bool finishedText = false;
    double delay = 0.05; // seconds a glyph
    std::string sound = "dialogue";
    double volume = 1;
    // Index of the last glyph that update has shown, -1 before the first. finishText leaves it
    // where it was.
    int _curLetter = -1;
    double _timeToUpdate = 0;

private:
    void finish();
    void playSound();
};

} // namespace objects
