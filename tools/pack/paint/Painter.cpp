/*
 * Paints pictures by laying marks one after another on a canvas. Paint divides the lines into
 * marks; Apply goes through a mark's repeats, finds the box, has Draw make a picture, then
 * recolours, reshapes and lays it. A kind that Draw doesn't know is the name of another picture,
 * for which DrawNamed calls Paint again with a Setting of its own, so pictures nest. DrawPainted
 * and DrawPaintedFrames start all this for a request, as one picture or as a sheet of frames.
 */
#include "tools/pack/paint/Painter.h"

#include "tools/pack/paint/Figures.h"
#include "tools/pack/paint/Lettering.h"
#include "tools/pack/paint/PixelEmoji.h"
#include "tools/pack/people/People.h"
#include "tools/pack/solids/Sheets.h"
#include "tools/pack/solids/Workshop.h"

#include <cmath>
#include <numbers>

namespace pack {
namespace {

// The first ends the recursion of nested pictures, the second limits a side, not the area.
constexpr int kMostDepth = 12, kMostPixels = 2048;

constexpr std::pair<std::string_view, Picture (*)(const Mark&)> kFigures[] = {
    {"box", figures::Box},    {"oval", figures::Oval}, {"ball", figures::Ball}, {"poly", figures::Polygon},
    {"line", figures::Lines}, {"star", figures::Star}, {"rays", figures::Rays}, {"fade", figures::Fade},
    {"glow", figures::Glow},  {"haze", figures::Haze}};

// Halves always go up, below 0 too: -2.5 becomes -2, where std::round gives -3. Things that move
// across 0 thus keep an even pace.
int Round(float value) {
    return static_cast<int>(std::floor(value + .5f));
}

Area ReadSize(const Line& line, std::string_view word) {
    const std::vector<std::string> sides = Split(word, 'x');
    if (sides.size() != 2) line.Fail("\"" + std::string(word) + "\" is no size, such as 32x32");
    return {0, 0, line.Number(sides[0], 1, kMostPixels), line.Number(sides[1], 1, kMostPixels)};
}

/// "0-1,3:" before a mark. Takes it away.
bool IsSeen(Line& line, int frame) {
    // A copy, because the word is erased from the line below. "0-1,3:" is seen in frames 0, 1 and
    // 3; a single number is a range whose two ends are the same.
    const std::string frames = line.words[0];
    if (!frames.ends_with(':')) return true;
    line.words.erase(line.words.begin());
    line.Word(0, "the mark");
    return std::ranges::any_of(
        Split(frames.substr(0, frames.size() - 1), ','), [&](const std::string& range) {
            const std::vector<std::string> ends = Split(range, '-');
            return ReadInt(line, ends.front()) <= frame && frame <= ReadInt(line, ends.back());
        });
}

/// in:X,Y,W,H by its corner, at:X,Y[,W[,H]] by its middle, foot:X,Y[,W[,H]] by the middle of its lower edge.
Area FindBox(const Mark& mark, const Setting& setting) {
    // If several are given, at comes before foot and foot before in. With none, the box is the
    // whole picture.
    const std::string_view by = mark.Has("at") ? "at" : mark.Has("foot") ? "foot" : "in";
    std::vector<float> v =
        mark.Lengths(mark.Option(by, "0,0,100%,100%"), setting.width, setting.height, by == "in" ? 4 : 2);
    // "at:16,16" gives a box of no size, around which pictures with a size of their own are still
    // centred; "at:16,16,8" gives 8x8.
    if (v.size() == 2) v.push_back(0);
    if (v.size() == 3) v.push_back(v[2]);
    if (mark.Has("polar")) {
        // Distance, angle and an optional height in percent, which flattens the circle. Angle 0 is
        // up and 90 right, so "10,90" adds 10 to x. A percentage of the angle is one of the full
        // 360, so 25% is a right angle too.
        const std::vector<float> polar = mark.Lengths(mark.Option("polar"), setting.width, 360, 2);
        const float angle = polar[1] * std::numbers::pi_v<float> / 180;
        v[0] += polar[0] * std::sin(angle);
        v[1] -= polar[0] * std::cos(angle) * (polar.size() > 2 ? polar[2] / 100 : 1);
    }
    // Sums may come out negative; such a side becomes 0.
    Area box{0, 0, std::clamp(Round(v[2]), 0, kMostPixels), std::clamp(Round(v[3]), 0, kMostPixels)};
    box.x = Round(v[0]) - (by == "in" ? 0 : box.w / 2);
    box.y = Round(v[1]) - (by == "in" ? 0 : by == "at" ? box.h / 2 : box.h);
    if (mark.Has("wrap")) {
        // The remainder of a negative number is negative, hence the second one: -3 in a width of
        // 32 becomes 29. This wraps the corner alone, and the mark is still drawn once.
        box.x = (box.x % setting.width + setting.width) % setting.width;
        box.y = (box.y % setting.height + setting.height) % setting.height;
    }
    return box;
}

/// Made longer by repeating `span` of its items from `at` on.
template <class Items>
Items Grown(const Items& items, int at, int span, int length) {
    // "abcd" with at 1, span 2 and length 7 keeps a and d and puts five letters between them:
    // "abcbcbd". If the length is less than the ends need, the middle vanishes and the ends stay
    // whole, so the result can be longer than asked.
    Items result(items.begin(), items.begin() + at);
    for (int i = 0; i < length - (std::ssize(items) - span); i++)
        result.push_back(items[static_cast<std::size_t>(at + i % span)]);
    result.insert(result.end(), items.begin() + at + span, items.end());
    return result;
}

/// Without what is translucent.
Tones ToTones(const Picture& picture) {
    Tones tones(picture.Bounds());
    picture.ForEach([&](int x, int y, host::Pixel pixel) {
        if (pixel.a == 255) tones.Set(x, y, NearestInk(pixel));
    });
    return tones;
}

template <class Change>
void Recolour(Picture& picture, Change change) {
    // Runs over a copy in tones, so the picture may be changed meanwhile. Translucent pixels
    // aren't in that copy and keep their colour.
    ToTones(picture).ForEach([&](int x, int y, Ink ink) {
        if (ink) picture.Set(x, y, change(ink).ToPixel());
    });
}

/// swap:FROM/TO…, tint:COLOUR, shade:STEPS, solid:COLOUR
void ChangeColours(Picture& picture, const Mark& mark) {
    // The four changes build on each other in this order, whatever the order in the line. Within
    // swap an ink changes once, by the first pair that fits, so red/blue/blue/red exchanges the
    // two; a last colour without a partner is ignored.
    if (mark.Has("swap")) {
        const std::vector<Colour> pairs = ReadColours(mark.line, mark.Option("swap"));
        Recolour(picture, [&](Ink ink) {
            for (std::size_t i = 0; i + 1 < pairs.size(); i += 2) {
                if (pairs[i].ramp == ink.ramp) return pairs[i + 1][ink.tone];
            }
            return ink;
        });
    }
    if (mark.Has("tint")) {
        const Colour colour = ReadColour(mark.line, mark.Option("tint"));
        Recolour(picture, [&](Ink ink) {
            // The tone follows the lightness of the old ink: .9 gives .6 * 7 = 4.2, so tone 4.
            // Tone 0 stays 0, and no other tone falls to it.
            return colour[ink.tone ? std::max(1, Round((Lightness(ink) - .3f) * 7)) : 0];
        });
    }
    if (const int steps = Round(mark.Number("shade", 0)))
        Recolour(picture, [&](Ink ink) { return ink.Shaded(steps); });
    if (mark.Has("solid")) Recolour(picture, [&](Ink) { return mark.InkOf(mark.Option("solid")); });
}

Picture Stretched(const Picture& picture, int width, int height) {
    const Area& from = picture.Bounds();
    Picture result(width, height);
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++)
            result.Set(x, y,
                       picture.Get(from.x + (2 * x + 1) * from.w / (2 * width),
                                   from.y + (2 * y + 1) * from.h / (2 * height)));
    }
    return result;
}

