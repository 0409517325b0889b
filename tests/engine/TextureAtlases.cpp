/*
 * Loads small texture atlases from JSON written here, plays them in a figure and checks frame
 * numbers and pixels. A picture with two squares, a map that names them and an animation that
 * places them go into the loader together. The expected pixel positions come from adding up the
 * places of the figure, the stage, the symbol and the sprite. The remaining cases feed in broken,
 * older and endless data, which has to end in an error that can be caught or in a plain result.
 */
#include "engine/Picture.hpp"
#include "engine/animation/FlxAnimate.hpp"

#include <cstring>

// A square of 10 pixels in red, and one in blue that lies turned; a symbol "walk left" that moves the red one for two
// frames and then shows the blue one half faded, and the main timeline, which shows "walk left" from its second frame
// on.
static const std::string spritemap = R"({"ATLAS": {"SPRITES": [
    {"SPRITE": {"name": "r", "x": 0, "y": 0, "w": 10, "h": 10, "rotated": false}},
    {"SPRITE": {"name": "b", "x": 0, "y": 10, "w": 10, "h": 10, "rotated": true}},
    {"SPRITE": 7}]}, "meta": {"resolution": "1"}})";
// The stage stands at x = 100, and the symbol on it 20 lower, the fourteenth number of its matrix.
// It starts at frame 1 because of FF. The layer of type Clp in "walk left" covers all three frames
// with solid blue and must not be seen itself, or the checks for half faded blue would fail. The
// frame "end" names a symbol that doesn't exist and the stage itself.
static const std::string shortAnimation = R"({
    "AN": {"SN": "stage", "STI": {"SI": {"MX": [1, 0, 0, 1, 100, 0]}}, "TL": {"L": [{"LN": "a", "FR": [
        {"N": "intro", "I": 0, "DU": 3, "E": [{"SI": {"SN": "walk left", "ST": "G", "FF": 1, "LP": "LP",
            "M3D": [1,0,0,0, 0,1,0,0, 0,0,1,0, 0,20,0,1]}}]},
        {"N": "end", "I": 3, "DU": 1, "E": [{"SI": {"SN": "missing"}}, {"SI": {"SN": "stage"}}]}]}]}},
    "SD": {"S": [{"SN": "walk left", "TL": {"L": [{"LT": "Clp", "FR": [{"I": 0, "DU": 3, "E": [{"ASI": {"N": "b"}}]}]},
        {"FR": [{"I": 0, "DU": 2, "E": [{"ASI": {"N": "r", "M3D": {"m00": 2, "m11": 2}}}]},
                {"I": 2, "DU": 1, "E": [{"ASI": {"N": "b", "C": {"M": "CA", "AM": 0.6}}}]}]}]}}]},
    "MD": {"FRT": 10}})";

// Turns the short keys into the long ones, so that one animation tests both spellings. Quotes and
// colon belong to the search: "S" doesn't match the start of "SN", and values such as "G" are left
// alone. The search starts anew after each replacement and ends because no long key contains its
// short form in quotes.
static std::string longSpelling(std::string text) {
    const std::pair<const char*, const char*> keys[] = {{"AN", "ANIMATION"},
                                                        {"STI", "StageInstance"},
                                                        {"SI", "SYMBOL_Instance"},
                                                        {"TL", "TIMELINE"},
                                                        {"L", "LAYERS"},
                                                        {"FR", "Frames"},
                                                        {"I", "index"},
                                                        {"DU", "duration"},
                                                        {"E", "elements"},
                                                        {"SN", "SYMBOL_name"},
                                                        {"ST", "symbolType"},
                                                        {"FF", "firstFrame"},
                                                        {"LP", "loop"},
                                                        {"M3D", "Matrix3D"},
                                                        {"SD", "SYMBOL_DICTIONARY"},
                                                        {"S", "Symbols"},
                                                        {"ASI", "ATLAS_SPRITE_instance"},
                                                        {"N", "name"},
                                                        {"LT", "Layer_type"},
                                                        {"C", "color"},
                                                        {"M", "mode"},
                                                        {"AM", "alphaMultiplier"},
                                                        {"MD", "metadata"},
                                                        {"FRT", "framerate"}};
    for (const auto& [brief, full] : keys)
        for (size_t at; (at = text.find("\"" + std::string(brief) + "\":")) != std::string::npos;)
            text.replace(at + 1, std::strlen(brief), full);
    return text;
}

