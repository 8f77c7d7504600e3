/*
 * Keeps a building's model, its cells, its current work and its named numbers, and carries it from
 * construction to removal. Init gives it a map, SetModelId a model, and LinkChips joins it to the
 * cells of its footprint. Update advances the current work, and CompleteWorking or CancelWorking
 * ends it; for the Build mode these lead to BuildEnd or DestructEnd. The working modes are in a
 * table shared by all buildings.
 */
#include "framework/map/TfBuilding.h"

#include "base/app/CommonControl.h"
#include "base/io/StreamUtil.h"
#include "base/port/time/TimeUtil.h"
#include "framework/map/Fields.h"
#include "framework/map/Reading.h"
#include "framework/map/TfMap.h"
#include "framework/route/MapObject.h"
#include "framework/widgets/TfCommonControl.h"
#include "framework/world/WorldComponent.h"

namespace tarvex::framework {
namespace {

/// fn(object, task) for each queue task of somebody in the world that leads to the building.
template <class Fn>
void ForQueueTasks(const TfBuilding& building, Fn&& fn) {
    // Without a world there is nobody who could be queueing.
    if (!building.Map->World) return;
    for (const Ref<MapObject>& object : building.Map->World->GetObjects<MapObject>()) {
        if (!object->task_) continue;
        for (const Ref<Task>& task : object->task_->SearchAll(MapTaskController::ID_QUEUE)) {
            Task& queue = *task;
            // A queue task names its goal by model id, xi and yi. It is therefore found only while
            // the building still has the model and place that the task was made for.
            if (queue[0] == building.ModelId() && queue[1] == building.xi_ && queue[2] == building.yi_)
                fn(*object, queue);
        }
    }
}

}  // namespace

void TfBuilding::Init(TfMap* map, int xi, int yi) {
    Map = map;
    xi_ = xi;
    yi_ = yi;
    name_ = u"";
    Mapchips = {};
    values_.clear();
}

Text TfBuilding::ToString() const {
    return core_ ? Concat(u"(", xi_, u",", yi_, u") [", ModelId(), u"]", core_->Name())
                 : Concat(u"(", xi_, u",", yi_, u") [-1]");
}

// --- Its model -----------------------------------------------------------------------------------

bool TfBuilding::SetModelId(int id, int frame) {
    // Returns false when nothing changes. An unknown id throws before any member is touched.
    ModelCore* core = Map->Folder().Core(id);
    if (core == core_ && frame == frame_) return false;
    if (!core) throw port::ArgumentException(Concat(u"no model ", id, u" for a building"));
    // The model and frame are set first because everything after them depends on both: the
    // extension's Init may ask for them, the queue places follow the footprint, and the objects
    // come from the frame set.
    core_ = core;
    frame_ = frame;
    SetFukidashiObject(nullptr);
    extension_ = MakeExtension();
    UpdateOuterQueueLocations();
    Objects.clear();
    if (const FrameSet* set = GetFrameSet()) {
        for (const ChipObject& original : set->Objects)
            Objects.emplace_back(original, *this);
    }
    return true;
}

// Unlike SetModelId this leaves the objects, the extension and the queue places as they are.
void TfBuilding::SetFrame(int frame, bool refresh) {
    if (frame != frame_ && refresh) RefreshWorld();
    frame_ = frame;
}

const FrameSet* TfBuilding::GetFrameSet() const {
    return core_ ? core_->GetFrameSet(frame_) : nullptr;
}

std::unique_ptr<TfBuildingExtension> TfBuilding::MakeExtension() {
    if (!port::Checked(core_).typeExtension_) return nullptr;
    auto extension = core_->typeExtension_();
    extension->Init(*this);
    return extension;
}

void TfBuilding::UpdateOuterQueueLocations() {
    outerQueueLocations_.clear();
    const Rect cells = Footprint();
    // Takes the ring around the footprint without its corners, each place facing the building. A
    // footprint of 2 x 1 gives 4 x 3 cells, less 4 corners and its own 2, so 6 places.
    ForCells(Grow(cells, 1), [&](int xi, int yi) {
        const bool above = yi < cells.Top(), below = yi >= cells.Bottom();
        const bool left = xi < cells.Left(), right = xi >= cells.Right();
        if ((above || below) == (left || right)) return;  // corners and the building itself
        const int dir = above ? Dir::DOWN : below ? Dir::UP : left ? Dir::RIGHT : Dir::LEFT;
        outerQueueLocations_.push_back({{xi, yi}, dir});
    });
}

void TfBuilding::RefreshWorld() const {
    if (Map) Map->RefreshWorld();
}

// --- Where it stands -----------------------------------------------------------------------------

void TfBuilding::FindChips() {
    // Only looks up the cells. LinkChips also tells them about the building, which a restored map
    // doesn't do here.
    const Rect cells = Footprint();
    Mapchips = Grid<TfMapChip*>(cells.Width, cells.Height);
    ForCells(cells, [&](int xi, int yi) { Mapchips[yi - cells.Y][xi - cells.X] = Map->GetMapchip(xi, yi); });
}

void TfBuilding::LinkChips() {
    FindChips();
    for (TfMapChip* chip : Mapchips)
        chip->SetBuilding(this);
}

Point TfBuilding::GetCenter() const {
    // Without cells the average below would divide by 0.
    if (Mapchips.Width() == 0) throw port::InvalidOperationException(u"the building's map is gone");
    Point sum;
    for (const TfMapChip* chip : Mapchips)
        sum += chip->GetCenter();
    return sum / (Mapchips.Width() * Mapchips.Height());
}

Rect TfBuilding::GetAroundRect(int range) const {
    return port::Checked(Map).GetAroundRect(port::Checked(core_), frame_, xi_, yi_, range);
}

std::vector<int> TfBuilding::GetAroundChips(int range) const {
    std::vector<int> counts(port::Checked(Map).Folder().Cores.size());
    // The list starts with the building itself, so it isn't counted, and another building of
    // several cells counts once. The result is indexed by model id.
    std::vector<const TfBuilding*> counted{this};
    const Rect around = GetAroundRect(range);
    ForCells(around, [&](int xi, int yi) {
        const int column = xi - around.X, row = yi - around.Y;
        if (range / 2 < column && column < around.Width - range && range / 2 < row &&
            row < around.Height - range)
            return;
        const TfMapChip* chip = Map->GetMapchip(xi, yi);
        if (!chip || chip->IsConstructing() || !chip->Core()) return;
        if (const TfBuilding* building = chip->GetBuilding()) {
            if (std::find(counted.begin(), counted.end(), building) != counted.end()) return;
            counted.push_back(building);
        }
        ++port::At(counts, chip->ModelId());
    });
    return counts;
}

void TfBuilding::InfluenceAround(int range) {
    for (TfMapChip* chip : Mapchips)
        chip->InfluenceAround(range);
}

void TfBuilding::UpdateNeighborCost() {
    Map->ForChips(Grow(Footprint(), 1), [](TfMapChip& chip) { chip.UpdateNeighborCost(); });
}

void TfBuilding::BuildEnd() {
    OnBuildEnd();
    // The event comes after the hook but before the chips are updated, so its listeners still see
    // the chips as they were.
    CommonControl::DoEvent(TfCommonControl::EVT_BUILD_FINISH, ModelId(), {{u"b", Self(this)}});
    // What a chip looks like depends on its neighbours, so it takes two rounds from the anchor back.
    const Rect cells = Footprint();
    for (int round = 0; round < 2; ++round) {
        for (int yi = cells.Bottom() - 1; yi >= cells.Top(); --yi) {
            for (int xi = cells.Right() - 1; xi >= cells.Left(); --xi)
                Map->GetMapchip(xi, yi)->BuildEnd(false);
        }
    }
    // While a map is still loading its cells aren't complete, so costs and influence are left out.
    if (!Map->IsLoaded()) return;
    UpdateNeighborCost();
    UpdateAroundInfluence();
}

void TfBuilding::DestructEnd() {
    // RemoveBuilding may let go of the last other reference. As `self` is declared before
    // `unlink`, the building outlives the unlinking at the end.
    const Ref<TfBuilding> self = Self(this);
    OnDestructEnd();
    Map->RemoveBuilding(*this);
    // Whatever fails from here on, nothing may point to it any longer.
    const Finally unlink([this] {
        for (TfMapChip* chip : Mapchips) {
            // A cell that has been given to another building keeps that one.
            if (chip->GetBuilding() == this) chip->SetBuilding(nullptr);
        }
        IsDisposed = true;
        Map->RemoveDoors(*this);
    });
    const MapObject* last = nullptr;
    ForQueueTasks(*this, [&](MapObject& object, Task&) {
        // An object may have several tasks for this building. They come one after the other, so
        // remembering the last object is enough to handle it once.
        if (std::exchange(last, &object) == &object) return;
        object.ClearQueue();
        object.task_->Clear();
    });
    CommonControl::DoEvent(TfCommonControl::EVT_BUILD_DESTRUCT, ModelId(), {{u"b", self}});
    SetFukidashiObject(nullptr);
}

void TfBuilding::Replace(int xi, int yi, int frame) {
    OnReplaceBegin(xi, yi, frame);
    ClearQueue();
    // Queue tasks are found by the old place, so they must be changed before xi_ and yi_ are.
    ForQueueTasks(*this, [&](MapObject&, Task& queue) {
        queue[1] = xi;
        queue[2] = yi;
    });
    for (TfMapChip* chip : Mapchips)
        chip->SetBuilding(nullptr);
    Map->RemoveDoors(*this);
    xi_ = xi;
    yi_ = yi;
    // SetModelId finds the new queue places only if the frame changed. A mere move returns false
    // and needs them worked out here.
    if (!SetModelId(ModelId(), frame)) UpdateOuterQueueLocations();
    queuePositions_.clear();
    LinkChips();
    OnReplaceEnd();
}

// --- Its work ------------------------------------------------------------------------------------

namespace {

// The slot number is the mode, and an empty slot is an unregistered mode. Build and Upgrade are
// there from the start and both refresh the world and keep others out.
std::vector<std::optional<TfBuilding::WorkingData>>& WorkingTable() {
    static std::vector<std::optional<TfBuilding::WorkingData>> table = [] {
        std::vector<std::optional<TfBuilding::WorkingData>> modes(TfBuilding::WorkingModes::Upgrade + 1);
        modes[TfBuilding::WorkingModes::Build] = modes[TfBuilding::WorkingModes::Upgrade] = {true, true};
        return modes;
    }();
    return table;
}

}  // namespace

int TfBuilding::RegistWork(bool refresh, bool keepOut) {
    // Searches down from Build for the highest mode in use and takes the one after it. With 0 and
    // 2 in use the result is 3, and the gap at 1 stays. If Build - 1 is taken, nothing is left and
    // it throws.
    int id = WorkingModes::Build - 1;
    while (id >= 0 && !WorkingTable()[static_cast<std::size_t>(id)])
        --id;
    if (++id >= WorkingModes::Build) throw port::InvalidOperationException(u"no more working modes");
    RegistWork(id, refresh, keepOut);
    return id;
}

void TfBuilding::RegistWork(int id, bool refresh, bool keepOut) {
    auto& table = WorkingTable();
    // The table grows for modes above Upgrade, which can move its entries and make pointers from
    // GetWorkingData invalid.
    table.resize(std::max(table.size(), static_cast<std::size_t>(id) + 1));
    table[static_cast<std::size_t>(id)] = {refresh, keepOut};
}

const TfBuilding::WorkingData* TfBuilding::GetWorkingData(int id) {
    if (id == WorkingModes::None) return nullptr;
    const auto& data = port::At(WorkingTable(), id);
    if (!data) throw port::ArgumentException(Concat(u"unknown working mode ", id));
    return &*data;
}

// `time` counts calls of Update, or milliseconds when `realtime` is set. The mode must be
// registered, and None isn't accepted.
void TfBuilding::StartWorking(int mode, std::int64_t time, bool realtime) {
    const WorkingData& data = port::Checked(GetWorkingData(mode));
    WorkingTimeMax = time;
    WorkingTime = 0;
    WorkingRealTime = realtime;
    WorkingMode = mode;
    // Equal games make equal saves.
    workingLastTime_ = realtime && time > 0 ? TimeUtil::GetTimeMillis() : 0;
    Counter = 0;
    OnStartWorking(mode);
    if (data.Refresh) RefreshWorld();
}

void TfBuilding::Update() {
    if (IsWorking()) {
        std::int64_t step = 1;
        if (WorkingRealTime) {
            const std::int64_t now = TimeUtil::GetTimeMillis();
            step = now - std::exchange(workingLastTime_, now);
        }
        // A clock that was set back gives a negative step, which is ignored. The sum is held at
        // the maximum: 90 of 100 with a step of 16 becomes 100 and completes.
        if (step > 0) WorkingTime = std::min(port::SaturatingAdd(WorkingTime, step), WorkingTimeMax);
        if (WorkingTime >= WorkingTimeMax) CompleteWorking();
    }
    ++Counter;
    for (std::size_t i = 0; i < Objects.size(); ++i)
        Objects[i].Update();
    if (extension_) extension_->Update();
    OnUpdate();
}

void TfBuilding::CompleteWorking() {
    if (!IsWorking()) return;
    // The mode is cleared before the hooks run, so OnCompleteWorking can start the next work
    // without it being wiped afterwards.
    const int mode = std::exchange(WorkingMode, WorkingModes::None);
    // Copied, because a hook that registers a mode could move the table.
    const WorkingData done = *GetWorkingData(mode);
    if (mode == WorkingModes::Build) {
        BuildEnd();
        if (!Map->IsUpdating()) Map->MapChanged(Footprint());
    }
    OnCompleteWorking(mode);
    if (Map->IsUpdating()) return;

    const WorkingData* next = GetWorkingData(WorkingMode);
    if (done.Refresh || (next && next->Refresh)) RefreshWorld();
    // Costs around it change when a mode that keeps others out ends or begins. For Build, BuildEnd
    // has already seen to them.
    if (mode != WorkingModes::Build && (done.KeepOut || (next && next->KeepOut))) UpdateNeighborCost();
    Map->ClearRenderChips();
    Map->UpdateFloorHeight();
}

void TfBuilding::CancelWorking() {
    if (!IsWorking()) return;
    const int mode = WorkingMode;
    // Cancelling the construction removes the building from the map, so a reference is held while
    // the rest runs.
    const Ref<TfBuilding> self = Self(this);
    if (mode == WorkingModes::Build) {
        const Rect area = Footprint();
        DestructEnd();
        if (Map->IsLoaded()) Map->UpdateNeighborRouteCost(Grow(area, 1));
        Map->AddUpdateArea(area);
    }
    OnCancelWorking();
    if (GetWorkingData(mode)->Refresh) RefreshWorld();
    // The hook may have started other work, which must stay.
    if (WorkingMode == mode) WorkingMode = WorkingModes::None;
}

// --- Named numbers -------------------------------------------------------------------------------

int TfBuilding::GetParameter(const Text& key, int defaultValue) const noexcept {
    for (const auto& [name, value] : values_) {
        if (name == key) return value;
    }
    return defaultValue;
}

// Replaces the value of a known name, so a name is in the list once.
void TfBuilding::SetParameter(const Text& key, int value) {
    for (auto& [name, old] : values_) {
        if (name != key) continue;
        old = value;
        return;
    }
    values_.emplace_back(key, value);
}

void TfBuilding::ResetObjects() {
    for (ChipObject& object : Objects)
        object.Reset();
    values_.clear();
}

// --- Its record ----------------------------------------------------------------------------------

template <class Building, class Visit>
void TfBuilding::VisitState(Building& b, const Visit& visit) {
    // Used for writing and reading alike, which keeps the order the same.
    visit(b.name_, b.IsDisposed, b.WorkingMode, b.WorkingTime, b.WorkingTimeMax, b.WorkingRealTime,
          b.workingLastTime_);
}

void TfBuilding::Serialize(OutputStream& stream) const {
    // Model, place and frame lead the record because the objects and the extension can't be read
    // until SetModelId has made them.
    for (int value : {ModelId(), xi_, yi_, frame_})
        StreamUtil::WriteShort(stream, value);
    VisitState(*this, MapWriter(stream));
    StreamUtil::WriteShort(stream, static_cast<int>(Objects.size()));
    for (const ChipObject& object : Objects)
        object.Serialize(stream);
    StreamUtil::WriteShort(stream, static_cast<int>(values_.size()));
    for (const auto& [name, value] : values_) {
        StreamUtil::WriteString(stream, name);
        StreamUtil::WriteInt(stream, value);
    }
    StreamUtil::WriteBoolean(stream, extension_ != nullptr);
    if (extension_) extension_->Serialize(stream);
    OnSerialize(stream);
}

void TfBuilding::Deserialize(InputStream& stream) {
    const int modelId = StreamUtil::ReadShort(stream);
    xi_ = StreamUtil::ReadShort(stream);
    yi_ = StreamUtil::ReadShort(stream);
    // The place is already set here, since SetModelId derives the queue places from it.
    SetModelId(modelId, StreamUtil::ReadShort(stream));
    VisitState(*this, MapReader(stream));
    GetWorkingData(WorkingMode);  // throws for an unknown mode

    // The objects are those of the model as it is now; what the save has more is dropped.
    const int objects = Within(StreamUtil::ReadShort(stream), 0, stream.Available());
    for (int i = 0; i < objects; ++i) {
        // Surplus objects are still read, into a throwaway one, so that the stream stays in step.
        // If the save has fewer, the remaining ones keep their fresh state.
        ChipObject dropped;
        const auto index = static_cast<std::size_t>(i);
        (index < Objects.size() ? Objects[index] : dropped).Deserialize(stream);
    }
    values_.clear();
    for (int count = Within(StreamUtil::ReadShort(stream), 0, stream.Available()); count > 0; --count) {
        const Text name = StreamUtil::ReadString(stream);
        SetParameter(name, StreamUtil::ReadInt(stream));
    }
    // A save with an extension needs a model that makes one. Without the mark, an extension stays
    // as Init left it.
    if (StreamUtil::ReadBoolean(stream)) port::Checked(extension_.get()).Deserialize(stream);
    OnDeserialize(stream);
}

}  // namespace tarvex::framework
