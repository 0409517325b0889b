/*
 * Sends a presence to a Discord client on this machine over a Unix socket, from one thread that
 * lives as long as its PresenceLink. run() goes round connect(), talk() and rest(). Within talk(),
 * received bytes gather in incoming, receive() cuts them into frames and take() acts on them,
 * while answers and presences gather in outgoing for send(). A presence goes out only once READY
 * has come. show() shares just wanted and changed with the thread, under the mutex, and rings the
 * bell, an eventfd, to end its wait in poll().
 */
#include "platform/Presence.hpp"

#include "core/Class.hpp"
#include "core/Json.hpp"
#include "core/Utf16.hpp"

#include <cerrno>
#include <cstring>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace platform {

namespace {
// A frame is its code and its length, both 32 bits with the low byte first, and JSON.
enum Code : uint32_t { Greeting, Message, Close, Ping, Pong };
constexpr size_t headSize = 8;
// Bounds the JSON of one incoming frame and also the bytes that may wait in outgoing.
constexpr uint32_t longest = 1 << 16;

// Doubling gives rests of 0.5, 1, 2, 4, 8, 16 and then 30 seconds.
constexpr double firstRest = 0.5, longestRest = 30; // seconds between attempts to connect

std::string runtimeFolder() {
    for (const char* name : {"XDG_RUNTIME_DIR", "TMPDIR", "TMP", "TEMP"})
        if (const char* folder = std::getenv(name); folder && *folder) return folder;
    return "/tmp";
}

// Needs four readable bytes. The cast keeps a byte above 127 from bringing its sign along; the
// bytes 0, 1, 0, 0 give 256.
uint32_t number(const char* bytes) {
    uint32_t result = 0;
    for (int i = 3; i >= 0; --i) result = result << 8 | uint8_t(bytes[i]);
    return result;
}

// Anything but a record yields an empty Value, so lookups can be chained through answers of an
// unexpected shape.
Value fieldOf(const Value& value, const char* name) { return value.kind() == Kind::Record ? value.get(name) : Value(); }

// Leaves out a value equal to its type's default. That keeps a record without content empty, by
// which activityOf() knows to drop "timestamps" or "assets".
template <class T> void add(const Ref<Record>& record, const char* name, const T& value) {
    if (value != T()) record->set(name, value);
}

Ref<Record> activityOf(const Presence& presence) {
    constexpr size_t mostCharacters = 128;
    const auto cut = [](const std::string& text) { return std::string(Utf16(text).slice(0, mostCharacters)); };
    const Ref activity = new Record, times = new Record, pictures = new Record;
    add(activity, "details", cut(presence.details));
    add(activity, "state", cut(presence.state));
    add(times, "start", presence.start);
    add(times, "end", presence.end);
    add(pictures, "large_image", presence.largeImage);
    add(pictures, "large_text", cut(presence.largeText));
    add(pictures, "small_image", presence.smallImage);
    if (times->entries.size()) activity->set("timestamps", times);
    if (pictures->entries.size()) activity->set("assets", pictures);
    return activity;
}
} // namespace

// The thread starts before the constructor returns, so a listener may be called that early.
PresenceLink::PresenceLink(std::string application, Presence greeting, Listeners listeners)
    : application(std::move(application))
    , folder(runtimeFolder())
    , greeting(std::move(greeting))
    , listeners(std::move(listeners))
    , bell(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC))
    , thread([this](const std::stop_token& stop) { run(stop); }) {}

PresenceLink::~PresenceLink() {
    thread.request_stop();
    // Must follow the request to stop: rung first, the bell could be read and the thread back in
    // poll() without a time limit before the stop is seen.
    eventfd_write(bell, 1);
    thread.join(); // at once: the thread waits for nothing but the bell and its socket
    close(bell);
}

// Only the latest presence counts: two calls before the thread looks send just the second.
void PresenceLink::show(const Presence& presence) {
    {
        const std::lock_guard lock(mutex);
        wanted = presence;
        changed = true;
    }
    eventfd_write(bell, 1);
}

void PresenceLink::run(const std::stop_token& stop) {
    for (double pause = firstRest; !stop.stop_requested(); pause = std::min(pause * 2, longestRest)) {
        if (connect()) talk(stop);
        else lose(errno, "No program for it is running");
        if (socket >= 0) close(std::exchange(socket, -1));
        // Still true after talk() if READY came on this connection, since only connect() clears
        // it. A client that accepts and hangs up without READY therefore gets ever longer rests.
        if (ready) pause = firstRest;
        rest(stop, pause);
    }
}

void PresenceLink::rest(const std::stop_token& stop, double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(seconds);
    while (!stop.stop_requested() && Clock::now() < end) {
        pollfd waiting = {bell, POLLIN, 0};
        // The cast drops fractions of a millisecond; the 1 makes up for it, so the last one isn't
        // spent in polls of 0 ms.
        poll(&waiting, 1, int(std::chrono::duration<double, std::milli>(end - Clock::now()).count()) + 1);
        eventfd_t rings;
        // Empties the bell, or poll() would return at once for the rest of the time. A presence
        // shown meanwhile only ends one wait, not the rest.
        eventfd_read(bell, &rings);
    }
}

