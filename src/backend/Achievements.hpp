#pragma once

#include "core/Class.hpp"

namespace vexillua {
struct Callback;
}

namespace objects {
class AchievementPopup;
}

namespace backend {

// The achievements of the game and of mods, which are unlocked, and the scores that lead to some of them. An
// achievement is a record with `name`, `description`, `hidden`, `maxScore`, `maxDecimals`, `ID` and `mod`.
class Achievements {
public:
    static void init();
    static void createAchievement(const std::string& id, const Ref<Record>& data, const Maybe<std::string>& mod = {});
    static void load();
    static void save(); // into the save's data; a flush brings it to the disk
    static void reloadList();
    static List<Value> loadAchievementJson(const std::string& path, Or<bool, true> addMods = {});

    static bool exists(const std::string& id) { return achievements.has(id); }
    static Ref<Record> get(const std::string& id) { return achievements.get(id); }
    static bool isUnlocked(const std::string& id) { return achievementsUnlocked.contains(id); }
    // The id, or null when it was unlocked already. Throws for an unknown one.
    static Maybe<std::string> unlock(const std::string& id, Or<bool, true> autoStartPopup = {});

    static double getScore(const std::string& id);
    static double setScore(const std::string& id, double value, Or<bool, true> saveIfNotUnlocked = {});
    static double addScore(const std::string& id, Or<double, 1.0> value = {}, Or<bool, true> saveIfNotUnlocked = {});
    // Modes: 0 reads, 1 sets, 2 adds.
    static double _scoreFunc(const std::string& id, int mode = 0, Or<double, 1.0> value = {},
                             Or<bool, true> saveIfNotUnlocked = {});

    static void startPopup(const std::string& id, const Function& onFinish = {});
    static bool get_showingPopups() { return !_popups.empty(); }
    static std::vector<vexillua::Callback> luaCallbacks();

    static inline Map<Ref<Record>> achievements;
    static inline Map<double> variables; // scores
    static inline List<std::string> achievementsUnlocked;
    static inline bool _firstLoad = true;
    static inline int _lastUnlock = -999; // ms, when the sound was heard last
    static List<Ref<objects::AchievementPopup>> _popups;
    static inline int _sortID = 0;
    static inline int _originalLength = -1;
};

} // namespace backend
