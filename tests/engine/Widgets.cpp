/*
 * Plays a user with pointer and keyboard on fields, buttons, lists, tabs and sliders. Form puts a
 * machine with its own clock and clipboard in place, shows a screen that writes down the events of
 * its widgets, and hands input to the game. Several inputs usually arrive before one frame, since
 * their order must survive even then. After the frame the tests compare the widgets' state, the
 * callbacks and the lines that were heard.
 */
#include "core/TextTools.hpp"
#include "engine/Picture.hpp"
#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUIDropDownMenu.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUISlider.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "engine/values/FlxColor.hpp"
#include "platform/Machine.hpp"

using platform::InputEvent;
using enum platform::InputEvent::Kind;

namespace {
// Writes down what widgets tell it.
class Hearing : public FlxUIState {
public:
    // One line for each event, as in "click_check_box box true": the event, the name of the sender
    // and its data.
    void getEvent(const std::string& name, const Value& sender, const Value& data, const List<Value>&) override {
        heard += name + " " + sender.get("name").toString() + " " + data.toString() + "\n";
    }
    std::string heard;
};

// What several fast hands may do between two frames.
class Form : public Drawn {
public:
    // The screen already exists here, because members are made before the body runs. One frame
    // passes so that tests begin with the new state in place.
    Form() {
        platform::Machine::replace(std::make_unique<platform::StandInMachine>());
        FlxG::switchState(screen);
        frame();
    }
    ~Form() { platform::Machine::replace(nullptr); }

    // Moves the machine's clock and the game by the same time, so that code which reads either of
    // them agrees.
    void frame(double seconds = 1.0 / 60) {
        dynamic_cast<platform::StandInMachine&>(platform::Machine::current()).time += seconds;
        game->step(seconds);
    }
    // Hands the event over without a step. Tests that want to see its effect call frame() first.
    void act(InputEvent::Kind kind, double x, double y) { game->take({.kind = kind, .x = x, .y = y}); }
    void click(double x, double y) {
        act(PointerMove, x, y);
        act(PointerDown, x, y);
        act(PointerUp, x, y);
    }
    // Letters, and keys by name in <>, with C- or S- in front for CONTROL and SHIFT.
    void type(std::string_view text) {
        // "<C-LEFT>x" becomes the key C-LEFT and then the letter x. Letters are taken byte by
        // byte, so only ASCII can be typed this way, and each < needs its >.
        while (!text.empty()) {
            const size_t end = text[0] == '<' ? text.find('>') : 0;
            if (end) key(text.substr(1, end - 1));
            else game->take({.kind = Text, .text = std::string(text.substr(0, 1))});
            text.remove_prefix(end + 1);
        }
    }
    void key(std::string_view name) {
        const bool control = name.starts_with("C-"), shift = name.starts_with("S-");
        const int held = control ? FlxKey::CONTROL : FlxKey::SHIFT;
        const int code = FlxKey::fromString(std::string(name.substr(control || shift ? 2 : 0)));
        if (control || shift) game->take({.kind = KeyDown, .code = held});
        game->take({.kind = KeyDown, .code = code});
        // Shortcuts must go by the key's code and not write this letter: "<C-A>new" has to leave
        // just "new".
        if (control) game->take({.kind = Text, .text = "ф"}); // as a Russian keyboard does
        game->take({.kind = KeyUp, .code = code});
        if (control || shift) game->take({.kind = KeyUp, .code = held});
    }
    // Empties the record as well, so each check sees only what came since the last one.
    std::string heard() { return std::exchange(screen->heard, ""); }
    template <class T> Ref<T> place(const Ref<T>& widget, const char* name = "") {
        widget->name = name;
        screen->add(widget);
        return widget;
    }

    Ref<Hearing> screen = make<Hearing>();
};
} // namespace

