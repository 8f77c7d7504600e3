/*
 * Reads named colours and shapes from a text source and paints a shape, mark by mark, into a
 * bitmap. The constructor sorts the lines into two maps; paints, lengths and kinds of marks are
 * worked out while drawing, so mistakes in them throw there. The public Draw settles the colours
 * and hands a Brush to the private Draw, which takes the marks in order and for "use" comes back
 * to itself through DrawOther with an inner Brush. A Brush turns the distance between a pixel's
 * centre and a mark's edge, negative inside, into opacity.
 */
#include "tools/pack/Shapes.h"

#include "base/types/Point.h"
#include "tools/pack/paint/Lettering.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <optional>

namespace pack {
namespace {

using host::Pixel;
using tarvex::PointF;

float Length(float x, float y) {
    return std::sqrt(x * x + y * y);
}
/// Negative inside.
float DistanceToBox(PointF p, float halfWidth, float halfHeight, float radius) {
    // Measured from a box that is smaller by the radius, which is taken off again at the end to
    // round the corners. Half sides 10 and 5, radius 2, point (10, 0): x = 2, y = -3, so 2 + 0 - 2
    // = 0, right on the edge.
    const float x = std::abs(p.X) - halfWidth + radius, y = std::abs(p.Y) - halfHeight + radius;
    return Length(std::max(x, 0.f), std::max(y, 0.f)) + std::min(std::max(x, y), 0.f) - radius;
}
// An estimate that is exact on the axes: a is 1 on the edge, and b turns the excess into pixels.
// Half sides 10 and 5, point (12, 0): a = 1.2, b = 0.12, which gives 2. Both half sides must be
// above zero.
float DistanceToOval(PointF p, float halfWidth, float halfHeight) {
    const float a = Length(p.X / halfWidth, p.Y / halfHeight);
    const float b = Length(p.X / (halfWidth * halfWidth), p.Y / (halfHeight * halfHeight));
    // In the centre b is 0 and can't divide; the nearest edge is the shorter half side away.
    return b > 0 ? a * (a - 1) / b : -std::min(halfWidth, halfHeight);
}
float DistanceToSegment(PointF p, PointF from, PointF to) {
    const PointF along = to - from, rest = p - from;
    // t is the nearest place on the segment, from 0 at its start to 1 at its end. The lower bound
    // keeps two equal points from dividing 0 by 0; t is 0 then.
    const float t = std::clamp(rest.Dot(along) / std::max(along.Dot(along), 1e-6f), 0.f, 1.f);
    return Length(rest.X - along.X * t, rest.Y - along.Y * t);
}
float DistanceToLines(PointF p, const std::vector<PointF>& points) {
    // Larger than any distance in a picture, so the first segment replaces it. With fewer than two
    // points it would come back as it is, and nothing would be painted.
    float distance = 1e9f;
    for (std::size_t i = 1; i < points.size(); i++)
        distance = std::min(distance, DistanceToSegment(p, points[i - 1], points[i]));
    return distance;
}
float DistanceToPolygon(PointF p, const std::vector<PointF>& points) {
    float distance = 1e9f;
    bool inside = false;
    // j trails i by one and starts at the last point, which closes the polygon without repeating
    // its first point.
    for (std::size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
        const PointF a = points[i], b = points[j];
        distance = std::min(distance, DistanceToSegment(p, a, b));
        // Counts the edges that a ray to the right of p crosses; an odd count means inside. The
        // first test also keeps out level edges, for which the division would be by zero.
        if ((a.Y > p.Y) != (b.Y > p.Y) && p.X < (b.X - a.X) * (p.Y - a.Y) / (b.Y - a.Y) + a.X)
            inside = !inside;
    }
    return inside ? -distance : distance;
}

/// Friendly colours that differ from name to name.
Pixel ColourOf(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (const char c : name)
        hash = (hash ^ static_cast<std::uint8_t>(c)) * 16777619u;
    hash *= 2654435769u;  // names that differ in their last digit get colours that differ, too
    // Takes the upper 16 bits, where the multiplication has carried differences of the lower ones.
    // The hue lies from 0 to just below 6.
    const float hue = static_cast<float>(hash >> 16) / 65536 * 6;
    const auto channel = [hue](float shift) {
        // A channel stays at 225, falls to 130 while k is from 1 to 3, and slopes in between. Hue
        // 0 gives k = 5, 3 and 1 for red, green and blue, hence 225, 130, 130: a pale red.
        const float k = std::fmod(hue + shift, 6.f);
        return static_cast<std::uint8_t>(225 - 95 * std::clamp(std::min(k, 4 - k), 0.f, 1.f));
    };
    return {channel(5), channel(3), channel(1), 255};
}

/// From the top of a mark to its bottom.
struct Gradient {
    Pixel top, bottom;
};

// Replaces the first place of each word, so "{name} {number}" becomes "door 3" for the name door
// and the number 3. {frame} is the frame that was asked for, before Draw wraps it round.
std::string Describe(std::string text, const Placeholder& what) {
    const std::pair<std::string_view, std::string> words[] = {{"{name}", what.name},
                                                              {"{number}", std::to_string(what.number)},
                                                              {"{frame}", std::to_string(what.frame)}};
    for (const auto& [word, value] : words) {
        if (const std::size_t at = text.find(word); at != std::string::npos)
            text.replace(at, word.size(), value);
    }
    return text;
}

}  // namespace

/// Paints marks, whose places are told within a box, however that lies in the picture.
class Shapes::Brush {
  public:
    // The first box is the clip itself. Brushes made by Inner get another box but keep this clip,
    // so parts of a shape that stick out of the area are cut off. The bitmap is held by reference
    // and must outlive the brush.
    Brush(host::Bitmap& target, const Area& clip)
        : target_(target),
          clip_(clip),
          size_(static_cast<float>(clip.w), static_cast<float>(clip.h)),
          origin_(static_cast<float>(clip.x), static_cast<float>(clip.y)) {}

