/*
 * Works out, for a menu id, whether something new waits there and how many things can be done.
 * HasNews joins a bit kept in the player data with HasUnseen, which asks the records and managers
 * behind the entry; GetCount turns to the same sources for its numbers. Nothing is cached here, so
 * each call reads the current state afresh.
 */
#include "game/store/business/MenuState.h"

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/BuildCatalogue.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/ItemShop.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/goals/AchievementManager.h"

#include <algorithm>

namespace game::MenuState {
namespace {

// The test goes through std::invoke, so a member function such as &AllianceData::isFound works on
// a list of pointers too.
template <class List, class Test>
int Count(const List& list, Test test) {
    return static_cast<int>(std::ranges::count_if(list, test));
}

// The id is the index into the flags. at() throws for an id beyond the list, and a negative one
// turns into a huge index and throws as well.
bool IsFound(const std::vector<bool>& finds, const tarvex::framework::BaseData& row) {
    return finds.at(static_cast<std::size_t>(row.id_));
}

bool IsListed(const TypeData& type) {
    return IsFound(PlayerData::GetInstance().type_find_, type) && TypeDevelopManager::IsOffered(type.id_);
}

// The current level picks the cost of the next one, so the length must be tested before the
// lookup: with three costs, levels 0 to 2 can rise and level 3 can't. A type with time left on its
// last rise doesn't count.
bool CanLevelUp(const TypeData& type) {
    return IsListed(type) && type.lv_ < std::ssize(type.levelUp_cost_) && type.lvUpTimeLeft_ == 0 &&
           AppData::CheckIdea(port::At(type.levelUp_cost_, type.lv_));
}

/// Those in which advertising does nothing.
int CountIdlePrSlots() {
    const PRManager& pr = PRManager::GetInstance();
    // Without a valid promotion every slot is idle, whatever product it holds.
    if (!Data::promoteData.Find(pr.GetSelectedPR(PRManager::MONTH::CURRENT))) return PRManager::kSlots;
    return Count(pr.productIds[PRManager::MONTH::CURRENT], [](int id) {
        const ProductData* product = Data::productData.Find(id);
        // At rank 5 a product of level 4 still gains, while one of level 5 leaves its slot idle,
        // just as an empty slot does.
        return !product || product->lv_ >= S::Rank();
    });
}

}  // namespace

// Where only some records are listed, the new mark is tested together with the condition for being
// listed. Otherwise a record that the player can't see would keep the entry marked.
bool HasUnseen(int menuId) {
    using std::ranges::any_of;
    const PlayerData& player = PlayerData::GetInstance();
    switch (menuId) {
        case MenuData::BUILD:
            return BuildCatalogue::GetMenuState();
        case MenuData::DEVELOP:
            return any_of(Data::typeData, [](const TypeData& t) { return t.isNew() && IsListed(t); });
        case MenuData::ALLIANCE:
            return any_of(AllianceManager::GetInstance().GetAllianceList(),
                          [](const AllianceData* a) { return a->isFound() && a->isNew(); });
        case MenuData::PR:
            return any_of(Data::promoteData,
                          [&](const PromoteData& p) { return p.isNew() && IsFound(player.pr_find_, p); });
        case MenuData::MARZEL:
            return ItemShop::GetMenuState();
        case MenuData::CUSTOMERLIST:
            return any_of(Data::customerData,
                          [](const CustomerData& c) { return c.isNew() && HasVisited(c); });
        case MenuData::CONPE:
            return any_of(CompetitionManager::GetInstance().CreateAvailableCompetitionList(),
                          &CompeData::isNew);
        default:
            return false;
    }
}

// Each id reads one bit of flg_newMark, at its value modulo 32, so id 3 reads the bit worth 8.
// HasUnseen is asked only when that bit doesn't settle it.
bool HasNews(int menuId) {
    // The entry for building is marked by its models alone.
    const bool discovered =
        menuId != MenuData::BUILD && (PlayerData::GetInstance().flg_newMark >> (menuId & 31) & 1) != 0;
    return discovered || HasUnseen(menuId);
}

int GetCount(int menuId) {
    switch (menuId) {
        case MenuData::BUILD:
            return BuildCatalogue::GetAvailableNum();
        case MenuData::DEVELOP:
            return Count(Data::typeData, CanLevelUp);
        case MenuData::ALLIANCE:
            return Count(AllianceManager::GetInstance().GetAllianceList(), &AllianceData::isFound);
        case MenuData::PR:
            return CountIdlePrSlots();
        case MenuData::ACHIEVEMENT:
            return AchievementManager::GetInstance().GetCompletableNum();
        case MenuData::MARZEL:
            // Each balance adds at most one: 5 ideas and no Kpoint give 1, 4 ideas and 7 Kpoint
            // also give 1.
            return int{S::Idea() > 4} + int{S::Kpoint() > 0};
        case MenuData::CUSTOMERLIST:
            return GetVacantCustomerNum();
        case MenuData::CONPE:
            return static_cast<int>(
                CompetitionManager::GetInstance().CreateAvailableCompetitionList().size());
        default:
            return 0;
    }
}

// Both are needed: the find is kept in the player data, the first visit in the customer's own
// flags.
bool HasVisited(const CustomerData& customer) {
    return IsFound(PlayerData::GetInstance().customer_find, customer) &&
           customer.Check2(CustomerData::FLAG2_FIRST_VISIT);
}

// A customer counts once, however many slots are vacant.
int GetVacantCustomerNum() {
    return Count(Data::customerData,
                 [](const CustomerData& c) { return HasVisited(c) && c.GetVacantItemSlotNum() > 0; });
}

}  // namespace game::MenuState
