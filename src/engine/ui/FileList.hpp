#pragma once

#include "engine/ui/Widget.hpp"

// The folders and files at one place, one of which may be chosen.
class FileList : public Widget {
public:
    struct Entry {
        std::string name;
        bool isFolder;
    };
    // `onOpen` is a second click on the same entry.
    void construct(double x, double y, int width, int rows, const Function& onChoose, const Function& onOpen);
    void destroy() override;

    void show(std::vector<Entry> newEntries);
    const Entry* chosen() const; // null when none is
    void choose(int entry);
    void move(int by); // to another entry, as far as there are any

    void press(double x, double y, bool shift) override;
    void drag(double x, double y) override;
    void wheel(int steps) override { scrollTo(first - steps); }

protected:
    void paint(Painter& painter) override;

private:
    int rows() const;
    void scrollTo(int entry);

    std::vector<Entry> entries;
    Function onChoose, onOpen;
    int current = -1, first = 0;
    bool scrolling = false;
    double lastPress = -1; // seconds
};
