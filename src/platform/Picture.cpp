/*
 * Reads PNG and JPEG files into pixels that are multiplied by their alpha and have red in the
 * lowest byte, and makes them smaller, larger, filled or saved. Decoding first takes the size from
 * the header and checks it, and only then unpacks. A PNG that is to be shrunk goes row by row
 * through the Shrinker, while a JPEG or an interlaced PNG is decoded whole before that. Colors
 * given to or asked from a picture have red and blue the other way round and are not multiplied,
 * so they are converted on the way in and out.
 */
#include "platform/Picture.hpp"

#include "core/Files.hpp"
#include "platform/Machine.hpp"

#include <SDL_image.h>
#include <algorithm>
#include <array>
#include <bit>
#include <csetjmp>
#include <fmt/format.h>
#include <memory>
#include <mutex>
#include <png.h>
#include <stdexcept>
#include <sys/mman.h>

namespace platform {

static_assert(std::endian::native == std::endian::little, "pixels are read as numbers with red in the lowest byte");

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct Size {
    uint64_t width = 0, height = 0;
};

static unsigned big16(std::span<const uint8_t> data, size_t at) { return data[at] << 8 | data[at + 1]; }

static bool isPng(std::span<const uint8_t> file) {
    constexpr uint8_t signature[] = {0x89, 'P', 'N', 'G'};
    // The width starts at byte 16 and the height at byte 20, four bytes each, so 24 bytes are the
    // least that pngSize may read.
    return file.size() >= 24 && std::equal(std::begin(signature), std::end(signature), file.begin());
}

static Size pngSize(std::span<const uint8_t> file) {
    // Widened before the shift, so that a number with its highest bit set stays positive and is
    // refused as too large.
    return {uint64_t{big16(file, 16)} << 16 | big16(file, 18), uint64_t{big16(file, 20)} << 16 | big16(file, 22)};
}

// Walks the segments up to the frame header, the only place that knows the size.
static Size jpegSize(std::span<const uint8_t> file) {
    // Starts behind the two bytes that open the file. The width in a frame header ends at `at +
    // 8`, so nine bytes must be left.
    for (size_t at = 2; at + 9 <= file.size() && file[at] == 0xFF;) {
        const int marker = file[at + 1];
        // The three exceptions lie in the range of the frame headers but mark other segments, so
        // their bytes are no size.
        const bool isFrame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        if (isFrame) return {big16(file, at + 7), big16(file, at + 5)};
        // A repeated 0xFF is only filling and is passed by one byte. Otherwise the length counts
        // its own two bytes but not the marker: with a length of 16 the next segment is 18 bytes
        // on.
        at += marker == 0xFF ? 1 : 2 + big16(file, at + 2);
    }
    // No frame header was found. The empty size makes checkSize refuse the file.
    return {};
}

// The size is looked at before anything is decoded: a small file may claim to unpack to many gigabytes.
static void checkSize(Size size) {
    if (size.width == 0 || size.height == 0) throw std::runtime_error("it is neither a PNG nor a JPEG picture");
    if (std::max(size.width, size.height) > Picture::largestSide || size.width * size.height > Picture::mostPixels)
        throw std::runtime_error(fmt::format("{} x {} pixels are too many", size.width, size.height));
}

// Red and blue take one multiplication: they lie far enough apart. Adding the high byte once more divides by 255.
static uint32_t premultiplied(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    // The sum for red is at most 255 * 255 + 128 + 254 = 65407, which fits 16 bits and never
    // carries into blue. For 200 with alpha 128 it is 25728, and 25728 + 100 shifted by 8 gives
    // 100.
    const uint32_t redBlue = (pixel & 0x00FF00FF) * alpha + 0x00800080, green = (pixel >> 8 & 255) * alpha + 0x80;
    return ((redBlue + (redBlue >> 8 & 0x00FF00FF)) >> 8 & 0x00FF00FF) | ((green + (green >> 8)) & 0xFF00) |
           alpha << 24;
}

static uint32_t straight(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    // An opaque pixel needs no change, and alpha 0 would mean a division by zero.
    if (alpha == 255 || alpha == 0) return pixel;
    const auto channel = [=](int shift) {
        // Rounding on the way in can't be undone: 200 with alpha 128 was stored as 100 and comes
        // back as 199. The limit keeps a channel that is larger than its alpha from running into
        // the next one.
        return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
    };
    return channel(0) | channel(8) | channel(16) | alpha << 24;
}

// Doing it twice gives the first value again, so it serves both directions.
static uint32_t swapRedAndBlue(uint32_t pixel) {
    return (pixel & 0xFF00FF00) | (pixel & 255) << 16 | (pixel >> 16 & 255);
}

// The system hands memory out in pages. With small ones that alone takes as long as decoding.
static void wantLargePages(void* memory, size_t bytes) {
    constexpr uintptr_t small = 4096;
    // madvise takes only a start on a page boundary, so the start is rounded up, which also leaves
    // memory before the buffer alone. The advice is a mere hint, and its failure changes nothing
    // but the speed.
    const uintptr_t start = (uintptr_t(memory) + small - 1) / small * small, end = uintptr_t(memory) + bytes;
    if (end > start) madvise(reinterpret_cast<void*>(start), end - start, MADV_HUGEPAGE);
}

Picture::Picture(int width, int height, uint32_t pixel)
    : width(width)
    , height(height) {
    const size_t size = size_t(width) * size_t(height);
    // Reserving gives the memory without writing to it. The advice has to come before resize,
    // which touches the pages and so makes the system hand them out.
    pixels.reserve(size);
    if (size > 1 << 20) wantLargePages(pixels.data(), size * sizeof pixel);
    pixels.resize(size, pixel);
}

static Picture premultiplied(const SDL_Surface& surface) {
    Picture picture;
    picture.width = surface.w;
    picture.height = surface.h;
    picture.pixels.reserve(size_t(surface.w) * size_t(surface.h));
    for (int y = 0; y < surface.h; y++) {
        // The rows are found by the pitch, as a surface may have padding at the end of each.
        const auto* row =
            reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(surface.pixels) + y * surface.pitch);
        picture.pixels.insert(picture.pixels.end(), row, row + surface.w);
    }
    for (uint32_t& pixel : picture.pixels) pixel = premultiplied(pixel);
    return picture;
}

