/*
 * Writes JSON indented with tabs, creating parent folders first; std::endl flushes, so a failed
 * write throws here.
 */
#include "kit/Json.hpp"
#include <fstream>
#include <stdexcept>

namespace art {

void writeJson(const std::filesystem::path& path, const json& value, int indent) {
    std::filesystem::create_directories(path.parent_path());
    std::ofstream out(path);
    if (!(out << value.dump(indent, '\t') << std::endl)) throw std::runtime_error(path.string() + ": can't be written");
}

} // namespace art
