/*
 * Builds a black sheet and a gradient as its soft edge, and moves both down until they have passed
 * the screen. update moves the gradient and ties the sheet to it, then closes the substate and
 * calls finishCallback.
 */
#include "backend/CustomFadeTransition.hpp"

#include "engine/FlxG.hpp"
#include "engine/objects/FlxGradient.hpp"

namespace backend {

void CustomFadeTransition::construct(double seconds, bool in) {
    duration = seconds;
    isTransIn = in;
    MusicBeatSubstate::construct();
}

// Kept above zero because create divides by it.
double CustomFadeTransition::zoom() const { return std::max<double>(cameras[0]->zoom, 0.001); }

void CustomFadeTransition::create() {
    // The last camera draws over the others. It must be set before zoom is asked, which reads it.
    cameras = {FlxG::cameras->list.back()};
    const int width = int(FlxG::width / zoom()), height = int(FlxG::height / zoom());
    const auto place = [&](const Ref<FlxSprite>& sprite, double scaleX, double scaleY) {
        sprite->scale->set(scaleX, scaleY);
        sprite->updateHitbox();
        sprite->scrollFactor->set();
        sprite->set_x((FlxG::width - sprite->width) / 2);
        add(sprite);
    };
    const int clear = 0, black = int(0xFF000000);
    const auto colors = isTransIn ? List<int>{clear, black} : List<int>{black, clear};
    // Only one pixel wide; place stretches it across the screen.
    transGradient = FlxGradient::createGradientFlxSprite(1, height, colors);
    place(transGradient, width, 1);
    transBlack = make<FlxSprite>()->makeGraphic(1, 1, black);
    place(transBlack, width, height + 400);
    transGradient->set_y(isTransIn ? transBlack->y - transBlack->height : -transGradient->height);
    MusicBeatSubstate::create();
}

void CustomFadeTransition::update(double elapsed) {
    MusicBeatSubstate::update(elapsed);
    const double end = transGradient->height + 50 * zoom();
    // With zoom 1 and a height of 720, end is 770 and way 1490, just the distance from -720, where
    // the covering wipe starts.
    const double way = FlxG::height * zoom() + end;
    // Without a duration it jumps to the end and finishes in this update, with no division by
    // zero.
    transGradient->set_y(duration > 0 ? transGradient->y + way * elapsed / duration : end);
    transBlack->set_y(isTransIn ? transGradient->y + transGradient->height : transGradient->y - transBlack->height);
    if (transGradient->y < end) return;
    close();
    // A handle of its own, in case the callback changes the static one while it runs.
    const Function finish = finishCallback;
    if (finish) finish();
    finishCallback = nullptr;
}

} // namespace backend

CLASS(backend::CustomFadeTransition, "backend.CustomFadeTransition", backend::MusicBeatSubstate) {
    STATICS(finishCallback);
    MEMBERS(isTransIn, transBlack, transGradient, duration);
}
