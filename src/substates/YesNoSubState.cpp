/*
 * Handles a choice between two words: left and right switch it, accept hands it to the subclass
 * through answer, and back closes the dialog without an answer. A subclass has to call addAnswers
 * while it builds itself, because updateOptions needs both words.
 */
#include "substates/YesNoSubState.hpp"

#include "backend/Controls.hpp"
#include "objects/Menus.hpp"

namespace substates {

namespace menus = objects::menus;

YesNoSubState::YesNoSubState() = default;
YesNoSubState::~YesNoSubState() = default;

void YesNoSubState::addAnswers(double y) {
    add(yesText = menus::word("Yes", y, -200));
    add(noText = menus::word("No", y, 200));
    updateOptions();
}

// The other word is fainter and smaller, about its middle.
void YesNoSubState::updateOptions() {
    for (const auto& [word, chosen] : {std::pair(yesText, onYes), std::pair(noText, !onYes)}) {
        word->set_alpha(chosen ? 1 : menus::unchosen);
        // Scaling can move the middle, so the word is moved back by the difference: a middle that
        // went from 300 to 290 adds 10 to x.
        const auto before = word->getMidpoint();
        word->setScale(chosen ? 1 : 0.75);
        const auto after = word->getMidpoint();
        word->setPosition(word->x + before->x - after->x, word->y + before->y - after->y);
    }
}

void YesNoSubState::update(double elapsed) {
    const auto controls = get_controls();
    // Left and right pressed in the same frame switch only once.
    if (controls->get_UI_LEFT_P() || controls->get_UI_RIGHT_P()) {
        menus::playSound("scrollMenu");
        onYes = !onYes;
        updateOptions();
    }
    if (controls->get_BACK()) {
        menus::playSound("cancelMenu");
        close();
    } else if (controls->get_ACCEPT()) {
        answer();
        close();
    }
    MusicBeatSubstate::update(elapsed);
}

} // namespace substates
