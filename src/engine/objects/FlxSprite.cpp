/*
 * Gives an object a picture, and draws it through each camera on show. Loading ends in set_frames,
 * which moves the use count from the old picture to the new, clears the animation and fits the hit
 * box and origin. Drawing runs from draw to drawOn, which works out the placement and skips what
 * the camera doesn't see, then to drawAt, which passes frame, brush and tint to the camera's list.
 * Alpha and colour are held twice, as fields and as multipliers in the colour transform; the tint
 * comes from the transform.
 */
#include "engine/objects/FlxSprite.hpp"

#include "engine/screens/FlxCamera.hpp"

#include <cmath>
#include <numbers>

using platform::Affine;

void FlxSprite::construct(double atX, double atY, const Value& graphic) {
    FlxObject::construct(atX, atY);
    // Must exist before a graphic is loaded, because set_frames calls it.
    animation = make<FlxAnimationController>(this);
    if (!graphic.isNull()) loadGraphic(graphic);
}

FlxSprite::~FlxSprite() {
    // After destroy there are no frames left, so the use isn't given back twice.
    if (frames) frames->parent->use(-1);
}

// Keeps its parts, empty: whoever still moves, tints or animates it does no harm.
void FlxSprite::destroy() {
    // Goes first, as it still clears the animation, and gives back the use of the picture.
    set_frames(nullptr);
    animation->destroy();
    shader = nullptr;
    FlxObject::destroy();
}

void FlxSprite::update(double elapsed) {
    FlxObject::update(elapsed);
    animation->update(elapsed);
}

Ref<FlxSprite> FlxSprite::loadGraphic(const Value& source, bool animated, int cellWidth, int cellHeight) {
    const auto graphic = FlxGraphic::from(source);
    if (!graphic) return set_frames(nullptr), this;
    if (!animated) return set_frames(FlxImageFrame::fromGraphic(graphic)), this;
    // Without any size the cells are squares as high as the picture: 600 by 150 gives four cells
    // of 150. One size alone serves for both sides, but no side exceeds the picture's.
    const int side = cellWidth ? cellWidth : cellHeight ? cellHeight : graphic->get_height();
    if (!cellWidth) cellWidth = std::min(side, graphic->get_width());
    if (!cellHeight) cellHeight = std::min(side, graphic->get_height());
    set_frames(FlxTileFrames::fromGraphic(graphic, cellWidth, cellHeight));
    return this;
}

// Each has a bitmap of its own, which costs nothing until somebody draws on it.
Ref<FlxSprite> FlxSprite::makeGraphic(int newWidth, int newHeight, Or<int, -1> newColor, bool) {
    const auto bitmap = make<BitmapData>(newWidth, newHeight, newColor);
    set_frames(FlxImageFrame::fromGraphic(FlxGraphic::fromBitmapData(bitmap)));
    return this;
}

void FlxSprite::setGraphicSize(double newWidth, double newHeight) {
    // A side of 0 or less follows the other in proportion: a frame of 200 by 100 set to 50 and 0
    // gets the scale 0.25 both ways. An empty frame would mean a division by zero.
    if ((newWidth <= 0 && newHeight <= 0) || frameWidth == 0 || frameHeight == 0) return;
    const double scaleX = newWidth / frameWidth, scaleY = newHeight / frameHeight;
    scale->set(newWidth > 0 ? scaleX : scaleY, newHeight > 0 ? scaleY : scaleX);
}

void FlxSprite::updateHitbox() {
    set_width(std::abs(scale->x) * frameWidth);
    set_height(std::abs(scale->y) * frameHeight);
    // Scaling happens around the origin, so the offset makes up for the growth. A frame 100 wide
    // at scale 2 gets width 200 and offset -50, and the picture's left edge lands on x again.
    offset->set(-0.5 * (width - frameWidth), -0.5 * (height - frameHeight));
    origin->set(frameWidth * 0.5, frameHeight * 0.5);
}

