/*
 * Reads three kinds of atlas descriptions into frames: XML, lines of text and JSON. The public
 * functions go through cutAtlas(), which finds the text, has the matching reader fill a new atlas
 * and lets the graphic remember it. Each reader brings its format to the same terms for
 * addFrame(), the part as it lies in the bitmap, and the XML and JSON readers then set the margins
 * with trim(). Errors end up in the log, and the caller gets the atlas with the frames read so
 * far.
 */
#include "engine/pictures/FlxAtlasFrames.hpp"

#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/window/Assets.hpp"

#include <cmath>
#include <cstdlib>
#include <map>

using platform::Rect;

namespace {
constexpr double longest = 1 << 24; // pixels. A side beyond that is a mistake, and overflows once it is scaled

using Attributes = std::map<std::string, std::string, std::less<>>;

// What isn't the id of a file is the text itself, or an id in vain: one line without the signs of a description.
std::string textOf(const std::string& description) {
    // An asset goes first. The error thrown below is caught in cutAtlas().
    if (const auto text = Assets::read(description)) return *text;
    if (description.find_first_of("<\"\n") != std::string::npos || description.find(" = ") != std::string::npos)
        return description;
    throw Error("it can't be read");
}

Ref<FlxAtlasFrames> cutAtlas(const Ref<FlxGraphic>& graphic, const std::string& description,
                             const std::function<void(FlxAtlasFrames&, const std::string& text)>& read) {
    // A missing graphic is the only case that gives null. A broken description gives an atlas,
    // which may be empty.
    if (!graphic) return nullptr;
    // The description is the key, so a useless one is remembered as well and logged once for each
    // graphic, not at each call.
    const auto frames = graphic->cutOnce(description, [&]() -> Ref<FlxFramesCollection> {
        const auto atlas = make<FlxAtlasFrames>(graphic);
        try {
            read(*atlas, textOf(description));
            if (atlas->frames->empty()) throw Error("it holds no frames");
        } catch (const Error& error) {
            // Only the first line and at most 100 characters of it, as the description may be a
            // whole text.
            const std::string start = description.substr(0, std::min<size_t>(description.find('\n'), 100));
            trace("The description \"" + start + "\" is of no use: " + error.message);
        }
        return atlas;
    });
    return frames.as<FlxAtlasFrames>();
}

// From behind the tag's name; `at` ends up behind the tag.
Attributes attributesAt(const std::string& text, size_t& at) {
    Attributes attributes;
    // Stops at the end of the tag or of the text. `at` may become npos, which the search for the
    // next tag takes as the end.
    while ((at = text.find_first_not_of(" \t\r\n", at)) < text.size() && text[at] != '>' && text[at] != '/') {
        const size_t nameEnd = text.find_first_of("= \t\r\n>", at);
        const size_t quote = text.find_first_of("\"'>", at);
        // No quoted value follows before the tag ends, so what was read until now is all there is.
        if (quote >= text.size() || text[quote] == '>') return at = quote, attributes;
        // Without a closing quote the value runs to the end of the text.
        const size_t end = std::min(text.find(text[quote], quote + 1), text.size());
        attributes[text.substr(at, nameEnd - at)] = withoutEntities(text.substr(quote + 1, end - quote - 1));
        at = end + 1;
    }
    return attributes;
}

// Falls back when the attribute is missing, infinite or not a number. Text without any digits
// counts as 0.
double number(const Attributes& attributes, std::string_view name, double otherwise = 0) {
    const auto found = attributes.find(name);
    const double value = found == attributes.end() ? otherwise : std::strtod(found->second.c_str(), nullptr);
    return std::isfinite(value) ? value : otherwise;
}

// Sets where the part lies in the untrimmed frame and how large that frame is. The size is limited
// before it becomes an int.
void trim(FlxFrame& frame, double left, double top, double width, double height) {
    frame.left = left;
    frame.top = top;
    frame.width = toInt(std::clamp(width, 0.0, longest));
    frame.height = toInt(std::clamp(height, 0.0, longest));
}

// What isn't a record gives an empty rectangle, which callers take as not given.
Rect rectOf(const Value& value) {
    const auto side = [&](const char* name) { return float(value.get(name).to<double>()); };
    return value.kind() == Kind::Record ? Rect{side("x"), side("y"), side("w"), side("h")} : Rect{};
}
} // namespace

Ref<FlxFrame> FlxAtlasFrames::addFrame(const std::string& name, const Rect& source, bool turned) {
    const float width = std::min(source.width, float(longest)), height = std::min(source.height, float(longest));
    const auto frame = FlxFramesCollection::addFrame(name, {source.x, source.y, width, height});
    frame->turned = turned;
    // The base class has taken the size as it lies. A part of 30 x 50 that lies turned is 50 x 30
    // when upright. This has to come before trim(), which works with the upright size.
    if (turned) std::swap(frame->width, frame->height);
    return frame;
}

Ref<FlxAtlasFrames> FlxAtlasFrames::fromSparrow(const Ref<FlxGraphic>& graphic, const std::string& description) {
    return cutAtlas(graphic, description, [](auto& atlas, const auto& text) { atlas.readSparrow(text); });
}

