/*
 * Bobs a crowd sprite on dance, and holds that back while heyTimer runs so that a "hey" clip
 * started from outside can play on.
 */
#include "states/stages/objects/MallCrowd.hpp"

namespace states::stages::objects {

void MallCrowd::construct(double atX, double atY, const Maybe<std::string>& sprite, const Maybe<std::string>& idle,
                          const Maybe<std::string>& hey) {
    BGSprite::construct(sprite.value_or("christmas/bottomBop"), atX, atY, 0.9, 0.9,
                        {idle.value_or("Bottom Level Boppers Idle")});
    animation->addByPrefix("hey", hey.value_or("Bottom Level Boppers HEY"), 24, false);
}

void MallCrowd::update(double elapsed) {
    BGSprite::update(elapsed);
    if (heyTimer <= 0) return;
    // Stops at exactly 0, so the test below holds once: 0.01 s left less a 0.016 s frame gives 0,
    // the forced dance runs, and the next update returns early.
    heyTimer = std::max(heyTimer - elapsed, 0.0);
    if (heyTimer == 0) dance(true);
}

void MallCrowd::dance(bool force) {
    if (heyTimer <= 0) BGSprite::dance(force);
}

} // namespace states::stages::objects

CLASS(states::stages::objects::MallCrowd, "states.stages.objects.MallCrowd", ::objects::BGSprite) { MEMBERS(heyTimer); }
