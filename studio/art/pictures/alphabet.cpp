// The lettering of menus and dialogues: bold capitals in enamel, and plain letters in ink with a light rim.
#include "kit/Atlas.hpp"
#include "kit/Letters.hpp"
#include <cmath>

using namespace art;

namespace {

constexpr Enamel BOLD{hex(0xFFFFFF), hex(0xF6DCE9), .072, .05};
constexpr double RIM = 3;

struct Style {
    double size;
    double around, below; // how far the outline reaches beyond the letter
    void (*paint)(cairo_t*, const Path&);
};
const Style bold{74, 74 * BOLD.edge, 74 * (BOLD.edge + BOLD.drop), [](cairo_t* cr, const Path& letter) {
                     outline(cr, letter, 74, BOLD);
                     enamel(cr, letter, 74, BOLD);
                 }};
const Style plain{75, RIM, RIM, [](cairo_t* cr, const Path& letter) {
                      letter.trace(cr);
                      setColor(cr, WHITE);
                      cairo_set_line_width(cr, RIM * 2);
                      cairo_stroke_preserve(cr);
                      cairo_fill(cr);
                      letter.trace(cr);
                      setColor(cr, INK);
                      cairo_fill(cr);
                  }};

// A frame ends at the ink on all sides but below: letters stand on the base line, which lies `lowered` above the end of
// the frame, and let their tails hang out of it. Signs end at their ink; the program itself lifts them to their place.
enum class Foot { Line, Ink };

void add(Atlas& atlas, const std::string& name, const Path& letter, const Style& style, Foot foot, int lowered = 0) {
    const Path::Box box = letter.box();
    const double left = std::floor(box.low.x - style.around), right = std::ceil(box.high.x + style.around);
    const double top = std::floor(box.low.y - style.around);
    const double bottom = std::ceil(style.below) + (foot == Foot::Line ? lowered : std::round(box.high.y));
    const auto paint = [&](cairo_t* cr) {
        cairo_translate(cr, -left, -top);
        style.paint(cr, letter);
    };
    atlas.add(name, int(right - left), int(bottom - top), paint, 30);
}

void add(Atlas& atlas, const std::string& name, const std::string& text, const Style& style, Foot foot,
         int lowered = 0) {
    add(atlas, name, letters(text, style.size), style, foot, lowered);
}

std::string capital(std::string letter) {
    if (letter == "ß") return letter;
    if (letter == "ÿ") return "Ÿ";
    if (letter == "š" || letter == "ž") letter.back()--;
    else letter.back() -= 'a' - 'A'; // the last byte of accented letters differs just as plain ones do
    return letter;
}

void addLetters(Atlas& atlas) {
    std::vector<std::string> small = {"á", "é", "í", "ó", "ú", "à", "è", "ì", "ò", "ù", "â", "ê", "î", "ô", "û",
                                      "ã", "ë", "ï", "õ", "ü", "ä", "ö", "å", "ø", "æ", "ñ", "ý", "ÿ", "ß", "ç"};
    for (char c = 'a'; c <= 'z'; c++) small.emplace_back(1, c);
    for (const std::string& letter : small) {
        // The program draws this one lower by itself.
        add(atlas, letter + " bold", capital(letter), bold, Foot::Line, letter == "ç" ? 11 : 0);
        add(atlas, letter + " uppercase", capital(letter), plain, Foot::Line);
        add(atlas, letter + " lowercase", letter, plain, Foot::Line);
    }
    for (const std::string letter : {"š", "ž"}) {
        add(atlas, letter + " bold", capital(letter), bold, Foot::Line);
        add(atlas, letter + " normal", letter, plain, Foot::Line);
    }
}

void addSigns(Atlas& atlas) {
    struct Sign {
        std::string name, text;
    };
    std::vector<Sign> signs = {{"apostrophe", "'"},       {"quote", "\""}, {"exclamation", "!"},
                               {"question", "?"},         {"period", "."}, {"start quote", "“"},
                               {"end quote", "”"},        {"comma", ","},  {"back slash", "\\"},
                               {"forward slash", "/"},    {"bullet", "•"}, {"inverted exclamation", "¡"},
                               {"inverted question", "¿"}};
    for (const char c : std::string("0123456789[]_#$%@|{}&()*+-<>:;^~"))
        signs.push_back({std::string(1, c), std::string(1, c)});
    for (const Sign& sign : signs) {
        if (sign.name != "_") add(atlas, sign.name + " bold", sign.text, bold, Foot::Ink);
        add(atlas, sign.name + " normal", sign.text, plain, Foot::Ink);
    }
}

// The names of two buttons that some gamepads mark with shapes.
void addShapes(Atlas& atlas) {
    // The inner outline runs the other way round and so cuts a hole.
    Path square = slab(-26, -54, 52, 54, 10), triangle = cut({{0, -60, 9}, {34, 0, 9}, {-34, 0, 9}});
    square += slab(-14, -42, 28, 30, 3).by(scale(-1, 1));
    triangle += cut({{0, -36, 2}, {14, -12, 2}, {-14, -12, 2}}).by(scale(-1, 1));
    add(atlas, "[ normal", square, plain, Foot::Line);
    add(atlas, "] normal", triangle, plain, Foot::Line);
}

} // namespace

void draw(const std::filesystem::path& assets) {
    Atlas atlas;
    addLetters(atlas);
    addSigns(atlas);
    atlas.write(assets / "shared/images/alphabet");

    Atlas shapes;
    addShapes(shapes);
    shapes.write(assets / "shared/images/alphabet_playstation");
}
