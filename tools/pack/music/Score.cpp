/*
 * Turns the text of a tune into a score of timed notes. The lines below a tune are cut into staves
 * of steps, with times in bars, and phrases are put in where they are called. The arranger must
 * know all chords before it arranges a voice, because notes may be given as degrees of the chord
 * that sounds at the time. It changes bars to samples, applies swing and the small irregularities
 * of a player, and resolves words to pitches. Steps and staves point at lines kept by the script,
 * so they must not outlive it.
 */
#include "tools/pack/music/Score.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>
#include <span>

namespace pack::music {
namespace {

/// A word of a voice and its place, in bars.
struct Step {
    // Where the word was written, perhaps inside a phrase, so that a mistake is reported there.
    const Line* line;
    std::string word;
    double from, to;
};

/// A line of a tune with the indented ones below it, cut into steps.
struct Staff {
    const Line* head;
    std::vector<Step> steps = {};
    int bars = 0;

    // Bars end at "|", at a phrase and at the end of a line, so no bar runs on into the next line.
    // A phrase goes through here again line by line, and the depth stops one that calls itself.
    void Add(const Script& script, const Line& line, std::size_t firstWord, int depth = 0) {
        if (depth > 8) line.Fail("a phrase holds itself");
        std::vector<std::string> bar;
        for (const std::string& word : std::span(line.words).subspan(firstWord)) {
            if (word != "|" && word[0] != '@') {
                bar.push_back(word);
                continue;
            }
            CloseBar(line, bar);
            if (word == "|") continue;
            for (const Line& inner : script.Need(line, "phrase", word.substr(1)).lines)
                Add(script, inner, 0, depth + 1);
        }
        CloseBar(line, bar);
    }

    void CloseBar(const Line& line, std::vector<std::string>& words) {
        // A "|" at the start of a line or right after a phrase therefore adds no empty bar.
        if (words.empty()) return;
        double at = bars++;
        for (const std::string& word : words) {
            const std::vector<std::string> shares = Split(word, ',');
            // The words share the bar equally, and the parts between commas share their word. In a
            // first bar "c4 d4,e4" c4 lasts from 0 to 0.5, d4 to 0.75 and e4 to 1.
            const double length = 1.0 / static_cast<double>(words.size() * shares.size());
            for (const std::string& share : shares) {
                steps.push_back({&line, share, at, at + length});
                at += length;
            }
        }
        words.clear();
    }

    /// Plays it again and again until it is as long as the tune.
    void Repeat(int tuneBars) {
        if (bars == 0 || tuneBars % bars != 0)
            head->Fail("its " + std::to_string(bars) + " bars don't fill the " + std::to_string(tuneBars) +
                       " of the tune");
        // A copy, because adding to the steps may move them while they are being read.
        const std::vector<Step> once = steps;
        // Two bars in a tune of eight are added again at 2, 4 and 6. The count of bars stays that
        // of a single round.
        for (int first = bars; first < tuneBars; first += bars) {
            for (const Step& step : once)
                steps.push_back({step.line, step.word, step.from + first, step.to + first});
        }
    }
};

struct Chord {
    double from;
    int root;                  // 0 for C to 11
    std::array<int, 4> tones;  // above the root: itself, third, fifth, and seventh or octave
};

Chord ReadChord(const Step& step) {
    static constexpr struct {
        std::string_view name;
        std::array<int, 4> tones;
    } kKinds[] = {{"", {0, 4, 7, 12}},   {"m", {0, 3, 7, 12}},   {"7", {0, 4, 7, 10}},
                  {"m7", {0, 3, 7, 10}}, {"M7", {0, 4, 7, 11}},  {"6", {0, 4, 7, 9}},
                  {"m6", {0, 3, 7, 9}},  {"sus", {0, 5, 7, 12}}, {"dim", {0, 3, 6, 9}}};
    const std::string& word = step.word;
    // A sign belongs to the root and the rest must be a kind from the table: "C#m7" is c#4 with
    // "m7". The octave is there only because ReadPitch wants one; the remainder by 12 drops it, so
    // "Bb" gives 70 % 12 = 10.
    const std::size_t letters = word.size() > 1 && (word[1] == '#' || word[1] == 'b') ? 2 : 1;
    if (!word.empty() && word[0] >= 'A' && word[0] <= 'G') {
        const std::string root = static_cast<char>(word[0] - 'A' + 'a') + word.substr(1, letters - 1) + "4";
        for (const auto& kind : kKinds) {
            if (kind.name == word.substr(letters)) return {step.from, *ReadPitch(root) % 12, kind.tones};
        }
    }
    step.line->Fail("there is no chord \"" + word + "\"");
}

/// Turns steps into notes, by the time and the chords of one tune.
class Arranger {
  public:
    Arranger(const Line& head, const Options& options, bool isByHand) : isByHand_(isByHand) {
        const float tempo = ReadFloat(head, options.Get("tempo", "120"));
        beats_ = head.Number(options.Get("beats", "4"), 1, 12);
        // A given bar length overrides the tempo. Otherwise four beats at 120 make 60 * 4 / 120 =
        // 2 seconds.
        const float seconds = options.Has("bar") ? ReadFloat(head, options.Get("bar")) : 60 * beats_ / tempo;
        // Written as a negation so that a value that is no number fails as well. A tempo of 0 is
        // caught here too.
        if (!(seconds >= 0.01f && seconds <= 10)) head.Fail("a bar lasts from 0.01 to 10 seconds");
        samplesPerBar_ = seconds * kRate;
        offBeat_ = options.Has("swing") ? 0.64 : 0.5;
    }

