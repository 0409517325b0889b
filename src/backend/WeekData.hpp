#pragma once

#include "core/Class.hpp"

namespace backend {

// A week: a chapter of story mode and a group of songs in freeplay. Also knows all weeks on offer.
class WeekData : public Object {
public:
    void construct(const Ref<Record>& file = {}, const std::string& name = "");

    std::string folder;      // of the mod it came from
    List<List<Value>> songs; // [name, icon, [red, green, blue]]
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

    static Ref<Record> createWeekFile();
    static Ref<Record> getWeekFile(const std::string& path);
    static void reloadWeekFiles(bool isStoryMode = false);
    static void addWeek(const std::string& name, const std::string& path, const std::string& directory, int index,
                        int baseDirectories);
    static Ref<WeekData> getCurrentWeek();
    static Maybe<std::string> getWeekFileName();
    static void setDirectoryFromWeek(const Ref<WeekData>& week = {});
};

} // namespace backend
