/*
 * Lets scripts move the values of objects over time. Each tween is stored under its tag in the
 * song's modchartTweens, where it can be found again, and loses that entry when it ends for good
 * or the engine gives it up. startTween takes free options and calls the hooks named in them; the
 * doTween and noteTween calls fix one property and report by onTweenCompleted. All but the colour
 * tween are started by keep.
 */
#include "backend/CoolUtil.hpp"
#include "engine/objects/FlxSprite.hpp"
#include "objects/StrumNote.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using states::PlayState;

namespace {
// A hook may have given the tag to the next tween.
void forget(const std::string& tag, const Ref<FlxTween>& ended) {
    const auto& tweens = PlayState::instance->modchartTweens;
    // Removes the entry only if it still holds the tween that ended. If the tween "move" ends and
    // its hook starts another as "move", the entry differs and stays.
    if (tweens.get(tag) == ended) tweens.remove(tag);
}

void tellCompleted(const List<Value>& arguments) { PlayState::instance->callOnLuas("onTweenCompleted", arguments); }

// A tween that the engine gives up: the tag is free again.
Function failure(const std::string& tag) {
    return [tag](const std::string& problem) {
        PlayState::instance->modchartTweens.remove(tag);
        complain("Tween " + tag + ": " + problem);
    };
}

void keep(const std::string& tag, const Value& target, const TweenValues& values, double duration,
          TweenOptions options) {
    // options is a copy, so the failure handler is added here for all callers, next to the
    // onComplete that they have set.
    options.onFailure = failure(tag);
    PlayState::instance->modchartTweens.set(tag, FlxTween::tween(target, values, duration, options));
}

// The options name functions of scripts, or are such functions.
Function hook(const Value& function, const std::string& tag, const std::string& object) {
    // A hook that was not given becomes an empty function; startTween tests its onComplete for
    // that before calling it.
    if (function.isNull()) return {};
    return [=] {
        // A function is called directly, while a name goes to the scripts through callOnLuas. Both
        // get the tag and the object's name.
        if (function.kind() == Kind::Function) function.invoke({tag, object});
        else PlayState::instance->callOnLuas(function.toString(), {tag, object});
    };
}

void startTween(const std::string& tag, const std::string& object, const Value& values, double duration,
                const Value& options) {
    const Value target = LuaUtils::tweenPrepare(tag, object);
    if (target.isNull()) return complain("startTween: Couldnt find object: " + object);
    if (values.isNull()) return complain("startTween: No values on 2nd argument!");
    // Without names nothing tells which property to move, so a plain list is refused by an error.
    if (values.kind() != Kind::Record) throw Error("The values of a tween need names, as in {x = 100}");
    const Ref<Record> given = LuaUtils::getLuaTween(options);
    auto engine = Value(given).to<TweenOptions>();
    // These two types end once. The others may run again, and their tag must stay so that they can
    // still be cancelled by it.
    const bool once = engine.type == FlxTweenType::ONESHOT || engine.type == FlxTweenType::BACKWARD;
    engine.onStart = hook(given->get("onStart"), tag, object);
    engine.onUpdate = hook(given->get("onUpdate"), tag, object);
    engine.onComplete = [=, onComplete = hook(given->get("onComplete"), tag, object)](const Ref<FlxTween>& tween) {
        if (onComplete) onComplete();
        if (once) forget(tag, tween);
    };
    keep(tag, target, values.to<TweenValues>(), duration, engine);
}

Callback doTween(const char* name, const char* property, const char* purpose) {
    return {
        name, "tag, object, value, duration, ease = \"linear\"", purpose,
        [=](const std::string& tag, const std::string& object, double end, double duration, const std::string& ease) {
            // The record holds one property, as {x = 100}. The lambda keeps bare pointers, so name
            // and property must live as long as the callback, as literals do.
            BriskoLua::oldTweenFunction(tag, object, new Record{{property, end}}, duration, ease, name);
        }};
}

void doTweenColor(const std::string& tag, const std::string& object, const std::string& color, double duration,
                  const std::string& ease) {
    const Value target = LuaUtils::tweenPrepare(tag, object);
    if (target.isNull()) return complain("doTweenColor: Couldnt find object: " + object);
    const auto sprite = target.to<Ref<FlxSprite>>();
    // The start colour is packed as alpha, red, green, blue. For red at alpha 0.5, int(127.5 +
    // 0.5) is 128, which gives 0x80FF0000. Adding 0.5 rounds the alpha where the cast alone would
    // cut it off.
    const int from = sprite ? (sprite->color & 0xFFFFFF) | int(sprite->alpha * 255 + 0.5) << 24 : 0;
    const auto tween =
        FlxTween::color(sprite, duration, from, backend::CoolUtil::colorFromString(color),
                        {.ease = LuaUtils::getTweenEaseByString(ease), .onComplete = [=](const Ref<FlxTween>& tween) {
                             forget(tag, tween);
                             tellCompleted({tag, object});
                         }});
    PlayState::instance->modchartTweens.set(tag, tween);
}

// Receptors 0 to 3 are the opponent's, 4 to 7 the player's.
Callback noteTween(const char* name, const char* property, const char* purpose) {
    return {name, "tag, note, value, duration, ease = \"linear\"", purpose,
            [=](const std::string& tag, int index, double end, double duration, const std::string& ease) {
                // The receptor is found by number and not by tweenPrepare, so the former tween of
                // the tag is cancelled here.
                LuaUtils::cancelTween(tag);
                const auto& receptors = PlayState::instance->strumLineNotes->items;
                // Must come before the next line, where a remainder by 0 would be undefined.
                if (receptors.empty()) throw Error("There are no receptors before the countdown");
                // A negative number counts as 0 and a large one wraps round: with 8 receptors, -1
                // gives 0 and 9 gives 1.
                const auto receptor = receptors[size_t(std::max(index, 0)) % receptors.size()];
                if (!receptor) return;
                keep(tag, receptor, {{property, end}}, duration,
                     {.ease = LuaUtils::getTweenEaseByString(ease), .onComplete = [=](const Ref<FlxTween>& tween) {
                          // The scripts are told while the tag still leads to the ended tween; a
                          // new one that they store under it survives forget.
                          tellCompleted({tag});
                          forget(tag, tween);
                      }});
            }};
}
} // namespace

