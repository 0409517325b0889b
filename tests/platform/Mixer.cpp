/*
 * Plays sounds through a Mixer and checks the time, the ends and the samples of its Voices. Nearly
 * all cases move the mixer by hand with advance(), which appends what is heard to a vector as
 * pairs of left and right; one case lets a sound device do it in real time. SoundFolder writes
 * sounds that count upwards, frame i holding i modulo its period, so a heard value tells which
 * frame it came from. Each case makes its SoundFolder first, so that it outlives the mixer and the
 * recordings.
 */
#include "platform/Mixer.hpp"

#include "SoundFolder.hpp"

#include <cmath>
#include <doctest/doctest.h>
#include <fstream>
#include <functional>
#include <random>
#include <sstream>

using namespace platform;

namespace {

// The length is also the name of the file, so sounds of different lengths don't overwrite each
// other.
std::shared_ptr<const Recording> counting(int frames) {
    const std::string name = std::to_string(frames) + ".wav";
    SoundFolder::write(name, frames);
    return Recording::load(name);
}

// Back to the scale of 16 bit samples, where 0.5 is 16384. Rounding hides the small errors of the
// float.
int sampleOf(float heard) { return int(std::lround(heard * 32768)); }

// Voices tell their time in milliseconds, while advance() takes seconds.
constexpr double second = 1000;
constexpr double oneSample = second / Mixer::rate;

} // namespace

TEST_CASE("a voice sounds sample by sample from its first to its last") {
    const SoundFolder folder;
    Mixer mixer;
    Voice voice(mixer, counting(1000));
    voice.play();
    std::vector<float> heard;
    // One frame short of the end, so the voice has to be playing still. The next step of 101
    // frames brings the last one and 100 of silence.
    mixer.advance(999.0 / Mixer::rate, &heard);
    CHECK(voice.playing());
    CHECK(voice.time() == doctest::Approx(999 * oneSample));
    mixer.advance(101.0 / Mixer::rate, &heard);
    CHECK_FALSE(voice.playing());
    // Asking also resets the count, which is why the second call gives 0.
    CHECK(voice.takeEnds() == 1);
    CHECK(voice.takeEnds() == 0);
    CHECK(voice.time() == voice.time());
    bool exact = true;
    // One flag for 1100 samples keeps this to a single check. The vector holds both steps, 999 +
    // 101 frames, and 2 * i is the left side.
    for (int i = 0; i < 1100; ++i) exact &= sampleOf(heard[2 * i]) == (i < 1000 ? i : 0);
    CHECK(exact);
}

TEST_CASE("a voice keeps its place in every state") {
    const SoundFolder folder;
    Mixer mixer;
    Voice voice(mixer, counting(Mixer::rate));
    // The sound is one second long, so the last two places lie before its beginning and behind its
    // end. A voice that doesn't play has to give them back unchanged, even after the mixer moves
    // on.
    for (const double time : {250.123, -40.0, 5000.0}) {
        voice.setTime(time);
        CHECK(voice.time() == time);
        mixer.advance(0.1);
        CHECK(voice.time() == time);
    }
    // Starts at 5000, behind the end: the voice ends at once, and its time isn't pulled back to
    // the length.
    voice.play();
    mixer.advance(0.1);
    CHECK(voice.takeEnds() == 1);
    CHECK(voice.time() == 5000);

    voice.setTime(-40);
    voice.play();
    std::vector<float> heard;
    // Of these 50 ms the first 40 are silence before the beginning, so 10 ms of the sound are
    // played.
    mixer.advance(0.05, &heard);
    CHECK(heard[0] == 0);
    CHECK(voice.time() == doctest::Approx(10));
    voice.setTime(900);
    // The new place can be read at once, before the mixer has moved.
    CHECK(voice.time() == 900);
    mixer.advance(0.2);
    // 900 + 200 would be 1100, but a voice that runs out stops at its length.
    CHECK(voice.time() == second);

    voice.pause();
    voice.play();
    mixer.advance(0.1);
    CHECK_FALSE(voice.playing());
    // The voice had also run out in the 0.2 seconds above and nobody took that end, yet one is
    // reported here and not two.
    CHECK(voice.takeEnds() == 1);
    voice.playFrom(500);
    mixer.advance(0.1);
    CHECK(voice.time() == doctest::Approx(600));
    voice.stop();
    CHECK(voice.time() == 0);
    mixer.advance(1);
    // stop() goes back to the beginning and doesn't count as an end.
    CHECK(voice.takeEnds() == 0);
}