TEST_CASE_FIXTURE(Form, "A text field is written in as people expect") {
    const auto field = place(make<FlxUIInputText>(0, 0, 100, "one two"));
    const struct {
        const char *typed, *text;
        int caret;
    } cases[] = {
        {"<END>!", "one two!", 8},
        {"<HOME><RIGHT><DELETE><BACKSPACE>A", "Ae two", 1},
        {"<END><C-LEFT><C-LEFT>x<C-RIGHT>y", "xoney two", 5},
        {"<END><C-BACKSPACE>3", "one 3", 5},
        {"<HOME><C-DELETE>", " two", 0},
        {"<C-A>new", "new", 3},
        {"<HOME><S-RIGHT><S-RIGHT><C-C><END><C-V><C-V>", "one twoonon", 11},
        {"<END><S-LEFT><S-LEFT><C-X><HOME><C-V>", "woone t", 2},
        {"<C-A><LEFT>a<C-A><RIGHT>b", "aone twob", 9},
        {"<HOME><BACKSPACE><LEFT><S-HOME><END><DELETE><RIGHT>", "one two", 7},
        {"<END><S-HOME><BACKSPACE><BACKSPACE>", "", 0},
        {"<TAB><ESCAPE><ENTER><UP>.", "one two.", 8},
    };
    click(99, 5);
    frame();
    // Each row starts from "one two" with the caret at its end. In the second one, RIGHT goes
    // behind the "o", DELETE takes the "n", BACKSPACE the "o", and "A" lands in front of "e two"
    // with the caret at 1. CONTROL with LEFT stops at the start of a word, with RIGHT at its end.
    // An arrow without SHIFT drops a selection and goes to that side of it.
    for (const auto& [typed, text, caret] : cases) {
        CAPTURE(typed);
        field->set_text("one two");
        field->set_caretIndex(7);
        type(typed);
        frame();
        CHECK(*field->text == text);
        CHECK(field->get_caretIndex() == caret);
        // TAB, ESCAPE, ENTER and UP write nothing, and they don't take the keyboard away either.
        CHECK(field->get_hasFocus());
    }
    field->set_text("äöü€😀");
    // LEFT passes the whole emoji, so BACKSPACE removes the euro sign in front of it.
    type("<END><LEFT><BACKSPACE>");
    frame();
    CHECK(*field->text == "äöü😀");
    CHECK(field->get_caretIndex() == 3);
    type("<RIGHT>");
    frame();
    CHECK(field->get_caretIndex() == 5); // two units, as scripts count
    platform::Machine::current().setClipboard("a\tb\nc\r\n");
    type("<C-A><C-V>");
    frame();
    // The field has one line: tab and line break become spaces, and the break at the end
    // disappears.
    CHECK(*field->text == "a b c");
    // Some systems report AltGr as CONTROL and ALT together. Text that comes with both is meant to
    // be written, unlike that with CONTROL alone.
    for (const int held : {FlxKey::CONTROL, FlxKey::ALT}) game->take({.kind = KeyDown, .code = held});
    type("@"); // which some keyboards have there
    frame();
    CHECK(*field->text == "a b c@");
}

TEST_CASE_FIXTURE(Form, "Hands faster than frames lose no letter and no click") {
    const auto first = place(make<FlxUIInputText>(0, 0, 60), "first");
    const auto second = place(make<FlxUIInputText>(0, 20, 60), "second");
    int clicks = 0, changes = 0;
    const auto button = place(make<FlxButton>(0, 40, "Go", [&] { ++clicks; }));
    const auto box = place(make<FlxUICheckBox>(100, 0, Value(), Value(), "On", 50), "box");
    box->callback = [&] { changes += box->checked; };
    frame();

    // All of this happens before a single frame. Letters belong to the field that was clicked last
    // before them, and the "d" goes nowhere, because the button has taken the keyboard away.
    click(5, 5);
    type("ab");
    click(5, 25);
    type("c");
    click(5, 45);
    click(5, 45);
    type("d");
    click(105, 8);
    click(155, 8); // beside its words
    frame();
    CHECK(*first->text == "ab");
    CHECK(*second->text == "c");
    CHECK(clicks == 2);
    CHECK(changes == 1);
    CHECK(heard() == "change_input_text first a\nchange_input_text first ab\nchange_input_text second c\n"
                     "click_check_box box true\n");
    CHECK(!Focus::isTyping());

    // A press counts as a click only when it is also let go over the button.
    act(PointerDown, 5, 45); // let go elsewhere
    act(PointerMove, 5, 25);
    act(PointerUp, 5, 25);
    frame();
    CHECK(clicks == 2);

    // An editor that takes the keyboard away at ENTER still gets what came before.
    click(5, 5);
    frame();
    type("z<ENTER>");
    // No frame has passed since the "z". Giving the keyboard away makes the field take in what is
    // still waiting, and the "y" typed afterwards no longer reaches it. The click at 5 had put the
    // caret in front of "ab".
    if (Focus::holder()) Focus::give(nullptr);
    CHECK(*first->text == "zab");
    type("y");
    frame();
    CHECK(*first->text == "zab");

    first->set_text("by the program");
    box->set_checked(false);
    button->destroy();
    click(5, 45);
    frame();
    CHECK(clicks == 2);
    // Only the typed "z" was reported. What the program itself sets on the field or the box makes
    // no event.
    CHECK(heard() == "change_input_text first zab\n");
}

