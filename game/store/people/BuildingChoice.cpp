// Which buildings somebody may go to, and which of them it prefers.
#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"

namespace game {
namespace {

using Candidates = Human::BuildingList;

/// What a walk that is to stay indoors has to keep to.
struct WalkRules {
    bool rotation = false;                       // through the back of no building
    bool exemptCounterEnd = false;               // from that
    bool skipLastCell = false;                   // which may lie outdoors
    bool sideDoors = false, frontDoors = false;  // may be passed
    bool ownSide = false;                        // in its own store
    bool aroundBuildings = false;                // from no cell of a building to another of the same
};
// The goal cell is exempt from the indoor test but not from the rotation test, so a building can't
// be the goal of a walk that enters it from behind.
constexpr WalkRules kToBuilding{.rotation = true, .skipLastCell = true, .sideDoors = true};
constexpr WalkRules kToCell{.rotation = true, .exemptCounterEnd = true};
// Setting ownSide has a second effect: MayWalk then checks each cell with MayStand and MayStep
// whatever the route type. With rotation unset, walks through the backs of buildings pass.
constexpr WalkRules kToCharming{.sideDoors = true, .frontDoors = true, .ownSide = true};
constexpr WalkRules kToChip{.rotation = true, .exemptCounterEnd = true, .aroundBuildings = true};

// A building's rotation is the direction it faces. Stepping out against it, or stepping in along
// it, crosses the back. A step in direction 0 is therefore refused when the building left has
// rotation 2 or the one entered has rotation 0.
bool MayStep(const MapChip& from, const MapChip& to, const WalkRules& rules) {
    // An exempt counter end counts as no building at all, which switches off the aroundBuildings
    // test for that cell as well as the rotation test.
    const auto building = [&](const MapChip& chip) {
        return rules.exemptCounterEnd && chip.ModelId() == ChipModel::ID_COUNTER_OPEN_END
                   ? nullptr
                   : chip.GetBuilding();
    };
    const Building *left = building(from), *entered = building(to);
    if (rules.aroundBuildings && left && left == entered) return false;
    const int dir = AppData::GetDirectionFromLocation(from.Xi(), from.Yi(), to.Xi(), to.Yi());
    return !rules.rotation || !((left && left->GetRotation() == (dir + 2) % Dir::END) ||
                                (entered && entered->GetRotation() == dir));
}

// The tests for the side and for the roof come first, so neither a door nor the exemption of the
// last cell overrides them. Only then does one of the exceptions, or a match with the wanted
// indoor state, let the cell pass.
bool MayStand(const Human& human, const MapChip& chip, bool isLast, const WalkRules& rules, bool indoors) {
    const int type = chip.Type();
    if (rules.ownSide && chip.isRival() != human.isRival()) return false;
    if (type == ChipModel::TYPE_ROOF && !human.IsBehindDoor()) return false;
    return (isLast && rules.skipLastCell) || (type == ChipModel::TYPE_ENTRANCE_SIDE && rules.sideDoors) ||
           (type == ChipModel::TYPE_ENTRANCE_FRONT && rules.frontDoors) ||
           chip.Check(ChipModel::FLAG_INDOOR) == indoors;
}

/// Whether its walk to a goal, a building or a rectangle of cells, keeps to the rules. No walk at all does.
template <class Goal>
bool MayWalk(const Human& human, const Goal& goal, const WalkRules& rules, RouteType type) {
    // Answers before the route search is run, so this type costs nothing and applies none of the
    // rules.
    if (type == RouteType::Both) return true;
    const GameMap& map = human.map_();
    const bool indoors = type == RouteType::IndoorOnly;
    const Location from = human.GetLocation();
    const MapChip* next = nullptr;
    // The chain is followed through From, from the goal back to the start. The first node seen is
    // thus the last cell of the walk, and a null next marks it. A null route skips the loop and
    // passes, so callers that choose among buildings narrow them with GetReachable first.
    for (const RouteNode* node = map.Route->Update(&human, from.Xi, from.Yi, goal, -1); node;
         node = node->From) {
        const MapChip& chip = *map.Mapchip(node->Xi, node->Yi);
        // Outside the indoor and own-side cases the rules are not consulted: a single indoor cell
        // refuses the walk, the goal cell included.
        if (!indoors && !rules.ownSide) {
            if (chip.Check(ChipModel::FLAG_INDOOR)) return false;
        } else if (!MayStand(human, chip, !next, rules, indoors) || (next && !MayStep(chip, *next, rules))) {
            return false;
        }
        // In the next round this is the cell being stepped onto, because the chain runs backwards.
        // That is why MayStep gets chip as its from and next as its to.
        next = &chip;
    }
    return true;
}

template <class Test>
Candidates OfType(const GameMap& map, int type, Test test) {
    Candidates found;
    for (Building* building : map.GetTypeMapChips(type)) {
        if (test(*building)) found.push_back(building);
    }
    return found;
}

/// The first `wanted` that pass.
template <class Test>
Candidates FirstOf(Candidates list, int wanted, Test passes) {
    // The count is captured by reference, so copies of the predicate made inside the algorithm
    // share it. Once it reaches wanted, passes is not called again, which saves route searches.
    // With wanted 2 and results pass, fail, pass, the first and third stay and whatever follows is
    // dropped untested.
    int found = 0;
    std::erase_if(list, [&](const Building* building) {
        if (found == wanted || !passes(*building)) return true;
        found++;
        return false;
    });
    return list;
}

// Each wanted product on the shelf adds 100 to the base charm, so a base of 40 with two wanted
// products gives 240. A product that fills two slots counts twice.
int CharmScore(const Building& shelf, const CustomerData& customer) {
    const auto isWanted = [&](int product) {
        // An empty slot holds -1 and must be ruled out first, or it would match a customer whose
        // regularProductId1_ is -1 too.
        return product != -1 && (customer.regular_info_ != 0 ? Contains(customer.likeProductId_, product)
                                                             : product == customer.regularProductId1_);
    };
    return shelf.GetCharmCustomerBase(customer.id_, -1) +
           100 * static_cast<int>(std::ranges::count_if(shelf.sellProductId, isWanted));
}

bool IsOnItsSide(const Building& building, const Human& human) {
    return building.GetMapChip()->isRival() == human.isRival();
}

/// Nobody comes to a register of the rival's that has no clerk.
bool IsOpenRegister(const Building& building, const Human& human) {
    if (!building.IsCashRegister() || !IsOnItsSide(building, human)) return false;
    // A rival's register is judged by whether a clerk is in charge of it, the player's own by
    // IsClosedNow.
    return human.isRival() ? building.inChargeClerkId_ != -1 : !building.IsClosedNow();
}

// usedChipIds_ holds model ids, not building ids, so having used one facility rules out every
// other building of the same model. One who already has a basket skips the facilities that hand
// them out.
bool IsFacilityFor(const Building& building, const Customer& customer) {
    const ChipModel& model = *building.Model();
    return model.type_ == ChipModel::TYPE_FACILITY && model.proc_id_ != ChipModel::CHIP_USESPACE_NONE &&
           model.proc_id_ != ChipModel::CHIP_USESPACE_EAT &&
           !(customer.hasBasket() && model.useType_ == ChipModel::USETYPE_TAKE_BASKET) &&
           !Contains(customer.usedChipIds_, model.id_) && IsOnItsSide(building, customer) &&
           building.Check(ChipModel::FLAG_INDOOR);
}

bool IsShelfFor(const Building& building, const Customer& customer) {
    if (!building.IsShelf() || !building.Check(ChipModel::FLAG_INDOOR) || !IsOnItsSide(building, customer) ||
        building.IsNowProductSetting() || building.isNoProductSetShelf())
        return false;
    // The first stop, and any stop of a rival's customer, is accepted without looking at stock or
    // at what was bought before. The tests below hold only for later stops in the player's store.
    if (customer.usedChipNum_ == 0 || customer.isRival()) return true;
    const auto& basket = customer.inChip_buyList;
    // The basket is searched by the building's uId_, so a shelf that already has an entry there is
    // not visited again.
    return std::ranges::find(basket, building.uId_, &Customer::BuyProductInfo::buildingUId) == basket.end() &&
           !building.isOutOfStockShelf() && !building.IsDuplicateSellProduct(customer);
}

/// Where a clerk may go in a mode.
Candidates WorkPlaces(int route_mode, const Clerk& clerk) {
    const GameMap& map = clerk.map_();
    switch (route_mode) {
        case Clerk::ROUTE_MODE_STOCK_1:
        case Clerk::ROUTE_MODE_STOCK_2:
            return map.GetStockableBuilding(route_mode == Clerk::ROUTE_MODE_STOCK_1);
        case Clerk::ROUTE_MODE_REGISTER:
            return OfType(map, ChipModel::TYPE_REGISTER,
                          [&](const Building& b) { return IsOpenRegister(b, clerk); });
        case Clerk::ROUTE_MODE_QUEUEING_REGISTER:
            return MapManager::GetInstance().GetQueueingCashRegister(clerk.mapId_);
        case Clerk::ROUTE_MODE_BREAK_IN:
            return OfType(map, ChipModel::TYPE_BREAK_ROOM, [&](const Building& b) {
                const BreakRoom* room = map.GetBreakRoom(b.xi_, b.yi_);
                // A clerk who already has a panel in the room may go there even when it is full;
                // testing for free space alone would shut it out of its own place.
                return room && (room->isBreakRoomAvailable() || room->IsClerkInPanel(clerk.cl_data_id));
            });
        case Clerk::ROUTE_MODE_HATAKI:
        case Clerk::ROUTE_MODE_CHECK:
        case Clerk::ROUTE_MODE_ORGANIZE:
        case Clerk::ROUTE_MODE_SHELF_SEE:
            // The four chores share one list: shelves of the player's that no clerk has taken
            // charge of and that are not being set up.
            return OfType(map, ChipModel::TYPE_SHELF, [](const Building& b) {
                return !b.IsRival() && b.inChargeClerkId_ == -1 && !b.IsNowProductSetting();
            });
        default:
            return {};
    }
}

}  // namespace

// --- Anybody's -------------------------------------------------------------------------------------------

Candidates Human::GetReachable(const BuildingList& buildings) const {
    BuildingList reachable;
    for (const auto& way : GetPassableBuildings(buildings, kAll))
        reachable.push_back(static_cast<Building*>(way.Building));
    return reachable;
}

// The order that GetReachable gives is kept, since FirstOf only removes entries. Reachability is
// settled first because MayWalk accepts a goal without a route.
Candidates Human::GetChipDistantOrder(const BuildingList& candidates, RouteType type, int wanted) const {
    return FirstOf(GetReachable(candidates), wanted,
                   [&](const Building& b) { return MayWalk(*this, b, kToBuilding, type); });
}

// --- A customer's ----------------------------------------------------------------------------------------

Candidates Customer::GetGoingBuildingNew(int route_mode, int wanted) const {
    const GameMap& map = map_();
    const auto nearest = [&](const BuildingList& list) {
        return GetChipDistantOrder(list, RouteType::IndoorOnly, wanted);
    };
    switch (route_mode) {
        case ROUTE_MODE_HASHIGO:
            return ChooseNextStop(wanted);
        case ROUTE_MODE_PAYMENT:
            return nearest(OfType(map, ChipModel::TYPE_REGISTER,
                                  [&](const Building& b) { return IsOpenRegister(b, *this); }));
        case ROUTE_MODE_TOILET:
            return nearest(map.GetAvailableToilet());
        default:
            return {};
    }
}

// Picks a facility or a shelf. The first stop goes by charm unless a facility is drawn; later
// stops draw their basis anew each time. Both lists are filtered for this customer before the
// draw.
Candidates Customer::ChooseNextStop(int wanted) const {
    const GameMap& map = map_();
    const BuildingList shelves =
        OfType(map, ChipModel::TYPE_SHELF, [&](const Building& b) { return IsShelfFor(b, *this); });
    const BuildingList facilities =
        OfType(map, ChipModel::TYPE_FACILITY, [&](const Building& b) { return IsFacilityFor(b, *this); });
    // Shuffling comes before the cut to wanted, so each reachable entry has its chance, and routes
    // are checked only until enough have passed.
    const auto byChance = [&](const BuildingList& list) {
        BuildingList shuffled = GetReachable(list);
        MyExtensions::Shuffle(shuffled);
        return FirstOf(std::move(shuffled), wanted, [&](const Building& b) {
            return MayWalk(*this, b, kToBuilding, RouteType::IndoorOnly);
        });
    };

    const bool isFirst = usedChipNum_ == 0;
    if (!isFirst)
        Trace(u"[", Checked(c_data_).name_, u"] HASHIGO ", usedChipNum_, u" time(s) : target_l ",
              shelves.size(), u", facility_l ", facilities.size());
    // Once a facility is drawn the choice is final: if no walk to one keeps to the rules, the
    // result is empty and the shelves are not tried.
    if (Util::Hits(isFirst ? 29 : 9) && !facilities.empty()) return byChance(facilities);
    const auto basis = isFirst
                           ? NextShelfBasis::Charm
                           : static_cast<NextShelfBasis>(Util::RandomChoice(Define::NEXT_SHELF_BASIS_RATES));
    // RandomChoice yields an index that is cast to the enum, so the rates must stand in the order
    // of NextShelfBasis. A basis other than Charm or Near ends in a random shelf.
    if (basis == NextShelfBasis::Charm) return GetChipCharmOrder(shelves, RouteType::IndoorOnly, wanted);
    if (basis == NextShelfBasis::Near) return GetChipDistantOrder(shelves, RouteType::IndoorOnly, wanted);
    return byChance(shelves);
}

Candidates Customer::GetChipCharmOrder(const BuildingList& candidates, RouteType type, int wanted) const {
    std::vector<std::pair<int, Building*>> byCharm;
    for (Building* shelf : GetReachable(candidates))
        byCharm.emplace_back(CharmScore(*shelf, Checked(c_data_)), shelf);
    if (!byCharm.empty()) Trace(u"[CHARM_ORDER] Moveable chips num ", byCharm.size());
    // Highest charm first. The sort is stable, so equal shelves keep the order of GetReachable:
    // scores 40, 240, 240 become the two 240s in their former order, then 40.
    std::ranges::stable_sort(byCharm, std::greater(), &std::pair<int, Building*>::first);

    BuildingList shelves;
    for (const auto& [charm, shelf] : byCharm) {
        // The routes are searched in order of charm and the loop stops as soon as enough shelves
        // are found, so the dearer route test is spared for the rest.
        if (std::ssize(shelves) == wanted) break;
        if (!MayWalk(*this, *shelf, kToCharming, type)) continue;
        if (shelves.empty() && !isRival()) Trace(*shelf->Mapchip(), u" 目的棚の魅力：", charm);
        shelves.push_back(shelf);
    }
    return shelves;
}

// --- A clerk's -------------------------------------------------------------------------------------------

Candidates Clerk::GetGoingBuildingNew(int route_mode, int wanted) const {
    // A mode that WorkPlaces doesn't list yields an empty list, which goes through the filters
    // unchanged and means that there is nowhere to go.
    return GetTargetLocationDistantOrder(WorkPlaces(route_mode, *this), RouteType::IndoorOnly, wanted);
}

Candidates Clerk::GetTargetLocationDistantOrder(const BuildingList& candidates, RouteType type,
                                                int wanted) const {
    return FirstOf(GetReachable(candidates), wanted, [&](const Building& b) {
        // The goal here is one cell and not the whole building. Indoors, a register is approached
        // at Lxi_, Tyi_, other buildings at xi_, yi_. As kToCell doesn't exempt the last cell,
        // that cell has to be indoors as well.
        const bool behindCounter = b.IsRegister() && type == RouteType::IndoorOnly;
        const bool passes = MayWalk(
            *this, behindCounter ? Rect(b.Lxi_, b.Tyi_, 1, 1) : Rect(b.xi_, b.yi_, 1, 1), kToCell, type);
        if (!passes) Trace(u"[GetTargetLocationDistantOrder] Unable to pass !");
        return passes;
    });
}

MapChip* Clerk::GetTargetRandomLocation(std::vector<MapChip*> mapChip_l) const {
    // The list was taken by value, so shuffling leaves the caller's order alone. The search then
    // stops at the first cell whose walk passes, which makes the choice random without testing
    // them all.
    MyExtensions::Shuffle(mapChip_l);
    const auto found = std::ranges::find_if(mapChip_l, [&](const MapChip* chip) {
        return MayWalk(*this, Rect(chip->Xi(), chip->Yi(), 1, 1), kToChip, RouteType::IndoorOnly);
    });
    return found == mapChip_l.end() ? nullptr : *found;
}

}  // namespace game
