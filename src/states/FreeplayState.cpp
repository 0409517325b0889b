/*
 * Lists the songs of the unlocked weeks, shows the best result for the chosen song and difficulty,
 * and starts the song or a preview of its music. The songs are collected first, then one row and
 * one icon are made for each, so one index fits songs, grpSongs and iconArray alike. Each frame
 * eases the shown numbers and the scroll position towards their targets, handles the keys and
 * places the rows near the selection. While a preview plays, selection and difficulty stay frozen.
 * With no songs there are neither texts nor a player, and update then answers only the back key.
 */
#include "states/FreeplayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/CoolUtil.hpp"
#include "backend/Difficulty.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Highscore.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "backend/WeekData.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Alphabet.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Menus.hpp"
#include "objects/MusicPlayer.hpp"
#include "states/LoadingState.hpp"
#include "states/MainMenuState.hpp"
#include "states/PlayState.hpp"
#include "states/SongMetadata.hpp"
#include "states/StoryMenuState.hpp"
#include "substates/GameplayChangersSubstate.hpp"
#include "substates/ResetScoreSubState.hpp"

#include <fmt/format.h>

namespace states {

using backend::ClientPrefs;
using backend::Difficulty;
using backend::Mods;
using backend::Paths;
using backend::WeekData;
using objects::Alphabet;
namespace menus = objects::menus;

namespace {
// A value that isn't a list, or has fewer than three parts, gives the standard colour. Each
// channel is held within 0 to 255, so 300, -5, 40 becomes 255, 0, 40.
int colorOf(const Value& parts) {
    if (parts.kind() != Kind::List || parts.size() < 3) return SongMetadata::standardColor;
    const auto part = [&](int index) { return std::clamp(parts.at(index).to<int>(), 0, 255); };
    return FlxColor::fromRGB(part(0), part(1), part(2));
}

template <class Row> void setStrength(const Ref<Row>& row, double alpha) {
    // changeSelection calls this for all rows and icons, but a step changes few of them. The check
    // spares the others the setter.
    if (row->alpha != alpha) row->set_alpha(alpha);
}

bool wantsToListen() {
    return FlxG::keys->justPressed->SPACE() ||
           FlxG::gamepads->anyHasState(FlxGamepadInputID::X, FlxInputState::JUST_PRESSED);
}

void silenceMusic() {
    const Ref<FlxSound> music = FlxG::sound->music;
    if (!music) return;
    // A fade still running, such as the one endPreview starts, would raise the volume again after
    // it is set to 0.
    if (music->fadeTween) music->fadeTween->cancel();
    music->set_volume(0);
}
} // namespace

FreeplayState::FreeplayState() = default;
FreeplayState::~FreeplayState() = default;

// The vocals are static and outlive the screen, so they have to be ended by hand. The null
// afterwards makes a second call do nothing.
void FreeplayState::destroyFreeplayVocals() {
    if (!vocals) return;
    vocals->stop();
    vocals->destroy();
    vocals = nullptr;
}

// Needs at least one song and curSelected within the list. chooseFirst sees to the range when the
// screen opens.
Ref<SongMetadata> FreeplayState::song() const { return songs[size_t(curSelected)]; }

void FreeplayState::create() {
    persistentUpdate = true;
    PlayState::isStoryMode = false;
    WeekData::reloadWeekFiles();
    backend::DiscordClient::changePresence("In the Menus");
    // Reads weeksList and weeksLoaded, so the week files must be reloaded before this.
    listSongs();
    Mods::loadTopMod();

    addBackground();
    addRows();
    if (songs.empty()) addEmptyNotice();
    else {
        addTexts();
        chooseFirst();
        // The player must exist before showHelp and changeSelection, as both read
        // player->playingMusic. showHelp also writes to bottomText, so addTexts comes earlier
        // still.
        player = make<objects::MusicPlayer>(this);
        add(player);
        showHelp();
        changeSelection();
        // With no time elapsed the glide stands still; the call is there to place and show the
        // first rows.
        updateTexts();
    }
    MusicBeatState::create();
}

bool FreeplayState::weekIsLocked(const std::string& name) { return StoryMenuState::weekIsLocked(name); }

// The week number kept with a song counts the locked weeks too: it is an index into weeksList, not
// into the weeks shown. If week 1 is locked, songs of week 2 still carry 2.
void FreeplayState::listSongs() {
    for (size_t i = 0; i < WeekData::weeksList.size(); ++i) {
        const std::string name = WeekData::weeksList[i];
        if (weekIsLocked(name)) continue;
        const auto week = WeekData::weeksLoaded.get(name);
        WeekData::setDirectoryFromWeek(week);
        for (const List<Value>& entry : week->songs)
            addSong(entry[0].to<std::string>(), int(i), entry[1].to<Maybe<std::string>>(), colorOf(entry[2]));
    }
}

void FreeplayState::addSong(const std::string& name, int week, const Maybe<std::string>& character, int color) {
    // An empty character name is stored as null, the same as a missing one.
    songs.push(make<SongMetadata>(name, week, character == "" ? nullptr : character, color));
}

void FreeplayState::addBackground() {
    bg = menus::background();
    add(bg);
}

// The screen places the rows itself, and only those near the selection.
void FreeplayState::addRows() {
    grpSongs = make<GroupFor<Alphabet>>();
    add(grpSongs);
    // 320 is the height at which the rows are made, 156 the step taken for one row. A screen 720
    // high gives 400 / 156, rounded up to 3, so the 4 stays; 1080 gives 760 / 156, so 5.
    _drawDistance = std::max(_drawDistance, int(std::ceil((FlxG::height - 320) / 156.0))); // down to the lower edge
    WeekData::setDirectoryFromWeek();
    for (const auto& one : songs) {
        const auto row = make<Alphabet>(90, 320, one->songName, true);
        // The length is read before the row is added, so the first row gets 0 and targetY equals
        // the index in songs.
        row->targetY = grpSongs->get_length();
        grpSongs->add(row);
        // Long names are squeezed to 980 pixels: a row 1960 wide gets a scale of 0.5. Shorter
        // names keep their size.
        row->set_scaleX(std::min(1.0, 980 / row->width));

        const Mods::Within mod(one->folder);
        const auto icon = make<objects::HealthIcon>(one->songCharacter);
        icon->sprTracker = row;
        iconArray.push(icon);
        add(icon);
        // Rows and icons start switched off; updateTexts switches on just those in reach of the
        // selection.
        row->visible = row->active = icon->visible = icon->active = false;
    }
}

void FreeplayState::addEmptyNotice() {
    const auto notice = menus::text(0, 0, 0, 32, "center", "There are no songs here. Press ESCAPE to go back.");
    notice->screenCenter();
    add(notice);
}

void FreeplayState::addTexts() {
    scoreText = menus::text(FlxG::width * 0.7, 5, 0, 32, "right");
    scoreBG = menus::shade(scoreText->x - 6, 0, 1, 66);
    diffText = menus::text(scoreText->x, scoreText->y + 36, 0, 24, "left");
    // Added before the two texts, so that it is drawn behind them. Its width and place come from
    // positionHighscore.
    add(scoreBG);
    add(diffText);
    add(scoreText);

    menus::addErrorPanel(this);

    bottomBG = menus::shade(0, FlxG::height - 26, FlxG::width, 26);
    bottomText = menus::text(0, FlxG::height - 22, FlxG::width, 15, "center");
    bottomText->scrollFactor->set();
    add(bottomBG);
    add(bottomText);
}

// In the words of the device in use.
void FreeplayState::showHelp() {
    const bool gamepad = get_controls()->controllerMode;
    bottomString = gamepad
                       ? "Press X to listen to the Song / Press Y to open the Gameplay Changers Menu / Press BACK to "
                         "Reset your Score and Accuracy."
                       : "Press SPACE to listen to the Song / Press CTRL to open the Gameplay Changers Menu / "
                         "Press RESET to Reset your Score and Accuracy.";
    // The choice depends on playingMusic, so startPreview and endPreview change that flag first
    // and then call this method. bottomString keeps the browsing text even during a preview.
    bottomText->set_text(!player->playingMusic ? bottomString
                         : gamepad             ? "Press X to Pause / Press B to Exit / Press BACK to Reset the Song"
                                   : "Press SPACE to Pause / Press ESCAPE to Exit / Press R to Reset the Song");
    // update compares this with the device in use and rewrites the text only when the two differ.
    helpForGamepad = gamepad;
}

// The song of the last visit.
void FreeplayState::chooseFirst() {
    // curSelected is static, and this visit may list fewer songs than the last one did.
    if (curSelected >= int(songs.size())) curSelected = 0;
    bg->set_color(song()->color);
    intendedColor = song()->color;
    // Without this the list would glide from the top to the remembered song.
    lerpSelected = curSelected;
}

void FreeplayState::closeSubState() {
    // A change of 0 keeps the song but reads its score again, which the reset dialog may have
    // altered. No sound is played for it.
    changeSelection(0, false);
    persistentUpdate = true;
    covered = false;
    MusicBeatState::closeSubState();
}

void FreeplayState::destroy() {
    MusicBeatState::destroy();
    FlxG::autoPause = ClientPrefs::data->autoPause;
    const Ref<FlxSound> music = FlxG::sound->music;
    if (!music || !music->get_playing()) FlxG::sound->playMusic(Paths::music("freakyMenu"));
}

void FreeplayState::_updateSongLastDifficulty() { song()->lastDifficulty = Difficulty::getString(curDifficulty); }

void FreeplayState::changeSelection(int change, Or<bool, true> playSound) {
    if (songs.empty() || player->playingMusic) return;
    // curDifficulty is an index into the list still loaded here, so its name must be stored before
    // loadFromWeek brings the next song's list.
    _updateSongLastDifficulty();
    if (playSound) menus::playSound("scrollMenu", 0.4);

    curSelected = menus::wrapped(curSelected + change, songs.size());
    tintBackground(song()->color);
    for (size_t i = 0; i < songs.size(); ++i) {
        const double strength = int(i) == curSelected ? 1 : menus::unchosen;
        setStrength(grpSongs->items[i], strength);
        setStrength(iconArray[i], strength);
    }

    Mods::currentModDirectory = song()->folder;
    PlayState::storyWeek = song()->week;
    // A copy, because difficultyFor compares the names offered before with those offered now.
    const List<std::string> previous = Difficulty::list;
    Difficulty::loadFromWeek();
    curDifficulty = difficultyFor(*song(), previous);
    // The index is already chosen. A change of 0 fetches score and rating for it and rewrites the
    // difficulty text.
    changeDiff();
    _updateSongLastDifficulty();
}

// The difficulty shown last stays while songs offer it. One that the song before didn't have comes back.
int FreeplayState::difficultyFor(const SongMetadata& next, const List<std::string>& previous) const {
    const auto& list = Difficulty::list;
    // Say the song before offered Easy and Hard, and Easy was shown. A song last left on Erect
    // returns to Erect, as the old list had no such name. One last left on Hard gets Easy if it
    // has it, since Hard could have been picked before and wasn't. Failing both, the default is
    // taken, or index 0 where indexOf finds nothing.
    if (next.lastDifficulty && !previous.contains(*next.lastDifficulty) && list.contains(*next.lastDifficulty))
        return list.indexOf(*next.lastDifficulty);
    if (list.contains(lastDifficultyName)) return list.indexOf(lastDifficultyName);
    return std::max(0, list.indexOf(Difficulty::getDefault()));
}

void FreeplayState::tintBackground(int color) {
    // intendedColor is the target, not the colour shown at the moment, so moving between songs of
    // one colour doesn't restart a running change.
    if (color == intendedColor) return;
    intendedColor = color;
    menus::tint(this, color);
}

void FreeplayState::stopTinting() {
    if (colorTween) colorTween->cancel();
    colorTween = nullptr;
}

void FreeplayState::changeDiff(int change) {
    if (player->playingMusic) return;
    curDifficulty = menus::wrapped(curDifficulty + change, Difficulty::list.size());
    // Only the targets are set here; showScore moves the shown numbers towards them.
    intendedScore = backend::Highscore::getScore(song()->songName, curDifficulty);
    intendedRating = backend::Highscore::getRating(song()->songName, curDifficulty);

    // Kept as a name, since the same index can mean another difficulty in the next song's list.
    lastDifficultyName = Difficulty::getString(curDifficulty).value_or("");
    const std::string name = toUpper(lastDifficultyName);
    diffText->set_text(Difficulty::list.size() > 1 ? "< " + name + " >" : name);
    positionHighscore();
    // An error from loadChart stays on the screen until the song or difficulty is set anew, which
    // ends here.
    missingText->visible = missingTextBG->visible = false;
}

// The band is a pixel wide and stretched about its centre.
void FreeplayState::positionHighscore() {
    // The text must have its final words first, as all else follows from its width. On a screen
    // 1280 wide, a text of 400 goes to x 874. The band gets a width of 412 and its centre at 1074,
    // so it reaches from 6 pixels left of the text to the screen's edge. The difficulty is centred
    // on the band.
    scoreText->set_x(FlxG::width - scoreText->width - 6);
    scoreBG->scale->set_x(FlxG::width - scoreText->x + 6);
    scoreBG->set_x(FlxG::width - scoreBG->scale->x / 2);
    diffText->set_x(int(scoreBG->x + scoreBG->width / 2) - diffText->width / 2);
}

void FreeplayState::updateTexts(double elapsed) {
    // The exponent makes the glide independent of the frame rate. In a sixtieth of a second about
    // 85% of the distance remains, so a gap of 10 rows shrinks to about 8.5.
    lerpSelected = std::lerp(curSelected, lerpSelected, std::exp(-9.6 * elapsed));
    const auto show = [this](int index, bool shown) {
        const auto row = grpSongs->items[size_t(index)];
        const auto icon = iconArray[size_t(index)];
        row->active = icon->active = shown;
        // Under a dialog the rows are still placed and active, but not drawn.
        row->visible = icon->visible = shown && !covered;
    };
    // Hiding just the rows of the last call keeps the work the same however long the list is.
    for (const int index : _lastVisibles) show(index, false);
    _lastVisibles.clear();

    const auto bounded = [&](double place) {
        return int(std::floor(std::clamp(place, 0.0, double(songs.size())) + 0.5));
    };
    // The end itself is not shown. With a distance of 4 and the selection resting on 10, rows 6 to
    // 13 appear; on 0 the lower bound is held at 0 and rows 0 to 3 appear.
    const int end = bounded(lerpSelected + _drawDistance);
    for (int i = bounded(lerpSelected - _drawDistance); i < end; ++i) {
        show(i, true);
        const auto row = grpSongs->items[size_t(i)];
        const double distance = i - lerpSelected;
        row->setPosition(distance * row->distancePerItem->x + row->startPosition->x,
                         distance * 1.3 * row->distancePerItem->y + row->startPosition->y);
        _lastVisibles.push(i);
    }
}

void FreeplayState::update(double elapsed) {
    const Ref<FlxSound> music = FlxG::sound->music;
    // Quiet music rises by 0.5 a second, so from silence it takes about 1.4 seconds to reach 0.7.
    // A preview starts at 0.8 and isn't touched.
    if (music && music->volume < 0.7) music->set_volume(music->volume + 0.5 * elapsed);
    if (!songs.empty()) {
        showScore(elapsed);
        handleInput(elapsed);
        if (get_controls()->controllerMode != helpForGamepad) showHelp();
        // Comes after the keys, so that a new selection or an opened dialog already counts in this
        // frame.
        updateTexts(elapsed);
    } else if (get_controls()->get_BACK()) leave();
    MusicBeatState::update(elapsed);
}

void FreeplayState::showScore(double elapsed) {
    // In a sixtieth of a second about a third of the gap closes: on the way from 0 to 1000 the
    // first number is 329. The last 10 points are skipped below, as is the last 0.01 of the
    // rating, which is one percent.
    lerpScore = toInt(std::floor(std::lerp(intendedScore, lerpScore, std::exp(-24 * elapsed))));
    lerpRating = std::lerp(intendedRating, lerpRating, std::exp(-12 * elapsed));
    if (std::abs(lerpScore - intendedScore) <= 10) lerpScore = intendedScore;
    if (std::abs(lerpRating - intendedRating) <= 0.01) lerpRating = intendedRating;
    if (player->playingMusic) return;
    const double percent = backend::CoolUtil::floorDecimal(lerpRating * 100, 2);
    scoreText->set_text(fmt::format("PERSONAL BEST: {} ({:.2f}%)", lerpScore, percent));
    positionHighscore();
}

// The first that acts ends the checks: no press does two things.
void FreeplayState::handleInput(double elapsed) {
    const auto controls = get_controls();
    const bool listening = player->playingMusic;
    if (!listening) {
        if (songs.size() > 1) scroll(elapsed);
        const bool left = controls->get_UI_LEFT_P();
        if (left || controls->get_UI_RIGHT_P()) {
            changeDiff(left ? -1 : 1);
            _updateSongLastDifficulty();
        }
    }
    // During a preview, back ends just the preview; leaving the screen takes another press.
    if (controls->get_BACK()) listening ? endPreview() : leave();
    else if (!listening && substates::GameplayChangersSubstate::wanted())
        openDialog(make<substates::GameplayChangersSubstate>());
    else if (wantsToListen()) {
        if (listening) player->pauseOrResume(player->get_paused());
        else startPreview();
    } else if (listening) return;
    else if (controls->get_ACCEPT()) startSong();
    else if (controls->get_RESET()) {
        openDialog(make<substates::ResetScoreSubState>(song()->songName, curDifficulty, song()->songCharacter));
        menus::playSound("scrollMenu");
    }
}

void FreeplayState::scroll(double elapsed) {
    const auto controls = get_controls();
    const int rows = FlxG::keys->pressed->SHIFT() ? 3 : 1;
    const auto move = [this](int change) {
        changeSelection(change);
        // A fresh press starts the time for repeats anew.
        holdTime = 0;
    };
    if (FlxG::keys->justPressed->HOME()) {
        curSelected = 0;
        move(0);
    } else if (FlxG::keys->justPressed->END()) {
        curSelected = int(songs.size()) - 1;
        move(0);
    }
    if (controls->get_UI_UP_P()) move(-rows);
    if (controls->get_UI_DOWN_P()) move(rows);

    const bool up = controls->get_UI_UP();
    // Repeats call changeSelection directly, not move, so that holdTime isn't reset while the key
    // is held. With both keys held, up wins.
    if (up || controls->get_UI_DOWN())
        if (const int more = menus::repeatsOf(holdTime, elapsed)) changeSelection(more * (up ? -rows : rows));
    if (const int notches = FlxG::mouse->wheel; notches != 0) {
        menus::playSound("scrollMenu", 0.2);
        // A positive wheel value moves up the list. The quieter sound above replaces the usual
        // one, hence the false.
        changeSelection(-rows * notches, false);
    }
}

void FreeplayState::openDialog(const Ref<FlxSubState>& dialog) {
    // Stops this screen from taking the dialog's keys as its own. The updateTexts that follows in
    // the same update hides the rows, and closeSubState reverses both settings.
    persistentUpdate = false;
    covered = true;
    openSubState(dialog);
}

void FreeplayState::leave() {
    persistentUpdate = false;
    stopTinting();
    menus::playSound("cancelMenu");
    switchState(make<MainMenuState>());
}

// An error while loading becomes a message on the screen and false. The assignment to
// PlayState::SONG is then not reached, and both callers stop before they change anything else
// about the music or the screen.
bool FreeplayState::loadChart() try {
    trace(backend::Highscore::formatSong(song()->songName, curDifficulty));
    PlayState::SONG = backend::Song::loadChart(song()->songName, curDifficulty);
    return true;
} catch (const Error& error) {
    menus::explainChart(error.message, missingText, missingTextBG);
    return false;
}

void FreeplayState::startSong() {
    if (!loadChart()) return;
    persistentUpdate = false;
    PlayState::isStoryMode = false;
    PlayState::storyDifficulty = curDifficulty;
    trace("CURRENT WEEK: " + WeekData::getWeekFileName().value_or("null"));
    stopTinting();
    LoadingState::loadAndSwitchState(make<PlayState>());
    silenceMusic();
    // Vocals left from a preview would otherwise sound on over the song, since no screen owns
    // them.
    destroyFreeplayVocals();
    backend::DiscordClient::loadModRPC();
}

void FreeplayState::startPreview() {
    Mods::currentModDirectory = song()->folder;
    if (!loadChart()) return;
    // The handle is about to be replaced; sounds still running under the old one could no longer
    // be stopped through it.
    destroyFreeplayVocals();
    const std::string name = PlayState::SONG.song();
    const Ref<Sound> inst = Paths::inst(name);
    if (PlayState::SONG.needsVoices()) {
        const Ref<Sound> voices = Paths::voices(name);
        // Shorter ones rest until the music starts over.
        const bool looped = inst && voices && voices->get_length() >= inst->get_length();
        // Voices of 120 seconds loop with an instrumental of 118; voices of 90 seconds play once.
        // Missing sounds on either side mean no loop.
        vocals = FlxG::sound->load(voices, 0.8, looped);
        // Flixel destroys sounds at a state switch unless they persist.
        vocals->persist = true;
    }
    FlxG::sound->playMusic(inst, 0.8);
    // Null for songs without voices, as the old vocals were cleared above. Started right after the
    // music to keep the two together.
    if (vocals) vocals->play();
    instPlaying = curSelected;
    player->playingMusic = true;
    player->curTime = 0;
    player->switchPlayMusic();
    showHelp();
}

void FreeplayState::endPreview() {
    destroyFreeplayVocals();
    instPlaying = -1;
    player->playingMusic = false;
    player->switchPlayMusic();
    showHelp();
    // Starts silent, so that the fade on the next line can bring the menu music in over one
    // second.
    FlxG::sound->playMusic(Paths::music("freakyMenu"), 0);
    FlxG::sound->music->fadeIn(1);
}

} // namespace states

// The names are those of the class's own members, so renaming one means renaming it here as well.
// The private helpers are not listed.
CLASS(states::FreeplayState, "states.FreeplayState", backend::MusicBeatState) {
    STATICS(curSelected, lastDifficultyName, vocals, destroyFreeplayVocals);
    MEMBERS(songs, lerpSelected, curDifficulty, scoreBG, scoreText, diffText, lerpScore, lerpRating, intendedScore,
            intendedRating, grpSongs, iconArray, bg, intendedColor, colorTween, missingTextBG, missingText,
            bottomString, bottomText, bottomBG, player, instPlaying, holdTime, _drawDistance, _lastVisibles, addSong,
            weekIsLocked, changeSelection, changeDiff, _updateSongLastDifficulty, positionHighscore, updateTexts);
}
