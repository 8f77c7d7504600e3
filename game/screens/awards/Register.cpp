/*
 * Enters the ranking, rival and store location screens in the registry. Add ties a name to a base
 * class and the Sub class that implements it, and Opens ties a request type from screens to a
 * function that makes the Sub object.
 */
#include "game/screens/awards/RivalNotices.h"
#include "game/screens/awards/SubFormRivalbattle.h"
#include "game/screens/awards/SubFormSalesEvent.h"
#include "game/screens/awards/SubFormSalesRanking.h"
#include "game/screens/awards/SubFormSeasonRanking.h"
#include "game/screens/awards/SubFormStoreLocation.h"
#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAwardsScreens(ScreenRegistry& registry) {
    registry.Add<SubFormSeasonRanking, SubFormSeasonRankingSub>(u"SeasonRanking");
    registry.Add<SubFormSalesRanking, SubFormSalesRankingSub>(u"SalesRanking");
    // SalesEvent and RivalEvent are added by name but get no Opens entry in this function.
    registry.Add<SubFormSalesEvent, SubFormSalesEventSub>(u"SalesEvent");
    registry.Add<SubFormRivalbattle, SubFormRivalbattleSub>(u"Rivalbattle");
    registry.Add<SubFormRivalEvent, SubFormRivalEventSub>(u"RivalEvent");
    registry.Add<SubFormRivalWithdraw, SubFormRivalWithdrawSub>(u"RivalWithdraw");
    registry.Add<SubFormStoreLocation, SubFormStoreLocationSub>(u"StoreLocation");

    registry.Opens<screens::SeasonRanking>([](auto&) { return Make<SubFormSeasonRankingSub>(); });
    registry.Opens<screens::SalesRanking>([](auto&) { return Make<SubFormSalesRankingSub>(); });
    registry.Opens<screens::Rivalbattle>([](auto&) { return Make<SubFormRivalbattleSub>(); });
    registry.Opens<screens::RivalWithdraw>([](auto&) { return Make<SubFormRivalWithdrawSub>(); });
    // This is the one request here whose data is used: canChangeArea is handed on to the
    // constructor, while the other functions ignore their argument.
    registry.Opens<screens::StoreLocation>(
        [](auto& a) { return Make<SubFormStoreLocationSub>(a.canChangeArea); });
}

}  // namespace game