// Looks only for SubTexture tags and skips everything else, so the rest of the XML needn't be well
// formed.
void FlxAtlasFrames::readSparrow(const std::string& text) {
    for (size_t at = 0; (at = text.find('<', at)) < text.size();) {
        static const std::string comment = "<!--", tag = "<SubTexture";
        // Tags inside a comment don't count. A comment that isn't closed ends the reading.
        if (text.compare(at, comment.size(), comment) == 0) at = text.find("-->", at);
        else if (text.compare(at, tag.size(), tag) != 0) ++at;
        else {
            // `at` is moved behind the tag's name and then, by the call, behind its attributes, so
            // the loop doesn't meet the same tag again.
            const Attributes given = attributesAt(text, at += tag.size());
            const Rect source{float(number(given, "x")), float(number(given, "y")), float(number(given, "width")),
                              float(number(given, "height"))};
            if (!given.contains("name") || source.width <= 0 || source.height <= 0) continue;
            const auto turned = given.find("rotated");
            const auto frame = addFrame(given.at("name"), source, turned != given.end() && turned->second == "true");
            // frameX and frameY are the frame's corner as seen from the part, hence the sign: -5
            // means that the part begins 5 pixels inside. A missing size falls back to that of the
            // upright part.
            if (given.contains("frameX"))
                trim(*frame, -number(given, "frameX"), -number(given, "frameY"),
                     number(given, "frameWidth", frame->width), number(given, "frameHeight", frame->height));
        }
    }
}

Ref<FlxAtlasFrames> FlxAtlasFrames::fromSpriteSheetPacker(const Ref<FlxGraphic>& graphic,
                                                          const std::string& description) {
    return cutAtlas(graphic, description, [](auto& atlas, const auto& text) { atlas.readPacker(text); });
}

// Lines of "name = x y width height".
void FlxAtlasFrames::readPacker(const std::string& text) {
    for (const std::string& line : linesOf(text)) {
        // The last sign counts, so a name may hold one itself: "a=b = 0 0 10 20" is the frame
        // "a=b".
        const size_t equals = line.rfind('=');
        Rect source;
        // Lines without four numbers, such as empty ones, are skipped.
        if (equals == std::string::npos || std::sscanf(line.c_str() + equals + 1, "%f %f %f %f", &source.x, &source.y,
                                                       &source.width, &source.height) != 4)
            continue;
        if (source.width > 0 && source.height > 0) addFrame(std::string(::trim(line.substr(0, equals))), source, false);
    }
}

Ref<FlxAtlasFrames> FlxAtlasFrames::fromTexturePackerJson(const Ref<FlxGraphic>& graphic,
                                                          const std::string& description, bool useFrameDuration) {
    return cutAtlas(graphic, description,
                    [=](auto& atlas, const auto& text) { atlas.readJson(text, useFrameDuration); });
}

void FlxAtlasFrames::readJson(const std::string& text, bool useFrameDuration) {
    // The frames are either a list, whose entries carry a "filename", or a record with the names
    // as keys. With anything else the atlas stays empty, and cutAtlas() logs that.
    const Value root = json::parseLenient(text), frames = root.kind() == Kind::Record ? root.get("frames") : Value();
    for (const Value& entry : frames.or_(List<Value>()))
        if (entry.kind() == Kind::Record)
            addJsonFrame(entry.get("filename").to<std::string>(), entry, useFrameDuration);
    if (frames.kind() == Kind::Record)
        for (const auto& entry : frames.to<Ref<Record>>()->entries.all())
            if (entry.value.kind() == Kind::Record) addJsonFrame(entry.key.toString(), entry.value, useFrameDuration);
}

void FlxAtlasFrames::addJsonFrame(const std::string& name, const Value& entry, bool useFrameDuration) {
    Rect source = rectOf(entry.get("frame"));
    const bool turned = entry.get("rotated").to<bool>();
    // Here the size is given upright, but addFrame() wants it as it lies: 50 x 30 becomes 30 x 50,
    // and the frame is 50 x 30 again.
    if (turned) std::swap(source.width, source.height);
    if (source.width <= 0 || source.height <= 0) return;
    const auto frame = addFrame(name, source, turned);
    const Rect place = rectOf(entry.get("spriteSourceSize")), whole = rectOf(entry.get("sourceSize"));
    // Without a usable whole size the frame stays as large as its part.
    if (entry.get("trimmed").to<bool>() && whole.width > 0) trim(*frame, place.x, place.y, whole.width, whole.height);
    // From milliseconds: 100 becomes 0.1. Negative ones become 0, which leaves the time to the
    // animation's frame rate.
    if (useFrameDuration) frame->duration = std::max(0.0, entry.get("duration").to<double>() / 1000);
}

CLASS(FlxAtlasFrames, "flixel.graphics.frames.FlxAtlasFrames", FlxFramesCollection) {
    STATICS(fromSparrow, fromSpriteSheetPacker, fromTexturePackerJson);
}