    /// A length from the words "12", "50%", "100%-4" or "3f" (a part of the side, and a step for each frame).
    float Length(const Mark& mark, std::string_view text, float side, int frame) const {
        // The terms are added up: for a side of 64, "100%-4" is 64 and then -4, together 60. "3f"
        // is 12 in frame 4. An empty text is 0.
        float sum = 0;
        for (const char *at = text.data(), *end = at + text.size(); at != end;) {
            // from_chars reads a minus as part of the number but refuses a plus, so that is
            // stepped over here.
            if (*at == '+') at++;
            float value = 0;
            const auto [next, error] = std::from_chars(at, end, value);
            if (error != std::errc()) mark.line.Fail("\"" + std::string(text) + "\" is no length");
            at = next;
            if (at != end && *at == '%') {
                at++;
                value *= side / 100;
            } else if (at != end && *at == 'f') {
                at++;
                value *= static_cast<float>(frame);
            }
            sum += value;
        }
        return sum;
    }

    /// A box in this one. Negative sides mirror it.
    Brush Inner(float x, float y, float w, float h, float degrees) const {
        // The copy brings along the bitmap and the clip; size, axes and origin are replaced below.
        Brush inner = *this;
        inner.size_ = {std::abs(w), std::abs(h)};
        const float angle = degrees * std::numbers::pi_v<float> / 180;
        // Both axes are turned together and stay at right angles with a length of 1, which Cover
        // relies on. As y counts downwards, positive degrees turn clockwise unless an outer box is
        // mirrored.
        const PointF right = right_ * std::cos(angle) + down_ * std::sin(angle);
        const PointF down = down_ * std::cos(angle) - right_ * std::sin(angle);
        // After a quarter turn the box shall still fill the place it was given: for 20 by 10 the
        // inner box is 10 by 20, which covers 20 by 10 once turned.
        if (std::fmod(std::abs(degrees), 180.f) == 90) std::swap(inner.size_.X, inner.size_.Y);
        inner.right_ = w < 0 ? right * -1 : right;
        inner.down_ = h < 0 ? down * -1 : down;
        // x and y name the corner of the place even for a mirrored box: x = 4 and w = -10 still
        // cover 4 to 14.
        const PointF centre = At({x + std::abs(w) / 2, y + std::abs(h) / 2});
        // Going back from the centre makes the box turn about its middle. In the mirrored example
        // the centre is 9 and right_ points left, so the origin is 14, the other edge.
        inner.origin_ = centre - inner.right_ * (inner.size_.X / 2) - inner.down_ * (inner.size_.Y / 2);
        return inner;
    }

