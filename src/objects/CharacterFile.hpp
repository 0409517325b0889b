#pragma once

#include "backend/Fields.hpp"

namespace objects {

// An animation of a character file, with the place where it is drawn.
class CharacterAnimData : public backend::Fields {
public:
    using Fields::Fields;
    std::string anim() const { return get<std::string>("anim"); } // its name in the game
    std::string name() const { return get<std::string>("name"); } // the frames' prefix, or the symbol
    int fps() const { return data->get("fps").to<int>(); }
    bool loop() const { return data->get("loop").to<int>() != 0; }
    List<int> indices() const { return get("indices", List<int>()); }
    List<double> offsets() const { return get("offsets", List<double>()); }
    bool isNamed() const { return !anim().empty() && !data->get("name").isNull(); } // else it can't be played
};

// What a character file says. Without a list of colours the health bar is grey.
class CharacterFileData : public backend::Fields {
public:
    using Fields::Fields;
    std::string image() const { return get<std::string>("image"); }
    double scale() const { return data->get("scale").to<double>(); }
    List<double> position() const { return pair("position"); }
    List<double> camera_position() const { return pair("camera_position"); }
    std::string healthicon() const { return get<std::string>("healthicon", "face"); }
    double sing_duration() const { return data->get("sing_duration").to<double>(); }
    bool flip_x(bool absent = false) const { return get("flip_x", absent); }
    List<int> healthbar_colors() const {
        const auto colors = get("healthbar_colors", List<int>());
        return colors.size() > 2 ? colors : List<int>{161, 161, 161};
    }
    std::string vocals_file() const { return get<std::string>("vocals_file"); }
    Maybe<bool> _editor_isPlayer() const { return data->get("_editor_isPlayer").to<Maybe<bool>>(); }
    bool no_antialiasing() const { return get("no_antialiasing", false); }
    List<Value> animations() const { return get("animations", List<Value>()); }

private:
    List<double> pair(const char* name) const { return get(name, List<double>{0, 0}); }
};

// For who has no file (`missing`) that of the default character. An error where it can't be read.
CharacterFileData openCharacterFile(const std::string& name, bool& missing);
// Without errors: one that can't be read is a line in the log and holds nothing.
CharacterFileData readCharacterFile(const std::string& name, bool& failed);

} // namespace objects
