/*
 * Runs a screen and the chain of dialogs above it. openSubState and closeSubState only leave a
 * request; updateAll carries it out in changeDialog, between the screen's own update and that of
 * the dialog, so a new dialog is created and first updated in the same frame. drawAll climbs the
 * same chain, lowest first.
 */
#include "engine/screens/FlxState.hpp"

#include "engine/FlxG.hpp"
#include "engine/ui/Widget.hpp"

void FlxState::openSubState(const Ref<FlxSubState>& dialog) {
    if (dialog == this) return; // it can't lie over itself
    const Ref<FlxSubState> replaced = std::exchange(requested, dialog);
    // Asking again for the waiting dialog, or for the one already open, must not destroy it.
    if (replaced && replaced != requested && replaced != *subState) replaced->destroy(); // it will never open
}

void FlxState::closeSubState() { closing = true; }

// Below a dialog the widgets rest: what the player does is for the dialog's.
void FlxState::update(double elapsed) {
    if (!subState) Focus::deliver(*this);
    FlxGroup::update(elapsed);
}

void FlxState::updateAll(double elapsed) {
    if (!subState || persistentUpdate) update(elapsed);
    // Checked even while this screen rests under its dialog. A dialog that closes itself does so
    // below, after this check, and goes at the next updateAll.
    if (requested || closing) changeDialog();
    if (const Ref<FlxSubState> dialog = subState) dialog->updateAll(elapsed);
}

void FlxState::drawAll() {
    if (!subState || persistentDraw) draw();
    Widget::drawOpenList();
    if (const Ref<FlxSubState> dialog = subState) dialog->drawAll();
}

void FlxState::changeDialog() {
    const Ref<FlxSubState> old = subState, next = std::exchange(requested, nullptr);
    closing = false;
    // Asking for the open dialog cancels a close from the same frame.
    if (next && next == old) return; // it stays open
    subState = next;
    if (old) old->destroy();
    FlxG::forgetPresses();
    if (!next) return;
    // Before create(), so that a focus given there lasts.
    Focus::give(nullptr);
    next->parent = this;
    next->create();
}

void FlxState::destroy() {
    // Named with its class so that no override runs; null destroys a dialog still waiting.
    FlxState::openSubState(nullptr);
    if (const Ref<FlxSubState> dialog = subState) dialog->destroy();
    subState = nullptr;
    FlxGroup::destroy();
}

void FlxSubState::close() {
    const Ref<FlxState> screen = parent.get();
    // A dialog still waiting has no parent, and a replaced one is no longer its subState: for both
    // this does nothing.
    if (screen && *screen->subState == this) screen->closeSubState();
}

void FlxSubState::draw() {
    // The top byte is the alpha: 0x80000000 dims what lies below, 0x00FFFFFF fills nothing.
    if (uint32_t(bgColor) >> 24)
        for (const auto& camera : drawCameras())
            if (camera) camera->fill(bgColor);
    FlxState::draw();
}

void FlxTransitionableState::construct(const Ref<TransitionData>& in, const Ref<TransitionData>& out) {
    transIn = in;
    transOut = out;
}

CLASS(FlxState, "flixel.FlxState", FlxGroup) {
    MEMBERS(persistentUpdate, persistentDraw, subState, create, openSubState, closeSubState, onFocus, onFocusLost);
}
CLASS(FlxSubState, "flixel.FlxSubState", FlxState) { MEMBERS(bgColor, close); }
CLASS(TransitionData, "flixel.addons.transition.TransitionData", Object) {}
CLASS(FlxTransitionableState, "flixel.addons.transition.FlxTransitionableState", FlxState) {
    STATICS(skipNextTransIn, skipNextTransOut, defaultTransIn, defaultTransOut);
    MEMBERS(transIn, transOut);
}
CLASS(FlxUIState, "flixel.addons.ui.FlxUIState", FlxTransitionableState) { MEMBERS(getEvent); }
CLASS(FlxUISubState, "flixel.addons.ui.FlxUISubState", FlxSubState) {}
