#include "Statics.hpp"

#include <benchmark/benchmark.h>

int main(int count, char** arguments) {
    resetStatics(); // it remembers what they are now
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