    void Fill(const Mark& mark, const Gradient& paint, int frame) {
        // A "!" after the kind asks for hard edges; Cover looks for it itself.
        const std::string kind = mark.words[0].substr(0, mark.words[0].find('!'));
        std::vector<float> numbers;
        const bool begins = kind == "line";  // with its width
        for (std::size_t i = 1; i < mark.words.size(); i++) {
            // Numbers take turns between x and y, which decides the side that a percentage refers
            // to. The width in front of a line's points shifts this by one, so it's a part of the
            // height.
            const bool across = (i % 2 == 1) != begins;
            numbers.push_back(Length(mark, mark.words[i], across ? size_.X : size_.Y, frame));
        }
        if (kind == "poly" || kind == "line") {
            std::vector<PointF> points;
            // For a line this starts at 1, behind the width.
            for (std::size_t i = begins; i + 1 < numbers.size(); i += 2)
                points.emplace_back(numbers[i], numbers[i + 1]);
            if (points.size() < 2) mark.line.Fail("\"" + kind + "\" needs more points");
            const auto [left, right] = std::ranges::minmax(points, {}, &PointF::X);
            const auto [top, bottom] = std::ranges::minmax(points, {}, &PointF::Y);
            // Half the width lies on either side of the line. Without it in the bounds, thick
            // lines would be cut off at their outermost points.
            const float swell = begins ? numbers[0] / 2 : 0;
            Cover(mark, paint, {left.X - swell, top.Y - swell}, {right.X + swell, bottom.Y + swell},
                  [&](PointF p) {
                      return begins ? DistanceToLines(p, points) - swell : DistanceToPolygon(p, points);
                  });
            return;
        }
        // A ring is the outline of an oval, a frame that of a box.
        const bool ring = kind == "ring" || kind == "frame", oval = kind == "oval" || kind == "ring";
        if (!ring && !oval && kind != "box") mark.line.Fail("there is no mark \"" + kind + "\"");
        if (numbers.size() < 4) mark.line.Fail("\"" + kind + "\" needs x, y, width and height");
        const float w = numbers[2] / 2, h = numbers[3] / 2;
        // An empty mark paints nothing, and DistanceToOval would divide by these.
        if (w <= 0 || h <= 0) return;
        const PointF centre(numbers[0] + w, numbers[1] + h);
        const float width = ring ? (numbers.size() > 4 ? numbers[4] : 1) : 0;
        // An outline has its width as the fifth number, so the radius moves to the sixth.
        const std::size_t at = ring ? 5 : 4;
        // A radius can't exceed half the shorter side: a box of 20 by 6 with radius 8 gets 3.
        const float radius = numbers.size() > at ? std::min({numbers[at], w, h}) : 0;
        Cover(mark, paint, centre - PointF(w, h), centre + PointF(w, h), [&](PointF p) {
            p = p - centre;
            const float d = oval ? DistanceToOval(p, w, h) : DistanceToBox(p, w, h, radius);
            // Negative only for d between -width and 0, so the outline lies within the mark's
            // bounds. With width 2, d = -1 gives -1, the middle of the stroke, while 0 and -2 both
            // give 0, its edges.
            return ring ? std::abs(d + width / 2) - width / 2 : d;
        });
    }

