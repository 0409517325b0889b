/*
 * Collects pictures, keeps equal ones once and packs them into one sheet. arrange() lays them out
 * for a given height, and write() tries each height, picks the cheapest and copies the pixels. A
 * number from add() stays valid and indexes the places that write() returns.
 */
#include "kit/Pack.hpp"
#include <algorithm>
#include <cmath>
#include <numeric>
#include <stdexcept>

namespace art {

namespace {
constexpr int largestSheet = 4096;
constexpr int gap = 2; // so that smoothing never picks up a neighbour
} // namespace

size_t Pack::add(Image image) {
    const auto same = std::find(images.begin(), images.end(), image);
    const size_t number = same - images.begin();
    if (same == images.end()) images.push_back(std::move(image));
    return number;
}
size_t Pack::add(const Canvas& canvas, Canvas::Bounds box) {
    Image image{box.width(), box.height(), {}};
    for (int y = box.top; y < box.bottom; y++)
        image.pixels.insert(image.pixels.end(), canvas.row(y) + box.left, canvas.row(y) + box.right);
    return add(std::move(image));
}

int Pack::arrange(int sheetHeight, std::vector<Place>& places) const {
    std::vector<size_t> order(images.size());
    std::iota(order.begin(), order.end(), 0);
    // Widest first, so a column is as wide as its first picture and later ones fit. The stable
    // sort keeps equal widths in the order they were added.
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) { return images[a].width > images[b].width; });

    // Columns, not rows: a figure's pictures differ less in width than in height.
    struct Column {
        int left, filled;
    };
    std::vector<Column> columns;
    int sheetWidth = 0;
    places.assign(images.size(), {});
    for (const size_t index : order) {
        const int width = images[index].width + gap, height = images[index].height + gap;
        auto column = std::find_if(columns.begin(), columns.end(),
                                   [&](const Column& column) { return column.filled + height <= sheetHeight; });
        if (column == columns.end()) {
            column = columns.insert(column, {sheetWidth, 0});
            sheetWidth += width;
        }
        // Half the gap goes on each side, which leaves one free pixel around a picture for its
        // tile border.
        places[index] = {column->left + gap / 2, column->filled + gap / 2};
        column->filled += height;
    }
    return sheetWidth;
}

std::vector<Pack::Place> Pack::write(const std::filesystem::path& png) const {
    int lowest = 1;
    // The sheet must be at least as high as its tallest picture, or arrange() would place that one
    // beyond the lower edge.
    for (const Image& image : images) lowest = std::max(lowest, image.height + gap);
    std::vector<Place> places;
    int sheetWidth = 0, sheetHeight = 0;
    double least = HUGE_VAL;
    for (int height = lowest; height <= largestSheet; height++) {
        const int width = arrange(height, places);
        if (width > largestSheet) continue;
        const bool strip = std::max(width, height) > 3 * std::min(width, height); // awkward to look at
        // A strip counts double: 100 x 400 costs 80000 and loses to 250 x 300 at 75000.
        const double cost = double(width) * height * (strip ? 2 : 1);
        if (cost < least) least = cost, sheetWidth = width, sheetHeight = height;
    }
    if (!sheetWidth) throw std::runtime_error(png.string() + ": too large for one sheet");
    // The places still hold the last height tried, not the best one.
    arrange(sheetHeight, places);

    const Canvas sheet(sheetWidth, sheetHeight);
    for (size_t i = 0; i < images.size(); i++) {
        const auto& [width, height, pixels, tile] = images[i];
        // A tile runs one row past both ends. Clamping repeats the edge rows there, and the side
        // pixels set below then fill the corners too.
        for (int y = -tile; y < height + tile; y++) {
            const uint32_t* from = &pixels[size_t(std::clamp(y, 0, height - 1)) * width];
            uint32_t* to = sheet.row(places[i].y + y) + places[i].x;
            std::copy_n(from, width, to);
            if (tile) to[-1] = from[0], to[width] = from[width - 1];
        }
    }
    sheet.pixelsChanged();
    sheet.write(png);
    return places;
}

} // namespace art
