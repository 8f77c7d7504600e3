/*
 * Turns words into pictures in two ways. WriteText copies characters from grids that FindGlyph
 * looks up in a font block and lays them side by side. WriteWithPen first makes a plain face, from
 * the strokes of the letter blocks or from the game's font, and then colours it in bands, adds the
 * side and borders it. Both faces have the capitals in rows 0 to 29, which the bands count on.
 */
#include "tools/pack/paint/Lettering.h"

#include "tools/pack/paint/Figures.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <numbers>

namespace pack {
namespace {

constexpr Ink kLetterOutline(Ramp::Ink, 1);

/// font NAME, then lines of GRID CHARACTERS: the grid has them side by side, divided by "_".
std::vector<std::string> FindGlyph(const Script& script, const Mark& mark, char character) {
    const Block& font = script.Need(mark.line, "font", mark.Option("font", "large"));
    for (const Line& line : font.lines) {
        // The place of the character among the line's characters is also its place in the grid:
        // for "ABC", B has index 1 and takes the second piece of each row. The first line that
        // contains the character wins.
        const std::size_t index = line.Word(1, "the characters").find(character);
        if (index == std::string::npos) continue;
        std::vector<std::string> rows;
        for (const std::string& row : script.NeedGrid(line, line.words[0]).rows) {
            const std::vector<std::string> glyphs = Split(row, '_');
            if (index >= glyphs.size()) line.Fail("the grid has fewer characters");
            rows.push_back(glyphs[index]);
        }
        return rows;
    }
    mark.line.Fail(std::string("the font has no ") + character);
}

/// The outline also fills the corners.
Tones Bordered(const Tones& tones, Ink outline) {
    const Area& bounds = tones.Bounds();
    Tones result({bounds.x - 1, bounds.y - 1, bounds.w + 2, bounds.h + 2});
    tones.ForEach([&](int x, int y, Ink ink) {
        // Each inked pixel fills the nine around it, which is why the result is one pixel larger
        // on all sides. The tones go on top afterwards, or the outline would hide them.
        if (ink) result.Fill({x - 1, y - 1, 3, 3}, outline);
    });
    Put(result, tones);
    return result;
}

/// line:X,Y,X,Y[,PEN] or arc:X,Y,RX,RY,FROM,TO
void AddStroke(Tones& face, const Line& line, const std::string& stroke, float left) {
    constexpr int kArcSteps = 32;
    const std::vector<std::string> parts = Split(stroke, ':');
    const std::vector<float> v = ReadFloats(line, parts.back());
    const bool isArc = parts[0] == "arc";
    if (v.size() < (isArc ? 6 : 4)) line.Fail("\"" + stroke + "\" lacks numbers");
    std::vector<figures::Place> path{{v[0], v[1]}, {v[2], v[3]}};
    if (isArc) {
        path.clear();
        for (int i = 0; i <= kArcSteps; i++) {
            const float angle =
                std::lerp(v[4], v[5], static_cast<float>(i) / kArcSteps) * std::numbers::pi_v<float> / 180;
            // Degrees run anticlockwise from the right, hence the minus: FROM 0 TO 90 goes from
            // the right end to the top.
            path.push_back({v[0] + v[2] * std::cos(angle), v[1] - v[3] * std::sin(angle)});
        }
    }
    // A fifth number is the pen of a line; an arc has at least six numbers and keeps 4. This is a
    // radius, so strokes are 8 wide by default.
    const float pen = v.size() == 5 ? v[4] : 4;
    // Looks at 48 columns, from 8 before the letter's start; what a stroke has outside them isn't
    // drawn.
    face.Cut({static_cast<int>(left) - 8, face.Bounds().y, 48, face.Height()})
        .ForEach([&](int x, int y, Ink) {
            const figures::Place p{static_cast<float>(x) + .5f - left, static_cast<float>(y) + .5f};
            for (std::size_t i = 1; i < path.size(); i++) {
                if (figures::DistanceToSegment(p, path[i - 1], path[i]) <= pen)
                    face.Set(x, y, kLetterOutline);
            }
        });
}

constexpr int kCapitals = 30;

Tones DrawStrokes(const Script& script, const Line& line) {
    Tones face({-8, -8, 40 * static_cast<int>(line.words[1].size()), kCapitals + 20});
    float left = 0;
    for (const char character : line.words[1]) {
        const Line& letter = script.Need(line, "letter", std::string(1, character)).head;
        // The head holds "letter", the character and the advance before the strokes.
        for (std::size_t i = 3; i < letter.words.size(); i++)
            AddStroke(face, letter, letter.words[i], left);
        left += ReadFloat(letter, letter.Word(2, "the advance"));
    }
    return face;
}

/// With the middle of the letters where capitals have theirs.
Tones DrawWithFont(const std::string& word) {
    constexpr int kSize = 40;
    const host::Bitmap letters = RenderWords({.size = kSize, .bold = true, .color = {1, 1, 1, 1}}, word);
    // Letters 40 high start at row -5, so that their middle falls on row 15 like that of the
    // capitals.
    const int top = (kCapitals - letters.height) / 2;
    Tones face({-8, top - 8, letters.width + 16, letters.height + 20});
    for (int y = 0; y < letters.height; y++) {
        for (int x = 0; x < letters.width; x++) {
            // The bitmap's rows count from the bottom, so they are read in reverse. The threshold
            // makes the edges hard.
            if (letters.At(x, letters.height - 1 - y).a >= 128) face.Set(x, top + y, kLetterOutline);
        }
    }
    return face;
}

}  // namespace

host::Bitmap RenderWords(const host::fonts::Style& style, const std::string& words) {
    static std::mutex fonts;  // they serve one thread at a time
    const std::lock_guard lock(fonts);
    return host::fonts::Render(style, tarvex::Text::FromUtf8(words));
}

Picture WriteText(const Script& script, const Mark& mark) {
    const std::vector<std::string> colours = Split(mark.line.Word(2, "the colour"), '/');
    const Ink lower = mark.InkOf(colours[0]), upper = mark.Has("bare") ? lower : lower.Shaded(1);
    const std::string& words = mark.line.words[1];
    // The 0 sets the height of the whole font, so a font must have one even for words without it.
    const int height = static_cast<int>(FindGlyph(script, mark, '0').size());
    // A first guess at the width, cut to what was used once all characters are laid.
    Tones text(static_cast<int>(words.size()) * (height + 2), height);
    int left = 0;
    for (const char character : words) {
        // A space is half the height wide and needs no glyph.
        if (character == ' ') {
            left += height / 2;
            continue;
        }
        const std::vector<std::string> rows = FindGlyph(script, mark, character);
        for (int y = 0; y < std::ssize(rows); y++) {
            const std::string& row = rows[static_cast<std::size_t>(y)];
            for (std::size_t x = 0; (x = row.find('#', x)) != std::string::npos; x++)
                text.Set(left + static_cast<int>(x), y, 2 * y < height ? upper : lower);
        }
        left += static_cast<int>(rows[0].size()) + 1;
    }
    // Takes off the gap after the last character; words that are empty would otherwise give -1.
    text = text.Cut({0, 0, std::max(left - 1, 0), height});
    if (mark.Has("bare")) return ToPicture(text);
    return ToPicture(Bordered(text, colours.size() > 1 ? mark.InkOf(colours[1]) : kLetterOutline));
}

Picture WriteWithPen(const Script& script, const Mark& mark) {
    constexpr int kSide = 3;
    const Line& line = mark.line;
    // Asks for the last word needed before words 1 and 2 are used without a check.
    line.Word(3, "a colour");
    const bool isLatin = std::ranges::all_of(line.words[1], [](char c) { return c > 0; });
    const Tones face = isLatin ? DrawStrokes(script, line) : DrawWithFont(line.words[1]);
    const std::span<const std::string> bands = std::span(line.words).subspan(3);
    Tones word(face.Bounds());
    face.ForEach([&](int x, int y, Ink ink) {
        if (!ink) return;
        // The bands share rows 4 to 29: three of them start at rows 4, 13 and 22. Pen strokes
        // reach above and below these rows, and the clamp gives them the first and last band.
        const auto band = std::clamp<std::ptrdiff_t>((y - 4) * std::ssize(bands) / (kCapitals - 4), 0,
                                                     std::ssize(bands) - 1);
        ink = mark.InkOf(bands[static_cast<std::size_t>(band)]);
        // Lays the side colour from this pixel downwards. This needs the upper pixels to come
        // first: the next pixel of the face then paints over the side, which remains visible just
        // below the lower edges.
        word.Fill({x, y, 1, kSide + 1}, mark.InkOf(line.words[2]));
        // A pixel with nothing above it gets tone 5 as a highlight, one with nothing beneath it a
        // darker tone.
        word.Set(x, y, !face.Get(x, y - 1) ? Ink(ink.ramp, 5) : ink.Shaded(face.Get(x, y + 1) ? 0 : -1));
    });
    return ToPicture(Outlined(Bordered(word, kLetterOutline)).Trimmed());
}

}  // namespace pack
