/*
 * Keeps the best scores and ratings in three maps, and copies a map to the save whenever one of
 * its entries is set. Songs and weeks share the same kind of key, made by `formatSong` from the
 * name and the difficulty's suffix. `load` must run before the first lookup: `put` stores a whole
 * map, and even asking for an absent result sets one, so an unloaded map would replace the saved
 * one.
 */
#include "backend/Highscore.hpp"

#include "backend/Difficulty.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"

namespace backend {

namespace {
// The menus ask for hundreds of results that aren't there, and each becomes a 0: so the file is written once a frame.
template <class T> void put(const char* field, const Map<T>& results, const std::string& key, T value) {
    // The map changes even without a save slot, so results still count until the game ends.
    results.set(key, value);
    const Ref<Record> slot = FlxG::save->data;
    if (!slot) return;
    slot->set(field, results);
    FlxG::save->flushSoon();
}
} // namespace

void Highscore::load() {
    const Ref<Record> slot = FlxG::save->data;
    if (!slot) return;
    // A field that is absent or of the wrong kind leaves the map in memory as it is.
    weekScores = slot->get("weekScores").or_(weekScores);
    songScores = slot->get("songScores").or_(songScores);
    songRating = slot->get("songRating").or_(songRating);
}

std::string Highscore::formatSong(const std::string& song, int difficulty) {
    // The suffix comes from the difficulty list loaded now, so the same number can give another
    // key after another week is loaded. A number outside that list shares the key of the default
    // difficulty.
    return Paths::formatToSongPath(song) + Difficulty::getFilePath(difficulty);
}

int Highscore::getScore(const std::string& song, int difficulty) {
    const std::string key = formatSong(song, difficulty);
    // Stores the 0 first, so that the lookup below finds an entry.
    if (!songScores.has(key)) setScore(key, 0);
    return songScores.get(key);
}

double Highscore::getRating(const std::string& song, int difficulty) {
    const std::string key = formatSong(song, difficulty);
    if (!songRating.has(key)) setRating(key, 0);
    return songRating.get(key);
}

int Highscore::getWeekScore(const std::string& week, int difficulty) {
    const std::string key = formatSong(week, difficulty);
    if (!weekScores.has(key)) setWeekScore(key, 0);
    return weekScores.get(key);
}

void Highscore::saveScore(const std::string& song, int score, int difficulty, Or<double, -1.0> rating) {
    const std::string key = formatSong(song, difficulty);
    // An equal score stops here too, and its rating is not looked at. The rating follows the
    // score: after 5000 at 0.95, a 6000 at 0.90 stores 0.90, while another 5000 at 0.99 changes
    // nothing.
    if (songScores.has(key) && songScores.get(key) >= score) return;
    setScore(key, score);
    if (rating >= 0) setRating(key, rating);
}

void Highscore::saveWeekScore(const std::string& week, int score, int difficulty) {
    const std::string key = formatSong(week, difficulty);
    // A first result is stored whatever its value, even one below 0.
    if (!weekScores.has(key) || weekScores.get(key) < score) setWeekScore(key, score);
}

void Highscore::resetSong(const std::string& song, int difficulty) {
    const std::string key = formatSong(song, difficulty);
    // The entries stay, with 0 in them, so any later score above 0 replaces them.
    setScore(key, 0);
    setRating(key, 0);
}

void Highscore::resetWeek(const std::string& week, int difficulty) { setWeekScore(formatSong(week, difficulty), 0); }

// Stores without comparing, and expects a key already made by `formatSong`.
void Highscore::setScore(const std::string& key, int score) { put("songScores", songScores, key, score); }

void Highscore::setRating(const std::string& key, double rating) { put("songRating", songRating, key, rating); }

void Highscore::setWeekScore(const std::string& key, int score) { put("weekScores", weekScores, key, score); }

} // namespace backend

CLASS(backend::Highscore, "backend.Highscore") {
    STATICS(weekScores, songScores, songRating, load, formatSong, getScore, getRating, getWeekScore, saveScore,
            saveWeekScore, resetSong, resetWeek, setScore, setRating, setWeekScore);
}
