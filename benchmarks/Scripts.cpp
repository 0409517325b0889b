// The script language beside Debian's lua5.4, on the same small programs in one run. A ratio below 1 is a win.
#include "engine/objects/FlxSprite.hpp"
#include "interpreter/Script.hpp"

#include <benchmark/benchmark.h>
#include <ctime>
#include <fmt/format.h>

namespace {
struct Program {
    const char* name;
    const char* haxe;
    const char* lua; // without one only its own time counts
};

// Both sources of a pair must give the same text, as `compare` checks it. Hence the shifted
// bounds: `0...10000000` leaves out its end, so Lua counts to 9999999, and `a[7]` is `a[8]` in
// Lua, whose lists start at 1. The Lua code goes through the shell inside double quotes, so it may
// use only single quotes for its strings, and its result must be a single word for `fscanf`.
const Program programs[] = {
    {"fib 30", "function fib(n) { return n < 2 ? n : fib(n - 1) + fib(n - 2); } function run() return fib(30);",
     "function fib(n) if n < 2 then return n end return fib(n - 1) + fib(n - 2) end function run() return fib(30) end"},
    {"10 million steps", "function run() { var s = 0; for (i in 0...10000000) s += i % 7; return s; }",
     "function run() local s = 0 for i = 0, 9999999 do s = s + i % 7 end return s end"},
    {"the same with script variables",
     "var s = 0; var i = 0; function run() { while (i < 10000000) { s += i % 7; i++; } return s; }",
     "s = 0 i = 0 function run() while i < 10000000 do s = s + i % 7 i = i + 1 end return s end"},
    {"list of a million numbers",
     "function run() { var a = []; for (i in 0...1000000) a.push(i * 2); var s = 0; for (x in a) s += x % 5;"
     "for (i in 0...a.length) a[i] = a[i] + 1; return s + a[7]; }",
     "function run() local a = {} for i = 0, 999999 do table.insert(a, i * 2) end local s = 0 "
     "for _, x in ipairs(a) do s = s + x % 5 end for i = 1, #a do a[i] = a[i] + 1 end return s + a[8] end"},
    {"half a million map updates",
     "function run() { var m = new Map(); for (i in 0...500000) { var k = 'key' + i % 5000;"
     "m[k] = (m.exists(k) ? m[k] : 0) + 1; } return m['key77']; }",
     "function run() local m = {} for i = 0, 499999 do local k = 'key' .. i % 5000 m[k] = (m[k] or 0) + 1 end "
     "return m.key77 end"},
    {"functions and records",
     "function run() { var s = 0; for (i in 0...1000000) { var p = {x: i, y: 1}; var f = () -> p.x - i; s += f() + "
     "p.y; }"
     "return s; }",
     "function run() local s = 0 for i = 0, 999999 do local p = {x = i, y = 1} local f = function() return p.x - i end "
     "s = s + f() + p.y end return s end"},
    {"5 million record updates",
     "function run() { var p = {x: 0, y: 1}; for (i in 0...5000000) p.x = p.x + p.y; return p.x; }",
     "function run() local p = {x = 0, y = 1} for i = 1, 5000000 do p.x = p.x + p.y end return p.x end"},
    {"2 million records",
     "function run() { var s = 0; for (i in 0...2000000) { var p = {x: i, y: 1}; s += p.y; } return s; }",
     "function run() local s = 0 for i = 1, 2000000 do local p = {x = i, y = 1} s = s + p.y end return s end"},
    {"10 million property writes and reads",
     "function run() { for (i in 0...10000000) { sprite.alpha = 0.5; sprite.x = sprite.alpha; } return sprite.x; }",
     nullptr},
};

// Each call gets a fresh script, so no globals are left from an earlier round. Running the source
// only defines `run` and its variables; this happens before the clock starts, just as the Lua side
// takes its first time after its definitions.
double secondsOf(const Program& program, std::string& result) {
    interpreter::Script script("benchmark");
    script.set("sprite", make<FlxSprite>());
    script.run(program.haxe);
    const std::clock_t start = std::clock(); // processor time, as os.clock counts it
    result = script.call("run").toString();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
}

double luaSecondsOf(const Program& program, std::string& result) {
    // Lua measures itself, so starting the process and reading the source don't count. It prints
    // the result and the seconds on one line.
    const std::string code =
        fmt::format("{} local t = os.clock() local r = run() print(r, os.clock() - t)", program.lua);
    FILE* lua = popen(fmt::format("lua5.4 -e \"{}\"", code).c_str(), "r");
    // `%99s` below leaves the last place for the terminating zero.
    char text[100] = "";
    double seconds = 0;
    // Without both a result and a number, the run counts as 0 seconds.
    if (lua && std::fscanf(lua, "%99s %lf", text, &seconds) != 2) seconds = 0;
    if (lua) pclose(lua);
    result = text;
    return seconds;
}

// Both in turns, so that they suffer alike from whatever else the machine does; the best of each counts.
void compare(benchmark::State& state, const Program& program) {
    // Larger than any real run, so that the first measurement replaces them.
    double own = 1e9, lua = 1e9;
    std::string result, expected;
    for ([[maybe_unused]] auto _ : state) {
        const double seconds = secondsOf(program, result);
        // The benchmark's own time covers just our interpreter. The Lua run in the same round
        // shows only in the counters.
        state.SetIterationTime(seconds);
        own = std::min(own, seconds);
        if (program.lua) lua = std::min(lua, luaSecondsOf(program, expected));
    }
    state.counters["best_ms"] = own * 1000;
    // Without a Lua program there is nothing to divide by or to compare with.
    if (!program.lua) return;
    state.counters["lua_ms"] = lua * 1000;
    state.counters["ratio"] = own / lua;
    // Checks the results of the last round, so a fast but wrong interpreter can't pass as a win.
    if (result != expected) state.SkipWithError(("results differ: " + result + " and " + expected).c_str());
}

// The variable exists for its initializer, which registers one benchmark per program before `main`
// runs. `programs` stands above it and holds only constants, so it is ready by then. Manual time
// makes the library use what `SetIterationTime` was given.
const bool registered = [] {
    for (const Program& program : programs)
        benchmark::RegisterBenchmark(program.name, compare, program)->UseManualTime()->Unit(benchmark::kMillisecond);
    return true;
}();
} // namespace
