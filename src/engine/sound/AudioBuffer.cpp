/*
 * Hands out the 16-bit samples of a recording byte by byte.
 */
#include "engine/sound/AudioBuffer.hpp"

int64_t Bytes::get_length() const { return recording->samples() ? 2 * recording->channels * recording->frames : 0; }

int Bytes::getUInt16(int byte) const {
    if (byte < 0 || byte + int64_t{1} >= get_length()) return 0;
    // With 2 channels, byte 11 is in frame 2 and byte 12 in frame 3, hence two frames are awaited.
    const int64_t frame = byte / 2 / recording->channels;
    recording->await(frame, frame + 2);
    const auto at = [this](int place) { return uint16_t(recording->samples()[place / 2]) >> place % 2 * 8 & 255; };
    return at(byte) | at(byte + 1) << 8;
}

CLASS(Bytes, "Bytes", Object) { MEMBERS(length, getUInt16); }
CLASS(AudioBuffer, "AudioBuffer", Object) { MEMBERS(channels, sampleRate, data); }
