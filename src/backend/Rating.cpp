/*
 * Builds the ratings that a hit can get. loadDefault makes one per row of its table, and construct
 * fetches the timing window from the preferences by name.
 */
#include "backend/Rating.hpp"

#include "backend/ClientPrefs.hpp"

namespace backend {

void Rating::construct(const std::string& newName) {
    name = image = newName;
    // "sick" reads sickWindow, 45 by default. "shit" has no such preference and so no limit. The
    // window is read once, so ratings made earlier don't follow a changed preference.
    hitWindow = Value(ClientPrefs::data).get(name + "Window").to<Maybe<int>>();
}

List<Ref<Rating>> Rating::loadDefault() {
    const struct {
        const char* name;
        double ratingMod;
        int score;
        bool noteSplash;
    } rows[] = {{"sick", 1, 350, true}, {"good", 0.67, 200, false}, {"bad", 0.34, 100, false}, {"shit", 0, 50, false}};
    const List<Ref<Rating>> ratings;
    for (const auto& row : rows) {
        const auto rating = make<Rating>(row.name);
        rating->ratingMod = row.ratingMod;
        rating->score = row.score;
        rating->noteSplash = row.noteSplash;
        ratings.push(rating);
    }
    return ratings;
}

} // namespace backend

CLASS(backend::Rating, "backend.Rating", Object) {
    MEMBERS(name, image, hitWindow, ratingMod, score, noteSplash, hits);
    STATICS(loadDefault);
}
