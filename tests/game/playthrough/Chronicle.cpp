/*
 * Watches a play-through, tests the game's state against fixed rules and sums up each year as a
 * row of figures. Glance follows short-lived things such as the lowest money, and near a day's end
 * it closes the day's books and, on the last day, the year. Rules found broken there are only
 * noted in broken_; Check throws them later, along with what it finds itself. The year's counters
 * gather in running_ until CloseYear copies them to years, from which Table prints. What the
 * game's code calls a month is a day here.
 */
#include "tests/game/playthrough/Chronicle.h"

#include "game/player/PlayerData.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/main/GameForm.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SpRackManager.h"
#include "tests/game/playthrough/Assortment.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

#include <iomanip>
#include <numeric>
#include <set>
#include <sstream>

namespace game::playthrough {
namespace {

// The rule is worded as what ought to be true, since the message puts "it doesn't hold that" in
// front of it.
void Require(bool holds, const char* rule) {
    if (!holds) throw std::runtime_error(std::string("it doesn't hold that ") + rule);
}

void CheckShelves() {
    // Shared by all shelves, so a product that stands twice is found whether it is on one shelf or
    // on two.
    std::set<int> onSale;
    for (const Building* shelf : Shelves()) {
        Require(shelf->monthly_restockLeft_ >= 0, "no back room holds less than nothing");
        for (int slot = 0; slot < shelf->GetTotalSellProduct(); ++slot) {
            const int product = shelf->sellProductId[slot];
            // An empty slot holds -1. It must be skipped before the insertion below, or a second
            // empty slot would pass for a duplicate.
            if (product == -1) continue;
            Require(shelf->stock[slot] >= 0 && shelf->stock[slot] <= shelf->stock_max[slot],
                    "a slot's stock is within its bounds");
            Require(onSale.insert(product).second, "a product stands on one shelf only");
        }
    }
}

// The value may be a member, a method or a lambda, as std::invoke takes them all. Flags count as 0
// or 1, so the sum over a list of flags is the number that are set. An empty range gives 0.
template <class Range, class Value = std::identity>
int SumUp(const Range& range, Value value = {}) {
    int sum = 0;
    for (const auto& each : range)
        sum += static_cast<int>(std::invoke(value, each));
    return sum;
}

std::int64_t BookedToday(int category) {
    return PlayerData::GetInstance().GetMonthlyReportInfo(category, PlayerData::REPORT_PLUS, S::Month(), -1);
}

std::int64_t CostOfAllLevels() {
    std::int64_t cost = 0;
    // Adds up, for the products on the shelves, what it would cost in money to bring them to the
    // highest level. CloseYear sets this beside the money in hand.
    for (const Building* shelf : Shelves())
        cost += ProductUpgrade(*shelf, Data::itemData[ItemData::MONEY]).CalcLevelUpMoney(ProductData::MAX_LV);
    return cost;
}

int CostOfAllDevelopments(const TypeData& type) {
    // The costs before index lv_ are already paid. With costs of 10, 20 and 40 and lv_ at 1 the
    // result is 60; once lv_ equals the number of costs it is 0.
    return std::accumulate(type.levelUp_cost_.begin() + type.lv_, type.levelUp_cost_.end(), 0);
}

/// Of everything that the game lets a player find.
int CountKnown() {
    const PlayerData& player = PlayerData::GetInstance();
    // Only the change from one week to the next matters to WatchWeek, so flags that are set from
    // the start do no harm.
    return SumUp(player.product_find) + SumUp(player.type_find_) + SumUp(player.chipModel_find) +
           SumUp(player.clerk_find) + SumUp(player.customer_find) + SumUp(player.customerGroup_find_) +
           SumUp(player.area_find) + SumUp(player.item_find) + SumUp(player.menu_find) +
           SumUp(Data::allianceData, &AllianceData::isFound) + SumUp(Data::compeData, &CompeData::isFound);
}

}  // namespace

void Chronicle::Note(const std::string& screen, bool opensByItself) {
    ++screens[screen];
    // Every screen is counted by name, but only one that opens by itself while a store exists
    // counts as a window that interrupts the player.
    if (!opensByItself || !MapManager::GetInstance().world_) return;
    constexpr int kAtOnce = 20;  // steps from one to the next
    const int now = CElapsedTime::GetTotalFrame();
    ++running_.windows;
    // Windows that follow one another closely are one interruption. If they open at steps 100,
    // 110, 125 and 200 after a long pause, the gaps of 10 and 15 don't count, which makes four
    // windows but two interruptions. Each window moves lastWindow_, so a long chain still counts
    // once.
    running_.interruptions += now - std::exchange(lastWindow_, now) > kAtOnce;
}

void Chronicle::Glance() {
    // Stands before the test for a store, so a season's result is noticed even while there is
    // none.
    WatchRival();
    if (!MapManager::GetInstance().world_) return;
    if (support::Game::Top<GameForm>()) {
        // Once seen, it stays true for the rest of the run.
        sawRivalArrive |= GameForm::GetInstance().InState(GameForm::STATE_RIVAL_APPEAR);
        lowestMoney_ = std::min<std::int64_t>(lowestMoney_, S::Money());
        // Only the peak is kept here; Check compares it with its limit.
        longestQueue_ = std::max(longestQueue_, PlayerData::GetInstance().offset_money_l_.size());
    }

    constexpr int kDay = CElapsedTime::MONTH_FRAME, kLastSteps = 20;  // notices may cover some of them
    const int now = CElapsedTime::GetTotalFrame();
    // Closes a day at the first glance within its last 20 steps. The exchange runs only inside
    // that stretch and stores the day's number, so further glances on the same day find it there
    // and leave. A day without a glance in those steps is never closed.
    if (now % kDay < kDay - kLastSteps || std::exchange(closedDay_, now / kDay) == now / kDay) return;
    CloseDay();
    if (S::Month() == kMonths - 1) CloseYear();
}

/// It may be within a frame, so what is wrong waits for the next check.
void Chronicle::CloseDay() {
    // Has to run before midnight: S::Month() picks the day in the sales and in the books alike.
    const std::int64_t sold = PlayerData::GetInstance().GetProductSales(S::Month(), -1);
    const std::int64_t fees = BookedToday(PlayerData::REPORTTYPE_BUILDING);
    const auto salesOf = [](const ProductData& product) { return product.monthly_sales_.at(S::Month()); };
    daysWithFees += fees > 0;
    // Sales of zero are a fault in themselves, because the comparisons below would hold for a day
    // on which nothing happened.
    if (sold == 0) broken_.push_back("each day has sales");
    if (sold != SumUp(Data::productData, salesOf))
        broken_.push_back("the products' sales add up to the day's");
    // The income booked under REPORTTYPE_BENEFIT must be exactly sales plus fees. With sales of
    // 5,000 and fees of 300, any total but 5,300 is noted.
    if (sold + fees != BookedToday(PlayerData::REPORTTYPE_BENEFIT))
        broken_.push_back("the books show what was sold, and the fees");
}

/// A season's result is there for a moment only.
void Chronicle::WatchRival() {
    const RivalManager& rivals = RivalManager::GetInstance();
    // Counts only the moment when the flag goes up. The exchange stores the flag at each glance,
    // so a result that stays for several glances is counted once, and the flag has to be seen down
    // before the next one counts.
    if (std::exchange(isSeasonJudged_, rivals.isRegistResult_) || !rivals.isRegistResult_) return;
    // Whatever isn't a win goes down as a loss.
    ++(port::At(rivals.winLose_, rivals.battleMonth_) == RivalManager::WIN ? running_.seasonsWon
                                                                           : running_.seasonsLost);
}

void Chronicle::WatchWeek() {
    const int week = CElapsedTime::GetTotalFrame() / CElapsedTime::WEEK_FRAME;
    if (week_ == week) return;
    // The count is stored before the return below, so the first call only sets the starting point.
    // Otherwise all that was known at the start would pass for one week's news.
    const int known = CountKnown(), news = known - std::exchange(known_, known);
    if (std::exchange(week_, week) == -1) return;
    // If 40 things are known, then 40 and then 47, that makes one quiet week and one with 7 finds.
    // When several weeks pass between two checks, their finds count as one week's.
    running_.quietWeeks += news == 0;
    running_.fullestWeek = std::max(running_.fullestWeek, news);
}

void Chronicle::Check() {
    WatchWeek();
    // Throws for the first rule noted, in the order in which they were found. The list isn't
    // emptied, so a caller that catches the error meets it again at the next check.
    for (const std::string& rule : broken_)
        Require(false, rule.c_str());
    Require(S::Idea() >= 0 && S::Kpoint() >= 0, "ideas and points aren't negative");
    Require(longestQueue_ < 50, "the status bar keeps up with the payments");
    CheckShelves();
    CheckCustomers();
    // The text is empty when nothing was found; otherwise it becomes the message as it stands.
    if (const std::string ghost = support::store::FindGhost(); !ghost.empty())
        throw std::runtime_error(ghost);
}

void Chronicle::CheckCustomers() {
    // Counted from the first check that saw the customer, which may be later than the arrival.
    // Someone first seen at step 1,000 may still be there at 7,000, but not at 7,001.
    constexpr int kLongestVisit = 6000;
    const int now = CElapsedTime::GetTotalFrame();
    std::map<int, int> present;
    for (const Ref<Human>& human : HumanManager::GetInstance().GetHumanInMap(S::CurrentMapId)) {
        if (human->type_ != Human::TYPE_CUSTOMER) continue;
        // try_emplace leaves an earlier entry alone and gives its step; only a newcomer gets the
        // present one.
        const int since = present[human->id_] = arrivals_.try_emplace(human->id_, now).first->second;
        if (now - since > kLongestVisit)
            throw std::runtime_error(support::store::Describe(*human) + " never leaves");
    }
    // Keeps only those who are in the store now. Whoever left is forgotten, so a later visit
    // starts from zero instead of adding to the last one.
    arrivals_ = std::move(present);
}

void Chronicle::CloseYear() {
    const PlayerData& player = PlayerData::GetInstance();
    const MapManager& maps = MapManager::GetInstance();
    // Must run once a year only: ShareOfNeighbours and the exchange of lowestMoney_ start their
    // next period as they are read. Rank, money and the like show the state at this moment, while
    // the values from running_ cover the year.
    years.push_back(
        {.rank = S::Rank(),
         .area = player.CurrentArea().id_,
         .stores = SumUp(Data::areaData, &AreaData::isOpenHereBefore),
         .clerks = SumUp(HumanManager::GetInstance().GetClerkList(S::CurrentMapId),
                         [](const Ref<Clerk>& clerk) { return clerk->shift_ != -1; }),
         .types = SumUp(player.type_find_),
         .products = SumUp(player.product_find),
         .shelves = maps.GetTotalShelf(S::CurrentMapId),
         .quality = maps.GetShelfMaxQuality(S::CurrentMapId),
         .regulars = player.GetTotalRegularCustomer(),
         .dreams = SumUp(Data::customerData, &CustomerData::GetDreamProductBoughtNum),
         .rivalsBeaten = SumUp(
             Data::areaData, [](const AreaData& a) { return a.rival_ != -1 && a.goal_passed_[a.RIVAL_WIN]; }),
         .contests = SumUp(Data::compeData, &CompeData::isFinish),
         .grandPrix = S::GrandprixWinCount(),
         .achievements = player.achievement_finish_num_,
         .visitsADay = player.GetCustomerComeNum(-1, S::CurrentMapId) / kMonths,
         .finds = SumUp(player.product_find) + SumUp(player.chipModel_find) + SumUp(player.clerk_find) +
                  SumUp(player.customer_find) + SumUp(Data::allianceData, &AllianceData::isFound) +
                  SumUp(player.area_find),
         .racks = SpRackManager::GetInstance().GetTotalUnlockSpRack(),
         .celebrities = SumUp(Data::customerData,
                              [](const CustomerData& c) {
                                  // Counts rare customers who have come at least once, not how
                                  // often they came.
                                  return c.Check(CustomerData::FLAG_RARE) &&
                                         c.Check2(CustomerData::FLAG2_FIRST_VISIT);
                              }),
         .regularsOfLateTowns = SumUp(
             Data::customerData,
             [](const CustomerData& c) { return c.area_ >= Data::areaData.Size() - 4 && c.IsRegular(); }),
         .visitsByNeighbours = ShareOfNeighbours(),
         .seasonsWon = running_.seasonsWon,
         .seasonsLost = running_.seasonsLost,
         .quietWeeks = running_.quietWeeks,
         .fullestWeek = running_.fullestWeek,
         .windows = running_.windows,
         .interruptions = running_.interruptions,
         .sales = player.GetAnnualSales(S::CurrentMapId),
         .money = S::Money(),
         .lowestMoney = std::exchange(lowestMoney_, INT64_MAX),
         .ideas = S::Idea(),
         .points = S::Kpoint(),
         .score = player.annualHighScore_,
         .moneyWanted = CostOfAllLevels(),
         .ideasWanted = SumUp(Data::typeData, CostOfAllDevelopments)});
    // Starts the next year's windows, weeks and seasons at zero, after the row above has copied
    // them.
    running_ = {};
}

/// In percent, and of this year's visits only.
int Chronicle::ShareOfNeighbours() {
    const int here = PlayerData::GetInstance().CurrentArea().id_;
    int all = 0, neighbours = 0;
    for (const CustomerData& customer : Data::customerData) {
        // The game keeps a total for all years. The last total is put aside in visits_, and the
        // difference is what this year added.
        const int visits = customer.num_comeStore_,
                  news = visits - std::exchange(visits_[customer.id_], visits);
        all += news;
        neighbours += customer.area_ == here ? news : 0;
    }
    // A neighbour who goes from 12 visits to 20 and a stranger from 30 to 54 add 8 and 24, which
    // gives 800 / 32 = 25. A year without visits gives 0 instead of a division by zero, and
    // fractions are dropped.
    return all == 0 ? 0 : neighbours * 100 / all;
}

std::string Chronicle::Table() const {
    std::ostringstream head, body;
    for (int number = 1; const Year& y : years) {
        // The order here is that of the columns. Names ending in /k hold thousands, cut off and
        // not rounded: 1,999 shows as 1.
        const std::pair<std::string, std::int64_t> cells[] = {{"year", number++},
                                                              {"rank", y.rank},
                                                              {"area", y.area},
                                                              {"clerks", y.clerks},
                                                              {"types", y.types},
                                                              {"products", y.products},
                                                              {"finds", y.finds},
                                                              {"shelves", y.shelves},
                                                              {"quality", y.quality},
                                                              {"regulars", y.regulars},
                                                              {"dreams", y.dreams},
                                                              {"rivals", y.rivalsBeaten},
                                                              {"contests", y.contests},
                                                              {"feats", y.achievements},
                                                              {"visits", y.visitsADay},
                                                              {"neighbours%", y.visitsByNeighbours},
                                                              {"late", y.regularsOfLateTowns},
                                                              {"stars", y.celebrities},
                                                              {"racks", y.racks},
                                                              {"won", y.seasonsWon},
                                                              {"lost", y.seasonsLost},
                                                              {"quiet", y.quietWeeks},
                                                              {"fullest", y.fullestWeek},
                                                              {"windows", y.windows},
                                                              {"stops", y.interruptions},
                                                              {"sales/k", y.sales / 1000},
                                                              {"money/k", y.money / 1000},
                                                              {"lowest/k", y.lowestMoney / 1000},
                                                              {"wanted/k", y.moneyWanted / 1000},
                                                              {"ideas", y.ideas},
                                                              {"wanted", y.ideasWanted},
                                                              {"points", y.points},
                                                              {"score", y.score}};
        // The heading is built anew for each year and the last one stays, so it appears once above
        // all rows. Without any year it is empty.
        head = {};
        for (const auto& [name, value] : cells) {
            head << ' ' << name;
            // A column is as wide as its name and the blank before it: under "rank" the value 12
            // takes five places. A longer value isn't cut but pushes the rest of its row to the
            // right.
            body << std::setw(static_cast<int>(name.size()) + 1) << value;
        }
        body << '\n';
    }
    return head.str() + '\n' + body.str();
}

std::vector<std::string> Chronicle::UnseenScreens() const {
    std::vector<std::string> names;
    // Compares the registry's names with those that Note was given, so a screen counts as seen
    // only if both spell it alike.
    for (const ScreenRegistry::Entry& entry : ScreenRegistry::GetInstance().Entries()) {
        if (!screens.contains(entry.name.ToUtf8())) names.push_back(entry.name.ToUtf8());
    }
    return names;
}

}  // namespace game::playthrough
