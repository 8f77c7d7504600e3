/*
 * Keeps the stack of layers on one cell of the map, with the building that may stand over them,
 * and works out from both what the cell shows, how high it lies and what it costs to walk over. A
 * building answers before the layers, and what lies below a model counts only where that model
 * lets it through. Changes to the stack end in BuildEnd, which merges the chip with its
 * surroundings and then renews its walking costs. The costs need the chips beside this one, which
 * are reached through the map. The record is written and read in one fixed order, and the map's
 * buildings have to be there before a chip is restored.
 */
#include "framework/map/TfMapChip.h"

#include "base/io/StreamUtil.h"
#include "base/port/Log.h"
#include "base/resources/Seb.h"
#include "framework/map/Reading.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {
namespace {

constexpr int kMaxLayers = 127;  // their count is saved as a signed byte

/// The costs of a search have 16 bits.
std::int16_t ToCost(int cost) noexcept {
    // A bare cast would wrap: 40000 would become -25536 and make a dear step the cheapest one.
    // Clamped, it is 32767.
    return static_cast<std::int16_t>(std::clamp<int>(cost, std::numeric_limits<std::int16_t>::min(),
                                                     std::numeric_limits<std::int16_t>::max()));
}

/// Where a chip stands in its building.
Location PartOf(const TfBuilding& building, const TfMapChip& chip) {
    // Counted from the first chip of the building's own grid, not from its anchor: with the first
    // chip at (4, 7), the chip at (5, 9) is part (1, 2). The building must have its chips by then.
    const TfMapChip* first = building.Mapchips.At(0, 0);
    return {chip.Xi() - first->Xi(), chip.Yi() - first->Yi()};
}

/// A frame whose pictures are turned was set without the rest of the building.
void ReportMissingHeight(const TfBuilding& building, const Location& part) {
    const FrameSet* set = building.GetFrameSet();
    if (set && set->Height.Contains(part.Xi, part.Yi)) return;
    Log::Info(Concat(u"X:", building.frame_));
    Log::Info(Concat(u"A:", building.Mapchips.Height()));
    Log::Info(Concat(u"B:", building.Mapchips.Width()));
    Log::Info(Concat(u"C:", part.Yi, u"/", set ? set->Height.Height() : 0));
    Log::Info(Concat(u"D:", part.Xi, u"/", set ? set->Height.Width() : 0));
}

/// A frame that its sheet doesn't have would fail in every paint; the first one keeps the game playable.
void MendFrame(Layer& layer) {
    const ModelCore* core = layer.Core();
    const Seb* sheet = core && core->seb_ != -1 ? core->GetSeb(core->seb_) : nullptr;
    // The mirror flag is taken off before the comparison, as a mirrored frame has a number beyond
    // the sheet's count. Layers without a model or a sheet stay as they are.
    if (sheet && (layer.Frame() < 0 || Seb::GetRemoveFlipFrame(layer.Frame()) >= sheet->GetMaxFrame()))
        layer.SetModelId(layer.ModelId(), 0);
}

}  // namespace

// --- Layers --------------------------------------------------------------------------------------

ModelCore* Layer::Core() const noexcept {
    return mc_->Map->Folder().Core(modelId_);
}

// A layer whose model isn't in the folder counts as see-through, so the loops over the layers go
// on to the one below instead of stopping at it.
bool Layer::IsSpace() const {
    const ModelCore* core = Core();
    return !core || core->CheckSpace(frame_);
}

bool Layer::Check(ModelCore::Flags flag) const noexcept {
    const ModelCore* core = Core();
    return core && core->Check(flag);
}

bool Layer::Check(std::int64_t bits) const noexcept {
    const ModelCore* core = Core();
    return core && core->Check(bits);
}

// Null when the model has no structure; the callers then treat the layer as having no height and
// no say about steps.
const FrameSet* Layer::GetFrameSet() const {
    ChipStructure* structure = mc_->Map->Folder().Structure(modelId_);
    return structure ? structure->GetFrameSet(frame_) : nullptr;
}