TEST_CASE_FIXTURE(Form, "The pointer selects, a double click takes the word") {
    const auto field = place(make<FlxUIInputText>(0, 0, 50, "11 222 33"));
    // The x of a digit a little left of its middle, so that a click puts the caret in front of it.
    const auto letter = [](double index) { return 4 + 6 * index; };
    act(PointerDown, letter(0), 5);
    // Dragging from the first digit to the second selects just one "1", which the "a" replaces.
    act(PointerMove, letter(1), 5);
    act(PointerUp, letter(1), 5);
    type("a");
    frame();
    CHECK(*field->text == "a1 222 33");
    // A second's pause, so that the next click isn't taken as the second half of a double click.
    frame(1);
    click(letter(4), 5);
    click(letter(4), 5);
    type("b");
    frame();
    CHECK(*field->text == "a1 b 33");
    // What doesn't fit moves along with the caret.
    frame(1);
    click(5, 5);
    type("<END>4444444444");
    frame();
    // The text has 17 letters now and the field shows about seven. Had it not moved along, this
    // click would point behind the seventh letter; as it is, the "5" lands at the end.
    click(45, 5);
    type("5");
    frame(1);
    CHECK(field->text->ends_with("45"));
    CHECK(field->text->size() == 18);
}

TEST_CASE_FIXTURE(Form, "A stepper counts, and takes typed numbers") {
    const auto stepper = place(make<FlxUINumericStepper>(0, 0, 0.1, 1, 0.5, 2, 1), "size");
    CHECK(*stepper->textField->text == "1");
    const double minus = 39, plus = 51;
    for (int i = 0; i < 3; ++i) click(plus, 8);
    frame();
    // Compared exactly: adding 0.1 three times in binary would give 1.3000000000000003, so the
    // stepper has to round its steps.
    CHECK(stepper->value == 1.3);
    CHECK(heard() == "change_numeric_stepper size 1.1\nchange_numeric_stepper size 1.2\n"
                     "change_numeric_stepper size 1.3\n");
    // The press itself makes one step. Somewhere between 0.39 and 0.44 seconds the repeating
    // begins, and 5 seconds more run down to the minimum of 0.5 and no further.
    act(PointerDown, minus, 8);
    frame(0.39);
    CHECK(stepper->value == 1.2);
    frame(0.05);
    CHECK(stepper->value == 1.1);
    frame(5);
    CHECK(stepper->value == 0.5);
    act(PointerUp, minus, 8);
    frame();
    heard();

    click(5, 8);
    // The "x" is dropped. Each letter that changes the number is told at once, so 1, 1.7 and 1.75
    // are heard; the dot alone leaves 1 as it was.
    type("<C-A>1x.75");
    frame();
    CHECK(stepper->value == 1.75);
    CHECK(*stepper->textField->text == "1.75"); // stays as it was typed
    // Setting the value it already has must not rewrite the text to one decimal, or the typing
    // that follows would go on in "1.8".
    stepper->set_value(1.75);
    type("<LEFT>2");
    frame();
    CHECK(*stepper->textField->text == "1.725");
    type("<C-A>9");
    frame();
    CHECK(stepper->value == 2);
    CHECK(heard() == "change_numeric_stepper size 1\nchange_numeric_stepper size 1.7\n"
                     "change_numeric_stepper size 1.75\nchange_numeric_stepper size 1.725\n"
                     "change_numeric_stepper size 2\n");
    // Only leaving the field replaces the typed 9 by the 2 that the maximum allowed.
    click(150, 50);
    frame();
    CHECK(*stepper->textField->text == "2");
    stepper->set_value(1.26);
    CHECK(*stepper->textField->text == "1.3"); // shown so, not rounded
    CHECK(stepper->value == 1.26);
    // A lower maximum pulls the value down with it. Changes by the program are not reported, as
    // the empty record shows.
    stepper->set_max(1.0);
    CHECK(stepper->value == 1);
    CHECK(heard() == "");
}

