/*
 * Lets scripts open a dialog over the song, put sprites into it and follow its life through hooks.
 * Opening hands a new dialog to the song, but only create makes it the `instance` that inserting
 * and closing work on. `latest` is set earlier, at construction, so the two can speak of different
 * dialogs while one follows another.
 */
#include "vexillua/CustomSubstate.hpp"

#include "engine/FlxG.hpp"
#include "states/PlayState.hpp"
#include "vexillua/ModchartSprite.hpp"

namespace vexillua {

using states::PlayState;

void CustomSubstate::openCustomSubstate(const std::string& name, bool pauseGame) {
    const Ref<PlayState> song = PlayState::instance;
    if (pauseGame) song->holdStill();
    const auto dialog = make<CustomSubstate>(name);
    song->openSubState(dialog);
    song->setOnHScript("customSubstate", dialog);
    song->setOnHScript("customSubstateName", name);
}

// `instance` is emptied at once, so a second close or a late insert returns false even if the
// dialog hasn't been destroyed yet.
bool CustomSubstate::closeCustomSubstate() {
    if (!instance) return false;
    PlayState::instance->closeSubState();
    instance = nullptr;
    return true;
}

bool CustomSubstate::insertToCustomSubstate(const std::string& tag, Or<int, -1> position) {
    if (!instance) return false;
    const Ref<PlayState> song = PlayState::instance;
    const Value kept = song->variables.get(tag);
    Ref<FlxObject> object = kept.to<Ref<FlxObject>>();
    // A tag that holds something else than an object is an error. Only an absent or null one goes
    // on to the sprites.
    if (!object && !kept.isNull()) throw Error(tag + " can't be shown: " + kept.toString());
    if (!object) object = song->modchartSprites.get(tag);
    if (!object) return false;
    if (position < 0) instance->add(object);
    else instance->insert(position, object);
    return true;
}

Callbacks CustomSubstate::implement() {
    return {
        {"openCustomSubstate", "name, pauseGame = false",
         "Opens a dialog over the song. Fill it in onCustomSubstateCreate.", openCustomSubstate},
        {"closeCustomSubstate", "", "Closes it; false when none is open.", closeCustomSubstate},
        {"insertToCustomSubstate", "tag, position = -1",
         "Puts a sprite into it, -1 on top; false without either. Texts come from createInstance(\"title\", "
         "\"flixel.text.FlxText\", {x, y, width, \"text\", size}).",
         insertToCustomSubstate},
    };
}

void CustomSubstate::construct(const std::string& newName) {
    // The shared name changes with the next dialog; the own one stays, so that later hooks still
    // tell which dialog they mean.
    name = ownName = newName;
    latest = this;
    // The last camera of the list is drawn over the others.
    cameras = {FlxG::cameras->list.back()};
}

// A song that is left takes its scripts along before its dialogs end.
void CustomSubstate::tell(const char* hook, const std::vector<Value>& more) const {
    const Ref<PlayState> song = PlayState::instance;
    if (!song) return;
    // The name comes first in each hook: an update passes the name, then the elapsed seconds.
    const List<Value> arguments{ownName};
    for (const Value& one : more) arguments.push(one);
    song->callOnScripts(hook, arguments);
}

void CustomSubstate::create() {
    // Set before the first hook, because scripts insert their sprites there and
    // insertToCustomSubstate refuses without an instance.
    instance = this;
    created = true;
    tell("onCustomSubstateCreate");
    MusicBeatSubstate::create();
    tell("onCustomSubstateCreatePost");
}

void CustomSubstate::update(double elapsed) {
    tell("onCustomSubstateUpdate", {elapsed});
    MusicBeatSubstate::update(elapsed);
    tell("onCustomSubstateUpdatePost", {elapsed});
}

// One that lost its place before it was created never told anybody of itself. The next one may be open already: only
// what still speaks of this one goes back.
void CustomSubstate::destroy() {
    // The exchange clears the mark while reading it, so a second destroy doesn't tell the scripts
    // again.
    if (std::exchange(created, false)) tell("onCustomSubstateDestroy");
    if (instance == this) instance = nullptr;
    if (latest.get() == this) {
        latest = nullptr;
        name = "unnamed";
        if (const Ref<PlayState> song = PlayState::instance) {
            song->setOnHScript("customSubstate", {});
            song->setOnHScript("customSubstateName", name);
        }
    }
    MusicBeatSubstate::destroy();
}

} // namespace vexillua

CLASS(vexillua::CustomSubstate, "vexillua.CustomSubstate", backend::MusicBeatSubstate) {
    STATICS(name, instance, openCustomSubstate, closeCustomSubstate, insertToCustomSubstate);
}
