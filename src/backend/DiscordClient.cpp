/*
 * Keeps one presence and one link to Discord, and sends the first over the second. `initialize`
 * opens the link with the menu text, `changePresence` rebuilds the presence and sends it, and
 * `shutdown` drops the link. The presence outlives the link, so a change of application id can
 * reconnect and show the same thing again. `isInitialized` is kept apart from `link`, because a
 * script may replace `shutdown` and leave the link open.
 */
#include "backend/DiscordClient.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Mods.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/window/Application.hpp"
#include "platform/Machine.hpp"
#include "platform/Presence.hpp"
#include "states/MainMenuState.hpp"
#include "vexillua/Callbacks.hpp"

#include <cmath>

namespace backend {

namespace {
platform::Presence presence;
std::unique_ptr<platform::PresenceLink> link;

platform::Presence inTheMenus() {
    platform::Presence shown;
    shown.details = "In the Menus";
    shown.largeImage = "icon";
    shown.largeText = "Engine Version: " + states::MainMenuState::vexilEngineVersion;
    return shown;
}

// Limits the value before the cast, since converting a double that int64_t can't hold is
// undefined. `fmax` also drops a NaN, which ends as -1e12. 90500 ms gives 90: the fraction is cut
// off.
int64_t toSeconds(double milliseconds) { return int64_t(std::fmin(std::fmax(milliseconds / 1000, -1e12), 1e12)); }

// Called by the link's own thread.
void onReady(const std::string& name, const std::string& discriminator) {
    const bool isNew = parseInt(discriminator) == 0; // newer accounts have none
    trace("(Discord) Connected to User (" + name + (isNew ? "" : "#" + discriminator) + ")");
}

void onDisconnected(int code, const std::string& message) {
    trace("Discord: Disconnected (" + std::to_string(code) + ": " + message + ")");
}

void onError(int code, const std::string& message) {
    trace("Discord: Error (" + std::to_string(code) + ": " + message + ")");
}
} // namespace

Function DiscordClient::shutdown = [] {
    link.reset();
    isInitialized = false;
};

void DiscordClient::check() {
    // Also runs when the client is already on; `initialize` then finds its link and returns.
    if (ClientPrefs::data->discordRPC) initialize();
    else if (isInitialized) shutdown();
}

void DiscordClient::prepare() {
    if (!isInitialized && ClientPrefs::data->discordRPC) initialize();
    Application::current->window->onClose->add([] {
        // Tested when the window closes, so it also covers a client that was turned on after
        // `prepare`.
        if (isInitialized) shutdown();
    });
}

void DiscordClient::initialize() {
    if (!isInitialized) trace("Discord Client initialized");
    isInitialized = true;
    // A link for the same application is kept. One for another id, left by a replaced `shutdown`,
    // gives way to the new one below.
    if (link && link->application == *clientID) return;
    link = std::make_unique<platform::PresenceLink>(
        clientID, inTheMenus(), platform::PresenceLink::Listeners{onReady, onDisconnected, onError});
}

void DiscordClient::changePresence(const Maybe<std::string>& details, const std::string& state,
                                   const std::string& smallImageKey, bool hasStartTimestamp, double endTimestamp) {
    const double start = hasStartTimestamp ? platform::Machine::current().date() * 1000 : 0; // ms
    // With a start, an end of 90000 falls 90 seconds after it. Zero and negative ends pass through
    // unchanged.
    const double end = endTimestamp > 0 ? start + endTimestamp : endTimestamp;
    // Starting from the menu text resets what an earlier call set: without `details`, "In the
    // Menus" shows again, while the large image and its text stay the same throughout.
    presence = inTheMenus();
    if (details) presence.details = *details;
    presence.state = state;
    presence.smallImage = smallImageKey;
    presence.start = toSeconds(start);
    presence.end = toSeconds(end);
    updatePresence();
}

void DiscordClient::updatePresence() {
    if (link) link->show(presence);
}

std::string DiscordClient::set_clientID(const std::string& id) {
    // Compared before the assignment, which overwrites the old id. While the client is off, the
    // new id is merely stored for the next `initialize`.
    const bool isNew = *clientID != id;
    clientID = id;
    if (isNew && isInitialized) {
        shutdown();
        initialize();
        // The new link began with the menu text, so the last presence is sent again.
        updatePresence();
    }
    return id;
}

void DiscordClient::loadModRPC() {
    const Ref<Record> pack = Mods::getPack();
    // No pack, or a pack without this field, leaves the current id as it is; it doesn't bring back
    // the default.
    const Value id = pack ? pack->get("discordRPC") : Value();
    if (!id.isNull()) set_clientID(id.toString());
}

std::vector<vexillua::Callback> DiscordClient::luaCallbacks() {
    return {
        {"changeDiscordPresence", "details, state = nil, smallImage = nil, hasStart = false, end = 0",
         "Changes what friends on Discord see; the end is in milliseconds from now.", changePresence},
        {"changeDiscordClientID", "id = nil", "Shows it as another Discord application; nil is the game's own.",
         [](const Maybe<std::string>& id) { set_clientID(id.value_or(_defaultID)); }},
    };
}

} // namespace backend

CLASS(backend::DiscordClient, "backend.DiscordClient") {
    STATICS(isInitialized, _defaultID, clientID, shutdown, check, prepare, initialize, changePresence, updatePresence,
            resetClientID, loadModRPC);
}