bool PresenceLink::connect() {
    ready = false;
    for (const char* place : {"/", "/app/com.discordapp.Discord/", "/snap.discord/"})
        for (int i = 0; i < 10; ++i) {
            sockaddr_un address{AF_UNIX, {}};
            const std::string path = folder + place + "discord-ipc-" + std::to_string(i);
            // Leaves room for the closing zero, which the zeroed address already holds.
            if (path.size() >= sizeof address.sun_path) continue;
            path.copy(address.sun_path, path.size());
            socket = ::socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
            if (::connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) return true;
            // close() may change errno, and run() reports it when the last place has failed too.
            const int reason = errno;
            close(std::exchange(socket, -1));
            errno = reason;
        }
    return false;
}

void PresenceLink::talk(const std::stop_token& stop) {
    incoming.clear();
    outgoing.clear();
    queue(Greeting, json::print(Ref(new Record{{"v", 1}, {"client_id", application}})));
    while (!stop.stop_requested()) {
        // POLLOUT is asked for only with something to send: a socket is writable nearly always,
        // and poll() would never sleep.
        pollfd waiting[] = {{socket, short(outgoing.empty() ? POLLIN : POLLIN | POLLOUT), 0}, {bell, POLLIN, 0}};
        poll(waiting, 2, -1);
        eventfd_t rings;
        // Returns at once when nobody rang, because the bell is nonblocking; the same holds for
        // the socket, so receive() may be tried after every wake.
        eventfd_read(bell, &rings);
        if (!receive() || !send()) return;
        // Waiting for an empty outgoing means a slow client gets the newest presence later, not a
        // line of old ones.
        if (ready && outgoing.empty()) queuePresence();
    }
}

bool PresenceLink::send() {
    if (outgoing.empty()) return true;
    // May take only a part; the rest stays in outgoing for the next round. MSG_NOSIGNAL turns a
    // closed connection into an error instead of a SIGPIPE that ends the process.
    const ssize_t sent = ::send(socket, outgoing.data(), outgoing.size(), MSG_NOSIGNAL);
    if (sent < 0) return errno == EAGAIN || errno == EINTR || lose(errno, std::strerror(errno));
    outgoing.erase(0, size_t(sent));
    return true;
}

bool PresenceLink::receive() {
    char buffer[4096];
    const ssize_t size = recv(socket, buffer, sizeof buffer, 0);
    if (size < 0) return errno == EAGAIN || errno == EINTR || lose(errno, std::strerror(errno));
    if (size == 0) return lose(0, "The connection was closed");
    incoming.append(buffer, size_t(size));
    while (incoming.size() >= headSize) {
        const uint32_t code = number(incoming.data()), length = number(incoming.data() + 4);
        // Checked before the text has arrived, so a false length can't make incoming grow without
        // end. The second test stops a client that sends pings but doesn't read the answers.
        if (length > longest || outgoing.size() > longest) return lose(code, "The answers make no sense");
        // A frame may come in pieces: with a length of 20 nothing is taken until 28 bytes are
        // there.
        if (incoming.size() < headSize + length) break;
        const std::string text = incoming.substr(headSize, length);
        incoming.erase(0, headSize + length);
        if (!take(code, text)) return false;
    }
    return true;
}

bool PresenceLink::take(uint32_t code, const std::string& text) try {
    // A ping's text goes back unchanged and is never parsed.
    if (code == Ping) queue(Pong, text);
    if (code != Message && code != Close) return true;
    const Value message = json::parse(text), data = fieldOf(message, "data"), event = fieldOf(message, "evt");
    if (code == Close) return lose(fieldOf(message, "code").to<int>(), fieldOf(message, "message").to<std::string>());
    if (event == Value("ERROR"))
        listeners.failed(fieldOf(data, "code").to<int>(), fieldOf(data, "message").to<std::string>());
    if (event != Value("READY")) return true;
    const Value user = fieldOf(data, "user");
    ready = true;
    // From here on the next loss is news again.
    told = false;
    listeners.ready(fieldOf(user, "username").to<std::string>(), fieldOf(user, "discriminator").to<std::string>());
    // Locked only after the listener has returned, so that it may call show() without a deadlock.
    // The greeting replaces whatever was wanted up to here.
    const std::lock_guard lock(mutex);
    wanted = greeting;
    changed = true;
    return true;
} catch (const Error& error) { return lose(int(code), error.message); }

// Each loss is told once, not at every vain attempt to connect again.
bool PresenceLink::lose(int code, const std::string& message) {
    if (!std::exchange(told, true)) listeners.disconnected(code, message);
    return false;
}

void PresenceLink::queue(uint32_t code, const std::string& text) {
    // Message with three bytes of text becomes 1 0 0 0 3 0 0 0 and then the text.
    for (const uint32_t word : {code, uint32_t(text.size())})
        for (int shift = 0; shift < 32; shift += 8) outgoing += char(word >> shift);
    outgoing += text;
}

void PresenceLink::queuePresence() {
    Presence presence;
    {
        // Held just for the copy; the JSON is made afterwards, so show() hardly waits.
        const std::lock_guard lock(mutex);
        if (!std::exchange(changed, false)) return;
        presence = wanted;
    }
    const Ref arguments = new Record{{"pid", getpid()}, {"activity", activityOf(presence)}};
    queue(Message, json::print(Ref(
                       new Record{{"cmd", "SET_ACTIVITY"}, {"args", arguments}, {"nonce", std::to_string(++nonce)}})));
}

} // namespace platform