TEST_CASE_FIXTURE(Form, "An open list takes the clicks of what it covers") {
    // With true the position serves as the id, so "b" is chosen as "1" and "f" as "5". Without it
    // the label is its own id.
    const auto items = FlxUIDropDownMenu::makeStrIdLabelArray({"a", "b", "c", "d", "e", "f"}, true);
    std::string chosen;
    int clicks = 0;
    const auto menu = place(make<FlxUIDropDownMenu>(0, 0, items, [&](const std::string& id) { chosen += id; }));
    place(make<FlxButton>(0, 25, "Under it", [&] { ++clicks; }));
    screen->add(make<FlxSprite>(0, 50)->makeGraphic(100, 50, FlxColor::GREEN));
    // The middle of a row: 20 for the head, 1 for the edge and 16 for each row above, so row 1 is
    // at 45.
    const auto row = [](int number) { return 20 + 1 + 16 * number + 8; };
    frame();
    CHECK(at(60, 60) == "008000");

    click(5, 10);
    frame();
    CHECK(menu->get_listOpen());
    CHECK(at(60, 60) != "008000"); // it hangs over whatever is drawn after it
    click(5, row(1));
    frame();
    CHECK(*menu->selectedLabel == "b");
    CHECK(!menu->get_listOpen());
    click(5, 10);
    click(5, row(1)); // chosen again
    click(5, 10);
    frame();
    game->take({.kind = Wheel, .y = -9}); // to the last four rows, more have no room on the screen
    click(5, row(3));
    frame();
    // "b" twice, as choosing the same again is told too, then "f": after scrolling, the four rows
    // are c, d, e and f.
    CHECK(chosen == "115");
    CHECK(clicks == 0);

    click(5, 10);
    // A click beside the list closes it and chooses nothing. The next one, at the place of row 0,
    // reaches the button there.
    click(190, 90);
    frame();
    CHECK(!menu->get_listOpen());
    click(5, row(0));
    frame();
    CHECK(clicks == 1);

    click(5, 10);
    frame();
    // The wheel turns over a list that has just shrunk from six rows to one; the list closes
    // instead of scrolling past its end.
    menu->setData(FlxUIDropDownMenu::makeStrIdLabelArray({"c"})); // while the list is open
    game->take({.kind = Wheel, .y = -1});
    frame();
    CHECK(!menu->get_listOpen());
    menu->setData(items);

    menu->set_selectedLabel("not there");
    // An unknown label changes nothing, so the first item stays, which setData had selected.
    CHECK(*menu->selectedId == "0");
    menu->set_selectedLabel("c");
    menu->setData(FlxUIDropDownMenu::makeStrIdLabelArray({"x", "c"}));
    // The selection is found again by its label, although its id was "2" before.
    CHECK(*menu->selectedId == "c");
    menu->setData(FlxUIDropDownMenu::makeStrIdLabelArray({}));
    // With no items there is no row to choose, and the click leaves both label and callback alone.
    click(5, 10);
    frame();
    click(5, row(0));
    frame();
    CHECK(*menu->selectedLabel == "");
    CHECK(chosen == "115");
}

