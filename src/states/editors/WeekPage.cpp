/*
 * Ties the week pages to EditorFiles: it names what is saved and where, accepts a file that has
 * both characters and a name, and leaves an opened week in loadedWeek.
 */
#include "states/editors/WeekPage.hpp"

#include "engine/FlxG.hpp"
#include "states/editors/WeekEditorState.hpp"

namespace states::editors {

Ref<WeekPage> WeekPage::current() { return (*FlxG::state).as<WeekPage>(); }

EditorFiles::Work WeekPage::work() {
    const std::string& name = WeekEditorState::weekFileName;
    // "mods/week3" gives "weeks/week3.json". Without a slash rfind returns npos, and npos + 1 is
    // 0, so the whole name is kept.
    return {weekFile.data, "weeks/" + name.substr(name.rfind('/') + 1) + ".json"}; // the game looks in no other folder
}

bool WeekPage::accepts(const Record& file) {
    return !file.get("weekCharacters").isNull() && !file.get("weekName").isNull();
}

void WeekPage::take(const Ref<Record>& file, const std::string& name) {
    WeekEditorState::loadedWeek = backend::WeekFileData(file);
    WeekEditorState::weekFileName = name;
}

} // namespace states::editors
