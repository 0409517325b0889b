/*
 * Plays the presence program's end of a local socket and checks what the Discord client sends
 * through it. PresencePlayer points the runtime folder at the test's own folder, PresenceProgram
 * listens there, and the client finds it after initialize(). From then on the tests alternate:
 * they change the presence or hang up, then read the next frames. Log lines are counted after
 * shutdown(). The second test reads hardly anything and sends broken frames, to show that callers
 * don't wait for the other side.
 */
#include "backend/DiscordClient.hpp"

#include "Player.hpp"
#include "core/Json.hpp"

#include <atomic>
#include <doctest/doctest.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

using namespace backend;

namespace {
// The other side of the socket.
class PresenceProgram {
public:
    PresenceProgram(const std::string& name = "discord-ipc-3")
        : listener(socket(AF_UNIX, SOCK_STREAM, 0)) {
        // The path lies in the folder that PresencePlayer puts into XDG_RUNTIME_DIR. A name may
        // hold folders itself, as "app/com.discordapp.Discord/discord-ipc-0" does, and bind()
        // creates the socket file but not its parents.
        const std::string path = std::filesystem::current_path() / name;
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        sockaddr_un address{AF_UNIX, {}};
        path.copy(address.sun_path, path.size());
        REQUIRE(bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0);
        // From here on a call is queued by the system, so a test may run initialize() first and
        // accept() later.
        listen(listener, 1);
    }
    ~PresenceProgram() {
        hangUp();
        close(listener);
    }

