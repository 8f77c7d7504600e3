#pragma once

#include "framework/map/TfMapChip.h"
#include "game/store/map/Building.h"

#include <array>

namespace game {

/// One cell of a store's map.
class MapChip : public TfMapChip {
  public:
    enum Flag : int { FLAG_CLEAN_ON_PROCESS = 1, FLAG_RIVAL = 2 };

    int touchCount_ = 0;  // how often one of its screens was opened
    int anim_frame_ = 0;  // of a present that is being opened
    int brightness_ = 255;
    std::array<int, 10> procession_{};  // who waits here, from the front; -1: free
    FlagSet<Flag> flag_;
    int garbageType_ = 0;  // GarbageManager::GARBAGE_TYPE
    int garbageDate_ = 0;  // CElapsedTime::GetTotalFrame
    int presentId_ = -1;
    int totalUrsolo_ = 0;

    void Init(TfMap* map, int floor, int xi, int yi) override;

    Building* GetBuilding() const noexcept { return static_cast<Building*>(TfMapChip::GetBuilding()); }
    /// What it shows: the building's, or else the top layer's. Null for a bare chip.
    ChipModel* Model() const noexcept { return ModelOf(Core()); }
    /// ChipModel::TYPE_* of that, or -1.
    int Type() const noexcept { return Core() ? Core()->type_ : -1; }
    static ChipModel* ModelOf(const ModelCore* core) noexcept {
        return core ? static_cast<ChipModel*>(core->chipModel_) : nullptr;
    }
    using TfMapChip::Check;
    bool Check(std::int64_t flag, bool all) const noexcept;
    /// The first layer from the top whose model passes test(const ChipModel&), or null.
    template <class Test>
    ChipModel* FindLayer(Test test) const {
        for (const Layer& layer : Layers()) {
            if (ChipModel* model = ModelOf(layer.Core()); model && test(*model)) return model;
        }
        return nullptr;
    }
    bool ChIsIndoor() const;

    bool isRival() const noexcept { return flag_.Has(FLAG_RIVAL); }
    void SetRival(bool rival) noexcept { flag_.Put(FLAG_RIVAL, rival); }

    int GetBrightness() const noexcept;
    /// -1: unlit.
    int GetLigtingColor(int emissiveColor) const noexcept { return GetSurfaceColor(emissiveColor); }

    bool HasGarbage() const noexcept { return garbageType_ != 0; }
    bool HasPresent() const noexcept;
    void AddGarbage(int garbageType, int presentId);
    void RemoveGarbage() noexcept;

    // The strips by which a store grows. Levels are 1 to 4, or 0.
    bool IsExpandMapChip(bool rival = false) const;
    int GetExpandLevel(bool rival = false) const;
    bool IsRivalExpandMapChip() const { return IsExpandMapChip(true); }
    int GetRivalExpandLevel() const { return GetExpandLevel(true); }

  protected:
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;
    int OnGetFloorHeight(int modelId, int floorHeight) const override;
};

}  // namespace game
