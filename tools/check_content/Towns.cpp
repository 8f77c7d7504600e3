/*
 * Loads the map of each area and tests whether the town on it can be played: partners' buildings
 * within the camera's reach, roads for vehicles, and ways between street, door, floor and
 * furniture. FindTownProblems prepares the assets, sheets and Data, then runs one Town per area
 * and returns the messages of them all. Within a Town the order counts, because Expand changes the
 * map: whatever depends on the first state is tested before it, and the player's store is tested
 * again after each expansion. Expect records a problem and returns the result, so that a caller
 * can leave out steps that need what is missing.
 */
#include "tools/check_content/Towns.h"

#include "base/io/AssetReader.h"
#include "base/port/Config.h"
#include "framework/map/TfMapOf.h"
#include "framework/route/RouteMap.h"
#include "game/data/Data.h"
#include "game/resid/Resource.h"
#include "host/Assets.h"

namespace game::check {
namespace {

using tarvex::framework::ModelCore;
using tarvex::framework::RouteNode;
using tarvex::framework::TfBuilding;
using tarvex::framework::TfMapChip;

/// The game's map without the game: routes need no more.
struct BareMap : tarvex::framework::TfMapOf<TfMapChip, TfBuilding, ChipModel> {
    Text ClassName() const override { return u"BareMap"; }
};

class Town {
  public:
    Town(const AreaData& area, std::vector<Text>& problems) : area_(area), problems_(problems) {
        map_->Load(ChipModel::FOLDER, area.mapName_);
    }

    // Partners, traffic and the rival's store are tested once, on the map as loaded. The player's
    // store is tested in that state too, and then again each time Expand has opened something.
    void Check() {
        CheckPartners();
        CheckTraffic();
        if (area_.rival_ >= 0) CheckStore(true);
        do {
            CheckStore(false);
        } while (Expand());
    }

  private:
    static constexpr int kBraking = 3;  // cells before and after the truck's stop
    static constexpr int kLeastFloor = 12;

    static const ChipModel& ModelOf(int id) { return Data::chipModel[id]; }
    static Location CellOf(const TfBuilding& b) { return {b.xi_, b.yi_}; }
    static Text NameOf(const Location& cell) { return Concat(cell.Xi, u",", cell.Yi); }

    // The level is added to the message because the same test runs at several sizes of the store.
    bool Expect(bool holds, const Text& expected) {
        if (!holds)
            problems_.push_back(Concat(u"maps/", area_.mapName_, u".txt: expected ", expected,
                                       level_ > 0 ? Concat(u" after expansion ", level_) : Text(u"")));
        return holds;
    }

    template <class Test>
    std::vector<TfBuilding*> Find(Test test) const {
        // Erasing works on a copy of the list, so the map keeps its buildings. The pointers still
        // belong to the map and must not be deleted.
        std::vector<TfBuilding*> found = map_->Buildings().Copy();
        std::erase_if(found, [&](const TfBuilding* b) { return !test(ModelOf(b->ModelId())); });
        return found;
    }
    std::vector<TfBuilding*> OfModel(int id) const {
        return Find([&](const ChipModel& model) { return model.id_ == id; });
    }
    std::vector<TfBuilding*> OfType(int type, bool rival) const {
        return Find([&](const ChipModel& model) {
            return model.type_ == type && model.Check(ChipModel::FLAG_RIVAL) == rival;
        });
    }

    /// The search always gives a route, if need be through a wall: that shows in the price of a step.
    void ExpectWay(const Location& from, const Location& to, const Text& goal) {
        // Cost adds up along the route, so the difference between a node and its From is the price
        // of one step. Take costs of 0, 10, 10020 and 10030: walking back, the last step costs 10,
        // but the one before costs 10010, so the loop stops at a node that still has a From, and
        // the way is refused. A good way ends at the start, which has none. No route at all fails
        // as well.
        constexpr int kForbidden = 10000;
        const RouteNode* node = map_->Route->Update(nullptr, from.Xi, from.Yi, to.Xi, to.Yi, -1);
        while (node && node->From && node->Cost - node->From->Cost < kForbidden)
            node = node->From;
        Expect(node && !node->From, Concat(u"a way from ", NameOf(from), u" to ", goal, u" at ", NameOf(to)));
    }

