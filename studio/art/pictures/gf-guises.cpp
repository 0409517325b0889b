// gf on the limousine, in winter, with the marching band, and as pixel art.
#include "figures/Gf.hpp"
#include "kit/Character.hpp"

using namespace art;

// Writes one sheet for each of four guises of gf, with the same four animations in each. A row
// gives a figure function and a pixel size, 0 where left out; a Singer joins the function to
// gfPose, and the Character gathers the cels before it is written.
void draw(const std::filesystem::path& assets) {
    const struct {
        const char* name;
        void (*figure)(Pen&, const Pose&);
        double pixel = 0;
    } guises[] = {{"gf-car", gfInWind}, {"gf-christmas", gfInWinter}, {"gf-tankmen", gfInBand}, {"gf-pixel", gf, 6}};
    for (const auto& [name, figure, pixel] : guises) {
        const Singer singer{figure, gfPose};
        Character character(gfSheet(name, pixel));
        character.add("danceLeft", BOP_FRAMES, [&](int i) { return singer.cel(gfDance(-1, i)); });
        character.add("danceRight", BOP_FRAMES, [&](int i) { return singer.cel(gfDance(1, i)); });
        character.add("cheer", CHEER_FRAMES, [&](int i) { return singer.cel(gfCheer(i)); });
        character.add("sad", 5, [&](int i) { return singer.cel(gfSad(i)); });
        character.write(assets);
    }
}
