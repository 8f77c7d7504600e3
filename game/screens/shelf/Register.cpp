/*
 * Makes the two shelf screens known to the registry, by name and by the arguments that open them.
 * A request for a chip without a shelf yields no form.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/shelf/SubFormChipProductSetting.h"
#include "game/screens/shelf/SubFormChipSelectProduct.h"
#include "game/store/map/MapChip.h"

namespace game {
namespace {

// Guards both openers: the setting form dereferences the chip's building and shelf type without
// asking again.
bool HasSlots(const MapChip* chip) {
    return chip && chip->GetBuilding() && chip->GetBuilding()->GetShelfType();
}

}  // namespace

void RegisterShelfScreens(ScreenRegistry& registry) {
    registry.Add<SubFormChipSelectProduct, SubFormChipSelectProductSub>(u"ChipSelectProduct");
    registry.Add<SubFormChipProductSetting, SubFormChipProductSettingSub>(u"ChipProductSetting");
    registry.Opens<screens::ChipSelectProduct>([](auto& a) -> Ref<TfFormBase> {
        return HasSlots(a.mapChip) ? Make<SubFormChipSelectProductSub>(*a.mapChip, a.slot, a.tutorialId)
                                   : nullptr;
    });
    registry.Opens<screens::ChipProductSetting>([](auto& a) -> Ref<TfFormBase> {
        return HasSlots(a.mapChip) ? Make<SubFormChipProductSettingSub>(a) : nullptr;
    });
}

}  // namespace game