TEST_CASE("a looped voice goes on at its beginning without a gap") {
    const SoundFolder folder;
    Mixer mixer;
    Voice voice(mixer, counting(1000));
    voice.setLooped(true);
    voice.play();
    std::vector<float> heard;
    // Two and a half rounds in a single step: two ends, and a place 500 frames into the third
    // round. A gap of even one sample would shift the comparison below.
    mixer.advance(2500.0 / Mixer::rate, &heard);
    CHECK(voice.playing());
    CHECK(voice.takeEnds() == 2);
    CHECK(voice.time() == doctest::Approx(500 * oneSample));
    bool exact = true;
    for (int i = 0; i < 2500; ++i) exact &= sampleOf(heard[2 * i]) == i % 1000;
    CHECK(exact);
}

TEST_CASE("pitch changes the speed, also of sounds too short for one block") {
    const SoundFolder folder;
    Mixer mixer;
    Voice fast(mixer, counting(Mixer::rate)), tiny(mixer, counting(1));
    fast.setPitch(1.5);
    fast.play();
    // At this pitch the voice passes its end a great many times within one sample of output. The
    // mixer has to get through that without walking round by round, so just the fact that ends
    // were counted is checked.
    tiny.setPitch(1e9);
    tiny.setLooped(true);
    tiny.play();
    mixer.advance(0.5);
    CHECK(fast.time() == doctest::Approx(750));
    // A pitch of 0 holds the voice where it is, without ending or pausing it.
    fast.setPitch(0);
    mixer.advance(0.5);
    CHECK(fast.time() == doctest::Approx(750));
    CHECK(tiny.takeEnds() > 0);
}

// Two tracks of different lengths, one left and one right, through a minute of what game and scripts do to them.
static void compareTracks(Mixer& mixer, const std::function<void()>& frame) {
    Voice music(mixer, counting(90 * Mixer::rate)), vocals(mixer, counting(80 * Mixer::rate));
    music.setPan(-1);
    vocals.setPan(1);
    music.play();
    vocals.play();
    std::mt19937 random(7);
    double furthest = 0;
    for (int i = 0; i < 3600; ++i) {
        if (i % 40 == 0) {
            // Drawn in each round, also where no change of pitch follows. It is 0.5, 1, 1.5 or 2.
            const double pitch = 0.5 + random() % 4 * 0.5;
            switch (random() % 5) {
            case 0: // a jump of both
                music.setTime(random() % 60000);
                // Reads the time back from the music instead of using the random number again, as
                // the game does when it lines up its tracks.
                vocals.setTime(music.time());
                break;
            case 1: // the paused one joins the one that plays on
                vocals.pause();
                vocals.setTime(music.time());
                vocals.play();
                break;
            case 2: // both pause for a while
                music.pause();
                vocals.pause();
                // Lets the pause last for a frame, so that the mixer sees it.
                frame();
                music.play();
                vocals.play();
                break;
            case 3:
                vocals.setTime(music.time());
                break;
            case 4:
                music.setPitch(pitch);
                vocals.setPitch(pitch);
            }
        }
        frame();
        furthest = std::max(furthest, std::abs(music.time() - vocals.time()));
    }
    // What game and scripts read may differ by one sample at most. That the music still plays
    // shows that the comparison didn't run past its end.
    CHECK(furthest <= oneSample);
    CHECK(music.playing());
}

TEST_CASE("two tracks stay together through seeks, pauses and changes of pitch") {
    const SoundFolder folder;
    Mixer mixer;
    std::vector<float> heard;
    compareTracks(mixer, [&] { mixer.advance(1 / 60.0, &heard); });
    int furthest = 0;
    // Both sounds count alike, so the difference of a left and a right sample is the distance of
    // the tracks in frames.
    for (size_t i = 0; i < heard.size(); i += 2) {
        const int apart = std::abs(sampleOf(heard[i]) - sampleOf(heard[i + 1]));
        if (apart < SoundFolder::period / 2) furthest = std::max(furthest, apart); // not across the jump of the counter
    }
    CHECK(furthest <= 1);
}

