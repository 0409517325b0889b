// spirit on the stage and beside the health bar.
#include "figures/Spirit.hpp"
#include "kit/Character.hpp"
#include "kit/Dots.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "spirit",
                       .singer = {art::spirit, art::spiritPose},
                       .head = art::spiritHead,
                       .room = {.width = 76, .height = 70, .shadow = 18, .pixel = 6, .after = art::slip},
                       .color = 0x7B2FD0});
}