TEST_CASE_FIXTURE(Form, "Only what is on show and on top reacts") {
    const auto camera = FlxG::cameras->add(make<FlxCamera>(0, 0, 0, 0, 2), false); // shows everything twice as large
    camera->bgColor = 0;
    std::string clicked;
    const auto button = [&](double x, double y, const char* name) {
        return make<FlxButton>(x, y, "", [&clicked, name] { clicked += name; });
    };
    const auto box = make<FlxUITabMenu>(nullptr, List<Ref<FlxUIButton>>(Null()),
                                        List<Ref<Record>>{new Record{{"name", "one"}, {"label", "One"}},
                                                          new Record{{"name", "two"}, {"label", "Two"}}});
    box->resize(200, 80);
    for (const char* name : {"one", "two"}) {
        const auto page = make<FlxUI>();
        page->name = name;
        page->add(button(0, 0, name[0] == 'o' ? "1" : "2"));
        box->addGroup(page);
    }
    screen->add(box);
    const auto above = place(button(60, 55, "3"));
    // The zoom goes out from the middle of the camera. The button set at (60, 55) therefore
    // appears where the click at (25, 65) hits it, not at twice its numbers.
    above->cameras = {camera};
    frame();
    // Both pages have a button at the same place. All four clicks come before one frame, so the
    // change of tab must take effect between the first and the third.
    click(10, 30);
    click(150, 10); // the other tab
    click(10, 30);
    click(25, 65);
    frame();
    CHECK(clicked == "123");
    CHECK(box->get_selected_tab_id() == "two");
    const auto hidden = make<FlxUIInputText>(0, 40, 50);
    box->members[0].as<FlxUI>()->add(hidden);
    // The program may give the keyboard to a field on a page that isn't shown, but the next frame
    // takes it away again.
    hidden->set_hasFocus(true);
    frame();
    CHECK(!Focus::isTyping());
    box->set_selected_tab_id("one");
    box->visible = false;
    click(10, 30);
    frame();
    CHECK(clicked == "123");

    // A dialog takes both the pointer and the keyboard.
    const auto field = place(make<FlxUIInputText>(0, 85, 50));
    field->set_hasFocus(true);
    // The screen goes on updating beneath the dialog, so its button and field would react if the
    // dialog didn't hold the input back.
    screen->persistentUpdate = true;
    screen->openSubState(make<FlxSubState>());
    frame();
    click(25, 65);
    type("a");
    frame();
    CHECK(clicked == "123");
    CHECK(*field->text == "");
}

TEST_CASE_FIXTURE(Form, "The volume rests while somebody writes") {
    FlxG::sound->muteKeys = {int(FlxKey::M)};
    const auto field = place(make<FlxUIInputText>(0, 0, 50));
    field->set_hasFocus(true);
    type("<M>m");
    frame();
    CHECK(!FlxG::sound->muted);
    // The destroyed field gives up the keyboard, and the same key mutes again.
    field->destroy();
    type("<M>");
    frame();
    CHECK(FlxG::sound->muted);
    // The sound is shared by all cases and would otherwise stay mute for those that follow.
    FlxG::sound->set_muted(false);
}

TEST_CASE_FIXTURE(Form, "A slider writes its variable and follows it") {
    const Value object = Ref<Record>(new Record{{"size", 0.5}});
    const auto slider = place(make<FlxUISlider>(object, "size", 0, 0, 0, 2, 110), "slider");
    double told = -1;
    // The value is noted only if the object already holds it, which shows that the variable is
    // written before the callback.
    slider->callback = [&](double value) { told = object.get("size") == Value(value) ? value : -1; };
    frame();
    act(PointerDown, 55, 24);
    // The track begins 5 pixels in and has 50 for each unit, so 55 means 1 and 80 means 1.5. Once
    // pressed, the slider follows even when the pointer is far below it.
    act(PointerMove, 80, 90);
    frame();
    CHECK(told == 1.5);
    CHECK(heard() == "change_slider slider 1\nchange_slider slider 1.5\n");
    // Far to the right of the track the value stops at the maximum of 2.
    act(PointerMove, 500, 24);
    act(PointerUp, 500, 24);
    frame();
    CHECK(slider->value == 2);
    // Changed from outside; the slider reads it again with the next frame.
    object.set("size", 1.25);
    frame();
    CHECK(slider->value == 1.25);
}
