/*
 * Decides whether one line of a script's terms holds. HoldsLine chooses a case by the line's type;
 * the cases come from Terms.def and are expressions over the helpers and lambdas defined here. The
 * helpers take figures from the player, the maps and the managers, and Comparison sets such a
 * figure against the line's own number. A type without a case goes to HoldsByDefault.
 */
#include "game/state/S.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/state/CElapsedTime.h"
#include "game/store/Shorthand.h"
#include "game/store/Topics.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SpRackManager.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/turn/ScriptLines.h"
#include "online/http/Servers.h"

namespace game {
namespace {

using TermLine = ScriptEvent::Line;

/// Compares a figure with an element of the line, as the next one says.
struct Comparison {
    const TermLine& line;
    // Two elements are read, so index + 1 must still lie in the line. With index 1, a line {type,
    // 5, op} passes the figure, 5 and op to ScriptEvent::Compare.
    bool operator()(std::int64_t figure, int index) const {
        return ScriptEvent::Compare(figure, port::At(line, index), port::At(line, index + 1));
    }
};

/// For whatever is no term.
bool HoldsByDefault(const TermLine& line) {
    // The sizes are tested before the elements are read. {type, 7} and {type, 7, 0} hold, {type,
    // 7, 1} doesn't, and {type, 7, 0, -1} fails on its fourth element.
    return line.size() < 3 || (line[2] <= 0 && (line.size() < 4 || line[3] >= 0));
}

int CompletableAchievements() {
    AchievementManager& achievements = AchievementManager::GetInstance();
    // Until the player has their menu nobody else measures them.
    if (!port::At(Player().menu_find, MenuData::ACHIEVEMENT)) achievements.CheckCompleteAchievement(false);
    return achievements.GetCompletableNum();
}

// The result is never below 0, which is also the answer for a map without shelves.
int BestShelfCharm() {
    int best = 0;
    for (const Building* shelf : Maps().GetBuildingListByType(ChipModel::TYPE_SHELF, S::CurrentMapId))
        best = std::max(best, shelf->GetCharm(-1));
    return best;
}

int FinishedAchievements(int difficulty) {
    return AchievementManager::GetInstance().GetTotalFinishAchievement(difficulty);
}

std::int64_t MonthlySales() {
    return Player().GetMonthlyReportInfo(PlayerData::REPORTTYPE_BENEFIT, PlayerData::REPORT_PLUS, S::Month,
                                         -1);
}

std::int64_t SellingRegisters() {
    return std::ssize(Maps().FindBuildings(
        S::CurrentMapId, [](const Building& b) { return b.IsRegister() && !b.isNoProductSetShelf(); }));
}

// Each register is compared by itself, not the sum of the queues. Without registers the answer is
// false, even for a comparison that 0 would meet.
bool AnyRegisterQueue(const Comparison& compares) {
    return std::ranges::any_of(Maps().GetCashRegisterList(-1), [&](const Building* cashRegister) {
        return compares(cashRegister->GetTotalCustomerInChip(), 1);
    });
}

// The number stands at index 2 here, not at 1 as for a MEASURE. Stores that aren't open are
// skipped before the comparison, so their count of 0 can't fulfil a term.
bool AnyStoreEquipped(int equipId, const Comparison& compares) {
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        if (Player().IsOpen(mapId) && compares(Maps().GetTotalRegiEquipped(equipId, mapId), 2)) return true;
    }
    return false;
}

bool HasVisited(const CustomerData& customer) {
    return customer.Check2(CustomerData::FLAG2_FIRST_VISIT);
}

/// Those of the last game are regulars before they come.
int VisitingRegulars() {
    return CountRows(Data::customerData, [](const CustomerData& customer) {
        return customer.IsRegular() && HasVisited(customer);
    });
}

// Counts the customers of the area who fail the test, so an area without customers passes. Through
// std::invoke the test may be a member pointer as well as a lambda.
template <class Test>
bool AllLivingIn(const AreaData& area, Test test) {
    return CountRows(Data::customerData, [&](const CustomerData& customer) {
               return customer.area_ == area.id_ && !std::invoke(test, customer);
           }) == 0;
}

/// The month's battle is judged after the report: until then its count isn't told.
bool AreBattlesJudged() {
    return !MiddleWindowManager::Ch_DrawMiddleWindow();
}

bool IsPromoting(const PromoteData& promotion) {
    const PRManager& pr = PRManager::GetInstance();
    return pr.GetSelectedPR(PRManager::MONTH::CURRENT) == promotion.id_ &&
           pr.flag_.Has(PRManager::FLAG_PR_MONTLY_PAID);
}

// A null row counts as not completed, so a lookup that found nothing can be passed in directly.
template <class Row>
bool IsCompletedRow(const Row* row) {
    return row && row->isCompleted_;
}

}  // namespace

bool HoldsLine(const TermLine& line) {
    // The names from here to the switch are for the entries of Terms.def. The lambdas read the
    // line only when a case calls them, so a short line isn't indexed for operands its type
    // doesn't have.
    const Comparison Compares{line};
    const auto at = [&](int index) { return port::At(line, index); };
    const auto product = [&]() -> ProductData& { return Data::productData[at(3)]; };
    const auto equipment = [&] { return Data::regiEquipmentData[at(1)].id_; };
    switch (ScriptEvent::GetScriptType(line)) {
// An entry is the returned expression itself, so no case falls through into the next.
#define TERM(opcode, operands, table, ...) \
    case ScriptType::opcode:               \
        return __VA_ARGS__;
#define MEASURE(opcode, ...) TERM(opcode, "nc", , Compares(__VA_ARGS__, 1))
// Such a type still gets its own case with a given answer, and so doesn't reach HoldsByDefault.
#define UNUSED(opcode, ...) TERM(opcode, "", , __VA_ARGS__)
#include "game/turn/Terms.def"
        default:
            return HoldsByDefault(line);
    }
}

}  // namespace game