    void SetChords(const Staff& staff) {
        for (const Step& step : staff.steps) {
            // A "-" adds nothing, as a chord sounds until the next one begins. The steps come in
            // order of time, which the search in ChordAt needs.
            if (step.word != "-") chords_.push_back(ReadChord(step));
        }
    }

    int ToSamples(double bars) const {
        const double beat = std::floor(bars * beats_), part = bars * beats_ - beat;
        // Bends the time within a beat: its first half is stretched to offBeat_ and its second
        // squeezed into what remains, while the beats themselves stay put. With swing, half of the
        // first beat in a bar of four beats and 64000 samples lands at 0.64 / 4 * 64000 = 10240
        // instead of 8000.
        const double swung = part < 0.5 ? part * 2 * offBeat_ : std::lerp(offBeat_, 1.0, part * 2 - 1);
        return static_cast<int>(std::lround((beat + swung) / beats_ * samplesPerBar_));
    }

    void Arrange(const Staff& staff, float volume, Voice& voice) const {
        std::mt19937 chance(static_cast<unsigned>(staff.head->number));  // the same whenever it is packed
        for (auto step = staff.steps.begin(); step != staff.steps.end(); ++step) {
            // A "-" that belongs to a note has been counted by that note already; after a rest it
            // only prolongs the rest.
            if (step->word == "." || step->word == "-") continue;
            auto last = step;
            while (last + 1 != staff.steps.end() && last[1].word == "-")
                ++last;
            // Whole milliseconds, so that equal notes are equal to the sample and are made only once.
            const int start = ToSamples(step->from), unit = kRate / 1000;
            // Rounded down to a multiple of 32 samples, but at least one. The mixer finds tones it
            // has already made by this length.
            const int length = std::max((ToSamples(last->to) - start) / unit, 1) * unit;
            // Drawn once for a step, so the notes of a chord start together and are equally
            // strong.
            const Touch touch = isByHand_ ? PlayByHand(*step, chance) : Touch();
            const float strength = (step->word == "o" ? volume * 0.45f : volume) * touch.strength;
            for (const std::string& word : Split(step->word, '+')) {
                for (const auto [pitch, slideTo] : ReadPitches(*step, word, voice.instrument.Home()))
                    voice.notes.push_back({start + touch.delay, {pitch, slideTo, length}, strength});
            }
        }
    }

  private:
    struct Pitches {
        int first, last;
    };
    struct Touch {
        int delay = 0;  // in samples
        float strength = 1;
    };

    /// Softer between the beats, never quite on time and never quite the same.
    Touch PlayByHand(const Step& step, std::mt19937& chance) const {
        // Rounded to the nearest half beat, because times added up from thirds and the like are
        // slightly off. In a bar of four beats, 0.25 is on a beat, 0.125 is a half beat and 1
        // decibel softer, and 0.0625 lies between and is 2 softer.
        const double halfBeats = step.from * beats_ * 2, nearest = std::round(halfBeats);
        const bool isBetween = std::abs(halfBeats - nearest) > 1e-6, isOffBeat = std::fmod(nearest, 2) != 0;
        const auto random = [&] { return static_cast<float>(chance() >> 8) / (1 << 24); };
        const float decibels = random() - 0.5f - (isBetween ? 2.f : isOffBeat ? 1.f : 0.f);
        // A delay of less than 5 milliseconds, always late and never early, so no note can start
        // before 0.
        return {static_cast<int>(random() * kRate / 200), std::pow(10.f, decibels / 20)};
    }

