// Writes Ogg Vorbis files, the same bytes for the same sound.
#pragma once
#include "signal.hpp"
#include <filesystem>

void writeOgg(const std::filesystem::path&, const Stereo&);