Picture ChangeShape(Picture picture, const Mark& mark) {
    if (mark.Has("flip")) {
        picture = picture.Mirrored();
        // Mirrors about the picture's own x = 0 and not its middle: columns -3 to 6 become -7 to
        // 2. A figure that stands on its point therefore still does.
        picture.MoveTo(-picture.Bounds().x - picture.Width(), picture.Bounds().y);
    }
    // Quarter turns; the mask makes -1 into 3.
    for (int turns = Round(mark.Number("turn", 0)) & 3; turns > 0; turns--)
        picture = picture.Turned();
    if (mark.Has("zoom")) picture = picture.Enlarged(std::clamp(Round(mark.Number("zoom", 1)), 1, 8));
    if (mark.Has("fit")) {
        // Percentages refer to the size that the picture has by now, after turn and zoom.
        const std::vector<float> size =
            mark.Lengths(mark.Option("fit"), picture.Width(), picture.Height(), 2);
        picture = Stretched(picture, std::clamp(Round(size[0]), 0, kMostPixels),
                            std::clamp(Round(size[1]), 0, kMostPixels));
    }
    // ToTones leaves out translucent pixels, so the rims are put over the picture instead of
    // replacing it.
    if (mark.Has("rims")) Put(picture, ToPicture(WithRims(ToTones(picture))));
    if (mark.Has("outline")) {
        Picture outlined = ToPicture(Outlined(ToTones(picture)));
        // This recolours the body as well, which is why the picture is put back on top afterwards.
        if (const std::string colour = mark.Option("outline"); !colour.empty())
            Recolour(outlined, [&](Ink) { return mark.InkOf(colour); });
        Put(outlined, picture);
        return outlined;
    }
    return picture;
}

