#pragma once
#include "platform/Texture.hpp"
#include <memory>
#include <string>
#include <unordered_map>

struct FT_FaceRec_;
struct FT_GlyphRec_;

namespace platform {

// The picture of a character in white, on a page that many share.
struct Glyph {
    const Texture* page = nullptr; // null when there is nothing to see
    int x = 0, y = 0, width = 0, height = 0;
    int left = 0, top = 0; // from the pen on the base line to its corner
};

// The characters of a font as they look at one size: drawn when they are first asked for.
class Glyphs {
public:
    struct Look {
        int size;       // in 64ths of a pixel, as the border
        int border = 0; // wider by that much all round
        bool slanted = false;
        bool operator==(const Look&) const = default;
    };
    // Valid until the next call of Font::glyphs.
    const Glyph& operator[](char32_t character);

private:
    friend class Font;
    const class Font* font = nullptr;
    Look look;
    std::unordered_map<char32_t, Glyph> known;
};

// A font file. What it measures doesn't need a graphics card. Characters that it lacks come from the other fonts.
class Font {
public:
    // By path or by a name given below; empty for the built-in one. Throws std::runtime_error when it can't be read.
    static std::shared_ptr<Font> find(const std::string& name);
    // The built-in one for what can't be read, which is said once.
    static std::shared_ptr<Font> orBuiltIn(const std::string& name);
    // Makes the file known by that name, too.
    static void registerName(const std::string& path, const std::string& name);

    explicit Font(const std::string& path);
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // For a size of 1.
    double advance(char32_t character);
    double ascent() const;
    double height() const;

    Glyphs& glyphs(const Glyphs::Look& look);

private:
    friend class Glyphs;
    struct Place {
        const Font* font;
        unsigned index;
        double advance;
    };
    const Place& place(char32_t character) const;
    Glyph draw(char32_t character, const Glyphs::Look& look) const;

    const std::string file; // whole, since the one on the disk may be replaced meanwhile
    FT_FaceRec_* face = nullptr;
    mutable std::unordered_map<char32_t, Place> places;
    std::unordered_map<uint64_t, Glyphs> looks;
    unsigned generation = 0;
};

} // namespace platform
