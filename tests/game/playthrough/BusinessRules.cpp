// What the player does from the menu.
#include "game/player/PlayerData.h"
#include "game/screens/alliance/SubFormAlliance.h"
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/boot/SubFormSecondGameSelect.h"
#include "game/screens/clerk/SubFormAvailableClerkList.h"
#include "game/screens/clerk/SubFormClerkAllList.h"
#include "game/screens/develop/SubFormDevlist.h"
#include "game/screens/dream/SubFormCustomerRegularBonus.h"
#include "game/screens/hire/SubFormClerkList.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Topics.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/ItemShop.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/store/business/SampleRules.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/ClerkTraining.h"
#include "game/store/people/HumanManager.h"
#include "tests/game/playthrough/AutoPlayer.h"
#include "tests/game/playthrough/Purse.h"

namespace game::playthrough {
namespace {

/// Null when there is none.
const TypeData* CheapestDevelopment() {
    // The cost at index lv_ is that of the type's next step, so types at different levels compete
    // by what they would cost now. The strict comparison keeps the earlier one on a tie: of the
    // costs 30, 20 and 20 the first 20 wins.
    const TypeData* cheapest = nullptr;
    for (const TypeData& type : Data::typeData) {
        if (PlayerData::GetInstance().type_find_[type.id_] && TypeDevelopManager::IsOffered(type.id_) &&
            TypeDevelopManager::GetInstance().CanLvUp(type.id_) &&
            (!cheapest || type.levelUp_cost_[type.lv_] < cheapest->levelUp_cost_[cheapest->lv_]))
            cheapest = &type;
    }
    return cheapest;
}

/// The cheapest who is free for that shift; null when there is none.
const ClerkData* FreeClerk(int shift, std::int64_t money) {
    // A clerk already under contract counts as free of charge, so anyone on the payroll who can
    // work the shift is taken before a stranger with a fee.
    const auto fee = [](const ClerkData& clerk) { return clerk.IsInContract() ? 0 : clerk.GetContract(); };
    const ClerkData* cheapest = nullptr;
    for (const ClerkData& clerk : Data::clerkData) {
        const Ref<Clerk> person = HumanManager::GetInstance().GetClerk(clerk.id_);
        // Shift -1 means hired but without a seat. The shift flags lie in successive bits: shift 0
        // tests FLAG_SHIFT_NIGHT itself, shift 2 the bit two places higher. Money is raised to at
        // least 0, so that clerks whose fee is 0 can still be seated when the purse has gone below
        // zero.
        if (PlayerData::GetInstance().clerk_find[clerk.id_] && (!person || person->shift_ == -1) &&
            clerk.Check(ClerkData::FLAG_SHIFT_NIGHT << shift) &&
            fee(clerk) <= std::max<std::int64_t>(money, 0) && (!cheapest || fee(clerk) < fee(*cheapest)))
            cheapest = &clerk;
    }
    return cheapest;
}

}  // namespace

void AutoPlayer::ClaimAchievements() {
    // A feat that is completed but not finished still has something to collect. Without one the
    // menu stays closed, so an hour with nothing to claim costs no input.
    const auto waits = [](const AchievementData& feat) { return feat.isCompleted() && !feat.isFinish(); };
    if (!HasMenu(MenuData::ACHIEVEMENT) || std::ranges::none_of(Data::achievementData, waits)) return;
    hands.OpenMenu(MenuData::ACHIEVEMENT);
    hands.Reach("Achievement");
    hands.Button(Key::USER1);
}

void AutoPlayer::Develop() {
    const TypeDevelopManager& workshop = TypeDevelopManager::GetInstance();
    // The number under way is read once and then counted up by hand, one for each round. The type
    // and the spare ideas are looked up again in each round, since starting a development can
    // change both.
    for (int begun = workshop.GetDevelopingNum(); begun < TypeDevelopManager::MAX_DEVELOPING; ++begun) {
        const TypeData* type = CheapestDevelopment();
        // Leaving at the first one that is too dear is enough: it is the cheapest on offer, so no
        // other could be paid for either.
        if (!HasMenu(MenuData::DEVELOP) || !type || type->levelUp_cost_[type->lv_] > purse::SpareIdeas())
            return;
        hands.OpenMenu(MenuData::DEVELOP);
        // The row is looked up by the type's name in the form's own rows, because the order on the
        // screen needn't be that of Data::typeData.
        const auto& rows = hands.Reach<SubFormDevlist>("Devlist")->rows_;
        hands.TryRow(RowWith(rows, type->name_, &SubFormDevlist::Row::typeName_));
        hands.Reach("Development");
        hands.Button(Key::USER3);
        hands.Reach("TypeLevelup");
        hands.Button(Key::_0);
        hands.Button(Key::_1);
        hands.ReturnToStore();
    }
}

// Seats at most one clerk per call, so the store fills over several calls. Each call counts afresh
// who works, which means that nothing has to be remembered between them.
void AutoPlayer::SeatClerks() {
    using Shift = CElapsedTime::SHIFT;
    std::array<int, Shift::MAX> seated{};
    int total = 0;
    for (const Ref<Clerk>& clerk : HumanManager::GetInstance().GetClerkList(S::CurrentMapId)) {
        if (clerk->shift_ != -1) ++seated.at(clerk->shift_), ++total;
    }
    // The staff grows with the rank up to a ceiling. At rank 20 the limit is 4 + 5 = 9 for the
    // careful style but 6 for the others; the careful ceiling of 18 is reached at rank 56.
    if (!HasMenu(MenuData::SHIFT) || total >= std::min<int>(4 + S::Rank() / 4, Cares() ? 18 : 6)) return;

    std::array shifts{Shift::NOON, Shift::EVENING, Shift::MORNING, Shift::NIGHT};
    // The shift with the fewest clerks comes first. Night counts double, so it gets about half as
    // many as the others, and ties keep the order listed above. With two at noon, two in the
    // evening, one in the morning and one at night the weights are 2, 2, 1 and 2, which gives
    // morning, noon, evening, night.
    std::ranges::stable_sort(shifts, {},
                             [&](int shift) { return seated[shift] * (shift == Shift::NIGHT ? 2 : 1); });
    for (const int shift : shifts) {
        const ClerkData* clerk = FreeClerk(shift, purse::SpareMoney());
        // A shift that nobody can fill, or whose row of seats is full, is passed over and the next
        // in order gets its chance.
        if (!clerk || seated[shift] >= SubFormClerkAllList::SHIFT_COLUMN) continue;
        hands.OpenMenu(MenuData::SHIFT);
        hands.Reach("ClerkAllList");
        // The list runs shift by shift with SHIFT_COLUMN seats each. Adding the number seated
        // points at the first empty seat, provided that the seats fill from the left.
        hands.TryRow(shift * SubFormClerkAllList::SHIFT_COLUMN + seated[shift]);
        const auto& rows = hands.Reach<SubFormAvailableClerkList>("AvailableClerkList")->rows_;
        hands.TryRow(RowWith(rows, clerk->id_, &ClerkRow::id_));
        // Someone under contract needs only the seat. A stranger leads on to the hiring screen,
        // which has to be confirmed before the seat counts for anything.
        if (clerk->IsInContract()) return;
        hands.Reach("ClerkHire");
        return hands.Button(Key::USER1);
    }
}

void AutoPlayer::HireInTutorial() {
    hands.ChooseInMenu(MenuData::SHIFT);
    hands.Reach("ClerkAllList");
    // This is the last seat of the noon row, not the first empty one that SeatClerks would pick.
    hands.TryRow(CElapsedTime::SHIFT::NOON * SubFormClerkAllList::SHIFT_COLUMN +
                 SubFormClerkAllList::SHIFT_COLUMN - 1);
    const auto& rows = hands.Reach<SubFormAvailableClerkList>("AvailableClerkList")->rows_;
    // Only a clerk without a contract leads to ClerkHire, so those already employed are skipped.
    // When the list has no such row the method gives up and leaves the list open.
    const auto stranger = std::ranges::find_if(
        rows, [](const ClerkRow& row) { return !Data::clerkData[row.id_].IsInContract(); });
    if (stranger == rows.end()) return;
    hands.TryRow(static_cast<int>(stranger - rows.begin()));
    hands.Reach("ClerkHire");
    hands.Button(Key::USER1);
}

/// By the best promotion that costs little beside the day's sales. The list offers the lowest products that
/// are on sale first.
void AutoPlayer::Advertise() {
    // Hour 21 comes late in the day, when most of its hours have already added to the sales from
    // which the budget is taken.
    if (!HasMenu(MenuData::PR) || CElapsedTime::GetHour() != 21) return;
    const PlayerData& player = PlayerData::GetInstance();
    // A twentieth of the day's sales is shared among the slots: sales of 60,000 leave 3,000 for
    // all of them together.
    const std::int64_t forEach = player.GetProductSales(S::Month(), -1) / 20 / PRManager::kSlots;
    const auto affordable = std::ranges::count_if(Data::promoteData, [&](const PromoteData& promotion) {
        return player.pr_find_[promotion.id_] && promotion.monthlyCost_ <= forEach;
    });
    hands.OpenMenu(MenuData::PR);
    const auto list = hands.Reach<SubFormEx>("ProductList");
    // Taking the number of affordable promotions as a page relies on one page for each, with the
    // costs rising. Three affordable ones mean page 2, counted from 0; none or one means page 0.
    // The count of turns ends the loop even if that page never shows.
    for (int turns = 0; turns < list->maxPage_ && list->pageNum_ != std::max<int>(affordable - 1, 0); ++turns)
        hands.screen.TapButton(list->keyIdPageRight_);
    for (int slot = 0; slot < PRManager::kSlots; ++slot) {
        hands.Reach("ProductList");
        hands.TryRow(slot);
        hands.Reach("ProductList2");
        hands.TryRow(1);
    }
    hands.Reach("ProductList");
    hands.Button(Key::USER1);
    hands.Button(Key::USER2);
}

/// Points go to the lowest of those who work.
void AutoPlayer::TrainClerk() {
    const auto clerks = HumanManager::GetInstance().GetClerkDataList(S::CurrentMapId);
    // Acts at hours 3, 9, 15 and 21. The test for an empty list has to stand before the minimum
    // below, which needs at least one element.
    if (!HasMenu(MenuData::ARRANGEMENT) || clerks.empty() || CElapsedTime::GetHour() % 6 != 3) return;
    const ClerkData& clerk = *std::ranges::min(clerks, {}, &ClerkData::lv_);
    if (clerk.lv_ >= ClerkData::MAX_LV || ClerkTraining::GetCost(clerk, 1) > S::Kpoint()) return;
    hands.OpenMenu(MenuData::ARRANGEMENT);
    hands.TryRow(RowWith(hands.Reach<SubFormClerkList>("ClerkList")->rows_, clerk.id_,
                         &SubFormClerkList::Row::clerkId));
    hands.Reach("ClerkCard");
    if (!memory.Has("PreLvUp")) {
        hands.Button(Key::_1);
        hands.Reach("ClerkCard");
    }
    // The card starts at one level and each press adds another. The first level may take all
    // points, but further ones only half of them: with 100 points and costs of 30, 45 and 70 for
    // two, three and four levels, it presses twice and trains three.
    for (int levels = 2; levels <= 5 && ClerkTraining::GetCost(clerk, levels) <= S::Kpoint() / 2; ++levels)
        hands.TryButton(Key::_2);
    hands.Button(Key::USER1);
}

void AutoPlayer::Negotiate() {
    // Acts twice a day, at hours 4 and 16.
    if (!HasMenu(MenuData::ALLIANCE) || CElapsedTime::GetHour() % 12 != 4) return;
    const AllianceManager& alliances = AllianceManager::GetInstance();
    const auto partners = alliances.GetAllianceList();
    const std::int64_t budget = std::min(S::Money() / 10, purse::FreeMoney());
    // Takes the first partner in the list's order, not the cheapest. The opening cost must be
    // below the budget, so something is left for the presentations.
    const auto partner = std::ranges::find_if(partners, [&](const AllianceData* one) {
        return one->isFound() && !one->isCompleted() && alliances.GetInitAllianceCost(one->id_) < budget;
    });
    if (partner == partners.end()) return;
    // With 90,000 in hand and 12,000 of it free the budget is 9,000. An opening cost of 3,000 then
    // leaves 2,000 for each of three presentations.
    const std::int64_t forEach = (budget - alliances.GetInitAllianceCost((*partner)->id_)) / 3;
    int method = 0;
    // The last method that passes both tests wins, which is the dearest as long as the table rises
    // in cost. Method 0 is the fallback and is used even when no entry passes.
    for (const AllianceNegotiationData& dearer : Data::allianceNegotiationData) {
        if (dearer.requireMoney_ <= forEach && dearer.requireTopic_ < Topics::GetMapTopic(S::CurrentMapId))
            method = dearer.id_;
    }

    hands.OpenMenu(MenuData::ALLIANCE);
    hands.TryRow(RowWith(hands.Reach<SubFormAlliance>("Alliance")->rows_, (*partner)->GetName(),
                         &SubFormAlliance::Row::allianceName_));
    Present(method);
}

void AutoPlayer::Present(int method) {
    for (int slot = 0; slot < AllianceManager::MAX_COLLUMN; ++slot) {
        hands.Reach("AllianceChallenge");
        // The chosen methods are kept in PlayerData, so a slot that already has the right one is
        // left alone.
        if (PlayerData::GetInstance().negotiation_id_.at(slot) == method) continue;
        hands.game.Frames(15);
        hands.TryRow(slot);
        hands.Reach("AllianceNegotiationList");
        // The list has one row ahead of the methods, hence method 0 is on row 1.
        hands.TryRow(method + 1);
    }
    hands.Reach("AllianceChallenge");
    hands.Button(Key::_0);
}

void AutoPlayer::HandOutSamples() {
    // Hour 15 limits this to once a day, and with no samples in stock the customer list isn't
    // opened at all.
    if (CElapsedTime::GetHour() != 15 || SampleRules::GetAvailableItemList().empty()) return;
    hands.OpenMenu(MenuData::CUSTOMERLIST);
    hands.Reach("CustomerInfo");
    hands.TryButton(Key::USER2);
}

/// Ideas that no development needs go into items that raise levels.
void AutoPlayer::Shop() {
    const TypeData* type = CheapestDevelopment();
    // The next development and a reserve of 50 are set aside first. With 200 spare ideas and a
    // development for 90, items may cost up to 60. When nothing can be developed only the reserve
    // is held back.
    const std::int64_t ideas = purse::SpareIdeas() - (type ? type->levelUp_cost_[type->lv_] : 0) - 50;
    if (!HasMenu(MenuData::MARZEL) || ideas < 0) return;
    // An item is worth buying only if it is paid in ideas, fewer than three are held and some
    // shelf has a product that it could raise.
    const auto isWanted = [&](const ItemData* item) {
        return item->store_price_type_ == ItemData::PRICE_TYPE_IDEA && item->store_price_ <= ideas &&
               ItemShop::GetHeld(*item) < 3 && std::ranges::any_of(Shelves(), [&](const Building* shelf) {
                   return ProductUpgrade(*shelf, *item).IsAnyProductCanLvUp();
               });
    };
    const std::vector<ItemData*> offer = ItemShop::GetOffer();
    if (const auto item = std::ranges::find_if(offer, isWanted); item != offer.end()) Buy(**item);
}

void AutoPlayer::Buy(const ItemData& item) {
    hands.OpenMenu(MenuData::MARZEL);
    hands.Reach("MarzelItem");
    // The row is the item's place in the current offer, found by address, so the caller must pass
    // the very object that the offer points to and not a copy.
    hands.TryRow(IListExtension::IndexOf(ItemShop::GetOffer(), &item));
    hands.Reach("MarzelItem");
}

// --- Decisions ---------------------------------------------------------------------------------------------

/// What can be built comes first.
void AutoPlayer::ChooseBonus() {
    using Choice = SubFormCustomerRegularBonus;
    const auto& rows = hands.Reach<Choice>("CustomerRegularBonus")->rows_;
    // Of the sums of one kind the largest comes last.
    const auto best = std::ranges::min_element(rows.rbegin(), rows.rend(), {}, &Choice::Row::rewardSubFrame_);
    // The search ran from the back, so the position is turned round again: with three rows and the
    // last one chosen, 3 - 1 gives row 2.
    if (!hands.TryRow(static_cast<int>(rows.rend() - best) - 1)) hands.TrySoftKey(TfSoftLabel::MODORU);
}

/// The mop comes first, then the dearest that can be spared.
void AutoPlayer::BuyFromPeddler() {
    using Goods = PeddlerManager::PeddlerItem;
    const auto offer = PeddlerManager::GetOffer();
    // Whatever costs more than the free money scores 0, the mop included. With 5,000 free, goods
    // for 3,000, 4,500 and 8,000 score 3,000, 4,500 and 0, so the second is bought; an affordable
    // item of type ITEM beats them all.
    const auto desire = [](const Goods& goods) -> std::int64_t {
        const std::int64_t price = goods.CalcPrice(PeddlerManager::PaymentMode::Money);
        if (price > purse::FreeMoney()) return 0;
        return goods.type_ == PeddlerManager::TYPE::ITEM ? std::numeric_limits<int>::max() : price;
    };
    const auto best = std::ranges::max_element(offer, {}, desire);
    // The test for an empty offer comes first because the next one reads *best. If nothing is
    // affordable or the row can't be chosen, the visit is ended with the back key.
    if (best == offer.end() || desire(*best) == 0 || !hands.TryRow(static_cast<int>(best - offer.begin())))
        hands.TrySoftKey(TfSoftLabel::MODORU);
}

void AutoPlayer::ChooseCarryOver() {
    const auto& offers = hands.Reach<SubFormSecondGameSelect>("SecondGameSelect")->offers_;
    // The regular customers are asked for before the money, so they have first call on whatever
    // the choice allows.
    for (const int bonus : {SecondGameBonusData::CUSTOMER_REGULAR_NUM, SecondGameBonusData::MONEY})
        hands.TryRow(RowWith(offers, bonus, [](const auto& offer) { return offer.bonus->id_; }));
    hands.Button(Key::USER1);
    // The same screen has to come up again between the two presses; the second one confirms the
    // choice.
    hands.Reach("SecondGameSelect");
    hands.Button(Key::USER1);
}

void AutoPlayer::ChooseLocation() {
    // Only within the first hour of a game's clock does the choice have to be made. Later the
    // screen is simply left, unless the back key isn't available.
    const bool isNewYear = S::ElapsedTime() < CElapsedTime::HOUR_FRAME;
    if (!isNewYear && hands.TrySoftKey(TfSoftLabel::MODORU)) return;
    // A move is considered only once the current area's goal is cleared. NextArea may give null as
    // well, and in both cases the current area stays chosen.
    const AreaData* next =
        PlayerData::GetInstance().CurrentArea().isGoalCleared() ? purse::NextArea() : nullptr;
    const AreaData& area =
        next && next->GetPrice() <= S::Money ? *next : PlayerData::GetInstance().CurrentArea();
    hands.TryRow(area.id_);
    // Not every choice leads to the map, so the second step depends on the screen that is really
    // on top.
    if (Hands::TopName() == "MapSelect") ChooseArea();
}

void AutoPlayer::ChooseArea() {
    // The map screen is confirmed twice. Reaching it again in between keeps the second press from
    // going to a screen that isn't ready for it.
    hands.Reach("MapSelect");
    hands.Button(Key::USER1);
    hands.Reach("MapSelect");
    hands.Button(Key::USER1);
}

}  // namespace game::playthrough
