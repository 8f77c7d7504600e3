/*
 * Holds the looks of a sprite and changes them step by step through a queue of tasks. A building's
 * copy is cloned from an original and keeps a pointer to it, from which Reset takes the starting
 * looks again. Update works off the front of the queue with Run, which may change this object, the
 * building or a sibling found by Other. Load reads the looks in the folder's file, while Serialize
 * and Deserialize also carry alpha, offset and the queue, so a half-done task goes on after
 * loading.
 */
#include "framework/map/models/ChipObject.h"

#include "base/app/IApplication.h"
#include "base/io/StreamUtil.h"
#include "base/resources/Seb.h"
#include "base/types/Graph.h"
#include "framework/core/ToolVersions.h"
#include "framework/map/Fields.h"
#include "framework/map/MapSetting.h"
#include "framework/map/Reading.h"
#include "framework/map/TfBuilding.h"

namespace tarvex::framework {

// Clone leaves both pointers null, so they are set after it. The address of the original is kept,
// which means that it must neither move nor go away while the copy is in use.
ChipObject::ChipObject(const ChipObject& original, TfBuilding& building) : ChipObject(original.Clone()) {
    original_ = &original;
    building_ = &building;
}

ChipObject ChipObject::Clone() const {
    ChipObject copy = *this;
    copy.original_ = nullptr;
    copy.building_ = nullptr;
    copy.task_.clear();
    return copy;
}

// With a start of 4, a PlayEnd of 7, a PlayWait of 1 and a sheet whose GetMaxFrame is 10, span is
// min(4, 6) = 4, and at a total of 13 frames the result is 4 + 13 / 2 % 4 = 6. The total is
// shared, so copies with equal values play in step.
int ChipObject::PlayFrame() const {
    if (!Play) return Frame;
    const tarvex::Seb* seb = port::Checked(port::Checked(building_).Core()).GetSeb(Seb);
    if (!seb) return Frame;
    const int start = std::max(InitialFrame(), 0);
    int span = seb->GetMaxFrame() - start;
    if (PlayEnd != -1) span = std::min(PlayEnd - start + 1, span);
    if (span < 1) return start;
    return start + IApplication::TotalFrames() / std::max(PlayWait + 1, 1) % span;
}

DepthLayer ChipObject::GetDepthLayer() const noexcept {
    return Layer == Layers::Front ? DepthLayer::Top : DepthLayer::Normal;
}

void ChipObject::Reset() {
    if (!original_) return;
    Seb = original_->Seb;
    Frame = original_->Frame;
    Show = original_->Show;
    Play = original_->Play;
    PlayEnd = original_->PlayEnd;
    PlayWait = original_->PlayWait;
    // These two go to fixed values, whatever the original has.
    Offset = {};
    Alpha = 255;
    task_.clear();
}

void ChipObject::Update() {
    while (!task_.empty()) {
        // It may empty the queue.
        Task task = std::move(task_.front());
        task_.pop_front();
        // Run gives the length, so a wait of 2 is put back at frame_ 0 and 1 and ends at 2, in the
        // same call that starts the next task. Tasks of length 0 in a row thus all happen in one
        // Update.
        if (task.frame_ >= Run(task)) continue;
        ++task.frame_;
        task_.push_front(std::move(task));
        return;
    }
}

ChipObject* ChipObject::Other(int index) const noexcept {
    if (!building_ || index < 0 || static_cast<std::size_t>(index) >= building_->Objects.size())
        return nullptr;
    return &building_->Objects[static_cast<std::size_t>(index)];
}

int ChipObject::Run(Task& task) {
    const auto param = [&](int i) -> int& { return port::At(task.param_, i); };
    const auto fade = [&](ChipObject& object, int i) {
        // The starting alpha goes into the slot that SetAlpha and SetObjectAlpha leave at 0, so
        // each later run eases from the same value.
        if (task.frame_ == 0) param(i) = object.Alpha;
        object.Alpha = Graph::Easing(param(i), param(i + 1), param(i + 2), task.frame_);
        return param(i + 2);
    };

    const int id = param(0);
    switch (id) {
        case Task::ID_WAIT:
            return param(1);
        case Task::ID_SEB:
            Seb = param(1);
            return 0;
        case Task::ID_FRAME:
            Frame = param(1);
            return 0;
        case Task::ID_SHOW:
            Show = param(1) == 1;
            return 0;
        case Task::ID_RESET:
            Reset();
            return 0;
        case Task::ID_ALPHA:
            return fade(*this, 1);
        case Task::ID_RESET_ALL:
            if (building_) building_->ResetObjects();
            return 0;
        case Task::ID_PARAMETER:
            if (building_) building_->SetParameter(task.key_, param(1));
            return 0;
        case Task::ID_OFFSET:
            Offset = {param(1), param(2), param(3)};
            return 0;
        default:
            break;
    }

    // ID_OFFSET lies within this range too but has returned above; an unknown id ends its task at
    // once.
    if (id < Task::ID_OBJECT_SEB || id > Task::ID_OBJECT_OFFSET) return 0;
    ChipObject* object = Other(param(1));
    if (!object) return 0;
    switch (id) {
        case Task::ID_OBJECT_SEB:
            object->Seb = param(2);
            break;
        case Task::ID_OBJECT_FRAME:
            object->Frame = param(2);
            break;
        case Task::ID_OBJECT_SHOW:
            object->Show = param(2) == 1;
            break;
        case Task::ID_OBJECT_RESET:
            object->Reset();
            break;
        case Task::ID_OBJECT_ALPHA:
            return fade(*object, 2);
        case Task::ID_OBJECT_OFFSET:
            object->Offset = {param(2), param(3), param(4)};
            break;
        default:
            break;
    }
    return 0;
}

namespace {

constexpr int kObjectVersion = 2;

/// What the folder's file and a save both have.
void VisitLooks(auto& object, const auto& visit, bool hasLayer) {
    using Layers = ChipObject::Layers;
    // Reading and writing both pass here, so the order of these fields is part of the format.
    visit(object.Id, object.Seb, object.Frame, object.Show, object.Play);
    if (hasLayer) visit.template Between<std::int8_t>(object.Layer, Layers{0}, Layers{2});
    visit(object.PlayEnd, object.PlayWait);
}

// Version 0 has neither layer nor offset, version 1 only the layer; a field that is lacking keeps
// its value.
void VisitSaved(auto& object, const auto& visit, int version) {
    VisitLooks(object, visit, version >= 1);
    visit(object.Alpha);
    if (version >= 2) visit(object.Offset);
}

}  // namespace

void ChipObject::Load(InputStream& stream) {
    VisitLooks(*this, MapReader(stream), ToolVersions::MapEditor > 1);
}

void ChipObject::Serialize(OutputStream& stream) const {
    StreamUtil::WriteVersion(stream, kObjectVersion);
    VisitSaved(*this, MapWriter(stream), kObjectVersion);
    StreamUtil::WriteInt(stream, GetTaskCount());
    for (const Task& task : task_) {
        StreamUtil::WriteString(stream, task.key_);
        StreamUtil::WriteInt(stream, task.frame_);
        StreamUtil::WriteArray(stream, task.param_);
    }
}

void ChipObject::Deserialize(InputStream& stream) {
    const auto version = StreamUtil::ReadVersion(stream);
    VisitSaved(*this, MapReader(stream), stream.Version());
    task_.clear();
    for (int count = ReadLength(stream); count > 0; --count) {
        Task& task = task_.emplace_back();
        task.key_ = StreamUtil::ReadString(stream);
        task.frame_ = StreamUtil::ReadInt(stream);
        task.param_ = StreamUtil::ReadArray<int>(stream);
    }
}

}  // namespace tarvex::framework
