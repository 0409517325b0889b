// pico on the stage, in the story menu and beside the health bar.
#include "figures/Pico.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "pico",
                       .singer = {art::pico, art::picoPose},
                       .head = art::picoHead,
                       .room = {.width = 400, .height = 390},
                       .color = 0xF2633D,
                       .menu = .7});
}
