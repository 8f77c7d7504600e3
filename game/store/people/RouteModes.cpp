// Sends somebody in a store on to where a route mode leads.
#include "game/data/Data.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"

namespace game {
namespace {

void LogMove(const Text& name, const Location& to) {
    Trace(u"[", name, u"] Move to ", to.Xi, u" : ", to.Yi);
}

/// It takes the building as its target and sets off for a point there.
bool HeadFor(Clerk& clerk, Building& building, const Point& point, const Text& name) {
    // The clerk's target is the building, but the route may end at another point, such as the spot
    // behind a register.
    clerk.SetTarget(&building);
    clerk.task_->AddRoute(point, true);
    LogMove(name, {building.xi_, building.yi_});
    return true;
}

bool HeadForChip(Clerk& clerk, const MapChip& chip, const Point& offset, const Text& name) {
    // The goal is a bare cell, so a building left over from an earlier errand must not stay the
    // target.
    clerk.SetTarget(nullptr);
    clerk.task_->AddRoute(chip.GetCenter() + offset, true);
    LogMove(name, chip.GetLocation());
    return true;
}

// Counts those already at the register and those still on their way, so that customers who set off
// one after another spread out.
int RegisterLoad(const Building* cashRegister) {
    return cashRegister->GetTotalCustomerInChip() + cashRegister->GetMovingCustomersNum();
}

// Free means that no clerk is in charge (-1). Only the cell at (Lxi_, Tyi_) counts, so a register
// of several cells is offered once and not once for each cell.
bool IsFreeRegisterSpot(const MapChip& chip) {
    const Building* building = chip.GetBuilding();
    return building && building->inChargeClerkId_ == -1 && chip.Xi() == building->Lxi_ &&
           chip.Yi() == building->Tyi_;
}

// Takes the first of a list, so the order the list was made in decides; null when it is empty.
Building* FrontOf(const Human::BuildingList& buildings) {
    return buildings.empty() ? nullptr : buildings.front();
}

}  // namespace

bool Human::RouteToExit() {
    const GameMap& map = map_();
    Building* entrance = FrontOf(
        GetChipDistantOrder(isRival() ? map.rival_entrances_ : map.entrances_, RouteType::IndoorOnly, 1));
    // Nothing has been changed yet at this point. WalkOut answers this false by queueing another
    // try.
    if (!entrance) return false;
    SetTarget(entrance);
    flag_move_.Set(FLAG_MOVE_TO_ENTRANCE);
    RouteTo(entrance->GetCenter());
    // Queued after the route, so that stepping through the door follows the walk. A rival's people
    // get a number of their own.
    task_->Queue(isRival() ? HumanTask::ID_RIVAL_MOVE_ENTRANCE_OUT : HumanTask::ID_MOVE_ENTRANCE_OUT,
                 {entrance->xi_, entrance->yi_});
    return true;
}

// --- A customer's ways -----------------------------------------------------------------------------------

bool Customer::SetMoveRoute(int route_mode) {
    // False stands both for somebody who is not in the store and for a mode that finds no goal.
    if (!IsInStore()) return false;
    switch (route_mode) {
        case ROUTE_MODE_HASHIGO:
            return RouteToNextStop();
        case ROUTE_MODE_RETURN:
            return RouteToExit();
        case ROUTE_MODE_PAYMENT:
            return RouteToPayment();
        case ROUTE_MODE_TOILET:
            return RouteToToilet();
        default:
            // A mode that a customer does not know counts as a success, with nothing queued.
            return true;
    }
}

bool Customer::RouteToNextStop() {
    // In the rival's store any stop will do.
    const BuildingList stops = GetGoingBuildingNew(ROUTE_MODE_HASHIGO, isRival() ? kAll : 1);
    if (stops.empty()) return false;
    // In the player's store the list is limited to one stop, so chance plays a part only in the
    // rival's.
    Building* stop = IListExtension::Random(stops);
    SetTarget(stop);
    task_->AddBuildingLinePri(stop->xi_, stop->yi_);
    return true;
}

bool Customer::RouteToPayment() {
    BuildingList registers = GetGoingBuildingNew(ROUTE_MODE_PAYMENT);
    // Must stay ahead of the search for the minimum, which is undefined for an empty list.
    if (registers.empty()) return false;
    const int least = RegisterLoad(std::ranges::min(registers, {}, RegisterLoad));
    // Leaves only the registers with the least load, and chance decides between equals: with loads
    // 2, 1 and 1 the first is dropped and one of the other two is drawn.
    std::erase_if(registers, [&](const Building* busy) { return RegisterLoad(busy) > least; });
    Building* cashRegister = IListExtension::Random(registers);
    SetTarget(cashRegister);
    task_->AddBuildingLinePri(cashRegister->xi_, cashRegister->yi_);
    Trace(u"Human id :", id_, u" REGISTER BUILDING ", *cashRegister);
    return true;
}

bool Customer::RouteToToilet() {
    Building* toilet = FrontOf(GetGoingBuildingNew(ROUTE_MODE_TOILET, 1));
    if (!toilet) return false;
    SetTarget(toilet);
    // The toilet tasks begin at step 0, whatever step an earlier handler left behind.
    mpoint_index = 0;
    // With this flag Task_Move opens the door as the customer comes near.
    flag_move_.Set(FLAG_MOVE_TO_TOILET);
    // The order of the next three calls is the order of the visit: the terminal, the way to the
    // main cell, then going in.
    task_->AddBuildingUseTerminal(toilet->xi_, toilet->yi_);
    RouteTo(toilet->Mapchip()->GetCenter());
    task_->AddMoveToiletIn(toilet->xi_, toilet->yi_);
    return true;
}

// --- A clerk's ways --------------------------------------------------------------------------------------

bool Clerk::SetMoveRoute(int route_mode) {
    if (!IsInStore()) return false;
    const GameMap& map = map_();
    switch (route_mode) {
        case ROUTE_MODE_RETURN:
            return RouteToExit();
        case ROUTE_MODE_RANDOM_FLOOR:
            return RouteToStroll();
        case ROUTE_MODE_CLEANING:
        // Both look for something lying on the floor and differ only in the kind of find.
        case ROUTE_MODE_PRESENT:
            return RouteToLitter(route_mode == ROUTE_MODE_PRESENT);
        case ROUTE_MODE_STOCK_1:
            return RouteToChore(route_mode, u"STOCK_EMPTY");
        case ROUTE_MODE_STOCK_2:
            return RouteToChore(route_mode, u"STOCK");
        case ROUTE_MODE_HATAKI:
            return RouteToChore(route_mode, u"HATAKI");
        case ROUTE_MODE_CHECK:
            return RouteToChore(route_mode, u"CHECK");
        case ROUTE_MODE_ORGANIZE:
            return RouteToChore(route_mode, u"ORGANIZE");
        case ROUTE_MODE_SHELF_SEE:
            return RouteToChore(route_mode, u"SHELF_SEE");
        case ROUTE_MODE_REGISTER:
            return RouteToRegister();
        case ROUTE_MODE_QUEUEING_REGISTER: {
            Building* post = FrontOf(GetGoingBuildingNew(route_mode, 1));
            if (!post) return false;
            // Takes the register for this clerk, so that others no longer see it as free. No route
            // is set here; the clerk only gets the target.
            post->inChargeClerkId_ = cl_data_id;
            SetTarget(post);
            LogMove(u"QUEUEING REGISTER", {post->xi_, post->yi_});
            return true;
        }
        case ROUTE_MODE_BREAK_IN: {
            Building* room = FrontOf(GetGoingBuildingNew(route_mode, 1));
            return room && HeadFor(*this, *room, room->Mapchip()->GetCenter(), u"BREAK IN");
        }
        case ROUTE_MODE_BREAK_OUT: {
            // Looks up the room by the remembered cell. If no building is there any more, the
            // result is false and nothing is queued.
            Building* room = map.GetBuildingFromLocation(breakXi_, breakYi_);
            return room && HeadFor(*this, *room, room->Mapchip()->GetCenter(), u"BREAK OUT");
        }
        case ROUTE_MODE_RANDOM_CLERK_FLOOR:
            // The test for an empty list has to come first, as the draw needs at least one cell.
            return !map.clerkfloorList_.empty() &&
                   HeadForChip(*this, *IListExtension::Random(map.clerkfloorList_), {}, u"RANDOM");
        default:
            return true;
    }
}

bool Clerk::RouteToStroll() {
    // The order has to match that of Define::CLERK_RANDOM_MOVE_PERCENT: the index drawn from those
    // weights picks the type here.
    constexpr int kTypeByLocation[] = {ChipModel::TYPE_FLOOR, ChipModel::TYPE_REGISTER, ChipModel::TYPE_SHELF,
                                       ChipModel::TYPE_FACILITY};
    const int type = port::At(kTypeByLocation, Util::RandomChoice(Define::CLERK_RANDOM_MOVE_PERCENT));
    std::vector<MapChip*> chips;
    for (MapChip* chip : map_().floorList_) {
        // Of the registers only free ones are offered, while cells of the other types are all
        // taken.
        if (chip->Type() == type && (type != ChipModel::TYPE_REGISTER || IsFreeRegisterSpot(*chip)))
            chips.push_back(chip);
    }
    // No cell of the drawn type still counts as a success, and the clerk stays where it is. Only a
    // failed choice among existing cells gives false.
    if (chips.empty()) return true;
    const MapChip* chip = GetTargetRandomLocation(std::move(chips));
    if (!chip) return false;
    RouteTo(chip->GetCenter() + OFFSET_CLERKPOS[Offset::MOVE]);
    if (Util::Hits(20)) SetFukidashi2(FukidashiData::WELCOME, 60);
    // The route is worked out once more just for this line, so the test spares that work when
    // nothing is printed.
    if (Config::PRINT)
        Trace(u"[RANDOM] Move to ", chip->Xi(), u" : ", chip->Yi(), u" MCost ",
              GetRouteDistance(GetRoute(*chip)), u" ", GetLocation().Xi, u",", GetLocation().Yi);
    return true;
}

bool Clerk::RouteToLitter(bool present) {
    using Kind = GarbageManager::GARBAGE_FIND_TYPE;
    const MapChip* chip =
        GetTargetRandomLocation(map_().GetGarbagChip(present ? Kind::PRESENT : Kind::GARBAGE));
    // A null chip, when nothing suitable was found, ends here as false and leaves the clerk's
    // target untouched.
    return chip && HeadForChip(*this, *chip, OFFSET_CLERKPOS[Offset::CLEAN],
                               present ? Text(u"PRESENT") : u"CLEANING");
}

bool Clerk::RouteToChore(int route_mode, const Text& name) {
    Building* shelf = FrontOf(GetGoingBuildingNew(route_mode, 1));
    if (!shelf) return false;
    // Shelf and clerk each note the other. Both sides are set before the clerk sets off, so the
    // shelf is taken while it is still on the way.
    shelf->inChargeClerkId_ = cl_data_id;
    inChargedBuildingUid_ = shelf->uId_;
    // At a register the clerk goes to the cell at (Lxi_, Tyi_). Elsewhere it stands off the centre
    // by the offset for the shelf's rotation, where a negative rotation uses entry 0.
    const Point spot = shelf->IsRegister() ? Map->GetCellCenter(shelf->Lxi_, shelf->Tyi_)
                                           : shelf->GetCenter() +
                                                 port::At(OFFSET_CLERKPOS, std::max(shelf->GetRotation(), 0));
    return HeadFor(*this, *shelf, spot, name);
}

bool Clerk::RouteToRegister() {
    const BuildingList registers = GetGoingBuildingNew(ROUTE_MODE_REGISTER);
    if (registers.empty()) {
        SetFukidashi2(FukidashiData::CANT_GET_IN_REGI);
        return false;
    }
    // The first pass looks for a register this clerk already holds, the second for a free one. For
    // clerk 7 and holders 3, -1 and 7 the last is chosen although a free one stands before it; in
    // the other order the clerk would come to hold two.
    for (const int holder : {cl_data_id, -1}) {
        const auto post = std::ranges::find(registers, holder, &Building::inChargeClerkId_);
        if (post == registers.end()) continue;
        (*post)->inChargeClerkId_ = cl_data_id;
        return HeadFor(*this, **post, RegisterSpot(**post), u"REGISTER");
    }
    // There are registers, but others hold them all. Unlike with an empty list, the clerk says
    // nothing.
    return false;
}

}  // namespace game
