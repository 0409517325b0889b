#pragma once

#include "core/Class.hpp"

namespace vexillua {
struct Callback;
}

namespace backend {

// Shows in Discord what the player is doing, under the game's application id or that of a mod.
class DiscordClient {
public:
    static void check(); // after the preference changed
    static void prepare();
    static void initialize();
    static Function shutdown; // scripts may put another in its place

    static void changePresence(const Maybe<std::string>& details = {}, const std::string& state = "",
                               const std::string& smallImageKey = "", bool hasStartTimestamp = false,
                               double endTimestamp = 0);
    static void updatePresence();
    static void resetClientID() { set_clientID(_defaultID); }
    static std::string set_clientID(const std::string& id);
    static void loadModRPC();
    static std::vector<vexillua::Callback> luaCallbacks();

    static inline bool isInitialized = false;
    static inline std::string _defaultID = "1324869017503174717";
    static inline Watched<std::string, DiscordClient> clientID{_defaultID};
};

} // namespace backend
