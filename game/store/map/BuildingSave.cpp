// A building's block of a save, and how one building carries on for another.

#include "base/resources/Seb.h"
#include "base/text/TypedText.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "game/state/SaveFields.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/Customer.h"
#include "game/store/people/Entrance.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

// What a count that was just read means for the lists that follow it. When writing they are right already.

void FitSlots(const Building&) {}
// This overload is taken when reading. The count is checked before it becomes a size, as a
// negative one would turn into a huge length.
void FitSlots(Building& b) {
    RequireInSave(b.totalSellProduct_ >= 0 && b.totalSellProduct_ <= Building::TOTAL_MAX_SELL_PRODUCT,
                  u"number of slots");
    for (auto* values : {&b.charm, &b.quality, &b.income, &b.purchase, &b.sellProductId, &b.stock_max,
                         &b.stock, &b.product_setting_cnt_})
        values->resize(b.totalSellProduct_);
    b.isNowProductSetting_.resize(b.totalSellProduct_);
}

void FitRacks(const std::vector<int>&, int) {}
void FitRacks(std::vector<int>& racks, int count) {
    // The limit is 4096: a count of 4095 passes, 4096 doesn't.
    constexpr int kFarMoreThanPossible = 1 << 12;
    RequireInSave(count >= 0 && count < kFarMoreThanPossible, u"number of special racks");
    racks.resize(count);
}

// Reading and writing share this one list of fields, so the order of the lines is the format of
// the save. A field moved or put in between would shift all that follow it in saves already
// written.
void GoodsFields(auto& b, auto& io) {
    io(b.totalSellProduct_);
    // Must come before the lists below, which are read into the length set here.
    FitSlots(b);
    for (auto* values : {&b.charm, &b.quality, &b.income, &b.purchase})
        io.Shorts(*values);
    io(b.bonusBuildCharm_, b.bonusPatternCharm_, b.bonusAltShelfCharm_, b.bonusAltShelfQuality_);
    for (int year = 0; year < 2; year++) {
        for (int month = 0; month < 4; month++)
            io(b.report_month_plus[year][month], b.report_month_minus[year][month],
               b.report_month_heart[year][month], b.report_month_customer[year][month],
               b.report_month_sellCount[year][month]);
    }
    for (auto* values : {&b.sellProductId, &b.stock_max, &b.stock})
        io.Shorts(*values);
    io(b.isNowProductSetting_, b.product_setting_cnt_, b.effect_cnt_, b.monthly_restockLeft_,
       b.monthly_purchase_, b.monthly_stockBeforeRestock_, b.monthly_deliveredPurchase_);
    // A save below this version doesn't hold the number, and the member keeps the value it had.
    if (io.Version(1) >= 1) io(b.lastMonthDisposalNum_);
    io.Short(b.bonus_num);
    for (auto& racks : b.spRackIdList_) {
        // When writing, this is the row's true size. When reading, it is overwritten and the row
        // is resized to it. The sizes of all rows come first, and the ids follow together after
        // the loop.
        int count = static_cast<int>(racks.size());
        io(count);
        FitRacks(racks, count);
    }
    io(b.spRackIdList_, b.spCharmSum_, b.spQualitySum_, b.spIncomeSum_);
}

void BuildingFields(auto& b, auto io) {
    io(b.uId_);
    // The entrance's block is in the stream for entrances alone, so the building must know its
    // kind before it is read.
    if (b.IsEntrance()) io.Object(*b.entrance_);
    io(b.sale_duration_cnt, b.inChargeClerkId_, b.userSpace);
    io.Short(b.chip_numCustomer);
    io(b.chip_TotalCustomer, b.flag_);
    GoodsFields(b, io);
    io.Short(b.building_number);
    io(b.equipmentId_, b.equipment_number_, b.altImgId_, b.altSebId_, b.altFrame_, b.altTypeId_, b.altName_,
       b.isClose_, b.entrance_frame_);
    // Older saves end here, and reading on would run into whatever comes next in the stream.
    if (io.Version(2) < 2) return;
    // Written as true. When reading, false means that no queue follows.
    bool present = true;
    io(present);
    if (present) io.Queue(b.movingCustomerIds_);
}

}  // namespace