// Ten pixels wide and twenty high: the upper half red, the lower half blue, where the map expects
// "r" and "b". The colours are given with alpha first.
static Ref<FlxGraphic> pieces() {
    platform::Picture picture(10, 20, platform::Picture::pixelOf(0xFFFF0000));
    picture.fill(0, 10, 10, 10, platform::Picture::pixelOf(0xFF0000FF));
    return FlxGraphic::fromBitmapData(BitmapData::fromPicture(picture));
}

TEST_CASE_FIXTURE(Drawn, "A texture atlas plays its symbols") {
    for (const std::string& animation : {shortAnimation, longSpelling(shortAnimation)}) {
        const auto figure = add(make<FlxAnimate>(50, 0));
        figure->showPivot = false;
        // The map also holds an entry whose sprite is the number 7, which must be passed over
        // without spoiling the other two.
        figure->loadAtlasEx(pieces(), spritemap, animation);
        FlxAnim& anim = **figure->anim;
        CHECK(!*anim.curSymbol);
        // x is 50 for the figure, 100 for the stage and 5 to get inside the square; y is 20 for
        // the symbol and 5 more.
        CHECK(at(155, 25) == red); // the stage's own place and that of the symbol on it

        // "walk" is enough to find "walk left". No rate is given, so the 10 frames a second from
        // the metadata count.
        anim.addBySymbol("walk", "walk", {}, false);
        // Of the frames 2, 99 and 0 the middle one doesn't exist and is dropped, which leaves a
        // length of 2. The 30 moves the drawing to the right, hence the check at 50 + 30 + 5.
        anim.addBySymbolIndices("back", "walk left", {2, 99, 0}, 0.0, true, 30, 0);
        anim.play("walk");
        CHECK(**anim.curSymbol == "walk left");
        CHECK(anim.get_length() == 3);
        // A symbol played by name is drawn without the stage's place. The red square is doubled to
        // 20 pixels, from 50 to 70.
        CHECK(at(69, 19) == red);
        CHECK(at(71, 19) == black);
        int done = 0;
        anim.onComplete = [&] { ++done; };
        game->step(0.2);
        CHECK(anim.curFrame == 2);
        // Blue at 0.6 over black: 255 * 0.6 = 153, which is 99 in hex.
        CHECK(at(55, 5) == "000099");
        CHECK(anim.get_isPlaying());
        // 0.31 seconds are more than three frames of 0.1. Reaching the last frame was not the end;
        // it has to stand for its full time first.
        game->step(0.11);
        CHECK(anim.finished);
        CHECK(done == 1);
        anim.play("walk");
        CHECK(anim.curFrame == 0);
        // Jumping to the last frame of an animation that doesn't loop finishes it at once.
        anim.set_curFrame(anim.get_length() - 1);
        CHECK(anim.finished);

        anim.play("back");
        CHECK(anim.get_length() == 2);
        CHECK(at(85, 5) == "000099");
        game->step(0.5);
        // At 10 frames a second five steps over two frames would end on 1. The rate of 0.0 given
        // above holds it at 0.
        CHECK(anim.curFrame == 0);
        // "intro" was never added; it is the label of a frame on the main timeline, and its
        // duration of 3 is the length.
        anim.play("intro");
        CHECK(anim.get_length() == 3);
        game->step(0.1);
        CHECK(at(55, 25) == "000099"); // the symbol began with its second frame
        anim.play("nothing");
        // An unknown name changes nothing, and the last animation stays the current one.
        CHECK(**anim.lastPlayedAnim == "intro");
        anim.play("end"); // holds itself
        figure->destroy();
        anim.play("walk");
        game->step(0.1);
        CHECK(at(55, 5) == black);
    }
}

