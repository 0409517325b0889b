/*
 * Keeps a sprite's named animations, at most one of them current, and turns names and numbers into
 * places in the sprite's frame collection. The ways of adding differ in how they gather places and
 * then share enter(), which replaces an animation of the same name. update() advances the current
 * animation, which calls back into show() to put its picture on the sprite. The sprite is asked
 * for its frames at each use, and once it is gone there are none.
 */
#include "engine/animation/FlxAnimationController.hpp"

#include "engine/FlxG.hpp"
#include "engine/objects/FlxSprite.hpp"

#include <charconv>
#include <map>

namespace {
// What stands behind a frame's prefix: blanks, a number, the rest.
struct Numbered {
    // Stays 0 when no number can be read, so such frames sort as if they were numbered 0.
    int number = 0;
    bool hasNumber = false;
    std::string_view rest;
};

// For "run 0012b" and the prefix "run" the number is 12 and the rest is "b". Without digits the
// rest is everything after the blanks. A number too large for an int counts as none.
Numbered numberBehind(std::string_view name, size_t prefix) {
    // The search returns npos when nothing but blanks follows, so the position is limited to the
    // name's end.
    const size_t digits = std::min(name.find_first_not_of(' ', prefix), name.size());
    Numbered result;
    const auto [end, error] = std::from_chars(name.data() + digits, name.data() + name.size(), result.number);
    result.hasNumber = error == std::errc();
    result.rest = name.substr(size_t(end - name.data()));
    return result;
}
} // namespace

void FlxAnimationController::construct(const Ref<FlxSprite>& owner) { sprite = owner; }

void FlxAnimationController::update(double elapsed) {
    // The local reference holds the animation while it updates, since its callbacks may remove it
    // or play another.
    if (const Ref<FlxAnimation> running = curAnim) running->update(elapsed * timeScale * FlxG::animationTimeScale);
}

void FlxAnimationController::destroy() {
    clear();
    finishCallback = callback = nullptr;
}

Ref<FlxFramesCollection> FlxAnimationController::frames() const {
    const auto owner = sprite.get();
    return owner ? *owner->frames : nullptr;
}

void FlxAnimationController::enter(const std::string& name, const List<int>& places, double frameRate, bool looped,
                                   bool flipX, bool flipY) {
    // When no frame was found, nothing is entered and an older animation of that name stays.
    if (places.empty()) return;
    const auto old = getByName(name), made = make<FlxAnimation>(this, name, places, frameRate, looped, flipX, flipY);
    // Has to be asked before remove(), which clears the current animation if it is this one.
    const bool playing = old && old == *curAnim;
    remove(name);
    animations.push_back(made);
    if (!playing) return;
    // Made current before it takes over, because taking over shows a frame and can run the
    // callback.
    curAnim = made;
    made->takeOver(*old);
}

void FlxAnimationController::add(const std::string& name, const List<int>& wanted, Or<double, 30.0> frameRate,
                                 Or<bool, true> looped, bool flipX, bool flipY) {
    const auto all = frames();
    List<int> places;
    // Places outside the collection are dropped, so later lookups can index it directly.
    for (const int place : wanted)
        if (all && place >= 0 && place < int(all->frames->size())) places.push(place);
    enter(name, places, frameRate, looped, flipX, flipY);
}

void FlxAnimationController::addByPrefix(const std::string& name, const std::string& prefix, Or<double, 30.0> frameRate,
                                         Or<bool, true> looped, bool flipX, bool flipY) {
    const auto all = frames();
    if (!all) return;
    std::vector<std::pair<int, int>> numbered;
    for (const int place : all->withPrefix(prefix))
        numbered.emplace_back(numberBehind(*(*all->frames)[size_t(place)]->name, prefix.size()).number, place);
    // Sorted by value, not as text: "run2" comes before "run10". Frames with equal numbers keep
    // the order in which they were found.
    std::ranges::stable_sort(numbered, {}, &std::pair<int, int>::first);
    List<int> places;
    for (const auto& [number, place] : numbered) places.push(place);
    enter(name, places, frameRate, looped, flipX, flipY);
}

void FlxAnimationController::addByIndices(const std::string& name, const std::string& prefix, const List<int>& indices,
                                          const std::string& postfix, Or<double, 30.0> frameRate, Or<bool, true> looped,
                                          bool flipX, bool flipY) {
    const auto all = frames();
    if (!all) return;
    std::map<int, int> byNumber;
    for (const int place : all->withPrefix(prefix)) {
        const Numbered behind = numberBehind(*(*all->frames)[size_t(place)]->name, prefix.size());
        // What follows the number must be exactly the postfix: with "b", "run0003b" is taken and
        // "run0003" is not. If a number occurs twice, the first frame keeps it.
        if (behind.hasNumber && behind.rest == postfix) byNumber.emplace(behind.number, place);
    }
    List<int> places;
    // The order and repeats of the indices are kept, so 1, 1, 0 shows a picture twice. Numbers
    // without a frame are skipped.
    for (const int index : indices)
        if (const auto found = byNumber.find(index); found != byNumber.end()) places.push(found->second);
    enter(name, places, frameRate, looped, flipX, flipY);
}