    /// Words always stand upright.
    void Write(const Mark& mark, Pixel colour, int frame, const std::string& text) {
        if (mark.words.size() < 5) mark.line.Fail("\"text\" needs a size, x, y and words");
        const int size = static_cast<int>(Length(mark, mark.words[1], size_.Y, frame));
        // The place follows the box as it is turned and mirrored; the letters are then set around
        // it unturned.
        const PointF centre =
            At({Length(mark, mark.words[2], size_.X, frame), Length(mark, mark.words[3], size_.Y, frame)});
        // The colour here doesn't matter, as just the opacity of the rendered words is used below.
        const host::fonts::Style style{.size = size, .bold = true, .color = {1, 1, 1, 1}};
        const host::Bitmap picture = RenderWords(style, text);
        // Measured against the whole area and not the inner box; words that are too wide are left
        // out rather than cut.
        if (picture.width > clip_.w + 1 || size > 2 * clip_.h) return;  // it doesn't fit
        const int left = static_cast<int>(std::lround(centre.X)) - picture.width / 2;
        const int top = static_cast<int>(std::lround(centre.Y)) - picture.height / 2;
        for (int y = 0; y < picture.height; y++) {
            for (int x = 0; x < picture.width; x++) {
                const Pixel& pixel = picture.At(x, picture.height - 1 - y);
                if (pixel.a) Put(left + x, top + y, colour, static_cast<float>(pixel.a) / 255);
            }
        }
    }

    const PointF& Size() const { return size_; }

  private:
    // From the box to the picture. Cover goes the other way with dot products.
    PointF At(PointF p) const { return origin_ + right_ * p.X + down_ * p.Y; }

    // Every painted pixel passes here. Only the clip is tested, so the area has to lie within the
    // bitmap. Rows of the bitmap count from the bottom, while y counts from the top.
    void Put(int x, int y, Pixel colour, float cover) {
        if (x < clip_.x || y < clip_.y || x >= clip_.x + clip_.w || y >= clip_.y + clip_.h) return;
        Blend(target_.At(x, target_.height - 1 - y), colour, cover);
    }

    // from and to bound the mark in the box's own coordinates, and distance takes such a point
    // too.
    template <class Distance>
    void Cover(const Mark& mark, const Gradient& paint, PointF from, PointF to, const Distance& distance) {
        // All four corners are needed, since in a turned box any of them may be the outermost one.
        const PointF corners[] = {At(from), At({to.X, from.Y}), At({from.X, to.Y}), At(to)};
        const auto [left, right] = std::ranges::minmax(corners, {}, &PointF::X);
        const auto [top, bottom] = std::ranges::minmax(corners, {}, &PointF::Y);
        // The margins make up for the cut-off fractions and leave room for soft edges, which reach
        // half a pixel beyond the mark. For a right edge of 10.7 the last column is 11.
        const int x1 = std::max(clip_.x, static_cast<int>(left.X) - 1);
        const int x2 = std::min(clip_.x + clip_.w, static_cast<int>(right.X) + 2);
        const int y1 = std::max(clip_.y, static_cast<int>(top.Y) - 1);
        const int y2 = std::min(clip_.y + clip_.h, static_cast<int>(bottom.Y) + 2);
        const bool sharp = mark.words[0].ends_with('!');
        for (int y = y1; y < y2; y++) {
            for (int x = x1; x < x2; x++) {
                const PointF rest =
                    PointF(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) - origin_;
                // Because the axes are perpendicular and of length 1, the dot products undo At.
                const PointF p(rest.Dot(right_), rest.Dot(down_));
                const float d = distance(p);
                // The edge fades over one pixel: d = -0.5 covers fully, 0 by half and 0.5 not at
                // all. A sharp mark takes a pixel wholly when its centre is inside.
                const float cover = sharp ? static_cast<float>(d < 0) : std::clamp(0.5f - d, 0.f, 1.f);
                if (cover <= 0) continue;
                // Follows the box's own y, so the gradient turns with the mark. The lower bound of
                // 1 keeps flat marks from dividing by zero.
                const float part = std::clamp((p.Y - from.Y) / std::max(to.Y - from.Y, 1.f), 0.f, 1.f);
                Put(x, y, Mix(paint.top, paint.bottom, part), cover);
            }
        }
    }