TEST_CASE_FIXTURE(Drawn, "What can't be read as a texture atlas is an error that can be caught") {
    const auto figure = make<FlxAnimate>();
    // In turn: a folder that doesn't exist, an animation left out, one without content and a map
    // that breaks off.
    CHECK_THROWS_AS(figure->loadAtlasEx(Value("no/such/folder")), Error);
    CHECK_THROWS_AS(figure->loadAtlasEx(pieces(), spritemap), Error);
    CHECK_THROWS_AS(figure->loadAtlasEx(pieces(), spritemap, std::string("{}")), Error);
    CHECK_THROWS_AS(figure->loadAtlasEx(pieces(), std::string("{"), shortAnimation), Error);
    // After the failed attempts the figure has nothing to show, and playing and drawing must still
    // return.
    figure->anim->play("walk");
    figure->draw();
}

TEST_CASE_FIXTURE(Drawn, "A clipping layer shows others only where it is") {
    const auto figure = add(make<FlxAnimate>(50, 0));
    figure->showPivot = false;
    figure->loadAtlasEx(pieces(), spritemap, std::string(R"({"AN": {"SN": "stage", "TL": {"L": [
        {"LN": "hole", "LT": "Clp", "FR": [{"E": [{"ASI": {"N": "b", "MX": [0.5, 0, 0, 0.5, 5, 5]}}]}]},
        {"LN": "shown", "Clpb": "hole", "FR": [{"E": [{"ASI": {"N": "r", "MX": [2, 0, 0, 2, 0, 0]}}]}]}]}}})"));
    // The hole goes from 5 to 10 in the figure's own measure, so doubled it lies between 60 and 70
    // across and 10 and 20 down. The red square would reach from 50 to 90 and shows only there.
    figure->scale->set(2, 2);
    CHECK(at(59, 15) == black);
    CHECK(at(61, 11) == red);
    CHECK(at(69, 19) == red);
    CHECK(at(71, 15) == black);
    CHECK(at(65, 21) == black);
}

TEST_CASE_FIXTURE(Drawn, "Older versions put sprites into symbols and give positions without a matrix") {
    const auto figure = add(make<FlxAnimate>(50, 0));
    figure->showPivot = false;
    figure->loadAtlasEx(pieces(), spritemap, std::string(R"({"ANIMATION": {"TIMELINE": {"LAYERS": [{"Frames": [
        {"elements": [{"SYMBOL_Instance": {"SYMBOL_name": "x", "MX": [2, 0, 0, 2, 0, 0],
                                           "bitmap": {"name": "r", "Position": {"x": 10, "y": 0}}}},
                      {"ATLAS_SPRITE_instance": {"name": "b", "Position": {"x": 60, "y": 50}}}]}]}]}}})"));
    // The matrix of the symbol doubles the position of its bitmap too: 50 + 2 * 10 = 70, and 20
    // pixels from there. Symbol "x" is defined nowhere; the bitmap inside the instance is enough.
    CHECK(at(69, 5) == black);
    CHECK(at(71, 5) == red);
    CHECK(at(89, 19) == red);
    CHECK(at(115, 55) == blue);
}

TEST_CASE_FIXTURE(Drawn, "Symbols that hold each other and numbers that are none end somewhere") {
    const auto figure = add(make<FlxAnimate>());
    // NaN stands as a frame's index, and 1e999 is too large for a double. Symbol "a" holds itself
    // three times, once under a mask made of itself, so following it without a limit would triple
    // the work at each level.
    figure->loadAtlasEx(pieces(), spritemap, std::string(R"({
        "AN": {"TL": {"L": [{"FR": [{"I": NaN, "DU": 1e999, "E": [{"SI": {"SN": "a"}}]}]}]}},
        "SD": {"S": [{"SN": "a", "TL": {"L": [{"LN": "m", "FR": [{"E": [{"SI": {"SN": "a"}}, {"SI": {"SN": "a"}}]}]},
                                              {"Clpb": "m", "FR": [{"E": [{"SI": {"SN": "a"}}]}]}]}}]}})"));
    figure->anim->play("a");
    // A frame that gives neither index nor duration counts as one.
    CHECK(figure->anim->get_length() == 1);
}
