#pragma once

#include "backend/WeekData.hpp"

namespace backend {

// The difficulties on offer, and how each names its charts and scores.
class Difficulty {
public:
    static inline List<std::string> defaultList = {"Easy", "Normal", "Hard"};
    static inline std::string defaultDifficulty = "Normal"; // its charts and scores have no suffix
    static inline List<std::string> list;

    static void loadFromWeek(Ref<WeekData> week = {});
    static void resetList() { copyFrom(defaultList); }
    static void copyFrom(const List<std::string>& difficulties);
    // Without a number, of the song being played.
    static Maybe<std::string> getString(const Maybe<int>& number = {});
    static std::string getFilePath(const Maybe<int>& number = {});
    static std::string getDefault() { return defaultDifficulty; }
};

} // namespace backend
