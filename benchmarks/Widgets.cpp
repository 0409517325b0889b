/*
 * Measures an editor page full of widgets, once for updating and once for drawing. Both benchmarks
 * get the same page from `form`, which starts a game, fills a tab menu and places the pointer. The
 * caller has to end the game it receives. Only the drawing needs a window and a graphics device,
 * and these must outlive the game.
 */
#include "engine/screens/FlxGame.hpp"
#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/ui/FlxUIDropDownMenu.hpp"
#include "engine/ui/FlxUINumericStepper.hpp"
#include "engine/ui/FlxUITabMenu.hpp"
#include "platform/Gpu.hpp"

#include <benchmark/benchmark.h>

namespace {
// A page with 40 widgets and the pointer over one of them, as an editor shows it.
Ref<FlxGame> form() {
    const auto game = make<FlxGame>(1280, 720, &classOf<FlxState>());
    game->start();
    const auto box = make<FlxUITabMenu>(nullptr, List<Ref<FlxUIButton>>(Null()),
                                        List<Ref<Record>>{new Record{{"name", "Page"}, {"label", "Page"}}});
    box->resize(600, 400);
    const auto page = make<FlxUI>();
    // The same name as in the tab's record above, which ties the page to its tab.
    page->name = "Page";
    const auto items = FlxUIDropDownMenu::makeStrIdLabelArray({"bf", "dad", "gf"});
    // Eight rows of five widgets. The last row is at 10 + 7 * 40 = 290, within the box's height of
    // 400.
    for (int row = 0; row < 8; ++row) {
        const int y = 10 + row * 40;
        page->add(make<FlxButton>(10, y, "Reload Image"));
        page->add(make<FlxUICheckBox>(100, y, Value(), Value(), "Flip X"));
        page->add(make<FlxUIInputText>(220, y, 100, "characters/BOYFRIEND"));
        page->add(make<FlxUINumericStepper>(330, y, 1, row));
        page->add(make<FlxUIDropDownMenu>(400, y, items));
    }
    box->addGroup(page);
    (*FlxG::state)->add(box);
    // 250 lies in the column of the text fields, which start at 220 and are 100 wide.
    game->take({.kind = platform::InputEvent::Kind::PointerMove, .x = 250, .y = 118});
    return game;
}

void updates(benchmark::State& state) {
    const auto game = form();
    for (auto _ : state) game->step(1.0 / 60);
    game->end();
}

// Without the software renderer's filling, as for the sprites.
void drawing(benchmark::State& state) {
    platform::Window window{{.offscreen = true}};
    platform::Gpu gpu{window};
    const auto game = form();
    for (auto _ : state) {
        FlxG::cameras->begin();
        (*FlxG::state)->drawAll();
    }
    game->end();
}
} // namespace

BENCHMARK(updates)->Name("A form of 40 widgets, updated")->Unit(benchmark::kMicrosecond);
BENCHMARK(drawing)->Name("A form of 40 widgets, drawn")->Unit(benchmark::kMicrosecond);
