/*
 * Gives an extension the map and picture of its building, and keeps the list of factories that
 * Regist fills.
 */
#include "framework/map/TfBuildingExtension.h"

#include "framework/map/TfBuilding.h"

namespace tarvex::framework {

std::vector<TfBuildingExtension::Factory>& TfBuildingExtension::Factories() noexcept {
    // Made on the first call, so registering works even during static initialisation.
    static std::vector<Factory> factories;
    return factories;
}

TfMap* TfBuildingExtension::Map() const noexcept {
    return Building ? Building->Map : nullptr;
}

Seb* TfBuildingExtension::GetSeb() const {
    return port::Checked(Building).GetSeb();
}

}  // namespace tarvex::framework