// The new layer goes to the front: index 0 is the top one, and the other indices move up by one.
// The count is checked first, so a full chip throws unchanged.
void TfMapChip::PushLayer(int modelId, int frame) {
    if (Length() >= kMaxLayers)
        throw port::InvalidOperationException(Concat(u"too many layers on ", ToString()));
    layers_.emplace(layers_.begin(), this, modelId, frame);
}

void TfMapChip::PopLayer() {
    if (!layers_.empty()) layers_.erase(layers_.begin());
}

// Exchanges the top layer or makes the first one. A building on the chip is not touched and still
// hides the change from ModelId and Frame.
void TfMapChip::SetModelId(int modelId, int frame) {
    if (layers_.empty())
        PushLayer(modelId, frame);
    else
        layers_.front().SetModelId(modelId, frame);
}

// --- Its cell ------------------------------------------------------------------------------------

void TfMapChip::Init(TfMap* map, int floor, int xi, int yi) {
    Map = map;
    // Floor and cell packed into one number, which also opens the chip's record and is compared
    // when that is read back.
    base_ = Pack(floor, xi, yi);
    layers_.clear();
    building_ = nullptr;
    borderLeft_ = borderRight_ = false;
    RouteCost blocked;
    // Each direction is closed until UpdateNeighborCost has run for this chip.
    blocked.Cost = 1000;
    neighbor_.fill(blocked);
    Depth = {};
    SurfaceColor = PointColor = -1;
}

int TfMapChip::X() const noexcept {
    return Map->GetCellPosition(Xi(), Yi()).X;
}

int TfMapChip::Y() const noexcept {
    return Map->GetCellPosition(Xi(), Yi()).Y;
}

Point TfMapChip::GetCenter() const noexcept {
    return Map->GetCellPosition(Xi(), Yi()) + Point(Map->SIZE_W() / 2, Map->SIZE_H() / 2);
}

float TfMapChip::GetDepth(DepthLayer layer) const noexcept {
    return Map->GetDepthLocation(Xi(), Yi(), layer);
}

Text TfMapChip::ToString() const {
    const ModelCore* core = Core();
    return core ? Concat(u"(", Xi(), u",", Yi(), u") [", core->Id(), u"]", core->Name())
                : Concat(u"(", Xi(), u",", Yi(), u") [-1]");
}

// --- What it shows -------------------------------------------------------------------------------

void TfMapChip::SetBuilding(TfBuilding* building) {
    building_ = building ? Self(building) : nullptr;
}

// True on just one chip of a building, the one at its anchor, so that work for the whole building,
// such as in Merge, is done once and not for each cell.
bool TfMapChip::IsSubstantialBuilding() const noexcept {
    return building_ && building_->xi_ == Xi() && building_->yi_ == Yi();
}

bool TfMapChip::IsConstructing() const noexcept {
    return building_ && building_->IsConstructing();
}

// The building's model if there is one, else the top layer's; -1 on an empty chip. Frame and Core
// choose in the same way, so the three always speak of the same model.
int TfMapChip::ModelId() const noexcept {
    if (building_) return building_->ModelId();
    return layers_.empty() ? -1 : layers_.front().ModelId();
}

int TfMapChip::Frame() const noexcept {
    if (building_) return building_->frame_;
    return layers_.empty() ? 0 : layers_.front().Frame();
}

ModelCore* TfMapChip::Core() const noexcept {
    if (building_) return building_->Core();
    return layers_.empty() ? nullptr : layers_.front().Core();
}

bool TfMapChip::Check(ModelCore::Flags flag) const noexcept {
    const ModelCore* core = Core();
    return core && core->Check(flag);
}

bool TfMapChip::Check(std::int64_t bits) const noexcept {
    const ModelCore* core = Core();
    return core && core->Check(bits);
}

// Unlike Check, which answers false without a model, this one expects the chip to have one.
bool TfMapChip::CheckSpace() const {
    return port::Checked(Core()).CheckSpace(Frame());
}

