#pragma once

#include "engine/screens/FlxCamera.hpp"

class CameraFrontEnd : public Object {
public:
    Ref<FlxCamera> add(const Ref<FlxCamera>& camera, bool defaultDrawTarget = true);
    void reset(const Ref<FlxCamera>& camera = {});
    void setDefaultDrawTarget(const Ref<FlxCamera>& camera, bool value);

    // Around the drawing of a frame: in between, what is drawn on the cameras of the list gets onto the screen.
    void begin();
    void render();

    List<Ref<FlxCamera>> list;     // the last one on top
    List<Ref<FlxCamera>> defaults; // where things are drawn that name no camera

private:
    std::shared_ptr<platform::Texture> screen, otherScreen; // for filters of the whole game
};
