/*
 * Turns two JSON texts, a map of sprites cut from one picture and a set of symbols with layered
 * timelines, into a flat list of pieces for one frame. The texts may come in either order, as
 * reading each ends with link(), which ties element names to the sprites and symbols known so far.
 * flatten then walks from a symbol into those it holds, multiplying places and combining tints on
 * the way down, with one budget of elements for the whole walk. Symbols are referred to by index,
 * so reading a new animation makes earlier indexes meaningless.
 */
#include "engine/animation/TextureAtlas.hpp"

#include "core/Json.hpp"
#include "engine/pictures/FlxAtlasFrames.hpp"
#include "engine/values/FlxColor.hpp"

using platform::Affine;
using platform::Tint;

namespace {
// Depth alone wouldn't do: a symbol that holds itself twice doubles at each level, to over four
// billion at 32. The count ends such a walk early.
constexpr int deepest = 32, mostElements = 20'000; // a symbol may hold itself, even several times

// Every key has a long and a short spelling. Null when neither is there, or when the value can't have keys.
Value field(const Value& value, std::initializer_list<const char*> names) {
    // A key that is there but null counts as missing, so the next spelling is tried. Calls can be
    // nested unchecked, since a null value is no record and gives null again.
    if (value.kind() == Kind::Record)
        for (const char* name : names)
            if (const Value found = value.get(name); !found.isNull()) return found;
    return {};
}

double number(const Value& value, std::initializer_list<const char*> names, double otherwise = 0) {
    const Value found = field(value, names);
    const double known = found.isNull() ? otherwise : found.to<double>();
    // NaN and infinity become the fallback too. std::clamp would let a NaN through, and casting
    // that to int is undefined.
    return std::isfinite(known) ? known : otherwise;
}

std::string text(const Value& value, std::initializer_list<const char*> names) {
    return field(value, names).to<std::string>();
}

List<Value> list(const Value& value) { return value.or_(List<Value>()); }

// Tries one spelling after the other: six numbers, a record of cells, sixteen numbers, and last a
// bare position without turn or scale. A null element ends up there with x and y 0, which is the
// identity.
Affine matrixOf(const Value& element) {
    const List<Value> six = list(field(element, {"MX"}));
    if (six.size() >= 6) {
        const auto at = [&](size_t i) { return six[i].to<double>(); };
        return {at(0), at(1), at(2), at(3), at(4), at(5)};
    }
    const Value matrix = field(element, {"Matrix3D", "M3D"});
    if (matrix.kind() == Kind::Record)
        return {number(matrix, {"m00"}, 1), number(matrix, {"m01"}), number(matrix, {"m10"}),
                number(matrix, {"m11"}, 1), number(matrix, {"m30"}), number(matrix, {"m31"})};
    const List<Value> sixteen = list(matrix);
    const Value position = field(element, {"Position", "POS"}); // of older versions
    if (sixteen.size() < 16) return {1, 0, 0, 1, number(position, {"x"}), number(position, {"y"})};
    const auto at = [&](size_t i) { return sixteen[i].to<double>(); };
    // Of the 4 by 4 matrix these are the cells that matter in the plane, the same as m00, m01,
    // m10, m11, m30 and m31 above.
    return {at(0), at(1), at(4), at(5), at(12), at(13)};
}

// Mixes the picture with one fixed color and keeps its alpha: with share 0.25 and red 1, a red of
// 0.4 becomes 0.75 * 0.4 + 0.25 = 0.55.
Tint blended(float share, float red, float green, float blue) {
    const float kept = 1 - share;
    return {kept, kept, kept, 1, red * share, green * share, blue * share, 0};
}

Tint tintOf(const Value& element) {
    const Value effect = field(element, {"color", "C"});
    const std::string mode = text(effect, {"mode", "M"});
    const auto value = [&](std::initializer_list<const char*> names, double otherwise = 0) {
        return float(number(effect, names, otherwise));
    };
    if (mode == "CA" || mode == "Alpha") return {.alpha = value({"alphaMultiplier", "AM"}, 1)};
    if (mode == "CBRT" || mode == "Brightness") {
        const float brightness = std::clamp(value({"brightness", "BRT"}), -1.0f, 1.0f);
        // The sign picks white or black, the size how much of it: 0.4 mixes in 40 percent white,
        // -0.4 leaves 60 percent of the color over black.
        const float target = brightness > 0 ? 1 : 0;
        return blended(std::abs(brightness), target, target, target);
    }
    if (mode == "T" || mode == "Tint") {
        const auto color = platform::Tint::of(FlxColor::fromString(text(effect, {"tintColor", "TC"})).value_or(0));
        return blended(value({"tintMultiplier", "TM"}), color.red, color.green, color.blue);
    }
    if (mode != "AD" && mode != "Advanced") return {};
    // Multipliers are taken as they are, but offsets are written on a scale to 255 and kept on one
    // to 1, so 51 becomes 0.2.
    return {value({"redMultiplier", "RM"}, 1),  value({"greenMultiplier", "GM"}, 1),
            value({"blueMultiplier", "BM"}, 1), value({"alphaMultiplier", "AM"}, 1),
            value({"redOffset", "RO"}) / 255,   value({"greenOffset", "GO"}) / 255,
            value({"blueOffset", "BO"}) / 255,  value({"alphaOffset", "AO", "AlphaOffset"}) / 255};
}
} // namespace

