/*
 * Checks sounds in two ways. With a device opened, OpenAL Soft plays into a wave file, in real
 * time, and the test looks at what was written. Without one, a source reckons its position from
 * the clock, which the tests move by hand. Tests with a device that also ask for positions must
 * move both times along, by sleeping and by calling Pass.
 */
#include "host/Sound.h"

#include "host/Assets.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "tests/support/OwnProcess.h"
#include "tests/support/SoundFiles.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <thread>
#include <vector>

namespace host::sound {
namespace {

using support::MakeOgg, support::MakeWav;

constexpr int kRate = support::kSoundRate, kDeviceRate = 44100;

/// The sound library reads its configuration once.
[[maybe_unused]] const bool kOpensOnce = support::needsOwnProcess = true;

class SoundTest : public testing::Test {
  protected:
    SoundTest() {
        const std::string folder = folder_.Path().string();
        files::Write(folder + "/second.wav", MakeWav(kRate));
        files::Write(folder + "/tune.ogg", MakeOgg(kRate * 2));
        files::Write(folder + "/blip.wav", MakeWav(kRate / 100));
        // The start of a real file, so it is recognized as Ogg but ends too early.
        files::Write(folder + "/broken.ogg", MakeOgg(kRate).substr(0, 1000));
        files::Write(folder + "/text.wav", "no sound");
        assets::Open(folder);
    }
    // The clock is shared by the whole process, so a virtual one must not remain for the next
    // test.
    ~SoundTest() override { clock::UseReal(); }

    /// The device writes down what it plays.
    static void SetUpTestSuite() {
        files::Write("device.conf",
                     "drivers = wave\nsample-type = int16\nchannels = mono\n"
                     "frequency = 44100\n[wave]\nfile = heard.wav\n");
        // Set before the first test opens the device, because a later change would not be read.
        setenv("ALSOFT_CONF", "device.conf", 1);
    }
    /// From the first sound to the last.
    static std::vector<std::int16_t> Heard() {
        constexpr std::string_view kData = "data";
        const std::vector<std::uint8_t> file = files::Read("heard.wav").value();
        const auto data = std::search(file.begin(), file.end(), kData.begin(), kData.end()) + 4;
        std::vector<std::int16_t> samples(static_cast<std::size_t>(file.end() - data) / 2);
        std::memcpy(samples.data(), &*data, samples.size() * 2);
        // Drops the quiet tail, so that the end of the vector is the end of the sound and its last
        // samples can be judged.
        while (!samples.empty() && std::abs(samples.back()) < 8)  // the device's own noise
            samples.pop_back();
        return samples;
    }

    support::TempFolder folder_;
};

// Moves the virtual clock alone. A device that is playing does not notice it.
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
    Open(false);
    clock::UseVirtual(0);  // the device plays by its own
    Source blip, tune;
    blip.SetClip(Load("blip"));
    tune.SetClip(Load("tune"));
    tune.SetLoop(true);
    tune.Play();
    for (int i = 0; i < 3; i++) {
        blip.Play();
        EXPECT_TRUE(blip.IsPlaying());
        // The clip lasts 10 ms. Clock and real time advance together here, so the source can end
        // whichever of the two it goes by.
        for (; blip.IsPlaying(); Pass(1))
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    SetPaused(true);
    blip.Play();
    // Ten times the length of the clip, so a source that went on during the pause would have ended
    // by now.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_TRUE(blip.IsPlaying());
    SetPaused(false);
    for (; blip.IsPlaying(); Pass(1))
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // 1.9 s and the 200 ms that pass make 2.1 s, which in a loop of 2 s is 0.1 s.
    tune.SetPosition(1.9f);
    Pass(200);
    EXPECT_FLOAT_EQ(tune.Position(), 0.1f);
    EXPECT_TRUE(tune.IsPlaying());
    Close();
    // Closing the device does not end a sound: the source goes on without being heard.
    EXPECT_TRUE(tune.IsPlaying());
}

TEST_F(SoundTest, WhatEndsInItsMidstFades) {
    // The sound is cut off once by Stop and once by closing the device while it plays. Both must
    // fade out, as a sudden end would click.
    for (const bool isStopped : {true, false}) {
        Open(false);
        Source source;
        source.SetClip(Load("second"));
        source.Play();
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        if (isStopped) {
            source.Stop();
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        Close();
        // Read after Close, when the device has finished writing the file.
        const std::vector<std::int16_t> heard = Heard();
        ASSERT_GT(std::ssize(heard), kDeviceRate / 10);
        // The loudest of the last 88 samples, or 2 ms, must stay below a quarter of the loudest of
        // all. The check before it makes sure that at least a tenth of a second was heard.
        const int end = *std::max_element(heard.end() - kDeviceRate / 500, heard.end());
        EXPECT_LT(end, *std::ranges::max_element(heard) / 4) << "stopped: " << isStopped;
    }
}

TEST_F(SoundTest, SilentSoundsGoOnByTheClock) {
    clock::UseVirtual(0);
    Source source;
    // Without a clip Play does nothing, and the clip set afterwards does not start by itself.
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    source.SetClip(Load("second"));
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    Pass(250);
    EXPECT_FLOAT_EQ(source.Position(), 0.25f);
    // A changed pitch counts from now on: 0.25 s at normal speed and 250 ms at double speed make
    // 0.75 s. The next 250 ms would reach 1.25 s, past the end, so the source stops and goes back
    // to 0.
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
    // Half a second is left without the loop. After 499 ms it still plays, and the last
    // millisecond ends it exactly at its length.
    source.SetPosition(0.5f);
    source.SetLoop(false);
    Pass(499);
    EXPECT_TRUE(source.IsPlaying());
    Pass(1);
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    Pass(100);
    SetPaused(true);
    // Time in a pause does not count. The 100 ms before and after it make 0.2 s.
    Pass(5000);
    EXPECT_TRUE(source.IsPlaying());
    SetPaused(false);
    Pass(100);
    EXPECT_FLOAT_EQ(source.Position(), 0.2f);
    source.Stop();
    Pass(100);
    EXPECT_EQ(source.Position(), 0);
    source.Play();
    source.SetClip(nullptr);
    EXPECT_FALSE(source.IsPlaying());
}

}  // namespace
}  // namespace host::sound
