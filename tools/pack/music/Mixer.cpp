#include "tools/pack/music/Mixer.h"

#include <algorithm>
#include <cmath>

namespace pack::music {
namespace {

// Root mean squares: of all of the music, which stays behind, and of the loudest moment of anything else.
constexpr float kMusicLoudness = 0.075f, kMomentLoudness = 0.14f;
constexpr std::size_t kMoment = kRate / 10;

void AddVoice(const Voice& voice, Samples& out) {
    std::map<Tone, Samples> played;
    for (const Note& note : voice.notes) {
        Samples& sound = played[note.tone];
        if (sound.empty()) sound = voice.instrument.Play(note.tone);
        const auto start = static_cast<std::size_t>(note.start);
        out.resize(std::max(out.size(), start + sound.size()));
        for (std::size_t i = 0; i < sound.size(); i++)
            out[start + i] += sound[i] * note.strength;
    }
}

/// Echoes between four pairs of dull walls, scattered twice.
void AddRoom(float amount, Samples& samples) {
    constexpr float kFloor = 1e-20f;  // denormal numbers are slow
    samples.resize(samples.size() + kRate * 3 / 2);
    Samples wet(samples.size());
    for (const std::size_t delay : {947, 1187, 1319, 1409}) {
        Samples wall(delay);
        float dull = 0;
        for (std::size_t i = 0, at = 0; i < samples.size(); i++, at = at + 1 < delay ? at + 1 : 0) {
            dull += (wall[at] - dull) * 0.55f;
            wet[i] += dull / 4;
            wall[at] = samples[i] + dull * 0.76f + kFloor;
        }
    }
    for (const std::size_t delay : {163, 55}) {
        Samples wall(delay);
        for (std::size_t i = 0, at = 0; i < wet.size(); i++, at = at + 1 < delay ? at + 1 : 0) {
            const float entering = wet[i] + wall[at] * 0.6f + kFloor;
            wet[i] = wall[at] - entering * 0.6f;
            wall[at] = entering;
        }
    }
    for (std::size_t i = 0; i < samples.size(); i++)
        samples[i] += wet[i] * amount;
}

void Wrap(std::size_t length, Samples& samples) {
    for (std::size_t i = length; i < samples.size(); i++)
        samples[i % length] += samples[i];
    samples.resize(length);
}

/// Over the loudest stretch of that length, without the lowest notes, which the ear hardly counts.
float MeasureLoudness(const Samples& samples, std::size_t stretch) {
    std::vector<double> energy(samples.size() + 1);
    float low = 0;
    double most = 0;
    for (std::size_t i = 0; i < samples.size(); i++) {
        low += (samples[i] - low) * 0.02f;
        energy[i + 1] = energy[i] + (samples[i] - low) * (samples[i] - low);
        most = std::max(most, energy[i + 1] - energy[i + 1 - std::min(stretch, i + 1)]);
    }
    return static_cast<float>(std::sqrt(most / static_cast<double>(stretch)));
}

/// Bends the rare peak instead of cutting it.
float Limit(float sample) {
    constexpr float kKnee = 0.6f, kHeadroom = 0.28f;
    const float over = std::abs(sample) - kKnee;
    return over <= 0 ? sample : std::copysign(kKnee + kHeadroom * std::tanh(over / kHeadroom), sample);
}

/// The game holds the music back for as long as a jingle lasts, so it ends as soon as it is hardly heard.
void TrimEnd(Samples& samples) {
    while (samples.size() > 1 && std::abs(samples.back()) < 0.003f)
        samples.pop_back();
    const std::size_t fade = std::min<std::size_t>(samples.size(), kRate / 200);
    for (std::size_t i = 0; i < fade; i++)
        samples[samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

}  // namespace

Samples Mix(const Score& score) {
    const bool isMusic = score.kind == Kind::Music;
    Samples samples(static_cast<std::size_t>(score.length));
    for (const Voice& voice : score.voices)
        AddVoice(voice, samples);
    if (score.room > 0) AddRoom(score.room, samples);
    if (isMusic) Wrap(static_cast<std::size_t>(score.length), samples);

    const float loudness = MeasureLoudness(samples, isMusic ? samples.size() : kMoment);
    const float gain = (isMusic ? kMusicLoudness : kMomentLoudness) / std::max(loudness, 1e-6f);
    for (float& sample : samples)
        sample = Limit(sample * gain);
    if (!isMusic) TrimEnd(samples);
    return samples;
}

}  // namespace pack::music
