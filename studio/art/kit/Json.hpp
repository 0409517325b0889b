#pragma once
#include <filesystem>
#include <nlohmann/json.hpp>

namespace art {

using json = nlohmann::ordered_json;

// An indent of -1 puts everything into one line.
void writeJson(const std::filesystem::path& path, const json& value, int indent = 1);

} // namespace art
