#include "substates/GameplayChangersSubstate.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxMath.hpp"
#include "objects/AttachedText.hpp"
#include "objects/CheckboxThingie.hpp"
#include "substates/GameplayOption.hpp"

namespace substates {

using backend::Paths;
using objects::Alphabet;

namespace {
constexpr double labelX = 200, textScale = 0.8, gap = 40;
constexpr double valueRoom = 250; // beside the longest label

struct NumberRow {
    const char *name, *variable;
    double minimum, maximum, step, speed;
    int decimals;
};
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

double rounded(GameplayOption& option, double value) {
    return FlxMath::roundDecimal(value, option.get_type() == "int" ? 0 : option.decimals);
}

double bounded(const GameplayOption& option, double value) {
    return FlxMath::bound(value, option.minValue.to<Maybe<double>>(), option.maxValue.to<Maybe<double>>());
}

// Narrows a text that would leave no room beside it.
void fit(Alphabet& text, double room) {
    text.set_scaleX(textScale);
    if (text.width > room) text.set_scaleX(textScale * room / text.width);
}

void playSound(const char* name) { FlxG::sound->play(Paths::sound(name)); }

bool isOn(const GameplayOption& option) { return option.getValue() == Value(true); }
} // namespace

GameplayChangersSubstate::GameplayChangersSubstate() = default;
GameplayChangersSubstate::~GameplayChangersSubstate() = default;

bool GameplayChangersSubstate::wanted() {
    return FlxG::keys->justPressed->CONTROL() ||
           FlxG::gamepads->anyHasState(FlxGamepadInputID::Y, FlxInputState::JUST_PRESSED);
}

void GameplayChangersSubstate::construct() {
    MusicBeatSubstate::construct();
    const auto shade = make<FlxSprite>()->makeGraphic(FlxG::width, FlxG::height, FlxColor::BLACK);
    shade->set_alpha(0.6);
    add(shade);
    add(grpOptions = make<GroupFor<Alphabet>>());
    add(grpTexts = make<GroupFor<objects::AttachedText>>());
    add(checkboxGroup = make<GroupFor<objects::CheckboxThingie>>());

    getOptions();
    for (size_t i = 0; i < optionsArray.size(); ++i) addRow(optionsArray[i], int(i));
    changeSelection();
    reloadCheckboxes();
}

void GameplayChangersSubstate::destroy() {
    for (const auto& option : optionsArray) option->destroy();
    MusicBeatSubstate::destroy();
}

void GameplayChangersSubstate::getOptions() {
    const List<std::string> types = {"multiplicative", "constant"};
    optionsArray.push(make<GameplayOption>("Scroll Type", "scrolltype", "string", types[0], types));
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
    followScrollType();
}

// A constant speed is a speed of its own, otherwise it is a factor.
void GameplayChangersSubstate::followScrollType() {
    const auto type = getOptionByName("Scroll Type"), speed = getOptionByName("Scroll Speed");
    if (!type || !speed) return;
    const bool constant = type->getValue() == Value("constant");
    speed->displayFormat = constant ? "%v" : "%vX";
    speed->maxValue = constant ? 6 : 3;
    if (!constant && speed->getValue().to<double>() > 3) speed->setValue(3);
    updateTextFrom(speed);
}

void GameplayChangersSubstate::addRow(const Ref<GameplayOption>& option, int place) {
    const auto label = make<Alphabet>(labelX, 360, option->name, true);
    label->isMenuItem = true;
    label->setScale(textScale);
    fit(*label, FlxG::width - labelX - gap - valueRoom);
    label->targetY = place;
    grpOptions->add(label);

    if (option->get_type() == "bool") {
        label->set_x(label->x + 90);
        label->startPosition->set_x(label->startPosition->x + 90);
        label->snapToPosition();
        const auto box = make<objects::CheckboxThingie>(label->x - 105, *label->y, isOn(*option));
        box->sprTracker = label;
        box->offsetX -= 20;
        box->offsetY = -52;
        box->ID = place;
        checkboxGroup->add(box);
    } else {
        label->snapToPosition();
        const auto text =
            make<objects::AttachedText>(option->getValue().toString(), label->width + gap, 0, true, textScale);
        text->sprTracker = label;
        text->copyAlpha = true;
        text->ID = place;
        grpTexts->add(text);
        option->setChild(text);
    }
    updateTextFrom(option);
}

Ref<GameplayOption> GameplayChangersSubstate::getOptionByName(const std::string& name) const {
    for (const auto& option : optionsArray)
        if (option->name == name) return option;
    return nullptr;
}

void GameplayChangersSubstate::updateTextFrom(const Ref<GameplayOption>& option) {
    Value value = option->getValue();
    if (option->get_type() == "percent") value = value.to<double>() * 100;
    const std::string shown = replaceAll(option->displayFormat, "%v", value.toString());
    option->set_text(replaceAll(shown, "%d", option->defaultValue.toString()));
    if (const auto text = option->child.as<objects::AttachedText>())
        fit(*text, FlxG::width - labelX - text->offsetX - gap);
}

void GameplayChangersSubstate::changeSelection(int change) {
    const int count = int(optionsArray.size());
    curSelected += change;
    if (curSelected < 0) curSelected = count - 1;
    if (curSelected >= count) curSelected = 0;
    for (int i = 0; i < grpOptions->get_length(); ++i) {
        const auto label = grpOptions->items[size_t(i)];
        label->targetY = i - curSelected;
        label->set_alpha(label->targetY == 0 ? 1 : 0.6);
    }
    for (const auto& text : grpTexts->items) text->set_alpha(text->ID == curSelected ? 1 : 0.6);
    curOption = optionsArray[size_t(curSelected)];
    holdValue = curOption->getValue().or_(0.0); // a held key goes on from there
    playSound("scrollMenu");
}

void GameplayChangersSubstate::reloadCheckboxes() {
    for (const auto& box : checkboxGroup->items) box->set_daValue(isOn(*optionsArray[size_t(box->ID)]));
}

void GameplayChangersSubstate::update(double elapsed) {
    const auto controls = get_controls();
    if (controls->get_UI_UP_P()) changeSelection(-1);
    if (controls->get_UI_DOWN_P()) changeSelection(1);
    if (controls->get_BACK()) {
        close();
        backend::ClientPrefs::saveSettings();
        playSound("cancelMenu");
    } else if (nextAccept <= 0) changeValues(elapsed);
    if (nextAccept > 0) --nextAccept;
    MusicBeatSubstate::update(elapsed);
}

void GameplayChangersSubstate::changeValues(double elapsed) {
    const auto controls = get_controls();
    const bool isSwitch = curOption->get_type() == "bool", left = controls->get_UI_LEFT();
    if (isSwitch && controls->get_ACCEPT()) toggle();
    if (left || controls->get_UI_RIGHT()) {
        if (!isSwitch) {
            if (controls->get_UI_LEFT_P() || controls->get_UI_RIGHT_P()) press(left);
            else if (holdTime > 0.5 && curOption->isNumber()) hold(left, elapsed);
            if (curOption->isNumber()) holdTime += elapsed;
        }
    } else if (controls->get_UI_LEFT_R() || controls->get_UI_RIGHT_R()) clearHold();
    if (controls->get_RESET()) resetAll();
}

void GameplayChangersSubstate::toggle() {
    playSound("scrollMenu");
    curOption->setValue(!isOn(*curOption));
    curOption->change();
    reloadCheckboxes();
}

void GameplayChangersSubstate::press(bool left) {
    const int direction = left ? -1 : 1;
    if (curOption->isNumber()) {
        const double step = curOption->changeValue.to<double>();
        holdValue = bounded(*curOption, curOption->getValue().to<double>() + direction * step);
        curOption->setValue(holdValue = rounded(*curOption, holdValue));
    } else {
        const int last = int(curOption->options.size()) - 1;
        curOption->curOption = FlxMath::wrap(curOption->curOption + direction, 0, last);
        curOption->setValue(curOption->options[size_t(curOption->curOption)]);
        if (curOption->name == "Scroll Type") followScrollType();
    }
    updateTextFrom(curOption);
    curOption->change();
    playSound("scrollMenu");
}

// The value moves evenly, what is stored are its steps.
void GameplayChangersSubstate::hold(bool left, double elapsed) {
    holdValue = bounded(*curOption, holdValue + (left ? -1 : 1) * curOption->scrollSpeed * elapsed);
    double value = holdValue;
    const double step = curOption->changeValue.to<double>();
    const bool atMinimum = curOption->minValue.isNumber() && holdValue <= curOption->minValue.asNumber();
    if (curOption->get_type() != "int" && !atMinimum)
        value = bounded(*curOption, holdValue + step - std::fmod(holdValue, step));
    curOption->setValue(rounded(*curOption, value));
    updateTextFrom(curOption);
    curOption->change();
}

void GameplayChangersSubstate::clearHold() {
    if (holdTime > 0.5) playSound("scrollMenu");
    holdTime = 0;
}

void GameplayChangersSubstate::resetAll() {
    for (const auto& option : optionsArray) {
        option->setValue(option->defaultValue);
        if (option->get_type() == "string") option->curOption = option->options.indexOf(option->getValue().toString());
        updateTextFrom(option);
        if (option->name == "Scroll Speed") followScrollType();
        option->change();
    }
    holdValue = curOption->getValue().or_(0.0);
    playSound("cancelMenu");
    reloadCheckboxes();
}

} // namespace substates

CLASS(GroupFor<objects::CheckboxThingie>, "flixel.group.FlxTypedGroup<objects.CheckboxThingie>", FlxTypedGroup) {}
CLASS(GroupFor<objects::AttachedText>, "flixel.group.FlxTypedGroup<objects.AttachedText>", FlxTypedGroup) {}
CLASS(substates::GameplayChangersSubstate, "substates.GameplayChangersSubstate", backend::MusicBeatSubstate) {
    MEMBERS(curOption, curSelected, optionsArray, grpOptions, checkboxGroup, grpTexts, nextAccept, holdTime, holdValue,
            getOptions, getOptionByName, changeSelection, reloadCheckboxes, updateTextFrom, clearHold);
}
