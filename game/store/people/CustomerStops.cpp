// What a customer does at a stop: it queues, takes a use point, and buys, uses, eats or whatever it is for.
#include "game/store/people/Customer.h"

#include "base/resources/Seb.h"
#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/HumanManager.h"
#include "resid/gauge.h"

namespace game {
namespace {

// Takes a customer through a stop as a chain of tasks: walk to the queue, move up in it, take a
// use point, then buy, use, pay or eat. A task returns false to be run again and true when it is
// done, usually after adding the tasks that follow; mpoint_index holds its step in between. The
// building's procession_ and userSpace are shared by its visitors and hold human ids, with -1 for
// a free place. A customer must therefore give up its places before it moves on, through
// Proc_goProcession, Proc_afterUseSpace or LeaveProcession.
bool IsIndoor(const Building& building) {
    return building.Check(ChipModel::FLAG_INDOOR);
}

/// The centre of its chip; a building outdoors may mark another spot in its sheet. `side` is 1 for its queue
/// and -1 for who uses it.
Point StandingPoint(const Building& building, int side) {
    Point point = building.Mapchip()->GetCenter();
    const int rotation = building.GetRotation();
    if (IsIndoor(building) || (rotation != 1 && rotation != 2)) return point;
    const Seb* sheet = building.GetSeb();
    // The mark is the second layer, so a sheet with fewer than two has none.
    if (!sheet || sheet->GetLayersNum() < 2) return point;
    const Sprite mark = sheet->GetSprite(0, 1);
    const int width = building.Map->SIZE_W(), height = building.Map->SIZE_H();
    // The mark gives only distances; rotation and side give the direction. A width of 60 with a
    // TransX of 50 moves the point by 30 - 10 = 20, towards larger X for rotation 1 and smaller X
    // for rotation 2.
    point.X += (rotation == 1 ? 1 : -1) * (width / 2 - std::abs(width - mark.TransX));
    point.Y += side * std::abs(height / 2 - mark.TransY);
    return point;
}

/// Its place in the queue, which it takes if it has none; -1 when the queue is full.
int TakeQueuePlace(Building& building, int humanId) {
    auto& queue = building.GetMapChip()->procession_;
    // Stops at the customer's own id or at the first free place, whichever comes first. This
    // relies on a queue without gaps: a free place ahead of its own id would give it a second one.
    const auto place = std::ranges::find_if(queue, [&](int id) { return id == humanId || id == -1; });
    if (place == queue.end()) return -1;
    const int index = static_cast<int>(place - queue.begin());
    const int length =
        port::At(building.Model()->line_procession_, PlayerData::GetInstance().flg_fever ? 1 : 0);
    // Only newcomers are held to the length. A customer already standing further back, say after
    // the longer fever queue has ended, keeps its place.
    if (*place == -1 && index >= length) return -1;
    *place = humanId;
    return index;
}

/// The free one of the first `count` use points that it has taken, or -1.
int TakeUsePoint(Building& building, int count, int humanId, bool lastFirst = false) {
    // A count of zero or less skips the loop and returns -1.
    count = std::min(count, static_cast<int>(building.userSpace.size()));
    for (int i = 0; i < count; ++i) {
        const int point = lastFirst ? count - 1 - i : i;
        if (port::At(building.userSpace, point) != -1) continue;
        port::At(building.userSpace, point) = humanId;
        return point;
    }
    return -1;
}

int UsedPercent(const Building& facility) {
    return Util::RateConvert(facility.chip_numCustomer, 0, facility.Model()->GetRequireUseNum(), 0, 100,
                             true);
}

}  // namespace

// --- Queues and use points -------------------------------------------------------------------------------

bool Customer::Task_BuildingLinePri(Task& task) {
    mpoint_index = 0;
    const int xi = task[0], yi = task[1];
    Building* building = map_().GetBuildingFromLocation(xi, yi);
    // Another building model now stands where the customer was heading, so its tasks are dropped
    // and it looks for a new route, or pays or leaves if there is none.
    if (building && targetBuild_ && building->ModelId() != targetBuild_->ModelId()) {
        task_->Clear();
        if (!SetMoveRoute(ROUTE_MODE_HASHIGO)) PayOrLeave();
        return true;
    }
    if (!ChBuildingExist(xi, yi)) return true;
    // Has to come first, since it sets the dir_ that picks the queue offset on the next line.
    FaceFront(building->GetRotation());
    RouteTo(StandingPoint(*building, 1) + port::At(QUEUE_OFFSET, dir_));
    task_->AddBuildingLine(xi, yi);
    // Counts as on its way until the first frame of Task_BuildingLine takes it off again.
    building->AddMovingCustomer(this);
    return true;
}

bool Customer::Task_BuildingLine(Task& task) {
    if (!ChBuildingExist(task[0], task[1])) return true;
    Building& building = *Target();
    if (task.Frame == 0) building.RemoveMovingCustomer(this);
    // Asked anew on each run, so the customer moves up as soon as those ahead have left.
    const int place = TakeQueuePlace(building, id_);
    if (place == -1) {
        TurnAwayFromQueue(building);
        return true;
    }

    FaceFront(building.GetRotation());
    // Kept because walking to the spot can turn the customer; it faces this way again on arrival.
    const int facing = dir_;
    const bool isRegister = building.Type() == ChipModel::TYPE_REGISTER;
    const Point step = port::At(QUEUE_OFFSET, facing);
    const Point head = isRegister ? building.Mapchip()->GetCenter() : StandingPoint(building, 1) + step;
    // From the third place on, everyone stands on the same spot: places 2 and 5 are both two steps
    // behind the head.
    const PointF spot(head + step * std::min(place, 2));
    if (Position != spot) {
        if (!Move(spot.X, spot.Y)) return false;
        Position = spot;
        dir_ = facing;
    }
    // Only the first in the queue may go on, and only once a use point is free. It keeps its queue
    // place while it walks there; Task_BuildingTerminal gives that up.
    if (place != 0 || !building.isFreeSpace()) return false;

    RouteTo(isRegister ? head + port::At(REGISTER_OFFSET, facing) : StandingPoint(building, -1));
    task_->AddDir(facing);
    task_->AddBuildingUseTerminal(task[0], task[1]);
    return true;
}

// With goods in hand it has to go and pay. With an empty basket it walks on if the building is
// outdoors, and leaves the store if it is indoors.
void Customer::TurnAwayFromQueue(const Building& building) {
    if (!inChip_buyList.empty()) {
        // The least busy register may be this very one, where it stands already.
        constexpr int kPatience = 10;
        task_->AddWait(kPatience);
        WalkToPay();
    } else if (!IsIndoor(building)) {
        task_->Clear();
        SetTarget(nullptr);
        task_->AddWalkPass();
    } else {
        Trace(u"TOO MANY CUSTOMER IN", *building.Mapchip(), u", SET THEM GO HOME");
        WalkOut();
    }
}

bool Customer::Task_BuildingTerminal(Task& task) {
    const int xi = task[0], yi = task[1];
    if (!ChBuildingExist(xi, yi)) return true;
    Building& building = *Target();
    // Checked first because Proc_goProcession drops whoever is at the front, which could be
    // somebody else.
    if (MapChip& chip = *building.GetMapChip(); chip.procession_.front() == id_) Proc_goProcession(chip);
    mpoint_index = 0;

    const int use = building.Model()->proc_id_;
    if (use == ChipModel::CHIP_USESPACE_NONE) return true;
    // Seats are counted from the sheet, so eating leaves before the use points below, whose number
    // goes by the building's width.
    if (use == ChipModel::CHIP_USESPACE_EAT) {
        TakeSeat(building);
        return true;
    }
    if (TakeUsePoint(building, port::At(Building::NUM_USEPOINT, building.GetSize().Width - 1), id_) == -1)
        return true;
    // The number of loops must be drawn before the buying task starts, as that task counts it
    // down.
    if (use == ChipModel::CHIP_USESPACE_BUYITEM || use == ChipModel::CHIP_USESPACE_USE)
        Prepare_inChip(building);
    if (use == ChipModel::CHIP_USESPACE_BUYITEM) task_->AddBuyItem(xi, yi, 0);
    if (use == ChipModel::CHIP_USESPACE_USE) task_->AddBuildingUse(xi, yi);
    if (use == ChipModel::CHIP_USESPACE_USE_REGI) task_->AddPayment(xi, yi);
    return true;
}

void Customer::LeaveProcession() {
    // Goes through all buildings rather than the target alone, so no place is left behind
    // elsewhere.
    for (Building* building : map_().Buildings()) {
        if (!building->Model() || building->Model()->proc_id_ == ChipModel::CHIP_USESPACE_NONE) continue;
        Proc_afterUseSpace(*building);
        auto& queue = building->GetMapChip()->procession_;
        // Closes the gap and keeps the free places at the back: without 7, the queue 4, 7, 9, -1
        // becomes 4, 9, -1, -1.
        std::fill(std::remove(queue.begin(), queue.end(), id_), queue.end(), -1);
    }
}

void Customer::Proc_goProcession(MapChip& chip) {
    std::shift_left(chip.procession_.begin(), chip.procession_.end(), 1);
    // The shift leaves the last entry as it was, so without this the last customer in a full queue
    // would stand in it twice.
    chip.procession_.back() = -1;
}

void Customer::Proc_afterUseSpace(Building& building) {
    std::ranges::replace(building.userSpace, id_, -1);
    building.RemoveMovingCustomer(this);
}

// --- Shelves ---------------------------------------------------------------------------------------------

void Customer::Prepare_inChip(const Building& building) {
    inChip_loopNum = 0;
    // The first loop is certain, and the next ones have chances of 75, 50 and 25 percent, which
    // gives 1 to 4 loops. Two or more come up in 75 percent of cases, three or more in 37.5.
    for (int chance = 100; Util::Hits(chance); chance -= 25)
        inChip_loopNum++;
    Trace(u"[", building.GetBuildingName(), u"] LOOP NUM : ", inChip_loopNum);
}

bool Customer::Task_BuyItem(Task& task) {
    enum { kChoose, kTake, kLinger };
    if (!ChBuildingExist(task[0], task[1])) return true;
    Building& shelf = *Target();
    const auto glitter = [&] { MyEffect::AddKirakira(ToInt(Position.X), ToInt(Position.Y), 20); };

    if (mpoint_index == kChoose) {
        // If the shelf cannot be used, the customer lingers for a while without choosing anything.
        BeginStep(IsShelfCanTask() ? kTake : kLinger);
        if (mpoint_index == kTake) ChooseAtShelf(shelf);
    }
    if (mpoint_index == kTake) {
        if (!PlayMotion(MotionData::BUY, 1)) return false;
        // Restarts the count for the lingering step, which measures its time in frames.
        frame_ = 0;
        ResgistUsedChipId(shelf);
        // A full gauge leads to the happy motion and the lingering step. Otherwise the round ends
        // right here.
        if (const int need = GetHeartRequireValue(); need != 0 && GetHeartChargeValue() >= need) {
            glitter();
            motionId_ = MotionData::HAPPY;
            mpoint_index = kLinger;
        }
    }
    if (mpoint_index == kLinger) {
        if (frame_ == GetMotionMaxFrame()) glitter();
        // Stays for two lengths of the motion, with a second glitter after the first.
        if (frame_ <= 2 * GetMotionMaxFrame()) return false;
    }

    EndSteps();
    // The flags belong to this round only; left set, they would show the gauge in the next one
    // too.
    flag_effect_.Clear(FLAG_EFFECT_HEART_GAUGE_CONDITION1, FLAG_EFFECT_HEART_GAUGE_CONDITION2);
    // Returning false with the steps reset starts again at choosing. A counter that GetBuyProduct
    // set to 0 becomes -1 here and ends the stop, as does a full basket.
    if (--inChip_loopNum > 0 && inChip_buyIndex() < MAX_BUY_NUM) return false;
    Proc_afterUseSpace(shelf);
    GetDecideAfterUse();
    shelf.CntCustomer();
    return true;
}

void Customer::ChooseAtShelf(Building& shelf) {
    // A rival's customer is only marked as having bought; the shelf's stock and the basket are not
    // touched.
    if (isRival()) return SetRivalBoughtProduct(true);
    GetBuyProduct(shelf);
    c_data_->CheckDrawHeartGauge(shelf, *this);
}

// --- Facilities ------------------------------------------------------------------------------------------

bool Customer::Task_BuildingUse(Task& task) {
    if (!ChBuildingExist(task[0], task[1])) return true;
    Building& facility = *Target();
    const ChipModel& model = *facility.Model();
    const bool indoors = IsIndoor(facility);
    if (mpoint_index == 0) {
        BeginStep(1);
        // Put away for the time of use; it comes back below only if it is still wet by then.
        if (!indoors) flag_move_.Clear(FLAG_MOVE_UMBRELLA);
        CountUse(facility);
        if (model.fukidashiSet_ != -1 && Util::Hits(indoors ? 6 : 24)) SayFromSet(model.fukidashiSet_);
    }
    if (!PlayMotion(model.motion_id_, 1)) return false;

    EndSteps();
    if (model.useType_ == ChipModel::USETYPE_TAKE_BASKET) SetHasBasket(true);
    FinishUse(facility);
    // Inside a store the customer decides what to do next, while a passer-by outdoors drops its
    // target and walks on.
    if (indoors || IsInStore()) {
        GetDecideAfterUse();
    } else {
        if (Ch_useUmbrella()) flag_move_.Set(FLAG_MOVE_UMBRELLA);
        SetTarget(nullptr);
        task_->AddWalkPass();
    }
    return true;
}

/// A gauge shows how much nearer that brings its reward.
void Customer::CountUse(Building& facility) {
    constexpr Point kByRotation[] = {{20, -20}, {30, -20}, {30, -25}, {30, -25}};
    constexpr int kGauge = Res::RESGAUGE_IMG::GAUGE_EFFECT, kShown = 45;
    FaceFront(facility.GetRotation());
    // Must be read before the visit is counted, so that the gauge can run from the old value to
    // the new: the fifth of 20 required uses moves it from 20 to 25 percent.
    const int before = UsedPercent(facility);
    facility.CntCustomer();
    const Point at = PointOn(*facility.Mapchip(), kByRotation);
    MyEffect::AddGauge(at.X, at.Y, 0, 0, kShown, kGauge, before, UsedPercent(facility), mapId_);
}

void Customer::FinishUse(Building& facility) {
    ResgistUsedChipId(facility);
    Proc_afterUseSpace(facility);
    // Counted before the rival test, so visits to a rival's facility also add to the customer's
    // record.
    Accumulate(
        c_data_->buyTypeNum_[IsIndoor(facility) ? TypeData::INDOOR_FACILITY : TypeData::OUTDOOR_FACILITY], 1);
    // What the rival's facilities bring is the rival's.
    if (facility.GetMapChip()->isRival()) return;
    if (facility.isGetReward()) {
        facility.GetReward(this);
        facility.AddExp();
    }
    if (!facility.isGetMoney()) return;

    constexpr int kFacilityReport = 1;
    PlayerData& player = PlayerData::GetInstance();
    // Asked for once, so that the customer log, the money and the monthly report all get the same
    // amount.
    const int income = facility.GetRewardMoney(true);
    player.RegistCustomerLog(mapId_, c_data_id, income, -1, facility.ModelId());
    AppData::AddMoney(income, true);
    player.AddReportMonthPlus(mapId_, income, kFacilityReport, true);
}

// --- Seats -----------------------------------------------------------------------------------------------

/// The lines of its sheet after the first mark the seats.
void Customer::TakeSeat(Building& place) {
    const Seb& sheet = Checked(place.GetSeb());
    // Layer 0 is not a seat, so 4 layers give 3 seats. The random order lets customers fill them
    // from either end.
    const int seat = TakeUsePoint(place, sheet.GetLayersNum() - 1, id_, Util::Random(2) == 1);
    if (seat == -1) {
        WalkOut();
        return;
    }
    // Seat 0 is on layer 1, hence the + 1. A negative rotation falls back to 0.
    const Sprite mark = sheet.GetSprite(std::max(place.GetRotation(), 0), seat + 1);
    RouteTo({place.Mapchip()->X() + mark.TransX, place.Mapchip()->Y() + mark.TransY});
    task_->AddEat(place.xi_, place.yi_);
}

bool Customer::Task_Eat(Task& task) {
    if (!ChBuildingExist(task[0], task[1])) return true;
    Building& place = *Target();
    if (mpoint_index == 0) {
        BeginStep(1);
        // Outdoors it faces the opposite way: with four directions, rotation 1 becomes 3.
        FaceFront(IsInStore() ? place.GetRotation() : (place.GetRotation() + 2) % Dir::END);
        if (flag_.Has(FLAG_BOUGHT_FAVORITE_FOOD)) SetFukidashi2(FukidashiData::FAVOURITE_FOOD, 30, 10);
        if (Util::Hits(40)) SetFukidashi2(FukidashiData::EATING_1 + Util::Random(2), 30, 10);
        if (place.Model()->HasUseReward()) CountUse(place);
        return false;
    }
    if (!PlayMotion(flag_move_.Has(FLAG_MOVE_EATABLE) ? MotionData::EAT : MotionData::DRINK)) return false;
    EndSteps();
    // Cleared only after the motion, because FLAG_MOVE_EATABLE chooses between eating and drinking
    // on each run until then.
    flag_move_.Clear(FLAG_MOVE_DRINKABLE, FLAG_MOVE_EATABLE);
    FinishUse(place);
    WalkOut();
    return true;
}

// --- Toilets ---------------------------------------------------------------------------------------------

bool Customer::Task_MoveToiletIn(Task& task) {
    SetFukidashi2(FukidashiData::TOILET);
    const auto* chip = static_cast<const MapChip*>(GetMapchip());
    const int under = chip ? chip->Type() : -1;
    // When the customer stands on an entrance, the goal moves back two cells along one axis: on a
    // side entrance, cell 10, 8 becomes 8, 8.
    RouteTo(Map->GetCellCenter(task[0] - (under == ChipModel::TYPE_ENTRANCE_SIDE ? 2 : 0),
                               task[1] - (under == ChipModel::TYPE_ENTRANCE_FRONT ? 2 : 0)));
    flag_move_.Clear(FLAG_MOVE_TO_TOILET);
    // Stays set through Task_Toilet until Task_MoveToiletOut clears it, so a new way out of these
    // tasks has to clear it as well.
    flag_.Set(FLAG_IN_TOILET);
    mpoint_index = 0;
    task_->AddToilet();
    return true;
}

bool Customer::Task_Toilet(Task& /*task*/) {
    if (mpoint_index == 0) {
        BeginStep(1);
        return false;
    }
    if (!PlayMotion(MotionData::TOILET, 1)) return false;
    // The target can be gone by the time the motion ends, and the way out needs its position.
    if (!targetBuild_) {
        Interrupt();
        return true;
    }
    flag_move_.Set(FLAG_MOVE_TO_TOILET);
    RouteTo(targetBuild_->Mapchip()->GetCenter());
    task_->AddMoveToiletOut(targetBuild_->xi_, targetBuild_->yi_);
    return EndSteps();
}

bool Customer::Task_MoveToiletOut(Task& /*task*/) {
    if (mpoint_index == 0) {
        flag_move_.Clear(FLAG_MOVE_TO_TOILET);
        flag_.Clear(FLAG_IN_TOILET);
        mpoint_index = 1;
        return false;
    }
    EndSteps();
    // Gives up the use point and any queue place before the next goal is chosen; otherwise they
    // would stay taken after it has gone.
    LeaveProcession();
    GetDecideAfterUse();
    return true;
}

// --- Umbrellas -------------------------------------------------------------------------------------------

bool Customer::Ch_useUmbrella() const {
    // An umbrellaId_ of -1 means it has no umbrella.
    return umbrellaId_ != -1 && PlayerData::GetInstance().IsWet();
}

bool Customer::Task_OpenUmbrella(Task& /*task*/) {
    if (mpoint_index == 0) {
        flag_move_.Clear(FLAG_MOVE_BAG);
        BeginStep(1);
        return false;
    }
    if (!PlayMotion(MotionData::OPEN_UMBRELLA)) return false;
    // Set only once the opening motion is over, while closing clears it before its motion begins.
    flag_move_.Set(FLAG_MOVE_UMBRELLA);
    EndSteps();
    return GoOnOutdoors();
}

bool Customer::Task_CloseUmbrella(Task& /*task*/) {
    // EndSteps runs only when the motion has finished, because && stops at the first false.
    if (mpoint_index != 0) return PlayMotion(MotionData::CLOSE_UMBRELLA) && EndSteps();
    flag_move_.Clear(FLAG_MOVE_UMBRELLA);
    BeginStep(1);
    return false;
}

}  // namespace game