TEST_CASE("files of every format have their exact length, and whatever else comes is an empty sound") {
    const SoundFolder folder;
    // No multiple of the 1152 frames in a block of MP3, so a length rounded up to whole blocks
    // would show.
    constexpr int frames = 100001;
    const std::pair<const char*, int> formats[] = {{"a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16},
                                                   {"a.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS},
                                                   {"a.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16},
                                                   {"a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III}};
    for (const auto& [name, format] : formats) {
        CAPTURE(name);
        SoundFolder::write(name, frames, format);
        const auto recording = Recording::load(name);
        CHECK(recording->frames == frames);
        recording->keep();
        recording->await(0, frames);
        // Vorbis and MP3 don't give back exact samples, so about 2 percent, or 400, are allowed.
        CHECK(recording->samples()[20000] == doctest::Approx(20000).epsilon(0.02));
    }

    std::vector<float> speakers(6 * frames);
    for (int i = 0; i < frames; ++i) speakers[i * 6 + 5] = 0.5f; // behind the right ear
    // The handle is a temporary and closes the file at the end of this statement, before it is
    // loaded.
    SndfileHandle("a.wav", SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 6, Mixer::rate).writef(speakers.data(), frames);
    const auto right = Recording::load("a.wav");
    right->await(0, frames);
    CHECK(right->channels == 2);
    // Six channels are mixed down to two, so 20000 is the left and 20001 the right sample of frame
    // 10000. The rear right channel has to arrive on the right and hardly at all on the left.
    CHECK(std::abs(right->samples()[20000]) < 200);
    CHECK(right->samples()[20001] == doctest::Approx(16384).epsilon(0.02));

    std::ofstream("text.ogg") << "OggS, or so it says";
    // Loading text, a missing file or a directory gives a recording without frames, not a failure.
    // Looping must not keep such a voice going forever: it ends once.
    for (const char* name : {"text.ogg", "missing.ogg", "."}) {
        CAPTURE(name);
        Mixer mixer;
        Voice voice(mixer, Recording::load(name));
        voice.setLooped(true);
        voice.play();
        mixer.advance(0.01);
        CHECK_FALSE(voice.playing());
        CHECK(voice.takeEnds() == 1);
    }
}

TEST_CASE("of long music only what is played soon takes room, and every jump finds its sample") {
    const SoundFolder folder;
    constexpr int seconds = 60, frames = seconds * Mixer::rate;
    for (const auto& [name, format] : {std::pair<std::string, int>("a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16),
                                       {"a.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS},
                                       {"a.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16},
                                       {"a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III}}) {
        CAPTURE(name);
        std::vector<short> noise(frames);
        std::mt19937 random(5);
        // Each sample leans on the one before, which makes a soft noise. It can't overflow: from
        // 4000, (4000 * 7 + 3999) / 8 is still below 4000. Unlike the counter it doesn't repeat,
        // so a jump that lands elsewhere is noticed.
        for (int i = 1; i < frames; ++i) noise[i] = short((noise[i - 1] * 7 + int(random() % 8000) - 4000) / 8);
        {
            SndfileHandle file(name, SFM_WRITE, format, 1, Mixer::rate);
            for (int i = 0; i < seconds; ++i) file.write(&noise[size_t(i * Mixer::rate)], Mixer::rate);
        }
        // Two recordings of one file: the first is kept complete for comparison, the second is
        // loaded as the voice needs it.
        const auto whole = Recording::load(name), played = Recording::load(name);
        whole->keep();
        whole->await(0, frames);

        Mixer mixer;
        Voice voice(mixer, played);
        int furthest = 0;
        for (int jump = 0; jump < 30; ++jump) {
            // Stays a whole second away from the end, enough for the half second that is heard.
            const int64_t from = int64_t(random() % (seconds - 1)) * Mixer::rate;
            voice.playFrom(double(from) * oneSample);
            std::vector<float> heard;
            // Nothing waits for the samples between the jump and this, so advance() itself has to
            // get them before it mixes.
            mixer.advance(0.5, &heard);
            for (int i = 0; i < Mixer::rate / 2; ++i)
                furthest = std::max(furthest, std::abs(sampleOf(heard[2 * i]) - whole->samples()[from + i]));
        }
        CHECK(furthest <= 1);

        voice.playFrom(40 * second);
        mixer.advance(0.1);
        // Room is given back some time after the voice has moved on, so this allows it about a
        // second.
        for (int i = 0; i < 1000 && played->ready(20 * Mixer::rate, 21 * Mixer::rate); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        CHECK_FALSE(played->ready(20 * Mixer::rate, 21 * Mixer::rate));
        CHECK(played->ready(0, Mixer::rate)); // it can begin again at once
    }
}

TEST_CASE("a damaged file is silent there and nowhere else") {
    const SoundFolder folder;
    SoundFolder::write("broken.flac", 200000, SF_FORMAT_FLAC | SF_FORMAT_PCM_16);
    std::filesystem::resize_file("broken.flac", std::filesystem::file_size("broken.flac") / 2);
    const auto recording = Recording::load("broken.flac");
    recording->keep();
    recording->await(0, recording->frames);
    // The length comes from the header and survives the cut; the missing part is silence.
    CHECK(recording->frames == 200000);
    CHECK(recording->samples()[199999] == 0);

    SoundFolder::write("broken.ogg", 200000, SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    std::filesystem::resize_file("broken.ogg", std::filesystem::file_size("broken.ogg") * 3 / 4);
    const auto shorter = Recording::load("broken.ogg");
    shorter->await(0, shorter->frames);
    // An Ogg file has no length in its header, so here the cut makes the sound shorter. The bound
    // is far below three quarters of 200000.
    CHECK(shorter->frames > 50000);
    CHECK(shorter->samples()[20000] == doctest::Approx(20000).epsilon(0.02));

    constexpr int frames = 1000000;
    SoundFolder::write("scratched.ogg", frames, SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    std::fstream scratch("scratched.ogg", std::ios::in | std::ios::out | std::ios::binary);
    // Flushed because the stream stays open while the file is loaded. The check below looks near
    // the end, far behind the scratch, where the sound has to be right and in its place again.
    scratch.seekp(int64_t(std::filesystem::file_size("scratched.ogg") / 2)) << "scratch" << std::flush;
    const auto scratched = Recording::load("scratched.ogg");
    scratched->keep();
    scratched->await(0, frames);
    CHECK(scratched->samples()[frames - 20000] ==
          doctest::Approx((frames - 20000) % SoundFolder::period).epsilon(0.02));

    // After a jump to where there is nothing, the rest is still found.
    SoundFolder::write("half.flac", frames, SF_FORMAT_FLAC | SF_FORMAT_PCM_16);
    std::filesystem::resize_file("half.flac", std::filesystem::file_size("half.flac") / 2);
    const auto half = Recording::load("half.flac");
    // The order matters: the first frame lies in the part that was cut off and the second in the
    // part that is left.
    for (const int frame : {800000, 320000}) {
        // The bounds are numbers of pieces, with the end not included, so this asks for the one
        // piece around the frame.
        half->hold(frame / Recording::piece, frame / Recording::piece + 1);
        half->await(frame, frame + 1);
    }
    CHECK(half->samples()[800000] == 0);
    CHECK(half->samples()[320000] == 320000 % SoundFolder::period);
}

// Counts the entries that Linux shows for this process. The one for reading the directory itself
// is among them each time, so it doesn't disturb a comparison.
static int64_t openFiles() {
    const std::filesystem::directory_iterator files("/proc/self/fd");
    return std::distance(begin(files), end(files));
}

TEST_CASE("effects leave no files open") {
    const SoundFolder folder;
    SoundFolder::write("effect.wav", Mixer::rate);
    const int64_t before = openFiles();
    // Keeps all the effects alive, so that files can't be closed merely because their recordings
    // are gone.
    std::vector<std::shared_ptr<const Recording>> effects;
    for (int i = 0; i < 100; ++i) effects.push_back(Recording::load("effect.wav"));
    // The files may be closed a little after load() returns, so this waits up to about a second.
    for (int i = 0; i < 1000 && openFiles() > before; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    CHECK(openFiles() <= before);
}

TEST_CASE("behind a damaged place music goes on in time") {
    const SoundFolder folder;
    constexpr int frames = 20 * Mixer::rate;
    std::vector<short> noise(frames);
    std::mt19937 random(5);
    for (short& sample : noise) sample = short(random() % 20000);
    {
        SndfileHandle file("a.ogg", SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 1, Mixer::rate);
        for (int i = 0; i < frames; i += Mixer::rate) file.write(&noise[size_t(i)], Mixer::rate);
    }
    // Decoded from the same Ogg file before it is damaged, so samples can be compared exactly even
    // though Vorbis changes the noise.
    const auto whole = Recording::load("a.ogg");
    whole->keep();
    whole->await(0, frames);
    for (const int percent : {30, 40, 50}) {
        CAPTURE(percent);
        std::filesystem::copy_file("a.ogg", "damaged.ogg", std::filesystem::copy_options::overwrite_existing);
        // Writes six bytes at 30, 40 or 50 percent of the file and closes it at the end of the
        // statement, before the copy is loaded.
        std::fstream("damaged.ogg", std::ios::in | std::ios::out | std::ios::binary)
            .seekp(std::streamoff(std::filesystem::file_size("a.ogg")) * percent / 100)
            .write("damage", 6);
        const auto damaged = Recording::load("damaged.ogg");
        REQUIRE(damaged->frames == frames);
        damaged->keep();
        damaged->await(0, frames);
        int wrong = 0;
        for (int i = 0; i < frames; ++i) wrong += damaged->samples()[i] != whole->samples()[i];
        // The damage must show, but for less than two seconds. If the rest came even one frame
        // early or late, nearly all of the noise behind it would differ.
        CHECK(wrong > 0);
        CHECK(wrong < 2 * Mixer::rate);
    }
}

// The checksum of an Ogg page, without which the damage in it wouldn't get as far as the decoder.
static void seal(std::string& file, size_t page) {
    const auto byte = [&](size_t i) { return uint8_t(file[page + i]); };
    // A page has 27 bytes of header, the last of which says how many lengths follow, and then the
    // data. With two lengths of 255 and 10 that makes 27 + 2 + 265 = 294 bytes.
    size_t size = 27 + byte(26);
    for (size_t i = 27; i < size_t(27 + byte(26)); ++i) size += byte(i);
    // The checksum is taken with its own field at zero, so the old one has to go first.
    std::fill_n(file.begin() + ptrdiff_t(page) + 22, 4, '\0');
    uint32_t sum = 0;
    for (size_t i = 0; i < size; ++i) {
        sum ^= uint32_t(byte(i)) << 24;
        // The highest bit leaves first and decides whether the polynomial is applied.
        for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7 : 0);
    }
    // Stored with the lowest byte first.
    for (int i = 0; i < 4; ++i) file[page + 22 + size_t(i)] = char(sum >> 8 * i);
}

TEST_CASE("music whose codebook is broken is silent") {
    const SoundFolder folder;
    SoundFolder::write("a.ogg", 200000, SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    std::stringstream content;
    content << std::ifstream("a.ogg", std::ios::binary).rdbuf();
    std::string file = content.str();
    // Finds the Vorbis header with the codebooks. One flipped bit in it is enough, and the search
    // backwards then gives the page it belongs to.
    const size_t setup = file.find("\5vorbis");
    file[setup + 250] ^= 1;
    seal(file, file.rfind("OggS", setup));
    std::ofstream("a.ogg", std::ios::binary) << file;
    const auto recording = Recording::load("a.ogg");
    // The length can be told without the codebooks, so a broken one leaves it alone and takes away
    // just the sound.
    CHECK(recording->frames == 200000);
    recording->keep();
    recording->await(0, recording->frames);
    CHECK(recording->samples()[100000] == 0);
}

// In real time, with another thread that mixes: SDL writes what a player would hear into a file.
TEST_CASE("tracks stay together on a sound device and without one") {
    const SoundFolder folder;
    setenv("SDL_DISKAUDIOFILE", "heard.raw", 1);
    for (const char* driver : {"disk", "none"}) {
        CAPTURE(driver);
        setenv("SDL_AUDIODRIVER", driver, 1);
        Mixer mixer;
        // There is no driver called none, so the second round runs without a device. The voices
        // still have to move on and stay together then.
        CHECK(mixer.open() == (driver == std::string("disk")));
        // Each frame hands its changes over together and then sleeps, while the mixing goes on
        // elsewhere.
        compareTracks(mixer, [&] {
            mixer.commit();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        });
    }
    // The mixers are gone by now, so the device is closed and its file can be read.
    unsetenv("SDL_AUDIODRIVER");

    // On a busy machine one may be silent until its samples are there, and rings for some at the edges of that.
    std::ifstream file("heard.raw", std::ios::binary);
    int together = 0, apart = 0;
    // The device gets pairs of floats, left before right.
    for (float pair[2]; file.read(reinterpret_cast<char*>(pair), sizeof pair);) {
        const int difference = std::abs(sampleOf(pair[0]) - sampleOf(pair[1]));
        if (pair[0] == 0 || pair[1] == 0 || difference >= SoundFolder::period / 2) continue;
        ++(difference <= 1 ? together : apart);
    }
    // Less than one pair in a thousand may differ. If nothing was heard, 0 < 0 fails, so silence
    // doesn't pass.
    CHECK(apart < together / 1000);
}
