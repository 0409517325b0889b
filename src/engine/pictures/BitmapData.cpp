/*
 * Holds a picture in whichever form is cheapest: one colour, a file still being read, pixels in
 * memory or a texture. pixels() and texture() turn one form into another when somebody asks, and
 * edit() makes the pixels the only valid form. Pictures from files also wait in a shared queue,
 * which upload() works through in small portions, and count against a shared limit until they are
 * disposed of or destroyed.
 */
#include "engine/pictures/BitmapData.hpp"

#include "core/Files.hpp"
#include "core/Trace.hpp"
#include "platform/Gpu.hpp"

#include <cmath>
#include <deque>
#include <fmt/format.h>

using platform::Picture;
using platform::Texture;

void BitmapData::construct(int newWidth, int newHeight, int color) {
    width = std::max(newWidth, 0);
    height = std::max(newHeight, 0);
    plain = color;
}

Ref<BitmapData> BitmapData::fromPicture(Picture picture) {
    const auto bitmap = make<BitmapData>(picture.width, picture.height);
    // construct() has set a colour, which would win over the pixels.
    bitmap->plain.reset();
    bitmap->picture = std::move(picture);
    return bitmap;
}

namespace {
// Weak, so that waiting here keeps no picture alive.
std::deque<Weak<BitmapData>> toUpload;

constexpr int64_t mostOfAll = int64_t{1} << 30; // 4 GB
int64_t ofAll = 0;
} // namespace

Ref<BitmapData> BitmapData::fromFile(const std::string& path, int64_t mostPixels) {
    upload();
    const auto file = files::findInside(path);
    if (!file) {
        trace("There is no picture " + path);
        return nullptr;
    }
    try {
        // With nothing loaded a file may have 268,435,456 pixels, a quarter of the limit, unless
        // `mostPixels` is less. Once half the limit is taken, it is half as many.
        const int64_t share = (mostOfAll - ofAll) / 4; // so there is always something left for the next one
        platform::ComingPicture coming(*file, std::clamp<int64_t>(share, 1, mostPixels));
        const auto bitmap = make<BitmapData>(coming.width, coming.height);
        bitmap->plain.reset();
        // Counts the pixels that really come: 4000 x 2000 with `times` 2 are 2,000,000. The bitmap
        // remembers its number so that uncount() gives back just as much.
        ofAll += bitmap->fromFiles = int64_t{coming.width} * coming.height / coming.times / coming.times;
        bitmap->coming = std::move(coming);
        toUpload.push_back(bitmap);
        return bitmap;
    } catch (const std::runtime_error& error) {
        trace(error.what());
        return nullptr;
    }
}

// Takes the first in the queue that needs no waiting, or whose bitmap is gone. One that is still
// being read is passed over, so it doesn't hold up those behind it.
bool BitmapData::uploadNext() {
    const auto next = std::ranges::find_if(toUpload, [](const Weak<BitmapData>& waiting) {
        const auto bitmap = waiting.get();
        return !bitmap || !bitmap->coming.expected() || bitmap->coming.ready();
    });
    if (next == toUpload.end()) return false;
    const auto bitmap = next->get();
    toUpload.erase(next);
    if (bitmap) bitmap->texture();
    return true;
}

void BitmapData::upload() {
    using Clock = std::chrono::steady_clock;
    constexpr auto longest = std::chrono::milliseconds(4);
    // The clock is looked at between pictures only, so a large one can take longer than that.
    for (const auto start = Clock::now(); Clock::now() - start < longest && uploadNext();) {}
}

void BitmapData::receive() {
    if (!coming.expected()) return;
    try {
        picture = coming.take();
    } catch (const std::runtime_error& error) { trace(error.what()); }
}

Ref<BitmapData> BitmapData::fromTexture(const Ref<RectangleTexture>& texture) {
    const auto bitmap = make<BitmapData>(texture->width, texture->height);
    bitmap->plain.reset();
    bitmap->uploaded = texture->texture;
    // There are no pixels in memory, so get_image() gives null. pixels() can still read them back
    // from the texture.
    bitmap->freed = true;
    return bitmap;
}

int BitmapData::getPixel32(int x, int y) {
    if (x < 0 || y < 0 || x >= width || y >= height) return 0;
    // One colour needs no pixels. Otherwise this may wait for the file or read back the texture.
    return plain ? *plain : int(pixels().color(x, y));
}