    bool IsInSight(const TfBuilding& building) const {
        constexpr int kMargin = 20;  // for a finger, and the bars at the view's edges
        // Measured from the player's lot, even in an area with a rival.
        const Rect lot = FindLot(false);
        const int right = lot.Right() - 1, bottom = lot.Bottom() - 1;
        // The margin is taken off each side: an offset of 100 lets the camera reach 80.
        const auto reach = [&](int dir) { return port::At(area_.cameraOffset_, dir) - kMargin; };
        const Point at = building.GetCenter();
        // The map is seen at an angle, so each side of the view is bounded by a different corner
        // of the lot: left by its first column and last row, right by its last column and first
        // row, top by the first of both, bottom by the last of both.
        return at.X >= map_->GetCellCenter(lot.X, bottom).X - reach(Dir::LEFT) &&
               at.X <= map_->GetCellCenter(right, lot.Y).X + reach(Dir::RIGHT) &&
               at.Y >= map_->GetCellCenter(lot.X, lot.Y).Y - reach(Dir::UP) &&
               at.Y <= map_->GetCellCenter(right, bottom).Y + reach(Dir::DOWN);
    }

    void CheckPartners() {
        for (const AllianceData& partner : Data::allianceData) {
            // A negative appearArea_ ties the partner to no area, so its building is then wanted
            // in each town.
            if (partner.appearArea_ >= 0 && partner.appearArea_ != area_.id_) continue;
            const auto isTheirs = [&](const ChipModel& model) {
                return model.type_ == ChipModel::TYPE_ALLIANCE && model.seb_ == partner.chip_;
            };
            // One building in sight is enough, even if others of the same partner lie out of
            // reach.
            Expect(std::ranges::any_of(Find(isTheirs), [&](const TfBuilding* b) { return IsInSight(*b); }),
                   Concat(u"the building of alliance ", partner.id_, u" where the camera gets to"));
        }
    }

    void CheckTraffic() {
        const std::vector<TfBuilding*> entries = OfModel(ChipModel::ID_VEHICLE_IN),
                                       exits = OfModel(ChipModel::ID_VEHICLE_OUT);
        // Entry and exit belong together when they share a row. The first one found counts, and
        // null means that the row has none.
        const auto inRow = [](const std::vector<TfBuilding*>& list, int row) {
            const auto found = std::ranges::find(list, row, &TfBuilding::yi_);
            return found == list.end() ? nullptr : *found;
        };
        for (const TfBuilding* entry : entries) {
            const TfBuilding* exit = inRow(exits, entry->yi_);
            if (Expect(exit, Concat(u"an exit for the vehicles of row ", entry->yi_)))
                ExpectWay(CellOf(*entry), CellOf(*exit), u"the vehicles' exit");
        }
        const std::vector<TfBuilding*> stops = OfModel(ChipModel::ID_VEHICLE_STOP);
        if (!Expect(!stops.empty(), u"a stop for the truck")) return;
        // Only the first stop is tested. Its entry or exit may be null, so the condition below
        // checks both before it reads their columns.
        const TfBuilding &stop = *stops[0], *entry = inRow(entries, stop.yi_), *exit = inRow(exits, stop.yi_);
        // min and max let the road run either way. With ends at columns 2 and 12, a stop at 9
        // passes, as 12 is still on the road; a stop at 10 would need 13 and fails.
        Expect(entry && exit && stop.xi_ - kBraking >= std::min(entry->xi_, exit->xi_) &&
                   stop.xi_ + kBraking <= std::max(entry->xi_, exit->xi_),
               u"the truck's stop at least 3 cells from both ends of its road");
    }

