/*
 * Covers settings and key bindings on their way to the save and back, the controls that read those
 * bindings, and the names shown for keys and buttons. ClientPrefs holds the live settings in
 * static fields, so a round trip replaces them with fresh ones between saving and loading. Input
 * is fed in as events, and what was just pressed stays so until the game steps.
 */
#include "backend/Controls.hpp"

#include "Player.hpp"
#include "backend/InputFormatter.hpp"
#include "core/Json.hpp"

#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("preferences: defaults, and arguments that replace some") {
    const Value bare = Class::byName("backend.SaveVariables")->create();
    CHECK(
        json::print(bare.get("gameplaySettings")) ==
        R"({"scrollspeed":1,"scrolltype":"multiplicative","songspeed":1,"healthgain":1,"healthloss":1,"instakill":false,"practice":false,"botplay":false,"opponentplay":false})");
    // One argument for each field, in the order of the fields. Those left null count as not given
    // and keep their defaults.
    std::vector<Value> arguments(classOf<SaveVariables>().fields().size());
    arguments[2] = arguments.back() = false;
    const Value given = Class::byName("backend.SaveVariables")->create(arguments);
    for (const Member& field : classOf<SaveVariables>().members()) {
        const bool isGiven = field.name == "opponentStrums" || field.name == "discordRPC";
        // The text must differ for exactly the two fields that were given and be equal for the
        // rest.
        CHECK((bare.get(field.name).toString() == given.get(field.name).toString()) != isGiven);
    }
    // Each object needs its own list, or a change in one set of preferences would show in another.
    bare.get("comboOffset").put(0, 5);
    CHECK(given.get("comboOffset").at(0) == Value(0));
}

TEST_CASE("preferences: come back from the save") {
    Player player;
    player.openSave();
    ClientPrefs::loadDefaultKeys();
    ClientPrefs::data->noteSkin = "Mine";
    ClientPrefs::data->sickWindow = 30;
    ClientPrefs::data->comboOffset.set(2, 7);
    ClientPrefs::data->gameplaySettings.set("botplay", true);
    ClientPrefs::keyBinds.set("note_up", {FlxKey::NONE, FlxKey::J});
    ClientPrefs::saveSettings();

    // Puts fresh settings and the default keys in place, so that what is found after loadPrefs can
    // have come from the save alone.
    ClientPrefs::data = new SaveVariables;
    ClientPrefs::resetKeys();
    CHECK(ClientPrefs::keyBinds.get("note_up")[0] == FlxKey::W);
    const auto controls = make<Controls>();
    ClientPrefs::loadPrefs();
    CHECK(ClientPrefs::data->noteSkin == "Mine");
    CHECK(ClientPrefs::data->sickWindow == 30);
    CHECK(ClientPrefs::data->comboOffset[2] == 7);
    CHECK(ClientPrefs::getGameplaySetting("botplay") == Value(true));
    CHECK(ClientPrefs::getGameplaySetting("scrollspeed") == Value(1.0));
    // The 5 is ignored unless the third argument asks for it.
    CHECK(ClientPrefs::getGameplaySetting("none", 5).isNull());
    CHECK(ClientPrefs::getGameplaySetting("none", 5, true) == Value(5));

    ClientPrefs::clearInvalidKeys("note_up");
    // The empty first slot is gone and J, 74, is left. The controls see it as well, though the
    // call went to ClientPrefs.
    CHECK(json::print(controls->keyboardBinds.get("note_up")) == "[74]");
    // With true the keyboard's keys stay as they are, so there is still one. With false they go
    // back to the two defaults.
    ClientPrefs::resetKeys(true);
    CHECK(ClientPrefs::keyBinds.get("note_up").size() == 1);
    ClientPrefs::resetKeys(false);
    // Adds to the live binding. The defaults must keep their two keys, or a later reset would
    // bring back the extra one.
    ClientPrefs::keyBinds.get("note_up").push(1);
    CHECK(ClientPrefs::defaultKeys.get("note_up").size() == 2);
    ClientPrefs::resetKeys();
}

