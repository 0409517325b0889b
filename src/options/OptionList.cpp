/*
 * Shows options as a scrolling list and turns key presses into new values. The options have to be
 * in optionsArray before the rows are made, and changeSelection() has to run before the first
 * update, as it sets the current option. An option's index there is also its label's place in the
 * group and the ID of its value text or box, which is how the three find each other. An update
 * first moves the rows, then reads the keys; a changed value is stored, shown, and then announced
 * through the option's callback.
 */
#include "options/OptionList.hpp"

#include "backend/Controls.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxMath.hpp"
#include "objects/AttachedText.hpp"
#include "objects/CheckboxThingie.hpp"
#include "objects/Menus.hpp"
#include "options/Option.hpp"

#include <cmath>

namespace options {

using objects::Alphabet;
namespace menus = objects::menus;

namespace {
constexpr double numberRoom = 250, keyRoom = 320; // whatever the value is at first
constexpr double margin = 40;

// A limit that is null leaves its side open.
double bounded(const Option& option, double value) {
    return FlxMath::bound(value, option.minValue.to<Maybe<double>>(), option.maxValue.to<Maybe<double>>());
}

bool isOn(const Option& option) { return option.getValue() == Value(true); }

// On one line: the font breaks long ones, but not narrow ones.
void writeLine(Alphabet& text, const std::string& words, double scale) {
    // Starts from the full scale again, so that shrinking for an earlier, longer value doesn't
    // last. Five rounds of 0.7 go down to about 0.17 of it.
    text.set_scaleX(scale);
    text.set_text(words);
    for (int i = 0; i < 5 && !text.bold && text.rows > 1; ++i) {
        text.set_scaleX(text.scaleX * 0.7);
        text.set_text(words);
    }
}

// Stands in for the value while the row is measured, so that the layout has room for the longest
// choice. Without choices it is empty, and the least room counts.
std::string longestChoice(const Option& option) {
    std::string longest;
    if (option.options)
        for (const std::string& choice : option.options)
            if (choice.size() > longest.size()) longest = choice;
    return longest;
}
} // namespace

OptionList::OptionList() = default;
OptionList::~OptionList() = default;

void OptionList::destroy() {
    // Options drop their callbacks here. Those may hold a reference to this very menu, and the two
    // would otherwise keep each other alive.
    for (const auto& option : optionsArray) option->destroy();
    MusicBeatSubstate::destroy();
}

void OptionList::addRows(const RowLook& rowLook, bool inPlace) {
    look = rowLook;
    // Zero puts all rows on top of each other, from where update() spreads them out; one puts them
    // in their places at once.
    opened = inPlace;
    add(grpOptions = make<GroupFor<Alphabet>>());
    add(grpTexts = make<GroupFor<objects::AttachedText>>());
    add(checkboxGroup = make<GroupFor<objects::CheckboxThingie>>());
    for (size_t i = 0; i < optionsArray.size(); ++i) addRow(optionsArray[i], int(i));
}

void OptionList::addRow(const Ref<Option>& option, int place) {
    const bool isSwitch = option->get_type() == "bool";
    const double x = look.x + (isSwitch ? look.switchShift : 0), room = FlxG::width - x - margin;
    const auto label = make<Alphabet>(x, look.y, option->name, look.bold);
    label->isMenuItem = true;
    label->setScale(look.scale);
    writeLine(*label, option->name, look.scale);
    label->targetY = place;
    label->active = false; // until it comes into view
    grpOptions->add(label);
    if (isSwitch) {
        // Narrows but never widens: with a room of 800, a label of 1000 gets the factor 0.8, and
        // one of 500 keeps its width.
        label->set_scaleX(label->scaleX * std::min(1.0, room / label->width));
        return addBox(*option, label, place);
    }
    const auto text = make<objects::AttachedText>(longestChoice(*option), 0, 0, look.bold, look.scale);
    const double least = option->get_type() == "keybind" ? keyRoom : numberRoom;
    // Name, gap and value together. If both are to shrink evenly, the label gets the factor for
    // the whole row here, and updateTextFrom() gives the value the same scale.
    const double wanted = label->width + look.gap + (look.evenly ? std::max<double>(text->width, least) : numberRoom);
    label->set_scaleX(label->scaleX * std::min(1.0, room / wanted));
    // Measured after the label was narrowed, so that the value begins right behind it.
    text->offsetX = label->width + look.gap;
    text->sprTracker = label;
    text->copyAlpha = true;
    text->ID = place;
    grpTexts->add(text);
    // Has to be set before the text is updated, which does nothing for an option without a child.
    option->child = text;
    updateTextFrom(option);
}

void OptionList::addBox(const Option& option, const Ref<Alphabet>& label, int place) {
    const auto box = make<objects::CheckboxThingie>(label->x - 105, look.y, isOn(option));
    box->sprTracker = label;
    box->offsetX = look.boxX;
    box->offsetY = look.boxY;
    box->ID = place;
    checkboxGroup->add(box);
}

// Fills in the format: a percentage of 0.5 with "%v%" becomes "50%". A value that is still too
// wide afterwards is squeezed into the room that is left.
void OptionList::updateTextFrom(const Ref<Option>& option) {
    Value value = option->getValue();
    if (option->get_type() == "percent") value = value.to<double>() * 100;
    const std::string shown = replaceAll(option->displayFormat, "%v", value.toString());
    const std::string words = replaceAll(shown, "%d", option->defaultValue.toString());
    const auto text = option->child.as<objects::AttachedText>();
    if (!text) return;
    writeLine(*text, words, look.evenly ? *text->sprTracker.as<Alphabet>()->scaleX : look.scale);
    const double room = FlxG::width - look.x - text->offsetX - margin;
    if (text->width > room) text->set_scaleX(text->scaleX * room / text->width);
}

// Goes round at both ends, and needs at least one option. A change of 0 sets up the current row
// without moving.
void OptionList::changeSelection(int change) {
    curSelected = menus::wrapped(curSelected + change, optionsArray.size());
    for (int i = 0; i < grpOptions->get_length(); ++i) grpOptions->items[size_t(i)]->targetY = i - curSelected;
    showRows();
    curOption = optionsArray[size_t(curSelected)];
    holdValue = curOption->getValue().or_(0.0); // a held key begins anew
    holdTime = 0;
    menus::playSound("scrollMenu");
}

void OptionList::reloadCheckboxes() {
    // Boxes exist for switches alone, so a box's place in its group isn't its row; the ID is.
    for (const auto& box : checkboxGroup->items) box->set_daValue(isOn(*optionsArray[size_t(box->ID)]));
}

// Only what is on the screen is moved and drawn, as a mod may have hundreds of settings. A row that comes into view
// takes its place beside the others.
void OptionList::showRows() {
    constexpr double fading = 60;
    for (int i = 0; i < grpOptions->get_length(); ++i) {
        const auto label = grpOptions->items[size_t(i)];
        // The distance from the chosen row, counted in rows. With the list scrolled to 1, row 4 is
        // 3 rows below when fully open, but 1 row below when half open.
        const double distance = i * opened - scrolled, y = look.y + distance * 1.3 * label->distancePerItem->y;
        // Full strength from 60 pixels inside either edge, half at 30, and none at the edge or
        // beyond it.
        const double strength = std::clamp(std::min(y - look.top, look.bottom - y) / fading, 0.0, 1.0);
        const bool isNear = strength > 0;
        // A label that was inactive hasn't moved along, so it would glide in from an outdated
        // position.
        if (isNear && !label->active)
            label->setPosition(label->startPosition->x + distance * label->distancePerItem->x, y);
        label->active = label->visible = isNear;
        if (isNear) label->set_alpha(strength * (i == curSelected ? 1 : menus::unchosen));
    }
    // Values and boxes copy the visibility of their label, so this comes after the labels are
    // done.
    const auto follow = [](const auto& object) { object->active = object->visible = object->sprTracker->visible; };
    for (const auto& text : grpTexts->items) follow(text);
    for (const auto& box : checkboxGroup->items) follow(box);
}

void OptionList::update(double elapsed) {
    // The part of the way that remains, whatever the frame rate: at 60 updates a second about
    // 0.85, so some 15 percent of the distance is covered in one.
    const double left = std::exp(-elapsed * 9.6); // as the rows themselves glide
    scrolled = std::lerp(curSelected, scrolled, left);
    opened = std::lerp(1, opened, left);
    // Before the base update, so that rows which have just come into view are updated in the same
    // frame.
    showRows();
    MusicBeatSubstate::update(elapsed);
    const auto controls = get_controls();
    if (controls->get_UI_UP_P()) changeSelection(-1);
    if (controls->get_UI_DOWN_P()) changeSelection(1);
    if (controls->get_BACK()) {
        close();
        menus::playSound("cancelMenu");
    } else if (nextAccept <= 0) changeValue(elapsed);
    // Counting down from 5, values can change from the sixth update on. A press that opened the
    // list therefore doesn't flip its first switch, while moving and going back work at once.
    if (nextAccept > 0) --nextAccept;
}

void OptionList::changeValue(double elapsed) {
    const auto controls = get_controls();
    const std::string kind = curOption->get_type();
    const bool left = controls->get_UI_LEFT();
    if (kind == "bool" || kind == "keybind") {
        if (controls->get_ACCEPT()) accept();
    } else if (left || controls->get_UI_RIGHT()) {
        const int direction = left ? -1 : 1;
        // The first frame of a press makes one step. Numbers start running after half a second;
        // choices don't add to the hold time, so they move one place per press.
        if (controls->get_UI_LEFT_P() || controls->get_UI_RIGHT_P()) press(direction);
        else if (holdTime > 0.5 && curOption->isNumber()) hold(direction, elapsed);
        if (curOption->isNumber()) holdTime += elapsed;
    } else if (controls->get_UI_LEFT_R() || controls->get_UI_RIGHT_R()) clearHold();
    if (!controls->get_RESET()) return;
    resetValues();
    menus::playSound("cancelMenu");
    reloadCheckboxes();
}

void OptionList::accept() {
    menus::playSound("scrollMenu");
    curOption->setValue(!isOn(*curOption));
    // Comes after storing, as callbacks read the new value from the preferences.
    curOption->change();
    reloadCheckboxes();
}

void OptionList::press(int direction) {
    if (curOption->isNumber()) {
        const double step = curOption->changeValue.to<double>();
        holdValue = bounded(*curOption, curOption->getValue().to<double>() + direction * step);
        store(holdValue);
        // Reads back the rounded value, so that holding the key goes on from the number on the
        // screen.
        holdValue = curOption->getValue().to<double>();
    } else choose(get_controls()->get_UI_LEFT_P() ? -1 : 1);
    updateTextFrom(curOption);
    curOption->change();
    menus::playSound("scrollMenu");
}

void OptionList::choose(int direction) {
    if (!curOption->options || curOption->options.empty()) return;
    curOption->curOption = menus::wrapped(curOption->curOption + direction, curOption->options.size());
    curOption->setValue(curOption->options[size_t(curOption->curOption)]);
}

void OptionList::hold(int direction, double elapsed) {
    // Adds up without rounding, or small steps would be lost. An int at 10 units a second gains
    // about 0.17 a frame: from 5 it reaches 5.67 after four frames and is stored as 6.
    holdValue = bounded(*curOption, holdValue + direction * curOption->scrollSpeed * elapsed);
    store(heldValue());
    updateTextFrom(curOption);
    curOption->change();
}

void OptionList::store(double number) {
    // Rounds to the nearest whole number, halves upwards: 2.5 becomes 3 and -2.5 becomes -2.
    if (curOption->get_type() == "int") curOption->setValue(toInt(std::floor(number + 0.5)));
    else curOption->setValue(FlxMath::roundDecimal(number, curOption->decimals));
}

void OptionList::clearHold() {
    // A short press has already made its sound, so only a hold that got going ends with one.
    // Without the reset, the next press would start running at once.
    if (holdTime > 0.5) menus::playSound("scrollMenu");
    holdTime = 0;
}

void OptionList::resetValue(const Ref<Option>& option) {
    option->setValue(option->defaultValue);
    // The place has to follow the value, or the next press would step on from the old choice.
    if (option->get_type() == "string") option->curOption = option->options.indexOf(option->getValue().toString());
    updateTextFrom(option);
    option->change();
}

} // namespace options

CLASS(GroupFor<objects::CheckboxThingie>, "flixel.group.FlxTypedGroup<objects.CheckboxThingie>", FlxTypedGroup) {}
CLASS(GroupFor<objects::AttachedText>, "flixel.group.FlxTypedGroup<objects.AttachedText>", FlxTypedGroup) {}
CLASS(options::OptionList, "options.OptionList", backend::MusicBeatSubstate) {
    MEMBERS(curOption, curSelected, optionsArray, grpOptions, checkboxGroup, grpTexts, nextAccept, holdTime, holdValue,
            changeSelection, reloadCheckboxes, updateTextFrom, clearHold);
}
