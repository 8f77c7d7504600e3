// Sends somebody in a store on to where a route mode leads.
#include "game/store/people/HumanManager.h"

#include "game/data/Data.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/map/GameMap.h"

namespace game {
namespace {

void LogMove(const Text& name, const Location& to) {
    Trace(u"[", name, u"] Move to ", to.Xi, u" : ", to.Yi);
}

/// It takes the building as its target and sets off for a point there.
bool HeadFor(Human& human, Building& building, const Point& point, const Text& name) {
    human.SetTarget(&building);
    human.task_->AddRoute(point, true);
    LogMove(name, {building.xi_, building.yi_});
    return true;
}

bool HeadForChip(Human& human, const MapChip& chip, const Point& offset, const Text& name) {
    human.SetTarget(nullptr);
    human.task_->AddRoute(chip.GetCenter() + offset, true);
    LogMove(name, chip.GetLocation());
    return true;
}

int RegisterLoad(const Building* cashRegister) {
    return cashRegister->GetTotalCustomerInChip() + cashRegister->GetMovingCustomersNum();
}

bool IsFreeRegisterSpot(const MapChip& chip) {
    const Building* building = chip.GetBuilding();
    return building && building->inChargeClerkId_ == -1 && chip.Xi() == building->Lxi_ &&
           chip.Yi() == building->Tyi_;
}

}  // namespace

bool HumanManager::SetMoveRoute(Customer& customer, int route_mode) {
    if (!customer.IsInStore()) return false;
    switch (route_mode) {
        case ROUTE_MODE_HASHIGO:
            return RouteToNextStop(customer);
        case ROUTE_MODE_RETURN:
            return RouteToExit(customer);
        case ROUTE_MODE_PAYMENT:
            return RouteToPayment(customer);
        case ROUTE_MODE_TOILET:
            return RouteToToilet(customer);
        default:
            return true;
    }
}

bool HumanManager::SetMoveRoute(Clerk& clerk, int route_mode) {
    if (!clerk.IsInStore()) return false;
    const GameMap& map = clerk.map_();
    switch (route_mode) {
        case ROUTE_MODE_RETURN:
            return RouteToExit(clerk);
        case ROUTE_MODE_RANDOM_FLOOR:
            return RouteToStroll(clerk);
        case ROUTE_MODE_CLEANING:
        case ROUTE_MODE_PRESENT:
            return RouteToLitter(clerk, route_mode == ROUTE_MODE_PRESENT);
        case ROUTE_MODE_STOCK_1:
            return RouteToChore(clerk, route_mode, u"STOCK_EMPTY");
        case ROUTE_MODE_STOCK_2:
            return RouteToChore(clerk, route_mode, u"STOCK");
        case ROUTE_MODE_HATAKI:
            return RouteToChore(clerk, route_mode, u"HATAKI");
        case ROUTE_MODE_CHECK:
            return RouteToChore(clerk, route_mode, u"CHECK");
        case ROUTE_MODE_ORGANIZE:
            return RouteToChore(clerk, route_mode, u"ORGANIZE");
        case ROUTE_MODE_SHELF_SEE:
            return RouteToChore(clerk, route_mode, u"SHELF_SEE");
        case ROUTE_MODE_REGISTER:
            return RouteToRegister(clerk);
        case ROUTE_MODE_QUEUEING_REGISTER: {
            Building* post = BestBuilding(route_mode, clerk);
            if (!post) return false;
            post->inChargeClerkId_ = clerk.cl_data_id;
            clerk.SetTarget(post);
            LogMove(u"QUEUEING REGISTER", {post->xi_, post->yi_});
            return true;
        }
        case ROUTE_MODE_BREAK_IN: {
            Building* room = BestBuilding(route_mode, clerk);
            return room && HeadFor(clerk, *room, room->Mapchip()->GetCenter(), u"BREAK IN");
        }
        case ROUTE_MODE_BREAK_OUT: {
            Building* room = map.GetBuildingFromLocation(clerk.breakXi_, clerk.breakYi_);
            return room && HeadFor(clerk, *room, room->Mapchip()->GetCenter(), u"BREAK OUT");
        }
        case ROUTE_MODE_RANDOM_CLERK_FLOOR:
            return !map.clerkfloorList_.empty() &&
                   HeadForChip(clerk, *IListExtension::Random(map.clerkfloorList_), {}, u"RANDOM");
        default:
            return true;
    }
}

Building* HumanManager::BestBuilding(int route_mode, auto& person) {
    const BuildingList best = GetGoingBuildingNew(route_mode, person, 1);
    return best.empty() ? nullptr : best.front();
}

bool HumanManager::RouteToExit(Human& human) {
    const GameMap& map = human.map_();
    const BuildingList nearest = GetChipDistantOrder(human.isRival() ? map.rival_entrances_ : map.entrances_,
                                                     human, RouteType::IndoorOnly, 1);
    if (nearest.empty()) return false;
    Building* entrance = nearest.front();
    human.SetTarget(entrance);
    human.flag_move_.Set(Human::FLAG_MOVE_TO_ENTRANCE);
    human.task_->AddRoute(entrance->GetCenter(), true);
    human.task_->Queue(
        human.isRival() ? HumanTask::ID_RIVAL_MOVE_ENTRANCE_OUT : HumanTask::ID_MOVE_ENTRANCE_OUT,
        {entrance->xi_, entrance->yi_});
    return true;
}

// --- A customer's ways -----------------------------------------------------------------------------------

bool HumanManager::RouteToNextStop(Customer& customer) {
    // In the rival's store any stop will do.
    const BuildingList stops =
        GetGoingBuildingNew(ROUTE_MODE_HASHIGO, customer, customer.isRival() ? kAll : 1);
    if (stops.empty()) return false;
    Building* stop = IListExtension::Random(stops);
    customer.SetTarget(stop);
    customer.task_->AddBuildingLinePri(stop->xi_, stop->yi_);
    return true;
}

bool HumanManager::RouteToPayment(Customer& customer) {
    BuildingList registers = GetGoingBuildingNew(ROUTE_MODE_PAYMENT, customer);
    if (registers.empty()) return false;
    const int least = RegisterLoad(std::ranges::min(registers, {}, RegisterLoad));
    std::erase_if(registers, [&](const Building* busy) { return RegisterLoad(busy) > least; });
    Building* cashRegister = IListExtension::Random(registers);
    customer.SetTarget(cashRegister);
    customer.task_->AddBuildingLinePri(cashRegister->xi_, cashRegister->yi_);
    Trace(u"Human id :", customer.id_, u" REGISTER BUILDING ", *cashRegister);
    return true;
}

bool HumanManager::RouteToToilet(Customer& customer) {
    Building* toilet = BestBuilding(ROUTE_MODE_TOILET, customer);
    if (!toilet) return false;
    customer.SetTarget(toilet);
    customer.mpoint_index = 0;
    customer.flag_move_.Set(Human::FLAG_MOVE_TO_TOILET);
    customer.task_->AddBuildingUseTerminal(toilet->xi_, toilet->yi_);
    customer.task_->AddRoute(toilet->Mapchip()->GetCenter(), true);
    customer.task_->AddMoveToiletIn(toilet->xi_, toilet->yi_);
    return true;
}

// --- A clerk's ways --------------------------------------------------------------------------------------

bool HumanManager::RouteToStroll(Clerk& clerk) {
    constexpr int kTypeByLocation[] = {ChipModel::TYPE_FLOOR, ChipModel::TYPE_REGISTER, ChipModel::TYPE_SHELF,
                                       ChipModel::TYPE_FACILITY};
    const int type = port::At(kTypeByLocation, Util::RandomChoice(Define::CLERK_RANDOM_MOVE_PERCENT));
    std::vector<MapChip*> chips;
    for (MapChip* chip : clerk.map_().floorList_) {
        if (chip->Type() == type && (type != ChipModel::TYPE_REGISTER || IsFreeRegisterSpot(*chip)))
            chips.push_back(chip);
    }
    if (chips.empty()) return true;
    const MapChip* chip = GetTargetRandomLocation(std::move(chips), clerk);
    if (!chip) return false;
    clerk.task_->AddRoute(chip->GetCenter() + OFFSET_CLERKPOS[Offset::MOVE], true);
    if (Util::Hits(20)) clerk.SetFukidashi2(FukidashiData::WELCOME, 60);
    if (Config::PRINT)
        Trace(u"[RANDOM] Move to ", chip->Xi(), u" : ", chip->Yi(), u" MCost ",
              clerk.GetRouteDistance(clerk.GetRoute(*chip)), u" ", clerk.GetLocation().Xi, u",",
              clerk.GetLocation().Yi);
    return true;
}

bool HumanManager::RouteToLitter(Clerk& clerk, bool present) {
    using Kind = GarbageManager::GARBAGE_FIND_TYPE;
    const MapChip* chip =
        GetTargetRandomLocation(clerk.map_().GetGarbagChip(present ? Kind::PRESENT : Kind::GARBAGE), clerk);
    return chip && HeadForChip(clerk, *chip, OFFSET_CLERKPOS[Offset::CLEAN],
                               present ? Text(u"PRESENT") : u"CLEANING");
}

bool HumanManager::RouteToChore(Clerk& clerk, int route_mode, const Text& name) {
    Building* shelf = BestBuilding(route_mode, clerk);
    if (!shelf) return false;
    shelf->inChargeClerkId_ = clerk.cl_data_id;
    clerk.inChargedBuildingUid_ = shelf->uId_;
    const Point spot = shelf->IsRegister() ? clerk.Map->GetCellCenter(shelf->Lxi_, shelf->Tyi_)
                                           : shelf->GetCenter() +
                                                 port::At(OFFSET_CLERKPOS, std::max(shelf->GetRotation(), 0));
    return HeadFor(clerk, *shelf, spot, name);
}

bool HumanManager::RouteToRegister(Clerk& clerk) {
    const BuildingList registers = GetGoingBuildingNew(ROUTE_MODE_REGISTER, clerk);
    if (registers.empty()) {
        clerk.SetFukidashi2(FukidashiData::CANT_GET_IN_REGI);
        return false;
    }
    for (const int holder : {clerk.cl_data_id, -1}) {
        const auto post = std::ranges::find(registers, holder, &Building::inChargeClerkId_);
        if (post == registers.end()) continue;
        (*post)->inChargeClerkId_ = clerk.cl_data_id;
        return HeadFor(clerk, **post, Clerk::RegisterSpot(**post), u"REGISTER");
    }
    return false;
}

}  // namespace game
