// dad on the stage, in the story menu and beside the health bar.
#include "figures/Dad.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "dad",
                       .singer = {art::dad, art::dadPose},
                       .head = art::dadHead,
                       .room = {.width = 400, .height = 534, .size = .92},
                       .color = 0x5A55C9,
                       .menu = .6});
}
