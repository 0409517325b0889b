// tankman on the stage, in the story menu and beside the health bar.
#include "figures/Tankman.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "tankman",
                       .singer = {art::tankman, art::tankmanPose},
                       .head = art::tankmanHead,
                       // With air above him the scenes before his songs look as high as the girl's hat.
                       .room = {.width = 400, .height = 610},
                       .color = 0xE8456B,
                       .menu = .64});
}
