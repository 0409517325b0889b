/*
 * Holds the difficulty names on offer and turns a difficulty's number into its name and file
 * suffix. `loadFromWeek` fills the shared `list` from a week's comma-separated text, and the
 * lookups then index into it. A number therefore has a meaning only for the list loaded at that
 * moment.
 */
#include "backend/Difficulty.hpp"

#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "states/PlayState.hpp"

namespace backend {

void Difficulty::copyFrom(const List<std::string>& difficulties) {
    // Filled as a list of its own, so that later changes to `list` don't reach the one passed in,
    // such as `defaultList`.
    const List<std::string> copy;
    for (const std::string& name : difficulties) copy.push(name);
    list = copy;
}

void Difficulty::loadFromWeek(Ref<WeekData> week) {
    if (!week) week = WeekData::getCurrentWeek();
    if (!week || week->difficulties.empty()) return resetList();

    // The first name keeps its blanks at the end, and where it is empty it makes the text invalid: scores are stored
    // under such names.
    const List<std::string> names;
    // "Easy , Hard" becomes "Easy " and "Hard": the loop below stops before index 0.
    for (const std::string_view name : split(trim(week->difficulties), ",")) names.push(std::string(name));
    for (size_t i = names.size() - 1; i > 0; --i) {
        names.set(i, std::string(trim(names[i])));
        if (names[i].empty()) names.remove("");
    }
    // An invalid text leaves the previous list in place; the defaults come in when there is none.
    if (!names[0].empty()) list = names;
    else if (list.empty()) resetList();
}

Maybe<std::string> Difficulty::getString(const Maybe<int>& number) {
    const int index = number.value_or(states::PlayState::storyDifficulty);
    if (index < 0 || size_t(index) >= list.size()) return {};
    return list[size_t(index)];
}

std::string Difficulty::getFilePath(const Maybe<int>& number) {
    // A number outside the list counts as the default and so gets no suffix. The comparison is
    // exact: "normal" would get one.
    const std::string name = getString(number).value_or(defaultDifficulty);
    return name == defaultDifficulty ? "" : Paths::formatToSongPath("-" + name);
}

} // namespace backend

CLASS(backend::Difficulty, "backend.Difficulty") {
    STATICS(defaultList, defaultDifficulty, list, loadFromWeek, resetList, copyFrom, getString, getFilePath,
            getDefault);
}
