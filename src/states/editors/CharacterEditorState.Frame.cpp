/*
 * Turns keys and mouse into changes of the view, the selected animation, its offset and its frame,
 * on updates in which no widget is in use. The animation is chosen before the offset is moved, so
 * a moved offset is stored for the animation that is selected by then. The timers for held keys
 * last from one update to the next and count seconds, not frames. The placing of the character and
 * of its camera pointer is also done here, and loading and the tabs call it.
 */
#include "states/editors/CharacterEditorState.hpp"

#include "backend/VexilCamera.hpp"
#include "engine/FlxG.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxMath.hpp"
#include "objects/Character.hpp"
#include "objects/CharacterFile.hpp"
#include "objects/Menus.hpp"
#include "states/PlayState.hpp"

namespace states::editors {

using Self = CharacterEditorState;

void Self::update(double elapsed) {
    EditorFiles::update(elapsed);
    // Typing would otherwise steer the editor: an "a" in a name would also step back a frame.
    if (widgetInUse()) return;
    moveCamera(elapsed);
    chooseAnimation();
    editOffset(elapsed);
    stepFrames(elapsed);
    readScreenKeys();
}

void Self::moveCamera(double elapsed) {
    const auto& held = FlxG::keys->pressed;
    // The view moves 500 pixels a second, 2000 with SHIFT, 125 with CONTROL and 500 again with
    // both.
    const double speed = elapsed * (held->SHIFT() ? 4 : 1) * (held->CONTROL() ? 0.25 : 1);
    const auto& scroll = camEditor->scroll;
    // Opposite keys held together cancel each other out.
    scroll->set(scroll->x + 500 * speed * (held->L() - held->J()), scroll->y + 500 * speed * (held->K() - held->I()));

    // A zoom step is a share of the present zoom, and the limits cut the last one short: 2.99 plus
    // 0.05 ends at 3.
    constexpr double nearest = 3, farthest = 0.1;
    const double zoom = camEditor->zoom;
    // CONTROL+R belongs to copyOffset, where it resets the offset.
    if (FlxG::keys->justPressed->R() && !held->CONTROL()) camEditor->set_zoom(1);
    else if (held->E() && zoom < nearest) camEditor->set_zoom(std::min(zoom + zoom * speed, nearest));
    else if (held->Q() && zoom > farthest) camEditor->set_zoom(std::max(zoom - zoom * speed, farthest));
    if (camEditor->zoom != zoom)
        cameraZoomText->set_text("Zoom: " + numberText(FlxMath::roundDecimal(camEditor->zoom, 2)) + "x");
}

void Self::chooseAnimation() {
    const auto& pressed = FlxG::keys->justPressed;
    if (anims.size() < 2 || (!pressed->W() && !pressed->S())) return;
    undoOffsets = List<double>(Null());
    curAnim = objects::menus::wrapped(curAnim + (pressed->W() ? -1 : 1), anims.size());
    character->playAnim(selected().anim(), true);
    updateTextColors();
    editSelected();
}

void Self::editOffset(double elapsed) {
    // Two separate calls, since joining them directly with || would skip the copy keys in an
    // update that moved the offset.
    const bool moved = moveOffset(elapsed), copied = copyOffset();
    if (moved || copied) storeOffset();
}

// By the arrow keys, which repeat, and by the mouse.
bool Self::moveOffset(double elapsed) {
    constexpr double untilRepeat = 0.6, interval = 1 / 60.0;
    const auto& offset = character->offset;
    const auto any = [](const FlxKeyList& keys) { return keys.LEFT() || keys.RIGHT() || keys.UP() || keys.DOWN(); };
    const auto step = [&](const FlxKeyList& keys) {
        const int pixels = FlxG::keys->pressed->SHIFT() ? 10 : 1;
        // A larger offset draws the sprite further left and up, so LEFT and UP add to it.
        offset->set(offset->x + pixels * (keys.LEFT() - keys.RIGHT()), offset->y + pixels * (keys.UP() - keys.DOWN()));
    };
    const FlxKeyList &pressed = *FlxG::keys->justPressed, &held = *FlxG::keys->pressed;
    bool moved = any(pressed);
    if (moved) step(pressed);

    holdingArrowsTime = any(held) ? holdingArrowsTime + elapsed : 0;
    // Time is saved up and spent in steps of 1/60 second, so the speed doesn't depend on the frame
    // rate: an update of 0.04 seconds makes two steps and leaves about 0.007 for the next.
    if (holdingArrowsTime > untilRepeat)
        for (holdingArrowsElapsed += elapsed; holdingArrowsElapsed > interval; holdingArrowsElapsed -= interval) {
            step(held);
            moved = true;
        }

    const auto& mouse = FlxG::mouse;
    if (!mouse->get_pressedRight() || !mouse->get_moved()) return moved;
    // Subtracted for the same reason as above: the sprite follows the mouse.
    offset->set(offset->x - mouse->get_deltaScreenX(), offset->y - mouse->get_deltaScreenY());
    return true;
}

bool Self::copyOffset() {
    // Undo reaches back one step. Pasting and resetting note the offset they replace, and Z keeps
    // that note, so a second Z puts back the same offset.
    const auto& pressed = FlxG::keys->justPressed;
    if (!FlxG::keys->pressed->CONTROL()) return false;
    const List<double> present{character->offset->x, character->offset->y};
    const auto put = [this](const List<double>& offset) { character->offset->set(offset[0], offset[1]); };
    if (pressed->C()) copiedOffset = present;
    else if (pressed->V()) {
        undoOffsets = present;
        put(copiedOffset);
    } else if (pressed->R()) {
        undoOffsets = present;
        put({0, 0});
    } else if (pressed->Z() && undoOffsets) put(undoOffsets);
    else return false;
    return true;
}

void Self::stepFrames(double elapsed) {
    // Returns early because the code below reads the current animation, which would be null.
    if (character->isAnimationNull()) {
        const std::string lack = lackOf(character->imageFile);
        frameAdvanceText->set_text(lack.empty() ? "ERROR: No Animation Found" : lack);
        frameAdvanceText->set_color(FlxColor::RED);
        frameAdvanceText->set_borderColor(FlxColor::WHITE); // red on black is hard to read
        return;
    }
    constexpr double untilRepeat = 0.5, interval = 0.1;
    const auto &pressed = FlxG::keys->justPressed, &held = FlxG::keys->pressed;
    const bool holds = held->A() || held->D();
    holdingFrameTime = holds ? holdingFrameTime + elapsed : 0;
    const bool repeats = holdingFrameTime > untilRepeat;
    if (repeats) holdingFrameElapsed += elapsed;
    // Comes before the animation and its frame are read, so that the text below shows the
    // restarted state.
    if (pressed->SPACE()) character->playAnim(character->getAnimationName(), true);

    const auto atlas = character->isAnimateAtlas ? *character->atlas->anim : nullptr;
    const Ref<FlxAnimation> sheet = character->animation->curAnim;
    const int count = atlas ? atlas->get_length() : sheet->get_numFrames();
    int frame = atlas ? atlas->curFrame : sheet->curFrame;
    if ((pressed->A() || pressed->D() || repeats) && count > 0) {
        character->set_animPaused(true);
        // A fresh press steps at once. After half a second of holding, steps follow 0.1 seconds
        // apart, with no more than one in an update.
        if (!repeats || holdingFrameElapsed > interval) {
            const int by = held->SHIFT() ? 4 : 1;
            const bool back = pressed->A() || (repeats && held->A());
            // With 14 frames, one back from 0 gives 13 and four on from 12 gives 2. A count of 0
            // would leave no range to wrap in, hence the check above.
            frame = FlxMath::wrap(frame + (back ? -by : by), 0, count - 1);
            if (atlas) atlas->set_curFrame(frame);
            else sheet->set_curFrame(frame);
            holdingFrameElapsed -= interval;
        }
    }
    // Frames count from 0, so the last of 14 is shown as 13.
    frameAdvanceText->set_text(fmt::format("Frames: ( {} / {} )", frame, count - 1));
    frameAdvanceText->set_color(FlxColor::WHITE);
    frameAdvanceText->set_borderColor(FlxColor::BLACK);
}

void Self::readScreenKeys() {
    const auto& pressed = FlxG::keys->justPressed;
    if (pressed->F12()) silhouettes->visible = !silhouettes->visible;
    // ESCAPE closes the help if it is open, and leaves the editor otherwise.
    if (pressed->F1() || (pressed->ESCAPE() && helpBg->visible)) {
        helpBg->visible = helpTexts->visible = !helpBg->visible;
        // helpBg->visible already has its new value here, so these texts are shown when the help
        // is not.
        cameraZoomText->visible = frameAdvanceText->visible = !helpBg->visible;
    } else if (pressed->ESCAPE()) leave();
}

void Self::goBack() {
    if (!_goToPlayState) return EditorFiles::goBack();
    FlxG::mouse->set_visible(false);
    switchState(make<PlayState>());
}

// Has to run again whenever the side or the file's position changes, as both go into the sum.
void Self::updateCharacterPositions() {
    const auto& stand = character->isPlayer ? bfPosition : dadPosition;
    const auto& moved = character->positionArray;
    character->setPosition(stand->x + moved[0], stand->y + moved[1]);
}

// The camera offset is mirrored for a player: with the middle at 500 and an offset of 20, a
// player's pointer is at 500 - 100 - 20 = 380 and an opponent's at 500 + 150 + 20 = 670. The
// character must be in its place first, since its midpoint is the start.
void Self::updatePointerPos(Or<bool, true> snap) {
    const auto middle = character->getMidpoint();
    const auto& moved = character->cameraPosition;
    const double x = character->isPlayer ? middle->x - 100 - moved[0] : middle->x + 150 + moved[0];
    cameraFollowPointer->setPosition(x, middle->y - 100 + moved[1]);
    // Without snap the pointer moves but the view stays where the user left it.
    if (snap) camEditor->focusOn(cameraFollowPointer->getMidpoint());
}

} // namespace states::editors
