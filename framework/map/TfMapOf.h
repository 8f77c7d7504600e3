#pragma once

#include "framework/map/TfMap.h"
#include "framework/world/WorldComponent.h"

#include <iterator>

namespace tarvex::framework {

/// A list of buildings as what they are in the game: `for (Building* b : map.Buildings())`.
/// The list may change meanwhile: the walk goes on with what followed.
template <class T>
class ListOf {
    using Item = Ref<TfBuilding>;

  public:
    class Iterator {
      public:
        using value_type = T*;
        using difference_type = std::ptrdiff_t;

        Iterator() = default;
        explicit Iterator(const std::vector<Item>* list) noexcept : list_(list) { MoveTo(0); }
        T* operator*() const noexcept { return current_; }
        Iterator& operator++() noexcept {
            MoveTo(At(index_) == current_ ? index_ + 1 : FindNext());
            return *this;
        }
        void operator++(int) noexcept { ++*this; }
        bool operator==(std::default_sentinel_t) const noexcept { return !current_; }

      private:
        T* At(std::size_t index) const noexcept {
            return index < list_->size() ? ListOf::Cast((*list_)[index]) : nullptr;
        }
        void MoveTo(std::size_t index) noexcept {
            index_ = index, current_ = At(index), next_ = At(index + 1);
        }
        std::size_t FindNext() const noexcept {
            for (std::size_t i = 0; i < list_->size(); ++i) {
                if (At(i) == current_) return i + 1;
                if (At(i) == next_) return i;
            }
            return index_;
        }

        const std::vector<Item>* list_ = nullptr;
        std::size_t index_ = 0;
        T *current_ = nullptr, *next_ = nullptr;
    };

    explicit ListOf(const std::vector<Item>& list) noexcept : list_(&list) {}
    Iterator begin() const noexcept { return Iterator(list_); }
    std::default_sentinel_t end() const noexcept { return {}; }
    int Size() const noexcept { return static_cast<int>(list_->size()); }
    bool IsEmpty() const noexcept { return list_->empty(); }
    T* operator[](int index) const { return Cast(port::At(*list_, index)); }
    std::vector<T*> Copy() const {
        std::vector<T*> copy;
        copy.reserve(list_->size());
        for (T* object : *this)
            copy.push_back(object);
        return copy;
    }

  private:
    static T* Cast(const Item& item) noexcept { return static_cast<T*>(item.Get()); }

    const std::vector<Item>* list_;
};

/// The tile map over a game's own chips, buildings and chip models.
template <class MapChipT, class BuildingT, class ChipModelT>
class TfMapOf : public TfMap {
  public:
    using TfMap::TfMap;

    /// Of the first floor. Throws outside the map.
    MapChipT* Mapchip(int xi, int yi) const { return Cast(GetMapchips().At(xi, yi)); }
    /// Null outside the map.
    MapChipT* GetMapChipFromLocation(int xi, int yi) const noexcept {
        return Cast(GetChipFromLocation(xi, yi));
    }
    /// Null without a building.
    BuildingT* GetBuildingFromLocation(int xi, int yi) const noexcept {
        return BuildingOf(GetChipFromLocation(xi, yi));
    }
    /// Under a point of the screen; with `touch` the floor that is seen there.
    MapChipT* GetMapChip(float x, float y) const noexcept {
        return Cast(GetChip(static_cast<float>(ToInt(x)), static_cast<float>(ToInt(y))));
    }
    BuildingT* GetBuilding(float x, float y) const noexcept { return BuildingOf(GetMapChip(x, y)); }
    MapChipT* GetCell(float x, float y, bool touch) const {
        return Cast(GetChipFromLocation(GetCellLocation(x, y, touch)));
    }
    MapChipT* GetCell(const PointF& pos, bool touch) const { return GetCell(pos.X, pos.Y, touch); }

    using BuildingList = ListOf<BuildingT>;
    /// In the order in which they were built.
    BuildingList Buildings() const noexcept { return BuildingList(AllBuildings()); }
    BuildingList GetModelMapChips(int modelId) const { return BuildingList(port::At(modelTable_, modelId)); }
    BuildingList GetTypeMapChips(int type) const { return BuildingList(port::At(modelTypeTable_, type)); }
    BuildingList GetBuildings(std::int64_t flag) { return BuildingList(BuildingsByFlag(flag)); }

    // Those of the map's world
    Ref<WorldObject> GetObject(std::int64_t id) const { return Checked(World).GetObject(id); }
    template <class T>
    Ref<T> GetObject(std::int64_t id) const {
        return Checked(World).template GetObject<T>(id);
    }
    template <class T>
    Ref<T> GetObject() const {
        return Checked(World).template GetObject<T>();
    }
    template <class T>
    WorldList<T> GetObjects() const {
        return Checked(World).template GetObjects<T>();
    }

    // What the routes say for a MapObject on this map, from where it stands
    auto GetNearBuildings(const auto& obj, const auto& buildings, int seekMax) const {
        return obj.GetNearBuildings(buildings, seekMax);
    }
    auto GetPassableBuildings(const auto& obj, const auto& buildings, int seekMax) const {
        return obj.GetPassableBuildings(buildings, seekMax);
    }

  protected:
    std::unique_ptr<TfFloor> NewFloor() const override { return std::make_unique<TfFloorOf<MapChipT>>(); }
    Ref<TfBuilding> NewBuilding() const override { return Make<BuildingT>(); }

    /// A layer of a chip, or the building on it. The models of a chip come from the top one down.
    virtual void OnStaticRenderMapChip(Graphics& /*g*/, MapChipT& /*chip*/, ChipModelT& /*model*/,
                                       int /*frame*/, int /*groundHeight*/, int /*floorHeight*/,
                                       BuildingT* /*building*/) {}
    virtual void OnDynamicRenderMapChip(Graphics& /*g*/, MapChipT& /*chip*/, ChipModelT& /*model*/,
                                        int /*frame*/, int /*groundHeight*/, int /*floorHeight*/,
                                        BuildingT* /*building*/) {}

  private:
    static MapChipT* Cast(TfMapChip* chip) noexcept { return static_cast<MapChipT*>(chip); }
    static BuildingT* BuildingOf(const TfMapChip* chip) noexcept {
        return chip ? static_cast<BuildingT*>(chip->GetBuilding()) : nullptr;
    }
    void RenderMapChip(Graphics& g, const RenderChip& entry, int frame, bool statics) final {
        const auto draw = statics ? &TfMapOf::OnStaticRenderMapChip : &TfMapOf::OnDynamicRenderMapChip;
        (this->*draw)(g, *Cast(entry.Chip), static_cast<ChipModelT&>(*entry.Model), frame, entry.GroundHeight,
                      entry.FloorHeight, static_cast<BuildingT*>(entry.Building.Get()));
    }
};

}  // namespace tarvex::framework
