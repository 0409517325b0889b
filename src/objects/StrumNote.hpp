#pragma once

#include "shaders/RGBPalette.hpp"

namespace objects {

// The receptor of a lane. Notes follow its place, direction and alpha.
class StrumNote : public FlxSprite {
public:
    void construct(double x = 0, double y = 0, int lane = 0, int player = 0);
    void update(double elapsed) override;

    void reloadNote();
    void postAddedToGroup();
    void playAnim(const std::string& name, bool force = false);
    std::string set_texture(const std::string& value);

    Always<shaders::RGBShaderReference> rgbShader;
    Ref<shaders::RGBShaderReference> set_rgbShader(const Value& value);
    double resetAnim = 0; // seconds until it rests again, 0 for never
    int noteData = 0;
    double direction = 90; // degrees in which its notes lie
    bool downScroll = false;
    bool sustainReduce = true; // held notes end at the receptor
    int player = 0;
    Watched<std::string, StrumNote> texture;
    bool useRGBShader = true;

private:
    void addAnimations();
    void addPixelAnimations();
};

} // namespace objects
