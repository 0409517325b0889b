#pragma once
#include "platform/Fonts.hpp"

namespace platform {

// The textures that hold the pictures of all characters of all fonts, in rows. The Gpu has them.
class GlyphPages {
public:
    // Places the picture, with a transparent edge around it. A picture without size gets no page.
    Glyph add(const Picture& picture, int left, int top);
    // Throws all pages away when there are too many. A new generation begins then: what was placed before is gone.
    unsigned tidy();

private:
    static constexpr int pageSize = 512;
    static constexpr size_t mostPages = 96; // about 100 MB

    std::vector<std::shared_ptr<Texture>> pages;
    int x = 0, y = 0, rowHeight = 0; // where the next one goes on the last page
    static inline unsigned generations = 0;
    unsigned generation = ++generations;
};

} // namespace platform
