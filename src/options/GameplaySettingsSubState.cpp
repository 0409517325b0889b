/*
 * Fills a page with the options for how songs are played and judged. Each row is tied by text to
 * the preference that it edits, and most need nothing more than that. Two rows also get a callback
 * that puts a new value to work at once, by copying it to the engine or by playing a sample. The
 * rows for times differ only in their numbers, so they come from a table. The base page is
 * constructed last, when the titles and the rows are in place.
 */
#include "options/GameplaySettingsSubState.hpp"

#include "backend/ClientPrefs.hpp"
#include "engine/FlxG.hpp"
#include "objects/Menus.hpp"
#include "options/Option.hpp"

namespace options {

namespace {
// A row for a whole number of milliseconds. The limits are in that unit; `speed` becomes the
// option's `scrollSpeed`.
struct Milliseconds {
    const char *name, *description, *variable;
    double speed;
    int minimum, maximum;
};
// The offset is a shift and so runs both ways from 0. The windows are lengths and start at 15.
constexpr Milliseconds windows[] = {
    {"Rating Offset",
     "Changes how late/early you have to hit for a \"Sick!\"\nHigher values mean you have to hit later.",
     "ratingOffset", 20, -30, 30},
    {"Sick! Hit Window", "Changes the amount of time you have\nfor hitting a \"Sick!\" in milliseconds.", "sickWindow",
     15, 15, 45},
    {"Good Hit Window", "Changes the amount of time you have\nfor hitting a \"Good\" in milliseconds.", "goodWindow",
     30, 15, 90},
    {"Bad Hit Window", "Changes the amount of time you have\nfor hitting a \"Bad\" in milliseconds.", "badWindow", 60,
     15, 135},
};
} // namespace

void GameplaySettingsSubState::construct() {
    title = "Gameplay Settings";
    rpcTitle = "Gameplay Settings Menu";
    // Hands the option back, so that limits, formats and callbacks can still be set on it after it
    // has joined the list.
    const auto add = [this](const char* name, const char* description, const char* variable,
                            const char* type = "bool") {
        return addOption(make<Option>(name, description, variable, type));
    };
    add("Downscroll", "If checked, notes go Down instead of Up, simple enough.", "downScroll");
    add("Middlescroll", "If checked, your notes get centered.", "middleScroll");
    add("Opponent Notes", "If unchecked, opponent notes get hidden.", "opponentStrums");
    add("Ghost Tapping",
        "If checked, you won't get misses from pressing keys\nwhile there are no notes able to be hit.",
        "ghostTapping");
    add("Auto Pause", "If checked, the game automatically pauses if the screen isn't on focus.", "autoPause")
        ->onChange = [self = Ref(this)] { self->onChangeAutoPause(); };
    add("Disable Reset Button", "If checked, pressing Reset won't do anything.", "noReset");

    const auto hitsound =
        add("Hitsound Volume", "Funny notes does \"Tick!\" when you hit them.", "hitsoundVolume", "percent");
    hitsound->scrollSpeed = 1.6;
    hitsound->changeValue = 0.1;
    hitsound->decimals = 1;
    hitsound->onChange = [self = Ref(this)] { self->onChangeHitsoundVolume(); };

    // These are set before the base page is constructed below, as for the rows added by hand.
    for (const Milliseconds& row : windows) {
        const auto option = add(row.name, row.description, row.variable, "int");
        option->displayFormat = "%vms";
        option->scrollSpeed = row.speed;
        option->minValue = row.minimum;
        option->maxValue = row.maximum;
    }

    const auto frames = add("Safe Frames", "Changes how many frames you have for\nhitting a note earlier or late.",
                            "safeFrames", "float");
    // From 2 to 10 in steps of 0.1, which makes 80 steps from end to end; hence "float" though the
    // name speaks of frames.
    frames->scrollSpeed = 5;
    frames->minValue = 2;
    frames->maxValue = 10;
    frames->changeValue = 0.1;
    add("Sustains as One Note",
        "If checked, Hold Notes can't be pressed if you miss,\nand count as a single Hit/Miss.\n"
        "Uncheck this if you prefer the old Input System.",
        "guitarHeroSustains");
    BaseOptionsMenu::construct();
}

// Gets no value but reads the preference, so the option must have stored the new one before it
// calls this.
void GameplaySettingsSubState::onChangeAutoPause() { FlxG::autoPause = backend::ClientPrefs::data->autoPause; }

// Played at the volume just chosen, so that the player hears what it means.
void GameplaySettingsSubState::onChangeHitsoundVolume() {
    objects::menus::playSound("hitsound", backend::ClientPrefs::data->hitsoundVolume);
}

} // namespace options

CLASS(options::GameplaySettingsSubState, "options.GameplaySettingsSubState", options::BaseOptionsMenu) {
    MEMBERS(onChangeAutoPause, onChangeHitsoundVolume);
}
