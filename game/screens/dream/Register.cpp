/*
 * Makes the screens about customers known to the registry. Each Add pairs a layout class with the
 * logic class derived for it under a name, and each Opens ties a request type to a function that
 * builds the logic class from the request's fields.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/dream/SubFormCustomerDream.h"
#include "game/screens/dream/SubFormCustomerRegularBonus.h"
#include "game/screens/dream/SubFormCustomerSetRegular.h"
#include "game/screens/dream/SubFormCustomerVisit.h"
#include "game/screens/dream/SubFormFirstVisit.h"
#include "game/screens/dream/SubFormRegularUp.h"
#include "game/screens/dream/SubFormSatisfaction.h"
#include "game/screens/dream/SubFormTownNewCustomer.h"

namespace game {

void RegisterDreamScreens(ScreenRegistry& registry) {
    // The order of the template arguments matters: first the class with the layout, then the one
    // with the logic.
    registry.Add<SubFormCustomerDream, SubFormCustomerDreamSub>(u"CustomerDream");
    registry.Add<SubFormFirstVisit, SubFormFirstVisitSub>(u"FirstVisit");
    registry.Add<SubFormCustomerVisit, SubFormCustomerVisitSub>(u"CustomerVisit");
    registry.Add<SubFormCustomerSetRegular, SubFormCustomerSetRegularSub>(u"CustomerSetRegular");
    registry.Add<SubFormSatisfaction, SubFormSatisfactionSub>(u"Satisfaction");
    // Known by name only, as no request type is tied to it below.
    registry.Add<SubFormCustomerRegularBonus, SubFormCustomerRegularBonusSub>(u"CustomerRegularBonus");
    registry.Add<SubFormRegularUp, SubFormRegularUpSub>(u"RegularUp");
    registry.Add<SubFormTownNewCustomer, SubFormTownNewCustomerSub>(u"TownNewCustomer");

    registry.Opens<screens::CustomerDream>(
        [](auto& a) { return Make<SubFormCustomerDreamSub>(a.customerId); });
    registry.Opens<screens::FirstVisit>([](auto& a) { return Make<SubFormFirstVisitSub>(a.customerId); });
    registry.Opens<screens::CustomerVisit>(
        [](auto& a) { return Make<SubFormCustomerVisitSub>(a.customerId); });
    // This request and Satisfaction carry nothing the screens need, so their argument stays
    // unnamed.
    registry.Opens<screens::CustomerSetRegular>([](auto&) { return Make<SubFormCustomerSetRegularSub>(); });
    registry.Opens<screens::Satisfaction>([](auto&) { return Make<SubFormSatisfactionSub>(); });
    registry.Opens<screens::RegularUp>([](auto& a) { return Make<SubFormRegularUpSub>(a.customerId); });
    // Takes several customers at once, unlike the requests with a single customerId.
    registry.Opens<screens::TownNewCustomer>(
        [](auto& a) { return Make<SubFormTownNewCustomerSub>(a.customerIds); });
}

}  // namespace game
