#pragma once

#include "tools/pack/art/Script.h"
#include "tools/pack/art/Studio.h"

namespace pack {

/// What the lines of a picture are read with.
struct Setting {
    int width = 0, height = 0, frame = 0;
    std::vector<std::string> arguments = {};  // $1, $2…
    int depth = 0;                            // of pictures within pictures
};

/// One line of a picture, for one of its repeats, with all that varies filled in: KIND WORD… OPTION…
class Mark {
  public:
    Mark(const Line& source, const Setting& setting, int repeat);

    Line line;  // the kind and the words, without the options
    /// The size of the box that it is drawn in; the generators' point is its top left corner.
    int width = 0, height = 0;

    const std::string& Kind() const { return line.words[0]; }
    bool Has(std::string_view option) const { return options_.contains(option); }
    std::string Option(std::string_view option, std::string_view otherwise = {}) const;

    /// A sum such as "100%-4+2f". The letters after a number multiply it: % by a hundredth of the side, f by
    /// the frame, i by the repeat, r by a chance from 0 to 1 that each repeat keeps through all frames.
    float Value(std::string_view text, int side = 100) const;
    float Number(std::string_view option, float otherwise) const;
    /// "X,Y,…" as lengths across and down by turns.
    std::vector<float> Lengths(std::string_view text, int across, int down, std::size_t least) const;
    /// Tone 3 of a colour, shifted by its number; "red-3" is the outline's tone, "clear" nothing.
    Ink InkOf(std::string_view colour) const;

  private:
    std::map<std::string, std::string, std::less<>> options_;
    int frame_, repeat_;
};

}  // namespace pack
