#pragma once

#include "engine/objects/FlxObject.hpp"
#include "engine/window/Fit.hpp"
#include "engine/window/Sprite.hpp"

namespace platform {
class Gpu;
}

// A view into the world, drawn in the order of FlxG.cameras.list.
class FlxCamera : public FlxBasic {
public:
    static inline const int LOCKON = 0, SCREEN_BY_SCREEN = 1;

    void construct(int x = 0, int y = 0, int width = 0, int height = 0, Or<double, 1.0> zoom = {});
    void update(double elapsed) override;
    void destroy() override;

    // Without a rate the present one stays.
    void follow(const Ref<FlxObject>& target, int style = LOCKON, const Maybe<double>& lerp = {});
    void snapToTarget();
    void focusOn(const Ref<FlxPoint>& point);
    void flash(int color, double duration, const Function& onComplete = {}, bool force = false);
    void fade(int color, double duration, bool fadeIn = false, const Function& onComplete = {}, bool force = false);
    void shake(double intensity, double duration, const Function& onComplete = {}, Or<bool, true> force = {},
               Or<FlxAxes, FlxAxes::XY> axes = {});
    void stopFX(); // flash, fade and shake
    void setFilters(const List<Ref<BitmapFilter>>& value) { filters = value; }

    void updateFollow();
    void updateScroll();
    void updateFlash(double elapsed);
    void updateFade(double elapsed);
    void updateFlashSpritePosition();
    void updateShake(double elapsed);
    Ref<FlxPoint> bindScrollPos(const Ref<FlxPoint>& point) const; // moves the point into the bounds

    double set_zoom(double value) { return zoom = value == 0 ? 1 : value; }
    double set_alpha(double value) { return alpha = std::clamp(value, 0.0, 1.0); }
    virtual double set_followLerp(double value);
    double get_viewMarginX() const { return (width - width / zoom) / 2; }
    double get_viewMarginY() const { return (height - height / zoom) / 2; }

    double x = 0, y = 0, angle = 0;
    int width = 0, height = 0;
    Always<FlxPoint> scroll = make<FlxPoint>();
    Watched<double, FlxCamera> zoom{1}, alpha{1};
    int bgColor = int(0xFF000000);
    Ref<FlxObject> target;
    Always<FlxPoint> targetOffset = make<FlxPoint>(), followLead = make<FlxPoint>();
    Ref<FlxRect> deadzone, scrollBounds;
    int style = LOCKON;
    double followLerp = 1; // written by set_followLerp
    MaybeList<Ref<BitmapFilter>> filters;
    bool filtersEnabled = true;
    Always<Sprite> flashSprite = make<Sprite>(); // carries the filters in use and the shaken position
    Always<FlxPoint> _scrollTarget = make<FlxPoint>(), _point = make<FlxPoint>();
    Ref<FlxPoint> _lastTargetPosition;

    // Drawing. The front end opens each camera's list at the start of a frame and renders them in order; only in
    // between is a camera on show. `screen` leads from logical pixels to those of the window.
    void begin(const Fit& fit);
    void render(platform::Gpu& gpu, const std::shared_ptr<platform::Texture>& screen = nullptr); // null: the window
    bool onShow() const { return drawing; }
    platform::DrawList& list() { return quads; }
    const platform::Affine& view() const { return toTarget; }   // from the view to the target
    const platform::Rect& canvasArea() const { return canvas; } // the view on the target
    // Whether a picture of that size, placed so, reaches into the view.
    bool sees(const platform::Affine& place, double width, double height) const;
    // Each draws the whole picture anew, from one texture into the other.
    static void applyFilters(const List<Ref<BitmapFilter>>& filters, platform::Gpu& gpu,
                             std::shared_ptr<platform::Texture>& picture, std::shared_ptr<platform::Texture>& other);
    // Covers the view with a colour, over what was drawn before.
    void fill(int color, double strength = 1);

protected:
    // Sets `_scrollTarget` to where the view should be.
    void aim();
    // Goes that share of the way there.
    void approach(double share);
    // All of `update` but following the target.
    void updateView(double elapsed);

private:
    struct Effect {
        int color = 0;
        double strength = 0, duration = 0;
        bool running = false, vanishes = true;
        Function onComplete;

        void start(int color, double duration, bool vanishes, const Function& onComplete);
        void update(double elapsed);
    };
    Effect flashing, fading;

    double shaking = 0, shakeIntensity = 0;
    FlxAxes shakeAxes = FlxAxes::XY;
    Function shakeDone;

    platform::DrawList quads;
    bool drawing = false;
    platform::Affine toTarget;
    platform::Rect area;                                      // of the view, on the window
    platform::Rect canvas;                                    // of the view, on the target
    std::shared_ptr<platform::Texture> picture, otherPicture; // targets of its own, when it needs them
};
