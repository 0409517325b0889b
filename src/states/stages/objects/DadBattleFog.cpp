/*
 * Builds a group of two smoke sprites that drift in from opposite sides, fully transparent until
 * something outside raises the alpha.
 */
#include "states/stages/objects/DadBattleFog.hpp"

#include "engine/FlxG.hpp"
#include "objects/BGSprite.hpp"

namespace states::stages::objects {

void DadBattleFog::construct() {
    FlxTypedSpriteGroup::construct();
    set_alpha(0);
    set_blend(BlendMode::ADD);
    const auto random = FlxG::random;
    for (const bool left : {true, false}) {
        const double offsetY = random->float_(-20, 20);
        const auto smoke = make<::objects::BGSprite>("smoke", left ? -1350 : 1750, 660 + offsetY, 1.2, 1.05);
        smoke->setGraphicSize(int(smoke->width * random->float_(1.1, 1.22)));
        smoke->updateHitbox();
        // The left puff moves right and the right one moves left, at 15 to 22 pixels a second.
        smoke->velocity->set_x(left ? random->float_(15, 22) : random->float_(-15, -22));
        smoke->flipX = !left;
        // Velocity is applied in a sprite's update, which a group runs for active members.
        smoke->active = true;
        add(smoke);
    }
}

} // namespace states::stages::objects

CLASS(states::stages::objects::DadBattleFog, "states.stages.objects.DadBattleFog", FlxTypedSpriteGroup) {}
