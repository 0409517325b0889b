/*
 * Collects small helpers for menus: list positions that wrap, keys that repeat, ready-made sprites
 * and texts, and the display of loading errors. They keep no state of their own; the caller holds
 * the time for which a key is down and passes it in by reference on each frame. The builders rest
 * on one another: veil on shade, outlined on text, and lettering on outlined when its image is
 * missing.
 */
#include "objects/Menus.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"

#include <cmath>

namespace objects::menus {

using backend::Paths;

int wrapped(int index, size_t count) {
    // This is no modulo: with 5 entries both 5 and 7 give 0, and both -1 and -3 give 4. With no
    // entries a negative index gives -1, so the result is not an index then.
    if (index >= int(count)) return 0;
    return index < 0 ? int(count) - 1 : index;
}

double heldFor(double& holdTime, double elapsed) {
    holdTime += elapsed;
    return holdTime > 0.5 ? elapsed : 0;
}

int repeatsOf(double& holdTime, double elapsed) {
    const auto steps = [&] { return int(std::floor((holdTime - 0.5) * 10)); };
    // Must be taken before heldFor adds the frame's time. From 0.48 to 0.53 seconds the count goes
    // from -1 to 0, which is the first step; floor matters here, since plain truncation would make
    // both 0.
    const int before = steps();
    return heldFor(holdTime, elapsed) > 0 ? steps() - before : 0;
}

void playSound(const char* name, double volume) { FlxG::sound->play(Paths::sound(name), volume); }

Ref<FlxSprite> background(const char* picture, int color) {
    const auto sprite = make<FlxSprite>(0, 0, Value(Paths::image(picture)));
    sprite->antialiasing = backend::ClientPrefs::data->antialiasing;
    sprite->set_color(color);
    sprite->setGraphicSize(sprite->width * backend::CoolUtil::screenGrowth());
    // The hitbox has to take on the new size before centring, which relies on it.
    sprite->updateHitbox();
    sprite->screenCenter();
    return sprite;
}

Ref<FlxSprite> shade(double x, double y, int width, int height, double alpha) {
    const auto sprite = make<FlxSprite>(x, y)->makeGraphic(width, height, FlxColor::BLACK);
    sprite->set_alpha(alpha);
    return sprite;
}

Ref<FlxSprite> veil(double alpha) {
    const auto sprite = shade(0, 0, FlxG::width, FlxG::height, alpha);
    sprite->scrollFactor->set();
    return sprite;
}

Ref<FlxText> text(double x, double y, double width, int size, const std::string& alignment, const std::string& words) {
    const auto made = make<FlxText>(x, y, width, words, size);
    made->setFormat(Paths::font("vcr.ttf"), size, FlxColor::WHITE, alignment);
    return made;
}

Ref<FlxText> outlined(double x, double y, double width, int size, const std::string& alignment,
                      const std::string& words, double border) {
    const auto made = text(x, y, width, size, alignment, words);
    made->set_borderStyle(FlxTextBorderStyle::OUTLINE);
    made->set_borderColor(FlxColor::BLACK);
    made->set_borderSize(border);
    made->scrollFactor->set();
    return made;
}

Ref<Alphabet> word(const std::string& word, double y, double shift) {
    const auto made = make<Alphabet>(0, y, word, true);
    made->screenCenter(FlxAxes::X);
    // Centring overwrites x, so the shift can only be added afterwards.
    made->set_x(made->x + shift);
    made->scrollFactor->set();
    return made;
}

Ref<FlxSprite> animated(double x, double y, const std::string& atlas) {
    const auto sprite = make<FlxSprite>(x, y);
    sprite->antialiasing = backend::ClientPrefs::data->antialiasing;
    sprite->set_frames(Paths::getSparrowAtlas(atlas));
    return sprite;
}

Value lettering(const std::string& image, const std::string& words, double width) {
    if (const auto picture = Paths::image(image)) return picture;
    // A width of 0 lets the field grow with its words, so that its width can be measured below.
    const auto text = outlined(0, 0, 0, 64, "center", toUpper(words));
    if (text->width > 1.5 * width) { // two lines are easier to read than small letters
        std::string lines = text->text;
        // Looks for the space nearest the middle, the later one if two are equally near. In "THE
        // LONG WAY" the middle is 6 and the spaces are at 3 and 8, so the line breaks at 8.
        // Without a space it stays one line.
        const size_t middle = lines.size() / 2, before = lines.rfind(' ', middle), behind = lines.find(' ', middle);
        const bool isBefore = before != lines.npos && (behind == lines.npos || middle - before < behind - middle);
        if (const size_t space = isBefore ? before : behind; space != lines.npos) lines[space] = '\n';
        text->set_text(lines);
    }
    // Measured again after the break. Words 800 wide with room for 400 get size 32, while short
    // ones stay at 64 and are not enlarged.
    text->set_size(int(64 * std::min(1.0, width / text->width)));
    return text->get_pixels();
}

void showError(const std::string& kind, const std::string& reason, const Ref<FlxText>& text,
               const Ref<FlxSprite>& veil) {
    text->set_text("ERROR WHILE LOADING " + kind + ":\n" + reason);
    // The height depends on the number of lines, so centring comes after the words are set.
    text->screenCenter(FlxAxes::Y);
    text->visible = true;
    if (veil) veil->visible = true;
    playSound("cancelMenu");
}

void explainChart(const std::string& error, const Ref<FlxText>& text, const Ref<FlxSprite>& veil) {
    // The log gets the raw error, the screen the explained one.
    trace("ERROR! " + error);
    showError("CHART", backend::Song::explain(error), text, veil);
}

} // namespace objects::menus
