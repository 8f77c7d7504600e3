#pragma once

#include "base/port/Core.h"
#include "framework/map/Grid.h"
#include "framework/map/TfBuildingExtension.h"
#include "framework/map/models/ChipObject.h"
#include "framework/map/models/ModelCore.h"
#include "framework/world/Speaker.h"

#include <map>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace tarvex::framework {

class MapObject;

/// A chip model that stands on the map over a rectangle of cells. The map holds its buildings; who remembers
/// one for longer than a frame keeps a Ref and asks IsDisposed. A removed one still knows its chips, until
/// the map is loaded anew or goes; without its map `Map` is null.
class TfBuilding : public std::enable_shared_from_this<TfBuilding>, public Speaker {
  public:
    /// What it may be busy with. A game's own ids are below 100.
    struct WorkingModes {
        static constexpr int None = -1, Build = 100, Upgrade = 101;
    };
    struct WorkingData {
        bool Refresh = false;  // it looks different meanwhile
        bool KeepOut = false;  // it can be walked on in another way meanwhile
    };
    /// A place to stand at and where to look there.
    struct Place {
        Point Pos;
        int Dir = -1;
    };

    TfBuilding() = default;
    TfBuilding(const TfBuilding&) = delete;
    TfBuilding& operator=(const TfBuilding&) = delete;
    virtual ~TfBuilding() = default;
    /// Once, by the map that makes it.
    virtual void Init(TfMap* map, int xi, int yi);
    Text ToString() const;

    Text name_ = u"";
    TfMap* Map = nullptr;
    int xi_ = 0, yi_ = 0;  // the anchor: the cell with the greatest x and y
    int frame_ = 0;
    Grid<TfMapChip*> Mapchips;  // that it stands on, the anchor being the last
    std::vector<ChipObject> Objects;
    bool IsDisposed = false;

    // --- Its model -------------------------------------------------------------------------------

    /// False when nothing changes. Makes the objects and the extension anew and takes the balloon away.
    bool SetModelId(int id) { return SetModelId(id, frame_); }
    virtual bool SetModelId(int id, int frame);
    /// Only the picture changes.
    void SetFrame(int frame, bool refresh);

    ModelCore* Core() const noexcept { return core_; }
    int ModelId() const noexcept { return core_ ? core_->Id() : -1; }
    int GetFrame() const noexcept { return frame_; }
    const FrameSet* GetFrameSet() const;
    Seb* GetSeb() const { return port::Checked(core_).GetSeb(); }
    bool Check(ModelCore::Flags flag) const noexcept { return core_ && core_->Check(flag); }
    /// Of the model's record.
    bool Check(std::int64_t bits) const noexcept { return core_ && core_->Check(bits); }
    int GetRotation() const noexcept { return core_ ? core_->GetRotation(frame_) : -1; }
    int GetRotationBase() const noexcept { return core_ ? core_->GetRotationBase() : -1; }
    template <class T>
    T* GetExtension() const {
        return extension_ ? &dynamic_cast<T&>(*extension_) : nullptr;
    }
    /// A new one; null when the model has none.
    std::unique_ptr<TfBuildingExtension> MakeExtension();
    virtual int GetUpkeep() const { return 0; }
    virtual int GetDestructCost() const { return 0; }

    // --- Where it stands -------------------------------------------------------------------------

    Size GetSize() const { return port::Checked(core_).GetSize(frame_); }
    Rect Footprint() const { return FootprintOf(xi_, yi_, GetSize()); }
    TfMapChip* Mapchip() const { return Mapchips.At(Mapchips.Width() - 1, Mapchips.Height() - 1); }
    Location LeftTop() const noexcept { return {xi_ - 1, yi_ - 1}; }
    Location RightBottom() const noexcept { return {xi_, yi_}; }
    /// On the screen.
    Point GetCenter() const;
    int GetHeight() const noexcept { return 0; }
    /// The cells as far as `range` around it.
    Rect GetAroundRect(int range) const;
    /// How many chips and buildings of each model there are around it.
    std::vector<int> GetAroundChips(int range) const;
    /// Tells the buildings around it that something changed here.
    void InfluenceAround(int range);
    void UpdateNeighborCost();

    /// The chips of its footprint; the other one also puts it on them. The map calls both.
    void FindChips();
    void LinkChips();
    void Replace(int xi, int yi, int frame);
    void DestructEnd();

    // --- Its work --------------------------------------------------------------------------------

