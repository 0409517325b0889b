#pragma once

#include "engine/ui/FlxUIInputText.hpp"

// What all editors do in the same way.
namespace states::editors {

// The field that has the keyboard, or null. While there is one, the editor's own keys rest, and those for the volume.
// ENTER takes the keyboard away from it, unless the editor has other plans with that key.
Ref<FlxUIInputText> fieldInUse(bool leftByEnter = true);

// Shows what went wrong in large letters over a dark screen, which goes again by itself. Both parts are made hidden.
void showError(const Ref<FlxText>& text, const Ref<FlxSprite>& veil, const std::string& words, double seconds);

// Back to the list of editors, with the menu's music.
void leaveEditor();

} // namespace states::editors
