/*
 * Works the option pages the way a player does and checks the preferences, the saved data and
 * which screen or page is open. Chooser starts on the options screen, opens a page over it and
 * finds rows by name. Typed text is a series of keys; an @ marks a gamepad button and a number
 * after = is how many seconds it is held. A page is left before the saved data is read. Key binds
 * and some other things are static, so cases restore or clear what they change.
 */
#include "Main.hpp"
#include "core/Json.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Character.hpp"
#include "objects/StrumNote.hpp"
#include "options/ControlsSubState.hpp"
#include "options/GameplaySettingsSubState.hpp"
#include "options/GraphicsSettingsSubState.hpp"
#include "options/ModSettingsSubState.hpp"
#include "options/Option.hpp"
#include "options/OptionsState.hpp"
#include "options/VisualsUISubState.hpp"
#include "states/Visitor.hpp"

using namespace options;
using backend::ClientPrefs;

namespace {
class Chooser : public Visitor {
public:
    // The pairs are paths and contents of files, such as lists of skins, which must be there
    // before a page that reads them is made.
    Chooser(std::initializer_list<std::pair<const char*, const char*>> contents = {})
        : Visitor(contents) {
        ClientPrefs::loadDefaultKeys();
        enter<OptionsState>();
        pass(0.5);
    }
    // The binds are static and outlive this object, so a changed key would still hold in the next
    // test.
    ~Chooser() { ClientPrefs::resetKeys(); }

    // The returned reference keeps the page readable after it was closed. The wait lets it open
    // before the first key comes.
    template <class Page> Ref<Page> open(const Ref<Page>& page = make<Page>()) {
        FlxG::state->openSubState(page);
        pass(0.2);
        return page;
    }
    // The name of the open page, or empty text when the options screen has none over it.
    std::string dialog() {
        const Ref<FlxSubState> open = *FlxG::state->subState;
        return open ? open->type().name : "";
    }
    void choose(BaseOptionsMenu& page, const std::string& row) {
        // Stops after as many presses as there are rows, so a misspelt name can't loop forever;
        // the check after it then ends the test.
        for (size_t i = 0; page.curOption->name != row && i < page.optionsArray.size(); ++i) type("DOWN");
        REQUIRE(page.curOption->name == row);
    }
};

Value preference(const std::string& name) { return Value(ClientPrefs::data).get(name); }
} // namespace

TEST_CASE("All pages of options are reached and left by keys alone and by a gamepad alone") {
    const char* pages[] = {"options.NotesSubState",     "options.ControlsSubState",
                           "options.NoteOffsetState",   "options.GraphicsSettingsSubState",
                           "options.VisualsUISubState", "options.GameplaySettingsSubState"};
    const std::tuple<const char*, const char*, const char*> devices[] = {{"ENTER", "ESCAPE", "DOWN"},
                                                                         {"@A", "@B", "@DPAD_DOWN"}};
    for (const auto& [accept, back, down] : devices) {
        Chooser player;
        for (const char* page : pages) {
            CAPTURE(page);
            player.type(accept);
            // Two seconds are enough for a change of screen as well as for a page.
            player.pass(2);
            // The page for delay and combo is a screen of its own, the others lie over the options
            // screen, so either name will do.
            CHECK((player.dialog() == page || player.screen() == page));
            player.type(back);
            player.pass(2);
            CHECK(player.screen() == "options.OptionsState");
            CHECK(player.dialog() == "");
            player.type(down);
        }
        // Six times down over six rows comes round to the first. The selection is static, so the
        // gamepad's turn also relies on this.
        CHECK(OptionsState::curSelected == 0);
        player.type(back);
        player.pass(2);
        CHECK(player.screen() == "states.MainMenuState");
    }
}