TEST_CASE("preferences: what a save can't mean counts as absent") {
    Player player;
    player.openSave();
    // Most of these have the wrong type, the wrong shape or, like a framerate of 0, a useless
    // value. comboOffset and splashAlpha are fine and must get through, which shows that one bad
    // field doesn't spoil the others.
    const auto defaults =
        json::parse(R"({"framerate": 0, "arrowRGB": [[1, 2, 3]], "arrowRGBPixel": [1, 2, 3, 4], "noteSkin": 5,
        "downScroll": "yes", "comboOffset": [1, 2, 3, 4], "splashAlpha": 1, "gameplaySettings": 3, "volume": "loud", "mute": 1})")
            .to<Ref<Record>>();
    for (const char* name : {"framerate", "arrowRGB", "arrowRGBPixel", "noteSkin", "downScroll", "comboOffset",
                             "splashAlpha", "gameplaySettings", "volume", "mute"})
        FlxG::save->data->set(name, defaults->get(name));
    ClientPrefs::loadPrefs();
    const SaveVariables& data = *ClientPrefs::data;
    CHECK(data.framerate >= 60);
    // A single row was saved where four are needed, so the whole default comes back instead of a
    // mixture.
    CHECK(data.arrowRGB.size() == 4);
    CHECK(data.arrowRGBPixel[0].size() == 3);
    CHECK(data.noteSkin == "Default");
    CHECK(!data.downScroll);
    CHECK(data.comboOffset[3] == 4);
    CHECK(data.splashAlpha == 1);
    CHECK(data.gameplaySettings.size() == 9);
    CHECK(FlxG::sound->volume == 1.0);
}

TEST_CASE("controls: keys first, then any gamepad, and the mode follows the answer") {
    Player player;
    const auto controls = make<Controls>();
    player.key(FlxKey::ENTER);
    CHECK(controls->get_ACCEPT());
    CHECK(!controls->controllerMode);
    using Kind = platform::InputEvent::Kind;
    FlxG::game->take({.kind = Kind::PadAdded, .pad = 0});
    FlxG::game->take({.kind = Kind::PadAdded, .pad = 1});
    // The second gamepad answers too, not just the first.
    player.pad(FlxGamepadInputID::B, true, 1);
    CHECK(controls->get_BACK());
    CHECK(controls->controllerMode);
    // An action that isn't pressed, or doesn't exist, gives no answer and so must leave the mode
    // alone.
    CHECK(!controls->justPressed("debug_1"));
    CHECK(!controls->pressed("no such action"));
    CHECK(controls->controllerMode);
    player.pad(FlxGamepadInputID::A, true, 0);
    // ENTER still counts as just pressed, since the game hasn't stepped. Key and button both fit,
    // the key is asked first, and the mode goes back to the keyboard.
    CHECK(controls->get_ACCEPT());
    CHECK(!controls->controllerMode);
    FlxG::game->step(0.1);
    CHECK(!controls->get_BACK());
    player.pad(FlxGamepadInputID::B, false, 1);
    CHECK(controls->justReleased("back"));
    // Read by its name, as a script would.
    CHECK(Value(controls).get("UI_UP_P") == Value(false));
}

TEST_CASE("names of keys and buttons") {
    Player player;
    // Codes below 1 have no key, except -2, which stands for any. The number pad's names begin
    // with #, so 105 differs from the 9 in the upper row.
    const std::pair<int, const char*> keys[] = {{-1, "---"},      {0, "---"},           {48, "0"},      {105, "#9"},
                                                {107, "#+"},      {187, "Plus"},        {191, "Slash"}, {219, "["},
                                                {192, "`"},       {145, "Scroll Lock"}, {112, "F1"},    {8, "BckSpc"},
                                                {301, "PrtScrn"}, {-2, "Any"}};
    for (const auto& [key, name] : keys) CHECK(InputFormatter::getKeyName(key) == name);
    // The name without a gamepad, then with each of two models. Where a model has none of its own,
    // as for 10 and 19, the common name is used.
    const struct {
        int button;
        const char *none, *ps4, *xinput;
    } buttons[] = {{0, "Action Down", "X", "A"},
                   {7, "Start", "Options", "Start"},
                   {17, "L. Trigger", "L2", "LT"},
                   {10, "Guide", "Guide", "Guide"},
                   {19, "Left Analog Stick", "Left Analog Stick", "Left Analog Stick"},
                   {25, "---", "---", "---"}};
    using Kind = platform::InputEvent::Kind;
    for (const auto& [button, none, ps4, xinput] : buttons) {
        CHECK(InputFormatter::getGamepadName(button) == none);
        for (const auto& [model, name] : {std::pair("PS4", ps4), std::pair("XINPUT", xinput)}) {
            FlxG::game->take({.kind = Kind::PadAdded, .pad = 0, .text = model});
            CHECK(InputFormatter::getGamepadName(button) == name);
            // Removed again, so that the next button is first asked with no gamepad connected.
            FlxG::game->take({.kind = Kind::PadRemoved, .pad = 0});
        }
    }
}