    int WorkingMode = WorkingModes::None;
    std::int64_t WorkingTimeMax = 0, WorkingTime = 0;
    bool WorkingRealTime = false;  // in milliseconds instead of updates
    int Counter = 0;               // updates since the work began

    /// Makes a mode of the game's own and returns its id.
    static int RegistWork(bool refresh, bool keepOut);
    static void RegistWork(int id, bool refresh, bool keepOut);
    /// Null for None. Throws for an unknown id.
    static const WorkingData* GetWorkingData(int id);

    void StartWorking(int mode, std::int64_t time, bool realtime);
    void CompleteWorking();
    /// Cancelling its construction removes the building.
    void CancelWorking();
    bool IsWorking() const noexcept { return WorkingMode != WorkingModes::None; }
    bool IsConstructing() const noexcept { return WorkingMode == WorkingModes::Build; }
    bool CheckEnable() const noexcept { return !IsConstructing(); }
    /// What lies below it still counts.
    bool IsSpace() const { return !IsConstructing() && port::Checked(core_).CheckSpace(frame_); }

    /// Once a frame, by the map.
    void Update();

    /// Named numbers, which are saved.
    int GetParameter(const Text& key, int defaultValue) const noexcept;
    void SetParameter(const Text& key, int value);
    /// The objects become like their originals, and the named numbers are gone.
    void ResetObjects();

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    // --- Who uses it and who waits ---------------------------------------------------------------
    // A node group of -1 means all of them.

    int GetNodeGroupNum() const { return port::Checked(core_).GetNodeGroupNum(frame_); }
    int GetUsageNodeNum(int nodeGroup) const {
        return port::Checked(core_).GetUsageNodeNum(frame_, nodeGroup);
    }
    int GetQueueNodeNum(int nodeGroup) const {
        return port::Checked(core_).GetQueueNodeNum(frame_, nodeGroup);
    }
    int GetUsageCapacity(int nodeGroup) const {
        return port::Checked(core_).GetUsageCapacity(frame_, nodeGroup);
    }
    const ChipStructure::QueueData* GetQueueData(int nodeGroup) const {
        return port::Checked(core_).GetQueueData(frame_, nodeGroup);
    }

    /// Where a usage node is, or the centre without it.
    Place GetUsagePosition(int nodeGroup, int nodeId) const;
    int GetUsageHeight(int nodeGroup, int nodeId) const;
    /// A place in the line, which is laid out as far as somebody asks: for an object that stands at `start`.
    Place GetQueuePosition(const MapObject* obj, const Point& start, int nodeGroup, int index);
    /// One of the places around the building, or for -1 one in the line.
    Place GetOuterQueuePosition(const MapObject* obj, const Point& start, int nodeGroup,
                                int outerQueueLocation, int outerQueueIndex);
    void RemoveQueuePositions(int nodeGroup, int beginQueueIndex);
    /// The cells around the building, without the corners, and where to look there.
    struct OuterPlace {
        Location Cell;
        int Dir;
    };
    const std::vector<OuterPlace>& OuterQueueLocations() const noexcept { return outerQueueLocations_; }

    /// Counts people, or with `seats` the places that they need.
    int GetStayNum(int nodeGroup, bool onlyArrived, bool seats = false) const;
    /// With `searchTask` also those who have the building still before them.
    int GetQueueNum(int nodeGroup, bool includingStay, bool searchTask = false, bool seats = false) const;
    int GetQueueArrivedNum(int nodeGroup, bool includingStay, bool searchTask = false,
                           bool seats = false) const;
    // The same for the whole building
    int GetStayNum(std::same_as<bool> auto onlyArrived, bool seats = false) const {
        return GetStayNum(-1, onlyArrived, seats);
    }
    int GetQueueNum(std::same_as<bool> auto includingStay, bool searchTask = false,
                    bool seats = false) const {
        return GetQueueNum(-1, includingStay, searchTask, seats);
    }
    int GetQueueArrivedNum(std::same_as<bool> auto includingStay, bool searchTask = false,
                           bool seats = false) const {
        return GetQueueArrivedNum(-1, includingStay, searchTask, seats);
    }
    int GetOuterQueueNum(int nodeGroup, int outerLocation) const;
    /// One more than the last place taken; -1 when nobody is there.
    int GetLastQueueIndex(int nodeGroup) const;
    int GetLastOuterQueueIndex(int nodeGroup, int outerLocation) const;
    /// By their places, those who use it first.
    std::vector<MapObject*> GetQueueObjects(int nodeGroup, bool includingStay) const;
    std::vector<MapObject*> GetQueueObjects(std::same_as<bool> auto includingStay) const {
        return GetQueueObjects(-1, includingStay);
    }
    /// The first of them.
    MapObject* GetQueueObject(int nodeGroup) const;
    MapObject* GetQueueObject(int nodeGroup, int index) const;
    MapObject* GetOuterQueueObject(int nodeGroup, int outerLocation, int index) const;
    std::vector<MapObject*> GetStayObjects(int nodeGroup, bool onlyArrived) const;
    MapObject* GetStayObject(int nodeGroup, bool onlyArrived) const;
    MapObject* GetStayObject(int nodeGroup, int nodeId, bool onlyArrived) const;
    /// By chance one that nobody uses or goes to; 0 when there is none.
    int PickFreeNode(int nodeGroup) const;
    /// Sends them all away.
    void ClearQueue();

