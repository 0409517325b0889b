/*
 * Declares a dialog that shows a text and two buttons and passes the answer on through callbacks.
 * construct has to come before create, which lays out the buttons made there.
 */
#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/ui/FlxButton.hpp"

namespace substates {

// Asks before something is lost. Only its two buttons answer.
class Prompt : public backend::MusicBeatSubstate {
public:
    // With `acceptOnDefault` nobody is asked.
    void construct(const std::string& text = "", int defaultSelected = 0, const Function& okCallback = {},
                   const Function& cancelCallback = {}, bool acceptOnDefault = false,
                   const Maybe<std::string>& okLabel = {}, const Maybe<std::string>& cancelLabel = {});
    void create() override;
    void destroy() override;
    void makeSelectorGraphic(const Ref<FlxSprite>& panel, int width, int height, int color);
    void drawCircleCornerOnSelector(const Ref<FlxSprite>& panel, bool flipX, bool flipY, int color);

    int selected = 0;
    // An empty one is skipped, and the dialog just closes.
    Function okc, cancelc;
    std::string theText;
    bool goAnyway = false;
    Ref<FlxSprite> panel, panelbg;
    Ref<FlxButton> buttonAccept, buttonNo;
    // Side of the square cut from each corner, in pixels. The rows painted back into it are fixed
    // numbers that fit 10.
    int cornerSize = 10;

private:
    Ref<FlxButton> button(double x, const std::string& label, Function Prompt::*callback);
};

} // namespace substates
