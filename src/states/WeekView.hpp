#pragma once

#include "engine/text/FlxText.hpp"
#include "objects/MenuCharacter.hpp"

namespace states {

// How a week looks in the story menu: a second base of that screen and of the week editor, which list these fields
// among their members.
class WeekView {
public:
    Ref<FlxText> txtWeekTitle;
    Ref<FlxSprite> bgSprite;
    Ref<FlxText> txtTracklist;
    Ref<GroupFor<objects::MenuCharacter>> grpWeekCharacters;

    static constexpr int bandTop = 56, bandHeight = 386, bandColor = int(0xFFF9CF51);
    static Ref<FlxSprite> band();
    // The opponent, the player and the girlfriend. Who isn't named is the default one, who has an empty name isn't
    // there.
    static Ref<GroupFor<objects::MenuCharacter>> figures(const List<std::string>& names);

protected:
    ~WeekView() = default;
    void addWeekView(FlxGroup& screen, const List<std::string>& characters, double tracksTop);
    void showWeek(const std::string& title, const List<std::string>& characters, const List<List<Value>>& songs);
    void showBackground(const std::string& name);
};

} // namespace states
