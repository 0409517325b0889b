/*
 * Keeps the table of achievements, the list of unlocked ones and the scores that lead to them.
 * load fills in the built-in entries through init and then takes over the player's progress;
 * reloadList needs init done first, since it works from the counters init leaves. Scores pass
 * through _scoreFunc, which calls unlock at the maximum; unlock records, sounds, saves and shows
 * the popup. save only updates the save's data in memory, so a change meant for the disk needs
 * flush after it.
 */
#include "backend/Achievements.hpp"

#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/window/Sprite.hpp"
#include "objects/AchievementPopup.hpp"
#include "platform/Machine.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"

namespace backend {

// Defined here and not inline in the header, which knows AchievementPopup only by name.
List<Ref<objects::AchievementPopup>> Achievements::_popups;

namespace {
constexpr const char* file = "data/achievements.json";

// Null until the player's save is there.
Ref<Record> slot() { return FlxG::save ? Ref<Record>(FlxG::save->data) : nullptr; }

void flush() {
    if (FlxG::save) FlxG::save->flushSoon(); // an achievement may come in mid-song
}

void alert(const std::string& title, const std::string& message) {
    trace(title + " - " + message);
    platform::Machine::current().alert(message, title);
}

std::string modTitle() {
    return "Mod name: " + (Mods::currentModDirectory.empty() ? "None" : Mods::currentModDirectory);
}

// Takes one entry of a mod's file, counted from 1 for the messages. A bad one is reported and
// skipped, and the rest of the file still goes in.
void registerEntry(const Value& entry, size_t number) {
    if (entry.isNull()) return alert(modTitle(), "Achievement #" + std::to_string(number) + " is invalid.");
    const Value save = entry.get("save"), name = entry.get("name");
    // Spaces around the id are dropped, so an id of spaces alone counts as missing.
    const std::string id(trim(save.to<std::string>()));
    if (id.empty())
        return alert("Error on Achievement: " + (name.isNull() ? save : name).toString(),
                     "Missing valid \"save\" value.");
    // The first entry of an id wins. createAchievement doesn't check, so without this a mod could
    // replace a built-in achievement or another mod's.
    if (Achievements::exists(id)) return;
    const std::string& mod = Mods::currentModDirectory;
    // Without a mod folder the field is null, and reloadList leaves such entries in place.
    Achievements::createAchievement(id, entry.to<Ref<Record>>(), mod.empty() ? Maybe<std::string>() : mod);
}
} // namespace

void Achievements::init() {
    const auto add = [](const char* id, const char* name, const char* description) {
        // The table and the caller share this one record, so fields set on the result afterwards
        // reach the registered achievement.
        const Ref entry = new Record{{"name", name}, {"description", description}};
        createAchievement(id, entry);
        return entry;
    };
    add("duskaro_play", "End of the Week", "Open the game on a Friday evening.")->set("hidden", true);
    add("week1_nomiss", "She Calls Me Daddy Too", "Beat Week 1 on Hard with no Misses.");
    add("week2_nomiss", "No More Tricks", "Beat Week 2 on Hard with no Misses.");
    add("week3_nomiss", "Call Me The Hitman", "Beat Week 3 on Hard with no Misses.");
    add("week4_nomiss", "Lady Killer", "Beat Week 4 on Hard with no Misses.");
    add("week5_nomiss", "Missless Christmas", "Beat Week 5 on Hard with no Misses.");
    add("week6_nomiss", "Highscore!!", "Beat Week 6 on Hard with no Misses.");
    add("week7_nomiss", "God Effing Damn It!", "Beat Week 7 on Hard with no Misses.");
    add("ur_bad", "What a Brisko' Disaster!", "Complete a Song with a rating lower than 20%.");
    add("ur_good", "Perfectionist", "Complete a Song with a rating of 100%.");
    const auto roadkill = add("roadkill_enthusiast", "Roadkill Enthusiast", "Watch the Henchmen die 50 times.");
    // A maximum makes it depend on a score: _scoreFunc unlocks it at 50.
    roadkill->set("maxScore", 50);
    roadkill->set("maxDecimals", 0);
    add("oversinging", "Oversinging Much...?", "Sing for 10 seconds without going back to Idle.");
    add("hype", "Hyperactive", "Finish a Song without going back to Idle.");
    add("two_keys", "Just the Two of Us", "Finish a Song pressing only two keys.");
    add("toastie", "Toaster Gamer", "Have you tried to run the game on a toaster?");
    add("debugger", "Debugger", "Beat the \"Test\" Stage from the Chart Editor.")->set("hidden", true);
    // The 16 built-in achievements take the IDs 0 to 15, which leaves _sortID at 16 and this at
    // 17. A value that isn't negative also tells load that init has run.
    _originalLength = _sortID + 1;
}

// Gives the record the next ID, so IDs follow the order of the calls. It writes into the caller's
// own record.
void Achievements::createAchievement(const std::string& id, const Ref<Record>& data, const Maybe<std::string>& mod) {
    data->set("ID", _sortID++);
    data->set("mod", mod);
    achievements.set(id, data);
}

// Takes over the saved progress once. While there is no save the flag stays up, so a later call
// tries again, without repeating init.
void Achievements::load() {
    if (!_firstLoad) return;
    if (_originalLength < 0) init();
    const Ref<Record> saved = slot();
    if (!saved) return;
    // Without a saved list the present one stays; saved scores are laid over those already in
    // variables.
    achievementsUnlocked = saved->get("achievementsUnlocked").or_(achievementsUnlocked);
    for (const auto& [id, score] : saved->get("achievementsVariables").or_(Map<double>()).all())
        variables.set(id, score);
    _firstLoad = false;
}

void Achievements::save() {
    const Ref<Record> saved = slot();
    if (!saved) return;
    saved->set("achievementsUnlocked", achievementsUnlocked);
    saved->set("achievementsVariables", variables);
}

void Achievements::reloadList() {
    // After init this reads 17 < _sortID + 1, which holds just when something was added beyond the
    // built-in achievements.
    if (_originalLength < _sortID + 1)
        for (const auto& [id, entry] : achievements.all())
            if (!entry->get("mod").isNull()) achievements.remove(id);
    // Back to the value init left, 17 - 1 = 16, so the IDs given out below start after the
    // built-in ones.
    _sortID = _originalLength - 1;

    const auto load = [](const std::string& mod) {
        // Must come before the file is read: registerEntry and the alerts take the mod's name from
        // Mods::currentModDirectory.
        const Mods::Within current(mod);
        loadAchievementJson(Paths::mods(mod + "/" + file));
    };
    // The path without a mod's name goes first, so on a shared id its entry wins over that of an
    // enabled mod.
    load("");
    for (const std::string& mod : Mods::enabled()) load(mod);
}

// Returns the parsed entries, or a null list when there is no file or it can't be read. A missing
// file raises no alert, a failed one does.
List<Value> Achievements::loadAchievementJson(const std::string& path, Or<bool, true> addMods) {
    List<Value> entries{Null()};
    const auto found = Paths::find(path);
    if (!found) return entries;
    try {
        const auto text = files::read(*found);
        if (!text) throw Error("It can't be read");
        entries = json::parseLenient(*text).to<List<Value>>();
        // With addMods false the file is only parsed. The list may be null, so that is tested
        // before its size.
        for (size_t i = 0; addMods && entries && i < entries.size(); ++i) registerEntry(entries[i], i + 1);
    } catch (const Error& error) { alert(modTitle(), "Error loading achievements.json: " + error.message); }
    return entries;
}

Maybe<std::string> Achievements::unlock(const std::string& id, Or<bool, true> autoStartPopup) {
    if (!exists(id)) {
        const std::string message = "Achievement \"" + id + "\" does not exists!";
        FlxG::log->error(message);
        throw Error(message);
    }
    // A repeated unlock ends here, without sound, save or popup.
    if (isUnlocked(id)) return {};
    trace("Completed achievement \"" + id + "\"");
    achievementsUnlocked.push(id);

    // Several at once sound as one.
    const int now = Lib::getTimer();
    // After a sound at 5000 ms, an unlock at 5060 is silent and leaves the mark at 5000, so one at
    // 5100 is heard again.
    if (std::abs(now - _lastUnlock) >= 100) {
        FlxG::sound->play(Paths::sound("confirmMenu"), 0.5);
        _lastUnlock = now;
    }
    save();
    flush();
    if (autoStartPopup) startPopup(id);
    return id;
}

double Achievements::getScore(const std::string& id) { return _scoreFunc(id); }

double Achievements::setScore(const std::string& id, double value, Or<bool, true> saveIfNotUnlocked) {
    return _scoreFunc(id, 1, value, saveIfNotUnlocked);
}

double Achievements::addScore(const std::string& id, Or<double, 1.0> value, Or<bool, true> saveIfNotUnlocked) {
    return _scoreFunc(id, 2, value, saveIfNotUnlocked);
}

// Returns the resulting score, or -1 for an unknown id. The checks before the mode is looked at
// hold for reading and writing alike.
double Achievements::_scoreFunc(const std::string& id, int mode, Or<double, 1.0> value,
                                Or<bool, true> saveIfNotUnlocked) {
    if (!variables.has(id)) variables.set(id, 0);
    if (!exists(id)) return -1;
    // No maxScore means no limit: the score is kept but unlocks nothing. One below 1 throws, even
    // on reading.
    const auto most = get(id)->get("maxScore").to<Maybe<double>>();
    if (most && *most < 1) throw Error("Achievement has score disabled or is incorrectly configured: " + id);
    // Once unlocked, the score is settled: new values are ignored and the maximum is returned, or
    // 0 if there is none.
    if (isUnlocked(id)) return most.value_or(0);
    if (mode == 0) return variables.get(id);

    double score = mode == 2 ? variables.get(id) + value : double(value);
    // With a maximum of 50, adding 5 to 48 gives 53, which unlocks the achievement and is stored
    // as 50.
    const bool reached = most && score >= *most;
    if (reached) {
        unlock(id);
        score = *most;
    }
    variables.set(id, score);
    // unlock has saved as well, but before the final score was set.
    save();
    // With saveIfNotUnlocked false, progress short of the maximum waits in the save's data for a
    // later flush.
    if (saveIfNotUnlocked || reached) flush();
    return score;
}

void Achievements::startPopup(const std::string& id, const Function& onFinish) {
    constexpr double slotHeight = 150;
    // Popups already listed move on by one slot before the new one joins, so with three open the
    // oldest has moved by 300.
    for (const auto& popup : _popups) popup->intendedY += slotHeight;
    _popups.push(make<objects::AchievementPopup>(id, onFinish));
}

std::vector<vexillua::Callback> Achievements::luaCallbacks() {
    // Calls it for a registered achievement; for any other tells the script's author and gives the other result.
    const auto known = [](const std::string& name, const Value& otherwise, auto call) -> Function {
        // Checking here keeps a script's wrong name from reaching unlock, which would throw, and
        // _scoreFunc, which would start a score for it.
        return [=](const std::string& id, const Value& value, const Value& save) -> Value {
            if (exists(id)) return call(id, value, save);
            vexillua::complain(name + ": Couldnt find achievement: " + id);
            return otherwise;
        };
    };
    return {
        {"getAchievementScore", "name", "The achievement's progress, -1 if there is no such achievement.",
         known("getAchievementScore", -1, [](const std::string& id, auto&&...) { return getScore(id); })},
        {"setAchievementScore", "name, value, saveIfNotUnlocked = true",
         "Sets its progress; at the highest score it is unlocked. Returns the progress.",
         known("setAchievementScore", -1,
               [](const std::string& id, const Value& value, const Value& save) {
                   return setScore(id, value.to<double>(), save.to<Or<bool, true>>());
               })},
        {"addAchievementScore", "name, value = 1, saveIfNotUnlocked = true",
         "Adds to its progress; at the highest score it is unlocked. Returns the progress.",
         known("addAchievementScore", -1,
               [](const std::string& id, const Value& value, const Value& save) {
                   return addScore(id, value.to<Or<double, 1.0>>(), save.to<Or<bool, true>>());
               })},
        {"unlockAchievement", "name", "Gives the player the achievement.",
         known("unlockAchievement", {}, [](const std::string& id, auto&&...) { return unlock(id); })},
        {"isAchievementUnlocked", "name", "Whether the player has the achievement.",
         known("isAchievementUnlocked", {}, [](const std::string& id, auto&&...) { return isUnlocked(id); })},
        {"achievementExists", "name", "Whether there is such an achievement.", exists},
    };
}

} // namespace backend

CLASS(backend::Achievements, "backend.Achievements") {
    STATICS(achievements, variables, achievementsUnlocked, _firstLoad, _lastUnlock, _popups, _sortID, _originalLength,
            showingPopups, init, createAchievement, load, save, reloadList, loadAchievementJson, exists, get,
            isUnlocked, unlock, getScore, setScore, addScore, _scoreFunc, startPopup);
}
