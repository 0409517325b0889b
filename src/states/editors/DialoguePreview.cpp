/*
 * Plays and names the portrait's expressions and turns the bubble to the side it speaks from.
 * curAnim indexes the animations of the portrait's jsonFile, and both the picture and the label
 * follow from it.
 */
#include "states/editors/DialoguePreview.hpp"

#include "cutscenes/DialogueBoxVexil.hpp"
#include "objects/Menus.hpp"
#include "objects/TypedAlphabet.hpp"

#include <fmt/format.h>

namespace states::editors {

// Defined here, where TypedAlphabet is a complete type; the header only declares it.
DialoguePreview::DialoguePreview() = default;
DialoguePreview::~DialoguePreview() = default;

void DialoguePreview::playExpression(bool saidAll) {
    if (expression()) character->playAnim(expression().anim(), saidAll);
    nameExpression();
}

void DialoguePreview::nameExpression() {
    const size_t count = character->jsonFile.animations().size();
    animText->set_text(expression() ? fmt::format("Animation: {} ({} / {}) - Press W or S to scroll",
                                                  expression().anim(), curAnim + 1, count)
                                    : "ERROR! NO ANIMATIONS FOUND");
}

bool DialoguePreview::stepExpression(int by) {
    const size_t count = character->jsonFile.animations().size();
    if (count == 0) return false;
    curAnim = objects::menus::wrapped(curAnim + by, count);
    // The file can list an expression that the portrait has no animation for. Then only the label
    // changes, and false tells the caller not to store it.
    const bool isKnown = character->dialogueAnimations.has(expression().anim());
    if (isKnown) playExpression(daText->finishedText);
    else nameExpression();
    return isKnown;
}

void DialoguePreview::showBubble(bool angry) {
    const std::string side = character->jsonFile.dialogue_pos();
    box->flipX = side == "left";
    if (side == "center") box->animation->play(angry ? "center-angry" : "center", true);
    else box->animation->play(angry ? "angry" : "normal", true);
    cutscenes::DialogueBoxVexil::updateBoxOffsets(box);
}

void DialoguePreview::goBack() {
    EditorFiles::goBack();
    // Stops the editor's update() from reading keys while the switch runs.
    transitioning = true;
}

} // namespace states::editors
