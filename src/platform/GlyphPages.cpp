/*
 * Packs glyph pictures from left to right into rows on shared textures, and starts a new row, then
 * a new page, when room runs out.
 */
#include "platform/GlyphPages.hpp"

#include <algorithm>

namespace platform {

Glyph GlyphPages::add(const Picture& picture, int left, int top) {
    Glyph glyph{.width = picture.width, .height = picture.height, .left = left, .top = top};
    if (picture.width == 0 || picture.height == 0) return glyph;
    const int width = picture.width + 2, height = picture.height + 2;
    if (x + width > pageSize) {
        x = 0;
        y += std::exchange(rowHeight, 0);
    }
    // A page grows for a picture that is too large for the usual size: one 600 wide gets a page of
    // 602, and the next picture then starts a new row.
    if (pages.empty() || x + width > pages.back()->width || y + height > pages.back()->height) {
        pages.push_back(std::make_shared<Texture>(std::max(width, pageSize), std::max(height, pageSize)));
        x = y = rowHeight = 0;
    }
    glyph.page = pages.back().get();
    glyph.x = x + 1;
    glyph.y = y + 1;
    pages.back()->update(glyph.x, glyph.y, picture);
    x += width;
    rowHeight = std::max(rowHeight, height);
    return glyph;
}

unsigned GlyphPages::tidy() {
    if (pages.size() < mostPages) return generation;
    pages.clear();
    x = y = rowHeight = 0;
    return generation = ++generations;
}

} // namespace platform
