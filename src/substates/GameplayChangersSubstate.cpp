/*
 * Builds a list of gameplay modifiers and lets the player change them. getOptions makes the rows
 * from the two tables and from the scroll type, whose changes followScrollType carries over to the
 * scroll speed row. heldValue and resetValues replace the base list's own handling of held and
 * reset values, and close saves the result.
 */
#include "substates/GameplayChangersSubstate.hpp"

#include "backend/ClientPrefs.hpp"
#include "engine/FlxG.hpp"
#include "objects/Menus.hpp"
#include "substates/GameplayOption.hpp"

#include <cmath>

namespace substates {

namespace {
struct NumberRow {
    const char *name, *variable;
    double minimum, maximum, step, speed;
    int decimals;
};
// Columns are label, settings key, minimum, maximum, step, scroll speed and decimals. getOptions
// gives each row a default of 1, so its range must include 1.
constexpr NumberRow numberRows[] = {
    {"Scroll Speed", "scrollspeed", 0.35, 3, 0.05, 2, 2},
    {"Playback Rate", "songspeed", 0.5, 3, 0.05, 1, 2},
    {"Health Gain Multiplier", "healthgain", 0, 5, 0.1, 2.5, 1},
    {"Health Loss Multiplier", "healthloss", 0.5, 5, 0.1, 2.5, 1},
};
constexpr std::pair<const char*, const char*> switchRows[] = {
    {"Instakill on Miss", "instakill"},
    {"Practice Mode", "practice"},
    {"Botplay", "botplay"},
};
} // namespace

bool GameplayChangersSubstate::wanted() {
    return FlxG::keys->justPressed->CONTROL() ||
           FlxG::gamepads->anyHasState(FlxGamepadInputID::Y, FlxInputState::JUST_PRESSED);
}

void GameplayChangersSubstate::construct() {
    OptionList::construct();
    add(objects::menus::veil());
    getOptions();
    addRows({.x = 200,
             .y = 360,
             .switchShift = 90,
             .gap = 40,
             .evenly = false,
             .bold = true,
             .scale = 0.8,
             .boxX = -20,
             .boxY = -52,
             .top = -160,
             .bottom = FlxG::height + 60.0},
            true);
    changeSelection();
    reloadCheckboxes();
}

void GameplayChangersSubstate::getOptions() {
    const List<std::string> types = {"multiplicative", "constant"};
    const auto type = make<GameplayOption>("Scroll Type", "scrolltype", "string", types[0], types);
    type->onChange = [self = Ref(this)] { self->followScrollType(); };
    optionsArray.push(type);
    for (const NumberRow& row : numberRows) {
        const auto option = make<GameplayOption>(row.name, row.variable, "float", 1);
        option->minValue = row.minimum;
        option->maxValue = row.maximum;
        option->changeValue = row.step;
        option->scrollSpeed = row.speed;
        option->decimals = row.decimals;
        option->displayFormat = "%vX";
        optionsArray.push(option);
    }
    for (const auto& [name, variable] : switchRows)
        optionsArray.push(make<GameplayOption>(name, variable, "bool", false));
    // Comes last, since it looks both rows up by name and does nothing until they are in
    // optionsArray. A stored constant type gets its wider range and plain format here.
    followScrollType();
}

// A constant speed is a speed of its own, otherwise it is a factor.
void GameplayChangersSubstate::followScrollType() {
    const auto type = getOptionByName("Scroll Type"), speed = getOptionByName("Scroll Speed");
    if (!type || !speed) return;
    const bool constant = type->getValue() == Value("constant");
    speed->displayFormat = constant ? "%v" : "%vX";
    speed->maxValue = constant ? 6 : 3;
    // Going back from a constant 4.5 to a factor would leave the value over the new maximum, so it
    // becomes 3.
    if (!constant && speed->getValue().to<double>() > 3) speed->setValue(3);
    updateTextFrom(speed);
}

Ref<options::Option> GameplayChangersSubstate::getOptionByName(const std::string& name) const {
    for (const auto& option : optionsArray)
        if (option->name == name) return option;
    return nullptr;
}

// The value moves evenly, what is stored are its steps.
double GameplayChangersSubstate::heldValue() const {
    // Keeps the minimum reachable: the rounding below would turn a health gain of 0 into 0.1.
    if (curOption->minValue.isNumber() && holdValue <= curOption->minValue.asNumber()) return holdValue;
    // Goes up to the next step: 1.03 with a step of 0.05 gives 1.03 + 0.05 - 0.03 = 1.05.
    const double step = curOption->changeValue.to<double>(), next = holdValue + step - std::fmod(holdValue, step);
    return curOption->maxValue.isNumber() ? std::min(next, curOption->maxValue.asNumber()) : next;
}

void GameplayChangersSubstate::resetValues() {
    for (const auto& option : optionsArray) resetValue(option);
    // Holding goes on from the value just reset instead of the old one.
    holdValue = curOption->getValue().or_(0.0);
}

void GameplayChangersSubstate::close() {
    OptionList::close();
    backend::ClientPrefs::saveSettings();
}

} // namespace substates

CLASS(substates::GameplayChangersSubstate, "substates.GameplayChangersSubstate", options::OptionList) {
    MEMBERS(getOptions, getOptionByName);
}
