/*
 * Shows a checkbox through four animations: two resting poses and the two transitions between
 * them. A change of value starts a transition, and the finish callback then puts the resting pose
 * in its place. Each pose has its own offset, so animation and offset are always changed together.
 * If there is a sprite to follow, position and alpha are taken from it on each update.
 */
#include "objects/CheckboxThingie.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"

namespace objects {

namespace {
// Each is drawn a little elsewhere; the box itself stays in place.
struct Pose {
    const char *name, *prefix;
    double x, y;
};
constexpr Pose poses[] = {
    {"unchecked", "checkbox0", 0, 2},
    {"unchecking", "checkbox anim reverse", 25, 28},
    {"checking", "checkbox anim0", 34, 25},
    {"checked", "checkbox finish", 3, 12},
};
} // namespace

void CheckboxThingie::construct(double atX, double atY, bool checked) {
    FlxSprite::construct(atX, atY);
    set_frames(backend::Paths::getSparrowAtlas("checkboxanim"));
    for (const Pose& pose : poses) animation->addByPrefix(pose.name, pose.prefix, 24, false);
    antialiasing = backend::ClientPrefs::data->antialiasing;
    setGraphicSize(int(0.9 * width));
    updateHitbox();
    // Acts as if the transition had just ended, so the box appears at rest at once. As this comes
    // before the value is set, set_daValue would find a matching pose and animate nothing.
    animationFinished(checked ? "checking" : "unchecking");
    // A weak reference, because the sprite holds the animation that holds this callback; a strong
    // one would close a circle.
    animation->finishCallback = [self = Weak(this)](const std::string& name) { self->animationFinished(name); };
    daValue = checked;
}

void CheckboxThingie::show(const char* name) {
    // The name has to be one from the table, as the result of the search is used directly.
    const Pose& pose = *std::ranges::find(poses, std::string_view(name), &Pose::name);
    animation->play(name, true);
    offset->set(pose.x, pose.y);
}

bool CheckboxThingie::set_daValue(bool value) {
    const std::string playing = animation->curAnim ? *animation->curAnim->name : "";
    // The same value again restarts nothing, while a change in mid-transition starts the opposite
    // one at once: true during "unchecking" plays "checking".
    if (value && playing != "checked" && playing != "checking") show("checking");
    if (!value && playing != "unchecked" && playing != "unchecking") show("unchecking");
    return daValue = value;
}

void CheckboxThingie::animationFinished(const std::string& name) {
    if (name == "checking") show("checked");
    if (name == "unchecking") show("unchecked");
}

void CheckboxThingie::update(double elapsed) {
    if (sprTracker) {
        setPosition(sprTracker->x - 130 + offsetX, sprTracker->y + 30 + offsetY);
        if (copyAlpha) set_alpha(sprTracker->alpha);
    }
    FlxSprite::update(elapsed);
}

void CheckboxThingie::destroy() {
    sprTracker = nullptr;
    // Done before the base class is destroyed, while the animation can still be reached.
    animation->finishCallback = nullptr;
    FlxSprite::destroy();
}

} // namespace objects

CLASS(objects::CheckboxThingie, "objects.CheckboxThingie", FlxSprite) {
    MEMBERS(sprTracker, daValue, copyAlpha, offsetX, offsetY, animationFinished);
}
