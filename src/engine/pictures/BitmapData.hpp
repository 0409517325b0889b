#pragma once

#include "engine/values/FlxPoint.hpp"
#include "platform/ComingPicture.hpp"
#include "platform/DrawList.hpp"

#include <optional>

class BitmapData;

// A picture that lies in graphics memory only.
class RectangleTexture : public Object {
public:
    void construct(int width = 0, int height = 0);
    void uploadFromBitmapData(const Ref<BitmapData>& bitmap);

    int width = 0, height = 0;
    std::shared_ptr<platform::Texture> texture;
};

// The graphics card, as scripts ask for it.
class Context3D : public Object {
public:
    Ref<RectangleTexture> createRectangleTexture(int width, int height, const std::string& format = "bgra",
                                                 bool renderToTexture = false);
};

// A picture that can be drawn and drawn on. Its pixels lie in graphics memory, or in memory before they are shown and
// when somebody asks for them. One of a single colour has none at all, however large it is, until somebody draws on it.
class BitmapData : public Object {
public:
    void construct(int width = 0, int height = 0, int color = 0);
    static Ref<BitmapData> fromPicture(platform::Picture picture);
    // Null and a line in the log when it can't be read. The pixels come later; who needs them waits. They are coarser
    // where the file has more than `mostPixels`, and where the pictures of all files would take too much memory.
    static Ref<BitmapData> fromFile(const std::string& path) { return fromFile(path, platform::Picture::mostPixels); }
    static Ref<BitmapData> fromFile(const std::string& path, int64_t mostPixels);
    ~BitmapData() override { uncount(); }
    // Takes a little time to bring what has come from files to the graphics card, before it is drawn.
    static void upload();
    static Ref<BitmapData> fromTexture(const Ref<RectangleTexture>& texture);

    int getPixel32(int x, int y);
    void fillRect(const Ref<FlxRect>& rect, int color);
    Ref<BitmapData> clone();
    void dispose();
    void disposeImage();
    void destroy() override { dispose(); }
    // Something as long as nobody has freed the pixels in memory. Writing null does so.
    Value get_image() const;
    void set_image(const Value& value);

    const platform::Picture& pixels(); // to read
    platform::Picture& edit();         // to draw on; an error when it is too large for that
    // To be drawn: the texture, and the colour of one that has none.
    const std::shared_ptr<platform::Texture>& texture();
    const std::optional<int>& plainColor() const { return plain; }

    Watched<int, BitmapData> width{0}, height{0};

private:
    void receive(); // what comes from a file
    void uncount();
    static bool uploadNext(); // false when none is there yet

    std::optional<int> plain;
    platform::ComingPicture coming;
    platform::Picture picture; // from a file it may have fewer pixels than it is wide and high
    int64_t fromFiles = 0;     // pixels that count against the limit of all
    bool edited = false;       // then it stays in memory
    bool freed = false;
    std::shared_ptr<platform::Texture> uploaded;
};
