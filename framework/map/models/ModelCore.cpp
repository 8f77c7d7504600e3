/*
 * Makes the cores of all chip models and answers what the map asks about them. MakeAll lets each
 * record make its core and hands it to the folder, which owns it under the record's id; extensions
 * and merge flags are added to cores that are already there. Core and record point at each other,
 * and whichever is destroyed first clears the other's pointer. Most questions are put by frame:
 * rotation and footprint come from the frame's number, nodes and queues from the frame set of the
 * folder's structure, with empty results where there is none.
 */
#include "framework/map/models/ModelCore.h"

#include "base/port/Log.h"
#include "base/resources/ResourceManager.h"
#include "framework/data/DataManager.h"
#include "framework/map/TfBuildingExtension.h"
#include "framework/map/models/ChipFolder.h"

namespace tarvex::framework {

ModelCore::ModelCore(const Text& folder, IChipModel& chipModel, int type, int seb,
                     std::span<const int> frames, int widthNum, int heightNum, std::vector<int> spaces,
                     std::optional<ChipRotation> rotation)
    : folder_(&ChipFolder::Get(folder)),
      chipModel_(&chipModel),
      type_(type),
      seb_(seb),
      frame_(frames.empty() ? 0 : frames.front()),
      rotation_(rotation),
      size_(widthNum, heightNum),
      spaceFrames_(std::move(spaces)) {
    // A model of more than one cell is a building, whatever flags are set later on.
    if (widthNum > 1 || heightNum > 1) SetFlag(Flags::Building, true);
    chipModel.Core = this;
}

// Either may go first: tables can be loaded anew.
ModelCore::~ModelCore() {
    // A record that was given a newer core already points to that one, and the comparison keeps
    // the old core from clearing it.
    if (chipModel_ && chipModel_->Core == this) chipModel_->Core = nullptr;
}

IChipModel::~IChipModel() {
    // From here on the core has no record, so Id(), Name(), GetResource() and whatever uses them
    // must not be called on it.
    if (Core) Core->chipModel_ = nullptr;
}

void ModelCore::SetFlag(Flags flag, bool on) noexcept {
    const int bits = static_cast<int>(flag), flags = static_cast<int>(coreFlag_);
    // Other flags stay as they are: clearing Closed (32) in 36 leaves Building (4).
    coreFlag_ = static_cast<Flags>(on ? flags | bits : flags & ~bits);
}

void ModelCore::SetRoute(std::span<const int> groups, int costOK, int costNG) noexcept {
    moveGroups_ = groups;
    moveCostOK_ = costOK;
    moveCostNG_ = costNG;
}

void ModelCore::SetEditor(int displayFrame, std::vector<RandomFrame> randomFrames, int fillInterval) {
    editorFrame_ = displayFrame;
    fillInterval_ = fillInterval;
    // An empty list keeps the random frames set before.
    if (!randomFrames.empty()) random_ = std::move(randomFrames);
}

void ModelCore::SetBuildInfo(std::int64_t buildTime, bool realtime) noexcept {
    buildTime_ = buildTime;
    isBuildRealtime_ = realtime;
}

// --- All models ----------------------------------------------------------------------------------

void ModelCore::MakeAll() {
    // What was loaded for the models of earlier tables belongs to those.
    for (const auto& folder : ChipFolder::All()) {
        folder->Structures.clear();
        folder->Merges.clear();
    }
    for (const DataTable* table : DataManager::Tables()) {
        for (const Ref<BaseData>& record : table->Records()) {
            if (!record) continue;
            auto* model = dynamic_cast<IChipModel*>(record.Get());
            if (!model) break;  // a table has records of one class
            auto core = model->MakeCore();
            // The list is looked up while `core` still holds the model; the last line of the loop
            // moves it away.
            auto& cores = core->folder_->Cores;
            // The id of a record is its index here, so it has to be below the size. Tables that
            // share a folder only ever make the list longer.
            cores.resize(std::max(cores.size(), table->Records().size()));
            cores[static_cast<std::size_t>(record->id_)] = std::move(core);
        }
    }
    // Needs the cores made above. An extension is made just to read its definition and is dropped
    // at once; the cores keep the factory. Ids that the folder doesn't have are skipped.
    for (const TfBuildingExtension::Factory make : TfBuildingExtension::Factories()) {
        const TfBuildingExtension::Definition definition = make()->GetDefinition();
        for (int modelId : definition.ModelIds) {
            if (ModelCore* core = ChipFolder::Get(definition.Folder).Core(modelId))
                core->typeExtension_ = make;
        }
    }
}

void ModelCore::UpdateMergeables() {
    for (const auto& folder : ChipFolder::All()) {
        for (const auto& core : folder->Cores) {
            // All flags are cleared before any is set, so a model that has left its set loses its
            // flag. MakeAll empties the merge sets, so this has to run after they are loaded.
            if (core) core->isMergeable_ = false;
        }
        for (const MergeChipSet& set : folder->Merges) {
            for (int modelId : set.modelIds_) {
                if (ModelCore* core = folder->Core(modelId)) core->isMergeable_ = true;
            }
        }
    }
}

// --- Its sheet and frames ------------------------------------------------------------------------

std::span<const Ref<Image>> ModelCore::GetImageList() const {
    const ResourceManager* resource = GetResource();
    if (!resource) return {};
    return resource->img;
}

Seb* ModelCore::GetSeb() const {
    if (seb_ == -1) return nullptr;
    ResourceManager* resource = GetResource();
    try {
        // The whole number finds the package, its last three digits the sheet within it: 2005 is
        // entry 5. A failure is logged with the model's name and thrown on, while -1 is no failure
        // and gives null.
        return port::At(port::Checked(resource).seb, seb_ % 1000).Get();
    } catch (const std::exception& e) {
        Text line = Concat(u"GetSeb() に失敗:", Name(), u":", seb_, u" / res [",
                           resource ? resource->GetFolderName() : Text(u"null"), u"] ");
        if (resource) line = Concat(line, u"seb [", seb_ % 1000, u"/", resource->seb.size(), u"]");
        Log::Info(line, e);
        throw;
    }
}

Seb* ModelCore::GetSeb(int seb) const {
    if (seb == -1) return GetSeb();
    const ResourceManager* resource = chipModel_->GetResource(seb);
    const auto index = static_cast<std::size_t>(seb % 1000);
    // Unlike the model's own sheet, one that is missing here gives null instead of throwing. A
    // negative remainder becomes a huge index and fails the same test.
    return resource && index < resource->seb.size() ? resource->seb[index].Get() : nullptr;
}

int ModelCore::GetRotation(int frame) const noexcept {
    if (!rotation_) return -1;
    int best = -1;
    for (int dir = 0; dir < Dir::END; ++dir) {
        const int start = rotation_->Frames[static_cast<std::size_t>(dir)];
        // The direction with the highest start at or below the frame wins: with starts of 0 and 4,
        // frame 3 belongs to the first and frame 5 to the second. The -1 of a missing direction
        // gives way to any such start.
        if (start <= frame && (best == -1 || start > rotation_->Frames[static_cast<std::size_t>(best)]))
            best = dir;
    }
    return best;
}

int ModelCore::GetRotationBase() const noexcept {
    if (!rotation_) return -1;
    // A set priority goes first, then the direction that the model's own frame shows, and last the
    // direction with the lowest start. That search has to leave out -1, which would otherwise be
    // the lowest.
    if (rotation_->Priority != -1) return rotation_->Priority;
    if (frame_ != -1) return GetRotation(frame_);
    int best = -1;
    for (int dir = 0; dir < Dir::END; ++dir) {
        const int start = rotation_->Frames[static_cast<std::size_t>(dir)];
        if (start != -1 && (best == -1 || start < rotation_->Frames[static_cast<std::size_t>(best)]))
            best = dir;
    }
    return best;
}

int ModelCore::GetRotationNum() const noexcept {
    return rotation_
               ? Dir::END -
                     static_cast<int>(std::count(rotation_->Frames.begin(), rotation_->Frames.end(), -1))
               : 0;
}

int ModelCore::GetRotationFrame(int dir) const {
    return rotation_ ? port::At(rotation_->Frames, dir) : -1;
}

bool ModelCore::GetRotationFlip(int dir) const {
    return GetRotationFrame(dir) > 999;
}

bool ModelCore::IsSwapped(int frame) const noexcept {
    // The remainders are signed, so no direction differs from all others.
    return Seb::IsFlipFrame(frame) || GetRotation(frame) % 2 != GetRotationBase() % 2;
}

bool ModelCore::CheckSpace(int frame) const {
    const Seb* seb = GetSeb();
    if (!seb) return true;
    // Built at the first call and then kept, so later changes to spaceFrames_ have no effect once
    // it is filled. Frames outside the sheet are left out.
    if (spaceTable_.empty()) {
        const bool all = spaceFrames_ == std::vector{-1};
        spaceTable_.assign(static_cast<std::size_t>(seb->GetMaxFrame()), all);
        for (int space : spaceFrames_) {
            if (space >= 0 && static_cast<std::size_t>(space) < spaceTable_.size())
                spaceTable_[static_cast<std::size_t>(space)] = true;
        }
    }
    // A mirrored frame shares the entry of its unmirrored one; frames beyond the table let nothing
    // through.
    const int bare = Seb::GetRemoveFlipFrame(frame);
    return bare >= 0 && static_cast<std::size_t>(bare) < spaceTable_.size() &&
           spaceTable_[static_cast<std::size_t>(bare)];
}

// --- Its structure -------------------------------------------------------------------------------

ChipStructure* ModelCore::Structure() const noexcept {
    // Looked up at each call and not to be kept, since MakeAll clears the folder's structures.
    return folder_->Structure(Id());
}

bool ModelCore::Passing() const noexcept {
    const ChipStructure* structure = Structure();
    return structure && structure->Passing;
}

const FrameSet* ModelCore::GetFrameSet(int frame) const {
    ChipStructure* structure = Structure();
    return structure ? structure->GetFrameSet(frame) : nullptr;
}

int ModelCore::GetNodeGroupNum(int frame) const {
    const FrameSet* set = GetFrameSet(frame);
    // Counts the usage groups only; queue groups have a list of their own.
    return set ? static_cast<int>(set->UsageNodes().size()) : 0;
}

ModelCore::Nodes ModelCore::GetNodes(int frame, NodeType type, int nodeGroup) const {
    const FrameSet* set = GetFrameSet(frame);
    if (!set || nodeGroup < 0) return {};
    const auto& groups = set->Nodes[static_cast<std::size_t>(type)];
    const auto group = static_cast<std::size_t>(nodeGroup);
    // The span borrows from the frame set and is valid only as long as that is.
    return group < groups.size() ? Nodes(groups[group]) : Nodes();
}

const ChipStructure::ChipNode* ModelCore::FindNode(Nodes nodes, int id) noexcept {
    // An id need not be the node's position in the group; of equal ids the first is found.
    const auto found =
        std::find_if(nodes.begin(), nodes.end(), [&](const auto& node) { return node.Id == id; });
    return found == nodes.end() ? nullptr : &*found;
}

int ModelCore::GetUsageCapacity(int frame, int nodeGroup) const {
    const int nodes = GetUsageNodeNum(frame, nodeGroup);
    const int capacity = Structure() ? Structure()->UsageCapacity : -1;
    // The capacity can only lower the number: 6 nodes with a capacity of 4 give 4, with 10 or -1
    // they give 6.
    return capacity == -1 ? nodes : std::min(nodes, capacity);
}

const ChipStructure::QueueData* ModelCore::GetQueueData(int frame, int nodeGroup) const {
    const FrameSet* set = GetFrameSet(frame);
    if (!set || nodeGroup < 0) return nullptr;
    const auto group = static_cast<std::size_t>(nodeGroup);
    return group < set->Queue.size() ? &set->Queue[group] : nullptr;
}

}  // namespace tarvex::framework
