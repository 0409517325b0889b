// tankman talks before the songs of week 7. His mouth follows the words, which nobody ever hears: he speaks in
// trumpets.
#include "figures/Tankman.hpp"
#include "kit/Puppet.hpp"
#include <cctype>

using namespace art;

namespace {

// A figure before a sign of the text changes his gesture.
const std::pair<const char*, const char*> speeches[] = {
    {"TANK TALK 1 P1", "2Well, well, well! 1What have we here?0"},
    {"TANK TALK 1 P2", "5A fox with a microphone! 1So small! 3Band! Hear, hear! "
                       "6Ha, ha! 0Then show me what you can do."},
    {"TANK TALK 2", "2Attention! 0Chins up, tails down. 1You, on the loudspeaker: lovely hat! "
                    "4And you, my little friend... 5I wrote this march myself. 2It has forty-two bars! "
                    "6Nobody ever got past the third. 0Ready?"},
    {"TANK TALK 3 P1 UNCUT",
     "0So. You are still here. 4I must admit: my feet are tapping. 5Mine! "
     "2But a parade has one captain, and one captain only! 1Go home, little fox, with my thanks. "
     "0No? 3Band! He says no! 6Ha, ha, ha! 2Then there is nothing for it. Load the confetti! "
     "1Ready... and a one, and a two..."},
    {"TANK TALK 3 P2 UNCUT",
     "5Oh! 4Look who it is. The courier! 1You are late with my letters. 0And you stand on a lady's "
     "loudspeaker. 3Band! Do not wave at him! 2Very well. One more song. The long one! "
     "6And whoever is still singing at the end 5may carry the flag. 0Music!"},
};

// 0 at ease, 1 welcoming, 2 declaiming, 3 to his band, 4 in confidence, 5 moved, 6 laughing.
Pose gesture(int number) {
    const Pose idle = tankmanPose(Dir::Idle);
    // Starts as the idle pose, so 0 and digits without a case leave him at ease, and the cases
    // that set single fields keep the rest of it.
    Pose s = idle;
    switch (number) {
    case 1:
        s = blend(idle, tankmanPose(Dir::Front), .7);
        break;
    case 2:
        s = blend(idle, tankmanPose(Dir::Up), .9);
        break;
    case 3:
        s = blend(idle, tankmanPose(Dir::Back), .7);
        break;
    case 4:
        s.bend = 16, s.nod = -6, s.look = {.9, .3}, s.lid = .2, s.step = 24;
        s.back = {{62, -216}, -40, Hand::Open, 40};
        break;
    case 5:
        s.bend = -6, s.nod = 12, s.brow = 1, s.lid = .3;
        s.back = {{16, -176}, 0, Hand::Open, 40};
        break;
    case 6:
        s.bend = -12, s.nod = 16, s.squash = 1.03, s.eyes = Eyes::Happy, s.ears = 20;
        s.back = {{-20, -130}, 0, Hand::Fist, 44};
        break;
    }
    return s;
}

Mouth shape(char vowel) {
    switch (vowel) {
    case 'a':
        return Mouth::Ah;
    case 'o':
    case 'u':
        return Mouth::Oh;
    // Takes e, i and y.
    default:
        return Mouth::Ee;
    }
}

// Turns a text into frames, sign by sign. Pictures are shared among all speeches, so a gesture
// with a given mouth is drawn once, however often it returns.
class Speaker {
public:
    void speak(const std::string& symbol, const std::string& text) {
        int number = 0;
        for (size_t i = 0; i < text.size(); i++) {
            const char c = char(std::tolower(text[i]));
            // Two vowels in a row are one sound, and the second adds nothing. In "You" the y and
            // the o open the mouth while the u is passed over; y is missing from this list, so it
            // does not silence the o. Testing `i` first keeps the look back inside the text.
            const bool followed = i && std::string("aeiou").find(char(std::tolower(text[i - 1]))) != std::string::npos;
            // The new number is kept for the signs that follow. "0Ready?" gives the three steps of
            // the turn, then 3 frames for e, 3 for y and 5 for the question mark; the a after e
            // and the consonants take no time.
            if (std::isdigit(c)) turnTo(symbol, number = c - '0');
            else if (std::string("aeiouy").find(c) != std::string::npos && !followed) show(symbol, number, shape(c), 3);
            else if (c == ' ') show(symbol, number, Mouth::Smile, 1);
            else if (c == ',' || c == ':') show(symbol, number, Mouth::Smile, 3);
            else if (c == '.' || c == '!' || c == '?') show(symbol, number, Mouth::Grin, 5);
        }
    }
    void write(const std::filesystem::path& folder) const { puppet.write(folder); }

private:
    // Into the gesture as the singers do: hit, overshoot, settle.
    void turnTo(const std::string& symbol, int number) {
        // Each turn sets out from the idle pose, whatever the gesture before it was.
        for (int frame = 0; frame < 3; frame++) puppet.show(symbol, {{picture(number, Mouth::Grin, frame)}});
    }
    void show(const std::string& symbol, int number, Mouth mouth, int frames) {
        // SING_FRAMES asks for the pose after the movement has come to rest.
        puppet.show(symbol, {{picture(number, mouth, SING_FRAMES)}}, frames);
    }
    size_t picture(int number, Mouth mouth, int frame) {
        // All that changes the picture has to be in the key; anything left out would bring back a
        // wrong one.
        const auto key = std::tuple(number, mouth, frame);
        if (const auto known = pictures.find(key); known != pictures.end()) return known->second;
        Pose pose = sing(tankmanPose(Dir::Idle), gesture(number), frame);
        // Set after the movement is worked out, so that the mouth follows the text and not the
        // gesture.
        pose.mouth = mouth;
        const auto draw = [&](cairo_t* cr) {
            const Point soles{-219, 385}; // puts him where he stands during the song
            // The shadow comes first, to lie beneath his feet.
            oval(soles.x, soles.y, 110, 14).trace(cr);
            setColor(cr, hex(0x2B1238, .42));
            cairo_fill(cr);
            stand(cr, soles, [&](Pen& pen) { tankman(pen, pose); });
        };
        return pictures[key] = puppet.piece(draw, 560);
    }

    Puppet puppet;
    std::map<std::tuple<int, Mouth, int>, size_t> pictures;
};

} // namespace

void draw(const std::filesystem::path& assets) {
    // A single speaker for all texts, written once at the end, when every speech has added its
    // frames.
    Speaker captain;
    for (const auto& [symbol, text] : speeches) captain.speak(symbol, text);
    captain.write(assets / "shared/images/cutscenes/tankman");
}