void Lay(Picture& canvas, Picture picture, const Mark& mark) {
    // Expects the picture to be in its final place, because erase and inside compare it with the
    // canvas pixel by pixel. Erasing goes by the shape alone and ignores alpha.
    const float opacity = mark.Number("alpha", 100) / 100;
    if (mark.Has("erase")) {
        picture.ForEach([&](int x, int y, host::Pixel pixel) {
            if (pixel.a) canvas.Set(x, y, {});
        });
    } else if (mark.Has("under")) {
        // The canvas is rebuilt with the picture laid first and the old contents over it.
        Picture below(canvas.Bounds());
        Put(below, picture, 0, 0, opacity);
        Put(below, canvas);
        canvas = std::move(below);
    } else {
        if (mark.Has("inside")) {
            // Walks over a copy, since pixels are cleared on the way.
            Picture(picture).ForEach([&](int x, int y, host::Pixel) {
                if (canvas.Get(x, y).a == 0) picture.Set(x, y, {});
            });
        }
        Put(canvas, picture, 0, 0, opacity);
    }
}

/// Redrawn to fit the mark's box, without shadows.
Picture Shrunk(Picture picture, const Mark& mark) {
    constexpr int kColours = 12;
    Picture(picture).ForEach([&](int x, int y, host::Pixel pixel) {
        if (pixel.a < 128) picture.Set(x, y, {});
    });
    // Trimmed after the faint pixels are gone, so that a shadow doesn't take up room when the rest
    // is made to fit.
    picture = picture.Trimmed();
    if (picture.IsEmpty()) return picture;
    // The 2 leaves a pixel on each side for the outline.
    return ToPicture(Outlined(Shrink(picture, mark.width - 2, mark.height - 2, kColours)));
}

Picture DrawEmoji(const Mark& mark) {
    // Room for the outline, which a bare emoji goes without; that one also gets by with 5 colours
    // instead of 10.
    const int edge = mark.Has("bare") ? 0 : 2;
    const Tones tones =
        ShrinkEmoji(mark.line, mark.line.Word(1, "the emoji"), mark.width - edge, mark.height - edge,
                    std::max(1, Round(mark.Number("colours", edge ? 10 : 5))));
    return ToPicture(edge ? Outlined(WithRims(tones)) : tones);
}

}  // namespace

// Reads the scripts once; fonts and letters are among them because text and pen marks look theirs
// up in the same script.
Painter::Painter(Studio& studio)
    : studio_(studio),
      script_(studio.GetSources().ReadLines("art/pictures/"), {"picture", "font", "letter"}) {}

Picture Painter::Paint(std::span<const Line> lines, const Setting& setting) const {
    Picture canvas(setting.width, setting.height);
    if (canvas.IsEmpty()) return canvas;
    for (const Line& line : lines) {
        for (auto from = line.words.begin(); from != line.words.end();) {
            // A ";" has to stand as a word of its own. Empty stretches between two of them are
            // skipped.
            const auto to = std::find(from, line.words.end(), ";");
            Line mark{line.file, line.number, false, {from, to}};
            if (from != to && IsSeen(mark, setting.frame)) Apply(canvas, mark, setting);
            from = to == line.words.end() ? to : to + 1;
        }
    }
    return canvas;
}

