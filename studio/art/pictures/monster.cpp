// monster on the stage and beside the health bar.
#include "figures/Monster.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "monster",
                       .singer = {art::monster, art::monsterPose},
                       .head = art::monsterHead,
                       .room = {.width = 400, .height = 470, .shadow = 130},
                       .color = 0x34459E});
}
