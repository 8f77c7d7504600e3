/*
 * Plays through the game's tables without running the game and checks that they fit together. A
 * simulated career goes up rank by rank, collects what the tables give and remembers the first
 * rank for each thing. Two tests compare those ranks with the final rank and with the shelves that
 * can sell a product. The other two read the tables directly, for the price of rebuilding a shelf
 * and for the pauses between an event's screens.
 */
#include "game/data/ScriptType.h"
#include "tests/game/content/Tables.h"

#include <map>
#include <set>

namespace game {
namespace {

using Op = ScriptType;

/// A player who succeeds at everything as soon as the tables let them try. Tells at which rank each thing is
/// first theirs. The bonuses of regulars are left out: they are a choice, and may be nothing's only source.
class Career {
  public:
    // Goes through the ranks in table order. One gain can open the way to another, so the three
    // steps repeat until a whole round adds nothing. That end is sure to come, because found_
    // never loses an entry and the tables are finite.
    Career() {
        Begin();
        for (const RankingData& rank : Data::rankingData) {
            rank_ = rank.id_;
            Run(rank.execScript_);
            for (std::size_t before = 0; before != found_.size();) {
                before = found_.size();
                PlayEvents();
                DoBusiness();
                MeetCustomers();
            }
        }
    }

    /// Things go by the action that gives them. -1: never.
    int RankOf(ScriptType kind, int id = 0) const {
        const auto found = found_.find({kind, id});
        return found == found_.end() ? -1 : found->second;
    }
    bool Has(ScriptType kind, int id = 0) const { return RankOf(kind, id) >= 0; }

  private:
    // Tells whether the thing is new, and callers use that to run its script just once. The first
    // rank stays: something gained at 3 and met again at 5 keeps 3 and gives false. Negative
    // numbers, which stand in tables for nothing, are refused.
    bool Gain(ScriptType kind, int id) { return id >= 0 && found_.try_emplace({kind, id}, rank_).second; }

    // Takes the rows marked as there from the beginning. They count as rank 0, since this runs
    // before the first rank.
    void GainInitial(ScriptType kind, const auto& table, int flag = 1) {
        for (const auto& row : table) {
            if (row.Check(flag)) Gain(kind, row.id_);
        }
    }

    void Begin() {
        GainInitial(Op::Product, Data::productData);
        GainInitial(Op::UnlockType, Data::typeData);
        GainInitial(Op::ChipModel, Data::chipModel);
        GainInitial(Op::UnlockClerk, Data::clerkData);
        // Customers carry this mark in a flag of their own instead of the default.
        GainInitial(Op::UnlockCustomer, Data::customerData, CustomerData::FLAG_INIT);
        GainInitial(Op::Menu, Data::menuData);
        GainInitial(Op::UnlockArea, Data::areaData);
        GainInitial(Op::UnlockPR, Data::promoteData);
        GainInitial(Op::UnlockLayout, Data::layoutData);
        // What the code runs by number; the events between these wait for their terms or for a script.
        for (const auto& [first, last] :
             {std::pair(20, 70), {76, 76}, {89, 89}, {248, 249}, {251, 251}, {344, 370}}) {
            // Both ends belong to the range, and a number without a row is passed over by
            // RunEvent.
            for (int id = first; id <= last; id++)
                RunEvent(id);
        }
    }

    void RunEvent(int id) {
        const EventData* event = Data::eventData.Find(id);
        // The event is recorded before its script runs. If 20 led to 21 and 21 back to 20, the
        // second visit to 20 would find it known and stop there.
        if (event && Gain(Op::Event, id)) Run(event->execsScript_);
    }

    // A line begins with its action, followed by its number. Events are followed into their own
    // scripts, all else is recorded. A line with an action alone is kept under 0, the number that
    // RankOf and Has ask for by default. Amounts are recorded in the same way as numbers.
    void Run(const Script& script) {
        for (const std::vector<int>& line : script) {
            const auto kind = static_cast<ScriptType>(line[0]);
            if (kind == Op::Event)
                RunEvent(line[1]);
            else
                Gain(kind, line.size() > 1 ? line[1] : 0);
        }
    }