void FlxAnimationController::findByPrefix(const List<Ref<FlxFrame>>& list, const std::string& prefix,
                                          Or<bool, true> warn) const {
    const auto all = frames();
    const auto places = all ? all->withPrefix(prefix) : std::vector<int>();
    // Adds to the caller's list, and leaves what it already holds.
    for (const int place : places) list.push((*all->frames)[size_t(place)]);
    if (places.empty() && warn) FlxG::log->warn("No frame begins with \"" + prefix + "\"", true);
}

void FlxAnimationController::copyFrom(const Ref<FlxAnimationController>& other) {
    // Afterwards nothing is current, even if the other controller was playing; the copies wait for
    // play().
    clear();
    for (const auto& animation : other->animations) animations.push_back(animation->copyFor(this));
}

void FlxAnimationController::play(const std::string& name, bool force, bool reversed, int frame) {
    const auto next = getByName(name);
    // An unknown name only brings a warning, and the current animation runs on.
    if (!next) {
        const auto owner = sprite.get();
        const auto picture = owner ? owner->get_graphic() : nullptr;
        return FlxG::log->warn("There is no animation \"" + name + "\"" + (picture ? " of " + *picture->key : ""),
                               true);
    }
    const bool running = next == *curAnim;
    curAnim = next;
    // Forced when another animation was current. This one may have been left halfway, and would
    // otherwise go on from there instead of starting at the given frame.
    next->play(force || !running, reversed, frame);
}

void FlxAnimationController::pause() { set_paused(true); }

void FlxAnimationController::resume() { set_paused(false); }

bool FlxAnimationController::set_paused(bool value) {
    if (curAnim) curAnim->paused = value;
    return value;
}

Maybe<std::string> FlxAnimationController::set_name(const Maybe<std::string>& value) {
    // No name means stop, which leaves the last picture on the sprite.
    value ? play(*value) : stop();
    return value;
}

void FlxAnimationController::stop() { curAnim = nullptr; }

int FlxAnimationController::set_frameIndex(int value) {
    const auto all = frames();
    // A place out of range is ignored and the old one returned. The current animation isn't
    // stopped, so its next step replaces the picture.
    if (all && value >= 0 && value < int(all->frames->size())) show(value);
    return shown;
}

int FlxAnimationController::get_numFrames() const { return curAnim ? curAnim->get_numFrames() : 0; }

Maybe<std::string> FlxAnimationController::get_frameName() const {
    const auto all = frames();
    const auto frame = all ? (*all->frames)[size_t(shown)] : nullptr;
    return frame ? *frame->name : Maybe<std::string>();
}

List<std::string> FlxAnimationController::getNameList() const {
    const List<std::string> names;
    for (const auto& animation : animations) names.push(animation->name);
    return names;
}

void FlxAnimationController::finish() {
    // Held locally for the same reason as in update(): the finishing callback may drop it.
    if (const Ref<FlxAnimation> running = curAnim) running->finish();
}

Ref<FlxAnimation> FlxAnimationController::getByName(const std::string& name) const {
    for (const auto& animation : animations)
        if (animation->name == name) return animation;
    return nullptr;
}

void FlxAnimationController::remove(const std::string& name) {
    const auto old = getByName(name);
    if (!old) return;
    if (*curAnim == old) curAnim = nullptr;
    // Cuts its link to this controller, so that whoever still holds the animation can't change the
    // sprite through it.
    old->destroy();
    std::erase(animations, old);
}

void FlxAnimationController::clear() {
    curAnim = nullptr;
    // The list is emptied before the animations are destroyed, so the loop runs over one that
    // nobody else can reach.
    for (const auto& animation : std::exchange(animations, {})) animation->destroy();
}

void FlxAnimationController::show(int place) {
    shown = place;
    const auto all = frames();
    // Frames are only found through a living sprite, so this check covers the sprite as well.
    if (all) sprite->set_frame((*all->frames)[size_t(place)]);
}

double FlxAnimationController::durationOf(int place) const {
    const auto all = frames();
    const auto frame = all ? (*all->frames)[size_t(place)] : nullptr;
    // 0 stands for no duration of its own, and the animation then goes by its frame rate.
    return frame ? frame->duration : 0;
}

CLASS(FlxAnimationController, "flixel.animation.FlxAnimationController", Object) {
    // These are the names under which the controller's members are registered; the private helpers
    // above are left out.
    MEMBERS(curAnim, name, finished, paused, frameIndex, frameName, numFrames, timeScale, finishCallback, callback, add,
            addByPrefix, addByIndices, findByPrefix, play, pause, resume, stop, reset, reverse, finish, exists,
            getByName, getNameList, remove, clear, copyFrom, update);
}
