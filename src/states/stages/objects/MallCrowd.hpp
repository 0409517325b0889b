#pragma once

#include "objects/BGSprite.hpp"

namespace states::stages::objects {

// People who bob to the beat, and can cheer for a while.
class MallCrowd : public ::objects::BGSprite {
public:
    void construct(double x = 0, double y = 0, const Maybe<std::string>& sprite = {},
                   const Maybe<std::string>& idle = {}, const Maybe<std::string>& hey = {});
    void update(double elapsed) override;
    void dance(bool force = false) override;

    double heyTimer = 0; // seconds left to cheer
};

} // namespace states::stages::objects
