// A person's saved form.
#include "game/store/people/Human.h"

#include "base/io/StreamUtil.h"
#include "base/types/Dir.h"
#include "framework/map/Reading.h"
#include "game/data/Data.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/SaveFields.h"
#include "game/store/map/MapManager.h"

#include <cmath>

namespace game {
namespace {

constexpr int kBasketEntryBytes = 20;

// Its fields in the order in which they are saved: those before the basket, and the rest.

void FieldsBeforeBasket(auto& h, auto& io) {
    for (auto* v : {&h.old_pos, &h.v_, &h.a_})
        io(v->x, v->y, v->z);
    io(h.frame_, h.moveFrame_, h.effectFrame_, h.flag_, h.flag_move_, h.flag_effect_, h.flag_face_,
       h.mpoint_index, h.moneyTextIndex_, h.buyProductIndex_, h.inChip_loopNum);
}

void FieldsFromBasket(auto& h, auto& io) {
    for (auto& unit : h.inChip_buyList)
        io(unit.buildingUId, unit.productId, unit.income, unit.sellIndex);
    io(h.totalIncome_, h.uniqueProductIdBoughtNum_, h.usedChipNum_, h.usedChipIds_);
    io(h.forceHashigoNum_, h.umbrellaId_, h.outDoorUseNumleft_, h.getPresentGauge_, h.cnt_getPresentGauge_,
       h.disp_presentEfNum_, h.cnt_getPresentNum_, h.present_getNum_, h.present_overLine_,
       h.present_screenPos_[0], h.present_screenPos_[1], h.regular_frame_, h.motionId_, h.cnt_anime_,
       h.c_data_id, h.cl_data_id, h.cl_task_, h.taskDelay_, h.inChargedBuildingUid_, h.noTaskCnt_,
       h.current_task_index_, h.workMonth_, h.shift_, h.current_stamina_, h.breakXi_, h.breakYi_, h.flag_cl_,
       h.rv_data_id, h.state_, h.vehicleType_, h.auraType_, h.auraDuration_, h.auragauge_,
       h.auraActivatedNum_);
}

/// Larger ones would soon add up to infinity.
bool IsSound(auto... numbers) {
    return ((std::abs(static_cast<float>(numbers)) < 1e9f) && ...);
}

}  // namespace

void Human::OnSerialize(OutputStream& stream) const {
    if (IsDisposed()) return;
    FieldWriter io(stream);
    io(id_, mapId_);
    StreamUtil::WriteByte(stream, type_);
    FieldsBeforeBasket(*this, io);
    io(inChip_buyIndex());
    FieldsFromBasket(*this, io);
    task_->Serialize(stream);
}

void Human::OnDeserialize(InputStream& stream) {
    if (IsDisposed()) return;
    FieldReader io(stream);
    io(id_, mapId_);
    type_ = StreamUtil::ReadByte(stream);
    FieldsBeforeBasket(*this, io);
    inChip_buyList.assign(static_cast<std::size_t>(ReadLength(stream, kBasketEntryBytes)), {});
    FieldsFromBasket(*this, io);
    task_->Deserialize(stream);

    SetVisible(!isInvisible());
    if (!LinkRecords()) StreamUtil::AddFinalDeserialize([self = Self(this)] { self->Dispose(); });
}

/// False when the save names something that isn't there.
bool Human::LinkRecords() {
    GameMap* map = Checked(World).GetObject<GameMap>(mapId_).Get();
    if (!map) return false;
    Map = map;
    c_data_ = Data::customerData.Find(c_data_id);
    cl_data_ = Data::clerkData.Find(cl_data_id);
    rv_data_ = Data::rivalClerkData.Find(rv_data_id);
    const bool hasRecord = type_ == TYPE_CLERK        ? cl_data_ != nullptr
                           : type_ == TYPE_RIVALCLERK ? rv_data_ != nullptr
                                                      : c_data_ != nullptr;
    const auto isProduct = [](const BuyProductInfo& unit) {
        return unit.productId == -1 || Data::productData.Find(unit.productId);
    };
    return hasRecord && Data::motionData.Find(motionId_) && dir_ >= 0 && dir_ < Dir::END &&
           cl_task_ >= ClerkTaskData::TASK_COMPETITION && cl_task_ < ClerkTaskData::MAX_ID &&
           shift_ >= CElapsedTime::SHIFT::NONE && shift_ < CElapsedTime::SHIFT::MAX &&
           auraType_ >= AURA_TYPE::NONE && auraType_ <= AURA_TYPE::RAINBOW && current_task_index_ >= 0 &&
           current_task_index_ < 10 && usedChipNum_ >= 0 &&
           (umbrellaId_ == -1 || Data::umbrellaData.Find(umbrellaId_)) &&
           IsSound(Position.X, Position.Y, Position.H, Speed.X, Speed.Y, Speed.H) &&
           IsSound(old_pos.x, old_pos.y, old_pos.z, v_.x, v_.y, v_.z, a_.x, a_.y, a_.z) &&
           std::ranges::all_of(inChip_buyList, isProduct);
}

}  // namespace game
