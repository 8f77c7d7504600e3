// The store's ventures, each from its start to its reward.
#include "game/data/ScriptType.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PatternManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SaleRankingManager.h"
#include "game/store/business/SeasonRankingManager.h"
#include "game/store/business/SpRackManager.h"
#include "game/store/business/TypeDevelopManager.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

#include <set>

namespace game {
namespace {

namespace store = support::store;
using store::Opened;

// The stocked game is started in the constructor and not in SetUp, so it already exists when the
// members of derived fixtures are initialised. The contest fixture relies on this when it fetches
// its clerk.
class BusinessTest : public support::GameFixture {
  protected:
    BusinessTest() { game.NewStockedGame(); }

    static PlayerData& Player() { return PlayerData::GetInstance(); }
    static RivalManager& Rivals() { return RivalManager::GetInstance(); }
    static Building& Shelf(int index = 0) {
        return *MapManager::GetInstance().GetShelfList(S::CurrentMapId).at(index);
    }
    template <class Table, class Test>
    static auto& First(const Table& table, Test test) {
        // Gives a reference to the record itself, so tests can change the table through it.
        // Without a match, at(0) throws and the test fails at once.
        return *RecordsOf(table, test).at(0);
    }
    // Each value stands for one month: the result is entered and then evaluated. Entering alone
    // leaves the decision to the next update, which one test uses to let the month's end decide.
    static void Fight(std::initializer_list<bool> months) {
        for (const bool won : months) {
            Rivals().RegistBattleResult(won);
            Rivals().UpdateBattleResult();
        }
    }
    static int RivalPeople() {
        return static_cast<int>(std::ranges::count_if(HumanManager::Everybody(), [](const Ref<Human>& h) {
            return h->mapId_ == S::CurrentMapId && h->isRival();
        }));
    }
    /// Cells whose costs of walking are not those of what stands there now.
    static int CountStaleWays() {
        int stale = 0;
        store::Map().ForMapChips(store::Map().WholeMap(), [&](MapChip& chip) {
            // The costs are copied for each direction before the cell is updated, and any
            // difference counts as one stale cell. The update also repairs the cell, so a second
            // count right afterwards would find nothing.
            const auto costs = [&] {
                std::array<int, Dir::END> all{};
                for (int dir = 0; dir < Dir::END; ++dir)
                    all[dir] = chip.GetRouteCost(dir).Cost;
                return all;
            };
            const auto before = costs();
            chip.UpdateNeighborCost();
            stale += before != costs();
        });
        return stale;
    }
    /// With the next step a month begins. The clerks have come who would by then.
    static void JumpToMonthsEnd() {
        // The clock is moved without playing the steps in between, so the night shift has to be
        // called in by hand.
        S::ElapsedTime += store::StepsUntilHour(0);
        HumanManager::GetInstance().UpdateClerkStartShift(S::CurrentMapId, CElapsedTime::SHIFT::NIGHT);
    }
};

// --- Rivals ----------------------------------------------------------------------------------------------

TEST_F(BusinessTest, ARivalOpensSellsAndWithdraws) {
    const Opened<screens::RivalWithdraw> withdrawals;
    const int mapId = S::CurrentMapId;
    // The battle and the rival's store that the new game brings are removed first. The number of
    // buildings is then that of the bare map, to which each withdrawal must return.
    Rivals().CancelBattle();
    Rivals().CloseRivalStore(mapId);
    const int bareMap = store::Map().Buildings().Size();

    // The second round shows that the first withdrawal left nothing behind that would hinder a new
    // rival.
    for (int battle = 1; battle <= 2; ++battle) {
        Rivals().Appear(mapId, 1, false);
        Rivals().StartBattle();
        EXPECT_EQ(Rivals().GetMapRivalId(mapId), 1);
        EXPECT_GE(RivalPeople(), 1);
        EXPECT_EQ(CountStaleWays(), 0);

        const int salesBefore = Rivals().GetRivalSales(-1, mapId);
        {
            // Hardly anybody wants the player's store.
            const Temporarily unpopular(Player().customerEnterStoreRateOffset_, -100);
            // Thirty customers arrive 80 steps apart, 2,400 steps in all, and after each step
            // nobody may be stuck. This covers the ways through the rival's store while it is in
            // use.
            for (int i = 0; i < 30; ++i) {
                HumanManager::GetInstance().CreateCustomer(mapId, Data::customerData[i % 5], true);
                for (int step = 0; step < 80; ++step) {
                    game.Steps(1);
                    for (const Ref<Human>& human : HumanManager::Everybody())
                        ASSERT_FALSE(human->flag_move_.Has(Human::FLAG_MOVE_IMPOSSIBLE))
                            << store::Describe(*human);
                }
            }
        }
        EXPECT_GT(Rivals().GetRivalCustomerComeNum(-1, mapId), 3);
        EXPECT_GT(Rivals().GetRivalSales(-1, mapId), salesBefore);

        // Three wins out of four months end the battle, and the single loss in between does not
        // prevent it.
        Fight({true, false, true, true});
        EXPECT_FALSE(Rivals().IsOpenOnMap(mapId) || Rivals().isBattle_);
        // The wins are counted by area and kept from one round to the next, so the count equals
        // the number of the round.
        EXPECT_EQ(Rivals().rival_win_num_[Player().GetAreaId(mapId)], battle);
        EXPECT_EQ(std::ssize(withdrawals), battle);
        EXPECT_EQ(RivalPeople(), 0);
        EXPECT_EQ(store::Map().Buildings().Size(), bareMap);
        EXPECT_EQ(CountStaleWays(), 0);
        EXPECT_EQ(store::FindGhost(), "");
    }
}

TEST_F(BusinessTest, StoresThatGrowCanBeWalkedThrough) {
    for (int level = 0; level < 2; ++level) {
        MapManager::GetInstance().UnlockRivalExpandChip(S::CurrentMapId);
        MapManager::GetInstance().UnlockExpandChip(S::CurrentMapId);
        // Opening new cells changes the ways of their neighbours too, so the costs are compared
        // over the whole map after each stage.
        EXPECT_EQ(CountStaleWays(), 0);
    }
    Rivals().CancelBattle();
    EXPECT_EQ(CountStaleWays(), 0);
    Rivals().Appear(S::CurrentMapId, 1, false);
    EXPECT_EQ(CountStaleWays(), 0);
}

TEST_F(BusinessTest, ABattleThatIsLostOrDrawnGoesOn) {
    Rivals().StartBattle();
    // Three losses decide the battle against the player, yet it stays on and the count of losses
    // starts again from 0.
    Fight({false, false, false});
    EXPECT_TRUE(Rivals().isBattle_);
    EXPECT_EQ(Rivals().GetAnnualLoseCount(), 0);

    // No new year clears these.
    Fight({true, false, true, false, true});
    // The first four months end two to two. That draw empties the four places, and the fifth
    // month's win is the first entry of the next round, with -1 in the places still open.
    EXPECT_THAT(Rivals().winLose_, testing::ElementsAre(RivalManager::WIN, -1, -1, -1));
}

TEST_F(BusinessTest, TheFirstLostBattleIsToldBeforeItIsExplained) {
    Rivals().CancelBattle();
    Rivals().Appear(S::CurrentMapId, 1, false);
    Rivals().StartBattle();
    Fight({false, false});
    // The third loss is entered but not evaluated here. The step into the new month does that, and
    // so brings up the screens a player would see.
    Rivals().RegistBattleResult(false);
    JumpToMonthsEnd();
    game.Frames(2);
    std::vector<Text> told;  // the upper ones first
    const FormManager& forms = FormManager::GetInstance();
    // Forms lie in a stack with the topmost last, so going backwards gives the order in which the
    // player meets them. Forms of other kinds are passed over.
    for (int i = forms.GetFormsNum() - 1; i >= 0; i--) {
        const Text name = forms.GetForm(i)->ClassName();
        if (name.Contains(u"Talk") || name.Contains(u"SubFormEvent")) told.push_back(name);
    }
    EXPECT_THAT(told, testing::ElementsAre(Text(u"SubFormEvent"), Text(u"SubFormTalk")));
}

TEST_F(BusinessTest, TheManagersSurviveLoadingAndNotANewGame) {
    Rivals().CancelBattle();
    Rivals().Appear(S::CurrentMapId, 2, false);
    Rivals().StartBattle();
    Fight({true});
    // These values differ from what a new game sets up, so a manager that failed to store its part
    // would be noticed on comparison.
    Rivals().RegisterRivalSales(3, 700);
    Rivals().rival_win_num_[4] = 2;
    PRManager::GetInstance().SetCurrentPR(1);
    PRManager::GetInstance().SetPRProduct(2, 5);
    DemandManager::GetInstance().demandId_[3] = 1;
    PeddlerManager::GetInstance().flag_ = PeddlerManager::FLAG_MOP_BOUGHT;
    const auto state = [] {
        // The tuple holds copies, so what was saved does not change along with the managers when a
        // new game begins.
        return std::tuple(Rivals().winLose_, Rivals().rivals_, Rivals().rival_win_num_,
                          Rivals().GetRivalSales(-1, 3), PRManager::GetInstance().productIds,
                          DemandManager::GetInstance().demandId_, PeddlerManager::GetInstance().flag_);
    };
    const auto saved = state();
    game.Save();
    // The new game wipes the managers in between. Without it the comparison would succeed even if
    // loading restored nothing.
    game.NewQuietGame();
    EXPECT_EQ(Rivals().rival_win_num_[4] + Rivals().GetAnnualWinCount(), 0);
    EXPECT_FALSE(PeddlerManager::GetInstance().flag_.Has(PeddlerManager::FLAG_MOP_BOUGHT));
    game.Load();
    EXPECT_EQ(state(), saved);
}

// --- Contests --------------------------------------------------------------------------------------------

class ContestTest : public BusinessTest {
  protected:
    void Enter(CompeData& contest) {
        // The contest has to be the current one before it starts, because the start is given just
        // a shelf and a clerk.
        contests.SetCurrentCompetition(contest);
        contests.StartCompetition(Shelf(), *clerk);
    }
    CompetitionManager& contests = CompetitionManager::GetInstance();
    Ref<Clerk> clerk = HumanManager::GetInstance().GetClerkList(S::CurrentMapId).at(0);
};

TEST_F(ContestTest, AWinBringsThePrizesAndTheProduct) {
    const Opened<screens::NewCompetition> notices;
    const Opened<screens::CompetitionGetReward> prizes;
    const Opened<screens::SpReward> products;
    // One with a product as its special prize that does not repeat, so that it must be gone from
    // the list once it has been won.
    CompeData& contest = First(Data::compeData, [](const CompeData& each) {
        return each.specialIdeaRewardId_ != -1 && !each.isLoop();
    });
    S::Rank = contest.require_lv_;
    contests.CheckNewCompetition();
    // The rank alone is not enough: no notice comes until the contest menu has been discovered.
    EXPECT_TRUE(notices.empty());
    Finds::DiscoverMenu(MenuData::CONPE);
    contests.CheckNewCompetition();
    EXPECT_TRUE(Contains(contests.CreateAvailableCompetitionList(), &contest));

    const int onTheme = First(Data::productData, [&](const ProductData& each) {
                            return each.subType_ == contest.subType_;
                        }).id_;
    // All twelve slots fit the theme and the bonuses are huge, so the win asserted below does not
    // depend on the tables' ordinary values.
    store::Sell(Shelf(), std::vector(12, onTheme));
    Shelf().bonusAltShelfCharm_ = Shelf().bonusAltShelfQuality_ = 100000;
    Enter(contest);
    ASSERT_TRUE(contests.Ch_winCompetition(Shelf()));
    // Winning by itself hands out nothing. The product becomes known when the reward is collected.
    EXPECT_FALSE(Player().product_find[contest.specialIdeaRewardId_]);
    contests.GetReward(true);
    contests.EndCompetition(true);

    EXPECT_EQ(prizes.size(), 4u);
    EXPECT_EQ(products.size(), 1u);
    EXPECT_TRUE(Player().product_find[contest.specialIdeaRewardId_]);
    EXPECT_TRUE(
        Data::productData[contest.specialIdeaRewardId_].Check2(ProductData::FLAG2_IS_COMPE_SPECIAL_REWARD));
    EXPECT_TRUE(clerk->cl_data_->Check2(ClerkData::FLAG2_WIN_COMPETITION));
    EXPECT_FALSE(Contains(contests.CreateAvailableCompetitionList(), &contest));
    EXPECT_EQ(Player().competition_win_num_, 1);
}

TEST_F(ContestTest, SlotsThatMissTheThemeLowerTheScore) {
    CompeData& contest = First(Data::compeData, [](const CompeData& each) {
        return each.shelfParameter_compe_ == CompeData::SHELF_PARAM_QUALITY;
    });
    const auto product = [&](bool ofType, bool ofSubType) {
        return First(Data::productData,
                     [&](const ProductData& p) {
                         return (p.type_ == contest.type_) == ofType &&
                                (p.subType_ == contest.subType_) == ofSubType;
                     })
            .id_;
    };
    const int hit = product(true, true), near = product(true, false), off = product(false, false);
    // Each case pairs the slots with the percentage expected of them. Three hits alone give 25,
    // but 51 when a near miss and a product off the theme fill two of the empty slots, so gaps
    // weigh heavily.
    const std::pair<std::vector<int>, int> kRates[] = {
        {{hit, hit, hit, hit, hit, hit}, 100}, {{hit, hit, hit, near, off, -1}, 51}, {{hit, hit, hit}, 25}};
    Enter(contest);
    for (const auto& [slots, rate] : kRates) {
        store::Sell(Shelf(), slots);
        // The bonus makes up the difference to exactly 10000, whatever the products contribute.
        // The score then depends on the fit alone: 100 percent gives 8,500 and 51 percent gives
        // 4,335.
        Shelf().bonusAltShelfQuality_ += 10000 - Shelf().GetQuality();
        contests.CalculatePlayerScore(Shelf());
        EXPECT_EQ(Player().competition_shelfInfo_[PlayerData::COMPE_SHELF::SCORE], rate * 85);
    }
    // With nothing on the theme the contest is lost, and the clerk's share is 0 as well.
    store::Sell(Shelf(), std::vector(6, off));
    EXPECT_FALSE(contests.Ch_winCompetition(Shelf()));
    EXPECT_EQ(Player().competition_clerkInfo_[PlayerData::COMPE_CLERK::SCORE], 0);
}

TEST_F(ContestTest, ClerksKnowHowTheyCompareWithTheStrongestRival) {
    CompeData& contest = Data::compeData[0];
    // The contest's values are set by hand so that the borders below do not move with the tables.
    contest.clerkParameter_compe = 0;
    contest.clerkParameter_rival_ = {40, 20};
    contest.shelfParameter_rival_ = {160, 80};
    contests.SetCurrentCompetition(contest);
    ClerkData& clerk = *HumanManager::GetInstance().GetClerkDataList(-1).at(0);
    constexpr int kStrong = CompetitionManager::COMPATIBILITY_STRONG,
                  kNormal = CompetitionManager::COMPATIBILITY_NORMAL,
                  kWeak = CompetitionManager::COMPATIBILITY_WEAK;
    // The values sit on both sides of each border: 250 is just strong and 249 is not, 230 is just
    // normal and 229 is weak.
    for (const auto& [stamina, confidence] :
         {std::pair{250, kStrong}, {249, kNormal}, {230, kNormal}, {229, kWeak}}) {
        clerk.cl_stamina_ = stamina;
        EXPECT_EQ(contests.GetClerkCompatibility(clerk.id_), confidence) << stamina;
    }
}

// --- Customers -------------------------------------------------------------------------------------------

TEST_F(BusinessTest, AllWhoFindTheirFavouriteSaySoInTheSameStep) {
    // Everybody is marked as having found a favourite, so that only the three customers picked
    // next have something to say.
    for (CustomerData& customer : Data::customerData)
        customer.SetFlag2(CustomerData::FLAG2_LIKE_PRODUCT_FOUND);
    for (const int id : {3, 5, 7}) {
        CustomerData& customer = Data::customerData[id];
        customer.SetFlag2(CustomerData::FLAG2_LIKE_PRODUCT_FOUND, false);
        customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT);
        // All three like the same product on the same shelf, so one step is enough to satisfy them
        // together.
        customer.likeProductId_[0] = Shelf().sellProductId[0];
    }
    Data::customerData[7].SetFlag2(CustomerData::FLAG2_TELLS_VISIT);
    const Opened<screens::Talk> talks;
    Shelf().SetParamData(true);
    game.Steps(1);
    // Customers 3 and 5 speak in the same step. Number 7 also has a first visit to announce, so
    // his remark about the favourite waits until the open screens are closed.
    ASSERT_EQ(talks.size(), 2u);
    EXPECT_EQ(talks[0].charaId, 3);
    EXPECT_EQ(talks[1].charaId, 5);
    game.CloseScreens();
    game.Steps(2);
    ASSERT_EQ(talks.size(), 3u) << "he has been introduced";
    EXPECT_EQ(talks[2].charaId, 7);
}

// --- Partners, promotion, development --------------------------------------------------------------------

TEST_F(BusinessTest, APartnerIsFoundAndBringsAGroupWhenWon) {
    const Opened<screens::NewAlliance> notices;
    const Opened<screens::Talk> talks;
    AllianceManager& alliances = AllianceManager::GetInstance();
    // The last command of the success script is looked at: its first number is the kind of
    // command, and the second, read further down, is the group it unlocks.
    const auto bringsGroup = [](const AllianceData* each) {
        return each->execScriptSuccess_.back().at(0) == static_cast<int>(ScriptType::UnlockCustomerGroup);
    };
    AllianceData& partner = *First(alliances.GetAllianceList(), bringsGroup);
    ASSERT_FALSE(partner.isFound());
    {
        // The partner's own terms are swapped for one that is met during these two steps. They
        // return at the end of the block, so the rest of the test sees the real ones.
        const Temporarily always(partner.termsScript_,
                                 Script{{static_cast<int>(ScriptType::GameHour), 0, 1}});
        game.Steps(2);
    }
    ASSERT_TRUE(partner.isFound());
    EXPECT_EQ(std::ranges::count(notices, partner.id_, &screens::NewAlliance::allianceId), 1);
    EXPECT_EQ(alliances.GetMapId(partner.id_), S::CurrentMapId());
    EXPECT_EQ(alliances.GetAllianceId(*alliances.GetMapChip(partner.id_, -1)->Model()), partner.id_);
    // The favourite way of negotiating must be worth more than its plain value in the table, hence
    // strictly greater.
    EXPECT_GT(alliances.GetNegotiationOffsetValue(partner.id_, partner.favoriteNegotiation_),
              Data::allianceNegotiationData[partner.favoriteNegotiation_].plusValue_);

    const int group = partner.execScriptSuccess_.back().at(1);
    EXPECT_FALSE(Player().customerGroup_find_[group]);
    // The partner's words come at once, but the group becomes known only in the course of the
    // steps that follow.
    alliances.ExecuteSuccesScript(partner.id_);
    EXPECT_EQ(talks.back().texts.at(0), partner.GetTalkText(AllianceData::TalkType::Success));
    game.Steps(200);
    EXPECT_TRUE(Player().customerGroup_find_[group]);
}

TEST_F(BusinessTest, APromotionRaisesItsProductAndADemandThatPaysIdeas) {
    PRManager& promotions = PRManager::GetInstance();
    DemandManager& demands = DemandManager::GetInstance();
    // The demand must name a subtype and pay in ideas. The product is then taken from that same
    // subtype, so that promoting it can raise such a demand.
    const DemandData& demand = First(Data::demandData, [](const DemandData& each) {
        return each.subType_ != -1 && each.effect_ == DemandData::EFFECT_IDEA;
    });
    ProductData& product =
        First(Data::productData, [&](const ProductData& each) { return each.subType_ == demand.subType_; });
    PromoteData& promotion = Data::promoteData[0];
    // At 100 percent the demand is sure to arise, which takes chance out of the test.
    const Temporarily certain(promotion.demandOccure_rate_[0], 100);
    store::Sell(Shelf(), {product.id_});
    S::Rank = 10;
    promotions.SetCurrentPR(promotion.id_);
    promotions.SetPRProduct(0, product.id_);

    // The month has to begin while the product is in its slot. That one change of month adds the
    // levels, books the cost and draws the demand.
    JumpToMonthsEnd();
    game.Steps(2);
    EXPECT_EQ(product.lv_, promotion.levelAdd_);
    EXPECT_EQ(Player().GetMonthlyReportInfo(PlayerData::REPORTTYPE_PR, PlayerData::REPORT_MINUS, -1, -1),
              promotion.monthlyCost_);
    EXPECT_EQ(Data::demandData[demands.GetCurrentDemandId()].subType_, product.subType_);
    EXPECT_TRUE(Shelf().flag_.Has(Building::FLAG_HAS_DEMAND_PRODUCT));
    // The subtype of the drawn demand is certain, but not which of its demands it is. The one that
    // pays ideas is put in its place before the reward is asked for.
    demands.demandId_[0] = demand.id_;
    EXPECT_EQ(demands.GetDemandReward(product.id_), 1);

    // Without money the next month brings no further levels, and those gained before stay.
    S::Money = 0;
    promotions.UpdateMonth();
    EXPECT_EQ(product.lv_, promotion.levelAdd_);
}

TEST_F(BusinessTest, ADevelopmentCostsIdeasAndTimeAndBringsProducts) {
    const Opened<screens::DevGetProduct> results;
    TypeDevelopManager& lab = TypeDevelopManager::GetInstance();
    // Looks for a product that arrives with the first level of a type that can be developed right
    // now, so that one development is enough to bring it.
    const ProductData& next = First(Data::productData, [&](const ProductData& each) {
        return each.type_level_ == 1 && lab.CanLvUp(each.type_);
    });
    const std::int64_t ideas = S::Idea;
    lab.StartDevelop(next.type_);
    EXPECT_EQ(S::Idea(), ideas - Data::typeData[next.type_].levelUp_cost_[0]);
    // The type is taken as long as its development runs, so it cannot be started twice.
    EXPECT_FALSE(lab.CanLvUp(next.type_));

    const int frames = lab.GetDevelopFrame(next.type_);
    game.Steps(frames / 2);
    EXPECT_EQ(lab.GetDevelopPercent(next.type_), 50);
    EXPECT_FALSE(Player().product_find[next.id_]);
    // Stops one step before the end, where the product must still be missing. The single step
    // further down then has to bring it.
    while (Data::typeData[next.type_].lvUpTimeLeft_ > 1)
        game.Steps(1);
    EXPECT_FALSE(Player().product_find[next.id_]);
    TypeData& other = Data::typeData[next.type_ == TypeData::DRINK ? TypeData::FOOD : TypeData::DRINK];
    // A second development is set to end one step after the first. It stands at 1 when the first
    // is done, so one result is open at that point, and its own follows in the later steps.
    other.lvUpTimeLeft_ = 2;
    game.Steps(1);
    EXPECT_TRUE(Player().product_find[next.id_]);
    EXPECT_EQ(results.size(), 1u);
    EXPECT_EQ(other.lvUpTimeLeft_, 1) << "each ends in its own step";
    game.Steps(5);
    EXPECT_EQ(results.size(), 2u);
}

// --- Rankings --------------------------------------------------------------------------------------------

TEST_F(BusinessTest, TheYearsScoreDecidesThePrize) {
    SaleRankingManager& awards = SaleRankingManager::GetInstance();
    for (const int winner : {0, 1, 2}) {
        // The score is set exactly on the threshold, which already earns the prize. One point less
        // gives the next lower result, and below the lowest threshold that is -1.
        Player().annualHighScore_ =
            Data::specialRewardData[SpecialRewardData::GOOD + winner].ConditionValue();
        EXPECT_EQ(awards.GetWinnerResult2(), winner);
        Player().annualHighScore_--;
        EXPECT_EQ(awards.GetWinnerResult2(), winner - 1);
    }
}

TEST_F(BusinessTest, TheLastMonthOfAYearCountsForTheSalesAward) {
    SpecialRewardData& award = Data::specialRewardData[SpecialRewardData::SALES_OVER];
    auto& lastYear =
        Player().player_income_[2][PlayerData::REPORTYEAR_PREVIOUS][PlayerData::REPORTTYPE_BENEFIT];
    // The whole sum stands in a single month of the previous year, so the award is reached only if
    // that month is added in.
    lastYear[3][PlayerData::REPORT_PLUS] = award.condition_;
    SaleRankingManager::GetInstance().UpdateMonth();
    EXPECT_THAT(SaleRankingManager::GetInstance().GetSpecialRewardList(), testing::Contains(award.id_));
}

TEST_F(BusinessTest, TheSeasonRanksAHundredDifferentCountsAndThePlayersTotal) {
    SeasonRankingManager& ranking = SeasonRankingManager::GetInstance();
    std::set<int> counts;
    // A set drops equal values, so a size of 100 means that at least a hundred different counts
    // occur in the list.
    for (const auto& entry : ranking.CreateSeasonRankingList())
        counts.insert(entry.sell_cnt_);
    EXPECT_EQ(counts.size(), 100u);

    EXPECT_FALSE(ranking.GetPlayerBestSeasonProduct());
    const int first = Shelf().sellProductId[0], second = Shelf().sellProductId[1];
    Data::productData[first].season_sell_count_ = 3;
    Data::productData[second].season_sell_count_ = 4;
    // Before any sale there was no entry at all. Now it names the best seller, with 4 sold, but
    // its count is the total of the player's products, 3 + 4 = 7.
    EXPECT_EQ(ranking.GetPlayerBestSeasonProduct()->productId_, second);
    EXPECT_EQ(ranking.GetPlayerBestSeasonProduct()->sell_cnt_, 7);
}

// --- Shelves ---------------------------------------------------------------------------------------------

TEST_F(BusinessTest, ProductsSideBySideFormARackUntilOneGoes) {
    SpRackManager& racks = SpRackManager::GetInstance();
    const SpRackData& rack =
        First(Data::spRackData, [](const SpRackData& each) { return each.productId_[0] != -1; });
    // The rack's products stand in the order third, first, second, so the rack is recognised by
    // their being neighbours and not by their order.
    store::Sell(Shelf(), {rack.productId_[2], rack.productId_[0], rack.productId_[1]});
    racks.Ch_spRackMain(Shelf(), -1, false);
    EXPECT_THAT(Shelf().spRackIdList_[0], testing::Contains(rack.id_));
    EXPECT_TRUE(Player().spRack_exist[rack.id_]);

    // The third is on the next row.
    store::Sell(Shelf(), {rack.productId_[2], rack.productId_[0], -1, rack.productId_[1]});
    racks.Ch_spRackMain(Shelf(), 0, false);
    // The rack no longer exists once its products are apart, but that it was found once stays
    // recorded.
    EXPECT_FALSE(Player().spRack_exist[rack.id_]);
    EXPECT_TRUE(Player().spRack_find[rack.id_]);
}

TEST_F(BusinessTest, APatternGivesCharmToTheStockedShelvesInItsShape) {
    PatternManager& patterns = PatternManager::GetInstance();
    PatternData& pattern = Data::patternData[0];
    // The shelf's model, the pattern's reach and its effect are altered for this test and put back
    // when it ends. This matters because the tables are shared.
    const Temporarily giver(Shelf().Model()->patternId_, pattern.id_), reach(pattern.patternSize_, 1),
        forAll(pattern.effectType_, int{PatternData::EFFECT_TYPE_ALL});
    Building &left = Shelf(0), &middle = Shelf(1);
    // The left shelf must be the direct neighbour of the middle one. Square and plus cover that
    // cell, whereas an X reaches just the diagonals, so it gives no bonus there.
    ASSERT_EQ(Location(left.xi_ + 1, left.yi_), Location(middle.xi_, middle.yi_));

    for (const auto& [shape, gains] : {std::pair{PatternData::PATTERN_SQUARE, true},
                                       {PatternData::PATTERN_PLUS, true},
                                       {PatternData::PATTERN_X, false}}) {
        const Temporarily shaped(pattern.pattern_, int{shape});
        patterns.UpdateMapPatternBonus(S::CurrentMapId, &middle);
        EXPECT_EQ(left.bonusPatternCharm_, gains ? pattern.bonusCharm_ : 0);
    }
    // An emptied shelf neither gives nor receives. The bonuses are worked out afresh for the whole
    // map, so the old ones must not linger on either shelf.
    store::Sell(middle, {});
    patterns.UpdateMapPatternBonus(S::CurrentMapId, nullptr);
    EXPECT_EQ(left.bonusPatternCharm_ + middle.bonusPatternCharm_, 0);
}

// --- Visitors and litter ---------------------------------------------------------------------------------

TEST_F(BusinessTest, AGroupComesOneByOne) {
    CustomerGroupManager& groups = CustomerGroupManager::GetInstance();
    // The last number is how many are still to come: three in the first group and one in the
    // second.
    groups.groupInfo_l_ = {{0, S::CurrentMapId, 3}, {0, S::CurrentMapId, 1}};
    std::vector<int> arrivals;
    for (int step = 1; step <= 40; ++step) {
        const std::size_t before = HumanManager::Everybody().size();
        // Only the groups are updated and the game itself stands still, so a larger crowd can come
        // from nothing but a group.
        groups.Update();
        if (HumanManager::Everybody().size() > before) arrivals.push_back(step);
    }
    // The first guest comes at once and the others 11 or 12 steps apart. The fourth arrival is the
    // second group's one member, after the first group is complete.
    EXPECT_THAT(arrivals, testing::ElementsAre(1, 12, 23, 35));
    EXPECT_TRUE(groups.groupInfo_l_.empty());
}

TEST_F(BusinessTest, WhoComesWithAGroupIsKnownFromThenOn) {
    auto& found = PlayerData::GetInstance().customer_find;
    const int member = Data::customerGroupData[0].customer_;
    // A new game may already know this customer, so the mark is cleared to make sure that the
    // visit sets it.
    found[member] = false;
    CustomerGroupManager& groups = CustomerGroupManager::GetInstance();
    groups.groupInfo_l_ = {{0, S::CurrentMapId, 1}};
    groups.Update();
    // The update merely sends the guest on his way. He counts as known some steps later, so the
    // game is played until then.
    EXPECT_TRUE(game.Until([&] { return found[member]; }, 2000));
}

TEST_F(BusinessTest, ThePeddlerComesOnceAYearAndBringsThePolisherAfterTheMop) {
    PeddlerManager& peddler = PeddlerManager::GetInstance();
    const auto offers = [](int item) {
        return Data::peddlerData[item].Check2(PeddlerData::FLAG2_ON_PEDDLER_SELL);
    };
    const auto passYear = [&] {
        // A year passes hour by hour on the clock, but just the peddler is told of it. Each call
        // starts again at frame 0, which makes both years alike.
        for (int frame = 0; frame < CElapsedTime::YEAR_FRAME; frame += CElapsedTime::HOUR_FRAME) {
            S::ElapsedTime = frame;
            peddler.UpdateHour();
        }
    };
    S::Rank = Data::rankingData.Size() - 1;
    passYear();
    // He was asked in every hour of the year and still came a single time.
    EXPECT_EQ(Data::eventData[EventData::PEDDLER_00].execNum_, 1);
    EXPECT_EQ(AppData::GetInstance().delayEvents_.size(), 1u) << "he waits until the player has time for him";
    EXPECT_TRUE(offers(PeddlerData::MOP));
    EXPECT_FALSE(offers(PeddlerData::POLISHER));

    PeddlerManager::GetInstance().AddPeddlerItemMaxStock(PeddlerData::MOP, 1);
    EXPECT_FALSE(peddler.Ch_buyAllItem());
    passYear();
    EXPECT_TRUE(offers(PeddlerData::POLISHER));
}

TEST_F(BusinessTest, LitterIsLeftToTheClerkThatWalksThere) {
    MapChip& door = *store::Map().GetBreakRoomList().front()->GetMapChip();
    const Ref<Customer> customer = store::Invite();
    // The customer has to count as being inside the store, standing where the litter is to fall,
    // before it is created.
    customer->flag_.Set(Human::FLAG_IN_CONVENIENCE);
    customer->PlaceAt(door.GetCenter());
    ASSERT_TRUE(store::Map().garbageManager_->CreateGarbage());
    const auto isOffered = [&] {
        return Contains(store::Map().GetGarbagChip(GarbageManager::GARBAGE_FIND_TYPE::GARBAGE), &door);
    };
    const Ref<Clerk> clerk = HumanManager::GetInstance().GetClerkList(S::CurrentMapId).front();
    // A leftover task could already lead the clerk to the door and so claim the litter before the
    // test begins.
    clerk->ClearTask();
    clerk->PlaceAt(door.GetCenter());
    // Standing on the spot claims nothing, whether the clerk is visible or not. What counts is a
    // route that leads there.
    for (const bool rests : {true, false}) {
        clerk->SetInvisible(rests);
        EXPECT_TRUE(isOffered());
    }
    // The clerk is first moved away and then sent to the door. From that moment the cell is no
    // longer offered, so no second clerk would be sent for the same litter.
    clerk->PlaceAt(door.GetCenter() + Point(60, 30));
    clerk->task_->AddRoute(door.GetCenter(), true);
    EXPECT_FALSE(isOffered());
}

TEST_F(BusinessTest, LitterStaysWithinItsBudgetAndPaysWhileFresh) {
    GarbageManager& litter = *store::Map().garbageManager_;
    const Ref<Customer> customer = store::Invite();
    customer->flag_.Set(Human::FLAG_IN_CONVENIENCE);
    std::vector<MapChip*> dirty;
    // The customer tries to litter on each cell of the floor in turn. Attempts beyond the limit
    // are refused, so the dirty cells collected here number exactly the maximum.
    for (MapChip* chip : store::Map().floorList_) {
        customer->PlaceAt(chip->GetCenter());
        if (litter.CreateGarbage()) dirty.push_back(chip);
    }
    ASSERT_EQ(std::ssize(dirty), litter.maxGarbage_);
    EXPECT_EQ(litter.getMapCleanPercent(), 0);
    // Working the figure out from scratch must agree with the one kept up to date as litter fell.
    litter.RecalculateCleanliness();
    EXPECT_EQ(litter.getMapCleanPercent(), 0);

    // After 1,619 frames the litter still pays one idea. One frame later, at 1,620, it is too old
    // and the total stays at 1.
    for (const int later : {1619, 1}) {
        S::ElapsedTime += later;
        litter.GetIdea(*dirty[0], false, false);
        EXPECT_EQ(Player().GetIdeaGet(-1, -1), 1);
    }
    for (MapChip* chip : dirty)
        litter.RemoveGarbage(chip);
    EXPECT_EQ(litter.getMapCleanPercent(), 100);
}

}  // namespace
}  // namespace game
