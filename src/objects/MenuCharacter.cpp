/*
 * Shows a figure of the story menu as a JSON file describes it: picture, animations, scale,
 * mirroring and offset. A change of name first resets what the previous figure left behind, then
 * looks for the file and loads it. Where loading fails the default figure is tried, and if that
 * fails too the sprite is hidden.
 */
#include "objects/MenuCharacter.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/Trace.hpp"

namespace objects {

using backend::Paths;

void MenuCharacter::construct(double atX, const Maybe<std::string>& name) {
    FlxSprite::construct(atX);
    antialiasing = backend::ClientPrefs::data->antialiasing;
    changeCharacter(name);
}

void MenuCharacter::changeCharacter(const Maybe<std::string>& given) {
    const std::string name = given.value_or(DEFAULT_CHARACTER);
    // Before the first call there is no name at all, so even an empty one gets past this and hides
    // the sprite.
    if (character && *character == name) return;
    character = name;
    visible = !name.empty();
    // load touches the scale only if the file asks for something other than 1, so the previous
    // figure's would otherwise remain.
    scale->set(1, 1);
    updateHitbox();
    hasConfirmAnimation = false;
    if (name.empty()) return;

    const auto fileOf = [](const std::string& who) { return "images/menucharacters/" + who + ".json"; };
    const std::string standard = Paths::getSharedPath(fileOf(DEFAULT_CHARACTER));
    // A mod's file comes before the shared one, and the default is the last resort.
    std::string file = Paths::modFolders(fileOf(name));
    if (!Paths::find(file)) file = Paths::getSharedPath(fileOf(name));
    if (!Paths::find(file)) file = standard;
    // The second attempt is for a file that was found but is broken.
    visible = load(file) || load(standard);
}

bool MenuCharacter::load(const std::string& file) try {
    const auto text = files::read(file);
    if (!text) throw Error("can't be read");
    const Value look = json::parse(*text);
    // The required fields are checked before the sprite is changed, so a file without them leaves
    // the old frames alone.
    const Value image = look.get("image"), idle = look.get("idle_anim"), place = look.get("position");
    if (!image.isString() || !idle.isString() || place.kind() != Kind::List)
        throw Error("image, idle_anim and position are needed");

    set_frames(Paths::getSparrowAtlas("menucharacters/" + image.asString()));
    animation->addByPrefix("idle", idle.asString(), 24);
    const std::string confirm = look.get("confirm_anim").or_(std::string());
    if (!confirm.empty() && confirm != idle.asString()) {
        animation->addByPrefix("confirm", confirm, 24, false);
        // Asks for the animation itself, because none is added when no frame has that prefix.
        hasConfirmAnimation = bool(animation->getByName("confirm"));
    }
    flipX = look.get("flipX") == Value(true);
    if (const double size = look.get("scale").or_(0.0); size != 1) {
        scale->set(size, size);
        updateHitbox();
    }
    // Has to follow updateHitbox, which sets the offset too.
    offset->set(place.at(0).to<double>(), place.at(1).to<double>());
    animation->play("idle");
    return true;
} catch (const Error& error) {
    trace(file + ": " + error.message);
    return false;
}

} // namespace objects

CLASS(objects::MenuCharacter, "objects.MenuCharacter", FlxSprite) {
    STATICS(DEFAULT_CHARACTER);
    MEMBERS(character, hasConfirmAnimation, changeCharacter);
}
