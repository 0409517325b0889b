#pragma once

#include "engine/animation/FlxAnimationController.hpp"
#include "engine/objects/ColorTransform.hpp"
#include "engine/objects/FlxObject.hpp"
#include "engine/pictures/FlxGraphic.hpp"
#include "engine/pictures/Shader.hpp"

// An object with a picture. Without one it is legal everywhere and draws nothing.
class FlxSprite : public FlxObject {
public:
    ~FlxSprite() override;
    void construct(double x = 0, double y = 0, const Value& graphic = {});
    void update(double elapsed) override;
    void draw() override;
    void destroy() override;

    Ref<FlxSprite> loadGraphic(const Value& graphic, bool animated = false, int frameWidth = 0, int frameHeight = 0);
    Ref<FlxSprite> makeGraphic(int width, int height, Or<int, -1> color = {}, bool unique = false);
    void setGraphicSize(double width = 0, double height = 0);
    virtual void updateHitbox();
    void centerOffsets();
    Ref<FlxPoint> getGraphicMidpoint() const;

    virtual Ref<FlxFramesCollection> set_frames(const Ref<FlxFramesCollection>& value);
    virtual Ref<FlxFrame> set_frame(const Ref<FlxFrame>& value);
    virtual double set_alpha(double value);
    virtual int set_color(int value);
    virtual BlendMode set_blend(BlendMode value) { return blend = value; }
    virtual bool set_flipX(bool value) { return flipX = value; }
    virtual bool set_flipY(bool value) { return flipY = value; }
    virtual Ref<FlxRect> set_clipRect(const Ref<FlxRect>& value) { return clipRect = value; }
    Ref<FlxGraphic> get_graphic() const { return *frames ? *frames->parent : nullptr; }
    Ref<BitmapData> get_pixels() const { return *frames ? *frames->parent->bitmap : nullptr; }

    Watched<Ref<FlxFramesCollection>, FlxSprite> frames;
    Watched<Ref<FlxFrame>, FlxSprite> frame;               // the one on show
    Watched<int, FlxSprite> frameWidth{0}, frameHeight{0}; // its untrimmed size
    Always<FlxAnimationController> animation;
    // Points may be shared with other sprites.
    Always<FlxPoint> scale = make<FlxPoint>(1, 1);
    Always<FlxPoint> offset = make<FlxPoint>(), origin = make<FlxPoint>();
    Watched<double, FlxSprite> alpha{1};
    Watched<int, FlxSprite> color{-1};
    Always<ColorTransform> colorTransform = make<ColorTransform>(); // holds tint and alpha, too
    bool flipX = false, flipY = false, antialiasing = false;
    Watched<BlendMode, FlxSprite> blend{BlendMode::NORMAL};
    Ref<Shader> shader;
    Watched<Ref<FlxRect>, FlxSprite> clipRect;

protected:
    // Draws it into the view of one camera, which is on show.
    virtual void drawOn(FlxCamera& camera);
    void drawOnCameras();
    // Draws the frame on show at that place on the camera's target.
    void drawAt(FlxCamera& camera, const platform::Affine& place);

    // For sprites that draw something else than a frame:
    // the size of what is drawn; the hit box and the origin follow.
    void setFrameSize(int width, int height);
    // Where pixels of the unscaled picture land on the camera's target.
    platform::Affine placeOn(const FlxCamera& camera) const;
    // Texture, shader, blend mode and smoothing as the sprite has them; valid until the next call on any sprite.
    platform::Brush brushFor(const platform::Texture* texture) const;
    // A colour as it looks with the sprite's own tint and alpha.
    platform::Tint tintOf(int color) const;
    bool isShown() const { return colorTransform->alphaMultiplier > 0.002 || colorTransform->alphaOffset > 0; }

private:
    mutable double turnedBy = 0, cosine = 1, sine = 0; // of the angle, kept because it rarely changes
};
