/*
 * Cuts graphics into frames and draws them. A collection belongs to one graphic and fills itself
 * through addFrame(), either with the whole image or with a grid of tiles; the position in its
 * list is the number of a frame. A frame may lie turned by 90 degrees in its image, and draw()
 * sets it upright again.
 */
#include "engine/FlxFrame.hpp"

#include "engine/FlxGraphic.hpp"

#include <fmt/format.h>

void FlxFrame::draw(platform::DrawList& list, platform::Brush brush, const platform::Affine& place,
                    const platform::Tint& tint, const FlxRect* clip) const {
    // A turned frame has its sides swapped in the image: a source of 40 x 100 is drawn 100 wide
    // and 40 high.
    double partWidth = turned ? source.height : source.width, partHeight = turned ? source.width : source.height;
    double x = left, y = top;
    platform::Rect part = source;
    if (clip) {
        const double right = std::min(clip->x + clip->width, x + partWidth);
        const double bottom = std::min(clip->y + clip->height, y + partHeight);
        x = std::max(clip->x, x);
        y = std::max(clip->y, y);
        // Nothing is left of the frame inside the clip. Written this way the test also catches
        // NaN.
        if (!(x < right && y < bottom)) return;
        const auto cutLeft = float(x - left), cutTop = float(y - top), newWidth = float(right - x),
                   newHeight = float(bottom - y);
        // The top of a turned frame lies at the right end of its source. With a source 40 wide at
        // x = 0, a cut of 10 from the top and 20 of height left, the part starts at 40 - 10 - 20 =
        // 10.
        if (turned) part = {source.x + source.width - cutTop - newHeight, source.y + cutLeft, newHeight, newWidth};
        else part = {source.x + cutLeft, source.y + cutTop, newWidth, newHeight};
        // The matrix for a turned frame moves it down by its height, so it needs the height after
        // clipping.
        partHeight = newHeight;
    }
    const platform::Affine upright =
        turned ? platform::Affine{0, -1, 1, 0, x, y + partHeight} : platform::Affine{1, 0, 0, 1, x, y};
    list.draw(brush, part, place * upright, tint);
}

void FlxFramesCollection::construct(const Ref<FlxGraphic>& graphic) { parent = graphic; }

// The first match wins when several frames share a name; without one the result is null.
Ref<FlxFrame> FlxFramesCollection::getByName(const std::string& name) const {
    for (const auto& frame : *frames)
        if (frame->name == name) return frame;
    return nullptr;
}

Ref<FlxFrame> FlxFramesCollection::addFrame(const std::string& name, const platform::Rect& source) {
    const auto frame = make<FlxFrame>(name);
    frame->bitmap = *(*parent)->bitmap;
    frame->source = source;
    frame->width = int(source.width);
    frame->height = int(source.height);
    frames->push(frame);
    return frame;
}

// Gives positions in the list, not frames, in the order in which the frames were added.
std::vector<int> FlxFramesCollection::withPrefix(std::string_view prefix) const {
    std::vector<int> places;
    for (int place = 0; const auto& frame : *frames) {
        if (frame->name->starts_with(prefix)) places.push_back(place);
        ++place;
    }
    return places;
}

Ref<FlxFramesCollection> FlxImageFrame::fromGraphic(const Ref<FlxGraphic>& graphic) {
    return graphic->cutOnce("", [&] {
        const auto frames = make<FlxImageFrame>(graphic);
        frames->addFrame("", {0, 0, float(graphic->get_width()), float(graphic->get_height())});
        return frames;
    });
}

Ref<FlxFramesCollection> FlxTileFrames::fromGraphic(const Ref<FlxGraphic>& graphic, int width, int height) {
    // The size is part of the key, so cuts of one graphic into different tiles are kept apart.
    return graphic->cutOnce(fmt::format("{} x {}", width, height), [&] {
        const auto frames = make<FlxTileFrames>(graphic);
        // Goes row by row from the top left. A rest smaller than a tile is left out: a width of
        // 100 gives three tiles of 32. The tests for > 0 keep a size of 0 from looping forever; it
        // gives no frames.
        for (int y = 0; height > 0 && y <= graphic->get_height() - height; y += height)
            for (int x = 0; width > 0 && x <= graphic->get_width() - width; x += width)
                frames->addFrame("", {float(x), float(y), float(width), float(height)});
        return frames;
    });
}

CLASS(FlxFrame, "flixel.graphics.frames.FlxFrame", Object) { MEMBERS(name); }
CLASS(FlxFramesCollection, "flixel.graphics.frames.FlxFramesCollection", Object) { MEMBERS(parent, frames, getByName); }
CLASS(FlxImageFrame, "flixel.graphics.frames.FlxImageFrame", FlxFramesCollection) {}
CLASS(FlxTileFrames, "flixel.graphics.frames.FlxTileFrames", FlxFramesCollection) {}
