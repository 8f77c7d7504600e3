// A checkout is a run of counters, registers and their equipment.

#include "game/state/Helpers.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

// Keeps the checkouts of a store consistent and says which registers are free, staffed or closed.
// A run is followed along the axis that a piece's rotation gives, by looking one cell ahead for
// another register. The Ch_ methods turn this into middle and end tests, and FittingPiece turns
// those into the model and frame that should stand there. UpdateRegisterCorner rebuilds the pieces
// that don't fit and then calls SetNearbyRegiEquipList, since the lists there hold plain pointers
// to buildings that may just have been replaced. Call it after a change to the registers on the
// lot.
bool IsRegisterAt(const GameMap& map, int xi, int yi) {
    const MapChip* chip = map.GetMapChipFromLocation(xi, yi);
    return chip && chip->Type() == ChipModel::TYPE_REGISTER;
}

/// Whether b lies in a run in that Dir's axis, and whether the run goes on there.
bool RunsAlong(const Building& b, int dir) {
    // Opposite directions share a parity, so dir % 2 names the axis: rotation 1 runs along even
    // directions and not along odd ones. A negative rotation has to be refused first, because -1 %
    // 2 is -1 in C++ and would differ from both parities.
    return b.IsRegister() && b.GetRotation() >= 0 && b.GetRotation() % 2 != dir % 2;
}
bool RunGoesOn(const Building& b, int dir) {
    // Looks only at the type of the next chip. How the neighbour is turned plays no part.
    return IsRegisterAt(*b.map_(), b.xi_ + Dir::VECTOR[dir][0], b.yi_ + Dir::VECTOR[dir][1]);
}
bool RunEnds(const Building& b, int dir) {
    // A piece standing alone ends its run in both directions of its axis.
    return RunsAlong(b, dir) && !RunGoesOn(b, dir);
}

/// Row by row.
std::vector<Building*> RegistersOnLot(const GameMap& map) {
    // Gathered before anything changes, as UpdateRegisterCorner tears down and builds on the lot
    // while it walks the result.
    std::vector<Building*> registers;
    map.ForMapChips(map.Lot.Range(), [&](const MapChip& chip) {
        if (chip.IsSubstantialBuilding() && chip.GetBuilding()->IsRegister())
            registers.push_back(chip.GetBuilding());
    });
    return registers;
}

// What should stand at a place in a run. A counter that already has keptModel is left alone; any
// other is replaced by model in the given frame, and the two models can differ.
struct CounterPiece {
    const char16_t* place;
    int keptModel, model, frame;
};

// The order decides for a piece standing alone, which is both ends at once: it is taken as left on
// one axis and as top on the other. A piece with a negative rotation fits nowhere and gives
// nothing.
std::optional<CounterPiece> FittingPiece(const GameMap& map, const Building& b) {
    constexpr int kEnd = ChipModel::ID_COUNTER_END, kMiddle = ChipModel::ID_COUNTER_MIDDLE,
                  kOpenEnd = ChipModel::ID_COUNTER_OPEN_END;
    if (map.Ch_middleCounter(b))
        return CounterPiece{u"middle", kMiddle, kMiddle, RunsAlong(b, Dir::UP) ? 1 : 10001};
    if (map.Ch_mostLeftCounter(b)) return CounterPiece{u"left", kOpenEnd, kEnd, 10002};
    if (map.Ch_mostRightCounter(b)) return CounterPiece{u"right", kEnd, kEnd, 10000};
    if (map.Ch_mostTopCounter(b)) return CounterPiece{u"top", kOpenEnd, kOpenEnd, 2};
    if (map.Ch_mostBottomCounter(b)) return CounterPiece{u"bottom", kEnd, kEnd, 0};
    return std::nullopt;
}

}  // namespace

void GameMap::InitCashRegister(OBJECT_TYPE type) {
    if (type != OBJECT_TYPE::RIVAL && type != OBJECT_TYPE::BOTH) return;
    ForMapChips(rivalRect, [](const MapChip& chip) {
        Building* counter = chip.GetBuilding();
        // Counters that already have equipment are passed over, so running this again changes
        // nothing on them.
        if (!counter || !counter->IsRegister() || counter->equipmentId_ != -1) return;
        if (chip.FindLayer(
                [](const ChipModel& model) { return model.id_ == ChipModel::ID_RIVAL_REGISTER_MARK; })) {
            Trace(u"Init register at x ", chip.Xi(), u" y ", chip.Yi());
            counter->equipmentId_ = 0;
        }
    });
}

