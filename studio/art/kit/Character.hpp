#pragma once
#include "kit/Atlas.hpp"
#include "kit/Pen.hpp"
#include "kit/Pose.hpp"
#include <array>

namespace art {

// One frame of a figure; `gloom` takes the lamp off it.
struct Cel {
    Figure figure;
    bool gloom = false;
};
using Motion = std::function<Cel(int frame)>;

// The box of a figure's frames: the room that it takes when idle, its soles in the middle of the lower edge. Gestures
// reach out of it. So a figure stands still whatever it does and whichever way it looks, and needs no offsets.
struct Room {
    int width, height;
    double size = 1;
    bool left = false;   // it looks left
    double weight = 1;   // of the lines
    double shadow = 110; // half its width on the floor
    Color floor = hex(0x2B1238, .42);
    int reach = 280;                                          // how far gestures may leave the box
    int below = 0;                                            // from the soles to the lower edge
    double pixel = 0;                                         // see Stance; width, height and shadow then count pixels
    void (*after)(const Canvas& canvas, int frame) = nullptr; // what happens to a finished picture
};
void addFrames(Atlas& atlas, const std::string& name, int count, const Room& room, const Motion& motion);

// A figure that sings.
struct Singer {
    void (*draw)(Pen&, const Pose&);
    Pose (*pose)(Dir);

    Cel cel(const Pose& pose, bool gloom = false) const;
};

// What a character file says beside its animations.
struct Sheet {
    std::string name, image; // "bf", "BOYFRIEND"
    Room room;
    std::array<int, 2> position{}, camera{};
    std::array<int, 2> shift{}; // the same as `position`, for figures that lose theirs when they stand in for others
    std::string icon;
    unsigned color;
};

// Draws a singer's atlas and writes its character file.
class Character {
public:
    explicit Character(const Sheet& sheet)
        : sheet(sheet) {}

    void add(const std::string& animation, int count, const Motion& motion, bool loop = false);
    void add(const std::string& animation, const std::string& frames, int count, const Motion& motion,
             bool loop = false);
    void addIdle(const Singer& singer);
    void addLanes(const Singer& singer);
    void write(const std::filesystem::path& assets) const;

private:
    struct Animation {
        std::string name, frames;
        bool loop;
    };
    void writeFile(const std::filesystem::path& path) const;

    Sheet sheet;
    Atlas atlas;
    std::vector<Animation> animations;
};

// The pose for a lane, 0 left to 3 right, of a figure that looks to one side.
Dir towards(int lane, bool left);

// A figure of the story menu: its atlas and its file. The menu shows it in a box of 300 x 370.
class MenuCharacter {
public:
    MenuCharacter(const std::string& name, const std::string& image, double size, bool left = false,
                  double shadow = 110);

    void addIdle(const std::string& frames, int count, const Motion& motion);
    void addConfirm(const std::string& frames, int count, const Motion& motion);
    void write(const std::filesystem::path& assets) const;

private:
    std::string name, image, idle, confirm;
    Room room;
    Atlas atlas;
};

// An icon's two heads, calm and losing, as large as both fit.
void writeIcon(const std::filesystem::path& assets, const std::string& name, const Figure& calm, const Figure& losing);

// The singer of a week: on the stage, beside the health bar and, with a size for it, in the story menu.
struct Opponent {
    std::string name;
    Singer singer;
    void (*head)(Pen&, const Pose&);
    Room room;
    unsigned color;
    std::string guiseOf{}; // whose icon it has; empty for one with its own
    double menu = 0;
    Pose (*scared)(int frame) = nullptr; // by thunder
};
void draw(const std::filesystem::path& assets, const Opponent& opponent);

void shadow(cairo_t* cr, Point at, double radius, Color color = hex(0x2B1238, .42));

} // namespace art
