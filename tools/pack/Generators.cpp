#include "tools/pack/Generators.h"

#include "tools/pack/art/Script.h"
#include "tools/pack/people/People.h"
#include "tools/pack/solids/Sheets.h"

namespace pack {
namespace {

/// =fill COLOUR
Drawing DrawFill(Studio&, const Request& request) {
    const Line& line = request.line;
    if (request.width == 0) line.Fail("the size is missing, such as 32x32");
    Picture picture(request.width, request.height);
    picture.Fill(picture.Bounds(), ReadColour(line, line.Word(0, "the colour"))[3].ToPixel());
    return {std::move(picture)};
}

constexpr std::pair<std::string_view, Generator> kGenerators[] = {
    {"solids", solids::DrawSheet},
    {"cut", solids::DrawCut},
    {"scene", solids::DrawScene},
    {"thumbnail", solids::DrawThumbnail},
    {"fill", DrawFill},
    {"head", DrawHeadImage},
    {"body", DrawBodyImage},
    {"things", DrawThingsImage},
    {"motion", DrawMotionSheet},
    {"figure", DrawFigureSheet},
};

}  // namespace

Generator NeedGenerator(const Line& line, std::string_view name) {
    for (const auto& [known, generator] : kGenerators) {
        if (known == name) return generator;
    }
    line.Fail("there is no generator \"" + std::string(name) + "\"");
}

}  // namespace pack