int TfMapChip::GetRotation() const noexcept {
    const ModelCore* core = Core();
    return core ? core->GetRotation(Frame()) : -1;
}

int TfMapChip::GetRotationBase() const noexcept {
    const ModelCore* core = Core();
    return core ? core->GetRotationBase() : -1;
}

const FrameSet* TfMapChip::GetFrameSet() const {
    ChipStructure* structure = Map->Folder().Structure(ModelId());
    return structure ? structure->GetFrameSet(Frame()) : nullptr;
}

// Pairs of model and frame from the top down. A building that isn't see-through at its frame ends
// the list at once, as nothing below it can be seen.
std::vector<std::pair<int, int>> TfMapChip::GetOverlapChips() const {
    std::vector<std::pair<int, int>> chips;
    if (building_) {
        chips.emplace_back(building_->ModelId(), building_->frame_);
        if (!port::Checked(building_->Core()).CheckSpace(building_->frame_)) return chips;
    }
    ForVisibleLayers([&](const Layer& layer) { chips.emplace_back(layer.ModelId(), layer.Frame()); });
    return chips;
}

// --- Walking -------------------------------------------------------------------------------------

TfMapChip::RouteCost::RouteCost(const ModelCore* core, ChipStructure::Cost cost, PassGroups groups) noexcept {
    // Without a model a step costs 1 if allowed and 1000 if not.
    const int permit = core ? core->moveCostOK_ : 1, prohibit = core ? core->moveCostNG_ : 1000;
    PermitCost = ToCost(permit);
    ProhibitCost = Cost = ToCost(prohibit);
    if (!core || cost == ChipStructure::Cost::Stop) return;
    // None is kept apart from Stop by -1: the model has nothing to say about this step, rather
    // than forbidding it.
    if (cost == ChipStructure::Cost::None) {
        ok_ = -1;
        return;
    }
    // With a permit cost of 10 a normal step costs 10, a Harf one 100 and a Weak one 200. The
    // product saturates and is then cut to 16 bits, so a large cost never turns negative.
    const int factor = cost == ChipStructure::Cost::Weak ? 20 : cost == ChipStructure::Cost::Harf ? 10 : 1;
    Cost = ToCost(port::SaturatingMultiply(permit, factor));
    ok_ = 1;
    Groups = groups;
}

// The cost of one half of a step: leaving this chip in a direction, or coming onto it in that
// direction. The topmost model whose table says something other than None decides; if none does,
// the step is closed.
TfMapChip::RouteCost TfMapChip::GetNeighborCost(int dir, bool enter) const {
    // Coming onto the chip is a step that begins beside it. The tables have a cell more on each side.
    const int x = enter ? 1 - Dir::CELL_OFFSET[dir][0] : 1, y = enter ? 1 - Dir::CELL_OFFSET[dir][1] : 1;
    const auto step = [&](const FrameSet& set, const Location& part) {
        return set.Route.At(part.Xi + x, part.Yi + y)[static_cast<std::size_t>(dir)];
    };

    auto kind = ChipStructure::Cost::None;
    const ModelCore* core = nullptr;
    const ModelCore* top = nullptr;  // the one that is hardest to walk over
    bool below = true;
    if (building_) {
        top = building_->Core();
        below = building_->IsSpace();
        // While it is being built, a building has no say through its table, but still counts as
        // top. Unless it is see-through, the layers aren't asked either and the chip is closed.
        const FrameSet* set = building_->IsConstructing() ? nullptr : building_->GetFrameSet();
        if (set) {
            const Location part = PartOf(*building_, *this);
            if (!set->Route.Contains(part.Xi + x, part.Yi + y))
                Log::Info(Concat(u"w,h,", top->Name(), u":", set->Route.Width(), u",", set->Route.Height()));
            kind = step(*set, part);
            core = top;
        }
    }
    if (below) {
        ForVisibleLayers([&](const Layer& layer) {
            const ModelCore* model = layer.Core();
            if (!model) return;
            // Done for each visible layer, even after the step has been decided, because the
            // prohibit cost comes from the hardest model and not from the deciding one.
            if (!top || top->moveCostNG_ < model->moveCostNG_) top = model;
            const FrameSet* set = kind == ChipStructure::Cost::None ? layer.GetFrameSet() : nullptr;
            if (!set) return;
            kind = step(*set, {0, 0});
            core = model;
        });
    }

    RouteCost cost =
        kind == ChipStructure::Cost::None ? RouteCost(top, ChipStructure::Cost::Stop) : RouteCost(core, kind);
    // If a building with a prohibit cost of 500 decides the step and a layer of 800 shows below
    // it, the result keeps 800.
    if (top) cost.ProhibitCost = ToCost(top->moveCostNG_);
    return cost;
}