void TextureAtlas::addSprites(const Ref<FlxGraphic>& graphic, const std::string& spritemap) {
    const Value root = json::parseLenient(spritemap);
    const double resolution = number(field(root, {"meta"}), {"resolution"}, 1);
    // At resolution 2 the map holds sprites twice as large as they are drawn, so they are scaled
    // by 0.5. Zero or less leaves the scale alone instead of dividing by it.
    if (resolution > 0) scale = 1 / resolution;
    const auto cut = make<FlxAtlasFrames>(graphic);
    for (const Value& entry : list(field(field(root, {"ATLAS"}), {"SPRITES"}))) {
        const Value sprite = field(entry, {"SPRITE"});
        const platform::Rect source{float(number(sprite, {"x"})), float(number(sprite, {"y"})),
                                    float(number(sprite, {"w"})), float(number(sprite, {"h"}))};
        const std::string name = text(sprite, {"name"});
        // A sprite without area gets no frame, so elements that name it draw nothing. A name that
        // comes again replaces the frame before it.
        if (source.width > 0 && source.height > 0)
            sprites[name] = cut->addFrame(name, source, field(sprite, {"rotated"}).to<bool>());
    }
    link();
}

void TextureAtlas::readAnimation(const std::string& text) {
    const Value root = json::parseLenient(text);
    const Value main = field(root, {"ANIMATION", "AN"});
    symbols.clear();
    for (const Value& symbol : list(field(field(root, {"SYMBOL_DICTIONARY", "SD"}), {"Symbols", "S"})))
        symbols.push_back(readSymbol(symbol));
    // The main timeline goes in after the library, so its index is the size before it is added: 3
    // when three symbols came first.
    mainSymbol = int(symbols.size());
    symbols.push_back(readSymbol(main));
    frameRate = number(field(root, {"metadata", "MD"}), {"framerate", "FRT"}, 24);
    const Value onStage = field(main, {"StageInstance", "STI"});
    stagePlace = matrixOf(field(onStage, {"SYMBOL_Instance", "SI"}));
    // An empty main timeline is only refused when there are no other symbols, since those can be
    // looked up and shown on their own.
    if (symbols.size() == 1 && symbols[0].length == 0) throw Error("The animation holds no frames");
    link();
}

TextureAtlas::Symbol TextureAtlas::readSymbol(const Value& symbolValue) const {
    Symbol symbol{.name = text(symbolValue, {"SYMBOL_name", "SN"}), .layers = {}};
    for (const Value& value : list(field(field(symbolValue, {"TIMELINE", "TL"}), {"LAYERS", "L"}))) {
        const std::string type = text(value, {"Layer_type", "LT"});
        // The reference holds because the next layer is only added once this one has all its
        // frames; growing the vector may move the layers.
        Layer& layer = symbol.layers.emplace_back(text(value, {"Layer_name", "LN"}), text(value, {"Clpb"}));
        layer.clips = type == "Clp" || type == "Clipper";
        for (const Value& frame : list(field(value, {"Frames", "FR"}))) {
            layer.frames.push_back(readKeyFrame(frame));
            // The length is where the last key of the longest layer ends: a key at 10 that lasts 5
            // makes it at least 15. Without keys it stays 0.
            symbol.length = std::max(symbol.length, layer.frames.back().index + layer.frames.back().duration);
        }
    }
    return symbol;
}

