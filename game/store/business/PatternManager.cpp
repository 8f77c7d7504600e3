/*
 * Finds the cells that a building's pattern covers, decides which buildings there gain charm, and
 * shows this on the map. UpdateMapPatternBonus rebuilds the bonuses of a whole map from scratch,
 * while DrawPatternBonus previews those of a model that is being placed. Both rest on
 * GetMapChipsInPattern for the cells and IsAddablePatternBonusChip for the rule, so the preview
 * and the real bonus agree. The cells of the preview are kept between draws and change only on
 * request.
 */
#include "game/store/business/PatternManager.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"
#include "resid/icon.h"

namespace game {
namespace {

/// The sheet of the game package that marks a pattern's cells.
constexpr int kRangeSheet = 9;

// Offsets are from the centre. With a reach of 2 a square covers 24 cells around it, a plus 8 and
// an X 8.
bool IsInShape(int shape, int dx, int dy) {
    return shape == PatternData::PATTERN_SQUARE ||
           (shape == PatternData::PATTERN_PLUS && (dx == 0 || dy == 0)) ||
           (shape == PatternData::PATTERN_X && std::abs(dx) == std::abs(dy));
}

// A shelf without products neither gives nor receives a bonus. Facilities are never bare.
bool IsBareShelf(const Building& building) {
    return building.IsShelf() && building.isNoProductSetShelf();
}

// Compares with the total from before the update, so a building that merely keeps its bonus shows
// nothing.
void ShowCharmGain(const PatternManager::BonusInfo& bonus) {
    const Building& receiver = *bonus.building_;
    if (receiver.bonusPatternCharm_ <= bonus.oldBonusPatternCharm_) return;
    const Point center = receiver.GetCenter();
    // Moves from the centre of the building back by half a chip in both directions.
    MyEffect::AddCharmBonus(center.X - GameMap::SIZE_W / 2, center.Y - GameMap::SIZE_H / 2,
                            receiver.Mapchip()->GetGroundHeight(), 0, bonus.patternId_);
}

void DrawBonusLabel(Graphics& g, const MapChip& chip, int charm) {
    const Ref<Image>& icon = Res::GetImage(Res::RESICON_IMG::ICON_PATTERNBONUS);
    const Point center = chip.GetCenter();
    const int left = center.X - icon->GetWidth() / 2;
    g.SetDepth(chip.GetDepth(DepthLayer::Top) + 100);
    g.DrawImage(icon, left, center.Y - 35);
    TextLayout::Draw(g, Language::LT(u"魅力 +<0>", charm), left + 18, center.Y - 28, 30, 11, Graphics::BLACK,
                     0, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
}

}  // namespace

PatternManager& PatternManager::GetInstance() {
    static PatternManager instance;
    return instance;
}

// The pattern id must be valid; callers test for -1 themselves. Cells outside the lot are dropped.
std::vector<MapChip*> PatternManager::GetMapChipsInPattern(int patternId, int mapId, int centerXi,
                                                           int centerYi, bool includeSelf) const {
    const PatternData& pattern = Data::patternData[patternId];
    const GameMap& map = MapManager::GetInstance().GetMap(mapId);
    const int reach = pattern.patternSize_;
    std::vector<MapChip*> chips;
    // The area is a square with sides of 2 * reach + 1, so a reach of 1 scans 3 by 3 chips. The
    // centre is skipped here, because includeSelf alone decides about it.
    map.ForMapChips({centerXi - reach, centerYi - reach, 2 * reach + 1, 2 * reach + 1}, [&](MapChip& chip) {
        const int dx = chip.Xi() - centerXi, dy = chip.Yi() - centerYi;
        if ((dx != 0 || dy != 0) && IsInShape(pattern.pattern_, dx, dy) && map.CheckLot(chip.Xi(), chip.Yi()))
            chips.push_back(&chip);
    });
    if (MapChip* center = map.GetMapChipFromLocation(centerXi, centerYi); center && includeSelf)
        chips.push_back(center);
    return chips;
}

std::vector<Building*> PatternManager::GetBuildingInPattern(int patternId, int mapId, int centerXi,
                                                            int centerYi, bool includeSelf) const {
    std::vector<Building*> buildings;
    if (patternId == -1) return buildings;
    for (const MapChip* chip : GetMapChipsInPattern(patternId, mapId, centerXi, centerYi, includeSelf)) {
        if (chip->GetBuilding()) buildings.push_back(chip->GetBuilding());
    }
    return buildings;
}

// The base model must have a pattern. `baseMc` is the chip of the building itself, which may lie
// within its own pattern and must not gain from it; with null there is nothing to exclude.
bool PatternManager::IsAddablePatternBonusChip(const ChipModel& baseCm, const MapChip* baseMc,
                                               const MapChip& InPatternChip) const {
    const Building* receiver = InPatternChip.GetBuilding();
    if (!receiver || (baseMc && baseMc->GetBuilding() == receiver)) return false;
    const int effect = Data::patternData[baseCm.patternId_].effectType_;
    const ShelfTypeData* slots = receiver->GetShelfType();
    // A facility gives either to buildings of its own model or, with the effect for all, to those
    // that have a shelf type.
    if (baseCm.type_ == ChipModel::TYPE_FACILITY)
        return effect == PatternData::EFFECT_TYPE_SAME ? receiver->ModelId() == baseCm.id_
                                                       : effect == PatternData::EFFECT_TYPE_ALL && slots;
    if (baseCm.type_ != ChipModel::TYPE_SHELF) return false;
    // A shelf with this effect gives to every other building. With a different one only shelves of
    // the same temperature gain, and a temperature of -1 matches nothing, not even another -1.
    if (effect == PatternData::EFFECT_TYPE_ALL) return true;
    const int temperature = Data::shelfTypeData[baseCm.shelfType_].temperature_;
    return receiver->IsShelf() && temperature != -1 && slots && slots->temperature_ == temperature;
}

std::vector<MapChip*> PatternManager::GetAddablePatternBonusChip(const Building& b) const {
    const ChipModel& model = *b.Model();
    if (model.patternId_ == -1) return {};
    std::vector<MapChip*> chips = GetMapChipsInPattern(model.patternId_, b.MapId(), b.xi_, b.yi_, false);
    // The first test must precede the second: it rejects chips without a building, which
    // IsBareShelf would dereference.
    std::erase_if(chips, [&](const MapChip* chip) {
        return !IsAddablePatternBonusChip(model, b.GetMapChip(), *chip) || IsBareShelf(*chip->GetBuilding());
    });
    return chips;
}

void PatternManager::UpdateMapPatternBonus(int mapid, const Building* constuctingBuilding) {
    const GameMap& map = MapManager::GetInstance().GetMap(mapid);
    // All bonuses are gathered before any charm is changed, because each entry keeps the
    // receiver's old value for ShowCharmGain. There is one entry per cell, so a building with two
    // cells in a pattern of 5 charm gets 10.
    std::vector<BonusInfo> bonuses;
    for (const Building* giver : map.Buildings()) {
        if (IsBareShelf(*giver)) continue;
        for (const MapChip* chip : GetAddablePatternBonusChip(*giver))
            bonuses.push_back(
                {giver->Model()->patternId_, chip->GetBuilding(), chip->GetBuilding()->bonusPatternCharm_});
    }
    // The reset covers buildings that no longer gain anything, and keeps repeated updates from
    // adding up.
    for (Building* building : map.Buildings())
        building->bonusPatternCharm_ = 0;
    for (const BonusInfo& bonus : bonuses) {
        bonus.building_->bonusPatternCharm_ += Data::patternData[bonus.patternId_].bonusCharm_;
        Trace(u"[PATTERN BONUS] Add bonus Id ", bonus.patternId_, u" to ", *bonus.building_);
    }

    // The charm is already settled here; the rest is only display, and only for the map on screen.
    const Building* placed = constuctingBuilding;
    if (!placed || placed->MapId() != S::CurrentMapId) return;
    const std::vector<Building*> around =
        GetBuildingInPattern(placed->Model()->patternId_, mapid, placed->xi_, placed->yi_, true);
    // The placed building is included, as it may itself have gained from its neighbours. Without a
    // pattern of its own the list is empty and nothing is shown.
    for (const BonusInfo& bonus : bonuses) {
        if (Contains(around, bonus.building_)) ShowCharmGain(bonus);
    }
}

void PatternManager::DrawPatternBonus(Graphics& g, int mapId, const Location& loc, const ChipModel& cm,
                                      const MapChip* mc, bool isUpdateLoc) {
    // Locations are kept rather than chips, and are looked up again at each draw. The caller has
    // to ask for an update whenever the place or the model changes, or the old cells stay on
    // screen.
    if (isUpdateLoc) {
        cells_.clear();
        for (const MapChip* chip : GetMapChipsInPattern(cm.patternId_, mapId, loc.Xi, loc.Yi, false))
            cells_.push_back(chip->GetLocation());
    }
    const PatternData& pattern = Data::patternData[cm.patternId_];
    const GameMap& map = MapManager::GetInstance().GetMap(mapId);
    for (const Location& cell : cells_) {
        const MapChip* chip = map.GetMapChipFromLocation(cell.Xi, cell.Yi);
        if (!chip) continue;
        const bool gains = IsAddablePatternBonusChip(cm, mc, *chip);
        // Frames 0 and 1 are for effects on certain buildings, 2 and 3 for the effect on all; the
        // odd one of each pair marks a cell that gains nothing.
        const int frame = (pattern.effectType_ == PatternData::EFFECT_TYPE_ALL ? 2 : 0) + (gains ? 0 : 1);
        g.SetDepth(chip->GetDepth(DepthLayer::Normal) + 1);
        Res::GetSeb(Res::Package::game, kRangeSheet)->Draw(g, chip->X(), chip->Y(), frame);
        // A bare shelf is marked as a match but gets no label, since it would gain no charm until
        // it holds products. `gains` also guarantees that there is a building.
        if (gains && !IsBareShelf(*chip->GetBuilding())) DrawBonusLabel(g, *chip, pattern.bonusCharm_);
    }
}

}  // namespace game
