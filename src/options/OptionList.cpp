#include "options/OptionList.hpp"

#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxMath.hpp"
#include "objects/AttachedText.hpp"
#include "objects/CheckboxThingie.hpp"
#include "options/Option.hpp"

#include <cmath>

namespace options {

using objects::Alphabet;

namespace {
constexpr double valueRoom = 250; // beside the longest name
constexpr double margin = 40;

double bounded(const Option& option, double value) {
    return FlxMath::bound(value, option.minValue.to<Maybe<double>>(), option.maxValue.to<Maybe<double>>());
}

bool isOn(const Option& option) { return option.getValue() == Value(true); }

// Narrows a text that would leave no room beside it.
void fit(Alphabet& text, double scale, double room) {
    text.set_scaleX(scale);
    if (text.width > room) text.set_scaleX(scale * room / text.width);
}

void playSound(const char* name) { FlxG::sound->play(backend::Paths::sound(name)); }
} // namespace

OptionList::OptionList() = default;
OptionList::~OptionList() = default;

void OptionList::destroy() {
    for (const auto& option : optionsArray) option->destroy();
    MusicBeatSubstate::destroy();
}

void OptionList::addRows(const RowLook& rowLook, bool inPlace) {
    look = rowLook;
    opened = inPlace;
    add(grpOptions = make<GroupFor<Alphabet>>());
    add(grpTexts = make<GroupFor<objects::AttachedText>>());
    add(checkboxGroup = make<GroupFor<objects::CheckboxThingie>>());
    for (size_t i = 0; i < optionsArray.size(); ++i) addRow(optionsArray[i], int(i));
    moveRows(0);
}

void OptionList::addRow(const Ref<Option>& option, int place) {
    const std::string kind = option->get_type();
    const bool isSwitch = kind == "bool";
    const double x = look.x + (isSwitch ? look.switchShift : 0);
    const auto label = make<Alphabet>(x, look.y, option->name, look.bold);
    label->isMenuItem = true;
    label->setScale(look.scale);
    fit(*label, look.scale, FlxG::width - x - (isSwitch ? margin : look.gap + valueRoom));
    label->targetY = place;
    label->active = false; // until it comes into view
    grpOptions->add(label);

    if (isSwitch) {
        const auto box = make<objects::CheckboxThingie>(x - 105, look.y, isOn(*option));
        box->sprTracker = label;
        box->offsetX = look.boxX;
        box->offsetY = look.boxY;
        box->ID = place;
        checkboxGroup->add(box);
    } else {
        const auto text = make<objects::AttachedText>(option->getValue().toString(), label->width + look.gap, 0,
                                                      look.bold, look.scale);
        text->sprTracker = label;
        text->copyAlpha = true;
        text->ID = place;
        grpTexts->add(text);
        option->child = text;
    }
    updateTextFrom(option);
}

void OptionList::updateTextFrom(const Ref<Option>& option) {
    Value value = option->getValue();
    if (option->get_type() == "percent") value = value.to<double>() * 100;
    const std::string shown = replaceAll(option->displayFormat, "%v", value.toString());
    option->set_text(replaceAll(shown, "%d", option->defaultValue.toString()));
    if (const auto text = option->child.as<objects::AttachedText>())
        fit(*text, look.scale, FlxG::width - look.x - text->offsetX - margin);
}

void OptionList::changeSelection(int change) {
    curSelected = FlxMath::wrap(curSelected + change, 0, int(optionsArray.size()) - 1);
    for (int i = 0; i < grpOptions->get_length(); ++i) {
        const auto label = grpOptions->items[size_t(i)];
        label->targetY = i - curSelected;
        label->set_alpha(label->targetY == 0 ? 1 : 0.6);
    }
    for (const auto& text : grpTexts->items) text->set_alpha(text->ID == curSelected ? 1 : 0.6);
    curOption = optionsArray[size_t(curSelected)];
    holdValue = curOption->getValue().or_(0.0); // a held key begins anew
    holdTime = 0;
    playSound("scrollMenu");
}

void OptionList::reloadCheckboxes() {
    for (const auto& box : checkboxGroup->items) box->set_daValue(isOn(*optionsArray[size_t(box->ID)]));
}

// Only what is on the screen is moved and drawn, as a mod may have hundreds of settings. A row that comes into view
// takes its place beside the others.
void OptionList::moveRows(double elapsed) {
    const double left = std::exp(-elapsed * 9.6);
    scrolled = std::lerp(curSelected, scrolled, left);
    opened = std::lerp(1, opened, left);
    const double reach = FlxG::height / 156.0;
    for (int i = 0; i < grpOptions->get_length(); ++i) {
        const auto label = grpOptions->items[size_t(i)];
        const double distance = i * opened - scrolled;
        const bool isNear = std::abs(distance) < reach;
        if (isNear && !label->active)
            label->setPosition(distance * label->distancePerItem->x + label->startPosition->x,
                               distance * 1.3 * label->distancePerItem->y + label->startPosition->y);
        label->active = label->visible = isNear;
    }
    const auto follow = [](const auto& object) { object->active = object->visible = object->sprTracker->visible; };
    for (const auto& text : grpTexts->items) follow(text);
    for (const auto& box : checkboxGroup->items) follow(box);
}

void OptionList::update(double elapsed) {
    moveRows(elapsed);
    MusicBeatSubstate::update(elapsed);
    const auto controls = get_controls();
    if (controls->get_UI_UP_P()) changeSelection(-1);
    if (controls->get_UI_DOWN_P()) changeSelection(1);
    if (controls->get_BACK()) {
        close();
        playSound("cancelMenu");
    } else if (nextAccept <= 0) changeValue(elapsed);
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
        if (controls->get_UI_LEFT_P() || controls->get_UI_RIGHT_P()) press(direction);
        else if (holdTime > 0.5 && curOption->isNumber()) hold(direction, elapsed);
        if (curOption->isNumber()) holdTime += elapsed;
    } else if (controls->get_UI_LEFT_R() || controls->get_UI_RIGHT_R()) clearHold();
    if (!controls->get_RESET()) return;
    resetValues();
    playSound("cancelMenu");
    reloadCheckboxes();
}