// Joins the two halves of each step: leaving this chip and entering the next. Only this chip's
// table is written; the steps from the neighbours onto it are in theirs, so after a change those
// need an update too.
void TfMapChip::UpdateNeighborCost() {
    for (int dir = 0; dir < Dir::END; ++dir) {
        RouteCost& cost = neighbor_[static_cast<std::size_t>(dir)];
        const TfMapChip* next =
            Map->GetChipFromLocation(Xi() + Dir::CELL_OFFSET[dir][0], Yi() + Dir::CELL_OFFSET[dir][1]);
        if (!next) {
            cost = {};
            cost.Cost = 1000;
            continue;
        }
        cost = GetNeighborCost(dir, false);
        const RouteCost entry = next->GetNeighborCost(dir, true);
        // Both sides must allow the step. If only the entry forbids it, its cost replaces the one
        // for leaving; if both agree, the higher counts, so leaving for 10 and entering for 200
        // costs 200. If only leaving is forbidden, that cost stays.
        if (cost.OK() && !entry.OK()) {
            cost.ok_ = 0;
            cost.Cost = entry.Cost;
        } else if (cost.OK() == entry.OK()) {
            cost.Cost = std::max(cost.Cost, entry.Cost);
        }
        cost.ProhibitCost = std::max(cost.ProhibitCost, entry.ProhibitCost);
        // Who may pass is decided by the chip that is stepped onto, not by this one.
        if (cost.OK()) cost.Groups = next->GetRouteGroup();
    }
}

PassGroups TfMapChip::GetRouteGroup() const {
    const auto groupsOf = [](const ModelCore& core, const FrameSet* set, const Location& part) {
        // This table has no margin, unlike the one for the steps, so the part is used as it is. An
        // empty entry falls back on the groups of the whole model.
        const PassGroups groups = set ? set->Groups.At(part.Xi, part.Yi) : PassGroups();
        return groups.IsEmpty() ? core.moveGroups_ : groups;
    };
    PassGroups groups;
    if (building_) {
        const ModelCore& core = port::Checked(building_->Core());
        groups = groupsOf(core, building_->GetFrameSet(), PartOf(*building_, *this));
        if (!groups.IsEmpty() || !core.CheckSpace(building_->frame_)) return groups;
    }
    for (const Layer& layer : layers_) {
        if (const ModelCore* core = layer.Core()) groups = groupsOf(*core, layer.GetFrameSet(), {0, 0});
        // Stops at the first layer that names groups or can't be seen through. If that one names
        // none, the result is empty.
        if (!groups.IsEmpty() || !layer.IsSpace()) break;
    }
    return groups;
}

TfMapChip::Obstacles TfMapChip::GetObstacle() const {
    const FrameSet* set = GetFrameSet();
    if (!set || !set->Obstacle) return {};
    if (!building_) return {&set->Obstacle, 0, 0};
    const Rect cells = building_->Footprint();
    // The obstacle table has 3 by 3 parts for each cell. A chip one cell to the right of the
    // footprint's corner begins at (3, 0).
    return {&set->Obstacle, (Xi() - cells.X) * 3, (Yi() - cells.Y) * 3};
}

