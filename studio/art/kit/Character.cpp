/*
 * Turns posed figures into the game's files: sprite sheets, their JSON descriptions and health
 * icons. A Singer makes a Cel from a pose, a Motion gives the Cel for a frame number, and
 * addFrames() draws these into an Atlas. Character and MenuCharacter each gather animations and
 * write them at the end, so everything must be added before write(). The last function runs all of
 * this for one opponent.
 */
#include "kit/Character.hpp"
#include "kit/Json.hpp"
#include <algorithm>
#include <stdexcept>

namespace art {

void shadow(cairo_t* cr, Point at, double radius, Color color) {
    oval(at.x, at.y, radius, radius * .13).trace(cr);
    setColor(cr, color);
    cairo_fill(cr);
}

namespace {
// A drawing that touches the border counts as cut off, since nothing shows whether it went on. An
// empty canvas fails as well, because its box starts at 0.
void expectWhole(const Canvas& canvas, const std::string& name) {
    const Canvas::Bounds box = canvas.bounds();
    if (!box.left || !box.top || box.right == canvas.width() || box.bottom == canvas.height())
        throw std::runtime_error(name + ": reaches out of its canvas and is cut off");
}
} // namespace

void addFrames(Atlas& atlas, const std::string& name, int count, const Room& room, const Motion& motion) {
    const int reach = room.reach;
    for (int i = 0; i < count; i++) {
        const Canvas canvas(room.width + 2 * reach, room.height + 2 * reach);
        // The figure stands in the middle of the room, `below` above its lower edge. A menu room
        // of 300 by 370 with 20 below puts the soles at (150, 350), plus the reach on both axes.
        const Point soles{reach + room.width / 2.0, reach + double(room.height - room.below)};
        const Cel cel = motion(i);
        // Called once per frame and in order.
        if (room.pixel) cairo_set_antialias(canvas, CAIRO_ANTIALIAS_NONE);
        // Shadow, figure, extras: each covers the one before. Antialiasing is switched off ahead
        // of all three, so the shadow gets hard edges too.
        shadow(canvas, soles, room.shadow, room.floor);
        // The weight is divided by the size to make up for the scaling, so lines come out equally
        // thick at any size.
        stand(canvas, soles, cel.figure, {room.size, room.left, room.weight / room.size, cel.gloom, room.pixel});
        if (room.after) room.after(canvas, i);
        // Checks the canvas with its reach: a figure may leave the room, but not the margin around
        // it.
        expectWhole(canvas, name);
        atlas.add(name, canvas, reach);
    }
}

Cel Singer::cel(const Pose& pose, bool gloom) const {
    // Captures copies of the function and the pose, so the cel stays valid after a temporary pose
    // such as the result of bop() is gone.
    return {[draw = draw, pose](Pen& pen) { draw(pen, pose); }, gloom};
}

// For a figure that faces left, lanes 0 and 3 change places: lane 0 becomes Front, as left is then
// ahead of it. Up and down stay. The lane must be 0 to 3.
Dir towards(int lane, bool left) {
    constexpr Dir right[] = {Dir::Back, Dir::Down, Dir::Up, Dir::Front};
    const bool aside = lane == 0 || lane == 3;
    return right[left && aside ? 3 - lane : lane];
}

void Character::add(const std::string& animation, int count, const Motion& motion, bool loop) {
    add(animation, animation, count, motion, loop);
}
// The animation's name and that of its frames may differ; the description links the two.
void Character::add(const std::string& animation, const std::string& frames, int count, const Motion& motion,
                    bool loop) {
    animations.push_back({animation, frames, loop});
    addFrames(atlas, frames, count, sheet.room, motion);
}
void Character::addIdle(const Singer& singer) {
    const Pose idle = singer.pose(Dir::Idle);
    add("idle", BOP_FRAMES, [&](int i) { return singer.cel(bop(idle, i)); });
}
void Character::addLanes(const Singer& singer) {
    constexpr const char* names[] = {"singLEFT", "singDOWN", "singUP", "singRIGHT"};
    const Pose idle = singer.pose(Dir::Idle);
    for (int lane = 0; lane < 4; lane++) {
        // The lanes go from left to right on screen, so the direction depends on which way the
        // figure faces.
        const Pose pose = singer.pose(towards(lane, sheet.room.left));
        add(names[lane], SING_FRAMES, [&](int i) { return singer.cel(sing(idle, pose, i)); });
    }
}

void Character::write(const std::filesystem::path& assets) const {
    atlas.write(assets / "shared/images/characters" / sheet.image);
    writeFile(assets / "shared/characters" / (sheet.name + ".json"));
}

void Character::writeFile(const std::filesystem::path& path) const {
    // Enlarging happens around the middle of the frame; this moves the figure back to its place.
    const int scale = sheet.room.pixel ? int(sheet.room.pixel) : 1;
    // For a frame 40 wide at scale 6 this is 40 * -5 / 2 = -100; at scale 1 it is 0.
    const auto back = [&](int length) { return length * (1 - scale) / 2; };
    json list = json::array();
    for (const Animation& a : animations)
        list.push_back(
            {{"anim", a.name},
             {"name", a.frames + "0"}, // with its first digit: other names may begin alike
             {"fps", 24},
             {"loop", a.loop},
             {"indices", json::array()},
             {"offsets", {back(sheet.room.width) - sheet.shift[0], back(sheet.room.height) - sheet.shift[1]}}});
    // The shift is taken from the offsets above and added to the camera here, so change both
    // together. The colour is split into red, green and blue, 0x123456 into 18, 52 and 86; it must
    // have no bits above these, as red isn't masked.
    const json file{{"animations", list},
                    {"image", "characters/" + sheet.image},
                    {"scale", scale},
                    {"position", sheet.position},
                    {"camera_position", {sheet.camera[0] + sheet.shift[0], sheet.camera[1] + sheet.shift[1]}},
                    {"healthicon", sheet.icon},
                    {"sing_duration", 4},
                    {"flip_x", sheet.room.left},
                    {"healthbar_colors", {sheet.color >> 16, sheet.color >> 8 & 255, sheet.color & 255}},
                    {"vocals_file", ""},
                    {"no_antialiasing", sheet.room.pixel > 0},
                    {"_editor_isPlayer", sheet.room.left}};
    writeJson(path, file);
}

MenuCharacter::MenuCharacter(const std::string& name, const std::string& image, double size, bool left, double shadow)
    : name(name)
    , image(image)
    , room{.width = 300, .height = 370, .size = size, .left = left, .weight = .8, .shadow = shadow, .below = 20} {}
void MenuCharacter::addIdle(const std::string& frames, int count, const Motion& motion) {
    // The assignment inside the call also keeps the name for write().
    addFrames(atlas, idle = frames, count, room, motion);
}
void MenuCharacter::addConfirm(const std::string& frames, int count, const Motion& motion) {
    addFrames(atlas, confirm = frames, count, room, motion);
}
void MenuCharacter::write(const std::filesystem::path& assets) const {
    const std::filesystem::path folder = assets / "shared/images/menucharacters";
    atlas.write(folder / image);
    writeJson(folder / (name + ".json"), {{"image", image},
                                          {"idle_anim", idle},
                                          {"confirm_anim", confirm},
                                          {"flipX", false},
                                          {"scale", 1},
                                          {"position", {0, 0}}});
}

// In a song the score stands below the chin.
void writeIcon(const std::filesystem::path& assets, const std::string& name, const Figure& calm, const Figure& losing) {
    // The faces may take up 144 by 111 pixels, which leaves a margin at the sides and above.
    constexpr int side = 150, width = side - 6, chin = 117, height = chin - 6, middle = 400;
    const Figure faces[] = {calm, losing};
    Canvas::Bounds boxes[2];
    // Starting at 1 means that faces are shrunk but never enlarged. Both share the smaller size,
    // so the head doesn't jump when the icon changes.
    double size = 1;
    for (int i = 0; i < 2; i++) {
        const Canvas trial(2 * middle, 2 * middle);
        // A trial at full size to measure the face. If it is 288 by 200, the width allows .5 and
        // the height .555, so .5 wins.
        stand(trial, {middle, middle}, faces[i], {.weight = 1.8});
        boxes[i] = trial.bounds();
        size = std::min({size, double(width) / boxes[i].width(), double(height) / boxes[i].height()});
    }
    const Canvas sheet(2 * side, side);
    for (int i = 0; i < 2; i++) {
        // The middle of the lower edge, measured from the figure's origin. Taking it away, scaled,
        // puts that point on the chin line in the middle of each half, at x 75 and 225.
        const Point bottom{(boxes[i].left + boxes[i].right) / 2.0 - middle, double(boxes[i].bottom) - middle};
        stand(sheet, Point{side * (i + .5), chin} - bottom * size, faces[i], {.size = size, .weight = .9 / size});
    }
    expectWhole(sheet, name);
    sheet.write(assets / "shared/images/icons" / (name + ".png"));
}

void draw(const std::filesystem::path& assets, const Opponent& opponent) {
    constexpr double floor = 780; // below the place that stages give an opponent
    const Singer& singer = opponent.singer;
    const Room& room = opponent.room;
    // As it appears in the game, after pixel art has been enlarged.
    const double height = room.height * (room.pixel ? room.pixel : 1);
    const Pose idle = singer.pose(Dir::Idle), losing = missed(idle, idle);
    // An opponent in the guise of another uses that one's icon, so none is drawn for it below.
    const bool guise = !opponent.guiseOf.empty();
    const std::string icon = (guise ? opponent.guiseOf : opponent.name) + (room.pixel ? "-pixel" : "");

    Character character({.name = opponent.name,
                         .image = opponent.name,
                         .room = room,
                         .position = {0, int(floor - height)},
                         .camera = {0, int(height / 2 - 267)}, // one height for all
                         .icon = icon,
                         .color = opponent.color});
    character.addIdle(singer);
    character.addLanes(singer);
    if (opponent.scared) character.add("scared", 12, [&](int i) { return singer.cel(opponent.scared(i)); });
    character.write(assets);

    // The figure refers to its pose without copying it, so the pose must outlive writeIcon(), as
    // idle and losing do.
    const auto face = [&](const Pose& pose) { return [&](Pen& pen) { opponent.head(pen, pose); }; };
    if (!room.pixel && !guise) writeIcon(assets, icon, face(idle), face(losing)); // pixel art has its own

    if (!opponent.menu) return;
    std::string title = opponent.name;
    // The name mustn't be empty. "spooky" becomes "Menu_Spooky" and "M Spooky Idle".
    title[0] = char(std::toupper(title[0]));
    MenuCharacter figure(opponent.name, "Menu_" + title, opponent.menu);
    figure.addIdle("M " + title + " Idle", BOP_FRAMES, [&](int i) { return singer.cel(bop(idle, i)); });
    figure.write(assets);
}

} // namespace art
