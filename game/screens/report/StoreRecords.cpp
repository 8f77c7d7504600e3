/*
 * Turns the state of the running game into a list of name and value texts. The figures come from
 * the data tables, the player's data and several managers, and small helpers put them into their
 * units or search for the best one. The values are read at the moment of the call and kept as
 * text, so the list doesn't follow later changes.
 */
#include "game/screens/report/StoreRecords.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/MyFormBase.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Topics.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game::report {
namespace {

using Form = MyFormBase;
constexpr Text kNoRecord = u"--";

// The unit marks the place of the number with <0>: u"<0>台" and 12 give "12台".
Text Counted(const Text& unit, std::int64_t count) {
    return Form::LT(unit, Form::Comma(count));
}

// A tab separates the two values that fill <0> and <1>: "3" and "7" in u"<0>/<1>回" give "3/7回". A
// tab inside one of them would shift the rest.
Text Both(const Text& text, const Text& first, const Text& second) {
    return Form::LT(text, first + u"\t" + second);
}

/// The greatest value(mapId), and where. Of equals the first store counts.
template <class Value>
Text BestStore(Value value) {
    // Starting below zero lets a store with the value 0 win; a negative value is passed over.
    int best = -1;
    const AreaData* where = nullptr;
    for (int mapId = 0; mapId < CountStores(); ++mapId) {
        const AreaData* area = Data::areaData.Find(PlayerData::GetInstance().GetAreaId(mapId));
        // The area is tested first, so value isn't asked about a store that was never opened. With
        // 5, 8 and 8, the second store is taken and the third fails the comparison.
        if (!area || !area->isOpenHereBefore() || value(mapId) <= best) continue;
        best = value(mapId);
        where = area;
    }
    // No area was kept if no store passed the tests, and then the dashes stand instead of a
    // number.
    return where ? Form::Comma(best) + Form::LT(u"(<0>)", where->name_) : kNoRecord;
}

Text GetMaxSellingProductQualityText() {
    const ProductData* best = nullptr;
    for (const std::vector<ProductData*>& products : PlayerData::GetInstance().sellProduct_) {
        for (const ProductData* product : products) {
            // The start at 0 means that a product without a quality above zero doesn't count.
            // Empty places in the lists are skipped, and among equals the first one found stays.
            if (product && product->GetQuality() > (best ? best->GetQuality() : 0)) best = product;
        }
    }
    return best ? Both(u"<0>(<1>)", Form::Comma(best->GetQuality()), best->name_) : kNoRecord;
}

}  // namespace

std::vector<Record> StoreRecords() {
    using std::ranges::count, std::ranges::count_if;
    const PlayerData& p = PlayerData::GetInstance();
    const HumanManager& people = HumanManager::GetInstance();
    // The same limit on sebFrame_ as in the drawing of the award icons, so the count agrees with
    // the icons shown at full strength.
    const auto isWon = [](const SpecialRewardData& award) {
        return award.sebFrame_ >= 0 && award.isFinish();
    };
    const auto isPerfect = [](const CustomerData& c) {
        return c.Check2(CustomerData::FLAG2_MINIGAME_PERFECT);
    };
    // Wins and losses together are the contests entered. One side is widened before the addition,
    // so the sum can't overflow an int.
    const std::int64_t contests = std::int64_t{p.competition_win_num_} + p.competition_lose_num_;
    // clang-format off
    return {
        {u"店舗数", ToText(count_if(Data::areaData, &AreaData::isOpenHereBefore))},
        {u"目標達成", Form::LT(u"<0>地域", count_if(Data::areaData, &AreaData::isGoalCleared))},
        {u"総棚数", Counted(u"<0>台", std::ssize(MapManager::GetInstance().GetShelfList()))},
        {u"提携先", Counted(u"<0>件", count_if(Data::allianceData, &AllianceData::isCompleted))},
        {u"年末賞特別賞", Form::LT(u"<0>個", count_if(Data::specialRewardData, isWon)), true},
        {u"年末賞ｸﾞﾗﾝﾌﾟﾘ", S::GrandprixWinCount < 1 ? Form::LT(u"獲得なし") : Form::LT(u"<0>回", S::GrandprixWinCount())},
        {u"季節のﾗﾝｷﾝｸﾞ", S::BestSeasonRank < 0 ? kNoRecord : Form::LT(u"最高 <0>位", S::BestSeasonRank())},
        {u"最高品質", GetMaxSellingProductQualityText()},
        {u"経営評価達成", Counted(u"<0>個", AchievementManager::GetInstance().GetTotalFinishAchievement())},
        {u"累計来店数", Counted(u"<0>人", people.GetTotalCustomerCome())},
        {u"満足したお客様", Counted(u"<0>人", people.GetTotalRegularCustomer())},
        {u"評判BEST", BestStore([&](int mapId) { return Topics::GetMapTopic(mapId); })},
        {u"棚の魅力BEST", BestStore([&](int mapId) { return p.shelfTotalCharm_[mapId]; })},
        {u"接客BEST", BestStore([&](int mapId) { return p.clerkTotalWill_[mapId]; })},
        {u"利益BEST", Form::YEN(p.player_best_profit)},
        {u"ﾚｼﾞ会計最高額", Form::YEN(p.player_best_regi_sales_)},
        {u"1日売上BEST", Form::YEN(p.player_best_monthly_sales_)},
        {u"1日来店BEST", Counted(u"<0>人", p.player_best_monthly_customerCome_)},
        {u"専門ラック", Both(u"店内 <0> / 発見 <1>", ToText(count(p.spRack_exist, true)), ToText(count(p.spRack_find, true)))},
        {u"提携交渉回数", Counted(u"<0>回", p.alliance_nego_num)},
        {u"ｱｲﾃﾑ利用回数", Counted(u"<0>回", p.item_use_cnt_)},
        {u"累計販売数", Counted(u"<0>個", SumOf(p.overall_allProduct_sell_num_))},
        {u"累計販売額", Form::YEN(SumOf(p.overall_allProduct_sales_))},
        {u"ｺﾝﾃｽﾄ優勝/参加", Both(u"<0>/<1>回", Form::Comma(p.competition_win_num_), Form::Comma(contests))},
        {u"特別ｷﾞﾌﾄのﾊﾟｰﾌｪｸﾄ", Counted(u"<0>回", count_if(Data::customerData, isPerfect))},
    };
    // clang-format on
}

}  // namespace game::report
