#pragma once
#include <cstdlib>
#include <filesystem>

// For one test alone: another run of the tests may go on beside it.
struct Folder {
    std::filesystem::path path;
    Folder() {
        char name[] = "/tmp/tempovia-sound-XXXXXX";
        path = mkdtemp(name);
    }
    ~Folder() { std::filesystem::remove_all(path); }
};
