/*
 * Reads an instrument from one line of options and renders single notes with it. Play first traces
 * the pitch of the note for each sample, then adds sine partials and filtered noise that both
 * follow this trace, and last multiplies the sum by the envelope. All options are checked and
 * given their lower bounds in the constructor, and the rendering steps rely on those bounds.
 * Playing changes nothing in the instrument, so equal tones give equal samples.
 */
#include "tools/pack/music/Instrument.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace pack::music {
namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
// One turn is 2^32, the range of the 32-bit phase, so that the phase wraps by plain overflow.
constexpr double kFullPhase = 4294967296.0;

/// By the top 12 bits of a phase.
const std::array<float, 4096>& SineTable() {
    static const auto table = [] {
        std::array<float, 4096> values;
        for (std::size_t i = 0; i < values.size(); i++)
            values[i] = std::sin(kTurn * static_cast<float>(i) / values.size());
        return values;
    }();
    return table;
}

/// What is left after one sample of something that falls to 1/e so many times a second.
float Fading(float perSecond) {
    // A rate of 0 gives exactly 1, which means no fading at all.
    return std::exp(-perSecond / kRate);
}

}  // namespace

// A letter's place in the first string is its half tone above c, and a sign's place in "b #" is 0,
// 1 or 2, from which 1 is taken off again. So a4 is 5 * 12 + 9 + 1 - 1 = 69, and bb2 is 36 + 11 +
// 0 - 1 = 46.
std::optional<int> ReadPitch(std::string_view word) {
    if (word.size() < 2 || word.size() > 3 || word.back() < '0' || word.back() > '9') return {};
    const std::size_t tone = std::string_view("c d ef g a b").find(word[0]);
    const std::size_t sign = word.size() == 3 ? std::string_view("b #").find(word[1]) : 1;
    if (tone == std::string_view::npos || sign == std::string_view::npos) return {};
    return (word.back() - '0' + 1) * 12 + static_cast<int>(tone + sign) - 1;
}

Instrument::Instrument(const Line& line) {
    const Options options(line, 2,
                          {"partials", "ratios", "home", "level", "attack", "decay", "sustain", "release",
                           "damping", "vibrato", "drop", "noise", "narrow", "place"});
    const auto read = [&](std::string_view name, std::string_view otherwise) {
        const float value = ReadFloat(line, options.Get(name, otherwise));
        if (value < 0 || value > 200) line.Fail(std::string(name) + " goes from 0 to 200");
        return value;
    };
    if (options.Has("partials")) partials_ = ReadFloats(line, options.Get("partials"));
    // With partials given, there must be as many ratios as partials, as AddPartials walks both
    // lists by one index.
    if (options.Has("ratios")) ratios_ = ReadFloats(line, options.Get("ratios"), partials_.size());
    // Without ratios the partials become the harmonic series 1, 2, 3 and so on.
    while (ratios_.size() < partials_.size())
        ratios_.push_back(static_cast<float>(ratios_.size() + 1));
    const std::optional<int> home = ReadPitch(options.Get("home", "g3"));
    if (!home) line.Fail("home is no note");
    home_ = *home;
    level_ = read("level", "1");
    attack_ = std::max(read("attack", "0"), 0.002f);  // anything sooner clicks
    decay_ = read("decay", "0");
    sustain_ = read("sustain", "0");
    // Never 0, because Shape divides by the length of the release and TracePitch needs samples to
    // fill.
    release_ = std::max(read("release", "0.05"), 0.005f);
    damping_ = read("damping", "0");
    vibrato_ = read("vibrato", "0");
    drop_ = read("drop", "0");
    noise_ = read("noise", "0");
    // AddNoise divides by it, so it must stay above 0.
    narrow_ = std::max(read("narrow", "1"), 0.5f);
    place_ = read("place", "50");
    if (place_ > 100) line.Fail("place goes from 0 to 100");
}

Samples Instrument::Play(const Tone& tone) const {
    // The release comes on top of the tone's length: the default of 0.05 seconds adds 1600
    // samples.
    Samples out(static_cast<std::size_t>(tone.length) + static_cast<std::size_t>(release_ * kRate));
    const Samples steps = TracePitch(tone, out.size());
    AddPartials(steps, out);
    if (noise_ > 0) AddNoise(steps, tone.take, out);
    Shape(tone.length, out);
    return out;
}

