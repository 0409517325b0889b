/*
 * Builds the main menu from the names in optionShit and turns the player's choice into a switch of
 * screen. create() lays down the backgrounds, the entries and the version lines, then calls
 * changeItem(), which needs the entries and camFollow to be there. update() raises the music and
 * reads input until selectedSomethin is set; from then on accept() has started the closing
 * animation, whose end calls openChosen(). Going to the options with a song loaded sets the
 * chart's own skins aside in ownLooks, and the next create() puts them back. That list and
 * curSelected outlive the menu object.
 */
#include "states/MainMenuState.hpp"

#include "backend/Achievements.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Mods.hpp"
#include "backend/VexilCamera.hpp"
#include "engine/objects/FlxFlicker.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxEase.hpp"
#include "engine/window/Application.hpp"
#include "objects/Menus.hpp"
#include "options/OptionsState.hpp"
#include "platform/Machine.hpp"
#include "states/FreeplayState.hpp"
#include "states/PlayState.hpp"
#include "states/TitleState.hpp"
#include "states/editors/MasterEditorMenu.hpp"

#include <ctime>

namespace states {

using backend::ClientPrefs;
namespace menus = objects::menus;

namespace {
constexpr const char* storePage = "https://github.com/corvanta/tempovia";

// Pairs an entry's name with the registered class that openChosen() creates, so the two spellings
// must stay in step. "donate" has no pair because accept() deals with it before a screen is looked
// up.
constexpr std::pair<std::string_view, const char*> screens[] = {
    {"story_mode", "states.StoryMenuState"}, {"freeplay", "states.FreeplayState"},
    {"mods", "states.ModsMenuState"},        {"awards", "states.AchievementsMenuState"},
    {"credits", "states.CreditsState"},      {"options", "options.OptionsState"},
};

// The hitbox is renewed after scaling because screenCenter() goes by it; in another order the
// picture would sit off centre.
Ref<FlxSprite> background(const char* picture, double scroll) {
    const auto sprite = menus::background(picture);
    sprite->scrollFactor->set(0, scroll);
    sprite->setGraphicSize(int(sprite->width * 1.175)); // room to scroll
    sprite->updateHitbox();
    sprite->screenCenter();
    return sprite;
}

// How the chart wants its notes to look, while the options show the usual ones. Somebody may still be charting it.
struct Look {
    backend::ChartSong chart;
    const char* field;
    Value own;
};
// Lives outside the menu because the object that fills it in openChosen() is not the one that
// empties it in create().
std::vector<Look> ownLooks;

// The achievement for those who play on a Friday evening.
bool isFridayEvening() {
    // tm_wday counts from Sunday as 0, so 5 is Friday, and the test holds from 18:00 to midnight
    // by the machine's local time.
    const std::time_t now = std::time_t(platform::Machine::current().date());
    const std::tm* local = std::localtime(&now);
    return local->tm_wday == 5 && local->tm_hour >= 18;
}
} // namespace

void MainMenuState::create() {
    backend::Mods::pushGlobalMods();
    backend::Mods::loadTopMod();
    backend::DiscordClient::changePresence("In the Menus");
    transIn = defaultTransIn;
    transOut = defaultTransOut;
    persistentUpdate = persistentDraw = true;
    // std::exchange() empties the list as it hands it over, so a saved skin is put back once and
    // later visits leave the chart alone.
    for (const auto& [chart, field, own] : std::exchange(ownLooks, {})) chart.set(field, own);

    // The more entries, the less the background moves: four give 0.25, five 0.2 and seven 0.1,
    // which is also the floor for longer menus.
    const double scroll = std::max(0.25 - 0.05 * (int(optionShit.size()) - 4), 0.1);
    add(background("menuBG", scroll));
    camFollow = make<FlxObject>(0, 0, 1, 1);
    add(camFollow);
    // Lies over the normal background but is added before the entries, so its flicker covers the
    // first and leaves the second readable.
    magenta = background("menuDesat", scroll);
    magenta->visible = false;
    magenta->set_color(int(0xFFFD719B));
    add(magenta);
    addItems();
    addVersions();
    // With no step this marks the remembered entry and aims camFollow, so the camera has its
    // target before it starts to follow.
    changeItem();

    if (isFridayEvening()) backend::Achievements::unlock("duskaro_play");
    backend::Achievements::reloadList();
    MusicBeatState::create();
    FlxG::get_camera()->follow(camFollow, FlxCamera::LOCKON, 9);
}

void MainMenuState::addItems() {
    menuItems = make<GroupFor<FlxSprite>>();
    add(menuItems);
    const int count = int(optionShit.size());
    // From the fifth entry on, one more moves the column up by 80. Seven entries on a screen 720
    // high start at 108 - 240 = -132, and the last lies at 6 * 140 - 132 = 708, which the
    // scrolling brings into view.
    const double top = 108 - (std::max(count, 4) - 4) * 80 + (FlxG::height - 720) / 2.0;
    for (int i = 0; i < count; ++i) {
        const std::string name = optionShit[size_t(i)];
        const auto item = menus::animated(0, i * 140 + top, "mainmenu/menu_" + name);
        item->animation->addByPrefix("idle", name + " basic", 24);
        item->animation->addByPrefix("selected", name + " white", 24);
        item->animation->play("idle");
        menuItems->add(item);
        // Up to five entries stand still. Six scroll at 0.27 of the camera's movement and seven at
        // 0.405.
        item->scrollFactor->set(0, count < 6 ? 0 : (count - 4) * 0.135);
        item->updateHitbox();
        item->screenCenter(FlxAxes::X);
    }
}

void MainMenuState::addVersions() {
    const auto& meta = Application::current->meta;
    const std::string lines[] = {"Vexil Engine v" + vexilEngineVersion,
                                 "Tempovia v" + (meta.has("version") ? meta.get("version") : "null")};
    // Counts up from the bottom edge: the first line lies 44 above it, the second 24.
    double fromBottom = 44;
    for (const std::string& line : lines) {
        add(menus::outlined(12, FlxG::height - fromBottom, 0, 16, "left", line));
        fromBottom -= 20;
    }
}

// Takes the mark from the old entry, moves the index and marks the new one; a step of 0 marks the
// present one afresh. There must be at least one entry, since the index is used before and after
// the move.
void MainMenuState::changeItem(int step) {
    menus::playSound("scrollMenu");
    const size_t count = menuItems->items.size();
    // Reads curSelected at the moment of the call, so it yields the old entry above the assignment
    // and the new one below it.
    const auto item = [&] { return menuItems->items[size_t(curSelected)]; };

    if (const auto old = item()) {
        old->animation->play("idle");
        old->updateHitbox();
        old->screenCenter(FlxAxes::X);
    }
    curSelected = menus::wrapped(curSelected + step, count);
    const auto chosen = item();
    chosen->animation->play("selected");
    // The hitbox still has the idle picture's size here. centerOffsets() shifts the drawn frame so
    // that the white picture sits in the middle of it.
    chosen->centerOffsets();
    chosen->screenCenter(FlxAxes::X);
    const auto middle = chosen->getGraphicMidpoint();
    // Longer menus aim the camera a little higher, by 56 pixels with seven entries.
    camFollow->setPosition(middle->x, middle->y - (count > 4 ? double(count) * 8 : 0));
}

// A choice shuts off input, so a second press can't start another switch, but the base update goes
// on during the closing animation.
void MainMenuState::update(double elapsed) {
    raiseMusic(elapsed);
    if (!selectedSomethin) handleInput();
    MusicBeatState::update(elapsed);
}

// After a preview or a song the menu music comes back softly.
void MainMenuState::raiseMusic(double elapsed) const {
    const Ref<FlxSound> music = FlxG::sound->music;
    // From silence the music needs 1.6 seconds to reach 0.8. The vocals rise in step with it and
    // stop rising when it gets there.
    if (!music || !music->get_playing() || music->volume >= 0.8) return;
    music->set_volume(music->volume + 0.5 * elapsed);
    if (const auto& vocals = FreeplayState::vocals) vocals->set_volume(vocals->volume + 0.5 * elapsed);
}

// Moving comes first, so an accept in the same frame takes the entry just reached. Of the keys
// that leave, back wins over accept, and accept over debug_1.
void MainMenuState::handleInput() {
    if (get_controls()->get_UI_UP_P()) changeItem(-1);
    if (get_controls()->get_UI_DOWN_P()) changeItem(1);
    if (get_controls()->get_BACK()) {
        selectedSomethin = true;
        menus::playSound("cancelMenu");
        switchState(make<TitleState>());
    } else if (get_controls()->get_ACCEPT()) accept();
    else if (get_controls()->justPressed("debug_1")) {
        selectedSomethin = true;
        switchState(make<editors::MasterEditorMenu>());
    }
}

void MainMenuState::accept() {
    menus::playSound("confirmMenu");
    // Returns before selectedSomethin is set, so the menu stays usable after the page has opened.
    if (optionShit[size_t(curSelected)] == "donate") return backend::CoolUtil::browserLoad(storePage);

    selectedSomethin = true;
    if (ClientPrefs::data->flashing) FlxFlicker::flicker(magenta, 1.1, 0.15, false);
    // The chosen entry flickers for a second whatever the flashing setting says, because the end
    // of that flicker is what opens the screen. The others fade out in 0.4 seconds and are then
    // killed. The callback holds a reference to the menu, which keeps it alive until then.
    const auto chosen = menuItems->items[size_t(curSelected)];
    for (const auto& item : menuItems->items)
        if (item == chosen)
            FlxFlicker::flicker(item, 1, 0.06, false, false, [self = Ref(this)] { self->openChosen(); });
        else
            FlxTween::tween(item, {{"alpha", 0}}, 0.4,
                            {.ease = FlxEase::quadOut, .onComplete = [item] { item->kill(); }});
}

void MainMenuState::openChosen() const {
    const std::string name = optionShit[size_t(curSelected)];
    const auto* screen = std::ranges::find(screens, name, &std::pair<std::string_view, const char*>::first);
    if (screen == std::end(screens)) return;
    switchState(Class::byName(screen->second)->create().to<Ref<FlxState>>());
    if (name != "options") return;

    // The options are entered from the menu here, not from a running song; without a song there
    // are no skins to set aside.
    options::OptionsState::onPlayState = false;
    if (!PlayState::SONG) return;
    for (const char* field : {"arrowSkin", "splashSkin"}) {
        // The value must be read before the next line clears the field. The chart is kept beside
        // it, so create() writes to that entry's chart and doesn't consult PlayState::SONG again.
        ownLooks.push_back({PlayState::SONG, field, PlayState::SONG.get<Value>(field)});
        PlayState::SONG.set(field, {});
    }
    PlayState::stageUI = "normal";
}

} // namespace states

CLASS(GroupFor<FlxSprite>, "flixel.group.FlxTypedGroup<flixel.FlxSprite>", FlxTypedGroup) {}
CLASS(states::MainMenuState, "states.MainMenuState", backend::MusicBeatState) {
    STATICS(vexilEngineVersion, curSelected);
    MEMBERS(menuItems, optionShit, magenta, camFollow, selectedSomethin, changeItem);
}
