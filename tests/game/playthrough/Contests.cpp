// How the player wins contests: by working out the jury's sum beforehand, with a shelf made for the theme.
#include "game/player/PlayerData.h"
#include "game/screens/compe/SubFormCompetitionList.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/map/Building.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "tests/game/playthrough/AutoPlayer.h"
#include "tests/game/playthrough/Purse.h"

namespace game::playthrough {
namespace {

using Lineup = std::vector<const ProductData*>;  // by slot; null where it is empty

// Null entries keep their place, because PlanTheme uses positions in the lineup as slot numbers of
// the shelf.
Lineup LineupOf(const Building& shelf) {
    Lineup lineup;
    for (const int id : shelf.sellProductId)
        lineup.push_back(Data::productData.Find(id));
    return lineup;
}

struct Jury {
    const CompeData& contest;

    bool JudgesQuality() const { return contest.shelfParameter_compe_ == CompeData::SHELF_PARAM_QUALITY; }
    int ValueOf(const ProductData* product) const {
        return !product ? 0 : JudgesQuality() ? product->GetQuality() : product->GetCharm();
    }
    /// In percent of the whole shelf.
    int PenaltyOf(const ProductData* product) const {
        if (!JudgesQuality()) return 0;
        // The points add up over the slots: one empty slot and one product of another type leave
        // 100 - 25 - 16 = 59 percent.
        return !product                                ? 25
               : product->subType_ == contest.subType_ ? 0
               : product->type_ == contest.type_       ? 8
                                                       : 16;
    }
    int ValueOf(const ClerkData* clerk) const {
        return std::array{clerk->GetMaxStamina(), clerk->GetWill(), clerk->GetDevelop()}.at(
            contest.clerkParameter_compe);
    }

    /// The shelf's bonuses aren't counted on.
    bool Wins(const Lineup& lineup, const ClerkData& clerk) const {
        int sum = 0, percent = 100;
        for (const ProductData* product : lineup) {
            sum += ValueOf(product);
            percent -= PenaltyOf(product);
        }
        const auto [forClerk, forShelf] = Define::COMPETITION_WIN_RATE;
        // With weights of 50 and 50, say, a clerk worth 90 and a shelf worth 200 at 84 percent
        // give 45 + 84 = 129; each division rounds down. A tie wins. The best rival clerk and the
        // best rival shelf are added up even if they belong to different rivals.
        return percent > 4 && ValueOf(&clerk) * forClerk / 100 + sum * percent / 100 * forShelf / 100 >=
                                  std::ranges::max(contest.clerkParameter_rival_) +
                                      std::ranges::max(contest.shelfParameter_rival_);
    }

    /// The best of those who haven't won this year; null when there is none.
    const ClerkData* BestClerk() const {
        auto clerks = HumanManager::GetInstance().GetClerkDataList(S::CurrentMapId);
        std::erase_if(clerks,
                      [](const ClerkData* clerk) { return clerk->Check2(ClerkData::FLAG2_WIN_COMPETITION); });
        // The maximum of an empty range is undefined, hence the test first.
        return clerks.empty() ? nullptr
                              : std::ranges::max(clerks, {}, [&](auto* clerk) { return ValueOf(clerk); });
    }

