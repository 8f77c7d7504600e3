/*
 * Enters the customers' screens in the registry in two ways. Add pairs the form that carries a
 * layout with the Sub class that fills it, under a name. Opens ties a request type to a function
 * that builds the form from the request's fields, so a caller can open the screen without knowing
 * its class.
 */
#include "game/data/Data.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/customer/SubFormCustomerCard.h"
#include "game/screens/customer/SubFormCustomerCard2.h"
#include "game/screens/customer/SubFormCustomerDreamList.h"
#include "game/screens/customer/SubFormCustomerInfo.h"
#include "game/screens/customer/SubFormCustomerItemList.h"
#include "game/screens/customer/SubFormCustomerLog.h"
#include "game/screens/customer/SubFormCustomerRecommended.h"

namespace game {

void RegisterCustomerScreens(ScreenRegistry& registry) {
    registry.Add<SubFormCustomerCard, SubFormCustomerCardSub>(u"CustomerCard");
    registry.Add<SubFormCustomerCard2, SubFormCustomerCard2Sub>(u"CustomerCard2");
    registry.Add<SubFormCustomerInfo, SubFormCustomerInfoSub>(u"CustomerInfo");
    registry.Add<SubFormCustomerItemList, SubFormCustomerItemListSub>(u"CustomerItemList");
    registry.Add<SubFormCustomerDreamList, SubFormCustomerDreamListSub>(u"CustomerDreamList");
    registry.Add<SubFormCustomerLog, SubFormCustomerLogSub>(u"CustomerLog");
    registry.Add<SubFormCustomerRecommended, SubFormCustomerRecommendedSub>(u"CustomerRecommended");
    registry.Opens<screens::CustomerCard>([](auto& a) { return Make<SubFormCustomerCardSub>(a.human); });
    // The request carries an id but the form wants the record, so the row is looked up when the
    // screen opens.
    registry.Opens<screens::CustomerDreamList>(
        [](auto& a) { return Make<SubFormCustomerDreamListSub>(Data::customerData[a.customerId]); });
    // The constructor takes just the sort type, so the prior items go to the item list through a
    // static setter, before the form is made.
    registry.Opens<screens::CustomerInfo>([](auto& a) {
        SubFormCustomerItemListSub::SetPriorItemIds(a.priorItemIds);
        return Make<SubFormCustomerInfoSub>(a.sortType);
    });
}

}  // namespace game