// callback serves only the complaint, so that the script reads the name it called, such as
// doTweenX.
void BriskoLua::oldTweenFunction(const std::string& tag, const std::string& object, const Ref<Record>& values,
                                 double duration, const std::string& ease, const std::string& callback) {
    const Value target = LuaUtils::tweenPrepare(tag, object);
    if (target.isNull()) return complain(callback + ": Couldnt find object: " + object);
    keep(tag, target, Value(values).to<TweenValues>(), duration,
         {.ease = LuaUtils::getTweenEaseByString(ease), .onComplete = [=](const Ref<FlxTween>& tween) {
              // Forgotten first, so the tag is free while the scripts are told.
              forget(tag, tween);
              tellCompleted({tag, object});
          }});
}

Callbacks tweenFunctions() {
    return {
        {"startTween", "tag, object, values, duration, options",
         "Moves any values of an object: {x = 100, [\"scale.x\"] = 2}. The options, {} at least, may hold type, ease, "
         "startDelay, loopDelay and the names of functions: onStart, onUpdate, onComplete.",
         startTween},
        doTween("doTweenX", "x", "Moves an object sideways to x. onTweenCompleted(tag, object) tells of the end."),
        doTween("doTweenY", "y", "Moves an object up or down to y."),
        doTween("doTweenAngle", "angle", "Turns an object to that many degrees."),
        doTween("doTweenAlpha", "alpha", "Fades an object: 0 can't be seen, 1 is solid."),
        doTween("doTweenZoom", "zoom", "Zooms a camera, as \"camGame\" or \"camHUD\"."),
        {"doTweenColor", "tag, object, color, duration, ease = \"linear\"", "Tints an object.", doTweenColor},
        noteTween("noteTweenX", "x", "Moves a receptor sideways: 0 to 3 are the opponent's, 4 to 7 the player's."),
        noteTween("noteTweenY", "y", "Moves a receptor up or down."),
        noteTween("noteTweenDirection", "direction", "Turns the way on which notes come to a receptor."),
        noteTween("noteTweenAngle", "angle", "Turns a receptor."),
        noteTween("noteTweenAlpha", "alpha", "Fades a receptor."),
        {"cancelTween", "tag", "Stops a tween where it is. Nothing tells of it.", LuaUtils::cancelTween},
    };
}

} // namespace vexillua