TEST_CASE("Every option changes its preference and is there after a restart") {
    Chooser player({{"assets/shared/images/noteSkins/list.txt", "Chip\nFuture"},
                    {"assets/shared/images/noteSplashes/list.txt", "Electric"}});
    // Text by the preference's name, to compare after the reload without keeping the old values
    // alive.
    std::map<std::string, std::string> changed;
    const auto changeAll = [&](const Ref<BaseOptionsMenu>& page) {
        for (const auto& option : page->optionsArray) {
            CAPTURE(option->name);
            // The loop and the selection on the page must move together, or the keys would change
            // a different option.
            REQUIRE(page->curOption == option);
            const Value before = option->getValue();
            // This alone switches a bool. For the other types ENTER must do nothing, which is
            // checked next.
            player.type("ENTER");
            if (option->get_type() != "bool") {
                CHECK(option->getValue() == before);
                player.type("RIGHT");
                if (option->getValue() == before) player.type("LEFT"); // it was at its end
            }
            CHECK(option->getValue() != before);
            // Read from the preferences and not from the option, so an option that merely shows a
            // new value is found out.
            changed[option->variable] = preference(option->variable).toString();
            player.type("DOWN");
        }
        player.type("ESCAPE");
        CHECK(player.dialog() == "");
    };
    changeAll(player.open<GameplaySettingsSubState>());
    changeAll(player.open<GraphicsSettingsSubState>());
    changeAll(player.open<VisualsUISubState>());

    player.saved();
    // A fresh object with defaults, so the values compared below can come from nowhere but the
    // save.
    ClientPrefs::data = new backend::SaveVariables;
    ClientPrefs::loadPrefs();
    for (const auto& [name, value] : changed) {
        CAPTURE(name);
        CHECK(preference(name).toString() == value);
    }
}

TEST_CASE("Some options act at once") {
    Chooser player({{"assets/shared/images/noteSkins/list.txt", "Chip"},
                    {"assets/shared/images/noteSkins/NOTE_assets-chip.png", "a picture"}});
    // The option for the counter hides this very object, so there has to be one.
    Main::fpsVar = make<debug::FPSCounter>();
    const auto gameplay = player.open<GameplaySettingsSubState>();
    player.choose(*gameplay, "Auto Pause");
    player.type("SPACE");
    CHECK(!FlxG::autoPause);
    // R puts the selected option back to its default, and that must act at once as well.
    player.type("R");
    CHECK(FlxG::autoPause);
    player.choose(*gameplay, "Bad Hit Window");
    player.type("LEFT=1.5"); // a step, then 60 ms a second after half a second
    // From 135 one step leads to 134, and the second after the delay takes 60 more: 74.
    CHECK(ClientPrefs::data->badWindow == doctest::Approx(74).epsilon(0.03));
    player.key(FlxKey::LEFT);
    player.pass(1);
    // The long hold belongs to the row before. It must not run on into the next one, so safeFrames
    // stays at 10.
    player.type("DOWN"); // with the key still held
    CHECK(ClientPrefs::data->safeFrames == 10);
    player.key(FlxKey::LEFT, false);
    player.type("ESCAPE");

    const auto graphics = player.open<GraphicsSettingsSubState>();
    player.choose(*graphics, "Anti-Aliasing");
    CHECK(graphics->boyfriend->visible);
    player.type("ENTER");
    CHECK(!graphics->bg->antialiasing);
    player.choose(*graphics, "Framerate");
    player.type("RIGHT=1");
    CHECK(FlxG::drawFramerate > 80);
    // Both rates have to move together, whichever way the limit goes.
    CHECK(FlxG::updateFramerate == FlxG::drawFramerate);
    player.type("ESCAPE");

    // Starts music without a sound, so that there is a volume to look at below.
    FlxG::sound->playMusic(nullptr, 1);
    const auto visuals = player.open<VisualsUISubState>();
    player.type("RIGHT");
    CHECK(*visuals->notes->items[0]->texture == "noteSkins/NOTE_assets-chip");
    player.choose(*visuals, "FPS Counter");
    player.type("ENTER");
    // Takes the counter out of the static pointer while checking it, so the next test doesn't find
    // it there.
    CHECK(!std::exchange(Main::fpsVar, nullptr)->visible);
    player.choose(*visuals, "Pause Screen Song:");
    // "Tea Time" is the last song, so one step to the right comes round to "None", which is
    // silence.
    player.type("RIGHT");
    CHECK(ClientPrefs::data->pauseMusic == "None");
    CHECK(FlxG::sound->music->volume == 0);
    player.type("ESCAPE");
    CHECK(FlxG::sound->music->volume == 1); // the menu has its own again
}

