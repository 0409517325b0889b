#pragma once

#include "core/TextTools.hpp"
#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUIDropDownMenu.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUISlider.hpp"
#include "engine/ui/FlxUITabMenu.hpp"

namespace states::editors {

// A box whose tabs have these names.
Ref<FlxUITabMenu> tabBox(std::initializer_list<const char*> tabs, double width, double height);

// What a stepper counts by and between.
struct Steps {
    double by = 1, min = 0, max = 0;
    int decimals = 0;
};

// Fills a page of a tab box, a line for each widget. Places count from the page's corner. What is called may be a
// method of the screen or a lambda that takes it: [](auto& editor) { … }
//
//     Form form(this, UI_mainbox, "Character");
//     imageInputText = form.field(10, 20, 80, image, "Image file name:");
//     form.button(140, 120, "Reload Char", &Self::reloadSelectedCharacter);
template <class Screen> class Form {
public:
    Form(Screen* screen, const Ref<FlxUITabMenu>& box, const std::string& tab)
        : screen(screen)
        , page(make<FlxUI>(Value(), box)) {
        page->name = tab;
        box->addGroup(page);
    }

    template <class Widget> Ref<Widget> add(const Ref<Widget>& widget) {
        page->add(widget);
        return widget;
    }
    Ref<FlxText> text(double x, double y, const std::string& text) { return add(make<FlxText>(x, y, 0, text)); }

    Ref<FlxUIInputText> field(double x, double y, int width, const std::string& content,
                              const std::string& label = "") {
        const auto field = labelled(label, make<FlxUIInputText>(x, y, width, content));
        if constexpr (requires { screen->blockPressWhileTypingOn; }) screen->blockPressWhileTypingOn.push(field);
        return field;
    }
    Ref<FlxUINumericStepper> stepper(double x, double y, const Steps& steps, double value,
                                     const std::string& label = "") {
        const auto stepper = make<FlxUINumericStepper>(x, y, steps.by, value, steps.min, steps.max, steps.decimals);
        if constexpr (requires { screen->blockPressWhileTypingOnStepper; })
            screen->blockPressWhileTypingOnStepper.push(stepper);
        return labelled(label, stepper);
    }
    template <class Call = std::nullptr_t> Ref<FlxUICheckBox> check(double x, double y, const std::string& label,
                                                                    bool checked, Call call = {}, int width = 100) {
        const auto box = add(make<FlxUICheckBox>(x, y, Value(), Value(), label, width));
        box->set_checked(checked);
        box->callback = bound(call);
        return box;
    }
    template <class Call>
    Ref<FlxButton> button(double x, double y, const std::string& label, Call call, int color = -1) {
        const auto button = add(make<FlxButton>(x, y, label, bound(call)));
        button->set_color(color);
        return button;
    }
    // The call gets the index of what was chosen.
    template <class Call> Ref<FlxUIDropDownMenu> dropDown(double x, double y, const List<std::string>& labels,
                                                          Call call, const std::string& label = "") {
        const auto items = FlxUIDropDownMenu::makeStrIdLabelArray(labels, true);
        const auto menu = labelled(label, make<FlxUIDropDownMenu>(x, y, items, bound(call)));
        if constexpr (requires { screen->blockPressWhileScrolling; }) screen->blockPressWhileScrolling.push(menu);
        return menu;
    }

    // Of a field of the screen.
    template <class Call = std::nullptr_t> Ref<FlxUISlider> slider(double x, double y, int width,
                                                                   const std::string& variable, const Steps& range,
                                                                   const std::string& label, Call call = {}) {
        const auto slider = add(make<FlxUISlider>(Value(screen), variable, x, y, range.min, range.max, width));
        slider->nameLabel->set_text(label);
        slider->decimals = range.decimals;
        slider->callback = bound(call);
        return slider;
    }

    double labelHeight = 18; // from a label to its widget

private:
    template <class Widget> Ref<Widget> labelled(const std::string& label, const Ref<Widget>& widget) {
        if (!label.empty()) text(widget->x, widget->y - labelHeight, label);
        return add(widget);
    }
    template <class Call> Function bound(Call call) const {
        if constexpr (std::is_null_pointer_v<Call>) return {};
        else if constexpr (std::is_invocable_v<Call, Screen&>)
            return [screen = screen, call] { std::invoke(call, *screen); };
        else
            return [screen = screen, call](const std::string& id) {
                std::invoke(call, *screen, parseInt(id).value_or(0));
            };
    }

    Ref<Screen> screen;
    Ref<FlxUI> page;
};

} // namespace states::editors
