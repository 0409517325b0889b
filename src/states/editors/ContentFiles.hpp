#pragma once

#include "core/Class.hpp"

namespace states::editors {

struct ContentFile {
    std::string name, path; // without and with its ending
};

// The files with that ending in such a folder of the mods and, if asked for, of the game. Each name once.
std::vector<ContentFile> contentFiles(const std::string& folder, std::string_view ending, bool ofTheGame = true);

// What an editor offers: the names in a list file, then those of the folder's JSON files but for such an ending.
List<std::string> contentNames(const std::string& folder, const std::string& listFile, std::string_view except = "");

} // namespace states::editors
