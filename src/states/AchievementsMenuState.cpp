/*
 * Shows achievements as a grid of icons, with a panel below for the text and progress of the
 * chosen one. create gathers them into options, sorts them and builds one icon per entry in the
 * same order, so curSelected serves as index for both. Key presses move curSelected by row or
 * column, and _changeSelection then brings panel, bar, camera target and icon brightness into line
 * with it. Anything that changes curSelected has to call it afterwards.
 */
#include "states/AchievementsMenuState.hpp"

#include "backend/Achievements.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "backend/VexilCamera.hpp"
#include "core/Sort.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxEase.hpp"
#include "objects/Bar.hpp"
#include "objects/Menus.hpp"
#include "states/MainMenuState.hpp"
#include "states/ResetAchievementSubstate.hpp"

namespace states {

using backend::Achievements, backend::Mods, backend::Paths;
namespace menus = objects::menus;

namespace {
// Distance in pixels from one icon to the next, across and down.
constexpr double pitch = 180;

double progressOf(const Ref<Record>& entry) { return entry->get("curProgress").to<double>(); }
double goalOf(const Ref<Record>& entry) { return entry->get("maxProgress").to<double>(); }
} // namespace

AchievementsMenuState::AchievementsMenuState() = default;
AchievementsMenuState::~AchievementsMenuState() = default;

Ref<Record> AchievementsMenuState::makeAchievement(const std::string& id, const Ref<Record>& data, bool unlocked,
                                                   const Maybe<std::string>& mod) const {
    // Achievements without a maxScore count as 0 and so get no score, no decimals and no progress
    // bar.
    const double goal = data->get("maxScore").or_(0.0);
    const bool counts = goal >= 1; // a smaller one has no score
    return new Record{{"name", id},
                      {"displayName", unlocked ? data->get("name").to<std::string>() : "???"},
                      {"description", data->get("description").to<std::string>()},
                      {"curProgress", counts ? Achievements::getScore(id) : 0.0},
                      {"maxProgress", counts ? goal : 0.0},
                      {"decProgress", counts ? data->get("maxDecimals").or_(0) : 0},
                      {"unlocked", unlocked},
                      {"ID", data->get("ID").or_(0)},
                      {"mod", mod}};
}

// Negative, zero or positive as a comes before, with or after b; equal IDs give 0.
int AchievementsMenuState::sortByID(const Ref<Record>& a, const Ref<Record>& b) {
    const double first = a->get("ID").to<double>(), second = b->get("ID").to<double>();
    return first < second ? -1 : first > second;
}

void AchievementsMenuState::create() {
    Paths::clearStoredMemory();
    Paths::clearUnusedMemory();
    persistentUpdate = true; // answers while it is being revealed
    backend::DiscordClient::changePresence("Achievements Menu");
    // Has to run before addIcons, which makes its icons from the sorted list.
    listAchievements();

    add(camFollow = make<FlxObject>(0, 0, 1, 1));
    const auto background = menus::background("menuBGBlue");
    background->setGraphicSize(int(background->width * 1.1));
    background->updateHitbox();
    background->screenCenter();
    // Sets the scroll factor to 0, so the background stays put while the camera moves over the
    // grid.
    background->scrollFactor->set();
    add(background);
    addIcons();
    addPanel();
    // Needs the icons, the panel and camFollow, so it comes after all three are built.
    _changeSelection();
    MusicBeatState::create();
    FlxG::get_camera()->follow(camFollow, FlxCamera::LOCKON, 9);
    // The camera starts one screen height above the origin and glides down to its target, which
    // reveals the grid.
    FlxG::get_camera()->scroll->set_y(-FlxG::height);
}

// Hidden ones appear once they are unlocked.
void AchievementsMenuState::listAchievements() {
    for (const auto& [id, data] : Achievements::achievements.all()) {
        const bool unlocked = Achievements::isUnlocked(id);
        if (!unlocked && data->get("hidden") == Value(true)) continue;
        options.push(makeAchievement(id, data, unlocked, data->get("mod").to<Maybe<std::string>>()));
    }
    // The sort wants a plain "comes before", so only a negative result counts and equal IDs are
    // not ahead of each other.
    sortSafely(options.data->items,
               [](const Value& a, const Value& b) { return sortByID(a.to<Ref<Record>>(), b.to<Ref<Record>>()) < 0; });
}

void AchievementsMenuState::addIcons() {
    grpOptions = make<FlxSpriteGroup>();
    // The camera moves the icons only up and down; sideways they stay where they are placed.
    grpOptions->scrollFactor->set_x(0);
    int place = 0;
    for (const Ref<Record>& entry : options) {
        std::string key = "achievements/lockedachievement";
        const bool unlocked = entry->get("unlocked") == Value(true);
        // Has to stand before the file lookups below: an unlocked picture belongs to the mod that
        // brought the achievement, while the lock is looked up in the current mod.
        const Mods::Within mod(unlocked ? entry->get("mod").or_(std::string()) : Mods::currentModDirectory);
        if (unlocked) {
            key = "achievements/" + entry->get("name").toString();
            if (Paths::fileExists("images/" + key + "-pixel.png", "IMAGE")) key += "-pixel";
        }
        const auto picture = Paths::image(key);
        // The whole-number division comes first and gives the row: with 4 in a row, place 5 is in
        // row 1, at y 180. A picture that can't be found is replaced by unknownMod.
        const auto icon =
            make<FlxSprite>(0, place / MAX_PER_ROW * pitch, Value(picture ? picture : Paths::image("unknownMod")));
        icon->antialiasing = backend::ClientPrefs::data->antialiasing && !key.ends_with("-pixel");
        // Columns lie around the middle of the screen: with 4 in a row their left edges are at
        // -345, -165, 15 and 195 from it.
        icon->set_x(FlxG::width / 2.0 + pitch * (place % MAX_PER_ROW - MAX_PER_ROW / 2.0) + 15);
        // The same number as the entry's index in options; _changeSelection finds the chosen icon
        // by it.
        icon->ID = place++;
        grpOptions->add(icon);
    }
    // Measured once the group is full, with 30 pixels to spare on each side, and added before the
    // group so that it lies behind the icons.
    const auto backdrop = menus::shade(0, -30, int(grpOptions->width) + 60, int(grpOptions->height) + 60);
    backdrop->scrollFactor->set_x(0);
    backdrop->screenCenter(FlxAxes::X);
    add(backdrop);
    add(grpOptions);
}

void AchievementsMenuState::addPanel() {
    const int top = FlxG::height - 150;
    const auto panel = menus::shade(0, top, FlxG::width, 150);
    panel->scrollFactor->set();
    add(panel);
    nameText = menus::text(50, top + 10, FlxG::width - 100, 32, "center");
    descText = menus::text(50, nameText->y + 38, FlxG::width - 100, 24, "center");
    progressBar = make<objects::Bar>(0, descText->y + 52);
    progressBar->screenCenter(FlxAxes::X);
    progressBar->enabled = false;
    progressTxt = menus::outlined(50, progressBar->y - 6, FlxG::width - 100, 32, "center", "", 2);
    // The order is the drawing order: the numbers come after the bar, so they are readable on top
    // of it.
    for (const Ref<FlxSprite>& part : {Ref<FlxSprite>(progressBar), Ref<FlxSprite>(progressTxt),
                                       Ref<FlxSprite>(descText), Ref<FlxSprite>(nameText)}) {
        part->scrollFactor->set();
        add(part);
    }
    // Hidden until _changeSelection knows whether the chosen entry has a goal.
    progressBar->visible = progressTxt->visible = false;
}

void AchievementsMenuState::_changeSelection() {
    menus::playSound("scrollMenu");
    const Ref<Record> entry = options[size_t(curSelected)];
    // Without an entry the rest is skipped, and panel and camera target stay as they were built.
    if (!entry) return;
    nameText->set_text(entry->get("displayName").toString());
    descText->set_text(entry->get("description").toString());
    const double goal = goalOf(entry);
    progressTxt->visible = progressBar->visible = goal > 0;
    // A tween still running would go on pulling the bar towards the progress of the entry chosen
    // before.
    if (barTween) barTween->cancel();
    if (goal > 0) {
        const int decimals = entry->get("decProgress").to<int>();
        const auto shown = [&](double number) {
            return Value(backend::CoolUtil::floorDecimal(number, decimals)).toString();
        };
        progressTxt->set_text(shown(progressOf(entry)) + " / " + shown(goal));
        // Only reached with a goal above 0, so the division holds: 30 of 120 gives 25 percent.
        moveBar(progressOf(entry) / goal * 100);
    } else progressBar->set_percent(0);
    followChosen();
    for (const auto& icon : grpOptions->members) icon->set_alpha(icon->ID == curSelected ? 1 : menus::unchosen);
}

void AchievementsMenuState::moveBar(double percent) {
    // Holds its own reference to the bar and redraws it on each step and once more at the end, so
    // the final percentage is shown too.
    const auto draw = [bar = progressBar] { bar->updateBar(); };
    barTween = FlxTween::tween(progressBar, {{"percent", percent}}, 0.5,
                               {.ease = FlxEase::quadOut, .onUpdate = draw, .onComplete = draw});
}

void AchievementsMenuState::followChosen() const {
    const int rows = int(options.size()) / MAX_PER_ROW;
    if (rows > 0) {
        // How far the camera target may travel down, never less than 0 for a low grid. The chosen
        // row takes its share of it: with 10 entries in rows of 4, rows is 2, so row 1 lies
        // halfway and row 2 at the end.
        const double way = std::max(0.0, grpOptions->height - FlxG::height / 2.0 - 50);
        camFollow->setPosition(0, FlxG::height / 2.0 + double(curSelected / MAX_PER_ROW) / rows * way - 100);
    } else camFollow->setPosition(0, grpOptions->members[size_t(curSelected)]->getGraphicMidpoint()->y - 100);
}

void AchievementsMenuState::update(double elapsed) {
    const auto controls = get_controls();
    // With fewer than two entries there is nothing to move to, and the reset isn't offered either.
    if (!goingBack && options.size() > 1) {
        const bool left = controls->get_UI_LEFT_P(), up = controls->get_UI_UP_P();
        if (left || controls->get_UI_RIGHT_P()) moveInRow(left ? -1 : 1);
        if (int(options.size()) > MAX_PER_ROW && (up || controls->get_UI_DOWN_P())) moveToRow(up ? -1 : 1);
        // Read after the moves, so a reset pressed in the same frame is judged by the new choice.
        // It needs something to take away: the achievement itself or some progress.
        const Ref<Record> entry = options[size_t(curSelected)];
        if (controls->get_RESET() && (entry->get("unlocked") == Value(true) || progressOf(entry) > 0)) {
            // Stops this menu from updating beneath the substate, so its keys don't move the
            // choice here as well.
            persistentUpdate = false;
            openSubState(make<ResetAchievementSubstate>());
        }
    }
    if (controls->get_BACK() && !goingBack) {
        menus::playSound("cancelMenu");
        switchState(make<MainMenuState>());
        // Keeps a second press from switching again while this state still updates.
        goingBack = true;
    }
    MusicBeatState::update(elapsed);
}

void AchievementsMenuState::moveInRow(int step) {
    const int first = curSelected / MAX_PER_ROW * MAX_PER_ROW;
    // The last row may be shorter, and the choice wraps within what is there: with 10 entries in
    // rows of 4, a step right from 9 leads to 8.
    const int length = std::min(*MAX_PER_ROW, int(options.size()) - first);
    curSelected = first + menus::wrapped(curSelected - first + step, size_t(length));
    _changeSelection();
}

// In the same column; the last row may be short of it.
void AchievementsMenuState::moveToRow(int step) {
    const int count = int(options.size()), column = curSelected % MAX_PER_ROW;
    curSelected += step * MAX_PER_ROW;
    if (curSelected < 0) {
        // Going up from the first row adds the size of the grid with its last row filled up. With
        // 10 entries in rows of 4 that is 12: from 1 to -3 to 9.
        curSelected += (count + MAX_PER_ROW - 1) / MAX_PER_ROW * MAX_PER_ROW;
        // The column is missing in the last row, so the row above is taken: from 3 to -1 to 11 to
        // 7. This relies on there being more than one row, which update checks.
        if (curSelected >= count) curSelected -= MAX_PER_ROW;
    }
    // Going down past the end starts again at the top of the column: from 7 to 11 to 3.
    if (curSelected >= count) curSelected = column;
    _changeSelection();
}

} // namespace states

CLASS(states::AchievementsMenuState, "states.AchievementsMenuState", backend::MusicBeatState) {
    MEMBERS(curSelected, options, grpOptions, nameText, descText, progressTxt, progressBar, camFollow, MAX_PER_ROW,
            goingBack, barTween, makeAchievement, _changeSelection);
    STATICS(sortByID);
}
