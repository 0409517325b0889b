// Writes the charts that the game plays.
#pragma once
#include "score.hpp"

void writeCharts(const Score&, const std::filesystem::path& folder);
