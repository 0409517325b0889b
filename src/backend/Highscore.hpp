#pragma once

#include "core/Class.hpp"

namespace backend {

// The best results of songs and weeks, by song and difficulty. Every change goes to the save.
class Highscore {
public:
    static inline Map<int> weekScores, songScores;
    static inline Map<double> songRating; // 0 to 1

    static void load();
    // The key of a result, and the name of the song's chart.
    static std::string formatSong(const std::string& song, int difficulty);
    static int getScore(const std::string& song, int difficulty);
    static double getRating(const std::string& song, int difficulty);
    static int getWeekScore(const std::string& week, int difficulty);
    // Only what is better than before. A negative rating is none.
    static void saveScore(const std::string& song, int score = 0, int difficulty = 0, Or<double, -1.0> rating = {});
    static void saveWeekScore(const std::string& week, int score = 0, int difficulty = 0);
    static void resetSong(const std::string& song, int difficulty = 0);
    static void resetWeek(const std::string& week, int difficulty = 0);
    static void setScore(const std::string& key, int score);
    static void setRating(const std::string& key, double rating);
    static void setWeekScore(const std::string& key, int score);
};

} // namespace backend