    // Waits for the game to call and answers its greeting.
    std::string accept(bool answers = true) {
        await(listener);
        connection = ::accept(listener, nullptr, nullptr);
        // The greeting is taken before the answer goes out and is returned with its code in front,
        // so that one comparison covers both.
        const std::string greeting = hear();
        if (answers)
            say(1,
                R"({"cmd":"DISPATCH","evt":"READY","data":{"user":{"id":"1","username":"me","discriminator":"0"}}})");
        return greeting;
    }
    void hangUp() {
        // The exchange leaves -1 behind, so hanging up twice, as when a test does and the
        // destructor follows, doesn't close a number that may belong to another file by then.
        if (connection >= 0) close(std::exchange(connection, -1));
    }
    void say(uint32_t code, const std::string& text) {
        // A frame is two 32-bit numbers in the machine's byte order, code and length in bytes,
        // followed by the text without a closing zero.
        const uint32_t head[] = {code, uint32_t(text.size())};
        REQUIRE(write(connection, head, sizeof head) == sizeof head);
        REQUIRE(write(connection, text.data(), text.size()) == ssize_t(text.size()));
    }
    // The next frame: its code, a blank and its text.
    std::string hear() {
        uint32_t head[2];
        read(head, sizeof head);
        std::string text(head[1], '\0');
        read(text.data(), text.size());
        return std::to_string(head[0]) + " " + text;
    }
    // Cuts off what hear() put in front: "1 {...}" becomes "{...}". This holds for codes of one
    // digit.
    Value hearActivity() { return json::parse(hear().substr(2)).get("args").get("activity"); }
    // Lets presences pass until one has these details.
    Value await(const std::string& details) {
        // There is no limit on the number of frames, but each wait ends after a minute: if the
        // client falls silent, the test fails instead of hanging.
        for (;;)
            if (const Value activity = hearActivity(); activity.get("details") == Value(details)) return activity;
    }

private:
    static void await(int file) {
        pollfd waiting = {file, POLLIN, 0};
        // A closed connection also counts as readable. The read that follows then gets 0 bytes and
        // fails its own check.
        REQUIRE(poll(&waiting, 1, 60'000) == 1);
    }
    void read(void* to, size_t size) const {
        // A stream may deliver a frame in pieces, so this goes on until the whole size is there.
        // With size 0 it doesn't wait at all, which an empty text needs.
        for (char* at = static_cast<char*>(to); size;) {
            await(connection);
            const ssize_t got = ::read(connection, at, size);
            REQUIRE(got > 0);
            at += got;
            size -= size_t(got);
        }
    }
    int listener, connection = -1;
};

// The base is complete before the variable is set, and the variable is gone again before the
// base's destructor shuts the client down.
struct PresencePlayer : Player {
    PresencePlayer() { setenv("XDG_RUNTIME_DIR", std::filesystem::current_path().c_str(), 1); }
    ~PresencePlayer() { unsetenv("XDG_RUNTIME_DIR"); }
};
} // namespace

TEST_CASE("presence: shown, kept alive, taken up again") {
    PresencePlayer player;
    PresenceProgram program("app/com.discordapp.Discord/discord-ipc-0");
    // The greeting is compared with the default ID, so an ID set earlier must not remain.
    DiscordClient::resetClientID();
    DiscordClient::initialize();
    CHECK(program.accept() == "0 {\"v\":1,\"client_id\":\"" + DiscordClient::_defaultID + "\"}");
    const Value menus = program.await("In the Menus");
    CHECK(menus.get("assets").get("large_text").toString().starts_with("Engine Version: "));
    CHECK(!menus.has("timestamps"));
    CHECK(!menus.has("state"));

    // Lengths come in milliseconds and leave in seconds: 90'000 puts the end 90 after the start.
    // Without a start, 5000 gives the bare end 5 and no "start" key.
    DiscordClient::changePresence(std::string("Playing"), "a song", "bf", true, 90'000);
    const Value playing = program.await("Playing");
    CHECK(json::print(playing.get("timestamps")) == R"({"start":1700000000,"end":1700000090})");
    CHECK(playing.get("assets").get("small_image") == Value("bf"));
    DiscordClient::changePresence(std::string("Ending"), "", "", false, 5000);
    CHECK(json::print(program.await("Ending").get("timestamps")) == R"({"end":5})");

    // Code 3 has to come back as code 4 with the same text. hear() takes the very next frame, so
    // the presence before it must have been taken already, which await("Ending") did.
    program.say(3, "{\"x\":1}");
    CHECK(program.hear() == "4 {\"x\":1}");
    program.say(1, R"({"cmd":"SET_ACTIVITY","evt":"ERROR","data":{"code":4000,"message":"no"},"nonce":"1"})");

    // The client has to call again by itself. It then shows the menus, not the "Ending" from
    // before.
    program.hangUp();
    program.accept();
    program.await("In the Menus");

    // The new ID shows in the greeting of the next connection.
    DiscordClient::set_clientID("42");
    program.hangUp();
    CHECK(program.accept() == R"(0 {"v":1,"client_id":"42"})");
    program.await("In the Menus");
    DiscordClient::shutdown();
    // Counted after the shutdown. The three accepted greetings make three "Connected" lines, while
    // the two hang-ups leave one line about a closed connection.
    const auto said = [&](const char* text) {
        return std::ranges::count_if(player.log(), [&](const std::string& line) { return line.ends_with(text); });
    };
    CHECK(said("(Discord) Connected to User (me)") == 3);
    CHECK(said("Discord: Error (4000: no)") == 1);
    CHECK(said("Discord: Disconnected (0: The connection was closed)") == 1);
}

TEST_CASE("presence: a program that is silent or talks nonsense holds nobody up") {
    PresencePlayer player;
    PresenceProgram program;
    DiscordClient::initialize();
    program.accept(false);
    // The greeting is still unanswered and nobody reads, yet all these calls have to return.
    for (int i = 0; i < 20'000; ++i) DiscordClient::changePresence(std::string("silent"));

    // Half a JSON text, then an unknown code with nothing in it. After the first the client must
    // call again, or the next accept() fails after its minute.
    program.say(1, "{\"evt\":");
    program.hangUp();
    program.accept(false);
    program.say(0xFFFFFFFF, "");
    program.say(2, R"({"code":4000,"message":"Invalid Client ID"})");
    program.hangUp();
    program.accept(); // and then stops listening
    // The details alone add up to 20'000 * 100 = 2,000,000 bytes that the program never reads.
    // Neither this loop nor the shutdown may block on them.
    for (int i = 0; i < 20'000; ++i) DiscordClient::changePresence(std::string(100, 'x'));
    DiscordClient::shutdown();
    CHECK(!DiscordClient::isInitialized);
}
