/*
 * Builds small maps for tests out of rows of characters. AddModel registers a core in the
 * ChipFolder of the test's name and keeps a matching structure record; Load writes the records,
 * the settings and the rows as files into a temporary folder, opens that as the assets and has a
 * TestMap read them. The map, its chips and its buildings note in public fields what the framework
 * calls on them, so that a test can check it afterwards.
 */
#pragma once

#include "base/io/Sealed.h"
#include "base/port/Config.h"
#include "base/resources/ResourceManager.h"
#include "framework/data/DataTable.h"
#include "framework/map/TfMapOf.h"
#include "framework/route/RouteMap.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "tests/support/PrintText.h"
#include "tests/support/TempFolder.h"
#include "tools/pack/MapFileWriter.h"
#include "tools/pack/SebWriter.h"

#include <gmock/gmock.h>

#include <map>
#include <string_view>

namespace tarvex::framework {

// Draws nothing. MakeCore gives null because AddModel constructs the core itself, with the sizes
// and spaces the test asks for.
struct TestModel : TableData<TestModel>, IChipModel {
    static DataClass Describe() { return {u"TestModel", {}, {}}; }

    BaseData& Record() noexcept override { return *this; }
    std::unique_ptr<ModelCore> MakeCore() override { return nullptr; }
    ResourceManager* GetResource(int) override { return package; }
    void Draw(Graphics&, float, float, float, int, TfMap&, int, IChipModel*) override {}
    void Render(Graphics&, float, float, float, int, TfMap&) override {}

    ResourceManager* package = nullptr;
};

// Counts the calls it gets. completed stays -1 until work is completed, then holds the mode.
struct TestBuilding : TfBuilding {
    int influences = 0;
    int completed = -1;
    std::function<void()> onComplete;
    int saved = 0;

    void UpdateAroundInfluence() override { ++influences; }

  protected:
    void OnCompleteWorking(int mode) override {
        // Set before the callback runs, so that the callback can already read it.
        completed = mode;
        if (onComplete) onComplete();
    }
    // What is written here must be read back below in the same order and type, or whatever follows
    // in the stream is misread.
    void OnSerialize(OutputStream& stream) const override { stream.WriteNumber(saved); }
    void OnDeserialize(InputStream& stream) override { saved = stream.ReadNumber<int>(); }
};

struct TestChip : TfMapChip {
    int saved = 0;

  protected:
    void OnSerialize(OutputStream& stream) const override { stream.WriteNumber(saved); }
    void OnDeserialize(InputStream& stream) override { saved = stream.ReadNumber<int>(); }
};

// The using lines make these members of TfMap public, so that a test can call them directly.
struct TestMap : TfMapOf<TestChip, TestBuilding, TestModel> {
    int ground = -1;
    std::vector<Rect> reports;
    std::function<void()> onChanged;

    Text ClassName() const override { return u"TestMap"; }
    using TfMap::DeserializeLocal;
    using TfMap::OnUpdate;
    using TfMap::SerializeLocal;

  protected:
    int OnGetDefaultGround(int, int) const override { return ground; }
    void OnMapChanged(const Rect& area) override {
        reports.push_back(area);
        // onChanged is emptied before it is called, so it runs once. A change it makes to the map
        // is still added to reports but does not call it again, and it may set a new callback for
        // the next change.
        if (onChanged) std::exchange(onChanged, nullptr)();
    }
};

/// A folder of models of its own for each test. Maps are written as rows of characters: `Load({"..#",
/// "..H"})`. Models come first, by AddModel and AddHouse; then their structures and legend_ may be changed,
/// then a map is loaded.
class MapTest : public testing::Test {
  protected:
    using Cost = ChipStructure::Cost;
    using RouteType = ChipStructure::RouteType;

    MapTest() {
        // Counts the fixtures of this process: "map0", "map1". With a name of its own, a test does
        // not meet the cores that an earlier one put in its folder, and ids start at 0 again.
        static int count = 0;
        name_ = Concat(u"map", count++);
        package_.seb.push_back(
            Make<Seb>(WriteSeb(20, {{Sprite{.FrameNo = 0, .TexId = 0, .W = 64, .H = 32}}})));
        // What maps are made of: ground, and a piece of wall that nobody gets through
        ground_ = AddModel({1, 1}, RouteType::Move).Id();
        Structure(ground_).passing = true;
        wall_ = AddModel({1, 1}, RouteType::Stop).Id();
        legend_['.'] = {{ground_, 0}};
        legend_['#'] = {{wall_, 0}};
        // No layers at all: a blank in a row leaves its cell without a model.
        legend_[' '] = {};
    }