TEST_CASE("Binding keys") {
    using Key = FlxKey;
    using Pad = FlxGamepadInputID;
    struct Case {
        // What is typed on a new page. While a bind is awaited, a short ESCAPE is taken as the
        // key, but held for 0.6 seconds it cancels; BACKSPACE held as long removes the bind. On a
        // gamepad B and BACK do the same.
        const char *way, *action;
        List<int> keys;
        // The two labels expected in the row, "---" for a bind that is missing. If the first is
        // empty, the labels aren't looked at.
        const char *first, *second;
    };
    // The page begins at the note to the left, whose keys are A and LEFT.
    const Case cases[] = {
        {"ENTER Q", "note_left", {Key::Q, Key::LEFT}, "Q", "Left"},
        {"RIGHT ENTER A", "note_left", {Key::A}, "A", "---"}, // the same key twice is one
        {"ENTER ESCAPE", "note_left", {Key::ESCAPE, Key::LEFT}, "Escape", "Left"},
        {"ENTER ESCAPE=0.6", "note_left", {Key::A, Key::LEFT}, "A", "Left"},
        {"ENTER BACKSPACE=0.6", "note_left", {Key::LEFT}, "Left", "---"},
        {"ENTER BACKSPACE=0.6 ENTER BACKSPACE=0.6 RIGHT ENTER Z", "note_left", {Key::Z}, "Z", "---"},
        {"ENTER @X ENTER=0.1", "note_left", {Key::ENTER, Key::LEFT}, "Enter", "Left"}, // a button isn't a key
        {"DOWN DOWN DOWN DOWN DOWN DOWN ENTER BACKSPACE=0.6 ENTER BACKSPACE=0.6", "ui_up", {Key::UP}, "Up", "---"},
        {"UP ENTER", "note_left", {Key::A, Key::LEFT}, "", ""},
        {"CONTROL ENTER @X", "note_left", {Pad::X}, "X", "---"},
        {"@RIGHT_SHOULDER @DPAD_RIGHT @A @RIGHT_TRIGGER",
         "note_left",
         {Pad::DPAD_LEFT, Pad::RIGHT_TRIGGER},
         "D. Left",
         "RT"},
        {"@LEFT_SHOULDER @START @B=0.6", "note_left", {Pad::DPAD_LEFT, Pad::X}, "D. Left", "X"},
        {"@LEFT_SHOULDER @START @BACK", "note_left", {Pad::BACK, Pad::X}, "Back", "X"},
    };
    Chooser player;
    (*FlxG::gamepads->get_firstActive()).model = FlxGamepadModel::XINPUT;
    const Value same = List<int>{Key::ZERO};
    for (const Case& one : cases) {
        CAPTURE(one.way);
        const auto page = player.open<ControlsSubState>();
        player.type(one.way);
        // The page ends in the mode that the typed keys left it in, and that tells which of the
        // two sets was changed.
        const auto& binds = page->onKeyboardMode ? ClientPrefs::keyBinds : ClientPrefs::gamepadBinds;
        CHECK(Value(binds.get(one.action)).toString() == Value(one.keys).toString());
        // A row has two texts one after the other, so row 1 has numbers 2 and 3.
        const size_t text = size_t(page->curSelected) * 2;
        if (*one.first) {
            CHECK(*page->grpBinds->items[text]->text == one.first);
            CHECK(*page->grpBinds->items[text + 1]->text == one.second);
        }
        // The mute key has to be working again once a bind is done, whether it was set, removed or
        // cancelled.
        CHECK(Value(FlxG::sound->muteKeys).toString() == same.toString());
        player.type("ESCAPE");
        CHECK(player.dialog() == "");
        // The next case counts on the default binds, as the page itself starts anew but the binds
        // are shared.
        ClientPrefs::resetKeys();
    }

    player.open<ControlsSubState>();
    player.type("ENTER Q ESCAPE");
    // Binds have a save of their own, apart from the other preferences.
    const Value keys = (*player.saved("controls_v3")).get("keyboard").at("note_left");
    CHECK(keys.toString() == Value(List<int>{Key::Q, Key::LEFT}).toString());
}

