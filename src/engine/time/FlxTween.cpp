/*
 * Moves numbers, properties and colors over time. A factory fills a tween, and launch gives it its
 * options and adds it to globalManager. Each update waits for the delay, opens a round with
 * beginRound, turns the time into a ratio, eases it and hands it to apply, which each kind of
 * tween defines; at full time it calls endRound. Setters and callbacks may cancel the tween on the
 * way, so finished is asked again after them.
 */
#include "engine/time/FlxTween.hpp"

#include "engine/FlxG.hpp"
#include "engine/objects/FlxSprite.hpp"

#include <cmath>

namespace {
// from + (to - from) may miss the goal by a rounding error, so the end is returned as given.
double between(double from, double to, double ratio) { return ratio == 1 ? to : from + (to - from) * ratio; }

class NumberTween : public FlxTween {
public:
    double from = 0, to = 0;
    Function set;

private:
    void apply(double ratio) override {
        if (set) set(between(from, to, ratio));
    }
    void letGo() override { set = nullptr; }
};

// Moves properties of an object, named by path. The paths are resolved in readStart, when the
// delay is over, so each property starts from the value it has then.
class PropertyTween : public FlxTween {
public:
    Value object;
    TweenValues values;

private:
    // A property found by its path. What its class lists is looked up once, the rest by name each time.
    struct Property {
        Value owner;
        std::string name;
        const Member* member;
        double from, to;

        Value get() const { return member ? member->value(owner.asReference()) : owner.get(name); }
        void set(double value) const { member ? member->set(owner.asReference(), value) : owner.set(name, value); }
    };

    // For "scale.x" the owner is what the object has as scale, and the name is x. The checks
    // happen here, before the first write, so a wrong path fails before anything has moved.
    Property find(const std::string& path, double to) const {
        Value owner = object;
        size_t start = 0;
        for (size_t dot; (dot = path.find('.', start)) != std::string::npos; start = dot + 1)
            owner = owner.get(path.substr(start, dot - start));
        const std::string name = path.substr(start);
        Property property{owner, name, owner.member(name), 0, to};
        const Value now = property.get();
        if (!now.isNumber()) throw Error(path + " of " + object.toString() + " is no number");
        if (property.member && !property.member->set)
            throw Error(path + " of " + object.toString() + " can't be written");
        property.from = now.asNumber();
        return property;
    }
    void readStart() override {
        for (const auto& [path, to] : values) properties.push_back(find(path, to));
    }
    void apply(double ratio) override {
        for (size_t i = 0; i < properties.size(); ++i) {
            const Property property = properties[i]; // its setter may end this tween
            property.set(between(property.from, property.to, ratio));
        }
    }
    void letGo() override {
        object = nullptr;
        properties.clear();
    }
    // Names are compared with the whole path: "scale.x" is found by "scale.x", not by "x".
    bool moves(const Value& wanted, const List<std::string>& names) const override {
        return object == wanted &&
               (!names || std::ranges::any_of(values, [&](const auto& value) { return names.contains(value.first); }));
    }

    std::vector<Property> properties;
};

class ColorTween : public FlxTween {
public:
    Ref<FlxSprite> sprite;
    uint32_t from = 0, to = 0;

private:
    void apply(double ratio) override {
        if (!sprite) return;
        uint32_t color = 0;
        for (int shift = 0; shift < 32; shift += 8) {
            // Each byte is mixed by itself: half way from 0 to 255 is 127.5, cut down to 127. A
            // curve may overshoot, and the clamp below keeps a byte from spilling into its
            // neighbours.
            const double channel = between(from >> shift & 255, to >> shift & 255, ratio);
            color |= uint32_t(std::clamp(channel, 0.0, 255.0)) << shift;
        }
        const Value target = sprite;
        target.set("color", color);
        target.set("alpha", (color >> 24) / 255.0);
    }
    void letGo() override { sprite = nullptr; }
    bool moves(const Value& object, const List<std::string>& names) const override {
        return Value(sprite) == object && (!names || names.contains("color"));
    }
};
} // namespace

// onFailure isn't read from a script's record, so such a tween reports its failure to the log.
TweenOptions Convert<TweenOptions>::to(const Value& value) {
    if (value.isNull()) return {};
    return {
        .type = value.get("type").to<FlxTweenType>(),
        .ease = value.get("ease").to<Function>(),
        .startDelay = value.get("startDelay").to<double>(),
        .loopDelay = value.get("loopDelay").to<double>(),
        .onStart = value.get("onStart").to<Function>(),
        .onUpdate = value.get("onUpdate").to<Function>(),
        .onComplete = value.get("onComplete").to<Function>(),
    };
}

TweenValues Convert<TweenValues>::to(const Value& value) {
    TweenValues values;
    if (const auto record = value.to<Ref<Record>>())
        for (const Dict::Entry& entry : record->entries.all())
            if (entry.live) values.emplace_back(entry.key.toString(), entry.value.to<double>());
    return values;
}