void FlxSprite::centerOffsets() { offset->set((frameWidth - width) * 0.5, (frameHeight - height) * 0.5); }

Ref<FlxPoint> FlxSprite::getGraphicMidpoint() const {
    return make<FlxPoint>(x + frameWidth * 0.5, y + frameHeight * 0.5);
}

Ref<FlxFramesCollection> FlxSprite::set_frames(const Ref<FlxFramesCollection>& value) {
    const Ref<FlxFramesCollection> old = frames;
    // The new use is counted before the old one ends, so setting frames of the same picture again
    // doesn't drop its count in between.
    if (value) value->parent->use(1);
    frames = value;
    if (old) old->parent->use(-1);
    animation->clear();
    // Frame size and hit box keep their last values when the frames go.
    if (!value) {
        frame = nullptr;
        return nullptr;
    }
    // The frame has to be on show first, since set_frame stores the size that is read in the next
    // step.
    animation->show(0);
    setFrameSize(frameWidth, frameHeight);
    return value;
}

// Takes over the frame's size but leaves hit box and origin alone, so an animation with frames of
// different sizes doesn't disturb collisions.
Ref<FlxFrame> FlxSprite::set_frame(const Ref<FlxFrame>& value) {
    frame = value;
    if (!value) return nullptr;
    frameWidth = value->width;
    frameHeight = value->height;
    return value;
}

void FlxSprite::setFrameSize(int newWidth, int newHeight) {
    frameWidth = newWidth;
    frameHeight = newHeight;
    set_width(newWidth);
    set_height(newHeight);
    origin->set(newWidth * 0.5, newHeight * 0.5);
}

double FlxSprite::set_alpha(double value) {
    // Limits alpha to the range from 0 to 1; NaN fails the comparison and becomes 0.
    alpha = value > 0 ? std::min(value, 1.0) : 0;
    return colorTransform->alphaMultiplier = alpha;
}

int FlxSprite::set_color(int value) {
    color = value;
    // Only the lower three bytes count: 0xFF8000 gives 1, about 0.5 and 0. The default of -1 is
    // white and changes nothing.
    colorTransform->redMultiplier = (value >> 16 & 255) / 255.0;
    colorTransform->greenMultiplier = (value >> 8 & 255) / 255.0;
    colorTransform->blueMultiplier = (value & 255) / 255.0;
    return color;
}

void FlxSprite::draw() {
    if (!frame) return;
    // An alpha of 0.001 is too faint to be shown but above 0, so it loads the texture without
    // drawing. At exactly 0 not even that happens.
    if (!isShown()) {
        if (alpha > 0) frame->bitmap->texture(); // a way to load it early
        return;
    }
    drawOnCameras();
}

void FlxSprite::drawOnCameras() {
    for (const auto& camera : drawCameras())
        if (camera && camera->onShow()) drawOn(*camera);
}

void FlxSprite::drawOn(FlxCamera& camera) {
    const Affine place = placeOn(camera);
    if (camera.sees(place, frameWidth, frameHeight)) drawAt(camera, place);
}

void FlxSprite::drawAt(FlxCamera& camera, const Affine& place) {
    BitmapData& bitmap = *frame->bitmap;
    const auto plain = bitmap.plainColor();
    const auto& texture = bitmap.texture();
    // A plain colour travels in the tint and needs no texture. With neither of them there is
    // nothing to draw.
    if (plain || texture)
        frame->draw(camera.list(), brushFor(texture.get()), place, plain ? tintOf(*plain) : colorTransform->tint(),
                    (*clipRect).get());
}

platform::Tint FlxSprite::tintOf(int plain) const {
    // The top byte of the colour is its alpha, so 0x80FFFFFF on a sprite with alpha 0.5 ends up at
    // about 0.25.
    const auto own = platform::Tint::of(plain, (uint32_t(plain) >> 24) / 255.0);
    platform::Tint tint = colorTransform->tint();
    tint.red *= own.red;
    tint.green *= own.green;
    tint.blue *= own.blue;
    tint.alpha *= own.alpha;
    return tint;
}

