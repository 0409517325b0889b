/*
 * Runs the pause menu. create fills the entry lists, starts silent music and builds the text, then
 * regenMenu makes one item for each string in menuItems. update moves the selection and passes the
 * accepted string to choose, which looks up its action; the same item group also shows the
 * difficulties, when menuItems is swapped for difficultyChoices. Skip Time keeps its target in
 * curTime and has a label that follows its item, so label and item must be dropped together.
 * Restarts go through restartSong, which does nothing once a state change is under way.
 */
#include "substates/PauseSubState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Controls.hpp"
#include "backend/Difficulty.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "core/TextTools.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxStringUtil.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Menus.hpp"
#include "options/OptionsState.hpp"
#include "states/PlayState.hpp"

#include <cmath>

namespace substates {

using backend::Conductor, backend::Difficulty, backend::MusicBeatState, backend::Paths;
using states::PlayState;
namespace menus = objects::menus;

namespace {
// Whole seconds, never negative: 61999 ms becomes 61 s and shows as 1:01.
std::string minutes(double ms) { return FlxStringUtil::formatTime(std::max(0.0, std::floor(ms / 1000))); }
} // namespace

// A song position below 0 is taken as the start of the song.
PauseSubState::PauseSubState()
    : curTime(std::max(0.0, Conductor::songPosition)) {}

PauseSubState::~PauseSubState() = default;

void PauseSubState::create() {
    fillLists();
    startMusic();

    const auto backdrop = menus::veil(0);
    add(backdrop);
    FlxTween::tween(backdrop, {{"alpha", menus::unchosen}}, 0.4, {.ease = FlxEase::quartInOut});
    addSongInfo();
    addModes();
    add(grpMenuShit = make<GroupFor<objects::Alphabet>>());
    menus::addErrorPanel(this);
    // Needs menuItems from fillLists. The item group and the error panel have to exist by now too,
    // as regenMenu ends in changeSelection, which walks the group and hides the panel.
    regenMenu();
    // The last camera in the list is drawn on top of the others.
    cameras = {FlxG::cameras->list.back()};
    MusicBeatSubstate::create();
}

void PauseSubState::fillLists() {
    const int difficulties = int(Difficulty::list.size());
    if (difficulties < 2) menuItemsOG.remove("Change Difficulty");
    if (PlayState::chartingMode) {
        List<std::string> tools = {"Leave Charting Mode", "Skip Time", "End Song", "Toggle Practice Mode",
                                   "Toggle Botplay"};
        if (PlayState::instance->startingSong) tools.remove("Skip Time");
        // Goes in behind the first two entries, in the order of tools.
        for (size_t i = 0; i < tools.size(); ++i) menuItemsOG.insert(2 + i, tools[i]);
    }
    menuItems = menuItemsOG;
    for (int i = 0; i < difficulties; ++i) difficultyChoices.push(Difficulty::getString(i).value_or(""));
    // Has to stay last: chooseDifficulty takes the last index as the way back and the others as
    // difficulty numbers.
    difficultyChoices.push("BACK");
}

Maybe<std::string> PauseSubState::getPauseSong() {
    const std::string ofSong = Paths::formatToSongPath(songName.value_or(""));
    const std::string ofPlayer = Paths::formatToSongPath(backend::ClientPrefs::data->pauseMusic);
    // Either side can ask for silence, even when the other names a track; otherwise the song's own
    // choice wins over the player's.
    if (ofSong == "none" || ofPlayer == "none") return {};
    return ofSong.empty() ? ofPlayer : ofSong;
}

void PauseSubState::startMusic() {
    pauseMusic = make<FlxSound>();
    if (const auto song = getPauseSong()) pauseMusic->loadEmbedded(Paths::music(*song), true, true);
    pauseMusic->set_volume(0);
    // Enters somewhere in the first half, so a 60 s track starts between 0 and 30 s. The volume is
    // 0 here and update raises it.
    pauseMusic->play(false, FlxG::random->int_(0, int(pauseMusic->get_length() / 2)));
    FlxG::sound->list->add(pauseMusic);
}

Ref<FlxText> PauseSubState::addText(double y, const std::string& text) {
    const auto label = menus::text(0, y, 0, 32, "left", text);
    label->scrollFactor->set();
    label->set_x(FlxG::width - label->width - 20);
    add(label);
    return label;
}

void PauseSubState::addSongInfo() {
    const std::string lines[] = {PlayState::SONG.song(), toUpper(Difficulty::getString().value_or("")),
                                 "Blueballed: " + std::to_string(PlayState::deathCounter)};
    // The lines start at 15, 47 and 79 with delays of 0.3, 0.5 and 0.7 s, and each slides down 5
    // pixels while it appears.
    double y = 15, delay = 0.3;
    for (const std::string& line : lines) {
        const auto text = addText(y, line);
        text->set_alpha(0);
        FlxTween::tween(text, {{"alpha", 1}, {"y", y + 5}}, 0.4, {.ease = FlxEase::quartInOut, .startDelay = delay});
        y += 32;
        delay += 0.2;
    }
}

void PauseSubState::addModes() {
    // Sits where a fourth line would come to rest: 15 + 3 * 32 + 5 = 116.
    practiceText = addText(116, "PRACTICE MODE");
    practiceText->visible = PlayState::instance->practiceMode;
    if (!PlayState::chartingMode) return;
    const auto charting = addText(116, "CHARTING MODE");
    practiceText->set_x(charting->x - practiceText->width - 40);
}

void PauseSubState::regenMenu() {
    // Removing with true closes the gap in the group, so index 0 is a new item each time and the
    // loop ends.
    while (!grpMenuShit->items.empty()) {
        const auto item = grpMenuShit->items[0];
        grpMenuShit->remove(item, true);
        item->destroy();
    }
    for (size_t i = 0; i < menuItems.size(); ++i) {
        const auto item = make<objects::Alphabet>(90, 320, menuItems[i]);
        item->isMenuItem = true;
        item->targetY = int(i);
        grpMenuShit->add(item);
        if (menuItems[i] != "Skip Time") continue;
        skipTimeTracker = item;
        add(skipTimeText = menus::outlined(0, 0, 0, 64, "center", "", 2));
        updateSkipTextStuff();
        updateSkipTimeText();
    }
    curSelected = 0;
    changeSelection();
}

void PauseSubState::changeSelection(int change) {
    menus::playSound("scrollMenu", 0.4);
    curSelected = menus::wrapped(curSelected + change, menuItems.size());

    int place = 0;
    for (const auto& item : grpMenuShit->items) {
        // Places are relative to the choice: with item 2 selected, items 0 to 3 get -2, -1, 0 and
        // 1.
        item->targetY = place++ - curSelected;
        item->set_alpha(item->targetY == 0 ? 1 : menus::unchosen);
        // Coming onto Skip Time starts its target afresh from the current position, so an earlier
        // choice that was not accepted is lost.
        if (item->targetY != 0 || item != skipTimeTracker) continue;
        curTime = std::max(0.0, Conductor::songPosition);
        updateSkipTimeText();
    }
    missingText->visible = missingTextBG->visible = false;
}

void PauseSubState::update(double elapsed) {
    cantUnpause -= elapsed;
    if (pauseMusic->volume < 0.5) pauseMusic->set_volume(pauseMusic->volume + 0.01 * elapsed);
    MusicBeatSubstate::update(elapsed);
    const auto controls = get_controls();
    // Returning here keeps the closing menu from also handling a choice in the same frame.
    if (controls->get_BACK()) return close();

    updateSkipTextStuff();
    if (controls->get_UI_UP_P()) changeSelection(-1);
    if (controls->get_UI_DOWN_P()) changeSelection(1);
    const std::string item = menuItems[size_t(curSelected)];
    if (item == "Skip Time") changeSkipTime(elapsed);
    // The delay in cantUnpause holds back controllers alone; with a keyboard the choice counts at
    // once.
    if (controls->get_ACCEPT() && (cantUnpause <= 0 || !controls->controllerMode)) choose(item);
}

void PauseSubState::choose(const std::string& item) {
    // The lists are compared by content, and first, so that a difficulty is never looked up as an
    // action name.
    if (menuItems == difficultyChoices) return chooseDifficulty();
    static const std::pair<const char*, void (PauseSubState::*)()> actions[] = {
        {"Resume", &PauseSubState::close},
        {"Restart Song", &PauseSubState::restart},
        {"Leave Charting Mode", &PauseSubState::leaveCharting},
        {"Skip Time", &PauseSubState::skipTime},
        {"End Song", &PauseSubState::endSong},
        {"Toggle Practice Mode", &PauseSubState::togglePractice},
        {"Toggle Botplay", &PauseSubState::toggleBotplay},
        {"Change Difficulty", &PauseSubState::showDifficulties},
        {"Options", &PauseSubState::openOptions},
        {"Exit to menu", &PauseSubState::exitToMenu},
    };
    for (const auto& [name, action] : actions)
        if (item == name) return (this->*action)();
}

void PauseSubState::showDifficulties() {
    menuItems = difficultyChoices;
    // Must run before regenMenu destroys the item that skipTimeTracker points to; on the way back
    // regenMenu makes both anew if the entry is there.
    deleteSkipTimeText();
    regenMenu();
}

void PauseSubState::chooseDifficulty() {
    if (curSelected == int(menuItems.size()) - 1) { // the way back
        menuItems = menuItemsOG;
        return regenMenu();
    }
    try {
        // If loading throws, SONG keeps the old chart and the menu stays open with the message,
        // which the next changeSelection hides.
        PlayState::SONG = backend::Song::loadChart(PlayState::SONG.song(), curSelected);
    } catch (const std::exception& error) { return menus::explainChart(error.what(), missingText, missingTextBG); }
    PlayState::storyDifficulty = curSelected;
    restartSong();
    PlayState::changedDifficulty = true;
    PlayState::chartingMode = false;
}

void PauseSubState::restartSong(bool noTrans) {
    if (FlxG::game->isSwitching()) return; // the song ends, and whoever left it knows where to
    const auto state = PlayState::instance;
    state->paused = true;
    if (FlxG::sound->music) FlxG::sound->music->set_volume(0);
    state->vocals->set_volume(0);
    if (noTrans) FlxTransitionableState::skipNextTransIn = FlxTransitionableState::skipNextTransOut = true;
    MusicBeatState::resetState();
}

void PauseSubState::restart() { restartSong(); }

void PauseSubState::leaveCharting() {
    restartSong();
    PlayState::chartingMode = false;
}

void PauseSubState::exitToMenu() {
    PlayState::leaveForMenu();
    FlxG::get_camera()->set_followLerp(0);
}

void PauseSubState::endSong() {
    close();
    PlayState::instance->KillNotes();
    PlayState::instance->finishSong(true);
}

void PauseSubState::togglePractice() {
    const auto state = PlayState::instance;
    practiceText->visible = state->practiceMode = !state->practiceMode;
    PlayState::changedDifficulty = true;
}

void PauseSubState::toggleBotplay() {
    const auto state = PlayState::instance;
    state->botplayTxt->visible = state->cpuControlled = !state->cpuControlled;
    state->botplayTxt->set_alpha(1);
    state->botplaySine = 0;
    PlayState::changedDifficulty = true;
}

// They go on with the music of the pause.
void PauseSubState::openOptions() {
    PlayState::instance->paused = true;
    PlayState::instance->vocals->set_volume(0);
    MusicBeatState::switchState(make<options::OptionsState>());
    options::OptionsState::onPlayState = true;

    const std::string& song = backend::ClientPrefs::data->pauseMusic;
    if (song == "None") return;
    // The new music takes over pauseMusic's volume and, below, its time, so the same track goes on
    // without a jump.
    FlxG::sound->playMusic(Paths::music(Paths::formatToSongPath(song)), *pauseMusic->volume);
    FlxG::sound->music->fadeIn(0.8, pauseMusic->volume);
    FlxG::sound->music->set_time(pauseMusic->get_time());
}

void PauseSubState::changeSkipTime(double elapsed) {
    const auto controls = get_controls();
    const auto step = [this](int ms) {
        menus::playSound("scrollMenu", 0.4);
        curTime += ms;
        holdTime = 0;
    };
    if (controls->get_UI_LEFT_P()) step(-1000);
    if (controls->get_UI_RIGHT_P()) step(1000);
    const bool left = controls->get_UI_LEFT();
    if (!left && !controls->get_UI_RIGHT()) return;

    curTime += 45000 * menus::heldFor(holdTime, elapsed) * (left ? -1 : 1);
    const double length = FlxG::sound->music->get_length();
    // Goes round at both ends: with a 120000 ms song, 120500 becomes 500 and -1000 becomes 119000.
    if (curTime >= length) curTime -= length;
    else if (curTime < 0) curTime += length;
    updateSkipTimeText();
}

void PauseSubState::skipTime() {
    // Going back needs a restart, with startOnTime set before it; going forward drops the notes
    // passed over and then moves the song. An unchanged time just closes the menu.
    if (curTime < Conductor::songPosition) {
        PlayState::startOnTime = curTime;
        return restartSong(true);
    }
    if (curTime != Conductor::songPosition) {
        PlayState::instance->clearNotesBefore(curTime);
        PlayState::instance->setSongTime(curTime);
    }
    close();
}

void PauseSubState::updateSkipTimeText() {
    skipTimeText->set_text(minutes(curTime) + " / " + minutes(FlxG::sound->music->get_length()));
}

void PauseSubState::updateSkipTextStuff() {
    if (!skipTimeText || !skipTimeTracker) return;
    skipTimeText->setPosition(skipTimeTracker->x + skipTimeTracker->width + 60, skipTimeTracker->y);
    skipTimeText->visible = skipTimeTracker->alpha >= 1;
}

void PauseSubState::deleteSkipTimeText() {
    if (skipTimeText) {
        remove(skipTimeText, true);
        skipTimeText->destroy();
    }
    skipTimeText = nullptr;
    skipTimeTracker = nullptr;
}

void PauseSubState::destroy() {
    // The music was added to the global sound list and not to this substate, so it is ended here
    // by hand.
    if (pauseMusic) pauseMusic->destroy();
    MusicBeatSubstate::destroy();
}

} // namespace substates

CLASS(substates::PauseSubState, "substates.PauseSubState", backend::MusicBeatSubstate) {
    MEMBERS(grpMenuShit, menuItems, menuItemsOG, difficultyChoices, curSelected, pauseMusic, practiceText, skipTimeText,
            skipTimeTracker, curTime, missingTextBG, missingText, holdTime, cantUnpause, getPauseSong, regenMenu,
            changeSelection, deleteSkipTimeText, updateSkipTextStuff, updateSkipTimeText);
    STATICS(songName, restartSong);
}
