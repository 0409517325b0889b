// Renders the sound of the game from text:
//   tune song   FONT GROOVES SCORE AUDIO CHARTS   the band, the voices and the charts of a song into two folders
//   tune music  FONT GROOVES SCORE FILE           a piece without singers
//   tune sounds FONT RECIPES FOLDER               sound effects
//   tune check  GROOVES SCORE                     figures for whoever writes a song
#include "arrows.hpp"
#include "chart.hpp"
#include "critic.hpp"
#include "effects.hpp"
#include "ogg.hpp"
#include "recording.hpp"
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <span>
#include <stdexcept>

namespace {

using Arguments = std::span<const char* const>;

Score open(const char* grooves, const char* file) {
    Score score = readScore(file, readGrooves(grooves));
    assignLanes(score, score.opponent.notes);
    assignLanes(score, score.player.notes);
    return score;
}

void approve(const Score& score, const char* file) {
    const auto found = complaints(score);
    if (!found.empty()) throw std::runtime_error(fmt::format("{}:\n  {}", file, fmt::join(found, "\n  ")));
}

void song(Arguments arguments) {
    const Score score = open(arguments[1], arguments[2]);
    approve(score, arguments[2]);
    writeCharts(score, arguments[4]);
    Synth synth(arguments[0]);
    const Recording recording = record(synth, score);
    const std::filesystem::path folder = arguments[3];
    writeOgg(folder / "Inst.ogg", recording.band);
    writeOgg(folder / "Voices.ogg", recording.voices());
    writeOgg(folder / "Voices-Opponent.ogg", recording.opponent);
    writeOgg(folder / "Voices-Player.ogg", recording.player);
}

void music(Arguments arguments) {
    const Score score = open(arguments[1], arguments[2]);
    approve(score, arguments[2]);
    Synth synth(arguments[0]);
    writeOgg(arguments[3], record(synth, score).all());
}

void sounds(Arguments arguments) {
    Synth synth(arguments[0]);
    for (const auto& [line, recipe] : statements(arguments[1])) try {
            const Effect made = effect(synth, recipe);
            writeOgg(std::filesystem::path(arguments[2]) / (made.name + ".ogg"), made.sound);
        } catch (const std::invalid_argument& complaint) {
            throw std::runtime_error(fmt::format("{}:{}: {}", arguments[1], line, complaint.what()));
        }
}

void check(Arguments arguments) {
    const Score score = open(arguments[0], arguments[1]);
    fmt::print("{}", figures(score));
    approve(score, arguments[1]);
}

struct Command {
    std::string_view name;
    size_t arguments;
    void (*run)(Arguments);
};
constexpr Command commands[] = {{"song", 5, song}, {"music", 4, music}, {"sounds", 3, sounds}, {"check", 2, check}};

} // namespace

int main(int count, char** arguments) try {
    for (const Command& command : commands)
        if (count == int(command.arguments) + 2 && command.name == arguments[1]) {
            command.run(Arguments(arguments + 2, command.arguments));
            return 0;
        }
    fmt::print(stderr, "usage: see main.cpp\n");
    return 2;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
