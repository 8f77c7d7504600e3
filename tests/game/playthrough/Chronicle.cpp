#include "tests/game/playthrough/Chronicle.h"

#include "game/player/CElapsedTime.h"
#include "game/player/PlayerData.h"
#include "game/save/S.h"
#include "game/screens/base/ScreenRegistry.h"
#include "tests/support/game/StoreKit.h"

#include <cstdio>
#include <set>

namespace game::playthrough {
namespace {

void Require(bool holds, const char* rule) {
    if (!holds) throw std::runtime_error(std::string("it doesn't hold that ") + rule);
}

void CheckShelves() {
    std::set<int> onSale;
    for (const Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId, true)) {
        Require(shelf->monthly_restockLeft_ >= 0, "no back room holds less than nothing");
        for (int slot = 0; slot < shelf->GetTotalSellProduct(); ++slot) {
            const int product = shelf->sellProductId[slot];
            if (product == -1) continue;
            Require(shelf->stock[slot] >= 0 && shelf->stock[slot] <= shelf->stock_max[slot],
                    "a slot's stock is within its bounds");
            Require(onSale.insert(product).second, "a product stands on one shelf only");
        }
    }
}

void CheckBooks() {
    const PlayerData& player = PlayerData::GetInstance();
    Require(S::Idea() >= 0 && S::Kpoint() >= 0, "ideas and points aren't negative");
    Require(player.offset_money_l_.size() < 50, "the status bar keeps up with the payments");
    if (CElapsedTime::GetHour() != 23) return;
    const int sales = player.GetProductSales(S::Month(), -1);
    Require(sales > 0, "each day has sales");
    Require(sales == player.GetMonthlyReportInfo(PlayerData::REPORTTYPE_PRODUCT, PlayerData::REPORT_PLUS,
                                                 S::Month(), -1),
            "the books show what was sold");
}

}  // namespace

void Chronicle::Check() {
    lowestMoney = std::min<std::int64_t>(lowestMoney, S::Money());
    CheckShelves();
    CheckBooks();
    CheckCustomers();
    if (const std::string ghost = support::store::FindGhost(); !ghost.empty())
        throw std::runtime_error(ghost);
}

void Chronicle::CheckCustomers() {
    constexpr int kLongestVisit = 6000;
    const int now = CElapsedTime::GetTotalFrame();
    std::map<int, int> present;
    for (const Ref<Human>& human : HumanManager::GetInstance().GetHumanInMap(S::CurrentMapId)) {
        if (human->type_ != Human::TYPE_CUSTOMER) continue;
        const int since = present[human->id_] = arrivals_.try_emplace(human->id_, now).first->second;
        if (now - since > kLongestVisit)
            throw std::runtime_error(support::store::Describe(*human) + " never leaves");
    }
    arrivals_ = std::move(present);
}

void Chronicle::CloseYear() {
    const PlayerData& player = PlayerData::GetInstance();
    const MapManager& maps = MapManager::GetInstance();
    const auto count = [](const auto& range, auto test) {
        return static_cast<int>(std::ranges::count_if(range, test));
    };
    const Year& y = years.emplace_back(Year{
        .rank = S::Rank(),
        .area = player.CurrentArea().id_,
        .stores = count(Data::areaData, &AreaData::isOpenHereBefore),
        .clerks = count(HumanManager::GetInstance().GetClerkList(S::CurrentMapId),
                        [](const Ref<Human>& clerk) { return clerk->shift_ != -1; }),
        .types = count(player.type_find_, std::identity()),
        .products = count(player.product_find, std::identity()),
        .shelves = maps.GetTotalShelf(S::CurrentMapId),
        .quality = maps.GetShelfMaxQuality(S::CurrentMapId),
        .regulars = player.GetTotalRegularCustomer(),
        .rivalsBeaten = count(
            Data::areaData, [](const AreaData& a) { return a.rival_ != -1 && a.goal_passed_[a.RIVAL_WIN]; }),
        .contests = player.competition_win_num_,
        .achievements = player.achievement_finish_num_,
        .visitsADay = player.GetCustomerComeNum(-1, S::CurrentMapId) / kMonths,
        .sales = player.GetAnnualSales(S::CurrentMapId),
        .money = S::Money(),
        .ideas = S::Idea(),
        .points = S::Kpoint(),
        .score = player.annualHighScore_});
    if (years.size() == 1)
        std::puts(
            "year rank area clerks types products shelves quality regulars rivals contests feats visits"
            "  sales/k  money/k ideas points  score");
    std::printf("%4zu %4d %4d %6d %5d %8d %7d %7d %8d %6d %8d %5d %6d %8ld %8ld %5ld %6ld %6ld\n",
                years.size(), y.rank, y.area, y.clerks, y.types, y.products, y.shelves, y.quality, y.regulars,
                y.rivalsBeaten, y.contests, y.achievements, y.visitsADay, y.sales / 1000, y.money / 1000,
                y.ideas, y.points, y.score);
    std::fflush(stdout);
}

std::string Chronicle::UnseenScreens() const {
    std::string names;
    for (const ScreenRegistry::Entry& entry : ScreenRegistry::GetInstance().Entries()) {
        if (!screens.contains(entry.name.ToUtf8())) names += " " + entry.name.ToUtf8();
    }
    return names;
}

}  // namespace game::playthrough