void BitmapData::fillRect(const Ref<FlxRect>& rect, int color) {
    // Limited before the conversion, since a double beyond the range of int can't be converted.
    // With 0.0 as the first argument of max, NaN becomes 0.
    const auto within = [](double place, int size) { return int(std::min(std::max(0.0, place), double(size))); };
    // Rounded outwards: x 1.5 and width 2 fill the columns 1 to 3.
    const int left = within(std::floor(rect->x), width), right = within(std::ceil(rect->x + rect->width), width);
    const int top = within(std::floor(rect->y), height), bottom = within(std::ceil(rect->y + rect->height), height);
    // Filled as a whole, the picture becomes a single colour again and gives up its pixels, its
    // texture and its share of the limit.
    if (left == 0 && top == 0 && right == width && bottom == height) {
        dispose();
        return construct(width, height, color);
    }
    edit().fill(left, top, right - left, bottom - top, Picture::pixelOf(uint32_t(color)));
}

Ref<BitmapData> BitmapData::clone() { return plain ? make<BitmapData>(width, height, *plain) : fromPicture(pixels()); }

void BitmapData::dispose() {
    coming = {};
    picture = {};
    uploaded.reset();
    plain.reset();
    uncount();
}

// The number is set to 0, so dispose() and the destructor can both call this.
void BitmapData::uncount() { ofAll -= std::exchange(fromFiles, 0); }

void BitmapData::disposeImage() {
    freed = true;
    // Without a texture these are the only pixels. They stay until texture() has uploaded them.
    if (uploaded) picture = {};
}

// The bitmap stands for its own image; scripts only need to tell it from null.
Value BitmapData::get_image() const {
    return freed || plain ? Value() : Value(Ref<BitmapData>(const_cast<BitmapData*>(this)));
}

void BitmapData::set_image(const Value& value) {
    if (value.isNull()) disposeImage();
}

// The order matters: first what comes from the file, then the texture, and the colour last. The
// result is empty when there is no source or the colour's area is too large.
const Picture& BitmapData::pixels() {
    receive();
    if (picture.pixels.empty() && uploaded) picture = uploaded->read();
    // A file read more coarsely is brought to its full size here, so that coordinates fit.
    if (!picture.pixels.empty() && (picture.width != width || picture.height != height))
        picture = picture.enlarged(width, height);
    if (!picture.pixels.empty()) return picture;
    if (plain && std::max<int>(width, height) <= Picture::largestSide && width * height <= Picture::mostPixels)
        picture = Picture(width, height, Picture::pixelOf(uint32_t(*plain)));
    return picture;
}

Picture& BitmapData::edit() {
    // Fetched before the colour and the texture are dropped, as they may be the only source. Both
    // would be out of date after drawing; texture() makes a new one.
    pixels();
    if (picture.pixels.empty() && width > 0 && height > 0)
        throw Error(fmt::format("A picture of {} x {} pixels can't be drawn on", *width, *height));
    plain.reset();
    uploaded.reset();
    edited = true;
    freed = false;
    return picture;
}

const std::shared_ptr<Texture>& BitmapData::texture() {
    if (uploaded || plain || !platform::Gpu::current()) return uploaded;
    // Uses the wait to upload others that are ready. It ends when this one is ready or no other
    // is, and receive() waits for the rest.
    while (coming.expected() && !coming.ready() && uploadNext()) {} // the others needn't wait for this one
    receive();
    if (picture.pixels.empty()) return uploaded;
    try {
        uploaded = std::make_shared<Texture>(picture, width, height);
        // Pixels that were drawn on stay for the next change, unless disposeImage() has given them
        // up.
        if (!edited || freed) picture = {};
    } catch (const std::runtime_error& error) {
        trace(error.what());
        dispose(); // once is enough
    }
    return uploaded;
}

void RectangleTexture::construct(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
}

void RectangleTexture::uploadFromBitmapData(const Ref<BitmapData>& bitmap) {
    // The texture is shared. When the bitmap is drawn on later, it only lets go of its own
    // pointer, so this one keeps the old picture. A single colour has no texture, so one is made
    // from its pixels.
    if (!bitmap->plainColor()) texture = bitmap->texture();
    else texture = std::make_shared<Texture>(bitmap->pixels());
}

Ref<RectangleTexture> Context3D::createRectangleTexture(int width, int height, const std::string&, bool) {
    return make<RectangleTexture>(width, height);
}

CLASS(BitmapData, "openfl.display.BitmapData", Object) {
    MEMBERS(width, height, image, getPixel32, fillRect, clone, dispose, disposeImage);
    // Without the alpha: 0xFF123456 becomes 0x123456.
    METHOD(getPixel, [](BitmapData& self, int x, int y) { return self.getPixel32(x, y) & 0xFFFFFF; });
    METHOD(setPixel32,
           [](BitmapData& self, int x, int y, int color) { self.fillRect(make<FlxRect>(x, y, 1, 1), color); });
    STATICS(fromFile, fromTexture);
}
CLASS(RectangleTexture, "RectangleTexture", Object) { MEMBERS(uploadFromBitmapData); }
CLASS(Context3D, "Context3D", Object) { MEMBERS(createRectangleTexture); }
