// senpai on the stage, in the story menu and beside the health bar.
#include "figures/Senpai.hpp"
#include "kit/Character.hpp"

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "senpai",
                       .singer = {art::senpai, art::senpaiPose},
                       .head = art::senpaiHead,
                       .room = {.width = 68, .height = 88, .shadow = 18, .pixel = 6},
                       .color = 0xFF86AE,
                       .menu = .62});
}
