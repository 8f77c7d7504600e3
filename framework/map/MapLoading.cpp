/*
 * Finds the archive of a map folder, reads a map from it and makes the map ready for use. Load
 * reads the models and settings first, because the cells in LoadFile are checked against them,
 * then merges all chips and ends with Setup. While it runs, isLoading_ keeps Build from drawing
 * frames anew, and isLoaded_ stays false until the chips are merged, so Build does no work on
 * neighbours before that. LoadText reads tables of numbers from the same archives. Load and
 * LoadText log an exception and pass it on.
 */
#include "base/io/JarInflater.h"
#include "base/io/Storage.h"
#include "base/io/StreamUtil.h"
#include "base/io/VersionCode.h"
#include "base/port/Log.h"
#include "base/port/strings/JString.h"
#include "framework/core/ToolVersions.h"
#include "framework/map/Reading.h"
#include "framework/map/TfMap.h"
#include "framework/route/RouteMap.h"

namespace tarvex::framework {
namespace {

/// Names in saves may come from elsewhere, and they open files.
void CheckName(const Text& name) {
    if (name.IsEmpty() || name.IndexOf(u'/') >= 0 || name.IndexOf(u'\\') >= 0 || name.IndexOf(u"..") >= 0)
        throw port::ArgumentException(Concat(u"no name of a map: ", name));
}

}  // namespace

JarInflater TfMap::OpenArchive(const Text& folder) {
    CheckName(folder);
    // A stored file of that name goes before the folder that JarInflater opens itself.
    if (auto data = Storage::Read(Storage::MEDIA_RESOURCE, Concat(folder, u".dat")))
        return JarInflater(std::move(data));
    return JarInflater(folder);
}

void TfMap::RequireFiles(const Text& folder, const std::vector<Text>& files) {
    const JarInflater archive = OpenArchive(folder);
    // The stream is dropped at once: the call is made for the exception that a missing file
    // causes.
    for (const Text& file : files)
        OpenFile(archive, folder, file);
}

Ref<ByteArrayInputStream> TfMap::OpenFile(const JarInflater& archive, const Text& folder, const Text& file) {
    Ref<ByteArrayInputStream> stream = ToolVersions::MapEditor.OpenRead(archive, file);
    if (!stream) throw IllegalFileException(Concat(u"the folder ", folder, u" has no map ", file));
    return stream;
}

void TfMap::OpenFolder(const JarInflater& archive, const Text& folder, const Text& file) {
    CheckName(file);
    folder_ = &ChipFolder::Get(folder);
    file_ = file;
    folder_->Load(archive);
    // Starts from the defaults, so nothing of the last map's settings remains where the new ones
    // are silent.
    Setting = {};
    Setting.Load(archive);
    OnSettingLoaded();
}

void TfMap::Load(const Text& folder, const Text& file) {
    // Cleared at the start, so a load that fails leaves the map marked as not loaded.
    isLoaded_ = isSetuped_ = false;
    const Temporarily loading(isLoading_, true), updating(isUpdating_, true);
    try {
        const JarInflater archive = OpenArchive(folder);
        OpenFolder(archive, folder, file);
        LoadFile(archive);
        // Waits until all buildings stand, because merging looks at the cells around.
        ForChips(WholeMap(), [](TfMapChip& chip) {
            chip.Merge();
            chip.UpdateNeighborCost();
        });
        OnInitialLoad();
        OnLoaded();
        // Set before Setup, so anything built from there on also updates its neighbours.
        isLoaded_ = true;
        Setup(0);
    } catch (const std::exception& e) {
        Log::Info(e);
        throw;
    }
}

void TfMap::Clear() {
    for (const Ref<TfBuilding>& building : buildings_) {
        building->SetFukidashiObject(nullptr);
        RemoveDoors(*building);
    }
    buildings_.Clear();
    updateBuildings_.clear();
    influenceBuildings_.clear();
    // Called by class name, so an override would not run here. With buildings_ empty, it also
    // makes the tables let go of the old buildings.
    TfMap::UpdateModelTable();
    ClearRenderChips();
    DropRenderChips();  // a pass that is under way ends here
    floorHeight_ = {};
}

void TfMap::MakeFloors(int count, int width, int height) {
    // The new floors are made aside, and the old ones go when all of these are ready. The count
    // must be at least 1 for front(). chips_ stays right after the move, as the floors themselves
    // don't move with the vector.
    std::vector<std::unique_ptr<TfFloor>> floors;
    for (int i = 0; i < count; ++i)
        floors.emplace_back(NewFloor())->Init(this, i, width, height);
    chips_ = &floors.front()->Mapchips();
    floors_ = std::move(floors);
}

void TfMap::LoadFile(const JarInflater& archive) {
    const auto stream = OpenFile(archive, FolderName(), file_);
    const int width = Within(StreamUtil::ReadInt(*stream), 1, kMaxMapSize);
    const int height = Within(StreamUtil::ReadInt(*stream), 1, kMaxMapSize);
    stages_ = std::vector<TfStage>(static_cast<std::size_t>(Within(StreamUtil::ReadByte(*stream), 0, 127)));
    for (TfStage& stage : stages_)
        stage.Load(*stream);
    // Called for its check alone: with a width of 40 and 1000 bytes left, the height can be 25 at
    // most. This comes before any floor is made for a size that the file can't fill.
    Within(height, 1, stream->Available() / width);  // each chip takes a byte at least

    // The old buildings are cleared while the floors they stand on still exist.
    Clear();
    MakeFloors(1, width, height);

    // Buildings stand as the top layer of their anchor. They are built when all chips are there, and the
    // ground that they need comes before them.
    struct Order {
        int modelId, xi, yi, frame;
    };
    std::vector<Order> grounds, buildings;
    ForCells(WholeMap(), [&](int xi, int yi) {
        TfMapChip& chip = floors_.front()->MakeChip(xi, yi);
        chip.Load(*stream);
        if (chip.Length() == 0) return;
        // A copy, because PopLayer below takes the layer off the chip.
        const Layer top = chip.Layers().front();
        const ModelCore& core = NeedCore(top.ModelId());
        // Models of one cell that are no buildings stay just as the chip has loaded them.
        if (!core.Check(ModelCore::Flags::Building) && core.size_ == Size(1, 1)) return;
        buildings.push_back({top.ModelId(), xi, yi, top.Frame()});
        chip.PopLayer();
        const int ground = chip.Length() == 0 ? GetDefaultGround(xi, yi) : -1;
        if (ground != -1) grounds.push_back({ground, xi, yi, -1});
    });
    std::reverse(grounds.begin(), grounds.end());
    for (const std::vector<Order>* orders : {&grounds, &buildings}) {
        for (const Order& order : *orders) {
            // Ground carries -1 and so starts from its model's own frame, with a draw. Buildings
            // keep the frame from the file.
            if (order.frame == -1)
                Build(order.modelId, order.xi, order.yi, true);
            else
                Build(order.modelId, order.xi, order.yi, order.frame, true);
        }
    }
    // The lot takes its size from the map, so it is cleared after the floors are made.
    Lot.Clear();
}

void TfMap::Setup(int stage) {
    isSetuped_ = false;
    StageNo = stage;
    const Temporarily silent(IgnoreFukidashi, true);
    // Both are made anew for the cells as they are now, and before the steps below, which need the
    // route map.
    Route = std::make_unique<RouteMap>(*this);
    Light = std::make_unique<LightMap>(*this);
    UpdateModelTable();
    UpdateNeighborRouteCost();
    Route->Reset();
    ResetMapchipBorder();
    UpdateFloorHeight();
    OnSetup(stage);
    // Follows OnSetup, so that the depths take in what was changed there.
    UpdateDepthMap();
    isSetuped_ = true;
}

TfMap::TextTable TfMap::LoadText(const Text& folder, const Text& file) {
    const auto parse = [](const Text& field) {
        int value = 0;
        Cell<int>::Parse(field, value);
        return value;
    };
    try {
        const JarInflater archive = OpenArchive(folder);
        const auto data = archive.GetData(file);
        if (!data) throw IllegalFileException(Concat(u"the folder ", folder, u" has no file ", file));
        TextTable table;
        // The line "1,2&3,4@5,6" gives two groups: the first with the pairs 1,2 and 3,4, the
        // second with 5,6.
        for (const Text& line : JString::New(*data).Split(u"\n")) {
            auto& groups = table.emplace_back();
            for (const Text& group : line.Split(u"@")) {
                auto& items = groups.emplace_back();
                for (const Text& item : group.Split(u"&")) {
                    const std::vector<Text> fields = item.Split(u",");
                    // Fields after the second are ignored.
                    items.push_back({{parse(port::At(fields, 0)), parse(port::At(fields, 1))}});
                }
            }
        }
        return table;
    } catch (const std::exception& e) {
        Log::Info(e);
        throw;
    }
}

}  // namespace tarvex::framework