void Painter::Apply(Picture& canvas, const Line& line, const Setting& setting) const {
    // The number of repeats is needed before there are any, so it is read as repeat 0 has it. 0 or
    // less draws nothing.
    const int repeats = Round(Mark(line, setting, 0).Number("n", 1));
    for (int repeat = 0; repeat < repeats; repeat++) {
        Mark mark(line, setting, repeat);
        // Makes a choice possible, such as "box|nothing red", which is there in every other frame.
        if (mark.Kind() == "nothing") continue;
        const Area box = FindBox(mark, setting);
        mark.width = box.w, mark.height = box.h;
        // The picture is turned after it is drawn. For a box of 20x10 and one quarter turn it is
        // drawn 10x20, so that it fits in the end.
        if (Round(mark.Number("turn", 0)) & 1) std::swap(mark.width, mark.height);
        Picture picture = Draw(mark, setting);
        // Colours change before Shrunk adds its outline, which so keeps its own ink. The shape
        // comes last, because zoom and fit should act on the finished picture.
        ChangeColours(picture, mark);
        if (mark.Has("shrink")) picture = Shrunk(std::move(picture), mark);
        picture = ChangeShape(std::move(picture), mark);

        // What has a point of its own stands on it; all else lies in the middle of its box, or on its lower
        // edge.
        const int spare = box.h - picture.Height();
        // Move shifts the picture's own point to the middle of the lower edge, while MoveTo sets
        // its corner. Shrinking loses that point, so shrunk ones are placed like the others. The
        // shift by 1 rounds down for pictures larger than the box as well, where a division would
        // round towards 0.
        if ((mark.Kind() == "person" || mark.Kind() == "model") && !mark.Has("shrink"))
            picture.Move(box.x + box.w / 2, box.y + box.h);
        else
            picture.MoveTo(box.x + ((box.w - picture.Width() + 1) >> 1),
                           box.y + (mark.Has("foot") ? spare : (spare + 1) >> 1));
        Lay(canvas, std::move(picture), mark);
    }
}

Picture Painter::Draw(const Mark& mark, const Setting& setting) const {
    const Line& line = mark.line;
    const std::string& kind = mark.Kind();
    // Built-in kinds come before the script, so a picture that has the name of one can't be used
    // as a mark.
    for (const auto& [name, draw] : kFigures) {
        if (name == kind) return draw(mark);
    }
    if (kind == "grid" || kind == "grow") return DrawGrid(mark);
    if (kind == "emoji") return DrawEmoji(mark);
    if (kind == "text") return WriteText(script_, mark);
    if (kind == "pen") return WriteWithPen(script_, mark);
    // For a nested picture the words after the kind become $1, $2 and so on, and the box its size.
    // The frame is passed on unless the mark sets another.
    Setting inner{mark.width,
                  mark.height,
                  Round(mark.Number("frame", static_cast<float>(setting.frame))),
                  {line.words.begin() + 1, line.words.end()},
                  setting.depth + 1};
    // Choices by frame take a remainder, which needs a number from 0 up.
    if (inner.frame < 0) line.Fail("frames count from 0");
    if (kind == "person") {
        const int direction = line.Number(line.Word(2, "the direction"), 0, 3);
        return studio_.Get<People>().DrawFigure(line, line.words[1], direction,
                                                line.words.size() > 3 ? line.words[3] : "stand", inner.frame);
    }
    if (kind == "model") {
        Line words = line;
        // The constructor of Mark took these options out of the words; they are written back as
        // "name:value" for the Options that the subject is read with.
        for (const char* option : {"c", "v", "s", "dir", "night"}) {
            if (mark.Has(option)) words.words.push_back(option + (":" + mark.Option(option)));
        }
        const solids::Subject subject(line, line.Word(1, "the model"),
                                      Options(words, 2, {"c", "v", "s", "dir", "night"}));
        Picture model = studio_.Get<solids::Workshop>().Draw(subject);
        model.Move(-30, -15);  // to the middle of its lowest cell
        return model;
    }
    if (kind == "scene") {
        // Holds just the name, but keeps file and number so that mistakes still point to this
        // line.
        const Line scene{line.file, line.number, false, {line.Word(1, "the scene")}};
        return solids::DrawScene(studio_, {.line = scene, .width = mark.width, .height = mark.height}).image;
    }
    if (kind == "face") {
        const Look look = studio_.Get<People>().GetLook(line, line.Word(1, "the person"));
        return ToPicture(look.DrawHead(false, line.words.size() > 2 ? line.words[2] : "").Trimmed());
    }
    return DrawNamed(mark, inner);
}