TEST_CASE("Settings of mods") {
    // Ten entries, three of which can't become options: a string without choices, null, and one
    // without a name to save under. The first has no type and counts as a bool; an empty list of
    // choices is allowed.
    const char* file = R"([
        {"save": "plain"},
        {"save": "lives", "type": "integer", "value": 5, "min": 0, "max": 6, "name": "Lives", "format": "%v of %d"},
        {"save": "speed", "type": "fl", "step": 0.25, "decimals": 2, "value": "fast"},
        {"save": "mood", "type": "str", "options": ["calm", 7], "value": 7},
        {"save": "nothing", "type": "string"},
        {"save": "empty", "type": "string", "options": []},
        null,
        {"type": "bool"},
        {"save": "jump", "type": "key", "keyboard": "Q"},
        {"save": "share", "type": "percent", "value": 0.5}
    ])";
    Chooser player;
    // Looked up anew at each call, so it gives what is stored at that moment.
    const auto settings = [] { return FlxG::save->data->get("modSettings").at("tower"); };
    const auto open = [&] {
        return player.open(make<ModSettingsSubState>(json::parseLenient(file).to<List<Value>>(), "tower", "The Tower"));
    };
    const auto page = open();
    CHECK(page->optionsArray.size() == 7);
    // One message for each of the three entries left out.
    CHECK(player.said("Mod name: tower") == 3);
    CHECK(page->curOption->description == "No description provided.");
    player.type("ENTER DOWN RIGHT RIGHT");
    // The second press to the right stops at the maximum of 6. In the format %v is the value and
    // %d the default, 5.
    CHECK(page->curOption->get_text() == Value("6 of 5"));
    // Goes down row by row. "fast" is no number, so speed starts from 0 and one step of 0.25 to
    // the left gives -0.25; mood goes from 7 to "calm", empty has nothing to choose, jump gets Z,
    // and share goes from 0.5 to 0.49.
    player.type("DOWN LEFT DOWN LEFT DOWN RIGHT DOWN ENTER Z DOWN LEFT ESCAPE");
    CHECK(player.dialog() == "");
    const std::pair<const char*, Value> stored[] = {
        {"plain", true}, {"lives", 6}, {"speed", -0.25}, {"mood", "calm"}, {"empty", ""}, {"share", 0.49},
    };
    for (const auto& [name, value] : stored) {
        CAPTURE(name);
        CHECK(settings().at(name).toString() == value.toString());
    }
    CHECK(settings().at("jump").toString() == "{keyboard : Z, gamepad : NONE}");
    CHECK(player.saved()->get("modSettings").at("tower").at("lives").toString() == "6");

    // What was stored wins, as far as it can be used.
    settings().put("jump", "T");
    // Not a number, so the file's default of 5 is used, not the 6 chosen before.
    settings().put("lives", "many");
    // Text is accepted for a bool here, and "false" means false.
    settings().put("plain", "false");
    const auto again = open();
    // A bare text is taken as the key for the keyboard.
    CHECK(again->optionsArray[5]->get_text() == Value("T"));
    CHECK(again->optionsArray[1]->getValue() == Value(5));
    CHECK(again->optionsArray[0]->getValue() == Value(false));
    CHECK(again->optionsArray[3]->curOption == 0);
    // From the first row straight to the sixth, which is the key.
    again->changeSelection(5);
    player.type("ENTER BACKSPACE=0.6 ESCAPE");
    CHECK(settings().at("jump").toString() == "{keyboard : NONE, gamepad : NONE}");

    // With no usable entry the page warns once and closes by itself, instead of staying open with
    // no rows.
    const auto useless = player.open(make<ModSettingsSubState>(List<Value>{Value()}, "tower", "The Tower"));
    CHECK(player.machine->alerts.size() == 1);
    CHECK(player.dialog() == "");
}
