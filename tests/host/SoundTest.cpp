#include "host/Sound.h"

#include "host/Assets.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>
#include <vorbis/vorbisenc.h>

#include <numbers>
#include <thread>

namespace host::sound {
namespace {

constexpr int kRate = 8000;

template <class T>
void Put(std::string& out, T value) {
    out.append(reinterpret_cast<const char*>(&value), sizeof value);
}

std::string MakeWav(int frames) {
    std::string wav = "RIFF";
    Put<std::uint32_t>(wav, static_cast<std::uint32_t>(36 + frames * 2));
    wav += "WAVEfmt ";
    Put<std::uint32_t>(wav, 16);
    Put<std::uint16_t>(wav, 1);
    Put<std::uint16_t>(wav, 1);
    Put<std::uint32_t>(wav, kRate);
    Put<std::uint32_t>(wav, kRate * 2);
    Put<std::uint16_t>(wav, 2);
    Put<std::uint16_t>(wav, 16);
    wav += "data";
    Put<std::uint32_t>(wav, static_cast<std::uint32_t>(frames * 2));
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
    write(true);
    float* samples = vorbis_analysis_buffer(&encoder, frames)[0];
    for (int i = 0; i < frames; i++)
        samples[i] = std::sin(static_cast<float>(i) * 0.2f) / 2;
    vorbis_analysis_wrote(&encoder, frames);
    vorbis_analysis_wrote(&encoder, 0);
    while (vorbis_analysis_blockout(&encoder, &block) == 1) {
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder, &packet);)
            ogg_stream_packetin(&stream, &packet);
    }
    write(true);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

class SoundTest : public testing::Test {
  protected:
    SoundTest() {
        const std::string folder = folder_.Path().string();
        files::Write(folder + "/second.wav", MakeWav(kRate));
        files::Write(folder + "/tune.ogg", MakeOgg(kRate * 2));
        files::Write(folder + "/blip.wav", MakeWav(kRate / 100));
        files::Write(folder + "/broken.ogg", MakeOgg(kRate).substr(0, 1000));
        files::Write(folder + "/text.wav", "no sound");
        assets::Open(folder);
    }

    support::TempFolder folder_;
};

void Pass(int ms) {
    clock::Advance(clock::kTicksPerSecond / 1000 * ms);
}

TEST_F(SoundTest, LoadsBothKindsAndRefusesTheRest) {
    EXPECT_FLOAT_EQ(Seconds(Load("second")), 1);
    EXPECT_FLOAT_EQ(Seconds(Load("tune")), 2);
    for (const char* name : {"missing", "broken", "text"})
        EXPECT_EQ(Load(name), nullptr) << name;
}

TEST_F(SoundTest, ADeviceHearsEverySoundToItsEnd) {
    setenv("ALSOFT_DRIVERS", "null", 1);
    Open(false);
    Source blip, tune;
    blip.SetClip(Load("blip"));
    tune.SetClip(Load("tune"));
    tune.SetLoop(true);
    tune.Play();
    for (int i = 0; i < 3; i++) {
        blip.Play();
        EXPECT_TRUE(blip.IsPlaying());
        while (blip.IsPlaying())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    tune.SetPosition(1.9f);
    while (tune.Position() > 1)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(tune.IsPlaying());
    Close();
    EXPECT_TRUE(tune.IsPlaying());
}

TEST_F(SoundTest, SilentSoundsGoOnByTheClock) {
    clock::UseVirtual(0);
    Source source;
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    source.SetClip(Load("second"));
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    Pass(250);
    EXPECT_FLOAT_EQ(source.Position(), 0.25f);
    source.SetPitch(2);
    Pass(250);
    EXPECT_FLOAT_EQ(source.Position(), 0.75f);
    Pass(250);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(source.Position(), 0);

    source.SetPitch(1);
    source.SetLoop(true);
    source.Play();
    Pass(2250);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_FLOAT_EQ(source.Position(), 0.25f);
    source.SetPosition(0.5f);
    source.SetLoop(false);
    Pass(499);
    EXPECT_TRUE(source.IsPlaying());
    Pass(1);
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    Pass(100);
    source.Stop();
    Pass(100);
    EXPECT_EQ(source.Position(), 0);
    source.Play();
    source.SetClip(nullptr);
    EXPECT_FALSE(source.IsPlaying());
    clock::UseReal();
}

}  // namespace
}  // namespace host::sound
