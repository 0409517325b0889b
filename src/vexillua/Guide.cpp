/*
 * Builds two Markdown documents as text: a scripting guide and a list of classes. scriptingGuide()
 * joins the fixed passages here with the tables of hooks, variables and objects, and with the
 * callbacks, chart events and presets that other code hands over. classGuide() walks the
 * registered classes and takes their parameters from the source files through Signatures. Neither
 * writes a file; both return the finished string.
 */
#include "vexillua/Guide.hpp"

#include "core/TextTools.hpp"
#include "states/editors/ChartingState.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/Signatures.hpp"

namespace vexillua {

// The fields are name, arguments, purpose and, where scripts in Haxe syntax get something else,
// their arguments. goodNoteHit, for example, hands Lua four values but Haxe the note itself.
// Without a fourth field the pointer is null and the guide leaves that sentence out. The entries
// are printed in this order, each as one list item, so a purpose mustn't contain a line break.
const std::vector<Hook> hooks = {
    {"onCreate", "",
     "The script has started. Those of `scripts/` and stages come before the singers and can choose others: "
     "setPropertyFromClass(\"states.PlayState\", \"SONG.player1\", \"pico\")."},
    {"onStartCountdown", "",
     "The countdown is about to begin. Can be stopped; startCountdown() begins it later. "
     "PlayState.seenCutscene is true by now: ask it in onCreate."},
    {"onCountdownStarted", "", "The arrows are there and the countdown begins."},
    {"onCreatePost", "", "The song is set up: the place for everything that you make or change."},
    {"onCountdownTick", "counter", "A step of the countdown, 0 to 4.", "tick, counter"},
    {"onSongStart", "", "The music begins."},
    {"onEndSong", "", "The song is over. Can be stopped; endSong() ends it later."},
    {"onDestroy", "", "The song is being left."},

    {"onUpdate", "elapsed",
     "Every frame, with the seconds since the last one; also while inGameOver, where there is no dad or healthBar."},
    {"onUpdatePost", "elapsed", "The same, after the game has done its part."},
    {"onStepHit", "", "A quarter of a beat has passed: curStep."},
    {"onBeatHit", "", "A beat has passed: curBeat."},
    {"onSectionHit", "", "A section of the chart begins: curSection."},

    {"onSpawnNote", "id, lane, noteType, isSustain, strumTime", "A note has entered the screen.", "note"},
    {"goodNoteHitPre", "id, lane, noteType, isSustain", "The player hits a note; nothing has come of it yet.", "note"},
    {"goodNoteHit", "id, lane, noteType, isSustain", "The player has hit a note.", "note"},
    {"opponentNoteHitPre", "id, lane, noteType, isSustain", "The opponent sings a note; nothing has come of it yet.",
     "note"},
    {"opponentNoteHit", "id, lane, noteType, isSustain", "The opponent has sung a note.", "note"},
    {"noteMiss", "id, lane, noteType, isSustain", "A note was missed.", "note"},
    {"noteMissPress", "lane", "A key was pressed without a note, and that counts as a miss."},
    {"onGhostTap", "lane", "The same, just before the miss is counted."},
    {"onKeyPressPre", "lane", "A key for notes went down. Can be stopped."},
    {"onKeyPress", "lane", "The same, after the game has judged it."},
    {"onKeyReleasePre", "lane", "A key for notes went up. Can be stopped."},
    {"onKeyRelease", "lane", "The same, afterwards."},

    {"onEvent", "name, value1, value2, strumTime", "An event of the chart happens."},
    {"onEventPushed", "name, value1, value2, strumTime",
     "For each event while the chart is read: load what it needs. Only scripts of `scripts/`, stages and singers hear "
     "of it."},
    {"eventEarlyTrigger", "name, value1, value2, strumTime",
     "Return how many ms earlier than charted it shall happen. Scripts of `data/` don't hear of it."},
    {"onMoveCamera", "character", "The camera turns to 'boyfriend', 'dad' or 'gf'."},

    {"preUpdateScore", "miss", "The score line is about to change. Can be stopped."},
    {"onUpdateScore", "miss", "It has changed."},
    {"onRecalculateRating", "", "The rating is about to be worked out. Can be stopped."},

    {"onPause", "", "The player pauses. Can be stopped."},
    {"onResume", "", "The song goes on."},
    {"onGameOver", "", "The player has lost. Can be stopped."},
    {"onGameOverStart", "", "The screen after that begins."},
    {"onGameOverConfirm", "retry", "The player tries again, or leaves."},
    {"onNextDialogue", "line", "A dialogue goes on to its next line."},
    {"onSkipDialogue", "line", "A dialogue's line was cut short."},

    {"onTweenCompleted", "tag, object",
     "A tween of a Lua script is done; those of startTween call their onComplete instead. A receptor has no name."},
    {"onTimerCompleted", "tag, loops, loopsLeft", "A timer that a Lua script has started went off."},
    {"onSoundFinished", "tag", "A sound that a Lua script has started is over."},

    {"onCustomSubstateCreate", "name", "A dialog opens: fill it here."},
    {"onCustomSubstateCreatePost", "name", "It is open."},
    {"onCustomSubstateUpdate", "name, elapsed", "Every frame while it is open."},
    {"onCustomSubstateUpdatePost", "name, elapsed", "The same, after its objects have moved."},
    {"onCustomSubstateDestroy", "name", "It closes."},
};

// Each entry is a subject and its names in one text, parted by blanks. rows() prints the names
// unsplit in one table cell, so a | among them would open another column.
const std::vector<Variables> variables = {
    {"the song", "songName songPath songLength bpm curBpm crochet stepCrochet scrollSpeed curStage hasVocals"},
    {"how it was chosen", "difficulty difficultyName difficultyPath isStoryMode week weekRaw seenCutscene"},
    {"this moment",
     "startedCountdown curSection curBeat curStep curDecBeat curDecStep mustHitSection altAnim gfSection "
     "cameraX cameraY inGameOver inChartEditor"},
    {"the score", "score misses hits combo rating ratingName ratingFC"},
    {"the rules", "healthGainMult healthLossMult playbackRate guitarHeroSustains instakillOnMiss botPlay practice"},
    {"the singers", "boyfriendName dadName gfName defaultBoyfriendX defaultBoyfriendY defaultOpponentX "
                    "defaultOpponentY defaultGirlfriendX defaultGirlfriendY"},
    {"the player's settings", "downscroll middlescroll framerate ghostTapping hideHud timeBarType scoreZoom "
                              "cameraZoomOnBeat flashingLights noteOffset healthBarAlpha noResetButton lowQuality "
                              "shadersEnabled noteSkin noteSkinPostfix splashSkin splashSkinPostfix splashAlpha"},
    {"the game", "version buildTarget screenWidth screenHeight scriptName currentModDirectory"},
    {"for you to set", "luaDebugMode luaDeprecatedWarnings"},
    {"answers of hooks", "Function_Stop Function_Continue Function_StopLua Function_StopHScript Function_StopAll"},
};

// Has the shape of the table above, so rows() prints both. Some names, such as combo and
// songLength, stand in both: there as a copy that Lua reads, here as the real field that
// setProperty changes.
const std::vector<Variables> objects = {
    {"singers", "boyfriend dad gf boyfriendGroup dadGroup gfGroup"},
    {"display", "healthBar iconP1 iconP2 scoreTxt timeBar timeTxt botplayTxt uiGroup comboGroup"},
    {"cameras", "camGame camHUD camOther camFollow defaultCamZoom cameraSpeed"},
    {"arrows and notes", "playerStrums opponentStrums strumLineNotes notes unspawnNotes grpNoteSplashes"},
    {"the song", "health combo songScore songMisses songSpeed playbackRate songLength vocals opponentVocals"},
};

namespace {
// In a raw string line breaks and tabs go into the document as they are. The text begins right
// after the parenthesis so that the title is the first line, and its last blank line lets the
// hooks begin a list.
constexpr const char* introduction = R"(# Scripting

*Made by `game/robot --guide > docs/scripting.md` from the game's own tables.*

## Your first script

Make a folder `first` in `mods/` beside the program, with two files:

`pack.json`

```json
{ "runsGlobally": true }
```

`scripts/hello.lua`

```lua
function onBeatHit()
	setProperty('boyfriend.angle', curBeat % 2 * 20 - 10)
	debugPrint('Beat ' .. curBeat)
end
```

Start the game and play any song: the fox sways with the music, and its beats are counted on the screen. Change the 20 and choose *Restart Song* in the pause menu: scripts are read anew.

## Where scripts lie

They are text files in Lua (`.lua`) or in Haxe syntax (`.hx`). Their place says when they run:

| file | runs |
| --- | --- |
| `scripts/*` | in every song |
| `stages/<stage>.*` | on that stage |
| `characters/<name>.*` | with that singer |
| `custom_notetypes/<type>.*` | in songs whose chart has that kind of note |
| `custom_events/<event>.*` | in songs whose chart has that event |
| `data/<song>/*` | in that song |

They start in this order. A mod's scripts run in the songs of its own weeks; `"runsGlobally": true` brings them to all songs.

Errors appear on the screen, those of Lua scripts only after `luaDebugMode = true`. Without it the game's log has each of them once: start the game from a terminal to see it.

## Hooks

The game calls functions of your script by these names; define those that you want. Where a hook can be stopped, return `Function_Stop`. `Function_StopLua`, `Function_StopHScript` and `Function_StopAll` keep it from the scripts that would hear of it next. A Lua hook that returns anything else keeps it from scripts in Haxe syntax, too.

)";

// The first line break ends the list of hooks. The text must stop right after the row of dashes,
// because a blank line there would cut the rows that follow off from the table's head.
constexpr const char* variableIntroduction = R"(
## What Lua scripts find as variables

They are copies: `setProperty('combo', 5)` changes what `combo` only tells. Those about the moment and the score are renewed as the song goes on. `defaultPlayerStrumX0` to `defaultOpponentStrumY3` say where the arrows stand once the countdown has begun.

| about | variables |
| --- | --- |
)";

