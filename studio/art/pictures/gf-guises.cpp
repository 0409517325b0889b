// gf on the limousine, in winter, with the marching band, and as pixel art.
#include "figures/Gf.hpp"
#include "figures/Loudspeaker.hpp"
#include "kit/Character.hpp"

using namespace art;

void draw(const std::filesystem::path& assets) {
    const struct {
        const char* name;
        void (*figure)(Pen&, const Pose&);
        double size, pixel = 0;
    } guises[] = {{"gf-car", gfInWind, SITTING},
                  {"gf-christmas", gfInWinter, SITTING},
                  {"gf-tankmen", gfInBand, SITTING},
                  {"gf-pixel", gf, SITTING, 6}};
    for (const auto& [name, figure, size, pixel] : guises) {
        const Singer singer{figure, gfPose};
        Character character(onLoudspeaker(name, size, "gf", 0xE8A152, pixel));
        character.add("danceLeft", BOP_FRAMES, [&](int i) { return singer.cel(gfDance(-1, i)); });
        character.add("danceRight", BOP_FRAMES, [&](int i) { return singer.cel(gfDance(1, i)); });
        character.add("cheer", CHEER_FRAMES, [&](int i) { return singer.cel(gfCheer(i)); });
        character.add("sad", 5, [&](int i) { return singer.cel(gfSad(i)); });
        character.write(assets);
    }
}
