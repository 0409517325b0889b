#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace objects {

class Alphabet;

// One glyph of the bitmap font.
class AlphaCharacter : public FlxSprite {
public:
    // Like another letter, so that a long text doesn't look for its picture at each one.
    void construct(const Ref<AlphaCharacter>& other = {});
    void destroy() override;
    void updateHitbox() override;

    // Without a character it is only moved and scaled.
    void setupAlphaCharacter(double x, double y, const Maybe<std::string>& character = {},
                             const Maybe<bool>& bold = {});
    void updateLetterOffset();
    std::string set_image(const std::string& name);

    // What can be drawn: records of `anim`, `offsets`, `offsetsBold`, or null for the character as it is.
    static const Map<Value>& get_allLetters();
    static bool isTypeAlphabet(const std::string& character);

    Watched<std::string, AlphaCharacter> image;
    Weak<Alphabet> parent;
    double alignOffset = 0; // what the row's alignment has added to `offset`
    List<double> letterOffset{0, 0};
    int row = 0;
    double rowWidth = 0;
    std::string character = "?";
    Value curLetter;

private:
    void show(const std::string& animation);
};

} // namespace objects
