#pragma once

#include "tools/pack/art/Script.h"

namespace pack::music {

inline constexpr int kRate = 32000;
using Samples = std::vector<float>;
/// One for each ear, left first, or one for both.
using Channels = std::vector<Samples>;

/// "c4", "f#5", "bb2" in half tones, with 69 for the a of 440 Hz; none for anything else.
std::optional<int> ReadPitch(std::string_view word);

struct Tone {
    int pitch = 0, slideTo = 0;
    int length = 0;  // in samples, up to the release
    int take = 0;    // each has another noise

    auto operator<=>(const Tone&) const = default;
};

/// Sine waves and a band of noise under one envelope. content/art/music/instruments.txt explains the options.
class Instrument {
  public:
    explicit Instrument(const Line& line);

    /// The lowest note of its chords, and the note of a drum.
    int Home() const { return home_; }
    bool HasNoise() const { return noise_ > 0; }
    /// From 0, on the left, to 1.
    float Place() const { return place_ / 100; }
    Samples Play(const Tone& tone) const;

  private:
    /// The turns of the fundamental in each sample.
    Samples TracePitch(const Tone& tone, std::size_t count) const;
    void AddPartials(const Samples& steps, Samples& out) const;
    void AddNoise(const Samples& steps, int take, Samples& out) const;
    void Shape(int length, Samples& out) const;

    std::vector<float> partials_, ratios_;
    int home_ = 0;
    float level_, attack_, decay_, sustain_, release_, damping_, vibrato_, drop_, noise_, narrow_, place_;
};

}  // namespace pack::music