// Comes directly after the rows of the variables; its leading blank line closes that table before
// the new heading.
constexpr const char* objectIntroduction = R"(
## What a song's objects are called

`getProperty('boyfriend.x')` and `setProperty('boyfriend.x', 5)` in Lua, `boyfriend.x = 5` in Haxe syntax. `docs/classes.md` lists what each of them has, and everything else under `states.PlayState`.

| about | objects and values |
| --- | --- |
)";

// Four columns, the same number that eventLine() fills. The second has no title because it takes
// the general description.
constexpr const char* eventIntroduction = R"(
## The game's events

For `triggerEvent` and for charts, in the words of the chart editor. Values are texts.

| event | | value 1 | value 2 |
| --- | --- | --- | --- |
)";

// Ends by announcing classes, so scriptingGuide() has to append the presets straight after it.
constexpr const char* haxeIntroduction = R"(
## Scripts in Haxe syntax

They reach every object directly: `boyfriend.x += 10`, `new FlxSprite()`. In a song its fields need no prefix, its methods do: `health += 0.1`, `game.endSong()`. `import` brings any class of the game and its engine. They begin with these classes:

)";

// Used for hooks, Lua callbacks and Haxe functions alike, so they all look the same: onSongStart
// without arguments becomes "- `onSongStart()` The music begins."
std::string line(const std::string& name, const std::string& arguments, const std::string& purpose) {
    return "- `" + name + "(" + arguments + ")` " + purpose + "\n";
}

