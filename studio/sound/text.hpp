// Scores and recipes are text: statements, words, numbers.
#pragma once
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

using Words = std::vector<std::string>;

struct Statement {
    int line;
    std::string text;
};

Words split(std::string_view text, std::string_view separators = " \t");
std::string join(const Words& words, size_t from);
double number(std::string_view text);
double number(const Words& words, size_t index, double otherwise);

// "//" starts a comment, ";" separates statements on one line.
std::vector<Statement> statements(const std::filesystem::path& file);
