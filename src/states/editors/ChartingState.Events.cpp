/*
 * Fills the chart editor's page of events and changes the events of the chart. `eventStuff` pairs
 * names with descriptions, and the drop-down shows those names in the same order, so an index
 * stands for the same event in both. What is edited is found by `selectedEvents`, which hands out
 * the list inside the song itself: writing to it changes the chart without storing it back.
 * `curEventSelected` tells which event of that list is meant, and changes to the chart end with
 * `chartChanged`.
 */
#include "states/editors/ChartingState.hpp"

#include "core/Files.hpp"
#include "core/Trace.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "states/editors/ContentFiles.hpp"
#include "states/editors/Form.hpp"

namespace states::editors {

// Pairs of name and description. The nameless one comes first, so there is an entry 0 whose
// description the page can show before anything has been chosen.
List<Value> ChartingState::builtInEvents() {
    const std::pair<const char*, const char*> events[] = {
        {"", "Nothing. Yep, that's right."},
        {"Dadbattle Spotlight", "Used in Feather Duel,\nValue 1: 0/1 = ON/OFF,\n2 = Target Dad\n3 = Target BF"},
        {"Hey!", "Plays the \"Hey!\" animation from Soundcheck,\nValue 1: BF = Only Boyfriend, GF = Only Girlfriend,\n"
                 "Something else = Both.\nValue 2: Custom animation duration,\nleave it blank for 0.6s"},
        {"Set GF Speed", "Sets GF head bopping speed,\nValue 1: 1 = Normal speed,\n2 = 1/2 speed, 4 = 1/4 speed etc.\n"
                         "Used on Fresh during the beatbox parts.\n\nWarning: Value must be integer!"},
        {"Philly Glow", "Exclusive to Week 3\nValue 1: 0/1/2 = OFF/ON/Reset Gradient\n \nNo, i won't add it to other "
                        "weeks."},
        {"Kill Henchmen", "For Mom's songs, don't use this please, i love them :("},
        {"Add Camera Zoom", "Used on High Beams on that one \"hard\" part\nValue 1: Camera zoom add (Default: 0.015)\n"
                            "Value 2: UI zoom add (Default: 0.03)\nLeave the values blank if you want to use Default."},
        {"BG Freaks Expression", "Should be used only in \"school\" Stage!"},
        {"Trigger BG Ghouls", "Should be used only in \"schoolEvil\" Stage!"},
        {"Play Animation",
         "Plays an animation on a Character,\nonce the animation is completed,\nthe animation changes "
         "to Idle\n\nValue 1: Animation to play.\nValue 2: Character (Dad, BF, GF)"},
        {"Camera Follow Pos", "Value 1: X\nValue 2: Y\n\nThe camera won't change the follow point\nafter using this, "
                              "for getting it back\nto normal, leave both values blank."},
        {"Alt Idle Animation", "Sets a specified suffix after the idle animation name.\nYou can use this to trigger "
                               "'idle-alt' if you set\nValue 2 to -alt\n\nValue 1: Character to set (Dad, BF or GF)\n"
                               "Value 2: New suffix (Leave it blank to disable)"},
        {"Screen Shake", "Value 1: Camera shake\nValue 2: HUD shake\n\nEvery value works as the following example: "
                         "\"1, 0.05\".\nThe first number (1) is the duration.\nThe second number (0.05) is the "
                         "intensity."},
        {"Change Character", "Value 1: Character to change (Dad, BF, GF)\nValue 2: New character's name"},
        {"Change Scroll Speed", "Value 1: Scroll Speed Multiplier (1 is default)\nValue 2: Time it takes to change "
                                "fully in seconds."},
        {"Set Property", "Value 1: Variable name\nValue 2: New value"},
        {"Play Sound", "Value 1: Sound file name\nValue 2: Volume (Default: 1), ranges from 0 to 1"},
    };
    // A List is a handle to shared contents, so a const one can still be filled.
    const List<Value> list;
    for (const auto& [name, description] : events) list.push(List<Value>{name, description});
    return list;
}

void ChartingState::findEvents() {
    // Adds to the end of `eventStuff` and clears nothing, so a second call would list these events
    // twice. The text of the file becomes the description.
    for (const auto& [name, path] : contentFiles("custom_events", ".txt", false)) {
        // A file of this name in the folder is for people and describes no event.
        if (name == "readme") continue;
        if (const auto description = files::read(path)) eventStuff.push(List<Value>{name, *description});
        else trace("The event " + name + " can't be read");
    }
}

void ChartingState::addEventsUI() {
    // Has to come before the names are gathered, or the events from files would be missing in the
    // drop-down.
    findEvents();
    const List<std::string> names;
    for (const Value& event : eventStuff) names.push(event.at(0).to<std::string>());

    Form form(this, UI_box, "Events");
    descText = form.text(20, 200, eventStuff[0].at(1).to<std::string>());
    descText->set_fieldWidth(272); // a mod may write its description in one line
    form.text(20, 30, "Event:");
    form.text(20, 90, "Value 1:");
    // The number is the place within an event, which is a list of name, first value and second
    // value. The name at 0 is written by `chooseEvent`.
    value1InputText = form.field(20, 110, 100, "", "", [](auto& editor, auto& text) { editor.changeEvent(1, text); });
    form.text(20, 130, "Value 2:");
    value2InputText = form.field(20, 150, 100, "", "", [](auto& editor, auto& text) { editor.changeEvent(2, text); });

    // Makes the four small square buttons. The label isn't scaled with the picture, so it gets its
    // own size and is moved 30 to the left to stand on the smaller button.
    const auto button = [&](double x, const char* sign, auto call, int color = -1) {
        const auto made = form.button(x, 50, sign, call, color);
        made->setGraphicSize(20, 20);
        made->updateHitbox();
        made->label->set_size(12);
        setAllLabelsOffset(made, -30, 0);
    };
    button(150, "-", &ChartingState::removeEvent, FlxColor::RED);
    button(180, "+", &ChartingState::addEvent, FlxColor::GREEN);
    button(220, "<", [](ChartingState& editor) { editor.changeEventSelected(-1); });
    button(250, ">", [](ChartingState& editor) { editor.changeEventSelected(1); });
    selectedEventText = form.text(80, 76, "Selected Event: None");
    selectedEventText->set_fieldWidth(256);
    selectedEventText->set_alignment("center");
    // Reports a position in `names`, which `chooseEvent` uses for `eventStuff`. Sorting or
    // filtering only one of them would choose the wrong event.
    eventDropDown = form.dropDown(20, 50, names, &ChartingState::chooseEvent);
}

void ChartingState::setAllLabelsOffset(const Ref<FlxButton>& button, double x, double y) {
    // A button has one offset for each of its states. Changing just one would make the label jump
    // when the mouse comes over it or presses it.
    for (const auto& offset : button->labelOffsets) offset->set(x, y);
}

// Leaves lists of lists.
void ChartingState::mendEvents() {
    for (const Value& entry : _song.events()) {
        // An entry of the chart is a time and a list of events. Where that list is missing, an
        // empty one takes its place.
        const auto events = entry.at(1).or_(List<Value>());
        // Of `["x", ["Hey!", "BF", ""], null]` only the middle one stays. The other methods write
        // into an event or read its first element, which needs a list.
        std::erase_if(events.data->items, [](const Value& event) { return event.kind() != Kind::List; });
        // Needed for the entry that had no list: the new one isn't part of the song until it is
        // put there.
        entry.put(1, events);
    }
}

// The events that stand where one is selected. None otherwise.
List<Value> ChartingState::selectedEvents() const {
    // A note has its length in third place, an entry of events has nothing there, and this is how
    // the two are told apart. `[1200, [["Hey!", "BF", ""]]]` gives the inner list. The null list
    // for "none" isn't the same as an empty one, and callers test for it before use.
    return curSelectedNote && curSelectedNote[2].isNull() ? curSelectedNote[1].to<List<Value>>() : List<Value>(Null());
}

void ChartingState::chooseEvent(int index) {
    const Value event = eventStuff[size_t(index)];
    // The description is shown even when no event is selected. `changeEvent` then does nothing, so
    // the drop-down can also be used just for reading.
    descText->set_text(event.at(1).to<std::string>());
    changeEvent(0, event.at(0));
}

// The name (0) or a value of the one that is selected.
void ChartingState::changeEvent(int part, const Value& value) {
    const auto events = selectedEvents();
    // The second test covers an entry whose list is empty, for instance after `mendEvents`: 0 >= 0
    // returns before anything is indexed.
    if (!events || curEventSelected >= int(events.size())) return;
    events[size_t(curEventSelected)].put(part, value);
    chartChanged();
}

void ChartingState::addEvent() {
    const auto events = selectedEvents();
    if (!events) return;
    events.push(List<Value>{"", "", ""});
    // One further than before, which from the last event is the new one: with 2 events and index 1
    // it goes to index 2 of 3.
    changeEventSelected(1);
    chartChanged();
}

void ChartingState::removeEvent() {
    const auto events = selectedEvents();
    if (!events) return;
    // The last event takes its entry along, so that no time without events stays in the chart. The
    // entry is removed first, because the selection that names it is emptied right after.
    if (events.size() < 2) {
        _song.events().remove(curSelectedNote);
        curSelectedNote = List<Value>(Null());
    } else events.erase(size_t(curEventSelected));
    // To the event before, or to the new first one if the first was removed. The call below then
    // also shows "None" when the whole entry has gone.
    curEventSelected = std::max(0, curEventSelected - 1);
    changeEventSelected();
    chartChanged();
}

void ChartingState::changeEventSelected(int change) {
    const auto events = selectedEvents();
    const size_t count = events ? events.size() : 0;
    // Goes round at both ends: from index 2 of 3, a change of 1 leads to 0 and shows "1 / 3". With
    // no events there is nothing to go round in, so the index is simply 0.
    curEventSelected = count ? objects::menus::wrapped(curEventSelected + change, count) : 0;
    selectedEventText->set_text("Selected Event: " +
                                (events ? fmt::format("{} / {}", curEventSelected + 1, count) : "None"));
    updateNoteUI();
}

std::string ChartingState::getEventName(const List<Value>& events) {
    std::string names;
    // Two events give "Hey!, Play Sound", and an empty list gives an empty text.
    for (size_t i = 0; i < events.size(); ++i) names += (i ? ", " : "") + events[i].at(0).toString();
    return names;
}

void ChartingState::clearEvents() {
    _song.set("events", List<Value>());
    // The selection may be an entry that has just gone, so it is looked for again before the
    // change is reported.
    reselect();
    chartChanged();
}

} // namespace states::editors
