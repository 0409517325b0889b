/*
 * Keeps preferences and bindings in step with the save. Preferences are the fields of
 * SaveVariables and live in the main save under their own names; bindings go to a slot of their
 * own. loadPrefs lays the saved values over the built-in ones and hands the results to the engine,
 * and saveSettings writes both back. loadDefaultKeys has to run before loadPrefs if resetKeys is
 * to bring back the built-in bindings, because it copies whatever is bound at that moment.
 */
#include "backend/ClientPrefs.hpp"

#include "Main.hpp"
#include "backend/Achievements.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/DiscordClient.hpp"
#include "engine/FlxG.hpp"
#include "engine/window/Application.hpp"

namespace backend {

namespace {
using Key = FlxKey;
using Pad = FlxGamepadInputID;
// loadPrefs and saveSettings both bind this name; under another one, bindings saved earlier would
// no longer be found.
constexpr const char* bindingsSlot = "controls_v3";
} // namespace

// Loading and resetting walk the actions of this map, so an action that isn't listed here is never
// read from the save.
ClientPrefs::Bindings ClientPrefs::keyBinds = {
    {"note_up", {Key::W, Key::UP}},
    {"note_left", {Key::A, Key::LEFT}},
    {"note_down", {Key::S, Key::DOWN}},
    {"note_right", {Key::D, Key::RIGHT}},
    {"ui_up", {Key::W, Key::UP}},
    {"ui_left", {Key::A, Key::LEFT}},
    {"ui_down", {Key::S, Key::DOWN}},
    {"ui_right", {Key::D, Key::RIGHT}},
    {"accept", {Key::SPACE, Key::ENTER}},
    {"back", {Key::BACKSPACE, Key::ESCAPE}},
    {"pause", {Key::ENTER, Key::ESCAPE}},
    {"reset", {Key::R}},
    {"volume_mute", {Key::ZERO}},
    {"volume_up", {Key::NUMPADPLUS, Key::PLUS}},
    {"volume_down", {Key::NUMPADMINUS, Key::MINUS}},
    {"debug_1", {Key::SEVEN}},
    {"debug_2", {Key::EIGHT}},
};

// The volume and debug actions have no entry here, so a save can't give them gamepad buttons
// either.
ClientPrefs::Bindings ClientPrefs::gamepadBinds = {
    {"note_up", {Pad::DPAD_UP, Pad::Y}},
    {"note_left", {Pad::DPAD_LEFT, Pad::X}},
    {"note_down", {Pad::DPAD_DOWN, Pad::A}},
    {"note_right", {Pad::DPAD_RIGHT, Pad::B}},
    {"ui_up", {Pad::DPAD_UP, Pad::LEFT_STICK_DIGITAL_UP}},
    {"ui_left", {Pad::DPAD_LEFT, Pad::LEFT_STICK_DIGITAL_LEFT}},
    {"ui_down", {Pad::DPAD_DOWN, Pad::LEFT_STICK_DIGITAL_DOWN}},
    {"ui_right", {Pad::DPAD_RIGHT, Pad::LEFT_STICK_DIGITAL_RIGHT}},
    {"accept", {Pad::A, Pad::START}},
    {"back", {Pad::B}},
    {"pause", {Pad::START}},
    {"reset", {Pad::BACK}},
};

namespace {
// A list is a shared handle, which is why a const one can be pushed to. Without a real copy,
// editing a binding would change its default along with it.
List<int> copyOf(const List<int>& codes) {
    const List<int> copy;
    for (const int code : codes) copy.push(code);
    return copy;
}

// Into the map as it is: the controls hold it, too.
void copyBindings(const ClientPrefs::Bindings& from, const ClientPrefs::Bindings& to) {
    // Actions that only the target knows stay as they are.
    for (const auto& [action, codes] : from.all()) to.set(action, copyOf(codes));
}

// Puts a new list in place of the old one. The volume keys are copies, so they keep their former
// codes until reloadVolumeKeys runs.
void resetBindings(const ClientPrefs::Bindings& bindings, const ClientPrefs::Bindings& defaults) {
    for (const auto& [action, codes] : bindings.all())
        if (defaults.has(action)) bindings.set(action, copyOf(defaults.get(action)));
}

// Goes by the known actions, not by the saved ones: unknown names in the save are ignored, and an
// action whose saved value is missing or no list keeps its binding. An empty list counts and
// leaves the action unbound.
void loadBindings(const ClientPrefs::Bindings& bindings, const Value& saved) {
    for (const auto& [action, codes] : bindings.all())
        if (const Value list = saved.to<Map<Value>>() ? saved.at(action) : Value(); list.kind() == Kind::List)
            bindings.set(action, copyOf(list.to<List<int>>()));
}

// What a save holds may come from anywhere: it must be of the default's kind, and lists at least as long.
bool isLike(const Value& saved, const Value& standard) {
    // Numbers come before the comparison of kinds, so any number will do for a number.
    if (standard.isNumber()) return saved.isNumber();
    if (saved.kind() != standard.kind()) return false;
    if (saved.kind() != Kind::List) return true;
    // Entries past the default's length aren't looked at: three numbers pass for a default of two.
    for (size_t i = 0; i < standard.size(); ++i)
        if (!isLike(saved.at(i), standard.at(i))) return false;
    return true;
}

// The name of a field is also its key in the save, so renaming one loses what players have stored.
// A value that doesn't resemble the default leaves the field alone.
void loadFields(const Record& saved) {
    for (const Member& field : classOf<SaveVariables>().fields()) {
        const Value value = saved.get(field.name);
        if (field.name != "gameplaySettings" && isLike(value, field.read(ClientPrefs::defaultData.get())))
            field.store(ClientPrefs::data.get(), value);
    }
    // Merged entry by entry instead of stored whole, so settings that an older save lacks keep
    // their defaults.
    for (const auto& [name, value] : saved.get("gameplaySettings").or_(Map<Value>()).all()) {
        const Value standard = ClientPrefs::defaultData->gameplaySettings.get(name);
        // A name without a default has nothing to be compared with and is taken as it is.
        if (standard.isNull() || isLike(value, standard)) ClientPrefs::data->gameplaySettings.set(name, value);
    }
}
} // namespace

int ClientPrefs::displayRate() {
    const Ref<Application> application = Application::current;
    const int rate = application && application->window ? application->window->window->refreshRate() : 0;
    // Without a window the rate is 0 and becomes 60; 144 stays, and 360 becomes 240.
    return std::clamp(rate, 60, 240);
}

// The draw rate is never above the update rate, so the order matters.
void ClientPrefs::applyFramerate() {
    // From 60 to 144 the update rate rises first and drawing follows. From 144 to 60 this line
    // does nothing, drawing drops first, and the last call brings the update rate down.
    if (data->framerate > FlxG::drawFramerate) FlxG::set_updateFramerate(data->framerate);
    FlxG::set_drawFramerate(data->framerate);
    FlxG::set_updateFramerate(data->framerate);
}

void ClientPrefs::loadDefaultKeys() {
    // Both start out as Null, so there have to be real maps before anything can be copied into
    // them.
    defaultKeys = {};
    defaultButtons = {};
    copyBindings(keyBinds, defaultKeys);
    copyBindings(gamepadBinds, defaultButtons);
}

void ClientPrefs::loadPrefs() {
    Achievements::load();
    const Ref<Record> slot = FlxG::save->data;
    // With no save data an empty record takes its place, and the steps below run on the defaults.
    const Ref<Record> saved = slot ? slot : new Record;
    loadFields(*saved);
    if (Main::fpsVar) Main::fpsVar->visible = data->showFPS;
    FlxG::autoPause = data->autoPause;
    // Asks the save and not data, which holds a framerate either way. This must come before
    // applyFramerate.
    if (saved->get("framerate").to<int>() < 1) data->framerate = displayRate(); // the first start
    applyFramerate();
    // Volume and mute go straight to the sound system; if either is missing or of the wrong kind,
    // the current setting stays.
    if (const Value volume = saved->get("volume"); volume.isNumber()) FlxG::sound->set_volume(volume.asNumber());
    if (const Value mute = saved->get("mute"); mute.kind() == Kind::Bool) FlxG::sound->set_muted(mute.asBool());
    DiscordClient::check();

    const auto bindings = make<FlxSave>();
    bindings->bind(bindingsSlot, CoolUtil::getSavePath());
    loadBindings(keyBinds, bindings->data->get("keyboard"));
    loadBindings(gamepadBinds, bindings->data->get("gamepad"));
    // The volume keys are copies, so they have to be taken again once the saved bindings are in.
    reloadVolumeKeys();
}

void ClientPrefs::saveSettings() {
    // Without save data only this step is skipped; achievements and bindings are still written.
    if (const Ref<Record> slot = FlxG::save->data)
        for (const Member& field : classOf<SaveVariables>().fields()) slot->set(field.name, field.read(data.get()));
    Achievements::save();
    const bool saved = FlxG::save->flush();

    const auto bindings = make<FlxSave>();
    bindings->bind(bindingsSlot, CoolUtil::getSavePath());
    bindings->data->set("keyboard", keyBinds);
    bindings->data->set("gamepad", gamepadBinds);
    // The message needs both saves to succeed. The bindings are flushed even when the first save
    // has failed.
    if (bindings->flush() && saved) FlxG::log->add("Settings saved!"); // else the log says why not
}

// True resets only the gamepads, false only the keys, and no value both.
void ClientPrefs::resetKeys(const Maybe<bool>& gamepads) {
    if (!gamepads || !*gamepads) resetBindings(keyBinds, defaultKeys);
    if (!gamepads || *gamepads) resetBindings(gamepadBinds, defaultButtons);
}

void ClientPrefs::clearInvalidKeys(const std::string& action) {
    // The maps in this loop share their lists with the real ones, so removing codes here changes
    // the bindings themselves. Each call is repeated until it finds nothing more to remove.
    for (const Bindings& bindings : {keyBinds, gamepadBinds})
        if (const List<int> codes = bindings.get(action))
            while (codes.remove(FlxKey::NONE)) {}
}

// Also switches the volume keys back on if they were off.
void ClientPrefs::reloadVolumeKeys() {
    muteKeys = copyOf(keyBinds.get("volume_mute"));
    volumeDownKeys = copyOf(keyBinds.get("volume_down"));
    volumeUpKeys = copyOf(keyBinds.get("volume_up"));
    toggleVolumeKeys(true);
}

// Off hands out empty lists, while the remembered keys stay here for the next on.
void ClientPrefs::toggleVolumeKeys(Or<bool, true> on) {
    FlxG::sound->muteKeys = on ? muteKeys : List<int>();
    FlxG::sound->volumeDownKeys = on ? volumeDownKeys : List<int>();
    FlxG::sound->volumeUpKeys = on ? volumeUpKeys : List<int>();
}

Value ClientPrefs::getGameplaySetting(const std::string& name, const Value& defaultValue, bool customDefault) {
    // With customDefault the caller's value takes the place of the standard default; otherwise
    // defaultValue is ignored. A stored setting goes before both.
    const Value fallback = customDefault ? defaultValue : defaultData->gameplaySettings.get(name);
    return data->gameplaySettings.has(name) ? data->gameplaySettings.get(name) : fallback;
}

} // namespace backend

CLASS(backend::ClientPrefs, "backend.ClientPrefs") {
    STATICS(data, defaultData, keyBinds, gamepadBinds, defaultKeys, defaultButtons, loadPrefs, saveSettings,
            loadDefaultKeys, resetKeys, clearInvalidKeys, reloadVolumeKeys, toggleVolumeKeys, getGameplaySetting);
}