void Building::OnSerialize(OutputStream& stream) const {
    BuildingFields(*this, FieldWriter(stream));
}

void Building::OnDeserialize(InputStream& stream) {
    BuildingFields(*this, FieldReader(stream));
    if (altName_ == nullptr) altName_ = u"";
    // Must run before the name is compared below, which uses Model() without a test for null.
    CheckLoaded();
    // A name that differs from the model's is taken for one that was typed.
    if (altName_ != Model()->name_) altName_ = AsTyped(altName_);
}

void Building::CheckLoaded() const {
    RequireInSave(Model() != nullptr, u"model");
    // Other methods index the product data by these ids without a test, so an unknown one is
    // refused here. -1 is an empty slot.
    for (const int productId : sellProductId)
        RequireInSave(productId == -1 || Data::productData.Find(productId), u"product");
    for (const std::vector<int>& row : spRackIdList_) {
        for (const int rackId : row)
            RequireInSave(Data::spRackData.Find(rackId), u"special rack");
    }
    RequireInSave(equipmentId_ == -1 || Data::regiEquipmentData.Find(equipmentId_), u"register equipment");
    // Frames that a sheet lacks would fail in every paint.
    const auto hasFrame = [](const Seb* sheet, int frame) {
        // The mirror mark is taken off first. In a sheet of 4 frames, frame 3 passes and frame 4
        // fails.
        return sheet && frame >= 0 && Seb::GetRemoveFlipFrame(frame) < sheet->GetMaxFrame();
    };
    // Without the chip pictures there are no sheets to measure the frames against.
    if (!Resource::chip) return;
    RequireInSave(Model()->seb_ == -1 || hasFrame(Model()->GetSeb(), frame_), u"frame of a building");
    RequireInSave(altSebId_ == -1 || hasFrame(Res::GetSeb(Res::Package::chip, altSebId_).Get(), 0),
                  u"look of a shelf");
}

void Building::Clone(const Building& b) {
    // Takes over the whole state of the other building and keeps the old one aside, so that the
    // counts below can be put back. A new member of BuildingState is therefore copied unless it is
    // restored here.
    const BuildingState own = std::exchange(static_cast<BuildingState&>(*this), b);
    monthly_stockBeforeRestock_ = own.monthly_stockBeforeRestock_;
    monthly_deliveredPurchase_ = own.monthly_deliveredPurchase_;
    lastMonthDisposalNum_ = own.lastMonthDisposalNum_;
    noClerkAttendFrame_ = own.noClerkAttendFrame_;
    // The lists already have the other's length. The getters' results are stored rather than the
    // raw fields, so the income, for one, includes the special racks' share.
    for (int slot = 0; slot < totalSellProduct_; slot++) {
        charm[slot] = b.GetCharm(slot);
        quality[slot] = b.GetQuality(slot);
        income[slot] = b.GetIncome(slot);
        purchase[slot] = b.GetPurchase(slot);
    }
    if (!b.IsRegister()) return;

    // The copied state names the people in the other register's places, who are not at this one.
    if (b.IsCashRegister()) ReleasePlaces();
    for (const Ref<Customer>& customer :
         HumanManager::GetInstance().GetCustomerList(b.MapId(), Human::STORE_TYPE::PLAYERONLY, true)) {
        // Customers are matched by where their target stands, and those bound for the other
        // register find their way to pay anew.
        const Building* target = customer->Target();
        if (target && target->xi_ == b.xi_ && target->yi_ == b.yi_)
            customer->SetMoveRoute(Customer::ROUTE_MODE_PAYMENT);
    }
}

}  // namespace game
