#pragma once
#include "platform/Track.hpp"
#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <thread>
#include <vector>

namespace platform {

class Voice;
struct Batch;
struct Order;

// Hands batches from one thread to another without a lock.
class Post {
public:
    ~Post();
    void push(Batch* batch);
    Batch* takeAll(); // oldest first

private:
    std::atomic<Batch*> last = nullptr;
};

// Mixes all voices on one sample clock. It is pulled by `advance` until a device is opened.
// What voices are told takes effect at the next `commit`, for all of them on the same sample.
class Mixer {
public:
    static constexpr int rate = 44100;

    Mixer() = default;
    ~Mixer();

    // From now on the sound device pulls, or the system clock if there is none; false then.
    bool open();
    void close();
    // Opens the device again after it was lost, as when the sound server starts anew. Ask every frame.
    void keepOpen();

    // Call it after every frame and after every event delivered between frames.
    void commit();
    // Lets this much time pass, and adds what is heard to `heard` (left and right in turn).
    void advance(double seconds, std::vector<float>* heard = nullptr);

    void setVolume(float volume) { master.store(volume, std::memory_order_relaxed); }
    // Stops the clock for all voices.
    void hold(bool held) { this->held.store(held, std::memory_order_relaxed); }

private:
    friend class Voice;

    // The sample that is heard now. It stays the same until the next commit, so that whatever is read or paused
    // together agrees.
    double now();
    void note(Voice* voice);

    // The mixing side
    void pull(float* out, int frames, double delay);
    void keepTime(double delay, bool jump);
    void mix(float* out, int frames);
    void obey(Batch& batch, int64_t now);
    void start(const Order& order, uint64_t batch, int64_t now);
    void startWaiting(int64_t now);
    void removeFinished();

    std::vector<Voice*> voices;
    std::vector<Voice*> changed;
    std::vector<std::unique_ptr<Track>> dropped;
    uint64_t batch = 1;
    std::optional<double> moment;
    double lastMoment = 0;
    double owed = 0; // the part of a sample that `advance` has left over

    Post orders, done;
    std::atomic<int64_t> mixed = 0;
    std::atomic<double> origin = 0; // when sample 0 would have been heard, on the system clock
    std::atomic<float> master = 1;
    std::atomic<bool> held = false;

    Track* tracks = nullptr;
    float masterBefore = 1;
    bool pulled = true;
    unsigned device = 0;
    bool heard = false; // there was a device
    double nextTry = 0;
    std::jthread silentDevice;
};

// The game's own mixer.
Mixer& mixer();

// Plays one recording. Times are ms of the recording.
class Voice {
public:
    Voice(Mixer& mixer, std::shared_ptr<const Recording> recording);
    ~Voice();
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    void play(); // goes on from `time`; a voice at its end stays there
    void playFrom(double ms);
    void pause();
    void stop();     // back at 0
    bool playing();  // until its end is heard
    bool finished(); // it stands at its end

    double time();
    // Set to the time that another has now, it goes on beside that one, on the same sample.
    void setTime(double ms);
    unsigned takeEnds(); // how often the end was heard since the last call

    void setVolume(double volume);
    void setPan(double pan);     // -1 left to 1 right
    void setPitch(double pitch); // speed and tone together
    void setLooped(bool looped);

private:
    friend class Mixer;

    void moveTo(double ms);
    void begin();
    void listen(); // takes in what is heard by now
    void hear(const Line& heard);
    void leave(); // those it guides go on alone
    bool moving() const { return running || pausedNow; }
    Order order() const;
    void settle();

    Mixer& mixer;
    std::unique_ptr<Track> track;
    bool running = false;
    bool ended = false;
    double place = 0;         // where it stands, unless it runs and its start is heard already:
    std::optional<Line> line; // then this says it
    unsigned start = 0;       // counts starts and seeks
    unsigned endsHeard = 0;   // since the last start
    unsigned endsTaken = 0;

    double volume = 1, pan = 0, pitch = 1;
    bool looped = false;

    // The one whose time this one was set to: it tells the time until the own start is heard.
    Voice* guide = nullptr;
    // What holds until the next commit
    bool begun = false;
    bool pausedNow = false; // playing again, it goes on as if nothing had been
};

} // namespace platform
