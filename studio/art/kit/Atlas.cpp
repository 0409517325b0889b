/*
 * Turns drawings into numbered, trimmed frames and writes them as a picture and an XML list. Every
 * way of adding ends in addFrame(), which names the frame and ties it to an image in the pack;
 * write() then looks up where each image was placed.
 */
#include "kit/Atlas.hpp"
#include <algorithm>
#include <cstdio>
#include <fstream>
#include <stdexcept>

namespace art {

namespace {

// One pass over the text, so the ampersands it inserts aren't escaped again. Apostrophes may stay,
// as the attributes are in double quotes.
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
    // Puts the origin at the corner of the frame itself, with the bleed around it.
    cairo_translate(canvas, bleed, bleed);
    draw(canvas);
    add(name, canvas, bleed);
}

void Atlas::add(const std::string& name, const Canvas& frame, int bleed) {
    Canvas::Bounds box = frame.bounds();
    if (!box.right) box = {0, 0, 1, 1}; // an empty frame still needs a pixel
    // The box is relative to the frame without its bleed, so left and top can be negative: with a
    // bleed of 10, a drawing that starts at column 4 gets left -6 and frameX 6.
    addFrame(name, images.add(frame, box),
             {box.left - bleed, box.top - bleed, frame.width() - 2 * bleed, frame.height() - 2 * bleed});
}

void Atlas::addTile(const std::string& name, int width, int height, const std::function<void(cairo_t*)>& draw) {
    const Canvas canvas(width, height);
    draw(canvas);
    Pack::Image image{width, height, {}, true};
    // Row by row, since a surface may pad its rows.
    for (int y = 0; y < height; y++) image.pixels.insert(image.pixels.end(), canvas.row(y), canvas.row(y) + width);
    addFrame(name, images.add(std::move(image)), {0, 0, width, height});
}

void Atlas::addFrame(const std::string& name, size_t image, Box box) {
    // Stored names end in exactly four digits, so this length and beginning match only frames of
    // the same name. The third "bop" finds two and becomes "bop0002".
    const auto number = std::count_if(frames.begin(), frames.end(), [&](const Frame& other) {
        return other.name.size() == name.size() + 4 && other.name.starts_with(name);
    });
    char digits[8];
    std::snprintf(digits, sizeof digits, "%04d", static_cast<int>(number) % 10000);
    frames.push_back({name + digits, image, box});
}

void Atlas::write(const std::filesystem::path& path) const {
    // The picture goes first because packing decides the places. Frames that share an image get
    // the same place.
    const std::vector<Pack::Place> places = images.write(path.string() + ".png");
    std::ofstream xml(path.string() + ".xml");
    xml << "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<TextureAtlas imagePath=\"" << escaped(path.filename())
        << ".png\">\n";
    for (const Frame& frame : frames) {
        const Pack::Image& image = images[frame.image];
        xml << "\t<SubTexture name=\"" << escaped(frame.name) << "\" x=\"" << places[frame.image].x << "\" y=\""
            << places[frame.image].y << "\" width=\"" << image.width << "\" height=\"" << image.height << "\" frameX=\""
            << -frame.box.left << "\" frameY=\"" << -frame.box.top << "\" frameWidth=\"" << frame.box.width
            << "\" frameHeight=\"" << frame.box.height << "\"/>\n";
    }
    xml << "</TextureAtlas>\n";
    // Flushing brings out write errors that would otherwise go unnoticed in the buffer.
    if (!xml.flush()) throw std::runtime_error(path.string() + ".xml: can't be written");
}

} // namespace art
