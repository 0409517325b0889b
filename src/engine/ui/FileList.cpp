/*
 * Shows rows of folders and files, keeps one of them chosen and scrolls through them. `show`
 * replaces the entries and starts at the top; presses and `move` go through `choose`, which brings
 * the entry into view and then calls `onChoose`. `current` and `first` are indices into `entries`:
 * the chosen one, or -1, and the topmost visible one. Later scrolling passes through `scrollTo`,
 * which keeps the rows within the list.
 */
#include "engine/ui/FileList.hpp"

#include "platform/Machine.hpp"

static constexpr int rowHeight = 16, barWidth = 8;
static constexpr double doubleClick = 0.4; // seconds

void FileList::construct(double atX, double atY, int newWidth, int newRows, const Function& newOnChoose,
                         const Function& newOnOpen) {
    // The two extra pixels are for the border: 11 rows make 178, from which `rows` gets back 178 /
    // 16 = 11.
    Widget::construct(atX, atY, newWidth, newRows * rowHeight + 2);
    onChoose = newOnChoose;
    onOpen = newOnOpen;
}

void FileList::destroy() {
    onChoose = onOpen = nullptr;
    Widget::destroy();
}

int FileList::rows() const { return int(get_height()) / rowHeight; }

void FileList::show(std::vector<Entry> newEntries) {
    entries = std::move(newEntries);
    current = -1;
    first = 0;
}

// The pointer reaches into `entries`, so it is invalid after the next `show`.
const FileList::Entry* FileList::chosen() const { return current < 0 ? nullptr : &entries[size_t(current)]; }

void FileList::choose(int entry) {
    current = entry;
    if (current < 0) return;
    // Scrolls no further than needed: with 11 rows from 0 on, entry 15 allows 5 to 15 for `first`,
    // so it becomes 5.
    scrollTo(std::clamp(first, current - rows() + 1, current));
    // Called through a copy, so that the function outlives a callback that destroys the list.
    if (const Function call = onChoose) call();
}

// With nothing chosen `current` is -1, so a step down gives entry 0, and a step up is clamped to 0
// too.
void FileList::move(int by) {
    if (!entries.empty()) choose(std::clamp(current + by, 0, int(entries.size()) - 1));
}

void FileList::scrollTo(int entry) { first = std::clamp(entry, 0, std::max(0, int(entries.size()) - rows())); }

void FileList::press(double atX, double atY, bool) {
    scrolling = int(entries.size()) > rows() && atX >= get_width() - barWidth;
    if (scrolling) return drag(atX, atY);
    const int row = first + int((atY - 1) / rowHeight);
    if (row >= int(entries.size())) return;
    const double now = platform::Machine::current().seconds();
    const bool again = row == current && now - std::exchange(lastPress, now) < doubleClick;
    choose(row);
    if (const Function call = onOpen; again && call) call();
}

void FileList::drag(double, double atY) {
    // Centres the visible rows on the pointer: halfway down 100 entries with 11 rows, 50 - 5
    // starts at 45.
    if (scrolling) scrollTo(int(atY / get_height() * double(entries.size())) - rows() / 2);
}

namespace {
using namespace paint;

void folder(Painter& painter, double x, double y) {
    painter.fill(painter.at(x, y, 6, 3), INK);
    painter.fill(painter.at(x, y + 1, 12, 9), INK);
    painter.fill(painter.at(x + 1, y + 1, 4, 2), mix(GOLD, CARET, 0.3));
    painter.fill(painter.at(x + 1, y + 3, 10, 6), GOLD);
}

void sheet(Painter& painter, double x, double y) {
    painter.fill(painter.at(x + 1, y - 1, 9, 12), INK);
    painter.fill(painter.at(x + 2, y, 7, 10), WHITE);
    for (int line = 2; line <= 6; line += 2) painter.fill(painter.at(x + 3, y + line, line < 6 ? 5 : 3, 1), QUIET);
}
} // namespace

void FileList::paint(Painter& painter) {
    const bool scrolls = int(entries.size()) > rows();
    const double room = get_width() - 2 - (scrolls ? barWidth : 0);
    const Place at = pointer();
    // This may lie past the last entry; the loop below then finds no such row to mark.
    const int under = state() == State::Rest || at.x > room ? -1 : first + int((at.y - 1) / rowHeight);
    painter.paper(painter.at(0, 0, get_width(), get_height()), State::Rest);
    for (int i = 0; i < rows() && first + i < int(entries.size()); ++i) {
        const int row = first + i, top = 1 + i * rowHeight;
        const Entry& entry = entries[size_t(row)];
        if (row == current || row == under)
            painter.fill(painter.at(1, top, room, rowHeight), row == under ? GOLD : CHOSEN);
        entry.isFolder ? folder(painter, 5, top + 3) : sheet(painter, 5, top + 3);
        painter.write(21, top + 12, entry.name, INK, room - 22);
    }
    const double count = double(entries.size());
    if (scrolls)
        painter.scrollBar(painter.at(get_width() - barWidth, 1, barWidth - 1, get_height() - 2), first / count,
                          rows() / count);
}
