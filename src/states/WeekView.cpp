/*
 * Builds and fills the part of a menu that presents a week: its title, three figures, scenery and
 * song names. addWeekView makes the objects once and must come first, because showWeek and
 * showBackground change them without checking for null. Those two can then be called for each
 * newly chosen week.
 */
#include "states/WeekView.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "objects/BGSprite.hpp"
#include "objects/Menus.hpp"

namespace states {

using backend::ClientPrefs;
using backend::Paths;
using objects::MenuCharacter;
namespace menus = objects::menus;

static constexpr int titleSize = 32, tracksSize = 32; // where they find room

// Null for somebody who isn't named.
static Maybe<std::string> nameOf(const List<std::string>& characters, int place) {
    return Value(characters).at(place).to<Maybe<std::string>>();
}

Ref<FlxSprite> WeekView::band() { return make<FlxSprite>(0, bandTop)->makeGraphic(FlxG::width, bandHeight, bandColor); }

Ref<GroupFor<MenuCharacter>> WeekView::figures(const List<std::string>& names) {
    const auto group = make<GroupFor<MenuCharacter>>();
    for (int i = 0; i < 3; ++i) {
        // On a screen 1280 wide the three stand at 170, 490 and 810.
        const auto figure = make<MenuCharacter>(FlxG::width * 0.25 * (i + 1) - 150, nameOf(names, i));
        figure->set_y(figure->y + 70);
        group->add(figure);
    }
    return group;
}

void WeekView::addWeekView(FlxGroup& screen, const List<std::string>& characters, double tracksTop) {
    // Drawn in the order of adding: the plain band, the scenery on it, then the figures.
    screen.add(band());
    const auto scenery = make<objects::BGSprite>("", 0, bandTop, 1, 1);
    scenery->endless = true;
    screen.add(bgSprite = scenery);
    grpWeekCharacters = figures(characters);
    screen.add(grpWeekCharacters);

    const auto label = make<FlxSprite>(FlxG::width * 0.07, tracksTop, Value(Paths::image("Menu_Tracks")));
    label->antialiasing = ClientPrefs::data->antialiasing;
    screen.add(label);
    txtTracklist = menus::text(FlxG::width * 0.05, label->y + 60, FlxG::width * 0.28, tracksSize, "center");
    txtTracklist->set_color(int(0xFFE55777));
    screen.add(txtTracklist);
    txtWeekTitle = menus::text(FlxG::width * 0.7, 10, 0, titleSize, "right");
    txtWeekTitle->set_alpha(0.7);
    screen.add(txtWeekTitle);
}

void WeekView::showWeek(const std::string& title, const List<std::string>& characters, const List<List<Value>>& songs) {
    // Back to full size first, as a longer title may have shrunk it. The loop ends at size 8 even
    // if the text is still too wide.
    txtWeekTitle->set_size(titleSize);
    txtWeekTitle->set_text(toUpper(title));
    while (txtWeekTitle->size > 8 && txtWeekTitle->width > FlxG::width * 0.55) // beside the score
        txtWeekTitle->set_size(txtWeekTitle->size - 1);
    // Uses the final width, so that the title ends 10 pixels from the right edge.
    txtWeekTitle->set_x(FlxG::width - (txtWeekTitle->width + 10));
    for (int i = 0; i < grpWeekCharacters->get_length(); ++i)
        grpWeekCharacters->items[size_t(i)]->changeCharacter(nameOf(characters, i));
    std::string tracks;
    // A song without entries still takes up an empty line.
    for (const List<Value>& song : songs) tracks += (song ? song[0].to<std::string>() : "") + "\n";
    txtTracklist->set_size(tracksSize);
    txtTracklist->set_text(toUpper(tracks));
    const double room = FlxG::height - 5 - txtTracklist->y;
    // Each name ends with a line break, so the height includes one empty line, which is taken off
    // before comparing with the room down to 5 pixels above the bottom.
    while (txtTracklist->size > 8 && txtTracklist->height - txtTracklist->size > room) // the last line is empty
        txtTracklist->set_size(txtTracklist->size - 1);
    // Centered and then moved left by 35% of the width, the list has its middle at 15%, which is
    // 192 on a screen 1280 wide, whatever its own width.
    txtTracklist->screenCenter(FlxAxes::X);
    txtTracklist->set_x(txtTracklist->x - FlxG::width * 0.35);
}

void WeekView::showBackground(const std::string& name) {
    // Without a name the scenery is hidden and the plain band behind it shows.
    bgSprite->visible = !name.empty();
    if (name.empty()) return;
    bgSprite->loadGraphic(Paths::image("menubackgrounds/menu_" + name));
    // Centered after loading, since pictures may differ in width.
    bgSprite->screenCenter(FlxAxes::X);
}

} // namespace states

CLASS(GroupFor<objects::MenuCharacter>, "flixel.group.FlxTypedGroup<objects.MenuCharacter>", FlxTypedGroup) {}
