#pragma once

#include "tools/pack/art/Studio.h"
#include "tools/pack/solids/View.h"

namespace pack::solids {

/// A model, and all that decides its picture.
struct Subject {
    const Line& line;  // that asks for it
    std::string name;
    Choice choice = {};
    View view = {};

    /// Takes c:COLOURS, v:VARIANT, s:STEP, dir:DIRECTION or turn:QUARTERS, and night.
    Subject(const Line& asker, std::string model, const Options& options);
};

/// The texts of content/art/solids.
class Workshop {
  public:
    explicit Workshop(Studio& studio);

    const Script& GetScript() const { return script_; }
    Model Build(const Subject& subject) const {
        return {script_, subject.line, subject.name, subject.choice};
    }
    Picture Draw(const Subject& subject) const { return Render(Build(subject), subject.view); }

  private:
    Script script_;
};

/// "X,Y,WIDTH,HEIGHT"
Area ReadArea(const Line& line, std::string_view word);

}  // namespace pack::solids
