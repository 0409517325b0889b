// mom on the stage, in the story menu and beside the health bar.
#include "figures/Mom.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "mom",
                       .singer = {art::mom, art::momPose},
                       .head = art::momHead,
                       .room = {.width = 400, .height = 533, .size = .86},
                       .color = 0xE0348A,
                       .menu = .57});
}
