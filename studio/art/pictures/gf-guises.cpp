// gf on the limousine, in winter, with the marching band, and as pixel art.
#include "figures/Gf.hpp"
#include "kit/Character.hpp"

using namespace art;

void draw(const std::filesystem::path& assets) {
    const Room large{.width = 450, .height = 516, .size = .86, .shadow = 226};
    const Room small{.width = 76, .height = 86, .size = .86, .shadow = 40, .pixel = 6};
    const struct {
        const char* name;
        void (*figure)(Pen&, const Pose&);
        Room room;
    } guises[] = {{"gf-car", gfInWind, large},
                  {"gf-christmas", gfInWinter, large},
                  {"gf-tankmen", gfInBand, large},
                  {"gf-pixel", gf, small}};
    for (const auto& [name, figure, room] : guises) {
        const Singer singer{figure, gfPose};
        Character character({.name = name,
                             .image = name,
                             .room = room,
                             .camera = {-230, -55},
                             .shift = {room.pixel ? 72 : 75, 178},
                             .icon = "gf",
                             .color = 0xE8A152});
        character.add("danceLeft", BOP_FRAMES, [&](int i) { return singer.cel(gfDance(-1, i)); });
        character.add("danceRight", BOP_FRAMES, [&](int i) { return singer.cel(gfDance(1, i)); });
        character.add("cheer", CHEER_FRAMES, [&](int i) { return singer.cel(gfCheer(i)); });
        character.add("sad", 5, [&](int i) { return singer.cel(gfSad(i)); });
        character.write(assets);
    }
}