    ChipFolder& Folder() const { return ChipFolder::Get(name_); }

    /// With the next id. The cost of a step is 1, of a forbidden one 1000.
    ModelCore& AddModel(const Size& size, RouteType type, std::vector<int> spaces = {},
                        std::optional<ChipRotation> rotation = std::nullopt) {
        // The id is also the index in Cores and in structures_, which Structure() relies on, so
        // the two must grow together. The constructor takes 0 for ground and 1 for wall; a test's
        // first model gets 2.
        const int id = static_cast<int>(Folder().Cores.size());
        auto& model = models_.emplace_back(Make<TestModel>());
        model->id_ = id;
        model->name_ = Concat(u"model", id);
        // A plain pointer into the fixture. package_ is declared before models_ and so is
        // destroyed after the fixture's references to the models.
        model->package = &package_;
        auto core = std::make_unique<ModelCore>(name_, *model, -1, 0, std::vector{0}, size.Width, size.Height,
                                                std::move(spaces), rotation);
        core->SetRoute({}, 1, 1000);
        structures_.push_back({.modelId = id, .size = size, .type = type});
        return *Folder().Cores.emplace_back(std::move(core));
    }
    MapFiles::Structure& Structure(int modelId) { return structures_[static_cast<std::size_t>(modelId)]; }
    /// A model of one cell that is a building.
    ModelCore& AddHouse(const Size& size = {1, 1}) {
        ModelCore& core = AddModel(size, RouteType::Move);
        // The flag is set on the core only; the structure record stays that of a model with route
        // type Move.
        core.SetFlag(ModelCore::Flags::Building, true);
        return core;
    }

    void Write(const std::string& file, const Bytes& content) {
        host::files::Write((data_.Path() / "Data" / name_.ToUtf8() / file).string(), content);
        // Opened again after each file, so this test's folder is the current one whichever file
        // came last.
        host::assets::Open(data_.Path().string());
    }
    void WriteFiles() {
        Write("setting.sys", MapFiles::WriteSetting(setting_));
        Write("chip.sys", MapFiles::WriteStructures(structures_));
        Write("merge.sys", MapFiles::WriteMerges(merges_));
    }
    void WriteMap(const std::string& file, const std::vector<std::string_view>& rows) {
        // The first row sets the width, so there must be at least one row and none may be shorter
        // than the first. {"..#", "..H"} makes 3 by 2 cells, with H at x 2, y 1. A character that
        // is missing from legend_ makes at() throw.
        Grid<MapFiles::Layers> cells(static_cast<int>(rows.front().size()), static_cast<int>(rows.size()));
        ForCells({0, 0, cells.Width(), cells.Height()}, [&](int x, int y) {
            cells[y][x] = legend_.at(rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)]);
        });
        Write(file, MapFiles::WriteMap(cells));
    }
    Ref<TestMap> Load(const std::vector<std::string_view>& rows) {
        // The files must be there before the map loads. A second call writes them again from the
        // present records, under the same names.
        WriteFiles();
        WriteMap("test", rows);
        auto map = Make<TestMap>();
        map->Load(name_, u"test");
        return map;
    }

    const Temporarily<bool> quiet_{Config::PRINT, false};
    Text name_;
    int ground_, wall_;
    std::map<char, MapFiles::Layers> legend_;
    MapFiles::Setting setting_;
    std::vector<MergeChipSet> merges_;
    std::vector<MapFiles::Structure> structures_;
    support::TempFolder data_;
    ResourceManager package_;
    std::vector<Ref<TestModel>> models_;
};

// The function GoogleTest looks for to show a value in a message: x 3, y 4 appears as (3,4).
inline void PrintTo(const Location& cell, std::ostream* out) {
    *out << "(" << cell.Xi << "," << cell.Yi << ")";
}

}  // namespace tarvex::framework
