/*
 * Opens fonts with FreeType, shares them by path and draws their glyphs into the GPU's glyph pages
 * on first use. A name leads to a path and then to a Font; a character leads to a Place, the font
 * and index that really supply it, possibly in another font. Glyphs caches the drawn results for
 * one size, border and slant. Measures are in ems until draw() applies a size. Drawing needs a
 * current Gpu, while measuring doesn't.
 */
#include "platform/Fonts.hpp"

#include "core/Files.hpp"
#include "core/Trace.hpp"
#include "platform/BuiltInFont.hpp"
#include "platform/GlyphPages.hpp"
#include "platform/Gpu.hpp"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <ft2build.h>
#include <map>
#include <stdexcept>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace platform {

// Lives as long as the program: fonts may end later than anything that could own it.
static FT_Library library() {
    static const FT_Library opened = [] {
        FT_Library library = nullptr;
        FT_Init_FreeType(&library);
        return library;
    }();
    return opened;
}

static std::map<std::string, std::string>& names() {
    static std::map<std::string, std::string> paths{{"", ""}}; // the built-in one
    return paths;
}

static std::map<std::string, std::shared_ptr<Font>>& opened() {
    static std::map<std::string, std::shared_ptr<Font>> fonts;
    return fonts;
}

void Font::registerName(const std::string& path, const std::string& name) {
    if (!name.empty()) names()[name] = path;
}

static const std::string& pathOf(const std::string& name) {
    const auto known = names().find(name);
    // An unregistered name is taken as a path itself.
    return known == names().end() ? name : known->second;
}

std::shared_ptr<Font> Font::find(const std::string& name) {
    const std::string& path = pathOf(name);
    if (const auto font = opened().find(path); font != opened().end()) return font->second;
    // Names come from scripts and mods, too.
    const auto inside = path.empty() ? path : files::inside(path).value_or(path + " (outside of the game)");
    // The right side is evaluated first, so a font that throws leaves no empty entry behind.
    return opened()[path] = std::make_shared<Font>(files::find(inside).value_or(inside));
}

std::shared_ptr<Font> Font::orBuiltIn(const std::string& name) try {
    return find(name);
} catch (const std::exception& error) {
    trace(error.what());
    // The built-in font is stored under the failed path, so the next request finds it without
    // another attempt or trace.
    return opened()[pathOf(name)] = find("");
}

Font::Font(const std::string& path)
    : file(files::read(path).value_or("")) {
    const auto bytes =
        path.empty() ? builtInFont() : std::span(reinterpret_cast<const FT_Byte*>(file.data()), file.size());
    if (FT_New_Memory_Face(library(), bytes.data(), FT_Long(bytes.size()), 0, &face))
        throw std::runtime_error(fmt::format("Font \"{}\" can't be read", path));
    if (path.empty()) { // its own lines are higher than forms have room for
        // Together 1.2 ems: with 1000 units per em, 900 above the baseline and 300 below.
        face->ascender = short(std::lround(0.9 * face->units_per_EM));
        face->descender = short(std::lround(-0.3 * face->units_per_EM));
    }
    if (FT_IS_SCALABLE(face)) return;
    // The destructor doesn't run when a constructor throws, so the face is released here.
    FT_Done_Face(face);
    throw std::runtime_error(fmt::format("Font \"{}\" has one size only", path));
}

Font::~Font() { FT_Done_Face(face); }

double Font::ascent() const { return double(face->ascender) / face->units_per_EM; }

double Font::height() const { return double(face->ascender - face->descender) / face->units_per_EM; }

double Font::advance(char32_t character) { return place(character).advance; }

// Signs that many fonts lack, and what is written instead.
static char32_t plain(char32_t character) {
    switch (character) {
    case U'\u2018':
    case U'\u2019':
        return '\'';
    case U'\u201C':
    case U'\u201D':
        return '"';
    default:
        return character;
    }
}

const Font::Place& Font::place(char32_t character) const {
    const auto known = places.find(character);
    if (known != places.end()) return known->second;
    const auto in = [](const Font& font, char32_t character) {
        const unsigned index = FT_Get_Char_Index(font.face, character);
        FT_Load_Glyph(font.face, index, FT_LOAD_NO_SCALE);
        // Unscaled metrics are in font units; dividing makes them ems, valid for any size.
        return Place{&font, index, double(font.face->glyph->metrics.horiAdvance) / font.face->units_per_EM};
    };
    // Index 0 is FreeType's missing glyph. The order is the font's own sign, its plain substitute,
    // then the registered fonts by name, which may open their files. If all lack it, the missing
    // glyph stays. The answer is cached, so fonts registered later don't change it.
    Place found = in(*this, character);
    if (!found.index) found = in(*this, plain(character));
    for (auto other = names().begin(); !found.index && other != names().end(); ++other)
        if (const Place there = in(*orBuiltIn(other->first), character); there.index) found = there;
    return places[character] = found;
}

Glyphs& Font::glyphs(const Glyphs::Look& look) {
    const unsigned now = Gpu::current()->glyphPages->tidy();
    // Another number from tidy() makes the cached glyphs invalid, so all looks are dropped.
    // References returned earlier end with them.
    if (std::exchange(generation, now) != now) looks.clear();
    // Size fills the upper 32 bits, the border those from bit 1 on, the slant bit 0; a border from
    // 0 to below 2^31 keeps them apart.
    Glyphs& found = looks[uint64_t(look.size) << 32 | uint64_t(look.border) << 1 | look.slanted];
    found.font = this;
    found.look = look;
    return found;
}

const Glyph& Glyphs::operator[](char32_t character) {
    const auto [place, isNew] = known.try_emplace(character);
    // The font that has the sign draws it. An empty glyph from a failed drawing is cached as well
    // and not tried again.
    if (isNew) place->second = font->place(character).font->draw(character, look);
    return place->second;
}

static Picture pictureOf(const FT_Bitmap& bitmap) {
    Picture picture(int(bitmap.width), int(bitmap.rows));
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) // white, premultiplied
            picture.pixels[size_t(y * picture.width + x)] = bitmap.buffer[y * bitmap.pitch + x] * 0x01010101u;
    return picture;
}

Glyph Font::draw(char32_t character, const Glyphs::Look& look) const {
    // Sizes are in 64ths of a point, and at 72 dpi a point is a pixel: 1024 means 16 pixels.
    if (FT_Set_Char_Size(face, 0, look.size, 72, 72) ||
        FT_Load_Glyph(face, place(character).index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT))
        return {};
    // In 16.16 fixed point, 0x3800 is 0.21875: a point 32 pixels above the baseline moves 7 to the
    // right. Slanting before the border is made slants both.
    FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
    if (look.slanted) FT_Outline_Transform(&face->glyph->outline, &slant);
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return {};
    if (look.border > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(library(), &stroker);
        FT_Stroker_Set(stroker, look.border, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border and replaces the glyph, freeing the old one.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    Glyph drawn;
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        const auto* bitmap = reinterpret_cast<FT_BitmapGlyph>(glyph);
        // FreeType counts top upwards from the baseline, but y grows downwards here.
        drawn = Gpu::current()->glyphPages->add(pictureOf(bitmap->bitmap), bitmap->left, -bitmap->top);
    }
    // The conversion has freed the outline if it succeeded, so one release is right in both cases.
    FT_Done_Glyph(glyph);
    return drawn;
}

} // namespace platform
