#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/text/FlxText.hpp"

namespace states {

// A mod in the list of the mods menu, with what its files say about it.
class ModItem : public FlxSpriteGroup {
public:
    void construct(const std::string& folder = "");

    static constexpr int iconSize = 150; // of a frame in the file
    // Shows a mod's icon: in frames, or whole when it is smaller than one.
    static void loadIcon(const Ref<FlxSprite>& sprite, const Ref<FlxGraphic>& graphic);

    void mark(bool marked);     // lays a light row behind it
    void showState(bool isOff); // whether the mod is switched on or off

    Ref<FlxSprite> selectBg, icon;
    Ref<FlxText> text;
    int totalFrames = 0; // of the icon, 0 when it stands still
    std::string name = "Unknown Mod", desc = "No description provided.";
    int iconFps = 10;
    int bgColor = int(0xFF665AFF);
    Ref<Record> pack;
    std::string folder = "unknownMod";
    bool mustRestart = false; // the game begins anew when it is moved or switched
    List<Value> settings{Null()};

private:
    void readSettings();
    void readPack();
    void addIcon();

    bool off = false;
};

} // namespace states
