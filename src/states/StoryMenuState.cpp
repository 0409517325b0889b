/*
 * Shows the weeks as a vertical list, lets the player choose one and a difficulty, and hands its
 * songs to PlayState as a playlist. create fills loadedWeeks and grpWeekText in step, so curWeek
 * indexes both; hidden weeks are in neither, which is why places in WeekData::weeksList are looked
 * up by file name. update passes input on to changeWeek, changeDifficulty, a dialog or selectWeek.
 * changeWeek has to come before changeDifficulty, because it loads the difficulties from which the
 * other takes its picture and score. movedBack and selectedWeek end the input once the state is
 * being left.
 */
#include "states/StoryMenuState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/Difficulty.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Highscore.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "backend/WeekData.hpp"
#include "core/Trace.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/MenuItem.hpp"
#include "objects/Menus.hpp"
#include "states/FreeplayState.hpp"
#include "states/LoadingState.hpp"
#include "states/MainMenuState.hpp"
#include "states/PlayState.hpp"
#include "substates/GameplayChangersSubstate.hpp"
#include "substates/ResetScoreSubState.hpp"

namespace states {

using backend::ClientPrefs;
using backend::Difficulty;
using backend::Paths;
using backend::WeekData;
using objects::MenuItem;
namespace menus = objects::menus;

static constexpr const char* atlas = "campaign_menu_UI_assets";

// Defaulted here, where the types that the header only declares are complete.
StoryMenuState::StoryMenuState() = default;
StoryMenuState::~StoryMenuState() = default;

// Needs at least one loaded week and a curWeek within the list; changeWeek keeps it there.
Ref<WeekData> StoryMenuState::week() const { return loadedWeeks[size_t(curWeek)]; }

// Locked means that all three hold: the week doesn't start unlocked, it names a week before it,
// and that one isn't marked in weekCompleted. The name must belong to a loaded week, as the result
// is used without a null check.
bool StoryMenuState::weekIsLocked(const std::string& name) {
    const auto week = WeekData::weeksLoaded.get(name);
    return !week->startUnlocked && !week->weekBefore.empty() && !weekCompleted.get(week->weekBefore);
}

void StoryMenuState::create() {
    Paths::clearStoredMemory();
    Paths::clearUnusedMemory();
    PlayState::isStoryMode = true;
    WeekData::reloadWeekFiles(true);
    // curWeek is static and outlives the menu, while the list was just read anew and may be
    // shorter.
    if (curWeek >= int(WeekData::weeksList.size())) curWeek = 0;
    persistentUpdate = persistentDraw = true;
    backend::DiscordClient::changePresence("In the Menus");

    grpWeekText = make<GroupFor<MenuItem>>();
    grpLocks = make<GroupFor<FlxSprite>>();
    // The order of adding is the order of drawing: titles that scroll up pass behind the black bar
    // and behind the band that addWeekView adds later.
    add(grpWeekText);
    add(make<FlxSprite>()->makeGraphic(FlxG::width, bandTop, FlxColor::BLACK));
    add(grpLocks);
    addWeeks();
    if (loadedWeeks.empty()) addEmptyNotice();
    else {
        addSelector();
        addWeekView(*this, loadedWeeks[0]->weekCharacters, bandTop + 425);
        // Beside the frame counter, which has the same size in every window.
        scoreText = menus::text(ClientPrefs::data->showFPS ? 175 / FlxG::fit.scale : 10, 10, 0, 32);
        add(scoreText);
        addCover();
        // These two come last because they write to the texts, arrows and pictures made above.
        changeWeek();
        changeDifficulty();
    }
    MusicBeatState::create();
}

// Hides the picture and the words below it, on which those of a dialog would lie.
void StoryMenuState::addCover() {
    cover = menus::background("menuDesat", bandColor);
    cover->visible = false;
    add(cover);
}

void StoryMenuState::addEmptyNotice() {
    const auto notice = menus::text(0, 0, 0, 32, "center", "There are no weeks here. Press ESCAPE to go back.");
    notice->screenCenter();
    add(notice);
}

void StoryMenuState::addWeeks() {
    for (const std::string& name : WeekData::weeksList) {
        const auto week = WeekData::weeksLoaded.get(name);
        const bool locked = weekIsLocked(name);
        // Skipped before a place is given out, so that places have no gaps and fit both
        // loadedWeeks and grpWeekText.
        if (locked && week->hiddenUntilUnlocked) continue;
        const int place = int(loadedWeeks.size());
        loadedWeeks.push(week);
        WeekData::setDirectoryFromWeek(week);
        const auto item = make<MenuItem>(0, bandTop + 396, name);
        item->set_y(item->y + (item->height + 20) * place);
        item->targetY = place;
        item->screenCenter(FlxAxes::X);
        grpWeekText->add(item);
        if (locked) addLock(item, place);
    }
}

void StoryMenuState::addLock(const Ref<MenuItem>& item, int place) {
    const auto lock = menus::animated(item->width + 10 + item->x, 0, atlas);
    lock->animation->addByPrefix("lock", "lock");
    lock->animation->play("lock");
    lock->ID = place;
    grpLocks->add(lock);
}

void StoryMenuState::addSelector() {
    difficultySelectors = make<FlxGroup>();
    add(difficultySelectors);
    WeekData::setDirectoryFromWeek(loadedWeeks[0]);
    double right = 0; // of the widest title
    for (const auto& title : grpWeekText->items) right = std::max(right, title->x + title->width);
    // Leaves room for the selector. On a screen 1280 wide, right is at most 845, which puts the
    // left arrow at 855 and the right one, 376 further on, at 1231.
    right = std::min(right, FlxG::width - 435.0);
    leftArrow = menus::animated(right + 10, grpWeekText->items[0]->y + 10, atlas);
    leftArrow->animation->addByPrefix("idle", "arrow left");
    leftArrow->animation->addByPrefix("press", "arrow push left");
    leftArrow->animation->play("idle");
    difficultySelectors->add(leftArrow);

    Difficulty::resetList();
    if (lastDifficultyName.empty()) lastDifficultyName = Difficulty::getDefault();
    sprDifficulty = make<FlxSprite>(0, leftArrow->y);
    sprDifficulty->antialiasing = ClientPrefs::data->antialiasing;
    difficultySelectors->add(sprDifficulty);

    rightArrow = menus::animated(leftArrow->x + 376, leftArrow->y, atlas);
    rightArrow->animation->addByPrefix("idle", "arrow right");
    rightArrow->animation->addByPrefix("press", "arrow push right", 24, false);
    rightArrow->animation->play("idle");
    difficultySelectors->add(rightArrow);
}

// Without a step it refreshes everything for the present week, as create and closeSubState need
// it.
void StoryMenuState::changeWeek(int change) {
    if (loadedWeeks.empty()) return;
    curWeek = menus::wrapped(curWeek + change, loadedWeeks.size());
    WeekData::setDirectoryFromWeek(week());
    const bool unlocked = !weekIsLocked(week()->fileName);
    for (int i = 0; i < grpWeekText->get_length(); ++i) {
        const auto item = grpWeekText->items[size_t(i)];
        // Rows counted from the chosen week: with curWeek 2, item 0 gets -2 and item 3 gets 1.
        item->targetY = i - curWeek;
        item->set_alpha(i == curWeek && unlocked ? 1 : menus::unchosen);
    }
    showBackground(week()->weekBackground);

    // The place among all weeks, which differs from curWeek as soon as an earlier week is hidden.
    PlayState::storyWeek = WeekData::weeksList.indexOf(week()->fileName);
    Difficulty::loadFromWeek();
    difficultySelectors->visible = unlocked;
    const std::string standard = Difficulty::getDefault();
    curDifficulty = Difficulty::list.contains(standard) ? std::max(0, Difficulty::defaultList.indexOf(standard)) : 0;
    // The name chosen last wins if this week has it, even at another place: in a list of Easy and
    // Hard, a remembered Hard gives 1.
    if (const int last = Difficulty::list.indexOf(lastDifficultyName); last >= 0) curDifficulty = last;
    if (curDifficulty >= int(Difficulty::list.size())) curDifficulty = 0;
    updateText();
}

void StoryMenuState::changeDifficulty(int change) {
    curDifficulty = menus::wrapped(curDifficulty + change, Difficulty::list.size());
    WeekData::setDirectoryFromWeek(week());
    const std::string name = Difficulty::getString(curDifficulty).value_or("");
    const auto picture = menus::lettering("menudifficulties/" + Paths::formatToSongPath(name), name, 300);
    // An unchanged picture is left alone, so that a mere refresh doesn't start the movement again.
    if (Value(sprDifficulty->get_graphic()) != picture) {
        sprDifficulty->loadGraphic(picture);
        // Uses the width of the new picture. One 308 wide starts 60 pixels from the arrow's left
        // edge, one 200 wide starts at 96.
        sprDifficulty->set_x(leftArrow->x + 60 + (308 - sprDifficulty->width) / 3);
        sprDifficulty->set_alpha(0);
        sprDifficulty->set_y(leftArrow->y - 15);
        // Two tweens at once would both write y and alpha.
        if (tweenDifficulty) tweenDifficulty->cancel();
        tweenDifficulty = FlxTween::tween(sprDifficulty, {{"y", leftArrow->y + 15}, {"alpha", 1}}, 0.07,
                                          {.onComplete = [self = Ref(this)] { self->tweenDifficulty = nullptr; }});
    }
    // changeWeek looks for this name in the next week's list.
    lastDifficultyName = name;
    intendedScore = backend::Highscore::getWeekScore(week()->fileName, curDifficulty);
}

void StoryMenuState::updateText() {
    showWeek(week()->storyName, week()->weekCharacters, week()->songs);
    intendedScore = backend::Highscore::getWeekScore(week()->fileName, curDifficulty);
}

void StoryMenuState::update(double elapsed) {
    if (!loadedWeeks.empty()) {
        showScore(elapsed);
        if (!movedBack && !selectedWeek) handleInput();
    }
    // Stands outside the check for weeks, so that an empty list can be left too. The flags are
    // read again because handleInput may just have chosen a week.
    if (!movedBack && !selectedWeek && get_controls()->get_BACK()) goBack();
    MusicBeatState::update(elapsed);

    // Follows the base update, so that the locks take the heights their titles have in this frame.
    // They are drawn in front of the black bar, hence hidden in the upper half.
    for (const auto& lock : grpLocks->items) {
        lock->set_y(grpWeekText->items[size_t(lock->ID)]->y);
        lock->visible = lock->y > FlxG::height / 2.0;
    }
}

// Closes the gap at a speed that doesn't depend on the frame rate. At 1/60 second the factor is
// exp(-0.5), about 0.607, so on the way from 0 to 1000 the first frame shows 393. The last points
// are jumped, since rounding down could hold the number short of its goal.
void StoryMenuState::showScore(double elapsed) {
    lerpScore = toInt(std::floor(std::lerp(intendedScore, lerpScore, std::exp(-elapsed * 30))));
    if (std::abs(intendedScore - lerpScore) < 10) lerpScore = intendedScore;
    scoreText->set_text("WEEK SCORE:" + std::to_string(lerpScore));
}

void StoryMenuState::handleInput() {
    const auto controls = get_controls();
    const bool up = controls->get_UI_UP_P(), down = controls->get_UI_DOWN_P();
    for (const auto& [pressed, step] : {std::pair(up, -1), std::pair(down, 1)}) {
        if (!pressed) continue;
        changeWeek(step);
        menus::playSound("scrollMenu");
    }
    // Turning the wheel up gives a positive number, but weeks higher in the list have lower
    // places, hence the minus.
    if (const int notches = FlxG::mouse->wheel; notches != 0) {
        menus::playSound("scrollMenu", 0.4);
        changeWeek(-notches);
        changeDifficulty();
    }
    rightArrow->animation->play(controls->get_UI_RIGHT() ? "press" : "idle");
    leftArrow->animation->play(controls->get_UI_LEFT() ? "press" : "idle");
    // A step to the side refreshes the picture as well. Without one, a new week still needs the
    // call, as its difficulties may be others.
    if (controls->get_UI_RIGHT_P()) changeDifficulty(1);
    else if (controls->get_UI_LEFT_P()) changeDifficulty(-1);
    else if (up || down) changeDifficulty();

    // One of these at most happens in a frame; the first in this order wins.
    if (substates::GameplayChangersSubstate::wanted()) openDialog(make<substates::GameplayChangersSubstate>());
    else if (controls->get_RESET())
        openDialog(
            make<substates::ResetScoreSubState>("", curDifficulty, "", WeekData::weeksList.indexOf(week()->fileName)));
    else if (controls->get_ACCEPT()) selectWeek();
}

// With persistentUpdate off, this state stands still, so keys pressed in the dialog don't move the
// list behind it.
void StoryMenuState::openDialog(const Ref<FlxSubState>& dialog) {
    persistentUpdate = false;
    cover->visible = true;
    openSubState(dialog);
}

void StoryMenuState::closeSubState() {
    persistentUpdate = true;
    // An empty list has no cover.
    if (cover) cover->visible = false;
    // Reads the score again, which the dialog may have reset.
    changeWeek();
    MusicBeatState::closeSubState();
}

void StoryMenuState::goBack() {
    menus::playSound("cancelMenu");
    movedBack = true;
    switchState(make<MainMenuState>());
}

void StoryMenuState::selectWeek() {
    if (weekIsLocked(week()->fileName) || !loadSong()) {
        menus::playSound("cancelMenu");
        return;
    }
    // Set before the delay, so that update takes no more input while the confirmation plays.
    selectedWeek = true;
    celebrate();
    make<FlxTimer>()->start(1, [] {
        LoadingState::loadAndSwitchState(make<PlayState>(), true);
        FreeplayState::destroyFreeplayVocals();
    });
    backend::DiscordClient::loadModRPC();
}

// Hands the names of all the week's songs to PlayState but loads only the first one's chart. The
// try spans the whole body: an Error from any step is logged and becomes false, on which
// selectWeek stays in the menu.
bool StoryMenuState::loadSong() try {
    const List<std::string> playlist;
    for (const List<Value>& song : week()->songs) playlist.push(song[0].to<std::string>());
    PlayState::storyPlaylist = playlist;
    PlayState::isStoryMode = true;
    PlayState::storyDifficulty = curDifficulty;
    PlayState::SONG = backend::Song::loadChart(playlist[0]);
    PlayState::campaignScore = PlayState::campaignMisses = 0;
    return true;
} catch (const Error& error) {
    trace("ERROR! " + error.message);
    return false;
}

void StoryMenuState::celebrate() {
    if (std::exchange(stopspamming, true)) return;
    menus::playSound("confirmMenu");
    grpWeekText->items[size_t(curWeek)]->set_isFlashing(true);
    for (const auto& figure : grpWeekCharacters->items)
        if (!figure->character->empty() && figure->hasConfirmAnimation) figure->animation->play("confirm");
}

} // namespace states

CLASS(GroupFor<objects::MenuItem>, "flixel.group.FlxTypedGroup<objects.MenuItem>", FlxTypedGroup) {}
CLASS(states::StoryMenuState, "states.StoryMenuState", backend::MusicBeatState) {
    STATICS(weekCompleted, curWeek, lastDifficultyName);
    MEMBERS(scoreText, curDifficulty, txtWeekTitle, bgSprite, txtTracklist, grpWeekText, grpWeekCharacters, grpLocks,
            difficultySelectors, sprDifficulty, leftArrow, rightArrow, loadedWeeks, movedBack, selectedWeek,
            stopspamming, tweenDifficulty, lerpScore, intendedScore, changeWeek, changeDifficulty, selectWeek,
            updateText, weekIsLocked);
}
