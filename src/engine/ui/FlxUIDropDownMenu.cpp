/*
 * Shows the chosen text with a key beside it, and a list that hangs below while it is open. Being
 * open is the same as having the focus: `open` takes it after counting and placing the rows, and
 * choosing a row gives it up. `choose` sets label and id together, and the setters use it where an
 * item matches. The hit tests and `paintAbove` share `first` and `shown`, so that a click finds
 * the row that is drawn there.
 */
#include "engine/ui/FlxUIDropDownMenu.hpp"

using paint::State;

namespace {
constexpr int wide = 120, tall = 20, keyWidth = 20, rowHeight = 16, mostRows = 10, barWidth = 8;
}

void FlxUIDropDownMenu::construct(double atX, double atY, const List<Ref<StrNameLabel>>& newItems,
                                  const Function& newCallback) {
    Widget::construct(atX, atY, wide, tall);
    callback = newCallback;
    setData(newItems);
}

void FlxUIDropDownMenu::destroy() {
    callback = nullptr;
    Widget::destroy();
}

List<Ref<StrNameLabel>> FlxUIDropDownMenu::makeStrIdLabelArray(const List<std::string>& labels, bool indexIds) {
    List<Ref<StrNameLabel>> items;
    // The size before the push is the item's index, so the ids run from "0".
    for (const std::string& label : labels)
        items.push(make<StrNameLabel>(indexIds ? std::to_string(items.size()) : label, label));
    return items;
}

void FlxUIDropDownMenu::setData(const List<Ref<StrNameLabel>>& newItems) {
    if (get_listOpen()) Focus::give(nullptr); // its rows are gone
    items = newItems ? newItems : List<Ref<StrNameLabel>>();
    for (const auto& item : items)
        if (item && item->label == *selectedLabel) return choose(*item);
    // An empty list leaves an empty label with the id "0"; this relies on `items[0]` giving null
    // there.
    choose(items[0] ? *items[0] : *make<StrNameLabel>("0"));
}

void FlxUIDropDownMenu::choose(const StrNameLabel& item) {
    selectedLabel = item.label;
    selectedId = item.name;
}

std::string FlxUIDropDownMenu::set_selectedLabel(const std::string& value) {
    for (const auto& item : items)
        if (item && item->label == value) return choose(*item), value;
    // An unknown label is shown all the same, while `set_selectedId` ignores an unknown id and
    // returns the present one.
    selectedLabel = value;
    selectedId = "0";
    return value;
}

std::string FlxUIDropDownMenu::set_selectedId(const std::string& value) {
    for (const auto& item : items)
        if (item && item->name == value) return choose(*item), value;
    return selectedId;
}

int FlxUIDropDownMenu::chosenRow() const {
    // Both must match, so rows that share a label but have different ids are told apart.
    for (size_t i = 0; i < items.size(); ++i)
        if (items[i] && items[i]->label == *selectedLabel && items[i]->name == *selectedId) return int(i);
    return -1;
}

// No longer than the screen is high below it.
void FlxUIDropDownMenu::open() {
    const auto camera = Focus::camera();
    const double room = placeOn(*camera, 0, camera->y + camera->height).y - tall;
    // A room of 100 below the menu holds 97 / 16 = 6 rows. `shown` has to be set first, since
    // `scrollTo` uses it.
    shown = std::min({int(items.size()), mostRows, std::max(1, int(room - 3) / rowHeight)});
    // Makes the chosen row the last visible one if it can: row 14 of 20 with 10 shown starts at 5.
    // With none chosen it is clamped to 0.
    scrollTo(chosenRow() + 1 - shown);
    Focus::give(this);
}

void FlxUIDropDownMenu::scrollTo(int row) { first = std::clamp(row, 0, int(items.size()) - shown); }

bool FlxUIDropDownMenu::hangsOver(double atX, double atY) const {
    return get_listOpen() && atX >= 0 && atX < wide && atY >= tall && atY < tall + shown * rowHeight + 3;
}

bool FlxUIDropDownMenu::isOnBar(double atX, double atY) const {
    return hangsOver(atX, atY) && shown < int(items.size()) && atX >= wide - barWidth;
}

