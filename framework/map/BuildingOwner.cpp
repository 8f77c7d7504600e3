/*
 * Keeps removed buildings alive until Sweep and remembers them weakly beyond it. Clear and Leave
 * can thus still cut the chips and the map from a building that somebody else holds, even if it
 * was removed long before.
 */
#include "framework/map/BuildingOwner.h"

#include <utility>

namespace tarvex::framework {

void BuildingOwner::Remove(TfBuilding& building) {
    // The strong reference is taken before the building is erased from present_, which may hold
    // the last one.
    removed_.push_back(Self(&building));
    std::erase_if(former_, [](const Weak<TfBuilding>& former) { return former.expired(); });
    former_.push_back(building.weak_from_this());
    std::erase(present_, &building);
}

void BuildingOwner::Clear() {
    for (const Ref<TfBuilding>& building : std::exchange(present_, {})) {
        building->IsDisposed = true;
        removed_.push_back(building);
        former_.push_back(building->weak_from_this());
    }
    for (const Weak<TfBuilding>& former : former_) {
        if (const Ref<TfBuilding> building = Lock(former)) building->Mapchips = {};
    }
}

void BuildingOwner::Leave() {
    Clear();
    for (const Weak<TfBuilding>& former : former_) {
        if (const Ref<TfBuilding> building = Lock(former)) building->Map = nullptr;
    }
}

}  // namespace tarvex::framework
