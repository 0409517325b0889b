// The twins on the stage, in the story menu and beside the health bar.
#include "figures/Spooky.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "spooky",
                       .singer = {art::spooky, art::spookyPose},
                       .head = art::spookyHead,
                       .room = {.width = 400, .height = 360, .shadow = 150},
                       .color = 0x9A72C7,
                       .menu = .6,
                       .scared = art::spookyScared});
}
