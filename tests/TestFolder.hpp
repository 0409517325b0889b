/*
 * Makes a uniquely named folder under /tmp and works in it, then on destruction steps back out and
 * deletes it.
 */
#pragma once

#include "core/Files.hpp"

#include <cstdlib>
#include <filesystem>

// An empty working directory for one test.
class TestFolder {
public:
    TestFolder() {
        char name[] = "/tmp/tempovia-test-XXXXXX";
        std::filesystem::current_path(mkdtemp(name));
        files::forget();
        own = name;
    }
    ~TestFolder() {
        std::filesystem::current_path(before);
        files::forget();
        std::filesystem::remove_all(own);
    }

private:
    // Set before the constructor's body changes the directory.
    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::path own;
};