// Adds rows only. The head of the table comes from the passage printed before it.
std::string rows(const std::vector<Variables>& table) {
    std::string text;
    for (const auto& [about, names] : table) text += fmt::format("| {} | `{}` |\n", about, names);
    return text;
}

// What the editor says of an event, each value in its own column.
std::string eventLine(const std::string& name, const std::string& description) {
    // Column 0 takes the general description, 1 and 2 what is said of each value. A line without a
    // label continues the current column, and a blank line leads back to 0. "Plays it.", "Value 1:
    // Name", "of it", a blank line and "Twice." give "Plays it. Twice." in column 0 and "Name of
    // it" in column 1.
    std::string columns[3];
    size_t column = 0;
    for (std::string_view part : split(description, "\n")) {
        part = trim(part);
        if (part.empty()) {
            column = 0;
            continue;
        }
        for (const size_t value : {1, 2}) {
            const std::string label = fmt::format("Value {}: ", value);
            // The comma keeps both steps under the if: only a line that bears the label loses it
            // and switches the column.
            if (part.starts_with(label)) part.remove_prefix(label.size()), column = value;
        }
        // A table row has to stay on one line, so the pieces are joined by a blank instead of
        // their line breaks, with none before the first piece.
        columns[column] += (columns[column].empty() ? "" : " ") + std::string(part);
    }
    return fmt::format("| {} | {} | {} | {} |\n", name, columns[0], columns[1], columns[2]);
}
} // namespace

// The order of the parts matters, since the passages point to each other: the Haxe part speaks of
// *Input* "above", so the callback families must be printed before it.
std::string scriptingGuide() {
    std::string text = introduction;
    for (const Hook& hook : hooks) {
        // For onCountdownTick this adds " In Haxe syntax: `tick, counter`." after the purpose.
        const std::string other =
            hook.haxeArguments ? " In Haxe syntax: `" + std::string(hook.haxeArguments) + "`." : "";
        text += line(hook.name, hook.arguments, hook.purpose + other);
    }
    text += variableIntroduction;
    text += rows(variables) + objectIntroduction + rows(objects);
    text += "\n## What Lua scripts can call\n";
    for (const CallbackFamily& family : callbackFamilies()) {
        text += "\n### " + std::string(family.title) + "\n\n";
        for (const Callback& one : family.callbacks) text += line(one.name, one.arguments, one.purpose);
    }
    text += eventIntroduction;
    // An event holds its name first and its description second. One with an empty name gets no
    // row.
    for (const Value& event : states::editors::ChartingState::builtInEvents())
        if (const auto name = event.at(0).toString(); !name.empty()) text += eventLine(name, event.at(1).toString());
    text += haxeIntroduction;
    for (const auto& [name, type] : HScript::presetClasses) text += fmt::format("- `{}` {}\n", name, type);
    text += "\nand these functions, besides those under *Input* above:\n\n";
    // Kept in a variable because the search below compares its result with input.end(): both must
    // come from the same list, which two calls of inputFunctions() wouldn't give.
    const Callbacks input = inputFunctions();
    for (const Callback& one : HScript::presetFunctions())
        if (std::ranges::find(input, std::string_view(one.name), &Callback::name) == input.end())
            text += line(one.name, one.arguments, one.purpose);
    return text +
           "\n`game` is the current screen, `this` the script, `parentLua` the Lua script that brought it along. "
           "`add`, `insert`, `remove`, `addBehindGF`, `addBehindDad` and `addBehindBF` put objects on the screen "
           "and take them off. `add` puts them on top of all that is there, singers included: scenery belongs behind "
           "gf. `for (note in notes)` goes through a group. `docs/classes.md` lists what every class has.\n";
}

