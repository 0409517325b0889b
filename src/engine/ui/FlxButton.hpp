#pragma once

#include "engine/text/FlxText.hpp"
#include "engine/ui/Widget.hpp"

// A key with a caption. Its colour dyes it.
class FlxButton : public Widget {
public:
    void construct(double x = 0, double y = 0, const std::string& text = "", const Function& onClick = {});
    void draw() override;
    void destroy() override;
    void click(double x, double y) override;
    int set_color(int value) override { return FlxSprite::set_color(value); } // not that of the label

    Always<FlxText> label;
    List<Ref<FlxPoint>> labelOffsets; // at rest, under the pointer, pressed
    Function onClick;

protected:
    void paint(Painter& painter) override;
};

class FlxUIButton : public FlxButton {};
