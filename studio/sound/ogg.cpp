/*
 * Encodes a stereo sound as Ogg Vorbis. Samples go to the analysis in chunks and come back as
 * blocks, blocks become packets, packets fill pages, and pages go to the file. The library structs
 * that carry this state belong to one Encoder, made for a single write: headers first, then sound,
 * then the end mark.
 */
#include "ogg.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <stdexcept>
#include <vorbis/vorbisenc.h>

namespace {

constexpr float quality = .3f;
constexpr int streamNumber = 1; // usually drawn at random; a fixed one makes identical builds

class Encoder {
public:
    explicit Encoder(const std::filesystem::path& file)
        : file(file)
        , out(file, std::ios::binary) {
        vorbis_info_init(&info);
        if (vorbis_encode_init_vbr(&info, 2, rate, quality)) throw std::runtime_error("the Vorbis encoder refuses");
        vorbis_comment_init(&comment);
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, streamNumber);
    }
    ~Encoder() {
        // Cleared in the reverse order of their making: the block refers to the state and the
        // state to info, so info goes last.
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }
    Encoder(const Encoder&) = delete;

    void write(const Stereo& sound) {
        headers();
        for (size_t start = 0; start < sound.size(); start += chunk) {
            // The last chunk may be short: 10000 samples go in as 4096, 4096 and 1808.
            const size_t count = std::min(chunk, sound.size() - start);
            float** buffer = vorbis_analysis_buffer(&state, chunk);
            std::copy_n(&sound.left[start], count, buffer[0]);
            std::copy_n(&sound.right[start], count, buffer[1]);
            vorbis_analysis_wrote(&state, int(count));
            encode();
        }
        // Zero samples mean the end of the stream. Without them the encoder would hold back its
        // last blocks and the final page.
        vorbis_analysis_wrote(&state, 0);
        encode();
        // A stream keeps its failure, so this one check also catches a file that didn't open and
        // any earlier write that failed.
        if (!out.flush()) throw std::runtime_error(fmt::format("{}: cannot write it", file.string()));
    }

private:
    static constexpr size_t chunk = 4096;
    std::filesystem::path file;
    std::ofstream out;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;

    void headers() { // on pages of their own
        ogg_packet packets[3];
        vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
        for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
        // Flushing gives out pages that aren't full yet, so the sound begins on a fresh page, as
        // Vorbis in Ogg demands.
        ogg_page page;
        while (ogg_stream_flush(&stream, &page)) write(page);
    }

    void encode() {
        ogg_packet packet;
        ogg_page page;
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) write(page);
            }
        }
    }

    void write(const ogg_page& page) {
        out.write(reinterpret_cast<const char*>(page.header), page.header_len);
        out.write(reinterpret_cast<const char*>(page.body), page.body_len);
    }
};

} // namespace

void writeOgg(const std::filesystem::path& file, const Stereo& sound) {
    std::filesystem::create_directories(file.parent_path());
    Encoder(file).write(sound);
}
