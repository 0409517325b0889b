#pragma once

#include "core/Class.hpp"

class FlxCamera;
struct WidgetSearch;

// Anything that is updated and drawn.
class FlxBasic : public Object {
public:
    virtual void update(double /*elapsed*/) {}
    virtual void draw() {}
    virtual void kill();
    virtual void revive();
    void destroy() override;
    virtual void findWidget(WidgetSearch& /*search*/) {} // among its members

    // The cameras to draw on now: its own, else those of the nearest group around it, else the default ones.
    List<Ref<FlxCamera>> drawCameras() const;

    // The first of its cameras. Writing it leaves no other.
    Ref<FlxCamera> get_camera() const;
    Ref<FlxCamera> set_camera(const Ref<FlxCamera>& value);

    int ID = -1;
    bool exists = true, alive = true, active = true, visible = true;
    MaybeList<Ref<FlxCamera>> cameras;

    static inline const List<Ref<FlxCamera>>* enclosing = nullptr; // those of the groups being drawn or searched
};
