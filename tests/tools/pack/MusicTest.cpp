#include "host/Files.h"
#include "tests/support/PackedContent.h"
#include "tools/pack/music/Mixer.h"

#include <gtest/gtest.h>
#include <vorbis/vorbisfile.h>

#include <cmath>
#include <cstring>
#include <set>

namespace pack::music {
namespace {

Score ReadScore(const std::string& text) {
    const auto lines = ParseLines("t.txt", "instrument sine partials:1 home:c4\n" + text);
    return Songbook(lines).Read(lines[0], "t");
}

Samples DecodeOgg(const std::string& path) {
    OggVorbis_File file;
    Samples samples;
    if (ov_fopen(path.c_str(), &file) != 0) return samples;
    float** channels = nullptr;
    for (long count; (count = ov_read_float(&file, &channels, 4096, nullptr)) > 0;)
        samples.insert(samples.end(), channels[0], channels[0] + count);
    ov_clear(&file);
    return samples;
}

Samples DecodeWav(const std::string& path) {
    const auto file = host::files::Read(path).value();
    Samples samples;
    for (std::size_t at = 44; at + 1 < file.size(); at += 2)
        samples.push_back(static_cast<std::int16_t>(file[at] | file[at + 1] << 8) / 32768.f);
    return samples;
}

/// As the game gets them.
std::map<std::string, Samples> Packed(std::string_view extension, Samples (*decode)(const std::string&)) {
    const std::string folder = support::PackedContent() + "/sound/";
    std::map<std::string, Samples> sounds;
    for (const std::string& name : host::files::List(folder)) {
        if (name.ends_with(extension)) sounds[name] = decode(folder + name);
    }
    return sounds;
}

/// Of the loudest stretch of that length.
double Decibels(const Samples& samples, std::size_t stretch) {
    double sum = 0, most = 0;
    for (std::size_t i = 0; i < samples.size(); i++) {
        sum += samples[i] * samples[i] - (i < stretch ? 0 : samples[i - stretch] * samples[i - stretch]);
        most = std::max(most, sum);
    }
    return 10 * std::log10(most / static_cast<double>(stretch));
}

float Peak(const Samples& samples) {
    return std::max(std::ranges::max(samples), -std::ranges::min(samples));
}

TEST(Music, IsLongEvenAndGoesRoundWithoutAClick) {
    const auto tunes = Packed(".ogg", DecodeOgg);
    EXPECT_GE(tunes.size(), 13u);
    for (const auto& [name, samples] : tunes) {
        SCOPED_TRACE(name);
        ASSERT_GE(samples.size(), 30u * kRate);
        EXPECT_LT(Peak(samples), 0.95f);
        EXPECT_NEAR(Decibels(samples, samples.size()), -21.5, 1);
        float steepest = 0;  // within 2 ms of the seam
        for (std::size_t i = 1; i < 64; i++) {
            steepest = std::max({steepest, std::abs(samples[i] - samples[i - 1]),
                                 std::abs(samples[samples.size() - i] - samples[samples.size() - i - 1])});
        }
        EXPECT_LE(std::abs(samples.front() - samples.back()), std::min(steepest, 0.04f));
    }
}

TEST(Music, JinglesAndEffectsDifferAreEquallyLoudAndNeverClip) {
    std::set<Samples> heard;
    for (const auto& [name, samples] : Packed(".wav", DecodeWav)) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(heard.insert(samples).second);
        EXPECT_LT(samples.size(), 6u * kRate);
        EXPECT_LT(Peak(samples), 0.9f);
        EXPECT_NEAR(Decibels(samples, kRate / 10), -16.5, 1.5);
        EXPECT_NEAR(samples.front(), 0, 0.002);
        EXPECT_NEAR(samples.back(), 0, 0.002);
    }
    EXPECT_GT(heard.size(), 50u);
}

TEST(Music, StepsShareTheirBarAndFollowTheChords) {
    const Score score =
        ReadScore("phrase p\nbb4 - . c5,d5\nmusic t bar:1\nchords Am | F G7\nsine 1 *\nsine @p\n");
    const auto list = [&](std::size_t voice) {
        std::vector<std::array<int, 3>> notes;
        for (const Note& note : score.voices[voice].notes)
            notes.push_back({note.start * 8 / kRate, note.tone.pitch, note.tone.length * 8 / kRate});
        return notes;
    };
    using Notes = std::vector<std::array<int, 3>>;
    EXPECT_EQ(list(0), (Notes{{0, 69, 4},
                              {4, 69, 4},
                              {4, 60, 4},
                              {4, 64, 4},
                              {8, 65, 4},
                              {12, 67, 4},
                              {12, 71, 4},
                              {12, 62, 4},
                              {12, 65, 4}}));
    EXPECT_EQ(list(1), (Notes{{0, 70, 4}, {6, 72, 1}, {7, 74, 1}, {8, 70, 4}, {14, 72, 1}, {15, 74, 1}}));
}

TEST(Music, NotesAreInTune) {
    const Samples samples = Mix(ReadScore("effect t bar:1\nsine a4\n"));
    int waves = 0;
    for (int i = 1; i < kRate; i++)
        waves += samples[i - 1] < 0 && samples[i] >= 0;
    EXPECT_NEAR(waves, 440, 1);
}

TEST(Music, MistakesTellTheirLine) {
    for (const auto& [text, message] : std::initializer_list<std::pair<const char*, const char*>>{
             {"effect t\nsine c4\n  h4", "t.txt:4: there is no note \"h4\""},
             {"effect t\nsine 1", "t.txt:3: \"1\" needs a line of chords"},
             {"effect t\nchords Cmaj", "t.txt:3: there is no chord \"Cmaj\""},
             {"music t\nsine c4 | c4\nsine . | . | .", "t.txt:3: its 2 bars don't fill the 3 of the tune"},
             {"effect t tempo:0\nsine c4", "t.txt:2: a bar lasts from 0.01 to 10 seconds"},
             {"phrase p\n@p\neffect t\nsine @p", "t.txt:3: a phrase holds itself"}}) {
        try {
            ReadScore(text);
            ADD_FAILURE() << text;
        } catch (const std::exception& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}

}  // namespace
}  // namespace pack::music
