#pragma once

#include "base/port/Core.h"
#include "base/types/Point.h"
#include "base/types/Size.h"
#include "framework/data/BaseData.h"
#include "framework/map/Grid.h"
#include "framework/map/models/ChipRotation.h"
#include "framework/map/models/ChipStructure.h"
#include "framework/map/models/IChipModel.h"
#include "framework/map/models/RenderContents.h"

#include <memory>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

namespace tarvex {
class Graphics;
class Image;
class ResourceManager;
class Seb;
}  // namespace tarvex

namespace tarvex::framework {

class TfBuildingExtension;
class TfMap;
class TfMapChip;
struct ChipFolder;
enum class DepthLayer;

/// How a model is lit: not, in one colour, or by colours that run from corner to corner.
enum class ShadeStyles { None, Surface, Point };

/// What the tile map knows about a chip model. Made when the game's tables are loaded; lives for the whole
/// run. A frame of 10000 or more is mirrored.
class ModelCore {
  public:
    enum class Flags : int {
        Lowest = 1,  // lies flat on the ground
        Destructible = 2,
        Building = 4,
        NonStatics = 8,
        NonDynamics = 16,
        Closed = 32,      // in front of what stands on its cells
        Underlayer = 64,  // below everything
        ShowConstructGround = 128,
    };
    struct RandomFrame {
        int Frame, Weight;
    };

    /// `frames`: the first one is the model's. `spaces`: see spaceFrames_.
    ModelCore(const Text& folder, IChipModel& chipModel, int type, int seb, std::span<const int> frames,
              int widthNum, int heightNum, std::vector<int> spaces = {},
              std::optional<ChipRotation> rotation = std::nullopt);
    ModelCore(const ModelCore&) = delete;
    ModelCore& operator=(const ModelCore&) = delete;
    ~ModelCore();

    void SetFlag(Flags flag, bool on) noexcept;
    void SetRoute(std::span<const int> groups, int costOK, int costNG) noexcept;
    void SetEditor(int displayFrame, std::vector<RandomFrame> randomFrames, int fillInterval);
    void SetBuildInfo(std::int64_t buildTime, bool realtime) noexcept;

    ChipFolder* const folder_;
    IChipModel* chipModel_;  // null once the tables were loaded anew without it
    int type_;               // -1: none
    int editorFrame_ = 0;
    int seb_;  // -1: it has no sheet
    int frame_;
    std::vector<RandomFrame> random_;  // for new buildings
    int fillInterval_ = 0;
    std::optional<ChipRotation> rotation_;
    Size size_;                     // in cells, in the direction that it is made for
    std::vector<int> spaceFrames_;  // in which it lets through what lies below; -1 alone: in all
    PassGroups moveGroups_;
    int moveCostOK_ = 0, moveCostNG_ = 0;
    Flags coreFlag_{};
    std::int64_t buildTime_ = 0;
    bool isBuildRealtime_ = false;
    bool isMergeable_ = false;
    /// Makes what the buildings of this model have beside them, or null.
    std::unique_ptr<TfBuildingExtension> (*typeExtension_)() = nullptr;

    /// Makes the models of all tables; DataManager calls it when they are loaded.
    static void MakeAll();
    /// Tells the models which of them are in a merge set.
    static void UpdateMergeables();

    // --- The record ------------------------------------------------------------------------------

    IChipModel& GetChipModel() const noexcept { return *chipModel_; }
    BaseData& Record() const noexcept { return chipModel_->Record(); }
    int Id() const noexcept { return Record().id_; }
    const Text& Name() const noexcept { return Record().name_; }
    bool Check(Flags flag) const noexcept {
        return (static_cast<int>(coreFlag_) & static_cast<int>(flag)) != 0;
    }
    /// Of the record.
    bool Check(std::int64_t bits) const noexcept { return Record().Check(bits); }

    ResourceManager* GetResource() const { return chipModel_->GetResource(seb_); }
    /// Those of that package; none without it.
    std::span<const Ref<Image>> GetImageList() const;
    /// Null for a model without a sheet. A missing one throws.
    Seb* GetSeb() const;
    /// A sheet of the model's package by its number, or the model's own for -1. Null when there is none.
    Seb* GetSeb(int seb) const;

    // --- Its cells -------------------------------------------------------------------------------

    /// In cells; turned by a quarter or mirrored it has its sides exchanged.
    Size GetSize(int frame) const noexcept {
        return IsSwapped(frame) ? Size(size_.Height, size_.Width) : size_;
    }
    bool IsSwapped(int frame) const noexcept;
    /// The Dir that the frame shows, or -1.
    int GetRotation(int frame) const noexcept;
    /// The Dir that the model is made for, or -1.
    int GetRotationBase() const noexcept;
    int GetRotationNum() const noexcept;
    bool CheckRotate() const noexcept { return GetRotationNum() > 1; }
    int GetRotationFrame(int dir) const;
    bool GetRotationFlip(int dir) const;
    bool CheckSpace(int frame) const;

    /// Null before the folder's structures are loaded.
    ChipStructure* Structure() const noexcept;
    bool Passing() const noexcept;
    const FrameSet* GetFrameSet(int frame) const;

