#pragma once

#include "framework/map/TfMapChip.h"

#include <vector>

namespace tarvex::framework {

/// One level of a map. The chips stay where they are until it is initialised again.
class TfFloor {
  public:
    TfFloor() = default;
    TfFloor(const TfFloor&) = delete;
    TfFloor& operator=(const TfFloor&) = delete;
    virtual ~TfFloor() = default;

    /// Without chips.
    void Init(TfMap* map, int rank, int width, int height);
    int Rank() const noexcept { return rank_; }
    /// Null where there is no chip.
    const Grid<TfMapChip*>& Mapchips() const noexcept { return mapchips_; }
    TfMapChip& MakeChip(int xi, int yi);

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

  protected:
    /// Makes the storage of all chips, those that there won't be included.
    virtual void MakeChips(int count) = 0;
    virtual TfMapChip& ChipAt(int index) = 0;
    virtual void OnSerialize(OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(InputStream& /*stream*/) {}

  private:
    TfMap* map_ = nullptr;
    int rank_ = 0;
    Grid<TfMapChip*> mapchips_;
};

/// A floor of a game's own chips.
template <class MapChip>
class TfFloorOf : public TfFloor {
  protected:
    void MakeChips(int count) override { chips_ = std::vector<MapChip>(static_cast<std::size_t>(count)); }
    TfMapChip& ChipAt(int index) override { return chips_[static_cast<std::size_t>(index)]; }

  private:
    std::vector<MapChip> chips_;  // row by row
};

}  // namespace tarvex::framework
