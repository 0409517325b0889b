/*
 * Keeps a sprite's animations by name, with the current one in curAnim, and remembers which of the
 * sprite's frames is on show. The questions about what plays are answered from curAnim, so each of
 * them has to cope with its being null. Control also runs the other way: an animation calls show
 * with a place and durationOf to learn how long to stay there.
 */
#pragma once

#include "engine/animation/FlxAnimation.hpp"
#include "engine/pictures/FlxFrame.hpp"

class FlxSprite;

// Plays a sprite's animations.
class FlxAnimationController : public Object {
public:
    void construct(const Ref<FlxSprite>& owner = {});
    virtual void update(double elapsed);
    void destroy() override;

    void add(const std::string& name, const List<int>& frames, Or<double, 30.0> frameRate = {},
             Or<bool, true> looped = {}, bool flipX = false, bool flipY = false);
    void addByPrefix(const std::string& name, const std::string& prefix, Or<double, 30.0> frameRate = {},
                     Or<bool, true> looped = {}, bool flipX = false, bool flipY = false);
    void addByIndices(const std::string& name, const std::string& prefix, const List<int>& indices,
                      const std::string& postfix, Or<double, 30.0> frameRate = {}, Or<bool, true> looped = {},
                      bool flipX = false, bool flipY = false);
    void findByPrefix(const List<Ref<FlxFrame>>& list, const std::string& prefix, Or<bool, true> warn = {}) const;
    void copyFrom(const Ref<FlxAnimationController>& other);

    void play(const std::string& name, bool force = false, bool reversed = false, int frame = 0);
    void pause();
    void resume();
    void finish();
    Ref<FlxAnimation> getByName(const std::string& name) const;
    void remove(const std::string& name);
    void clear();
    // Comes from the controller's own field, so it has a value without a current animation too, 0
    // at first.
    int get_frameIndex() const { return shown; }
    int set_frameIndex(int value);

    // Of what plays, for those who ask here.
    Maybe<std::string> get_name() const { return curAnim ? *curAnim->name : Maybe<std::string>(); }
    Maybe<std::string> set_name(const Maybe<std::string>& value);
    // With nothing current this is true while get_paused is false, so whoever waits for an end
    // doesn't wait forever.
    bool get_finished() const { return !curAnim || curAnim->finished; }
    bool get_paused() const { return curAnim && curAnim->paused; }
    bool set_paused(bool value);
    int get_numFrames() const;
    Maybe<std::string> get_frameName() const;
    bool exists(const std::string& name) const { return bool(getByName(name)); }
    List<std::string> getNameList() const;
    void stop();
    void reset() {
        if (curAnim) curAnim->play(true, false, 0);
    }
    void reverse() {
        if (curAnim) curAnim->reverse();
    }

    // For its animations: puts that frame of the sprite's frames on show; how long it wants to stay, 0 if it doesn't
    // say.
    void show(int place);
    double durationOf(int place) const;

    Watched<Ref<FlxAnimation>, FlxAnimationController> curAnim;
    double timeScale = 1;
    Function finishCallback;
    Function callback; // hears of each new frame: the animation, the place in it and in the sprite's frames

private:
    void enter(const std::string& name, const List<int>& places, double frameRate, bool looped, bool flipX, bool flipY);
    Ref<FlxFramesCollection> frames() const;

    // Weak, so the controller doesn't keep its sprite alive; a strong reference would make a ring
    // with a sprite that holds its controller.
    Weak<FlxSprite> sprite;
    std::vector<Ref<FlxAnimation>> animations;
    int shown = 0;
};