    // All terms must hold together. An empty script counts as not fulfilled, although all_of would
    // accept it: a row without terms waits for a script or a number and would otherwise come at
    // the first rank.
    bool CanHold(const Script& terms) const {
        return !terms.empty() && std::ranges::all_of(terms, [&](const std::vector<int>& term) {
            switch (static_cast<ScriptType>(term[0])) {
                case Op::ConveniRank:
                    return rank_ >= term[1];
                case Op::EventExeced:
                    return Has(Op::Event, term[1]);
                case Op::ChipModel:
                    return Has(Op::ChipModel, term[1]);
                case Op::SpecificProductSet:
                    // The product is the fourth entry of this term, not the second as in the
                    // others.
                    return Has(Op::Product, term[3]);
                case Op::CurrentPR:
                    // Needs both the menu entry and the promotion itself.
                    return Has(Op::Menu, MenuData::PR) && Has(Op::UnlockPR, term[1]);
                // These four share one answer: whoever has the area is taken to reach its goals
                // and win its customers.
                case Op::OpenStoreInArea:
                case Op::AreaGoalCompleted:
                case Op::AreaAllCustomerVisitStore:
                case Op::AreaAllCustomerRegularCompleted:
                    return Has(Op::UnlockArea, term[1]);
                // Other terms count as met, since this player succeeds at whatever can be tried.
                default:
                    return true;
            }
        });
    }

    void PlayEvents() {
        for (const EventData& event : Data::eventData) {
            // Checks the flag and the terms here alone. An event that a script names runs without
            // them.
            if (event.Check(EventData::FLAG_ENABLE) && CanHold(event.termsScript_)) RunEvent(event.id_);
        }
        for (const TutorialData& step : Data::tutorialData) {
            // Both scripts must hold, as a step pays out when it is finished. Gain stands last, so
            // a step is not recorded before its terms hold, and its script runs once.
            if (CanHold(step.startScript_) && CanHold(step.endScript_) && Gain(Op::Tutorial, step.id_))
                Run(step.execScript_);
        }
        for (const SeasonEventData& event : Data::seasonEventData) {
            // Season events are not recorded, so their scripts run again in each round. That
            // changes nothing, because what is already known keeps its rank.
            if (!CanHold(event.termsScript_)) continue;
            // All three outcomes are run, so what any one of them gives counts as reachable.
            for (const Script* outcome :
                 {&event.execsScriptBigSuccess_, &event.execsScriptSuccess_, &event.execsScriptFail_})
                Run(*outcome);
        }
    }

    void DoBusiness() {
        constexpr int kFirstTraining = 76, kFirstHire = 363;
        if (Has(Op::Menu, MenuData::SHIFT)) RunEvent(kFirstHire);
        if (Has(Op::Menu, MenuData::ARRANGEMENT)) RunEvent(kFirstTraining);
        for (const ProductData& product : Data::productData) {
            // The number of level-up costs is the highest level of a type: with four costs, a
            // product of level 4 can be developed and one of level 5 cannot. The type is looked up
            // only once it is unlocked.
            if (Has(Op::Menu, MenuData::DEVELOP) && Has(Op::UnlockType, product.type_) &&
                product.type_level_ <= std::ssize(Data::typeData[product.type_].levelUp_cost_))
                Gain(Op::Product, product.id_);
        }
        for (const ChipModel& model : Data::chipModel) {
            // A negative rank means that the model is not for sale, and without the first check it
            // would pass as buyable from the start.
            if (model.buyable_rank_ >= 0 && model.buyable_rank_ <= rank_) Gain(Op::ChipModel, model.id_);
        }
        for (const CompeData& contest : Data::compeData) {
            // A contest counts as won as soon as the rank allows entering it. Gain ignores a
            // reward of -1.
            if (!Has(Op::Menu, MenuData::CONPE) || contest.require_lv_ > rank_) continue;
            Gain(Op::Product, contest.specialIdeaRewardId_);
            Gain(Op::ChipModel, Data::compeRewardData[contest.rewardId_].winReward_ChipId_);
        }
        for (const AllianceData& partner : Data::allianceData) {
            // Gain comes last here too: a partner is recorded only when the terms hold, and the
            // success script runs once.
            if (Has(Op::Menu, MenuData::ALLIANCE) && CanHold(partner.termsScript_) &&
                Gain(Op::AllianceFound, partner.id_))
                Run(partner.execScriptSuccess_);
        }
    }