Samples Instrument::TracePitch(const Tone& tone, std::size_t count) const {
    // The pitch is worked out once for 16 samples, half a millisecond, which also spares AddNoise
    // most of its tangents.
    constexpr std::size_t kBlock = 16;
    Samples steps(count);
    for (std::size_t i = 0; i < count; i += kBlock) {
        const float time = static_cast<float>(i) / kRate;
        // A slide arrives at the end of the tone's length, and the release stays on the last
        // pitch.
        const float way = std::min(static_cast<float>(i) / static_cast<float>(tone.length), 1.f);
        // The vibrato grows over the first third of a second and then swings 5.5 times a second.
        const float wobble = vibrato_ * std::min(time * 3, 1.f) * std::sin(kTurn * 5.5f * time);
        const float pitch = std::lerp(static_cast<float>(tone.pitch), static_cast<float>(tone.slideTo), way) +
                            wobble + drop_ * std::exp(-40 * time);
        // Turns in each sample: pitch 69 gives 440 / 32000 = 0.01375.
        std::fill_n(&steps[i], std::min(kBlock, count - i), 440 * std::exp2((pitch - 69) / 12) / kRate);
    }
    return steps;
}

void Instrument::AddPartials(const Samples& steps, Samples& out) const {
    const auto& sine = SineTable();
    const float highest = std::ranges::max(steps);
    for (std::size_t n = 0; n < partials_.size(); n++) {
        // Judged by the highest point of the whole note, so a partial doesn't drop out in the
        // middle of a slide. The bound of 0.45 turns is 14400 Hz at this rate.
        if (ratios_[n] <= 0 || highest * ratios_[n] > 0.45f) continue;  // it would fold back as a false note
        // The fundamental doesn't fade here, and higher partials fade faster: with a damping of 2,
        // ratio 3 falls to 1/e four times a second.
        const float fading = Fading(damping_ * std::max(ratios_[n] - 1, 0.f));
        const double scale = ratios_[n] * kFullPhase;
        std::uint32_t phase = 0;
        float strength = partials_[n];
        for (std::size_t i = 0; i < out.size() && strength > 1e-4f; i++, strength *= fading) {
            // The top 12 bits choose one of the 4096 values: half a turn, 0x80000000, gives index
            // 2048.
            out[i] += sine[phase >> 20] * strength;
            phase += static_cast<std::uint32_t>(steps[i] * scale);
        }
    }
}

/// White noise through a state variable filter, which passes the band around the note.
void Instrument::AddNoise(const Samples& steps, int take, Samples& out) const {
    std::uint32_t random = 1 + 0x9E3779B9u * static_cast<std::uint32_t>(take);
    float band = 0, low = 0, g = 0;
    for (std::size_t i = 0; i < out.size(); i++) {
        random = random * 1664525 + 1013904223;
        // The upper 24 bits, brought to the range from -1 up to just below 1.
        const float white = static_cast<float>(random >> 8) / (1 << 23) - 1;
        // The tangent grows without bound towards half a turn in each sample, hence the cap.
        if (i == 0 || steps[i] != steps[i - 1]) g = std::tan(kTurn / 2 * std::min(steps[i], 0.45f));
        const float passed = (band + g * (white - low)) / (1 + g * (g + 1 / narrow_));
        band = 2 * passed - band;
        low += 2 * g * passed;
        out[i] += passed * noise_;
    }
}

void Instrument::Shape(int length, Samples& out) const {
    const float fading = Fading(decay_), rise = 1 / (attack_ * kRate);
    const auto tail = static_cast<float>(out.size() - static_cast<std::size_t>(length));
    float struck = 1 - sustain_;
    for (std::size_t i = 0; i < out.size(); i++) {
        // Stays 1 up to the tone's length, then falls to 0 at the very last sample. It is squared
        // below, so the release drops quickly at first and ends gently.
        const float left = std::min(static_cast<float>(out.size() - 1 - i) / tail, 1.f);
        out[i] *= level_ * std::min(static_cast<float>(i) * rise, 1.f) * (sustain_ + struck) * left * left;
        // With a decay of 0 this part never shrinks, and the note holds its full level until the
        // release.
        struck = struck > 1e-6f ? struck * fading : 0;
    }
}

}  // namespace pack::music
