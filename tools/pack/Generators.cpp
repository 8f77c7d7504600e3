/*
 * Turns the name of a generator into the function that draws, by a search through one fixed table;
 * a new generator is known as soon as it has a row there.
 */
#include "tools/pack/Generators.h"

#include "tools/pack/paint/Painter.h"
#include "tools/pack/paint/Reduced.h"
#include "tools/pack/people/People.h"
#include "tools/pack/solids/Sheets.h"

namespace pack {
namespace {

constexpr std::pair<std::string_view, Generator> kGenerators[] = {
    {"solids", solids::DrawSheet}, {"cut", solids::DrawCut},
    {"scene", solids::DrawScene},  {"thumbnail", solids::DrawThumbnail},
    {"paint", DrawPainted},        {"frames", DrawPaintedFrames},
    {"reduced", DrawReduced},      {"head", DrawHeadImage},
    {"body", DrawBodyImage},       {"things", DrawThingsImage},
    {"motion", DrawMotionSheet},   {"figure", DrawFigureSheet},
};

}  // namespace

Generator NeedGenerator(const Line& line, std::string_view name) {
    for (const auto& [known, generator] : kGenerators) {
        if (known == name) return generator;
    }
    // Nothing is returned after this, so Fail must not come back.
    line.Fail("there is no generator \"" + std::string(name) + "\"");
}

}  // namespace pack
