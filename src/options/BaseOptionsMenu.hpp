#pragma once

#include "options/KeyBinder.hpp"
#include "options/OptionList.hpp"

class FlxText;

namespace options {

// A page of options with a title and a description of the chosen one. A page fills in its texts and options before it
// calls this one's `construct`.
class BaseOptionsMenu : public OptionList, public KeyBinder {
public:
    BaseOptionsMenu();
    ~BaseOptionsMenu() override;

    void construct();
    void update(double elapsed) override;

    Ref<Option> addOption(const Ref<Option>& option);
    void changeSelection(int change = 0) override;
    void updateTextFrom(const Ref<Option>& option) override;
    void updateBind(const Maybe<std::string>& text = {}, const Ref<Option>& option = {});
    void bindingKeyUpdate(double elapsed = 0) { listen(elapsed); }
    void closeBinding() override;

    Ref<FlxSprite> descBox;
    Ref<FlxText> descText;
    Maybe<std::string> title, rpcTitle; // the latter shows in Discord
    Ref<FlxSprite> bg;
    bool bindingKey = false;
    int MAX_KEYBIND_WIDTH = 320;

protected:
    void accept() override;
    void resetValues() override;
    bool bindsGamepad() const override;
    void bind(int key) override;
};

} // namespace options