    host::Bitmap& target_;
    Area clip_;
    PointF size_, origin_, right_{1, 0}, down_{0, 1};
};

bool Shapes::Mark::IsSeen(int frame) const {
    // The frame must already be wrapped to the shape's length, as Draw does. Both ends of a range
    // belong to it.
    return frames.empty() || std::ranges::any_of(frames, [frame](const auto& range) {
               return range.first <= frame && frame <= range.second;
           });
}

Shapes::Shapes(Studio& studio) {
    // The shape that indented lines go to. Entries of a map stay where they are when others are
    // added, so the pointer keeps its use.
    Shape* shape = nullptr;
    for (const Line& line : studio.GetSources().ReadLines("shapes.txt")) {
        if (line.indented) {
            if (!shape) line.Fail("a mark needs a shape above it");
            Mark mark{line};
            mark.words = line.words;
            // "0-3,5:" becomes the ranges 0 to 3 and 5 to 5 and makes the shape 6 frames long. A
            // range without a dash has one part, which is both its front and its back.
            if (const std::string frames = mark.words[0]; frames.ends_with(':')) {
                for (const std::string& range : Split(frames.substr(0, frames.size() - 1), ',')) {
                    const std::vector<std::string> ends = Split(range, '-');
                    const int first = line.Number(ends.front(), 0, 999);
                    const int last = line.Number(ends.back(), first, 999);
                    mark.frames.emplace_back(first, last);
                    shape->frames = std::max(shape->frames, last + 1);
                }
                mark.words.erase(mark.words.begin());
            }
            if (mark.words.size() < 2) line.Fail("a mark is a colour, what to draw and where");
            // "use" has no paint of its own; the colours it passes on stand at the end of its
            // words.
            if (mark.words[0] != "use") {
                mark.paint = mark.words[0];
                mark.words.erase(mark.words.begin());
            }
            shape->marks.push_back(std::move(mark));
        } else if (line.words[0] == "shape") {
            shape = &shapes_[line.Word(1, "the shape's name")];
            if (!shape->marks.empty()) line.Fail("there is a shape of this name already");
            // Word has thrown by now if there is no name, so there are at least two words to skip.
            shape->colours.assign(line.words.begin() + 2, line.words.end());
        } else if (line.words[0] == "colour") {
            // Worked out at once, so a colour can build on those defined above it but not on later
            // ones.
            colours_[line.Word(1, "the colour's name")] =
                MakeColour(line, line.Word(2, "the colour"), {}, "");
        } else {
            line.Fail("expected a colour or a shape, not \"" + line.words[0] + "\"");
        }
    }
}

Pixel Shapes::MakeColour(const Line& line, std::string_view text, const std::vector<Pixel>& own,
                         std::string_view name) const {
    // The search starts behind the first character, so a colour is never cut to nothing by a
    // leading sign.
    const std::size_t end = std::min(text.find_first_of("+-/", 1), text.size());
    const std::string word(text.substr(0, end));
    Pixel colour;
    if (word == "?") {
        colour = ColourOf(name);
    } else if (word[0] == '$') {
        // "$" is short for "$1", the first of the colours passed in.
        const int index = word.size() == 1 ? 1 : line.Number(word.substr(1), 1, 9);
        if (index > std::ssize(own)) line.Fail("the shape has no colour " + word);
        colour = own[static_cast<std::size_t>(index - 1)];
    } else if (word[0] == '#') {
        std::uint32_t value = 0;
        const auto [stop, error] = std::from_chars(word.data() + 1, word.data() + word.size(), value, 16);
        if (error != std::errc() || stop != word.data() + word.size() || word.size() != 7)
            line.Fail("\"" + word + "\" is no colour: # and six hexadecimal digits");
        colour = {static_cast<std::uint8_t>(value >> 16), static_cast<std::uint8_t>(value >> 8),
                  static_cast<std::uint8_t>(value), 255};
    } else if (const auto found = colours_.find(word); found != colours_.end()) {
        colour = found->second;
    } else {
        line.Fail("there is no colour \"" + word + "\"");
    }
    // Percent: + towards white, - towards black, / of the opacity
    for (std::size_t at = end; at < text.size();) {
        const std::size_t next = std::min(text.find_first_of("+-/", at + 1), text.size());
        const float part = static_cast<float>(line.Number(text.substr(at + 1, next - at - 1), 0, 100)) / 100;
        // White and black borrow the colour's own opacity, so mixing doesn't change it.
        if (text[at] == '/')
            colour.a = static_cast<std::uint8_t>(std::lround(static_cast<float>(colour.a) * part));
        else
            colour = text[at] == '+' ? Mix(colour, {255, 255, 255, colour.a}, part)
                                     : Mix(colour, {0, 0, 0, colour.a}, part);
        at = next;
    }
    return colour;
}

std::vector<Pixel> Shapes::MakeColours(const Line& line, const std::string& shape,
                                       std::span<const std::string> given, const std::vector<Pixel>& own,
                                       std::string_view name) const {
    const auto found = shapes_.find(shape);
    if (found == shapes_.end()) line.Fail("there is no shape \"" + shape + "\"");
    std::vector<Pixel> colours;
    // A "$" in a given colour means a colour of the caller.
    for (const std::string& colour : given)
        colours.push_back(MakeColour(line, colour, own, name));
    const std::vector<std::string>& defaults = found->second.colours;
    // Defaults see the list as it grows, so "$1" is this shape's own first colour. With the
    // defaults "red $1-30" and "blue" given, the second becomes a darker blue. A default can't
    // refer to itself or a later one.
    for (std::size_t i = colours.size(); i < defaults.size(); i++)
        colours.push_back(MakeColour(line, defaults[i], colours, name));
    return colours;
}

void Shapes::Draw(host::Bitmap& target, const Area& area, const Placeholder& what) const {
    // Nothing encloses this shape, so "$" in the placeholder's colours is an error. MakeColours
    // also throws for an unknown shape, before the lookup below.
    const std::vector<Pixel> colours = MakeColours(what.line, what.shape, what.colours, {}, what.name);
    Draw(Brush(target, area), shapes_.at(what.shape), what.frame, colours, what);
}

void Shapes::Draw(Brush brush, const Shape& shape, int frame, const std::vector<Pixel>& colours,
                  const Placeholder& what) const {
    // In a shape of 4 frames, frame 5 is frame 1 again. Lengths with "f" count by the wrapped
    // frame, too, so movement starts over with it.
    if (shape.frames > 0) frame %= shape.frames;
    for (const Mark& mark : shape.marks) {
        if (!mark.IsSeen(frame)) continue;
        if (mark.words[0] == "use") {
            DrawOther(brush, mark, frame, colours, what);
            continue;
        }
        // "red>blue" runs from red to blue; without ">" both ends are the same colour. Text uses
        // the first one.
        const std::vector<std::string> ends = Split(mark.paint, '>');
        const Gradient paint{MakeColour(mark.line, ends.front(), colours, what.name),
                             MakeColour(mark.line, ends.back(), colours, what.name)};
        if (mark.words[0] == "text")
            brush.Write(mark, paint.top, frame, Describe(mark.words.back(), what));
        else
            brush.Fill(mark, paint, frame);
    }
}

/// use SHAPE x y width height [@FRAME] [^DEGREES] [COLOUR…]
void Shapes::DrawOther(const Brush& brush, const Mark& mark, int frame, const std::vector<Pixel>& colours,
                       const Placeholder& what) const {
    if (mark.words.size() < 6) mark.line.Fail("\"use\" needs a shape, x, y, width and height");
    const auto length = [&](std::size_t word, float side) {
        return brush.Length(mark, mark.words[word], side, frame);
    };
    const PointF& size = brush.Size();
    float degrees = 0;
    // Unless "@" says otherwise, the other shape gets the frame as wrapped by this one, and wraps
    // it again by its own length.
    int otherFrame = frame;
    std::size_t next = 6;
    for (; next < mark.words.size(); next++) {
        // "@" and "^" may come in either order; the first word with neither begins the colours.
        // "@1f+2" in frame 3 asks for frame 5. The side is 0, so percentages add nothing.
        const std::string& word = mark.words[next];
        if (word[0] == '@')
            otherFrame = static_cast<int>(brush.Length(mark, std::string_view(word).substr(1), 0, frame));
        else if (word[0] == '^')
            degrees = brush.Length(mark, std::string_view(word).substr(1), 0, frame);
        else
            break;
    }
    // The colours of this shape are passed as own, so "$1" hands its first colour on to the other.
    const std::vector<Pixel> others =
        MakeColours(mark.line, mark.words[1], std::span(mark.words).subspan(next), colours, what.name);
    Draw(brush.Inner(length(2, size.X), length(3, size.Y), length(4, size.X), length(5, size.Y), degrees),
         shapes_.at(mark.words[1]), otherFrame, others, what);
}

}  // namespace pack
