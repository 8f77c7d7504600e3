#pragma once

#include "tools/pack/paint/Mark.h"

namespace pack {

/// Pictures that are written as lists of marks, in art/pictures. content/README.md tells the marks.
class Painter {
  public:
    explicit Painter(Studio& studio);

    /// The marks one over the other. On one line, ";" divides them.
    Picture Paint(std::span<const Line> lines, const Setting& setting) const;

  private:
    void Apply(Picture& canvas, const Line& line, const Setting& setting) const;
    Picture Draw(const Mark& mark, const Setting& setting) const;
    Picture DrawNamed(const Mark& mark, const Setting& setting) const;
    Picture DrawGrid(const Mark& mark) const;

    Studio& studio_;
    Script script_;
};

/// WIDTHxHEIGHT =paint MARK [; MARK…]: a cell. Without a size, =paint WIDTHxHEIGHT takes its marks from the
/// lines below.
Drawing DrawPainted(Studio& studio, const Request& request);
/// =frames WIDTHxHEIGHT [at:X,Y] [trim], and below it a line for each frame: [xCOUNT] MARK [; MARK…]
Drawing DrawPaintedFrames(Studio& studio, const Request& request);

}  // namespace pack
