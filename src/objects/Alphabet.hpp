/*
 * Declares a text made of one sprite per glyph, held both by the group and by `letters`. A new
 * text replaces the glyphs, while alignment and scale mostly adjust those already there.
 */
#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"
#include "objects/AlphaCharacter.hpp"

namespace objects {

enum class Alignment { LEFT, CENTERED, RIGHT };

// A text in the game's bitmap font, in rows. As an entry of a menu it glides to its place.
class Alphabet : public FlxTypedSpriteGroup {
public:
    void construct(double x = 0, double y = 0, const std::string& text = "", Or<bool, true> bold = {});
    void update(double elapsed) override;

    virtual std::string set_text(const std::string& value);
    void setAlignmentFromString(const std::string& name);
    Alignment set_alignment(Alignment value);
    void updateAlignment();
    void setScale(double newX, const Maybe<double>& newY = {});
    double set_scaleX(double value);
    double set_scaleY(double value);
    void softReloadLetters(Or<double, 1.0> ratioX = {}, const Maybe<double>& ratioY = {});
    void clearLetters();
    void createLetters(const std::string& text);
    void snapToPosition();

    // The height of a row before scaling. It is shared by all texts and read when letters are
    // created.
    static inline double Y_PER_ROW = 85;

    Watched<std::string, Alphabet> text;
    bool bold = false;
    List<Ref<AlphaCharacter>> letters;
    bool isMenuItem = false;
    int targetY = 0; // its distance from the chosen entry
    bool changeX = true, changeY = true;
    Watched<Alignment, Alphabet> alignment{Alignment::LEFT};
    Watched<double, Alphabet> scaleX{1}, scaleY{1};
    int rows = 0;
    // The distance for one step of targetY. Vertically it is multiplied by a further 1.3, so 120
    // puts entries 156 apart.
    Ref<FlxPoint> distancePerItem = make<FlxPoint>(20, 120), startPosition = make<FlxPoint>();

private:
    void followScale(double fromX, double fromY);
    Ref<AlphaCharacter> addLetter(double cursor, const std::string& character);
};

} // namespace objects
