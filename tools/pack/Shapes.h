#pragma once

#include "tools/pack/art/Studio.h"

#include <map>
#include <span>
#include <string>
#include <vector>

namespace pack {

/// What a picture shows until somebody has drawn it: one of the shapes of content/shapes.txt.
struct Placeholder {
    Line line;  // where it was asked for
    std::string shape;
    int frame = 0;
    std::vector<std::string> colours;  // in place of the shape's own
    std::string name;
    int number = 0;
};

/// Small drawings in words, each a list of marks that are painted one over the other.
class Shapes {
  public:
    explicit Shapes(Studio& studio);

    bool Has(const std::string& shape) const { return shapes_.contains(shape); }
    /// y counts from the top.
    void Draw(host::Bitmap& target, const Area& area, const Placeholder& what) const;

  private:
    struct Mark {
        Line line;
        std::vector<std::pair<int, int>> frames = {};  // from, to; none: it's seen in all of them
        std::string paint = {};
        std::vector<std::string> words = {};

        bool IsSeen(int frame) const;
    };
    struct Shape {
        std::vector<std::string> colours;
        std::vector<Mark> marks;
        int frames = 0;  // then it begins again; 0 when all look the same
    };
    class Brush;

    host::Pixel MakeColour(const Line& line, std::string_view text, const std::vector<host::Pixel>& own,
                           std::string_view name) const;
    /// The given ones, and the shape's own where none are given.
    std::vector<host::Pixel> MakeColours(const Line& line, const std::string& shape,
                                         std::span<const std::string> given,
                                         const std::vector<host::Pixel>& own, std::string_view name) const;
    void Draw(Brush brush, const Shape& shape, int frame, const std::vector<host::Pixel>& colours,
              const Placeholder& what) const;
    void DrawOther(const Brush& brush, const Mark& mark, int frame, const std::vector<host::Pixel>& colours,
                   const Placeholder& what) const;

    std::map<std::string, Shape> shapes_;
    std::map<std::string, host::Pixel> colours_;
};

}  // namespace pack
