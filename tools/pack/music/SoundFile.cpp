/*
 * Encodes channels of float samples into the bytes of a sound file. EncodeWav writes a header and
 * 16-bit samples by itself; EncodeOgg feeds portions to OggWriter, which owns the libvorbis and
 * libogg state and gathers finished pages in its file. An empty Write has to come last to end the
 * stream. Both take the length from the first channel, so there must be one, and the others must
 * be at least as long.
 */
#include "tools/pack/music/SoundFile.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>

namespace pack::music {
namespace {

class OggWriter {
  public:
    explicit OggWriter(std::size_t channels) {
        vorbis_info_init(&info_);
        if (vorbis_encode_init_vbr(&info_, static_cast<long>(channels), kRate, 0.5f) != 0)
            throw std::runtime_error("no Vorbis encoder");
        vorbis_analysis_init(&encoder_, &info_);
        vorbis_block_init(&encoder_, &block_);
        ogg_stream_init(&stream_, 1);

        vorbis_comment comment;
        vorbis_comment_init(&comment);
        ogg_packet headers[3];
        vorbis_analysis_headerout(&encoder_, &comment, &headers[0], &headers[1], &headers[2]);
        for (ogg_packet& header : headers)
            ogg_stream_packetin(&stream_, &header);
        vorbis_comment_clear(&comment);
        // Flushed so that the sound begins on a new page, as Ogg Vorbis demands.
        TakePages(ogg_stream_flush);
    }
    // Clears in the reverse order of the setup; info_ goes last because the encoder refers to it.
    ~OggWriter() {
        ogg_stream_clear(&stream_);
        vorbis_block_clear(&block_);
        vorbis_dsp_clear(&encoder_);
        vorbis_info_clear(&info_);
    }
    OggWriter(const OggWriter&) = delete;
    OggWriter& operator=(const OggWriter&) = delete;

    /// Nothing means the end.
    void Write(const Channels& channels, std::size_t from, int count) {
        if (count > 0) {
            float** const buffer = vorbis_analysis_buffer(&encoder_, count);
            for (std::size_t i = 0; i < channels.size(); i++)
                std::copy_n(&channels[i][from], count, buffer[i]);
        }
        // A count of 0 tells libvorbis that the stream ends, so the loop below also receives the
        // closing block.
        vorbis_analysis_wrote(&encoder_, count);
        while (vorbis_analysis_blockout(&encoder_, &block_) == 1) {
            vorbis_analysis(&block_, nullptr);
            vorbis_bitrate_addblock(&block_);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder_, &packet);)
                ogg_stream_packetin(&stream_, &packet);
        }
        // While sound still comes, pages leave when they are full; at the end the rest is forced
        // out.
        TakePages(count > 0 ? ogg_stream_pageout : ogg_stream_flush);
    }

    port::Bytes file;

  private:
    void TakePages(int (*next)(ogg_stream_state*, ogg_page*)) {
        for (ogg_page page; next(&stream_, &page);) {
            file.insert(file.end(), page.header, page.header + page.header_len);
            file.insert(file.end(), page.body, page.body + page.body_len);
        }
    }

    vorbis_info info_;
    vorbis_dsp_state encoder_;
    vorbis_block block_;
    ogg_stream_state stream_;
};

}  // namespace

port::Bytes EncodeWav(const Channels& channels) {
    // Two channels of 100 frames make 4 bytes a frame and 400 in all, so the RIFF size is 436.
    const std::size_t frames = channels[0].size(), frameSize = channels.size() * 2, size = frames * frameSize;
    port::Bytes file;
    // Lowest byte first: 258 in two bytes becomes 2, 1.
    const auto number = [&](std::size_t value, int bytes) {
        for (int i = 0; i < bytes; i++)
            file.push_back(static_cast<std::uint8_t>(value >> 8 * i));
    };
    const auto word = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
    word("RIFF"), number(36 + size, 4), word("WAVEfmt "), number(16, 4);
    number(1, 2), number(channels.size(), 2), number(kRate, 4), number(kRate * frameSize, 4);
    number(frameSize, 2), number(16, 2), word("data"), number(size, 4);
    for (std::size_t i = 0; i < frames; i++) {
        // The low two bytes of a negative number are its two's complement: -1 gives -32767,
        // written as 01 80 in hexadecimal. Samples beyond -1 to 1 would wrap around.
        for (const Samples& channel : channels)
            number(static_cast<std::size_t>(std::lround(channel[i] * 32767)), 2);
    }
    return file;
}

port::Bytes EncodeOgg(const Channels& channels) {
    constexpr std::size_t kPortion = 4096;
    OggWriter writer(channels.size());
    // 10000 frames go out as 4096, 4096 and 1808.
    for (std::size_t at = 0, left; (left = channels[0].size() - at) > 0; at += std::min(kPortion, left))
        writer.Write(channels, at, static_cast<int>(std::min(kPortion, left)));
    writer.Write(channels, 0, 0);
    // A member isn't moved by a plain return, which would copy the whole file.
    return std::move(writer.file);
}

}  // namespace pack::music