    std::vector<Pitches> ReadPitches(const Step& step, const std::string& word, int home) const {
        if (word == "x" || word == "o") return {{home, home}};
        const std::vector<std::string> ends = Split(word, '>');
        // Without a ">" both ends are the same word, and the note slides nowhere.
        const std::optional<int> first = ReadPitch(ends.front()), last = ReadPitch(ends.back());
        if (first && last) return {{*first, *last}};

        // The place in this string is also the index into the pitches below: "8" is the octave,
        // "T" the third above it, and "L" the fifth below the root.
        const std::size_t degree = word.size() == 1 ? std::string_view("13578TL*").find(word) : word.npos;
        if (degree == word.npos) step.line->Fail("there is no note \"" + word + "\"");
        const Chord& chord = ChordAt(step);
        // The first such tone from home upwards. With home at 55 and a chord of C, the root is 55
        // + (120 - 55) % 12 = 60. The 120 is ten octaves, which leaves the remainder alone but
        // keeps the sum from going below 0 for a home up to 120.
        const auto near = [&](int tone) { return home + (chord.root + tone + 120 - home) % 12; };
        if (word != "*") {
            const auto& [root, third, fifth, seventh] = chord.tones;
            // Counted from the root, so these may lie more than an octave above home, unlike the
            // tones of "*", which are each brought near it.
            const int pitch =
                near(0) + std::array{root, third, fifth, seventh, 12, third + 12, fifth - 12}[degree];
            return {{pitch, pitch}};
        }
        const bool isMajorSeventh = chord.tones[3] == 11;  // which grates on the root; the bass has that
        std::vector<Pitches> all;
        for (const int tone : chord.tones) {
            // A tone of 12 would fall on the root again. C with home at 55 gives 60, 64 and 55.
            if (tone < 12 && !(isMajorSeventh && tone == 0)) all.push_back({near(tone), near(tone)});
        }
        return all;
    }

    const Chord& ChordAt(const Step& step) const {
        // The last chord that has begun by then. The small addition lets a chord count that starts
        // with the step, even if rounding has put it a trace later.
        const auto next = std::ranges::upper_bound(chords_, step.from + 1e-6, {}, &Chord::from);
        if (next == chords_.begin()) step.line->Fail("\"" + step.word + "\" needs a line of chords");
        return next[-1];
    }

    bool isByHand_;
    double beats_ = 4, samplesPerBar_ = 0, offBeat_ = 0.5;
    std::vector<Chord> chords_;
};

std::vector<Staff> ReadStaves(const Script& script, const Block& tune) {
    std::vector<Staff> staves;
    for (const Line& line : tune.lines) {
        // An indented line goes on with the staff above it, and all its words are steps. In any
        // other line the first word names the instrument or says "chords".
        const bool goesOn = line.indented && !staves.empty();
        if (!goesOn) staves.push_back({&line});
        staves.back().Add(script, line, goesOn ? 0 : 1);
    }
    if (staves.empty()) tune.head.Fail("nothing is played");
    return staves;
}

Score ReadTune(const Script& script, const Block& tune, Kind kind) {
    const Options options(tune.head, 2, {"tempo", "beats", "bar", "swing", "room", "softer"});
    Arranger arranger(tune.head, options, kind != Kind::Effect);
    std::vector<Staff> staves = ReadStaves(script, tune);
    // Taken before anything is repeated: the longest staff sets the length of the tune.
    const int bars = std::ranges::max(staves, {}, &Staff::bars).bars;
    const auto isChords = [](const Staff& staff) { return staff.head->words[0] == "chords"; };
    for (Staff& staff : staves) {
        // Chords are repeated before they are handed over, so they cover the whole tune. In
        // jingles and effects a shorter staff simply ends early.
        if (kind == Kind::Music) staff.Repeat(bars);
        if (isChords(staff)) arranger.SetChords(staff);
    }

    Score score{kind, arranger.ToSamples(bars)};
    score.room = ReadFloat(tune.head, options.Get("room", kind == Kind::Effect ? "0" : "0.2"));
    score.softer = ReadFloat(tune.head, options.Get("softer", "0"));
    // A second pass, since the line of chords may stand below the voices that use it.
    for (const Staff& staff : staves) {
        if (isChords(staff)) continue;
        // "NAME:0.5" plays the instrument at half strength; without a number it is 1.
        const std::vector<std::string> words = Split(staff.head->words[0], ':');
        score.voices.push_back({Instrument(script.Need(*staff.head, "instrument", words[0]).head)});
        arranger.Arrange(staff, words.size() > 1 ? ReadFloat(*staff.head, words[1]) : 1, score.voices.back());
    }
    return score;
}

}  // namespace

Songbook::Songbook(const std::vector<Line>& lines)
    : script_(lines, {"instrument", "phrase", "music", "jingle", "effect"}) {}

Score Songbook::Read(const Line& asker, std::string_view name) const {
    // The first kind that has the name wins, so a name used for both music and an effect gives the
    // music.
    for (const auto& [keyword, kind] :
         {std::pair{"music", Kind::Music}, {"jingle", Kind::Jingle}, {"effect", Kind::Effect}}) {
        if (const Block* tune = script_.Find(keyword, name)) return ReadTune(script_, *tune, kind);
    }
    asker.Fail("there is no music, jingle or effect \"" + std::string(name) + "\" in art/music");
}

}  // namespace pack::music