    // --- Drawing ---------------------------------------------------------------------------------

    /// What is being drawn for an object.
    struct RenderObjectData {
        TfBuilding* Building;
        int H;
        tarvex::Seb* Seb;
        int Frame;
        framework::DepthLayer DepthLayer;
        float DepthOffset;
        Point Offset;
        ChipObject* Object;

        void Render(Graphics& g) const {
            Building->RenderSeb(g, H, *Seb, Frame, DepthLayer, DepthOffset, Offset);
        }
    };

    /// Its shown objects.
    void RenderObjects(Graphics& g, int h, int frame);
    /// A frame of a sheet as a part of the building.
    void RenderSeb(Graphics& g, int h, Seb& seb, int frame, DepthLayer depthLayer, float depthOffset,
                   const Point& offset);
    void RenderSeb(Graphics& g, float x, float y, float h, Seb& seb, int frame, DepthLayer depthLayer);
    /// The same, mirrored with the building's structure as its objects are.
    void RenderSeb2(Graphics& g, int h, Seb& seb, int frame, DepthLayer depthLayer, float depthOffset,
                    const Point& offset);
    void RenderSeb2(Graphics& g, float x, float y, float h, Seb& seb, int frame, DepthLayer depthLayer);
    /// Mirrored with the frame.
    PointF GetRotatePoint(const PointF& pos) const;
    PointF GetRotateVector(const PointF& vec) const noexcept;
    /// Whether the building hides what is under a point of the screen.
    bool CheckBlindArea(float x, float y) const;

    PointF GetFukidashiPosition() const override;

    /// Its surroundings have changed.
    virtual void UpdateAroundInfluence() {}

  protected:
    virtual void OnUpdate() {}
    virtual void OnBuildEnd() {}
    virtual void OnReplaceBegin(int /*xi*/, int /*yi*/, int /*frame*/) {}
    virtual void OnReplaceEnd() {}
    virtual void OnDestructEnd() {}
    virtual void OnStartWorking(int /*mode*/) {}
    virtual void OnCompleteWorking(int /*mode*/) {}
    virtual void OnCancelWorking() {}
    /// False: the object isn't drawn.
    virtual bool OnRenderObject(Graphics& /*g*/, const Point& /*pos*/, Seb& /*seb*/, int /*frame*/,
                                const RenderObjectData& /*data*/) {
        return true;
    }
    virtual void OnSerialize(OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(InputStream& /*stream*/) {}

  private:
    template <class Building, class Visit>
    static void VisitState(Building& b, const Visit& visit);
    void DrawObject(Graphics& g, const Point& anchor, ChipObject& object);
    WorldComponent* GetFukidashiWorld() const final;
    bool TryFukidashi(const std::function<bool()>& show) final;
    void BuildEnd();
    void RefreshWorld() const;
    void UpdateOuterQueueLocations();
    Place MakeQueuePlace(const MapObject* obj, const Point& start, int nodeGroup, int index);
    Place MakeEntryPlace(const MapObject* obj, const Point& start);
    Place MakeNextPlace(const MapObject* obj, const Point& start, int nodeGroup);

    ModelCore* core_ = nullptr;
    std::unique_ptr<TfBuildingExtension> extension_;
    std::vector<std::pair<Text, int>> values_;  // in the order in which they were set first
    std::int64_t workingLastTime_ = 0;
    std::map<int, std::vector<Place>> queuePositions_;  // by node group, as far as they are laid out
    std::vector<OuterPlace> outerQueueLocations_;
};

}  // namespace tarvex::framework
