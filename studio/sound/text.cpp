/*
 * Breaks text files into numbered statements, and statements into words and numbers. Text that
 * can't be read as a number throws instead of passing for 0.
 */
#include "text.hpp"
#include <charconv>
#include <fmt/format.h>
#include <fstream>
#include <stdexcept>

Words split(std::string_view text, std::string_view separators) {
    Words words;
    for (size_t start = 0; (start = text.find_first_not_of(separators, start)) != text.npos;) {
        // The last word has no separator after it and ends with the text. Runs of separators give
        // no empty words.
        const size_t end = std::min(text.find_first_of(separators, start), text.size());
        words.emplace_back(text.substr(start, end - start));
        start = end;
    }
    return words;
}

std::string join(const Words& words, size_t from) {
    return from < words.size() ? fmt::format("{}", fmt::join(words.begin() + from, words.end(), " ")) : "";
}

double number(std::string_view text) {
    double value = 0;
    // from_chars() takes no leading plus, so "+2" is read as "2".
    const auto digits = text.starts_with('+') ? text.substr(1) : text;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    // The whole text has to be used up: "2x" is refused, and so is an empty one.
    if (error != std::errc() || end != digits.data() + digits.size())
        throw std::invalid_argument(fmt::format("'{}' is no number", text));
    return value;
}

double number(const Words& words, size_t index, double otherwise) {
    return index < words.size() ? number(words[index]) : otherwise;
}

std::vector<Statement> statements(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(fmt::format("{}: cannot read it", file.string()));
    std::vector<Statement> found;
    std::string line;
    for (int number = 1; std::getline(in, line); number++)
        for (auto& text : split(std::string_view(line).substr(0, line.find("//")), ";"))
            if (!split(text).empty()) found.push_back({number, text});
    return found;
}
