// spirit on the stage and beside the health bar.
#include "figures/Spirit.hpp"
#include "kit/Character.hpp"
#include <algorithm>
#include <random>

namespace {

// It has broken out of the picture: strips of rows slip sideways, every second frame others.
void slip(const art::Canvas& canvas, int frame) {
    std::minstd_rand random(frame / 2 + 1);
    const auto below = [&](int n) { return int(random() % unsigned(n)); };
    constexpr int most = 3;
    for (int y = 0; y < canvas.height();) {
        const int strip = 2 + below(7), right = below(3) ? 0 : below(2 * most + 1) - most;
        for (const int end = std::min(canvas.height(), y + strip); y < end; y++) {
            uint32_t* row = canvas.row(y);
            if (right > 0) std::rotate(row, row + canvas.width() - right, row + canvas.width());
            else std::rotate(row, row - right, row + canvas.width());
        }
    }
    canvas.pixelsChanged();
}

} // namespace

void draw(const std::filesystem::path& assets) {
    art::draw(assets, {.name = "spirit",
                       .singer = {art::spirit, art::spiritPose},
                       .head = art::spiritHead,
                       .room = {.width = 76, .height = 70, .shadow = 18, .pixel = 6, .after = slip},
                       .color = 0x7B2FD0});
}
