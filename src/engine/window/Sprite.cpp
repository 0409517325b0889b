/*
 * Keeps the tree of sprites that is drawn above the game. A parent holds its children, while they
 * point back weakly, so that the two don't keep each other alive. Events and drawing both walk
 * down the tree by recursion, which is why its depth is limited when a child is added. Questions
 * about the stage or about ancestry climb the parents instead.
 */
#include "engine/window/Sprite.hpp"

#include "core/Stack.hpp"
#include "core/TextTools.hpp"
#include "engine/window/Application.hpp"
#include "platform/Machine.hpp"

#include <algorithm>

constexpr int deepest = 1000; // far less than what fills the stack

void Sprite::destroy() {
    if (const auto above = parent.get()) above->removeChild(this);
    // The list is taken out first, because each child's destroy calls removeChild on this sprite
    // and would otherwise change the list during the walk.
    for (const auto& child : List<Ref<Sprite>>(std::exchange(children, {}))) child->destroy();
    EventDispatcher::destroy();
}

Ref<Sprite> Sprite::addChild(const Ref<Sprite>& child) {
    // contains also counts the sprite itself. A ring of parents would make every climb to the root
    // endless.
    if (child->contains(this)) throw Error("A sprite can't be put into itself");
    // The child's own levels plus those from here up to the root: a child with 3 levels under a
    // sprite on the second level makes 5. This is checked before the child leaves its old parent,
    // so a refusal changes nothing.
    int levels = child->levels();
    for (Ref<Sprite> above = this; above; above = above->parent.get()) ++levels;
    if (levels > deepest) throwTooDeep();
    // Adding a child again to the same parent thus moves it to the end, where it is drawn last and
    // on top.
    if (const auto before = child->parent.get()) before->removeChild(child);
    const bool onStage = bool(get_stage());
    children.push(child);
    child->parent = this;
    // Sent once the parent is set, so that listeners in the child's whole subtree can already find
    // the stage.
    if (onStage) child->broadcast(make<Event>("addedToStage"));
    return child;
}

int Sprite::levels() const {
    int most = 0;
    for (const auto& child : children) most = std::max(most, child->levels());
    return most + 1;
}

Ref<Sprite> Sprite::removeChild(const Ref<Sprite>& child) {
    // The parent is cleared only if the child was really here; a child of another sprite keeps its
    // own.
    if (children.remove(child)) child->parent = nullptr;
    return child;
}

bool Sprite::contains(const Ref<Sprite>& child) const {
    for (Ref<Sprite> above = child; above; above = above->parent.get())
        if (above == this) return true;
    return false;
}

Ref<Stage> Sprite::get_stage() const {
    Ref<Sprite> top = const_cast<Sprite*>(this);
    while (const auto above = top->parent.get()) top = above;
    // Null when the topmost sprite isn't a Stage, which means that this part of the tree isn't
    // shown.
    return top.as<Stage>();
}

Ref<LoaderInfo> Sprite::get_loaderInfo() {
    if (!loaderInfo) loaderInfo = make<LoaderInfo>();
    return loaderInfo;
}

// Made on the first request; a sprite that never asks for one submits nothing in draw.
Ref<Graphics> Sprite::get_graphics() {
    if (!graphics) graphics = make<Graphics>();
    return graphics;
}

void Sprite::draw(const platform::Affine& place) {
    if (!graphics) return;
    platform::DrawList list;
    graphics->draw(list, place);
    platform::Gpu::current()->submit(list);
}

void Sprite::broadcast(const Ref<Event>& event) {
    if (event->type == "enterFrame") __enterFrame(event->milliseconds);
    const std::vector<Value> present = children.data->items; // who comes meanwhile has been told already
    dispatchEvent(event);
    // A child that a listener removed has no parent any more and is skipped; the copied list still
    // holds it until then.
    for (const Value& each : present)
        if (const auto child = each.to<Ref<Sprite>>(); child->parent) child->broadcast(event);
}

void Sprite::drawTree(const platform::Affine& above) {
    // Hides everything below as well, yet broadcast still reaches these sprites.
    if (!visible) return;
    // Scales first and then moves: with scaleX = 2 and x = 5, the point 10 lands at 25 in the
    // parent.
    const platform::Affine place = above * platform::Affine{scaleX, 0, 0, scaleY, x, y};
    draw(place);
    for (const auto& child : children) child->drawTree(place);
}

int Stage::get_stageWidth() const { return Application::current->window->get_width(); }

int Stage::get_stageHeight() const { return Application::current->window->get_height(); }

Ref<Sprite> Lib::get_current() { return Application::current->root; }

int Lib::getTimer() { return int(platform::Machine::current().seconds() * 1000); }

// Only addresses: scripts call this, and the desktop would run many a file.
void Lib::getURL(const std::string& url, const std::string&) {
    const auto letter = [](char c) { return std::isalpha(uint8_t(c)) != 0; };
    // The letters at the start count as a scheme only if a colon follows: "mailto:" has one,
    // "notes.txt" stops at the dot, and a path starting with a slash has no letters at all. For a
    // text of letters alone the index is the string's size, where std::string yields a zero
    // character.
    const std::string scheme(url.begin(), std::ranges::find_if_not(url, letter));
    if (!scheme.empty() && url[scheme.size()] == ':' && toLower(scheme) != "file")
        platform::Machine::current().open(url);
}

CLASS(LoaderInfo, "openfl.display.LoaderInfo", Object) { MEMBERS(uncaughtErrorEvents); }
ALSO_CLASS(LoaderInfo, "LoaderInfo")
CLASS(Sprite, "openfl.display.Sprite", EventDispatcher) {
    MEMBERS(x, y, scaleX, scaleY, visible, graphics, filters, stage, loaderInfo, addChild, removeChild, contains,
            cacheBitmap, cacheBitmapData, __enterFrame);
}
CLASS(Stage, "openfl.display.Stage", Sprite) { MEMBERS(stageWidth, stageHeight, align, scaleMode, context3D); }
ALSO_CLASS(Stage, "Stage")
CLASS(Lib, "openfl.Lib") { STATICS(current, getTimer, getURL); }