void GameMap::SetNearbyRegiEquipList() {
    for (Building* till : RegistersOnLot(*this)) {
        if (!till->IsCashRegister()) continue;
        // Emptied first, or each call would add the same equipment again.
        till->tmp_nearbyRegiEquip_l.clear();
        for (const int dir : {Dir::LEFT, Dir::RIGHT, Dir::UP, Dir::DOWN}) {
            for (int steps = 1;; steps++) {
                Building* next = GetBuildingFromLocation(till->xi_ + Dir::VECTOR[dir][0] * steps,
                                                         till->yi_ + Dir::VECTOR[dir][1] * steps);
                // The walk goes on until a cell has no register. Plain counters and other tills
                // don't stop it, so in a row of till, counter, equipment, gap, equipment the first
                // equipment is listed and the second isn't.
                if (!next || !next->IsRegister()) break;
                if (next->IsRegiEquipment()) till->tmp_nearbyRegiEquip_l.push_back(next);
            }
        }
        Trace(u"[", till->xi_, u" : ", till->yi_, u"] Nearby Register EQUIPMENT : ",
              till->tmp_nearbyRegiEquip_l.size());
    }
}

void GameMap::OpenNeededRegisters() {
    const auto registers =
        FindBuildings([](const Building& b) { return b.IsCashRegister() && !b.IsRival(); });
    // Each shift is looked at by itself. With three registers, two closed ones are left as they
    // are, but if all three are closed all three are opened.
    for (std::size_t shift = 0; shift < std::tuple_size_v<decltype(Building::isClose_)>; shift++) {
        const auto isClosed = [&](const Building* b) { return b->isClose_[shift]; };
        // Also true when there are no registers, and then the loop below has nothing to do.
        if (!std::ranges::all_of(registers, isClosed)) continue;
        for (Building* b : registers)
            b->isClose_[shift] = false;
    }
}

// Takes every free piece of a checkout, where GetAvailableRegister takes only the cash registers
// among them.
std::vector<Building*> GameMap::GetAvailableCounter() const {
    return FindBuildings(
        [](const Building& b) { return b.IsRegister() && !b.IsRival() && b.inChargeClerkId_ == -1; });
}

std::vector<Building*> GameMap::GetAvailableRegister() const {
    return FindBuildings(
        [](const Building& b) { return b.IsCashRegister() && !b.IsRival() && b.inChargeClerkId_ == -1; });
}

std::vector<Building*> GameMap::GetAvailableRivalRegister() const {
    return FindBuildings(
        [](const Building& b) { return b.IsCashRegister() && b.IsRival() && b.inChargeClerkId_ == -1; });
}

std::vector<Building*> GameMap::GetInchargeRegisterList() const {
    return FindBuildings([](const Building& b) {
        if (!b.IsCashRegister() || b.IsRival() || b.inChargeClerkId_ == -1) return false;
        const Ref<Clerk> clerk = HumanManager::GetInstance().GetClerk(b.inChargeClerkId_);
        // Both sides must agree: the register names the clerk and the clerk names the register. A
        // link kept on one side only doesn't count.
        return clerk && clerk->inChargedBuildingUid_ == b.uId_;
    });
}

bool GameMap::Ch_middleCounter(const Building& b) const {
    const auto between = [&](int dir) {
        // Here dir + 2 is the opposite direction, so both neighbours on the piece's own axis must
        // be registers.
        return RunsAlong(b, dir) && RunGoesOn(b, dir) && RunGoesOn(b, dir + 2);
    };
    return between(Dir::UP) || between(Dir::RIGHT);
}

bool GameMap::Ch_mostLeftCounter(const Building& b) const {
    return RunEnds(b, Dir::LEFT);
}

bool GameMap::Ch_mostRightCounter(const Building& b) const {
    return RunEnds(b, Dir::RIGHT);
}

bool GameMap::Ch_mostTopCounter(const Building& b) const {
    return RunEnds(b, Dir::UP);
}

bool GameMap::Ch_mostBottomCounter(const Building& b) const {
    return RunEnds(b, Dir::DOWN);
}

void GameMap::UpdateRegisterCorner() {
    for (Building* counter : RegistersOnLot(*this)) {
        // The two-cell register is a checkout of its own, not a piece of one.
        const auto piece = counter->IsTwoCellRegister() ? std::nullopt : FittingPiece(*this, *counter);
        // Pieces that already fit are not rebuilt. When a third piece joins a row of two, the one
        // now between the others is the one that turns into a middle.
        if (!piece || counter->ModelId() == piece->keptModel) continue;
        Trace(u"Try change to ", piece->place, u" counter model at x", counter->xi_, u" y ", counter->yi_);
        // Holds on to the old building, whose place and state are still read after it has been
        // taken off the map.
        const Ref<Building> old = Self(counter);
        TfMap::Destruct(*old->Mapchip());
        Build(piece->model, old->xi_, old->yi_, piece->frame, false);
        // The new building starts out fresh, so the old one's state is copied over once it stands.
        // Checked comes first because the lookup can give null.
        Checked(GetBuildingFromLocation(old->xi_, old->yi_)).Clone(*old);
    }
    SetNearbyRegiEquipList();
}

}  // namespace game
