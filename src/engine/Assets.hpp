#pragma once

#include "core/Class.hpp"

// The game's own files by id: a path, with the name of a library and a colon in front unless that is "default".
class Assets {
public:
    static bool exists(const std::string& id, const std::string& type = "");
    static std::string getText(const std::string& id); // an error when it is missing

    // The file behind an id as the disk spells it, or nothing.
    static std::optional<std::string> fileOf(const std::string& id);
};
