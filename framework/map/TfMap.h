#pragma once

#include "base/port/Core.h"
#include "base/types/Padding.h"
#include "framework/map/BuildingOwner.h"
#include "framework/map/Cursor.h"
#include "framework/map/Door.h"
#include "framework/map/Grid.h"
#include "framework/map/LightMap.h"
#include "framework/map/MapLot.h"
#include "framework/map/MapSetting.h"
#include "framework/map/TfBuilding.h"
#include "framework/map/TfFloor.h"
#include "framework/map/TfStage.h"
#include "framework/map/models/ChipFolder.h"
#include "framework/world/WorldMap.h"

#include <array>
#include <exception>
#include <memory>
#include <unordered_map>
#include <vector>

namespace tarvex::framework {

class RouteMap;

/// The tile map: a world object with floors of chips, the buildings on them, and all that is worked out from
/// both. Games derive theirs from TfMapOf, which knows their own chips and buildings.
///
/// Whoever changes several cells holds a MapBatch meanwhile: each change is reported, and the report works
/// out the changed area anew.
class TfMap : public WorldMap {
  public:
    static constexpr int ONE_STEP_COST = 10;
    static constexpr int DEPTH_CELL = 10, DEPTH_CELL_PADDING = 2;
    /// From one diagonal to the next, in the deluxe mode.
    static constexpr int DEPTH_BAND = DEPTH_CELL + 2 * DEPTH_CELL_PADDING;

    explicit TfMap(int flag = Flags::All);
    ~TfMap() override;

    // --- Loading ---------------------------------------------------------------------------------

    /// A map file of a resource folder. One that can't be read leaves the map unloaded; after a failure of
    /// Setup it counts as loaded.
    void Load(const Text& folder, const Text& file);
    /// Throws when the folder can't be read or lacks one of the map files.
    static void RequireFiles(const Text& folder, const std::vector<Text>& files);
    /// Makes a map that has been loaded or restored ready. A restored one is set up when the whole save has
    /// been read.
    void Setup(int stage);
    /// A table in the folder's archive, [line][group][item]: lines of groups ("@") of items ("&") of two
    /// numbers.
    using TextTable = std::vector<std::vector<std::vector<std::array<int, 2>>>>;
    static TextTable LoadText(const Text& folder, const Text& file);

    const Text& FolderName() const noexcept { return folder_->Name; }
    const Text& FileName() const noexcept { return file_; }
    ChipFolder& Folder() const noexcept { return *folder_; }
    int StageNo = 0;
    bool IsLoading() const noexcept { return isLoading_; }
    /// The chips and buildings are there.
    bool IsLoaded() const noexcept { return isLoaded_; }
    /// So is all the rest, the routes and the light among it.
    bool IsSetuped() const noexcept { return isSetuped_; }

    MapSetting Setting;
    const ViewMode& GetViewMode() const noexcept { return Setting.ViewMode; }
    DepthModes DepthMode() const noexcept { return Setting.DepthMode; }
    /// The package with the chips' sheet of that number.
    virtual ResourceManager* GetResource(int /*seb*/) const { return nullptr; }

    MapLot Lot;
    std::unique_ptr<RouteMap> Route;
    std::unique_ptr<LightMap> Light;
    bool IgnoreFukidashi = false;  // buildings say nothing

    // --- Chips and buildings by cell -------------------------------------------------------------

    int Width() const noexcept { return chips_->Width(); }
    int Height() const noexcept { return chips_->Height(); }
    bool CheckDataRange(int xi, int yi) const noexcept { return chips_->Contains(xi, yi); }
    bool CheckDataRange(const Location& cell) const noexcept { return CheckDataRange(cell.Xi, cell.Yi); }
    /// Those of the first floor.
    const Grid<TfMapChip*>& GetMapchips() const noexcept { return *chips_; }
    /// Null outside the map.
    TfMapChip* GetChipFromLocation(int xi, int yi) const noexcept {
        return CheckDataRange(xi, yi) ? (*chips_)[yi][xi] : nullptr;
    }
    TfMapChip* GetChipFromLocation(const Location& cell) const noexcept {
        return GetChipFromLocation(cell.Xi, cell.Yi);
    }
    /// The caller knows that the cell lies on the map.
    TfMapChip* GetMapchip(int xi, int yi) const noexcept { return (*chips_)[yi][xi]; }
    /// fn(chip) for the chips in an area, row by row. Cells outside the map are left out.
    template <class Fn>
    void ForChips(const Rect& area, Fn&& fn) const {
        ForCells(area, [&](int xi, int yi) {
            if (TfMapChip* chip = GetChipFromLocation(xi, yi)) fn(*chip);
        });
    }
    Rect WholeMap() const noexcept { return {0, 0, Width(), Height()}; }
    bool CheckLot(int xi, int yi) const noexcept { return Lot.Get(xi, yi); }
    /// The cells as far as `range` around a model.
    Rect GetAroundRect(const ModelCore& model, int frame, int xi, int yi, int range) const noexcept;

