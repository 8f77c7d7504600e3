/*
 * Turns a score into finished samples for one or two ears. Each voice is rendered note by note and
 * added up, the room is laid over the sum, and music is folded back to its length so that it
 * loops. Only then is the loudness measured and the gain set, because echoes and folded tails
 * count towards what is heard. Limiting follows the gain, and trimming the silent end comes last,
 * as its threshold is meant for the final level.
 */
#include "tools/pack/music/Mixer.h"

#include "base/port/Scope.h"

#include <ebur128.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <span>

namespace pack::music {
namespace {

// In LUFS: all of the music, which stays behind, and the loudest moment of anything else.
constexpr double kMusicLoudness = -22, kMomentLoudness = -18;
// Repeated hits of a noisy instrument go round these takes, so the sixth hit has the same take as
// the first.
constexpr int kTakes = 5;

void AddVoice(const Voice& voice, Channels& out) {
    // A quarter circle keeps the power equal wherever the voice is placed: in the middle, at 0.5,
    // both ears get about 0.71, and the squares add up to 1.
    const float angle = voice.instrument.Place() * std::numbers::pi_v<float> / 2;
    const std::array<float, 2> shares{std::cos(angle), std::sin(angle)};
    // Equal tones are rendered once and then only added again. The key holds all that Play depends
    // on besides the instrument, including the take.
    std::map<Tone, Samples> played;
    int hits = 0;
    for (const Note& note : voice.notes) {
        Tone tone = note.tone;
        if (voice.instrument.HasNoise()) tone.take = hits++ % kTakes;  // else a roll buzzes
        Samples& sound = played[tone];
        if (sound.empty()) sound = voice.instrument.Play(tone);
        const auto start = static_cast<std::size_t>(note.start);
        for (std::size_t ear = 0; ear < out.size(); ear++) {
            Samples& channel = out[ear];
            // Notes may ring on past the length of the score, so channels grow as needed, both
            // ears by the same amount.
            channel.resize(std::max(channel.size(), start + sound.size()));
            const float strength = out.size() == 1 ? note.strength : note.strength * shares[ear];
            for (std::size_t i = 0; i < sound.size(); i++)
                channel[start + i] += sound[i] * strength;
        }
    }
}

/// What comes back from four pairs of dull walls, scattered twice.
Samples Echo(const Samples& dry, std::span<const std::size_t, 4> pairs,
             std::span<const std::size_t, 2> scatter) {
    constexpr float kFloor = 1e-20f;  // denormal numbers are slow
    Samples wet(dry.size());
    for (const std::size_t delay : pairs) {
        Samples wall(delay);
        float dull = 0;
        for (std::size_t i = 0, at = 0; i < dry.size(); i++, at = at + 1 < delay ? at + 1 : 0) {
            // Reads what went into the wall one delay ago, before the slot is written anew. The
            // smoothing takes away some treble in each round, and the factor of 0.76 below lets
            // the echoes die away.
            dull += (wall[at] - dull) * 0.55f;
            wet[i] += dull / 4;
            wall[at] = dry[i] + dull * 0.76f + kFloor;
        }
    }
    for (const std::size_t delay : scatter) {
        Samples wall(delay);
        for (std::size_t i = 0, at = 0; i < wet.size(); i++, at = at + 1 < delay ? at + 1 : 0) {
            // An all-pass step: it smears the echoes in time but leaves the balance of high and
            // low as it is. The factor in this line and the next must be the same for that to
            // hold.
            const float entering = wet[i] + wall[at] * 0.6f + kFloor;
            wet[i] = wall[at] - entering * 0.6f;
            wall[at] = entering;
        }
    }
    return wet;
}

/// Each ear hears other echoes of the same.
void AddRoom(float amount, Channels& ears) {
    static constexpr struct {
        std::array<std::size_t, 4> pairs;
        std::array<std::size_t, 2> scatter;
    } kRooms[] = {{{947, 1187, 1319, 1409}, {163, 55}}, {{971, 1151, 1291, 1453}, {179, 61}}};
    // One and a half seconds more than the dry sound, for the echoes to ring out.
    Samples middle(ears[0].size() + kRate * 3 / 2);
    for (const Samples& ear : ears) {
        for (std::size_t i = 0; i < ear.size(); i++)
            middle[i] += ear[i] / 2;
    }
    // Both ears draw on the middle, which is complete by now, so the echoes added to one ear don't
    // get into the other.
    for (std::size_t ear = 0; ear < ears.size(); ear++) {
        const Samples wet = Echo(middle, kRooms[ear].pairs, kRooms[ear].scatter);
        ears[ear].resize(wet.size());
        for (std::size_t i = 0; i < wet.size(); i++)
            ears[ear][i] += wet[i] * amount;
    }
}

// With a length of 10, sample 23 is added to sample 3. The length must not be 0 if there is
// anything beyond it.
void Wrap(std::size_t length, Samples& samples) {
    for (std::size_t i = length; i < samples.size(); i++)
        samples[i % length] += samples[i];
    samples.resize(length);
}

/// Bends the rare peak instead of cutting it.
float Limit(float sample) {
    // Up to 0.6 nothing changes, and above that the curve nears 0.88: a sample of 1.0 becomes
    // about 0.85. The slope is 1 at the knee, so there is no corner to hear.
    constexpr float kKnee = 0.6f, kHeadroom = 0.28f;
    const float over = std::abs(sample) - kKnee;
    return over <= 0 ? sample : std::copysign(kKnee + kHeadroom * std::tanh(over / kHeadroom), sample);
}

/// The game holds the music back for as long as a jingle lasts, so it ends as soon as it is hardly heard.
void TrimEnd(Channels& channels) {
    const auto isHeard = [&](std::size_t i) {
        return std::ranges::any_of(channels, [&](const Samples& ear) { return std::abs(ear[i]) >= 0.003f; });
    };
    std::size_t length = channels[0].size();
    // At least one sample is left, even of silence.
    while (length > 1 && !isHeard(length - 1))
        length--;
    // Five milliseconds down to 0 at the last sample, so that the cut doesn't click.
    const std::size_t fade = std::min<std::size_t>(length, kRate / 200);
    for (Samples& channel : channels) {
        channel.resize(length);
        for (std::size_t i = 0; i < fade; i++)
            channel[length - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }
}

}  // namespace

double MeasureLoudness(const Channels& channels, bool whole) {
    constexpr std::size_t kPortion = kRate / 10;
    ebur128_state* meter = ebur128_init(static_cast<unsigned>(channels.size()), kRate, EBUR128_MODE_I);
    if (!meter) throw std::bad_alloc();
    const port::Finally close([&] { ebur128_destroy(&meter); });
    double loudness = 0, loudest = -HUGE_VAL;
    Samples portion;
    for (std::size_t at = 0; at < channels[0].size(); at += kPortion) {
        portion.clear();
        // The meter wants the ears interleaved, sample by sample. Tenths of a second make the
        // window of 0.4 seconds move in small steps, so the loudest one isn't missed by much.
        for (std::size_t i = at; i < std::min(at + kPortion, channels[0].size()); i++) {
            for (const Samples& channel : channels)
                portion.push_back(channel[i]);
        }
        ebur128_add_frames_float(meter, portion.data(), portion.size() / channels.size());
        ebur128_loudness_momentary(meter, &loudness);
        loudest = std::max(loudest, loudness);
    }
    if (whole) ebur128_loudness_global(meter, &loudness);
    return whole ? loudness : loudest;
}

Channels Mix(const Score& score) {
    // An effect without a room has nothing to tell the ears apart but the places of its voices,
    // which AddVoice ignores for a single channel.
    const bool isMusic = score.kind == Kind::Music, isDry = score.kind == Kind::Effect && score.room == 0;
    const auto length = static_cast<std::size_t>(score.length);
    Channels channels(isDry ? 1 : 2, Samples(length));
    for (const Voice& voice : score.voices)
        AddVoice(voice, channels);
    if (score.room > 0) AddRoom(score.room, channels);
    // After the room, so that its echoes also go round to the beginning.
    if (isMusic) {
        for (Samples& channel : channels)
            Wrap(length, channel);
    }

    const double loudness = (isMusic ? kMusicLoudness : kMomentLoudness) - score.softer;
    // Music that is 3 softer aims at -25; if it measures -19, the gain is 10^(-6 / 20), about 0.5.
    const auto gain = static_cast<float>(std::pow(10, (loudness - MeasureLoudness(channels, isMusic)) / 20));
    for (Samples& channel : channels) {
        for (float& sample : channel)
            sample = Limit(sample * gain);
    }
    if (!isMusic) TrimEnd(channels);
    return channels;
}

}  // namespace pack::music
