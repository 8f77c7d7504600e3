/*
 * Shows the development list, its progress and its results. Nearly all samples call Develop first,
 * so the type table has one type levelled up, one under way and one new when the screen opens. The
 * facility sample needs none of that and is given a chip model directly.
 */
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/develop/SubFormDev.h"
#include "game/screens/develop/SubFormDevGetFacility.h"
#include "game/screens/develop/SubFormDevGetProduct.h"
#include "game/screens/develop/SubFormDevLevelUp.h"
#include "game/screens/develop/SubFormDevelopment.h"
#include "game/screens/develop/SubFormDevlist.h"
#include "tests/game/gallery/Gallery.h"
#include "tests/support/game/StoreKit.h"

namespace game::gallery {
namespace {

/// Meals at their second level, drinks in the works, and new buns.
void Develop() {
    Data::typeData[TypeData::FOOD].lv_ = 2;
    Data::typeData[TypeData::DRINK].lvUpTimeLeft_ = 1000;
    Data::typeData[TypeData::BUN].SetNew(true);
    // FOOD is also the type that the samples pass to their screens, so the list's sorting and
    // those screens agree.
    PlayerData::GetInstance().sort_developList = TypeData::FOOD;
}

}  // namespace

// clang-format off
SAMPLE(Devlist) { Develop(); screen.Open<SubFormDevlistSub>(); }
SAMPLE(Development) { Develop(); screen.Open<SubFormDevelopmentSub>(nullptr); }
SAMPLE(Dev) { Develop(); screen.Open<SubFormDevSub>(TypeData::FOOD, nullptr); game.Frames(90); }
// The same screen as Dev, run for 180 frames instead of 90 to show a later moment.
VARIANT(Dev, success) { Develop(); screen.Open<SubFormDevSub>(TypeData::FOOD, nullptr); game.Frames(180); }
SAMPLE(DevGetProduct) { Develop(); screen.Open<SubFormDevGetProductSub>(TypeData::FOOD); game.Frames(60); }
SAMPLE(DevGetFacility) { screen.Open<SubFormDevGetFacilitySub>(SubFormDevGetFacilitySub::FACILITY_CHIPMODEL, support::store::kCopier); }
SAMPLE(DevLevelUp) { Develop(); screen.Open<SubFormDevLevelUpSub>(TypeData::FOOD); }
// clang-format on

}  // namespace game::gallery
