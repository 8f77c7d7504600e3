// A person's saved form. It is older than the classes of the kinds: every record has the fields of all kinds,
// in one order. What a kind lacks stands there as in a new object.
#include "base/io/StreamUtil.h"
#include "base/types/Dir.h"
#include "framework/world/WorldClasses.h"
#include "game/data/Data.h"
#include "game/shell/Util.h"
#include "game/state/SaveFields.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "game/store/people/RivalClerk.h"
#include "game/store/people/Vehicle.h"

#include <cmath>

namespace game {
namespace {

/// The person itself if it is of that kind. Else one whose fields are written as they are in a new object, or
/// one that takes what is read and not needed.
template <class Kind, class Person>
auto& FieldsOf(Person& person) {
    using Own = std::conditional_t<std::is_const_v<Person>, const Kind, Kind>;
    static Own other;
    Own* own = dynamic_cast<Own*>(&person);
    return own ? *own : other;
}

void Fields(auto& io, auto& h) {
    auto& customer = FieldsOf<Customer>(h);
    auto& clerk = FieldsOf<Clerk>(h);
    auto& rivalClerk = FieldsOf<RivalClerk>(h);
    auto& vehicle = FieldsOf<Vehicle>(h);
    // Who rides a vehicle stands where a customer has its own row, and the truck's driver where a clerk has.
    const bool drives = &vehicle == &h;
    for (auto* v : {&h.old_pos, &h.v_, &h.a_})
        io(v->x, v->y, v->z);
    io(h.frame_, h.moveFrame_, h.effectFrame_, h.flag_, h.flag_move_, h.flag_effect_, h.flag_face_,
       h.mpoint_index);
    io(customer.moneyTextIndex_, customer.buyProductIndex_, customer.inChip_loopNum);
    io.Queue(customer.inChip_buyList,
             [&](auto& unit) { io(unit.buildingUId, unit.productId, unit.income, unit.sellIndex); });
    io(customer.totalIncome_, customer.uniqueProductIdBoughtNum_, customer.usedChipNum_,
       customer.usedChipIds_, customer.forceHashigoNum_, customer.umbrellaId_, customer.outDoorUseNumleft_,
       customer.getPresentGauge_, customer.cnt_getPresentGauge_, customer.disp_presentEfNum_,
       customer.cnt_getPresentNum_, customer.present_getNum_, customer.present_overLine_,
       customer.present_screenPos_, customer.regular_frame_);
    io(h.motionId_, h.cnt_anime_, drives ? vehicle.c_data_id : customer.c_data_id,
       drives ? vehicle.cl_data_id : clerk.cl_data_id);
    io(clerk.cl_task_, clerk.taskDelay_, clerk.inChargedBuildingUid_, clerk.noTaskCnt_,
       clerk.current_task_index_, clerk.workMonth_, clerk.shift_, clerk.current_stamina_, clerk.breakXi_,
       clerk.breakYi_, clerk.flag_cl_);
    io(rivalClerk.rv_data_id, h.state_, vehicle.vehicleType_);
    io(clerk.auraType_, clerk.auraDuration_, clerk.auragauge_, clerk.auraActivatedNum_);
}

/// Larger ones would soon add up to infinity.
bool IsSound(auto... numbers) {
    return ((std::abs(static_cast<float>(numbers)) < 1e9f) && ...);
}

/// Reads a record as far as its kind, which stands behind what all world objects save.
class SavedHuman final : public MapObject {
  public:
    SavedHuman() : MapObject(nullptr, &Tasks<HumanTask>) {}
    Text ClassName() const override { return u"Human"; }
    Ref<WorldObject> MakeKind() const override {
        switch (type_) {
            case Human::TYPE_CLERK:
                return Make<Clerk>();
            case Human::TYPE_CUSTOMER:
                return Make<Customer>();
            case Human::TYPE_RIVALCLERK:
                return Make<RivalClerk>();
            case Human::TYPE_VEHICLE:
                return Make<Vehicle>();
            default:
                return nullptr;
        }
    }

  protected:
    void OnDeserialize(InputStream& stream) override {
        if (IsDisposed()) return;
        stream.Skip(2 * sizeof(std::int32_t));
        type_ = StreamUtil::ReadByte(stream);
        if (!MakeKind()) Dispose();
    }

  private:
    int type_ = -1;
};

}  // namespace

void Human::RegisterClass() {
    WorldClasses().Add(port::ClassInfo<WorldObject>::Of<SavedHuman>(u"Human"));
}

void Human::OnSerialize(OutputStream& stream) const {
    if (IsDisposed()) return;
    FieldWriter io(stream);
    io(id_, mapId_);
    StreamUtil::WriteByte(stream, type_);
    Fields(io, *this);
    task_->Serialize(stream);
}

void Human::OnDeserialize(InputStream& stream) {
    if (IsDisposed()) return;
    FieldReader io(stream);
    io(id_, mapId_);
    StreamUtil::ReadByte(stream);
    Fields(io, *this);
    task_->Deserialize(stream);

    SetVisible(!isInvisible());
    const Ref<GameMap> map = Checked(World).GetObject<GameMap>(mapId_);
    if (map) Map = map.Get();
    if (!map || !Link() || !Data::motionData.Find(motionId_) || dir_ < 0 || dir_ >= Dir::END ||
        !IsSound(Position.X, Position.Y, Position.H, Speed.X, Speed.Y, Speed.H) ||
        !IsSound(old_pos.x, old_pos.y, old_pos.z, v_.x, v_.y, v_.z, a_.x, a_.y, a_.z))
        StreamUtil::AddFinalDeserialize([self = Self(this)] { self->Dispose(); });
}

}  // namespace game
