/*
 * Turns what voices were told on the main thread into sound on the thread that mixes, without a
 * lock between them. Voices that changed are noted, and commit packs their orders and the dropped
 * tracks into one batch for the post `orders`. The next block obeys the batches in order, starts
 * the waiting groups that are ready, mixes the tracks and sends the batches back through `done`,
 * to be freed at a later commit. The blocks are pulled by the sound device, by a silent thread in
 * its place, or by advance while neither is open.
 */
#include "platform/Mixer.hpp"
#include <SDL.h>
#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

namespace platform {

// All that was changed between two commits. It goes back to the main thread, which frees it and what it holds.
struct Batch {
    // Tracks that start with this batch take it as their group, unless they join a track that is
    // still waiting.
    uint64_t number;
    std::vector<Order> orders;
    std::vector<std::unique_ptr<Track>> dropped;
    // While it lies in a post this leads to the batch pushed before it; takeAll turns the links
    // round, and then it leads to the one pushed after.
    Batch* before = nullptr;
};

Post::~Post() {
    for (Batch* batch = takeAll(); batch;) delete std::exchange(batch, batch->before);
}

void Post::push(Batch* batch) {
    batch->before = last.load(std::memory_order_relaxed);
    // A failed exchange writes the present `last` into `before`, so the next try links to the
    // right batch. The release makes the contents of the batch visible to the thread that acquires
    // it in takeAll.
    while (!last.compare_exchange_weak(batch->before, batch, std::memory_order_release, std::memory_order_relaxed)) {}
}

Batch* Post::takeAll() {
    Batch* oldest = nullptr;
    // The whole chain is taken in one step and then reversed: 3, 2, 1 becomes 1, 2, 3.
    for (Batch* batch = last.exchange(nullptr, std::memory_order_acquire); batch;) {
        Batch* const before = std::exchange(batch->before, oldest);
        oldest = std::exchange(batch, before);
    }
    return oldest;
}

namespace {

constexpr int block = 512;
constexpr int deviceBlock = 1024; // with less, sound servers leave gaps

double clock() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

} // namespace

// --- The main thread

Mixer::~Mixer() { close(); }

bool Mixer::open() {
    close();
    pulled = false;
    SDL_AudioSpec wanted = {};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = deviceBlock;
    wanted.userdata = this;
    wanted.callback = [](void* mixer, Uint8* out, int bytes) {
        // While one block is filled, the one before it is heard.
        const int frames = bytes / int(2 * sizeof(float));
        static_cast<Mixer*>(mixer)->pull(reinterpret_cast<float*>(out), frames, double(frames) / rate);
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device != 0) {
        heard = true;
        SDL_PauseAudioDevice(device, 0);
        return true;
    }
    silentDevice = std::jthread([this](std::stop_token stop) {
        constexpr auto length = std::chrono::duration<double>(double(block) / rate);
        auto next = std::chrono::duration<double>(clock());
        while (!stop.stop_requested()) {
            pull(nullptr, block, 0);
            // The next time is counted from the planned one and not from the present, so late
            // wake-ups don't add up. A block lasts 512 / 44100 s, about 11.6 ms.
            next += length;
            std::this_thread::sleep_for(next - std::chrono::duration<double>(clock()));
        }
    });
    return false;
}

void Mixer::close() {
    if (device != 0) SDL_CloseAudioDevice(std::exchange(device, 0));
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    // Assigning an empty thread asks the old one to stop and joins it. Only then may `pulled`
    // change, which mix reads on that thread.
    silentDevice = {};
    pulled = true;
}

void Mixer::keepOpen() {
    constexpr double pause = 2;
    // Once there was a device, it is tried again even if none is listed. Without one so far, it
    // waits until the list is no longer empty.
    const bool lost = device != 0 ? SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED
                                  : heard || SDL_GetNumAudioDevices(0) > 0; // one has appeared
    if (!lost || clock() < nextTry) return;
    open();
    nextTry = clock() + pause;
}

void Mixer::commit() {
    moment.reset();
    for (Batch* old = done.takeAll(); old;) delete std::exchange(old, old->before);
    if (changed.empty() && dropped.empty()) return;

    auto* next = new Batch{batch++, {}, std::move(dropped)};
    dropped.clear();
    next->orders.reserve(changed.size());
    // All orders are written down before the first voice is settled, so none of them depends on
    // the sequence of the voices.
    for (const Voice* voice : changed) next->orders.push_back(voice->order());
    for (Voice* voice : changed) voice->settle();
    changed.clear();
    orders.push(next);
}

void Mixer::advance(double seconds, std::vector<float>* heard) {
    commit();
    owed += std::max(seconds, 0.0) * rate;
    // The small addition makes up for rounding. Ten calls with 1 ms owe 44.1 samples each: nine
    // play 44, and the tenth must find 45, not 44.9999.
    int frames = static_cast<int>(owed + 1e-6);
    owed -= frames;
    while (frames > 0) {
        const int part = std::min(frames, block);
        if (heard) heard->resize(heard->size() + 2 * part);
        pull(heard ? heard->data() + heard->size() - 2 * part : nullptr, part, 0);
        frames -= part;
    }
    moment.reset();
}

double Mixer::now() {
    if (!moment) {
        const double head = mixed.load(std::memory_order_acquire);
        const double heard = (clock() - origin.load(std::memory_order_relaxed)) * rate;
        // What is heard can't be ahead of what is mixed, and the time never runs backwards when
        // the clock is corrected. With 2048 samples mixed and the clock at 1500, the answer is
        // 1500, or 1510 if that was given before.
        lastMoment = pulled ? head : std::max(lastMoment, std::min(head, heard));
        moment = lastMoment;
    }
    return *moment;
}

void Mixer::note(Voice* voice) {
    if (std::find(changed.begin(), changed.end(), voice) == changed.end()) changed.push_back(voice);
}

// --- The thread that mixes

void Mixer::pull(float* out, int frames, double delay) {
    if (out) std::fill_n(out, 2 * frames, 0.0f);
    const bool still = held.load(std::memory_order_relaxed);
    // While the clock is held no samples are mixed but real time goes on, so the origin has to
    // jump along with each block.
    keepTime(delay, still);
    if (!still) mix(out, frames);
}

// The device asks for its blocks a little early or late: the clock follows it slowly, and jumps only after a gap.
void Mixer::keepTime(double delay, bool jump) {
    constexpr double gap = 0.1;
    const double measured = clock() + delay - double(mixed.load(std::memory_order_relaxed)) / rate;
    const double before = origin.load(std::memory_order_relaxed);
    const double off = measured - before;
    // An error of 32 ms is corrected by 1 ms in this block; one above 100 ms is taken over at
    // once.
    origin.store(jump || std::abs(off) > gap ? measured : before + off / 32, std::memory_order_relaxed);
}

void Mixer::mix(float* out, int frames) {
    const int64_t now = mixed.load(std::memory_order_relaxed);
    Batch* const arrived = orders.takeAll();
    for (Batch* batch = arrived; batch; batch = batch->before) obey(*batch, now);
    for (Track* track = tracks; track; track = track->next) {
        track->hold(now);
        if (pulled) track->await(now);
    }
    startWaiting(now);
    for (Track* track = tracks; track; track = track->next) {
        if (!track->waiting) track->mix(out, now, frames);
    }
    removeFinished();
    // The link is read before the push, which overwrites it. This comes after removeFinished
    // because the main thread may free a batch, with the dropped tracks it owns, as soon as it is
    // back.
    for (Batch* batch = arrived; batch;) done.push(std::exchange(batch, batch->before));

    const float volume = master.load(std::memory_order_relaxed);
    // The volume glides over the block instead of stepping. From 1 to 0 in 512 frames, frame 256
    // gets a half, the same on both sides.
    const float slope = (volume - masterBefore) / frames;
    for (int i = 0; out && i < 2 * frames; ++i) out[i] *= masterBefore + slope * (i / 2);
    masterBefore = volume;
    mixed.store(now + frames, std::memory_order_release);
}

void Mixer::obey(Batch& batch, int64_t now) {
    // First where the others are, before this batch moves them.
    for (Order& order : batch.orders) {
        if (order.beside) order.at = order.beside->line.position(now);
    }
    for (const Order& order : batch.orders) {
        Track& track = *order.track;
        track.stopping = !order.plays;
        track.looped = order.looped;
        track.target = order.gains;
        if (!order.plays) continue;
        track.step = order.step;
        // Another number means a start or a seek since the last order. With the same one only the
        // speed may have changed, and a track that waits at a standstill needs no new line for
        // that.
        if (order.start != track.line.start) {
            start(order, batch.number, now);
        } else if (!track.waiting || track.line.step > 0) {
            track.changeStep(now);
        }
    }
    for (const auto& track : batch.dropped) track->stopping = true;
}

void Mixer::start(const Order& order, uint64_t batch, int64_t now) {
    Track& track = *order.track;
    const Track* beside = order.beside;
    // What joins a moving track moves on with it while it waits for its own samples.
    const bool moves = beside && beside->line.step > 0;
    track.group = beside && beside->waiting ? beside->group : batch;
    track.line = {now, order.at, moves ? order.step : 0, order.start};
    track.waiting = true;
    // A track that is in the list already must not be put in again, or the list would run in a
    // circle.
    if (track.linked) return;
    track.next = std::exchange(tracks, &track);
    track.linked = true;
}

// A group begins when the beginnings of all its tracks are decoded. Each is asked once: what arrives meanwhile would
// let a part of the group begin.
void Mixer::startWaiting(int64_t now) {
    for (Track* track = tracks; track; track = track->next) track->begins = track->waiting && track->ready(now);
    for (Track* track = tracks; track; track = track->next) {
        if (!track->waiting || track->stopping) continue;
        // One track that isn't ready holds back its whole group, but stopping ones don't count.
        bool ready = true;
        for (const Track* other = tracks; other; other = other->next) {
            if (other->waiting && !other->stopping && other->group == track->group) ready &= other->begins;
        }
        if (ready) track->begin(now);
    }
}

void Mixer::removeFinished() {
    // `link` is the pointer that leads to the track, be it the head of the list or the `next` of
    // another, so both are unlinked in the same way.
    for (Track** link = &tracks; *link;) {
        Track* const track = *link;
        if (track->finished()) {
            *link = track->next;
            track->linked = false;
        } else {
            link = &track->next;
        }
    }
}

Mixer& mixer() {
    static Mixer& all = *new Mixer; // never destroyed: sounds may outlive every static object
    return all;
}

} // namespace platform
