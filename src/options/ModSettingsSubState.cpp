/*
 * Shows the settings of one mod and keeps their values in the game's save under the mod's folder.
 * An entry that can't be used is logged and left out, so the others still appear. close puts the
 * values back and writes the save.
 */
#include "options/ModSettingsSubState.hpp"

#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "options/ModOption.hpp"
#include "platform/Machine.hpp"

namespace options {

namespace {
// Those of all mods, by their folder.
Map<Value> allSettings() {
    const Ref<Record> slot = FlxG::save->data;
    // Also replaces something stored there that isn't a map.
    if (slot->get("modSettings").kind() != Kind::Map) slot->set("modSettings", Map<Value>());
    return slot->get("modSettings").to<Map<Value>>();
}
} // namespace

void ModSettingsSubState::construct(const List<Value>& entries, const std::string& modFolder, const std::string& name) {
    folder = modFolder;
    title = "";
    rpcTitle = "Mod Settings (" + name + ")";
    // A mod without stored values goes on with the page's own map.
    if (const auto stored = allSettings().get(folder).to<Map<Value>>()) save = stored;
    const std::string mod = "Mod name: " + folder;
    for (const Value& entry : entries) try {
            addOption(make<ModOption>(entry, save));
        } catch (const Error& error) { trace(mod + " - An error occurred: " + error.message); }
    if (optionsArray.empty()) {
        _crashed = true;
        return platform::Machine::current().alert("An error occurred: none of its settings can be shown", mod);
    }
    BaseOptionsMenu::construct();
    bg->set_alpha(0.75);
    bg->set_color(FlxColor::WHITE);
}

// After a crash the base page was never constructed, so its update mustn't run; the page closes
// instead.
void ModSettingsSubState::update(double elapsed) { _crashed ? close() : BaseOptionsMenu::update(elapsed); }

void ModSettingsSubState::close() {
    allSettings().set(folder, save);
    FlxG::save->flush();
    BaseOptionsMenu::close();
}

} // namespace options

CLASS(options::ModSettingsSubState, "options.ModSettingsSubState", options::BaseOptionsMenu) {
    MEMBERS(save, folder, _crashed);
}