platform::Brush FlxSprite::brushFor(const platform::Texture* texture) const {
    return {.texture = texture,
            .program = shader ? shader->program() : nullptr,
            .values = shader ? &shader->values() : nullptr,
            .blend = blendOf(blend),
            .smooth = antialiasing};
}

Affine FlxSprite::placeOn(const FlxCamera& camera) const {
    // The kept values start out right for angle 0, so an unturned sprite never computes them.
    if (turnedBy != angle) {
        turnedBy = angle;
        cosine = std::cos(angle * std::numbers::pi / 180);
        sine = std::sin(angle * std::numbers::pi / 180);
    }
    const double left = pixelPerfectPosition ? std::floor(x) : *x, top = pixelPerfectPosition ? std::floor(y) : *y;
    const double pivotX = origin->x, pivotY = origin->y, scaleX = scale->x, scaleY = scale->y;
    Affine place{cosine * scaleX, sine * scaleX, -sine * scaleY, cosine * scaleY, 0, 0};
    // Shifts the scaled and turned picture so that its origin stays put. At x 100 with origin 50
    // and scale 2, tx is 100 + 50 - 100 = 50, and pixel 50 lands on 150 as it would unscaled.
    place.tx = left - camera.scroll->x * scrollFactor->x - offset->x + pivotX - place.a * pivotX - place.c * pivotY;
    place.ty = top - camera.scroll->y * scrollFactor->y - offset->y + pivotY - place.b * pivotX - place.d * pivotY;

    const Ref<FlxAnimation>& playing = *animation->curAnim;
    // A flip of the sprite and one of its animation cancel out. The mirror is multiplied from the
    // right, so it acts within the frame before scale and rotation.
    if (flipX != (playing && playing->flipX)) place = place * Affine{-1, 0, 0, 1, double(frameWidth), 0};
    if (flipY != (playing && playing->flipY)) place = place * Affine{1, 0, 0, -1, 0, double(frameHeight)};
    return camera.view() * place;
}

CLASS(FlxSprite, "flixel.FlxSprite", FlxObject) {
    MEMBERS(frames, frame, frameWidth, frameHeight, graphic, pixels, animation, scale, offset, origin, alpha, color,
            colorTransform, flipX, flipY, antialiasing, blend, shader, clipRect, loadGraphic, makeGraphic,
            setGraphicSize, updateHitbox, centerOffsets, getGraphicMidpoint);
    GETTER(numFrames, [](FlxSprite& self) { return *self.frames ? int(self.frames->frames->size()) : 0; });
    METHOD(centerOrigin, [](FlxSprite& self) { self.origin->set(self.frameWidth * 0.5, self.frameHeight * 0.5); });
    METHOD(loadGraphicFromSprite, [](FlxSprite& self, const Ref<FlxSprite>& other) {
        // The frames must come first, since setting them clears the animation and would wipe out
        // what is copied next.
        self.set_frames(other->frames);
        self.animation->copyFrom(other->animation);
        return Ref(&self);
    });
    METHOD(setColorTransform, [](FlxSprite& self, Or<double, 1.0> red = {}, Or<double, 1.0> green = {},
                                 Or<double, 1.0> blue = {}, Or<double, 1.0> alpha = {}, double redOffset = 0,
                                 double greenOffset = 0, double blueOffset = 0, double alphaOffset = 0) {
        // Alpha takes the setter, which limits it and keeps the field in step. The other
        // multipliers go straight into the transform, and the color field stays as it was.
        self.set_alpha(alpha);
        ColorTransform& transform = *self.colorTransform;
        transform.redMultiplier = red;
        transform.greenMultiplier = green;
        transform.blueMultiplier = blue;
        transform.redOffset = redOffset;
        transform.greenOffset = greenOffset;
        transform.blueOffset = blueOffset;
        transform.alphaOffset = alphaOffset;
    });
}
