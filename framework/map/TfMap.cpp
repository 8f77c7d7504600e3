/*
 * Collects changes to a map into batches, reports them, and looks after the camera's border and
 * the doors. Changed areas reach AddUpdateArea, which joins them while isUpdating_ is set and
 * otherwise reports at once through MapChanged. Report does the follow-up work in a fixed order
 * with mapChangeInfo_ set, so changes made meanwhile are collected for a further round.
 * BeginUpdate and EndUpdate must pair up, since only the outermost EndUpdate reports.
 */
#include "framework/map/TfMapOf.h"

#include "base/port/Log.h"
#include "framework/route/RouteMap.h"
#include "framework/world/WorldComponent.h"

namespace tarvex::framework {
namespace {

constexpr int kMaxBatches = 9;  // more than that, and somebody forgets to close them
constexpr int kMaxReports = 4;  // a report may change the map again

const Grid<TfMapChip*> kNoChips;

}  // namespace

TfMap::TfMap(int flag) : WorldMap(flag), Lot(*this), folder_(&ChipFolder::Get(u"")), chips_(&kNoChips) {}

TfMap::~TfMap() {
    buildings_.Leave();
}

MapBatch::~MapBatch() noexcept(false) {
    // An exception that leaves a destructor during unwinding ends the program, so in that case the
    // one from EndUpdate is only logged.
    const bool failing = std::uncaught_exceptions() != exceptions_;
    try {
        map_.EndUpdate();
    } catch (const std::exception& e) {
        if (!failing) throw;
        Log::Info(e);
    }
}

// --- Reports of changes --------------------------------------------------------------------------

void TfMap::BeginUpdate() {
    if (beginUpdateCount_ == 0) {
        // During a report the area already holds changes for the next round, which a new batch
        // must not wipe out.
        if (!mapChangeInfo_) updateArea_ = Rect::Null;
        isUpdating_ = true;
    }
    if (++beginUpdateCount_ > kMaxBatches)
        Log::Info(u"BeginUpdate と EndUpdate の呼び出し回数が一致していません");
}

void TfMap::EndUpdate() {
    // After three BeginUpdate calls the count goes 3, 2, 1 without a report, and the third
    // EndUpdate reports.
    if (beginUpdateCount_ > 1) {
        --beginUpdateCount_;
        return;
    }
    beginUpdateCount_ = 0;
    if (mapChangeInfo_) return;  // the report that is under way goes on with it
    isUpdating_ = false;
    // A batch without any changed area still reports, with an empty one, so that the model table
    // and the influenced buildings get their turn.
    MapChanged(updateArea_ ? updateArea_ : Rect());
}

void TfMap::AddUpdateArea(const Rect& area) {
    if (isUpdating_)
        updateArea_ = Union(updateArea_, area);
    else
        MapChanged(area);
}

void TfMap::MapChanged(const Rect& area) {
    // Comes back here no further: isUpdating_ is true during a report, so AddUpdateArea only joins
    // the area.
    if (mapChangeInfo_) return AddUpdateArea(area);
    // A batch that is open goes on after this.
    const Temporarily updating(isUpdating_, true);
    const Temporarily batch(updateArea_, Rect::Null);
    Report(area);
    // The area is emptied before each round, so that it then holds just what that round changed.
    // With the first report there are at most four.
    for (int i = 1; updateArea_ && i < kMaxReports; ++i)
        Report(std::exchange(updateArea_, Rect::Null));
}

void TfMap::Report(const Rect& area) {
    // Taking the lists out first leaves models that are built or removed during this report to a
    // later one.
    const MapChangeInfo info{area, std::exchange(updateBuildModels_, {}),
                             std::exchange(updateDestructModels_, {})};
    const Temporarily reporting(mapChangeInfo_, &info);
    UpdateModelTable();
    ResetMapchipBorder(area);
    TellInfluence();
    ClearRenderChips();
    UpdateFloorHeight(area);
    OnMapChanged(area);
    UpdateDepthMap(area);
    if (area.Width > 0) ForChips(Grow(area, 1), [](TfMapChip& chip) { chip.Merge(); });
    RefreshWorld();
}

void TfMap::RefreshWorld() const {
    if (World) World->Refresh();
}

void TfMap::AddInfluence(TfBuilding& building) {
    const auto has = [&](const Ref<TfBuilding>& other) { return other == &building; };
    if (std::none_of(influenceBuildings_.begin(), influenceBuildings_.end(), has))
        influenceBuildings_.push_back(Self(&building));
}

void TfMap::TellInfluence() {
    while (!influenceBuildings_.empty()) {
        // Taken off the list before the call, because the building may add others or itself again.
        // The Ref keeps it alive meanwhile.
        const Ref<TfBuilding> building = influenceBuildings_.front();
        influenceBuildings_.erase(influenceBuildings_.begin());
        if (!building->IsDisposed) building->UpdateAroundInfluence();
    }
}

// --- Steps and the camera's border ---------------------------------------------------------------

void TfMap::OnUpdate() {
    buildings_.Sweep();
    if (!renderChipsValid_) DropRenderChips();
    ApplyViewRange();
    TellInfluence();
    // Each may remove itself and others.
    for (TfBuilding* building : ListOf<TfBuilding>(AllBuildings()))
        building->Update();
}

void TfMap::OnDraw(Graphics& g) {
    WorldMap::OnDraw(g);
    ApplyViewRange();
}

Rect TfMap::ViewRange() const noexcept {
    if (viewRange_) return viewRange_;
    // The cells form a diamond on the screen, so each side comes from another corner: left from
    // the last row, right from the last column, top from the first cell and bottom from the last.
    const int left = GetCellPosition(0, Height() - 1).X, top = GetCellPosition(0, 0).Y;
    const int right = GetCellPosition(Width() - 1, 0).X + SIZE_W();
    const int bottom = GetCellPosition(Width() - 1, Height() - 1).Y + SIZE_H();
    return {left, top, right - left, bottom - top};
}

void TfMap::SetViewRange(const MapLot& lot, const Padding& padding) {
    const Rect range = lot.Range();
    // Right and Bottom lie just past the lot: from x = 4 with a width of 3, the last column is 6.
    const int right = range.Right() - 1, bottom = range.Bottom() - 1;
    TfMapChip* const corners[] = {GetMapchip(range.X, range.Y), GetMapchip(range.X, bottom),
                                  GetMapchip(right, range.Y), GetMapchip(right, bottom)};
    SetViewRange(corners, padding);
}

// The chips must not be null. Their rectangles are joined, so the corners of a lot are enough to
// span it.
void TfMap::SetViewRange(std::span<TfMapChip* const> mapchips, const Padding& padding) {
    Rect range = Rect::Null;
    for (const TfMapChip* chip : mapchips)
        range = Union(range, {chip->X(), chip->Y(), SIZE_W(), SIZE_H()});
    viewPadding_ = padding;
    viewRange_ = {range.X - padding.Left, range.Y - padding.Top, range.Width + padding.Size().Width,
                  range.Height + padding.Size().Height};
    ApplyViewRange();
}

void TfMap::SetViewRange(int x, int y, int width, int height) {
    // Without padding the border stays exactly at this rectangle at any zoom.
    viewPadding_ = Padding::Null;
    viewRange_ = {x, y, width, height};
    ApplyViewRange();
}

// The border depends on the camera's zoom, so it is set again with each update and drawing, not
// just when the range changes.
void TfMap::ApplyViewRange() {
    if (!World) return;
    using Border = WorldComponent::Border;
    if (!viewRange_) {
        for (Border side : {Border::Left, Border::Top, Border::Right, Border::Bottom})
            World->SetBorder(side, WorldComponent::kOpen);
        return;
    }
    // The padding is as wide on the screen whatever the zoom.
    const int zoom = World->Camera.Zoom();
    // The range already contains the padding once, so this is only the difference. For a padding
    // of 20, zoom 50 needs 40 and adds 20; zoom 200 needs 10 and gives -10, which moves the border
    // inwards.
    const auto grown = [&](int padding) { return viewPadding_ ? padding * 100 / zoom - padding : 0; };
    World->SetBorder(Border::Left, static_cast<float>(viewRange_.Left() - grown(viewPadding_.Left)));
    World->SetBorder(Border::Top, static_cast<float>(viewRange_.Top() - grown(viewPadding_.Top)));
    World->SetBorder(Border::Right, static_cast<float>(viewRange_.Right() + grown(viewPadding_.Right)));
    World->SetBorder(Border::Bottom, static_cast<float>(viewRange_.Bottom() + grown(viewPadding_.Bottom)));
}

// --- Doors ---------------------------------------------------------------------------------------

std::int64_t TfMap::AddDoor(TfBuilding* build, const PointF& p1, const PointF& p2, float range,
                            const Text& arg) {
    const Ref<Door>& door = doors_.emplace_back(Make<Door>(*this));
    door->id_ = doorId_++;
    door->build_ = build;
    door->p1_ = p1;
    door->p2_ = p2;
    door->range_ = range;
    door->arg_ = arg;
    door->Measure();
    return door->id_;
}

template <class Test>
void TfMap::EraseDoors(Test test) {
    // The flag tells those who still hold a Ref that the door is gone. A door that has it set
    // already is erased too, whatever the test says.
    std::erase_if(doors_, [&](const Ref<Door>& door) { return door->IsDispose |= test(*door); });
}

void TfMap::RemoveDoor(std::int64_t id) {
    EraseDoors([&](const Door& door) { return door.id_ == id; });
}

void TfMap::RemoveDoors(const TfBuilding& build) {
    EraseDoors([&](const Door& door) { return door.build_ == &build; });
}

void TfMap::ClearDoors() {
    EraseDoors([](const Door&) { return true; });
}

Ref<Door> TfMap::GetDoor(std::int64_t id) const noexcept {
    const auto found =
        std::find_if(doors_.begin(), doors_.end(), [&](const Ref<Door>& door) { return door->id_ == id; });
    return found == doors_.end() ? nullptr : *found;
}

}  // namespace tarvex::framework
