#pragma once

#include "engine/ui/Widget.hpp"

// A row of a drop-down. The name is its id.
class StrNameLabel : public Object {
public:
    void construct(const std::string& newName = "", const std::string& newLabel = "") {
        name = newName;
        label = newLabel;
    }
    std::string name, label;
};

// One of several texts. Its list hangs over whatever lies below it.
class FlxUIDropDownMenu : public Widget {
public:
    void construct(double x = 0, double y = 0, const List<Ref<StrNameLabel>>& items = {},
                   const Function& callback = {});
    void destroy() override;

    // With ids "0", "1", … or with the labels themselves.
    static List<Ref<StrNameLabel>> makeStrIdLabelArray(const List<std::string>& labels, bool indexIds = false);
    void setData(const List<Ref<StrNameLabel>>& items); // the chosen label stays if it is still there, else the first
    std::string set_selectedLabel(const std::string& value);
    std::string set_selectedId(const std::string& value);
    bool get_listOpen() const { return Focus::has(*this); }

    Watched<std::string, FlxUIDropDownMenu> selectedLabel, selectedId;
    Function callback; // with the id, also of the row that was chosen before

    void press(double x, double y, bool shift) override;
    void drag(double x, double y) override;
    void click(double x, double y) override;
    void wheel(int steps) override { scrollTo(first - steps); }

protected:
    void paint(Painter& painter) override;
    void paintAbove(Painter& painter) override;
    bool hangsOver(double x, double y) const override;

private:
    void open();
    void choose(const StrNameLabel& item);
    void scrollTo(int row);
    int chosenRow() const;
    int rowAt(double x, double y) const; // -1 where none is
    bool isOnBar(double x, double y) const;

    List<Ref<StrNameLabel>> items;
    int first = 0, shown = 0; // rows of the open list
    bool scrolling = false;
};
