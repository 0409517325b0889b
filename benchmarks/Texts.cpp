/*
 * Measures a frame in which 2,000 bordered texts all change and are drawn. The texts are made once
 * and belong to the current state; the timed loop only sets their contents and draws that state.
 */
#include "engine/screens/FlxGame.hpp"
#include "engine/text/FlxText.hpp"
#include "platform/Gpu.hpp"

#include <benchmark/benchmark.h>

// Without the software renderer's filling, as for the sprites.
static void texts(benchmark::State& state) {
    platform::Window window{{.offscreen = true}};
    platform::Gpu gpu{window};
    const auto game = make<FlxGame>(1280, 720, &classOf<FlxState>());
    game->start();
    std::vector<Ref<FlxText>> texts;
    for (int i = 0; i < 2000; ++i) {
        texts.push_back(make<FlxText>(i % 1200, i * 7 % 700));
        texts.back()->setFormat({}, 16, -1, "left", FlxTextBorderStyle::OUTLINE, int(0xFF000000));
        (*FlxG::state)->add(texts.back());
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        // The first text goes from 1001 to 2001, so none keeps its contents from one frame to the
        // next.
        for (int i = 0; const auto& text : texts) text->set_text("Score: " + std::to_string(frame * 1000 + ++i));
        FlxG::cameras->begin();
        (*FlxG::state)->drawAll();
    }
    game->end();
}
BENCHMARK(texts)->Name("2,000 texts with a border, changed in every frame")->Unit(benchmark::kMillisecond);
