/*
 * Saves and restores a map through a single walk over its record, VisitBlock, which a MapWriter or
 * a MapReader drives, so that both ways keep the same order of fields. Reading also opens the
 * folder, empties the map and makes its floors at the points where the following fields need them.
 * Afterwards doors, buildings and cells are linked, and the setup waits until the whole world has
 * been read.
 */
#include "base/io/JarInflater.h"
#include "base/io/StreamUtil.h"
#include "framework/map/Fields.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {
namespace {

constexpr int kVersionWithDoors = 1;
constexpr int kMaxFloors = 127;

}  // namespace

template <class Map, class Visit>
void TfMap::VisitBlock(Map& map, int version, const Visit& visit) {
    const auto newDoor = [](TfMap& owner) { return Make<Door>(owner); };
    // Init comes before the record is read because TfBuilding::Deserialize looks up its model
    // through Map.
    const auto newBuilding = [](TfMap& owner) {
        Ref<TfBuilding> building = owner.NewBuilding();
        building->Init(&owner, 0, 0);
        return building;
    };

    Text folder = map.FolderName(), file = map.file_;
    visit(folder, file);
    if constexpr (Visit::kReads) {
        // The folder must be open before the buildings are read, as their models come from it.
        map.OpenFolder(OpenArchive(folder), folder, file);
        map.Clear();
        map.ClearDoors();
    }
    visit.Record(map.Setting);
    Size size(map.Width(), map.Height());
    visit.Count(size.Width, kMaxMapSize, 1);  // each cell takes a byte at least
    // A row takes at least `Width` bytes, so a map 100 wide and 50 high needs 5000 bytes left in
    // the stream.
    visit.Count(size.Height, kMaxMapSize, size.Width);
    visit.Record(map.Lot, size);
    visit(map.StageNo);
    if (version >= kVersionWithDoors) {
        visit(map.doorId_);
        visit.Records(map.doors_, map, newDoor);
    }
    visit.Records(map.buildings_, map, newBuilding);
    // These lists refer to the buildings, which must be there first.
    visit.Indexes(map.updateBuildings_, map);
    visit.Indexes(map.influenceBuildings_, map);
    int floors = static_cast<int>(map.floors_.size());
    visit.Count(floors, kMaxFloors, size.Width * size.Height);
    if constexpr (Visit::kReads) map.MakeFloors(floors, size.Width, size.Height);
    for (const auto& floor : map.floors_)
        visit.Record(*floor);
}

void TfMap::SerializeLocal(OutputStream& stream) const {
    WorldMap::SerializeLocal(stream);
    StreamUtil::WriteVersion(stream, kVersionWithDoors);
    VisitBlock(*this, kVersionWithDoors, MapWriter(stream));
}

void TfMap::DeserializeLocal(InputStream& stream) {
    WorldMap::DeserializeLocal(stream);
    // Both flags stay off until the links are made, so a read that fails midway leaves a map that
    // doesn't count as loaded.
    isLoaded_ = isSetuped_ = false;
    const Temporarily loading(isLoading_, true);
    const auto version = StreamUtil::ReadVersion(stream);
    VisitBlock(*this, stream.Version(), MapReader(stream));
    LinkRestored();
    OnLoaded();
    isLoaded_ = true;

    // Routes and the like need all objects of the world.
    StreamUtil::AddFinalDeserialize([weak = weak_from_this()] {
        // By then the map may be gone or its loading may have failed; the weak pointer and
        // IsLoaded cover both.
        const auto map = std::static_pointer_cast<TfMap>(weak.lock());
        if (map && map->IsLoaded()) map->Setup(map->StageNo);
    });
}

void TfMap::LinkRestored() {
    for (const Ref<Door>& door : doors_)
        door->FindBuilding();
    for (const Ref<TfBuilding>& building : buildings_) {
        NeedCells(building->Footprint());
        building->FindChips();
    }
}

}  // namespace tarvex::framework
