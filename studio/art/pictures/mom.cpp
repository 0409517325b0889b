// mom on the stage, in the story menu and beside the health bar; and in winter.
#include "figures/Mom.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::Opponent mom{.name = "mom",
                      .singer = {art::mom, art::momPose},
                      .head = art::momHead,
                      .room = {.width = 400, .height = 533, .size = .86},
                      .color = 0xE0348A,
                      .menu = .57};
    art::draw(assets, mom);
    mom.name = "mom-christmas", mom.guiseOf = "mom", mom.singer.draw = art::momInWinter, mom.menu = 0;
    art::draw(assets, mom);
}
