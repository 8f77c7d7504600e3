/*
 * Turns what a search or a flood has left in the nodes into a picture of signs, one for each cell,
 * and writes it to the log. Cells with a building are round and the others square, hollow where
 * the search came and filled where it didn't. Both methods read cells_ and so have to run before
 * the next search clears it. LogRoute also numbers the steps and cuts the picture to the searched
 * part.
 */
#include "base/port/Log.h"
#include "framework/route/RouteMap.h"

namespace tarvex::framework {
namespace {

/// With a building, or without.
char16_t Reached(const TfMapChip* chip) noexcept {
    return chip && chip->GetBuilding() ? u'○' : u'□';
}
char16_t Unreached(const TfMapChip* chip) noexcept {
    return chip && chip->GetBuilding() ? u'●' : u'■';
}

}  // namespace

void RouteMap::LogRoute(const RouteNode& start, const RouteNode* found) const {
    Grid<std::u16string> picture(map_.Width(), map_.Height());
    Rect seen(start.Xi, start.Yi, 1, 1);
    const RouteNode* goal = nullptr;
    ForCells(map_.WholeMap(), [&](int xi, int yi) {
        const RouteNode& node = cells_(xi, yi);
        const TfMapChip* chip = map_.GetMapchip(xi, yi);
        // The rest of the queue could have been gone through as well.
        const bool isSeen = node.IsFix() || node.IsQueue() || node.IsGoal();
        picture[yi][xi] = node.IsGoal() ? u'★' : isSeen ? Reached(chip) : Unreached(chip);
        if (isSeen) seen = Union(seen, {xi, yi, 1, 1});
        if (node.IsGoal()) goal = &node;
    });
    const std::vector<Location> route = CellsTo(found);
    // Start and goal get no number: a route of 5 cells shows 01 to 03. Comparing i + 1 keeps an
    // empty route from wrapping below zero.
    for (std::size_t i = 1; i + 1 < route.size(); ++i) {
        const Text number = Concat(i < 10 ? u"0" : u"", std::min<int>(static_cast<int>(i), 99));
        picture[route[i].Yi][route[i].Xi] = number.View();
    }
    picture[start.Yi][start.Xi] = u'☆';

    std::u16string text;
    // The last column that is printed, where the line breaks: with cells seen up to column 7 it is
    // 8, but on a map 8 wide it is 7.
    const int right = std::min(seen.Right() + 1, map_.Width()) - 1;
    ForCells(Grow(seen, 1), [&](int xi, int yi) {
        if (picture.Contains(xi, yi)) text += picture[yi][xi];
        if (xi == right && yi >= 0 && yi < map_.Height()) text += u'\n';
    });
    const auto name = [this](const RouteNode& node) {
        const TfMapChip* chip = map_.GetMapchip(node.Xi, node.Yi);
        const ModelCore* core = chip ? chip->Core() : nullptr;
        return Concat(u"(", node.Xi, u",", node.Yi, u")", core ? core->Name() : Text(u""));
    };
    Log::Info(Concat(Text(text), name(start), u" => ", goal ? name(*goal) : Text(u""), u"\n"));
}

void RouteMap::LogFlood(const RouteNode& start) const {
    std::u16string text;
    ForCells(map_.WholeMap(), [&](int xi, int yi) {
        const RouteNode& node = cells_(xi, yi);
        const TfMapChip* chip = map_.GetMapchip(xi, yi);
        // The start is known by its address, so it has to be the node in cells_ and not a copy.
        text += &node == &start ? u'☆' : node.IsFix() ? Reached(chip) : Unreached(chip);
        if (xi == map_.Width() - 1) text += u'\n';
    });
    Log::Info(Text(text));
}

}  // namespace tarvex::framework
