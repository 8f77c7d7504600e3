/*
 * Renders voices written as text into a mono 16-bit WAV file held in memory. Constructing a Voice
 * does all its work: it joins the words of its line, walks through them once, and adds each note
 * to a sample buffer that all voices share and that grows as needed. The tempo is shared too and
 * carries over from one voice to the next, so the order of the voices matters. MakeTune then
 * scales and clips the sum and writes it out behind a header.
 */
#include "tools/pack/Tune.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string_view>

namespace pack {
namespace {

constexpr int kRate = 22050;

constexpr struct {
    std::string_view name;
    float volume;
    // Null for noise, whose value Sound draws itself whenever the phase wraps.
    float (*at)(float phase);  // 0..1
} kWaves[] = {
    {"square", 0.5f, [](float phase) { return phase < 0.5f ? 1.f : -1.f; }},
    {"triangle", 1, [](float phase) { return std::abs(phase * 4 - 2) - 1; }},
    {"sine", 1, [](float phase) { return std::sin(phase * 2 * std::numbers::pi_v<float>); }},
    {"noise", 0.6f, nullptr},
};

/// Plays the notes of one voice into the samples.
class Voice {
  public:
    Voice(const Line& line, int& tempo, std::vector<float>& samples)
        : line_(line), tempo_(tempo), samples_(samples) {
        const auto wave = std::ranges::find(kWaves, line.words[0], [](const auto& row) { return row.name; });
        if (wave == std::end(kWaves)) line.Fail("there is no wave \"" + line.words[0] + "\"");
        wave_ = wave;
        // Joined without spaces, so a note and its length may stand in different words.
        for (std::size_t i = 1; i < line.words.size(); i++)
            notes_ += line.words[i];
        Play(0);
    }

  private:
    char Peek() const { return at_ < notes_.size() ? notes_[at_] : '\0'; }

    // Takes `otherwise` only if neither a minus nor a digit follows.
    int ReadNumber(int otherwise) {
        const std::size_t start = at_;
        if (Peek() == '-') at_++;
        while (std::isdigit(static_cast<unsigned char>(Peek())))
            at_++;
        return at_ == start ? otherwise : line_.Number(notes_.substr(start, at_ - start), -99, 999);
    }
    /// In quarters.
    double ReadLength() {
        // Zero or a negative number counts as no number and gives the current length. For `8.` the
        // length is 4 / 8 = 0.5, and the dot adds 0.25: 0.75 quarters. A second dot would add
        // 0.125.
        const int part = ReadNumber(0);
        double length = part > 0 ? 4.0 / part : length_;
        for (double dot = length / 2; Peek() == '.'; dot /= 2, at_++)
            length += dot;
        return length;
    }

    /// Up to the end or the bracket that closes.
    void Play(int depth) {
        while (at_ < notes_.size()) {
            const char c = notes_[at_++];
            if (c == ' ') continue;
            // The position in this string is the number of half tones above c: d is 2, f is 5, b
            // is 11. Spaces stand for the black keys, so a space in the notes has to be skipped
            // before the search.
            constexpr std::string_view kTones = "c d ef g a b";
            if (const std::size_t tone = kTones.find(c); tone != std::string_view::npos) {
                int note = static_cast<int>(tone) + octave_ * 12;
                // Signs are used up before the length is read, so `c-4` is a lowered c of a
                // quarter and not a c with the length -4.
                for (; Peek() == '+' || Peek() == '-'; at_++)
                    note += Peek() == '+' ? 1 : -1;
                const double length = ReadLength();
                Sound(note, length);
            } else if (c == '[') {
                Repeat(depth);
            } else if (c == ']' && depth > 0) {
                // Leaves at_ just behind the bracket, where Repeat looks for the count. Without an
                // open bracket, `]` goes to Set and fails there as an unknown command.
                return;
            } else {
                Set(c);
            }
        }
        if (depth > 0) line_.Fail("a [ has no ]");
    }

    void Repeat(int depth) {
        const std::size_t start = at_;
        // The count stands behind the closing bracket, so it is known only after the first round,
        // and even `[c]0` plays once. Each round reads it again, which leaves at_ behind it when
        // the loop ends. Octave, length and the other settings carry on from round to round.
        for (int round = 0, rounds = 1; round < rounds; round++) {
            at_ = start;
            Play(depth + 1);
            rounds = ReadNumber(2);
        }
    }

