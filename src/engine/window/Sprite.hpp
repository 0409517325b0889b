#pragma once

#include "engine/pictures/Shader.hpp"
#include "engine/window/EventDispatcher.hpp"
#include "engine/window/Graphics.hpp"
#include "platform/Geometry.hpp"

class Stage;

class LoaderInfo : public Object {
public:
    Ref<EventDispatcher> uncaughtErrorEvents = make<EventDispatcher>();
};

// A part of the picture above the game, in window pixels of its parent. It hears of every frame and of resizes while it
// hangs in the tree.
class Sprite : public EventDispatcher {
public:
    void destroy() override;

    Ref<Sprite> addChild(const Ref<Sprite>& child);
    Ref<Sprite> removeChild(const Ref<Sprite>& child);
    bool contains(const Ref<Sprite>& child) const;
    Ref<Stage> get_stage() const;
    Ref<LoaderInfo> get_loaderInfo();
    Ref<Graphics> get_graphics();
    virtual void __enterFrame(double /*milliseconds*/) {}

    // Tells it and everything below it; children may come and go meanwhile.
    void broadcast(const Ref<Event>& event);
    void drawTree(const platform::Affine& parent);

    double x = 0, y = 0, scaleX = 1, scaleY = 1;
    bool visible = true;
    MaybeList<Ref<BitmapFilter>> filters;
    Value cacheBitmap, cacheBitmapData;

protected:
    virtual void draw(const platform::Affine& place);

private:
    int levels() const; // of itself and what lies below

    List<Ref<Sprite>> children;
    Weak<Sprite> parent;
    Ref<LoaderInfo> loaderInfo;
    Ref<Graphics> graphics;
};

// The root of the tree: the whole window.
class Stage : public Sprite {
public:
    int get_stageWidth() const;
    int get_stageHeight() const;
    Ref<Context3D> get_context3D() const { return make<Context3D>(); }

    std::string align = "tl", scaleMode = "noScale";
};

// openfl.Lib
class Lib {
public:
    static Ref<Sprite> get_current();
    static int getTimer();
    static void getURL(const std::string& url, const std::string& target = "_blank");
};
