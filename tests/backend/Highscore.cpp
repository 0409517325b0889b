/*
 * Checks that scores and ratings are replaced only by a higher score, and that they survive the
 * way to the disk and back. Scores lie under the formatted song name plus the difficulty's ending,
 * so "A" at 1 is "a" and at 2 would be "a-hard".
 */
#include "backend/Highscore.hpp"

#include "Player.hpp"
#include "core/Json.hpp"

#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("high scores: only what is better counts") {
    Player player;
    player.openSave();
    CHECK(Highscore::formatSong("Big Tune!", 2) == "big-tune-hard");
    CHECK(Highscore::getScore("Never", 0) == 0);
    CHECK(player.saved()->get("songScores").at("never-easy") == Value(0));

    // A first score counts even below zero: a missing entry reads as 0 but isn't compared as 0.
    Highscore::saveScore("A", -5, 1, 0.5);
    CHECK(Highscore::getScore("A", 1) == -5);
    Highscore::saveScore("A", 100, 1);
    CHECK(Highscore::getRating("A", 1) == 0.5);
    // An equal score isn't better, so its higher rating is dropped too. One point more brings its
    // own rating along, even 0.
    Highscore::saveScore("A", 100, 1, 0.9);
    CHECK(Highscore::getRating("A", 1) == 0.5);
    Highscore::saveScore("A", 101, 1, 0);
    CHECK(Highscore::getRating("A", 1) == 0);
    Highscore::saveWeekScore("week1", 7, 2);
    Highscore::saveWeekScore("week1", 6, 2);

    const Ref<Record> saved = player.saved();
    CHECK(saved->get("songScores").at("a") == Value(101));
    CHECK(saved->get("weekScores").at("week1-hard") == Value(7));

    // Empties the memory and binds the save again, so that what load() finds comes from the disk.
    Highscore::songScores = {};
    player.openSave();
    Highscore::load();
    CHECK(Highscore::getScore("A", 1) == 101);
    // Resetting sets an entry to 0 and keeps its key.
    Highscore::resetSong("A", 1);
    Highscore::resetWeek("week1", 2);
    CHECK(json::print(player.saved()->get("weekScores")) == R"({"week1-hard":0})");
    CHECK(Highscore::songScores.has("a"));

    // Text where a record belongs leaves the scores in memory as they were.
    FlxG::save->data->set("songScores", "broken");
    Highscore::load();
    CHECK(Highscore::songScores.has("a"));
}
