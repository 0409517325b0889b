#include "kit/Atlas.hpp"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <numeric>
#include <stdexcept>

namespace art {

namespace {
constexpr int largestSheet = 4096;
constexpr int gap = 2; // so that smoothing never picks up a neighbour

std::string escaped(const std::string& text) {
    std::string result;
    for (const char c : text) {
        if (c == '&') result += "&amp;";
        else if (c == '<') result += "&lt;";
        else if (c == '>') result += "&gt;";
        else if (c == '"') result += "&quot;";
        else result += c;
    }
    return result;
}
} // namespace

void Atlas::add(const std::string& name, int width, int height, const std::function<void(cairo_t*)>& draw, int bleed) {
    const Canvas canvas(width + 2 * bleed, height + 2 * bleed);
    cairo_translate(canvas, bleed, bleed);
    draw(canvas);
    add(name, canvas, bleed);
}

void Atlas::add(const std::string& name, const Canvas& frame, int bleed) {
    Canvas::Bounds box = frame.bounds();
    if (!box.right) box = {0, 0, 1, 1}; // an empty frame still needs a pixel
    Image image{box.width(), box.height(), {}, false};
    for (int y = box.top; y < box.bottom; y++)
        image.pixels.insert(image.pixels.end(), frame.row(y) + box.left, frame.row(y) + box.right);
    addFrame(name, std::move(image),
             {box.left - bleed, box.top - bleed, frame.width() - 2 * bleed, frame.height() - 2 * bleed});
}

void Atlas::addTile(const std::string& name, int width, int height, const std::function<void(cairo_t*)>& draw) {
    const Canvas canvas(width, height);
    draw(canvas);
    Image image{width, height, {}, true};
    for (int y = 0; y < height; y++) image.pixels.insert(image.pixels.end(), canvas.row(y), canvas.row(y) + width);
    addFrame(name, std::move(image), {0, 0, width, height});
}

void Atlas::addFrame(const std::string& name, Image image, Box box) {
    const auto same = std::find(images.begin(), images.end(), image);
    const size_t index = same - images.begin();
    if (same == images.end()) images.push_back(std::move(image));

    const auto number = std::count_if(frames.begin(), frames.end(), [&](const Frame& other) {
        return other.name.size() == name.size() + 4 && other.name.starts_with(name);
    });
    char digits[8];
    std::snprintf(digits, sizeof digits, "%04d", static_cast<int>(number) % 10000);
    frames.push_back({name + digits, index, box});
}

int Atlas::pack(int sheetWidth, std::vector<Place>& places) const {
    std::vector<size_t> order(images.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](size_t a, size_t b) { return images[a].height > images[b].height; });

    places.assign(images.size(), {});
    int x = 0, y = 0, rowHeight = 0;
    for (const size_t index : order) {
        const Image& image = images[index];
        if (x + image.width + gap > sheetWidth) x = 0, y += rowHeight, rowHeight = 0;
        places[index] = {x + gap / 2, y + gap / 2};
        x += image.width + gap;
        rowHeight = std::max(rowHeight, image.height + gap);
    }
    return y + rowHeight;
}

void Atlas::write(const std::filesystem::path& path) const {
    int narrowest = 1;
    for (const Image& image : images) narrowest = std::max(narrowest, image.width + gap);
    std::vector<Place> places;
    int sheetWidth = 0, sheetHeight = 0;
    double least = HUGE_VAL;
    for (int width = narrowest; width <= largestSheet; width += 16) {
        const int height = pack(width, places);
        if (height > largestSheet) continue;
        const bool strip = std::max(width, height) > 2 * std::min(width, height); // awkward to look at
        const double cost = double(width) * height * (strip ? 2 : 1);
        if (cost < least) least = cost, sheetWidth = width, sheetHeight = height;
    }
    if (!sheetWidth) throw std::runtime_error(path.string() + ": too large for one sheet");
    pack(sheetWidth, places);

    const Canvas sheet(sheetWidth, sheetHeight);
    for (size_t i = 0; i < images.size(); i++) {
        const auto& [width, height, pixels, tile] = images[i];
        for (int y = -tile; y < height + tile; y++) {
            const uint32_t* from = &pixels[size_t(std::clamp(y, 0, height - 1)) * width];
            uint32_t* to = sheet.row(places[i].y + y) + places[i].x;
            std::copy_n(from, width, to);
            if (tile) to[-1] = from[0], to[width] = from[width - 1];
        }
    }
    sheet.pixelsChanged();
    sheet.write(path.string() + ".png");

    std::ofstream xml(path.string() + ".xml");
    xml << "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<TextureAtlas imagePath=\"" << escaped(path.filename())
        << ".png\">\n";
    for (const Frame& frame : frames) {
        const Image& image = images[frame.image];
        xml << "\t<SubTexture name=\"" << escaped(frame.name) << "\" x=\"" << places[frame.image].x << "\" y=\""
            << places[frame.image].y << "\" width=\"" << image.width << "\" height=\"" << image.height << "\" frameX=\""
            << -frame.box.left << "\" frameY=\"" << -frame.box.top << "\" frameWidth=\"" << frame.box.width
            << "\" frameHeight=\"" << frame.box.height << "\"/>\n";
    }
    xml << "</TextureAtlas>\n";
    if (!xml.flush()) throw std::runtime_error(path.string() + ".xml: can't be written");
}

} // namespace art
