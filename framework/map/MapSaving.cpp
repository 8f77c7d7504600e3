#include "base/io/JarInflater.h"
#include "base/io/StreamUtil.h"
#include "framework/map/Reading.h"
#include "framework/map/TfMap.h"
#include "framework/route/RouteMap.h"

namespace tarvex::framework {

void TfMap::SerializeLocal(OutputStream& stream) const {
    WorldMap::SerializeLocal(stream);
    StreamUtil::WriteVersion(stream, 1);
    StreamUtil::WriteString(stream, FolderName());
    StreamUtil::WriteString(stream, file_);
    Setting.Serialize(stream);
    StreamUtil::WriteValue<Size>(stream, {Width(), Height()});
    Lot.Serialize(stream);
    StreamUtil::WriteInt(stream, StageNo);

    StreamUtil::WriteLong(stream, doorId_);
    StreamUtil::WriteInt(stream, static_cast<int>(doors_.size()));
    for (const Ref<Door>& door : doors_)
        door->Serialize(stream);
    StreamUtil::WriteInt(stream, static_cast<int>(buildings_.size()));
    for (const Ref<TfBuilding>& building : buildings_)
        building->Serialize(stream);
    for (const auto* list : {&updateBuildings_, &influenceBuildings_}) {
        StreamUtil::WriteInt(stream, static_cast<int>(list->size()));
        for (const Ref<TfBuilding>& building : *list)
            StreamUtil::WriteInt(stream, IndexOf(building.Get()));
    }
    StreamUtil::WriteInt(stream, static_cast<int>(floors_.size()));
    for (const auto& floor : floors_)
        floor->Serialize(stream);
}

void TfMap::DeserializeLocal(InputStream& stream) {
    WorldMap::DeserializeLocal(stream);
    isLoaded_ = isSetuped_ = false;
    const Temporarily loading(isLoading_, true);
    const auto version = StreamUtil::ReadVersion(stream);
    const Text folder = StreamUtil::ReadString(stream), file = StreamUtil::ReadString(stream);
    OpenFolder(OpenArchive(folder), folder, file);
    Setting.Deserialize(stream);
    const Size size = StreamUtil::ReadValue<Size>(stream);
    Within(size.Width, 1, kMaxMapSize);
    Within(size.Height, 1, stream.Available() / size.Width);
    Lot.Deserialize(stream, size);
    StageNo = StreamUtil::ReadInt(stream);

    Clear();
    ClearDoors();
    std::vector<int> doorBuildings;
    if (stream.Version() >= 1) {
        doorId_ = StreamUtil::ReadLong(stream);
        for (int count = ReadLength(stream); count > 0; --count)
            doorBuildings.push_back(doors_.emplace_back(Make<Door>(*this))->Deserialize(stream));
    }
    for (int count = ReadLength(stream); count > 0; --count) {
        const Ref<TfBuilding> building = NewBuilding();
        building->Init(this, 0, 0);
        building->Deserialize(stream);
        buildings_.push_back(building);
    }
    for (std::size_t i = 0; i < doorBuildings.size(); ++i)
        doors_[i]->build_ = GetBuildingAt(doorBuildings[i]);
    for (auto* list : {&updateBuildings_, &influenceBuildings_}) {
        for (int count = ReadLength(stream); count > 0; --count) {
            if (TfBuilding* building = GetBuildingAt(StreamUtil::ReadInt(stream)))
                list->push_back(Self(building));
        }
    }
    const int floors = Within(StreamUtil::ReadInt(stream), 1, 127);
    Within(floors, 1, stream.Available() / (size.Width * size.Height));  // each cell takes a byte at least
    MakeFloors(floors, size.Width, size.Height);
    for (const auto& floor : floors_)
        floor->Deserialize(stream);
    for (const Ref<TfBuilding>& building : buildings_) {
        NeedCells(building->Footprint());
        building->FindChips();
    }
    OnLoaded();
    isLoaded_ = true;

    // Routes and the like need all objects of the world.
    StreamUtil::AddFinalDeserialize([weak = weak_from_this()] {
        const auto map = std::static_pointer_cast<TfMap>(weak.lock());
        if (map && map->IsLoaded()) map->Setup(map->StageNo);
    });
}

}  // namespace tarvex::framework
