#pragma once

#include "base/types/Color.h"
#include "base/types/Dir.h"
#include "framework/map/RouteGroup.h"
#include "framework/map/models/ChipStructure.h"
#include "framework/map/models/ModelCore.h"

#include <array>
#include <limits>
#include <utility>
#include <vector>

namespace tarvex::framework {

class TfBuilding;
class TfMap;
class TfMapChip;
enum class DepthLayer;

/// One model in the stack on a chip.
class Layer {
  public:
    Layer(TfMapChip* mc, int modelId, int frame) noexcept : mc_(mc) { SetModelId(modelId, frame); }

    int ModelId() const noexcept { return modelId_; }  // -1: none
    int Frame() const noexcept { return frame_; }
    /// 16 bits each.
    void SetModelId(int modelId, int frame) noexcept {
        modelId_ = static_cast<std::int16_t>(modelId);
        frame_ = static_cast<std::int16_t>(frame);
    }

    ModelCore* Core() const noexcept;
    /// What lies below it still counts.
    bool IsSpace() const;
    bool Check(ModelCore::Flags flag) const noexcept;
    /// Of the record.
    bool Check(std::int64_t bits) const noexcept;
    const FrameSet* GetFrameSet() const;

  private:
    TfMapChip* mc_;
    std::int16_t modelId_, frame_;
};

/// One cell of a map: a stack of models, the top one first, and maybe a building on it.
class TfMapChip {
  public:
    /// Of a step to a neighbour.
    struct RouteCost {
        std::int16_t Cost = 0;
        std::int16_t ProhibitCost = 0;  // when passage is refused to someone
        std::int16_t PermitCost = 0;    // when it is granted
        std::int8_t ok_ = 0;            // 1 passable, 0 blocked, -1 nobody says
        PassGroups Groups;

        constexpr RouteCost() noexcept = default;
        RouteCost(const ModelCore* core, ChipStructure::Cost cost, PassGroups groups = {}) noexcept;

        constexpr bool OK() const noexcept { return ok_ == 1; }
        constexpr bool Empty() const noexcept { return ok_ == -1; }
    };

    /// What building of several cells stands on the chip decides how deep its halves lie.
    struct DepthInfo {
        static constexpr int kUnset = std::numeric_limits<int>::min();
        int Left = kUnset, Right = kUnset;
        int DepthShift = 0;  // in tenths

        constexpr bool IsEmpty() const noexcept { return Left == kUnset; }
    };

    /// The 3 by 3 parts of a chip that a frame set marks as blocked. Tests false when it marks none.
    struct Obstacles {
        const Grid<bool>* table = nullptr;
        int x = 0, y = 0;  // where the chip begins in the table

        explicit operator bool() const noexcept { return table != nullptr; }
        bool IsBlocked(int dx, int dy) const { return table && table->At(x + dx, y + dy); }
    };

    TfMapChip() = default;
    TfMapChip(TfMap* map, int floor, int xi, int yi) { TfMapChip::Init(map, floor, xi, yi); }
    TfMapChip(const TfMapChip&) = delete;
    TfMapChip& operator=(const TfMapChip&) = delete;
    virtual ~TfMapChip() = default;
    virtual void Init(TfMap* map, int floor, int xi, int yi);
    Text ToString() const;

    TfMap* Map = nullptr;
    DepthInfo Depth;

    // --- Its cell --------------------------------------------------------------------------------

    int Xi() const noexcept { return static_cast<int>(base_ >> 12 & 0xFFF); }
    int Yi() const noexcept { return static_cast<int>(base_ & 0xFFF); }
    int Floor() const noexcept { return static_cast<std::int8_t>(base_ >> 24); }
    /// Only the chip's own numbers change, not its place in the map.
    void SetXi(int xi) noexcept { base_ = Pack(Floor(), xi, Yi()); }
    void SetYi(int yi) noexcept { base_ = Pack(Floor(), Xi(), yi); }
    void SetFloor(int floor) noexcept { base_ = Pack(floor, Xi(), Yi()); }
    Location GetLocation() const noexcept { return {Xi(), Yi()}; }
    /// On the screen.
    int X() const noexcept;
    int Y() const noexcept;
    Point GetCenter() const noexcept;
    float GetDepth(DepthLayer layer) const noexcept;

    // --- What stands on it -----------------------------------------------------------------------