// Each border is stored once, on the chip to its right or below it: the lower side of a chip is
// the upper side of the next one. At the far edges of the map there is no such chip, so the answer
// is false.
bool TfMapChip::GetBorder(int dir) const noexcept {
    const TfMapChip* next = nullptr;
    switch (dir) {
        case Dir::LEFT:
            return borderLeft_;
        case Dir::UP:
            return borderRight_;
        case Dir::DOWN:
            next = Map->GetChipFromLocation(Xi(), Yi() + 1);
            return next && next->borderRight_;
        default:
            next = Map->GetChipFromLocation(Xi() + 1, Yi());
            return next && next->borderLeft_;
    }
}

// Writes to the same place that GetBorder reads, so both chips beside a border see the change. On
// the far edges of the map the value is dropped.
void TfMapChip::SetBorder(int dir, bool value) noexcept {
    if (dir == Dir::LEFT)
        borderLeft_ = value;
    else if (dir == Dir::UP)
        borderRight_ = value;
    else if (dir == Dir::DOWN) {
        if (TfMapChip* next = Map->GetChipFromLocation(Xi(), Yi() + 1)) next->borderRight_ = value;
    } else if (TfMapChip* next = Map->GetChipFromLocation(Xi() + 1, Yi())) {
        next->borderLeft_ = value;
    }
}

int TfMapChip::GetFloorHeight() const {
    return Map->FloorHeightOf(*this);
}

// Only for a chip with a building; the callers check that. A part that the frame's height table
// doesn't cover counts as 0.
int TfMapChip::GetBuildingHeight() const {
    const FrameSet* set = building_->GetFrameSet();
    const Location part = PartOf(*building_, *this);
    return set && set->Height.Contains(part.Xi, part.Yi)
               ? OnGetFloorHeight(building_->ModelId(), set->Height[part.Yi][part.Xi])
               : 0;
}

int TfMapChip::GetLayerHeight(const Layer& layer) const {
    const FrameSet* set = layer.GetFrameSet();
    return set ? OnGetFloorHeight(layer.ModelId(), set->Height.At(0, 0)) : 0;
}

int TfMapChip::GetFloorHeight2() const {
    if (building_) ReportMissingHeight(*building_, PartOf(*building_, *this));
    int height = building_ ? GetBuildingHeight() : 0;
    // A solid building hides the layers, so only its own height counts. A see-through one of 4
    // over a single visible layer of 6 gives 10.
    if (building_ && !building_->IsSpace()) return height;
    ForVisibleLayers([&](const Layer& layer) { height += GetLayerHeight(layer); });
    return height;
}

int TfMapChip::GetGroundHeight() const {
    if (building_ && !building_->IsSpace()) return 0;
    int height = building_ ? GetBuildingHeight() : 0;
    for (const Layer& layer : layers_) {
        // The first solid layer ends the sum and isn't counted itself: see-through layers of 3 and
        // 2 above a solid one of 5 give 5 in all, whatever the solid one's height.
        if (!layer.IsSpace()) break;
        height += GetLayerHeight(layer);
    }
    return height;
}

int TfMapChip::GetSurfaceColor(int emissive) const noexcept {
    // -1 stands for no colour and is passed on, as adding light to it would make a real colour of
    // it.
    if (SurfaceColor == -1) return -1;
    const Color light = emissive;
    return Color(SurfaceColor.R() + light.R(), SurfaceColor.G() + light.G(), SurfaceColor.B() + light.B());
}

// --- Changes -------------------------------------------------------------------------------------

void TfMapChip::BuildEnd(bool /*skip*/) {
    // While a map is being loaded, its neighbours may not be there yet; an empty chip has nothing
    // to merge.
    if (!Core() || !Map->IsLoaded()) return;
    // Merging comes first, since it can change models and frames, and the costs are read from
    // these.
    Map->MergeAround(Xi(), Yi());
    UpdateNeighborCost();
}

void TfMapChip::DestructEnd(bool /*dust*/) {
    PopLayer();
    building_ = nullptr;
    BuildEnd(false);
}

