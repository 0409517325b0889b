// dad on the stage, in the story menu and beside the health bar; and in winter.
#include "figures/Dad.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::Opponent dad{.name = "dad",
                      .singer = {art::dad, art::dadPose},
                      .head = art::dadHead,
                      .room = {.width = 400, .height = 534, .size = .92},
                      .color = 0x5A55C9,
                      .menu = .6};
    art::draw(assets, dad);
    dad.name = "dad-christmas", dad.guiseOf = "dad", dad.singer.draw = art::dadInWinter, dad.menu = 0;
    art::draw(assets, dad);
}
