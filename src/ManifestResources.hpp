#pragma once

#include "core/Class.hpp"

// What must be known before the first screen: fonts, and the libraries of assets with their manifests. Ours need none,
// as every file is found by its path; but scripts may ask for them.
class ManifestResources {
public:
    static void init(const Ref<Record>& config = {});

    static inline List<Value> preloadLibraries;
    static inline List<std::string> preloadLibraryNames;
    static inline std::string rootPath; // ends with a slash
};
