#pragma once

#include "engine/ui/FlxButton.hpp"

class FlxUITabMenu;

// A page of widgets. Its name is that of its tab.
class FlxUI : public FlxSpriteGroup {
public:
    void construct(const Value& /*data*/ = {}, const Ref<FlxUITabMenu>& /*parent*/ = {}) {
        FlxSpriteGroup::construct();
        scrollFactor->set(0, 0);
    }
    std::string name;
};

// A box with pages, one of which is on show. The tabs always share its width.
class FlxUITabMenu : public Widget {
public:
    // Each tab has a `name` and a `label`. The rest changes nothing.
    void construct(const Ref<FlxSprite>& back = {}, const List<Ref<FlxUIButton>>& tabButtons = {},
                   const List<Ref<Record>>& tabs = {}, const Ref<FlxPoint>& tabOffset = {}, bool stretchTabs = false);
    void resize(double width, double height); // with the tabs
    void addGroup(const Ref<FlxUI>& group);

    int set_selected_tab(int value);
    std::string get_selected_tab_id() const;
    std::string set_selected_tab_id(const std::string& value);

    Watched<int, FlxUITabMenu> selected_tab{0};

    void press(double x, double y, bool shift) override;

protected:
    void paint(Painter& painter) override;

private:
    int tabAt(double x, double y) const; // -1 below the strip
    void showPage();

    List<Ref<Record>> tabs;
    List<Ref<FlxUI>> pages;
};