    /// The fewest changes that let the shelf win, with products from any other one; none when nothing does.
    std::optional<Assortment::Plan> PlanTheme(const Building& shelf, const ClerkData& clerk) const {
        // Pairs compare by penalty first: where quality is judged, (0, 10) beats (-8, 90).
        // Otherwise the penalty is 0 throughout and charm alone decides.
        const auto rank = [&](const ProductData* product) {
            return std::pair(-PenaltyOf(product), ValueOf(product));
        };
        Lineup lineup = LineupOf(shelf), candidates;
        for (const ProductData& product : Data::productData) {
            if (PlayerData::GetInstance().product_find[product.id_] &&
                Assortment::Fits(product, *shelf.Model()) && std::ranges::count(lineup, &product) == 0)
                candidates.push_back(&product);
        }
        std::ranges::stable_sort(candidates, std::greater(), rank);

        Assortment::Plan plan;
        std::int64_t money = purse::FreeMoney();
        // Each round puts the best candidate left into the weakest slot. Candidates come in
        // falling order, so none can beat one put in before it, and a slot changes at most once.
        // With slots at (-16, 50) and (0, 30), a candidate at (0, 40) goes into the first and the
        // next, at (0, 35), into the other. A shelf that wins already gives an empty plan, not
        // none.
        for (auto next = candidates.begin(); !Wins(lineup, clerk); ++next) {
            const auto worst = std::ranges::min_element(lineup, {}, rank);
            if (next == candidates.end() || rank(*next) <= rank(*worst)) return std::nullopt;
            // A swap costs moneyChallenge_ once and a full stock: 500 + 20 * 10 = 700, say. All
            // swaps of a plan draw on the same budget.
            money -= (*next)->moneyChallenge_ + (*next)->GetPurchase() * shelf.GetMaxStock();
            if (money < 0) return std::nullopt;
            plan[static_cast<int>(worst - lineup.begin())] = *worst = *next;
        }
        return plan;
    }
};

}  // namespace

void AutoPlayer::EnterContest() {
    // Goes on only in the hours 4, 10, 16 and 22.
    if (!HasMenu(MenuData::CONPE) || CElapsedTime::GetHour() % 6 != 4) return;
    for (const CompeData* contest : CompetitionManager::GetInstance().CreateAvailableCompetitionList()) {
        const Jury jury{*contest};
        const ClerkData* clerk = jury.BestClerk();
        if (!clerk || memory.Has("entered", {contest->id_, S::Year(), S::Month()})) continue;
        const Building* best = nullptr;
        Assortment::Plan changes;
        for (const Building* shelf : Shelves()) {
            if (!shelf->IsShelf() || shelf->IsNowProductSetting()) continue;
            const auto plan = jury.PlanTheme(*shelf, *clerk);
            // Only a smaller plan replaces the best one, so the first shelf stays on a tie.
            if (plan && (!best || plan->size() < changes.size())) best = shelf, changes = *plan;
        }
        if (!best) continue;
        if (!changes.empty()) Rearrange(*best, changes);
        // The shelf is read again, since the plan counts only if its products are on it now.
        // Either way the method returns after this contest; one that wasn't entered isn't noted,
        // so a later call can try it again.
        if (jury.Wins(LineupOf(*best), *clerk)) Enter(*contest, *best, *clerk);
        return;
    }
}

void AutoPlayer::Enter(const CompeData& contest, const Building& shelf, const ClerkData& clerk) {
    using Form = SubFormCompetitionListSub;
    hands.OpenMenu(MenuData::CONPE);
    hands.Await("CompeSelect");
    hands.TryRow(IListExtension::IndexOf(CompetitionManager::GetInstance().CreateAvailableCompetitionList(),
                                         &contest));
    const auto form = hands.Reach<Form>("CompetitionList");
    for (int turns = 0;
         turns < form->totalClerk_ && form->clerkList_[form->clerkListIndex_]->cl_data_ != &clerk; ++turns)
        hands.Button(Form::NEXT_CLERK);
    hands.Button(Form::CHOOSE_SHELF);
    hands.Reach("ShelfList");
    hands.TryRow(IListExtension::IndexOf(form->shelf_l_, &shelf));
    hands.Reach("CompetitionList");
    if (!memory.Has("CompetitionReward")) {
        hands.Button(Form::REWARDS);
        hands.Reach("CompetitionList");
    }
    hands.Button(Form::ENTER);
    // Noted last: if a step above throws, the contest stays open to another try this month.
    memory.Note("entered", {contest.id_, S::Year(), S::Month()});
}

}  // namespace game::playthrough
