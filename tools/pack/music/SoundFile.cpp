#include "tools/pack/music/SoundFile.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <span>

namespace pack::music {
namespace {

class OggWriter {
  public:
    OggWriter() {
        vorbis_info_init(&info_);
        if (vorbis_encode_init_vbr(&info_, 1, kRate, 0.5f) != 0)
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
        TakePages(ogg_stream_flush);
    }
    ~OggWriter() {
        ogg_stream_clear(&stream_);
        vorbis_block_clear(&block_);
        vorbis_dsp_clear(&encoder_);
        vorbis_info_clear(&info_);
    }
    OggWriter(const OggWriter&) = delete;
    OggWriter& operator=(const OggWriter&) = delete;

    /// Nothing means the end.
    void Write(std::span<const float> samples) {
        const auto count = static_cast<int>(samples.size());
        if (count > 0) std::ranges::copy(samples, vorbis_analysis_buffer(&encoder_, count)[0]);
        vorbis_analysis_wrote(&encoder_, count);
        while (vorbis_analysis_blockout(&encoder_, &block_) == 1) {
            vorbis_analysis(&block_, nullptr);
            vorbis_bitrate_addblock(&block_);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder_, &packet);)
                ogg_stream_packetin(&stream_, &packet);
        }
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

port::Bytes EncodeWav(const Samples& samples) {
    port::Bytes file;
    const auto number = [&](std::size_t value, int bytes) {
        for (int i = 0; i < bytes; i++)
            file.push_back(static_cast<std::uint8_t>(value >> 8 * i));
    };
    const auto word = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
    word("RIFF"), number(36 + samples.size() * 2, 4), word("WAVEfmt "), number(16, 4);
    number(1, 2), number(1, 2), number(kRate, 4), number(kRate * 2, 4), number(2, 2), number(16, 2);
    word("data"), number(samples.size() * 2, 4);
    for (const float sample : samples)
        number(static_cast<std::size_t>(std::lround(sample * 32767)), 2);
    return file;
}

port::Bytes EncodeOgg(const Samples& samples) {
    constexpr std::size_t kPortion = 4096;
    OggWriter writer;
    for (std::size_t at = 0; at < samples.size(); at += kPortion)
        writer.Write(std::span(samples).subspan(at, std::min(kPortion, samples.size() - at)));
    writer.Write({});
    return std::move(writer.file);
}

}  // namespace pack::music
