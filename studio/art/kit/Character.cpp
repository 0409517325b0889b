#include "kit/Character.hpp"
#include <fstream>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace art {

namespace {
constexpr int reach = 280; // how far a gesture may leave the box
}

void shadow(cairo_t* cr, Point at, double radius, Color color) {
    oval(at.x, at.y, radius, radius * .13).trace(cr);
    setColor(cr, color);
    cairo_fill(cr);
}

void expectWhole(const Canvas& canvas, const std::string& name) {
    const int right = canvas.width() - 1, bottom = canvas.height() - 1;
    bool cut = false;
    for (int x = 0; x <= right; x++) cut |= canvas.row(0)[x] || canvas.row(bottom)[x];
    for (int y = 0; y <= bottom; y++) cut |= canvas.row(y)[0] || canvas.row(y)[right];
    if (cut) throw std::runtime_error(name + ": reaches out of its canvas");
}

void Character::add(const std::string& animation, const std::string& frames, int count, const Motion& motion,
                    bool loop) {
    animations.push_back({animation, frames, loop});
    for (int i = 0; i < count; i++) {
        const Canvas canvas(sheet.width + 2 * reach, sheet.height + 2 * reach);
        const Point soles{reach + sheet.width / 2.0, reach + double(sheet.height)};
        const Cel cel = motion(i);
        shadow(canvas, soles, sheet.shadow, sheet.floor);
        stand(canvas, soles, cel.figure, {sheet.size, sheet.left, 1 / sheet.size, cel.gloom});
        expectWhole(canvas, sheet.name + ", " + frames);
        atlas.add(frames, canvas, reach);
    }
}

void Character::write(const std::filesystem::path& assets) const {
    atlas.write(assets / "shared/images/characters" / sheet.image);
    writeFile(assets / "shared/characters" / (sheet.name + ".json"));
}

void Character::writeFile(const std::filesystem::path& path) const {
    using json = nlohmann::ordered_json;
    json list = json::array();
    for (const Animation& a : animations)
        list.push_back({{"anim", a.name},
                        {"name", a.frames + "0"}, // with its first digit: other names may begin alike
                        {"fps", 24},
                        {"loop", a.loop},
                        {"indices", json::array()},
                        {"offsets", {0, 0}}});
    const json file{{"animations", list},
                    {"image", "characters/" + sheet.image},
                    {"scale", 1},
                    {"position", sheet.position},
                    {"camera_position", sheet.camera},
                    {"healthicon", sheet.icon},
                    {"sing_duration", 4},
                    {"flip_x", sheet.left},
                    {"healthbar_colors", {sheet.color >> 16, sheet.color >> 8 & 255, sheet.color & 255}},
                    {"vocals_file", ""},
                    {"no_antialiasing", false},
                    {"_editor_isPlayer", sheet.left}};
    std::filesystem::create_directories(path.parent_path());
    std::ofstream out(path);
    if (!(out << file.dump(1, '\t') << std::endl)) throw std::runtime_error(path.string() + ": can't be written");
}

} // namespace art