    /// Null without one.
    TfBuilding* GetBuilding() const noexcept { return building_.Get(); }
    void SetBuilding(TfBuilding* building);
    /// The chip is the building's anchor.
    bool IsSubstantialBuilding() const noexcept;
    bool IsConstructing() const noexcept;

    std::vector<Layer>& Layers() noexcept { return layers_; }
    const std::vector<Layer>& Layers() const noexcept { return layers_; }
    int Length() const noexcept { return static_cast<int>(layers_.size()); }
    void PushLayer(int modelId, int frame);
    void PopLayer();
    /// Of the top layer, which is made if need be.
    void SetModelId(int modelId, int frame);

    // What it shows: the building, or else the top layer
    int ModelId() const noexcept;  // -1: nothing
    int Frame() const noexcept;
    ModelCore* Core() const noexcept;
    bool Check(ModelCore::Flags flag) const noexcept;
    bool Check(std::int64_t bits) const noexcept;
    bool CheckSpace() const;
    int GetRotation() const noexcept;  // -1 without a model
    int GetRotationBase() const noexcept;
    const FrameSet* GetFrameSet() const;
    /// Model and frame of the building and the layers, as far down as they can be seen.
    std::vector<std::pair<int, int>> GetOverlapChips() const;
    /// fn(layer) from the top one down to the first that is no space.
    template <class Fn>
    void ForVisibleLayers(Fn&& fn) const {
        for (const Layer& layer : layers_) {
            fn(layer);
            if (!layer.IsSpace()) break;
        }
    }

    // --- Walking ---------------------------------------------------------------------------------

    /// Of the step in a Dir; up to date once the map is loaded.
    const RouteCost& GetRouteCost(int dir) const noexcept { return neighbor_[static_cast<std::size_t>(dir)]; }
    void UpdateNeighborCost();
    bool CheckRoute(int dir) const noexcept { return GetRouteCost(dir).OK(); }
    /// Somebody without groups isn't asked for them.
    bool CheckRoute(int dir, const RouteGroup& routeGroup) const noexcept {
        return CheckRoute(dir) && (routeGroup.Empty() || routeGroup.Contains(GetRouteCost(dir).Groups));
    }
    /// In percent; for the game's own use.
    virtual int GetMoveCost() const { return 100; }
    /// The groups that a step onto the chip is open to.
    PassGroups GetRouteGroup() const;
    Obstacles GetObstacle() const;

    bool GetBorder(int dir) const noexcept;
    /// Nothing happens on the far sides of the map.
    void SetBorder(int dir, bool value) noexcept;

    /// Where things on the chip stand, from the map's table.
    int GetFloorHeight() const;
    /// The same from the models.
    int GetFloorHeight2() const;
    int GetGroundHeight() const;

    // --- Light -----------------------------------------------------------------------------------

    Color SurfaceColor = -1, PointColor = -1;  // -1: unlit
    /// With the light that the model itself gives.
    int GetSurfaceColor(int emissive) const noexcept;

    // --- Changes ---------------------------------------------------------------------------------

    /// After something has been put on it or taken off.
    virtual void BuildEnd(bool skip);
    /// Takes the top layer and the building off.
    virtual void DestructEnd(bool dust);
    /// Takes on the looks that fit the neighbours.
    virtual void Merge();
    /// Tells the buildings around it.
    void InfluenceAround(int range);

    /// From a map file.
    virtual void Load(InputStream& stream);
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

  protected:
    virtual void OnSerialize(OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(InputStream& /*stream*/) {}
    /// May change how much a model raises the floor.
    virtual int OnGetFloorHeight(int /*modelId*/, int floorHeight) const { return floorHeight; }

  private:
    friend class TfMap;

    static constexpr std::uint32_t Pack(int floor, int xi, int yi) noexcept {
        return static_cast<std::uint32_t>(floor << 24 | (xi << 12 & 0xFFF000) | (yi & 0xFFF));
    }
    void ReadLayers(InputStream& stream);
    /// The part of a step's cost that this chip decides: leaving it, or with `enter` coming onto it.
    RouteCost GetNeighborCost(int dir, bool enter) const;
    int GetBuildingHeight() const;
    int GetLayerHeight(const Layer& layer) const;

    std::uint32_t base_ = 0;                         // packed
    bool borderLeft_ = false, borderRight_ = false;  // walls on the left and upper sides
    std::array<RouteCost, Dir::END> neighbor_;
    std::vector<Layer> layers_;
    Ref<TfBuilding> building_;
};

}  // namespace tarvex::framework
