#pragma once

#include "backend/Fields.hpp"

namespace backend {

// What a week file says.
class WeekFileData : public Fields {
public:
    using Fields::Fields;
    List<List<Value>> songs() const { return get("songs", List<List<Value>>()); } // [name, icon, [red, green, blue]]
    // A copy of such an entry, with what it lacks.
    List<Value> song(size_t place) const;
    List<std::string> weekCharacters() const { return get("weekCharacters", List<std::string>()); }
    std::string weekBackground() const { return get<std::string>("weekBackground"); }
    std::string weekBefore() const { return get<std::string>("weekBefore"); }
    std::string storyName() const { return get<std::string>("storyName"); }
    std::string weekName() const { return get<std::string>("weekName"); }
    List<int> freeplayColor() const { return get("freeplayColor", List<int>()); }
    bool startUnlocked() const { return get("startUnlocked", false); }
    bool hiddenUntilUnlocked() const { return get("hiddenUntilUnlocked", false); }
    bool hideStoryMode() const { return get("hideStoryMode", false); }
    bool hideFreeplay() const { return get("hideFreeplay", false); }
    std::string difficulties() const { return get<std::string>("difficulties"); }
};

// A week: a chapter of story mode and a group of songs in freeplay. Also knows all weeks on offer.
class WeekData : public Object {
public:
    void construct(const WeekFileData& file = {}, const std::string& name = "");

    std::string folder;      // of the mod it came from
    List<List<Value>> songs; // those that have a name
    List<std::string> weekCharacters;
    std::string weekBackground;
    std::string weekBefore;
    std::string storyName;
    std::string weekName;
    List<int> freeplayColor;
    bool startUnlocked = false;
    bool hiddenUntilUnlocked = false;
    bool hideStoryMode = false;
    bool hideFreeplay = false;
    std::string difficulties;
    std::string fileName;

    static inline Map<Ref<WeekData>> weeksLoaded;
    static inline List<std::string> weeksList;

    static WeekFileData createWeekFile();
    static WeekFileData getWeekFile(const std::string& path);
    static void reloadWeekFiles(bool isStoryMode = false);
    static void addWeek(const std::string& name, const std::string& path, const std::string& directory, int index,
                        int baseDirectories);
    static Ref<WeekData> getCurrentWeek();
    static Maybe<std::string> getWeekFileName();
    static void setDirectoryFromWeek(const Ref<WeekData>& week = {});
};

} // namespace backend
