#pragma once

#include "framework/map/TfBuilding.h"

#include <vector>

namespace tarvex::framework {

/// The buildings of a map, in the order in which they were built. People and the game may still know one that
/// is gone: it lives until the next Sweep at least, and never points to what isn't there any more.
class BuildingOwner {
  public:
    BuildingOwner() = default;
    BuildingOwner(const BuildingOwner&) = delete;
    BuildingOwner& operator=(const BuildingOwner&) = delete;

    const std::vector<Ref<TfBuilding>>& All() const noexcept { return present_; }
    auto begin() const noexcept { return present_.begin(); }
    auto end() const noexcept { return present_.end(); }
    std::size_t size() const noexcept { return present_.size(); }

    void push_back(const Ref<TfBuilding>& building) { present_.push_back(building); }
    void Remove(TfBuilding& building);
    /// Before the chips go.
    void Clear();
    /// Before the map goes.
    void Leave();
    void Sweep() noexcept { removed_.clear(); }

  private:
    std::vector<Ref<TfBuilding>> present_, removed_;
    std::vector<Weak<TfBuilding>> former_;  // that were ever removed
};

}  // namespace tarvex::framework
