#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <thread>

namespace platform {

// What others see of the player. Empty texts and times of 0 are left out.
struct Presence {
    std::string details, state, largeImage, largeText, smallImage;
    int64_t start = 0, end = 0; // seconds since 1970
};

// Shows a presence through the program for it on this machine, on a thread of its own: that program may be absent,
// slow, restarted or talk nonsense, and nobody waits for it. The listeners run on that thread.
class PresenceLink {
public:
    struct Listeners {
        std::function<void(const std::string& name, const std::string& discriminator)> ready;
        std::function<void(int code, const std::string&message)> disconnected, failed;
    };

    // The greeting is what each new connection shows first.
    PresenceLink(std::string application, Presence greeting, Listeners listeners);
    ~PresenceLink();

    void show(const Presence& presence);

    const std::string application;

private:
    void run(const std::stop_token& stop);
    void rest(const std::stop_token& stop, double seconds);
    bool connect();
    void talk(const std::stop_token& stop);
    // These are false when the connection is over.
    bool send();
    bool receive();
    bool take(uint32_t code, const std::string& text);
    bool lose(int code, const std::string& message);
    void queue(uint32_t code, const std::string& text);
    void queuePresence();

    const std::string folder;
    const Presence greeting;
    const Listeners listeners;
    const int bell; // rung when there is something new for the thread

    std::mutex mutex; // guards these two
    Presence wanted;
    bool changed = false;

    // Only the thread knows these.
    int socket = -1;
    bool ready = false, told = false;
    int nonce = 0;
    std::string incoming, outgoing;

    std::jthread thread; // the last member: it uses all others
};

} // namespace platform
