#pragma once

#include "tools/pack/music/Instrument.h"

namespace pack::music {

enum class Kind { Music, Jingle, Effect };

struct Note {
    int start = 0;  // in samples
    Tone tone;
    float strength = 1;
};

struct Voice {
    Instrument instrument;
    std::vector<Note> notes = {};
};

/// What is played when.
struct Score {
    Kind kind = Kind::Effect;
    int length = 0;    // in samples, without what rings on
    float room = 0;    // how much echo it gets
    float softer = 0;  // than others of its kind, in decibels
    std::vector<Voice> voices = {};
};

/// The texts in content/art/music, whose README.md explains the notation.
class Songbook {
  public:
    explicit Songbook(const std::vector<Line>& lines);

    /// A name that isn't there is a mistake of the line that asks.
    Score Read(const Line& asker, std::string_view name) const;

  private:
    Script script_;
};

}  // namespace pack::music
