/*
 * Registers the stock screens in two ways. Each Add pairs a layout class with the subclass that
 * holds its behaviour, under the class name without its SubForm prefix. Each Opens ties a request
 * type from screens to a lambda that builds the form from the request's fields, so a caller can
 * ask for the screen without including its header.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/stock/SubFormHowToPurchase.h"
#include "game/screens/stock/SubFormInstock.h"
#include "game/screens/stock/SubFormInstockConfirm.h"
#include "game/screens/stock/SubFormNewProduct.h"
#include "game/screens/stock/SubFormProductList.h"
#include "game/screens/stock/SubFormProductList2.h"
#include "game/screens/stock/SubFormPurchase.h"
#include "game/screens/stock/SubFormPurchaseList.h"
#include "game/screens/stock/SubFormPurchaseSelect.h"
#include "game/screens/stock/SubFormTypeLevelup.h"

namespace game {

void RegisterStockScreens(ScreenRegistry& registry) {
    registry.Add<SubFormInstock, SubFormInstockSub>(u"Instock");
    registry.Add<SubFormInstockConfirm, SubFormInstockConfirmSub>(u"InstockConfirm");
    registry.Add<SubFormPurchaseSelect, SubFormPurchaseSelectSub>(u"PurchaseSelect");
    registry.Add<SubFormPurchase, SubFormPurchaseSub>(u"Purchase");
    registry.Add<SubFormPurchaseList, SubFormPurchaseListSub>(u"PurchaseList");
    registry.Add<SubFormProductList, SubFormProductListSub>(u"ProductList");
    registry.Add<SubFormProductList2, SubFormProductList2Sub>(u"ProductList2");
    registry.Add<SubFormHowToPurchase, SubFormHowToPurchaseSub>(u"HowToPurchase");
    registry.Add<SubFormNewProduct, SubFormNewProductSub>(u"NewProduct");
    registry.Add<SubFormTypeLevelup, SubFormTypeLevelupSub>(u"TypeLevelup");

    // The confirm screen has no such entry, because SubFormInstockSub builds it directly and hands
    // it the number of units.
    registry.Opens<screens::Instock>([](auto& a) { return Make<SubFormInstockSub>(a.building); });
    // The request carries nothing that this form needs, so the parameter stays unnamed.
    registry.Opens<screens::PurchaseSelect>([](auto&) { return Make<SubFormPurchaseSelectSub>(); });
    registry.Opens<screens::Purchase>(
        [](auto& a) { return Make<SubFormPurchaseSub>(a.listIndex, a.shelf_l); });
    registry.Opens<screens::NewProduct>([](auto& a) { return Make<SubFormNewProductSub>(a.productId); });
}

}  // namespace game
