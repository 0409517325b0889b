#pragma once

#include "Statics.hpp"
#include "TestFolder.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Trace.hpp"

// A game folder with these files, and what was logged meanwhile.
class Content : public TestFolder {
public:
    Content(std::initializer_list<std::pair<const char*, const char*>> contents = {}) {
        for (const auto& [path, text] : contents) files::write(path, text);
        resetStatics(); // one test may have several of these
        takeLog();      // what others left
    }

    std::vector<std::string>& log() {
        std::ranges::move(takeLog(), std::back_inserter(lines));
        return lines;
    }
    // How many lines of it hold that text.
    long said(std::string_view text) {
        return std::ranges::count_if(log(), [&](const std::string& line) { return line.find(text) != line.npos; });
    }

private:
    std::vector<std::string> lines;
};
