/*
 * Finds an image's line in another package's manifest, has its generator draw it at its own size,
 * strips the outline, shrinks the rest and outlines it anew if it had an outline before. The place
 * in the cell is worked out from where the body stood in the original, so that images of one
 * package still line up.
 */
#include "tools/pack/paint/Reduced.h"

#include "tools/pack/Generators.h"
#include "tools/pack/art/Script.h"
#include "tools/pack/paint/PixelEmoji.h"

namespace pack {
namespace {

struct Original {
    Picture picture;     // empty when the package has no such image
    bool fills = false;  // it has no size of its own
};

Original DrawOriginal(Studio& studio, const Request& request, int number) {
    const std::string package = request.line.Word(0, "the package");
    for (const Line& line : studio.GetSources().ReadLines("manifest/" + package + ".txt")) {
        const std::vector<std::string>& words = line.words;
        if (words.size() < 4 || words[0] != "image" || words[1] != std::to_string(number)) continue;
        const bool fills = words[3].starts_with('=');
        const std::size_t at = fills ? 3 : 4;
        if (at >= words.size() || !words[at].starts_with('=')) line.Fail("nobody has drawn this yet");
        Request original{.line = line, .width = request.width, .height = request.height};
        // The generator expects its own words first. With 96x64 as word 3 and =paint as word 4,
        // five words go; with =paint as word 3, four.
        original.line.words.erase(original.line.words.begin(),
                                  original.line.words.begin() + static_cast<std::ptrdiff_t>(at) + 1);
        if (!fills) {
            const std::vector<std::string> sides = Split(words[3], 'x');
            original.width = line.Number(sides.front(), 1, 999);
            original.height = line.Number(sides.back(), 1, 999);
        }
        return {NeedGenerator(line, words[at].substr(1))(studio, original).image, fills};
    }
    return {};
}

/// Without its outline, which would stay as thick as it was. Tells whether there was one.
Picture Peeled(const Picture& picture, bool& wasOutlined) {
    Tones tones(picture.Bounds());
    picture.ForEach([&](int x, int y, host::Pixel pixel) {
        if (pixel.a >= 128) tones.Set(x, y, NearestInk(pixel));
    });
    // Pixels are judged by the untouched tones; otherwise each one cleared would lay bare the
    // next, and dark areas would be eaten away.
    Tones result = tones;
    tones.ForEach([&](int x, int y, Ink ink) {
        const bool isInside =
            tones.Get(x - 1, y) && tones.Get(x + 1, y) && tones.Get(x, y - 1) && tones.Get(x, y + 1);
        if (!ink || ink.tone != 0 || isInside) return;
        result.Set(x, y, {});
        wasOutlined = true;
    });
    return ToPicture(result.Trimmed());
}

}  // namespace

Drawing DrawReduced(Studio& studio, const Request& request) {
    constexpr int kColours = 12;
    const Line& line = request.line;
    const std::size_t options = line.words.size() > 1 && line.words[1].find(':') == std::string::npos ? 2 : 1;
    // At least 3, since a new outline takes 2 and the body needs 1.
    const int widest = options > 1 ? line.Number(line.words[1], 3, request.width) : request.width;
    const int first = line.Number(Options(line, options, {"from"}).Get("from", "0"), 0, 999);
    Picture result(request.width, request.height);
    // With from:10, frame 2 shows image 12. A number that the manifest lacks leaves the cell
    // empty.
    const auto [whole, fills] = DrawOriginal(studio, request, first + request.frame);
    bool isOutlined = false;
    const Picture body = Peeled(whole, isOutlined);
    if (body.IsEmpty()) return {result};

    const Area &from = whole.Bounds(), &area = body.Bounds();
    const auto reduced = [&, fills = fills](int length) {
        // Heights use the ratio of the widths too, which keeps the proportions: from 96 to 48
        // wide, a body of 60 becomes 30.
        return fills ? request.width : std::max(1, length * request.width / from.w);
    };
    const int edges = isOutlined ? 2 : 0;
    const Tones shrunk = Shrink(body, std::min(reduced(area.w), widest - edges),
                                std::min(reduced(area.h), request.height - edges), kColours);
    Picture small = ToPicture(isOutlined ? Outlined(shrunk) : shrunk);
    // Twice the middle, so that halves survive: a body 60 wide at 18 of 96 gives (36 + 60) * 48 /
    // 96 = 48. With its outline it is 32 wide and starts at (48 - 32 + 1) / 2 = 8.
    const int middle = fills ? request.width : (2 * (area.x - from.x) + area.w) * request.width / from.w;
    // The 1 allows for an outline's row under the body: one that ends at 63 of 64 rows gives 64 *
    // 32 / 64 = 32, the floor of a cell 32 high.
    const int bottom = fills ? request.height : (area.y - from.y + area.h + 1) * request.height / from.h;
    small.MoveTo((middle - small.Width() + 1) / 2, std::max(0, bottom - small.Height()));
    Put(result, small);
    return {result};
}

}  // namespace pack
