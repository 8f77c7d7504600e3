/*
 * Checks the music maker from both ends. The first tests decode the packed sounds and measure
 * length, loudness, clipping and the seam where a tune starts over. The others give short texts to
 * ReadScore and compare the notes of the score, the mixed samples or the error. Times are in
 * samples, so kRate stands for one second, and "bar:1" makes a bar last just that long.
 */
#include "host/Files.h"
#include "tests/support/PackedContent.h"
#include "tools/pack/music/Mixer.h"

#include <gmock/gmock.h>
#include <vorbis/vorbisfile.h>

#include <cmath>
#include <set>

namespace pack::music {
namespace {

Score ReadScore(const std::string& text) {
    const auto lines = ParseLines("t.txt", "instrument sine partials:1 home:c4\n" + text);
    return Songbook(lines).Read(lines[0], "t");
}

Channels DecodeOgg(const std::string& path) {
    OggVorbis_File file;
    // A file that can't be opened gives no channels at all, and Packed then throws at
    // channels.at(0) instead of passing over it.
    if (ov_fopen(path.c_str(), &file) != 0) return {};
    Channels channels(static_cast<std::size_t>(ov_info(&file, -1)->channels));
    float** decoded = nullptr;
    // The count is per channel; 0 means the end and a negative number an error, and both stop the
    // loop. The decoded samples belong to the library and last until its next call, so they are
    // copied at once.
    for (long count; (count = ov_read_float(&file, &decoded, 4096, nullptr)) > 0;) {
        for (std::size_t i = 0; i < channels.size(); i++)
            channels[i].insert(channels[i].end(), decoded[i], decoded[i] + count);
    }
    ov_clear(&file);
    return channels;
}

Channels DecodeWav(const std::string& path) {
    const auto file = host::files::Read(path).value();
    Channels channels(file[22]);
    // Expects a header of exactly 44 bytes and then samples of 16 bits, low byte first, the
    // channels taking turns. The cast brings back the sign: the bytes 00 80 make 0x8000, which is
    // -32768 and becomes -1.
    for (std::size_t at = 44, i = 0; at + 1 < file.size(); at += 2, i++)
        channels[i % channels.size()].push_back(static_cast<std::int16_t>(file[at] | file[at + 1] << 8) /
                                                32768.f);
    return channels;
}

/// As the game gets them: what goes round, or what ends.
std::map<std::string, Channels> Packed(bool isMusic) {
    constexpr std::size_t kLongestJingle = 6 * kRate;
    const std::string folder = support::PackedContent() + "/sound/";
    std::map<std::string, Channels> sounds;
    for (const std::string& name : host::files::List(folder)) {
        Channels channels = name.ends_with(".ogg") ? DecodeOgg(folder + name) : DecodeWav(folder + name);
        // Length alone tells the two kinds apart: what lasts longer than six seconds is music. A
        // jingle beyond that would be judged by the rules for tunes.
        if ((channels.at(0).size() > kLongestJingle) == isMusic) sounds[name] = std::move(channels);
    }
    return sounds;
}

float Peak(const Samples& samples) {
    float peak = 0;
    for (const float *sample = samples.data(), *end = sample + samples.size(); sample < end; sample++)
        peak = std::abs(*sample) > peak ? std::abs(*sample) : peak;  // tests aren't optimised
    return peak;
}

TEST(Music, IsLongEvenAndGoesRoundWithoutAClick) {
    const auto tunes = Packed(true);
    EXPECT_GE(tunes.size(), 13u);
    for (const auto& [name, ears] : tunes) {
        SCOPED_TRACE(name);
        ASSERT_EQ(ears.size(), 2u);
        // Two equal channels would be mono in the guise of stereo.
        EXPECT_NE(ears[0], ears[1]);
        EXPECT_NEAR(MeasureLoudness(ears, true), -22, 0.3);
        for (const Samples& samples : ears) {
            ASSERT_GE(samples.size(), 30u * kRate);
            EXPECT_LT(Peak(samples), 0.95f);
            float steepest = 0;  // within 2 ms of the seam
            for (std::size_t i = 1; i < 64; i++) {
                steepest =
                    std::max({steepest, std::abs(samples[i] - samples[i - 1]),
                              std::abs(samples[samples.size() - i] - samples[samples.size() - i - 1])});
            }
            // The step from the last sample back to the first may be as large as the steepest one
            // near the seam. The lower bound of 0.004 spares tunes that are nearly silent there,
            // and a step above 0.04 fails however wild the surroundings are.
            EXPECT_LE(std::abs(samples.front() - samples.back()), std::clamp(steepest, 0.004f, 0.04f));
        }
    }
}

TEST(Music, JinglesAndEffectsDifferAreAsLoudAsTheirUseAndNeverClip) {
    std::set<Channels> heard;
    std::map<std::string, double> loudness;
    for (const auto& [name, channels] : Packed(false)) {
        SCOPED_TRACE(name);
        // insert reports false if another file has exactly the same samples.
        EXPECT_TRUE(heard.insert(channels).second);
        loudness[name] = MeasureLoudness(channels, false);
        EXPECT_LT(loudness[name], -17.5);
        EXPECT_GT(loudness[name], -29);
        for (const Samples& samples : channels) {
            EXPECT_LT(Peak(samples), 0.9f);
            // A sound that begins or ends away from zero would click.
            EXPECT_NEAR(samples.front(), 0, 0.003);
            EXPECT_NEAR(samples.back(), 0, 0.003);
        }
    }
    EXPECT_GT(heard.size(), 50u);
    EXPECT_NEAR(loudness.at("jingle_rank_up.ogg"), loudness.at("jingle_sad_small_kp.ogg"), 0.5);
    EXPECT_LT(loudness.at("se_click_low.wav") + 8, loudness.at("jingle_rank_up.ogg"));
}

TEST(Music, StepsShareTheirBarAndFollowTheChords) {
    const Score score =
        ReadScore("phrase p\nbb4 - . c5,d5\nmusic t bar:1\nchords Am | F G7\nsine 1 *\nsine @p\n");
    const auto list = [&](std::size_t voice) {
        std::vector<std::array<int, 3>> notes;
        // Counted in eighths of a second. Notes of music may start slightly late but not early, so
        // rounding down gives the step they were written on.
        for (const Note& note : score.voices[voice].notes)
            notes.push_back({note.start * 8 / kRate, note.tone.pitch, note.tone.length * 8 / kRate});
        return notes;
    };
    using Notes = std::vector<std::array<int, 3>>;
    // "1" is the root and "*" the whole chord, half a bar or 4 eighths each, and the bar repeats
    // for the second one. There the root falls on F, which is 65, and the whole chord on G7, which
    // is 67, 71, 62 and 65.
    EXPECT_EQ(list(0), (Notes{{0, 69, 4},
                              {4, 69, 4},
                              {4, 60, 4},
                              {4, 64, 4},
                              {8, 65, 4},
                              {12, 67, 4},
                              {12, 71, 4},
                              {12, 62, 4},
                              {12, 65, 4}}));
    // Each of the four steps has 2 eighths. "-" prolongs bb4 to 4, "." is silent, and c5 and d5
    // share the last step with 1 each. Notes given by name stay the same under other chords.
    EXPECT_EQ(list(1), (Notes{{0, 70, 4}, {6, 72, 1}, {7, 74, 1}, {8, 70, 4}, {14, 72, 1}, {15, 74, 1}}));
}

TEST(Music, AMajorSeventhDoesNotGrateOnItsRoot) {
    std::vector<int> pitches;
    const Score score = ReadScore("music t bar:1\nchords CM7\nsine *");
    for (const Note& note : score.voices[0].notes)
        pitches.push_back(note.tone.pitch);
    // The chord has c, e, g and b, but the c is left out, so nothing sounds against the b at 71.
    EXPECT_EQ(pitches, (std::vector{64, 67, 71}));
}

TEST(Music, IsPlayedByHandButEffectsAreExact) {
    const auto play = [](const std::string& kind) {
        std::vector<std::pair<int, float>> notes;
        const Score score = ReadScore(kind + " t bar:1\nsine c4 c4 c4 c4 c4 c4 c4 c4");
        for (const Note& note : score.voices[0].notes)
            notes.emplace_back(note.start - static_cast<int>(notes.size()) * kRate / 8, note.strength);
        return notes;
    };
    EXPECT_THAT(play("effect"), testing::Each(std::pair(0, 1.f)));
    const auto notes = play("music");
    // The unevenness has to be the same at each reading, or the same source would give different
    // music.
    EXPECT_EQ(notes, play("music"));
    for (std::size_t i = 0; i < notes.size(); i++) {
        EXPECT_GE(notes[i].first, 0);
        // At most a two-hundredth of a second, 5 ms.
        EXPECT_LE(notes[i].first, kRate / 200);
        if (i % 2 == 0) continue;
        EXPECT_LT(notes[i].second, notes[i - 1].second);  // between the beats
        EXPECT_NE(notes[i].first, notes[i - 1].first);
    }
}

TEST(Music, HitsOfADrumDiffer) {
    const Samples roll = Mix(ReadScore("instrument hiss noise:1 decay:50\neffect t bar:1\nhiss x x x x"))[0];
    // The four hits begin a quarter of a second apart; the first 50 ms of each are compared,
    // sample by sample.
    const auto hit = [&](int i) { return Samples(&roll[i * kRate / 4], &roll[i * kRate / 4 + kRate / 20]); };
    EXPECT_EQ((std::set{hit(0), hit(1), hit(2), hit(3)}).size(), 4u);
}

TEST(Music, NotesAreInTune) {
    const Samples samples = Mix(ReadScore("effect t bar:1\nsine a4\n"))[0];
    int waves = 0;
    // Counts the steps from below zero to zero or above, one for each wave. A wave cut off at
    // either end may be missed, hence the tolerance of 1.
    for (int i = 1; i < kRate; i++)
        waves += samples[i - 1] < 0 && samples[i] >= 0;
    EXPECT_NEAR(waves, 440, 1);
}

TEST(Music, MistakesTellTheirLine) {
    // A voice shorter than the tune is repeated, so its bars have to divide those of the tune: 2
    // don't go into 3, where 1 would.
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
