#pragma once

#include <algorithm>
#include <vector>

// A stable sort that stays inside the list whatever the comparison answers: scripts write some of them.
template <class T, class Less> void sortSafely(std::vector<T>& items, const Less& less) {
    if (items.size() < 2) return;
    std::vector<T> merged(items.size());
    for (size_t width = 1; width < items.size(); width *= 2) {
        for (size_t start = 0; start < items.size(); start += 2 * width) {
            const auto from = items.begin() + start;
            const auto middle = items.begin() + std::min(start + width, items.size());
            const auto end = items.begin() + std::min(start + 2 * width, items.size());
            std::merge(from, middle, middle, end, merged.begin() + start, less);
        }
        std::swap(items, merged);
    }
}
