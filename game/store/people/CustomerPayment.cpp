// A customer at the register, and how its purchases are booked.
#include "game/store/people/Customer.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/StoreRank.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "game/store/people/RivalClerk.h"

namespace game {
namespace {

// The steps of Task_Payment in order; kImpulse is skipped when nothing more is bought at the
// register. kWaiting has to stay 0, the value mpoint_index is reset to at the end.
enum PaymentStep { kWaiting, kImpulse, kPaying, kThanking, kLeaving };

void ShowBasket(const Customer& customer, const Building& cashRegister, std::span<const int> products) {
    constexpr Point kByRotation[] = {{0, 0}, {0, -20}, {30, -25}, {0, 0}};
    Point at = PointOn(*cashRegister.Mapchip(), kByRotation);
    // One icon for each different product, with the number of units beside it, stacked upwards:
    // from a Y of 100 three products stand at 85, 70 and 55.
    for (const int product : products) {
        const auto count =
            std::ranges::count(customer.inChip_buyList, product, &Customer::BuyProductInfo::productId);
        at.Y -= 15;
        MyEffect::AddProductIcon(at.X, at.Y, 0, 8, product, static_cast<int>(count), customer.mapId_);
    }
}

void ShowTotal(const Building& cashRegister, int total, int mapId) {
    constexpr Point kByRotation[] = {{0, 0}, {0, -11}, {20, -11}, {0, 0}};
    const Point at = PointOn(*cashRegister.Mapchip(), kByRotation);
    PlayerData& player = PlayerData::GetInstance();
    // Compared before the update, because afterwards the total could no longer be above the best.
    if (total > player.player_best_regi_sales_) MyEffect::AddBestSales(at.X, at.Y, 0, mapId);
    player.UpdateBestSales(total);
    MyEffect::AddSurplus(at.X, at.Y, 0, total, mapId, true);
}

}  // namespace

// Null when nobody is in charge of the register. Customers of a rival look among the rival's
// clerks, so an id means something only together with isRival().
Ref<Human> Customer::ClerkOf(const Building& cashRegister) const {
    const int id = cashRegister.inChargeClerkId_;
    if (id == -1) return nullptr;
    const HumanManager& people = HumanManager::GetInstance();
    if (isRival()) return people.GetRivalClerk(id);
    return people.GetClerk(id);
}

// Does one step per call. The register is looked up again each time, as it may be removed in the
// middle of a payment. The result is true when it is gone or when the customer has left it.
bool Customer::Task_Payment(Task& task) {
    if (!ChBuildingExist(task[0], task[1])) return true;
    Building& cashRegister = *Target();
    switch (mpoint_index) {
        case kWaiting:
            WaitToBeServed(cashRegister);
            return false;
        case kImpulse:
            // Waits 40 calls after the extra purchase, then needs a clerk. Without one the step
            // stays and asks again on the next call. The counter goes back to 0 because Pay shows
            // the basket on frame 0.
            if (++cnt_anime_ <= 40) return false;
            if (const Ref<Human> clerk = ClerkOf(cashRegister)) {
                clerk->task_->AddCashier();
                cnt_anime_ = 0;
                mpoint_index = kPaying;
            }
            return false;
        case kPaying:
            Pay(cashRegister);
            return false;
        case kThanking:
            Thank(cashRegister);
            return false;
        default:
            mpoint_index = 0;
            LeaveRegister();
            return true;
    }
}

// Goes through what can hold up the payment. While the register is still one, each return before
// the end that does not set a step leaves kWaiting in place, and the checks run again on the next
// call.
void Customer::WaitToBeServed(Building& cashRegister) {
    BeginStep(kWaiting);
    const Ref<Human> clerk = ClerkOf(cashRegister);
    // Remembered so that Pay can tell when someone else has taken over.
    interactHuman_ = clerk;
    if (!cashRegister.IsCashRegister()) {
        // It has been made an equipment since the customer chose it.
        Proc_afterUseSpace(cashRegister);
        task_->Clear();
        return WaitForRegister();
    }
    // A clerk who is stocking is waited for without adding to noClerkAttendFrame_, which counts
    // only the steps in which nobody is posted here.
    if (clerk && !isRival() && clerk->task_->Current() == HumanTask::ID_STOCK)
        return Trace(u"[Payment] 店員が補充中、待つ");
    if (!clerk || !clerk->IsPostedAt(cashRegister)) {
        Accumulate(cashRegister.noClerkAttendFrame_, 1);
        return;
    }
    if (clerk->IsExhausted()) return;

    const std::vector<Building*> equipments = cashRegister.GetBuyableRegiList();
    // An extra purchase needs room in the basket: the limit is MAX_BUY_NUM - 1, so with 1979 units
    // nothing is left. The clerk is not called yet in this case; Task_Payment does it after the
    // pause.
    if (!equipments.empty() && GetBuyNumLeft() > 0 && Util::Random(100) <= GetBuyRegiRate(equipments)) {
        GetBuyProduct(*IListExtension::Random(equipments));
        mpoint_index = kImpulse;
        return;
    }
    clerk->task_->AddCashier();
    mpoint_index = kPaying;
}

void Customer::Pay(Building& cashRegister) {
    cashRegister.noClerkAttendFrame_ = 0;
    motionId_ = MotionData::BUY;
    // Only on the first frame, so the icons are added once. uniqueProductIdBoughtNum_ is set here
    // too, and so stays as it was when the drawing is skipped.
    if (cnt_anime_ == 0 && !isRival() && AppData::IsPriorityDrawing()) {
        const std::vector<int> products = GetUniqueBoughtProductList();
        uniqueProductIdBoughtNum_ = static_cast<int>(products.size());
        ShowBasket(*this, cashRegister, products);
    }
    cnt_anime_++;
    const Ref<Human> clerk = ClerkOf(cashRegister);
    if (clerk != Lock(interactHuman_)) {  // another took over, or the game has been loaded since
        Trace(u"FIND CLERK TO INTERACT WITH");
        interactHuman_ = clerk;
    }
    // Whichever limit is reached first ends the step. The one from the SCAN motion needs no clerk,
    // so the payment also ends when the clerk has gone.
    if ((clerk && cnt_anime_ >= clerk->GetMotionMaxFrame()) ||
        cnt_anime_ > port::At(Data::motionData[MotionData::SCAN].animFrame_, 1)) {
        cnt_anime_ = 0;
        mpoint_index = kThanking;
    }
}

void Customer::Thank(Building& cashRegister) {
    // The total is fixed on the first frame, and BookVisit uses this same amount for the log and
    // the money.
    if (cnt_anime_ == 0 && !isRival()) {
        totalIncome_ = GetSumIncome();
        ShowTotal(cashRegister, totalIncome_, mapId_);
    }
    if (!PlayMotion(MotionData::BUY, 1)) return;
    motionId_ = cnt_anime_ = 0;
    // The step is changed before anything is booked, so the lines below run once per payment.
    mpoint_index = kLeaving;
    Proc_afterUseSpace(cashRegister);
    flag_move_.Set(FLAG_MOVE_BAG);
    // A rival's sale is a random amount and does not come from the basket. Clearing the flag
    // afterwards makes HasToPay false, as emptying the basket does in the player's store.
    if (!isRival()) return BookVisit(cashRegister);
    RivalManager& rivals = RivalManager::GetInstance();
    rivals.RegisterRivalSales(mapId_, rivals.GetRivalRandomSales(mapId_));
    SetRivalBoughtProduct(false);
}

// The basket is emptied only after the books and the log have read it. CheckRegular comes after
// RegistBuyProduct, which has by then raised the counts of the customer's regular products.
void Customer::BookVisit(Building& cashRegister) {
    PlayerData& player = PlayerData::GetInstance();
    RegistBuyProduct();
    // The log names one unit at random, which an empty basket cannot give.
    if (!inChip_buyList.empty())
        player.RegistCustomerLog(mapId_, c_data_id, totalIncome_,
                                 IListExtension::Random(inChip_buyList).productId, -1);
    AppData::AddMoney(totalIncome_, true);
    cashRegister.CntCustomer();
    c_data_->CheckRegular(this);
    InitBuyList();
    player.UpdateBestMonthlySales();
}

// --- The books -------------------------------------------------------------------------------------------

void Customer::RegistBuyProduct() {
    Building* shelf = nullptr;
    for (const BuyProductInfo& unit : inChip_buyList) {
        // Units from the same shelf that follow each other share one search. A removed shelf stays
        // null and is searched for again with each unit.
        if (!shelf || shelf->uId_ != unit.buildingUId)
            shelf = MapManager::GetInstance().GetBuildingByUid(unit.buildingUId, mapId_);
        BookUnit(unit, shelf);
    }

    std::vector<int> umbrellas;
    // Goes by product and not by unit: three units of the same product check its reward once.
    for (const int id : GetUniqueBoughtProductList()) {
        const ProductData& product = Data::productData[id];
        if (product.IsEatTaskProduct()) {
            if (Ch_favoriteFood(id)) flag_.Set(FLAG_BOUGHT_FAVORITE_FOOD);
            flag_move_.Set(product.type_ == TypeData::DRINK ? FLAG_MOVE_DRINKABLE : FLAG_MOVE_EATABLE);
        }
        if (product.soldReward_ != -1) Data::itemData[product.soldReward_].Ch_ItemReward();
        if (product.type_ == TypeData::UMBREALLA) umbrellas.push_back(product.umbrellaId_);
    }
    // Of several umbrellas bought one is picked at random, both for this visit and for the
    // customer's record. Without a purchase the old one stays.
    if (!umbrellas.empty()) c_data_->mainUmbrellaId_ = umbrellaId_ = IListExtension::Random(umbrellas);
}

/// The shelf is null when it has been removed meanwhile.
void Customer::BookUnit(const BuyProductInfo& unit, Building* shelf) {
    PlayerData& player = PlayerData::GetInstance();
    if (shelf) {
        shelf->Proc_report(unit.income);
        shelf->AddMonthlySellCount(1);
    } else {
        // Without a shelf to report the income, it goes straight into the month's report, so that
        // it is not lost there.
        player.AddReportMonthPlus(mapId_, unit.income, PlayerData::REPORTTYPE_PRODUCT, true);
    }
    player.RegistSellProductNum(mapId_, 1);
    player.RegistProductSales(mapId_, unit.income);
    StoreRank::RegistRankUpSales(mapId_, unit.income);

    CustomerData& customer = Checked(c_data_);
    Accumulate(customer.num_buyProduct_, 1);
    Accumulate(port::At(customer.monthly_buy_, S::Month()), unit.income);
    // A unit without a product still counts for the store and the customer. It has to stop here,
    // as -1 is no row of the product table.
    if (unit.productId == -1) return;

    ProductData& product = Data::productData[unit.productId];
    product.AddMonthlySellCount(1);
    product.AddMonthlySales(unit.income);
    product.AddOverallSellCount(1);
    product.AddSeasonSellCount(1);
    Accumulate(port::At(customer.buyTypeNum_, product.type_), 1);
    // Two separate checks, so a product that fills both places raises both counts.
    if (customer.regularProductId1_ == unit.productId) Accumulate(customer.num_buyConditionProduct_[0], 1);
    if (customer.regularProductId2_ == unit.productId) Accumulate(customer.num_buyConditionProduct_[1], 1);
}

}  // namespace game