namespace {
// Explains the marks that classGuide() sets, so the two have to change together: the colon before
// a base, and a `new` that is shown only where it differs. The examples may use double quotes, but
// a closing parenthesis directly followed by one would end the raw string.
constexpr const char* classIntroduction = R"(# Classes

*Made by `game/robot --classes src > docs/classes.md` from the game's own tables.*

Every class that scripts reach but those of the editors, with all that it has. Lua scripts read and write fields by `getProperty("boyfriend.x")` and `getPropertyFromClass("backend.Conductor", "bpm")`, and call methods by `callMethod` and `callMethodFromClass`; scripts in Haxe syntax use them as they are, after `import objects.Note;` where the class isn't known yet. A class also has what the one behind its colon has. Its `new` takes the same, too, where its line shows none.

Keys bear the names of `flixel.input.keyboard.FlxKey`, buttons those of `flixel.input.gamepad.FlxGamepadInputID`, eases those of `flixel.tweens.FlxEase`.

)";

// Its own names, without what only stands behind a field.
std::string namesOf(const Class& type, const std::vector<Member>& members, const Signatures& signatures) {
    // Methods whose parameters are known get a code span each, with their arguments. All other
    // members, including methods without a known signature, share one span as bare names.
    std::string fields, methods;
    for (const Member& member : members) {
        // Inherited members have another owner and are skipped, because the reader is sent on to
        // the base for them. Names with get_ or set_ are accessors, and the field itself stands
        // for them.
        if (member.owner != &type || member.name.starts_with("get_") || member.name.starts_with("set_")) continue;
        const auto taken = member.call ? signatures.find(type, member.name) : Maybe<std::string>();
        if (taken) methods += fmt::format(" `{}({})`", member.name, *taken);
        else fields += (fields.empty() ? "" : " ") + std::string(member.name);
    }
    // Each part brings its own leading blank, so the result can follow the class name directly,
    // and a class without members adds nothing: " `x y` `kill()`" or "".
    return (fields.empty() ? "" : " `" + fields + "`") + methods;
}
} // namespace

std::string classGuide(const std::string& sources) {
    // Made once, ahead of the loop, and then asked about each class and method.
    const Signatures signatures(sources);
    std::string text = classIntroduction;
    for (const Class* type : Class::all()) {
        // Leaves out classes that the sources don't show, those of the editors, and instances of
        // templates, whose names end in '>'.
        if (!signatures.knows(*type) || type->name.starts_with("states.editors.") || type->name.ends_with('>'))
            continue;
        const std::string members = namesOf(*type, type->members(), signatures);
        const std::string statics = namesOf(*type, type->statics(), signatures);
        // A base is worth naming only if it is something other than Object, the common root.
        const bool isKnown = type->base && type->base != &classOf<Object>();
        // A class with neither members of its own nor such a base would give a line with nothing
        // but its name. One with a base stays, since it passes on what the base has.
        if (members + statics == "" && !isKnown) continue;
        text += "- **" + type->name + "**" + (isKnown ? " : " + type->base->name : "");
        const auto taken = signatures.find(*type, "construct").value_or("");
        // A constructor is shown only if it differs from the base's, as the introduction promises.
        // Unknown parameters count as none. If the base takes "x, y", a class that takes the same
        // shows nothing, while one that takes none shows `new()`. Types outside the Object family
        // never show one.
        if (type->isA(classOf<Object>()) &&
            taken != (isKnown ? signatures.find(*type->base, "construct").value_or("") : ""))
            text += " `new(" + taken + ")`";
        // Members of the class itself follow the word static, so they can't be mistaken for those
        // of an instance.
        text += members + (statics.empty() ? "" : " static" + statics) + "\n";
    }
    return text;
}

} // namespace vexillua
