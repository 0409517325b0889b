/*
 * Builds one row of the mod list from the files in the mod's folder. construct() reads the
 * settings and the pack first, because the icon's speed and the shown name come from there, then
 * adds the icon and the text and finally fits the light row to them. Unreadable files are reported
 * and leave a row that still works. Afterwards mark() and showState() recolour the row, and both
 * lead through the same colour choice.
 */
#include "states/ModItem.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/Trace.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "platform/Machine.hpp"

namespace states {

using backend::Paths;

void ModItem::construct(const std::string& ofFolder) {
    FlxSpriteGroup::construct();
    // The folder stands in as the name until readPack() finds a better one.
    folder = name = ofFolder;
    readSettings();
    readPack();

    selectBg = make<FlxSprite>()->makeGraphic(1, 1, FlxColor::WHITE);
    selectBg->set_alpha(0.8);
    selectBg->visible = false;
    add(selectBg);
    addIcon();
    text = objects::menus::outlined(95, 38, 230, 16, "left", "", 2);
    // Measured while the text is still empty, so the shift is half of one line and doesn't depend
    // on the name's length.
    text->set_y(text->y - int(text->height / 2)); // long names go on below
    text->set_text(name);
    add(text);
    // The picture is one pixel, so its scale is its size in pixels. This has to wait until icon
    // and text have been added, since the group's size comes from them.
    selectBg->scale->set(width + 5, height + 5);
    selectBg->updateHitbox();
}

// A mod without the file keeps the default settings. One whose file can't be read raises an alert
// and a log line, and the row is built all the same.
void ModItem::readSettings() {
    const std::string path = "mods/" + folder + "/data/settings.json";
    if (!files::isFile(path)) return;
    try {
        const auto content = files::read(path);
        if (!content) throw Error("Couldn't read " + path);
        settings = json::parseLenient(*content).or_(settings);
    } catch (const Error& error) {
        const std::string title = "Mod name: " + folder, message = "An error occurred: " + error.message;
        platform::Machine::current().alert(message, title);
        trace(title + " - " + message);
    }
}

void ModItem::readPack() {
    try {
        pack = backend::Mods::readPack(folder);
    } catch (const Error& error) {
        // The reason takes the place of the description, so the player sees it in the menu.
        desc = "Its pack.json can't be read: " + error.message;
        trace(folder + ": " + desc);
    }
    if (!pack) return;
    const auto said = [&](const char* key, std::string& field) {
        // A missing or null key leaves the default standing; other kinds of value are turned into
        // text.
        if (const Value value = pack->get(key); !value.isNull()) field = value.toString();
    };
    said("name", name);
    said("description", desc);
    iconFps = pack->get("iconFramerate").or_(iconFps);
    mustRestart = pack->get("restart") == Value(true);
    const Value color = pack->get("color");
    if (color.kind() != Kind::List) return;
    // Parts are limited to the range of a colour channel: 300, -5, 40 becomes 255, 0, 40.
    const auto part = [&](int index, int standard) { return std::clamp(color.at(index).or_(standard), 0, 255); };
    bgColor = FlxColor::fromRGB(part(0, 170), part(1, 0), part(2, 255));
}

void ModItem::mark(bool marked) {
    selectBg->visible = marked;
    // The text colour depends on the mark as well, so the unchanged state is shown again.
    showState(off);
}

void ModItem::showState(bool isOff) {
    off = isOff;
    icon->set_color(off ? int(0xFFFF6666) : FlxColor::WHITE);
    const bool marked = selectBg->visible;
    // On the light row the text is black whether the mod is on or off; there the icon's red tint
    // alone tells them apart.
    text->set_color(marked ? FlxColor::BLACK : off ? int(0xFF808080) : FlxColor::WHITE);
    text->set_borderColor(marked ? FlxColor::TRANSPARENT : FlxColor::BLACK);
}

void ModItem::loadIcon(const Ref<FlxSprite>& sprite, const Ref<FlxGraphic>& graphic) {
    // Both sides must reach 150, otherwise not even one frame could be cut. A missing graphic
    // counts as having no frames.
    const bool hasFrames = graphic && graphic->get_width() >= iconSize && graphic->get_height() >= iconSize;
    sprite->loadGraphic(graphic, hasFrames, iconSize, iconSize);
}

void ModItem::addIcon() {
    icon = make<FlxSprite>(5, 5);
    icon->antialiasing = backend::ClientPrefs::data->antialiasing;
    Ref<FlxGraphic> picture = Paths::cacheBitmap("mods/" + folder + "/pack.png");
    // The pixel version is tried when pack.png gives nothing, and is drawn without smoothing.
    if (!picture && (picture = Paths::cacheBitmap("mods/" + folder + "/pack-pixel.png"))) icon->antialiasing = false;
    loadIcon(icon, picture ? picture : Paths::image("unknownMod"));
    icon->scale->set(0.5, 0.5);
    icon->updateHitbox();
    add(icon);
    // The substitute icon is not animated, so totalFrames stays 0.
    if (!picture) return;

    // Whole frames are counted by integer division: 450 by 300 gives 3 * 2 = 6. A picture under
    // 150 on one side gives 0 and stays a still image.
    totalFrames = picture->get_width() / iconSize * (picture->get_height() / iconSize);
    if (totalFrames == 0) return;
    const List<int> frames;
    for (int i = 0; i < totalFrames; ++i) frames.push(i);
    icon->animation->add("icon", frames, iconFps);
    icon->animation->play("icon");
}

} // namespace states

CLASS(states::ModItem, "states.ModItem", FlxSpriteGroup) {
    MEMBERS(selectBg, icon, text, totalFrames, name, desc, iconFps, bgColor, pack, folder, mustRestart, settings);
}