/// picture NAME [WIDTHxHEIGHT] [what $1, $2… are unless the mark gives them]
Picture Painter::DrawNamed(const Mark& mark, const Setting& given) const {
    const Block& picture = script_.Need(mark.line, "picture", mark.Kind());
    // A loop isn't looked for as such: a picture within itself goes deeper until it passes the
    // limit and is reported here.
    if (given.depth > kMostDepth) mark.line.Fail("the picture is a part of itself");
    Setting setting = given;
    std::span<const std::string> defaults = std::span(picture.head.words).subspan(2);
    // A first default that starts with a digit and contains an x, such as 32x32, is the picture's
    // own size and not $1. Without it the picture takes the size of the mark's box.
    if (!defaults.empty() && std::isdigit(static_cast<unsigned char>(defaults[0][0])) &&
        defaults[0].find('x') != std::string::npos) {
        const Area size = ReadSize(picture.head, defaults[0]);
        setting.width = size.w, setting.height = size.h;
        defaults = defaults.subspan(1);
    }
    // Fills just the places that the mark left open: with one word given and three defaults, the
    // second and third are used.
    for (std::size_t i = setting.arguments.size(); i < defaults.size(); i++)
        setting.arguments.push_back(defaults[i]);
    try {
        return Paint(picture.lines, setting);
    } catch (const std::runtime_error& error) {
        // What is wrong there may be a word that was given here.
        if (given.arguments.empty()) throw;
        // Adds the place of use below the message. Nested uses that have arguments add a line
        // each, from the innermost outwards.
        throw std::runtime_error(error.what() + ("\n" + mark.line.file) + ":" +
                                 std::to_string(mark.line.number) + ": used here");
    }
}

/// grid NAME COLOURS as it is; with grow, its column X and row Y repeat until it fills the box.
Picture Painter::DrawGrid(const Mark& mark) const {
    const Line& line = mark.line;
    LetterGrid grid = script_.NeedGrid(line, line.Word(1, "the grid"));
    if (mark.Kind() == "grow") {
        const int span = Round(mark.Number("span", 1));
        // Checked before Grown, which cuts the rows at these places without looking.
        if (span < 1 || grid.x < 0 || grid.y < 0 || grid.x + span > grid.Width() || grid.y >= grid.Height())
            line.Fail("what should repeat lies outside the grid");
        for (std::string& row : grid.rows)
            row = Grown(row, grid.x, span, mark.width);
        // The rows are already at full width here, so repeating one copies a finished line.
        // Corners narrower or lower than the box keep their size; a box smaller than all corners
        // together is overrun.
        grid.rows = Grown(grid.rows, grid.y, 1, mark.height);
        // Happens when a grid of a single row is to fill a height of 0.
        if (grid.rows.empty()) return {};
    }
    return ToPicture(grid.Draw(Letters(ReadColours(line, line.words.size() > 2 ? line.words[2] : "white"))));
}

Drawing DrawPainted(Studio& studio, const Request& request) {
    const Painter& painter = studio.Get<Painter>();
    // With a width, the request's line is itself the marks to paint. Without one, the line starts
    // with the size and the rows hold the marks.
    if (request.width > 0)
        return {painter.Paint({&request.line, 1}, {request.width, request.height, request.frame})};
    const Area size = ReadSize(request.line, request.line.Word(0, "the size"));
    return {painter.Paint(request.rows, {size.w, size.h})};
}

Drawing DrawPaintedFrames(Studio& studio, const Request& request) {
    const Area size = ReadSize(request.line, request.line.Word(0, "the size"));
    const Options options(request.line, 1, {"at", "trim"});
    const std::vector<int> at = ReadInts(request.line, options.Get("at", "0,0"), 2);
    SheetBuilder sheet;
    int next = 0;
    // Copied, because the count is taken off the front. "x4 walk" paints walk for frames 0 to 3, a
    // row without a count just frame 0. A first word that begins with x is always read as a count.
    for (Line row : request.rows) {
        int count = 1;
        if (row.words[0].starts_with('x')) {
            count = row.Number(row.words[0].substr(1), 1, 999);
            row.words.erase(row.words.begin());
        }
        for (int frame = 0; frame < count; frame++) {
            Picture picture = studio.Get<Painter>().Paint({&row, 1}, {size.w, size.h, frame});
            picture.Move(at[0], at[1]);
            // The number runs on through the rows while the frame starts again at 0: rows of 4 and
            // 2 fill places 0 to 3 and 4 to 5.
            sheet.AddWhole(next++, 0, options.Has("trim") ? picture.Trimmed() : picture);
        }
    }
    return std::move(sheet).Finish();
}

}  // namespace pack
