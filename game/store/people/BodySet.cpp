#include "game/store/people/BodySet.h"

#include "base/types/Dir.h"
#include "game/resid/Resource.h"

namespace game {
namespace {

/// Sheets of one speed that follow one another.
struct SheetRun {
    int first, last, speed;
};

/// In fours.
constexpr SheetRun kTurningSheets[] = {
    {0, 15, 12},     // standing, also with a basket
    {16, 31, 4},     // walking, the same
    {32, 35, 12},    // standing with a bag
    {36, 39, 4},     // walking with it
    {40, 43, 12},    // taking something
    {44, 47, 2},     // happy
    {48, 55, 8},     // bicycle, motorbike
    {56, 59, 13},    // bowing
    {60, 63, 12},    // at the register
    {64, 67, 10},    // sweeping
    {68, 71, 8},     // losing
    {72, 75, 3},     // clapping
    {82, 85, 3},     // opening the umbrella
    {86, 89, 2},     // closing it
    {90, 93, 12},    // standing under it
    {94, 97, 4},     // walking under it
    {98, 109, 12},   // taking something, with a basket
    {110, 129, 4},   // drinking, eating, mopping
    {130, 137, 3},   // polishing, stocking
    {138, 141, 10},  // a car
    {142, 145, 4},   // the truck
    {146, 149, 10},  // a car
    {157, 236, 10},  // using facilities, working at shelves
    {237, 240, 4},   // the bus
    {241, 252, 10},  // more cars
};

/// The scenes of screens, which face down.
constexpr SheetRun kSingleSheets[] = {{76, 76, 5},  {77, 77, 8},   {78, 80, 10},
                                      {81, 81, 12}, {150, 156, 1}, {253, 253, 5}};

}  // namespace

BodySet::BodySet() {
    const auto addGroups = [this](const SheetRun& run, int size) {
        for (int first = run.first; first <= run.last; first += size) {
            BeginGroup();
            for (int dir = 0; dir < size; ++dir)
                Add(first + dir, run.speed, size == 1 ? Dir::DOWN : dir, {0, 0, 0});
            EndGroup();
        }
    };
    for (const SheetRun& run : kTurningSheets)
        addGroups(run, Dir::END);
    for (const SheetRun& run : kSingleSheets)
        addGroups(run, 1);
}

ResourceManager* BodySet::GetResource() const {
    return Resource::body.Get();
}

}  // namespace game
