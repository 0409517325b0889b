#pragma once

#include "cutscenes/DialogueCharacter.hpp"
#include "engine/text/FlxText.hpp"
#include "states/editors/EditorFiles.hpp"

class FlxUIInputText;

namespace objects {
class TypedAlphabet;
}

namespace states::editors {

// Base of the two editors for dialogues: a portrait talks as it will in a song, over a bubble that says what.
class DialoguePreview : public EditorFiles {
public:
    DialoguePreview();
    ~DialoguePreview() override;

    Ref<cutscenes::DialogueCharacter> character;
    Ref<FlxSprite> box;
    Ref<objects::TypedAlphabet> daText;
    Ref<FlxText> animText; // which expression is on show
    int curAnim = 0;
    List<Ref<FlxUIInputText>> blockPressWhileTypingOn;
    bool transitioning = false; // the screen is being left

protected:
    // The one on show, or null.
    cutscenes::DialogueAnimation expression() const { return character->jsonFile.animations()[size_t(curAnim)]; }
    void playExpression(bool saidAll);
    void nameExpression();
    bool stepExpression(int by); // whether the portrait has it
    void showBubble(bool angry);
    void goBack() override;
};

} // namespace states::editors