TextureAtlas::KeyFrame TextureAtlas::readKeyFrame(const Value& value) const {
    constexpr double mostFrames = 1'000'000;
    KeyFrame frame;
    // Clamped while still a double, since casting a number too large for int is undefined. With
    // both limits at a million, index + duration fits an int as well.
    frame.index = int(std::clamp(number(value, {"index", "I"}), 0.0, mostFrames));
    // At least 1, or the key would cover no frame at all.
    frame.duration = int(std::clamp(number(value, {"duration", "DU"}, 1), 1.0, mostFrames));
    frame.label = text(value, {"name", "N"});
    for (const Value& element : list(field(value, {"elements", "E"}))) frame.elements.push_back(readElement(element));
    return frame;
}

TextureAtlas::Element TextureAtlas::readElement(const Value& value) const {
    Element element;
    const Value symbol = field(value, {"SYMBOL_Instance", "SI"});
    const Value instance = symbol.isNull() ? field(value, {"ATLAS_SPRITE_instance", "ASI"}) : symbol;
    const Value bitmap = field(symbol, {"bitmap", "BM"}); // a sprite in the place of the symbol
    // With a bitmap in it, a symbol instance is treated as a sprite: the name then comes from the
    // bitmap and is looked up among the sprites.
    element.isSymbol = !symbol.isNull() && bitmap.isNull();
    element.name = text(bitmap.isNull() ? instance : bitmap, {"SYMBOL_name", "SN", "name", "N"});
    // The bitmap lies inside the instance, so its matrix stands on the right. Without a bitmap
    // that matrix is the identity and changes nothing.
    element.place = matrixOf(instance) * matrixOf(bitmap);
    element.tint = tintOf(instance);
    const std::string type = text(instance, {"symbolType", "ST"}), loop = text(instance, {"loop", "LP"});
    // An instance that names no type counts as a graphic. For the other types flatten ignores
    // firstFrame and stays at frame 0.
    element.plays = type == "" || type == "graphic" || type == "G";
    element.firstFrame = int(std::clamp(number(instance, {"firstFrame", "FF"}), 0.0, 1e6));
    if (loop == "playonce" || loop == "PO") element.loop = Loop::Once;
    if (loop == "singleframe" || loop == "SF") element.loop = Loop::Single;
    return element;
}

// Names become what they stand for, once both files are there.
void TextureAtlas::link() {
    // The keys are views into the symbols' own names, which is fine as long as `symbols` doesn't
    // change in here. emplace keeps the first of equal names, so a library symbol goes before a
    // main timeline of the same name.
    std::map<std::string_view, int> byName;
    for (int i = 0; const Symbol& symbol : symbols) byName.emplace(symbol.name, i++);
    for (Symbol& symbol : symbols)
        for (auto& layer : symbol.layers)
            for (KeyFrame& frame : layer.frames)
                for (Element& element : frame.elements) {
                    const auto found = byName.find(element.name);
                    // Set anew each time, as the indexes may have changed; flatten passes over -1.
                    if (element.isSymbol) element.symbol = found == byName.end() ? -1 : found->second;
                    else if (const auto sprite = sprites.find(element.name); sprite != sprites.end())
                        element.sprite = sprite->second;
                }
}

// An exact name wins even when a longer one stands before it: among "idle2" and "idle", "idle"
// gives 1 but "id" gives 0, the first that begins so.
int TextureAtlas::findSymbol(std::string_view name) const {
    int beginning = -1;
    for (int i = 0; i < int(symbols.size()); ++i) {
        if (nameOf(i) == name) return i;
        if (beginning < 0 && nameOf(i).starts_with(name)) beginning = i;
    }
    return beginning;
}

std::vector<int> TextureAtlas::framesOfLabel(std::string_view label) const {
    // Keys without a label hold an empty one, so an empty search would match the first of those.
    if (mainSymbol < 0 || label.empty()) return {};
    const Symbol& main = symbols[size_t(mainSymbol)];
    for (const Layer& layer : main.layers) {
        const auto start = std::ranges::find(layer.frames, label, &KeyFrame::label);
        if (start == layer.frames.end()) continue;
        // Only labels of the same layer end the stretch. With labels at 0 and 12 in a timeline of
        // 30 frames, the first gives 0 to 11 and the second 12 to 29.
        const auto next =
            std::find_if(start + 1, layer.frames.end(), [](const KeyFrame& frame) { return !frame.label.empty(); });
        std::vector<int> frames;
        for (int i = start->index; i < (next == layer.frames.end() ? main.length : next->index); ++i)
            frames.push_back(i);
        return frames;
    }
    return {};
}

