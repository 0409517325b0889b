/*
 * Measures frames with 20,000 sprites, with and without rendering them, and the reading of a large
 * atlas. Each benchmark has its own `Stage` with an offscreen window, a graphics device and a
 * started game. The sprites all share one small picture and are added to the current state,
 * through which they are updated and drawn.
 */
#include "engine/objects/FlxSprite.hpp"
#include "engine/pictures/FlxAtlasFrames.hpp"
#include "engine/screens/FlxGame.hpp"
#include "platform/Gpu.hpp"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {
// The game starts once window and device exist, and ends before the members are destroyed in
// reverse order.
struct Stage {
    platform::Window window{{.offscreen = true}};
    platform::Gpu gpu{window};
    Ref<FlxGame> game = make<FlxGame>(1280, 720, &classOf<FlxState>());

    Stage() { game->start(); }
    ~Stage() { game->end(); }
};

// Our own share of a frame: all but `submit`, where the software renderer does the graphics card's work.
void sprites(benchmark::State& state) {
    Stage stage;
    const auto graphic = FlxGraphic::fromBitmapData(BitmapData::fromPicture(platform::Picture(24, 24, 0xFF8080FF)));
    std::vector<Ref<FlxSprite>> sprites;
    for (int i = 0; i < 20000; ++i) {
        // 1256 and 696 are the screen's size less the picture's 24 pixels, so each sprite starts
        // wholly inside. Number 1000 is at x 1000 and y 7000 % 696 = 40.
        sprites.push_back(make<FlxSprite>(i % 1256, i * 7 % 696, graphic));
        sprites.back()->velocity->set(i % 7 - 3, i % 5 - 2);
        (*FlxG::state)->add(sprites.back());
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; const auto& sprite : sprites) {
            sprite->angle += 1;
            // Only the blue part changes, but it differs from frame to frame: the first sprite
            // gets 0xFF0002 in frame 1 and 0xFF0003 in frame 2.
            sprite->set_color(0xFF0000 + (++i + frame) % 256);
        }
        stage.game->step(1 / 60.0);
        FlxG::cameras->begin();
        (*FlxG::state)->drawAll();
    }
}
BENCHMARK(sprites)->Name("a frame of 20,000 sprites, moved, turned and tinted")->Unit(benchmark::kMillisecond);

void wholeFrame(benchmark::State& state) {
    Stage stage;
    const auto graphic = FlxGraphic::fromBitmapData(BitmapData::fromPicture(platform::Picture(24, 24, 0xFF8080FF)));
    for (int i = 0; i < 20000; ++i) (*FlxG::state)->add(make<FlxSprite>(i % 1256, i * 7 % 696, graphic));
    for (auto _ : state) {
        stage.game->draw();
        // Fetching the finished picture belongs to the measured time.
        benchmark::DoNotOptimize(stage.gpu.read());
    }
}
BENCHMARK(wholeFrame)->Name("the same, rendered in software")->Unit(benchmark::kMillisecond);

void atlas(benchmark::State& state) {
    Stage stage;
    std::string text = "<TextureAtlas imagePath=\"figure.png\">\n";
    // A grid of 40 columns and 50 rows, 100 pixels apart, fills the 4000 by 5000 picture below.
    // Number 1234 is "pose m0034" at x 3400, y 3000.
    for (int i = 0; i < 2000; ++i)
        text +=
            fmt::format("<SubTexture name=\"pose {}{:04}\" x=\"{}\" y=\"{}\" width=\"90\" height=\"80\" frameX=\"-5\" "
                        "frameY=\"-7\" frameWidth=\"100\" frameHeight=\"100\"/>\n",
                        char('a' + i / 100), i % 100, i % 40 * 100, i / 40 * 100);
    for (auto _ : state) {
        const auto graphic = FlxGraphic::fromBitmapData(make<BitmapData>(4000, 5000));
        benchmark::DoNotOptimize(FlxAtlasFrames::fromSparrow(graphic, text));
        // Otherwise a picture of 20 million pixels would stay behind in each round.
        graphic->destroy();
    }
}
BENCHMARK(atlas)->Name("an atlas of 2,000 frames")->Unit(benchmark::kMillisecond);
} // namespace
