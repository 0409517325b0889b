/*
 * Asks whether to delete the score of a song or of a whole week, and deletes it on a yes.
 * construct builds the question and the answers, update fades the question in, and the base class
 * handles the keys and calls answer before it closes. week decides what is meant: -1 stands for
 * the song, another value is an index into WeekData::weeksList.
 */
#include "substates/ResetScoreSubState.hpp"

#include "backend/Difficulty.hpp"
#include "backend/Highscore.hpp"
#include "backend/WeekData.hpp"
#include "core/Utf16.hpp"
#include "engine/FlxG.hpp"
#include "objects/Alphabet.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Menus.hpp"

namespace substates {

using backend::Highscore;
using backend::WeekData;
using objects::Alphabet;
namespace menus = objects::menus;

ResetScoreSubState::ResetScoreSubState() = default;
ResetScoreSubState::~ResetScoreSubState() = default;

void ResetScoreSubState::construct(const std::string& ofSong, int ofDifficulty, const Maybe<std::string>& character,
                                   Or<int, -1> ofWeek) {
    YesNoSubState::construct();
    song = ofSong;
    difficulty = ofDifficulty;
    week = ofWeek;

    add(bg = menus::veil(0));

    const std::string name = subject() + " (" + backend::Difficulty::getString(difficulty).value_or("") + ")?";
    // The limit counts the difficulty and the signs too: "Test (Hard)?" has 12 characters and
    // keeps its full size.
    const double scale = Utf16(name).length() > 18 ? 0.8 : 1;
    const auto title = addLine(180, "Reset the score of");
    const auto line = addLine(title->y + 90, name, scale);
    if (week == -1) {
        // The shift comes before addIcon, which places the icon to the left of wherever the line
        // stands.
        line->set_x(line->x + 60 * scale);
        addIcon(character, scale);
    }
    addAnswers(line->y + 150);
}

// Call this only with a week set, since -1 would become a huge index.
std::string ResetScoreSubState::weekFile() const { return WeekData::weeksList[size_t(week)]; }

std::string ResetScoreSubState::subject() const {
    return week == -1 ? song : WeekData::weeksLoaded.get(weekFile())->weekName;
}

Ref<Alphabet> ResetScoreSubState::addLine(double y, const std::string& text, double scale) {
    const auto line = menus::word(text, y);
    line->set_scaleX(scale);
    const double room = FlxG::width - 200; // the icon stands beside it
    // A line that is too wide shrinks to fit: with room for 1080, a width of 1300 at scale 0.8
    // ends at about 0.66. Centring follows, as scaling changes the width.
    if (line->width > room) line->set_scaleX(scale * room / line->width);
    line->screenCenter(FlxAxes::X);
    line->set_alpha(0);
    alphabetArray.push(line);
    add(line);
    return line;
}

void ResetScoreSubState::addIcon(const Maybe<std::string>& character, double scale) {
    // The second line is the one with the name, so both lines have to be added first.
    const auto name = alphabetArray[1];
    icon = make<objects::HealthIcon>(character);
    icon->setGraphicSize(int(icon->width * scale));
    icon->updateHitbox();
    icon->setPosition(name->x - icon->width - 10 * scale, name->y - 30);
    icon->set_alpha(0);
    add(icon);
}

void ResetScoreSubState::updateOptions() {
    YesNoSubState::updateOptions();
    // Frame 1 goes with yes and frame 0 with no. A week has no icon.
    if (icon && icon->animation->curAnim) icon->animation->curAnim->set_curFrame(onYes);
}

void ResetScoreSubState::update(double elapsed) {
    bg->set_alpha(std::min(bg->alpha + 1.5 * elapsed, menus::unchosen));
    // At 2.5 a second the lines are fully visible after 0.4 seconds. The answers aren't in this
    // list and show at once.
    for (const auto& line : alphabetArray) line->set_alpha(line->alpha + 2.5 * elapsed);
    if (icon) icon->set_alpha(icon->alpha + 2.5 * elapsed);
    YesNoSubState::update(elapsed);
}

void ResetScoreSubState::answer() {
    menus::playSound("cancelMenu");
    if (!onYes) return;
    if (week == -1) Highscore::resetSong(song, difficulty);
    else Highscore::resetWeek(weekFile(), difficulty);
}

} // namespace substates

CLASS(substates::ResetScoreSubState, "substates.ResetScoreSubState", backend::MusicBeatSubstate) {
    MEMBERS(bg, alphabetArray, icon, onYes, yesText, noText, song, difficulty, week, updateOptions);
}
