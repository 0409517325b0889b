/*
 * Answers what a player has chosen for a setting of a mod, and works out which mod a script
 * belongs to. Choices live in the save under "modSettings", one map for each mod. The mod's
 * data/settings.json fills in what is missing and gives saved values their type. It is read only
 * when the saved map can't answer by itself.
 */
#include "vexillua/LuaUtils.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "engine/values/FlxSave.hpp"
#include "options/ModOption.hpp"
#include "platform/Machine.hpp"
#include "states/PlayState.hpp"

#include <set>

namespace vexillua {

namespace {
// The mod's own defaults, for what the player hasn't chosen yet. What he has gets the type that the file says.
void addDefaults(const Map<Value>& settings, const std::string& file) {
    const auto text = files::read(file);
    if (!text) throw Error("Couldn't read " + file);
    const auto orNone = [](const Value& name) { return name.isNull() ? Value("NONE") : Value(name.toString()); };
    const Value list = json::parseLenient(*text);
    // A file that holds something other than a list adds nothing and is no error.
    if (list.kind() != Kind::List) return;
    for (const Value& setting : list.to<List<Value>>()) {
        if (setting.isNull()) continue;
        const std::string key = setting.get("save").to<std::string>(), type = setting.get("type").to<std::string>();
        if (setting.get("save").isNull()) continue;
        if (settings.has(key)) {
            settings.set(key, options::ModOption::typed(setting, settings.get(key)));
            continue;
        }
        // Keys have no "value" but two names. With only "keyboard": "SPACE" given, the result is
        // SPACE for the keyboard and NONE for the gamepad. Any other setting without a value stays
        // out, and the caller reports it as not found.
        if (type == "keybind" || type == "key")
            settings.set(key, Ref<Record>(new Record{{"keyboard", orNone(setting.get("keyboard"))},
                                                     {"gamepad", orNone(setting.get("gamepad"))}}));
        else if (const Value value = setting.get("value"); !value.isNull())
            settings.set(key, options::ModOption::typed(setting, value));
    }
}
} // namespace

Maybe<std::string> LuaUtils::modOf(const std::string& script) {
    // "mods/foo/scripts/a.lua" gives "foo", but only while that is the current mod or a global
    // one. Paths outside mods/ give nothing.
    const auto parts = split(script, "/");
    if (parts.size() < 2 || parts[0] != "mods") return {};
    const std::string folder(parts[1]);
    if (folder != backend::Mods::currentModDirectory && !backend::Mods::globalMods.contains(folder)) return {};
    return folder;
}

Value LuaUtils::getModSetting(const std::string& key, const Maybe<std::string>& modName) {
    const std::string mod = modName.value_or("null"), path = "mods/" + mod + "/data/settings.json";
    const auto complain = [](const std::string& problem) {
        // The message needs a running song to be seen. The answer is null either way.
        if (const auto song = states::PlayState::instance)
            song->addTextToDebug("getModSetting: " + problem, FlxColor::RED);
        return Value();
    };
    const Ref<Record> save = FlxG::save->data;
    if (save->get("modSettings").kind() != Kind::Map) save->set("modSettings", Map<Value>());
    const auto all = save->get("modSettings").to<Map<Value>>();
    const auto file = backend::Paths::find(path);
    if (!file || !files::isFile(*file)) {
        // Without its settings file, the mod also loses what was saved for it.
        all.remove(mod);
        return complain(path + " could not be found!");
    }

    auto settings = all.get(mod).to<Map<Value>>();
    const Value chosen = settings ? settings.get(key) : Value();
    static std::set<std::string> texts; // that are meant as such, or else have their right type by now
    // A saved text may stand for another type, such as "true" for a switch. Each combination, like
    // "foo/speed=1.5", counts as new only once, so the file isn't read again for it.
    const bool isNewText = chosen.isString() && texts.insert(mod + "/" + key + "=" + chosen.asString()).second;
    if (!settings || !settings.has(key) || isNewText) try {
            if (!settings) settings = Map<Value>();
            addDefaults(settings, *file);
            // Comes after `addDefaults`, so a new map is not saved if the file turns out to be
            // broken, and the next call tries again. What was added before the error can still
            // answer this call.
            all.set(mod, settings);
        } catch (const Error& error) {
            const std::string title = "Mod name: " + mod, message = "An error occurred: " + error.message;
            static std::set<std::string> known; // a script may ask in every frame, and for each of its settings
            if (known.insert(mod).second)
                platform::Machine::current().alert(message, title), trace(title + " - " + message);
        }
    if (settings.has(key)) return settings.get(key);
    return complain('"' + key + "\" could not be found inside " + mod + "'s settings!");
}

} // namespace vexillua
