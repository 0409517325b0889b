#pragma once

#include "core/Class.hpp"

namespace backend {

// What a hit is called, how exact it must be and what it is worth.
class Rating : public Object {
public:
    void construct(const std::string& newName = "");
    static List<Ref<Rating>> loadDefault(); // from the best to the worst

    std::string name, image;
    Maybe<int> hitWindow; // ms to either side, null for the one that takes all others
    double ratingMod = 1;
    int score = 350;
    bool noteSplash = true;
    int hits = 0;
};

} // namespace backend
