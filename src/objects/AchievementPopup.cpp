/*
 * Shows an unlocked achievement as a box that springs in from the top of the window, waits and
 * slides out again. Everything is drawn once in construct; after that each frame only moves the
 * sprite through update, which ends in destroy. Positions are the game's pixels multiplied by
 * lastScale, so a new window size has to go through onResize.
 */
#include "objects/AchievementPopup.hpp"

#include "backend/Achievements.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/time/FlxEase.hpp"
#include "engine/values/FlxColor.hpp"

using namespace backend;

namespace objects {

namespace {
constexpr double width = 420, height = 130, left = 20;
constexpr double shownFor = 3;       // seconds
constexpr double longestFrame = 0.5; // a longer one, while the window isn't drawn, doesn't count
} // namespace

void AchievementPopup::construct(const std::string& achievement, const Function&) {
    const Ref<Record> data = Achievements::get(achievement);
    const auto textOf = [&](const char* field, const char* otherwise) {
        const Value text = data ? data->get(field) : Value();
        return text.isNull() ? otherwise : text.toString();
    };
    const Ref<Graphics> graphics = get_graphics();
    graphics->beginFill(FlxColor::BLACK);
    graphics->drawRoundRect(0, 0, width, height, 16, 16);
    drawIcon(achievement, data);
    // One text object draws both lines in turn. It can be destroyed afterwards, as the drawing
    // uses the pictures kept in `bitmaps`.
    const auto text = make<FlxText>(0, 0, 270, "", 16);
    text->setFormat(Paths::font("vcr.ttf"), 16, FlxColor::WHITE, std::string("left"));
    drawTextAt(text, textOf("name", "Unknown"), 130, 35);
    drawTextAt(text, textOf("description", "Description not found"), 130, 65);
    graphics->endFill();
    text->destroy();

    // The listener holds the popup weakly, so that it doesn't keep it alive.
    addEventListener("resize", [self = Weak(this)] { self->onResize(); });
    // Must come before scale(), which finds no stage and gives 1 until the popup is added.
    FlxG::game->addChild(this);
    lastScale = scaleX = scaleY = scale();
    x = left * lastScale;
    y = -height * lastScale;
    intendedY = 20;
}

// Window pixels for one of the game's.
double AchievementPopup::scale() const {
    const Ref<Stage> stage = get_stage();
    return stage ? double(stage->get_stageHeight()) / FlxG::height : 1;
}

void AchievementPopup::drawIcon(const std::string& achievement, const Ref<Record>& data) {
    const std::string name = "achievements/" + achievement;
    const Mods::Within mod(data ? data->get("mod").to<std::string>() : Mods::currentModDirectory);
    const bool isPixel = Paths::fileExists("images/" + name + "-pixel.png", "IMAGE");
    // Falls back to the picture for an unknown mod; without that one too, the box stays without an
    // icon.
    Ref<FlxGraphic> icon = Paths::image(isPixel ? name + "-pixel" : name, "", false);
    if (!icon) icon = Paths::image("unknownMod", "", false);
    if (!icon) return;

    // Brings an icon of any size to 100 by 100: one 150 wide is scaled by 0.667. The 15s move it
    // in from the corner.
    const auto place = make<Matrix>(100.0 / icon->get_width(), 0, 0, 100.0 / icon->get_height(), 15, 15);
    get_graphics()->beginBitmapFill(*icon->bitmap, place, false, !isPixel && ClientPrefs::data->antialiasing);
    get_graphics()->drawRect(15, 15, 110, 110);
}

void AchievementPopup::drawTextAt(const Ref<FlxText>& text, const std::string& shown, double atX, double atY) {
    text->set_text(shown);
    text->updateHitbox();
    const Ref<BitmapData> picture = text->get_pixels();
    bitmaps.push(picture);
    get_graphics()->beginBitmapFill(picture, make<Matrix>(1, 0, 0, 1, atX, atY), false, false);
    get_graphics()->drawRect(atX, atY, text->width + atX, text->height + atY);
}

void AchievementPopup::__enterFrame(double) { update(); }

void AchievementPopup::update(const Value&) {
    const double now = Lib::getTimer();
    const double elapsed = (now - timePassed) / 1000;
    // The exchange stores the new time even when the frame is skipped, so a long pause is dropped
    // and not added to the next frame. A negative old time marks the first call, which has nothing
    // to measure from.
    if (std::exchange(timePassed, now) < 0 || elapsed >= longestFrame) return;

    countedTime += elapsed;
    if (countedTime < shownFor) {
        // The spring takes the first second; then lerpTime stays at 1 and the box rests.
        lerpTime = std::min(1.0, lerpTime + elapsed);
        // At an easing of 0 this gives -130, just out of sight, and at 1 it gives intendedY,
        // before scaling.
        y = ((intendedY + height) * FlxEase::elasticOut(lerpTime) - height) * lastScale;
        return;
    }
    y -= FlxG::height * 2 * elapsed * lastScale;
    if (y <= -height * lastScale) destroy();
}

void AchievementPopup::onResize(const Value&) {
    const double now = scale();
    scaleX = scaleY = now;
    // Scaling the present position keeps a moving popup in its place: from scale 1 to 1.5, x goes
    // from 20 to 30. lastScale changes last, as both lines divide by the old one.
    x *= now / lastScale;
    y *= now / lastScale;
    lastScale = now;
}

void AchievementPopup::deleteClonedBitmaps() {
    if (!bitmaps) return;
    for (const auto& bitmap : bitmaps)
        if (bitmap) bitmap->dispose();
    // A null list marks the pictures as disposed, so a second call does nothing.
    bitmaps = List<Ref<BitmapData>>(Null());
}

void AchievementPopup::destroy() {
    // Leaving the list of popups may drop the last reference, so this one keeps the object alive
    // to the end.
    const Ref<AchievementPopup> self = this;
    Achievements::_popups.remove(this);
    Sprite::destroy();
    deleteClonedBitmaps();
}

} // namespace objects

CLASS(objects::AchievementPopup, "objects.AchievementPopup", Sprite) {
    MEMBERS(intendedY, lastScale, bitmaps, lerpTime, countedTime, timePassed, update, onResize, drawTextAt,
            deleteClonedBitmaps, destroy);
}
