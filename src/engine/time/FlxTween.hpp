#pragma once

#include "engine/time/FlxEase.hpp"
#include "engine/time/Timed.hpp"

class FlxSprite;

enum class FlxTweenType { ONESHOT, BACKWARD, LOOPING, PINGPONG, PERSIST };

class FlxTweenManager : public TimedManager {};

// Written `{.ease = FlxEase::quadOut, .startDelay = 0.5}` here, as a record in scripts.
struct TweenOptions {
    FlxTweenType type = FlxTweenType::ONESHOT;
    Function ease = {};
    double startDelay = 0, loopDelay = 0;
    Function onStart = {}, onUpdate = {}, onComplete = {}; // each gets the tween
    Function onFailure = {}; // gets the reason why the engine gives it up, instead of the log
};

// Where the properties shall arrive, by name or by path: `{{"alpha", 0}, {"scale.x", 2}}`.
struct TweenValues : std::vector<std::pair<std::string, double>> {
    using vector::vector;
};

template <> struct Convert<TweenOptions> { static TweenOptions to(const Value& value); };
template <> struct Convert<TweenValues> { static TweenValues to(const Value& value); };

// Moves a value from one place to another in a given time.
class FlxTween : public Timed {
public:
    static Ref<FlxTween> tween(const Value& object, const TweenValues& values, double duration,
                               const TweenOptions& options = {});
    static Ref<FlxTween> num(double from, double to, double duration, const TweenOptions& options = {},
                             const Function& set = {});
    static Ref<FlxTween> color(const Ref<FlxSprite>& sprite, double duration, int from, int to,
                               const TweenOptions& options = {});
    // Without a manager: whoever holds it steps it.
    static Ref<FlxTween> own(double from, double to, double duration, const Function& set);

    // Ends all that move this object; with names only those that move one of these properties.
    static void cancelTweensOf(const Value& object, const List<std::string>& names = List<std::string>(Null()));
    static Ref<FlxTween> angle(const Ref<FlxSprite>& sprite, double from, double to, double duration,
                               const TweenOptions& options = {});

    void update(double elapsed) override;
    void cancel() override;

    double get_percent() const { return duration > 0 ? std::clamp((passed - delay) / duration, 0.0, 1.0) : 1; }
    Function get_onComplete() const { return options.onComplete; }
    Function set_onComplete(const Function& value) { return options.onComplete = value; }
    double duration = 0;

    static inline Always<FlxTweenManager> globalManager; // the game makes it and steps it

protected:
    // Reads the start values, once, when the first delay is over. An error ends the tween.
    virtual void readStart() {}
    // Both ends are given exactly.
    virtual void apply(double ratio) = 0;
    virtual void letGo() {}
    virtual bool moves(const Value& /*object*/, const List<std::string>& /*names*/) const { return false; }

private:
    static Ref<FlxTween> launch(const Ref<FlxTween>& tween, double duration, const TweenOptions& options);
    bool beginRound();
    void endRound();

    TweenOptions options;
    double passed = 0; // of the present round, its delay included
    double delay = 0;
    bool backward = false, hasStart = false, running = false;
};
