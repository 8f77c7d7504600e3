/*
 * Makes short mono sound files in memory, as strings of bytes. MakeWav writes the header field by
 * field and then 16-bit samples; MakeOgg has libvorbis encode a sine and gathers the Ogg pages.
 */
#include "tests/support/SoundFiles.h"

#include <vorbis/vorbisenc.h>

#include <cmath>
#include <cstdint>

namespace support {
namespace {

constexpr int kRate = kSoundRate;

// Copies the value's bytes in the machine's own order; WAV wants the lowest first. The type fixes
// the width of the field, so callers name it.
template <class T>
void Put(std::string& out, T value) {
    out.append(reinterpret_cast<const char*>(&value), sizeof value);
}

}  // namespace

std::string MakeWav(int frames) {
    std::string wav = "RIFF";
    // Counts what follows this field: 4 bytes for "WAVE", 24 for the format chunk, 8 for the data
    // chunk's head, then the samples. 100 frames give 236.
    Put<std::uint32_t>(wav, static_cast<std::uint32_t>(36 + frames * 2));
    wav += "WAVEfmt ";
    Put<std::uint32_t>(wav, 16);
    Put<std::uint16_t>(wav, 1);
    Put<std::uint16_t>(wav, 1);
    Put<std::uint32_t>(wav, kRate);
    // Bytes per second: 8000 samples of 2 bytes are 16000.
    Put<std::uint32_t>(wav, kRate * 2);
    Put<std::uint16_t>(wav, 2);
    Put<std::uint16_t>(wav, 16);
    wav += "data";
    Put<std::uint32_t>(wav, static_cast<std::uint32_t>(frames * 2));
    // A ramp from 0 to 4900 that starts over every 50 samples.
    for (int i = 0; i < frames; i++)
        Put(wav, static_cast<std::int16_t>(i % 50 * 100));
    return wav;
}

std::string MakeOgg(int frames) {
    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, 1, kRate, 0.1f);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state encoder;
    vorbis_analysis_init(&encoder, &info);
    vorbis_block block;
    vorbis_block_init(&encoder, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    std::string file;
    // Flushing also puts out a page that is not full; pageout waits until enough has gathered.
    const auto write = [&](bool isLast) {
        ogg_page page;
        while (isLast ? ogg_stream_flush(&stream, &page) : ogg_stream_pageout(&stream, &page)) {
            file.append(reinterpret_cast<const char*>(page.header),
                        static_cast<std::size_t>(page.header_len));
            file.append(reinterpret_cast<const char*>(page.body), static_cast<std::size_t>(page.body_len));
        }
    };
    ogg_packet headers[3];
    vorbis_analysis_headerout(&encoder, &comment, &headers[0], &headers[1], &headers[2]);
    for (ogg_packet& header : headers)
        ogg_stream_packetin(&stream, &header);
    // Vorbis in Ogg needs its audio to begin on a fresh page, so the headers are flushed first.
    write(true);
    float* samples = vorbis_analysis_buffer(&encoder, frames)[0];
    for (int i = 0; i < frames; i++)
        samples[i] = std::sin(static_cast<float>(i) * 0.2f) / 2;
    vorbis_analysis_wrote(&encoder, frames);
    // Zero samples tell the encoder that the sound ends here.
    vorbis_analysis_wrote(&encoder, 0);
    while (vorbis_analysis_blockout(&encoder, &block) == 1) {
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder, &packet);)
            ogg_stream_packetin(&stream, &packet);
    }
    write(true);
    // Cleared in reverse, with info last, because the encoder refers to it.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

}  // namespace support