    void CheckStreet(const Location& door) {
        const std::vector<TfBuilding*> entries = OfType(ChipModel::TYPE_SPAWN_IN, false),
                                       exits = OfType(ChipModel::TYPE_SPAWN_OUT, false);
        Expect(!entries.empty(), u"a spawn point");
        for (const TfBuilding* entry : entries) {
            ExpectWay(CellOf(*entry), door, u"the door");
            // Beside includes the diagonal: up to one cell away in both directions.
            const auto near = std::ranges::find_if(exits, [&](const TfBuilding* exit) {
                return std::abs(exit->xi_ - entry->xi_) <= 1 && std::abs(exit->yi_ - entry->yi_) <= 1;
            });
            // near is dereferenced from here on, so an entry without such an exit goes no further.
            if (!Expect(near != exits.end(), Concat(u"an exit beside ", NameOf(CellOf(*entry))))) continue;
            ExpectWay(door, CellOf(**near), u"the exit");
            // Both coordinates must differ. If the near exit is at 4,9, one at 4,2 doesn't count,
            // but one at 7,2 does.
            const auto isFar = [&](const TfBuilding* exit) {
                return exit->xi_ != (*near)->xi_ && exit->yi_ != (*near)->yi_;
            };
            Expect(std::ranges::any_of(exits, isFar),
                   Concat(u"an exit in another row and column than ", NameOf(CellOf(**near))));
        }
    }

    /// Of the store's outer walls.
    Rect FindLot(bool rival) const {
        // Starts inside out, so that the first cell found sets all four edges. Right and bottom
        // lie one past the last cell: columns 5 to 8 give left 5, right 9 and a width of 4.
        int left = map_->Width(), top = map_->Height(), right = 0, bottom = 0;
        map_->ForChips(map_->WholeMap(), [&](const TfMapChip& chip) {
            for (const auto& layer : chip.Layers()) {
                if (!layer.Check(ChipModel::FLAG_LOT) || layer.Check(ChipModel::FLAG_RIVAL) != rival)
                    continue;
                left = std::min(left, chip.Xi()), right = std::max(right, chip.Xi() + 1);
                top = std::min(top, chip.Yi()), bottom = std::max(bottom, chip.Yi() + 1);
            }
        });
        return {left, top, right - left, bottom - top};
    }

    /// Every free cell is a place for a shelf, and the door is the only way out.
    void CheckFloor(const Location& door, bool rival) {
        // Closes the door for this one search, so cells beyond it can be reached only through a
        // gap in the walls. It must be cleared right after, because the ways tested later lead
        // through the door.
        map_->Route->CheckRouteMethod = [&](const TfMapChip& chip) {
            return Location(chip.Xi(), chip.Yi()) != door;
        };
        // The search starts one row above the door, which therefore has to be the floor side.
        const auto reached = map_->Route->GetWay(door.Xi, door.Yi - 1);
        map_->Route->CheckRouteMethod = nullptr;
        int places = 0;
        map_->ForChips(FindLot(rival), [&](const TfMapChip& chip) {
            const Text cell = NameOf({chip.Xi(), chip.Yi()});
            const bool isReached = reached.At(chip.Xi(), chip.Yi());
            // Three cases: a cell that isn't indoor must stay out of reach, a free indoor cell
            // must be reached, and an indoor cell with a building isn't tested. Expect gives true
            // or false, so places grows by 1 for each free cell that was reached.
            if (!chip.Check(ChipModel::FLAG_INDOOR))
                Expect(!isReached, Concat(u"a wall between the floor and ", cell));
            else if (!chip.GetBuilding())
                places += Expect(isReached, Concat(u"a way from the door to the floor at ", cell));
        });
        Expect(rival || places >= kLeastFloor, Concat(u"at least ", kLeastFloor, u" cells of free floor"));
    }

