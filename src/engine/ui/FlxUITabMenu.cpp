/*
 * Shows one page at a time below a strip of equally wide tabs. A press is turned into an index by
 * tabAt() and clamped by set_selected_tab(); showPage() then compares the chosen tab's name with
 * the name of each page. Tabs and pages are thus tied by name, not by position, and pages may be
 * added in any order.
 */
#include "engine/ui/FlxUITabMenu.hpp"

#include <cmath>

static constexpr int strip = 20;

void FlxUITabMenu::construct(const Ref<FlxSprite>&, const List<Ref<FlxUIButton>>&, const List<Ref<Record>>& newTabs,
                             const Ref<FlxPoint>&, bool) {
    Widget::construct(0, 0, 200, 200);
    if (!newTabs) return;
    // Null entries are dropped here because paint() and set_selected_tab_id() use the records
    // unchecked.
    for (const auto& tab : newTabs)
        if (tab) tabs.push(tab);
}

// Nothing else needs an update: tabAt() and paint() work out the tabs from the current width.
void FlxUITabMenu::resize(double newWidth, double newHeight) {
    set_width(newWidth);
    set_height(newHeight);
}

void FlxUITabMenu::addGroup(const Ref<FlxUI>& group) {
    group->setPosition(0, strip);
    add(group);
    pages.push(group);
    // Hides the new page unless its name is that of the chosen tab. The name should be set before,
    // since a later one counts only from the next showPage().
    showPage();
}

int FlxUITabMenu::set_selected_tab(int value) {
    // Without tabs the upper limit is still 0, so the index never turns negative. With three tabs,
    // 7 becomes 2.
    selected_tab = std::clamp(value, 0, std::max(0, int(tabs.size()) - 1));
    showPage();
    return selected_tab;
}

std::string FlxUITabMenu::get_selected_tab_id() const {
    const Ref<Record> tab = tabs[size_t(*selected_tab)];
    return tab ? tab->get("name").to<std::string>() : "";
}

std::string FlxUITabMenu::set_selected_tab_id(const std::string& value) {
    // An unknown name changes nothing. Where tabs share a name, the last of them ends up selected.
    for (size_t i = 0; i < tabs.size(); ++i)
        if (tabs[i]->get("name") == Value(value)) set_selected_tab(int(i));
    return get_selected_tab_id();
}

void FlxUITabMenu::showPage() {
    const std::string chosen = get_selected_tab_id();
    for (const auto& page : pages) page->visible = page->active = page->name == chosen;
}

int FlxUITabMenu::tabAt(double atX, double atY) const {
    // At a width of 200 with four tabs, x = 120 gives 480 / 200 = 2.4, so tab 2. The far right
    // edge can give the count itself, which set_selected_tab() clamps.
    return atY < strip ? int(atX * double(tabs.size()) / get_width()) : -1;
}

void FlxUITabMenu::press(double atX, double atY, bool) {
    if (const int tab = tabAt(atX, atY); tab >= 0) set_selected_tab(tab);
}

void FlxUITabMenu::paint(Painter& painter) {
    using namespace paint;
    const int line = painter.line(), count = int(tabs.size());
    const int under = state() == State::Rest ? -1 : tabAt(pointer().x, pointer().y);
    painter.panel(painter.at(0, 0, get_width(), get_height()));
    const Box whole = painter.at(0, 0, get_width(), strip);
    painter.round(whole.in(2 * line, 2 * line, 2 * line, 0), 3, STRIP, Top);
    for (int i = 0; i < count; ++i) {
        // Neighbours round the same border, so they meet without a gap: three tabs on 200 have
        // borders at 0, 67, 133 and 200.
        const double from = std::round(i * get_width() / count), to = std::round((i + 1) * get_width() / count);
        Box tab = painter.at(from, 0, to - from, strip).in(0, 2 * line, 0, 0);
        if (i == 0) tab.left = whole.left + 2 * line;
        if (i == count - 1) tab.right = whole.right - 2 * line;
        if (i == selected_tab) {
            painter.fill(tab, RIM);
            // Reaches one line below the strip so that the chosen tab runs into its page; the
            // others get a rim there instead.
            painter.fill({tab.left + line, tab.top, tab.right - line, tab.bottom + line}, GROUND);
            painter.fill({tab.left, tab.top, tab.right, tab.top + 2 * line}, GOLD);
        } else {
            // A divider stands only between two plain tabs, not beside the chosen one or the one
            // under the pointer, nor after the last.
            const bool parts = i != selected_tab - 1 && i < count - 1 && i + 1 != under;
            if (i == under) painter.fill(tab, mix(STRIP, KEY, 0.45));
            else if (parts)
                painter.fill({tab.right - line, tab.top + 4 * line, tab.right, tab.bottom - 5 * line},
                             mix(STRIP, RIM, 0.5));
            painter.fill({tab.left, tab.bottom - line, tab.right, tab.bottom}, RIM);
        }
        const std::string label = tabs[size_t(i)]->get("label").to<std::string>();
        painter.write(from + std::floor((to - from - Painter::widthOf(label)) / 2), 14, label,
                      i == selected_tab || i == under ? WHITE : QUIET);
    }
}

CLASS(FlxUI, "flixel.addons.ui.FlxUI", FlxSpriteGroup) { MEMBERS(name); }
CLASS(FlxUITabMenu, "flixel.addons.ui.FlxUITabMenu", FlxSpriteGroup) {
    MEMBERS(resize, addGroup, selected_tab, selected_tab_id, name);
}
