/*
 * Enters the workshop's screens in the registry. Each name is tied to a pair, the class with the
 * layout and the class with the logic, and two of the screens also get a function that makes them
 * from a typed request.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/develop/SubFormDev.h"
#include "game/screens/develop/SubFormDevGetFacility.h"
#include "game/screens/develop/SubFormDevGetProduct.h"
#include "game/screens/develop/SubFormDevLevelUp.h"
#include "game/screens/develop/SubFormDevelopment.h"
#include "game/screens/develop/SubFormDevlist.h"

namespace game {

void RegisterDevelopScreens(ScreenRegistry& registry) {
    registry.Add<SubFormDevlist, SubFormDevlistSub>(u"Devlist");
    registry.Add<SubFormDevelopment, SubFormDevelopmentSub>(u"Development");
    registry.Add<SubFormDev, SubFormDevSub>(u"Dev");
    registry.Add<SubFormDevGetProduct, SubFormDevGetProductSub>(u"DevGetProduct");
    registry.Add<SubFormDevGetFacility, SubFormDevGetFacilitySub>(u"DevGetFacility");
    registry.Add<SubFormDevLevelUp, SubFormDevLevelUpSub>(u"DevLevelUp");

    // The request brings only a type, and the null leaves the choice of a clerk to the form's
    // constructor.
    registry.Opens<screens::Dev>([](auto& a) { return Make<SubFormDevSub>(a.typeId, nullptr); });
    registry.Opens<screens::DevGetProduct>([](auto& a) { return Make<SubFormDevGetProductSub>(a.typeId); });
}

}  // namespace game