    /// All of them, in the order in which they were built.
    const std::vector<Ref<TfBuilding>>& AllBuildings() const noexcept { return buildings_.All(); }
    /// A list for the game, which the map only saves.
    std::vector<Ref<TfBuilding>>& GetUpdateBuildings() noexcept { return updateBuildings_; }
    /// -1 for one that isn't on the map; the index by which it is saved.
    int IndexOf(const TfBuilding* building) const noexcept;
    /// Null for -1; throws for any other index without a building.
    TfBuilding* GetBuildingAt(int index) const;
    /// How many there are of a model.
    int GetModelNum(int modelId, bool ignoreConstructing) const;

    // --- Cells and points on the screen ----------------------------------------------------------

    int SIZE_W() const noexcept { return GetViewMode().ChipSize.Width; }
    int SIZE_H() const noexcept { return GetViewMode().ChipSize.Height; }
    Point GetCellPosition(int xi, int yi) const noexcept { return GetViewMode().GetCellPosition(xi, yi); }
    Point GetCellPosition(const Location& cell) const noexcept { return GetCellPosition(cell.Xi, cell.Yi); }
    Point GetCellCenter(int xi, int yi) const noexcept { return GetViewMode().GetCellCenter(xi, yi); }
    Point GetCellCenter(const Location& cell) const noexcept { return GetCellCenter(cell.Xi, cell.Yi); }
    Location GetCellLocation(float x, float y, bool touch) const override;
    Location GetCellLocation(const PointF& pos, bool touch = false) const {
        return GetCellLocation(pos.X, pos.Y, touch);
    }
    PointF GetCellLocationF(float x, float y) const noexcept { return GetViewMode().GetCellLocationF(x, y); }
    PointF GetCellLocationF(const PointF& pos) const noexcept { return GetCellLocationF(pos.X, pos.Y); }
    /// Null outside the map.
    TfMapChip* GetChip(float x, float y) const noexcept;
    int GetFloorHeight(float x, float y) const override;
    int GetGroundHeight(float x, float y) const;

    /// A cell and one of its 3 by 3 parts.
    struct GridCell {
        Location Cell, Part;
    };
    GridCell GetGridLocation(const PointF& pos) const noexcept;
    PointF GetGridPosition(const Location& cell, const Location& part) const noexcept;
    PointF GetGridCenter(const Location& cell, const Location& part) const noexcept;

    const framework::Cursor& GetCursor() const noexcept { return cursor_; }
    Location GetCursorLocation() const { return cursor_.GetLocation(); }
    bool CheckCursorDataRange() const { return cursor_.IsValid(); }
    /// Whether a touch hits one of the cells or a little around them.
    bool CheckCellTouch(int xi, int yi, int width, int height, float tx, float ty) const;

    /// The Dir of a move on the screen, or -1.
    int GetDirect(float vx, float vy) const override;
    /// How long a walk over that many cells takes.
    int GetMoveFrames(int distance, float speed) const noexcept;

    /// What the camera may show: all of the map, unless something else is set.
    Rect ViewRange() const noexcept;
    void SetViewRange(const MapLot& lot, const Padding& padding);
    void SetViewRange(std::span<TfMapChip* const> mapchips, const Padding& padding);
    void SetViewRange(int x, int y, int width, int height);
    void ApplyViewRange();

    // --- Depths, heights and walls ---------------------------------------------------------------

    int GetDepthOffset(DepthLayer layer) const noexcept;
    float GetDepthLocation(int xi, int yi, DepthLayer layer) const noexcept;
    float GetDepthLocation(const Location& cell, DepthLayer layer) const noexcept {
        return GetDepthLocation(cell.Xi, cell.Yi, layer);
    }
    float GetDepthPosition(const PointF& pos) const override;
    /// Of something that reaches to both sides.
    float GetDepthPosition(const PointF& pos, float radius) const;
    bool IsDeluxDepth() const override { return DepthMode() == DepthModes::Delux; }
    void UpdateDepthMap() { UpdateDepthMap(WholeMap()); }
    void UpdateDepthMap(const Rect& area);
    /// For chips of one's own, on which large models lie as layers.
    static void UpdateDepthMap(const TfMap& map, const Grid<TfMapChip*>& mapchips);

    void UpdateFloorHeight() { UpdateFloorHeight(WholeMap()); }
    void UpdateFloorHeight(const Rect& area);
    void ResetMapchipBorder() { ResetMapchipBorder(WholeMap()); }
    void ResetMapchipBorder(const Rect& area);

