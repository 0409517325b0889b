// The icons of the singers in pixel art: too small for a drawn head, so every dot is set by hand.
#include "kit/Canvas.hpp"
#include "kit/Dots.hpp"
#include <map>

using namespace art;

namespace {

// Paints one picture per entry of icons, the calm face in the left half and the losing one in the
// right. A face is a text in which a character stands for a dot: paints turns the character into a
// colour, and set() measures the text before it places the dots. draw() scales the canvas first,
// so set() and its offsets count in dots, not pixels. A sheet is 2 * 25 * 6 = 300 pixels wide and
// 150 high.
constexpr int HALF = 25, CHIN = 21, SIZE = 6; // dots a face and above the score, pixels a dot

// A character without an entry here leaves its dot unpainted. That is how '.' keeps the background
// open, and a mistyped letter makes a hole instead of an error.
const std::map<char, Color> paints = {
    {'#', INK},           {'w', hex(0xFFFFFF)}, {'v', hex(0x7A45A8)}, {'f', hex(0xF9B96A)}, {'s', hex(0xC98A5A)},
    {'c', hex(0xFFEDCF)}, {'e', hex(0xF27F6E)}, {'b', hex(0xFFB08C)}, {'n', hex(0x8A4A2C)}, {'t', hex(0x8FE3F2)},
    {'p', hex(0xF7F9FF)}, {'k', hex(0x3A3F7A)}, {'i', hex(0x2F6BFF)}, {'g', hex(0xFFD34D)}, {'o', hex(0xFFA94D)},
    {'q', hex(0xC9CFEA)}, {'r', hex(0xFF3D5E)}, {'u', hex(0x7B2FD0)}, {'m', hex(0xFFF1F4)}, {'h', hex(0xD9C3DC)}};

struct Icon {
    const char* name;
    // The index is also the half of the sheet, from the left. A text starts with a line break,
    // which set() cuts off, and must end each row with one, the last row too.
    std::string_view faces[2]; // calm, losing
};
const Icon icons[] = {
    {"bf-pixel",
     {R"(
.###................###
#fff#..............#fff#
#feef#............#feef#
#feeef#..........#feeef#
#feeeef#........#feeeef#
.#feeef#........#feeef#
.#fceeef#..#...#feeecf#
..#fccef#.#f##.#fecc#
...#fcff##fff##ffcf#
....#ffffffffffffff#
...#ffffffffffffffff#
..#ffnnnffffffffnnnff#
..#ff####ffcff####fff#
.#ff#wwv#fccf#wwv#ffff#
.#fc#w#v#cccc#w#v#ccff#
#ccc#vvv#cccc#vvv#cccc#
.#cbb###cc##cc###cbbc#
..#ccccccc##ccccccccc#
...#cccc#cccc#cccccc#
....##ccc####cccc##
......##########
)",
      R"(
...........#...........
..........#f#..........
....#######f#######....
..##fffffffffffffff##..
.#fffffffffffffffffff#.
#ff##fffffffffffff##ff#
#fe#tnnnfffffffnnnf#ef#
#ee#t##ffffcffff##f#ee#
#ee#fff##ffcff##fff#ee#
#ee#c##ccccccccc##c#ee#
#ee#cccccc###cccccc#ee#
#ee#bbccccc#cccccbb#ee#
#ee#cccc#c#c#c#cccc#ee#
#fe#ccc#c#c#c#c#ccc#ef#
#ff##ccccccccccccc##ff#
.##..#ccccccccccc#..##.
......###########......
)"}},
    {"senpai-pixel",
     {R"(
........#..#..#
.......#g##g##g#
.......#ggggggg#
...###.#ggggggg#
.##kkk##########
#kkkkkkkkkkkkkk#
.##kkkkkkkpppkkk#
#kkkkkkkpppppppp#
#kkkkk#pppp####p#
.#kk##ppppp#iw#pp###
..##.#ppppp#ii#ppooo##
.....#pppppp##ppp#oooo#
.....#pebbppppppp#####
.....#qppppppppp#
......#qqpppppp#
.......#qqpppp#
........#qppp#
........#qppp#
.......#qqppp#
.......######
)",
      R"(
.........#..#..#
........#g##g##g#
........#ggggggg#
........#ggggggg#
....###########
..##kkkkkkkkkkk#
.#kkkkkkkkpppkkk#
#kkkkkkkppppppppp#
#kkk##ttpp#ppppppp#
#kk#.#ttppp##ppppp###
#kk#.#tppp#ppppppooo##
.#k#.#ppppppppppp#oooo#
.#k#.#pebbppppppp#####
..#..#qpppppppp###
......#qqppppp#ooo#
.......#qqppppp###
........#qppp##
........#qppp#
.......#qqppp#
.......######
)"}},
    {"spirit-pixel",
     {R"(
..........#..#..#
.###.....#g##g##g#
#uuu##...#ggggggg#
.#uuuu#.###########
..#uuuu##mmmmmmmmm#
.#uuuu#mm#mmmmmmmmm#
#uuu##mmm##mmmmmmmmm#
.##.#mmmmm#mmmmmmmmm#
....#mm#mmmmmmmmm#mm#
....#mm###mmmmm###mm#
....#mm#r##mmm##r#mm#
....#mm####mmm####mm#
....#hmmmmm#####mmmm#
....#rrmmmm#oooo##mm#
.....#hmmmm#oooooo##
.....#hhmmmm######
......#hhmmmmmmm#
.......#hhmmmmm#
........##hmm##
..........###
)",
      R"(
..........#..#..#
.###.....#g##g##g#
#uuu##...#ggggggg#
.#uuuu#.###########
..#uuuu##mmmm#mmmm#
.#uuuu#mm#mmmm#mmmm#
#uuu##mmm##mmm##mmmm#
.##.#mmmmm#mmmm#mmmm#
....#mm#mm#mmmmmm#mm#
....#mmm##mmmmm##mmm#
....#mm##r#mmm#r##mm#
....#mmm##mmmmm##mmm#
....#hrmmmm#####mmrm#
....#hrmmmm#oooo##rm#
.....#hmmmm########
.....#hhmmm#oooo#m#
......#hhmmm####m#
.......#hhmmmmm#
........##hmm##
..........###
)"}},
};

// The face in the middle of its half, as high as the largest can be.
void set(cairo_t* cr, std::string_view face, int left) {
    face.remove_prefix(1);
    int width = 0, height = 0;
    // After the final line break, row equals the size and the loop stops. Were that break missing,
    // find() would give npos, npos + 1 would wrap to 0, and the rows would be measured again
    // without end.
    for (size_t row = 0; row < face.size(); row = face.find('\n', row) + 1, height++)
        width = std::max(width, int(face.find('\n', row) - row));
    // Rows are counted down from CHIN, so faces of different height end on the same line: bf's
    // calm face has 21 rows and starts at 0, his losing one has 17 and starts at 4, and both end
    // in row 20.
    int x = 0, y = 0;
    for (const char c : face) {
        if (const auto paint = paints.find(c); paint != paints.end())
            dot(cr, left + (HALF - width) / 2 + x, CHIN - height + y, paint->second);
        x = c == '\n' ? 0 : x + 1;
        y += c == '\n';
    }
}

} // namespace

void draw(const std::filesystem::path& assets) {
    for (const Icon& icon : icons) {
        const Canvas sheet(2 * HALF * SIZE, HALF * SIZE);
        cairo_set_antialias(sheet, CAIRO_ANTIALIAS_NONE);
        cairo_scale(sheet, SIZE, SIZE);
        for (int i = 0; i < 2; i++) set(sheet, icon.faces[i], i * HALF);
        sheet.write(assets / "shared/images/icons" / (icon.name + std::string(".png")));
    }
}
