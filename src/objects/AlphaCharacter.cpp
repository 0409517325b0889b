/*
 * Turns one character of a text into a glyph of the bitmap font. A table built once tells which
 * characters can be drawn, what the atlas calls them and how far they are raised.
 * setupAlphaCharacter looks the character up, picks an animation by case and weight, and measures
 * the glyph; measuring also shifts `offset` so that the glyphs of a row end on one line. Scale has
 * to be set before measuring, since size and shift both depend on it.
 */
#include "objects/AlphaCharacter.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "objects/Alphabet.hpp"

namespace objects {

namespace {
struct Letter {
    const char* character;
    const char* anim = nullptr;
    std::optional<double> normal = {}, bold = {}; // how much it is raised
};

// Those that are called otherwise in the atlas, or stand higher or lower than the baseline.
const Letter raised[] = {
    {"ç", nullptr, {}, -11},
    {"&", nullptr, {}, 2},
    {"(", nullptr, {}, 0},
    {")", nullptr, {}, 0},
    {"]", nullptr, -1},
    {"*", nullptr, 28, 40},
    {"+", nullptr, 7, 12},
    {"-", nullptr, 16, 16},
    {"<", nullptr, {}, -2},
    {">", nullptr, {}, -2},
    {"'", "apostrophe", 32, 40},
    {"\"", "quote", 32, 40},
    {"!", "exclamation"},
    {"?", "question"},
    {".", "period"},
    {"❝", "start quote", 24, 40},
    {"❞", "end quote", 24, 40},
    {":", nullptr, 2, 8},
    {";", nullptr, -2, 4},
    {"^", nullptr, 28, 38},
    {",", "comma", -6, -4},
    {"\\", "back slash", 0},
    {"/", "forward slash", 0},
    {"~", nullptr, 16, 20},
    {"¡", "inverted exclamation", -20, -20},
    {"¿", "inverted question", -20, -20},
    {"•", "bullet", 18, 20},
};
// These go by their own name in the atlas and need no raising, so readLetters gives them null
// instead of a record.
constexpr const char* plain = "abcdefghijklmnopqrstuvwxyzáéíóúàèìòùâêîôûãëïõüäöåøæñšžýÿß0123456789[_#$%@|{}";

Map<Value> readLetters() {
    Map<Value> letters;
    for (const std::string& character : charactersOf(plain)) letters.set(character, {});
    for (const Letter& letter : raised) {
        const Ref entry = new Record;
        if (letter.anim) entry->set("anim", letter.anim);
        // The pairs are x and y, and the table raises along y alone: "]" gets [0, -1] in normal
        // type and no pair for bold.
        if (letter.normal) entry->set("offsets", List<double>{0, *letter.normal});
        if (letter.bold) entry->set("offsetsBold", List<double>{0, *letter.bold});
        letters.set(letter.character, entry);
    }
    return letters;
}
} // namespace

const Map<Value>& AlphaCharacter::get_allLetters() {
    static const Map<Value> letters = readLetters();
    return letters;
}

// Goes by the code of the first character. The ranges leave out 215 and 247, the signs for times
// and divide, and end at 255: "š" has code 353, so outside bold it is drawn as "š normal" and not
// as a lowercase letter.
bool AlphaCharacter::isTypeAlphabet(const std::string& character) {
    if (character.empty()) return false;
    const int code = Value(character).call("charCodeAt", {0}).to<int>();
    const auto within = [code](int first, int last) { return code >= first && code <= last; };
    return within(65, 90) || within(97, 122) || within(192, 214) || within(216, 246) || within(248, 255);
}

void AlphaCharacter::construct(const Ref<AlphaCharacter>& other) {
    FlxSprite::construct();
    if (other) {
        image = other->image;
        set_frames(other->frames);
    } else set_image("alphabet");
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

void AlphaCharacter::destroy() {
    parent = nullptr;
    FlxSprite::destroy();
}

void AlphaCharacter::setupAlphaCharacter(double atX, double atY, const Maybe<std::string>& newCharacter,
                                         const Maybe<bool>& boldOrNot) {
    setPosition(atX, atY);
    const auto text = parent.get();
    // A letter without a parent keeps the scale it was given before; addLetter relies on this.
    if (text) scale->set(text->scaleX, text->scaleY);
    const bool bold = boldOrNot ? *boldOrNot : text && text->bold;
    if (newCharacter) {
        character = *newCharacter;
        const std::string lower = toLower(character);
        const auto& letters = get_allLetters();
        curLetter = letters.get(letters.has(lower) ? lower : "?");
        // Bold has one form for both cases. Otherwise "A" becomes "a uppercase", "a" becomes "a
        // lowercase" and "!" becomes "exclamation normal".
        const char* suffix = bold                     ? " bold"
                             : !isTypeAlphabet(lower) ? " normal"
                             : lower != character     ? " uppercase"
                                                      : " lowercase";
        const Value stem = curLetter.isNull() ? Value() : curLetter.get("anim");
        show((stem.isNull() ? lower : stem.asString()) + suffix);
        // The table may know a character that the loaded atlas has no frames for. If nothing plays
        // at all, a question mark stands in.
        if (!animation->curAnim) show(std::string("question") + (bold ? " bold" : " normal"));
    }
    updateHitbox();
}

void AlphaCharacter::show(const std::string& name) {
    // Animations are added when first asked for. If the name is still unknown afterwards, whatever
    // played before goes on.
    if (!animation->getByName(name)) animation->addByPrefix(name, name, 24);
    if (animation->getByName(name)) animation->play(name, true);
}

void AlphaCharacter::updateHitbox() {
    // The order matters: the base class sets `offset` anew, and updateLetterOffset adds to it.
    // Adding twice without the reset would shift the glyph twice.
    FlxSprite::updateHitbox();
    updateLetterOffset();
}

// All glyphs of a row end on one line, but for what the table raises or lowers.
void AlphaCharacter::updateLetterOffset() {
    const auto playing = *animation->curAnim;
    if (!playing) {
        if (frames) FlxG::log->add(character);
        return;
    }
    const bool bold = playing->name->ends_with("bold");
    const Value own = curLetter.isNull() ? Value() : curLetter.get(bold ? "offsetsBold" : "offsets");
    if (own.kind() == Kind::List) letterOffset = {own.at(0).to<double>(), own.at(1).to<double>()};
    // A bold glyph 60 high at scale 1 gets 0 - (70 - 60) = -10 on y. As `offset` is subtracted
    // when drawing, it stands 10 lower and ends at 70. A raise of 40 would lift it by 40 from
    // there.
    const double baseline = (bold ? 70 : 110) * scale->y;
    offset->set(offset->x + letterOffset[0] * scale->x, offset->y + letterOffset[1] * scale->y - (baseline - height));
}

std::string AlphaCharacter::set_image(const std::string& name) {
    const bool isFirst = !frames;
    // Taken before the frames change, because new frames discard the animations; show then adds
    // the same one from the new atlas.
    const std::string playing = animation->curAnim ? *animation->curAnim->name : "";
    image = name;
    set_frames(backend::Paths::getSparrowAtlas(name));
    if (isFirst) return name;
    if (const auto text = parent.get()) scale->set(text->scaleX, text->scaleY);
    alignOffset = 0;
    if (!playing.empty()) {
        show(playing);
        updateHitbox();
    }
    return name;
}

} // namespace objects

CLASS(objects::AlphaCharacter, "objects.AlphaCharacter", FlxSprite) {
    STATICS(allLetters, isTypeAlphabet);
    MEMBERS(image, parent, alignOffset, letterOffset, row, rowWidth, character, curLetter, setupAlphaCharacter,
            updateLetterOffset);
}