    void Set(char command) {
        switch (command) {
            case 'r':
                time_ += ReadLength() * 60 / tempo_;
                break;
            case 'l':
                length_ = ReadLength();
                break;
            case 'o':
                octave_ = ReadNumber(4);
                break;
            case '<':
                octave_--;
                break;
            case '>':
                octave_++;
                break;
            case 't':
                // At least 1, since lengths are divided by it. It changes what this voice plays
                // from here on and the voices after it, not those already mixed.
                tempo_ = std::max(ReadNumber(120), 1);
                break;
            case 'v':
                volume_ = static_cast<float>(ReadNumber(9)) / 15;
                break;
            case 'q':
                fading_ = static_cast<float>(ReadNumber(5));
                break;
            case 's':
                slide_ = static_cast<float>(ReadNumber(0));
                break;
            default:
                line_.Fail(std::string("there is no note or command \"") + command + "\"");
        }
        // Only a rest moves the time, and growing here makes a rest at the end count towards the
        // length of the tune.
        Grow();
    }

    void Grow() {
        const auto end = static_cast<std::size_t>(time_ * kRate);
        if (samples_.size() < end) samples_.resize(end);
    }

    void Sound(int note, double quarters) {
        // Both ends of a note are rounded from the running time, so errors don't add up and the
        // next note starts where this one stops. At 120, four sixteenths take 2756, 2756, 2756 and
        // 2757 samples, together exactly half a second.
        const auto start = static_cast<std::size_t>(time_ * kRate);
        time_ += quarters * 60 / tempo_;
        Grow();
        const std::size_t count = static_cast<std::size_t>(time_ * kRate) - start;
        const float seconds = static_cast<float>(count) / kRate;
        // Note 57 is the a of octave 4, 9 + 4 * 12, at 440 Hz; twelve more double it.
        float frequency = 440 * std::exp2(static_cast<float>(note - 57) / 12);
        // The factor for one sample: after `count` of them the pitch has moved by slide_ half
        // tones, however long the note is. The maximum avoids a division by zero for a note
        // shorter than a sample.
        const float bend = std::exp2(slide_ / 12 / static_cast<float>(std::max<std::size_t>(count, 1)));
        const float fade = std::exp(-fading_ / kRate);
        float phase = 0, loudness = volume_ * wave_->volume;
        for (std::size_t i = 0; i < count; i++) {
            // Beginnings and ends without a click.
            const float t = static_cast<float>(i) / kRate;
            // Rises within 1/300 of a second and falls within the last 1/100.
            const float edge = std::min({t * 300, (seconds - t) * 100, 1.f});
            samples_[start + i] += (wave_->at ? wave_->at(phase) : noise_) * loudness * edge;
            phase += frequency / kRate;
            if (phase >= 1) {
                phase -= std::floor(phase);
                // Noise keeps one random value for a whole period, so higher notes hiss finer. The
                // top 24 bits are mapped to -1..1, and as each voice starts from the same seed,
                // the same text gives the same file.
                random_ = random_ * 1664525 + 1013904223;
                noise_ = static_cast<float>(random_ >> 8) / (1 << 23) - 1;
            }
            frequency *= bend;
            loudness *= fade;
        }
    }

    const Line& line_;
    int& tempo_;
    std::vector<float>& samples_;
    const std::remove_extent_t<decltype(kWaves)>* wave_;
    std::string notes_;
    std::size_t at_ = 0;
    // Seconds since the start of the tune, and the length in quarters for notes without their own.
    double time_ = 0, length_ = 1;
    int octave_ = 4;
    float volume_ = 0.6f, fading_ = 5, slide_ = 0, noise_ = 0;
    std::uint32_t random_ = 1;
};

}  // namespace

tarvex::Bytes MakeTune(const std::vector<Line>& voices) {
    std::vector<float> samples;
    int tempo = 120;
    for (const Line& voice : voices)
        Voice(voice, tempo, samples);

    tarvex::Bytes file;
    // Lowest byte first. Negative samples arrive wrapped to a large unsigned value, whose low two
    // bytes are the right two's complement.
    const auto number = [&](std::size_t value, int bytes) {
        for (int i = 0; i < bytes; i++)
            file.push_back(static_cast<std::uint8_t>(value >> 8 * i));
    };
    const auto word = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
    // 36 is the rest of the 44-byte header behind this field; each sample adds two bytes.
    word("RIFF"), number(36 + samples.size() * 2, 4), word("WAVEfmt "), number(16, 4);
    number(1, 2), number(1, 2), number(kRate, 4), number(kRate * 2, 4), number(2, 2), number(16, 2);
    word("data"), number(samples.size() * 2, 4);
    // The factor leaves room for voices that add up: a sum is clipped only beyond 2.5.
    for (const float sample : samples)
        number(static_cast<std::size_t>(std::lround(std::clamp(sample * 0.4f, -1.f, 1.f) * 32767)), 2);
    return file;
}

}  // namespace pack