    void CheckStore(bool rival) {
        const std::vector<TfBuilding*> doors = OfType(ChipModel::TYPE_ENTRANCE_FRONT, rival);
        // The tests below start or end at the door, so without exactly one there is nothing to
        // measure from.
        if (!Expect(doors.size() == 1, u"one front door for each store")) return;
        const Location door = CellOf(*doors[0]);
        CheckStreet(door);
        CheckFloor(door, rival);
        const auto expectSome = [&](int type, const Text& name) {
            const std::vector<TfBuilding*> all = OfType(type, rival);
            Expect(!all.empty(), name);
            // Both directions are tested, since a way in doesn't prove a way back.
            for (const TfBuilding* b : all) {
                ExpectWay(door, CellOf(*b), name);
                ExpectWay(CellOf(*b), door, u"the door");
                // A register needs a second cell within reach: the first corner of its footprint.
                if (type == ChipModel::TYPE_REGISTER)
                    ExpectWay(door, {b->Footprint().X, b->Footprint().Y}, u"the clerk's place");
            }
        };
        expectSome(ChipModel::TYPE_REGISTER, u"a register");
        // A rival's store needs no break room or toilet, so its test ends with the shelves.
        if (rival) return expectSome(ChipModel::TYPE_SHELF, u"a rival's shelf");
        expectSome(ChipModel::TYPE_BREAK_ROOM, u"a break room");
        expectSome(ChipModel::TYPE_TOILET, u"a toilet");
    }

    /// Opens the strips of the next level; false when it has none.
    bool Expand() {
        // The ids of the levels must follow one another. The first call looks for
        // ID_EXPAND_FLOOR_LV1 and raises level_ to 1, so problems found next are reported as after
        // expansion 1.
        const int point = ChipModel::ID_EXPAND_FLOOR_LV1 + level_++;
        bool any = false;
        map_->ForChips(map_->WholeMap(), [&](TfMapChip& chip) {
            if (std::ranges::none_of(chip.Layers(),
                                     [&](const auto& layer) { return layer.ModelId() == point; }))
                return;
            // Takes layers off until one is left, which opens the cell.
            while (chip.Layers().size() > 1)
                chip.PopLayer();
            any = true;
        });
        // Comes after the last layer is gone and before CheckStore searches again, as its ways are
        // judged by these costs.
        map_->UpdateNeighborRouteCost();
        return any && point <= ChipModel::ID_EXPAND_FLOOR_LV4;
    }

    // Both are references, so the area and the list must outlive the Town.
    const AreaData& area_;
    std::vector<Text>& problems_;
    const Ref<BareMap> map_ = Make<BareMap>();
    int level_ = 0;
};

}  // namespace

std::vector<Text> FindTownProblems(const Content& content, const std::string& packed) {
    // Both Temporarily objects need a name: without one they would be destroyed at the end of
    // their own statement and not at the end of the function.
    const Temporarily quiet(Config::PRINT, false);
    host::assets::Open(packed);
    AssetReader::SetSecurity(true);
    // Whether a model hides what lies below it depends on its sheet.
    const Temporarily chips(Resource::chip, Make<ResourceManager>());
    for (const auto& [number, sheet] : content.packages.at(u"chip").sheets) {
        // Relies on the numbers coming in ascending order, so that back() is the place of this
        // sheet. Sheets 0 and 2 give sizes 1 and 3 and leave place 1 empty; a lower number after a
        // higher one would cut sheets off.
        Resource::chip->seb.resize(static_cast<std::size_t>(number) + 1);
        Resource::chip->seb.back() = Make<Seb>(sheet.file);
    }
    // Town reads areas, partners and chip models from Data, so this has to stay ahead of the loop.
    Data::Regist();
    ModelCore::MakeAll();

    std::vector<Text> problems;
    // Each area gets a Town with a map of its own, so expansions in one don't carry over to the
    // next.
    for (const AreaData& area : Data::areaData)
        Town(area, problems).Check();
    return problems;
}

}  // namespace game::check
