/*
 * Lays a text out as one sprite per glyph and keeps it aligned, scaled and, in a menu, moving. A
 * new text discards the letters, creates them row by row from a cursor and aligns them at the end,
 * when the row widths are known. A change of scale moves and resizes the existing letters instead,
 * unless the old scale was 0. The letters read scaleX and scaleY through their parent, so these
 * must be set before they are laid out or resized.
 */
#include "objects/Alphabet.hpp"

#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"

#include <cmath>

namespace objects {

void Alphabet::construct(double atX, double atY, const std::string& newText, Or<bool, true> isBold) {
    FlxTypedSpriteGroup::construct(atX, atY);
    startPosition->set(atX, atY);
    // Has to be known before the text is set, since it decides the glyphs, the spacing and whether
    // rows wrap.
    bold = isBold;
    set_text(newText);
}

std::string Alphabet::set_text(const std::string& value) {
    // A backslash followed by n, as typed in data files, counts as a line break too.
    const std::string lines = replaceAll(value, "\\n", "\n");
    clearLetters();
    createLetters(lines);
    updateAlignment();
    return text = lines;
}

// Case and surrounding blanks don't matter, and an unknown word means left.
void Alphabet::setAlignmentFromString(const std::string& name) {
    const std::string word = toLower(trim(name));
    set_alignment(word == "center" || word == "centered" ? Alignment::CENTERED
                  : word == "right"                      ? Alignment::RIGHT
                                                         : Alignment::LEFT);
}

Alignment Alphabet::set_alignment(Alignment value) {
    alignment = value;
    updateAlignment();
    return value;
}

void Alphabet::updateAlignment() {
    const double share = alignment == Alignment::LEFT ? 0 : alignment == Alignment::CENTERED ? 0.5 : 1;
    for (const auto& letter : letters) {
        if (!letter) continue;
        // With a row 200 wide at scale 1, centring adds 100 to the offset, which draws the row 100
        // further left. Going on to right alignment takes those 100 off and adds 200, so repeated
        // calls don't pile up.
        const double shift = letter->rowWidth * share * scale->x;
        letter->offset->set_x(letter->offset->x - letter->alignOffset + shift);
        letter->alignOffset = shift;
    }
}

void Alphabet::setScale(double newX, const Maybe<double>& newY) {
    const double fromX = scale->x, fromY = scale->y;
    scaleX = newX;
    scaleY = newY.value_or(newX);
    scale->set(scaleX, scaleY);
    followScale(fromX, fromY);
}

double Alphabet::set_scaleX(double value) {
    if (value == scaleX) return value;
    const double from = scale->x;
    scale->set_x(scaleX = value);
    followScale(from, scale->y);
    return value;
}

double Alphabet::set_scaleY(double value) {
    if (value == scaleY) return value;
    const double from = scale->y;
    scale->set_y(scaleY = value);
    followScale(scale->x, from);
    return value;
}

// From a scale of 0 nothing can be enlarged: the text is laid out anew.
void Alphabet::followScale(double fromX, double fromY) {
    if (fromX != 0 && fromY != 0) softReloadLetters(scale->x / fromX, scale->y / fromY);
    else set_text(text);
}

void Alphabet::softReloadLetters(Or<double, 1.0> ratioX, const Maybe<double>& ratioY) {
    for (const auto& letter : letters) {
        if (!letter) continue;
        // Distances are taken from the text's own corner: with x at 20, a letter at 120 and a
        // ratio of 0.5 it lands at 70. No character is passed, so the glyph stays and takes its
        // scale from the parent.
        letter->setupAlphaCharacter((letter->x - x) * ratioX + x, (letter->y - y) * ratioY.value_or(ratioX) + y);
        letter->alignOffset = 0; // its offset is a new one
    }
}

void Alphabet::clearLetters() {
    for (size_t i = letters.size(); i-- > 0;)
        if (const auto letter = letters[i]) {
            letter->kill();
            remove(letter, true);
        }
    letters = {};
    rows = 0;
}

void Alphabet::createLetters(const std::string& newText) {
    constexpr double spaceWidth = 28;
    rows = 0;
    std::vector<double> rowWidths(1);
    double cursor = 0;
    int spaces = 0; // before the next glyph
    const auto& known = AlphaCharacter::get_allLetters();
    const auto nextRow = [&] {
        ++rows;
        cursor = 0;
        rowWidths.push_back(0);
    };
    for (const std::string& character : charactersOf(newText)) {
        if (character == "\n") {
            nextRow();
            continue;
        }
        const bool isSpace = character == " " || (bold && character == "_");
        // Spaces are only counted here and gain width once a glyph follows, so those at the very
        // end of a text don't widen its row.
        spaces += isSpace;
        if (isSpace || !known.has(toLower(character))) continue;
        if (spaces > 0) {
            cursor += spaceWidth * spaces * scaleX;
            rowWidths[size_t(rows)] = cursor;
            // Rows wrap only after a space, so a long word is never split. On a screen 1280 wide
            // the limit is 832.
            if (!bold && cursor >= FlxG::width * 0.65) nextRow();
            spaces = 0;
        }
        const auto letter = addLetter(cursor, character);
        // In normal type glyphs stand 2 apart before scaling: one 40 wide at scale 1 moves the
        // cursor by 42.
        cursor += letter->width + (letter->letterOffset[0] + (bold ? 0 : 2)) * scale->x;
        rowWidths[size_t(rows)] = cursor;
    }
    for (const auto& letter : letters) letter->rowWidth = rowWidths[size_t(letter->row)];
    // Until here `rows` was the index of the current row; now it becomes a count, so "a\nb" ends
    // with 2.
    if (!letters.empty()) ++rows;
}

Ref<AlphaCharacter> Alphabet::addLetter(double cursor, const std::string& character) {
    const auto letter = make<AlphaCharacter>(letters[0]);
    // The letter has no parent yet to take the scale from. Its position is relative to the text
    // until add shifts it by the group's own.
    letter->scale->set(scaleX, scaleY);
    letter->setupAlphaCharacter(cursor, rows * Y_PER_ROW * scale->y, character, bold);
    letter->parent = this;
    letter->row = rows;
    add(letter);
    letters.push(letter);
    return letter;
}

void Alphabet::update(double elapsed) {
    if (isMenuItem) {
        // The share of the distance that remains after this frame, about 0.85 at 60 frames a
        // second. Being exponential, two frames of half the length leave the same share, so the
        // speed doesn't depend on the frame rate.
        const double left = std::exp(-elapsed * 9.6);
        if (changeX) set_x(std::lerp(targetY * distancePerItem->x + startPosition->x, *x, left));
        if (changeY) set_y(std::lerp(targetY * 1.3 * distancePerItem->y + startPosition->y, *y, left));
    }
    FlxTypedSpriteGroup::update(elapsed);
}

// Goes at once to the place that update glides to, for instance when a menu opens.
void Alphabet::snapToPosition() {
    if (!isMenuItem) return;
    if (changeX) set_x(targetY * distancePerItem->x + startPosition->x);
    if (changeY) set_y(targetY * 1.3 * distancePerItem->y + startPosition->y);
}

} // namespace objects

ENUM(objects::Alignment, "objects.Alignment", LEFT, CENTERED, RIGHT)
CLASS(objects::Alphabet, "objects.Alphabet", FlxTypedSpriteGroup) {
    STATICS(Y_PER_ROW);
    MEMBERS(text, bold, letters, isMenuItem, targetY, changeX, changeY, alignment, scaleX, scaleY, rows,
            distancePerItem, startPosition, setAlignmentFromString, updateAlignment, clearLetters, setScale,
            softReloadLetters, snapToPosition, createLetters);
}
CLASS(GroupFor<objects::Alphabet>, "flixel.group.FlxTypedGroup<objects.Alphabet>", FlxTypedGroup) {}
