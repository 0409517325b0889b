/*
 * Paints widgets on the cameras that show them and finds the one under the pointer. Drawing also
 * notes the widget with the focus and its cameras; drawOpenList uses that note up later, to paint
 * what hangs over the rest. Painting and searching apply the same scroll shift, so a widget is
 * found where it is seen.
 */
#include "engine/ui/Widget.hpp"

#include "engine/FlxG.hpp"

void Widget::construct(double atX, double atY, int newWidth, int newHeight) {
    FlxSpriteGroup::construct(atX, atY);
    scrollFactor->set(0, 0);
    setFrameSize(newWidth, newHeight);
}

void Widget::destroy() {
    // Gives the focus up before the base class takes the widget apart.
    if (Focus::has(*this)) Focus::give(nullptr);
    FlxSpriteGroup::destroy();
}

void Widget::draw() {
    if (isShown()) drawOnCameras();
    FlxSpriteGroup::draw();
    if (!Focus::has(*this)) return;
    // Only noted here, since a list painted now would be covered by whatever is drawn later.
    focused = this;
    shownOn = drawCameras();
}

void Widget::drawOpenList() {
    // The exchange empties the note, so a widget that isn't drawn in the next frame leaves no list
    // behind.
    if (const auto widget = std::exchange(focused, nullptr).get())
        for (const auto& camera : std::exchange(shownOn, List<Ref<FlxCamera>>(Null())))
            if (camera && camera->onShow()) {
                Painter painter = widget->painterFor(*camera);
                widget->paintAbove(painter);
            }
}

Painter Widget::painterFor(FlxCamera& camera) const {
    return {camera, x - camera.scroll->x * scrollFactor->x, y - camera.scroll->y * scrollFactor->y, alpha};
}

void Widget::drawOn(FlxCamera& camera) {
    Painter painter = painterFor(camera);
    paint(painter);
}

Widget::Place Widget::placeOn(const FlxCamera& camera, double screenX, double screenY) const {
    const auto inView = [&](double place, double start, double size) {
        // Undoes a zoom around the camera's middle: with start 0, size 200 and zoom 2, place 150
        // becomes (150 - 100) / 2 + 100 = 125.
        return (place - start - size / 2) / camera.zoom + size / 2;
    };
    return {inView(screenX, camera.x, camera.width) + camera.scroll->x * scrollFactor->x - x,
            inView(screenY, camera.y, camera.height) + camera.scroll->y * scrollFactor->y - y};
}

void Widget::findWidget(WidgetSearch& search) {
    constexpr int top = 1 << 30;
    for (const auto& camera : drawCameras()) {
        if (!camera || !camera->exists || !camera->visible) continue;
        const auto [left, down] = placeOn(*camera, search.x, search.y);
        const int layer = hangsOver(left, down) ? top : FlxG::cameras->list.indexOf(camera);
        // Equal layers go to the widget asked later, so members win over the widget painted below
        // them.
        if (layer >= search.layer && (layer == top || covers(left, down)))
            search = {search.x, search.y, this, camera.get(), layer, search.sawActive};
    }
    search.sawActive |= Focus::has(*this);
    FlxSpriteGroup::findWidget(search);
}

paint::State Widget::state() const {
    using enum paint::State;
    return !Focus::isOver(*this) ? Rest : Focus::isHeld(*this) ? Down : Over;
}

Widget::Place Widget::pointer() const {
    const auto camera = Focus::camera();
    return placeOn(camera ? *camera : *FlxG::get_camera(), FlxG::mouse->screenX, FlxG::mouse->screenY);
}

void Widget::tellScreen(const char* event, const Value& data) {
    if (Focus::window) return; // it minds its own
    if (const auto screen = (*FlxG::state).as<FlxUIState>()) screen->getEvent(event, this, data);
}