Ref<FlxTween> FlxTween::launch(const Ref<FlxTween>& tween, double duration, const TweenOptions& options) {
    tween->duration = duration;
    tween->options = options;
    tween->delay = options.startDelay;
    tween->backward = options.type == FlxTweenType::BACKWARD;
    globalManager->add(tween);
    return tween;
}

Ref<FlxTween> FlxTween::tween(const Value& object, const TweenValues& values, double duration,
                              const TweenOptions& options) {
    const auto tween = make<PropertyTween>();
    tween->object = object;
    tween->values = values;
    return launch(tween, duration, options);
}

Ref<FlxTween> FlxTween::num(double from, double to, double duration, const TweenOptions& options, const Function& set) {
    return launch(own(from, to, duration, set), duration, options);
}

Ref<FlxTween> FlxTween::angle(const Ref<FlxSprite>& sprite, double from, double to, double duration,
                              const TweenOptions& options) {
    // Set at once, so the sprite is turned to from during the delay already; the tween reads its
    // start from the sprite when the delay is over.
    sprite->set_angle(from);
    return tween(sprite, {{"angle", to}}, duration, options);
}

void FlxTween::cancelTweensOf(const Value& object, const List<std::string>& names) {
    globalManager->forEach([=](const Ref<FlxTween>& tween) {
        if (tween->moves(object, names)) tween->cancel();
    });
}

// Gets neither options nor a manager: with the default delay of 0 the first update already moves
// it. num passes the result on to launch, which adds both.
Ref<FlxTween> FlxTween::own(double from, double to, double duration, const Function& set) {
    const auto tween = make<NumberTween>();
    tween->from = from;
    tween->to = to;
    tween->set = set;
    tween->duration = duration;
    return tween;
}

Ref<FlxTween> FlxTween::color(const Ref<FlxSprite>& sprite, double duration, int from, int to,
                              const TweenOptions& options) {
    const auto tween = make<ColorTween>();
    tween->sprite = sprite;
    tween->from = uint32_t(from);
    tween->to = uint32_t(to);
    return launch(tween, duration, options);
}

void FlxTween::update(double elapsed) {
    // Keeps the tween alive when a callback drops the last other reference to it.
    const Ref<FlxTween> self = this;
    passed += elapsed;
    if (passed < delay || finished) return;
    if (!running && !beginRound()) return;
    const double t = duration > 0 ? std::min((passed - delay) / duration, 1.0) : 1;
    // The ease isn't asked at the end: expoOut would give 1023/1024 for 1 and miss the goal.
    const double eased = t == 1 || !options.ease ? t : options.ease(t).to<double>();
    apply(backward ? 1 - eased : eased);
    if (options.onUpdate && !finished) options.onUpdate(self);
    if (t == 1 && !finished) endRound();
}

// Whether it still runs after that.
bool FlxTween::beginRound() {
    running = true;
    // Later rounds keep the first start values, so a loop repeats the same way instead of starting
    // where it arrived.
    if (!std::exchange(hasStart, true)) try {
            readStart();
        } catch (const Error& error) {
            // Copied first, as cancel empties options.
            const Function onFailure = options.onFailure;
            const std::string problem = "This can't be tweened: " + error.message;
            cancel();
            onFailure ? void(onFailure(problem)) : FlxG::log->warn(problem);
            return false;
        }
    if (options.onStart) options.onStart(Ref(this));
    return !finished;
}

void FlxTween::endRound() {
    const FlxTweenType type = options.type;
    const Function onComplete = options.onComplete;
    if (type == FlxTweenType::LOOPING || type == FlxTweenType::PINGPONG) {
        const double rest = passed - delay - duration;
        delay = options.loopDelay;
        // Time beyond the round counts for the next one: 1.2 passed with a duration of 1 and a
        // loopDelay of 0.5 leave 0.2 of 1.5. fmod drops the whole rounds of a long frame; a round
        // of no length would make it NaN.
        passed = delay + duration > 0 ? std::fmod(rest, delay + duration) : 0;
        // Makes update open the next round with beginRound, so onStart is called again in each.
        running = false;
        if (type == FlxTweenType::PINGPONG) backward = !backward;
    } else {
        cancel();
        if (type == FlxTweenType::PERSIST) end(false);
    }
    if (onComplete) onComplete(Ref(this));
}

// Lets go of the callbacks and the target too. Whoever needs an option afterwards must copy it
// before, as endRound does.
void FlxTween::cancel() {
    Timed::cancel();
    options = {};
    letGo();
}

ENUM(FlxTweenType, "flixel.tweens.FlxTweenType", ONESHOT, BACKWARD, LOOPING, PINGPONG, PERSIST)
CLASS(FlxTweenManager, "flixel.tweens.FlxTweenManager", Object) { MEMBERS(forEach, clear); }
CLASS(FlxTween, "flixel.tweens.FlxTween", Timed) {
    MEMBERS(active, finished, duration, percent, onComplete, cancel);
    STATICS(tween, num, color, angle, cancelTweensOf, globalManager);
}
