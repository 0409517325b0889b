/*
 * A set of static helpers for numbers, text, colours, pictures and the system's browser and
 * folders. They keep no state between calls and mostly stand alone, but coolTextFile passes its
 * text on to listFromString. Bad input tends to end in a fallback, such as white, black, an empty
 * list or no border, rather than an error; numberArray is the exception and throws when the list
 * would be too long.
 */
#include "backend/CoolUtil.hpp"

#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxSprite.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxSave.hpp"
#include "engine/window/Application.hpp"
#include "engine/window/Assets.hpp"
#include "engine/window/Sprite.hpp"
#include "platform/Machine.hpp"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <unordered_map>

namespace backend {

// Here snap is the number of steps in one unit, not their size: 1.3 with a snap of 4 becomes
// floor(5.7) / 4 = 1.25.
double CoolUtil::quantize(double value, double snap) { return std::floor(value * snap + 0.5) / snap; }

std::string CoolUtil::capitalize(const std::string& text) {
    // In UTF-8 the first letter may take several bytes, and cutting between them would break it.
    size_t first = text.empty() ? 0 : 1;
    while (first < text.size() && (text[first] & 0xC0) == 0x80) ++first; // the rest of its bytes
    return toUpper(text.substr(0, first)) + toLower(text.substr(first));
}

int CoolUtil::colorFromString(const std::string& text) {
    std::string clean = text;
    std::erase_if(clean, [](char c) { return c == '\t' || c == '\n' || c == '\r'; });
    clean = trim(clean);
    // Keeps the last six digits, so 0xFF112233 becomes 112233 and its alpha is dropped.
    if (clean.starts_with("0x") && clean.size() >= 6) clean = clean.substr(clean.size() - 6);
    auto color = FlxColor::fromString(clean);
    if (!color) color = FlxColor::fromString("#" + clean);
    // Text that is no colour either way gives opaque white.
    return color ? *color : int(0xFFFFFFFF);
}

List<std::string> CoolUtil::coolTextFile(const std::string& path) {
    const auto content = Assets::read(path);
    // A file that can't be read gives the same as an empty list, so callers can't tell the two
    // apart.
    return content ? listFromString(*content) : List<std::string>();
}

List<std::string> CoolUtil::listFromString(const std::string& text) {
    List<std::string> list;
    for (const auto& line : linesOf(text)) list.push(line);
    return list;
}

double CoolUtil::floorDecimal(double value, int decimals) {
    // Negative decimals count as 0.
    const double factor = std::pow(10, std::max(decimals, 0));
    double shifted = std::floor(value * factor);
    // With very many decimals the product is no longer finite; the value then has nothing to cut
    // off.
    if (!std::isfinite(shifted)) return value;
    if ((shifted + 1) / factor <= value) ++shifted; // .29 * 100 is a little less than 29
    return shifted / factor;
}

List<int> CoolUtil::numberArray(int max, int min) {
    // Counted in 64 bits, because the difference of two ints may not fit an int. A max at or below
    // min gives an empty list.
    if (int64_t(max) - min > int64_t(ListData::most)) throw Error("A list can't be that long");
    List<int> numbers;
    for (int i = min; i < max; ++i) numbers.push(i);
    return numbers;
}

int CoolUtil::dominantColor(const Ref<FlxSprite>& sprite) {
    std::unordered_map<int, int> counts;
    std::vector<int> met; // in this order, so that a tie always ends the same way
    const auto picture = sprite->get_pixels();
    // Goes column by column. Without a picture the loop never starts and the answer is black.
    // Pixels of value 0 aren't counted.
    for (int x = 0; picture && x < sprite->frameWidth; ++x)
        for (int y = 0; y < sprite->frameHeight; ++y)
            if (const int color = picture->getPixel32(x, y); color && ++counts[color] == 1) met.push_back(color);
    const int black = int(0xFF000000), outline = int(0xFF2B1238); // of the game's own pictures
    int best = black, most = 0;
    // On a tie the colour met later wins, because of the >=.
    for (const int color : met)
        if (color != black && color != outline && counts[color] >= most) {
            best = color;
            most = counts[color];
        }
    return best;
}

// What has no scheme is an address of the web; nothing reaches the opener that it could take for an option.
void CoolUtil::browserLoad(const std::string& given) {
    const std::string site(trim(given)); // files from Windows leave a mark at the end of a line
    // The cast matters: isalpha and isalnum are undefined for negative chars, which bytes beyond
    // ASCII can be.
    const auto letter = [](char c) { return std::isalpha(uint8_t(c)) != 0; };
    const auto word = [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; };
    const size_t colon = size_t(std::ranges::find_if_not(site, word) - site.begin());
    // One letter before the colon isn't enough, so a drive such as C: doesn't pass for a scheme.
    const bool hasScheme = colon >= 2 && colon < site.size() && site[colon] == ':' && letter(site[0]);
    Lib::getURL(hasScheme ? site : "https://" + site);
}

void CoolUtil::openFolder(const std::string& folder, bool absolute) {
    // A relative folder is looked up from the working directory.
    std::string path = absolute ? folder : (std::filesystem::current_path() / folder).string();
    // Drops one slash at the end, but leaves the root folder whole.
    if (path.size() > 1 && path.ends_with('/')) path.pop_back();
    if (files::isFolder(path)) trace(platform::Machine::current().open(path)); // a file might be run
}

std::string CoolUtil::getSavePath() {
    // Needs a running application. ClientPrefs keeps the bindings under this path, so changing the
    // company or file name makes it look elsewhere.
    const auto& meta = Application::current->meta;
    return meta.get("company") + "/" + FlxSave::validate(meta.get("file"));
}

// The larger ratio wins, so the picture covers both sides: 1920 x 720 gives 1.5.
double CoolUtil::screenGrowth() { return std::max(FlxG::width / 1280.0, FlxG::height / 720.0); }

void CoolUtil::setTextBorderFromString(const Ref<FlxText>& text, const std::string& border) {
    static const std::unordered_map<std::string, FlxTextBorderStyle> styles = {
        {"outline", FlxTextBorderStyle::OUTLINE},
        {"outline_fast", FlxTextBorderStyle::OUTLINE_FAST},
        {"outlinefast", FlxTextBorderStyle::OUTLINE_FAST},
        {"shadow", FlxTextBorderStyle::SHADOW},
    };
    // Case and outer spaces don't matter, and unknown names mean no border.
    const auto style = styles.find(std::string(trim(toLower(border))));
    text->set_borderStyle(style == styles.end() ? FlxTextBorderStyle::NONE : style->second);
}

} // namespace backend

CLASS(backend::CoolUtil, "backend.CoolUtil") {
    STATICS(quantize, capitalize, coolTextFile, colorFromString, listFromString, floorDecimal, numberArray,
            dominantColor, browserLoad, openFolder, getSavePath, setTextBorderFromString);
}
