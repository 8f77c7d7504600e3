/*
 * Keeps one list of screens that the folders fill at registration and that is searched by name
 * afterwards. A logic factory, where there is one, is passed on to the table that scripts open
 * screens from. The numbered names lead into the same list: a number gives a name, the name an
 * entry, and the entry's bare factory a new layout.
 */
#include "game/screens/base/ScreenRegistry.h"

#include <algorithm>

namespace game {
namespace {

// By their numbers. Some have no screen.
// clang-format off
constexpr Text kFormEditorNames[] = {
    u"Achievement", u"AllianceChallenge", u"AllianceNegotiationList", u"AllianceWindow", u"Alliance",
    u"AllProductList", u"AnnualPoints", u"AnnualSales", u"AreaGoal", u"AreaSelect", u"AvailableClerkList",
    u"Boot", u"BuildRegi2", u"Build", u"ChipInfo2", u"ChipInfoOutside", u"ChipProductSetting",
    u"ChipSelectProduct", u"CleanUp", u"ClerkAllList", u"ClerkCard", u"ClerkHire", u"ClerkList",
    u"CompetitionGetReward", u"CompetitionList", u"CompetitionResult", u"CompetitionReward",
    u"ConvenienceInfo", u"CustomerCard2", u"CustomerCard", u"CustomerDreamList", u"CustomerDream",
    u"CustomerInfo", u"CustomerItemList", u"CustomerLog", u"CustomerRecommended", u"CustomerRegularBonus",
    u"CustomerTopFive", u"CustomerVisit", u"Development", u"DevGetFacility", u"DevGetProduct", u"DevLevelUp",
    u"Devlist", u"Dev", u"DialogOK", u"DialogSave", u"Dialog", u"Ending", u"Event", u"FirstVisit",
    u"GameMenu", u"GameResult", u"GetItem", u"GetProduct", u"GetReward", u"HighScore", u"HireClerk2",
    u"HireClerk", u"InstockConfirm", u"Instock", u"InterimReport", u"ItemList", u"LevelUp", u"ManagementInfo",
    u"Manual", u"MapSelect", u"Naming", u"NewChipModel", u"NewClerk", u"NewConvenience", u"NewGame",
    u"NewProduct", u"News", u"PeddlerConfirm", u"Peddler", u"Powerup", u"PreLvUp", u"PRList", u"ProductInfo",
    u"ProductList2", u"ProductList", u"ProductSalesRanking", u"PrTime", u"MarzelItemConfirm", u"MarzelItem",
    u"PurchaseList", u"Purchase", u"RankupCondition", u"RankUp", u"RegiEqiupSetting", u"Region", u"RegularUp",
    u"Rivalbattle", u"RivalEvent", u"RivalWithdraw", u"SalesEvent", u"SalesRanking", u"SalesReport",
    u"Satisfaction", u"SaveSlot", u"SeasonRanking", u"Setting", u"Share", u"ShelfList", u"SlotSelect",
    u"Slot", u"SpRackList", u"SpRack", u"SpReward", u"StatusBar", u"StatusUp", u"StoreLocation", u"Talk",
    u"Title", u"TownNewCustomer", u"TypeLevelup", u"UseItemConfirm", u"UseItem", u"WeatherBg",
    u"WeatherForecast",
};
// clang-format on

}  // namespace

// Built at the first call, so registration doesn't depend on the order in which static objects of
// other source files are initialized.
ScreenRegistry& ScreenRegistry::GetInstance() {
    static ScreenRegistry registry;
    return registry;
}

// A later registration under the same name replaces the earlier one and moves to the end, so Find
// has at most one match. Pointers from Find and spans from Entries point into the vector and must
// not be kept across this call.
void ScreenRegistry::Add(const Entry& entry) {
    std::erase_if(entries_, [&](const Entry& known) { return known.name == entry.name; });
    entries_.push_back(entry);
    if (entry.logic) ByName(entry.name, entry.logic);
}

const ScreenRegistry::Entry* ScreenRegistry::Find(const Text& name) const {
    const auto entry = std::ranges::find(entries_, name, &Entry::name);
    return entry == entries_.end() ? nullptr : &*entry;
}

std::span<const Text> ScreenRegistry::FormEditorNames() {
    return kFormEditorNames;
}

// Null for a number outside the table as well as for a name that no folder has registered: 4 looks
// up "Alliance", while -1 is turned away before the array is touched.
Ref<SubFormEx> ScreenRegistry::MakeFormEditor(int formEditorId) const {
    const bool known = formEditorId >= 0 && formEditorId < std::ssize(kFormEditorNames);
    const Entry* entry = known ? Find(kFormEditorNames[formEditorId]) : nullptr;
    return entry ? entry->bare() : nullptr;
}

}  // namespace game
