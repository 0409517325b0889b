#pragma once

#include "engine/FlxCamera.hpp"

class CameraFrontEnd : public Object {
public:
    Ref<FlxCamera> add(const Ref<FlxCamera>& camera, bool defaultDrawTarget = true);
    void reset(const Ref<FlxCamera>& camera = {});
    void setDefaultDrawTarget(const Ref<FlxCamera>& camera, bool value);

    List<Ref<FlxCamera>> list;     // the last one on top
    List<Ref<FlxCamera>> defaults; // where things are drawn that name no camera
};
