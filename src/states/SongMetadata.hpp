#pragma once

#include "core/Class.hpp"

namespace states {

// A song in the list of all songs.
class SongMetadata : public Object {
public:
    static constexpr int standardColor = int(0xFF9271FD);

    // The mod that is current now is the one it belongs to.
    void construct(const std::string& song = "", int week = 0, const Maybe<std::string>& songCharacter = {},
                   Or<int, standardColor> color = {});

    std::string songName;
    int week = 0;                     // its place in the list of all weeks
    Maybe<std::string> songCharacter; // an icon's name; bf has the standard one
    int color = standardColor;
    std::string folder;
    Maybe<std::string> lastDifficulty;
};

} // namespace states