namespace {
// Takes the rows of a picture and makes one that is so many times smaller.
class Shrinker {
public:
    // Sizes are rounded up, so `times` must be at least 1 and the last column or row may stand for
    // fewer pixels: 10 pixels shrunk 4 times make 3, the last from 2.
    Shrinker(int width, int height, int times)
        : result((width + times - 1) / times, (height + times - 1) / times)
        , times(size_t(times))
        , height(size_t(height))
        , sums(size_t(result.width)) {}

    // Expects the rows from top to bottom, each of full width and already multiplied by alpha, so
    // that transparent pixels add no color to the mean.
    void add(std::span<const uint32_t> row) {
        for (size_t block = 0; block < sums.size(); ++block)
            for (const uint32_t pixel : blockOf(row, block))
                for (size_t channel = 0; channel < 4; ++channel) sums[block][channel] += pixel >> 8 * channel & 255;
        // The last row closes its block even if that isn't full.
        if (++rows % times == 0 || rows == height) finish(row);
    }

    // Stands before `sums`, whose length is taken from it: members are initialized in the order of
    // their declaration.
    Picture result;

private:
    std::span<const uint32_t> blockOf(std::span<const uint32_t> row, size_t block) const {
        return row.subspan(block * times, std::min(times, row.size() - block * times));
    }
    void finish(std::span<const uint32_t> row) {
        const size_t high = (rows - 1) % times + 1, y = (rows - 1) / times;
        for (size_t block = 0; block < sums.size(); ++block) {
            uint32_t& pixel = result.pixels[y * sums.size() + block];
            // Only the pixels that were really there are counted, so the edges don't get darker.
            // The row is used just for its length here.
            const size_t count = high * blockOf(row, block).size();
            for (size_t channel = 0; channel < 4; ++channel)
                pixel |= uint32_t((sums[block][channel] + count / 2) / count) << 8 * channel;
            sums[block] = {};
        }
    }

    size_t times, height, rows = 0;
    std::vector<std::array<uint64_t, 4>> sums;
};
} // namespace

Picture Picture::shrunk(int times) const {
    Shrinker shrinker(width, height, times);
    for (size_t y = 0; y < size_t(height); ++y) shrinker.add({&pixels[y * size_t(width)], size_t(width)});
    // A member isn't moved by itself on return, so without the move all pixels would be copied.
    return std::move(shrinker.result);
}

