/*
 * Lets scripts make texts, change and read them, and show or remove them by tag. setter and getter
 * turn a small function on a text into a callback that takes a tag: both look the text up by find,
 * which complains if there is none, and only then run the function. makeLuaText stores a text in
 * the song's modchartTexts without showing it; addLuaText and removeLuaText move it into and out
 * of the target instance. Those two pass over an unknown tag without a complaint.
 */
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using backend::CoolUtil;
using states::PlayState;
using TextRef = Ref<FlxText>;

namespace {
// Gives null after complaining, so each caller still has to test the result. callback serves the
// message alone, as in "setTextSize: Object score doesn't exist!"
TextRef find(const std::string& callback, const std::string& tag) {
    const TextRef text = LuaUtils::getTextObject(tag);
    if (!text) complain(callback + ": Object " + tag + " doesn't exist!");
    return text;
}

// Changes the text of that tag, or a text field of the song; true when there is one.
Function setter(const std::string& callback, const Function& change) {
    // Three values cover the longest change, setBorder; the shorter ones get the same call and
    // take what they need. Everything is captured by value, since the callback outlives this call.
    return [=](const std::string& tag, const Value& a, const Value& b, const Value& c) {
        const TextRef text = find(callback, tag);
        if (text) change(text, a, b, c);
        return bool(text);
    };
}

// otherwise is what the script gets when no text is found, such as -1 for getTextSize and 0 for
// getTextWidth.
Function getter(const std::string& callback, const Value& otherwise, const Function& read) {
    return [=](const std::string& tag) {
        const TextRef text = find(callback, tag);
        return text ? read(text) : otherwise;
    };
}

void makeLuaText(const std::string& name, const std::string& string, int width, double x, double y) {
    const Ref<PlayState> song = PlayState::instance;
    const std::string tag = replaceAll(name, ".", "");
    // The former text is reset while its entry can still lead to it; set below replaces that
    // entry.
    LuaUtils::resetTextTag(tag);
    const auto text = make<FlxText>(x, y, width, string, 16);
    text->setFormat(backend::Paths::font("vcr.ttf"), 16, FlxColor::WHITE, "center", FlxTextBorderStyle::OUTLINE,
                    FlxColor::BLACK);
    text->cameras = {song->camHUD};
    // Without arguments set() makes the factor 0, so the text stays in place when its camera
    // scrolls.
    text->scrollFactor->set();
    // setFormat was given the border's style and colour but not its thickness.
    text->set_borderSize(2);
    song->modchartTexts.set(tag, text);
}

void addLuaText(const std::string& tag) {
    if (const TextRef text = PlayState::instance->modchartTexts.get(tag))
        LuaUtils::getTargetInstance().call("add", {text});
}

void removeLuaText(const std::string& tag, Or<bool, true> destroy) {
    const auto texts = PlayState::instance->modchartTexts;
    const TextRef text = texts.get(tag);
    if (!text) return;
    if (destroy) text->kill();
    // The true cuts the text out of the list of members instead of leaving an empty slot.
    LuaUtils::getTargetInstance().call("remove", {text, true});
    // A text that is only hidden keeps its tag, which is how addLuaText finds it again.
    if (!destroy) return;
    // Comes after the removal, so that no destroyed text is left among the members.
    text->destroy();
    texts.remove(tag);
}

void setBorder(const TextRef& text, double size, const std::string& color, const Maybe<std::string>& style) {
    // The size decides before the style: size 0 with "shadow" gives "none", and size 4 without a
    // style gives "outline". The colour is set in either case.
    CoolUtil::setTextBorderFromString(text, size > 0 ? style.value_or("outline") : "none");
    if (size > 0) text->set_borderSize(size);
    text->set_borderColor(CoolUtil::colorFromString(color));
}

void setAlignment(const TextRef& text, const std::string& alignment) {
    // " Center " becomes "center", and an unknown word such as "justify" ends as "left".
    const std::string wanted = toLower(trim(alignment));
    text->set_alignment(wanted == "right" || wanted == "center" ? wanted : "left");
}
} // namespace

// Each setter and getter is given its callback's name a second time, for the complaint in find;
// change the two together.
Callbacks textFunctions() {
    return {
        {"makeLuaText", "tag, text, width, x, y", "Makes a text; addLuaText shows it. A width of 0 fits the text.",
         makeLuaText},
        {"setTextString", "tag, text", "Changes what it says.",
         setter("setTextString", [](const TextRef& text, const std::string& value) { text->set_text(value); })},
        {"setTextSize", "tag, size", "Changes the size of the letters.",
         setter("setTextSize", [](const TextRef& text, int size) { text->set_size(size); })},
        {"setTextWidth", "tag, width", "Changes the width at which lines break.",
         setter("setTextWidth", [](const TextRef& text, double width) { text->set_fieldWidth(width); })},
        {"setTextHeight", "tag, height", "Changes the height of the text's box.",
         setter("setTextHeight", [](const TextRef& text, double height) { text->set_fieldHeight(height); })},
        {"setTextAutoSize", "tag, value", "Whether the box follows the text.",
         setter("setTextAutoSize", [](const TextRef& text, bool value) { text->set_autoSize(value); })},
        {"setTextBorder", "tag, size, color, style = \"outline\"",
         "Draws a border: \"outline\", \"outline_fast\" or \"shadow\". A size of 0 takes it off.",
         setter("setTextBorder", setBorder)},
        {"setTextColor", "tag, color", "Changes the colour, given as \"FF0000\" or by name.",
         setter("setTextColor", [](const TextRef& text,
                                   const std::string& color) { text->set_color(CoolUtil::colorFromString(color)); })},
        {"setTextFont", "tag, font", "Changes the font to a file in fonts/, such as \"vcr.ttf\".",
         setter("setTextFont",
                [](const TextRef& text, const std::string& font) { text->set_font(backend::Paths::font(font)); })},
        {"setTextItalic", "tag, italic", "Leans the letters.",
         setter("setTextItalic", [](const TextRef& text, bool italic) { text->set_italic(italic); })},
        {"setTextAlignment", "tag, alignment = \"left\"",
         "Moves the lines to the \"left\", \"center\" or \"right\" of the box.",
         setter("setTextAlignment", setAlignment)},
        {"getTextString", "tag", "What it says.",
         getter("getTextString", {}, [](const TextRef& text) { return Value(*text->text); })},
        {"getTextSize", "tag", "The size of its letters, -1 without such a text.",
         getter("getTextSize", -1, [](const TextRef& text) { return Value(*text->size); })},
        {"getTextFont", "tag", "The file of its font.",
         getter("getTextFont", {}, [](const TextRef& text) { return Value(*text->font); })},
        {"getTextWidth", "tag", "The width of its box.",
         getter("getTextWidth", 0, [](const TextRef& text) { return Value(text->get_fieldWidth()); })},
        {"addLuaText", "tag", "Shows a text made by makeLuaText.", addLuaText},
        {"removeLuaText", "tag, destroy = true", "Hides a text. Without destroying it, addLuaText shows it again.",
         removeLuaText},
    };
}

} // namespace vexillua
