/*
 * Gathers drawn pieces and time lines, then writes them as one sheet of images with two JSON
 * files, one for where each image lies and one for what moves when. `piece` returns the number
 * that a `Part` refers to, so pieces come before the pictures that use them, and `write` comes
 * last. It needs at least one symbol, for the stage shows the first by name.
 */
#include "kit/Puppet.hpp"
#include "kit/Json.hpp"
#include <algorithm>
#include <stdexcept>

namespace art {

size_t Puppet::piece(const std::function<void(cairo_t*)>& draw, int reach) {
    const Canvas canvas(2 * reach, 2 * reach);
    cairo_translate(canvas, reach, reach);
    draw(canvas);
    const Canvas::Bounds box = canvas.bounds();
    // Paint on the outermost pixels counts as cut off, so a drawing must leave a clear margin.
    // With `reach` 100, a left bound of 60 is stored as -40.
    if (!box.left || !box.top || box.right == canvas.width() || box.bottom == canvas.height())
        throw std::runtime_error("a piece reaches out of its canvas and is cut off");
    pieces.push_back({images.add(canvas, box), box.left - reach, box.top - reach});
    return pieces.size() - 1;
}

void Puppet::show(const std::string& symbol, const std::vector<Part>& parts, int frames) {
    symbols[symbol].push_back({parts, frames});
}

void Puppet::write(const std::filesystem::path& folder) const {
    const std::vector<Pack::Place> places = images.write(folder / "spritemap1.png");
    json sprites = json::array();
    for (size_t i = 0; i < places.size(); i++)
        sprites.push_back({{"SPRITE",
                            {{"name", std::to_string(i)},
                             {"x", places[i].x},
                             {"y", places[i].y},
                             {"w", images[i].width},
                             {"h", images[i].height},
                             {"rotated", false}}}});
    writeJson(folder / "spritemap1.json",
              {{"ATLAS", {{"SPRITES", sprites}}}, {"meta", {{"image", "spritemap1.png"}, {"resolution", "1"}}}}, -1);

    const auto element = [&](const Part& part) -> json {
        const Piece& piece = pieces[part.piece];
        // The image was cropped, so it first goes back to its place around (0, 0), and then the
        // part's own matrix applies.
        const Matrix m = part.place * move(piece.left, piece.top);
        return {{"ASI",
                 {{"N", std::to_string(piece.image)},
                  {"M3D", {m.a, m.b, 0, 0, m.c, m.d, 0, 0, 0, 0, 1, 0, m.e, m.f, 0, 1}}}}};
    };
    json list = json::array();
    for (const auto& [name, pictures] : symbols) {
        size_t depth = 0;
        for (const Picture& picture : pictures) depth = std::max(depth, picture.parts.size());
        json layers = json::array();
        while (depth--) { // the first layer is on top
            json frames = json::array();
            int start = 0;
            const Part* last = nullptr;
            // Bound by reference, since `last` points into these parts after the loop has moved
            // on.
            for (const auto& [parts, length] : pictures) {
                const Part* part = depth < parts.size() ? &parts[depth] : nullptr;
                // A layer that doesn't change extends its last frame, and a missing part counts as
                // equal to a missing part. Lengths 2, 2 and 1 with the same part in the first two
                // give one frame of 4 at 0 and one of 1 at 4.
                const bool same = !frames.empty() && (part ? last && *part == *last : !last);
                if (same) frames.back()["DU"] = frames.back()["DU"].get<int>() + length;
                else
                    frames.push_back(
                        {{"I", start}, {"DU", length}, {"E", part ? json::array({element(*part)}) : json::array()}});
                start += length, last = part;
            }
            layers.push_back({{"LN", "Layer " + std::to_string(depth + 1)}, {"FR", frames}});
        }
        list.push_back({{"SN", name}, {"TL", {{"L", layers}}}});
    }
    // The stage shows the first symbol; the program plays them by name.
    const json instance = {{"SN", symbols.begin()->first},
                           {"ST", "G"},
                           {"FF", 0},
                           {"LP", "LP"},
                           {"M3D", {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}}};
    const json frame = {{"I", 0}, {"DU", 1}, {"E", json::array({{{"SI", instance}}})}};
    const json layer = {{"LN", "Layer 1"}, {"FR", json::array({frame})}};
    // A folder path that ends in a slash has an empty file name, and so would the animation.
    const json main = {{"N", folder.filename()}, {"SN", "stage"}, {"TL", {{"L", json::array({layer})}}}};
    writeJson(folder / "Animation.json", {{"AN", main}, {"SD", {{"S", list}}}, {"MD", {{"FRT", 24}}}}, -1);
}

} // namespace art