// This is outer * (inner * color + innerOffset) + outerOffset multiplied out, so swapping the
// arguments changes the result: an outer factor of 0.5 also halves an inner offset of 0.4 to 0.2.
Tint TextureAtlas::combined(const Tint& outer, const Tint& inner) {
    return {inner.red * outer.red,
            inner.green * outer.green,
            inner.blue * outer.blue,
            inner.alpha * outer.alpha,
            inner.redOffset * outer.red + outer.redOffset,
            inner.greenOffset * outer.green + outer.greenOffset,
            inner.blueOffset * outer.blue + outer.blueOffset,
            inner.alphaOffset * outer.alpha + outer.alphaOffset};
}

std::vector<TextureAtlas::Piece> TextureAtlas::flatten(int symbol, int frame) const {
    std::vector<Piece> pieces;
    int left = mostElements;
    // The index isn't checked, so a -1 from findSymbol must be caught before this call.
    flatten(symbols[size_t(symbol)], frame, {}, 0, pieces, left);
    return pieces;
}

void TextureAtlas::flatten(const Symbol& symbol, int frame, const Piece& outer, int depth, std::vector<Piece>& pieces,
                           int& left) const {
    // Layers are stored from the top down, but the pieces are wanted from the lowest up.
    for (auto layer = symbol.layers.rbegin(); layer != symbol.layers.rend(); ++layer) {
        if (layer->clips) continue;
        // A mask name that fits no layer leaves the layer unclipped rather than hidden.
        const auto mask =
            layer->mask.empty() ? symbol.layers.end() : std::ranges::find(symbol.layers, layer->mask, &Layer::name);
        if (mask == symbol.layers.end()) {
            flatten(*layer, frame, outer, depth, pieces, left);
            continue;
        }
        // Each piece shows once through each piece of the mask.
        std::vector<Piece> masks, masked;
        // The mask's pieces go to a list of their own, so they clip without being drawn.
        flatten(*mask, frame, outer, depth, masks, left);
        flatten(*layer, frame, outer, depth, masked, left);
        for (const Piece& hole : masks)
            for (Piece& piece : masked) {
                // Pairs use up the budget too, since they multiply: 200 holes over 200 pieces
                // would already make 40,000.
                if (--left < 0) return;
                // The piece gets another mask for each hole; the copies already in the list keep
                // theirs.
                piece.mask = std::make_shared<const Piece>(hole);
                pieces.push_back(piece);
            }
    }
}

void TextureAtlas::flatten(const Layer& layer, int frame, const Piece& outer, int depth, std::vector<Piece>& pieces,
                           int& left) const {
    // The end is exclusive: a key at 4 that lasts 3 shows at 4, 5 and 6. In a gap between keys the
    // layer shows nothing.
    const auto shown = std::ranges::find_if(
        layer.frames, [=](const KeyFrame& key) { return frame >= key.index && frame < key.index + key.duration; });
    if (shown == layer.frames.end()) return;
    for (const Element& element : shown->elements) {
        if (--left < 0) return;
        const Piece piece{element.sprite, outer.place * element.place, combined(outer.tint, element.tint)};
        // The scale goes innermost and into the sprite's piece alone. In `piece` it would be
        // passed on to the symbols below and apply again at each level.
        if (element.sprite) pieces.push_back({piece.frame, piece.place * Affine{scale, 0, 0, scale, 0, 0}, piece.tint});
        if (element.symbol < 0 || depth == deepest) continue;
        const Symbol& inner = symbols[size_t(element.symbol)];
        // Also keeps the % below from dividing by zero.
        if (inner.length == 0) continue;
        const bool moves = element.plays && element.loop != Loop::Single;
        // Take a key at 10, firstFrame 3 and an inner length of 8. At frame 16 that makes 3 + 6 =
        // 9: looping shows 9 % 8 = 1, playing once stays at the last frame, 7, and a single frame
        // stays at 3.
        const int at = (element.plays ? element.firstFrame : 0) + (moves ? frame - shown->index : 0);
        flatten(inner, element.loop == Loop::Loop ? at % inner.length : std::min(at, inner.length - 1), piece,
                depth + 1, pieces, left);
    }
}