void OptionList::accept() {
    playSound("scrollMenu");
    curOption->setValue(!isOn(*curOption));
    curOption->change();
    reloadCheckboxes();
}

void OptionList::press(int direction) {
    if (curOption->isNumber()) {
        const double step = curOption->changeValue.to<double>();
        holdValue = bounded(*curOption, curOption->getValue().to<double>() + direction * step);
        store(holdValue);
        holdValue = curOption->getValue().to<double>();
    } else choose(direction);
    updateTextFrom(curOption);
    curOption->change();
    playSound("scrollMenu");
}

void OptionList::choose(int direction) {
    if (!curOption->options || curOption->options.empty()) return;
    const int last = int(curOption->options.size()) - 1;
    curOption->curOption = FlxMath::wrap(curOption->curOption + direction, 0, last);
    curOption->setValue(curOption->options[size_t(curOption->curOption)]);
}

void OptionList::hold(int direction, double elapsed) {
    holdValue = bounded(*curOption, holdValue + direction * curOption->scrollSpeed * elapsed);
    store(heldValue());
    updateTextFrom(curOption);
    curOption->change();
}

void OptionList::store(double number) {
    if (curOption->get_type() == "int") curOption->setValue(toInt(std::floor(number + 0.5)));
    else curOption->setValue(FlxMath::roundDecimal(number, curOption->decimals));
}

void OptionList::clearHold() {
    if (holdTime > 0.5) playSound("scrollMenu");
    holdTime = 0;
}

void OptionList::resetValue(const Ref<Option>& option) {
    option->setValue(option->defaultValue);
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
