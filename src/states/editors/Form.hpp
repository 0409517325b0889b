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
    int decimals = 0;   // on show
    bool whole = false; // whatever the player types
};

// Stands for a value in the record that a form edits: an entry, or a part of one that is a list of so many.
struct Key {
    const char* name;
    int part = 0, parts = 0;
    Value absent = {}; // what it means where there is none

    Value in(const Value& record) const;
    void set(const Value& record, const Value& value) const;
};

// Fills a page of a tab box, a line for each widget: where it is, what it shows, what a change does. Places count from
// the page's corner. It shows a `Key`, which it also writes, what a method of the screen or a lambda finds there, or
// just a value to begin with. What is called gets the screen, and then the new value if it wants:
// [](auto& editor, double value) { … }
//
//     Form form(this, UI_mainbox, "Character", &Self::characterFile);
//     imageInputText = form.field(10, 20, 80, Key("image"), "Image file name:");
//     form.button(140, 120, "Reload Char", &Self::reloadSelectedCharacter);
template <class Screen> class Form {
public:
    // The record is asked for each time. After a change of records, `showValues` of the screen shows what the new one
    // holds.
    Form(Screen* screen, const Ref<FlxUITabMenu>& box, const std::string& tab,
         const std::function<Value(std::type_identity_t<Screen>&)>& edited = {})
        : screen(screen)
        , page(make<FlxUI>(Value(), box))
        , record([screen, edited] { return edited(*screen); }) {
        page->name = tab;
        box->addGroup(page);
    }

    template <class Widget> Ref<Widget> add(const Ref<Widget>& widget) {
        page->add(widget);
        return widget;
    }
    Ref<FlxText> text(double x, double y, const std::string& text) { return add(make<FlxText>(x, y, 0, text)); }

    template <class Content, class Call = std::nullptr_t> Ref<FlxUIInputText>
    field(double x, double y, int width, const Content& content, const std::string& label = "", Call call = {}) {
        const auto field = labelled(label, make<FlxUIInputText>(x, y, width));
        if constexpr (requires { screen->blockPressWhileTypingOn; }) screen->blockPressWhileTypingOn.push(field);
        fill(
            field, content, call, [field](const Value& text) { field->set_text(text.or_(std::string())); },
            [field, trims = trims] { return std::string(trims ? trim(*field->text) : *field->text); });
        return field;
    }
    template <class Content, class Call = std::nullptr_t>
    Ref<FlxUINumericStepper> stepper(double x, double y, const Steps& steps, const Content& content,
                                     const std::string& label = "", Call call = {}) {
        const auto stepper =
            labelled(label, make<FlxUINumericStepper>(x, y, steps.by, 0, steps.min, steps.max, steps.decimals));
        if constexpr (requires { screen->blockPressWhileTypingOnStepper; })
            screen->blockPressWhileTypingOnStepper.push(stepper);
        fill(
            stepper, content, call, [stepper](const Value& number) { stepper->set_value(number.or_(0.0)); },
            [stepper, whole = steps.whole] { return whole ? std::floor(*stepper->value + 0.5) : *stepper->value; });
        return stepper;
    }
    template <class Content, class Call = std::nullptr_t> Ref<FlxUICheckBox>
    check(double x, double y, const std::string& label, const Content& content, Call call = {}, int width = 100) {
        const auto box = add(make<FlxUICheckBox>(x, y, Value(), Value(), label, width));
        fill(
            box, content, call, [box](const Value& checked) { box->set_checked(checked.or_(false)); },
            [box] { return *box->checked; });
        return box;
    }
    template <class Call>
    Ref<FlxButton> button(double x, double y, const std::string& label, Call call, int color = -1) {
        const auto button = add(make<FlxButton>(x, y, label, [screen = screen, call] { tell(*screen, call); }));
        button->set_color(color);
        return button;
    }
    // The call gets the index of what was chosen.
    template <class Call> Ref<FlxUIDropDownMenu> dropDown(double x, double y, const List<std::string>& labels,
                                                          Call call, const std::string& label = "") {
        const auto items = FlxUIDropDownMenu::makeStrIdLabelArray(labels, true);
        const auto choose = [screen = screen, call](const std::string& id) {
            tell(*screen, call, parseInt(id).value_or(0));
        };
        const auto menu = labelled(label, make<FlxUIDropDownMenu>(x, y, items, choose));
        if constexpr (requires { screen->blockPressWhileScrolling; }) screen->blockPressWhileScrolling.push(menu);
        return menu;
    }

    // Edits an entry that is one of the labels.
    template <class Call> Ref<FlxUIDropDownMenu> dropDown(double x, double y, const List<std::string>& labels,
                                                          const Key& key, const std::string& label, Call call) {
        const auto choose = [=, record = record](Screen& screen, int index) {
            key.set(record(), labels[size_t(index)]);
            tell(screen, call);
        };
        const auto menu = dropDown(x, y, labels, choose, label);
        screen->keepShown([=, record = record] { menu->set_selectedLabel(key.in(record()).or_(std::string())); });
        return menu;
    }

    // Of a field of the screen.
    template <class Call = std::nullptr_t> Ref<FlxUISlider> slider(double x, double y, int width,
                                                                   const std::string& variable, const Steps& range,
                                                                   const std::string& label, Call call = {}) {
        const auto slider = add(make<FlxUISlider>(Value(screen), variable, x, y, range.min, range.max, width));
        slider->nameLabel->set_text(label);
        slider->decimals = range.decimals;
        slider->callback = [screen = screen, call] { tell(*screen, call); };
        return slider;
    }

    double labelHeight = 18; // from a label to its widget
    bool trims = false;      // fields keep the spaces around their text to themselves

private:
    template <class Widget> Ref<Widget> labelled(const std::string& label, const Ref<Widget>& widget) {
        if (!label.empty()) text(widget->x, widget->y - labelHeight, label);
        return add(widget);
    }
    template <class Call, class... Given> static void tell(Screen& screen, const Call& call, const Given&... given) {
        if constexpr (std::is_null_pointer_v<Call>) return;
        else if constexpr (std::is_invocable_v<Call, Screen&>) std::invoke(call, screen);
        else std::invoke(call, screen, given...);
    }
    // Shows the content, and listens to the widget. The screen keeps these functions, so they don't keep the screen.
    template <class Content, class Call, class Show, class Read>
    void fill(const Ref<Widget>& widget, const Content& content, Call call, Show show, Read read) {
        constexpr bool isKey = std::is_same_v<Content, Key>, isFound = std::is_invocable_v<Content, Screen&>;
        if constexpr (isKey) {
            widget->name = content.name; // for scripts
            screen->keepShown([=, record = record] { show(content.in(record())); });
        } else if constexpr (isFound) screen->keepShown([=, &editor = *screen] { show(std::invoke(content, editor)); });
        else show(content);
        screen->listenTo(widget, [=, &editor = *screen, record = record] {
            if constexpr (isKey) content.set(record(), read());
            tell(editor, call, read());
        });
    }

    Ref<Screen> screen;
    Ref<FlxUI> page;
    std::function<Value()> record;
};

} // namespace states::editors
