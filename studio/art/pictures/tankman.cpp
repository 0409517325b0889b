// tankman on the stage, in the story menu and beside the health bar.
#include "figures/Tankman.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "tankman",
                       .singer = {art::tankman, art::tankmanPose},
                       .head = art::tankmanHead,
                       .room = {.width = 400, .height = 530},
                       .color = 0xE8456B,
                       .menu = .64});
}