void TfMapChip::Merge() {
    const std::vector<MergeChipSet>& sets = Map->Folder().Merges;
    if (sets.empty()) return;
    MergeChipSet::Around around;
    for (int dx = -1; dx <= 1; ++dx) {
        for (int dy = -1; dy <= 1; ++dy)
            around[static_cast<std::size_t>(dx + 1)][static_cast<std::size_t>(dy + 1)] =
                Map->GetChipFromLocation(Xi() + dx, Yi() + dy);
    }
    // Models that let through what lies below them come last.
    for (const bool spaces : {false, true}) {
        for (const MergeChipSet& set : sets) {
            // Index -1 stands for the building, taken only on its anchor chip; the layers follow
            // from the top down. A result is applied at once, so the sets after it work on the
            // changed chip.
            for (int layer = IsSubstantialBuilding() ? -1 : 0; layer < Length(); ++layer) {
                // A result of the other kind is passed over here and left to the other pass, where
                // the set is asked again.
                const auto result = set.Merge(*Map, *this, layer, around);
                if (!result || Map->Folder().Core(result->ModelId)->CheckSpace(result->Frame) != spaces)
                    continue;
                if (layer == -1)
                    building_->SetModelId(result->ModelId, result->Frame);
                else
                    layers_[static_cast<std::size_t>(layer)].SetModelId(result->ModelId, result->Frame);
            }
        }
    }
}

void TfMapChip::InfluenceAround(int range) {
    Map->ForChips({Xi() - 2, Yi() - 2, range + 3, range + 3}, [&](TfMapChip& chip) {
        // Only other buildings with layers beneath them are told. One that covers several of these
        // chips is handed over once for each.
        if (chip.building_ && chip.building_ != building_ && chip.Length() > 0)
            Map->AddInfluence(*chip.building_);
    });
}

// --- Its record ----------------------------------------------------------------------------------

void TfMapChip::ReadLayers(InputStream& stream) {
    layers_.clear();
    for (int count = Within(StreamUtil::ReadByte(stream), 0, kMaxLayers); count > 0; --count) {
        // Read in a statement of its own: the order in which two reads within one call's arguments
        // happen isn't fixed, and model and frame could be swapped.
        const int modelId = StreamUtil::ReadShort(stream);
        layers_.emplace_back(this, modelId, StreamUtil::ReadShort(stream));
    }
}

// A map file holds just the layers of a chip, with no cell number and no building, unlike the
// record of a save.
void TfMapChip::Load(InputStream& stream) {
    ReadLayers(stream);
}

// Cell, number of layers, model and frame of each from the top down, index of the building, then
// what the derived class adds. Deserialize reads in this order, so a change to one needs the same
// change to the other.
void TfMapChip::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<std::int32_t>(base_));
    StreamUtil::WriteByte(stream, Length());
    for (const Layer& layer : layers_) {
        StreamUtil::WriteShort(stream, layer.ModelId());
        StreamUtil::WriteShort(stream, layer.Frame());
    }
    // -1 for a chip without a building, which GetBuildingAt turns back into null.
    StreamUtil::WriteInt(stream, Map->IndexOf(building_.Get()));
    OnSerialize(stream);
}

void TfMapChip::Deserialize(InputStream& stream) {
    // Compared before anything is changed. A record out of step with the stream is noticed here,
    // rather than filling the wrong cell.
    if (StreamUtil::ReadUnsignedInt(stream) != base_)
        throw IllegalFileException(u"a chip that isn't in its cell");
    ReadLayers(stream);
    std::erase_if(layers_, [](const Layer& layer) { return !layer.Core(); });  // nothing could remove them
    for (Layer& layer : layers_)
        MendFrame(layer);
    // Looked up by index, so the map must have restored its buildings before its chips; an index
    // without a building throws.
    SetBuilding(Map->GetBuildingAt(StreamUtil::ReadInt(stream)));
    OnDeserialize(stream);
}

}  // namespace tarvex::framework