Picture Picture::enlarged(int newWidth, int newHeight) const {
    Picture large(newWidth, newHeight);
    // Takes the nearest pixel up and left without blending: from 2 to 5 columns the sources are 0,
    // 0, 0, 1, 1. The division by the new height comes before the multiplication by `width`,
    // because it has to yield a whole row.
    for (int64_t y = 0; y < newHeight; ++y)
        for (int64_t x = 0; x < newWidth; ++x)
            large.pixels[size_t(y * newWidth + x)] =
                pixels[size_t(y * height / newHeight * width + x * width / newWidth)];
    return large;
}

Picture Picture::load(const std::string& path, int times) {
    const auto file = files::read(path);
    if (!file) throw std::runtime_error(fmt::format("Picture \"{}\" can't be read", path));
    try {
        return decode({reinterpret_cast<const uint8_t*>(file->data()), file->size()}, times);
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("Picture \"{}\" can't be shown: {}", path, error.what()));
    }
}

namespace {
// libpng leaves its functions by a jump when a file is broken, so nothing with a destructor is made below `decode`.
class PngReader {
public:
    explicit PngReader(std::span<const uint8_t> file)
        : rest(file) {}
    ~PngReader() { png_destroy_read_struct(&png, &info, nullptr); }

    // When it is false, `problem` says why. With a shrinker the picture is the row that leads there.
    bool decode(Picture& picture, Shrinker* shrinker) {
        // Errors reach `fail` with this reader as their pointer, and warnings are swallowed.
        png = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, fail, [](png_structp, const char*) {});
        // Every later error of libpng comes back to this place with a value other than 0 and ends
        // in false. The destructor then frees what was made so far.
        if (!png || setjmp(png_jmpbuf(png))) return false;
        info = png_create_info_struct(png);
        png_set_read_fn(png, this, read);
        png_read_info(png, info);
        // This and the next two steps bring palettes, greys and pictures without alpha to four
        // channels, so that a row fills exactly one uint32_t per pixel.
        png_set_expand(png);
        png_set_gray_to_rgb(png);
        png_set_add_alpha(png, 0xFFFF, PNG_FILLER_AFTER);
        if (png_get_bit_depth(png, info) == 16) {
            // Runs after the other conversions on 16-bit samples. The line below tells libpng what
            // comes out, 8 bits in 4 channels, and must precede the update of the info.
            png_set_read_user_transform_fn(png, scaleDown);
            png_set_user_transform_info(png, nullptr, 8, 4);
        }
        const int passes = png_set_interlace_handling(png);
        png_read_update_info(png, info);
        const size_t height = png_get_image_height(png, info);
        for (int pass = 1; pass <= passes; ++pass)
            for (size_t y = 0; y < height; ++y) {
                const size_t width = size_t(picture.width);
                // With a shrinker the same single row is filled again and again. That works only
                // without interlacing, where no later pass needs what an earlier one has left.
                const std::span row(&picture.pixels[shrinker ? 0 : y * width], width);
                png_read_row(png, reinterpret_cast<png_bytep>(row.data()), nullptr);
                // Before the last pass a row still has gaps, and libpng adds to what stands in it,
                // so the pixels must stay unmultiplied until then.
                if (pass < passes) continue;
                for (uint32_t& pixel : row) pixel = premultiplied(pixel);
                if (shrinker) shrinker->add(row);
            }
        return true;
    }

    // Holds if libpng can't even make its structure and so gives no message.
    std::string problem = "not enough memory";

private:
    [[noreturn]] static void fail(png_structp png, const char* message) {
        static_cast<PngReader*>(png_get_error_ptr(png))->problem = message;
        png_longjmp(png, 1);
    }
    static void read(png_structp png, png_bytep target, size_t size) {
        auto& rest = static_cast<PngReader*>(png_get_io_ptr(png))->rest;
        if (size > rest.size()) png_error(png, "it breaks off");
        std::copy_n(rest.begin(), size, target);
        rest = rest.subspan(size);
    }

    // Half a grey lies between two 16-bit numbers, and files have either: both become the darker one of 8 bits.
    static void scaleDown(png_structp, png_row_infop row, png_bytep samples) {
        // Half a grey is 32767 or 32768, and (32768 + 127) / 257 is still 127. Writing into the
        // same buffer works because sample i is stored no further on than the bytes it was read
        // from.
        for (size_t i = 0; i < row->rowbytes / 2; ++i)
            samples[i] = png_byte(((samples[2 * i] << 8 | samples[2 * i + 1]) + 127) / 257);
    }