int FlxUIDropDownMenu::rowAt(double atX, double atY) const {
    // A cast alone would turn the -1 / 16 of the upper border into row 0; the floor makes it -1.
    // With `first` at 5, a y of 40 gives 19 / 16, so row 6.
    const int row = int(std::floor((atY - tall - 1) / rowHeight));
    return hangsOver(atX, atY) && !isOnBar(atX, atY) && row >= 0 && row < shown ? first + row : -1;
}

void FlxUIDropDownMenu::press(double atX, double atY, bool) {
    scrolling = isOnBar(atX, atY);
    drag(atX, atY);
}

void FlxUIDropDownMenu::drag(double, double atY) {
    if (!scrolling) return;
    const double share = (atY - tall) / (shown * rowHeight);
    // Centres the rows on the pointer: halfway down 40 rows with 10 shown, 20 - 5 starts at 15.
    scrollTo(int(std::lround(share * double(items.size()) - shown / 2.0)));
}

void FlxUIDropDownMenu::click(double atX, double atY) {
    // A click that began on the scroll bar neither chooses a row nor closes the list.
    if (scrolling) return;
    if (atY < tall) return get_listOpen() ? Focus::give(nullptr) : open();
    const int row = rowAt(atX, atY);
    const Ref<StrNameLabel> item = row < 0 ? nullptr : items[size_t(row)];
    if (!item) return;
    choose(*item);
    // The list is closed before the callback, which may thus give the menu new data; the local Ref
    // keeps the item alive meanwhile.
    Focus::give(nullptr);
    if (const Function call = callback) call(item->name);
}

void FlxUIDropDownMenu::paint(Painter& painter) {
    const bool isOpen = get_listOpen();
    const State key = isOpen ? State::Down : state(), paper = key == State::Down ? State::Rest : key;
    if (isOpen) painter.ring(painter.at(0, 0, wide, tall), 3);
    painter.paper(painter.at(0, 0, wide - keyWidth + 1, tall), paper, paint::PAPER, paint::Left);
    painter.write(4, 14, selectedLabel, paint::INK, wide - keyWidth - 6);
    painter.key(painter.at(wide - keyWidth, 0, keyWidth, tall), key, paint::KEY, paint::Right);
    painter.chevron(wide - 14, key == State::Down ? 8 : 7, paint::WHITE);
}

void FlxUIDropDownMenu::paintAbove(Painter& painter) {
    const int line = painter.line(), chosen = chosenRow(), under = rowAt(pointer().x, pointer().y);
    const int room = wide - (shown < int(items.size()) ? barWidth + 1 : 2);
    const paint::Box box = painter.at(0, tall, wide, shown * rowHeight + 3);
    painter.fill({box.left + 2 * line, box.bottom, box.right - 2 * line, box.bottom + 3 * line}, paint::INK, 0.4);
    painter.round(box, 2, paint::INK, paint::Bottom);
    painter.fill(box.in(line, 0, line, line), paint::PAPER);
    for (int i = 0; i < shown; ++i) {
        const int row = first + i, top = tall + 1 + i * rowHeight;
        if (row == chosen || row == under)
            painter.fill(painter.at(1, top, room, rowHeight), row == under ? paint::GOLD : paint::CHOSEN);
        if (items[size_t(row)]) painter.write(4, top + 12, items[size_t(row)]->label, paint::INK, room - 4);
    }
    if (shown < int(items.size()))
        painter.scrollBar(painter.at(wide - barWidth, tall, 7, shown * rowHeight + 2),
                          double(first) / double(items.size()), double(shown) / double(items.size()));
}

CLASS(StrNameLabel, "flixel.addons.ui.StrNameLabel", Object) { MEMBERS(name, label); }
CLASS(FlxUIDropDownMenu, "flixel.addons.ui.FlxUIDropDownMenu", FlxSpriteGroup) {
    MEMBERS(name, setData, callback, selectedLabel, selectedId, listOpen);
    STATICS(makeStrIdLabelArray);
}
