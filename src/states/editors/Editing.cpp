/*
 * Gives the editors a shared way to handle the focused field, to show an error and to leave.
 */
#include "states/editors/Editing.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/MusicBeatState.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "objects/Menus.hpp"
#include "states/ComingState.hpp"

namespace states::editors {

Ref<FlxUIInputText> fieldInUse(bool leftByEnter) {
    const auto field = Focus::field();
    backend::ClientPrefs::toggleVolumeKeys(!field);
    if (field && leftByEnter && FlxG::keys->justPressed->ENTER()) field->set_hasFocus(false);
    // Still returns the field that ENTER has just released, so the same key press doesn't reach
    // the editor's shortcuts in this frame.
    return field;
}

void showError(const Ref<FlxText>& text, const Ref<FlxSprite>& veil, const std::string& words, double seconds) {
    text->set_text(words);
    text->screenCenter(FlxAxes::Y);
    text->visible = veil->visible = true;
    objects::menus::playSound("cancelMenu");
    // The timer's callback holds both sprites, so they outlive the wait even if the screen goes
    // first.
    make<FlxTimer>()->start(seconds, [text, veil] { text->visible = veil->visible = false; });
}

void leaveEditor() {
    FlxG::mouse->set_visible(false);
    backend::MusicBeatState::switchState(ComingState::unless("states.editors.MasterEditorMenu"));
    FlxG::sound->playMusic(backend::Paths::music("freakyMenu"));
}

} // namespace states::editors
