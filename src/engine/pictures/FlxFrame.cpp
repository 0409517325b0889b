/*
 * Cuts graphics into frames and draws them. The collections are made through the graphic's
 * cutOnce(), so the same cut is shared, and addFrame() ties each frame to the graphic's bitmap.
 * When drawing, a frame works in pixels of its upright, untrimmed self, and fromBitmap() leads
 * there from the pixels of the bitmap, also for parts that lie turned.
 */
#include "engine/pictures/FlxFrame.hpp"

#include "engine/pictures/FlxGraphic.hpp"

#include <fmt/format.h>

// For a turned part the bitmap's x runs up the frame and its y runs to the right. If the part is
// 30 wide and 50 high there, its upper left corner lands at (left, top + 30) and its upper right
// one at (left, top).
platform::Affine FlxFrame::fromBitmap(double x, double y) const {
    const double right = x - source.x, down = y - source.y;
    if (turned) return {0, -1, 1, 0, left + down, top + source.width - right};
    return {1, 0, 0, 1, left + right, top + down};
}

void FlxFrame::draw(platform::DrawList& list, const platform::Brush& brush, const platform::Affine& place,
                    const platform::Tint& tint, const FlxRect* clip) const {
    platform::Rect part = source;
    if (clip) {
        // The size of the part when upright, since the clip is given that way.
        const double partWidth = turned ? source.height : source.width,
                     partHeight = turned ? source.width : source.height;
        // From here on the edges are counted from the part's own corner, without the margins.
        const double right = std::min(clip->x + clip->width, left + partWidth) - left;
        const double bottom = std::min(clip->y + clip->height, top + partHeight) - top;
        const double x = std::max(clip->x - left, 0.0), y = std::max(clip->y - top, 0.0);
        // Nothing is left to draw. Written this way, it also holds for NaN.
        if (!(x < right && y < bottom)) return;
        // The frame's upper rows lie at the right of a turned part. If that is 30 x 50 at (0, 0)
        // without margins, a clip of the upper 10 rows takes x 20 to 30 and the full height.
        if (turned)
            part = {float(source.x + source.width - bottom), float(source.y + x), float(bottom - y), float(right - x)};
        else part = {float(source.x + x), float(source.y + y), float(right - x), float(bottom - y)};
    }
    // The matrix counts from the corner of what is left, so a clipped part stays in its place.
    list.draw(brush, part, place * fromBitmap(part.x, part.y), tint);
}

void FlxFramesCollection::construct(const Ref<FlxGraphic>& graphic) { parent = graphic; }

// Of several frames with the same name, the first is found.
Ref<FlxFrame> FlxFramesCollection::getByName(const std::string& name) const {
    for (const auto& frame : *frames)
        if (frame->name == name) return frame;
    return nullptr;
}

// Needs a parent with a bitmap. The frame is as large as its part until somebody sets margins.
Ref<FlxFrame> FlxFramesCollection::addFrame(const std::string& name, const platform::Rect& source) {
    const auto frame = make<FlxFrame>(name);
    frame->bitmap = *parent->bitmap;
    frame->source = source;
    frame->width = toInt(source.width);
    frame->height = toInt(source.height);
    frames->push(frame);
    return frame;
}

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
    return graphic->cutOnce(fmt::format("{} x {}", width, height), [&] {
        const auto frames = make<FlxTileFrames>(graphic);
        // A size of 0 gives no cells; the loops would never end with it. A graphic of 100 x 50 in
        // cells of 32 x 32 gives three, at x 0, 32 and 64.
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
