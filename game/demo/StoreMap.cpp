/*
 * Holds the demo shop's floor, shelves, lights and door. Shelves are placed and removed after
 * checks on the cells, and each change ends by refreshing the world. The lighting is rebuilt as a
 * whole between a begin and an end call. The door follows a countdown: somebody entering sets it,
 * each update lowers it and moves the door's frame, and the dynamic drawing adds that frame to the
 * model's.
 */
#include "game/demo/StoreMap.h"

#include "base/graphics/Graphics.h"
#include "framework/route/MapObject.h"
#include "framework/widgets/components/WorldComponent.h"

namespace game::demo {
namespace {

constexpr int kDoorFrames = 8;

bool IsOutside(const Location& cell) {
    return cell.Xi < 0 || cell.Yi < 0;
}

}  // namespace

// --- Building ----------------------------------------------------------------------------------------------

bool StoreMap::IsFloor(const Location& cell) const {
    const TfMapChip* chip = IsOutside(cell) ? nullptr : GetChipFromLocation(cell);
    // Only the last layer counts, so floor with something laid over it is no floor. A cell without
    // a chip or without layers isn't either.
    return chip && !chip->Layers().empty() && chip->Layers().back().ModelId() == ChipModel::FLOOR;
}

bool StoreMap::IsFree(const Location& cell) const {
    // IsFloor comes first because it also proves that the chip exists, which the second half
    // dereferences.
    return IsFloor(cell) && !GetChipFromLocation(cell)->GetBuilding();
}

bool StoreMap::PlaceShelf(const Location& cell) {
    // People stand before it.
    if (!IsFree(cell) || !IsFree(cell + Location(0, 1))) return false;
    // The cell behind must hold no building, since this cell is where people would stand before
    // it. A shelf at (4, 5) thus needs (4, 5) and (4, 6) free and no building at (4, 4).
    const TfMapChip* behind = GetChipFromLocation(cell - Location(0, 1));
    if (behind && behind->GetBuilding()) return false;
    for (const Ref<MapObject>& person : Checked(World).GetObjects<MapObject>()) {
        if (person->GetLocation() == cell) return false;
    }
    Build(ChipModel::SHELF, cell.Xi, cell.Yi, true);
    RefreshWorld();
    return true;
}

bool StoreMap::RemoveShelf(const Location& cell) {
    TfMapChip* chip = GetChipFromLocation(cell);
    // Buildings with a model id below SHELF are fixtures that a touch can't remove, so the order
    // of the ids matters.
    if (!chip || !chip->GetBuilding() || chip->GetBuilding()->ModelId() < ChipModel::SHELF) return false;
    Destruct(*chip);
    RefreshWorld();
    return true;
}

// --- Light -------------------------------------------------------------------------------------------------

void StoreMap::Light(Color daylight) {
    // Indoors no channel falls below 235 before blue loses its 10. At night {92, 100, 158} gives
    // the floor {235, 235, 225}, and at noon {255, 255, 250} gives {255, 255, 240}.
    const auto lamp = [](int channel) { return std::max(channel, 235); };
    TfMap::Light->BeginUpdate(daylight);
    ForChips(WholeMap(), [&](TfMapChip& chip) {
        if (IsFloor(chip.GetLocation()))
            TfMap::Light->SetSurfaceColor(chip.Xi(), chip.Yi(),
                                          {lamp(daylight.R()), lamp(daylight.G()), lamp(daylight.B()) - 10});
    });
    // A lamp over the door, whose light stays outside
    const auto doors = GetModelMapChips(ChipModel::DOOR);
    if (!doors.IsEmpty()) {
        const Point &side = GetViewMode().XStep,
                    corner = GetCellPosition(0, doors[0]->yi_) + Point(side.X, 0);
        TfMap::Light->AddBorderLine(corner, corner + side * Width());
        TfMap::Light->AddPointLight(doors[0]->GetCenter() + Point(0, 4), {150, 130, 70}, 130);
    }
    TfMap::Light->EndUpdate();
    RefreshWorld();
}

// --- The door ----------------------------------------------------------------------------------------------

void StoreMap::OnSetup(int /*stage*/) {
    // A repeated setup must not add the same doors twice.
    if (!Doors().empty()) return;
    const Point &side = GetViewMode().XStep, half = side / 2;
    for (TfBuilding* door : GetModelMapChips(ChipModel::DOOR)) {
        const Point corner = GetCellPosition(door->xi_, door->yi_) + Point(side.X, 0);
        AddDoor(door, PointF(corner), PointF(corner + side), static_cast<float>(half.X), u"");
    }
}

void StoreMap::OnDoorEnter(MapObject& /*obj*/, std::int64_t /*doorId*/, TfBuilding* /*build*/,
                           const Text& /*arg*/, const PointF& /*p1*/, const PointF& /*p2*/, int /*frame*/) {
    constexpr int kStaysOpen = 20;
    // Each entry starts the countdown anew, so a stream of people keeps the door open.
    doorOpen_ = kStaysOpen;
}

void StoreMap::OnUpdate() {
    TfMap::OnUpdate();
    if (doorOpen_ > 0) doorOpen_--;
    // Opens by 2 and closes by 1 a step: from 0 the frame reaches 7 in four updates and needs
    // seven to return. As the countdown is lowered first, 20 gives 19 opening updates, and the
    // 20th begins to close.
    doorFrame_ = std::clamp(doorFrame_ + (doorOpen_ > 0 ? 2 : -1), 0, kDoorFrames - 1);
}

// --- Drawing -----------------------------------------------------------------------------------------------

void StoreMap::OnStaticRenderMapChip(Graphics& g, TfMapChip& chip, ChipModel& model, int frame,
                                     int groundHeight, int /*floorHeight*/, TfBuilding* building) {
    // The shading follows from the id alone: models up to PAVEMENT are lit by point, later ones by
    // surface.
    const bool outside = model.id_ <= ChipModel::PAVEMENT;
    model.Core->RenderShading(g, chip, static_cast<float>(groundHeight), frame,
                              outside ? ShadeStyles::Point : ShadeStyles::Surface, 0, {}, false);
    if (building) building->RenderObjects(g, groundHeight, frame);
}

void StoreMap::OnDynamicRenderMapChip(Graphics& g, TfMapChip& chip, ChipModel& model, int frame,
                                      int groundHeight, int /*floorHeight*/, TfBuilding* building) {
    if (building && building->ModelId() == ChipModel::DOOR)
        model.Core->RenderShading(g, chip, static_cast<float>(groundHeight), frame + doorFrame_,
                                  ShadeStyles::Surface, 0, {}, false);
}

}  // namespace game::demo