    void MeetCustomers() {
        for (const CustomerData& customer : Data::customerData) {
            // An area of -1 means that the customer is not bound to one.
            const bool near = customer.area_ == -1 || Has(Op::UnlockArea, customer.area_);
            if (near && CanHold(customer.discoverTermsScript_)) Gain(Op::UnlockCustomer, customer.id_);
        }
        for (const AchievementData& review : Data::achievementData) {
            // Reviews bring their customer by rank alone, once the menu entry is there.
            if (Has(Op::Menu, MenuData::ACHIEVEMENT) && review.appear_rank_ <= rank_)
                Gain(Op::UnlockCustomer, review.rewardId_);
        }
    }

    int rank_ = 0;
    std::map<std::pair<ScriptType, int>, int> found_;  // the rank at which
};

using ProgressionTest = TablesTest;

/// A competent player's rank after ten years.
constexpr int kFinalRank = 63;

TEST_F(ProgressionTest, TenYearsReachEverything) {
    const Career career;
    // A row fails when it was never gained, which gives -1, and also when it comes after the final
    // rank: 63 passes, 64 does not. The last argument leaves out rows that need not be reached.
    const auto expect = [&](ScriptType kind, const auto& table, auto wanted) {
        for (const auto& row : table) {
            const int rank = career.RankOf(kind, row.id_);
            EXPECT_TRUE(!wanted(row) || (rank >= 0 && rank <= kFinalRank))
                << row.Table().Class().format.File.ToUtf8() << " row " << row.id_ << ": rank " << rank;
        }
    };
    const auto all = [](const auto&) { return true; };
    expect(Op::Product, Data::productData, all);
    expect(Op::UnlockClerk, Data::clerkData, all);
    expect(Op::UnlockCustomer, Data::customerData, all);
    expect(Op::UnlockCustomerGroup, Data::customerGroupData, all);
    expect(Op::UnlockArea, Data::areaData, all);
    expect(Op::UnlockPR, Data::promoteData, all);
    expect(Op::UnlockLayout, Data::layoutData, all);
    expect(Op::AllianceFound, Data::allianceData, all);
    expect(Op::Menu, Data::menuData, all);
    expect(Op::News, Data::newsData, all);
    // Types without level-up costs are not asked for.
    expect(Op::UnlockType, Data::typeData, [](const TypeData& type) { return !type.levelUp_cost_.empty(); });
    expect(Op::Tutorial, Data::tutorialData, [](const TutorialData& step) { return step.Check(1); });
    // Events without terms wait for a script or a number, so they are not required here.
    expect(Op::Event, Data::eventData, [](const EventData& event) { return !event.termsScript_.empty(); });
    expect(Op::Talk, Data::talkData, [](const TalkData& talk) {
        return talk.charaType_ != -1 && talk.id_ != TalkData::INIT_ALLIANCE_FAIL;
    });
    expect(Op::ChipModel, Data::chipModel, [](const ChipModel& model) {
        return model.category_ != ChipModel::CATEGORY_CATEGORY_OTHER &&
               (model.type_ == ChipModel::TYPE_SHELF || model.type_ == ChipModel::TYPE_FACILITY);
    });
    expect(Op::SubForm, Data::subFormData, [](const SubFormData& screen) {
        // Of the screens, just those are asked for that must be opened by a script; the others in
        // the table are passed over.
        const std::set<Text> onlyByScript{u"CompeSelect", u"CompetitionResult", u"PrTime", u"Ending",
                                          u"NewOpen",     u"Nomination",        u"Review", u"NewsArrival",
                                          u"Powerup",     u"RivalEvent"};
        return onlyByScript.contains(screen.formName_);
    });
    // Found under 0, so their script lines either name no number or name 0.
    EXPECT_TRUE(career.Has(Op::MiniGameEnable));
    EXPECT_TRUE(career.Has(Op::MiniGame2Enable));
    EXPECT_TRUE(career.Has(Op::ExpandStore, 1));
}

TEST_F(ProgressionTest, AProductComesWithSomewhereToSellIt) {
    const Career career;
    for (const ProductData& product : Data::productData) {
        // Developing takes longer than the rank after the one that allows it.
        const int latest = career.RankOf(Op::Product, product.id_) + (product.type_level_ > 0);
        const auto sells = [&](const ChipModel& model) {
            const int rank = career.RankOf(Op::ChipModel, model.id_);
            // A model never gained has rank -1, which would pass the second comparison, hence the
            // first. The temperatures are bits: flags of 6, binary 110, suit temperatures 1 and 2
            // but not 0.
            return rank >= 0 && rank <= latest && (model.flag_temperature_ >> product.temperature_ & 1) &&
                   std::ranges::count(model.sellProductType_, product.type_) > 0;
        };
        bool sold = false;
        for (const ChipModel& model : Data::chipModel)
            sold |= sells(model);
        EXPECT_TRUE(sold) << "product " << product.id_;
    }
}

/// Or a player would rebuild it all day.
TEST_F(ProgressionTest, AShelfCostsMoreIdeasThanItsSlotMachinePays) {
    const ItemData& idea = Data::itemData[ItemData::IDEA];
    float sum = 0;
    for (const SlotData& prize : Data::slotData) {
        for (const std::vector<int>& line : prize.execsScriptReward_) {
            // Adds up what all prizes pay, counted in ideas. Points are turned into ideas at the
            // store's rate: if 5 ideas cost 3 points, a prize of 6 points counts as 6 * 5 / 3 =
            // 10.
            if (line[0] == static_cast<int>(Op::Idea)) sum += line[1];
            if (line[0] == static_cast<int>(Op::KPoint))
                sum += line[1] * idea.reward_num_ / idea.store_price_;
        }
    }
    for (const ChipModel& model : Data::chipModel) {
        // Models that ask for no charm are left out, as they have no slot machine.
        if (model.slot_require_charm_ <= 0) continue;
        // The sum is divided by the number of prizes, including those that pay no ideas, so each
        // prize weighs the same. Building and breaking together must cost at least this mean: with
        // a sum of 30 over 10 prizes, at least 3.
        EXPECT_GE(model.build_price_ + model.break_price_, sum / Data::slotData.Size()) << model.id_;
    }
}

/// Screens stack: of two in a row, the player would read the second one first.
TEST_F(ProgressionTest, EventsPauseBetweenTheirScreens) {
    const std::set opens{Op::Talk,   Op::EventMsg,  Op::News,    Op::Money,    Op::Idea,
                         Op::KPoint, Op::Knowledge, Op::Product, Op::ChipModel};
    // A rank's come in a row, while its celebration closes.
    const std::set gifts{Op::Idea, Op::KPoint, Op::Product, Op::ChipModel};
    std::set<int> ofRanks;
    for (const RankingData& rank : Data::rankingData) {
        // The at call throws for a line without a second entry, so each line of a rank's script
        // needs one.
        for (const std::vector<int>& line : rank.execScript_)
            ofRanks.insert(line.at(1));
    }
    for (const EventData& event : Data::eventData) {
        // Counts the screens opened since the last delay. Talk, Delay, News gives 1, 0, 1 and
        // passes; Talk, News gives 1, 2 and fails.
        int open = 0;
        // True from the start of an event that a rank runs up to its first delay. Gifts in that
        // stretch are not counted; after the delay they count like other screens.
        bool begins = ofRanks.contains(event.id_);
        for (const std::vector<int>& line : event.execsScript_) {
            const auto kind = static_cast<ScriptType>(line[0]);
            begins = begins && kind != Op::Delay;
            if (begins && gifts.contains(kind)) continue;
            open = kind == Op::Delay ? 0 : open + opens.contains(kind);
            EXPECT_LE(open, 1) << "event " << event.id_;
        }
    }
}

}  // namespace
}  // namespace game
