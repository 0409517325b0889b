#pragma once

#include "backend/MusicBeatState.hpp"
#include "objects/Alphabet.hpp"

class FlxText;

namespace states::editors {

// The list of all editors, and the mod whose files they look at first.
class MasterEditorMenu : public backend::MusicBeatState {
public:
    // The mod that was on show last, or nothing for none. Other screens look into other mods meanwhile.
    static inline std::optional<std::string> chosen;

    MasterEditorMenu();
    ~MasterEditorMenu() override;

    void create() override;
    void update(double elapsed) override;
    void changeSelection(int change = 0);
    void changeDirectory(int change = 0);

    List<std::string> options;
    Ref<GroupFor<objects::Alphabet>> grpTexts;
    List<Maybe<std::string>> directories = {{}}; // folders of mods, behind none
    int curSelected = 0, curDirectory = 0;
    Ref<FlxText> directoryTxt;

private:
    void addOptions();
    void addDirectories();
    void open(const std::string& option) const;
};

} // namespace states::editors