    /// The places of a node group, none for groups that it doesn't have.
    using Nodes = std::span<const ChipStructure::ChipNode>;
    using NodeType = ChipStructure::NodeType;
    int GetNodeGroupNum(int frame) const;
    Nodes GetUsageNodes(int frame, int nodeGroup) const {
        return GetNodes(frame, NodeType::Usage, nodeGroup);
    }
    Nodes GetQueueNodes(int frame, int nodeGroup) const {
        return GetNodes(frame, NodeType::Queue, nodeGroup);
    }
    int GetUsageNodeNum(int frame, int nodeGroup) const {
        return static_cast<int>(GetUsageNodes(frame, nodeGroup).size());
    }
    int GetQueueNodeNum(int frame, int nodeGroup) const {
        return static_cast<int>(GetQueueNodes(frame, nodeGroup).size());
    }
    int GetUsageCapacity(int frame, int nodeGroup) const;
    /// By the id of the node; null for none.
    const ChipStructure::ChipNode* GetUsageNode(int frame, int nodeGroup, int nodeId) const {
        return FindNode(GetUsageNodes(frame, nodeGroup), nodeId);
    }
    const ChipStructure::ChipNode* GetQueueNode(int frame, int nodeGroup, int nodeId) const {
        return FindNode(GetQueueNodes(frame, nodeGroup), nodeId);
    }
    const ChipStructure::QueueData* GetQueueData(int frame, int nodeGroup) const;

    // --- Drawing: the position is that of the anchor cell; h lifts the model ---------------------

    /// By which chip a picture is lit, none leaving it as it is, and which half is drawn; both may be.
    struct Shading {
        const TfMapChip* mc = nullptr;
        ShadeStyles style = ShadeStyles::None;
        bool left = true, right = true;
    };

    /// A picture of it by itself. Anchors are those of Graphics; `ground` lies under each of its cells.
    void Draw(Graphics& g, float x, float y, float h, int frame, const TfMap& map, int anchor,
              const ModelCore* ground, bool drawObjects) {
        Draw(g, {x, y, h}, frame, map, anchor, ground, drawObjects, {});
    }
    /// The halves are those of a picture that is lit from corner to corner.
    void Draw(Graphics& g, PointF pos, int frame, const TfMap& map, int anchor, const ModelCore* ground,
              bool drawObjects, const Shading& shading);
    /// A line of its sheet, or all of them for -1, lit from corner to corner by a chip and its neighbours.
    void DrawShadeChip(Graphics& g, float x, float y, const TfMapChip& mc, int frame, int line, bool left,
                       bool right);
    /// Where to draw the frame so that its rectangle lies at (x, y) by the anchor.
    Point GetDrawPosition(const Graphics& g, int x, int y, int frame, const TfMap& map, int anchor) const;
    /// The whole frame on a chip, at the present depth.
    void DrawShading(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles shadeStyle,
                     int emissiveColor);

    /// On a chip, at the chip's depth. `offset` moves it.
    void Render(Graphics& g, const TfMapChip& mc, float h, int frame, const Point& offset,
                bool renderObjects) {
        RenderShading(g, mc, h, frame, ShadeStyles::None, 0, offset, renderObjects);
    }
    void RenderShading(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles shadeStyle,
                       int emissiveColor, const Point& offset, bool renderObjects);
    /// Anywhere.
    void Render(Graphics& g, float x, float y, float h, int frame, const TfMap& map, bool renderObjects) {
        Render(g, x, y, h, frame, map, {}, Point(), renderObjects);
    }
    void Render(Graphics& g, float x, float y, float h, int frame, const TfMap& map, const Shading& shading,
                const Point& offset, bool renderObjects);
    /// Another sheet's frame, cut and sorted like the model in `modelFrame`.
    void RenderSeb(Graphics& g, float x, float y, float h, int modelFrame, Seb& seb, int frame,
                   const TfMap& map, DepthLayer depthLayer, float depthOffset);
    /// Set while a building draws its objects, which follow its structure when it is turned.
    static inline bool RenderObject = false;

    DepthLayer GetDepthLayer() const noexcept;
    /// Null without a sheet. `front`: cut along the front edges.
    const RenderContents* GetRenderContents(const TfMap& map, int frame, bool front);
    /// The depths of the left and right half of each cell, relative to the anchor; the same.
    struct HalfDepths {
        int Left = 0, Right = 0;
    };
    const Grid<HalfDepths>* GetRenderDepth(const TfMap& map, int frame, bool front);

  private:
    struct Slices {
        RenderContents contents;
        Grid<HalfDepths> depths;
    };

    Nodes GetNodes(int frame, NodeType type, int nodeGroup) const;
    static const ChipStructure::ChipNode* FindNode(Nodes nodes, int id) noexcept;

    void DrawGround(Graphics& g, const PointF& pos, const Size& size, const TfMap& map) const;
    void DrawWithObjects(Graphics& g, Seb& seb, const PointF& pos, int frame, const TfMap& map);
    void RenderHalves(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles shadeStyle,
                      const Point& offset, bool renderObjects);
    static void DrawLines(Graphics& g, Seb& seb, float x, float y, int frame, int start, int length,
                          const Shading& shading);
    static void DrawShadeChip(Graphics& g, const Seb& seb, float x, float y, int frame, int line,
                              const Shading& shading);
    /// False when the surface of the chip changes nothing; else the caller pops the blend mode.
    static bool PushLight(Graphics& g, const TfMapChip& mc, ShadeStyles style, int emissiveColor);

    /// Null without a sheet.
    const Slices* GetSlices(const TfMap& map, int frame, bool front);
    std::unique_ptr<Slices> MakeSlices(const TfMap& map, Seb& seb, int frame, bool swapped, bool front) const;

    mutable std::vector<std::uint8_t> spaceTable_;  // by frame, made when it is first asked for
    std::vector<std::unique_ptr<Slices>> slices_;   // the same, by side, orientation and frame
};

}  // namespace tarvex::framework