    void UpdateNeighborRouteCost() { UpdateNeighborRouteCost(WholeMap()); }
    /// Of the area and of the cells beside it.
    void UpdateNeighborRouteCost(const Rect& area);

    // --- Building --------------------------------------------------------------------------------

    /// Puts a model on the map: a building with its anchor at the cell, or a layer of the chip there. Without
    /// a frame it has the model's own or a random one of it. `skip`: the building is ready at once. Returns
    /// the chip. Models and cells that aren't there throw, and nothing changes.
    TfMapChip* Build(int buildId, int xi, int yi, bool skip);
    virtual TfMapChip* Build(int buildId, int xi, int yi, int frame, bool skip);
    /// Removes the building on the chip, or its top layer.
    virtual void Destruct(TfMapChip& chip);
    /// Moves the building or the top layer. Frame -1: as before.
    virtual TfMapChip* Replace(int fromXi, int fromYi, int toXi, int toYi, int frame);
    /// Moves all that a cell holds.
    virtual TfMapChip* ReplaceAll(int fromXi, int fromYi, int toXi, int toYi);

    /// The model for a cell where nothing is left, or -1.
    int GetDefaultGround(int xi, int yi) const { return OnGetDefaultGround(xi, yi); }

    /// The frame that a model would take on between others, given as [y][x] with itself in the middle; -1:
    /// none.
    int GetMerge(int modelId, const std::array<std::array<int, 3>, 3>& aroundModelId);
    void MergeAround(int xi, int yi);
    /// Whether a layer of a chip, or for -1 the building on it, is a match for a model of a merge set.
    virtual bool OnMapChipMergeVerification(const MergeChipSet& data, int modelId, MergeVerifyType type,
                                            const TfMapChip& mc, int layer) const;

    // --- Reports of changes ----------------------------------------------------------------------

    struct MapChangeInfo {
        Rect Area = Rect::Null;
        std::vector<int> AddModels, RemoveModels;
    };

    /// Better: `MapBatch batch(map);`
    void BeginUpdate();
    void EndUpdate();
    bool IsUpdating() const noexcept { return isUpdating_; }
    /// Widens the open batch, or is reported at once.
    void AddUpdateArea(const Rect& area);
    void MapChanged() { MapChanged(WholeMap()); }
    void MapChanged(const Rect& area);
    /// Null unless a change is being reported.
    const MapChangeInfo* GetMapChangeInfo() const noexcept { return mapChangeInfo_; }

    /// It is told of it once, soon.
    void AddInfluence(TfBuilding& building);
    /// Redraws the pictures of the world.
    void RefreshWorld() const;

    // --- Doors -----------------------------------------------------------------------------------

    const std::vector<Ref<Door>>& Doors() const noexcept { return doors_; }
    /// From point to point. Returns its id.
    std::int64_t AddDoor(TfBuilding* build, const PointF& p1, const PointF& p2, float range, const Text& arg);
    void RemoveDoor(std::int64_t id);
    void RemoveDoors(const TfBuilding& build);
    void ClearDoors();
    /// Null for none.
    Ref<Door> GetDoor(std::int64_t id) const noexcept;
    /// Somebody is walking through a door; `frame` counts from 0.
    virtual void OnDoorEnter(MapObject& /*obj*/, std::int64_t /*doorId*/, TfBuilding* /*build*/,
                             const Text& /*arg*/, const PointF& /*p1*/, const PointF& /*p2*/, int /*frame*/) {
    }

    // --- Drawing ---------------------------------------------------------------------------------

    /// One model to draw in the static or the dynamic pass.
    struct RenderChip {
        TfMapChip* Chip;
        IChipModel* Model;
        int Frame;  // of a layer; a building has its own
        int GroundHeight;
        int FloorHeight;
        Ref<TfBuilding> Building;  // null for a layer
        float DepthOffset;
    };
    /// After those of the map, until these are made anew.
    void AddRenderChip(bool isStatic, RenderChip entry);
    /// They are made anew in the next pass.
    virtual void ClearRenderChips();
    /// Draws those of one pass.
    void RenderMapchips(Graphics& g, bool statics);

  protected:
    void OnDraw(Graphics& g) override;
    void OnStaticRender(Graphics& g) override;
    void OnDynamicRender(Graphics& g) override;
    void OnUpdate() override;
    void SerializeLocal(OutputStream& stream) const override;
    void DeserializeLocal(InputStream& stream) override;

    virtual std::unique_ptr<TfFloor> NewFloor() const = 0;
    virtual Ref<TfBuilding> NewBuilding() const = 0;

