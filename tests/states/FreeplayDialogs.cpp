/*
 * Opens the dialogs of freeplay over a bare screen, works them with keys, and checks the settings
 * and scores they leave behind. The dialog for gameplay changers writes into the settings at once
 * and saves them when it closes, so values are read back both from the settings and from the saved
 * data. The dialog for scores is tried with every kind of answer, for a song and for a whole week.
 */
#include "Visitor.hpp"
#include "backend/Highscore.hpp"
#include "backend/WeekData.hpp"
#include "objects/Alphabet.hpp"
#include "objects/CheckboxThingie.hpp"
#include "substates/GameplayChangersSubstate.hpp"
#include "substates/GameplayOption.hpp"
#include "substates/ResetScoreSubState.hpp"

using namespace substates;

namespace {
// A screen with a dialog.
template <class Dialog> class Asked : public Visitor {
public:
    // The screen beneath is stopped first, so that keys meant for the dialog don't reach it. The
    // pause lets the dialog open before the caller presses anything.
    template <class... Arguments> Ref<Dialog> open(const Arguments&... arguments) {
        FlxG::state->persistentUpdate = false;
        const auto dialog = make<Dialog>(arguments...);
        FlxG::state->openSubState(dialog);
        pass(0.2);
        return dialog;
    }
    bool closed() { return !*FlxG::state->subState; }
};

// Reads the live settings, not the saved ones.
Value setting(const char* name) { return backend::ClientPrefs::data->gameplaySettings.get(name); }
} // namespace

TEST_CASE("Gameplay changers") {
    struct Step {
        const char *keys, *variable;
        Value value;
        const char* shown;
    };
    // Each step starts from the row and the values of the one before. An equals sign with a number
    // holds the key down, long enough to run into a limit. The first row chooses between a
    // multiplied and a constant speed: the limit is 3 for one and 6 for the other, so switching
    // back cuts 6 down to 3. RIGHT does nothing to a switch, which is why one ENTER turns
    // "instakill" on. The last DOWN wraps round to the first row, and R there resets every row, as
    // the final step shows for the speed.
    const Step steps[] = {
        {"DOWN RIGHT", "scrollspeed", 1.05, "1.05X"}, {"RIGHT=2", "scrollspeed", 3.0, "3X"},
        {"UP RIGHT DOWN", "scrollspeed", 3.0, "3"}, // a constant speed may be higher
        {"RIGHT=3", "scrollspeed", 6.0, "6"},         {"UP LEFT DOWN", "scrollspeed", 3, "3X"},
        {"DOWN LEFT=3", "songspeed", 0.5, "0.5X"},    {"DOWN LEFT=3", "healthgain", 0.0, "0X"},
        {"RIGHT", "healthgain", 0.1, "0.1X"},         {"DOWN DOWN RIGHT ENTER", "instakill", true, nullptr},
        {"ENTER", "instakill", false, nullptr},       {"DOWN DOWN ENTER DOWN", "botplay", true, nullptr},
        {"R", "botplay", false, "multiplicative"},    {"", "scrollspeed", 1, nullptr},
    };
    Asked<GameplayChangersSubstate> player;
    const auto dialog = player.open();
    for (const Step& step : steps) {
        CAPTURE(step.keys);
        player.type(step.keys);
        // Compared as text, so that a whole number and a fraction of the same value count as
        // equal.
        CHECK(setting(step.variable).toString() == step.value.toString());
        if (step.shown) CHECK(dialog->curOption->get_text() == Value(step.shown));
    }
    // ENTER means nothing on the first row. After the reset the speed is 1 again, so one step
    // makes it 1.05, and leaving saves it.
    player.type("ENTER DOWN RIGHT ESCAPE");
    CHECK(player.closed());
    CHECK(player.saved()->get("gameplaySettings").at("scrollspeed").to<double>() == 1.05);
}

TEST_CASE("A held key goes on from the value of a new row") {
    Asked<GameplayChangersSubstate> player;
    player.open();
    player.type("DOWN DOWN");
    player.key(FlxKey::RIGHT);
    player.pass(3);
    // The key is still down when the row changes. Counting on from the 3 of the row above would
    // give far more than 1.5, so the hold has to take up the new row's own value.
    player.type("DOWN");
    player.key(FlxKey::RIGHT, false);
    CHECK(setting("songspeed").to<double>() == 3);
    CHECK(setting("healthgain").to<double>() < 1.5);
}

TEST_CASE("Kinds of gameplay options") {
    Player player;
    // Case and surrounding spaces don't matter. Anything unknown, the empty name included, becomes
    // a switch.
    for (const auto& [given, known] : {std::pair("FL", "float"),
                                       {" integer ", "int"},
                                       {"Str", "string"},
                                       {" Percent", "percent"},
                                       {"", "bool"},
                                       {"number", "bool"}}) {
        const auto option = make<GameplayOption>("x", "x", given, 1);
        CHECK(option->get_type() == known);
        CHECK(option->type == known);
    }
    // Without a given default a percentage starts at 1, and making the option is enough to put
    // that into the settings.
    make<GameplayOption>("x", "share", "percent");
    CHECK(setting("share") == Value(1));
}

TEST_CASE("A score is taken away only after a yes") {
    using backend::Highscore;
    struct Case {
        const char* keys;
        int left;
    };
    Asked<ResetScoreSubState> player;
    // The dialog opens on the no, so ENTER alone keeps the score. LEFT and RIGHT both change the
    // answer, and pressing one after the other leads back to no. ESCAPE keeps the score even with
    // yes chosen.
    for (const Case& one : {Case{"ENTER", 5}, {"LEFT ESCAPE", 5}, {"LEFT RIGHT ENTER", 5}, {"RIGHT ENTER", 0}}) {
        CAPTURE(one.keys);
        // Set again in each round, since the last one deletes it. Difficulty 2 is found under the
        // name of the song in lower case with "-hard" after it.
        Highscore::setScore("tune-hard", 5);
        const auto dialog = player.open("Tune", 2, "a");
        CHECK(*dialog->alphabetArray[1]->text == "Tune (Hard)?");
        player.type(one.keys);
        CHECK(player.closed());
        CHECK(Highscore::getScore("Tune", 2) == one.left);
    }
    const auto week = make<backend::WeekData>();
    week->weekName = "The First";
    backend::WeekData::weeksList = {"first"};
    backend::WeekData::weeksLoaded.set("first", week);
    Highscore::setWeekScore("first", 5);
    // With a week given, here the first in the list, the dialog asks about that week and not about
    // a song. The normal difficulty adds nothing to the key, so the score is the one stored under
    // "first".
    const auto dialog = player.open("", 1, "", 0);
    CHECK(*dialog->alphabetArray[1]->text == "The First (Normal)?");
    player.type("LEFT ENTER");
    CHECK(Highscore::getWeekScore("first", 1) == 0);
}
