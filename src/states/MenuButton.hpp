#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"

namespace objects {
class Alphabet;
}

namespace states {

// A rounded button with a word or a picture. The pointer gives it the focus, or its owner, who then sets `ignoreCheck`.
class MenuButton : public FlxSpriteGroup {
public:
    MenuButton();
    ~MenuButton() override;

    void construct(double x = 0, double y = 0, int width = 1, int height = 1, const Maybe<std::string>& label = {},
                   const Ref<FlxGraphic>& image = {}, const Function& click = {}, int frameWidth = 0,
                   int frameHeight = 0);
    void update(double elapsed) override;
    void destroy() override;

    void centerOnBg(const Ref<FlxSprite>& sprite) const;
    void setButtonVisibility(bool focused);
    bool set_onFocus(bool value);
    bool set_enabled(bool value);

    Ref<FlxSprite> bg;
    Ref<objects::Alphabet> textOn, textOff; // with and without the focus
    Ref<FlxSprite> icon;
    Function onClick;
    Watched<bool, MenuButton> enabled{true};
    Function focusChangeCallback; // gets the focus whenever the look is renewed
    Watched<bool, MenuButton> onFocus{false};
    bool ignoreCheck = false;
    bool _needACheck = false; // it was just switched on: this frame's press is for another one

private:
    Ref<objects::Alphabet> addLabel(const std::string& label, bool bold, double scale, double lift);
};

} // namespace states
