#include "engine/objects/FlxSprite.hpp"

#include <benchmark/benchmark.h>

// What tweens, bars and both script languages do all the time.
static void setAndGet(benchmark::State& state) {
    const Value sprite = make<FlxSprite>();
    const std::string name = "alpha";
    double sum = 0;
    for (auto _ : state) {
        sprite.set(name, 0.5);
        sum += sprite.get(name).asNumber();
    }
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(setAndGet)->Name("a write and a read by name");
