/*
 * Keeps the state that a store's cell adds to the framework's chip, and answers questions about
 * its layers. Garbage and presents share one set of fields, which are filled and emptied together.
 * Strips and indoor cells are found by searching the layers, so they are recognised even under
 * something else. One list of fields serves both saving and loading, which makes its order part of
 * the save format.
 */
#include "game/store/map/MapChip.h"

#include "game/state/CElapsedTime.h"
#include "game/state/SaveFields.h"
#include "game/store/business/GarbageManager.h"

namespace game {
namespace {

void ChipFields(auto& c, auto io) {
    io(c.touchCount_, c.anim_frame_, c.brightness_, c.procession_, c.flag_, c.garbageType_, c.garbageDate_,
       c.presentId_, c.totalUrsolo_);
}

// The rival flag has to match exactly, so a search for the player's strips never finds the
// rival's.
bool IsExpandPoint(const ChipModel& model, bool rival) {
    return model.type_ == ChipModel::TYPE_EXPAND_POINT && model.Check(ChipModel::FLAG_RIVAL) == rival;
}

}  // namespace

void MapChip::Init(TfMap* map, int floor, int xi, int yi) {
    TfMapChip::Init(map, floor, xi, yi);
    brightness_ = 255;
    // The array begins as zeros, which would read as places taken by id 0.
    procession_.fill(-1);
}

bool MapChip::Check(std::int64_t flag, bool /*all*/) const noexcept {
    return Check(flag);  // a chip with a building shows that building's model
}

bool MapChip::ChIsIndoor() const {
    return FindLayer([](const ChipModel& model) { return model.Check(ChipModel::FLAG_INDOOR); });
}

// A building under upgrade is shown at 128, about half of 255, whatever the chip's own brightness
// is.
int MapChip::GetBrightness() const noexcept {
    const Building* building = GetBuilding();
    return building && building->WorkingMode == Building::WorkingModes::Upgrade ? 128 : brightness_;
}

bool MapChip::HasPresent() const noexcept {
    return GarbageManager::IsPresent(garbageType_);
}

void MapChip::AddGarbage(int garbageType, int presentId) {
    garbageType_ = garbageType;
    presentId_ = presentId;
    garbageDate_ = CElapsedTime::GetTotalFrame();
}

void MapChip::RemoveGarbage() noexcept {
    flag_.Clear(FLAG_CLEAN_ON_PROCESS);
    garbageType_ = garbageDate_ = anim_frame_ = 0;
    presentId_ = -1;
}

bool MapChip::IsExpandMapChip(bool rival) const {
    return FindLayer([&](const ChipModel& model) { return IsExpandPoint(model, rival); });
}

int MapChip::GetExpandLevel(bool rival) const {
    const int first = rival ? ChipModel::ID_RIVAL_EXPAND_FLOOR_LV1 : ChipModel::ID_EXPAND_FLOOR_LV1;
    const int last = rival ? ChipModel::ID_RIVAL_EXPAND_FLOOR_LV4 : ChipModel::ID_EXPAND_FLOOR_LV4;
    // The ids of the four levels follow one another: the first id plus 2 is level 3. A point
    // outside that range counts as level 0.
    const ChipModel* point = FindLayer([&](const ChipModel& model) {
        return IsExpandPoint(model, rival) && model.id_ >= first && model.id_ <= last;
    });
    return point ? point->id_ - first + 1 : 0;
}

void MapChip::OnSerialize(OutputStream& stream) const {
    ChipFields(*this, FieldWriter(stream));
}

void MapChip::OnDeserialize(InputStream& stream) {
    ChipFields(*this, FieldReader(stream));
    // A save with an unknown kind of garbage is refused here, before anything can use the number.
    RequireInSave(garbageType_ >= 0 && garbageType_ < GarbageManager::GARBAGE_TYPE::MAX, u"kind of garbage");
}

int MapChip::OnGetFloorHeight(int /*modelId*/, int floorHeight) const {
    return IsConstructing() ? 0 : floorHeight;
}

}  // namespace game