    std::span<const uint8_t> rest;
    png_structp png = nullptr;
    png_infop info = nullptr;
};
} // namespace

static Picture decodePng(std::span<const uint8_t> file, Size size) {
    Picture picture(int(size.width), int(size.height));
    PngReader reader(file);
    if (!reader.decode(picture, nullptr)) throw std::runtime_error(reader.problem);
    return picture;
}

// Never holds all of it.
static Picture decodeShrunkPng(std::span<const uint8_t> file, Size size, int times) {
    Shrinker shrinker(int(size.width), int(size.height), times);
    // One row is enough as the target: the reader passes it to the shrinker before it fills it
    // again.
    Picture row(int(size.width), 1);
    PngReader reader(file);
    if (!reader.decode(row, &shrinker)) throw std::runtime_error(reader.problem);
    return std::move(shrinker.result);
}

static Picture decodeJpeg(std::span<const uint8_t> file) {
    // The 1 lets SDL_image close the stream, also when decoding fails.
    const Surface decoded(IMG_LoadTyped_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, "JPG"),
                          SDL_FreeSurface);
    if (!decoded) throw std::runtime_error(IMG_GetError());
    // RGBA32 means the order of the bytes in memory, which puts red lowest here, as the
    // multiplication and the rest of the pixels expect.
    const Surface converted(SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!converted) throw std::runtime_error(SDL_GetError());
    return premultiplied(*converted);
}

Picture Picture::decode(std::span<const uint8_t> file, int times) {
    const bool png = isPng(file);
    const Size size = png                                                     ? pngSize(file)
                      : file.size() > 2 && file[0] == 0xFF && file[1] == 0xD8 ? jpegSize(file)
                                                                              : Size{};
    checkSize(size);
    // Counts the bytes after shrinking: 1000 x 1000 pixels with `times` 2 add 1000000 and not
    // 4000000.
    Machine::loaded += int64_t(size.width * size.height * sizeof(uint32_t)) / times / times;
    const auto whole = [&] { return png ? decodePng(file, size) : decodeJpeg(file); };
    if (times == 1) return whole();
    // Byte 28 of a PNG is its interlace method, 0 for rows in plain order. Only those can be
    // shrunk while they are read.
    const bool inPasses = !png || (file.size() > 28 && file[28] != 0);
    if (!inPasses) return decodeShrunkPng(file, size, times);
    static std::mutex oneAtATime; // each may take hundreds of megabytes for a moment
    const std::lock_guard lock(oneAtATime);
    return whole().shrunk(times);
}

void Picture::savePng(const std::string& path) const {
    // The surface made below uses this memory without copying it, so the vector has to live until
    // the file is written.
    std::vector<uint32_t> colors(pixels.size());
    std::transform(pixels.begin(), pixels.end(), colors.begin(), straight);
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormatFrom(colors.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    if (!surface || IMG_SavePNG(surface.get(), path.c_str()) != 0)
        throw std::runtime_error(fmt::format("Picture \"{}\" can't be written: {}", path, SDL_GetError()));
}

uint32_t Picture::color(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return 0;
    return colorOf(pixels[size_t(y) * width + x]);
}

// The swap comes first, as the pixel's order has red lowest: the opaque color 0xFFFF8000 becomes
// 0xFF0080FF. colorOf goes the same way back.
uint32_t Picture::pixelOf(uint32_t color) { return premultiplied(swapRedAndBlue(color)); }

uint32_t Picture::colorOf(uint32_t pixel) { return swapRedAndBlue(straight(pixel)); }

void Picture::fill(int x, int y, int width, int height, uint32_t pixel) {
    // Added in 64 bits, so a huge width can't overflow. With x = -5 and width 10, columns 0 to 4
    // are filled.
    const int64_t right = std::min<int64_t>(this->width, int64_t{x} + width);
    const int64_t bottom = std::min<int64_t>(this->height, int64_t{y} + height);
    const int64_t left = std::max(x, 0);
    // An area wholly beside the picture leaves `left` at or beyond `right`, and the condition
    // keeps a negative count from fill_n.
    for (int64_t row = std::max(y, 0); row < bottom && left < right; row++)
        std::fill_n(&pixels[row * this->width + left], right - left, pixel);
}

} // namespace platform
