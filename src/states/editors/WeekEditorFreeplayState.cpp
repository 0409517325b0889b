/*
 * Shows the songs of a week as a freeplay list and edits each one's icon and background colour.
 * changeSelection copies the chosen song into the widgets, and the widgets write back into
 * weekFile through updateBG and changeIcon. The week itself is passed on when the user switches to
 * the story mode page, so both pages edit the same data in turn. A week that was loaded from a
 * file arrives through WeekEditorState::loadedWeek and leads to a new page.
 */
#include "states/editors/WeekEditorFreeplayState.hpp"

#include "backend/Controls.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/window/Clipboard.hpp"
#include "objects/Menus.hpp"
#include "states/editors/Form.hpp"
#include "states/editors/WeekEditorState.hpp"

#include <cmath>
#include <fmt/format.h>

namespace states::editors {

using backend::WeekData;
using backend::WeekFileData;
using Self = WeekEditorFreeplayState;
namespace menus = objects::menus;

// Without a week given, a new one is made, so weekFile is always set before create.
void Self::construct(const WeekFileData& week) {
    WeekPage::construct();
    weekFile = week ? week : WeekData::createWeekFile();
}

// The background comes first to lie behind the songs. changeSelection has to wait for both the
// songs and the box, since it sets icons as well as input fields.
void Self::create() {
    bg = menus::background();
    add(bg);
    addSongs();
    addEditorBox();
    changeSelection();
    FlxG::mouse->set_visible(true);
    WeekPage::create();
}

void Self::addSongs() {
    grpSongs = make<GroupFor<objects::Alphabet>>();
    add(grpSongs);
    for (size_t i = 0; i < weekFile.songs().size(); ++i) {
        // An entry holds the name, the icon and a list of the three colour parts, in this order.
        const List<Value> song = weekFile.song(i);
        const auto name = make<objects::Alphabet>(90, 320, song[0].to<std::string>());
        name->isMenuItem = true;
        name->targetY = int(i);
        grpSongs->add(name);
        // Long names are squeezed to 980 pixels: one that is 1400 wide gets a scale of 0.7.
        // Shorter ones keep their size.
        name->set_scaleX(std::min(1.0, 980 / name->width));
        name->snapToPosition();
        const auto icon = make<objects::HealthIcon>(song[1].to<std::string>());
        icon->sprTracker = name;
        iconArray.push(icon);
        add(icon);
    }
}

void Self::addEditorBox() {
    UI_box = tabBox({"Freeplay"}, 250, 200);
    UI_box->setPosition(FlxG::width - UI_box->width - 100, FlxG::height - UI_box->height - 60);
    addFreeplayUI();
    add(UI_box);

    add(menus::shade(0, FlxG::height - 50, FlxG::width, 50));
    const double row = FlxG::height - 35;
    addButton("Load Week", -120, row, [self = Ref(this)] { self->openAnother(); });
    addButton("Story Mode", 0, row, [self = Ref(this)] { self->handOver(*make<WeekEditorState>(self->weekFile)); });
    addButton("Save Week", 120, row, [self = Ref(this)] { WeekEditorState::saveWeek(self->weekFile); });
}

void Self::addFreeplayUI() {
    Form form(this, UI_box, "Freeplay", &Self::weekFile);
    const Steps channel{.by = 20, .max = 255};
    bgColorStepperR = form.stepper(10, 40, channel, 255, "Selected background Color R/G/B:", &Self::updateBG);
    bgColorStepperG = form.stepper(80, 40, channel, 255, "", &Self::updateBG);
    bgColorStepperB = form.stepper(150, 40, channel, 255, "", &Self::updateBG);
    form.button(10, 65, "Copy Color", &Self::copyColor);
    form.button(140, 65, "Paste Color", &Self::pasteColor);
    iconInputText = form.field(10, 110, 100, "", "Selected icon:", &Self::changeIcon);
    form.check(10, 140, "Hide Week from Freeplay?", Key("hideFreeplay"));
}

std::array<Ref<FlxUINumericStepper>, 3> Self::colorSteppers() const {
    return {bgColorStepperR, bgColorStepperG, bgColorStepperB};
}

// Wraps at both ends. Each name's targetY is its distance from the chosen one: with song 2 chosen,
// song 0 gets -2 and song 3 gets 1. A week without songs only plays the sound.
void Self::changeSelection(int change) {
    menus::playSound("scrollMenu", 0.4);
    if (iconArray.empty()) return;
    curSelected = menus::wrapped(curSelected + change, iconArray.size());
    for (int i = 0; i < int(iconArray.size()); ++i) {
        const double strength = i == curSelected ? 1 : menus::unchosen;
        iconArray[size_t(i)]->set_alpha(strength);
        grpSongs->items[size_t(i)]->targetY = i - curSelected;
        grpSongs->items[size_t(i)]->set_alpha(strength);
    }
    const List<Value> song = weekFile.song(size_t(curSelected));
    FlxG::log->add(song);
    iconInputText->set_text(song[1].to<std::string>());
    for (int i = 0; i < 3; ++i) colorSteppers()[size_t(i)]->set_value(std::floor(song[2].at(i).to<double>() + 0.5));
    updateBG();
}

// Leaves the song as it is where it already looks so, whatever its entry lacks.
void Self::updateBG() {
    if (iconArray.empty()) return;
    const List<Value> song = weekFile.song(size_t(curSelected));
    for (int i = 0; i < 3; ++i) {
        const int part = toInt(std::round(colorSteppers()[size_t(i)]->value));
        // Parts that already match are left alone, so merely selecting a song doesn't alter the
        // week.
        if (song[2].at(i) == Value(part)) continue;
        song[2].put(i, part);
        weekFile.songs().set(size_t(curSelected), song);
    }
    const auto part = [&](int index) { return song[2].at(index).to<int>(); };
    bg->set_color(FlxColor::fromRGB(part(0), part(1), part(2)));
}

// The entry is put back into the week's list after the change, and the icon on screen follows at
// once.
void Self::changeIcon(const std::string& name) {
    if (iconArray.empty()) return;
    const List<Value> song = weekFile.song(size_t(curSelected));
    song.set(1, name);
    weekFile.songs().set(size_t(curSelected), song);
    iconArray[size_t(curSelected)]->changeIcon(name);
}

// Takes the colour from the background, where red, green and blue sit in one number with 8 bits
// each: 0x9271CA becomes "146,113,202".
void Self::copyColor() const {
    const int color = bg->color;
    Clipboard::set_text(fmt::format("{},{},{}", color >> 16 & 255, color >> 8 & 255, color & 255));
}

// Needs at least three parts between commas; otherwise nothing changes, and further parts are
// ignored. What isn't a number counts as 0, 300 becomes 255, and -20 becomes 20. The steppers are
// all set before updateBG reads them.
void Self::pasteColor() {
    const std::string text = Clipboard::get_text().value_or("");
    const auto parts = split(trim(text), ",");
    if (parts.size() < 3) return;
    for (size_t i = 0; i < 3; ++i)
        colorSteppers()[i]->set_value(std::abs(std::clamp(parseInt(parts[i]).value_or(0), -255, 255)));
    updateBG();
}

void Self::update(double elapsed) {
    if (WeekEditorState::loadedWeek) {
        WeekPage::update(elapsed);
        skipNextTransIn = skipNextTransOut = true;
        // The exchange empties loadedWeek, so that the new page doesn't find it again and replace
        // itself in turn.
        handOver(*make<WeekEditorFreeplayState>(std::exchange(WeekEditorState::loadedWeek, {})));
        return;
    }
    const auto widget = widgetInUse();
    if (!widget && FlxG::keys->justPressed->ESCAPE()) leave();
    // While an icon name is being typed, the keys for up and down must not switch to another song.
    if (widget != iconInputText) readKeys(); // the numbers have no use for these
    WeekPage::update(elapsed);
}

void Self::readKeys() {
    if (get_controls()->get_UI_UP_P()) changeSelection(-1);
    if (get_controls()->get_UI_DOWN_P()) changeSelection(1);
}

} // namespace states::editors

CLASS(states::editors::WeekEditorFreeplayState, "states.editors.WeekEditorFreeplayState", backend::MusicBeatState) {
    MEMBERS(weekFile, bg, grpSongs, iconArray, curSelected, UI_box, bgColorStepperR, bgColorStepperG, bgColorStepperB,
            iconInputText, getEvent, addEditorBox, addFreeplayUI, changeSelection, updateBG);
}