    virtual void OnSettingLoaded() {}
    /// After Load alone, and after each loading or restoring.
    virtual void OnInitialLoad() {}
    virtual void OnLoaded() {}
    virtual void OnSetup(int /*stage*/) {}
    virtual void OnMapChanged(const Rect& /*area*/) {}
    virtual void UpdateViewRange() {}
    virtual void UpdateModelTable();
    virtual int OnGetDefaultGround(int /*xi*/, int /*yi*/) const { return -1; }

    virtual void OnPreStaticRender(Graphics& /*g*/) {}
    virtual void OnPostStaticRender(Graphics& /*g*/) {}
    virtual void OnPreDynamicRender(Graphics& /*g*/) {}
    virtual void OnPostDynamicRender(Graphics& /*g*/) {}
    virtual void RenderMapChip(Graphics& g, const RenderChip& entry, int frame, bool statics) = 0;

    std::vector<std::vector<Ref<TfBuilding>>> modelTable_;         // by model id
    std::array<std::vector<Ref<TfBuilding>>, 64> modelTypeTable_;  // by the type of the model
    /// The buildings whose record has one of the bits.
    const std::vector<Ref<TfBuilding>>& BuildingsByFlag(std::int64_t flag);

  private:
    friend class TfBuilding;
    friend class TfMapChip;

    static JarInflater OpenArchive(const Text& folder);
    static Ref<ByteArrayInputStream> OpenFile(const JarInflater& archive, const Text& folder,
                                              const Text& file);
    void OpenFolder(const JarInflater& archive, const Text& folder, const Text& file);
    void LoadFile(const JarInflater& archive);
    template <class Map, class Visit>
    static void VisitBlock(Map& map, int version, const Visit& visit);
    /// What a save doesn't hold: the buildings of the doors, the chips of the buildings.
    void LinkRestored();
    /// Forgets the buildings, before their chips go.
    void Clear();
    void MakeFloors(int count, int width, int height);

    // These throw when one isn't there.
    ModelCore& NeedCore(int modelId) const;
    void NeedCells(const Rect& cells) const;
    /// One of the model's random frames, mirrored as the given one, which stays when it has none.
    static int PickFrame(const ModelCore& core, int frame);
    /// On a chip without layers.
    void BuildGround(TfMapChip& chip);
    /// fn(building) for those that stand at least partly in an area.
    template <class Fn>
    void ForBuildings(const Rect& area, Fn&& fn) const;
    void RemoveBuilding(TfBuilding& building);

    void StampDepths(const Grid<TfMapChip*>& chips, ModelCore& core, int frame, const Location& anchor,
                     bool constructing) const;
    void Report(const Rect& area);
    void TellInfluence();
    int FloorHeightOf(const TfMapChip& chip);
    template <class Test>
    void EraseDoors(Test test);

    using RenderHook = void (TfMap::*)(Graphics& g);
    void RenderPass(Graphics& g, bool statics, RenderHook begin, RenderHook end);
    void DropRenderChips() noexcept;
    void CollectRenderChips();
    void CollectRenderChips(TfMapChip& chip);

    ChipFolder* folder_;
    Text file_;
    bool isLoading_ = false, isUpdating_ = false, isLoaded_ = false, isSetuped_ = false;

    std::vector<TfStage> stages_;
    std::vector<std::unique_ptr<TfFloor>> floors_;
    const Grid<TfMapChip*>* chips_;  // those of the first floor
    Grid<int> floorHeight_;
    struct FlagList {
        std::vector<Ref<TfBuilding>> buildings;
        bool valid = false;
    };
    std::unordered_map<std::int64_t, FlagList> modelFlagTable_;
    BuildingOwner buildings_;
    std::vector<Ref<TfBuilding>> updateBuildings_;
    std::vector<Ref<TfBuilding>> influenceBuildings_;

    int beginUpdateCount_ = 0;
    Rect updateArea_ = Rect::Null;  // of the open batch
    std::vector<int> updateBuildModels_, updateDestructModels_;
    const MapChangeInfo* mapChangeInfo_ = nullptr;

    std::vector<Ref<Door>> doors_;
    std::int64_t doorId_ = 0;  // of the next one
    framework::Cursor cursor_{*this};
    Rect viewRange_ = Rect::Null;
    Padding viewPadding_ = Padding::Null;

    std::vector<RenderChip> staticRenderChips_, dynamicRenderChips_;
    bool renderChipsValid_ = false;
};

/// The changes to a map while this lives are reported together.
class [[nodiscard]] MapBatch {
  public:
    explicit MapBatch(TfMap& map) : map_(map) { map_.BeginUpdate(); }
    MapBatch(const MapBatch&) = delete;
    MapBatch& operator=(const MapBatch&) = delete;
    /// Throws what the report throws, unless an error is on its way already.
    ~MapBatch() noexcept(false);

  private:
    TfMap& map_;
    const int exceptions_ = std::uncaught_exceptions();
};

}  // namespace tarvex::framework
