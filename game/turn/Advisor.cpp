/*
 * Picks at most one piece of advice in each call and opens it as a talk. UpdateHour walks kAdvice
 * from the top and asks each finder whose hours and waiting time fit; the first to return words
 * wins, so the order of the table is the priority. A finder returns nullopt when its problem is
 * absent or the player lacks the means to act. S::Advice and S::AdviceDay remember the last advice
 * and hold back repeats.
 */
#include "game/turn/Advisor.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/store/business/SpRackManager.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Purchasing.h"
#include "game/store/people/Clerk.h"
#include "game/turn/TutorialManager.h"

namespace game {
namespace {

/// The words that fill the talk; none when the advice wouldn't help.
using Words = std::optional<Text>;

template <class... Parts>
Text Tabbed(const Text& first, const Parts&... rest) {
    Text all = first;
    ((all = Concat(all, u"\t", rest)), ...);
    return all;
}

std::vector<Building*> FilledShelves() {
    std::vector<Building*> shelves = Maps().GetShelfList(S::CurrentMapId);
    // Left in, shelves without goods or still being set up would lower the share of empty ones
    // that the finders measure.
    std::erase_if(shelves, [](const Building* shelf) {
        return shelf->IsNowProductSetting() || shelf->isNoProductSetShelf();
    });
    return shelves;
}

// --- What sells --------------------------------------------------------------------------------------------

Words EmptyShelvesBeforeFullRooms() {
    const std::vector<Building*> shelves = FilledShelves();
    int dry = 0, behind = 0;
    for (const Building* shelf : shelves) {
        behind += shelf->monthly_restockLeft_;
        dry += shelf->isOutOfStockShelf() && shelf->monthly_restockLeft_ > 0;
    }
    // Asks for at least two dry shelves and a quarter of the total: 2 are enough for 8 shelves but
    // not for 9.
    if (dry < 2 || dry * 4 < std::ssize(shelves)) return std::nullopt;
    return Tabbed(ToText(dry), AppData::CommaSeparate(behind));
}

Words SoldOutToTheLast() {
    // The share of a quarter applies here too, and the advice ends once the player's setting has
    // reached the wanted addition.
    const int soldOut = MapManager::GetTotalSoldOut();
    if (S::CurrentPurchaseMode() != PurchaseMode::Auto || soldOut < 2 ||
        soldOut * 4 < std::ssize(FilledShelves()) ||
        Advisor::GetWantedAddition() <= S::AutoPurchaseAdditionNum)
        return std::nullopt;
    return Tabbed(ToText(S::AutoPurchaseAdditionNum()), Advisor::GetWantedAddition());
}

// --- Who serves --------------------------------------------------------------------------------------------

bool HasEmptyShift() {
    std::array<int, CElapsedTime::SHIFT::MAX> seated{};
    // The list must hold only clerks with a shift, as at() throws on -1.
    for (const Ref<Clerk>& clerk : People().GetClerkList(S::CurrentMapId, false, false, false, true))
        ++seated.at(clerk->shift_);
    return Contains(seated, 0);
}

Words NobodyOnDuty() {
    if (People().IsAnyoneOnDuty(S::CurrentMapId)) return std::nullopt;
    return Language::LT(CElapsedTime::GetShiftText2(CElapsedTime::GetShift()));
}

Words TooFewClerks() {
    constexpr int kMostWanted = 18, kFirst = 4, kRanksForEach = 4;
    // Someone must be at hand: a found clerk without a shift who is already under contract or
    // costs at most a quarter of the money.
    const bool canHire = CountRows(Data::clerkData, [](const ClerkData& clerk) {
        const Ref<Clerk> person = People().GetClerk(clerk.id_);
        return Player().clerk_find[clerk.id_] && (!person || person->shift_ == -1) &&
               (clerk.IsInContract() || clerk.GetContract() <= S::Money() / 4);
    });
    const int seated = std::ranges::count_if(People().GetClerkList(S::CurrentMapId),
                                             [](const Ref<Clerk>& clerk) { return clerk->shift_ != -1; });
    // At rank 20 the target is 4 + 20 / 4 = 9, so 6 seated clerks leave 3 missing. From rank 56 on
    // it stays at 18.
    const int missing = std::min(kFirst + S::Rank() / kRanksForEach, kMostWanted) - seated;
    if (!Player().menu_find[MenuData::SHIFT] || !canHire || missing < 2 || HasEmptyShift())
        return std::nullopt;
    return ToText(missing);
}

Words TooFewRegisters() {
    constexpr int kShelvesForEach = 6;
    const int shelves = Maps().GetTotalShelf(S::CurrentMapId),
              registers = std::ssize(Maps().GetCashRegisterList(S::CurrentMapId));
    const bool canBuild = CountRows(Data::chipModel, [](const ChipModel& model) {
        return model.type_ == ChipModel::TYPE_REGISTER && Player().chipModel_find[model.id_] &&
               Maps().GetBuildingStock(model.id_, S::CurrentMapId) != 0 &&
               AppData::CheckIdea(model.build_price_);
    });
    // With 2 registers, 12 shelves are still fine; the 13th brings the advice.
    if (!canBuild || shelves <= registers * kShelvesForEach) return std::nullopt;
    return Tabbed(ToText(shelves), registers);
}

// --- What lies idle ----------------------------------------------------------------------------------------

Words IdleMoney() {
    constexpr int kLevels = 20;
    for (const Building* shelf : FilledShelves()) {
        const std::vector<ItemData*> means = ProductUpgrade::GetChoices(*shelf);
        if (means.empty()) continue;
        // Takes the last of the choices and wants more than twenty times the price of one level:
        // at 500, the money must exceed 10000.
        const ProductUpgrade upgrade(*shelf, *means.back());
        if (upgrade.IsAnyProductCanLvUp() && upgrade.CalcLevelUpMoney(1) * kLevels < S::Money())
            return AppData::GetYenText(S::Money());
    }
    return std::nullopt;
}

Words IdleIdeas() {
    const TypeDevelopManager& workshop = TypeDevelopManager::GetInstance();
    const bool canBegin = CountRows(Data::typeData, [&](const TypeData& type) {
        // The ideas must cover twice the cost, so a level for 30 needs 60.
        return TypeDevelopManager::IsOffered(type.id_) && workshop.CanLvUp(type.id_) &&
               port::At(type.levelUp_cost_, type.lv_) * 2 <= S::Idea();
    });
    if (!Player().menu_find[MenuData::DEVELOP] || !canBegin || workshop.GetDevelopingNum() > 0)
        return std::nullopt;
    return AppData::CommaSeparate(S::Idea());
}

Words NoAdvert() {
    constexpr int kCautious = 20;
    // Stays at the maximum when no promotion has been found; a twentieth of the money would have
    // to reach that before the advice is given.
    int price = std::numeric_limits<int>::max();
    for (const PromoteData& promotion : Data::promoteData) {
        if (Player().pr_find_[promotion.id_]) price = std::min(price, promotion.monthlyCost_);
    }
    if (!Player().menu_find[MenuData::PR] || S::Money() / kCautious < price ||
        PRManager::GetInstance().GetSelectedPR(PRManager::MONTH::CURRENT) != -1)
        return std::nullopt;
    return AppData::GetYenText(price);
}

Words WillingPartner() {
    constexpr int kCautious = 4;
    AllianceManager& alliances = AllianceManager::GetInstance();
    if (!Player().menu_find[MenuData::ALLIANCE]) return std::nullopt;
    for (const AllianceData* partner : alliances.GetAllianceList()) {
        // The first found partner whose initial cost is within a quarter of the money is named, so
        // the order of the list decides.
        if (partner->isFound() && alliances.GetInitAllianceCost(partner->id_) <= S::Money() / kCautious)
            return Language::LT(partner->GetName());
    }
    return std::nullopt;
}

Words UnseenRack() {
    const auto idea = SpRackManager::GetInstance().FindIdea(0);
    // Three entries are read below, so a find has to be empty or hold at least three.
    if (idea.empty()) return std::nullopt;
    const auto name = [&](int index) { return Language::LT(idea.at(index)->name_); };
    return Concat(name(0), u" / ", name(1), u" / ", name(2));
}

// --- When --------------------------------------------------------------------------------------------------

constexpr struct Advice {
    Advisor::Subject subject;
    Words (*find)();
    // Both ends are included, so 20, 20 means the one hour from 20.
    int fromHour, toHour;
    // With 0, NOBODY can follow another advice on the same day; 2 leaves a full day in between.
    int days;  // since the last advice
} kAdvice[] = {{Advisor::NOBODY, NobodyOnDuty, 0, 23, 0},
               {Advisor::RESTOCK, EmptyShelvesBeforeFullRooms, 10, 21, 1},
               {Advisor::ADDITION, SoldOutToTheLast, 15, 23, 1},
               {Advisor::CLERKS, TooFewClerks, 20, 20, 1},
               {Advisor::REGISTER, TooFewRegisters, 20, 20, 1},
               {Advisor::DEVELOP, IdleIdeas, 20, 20, 2},
               {Advisor::LEVELS, IdleMoney, 20, 20, 2},
               {Advisor::ADVERT, NoAdvert, 20, 20, 2},
               {Advisor::PARTNER, WillingPartner, 20, 20, 2},
               {Advisor::RACK, UnseenRack, 20, 20, 1}};

}  // namespace

int Advisor::GetWantedAddition() {
    constexpr int kLeast = 40, kPercent = 30;
    // At least 1, as the sales are divided by it.
    const int shelves = std::max<int>(std::ssize(FilledShelves()), 1);
    const int sold = Player().GetSellProductNum(S::Month(), S::CurrentMapId) / shelves;
    // Takes 30 percent, rounds down to tens and keeps to the least of 40: 250 sold for each shelf
    // make 75, then 70, while 100 make 30 and end at 40.
    return std::max(sold * kPercent / 100 / 10 * 10, kLeast);
}

void Advisor::UpdateHour() {
    MainScreen* main = MainScreen::Current();
    // A running number that rises by one with S::Month, so that waiting times hold across a new
    // year.
    const int today = (S::Year() - 1) * kMonths + S::Month(), hour = CElapsedTime::GetHour();
    // Whatever else has come up goes first, and the first day has its own lessons.
    if (!main || !AppData::IsTopForm(&main->Form()) || TutorialManager::GetInstance().tutorialId_ != -1 ||
        today == 0 || !Player().IsOpen(S::CurrentMapId))
        return;
    // What was put right may be said again.
    if (S::Advice == NOBODY && today != S::AdviceDay && !HasEmptyShift()) S::Advice = NONE;
    for (const Advice& advice : kAdvice) {
        // The subject given last is passed over, however long ago that was, until another takes
        // its place; NOBODY is also freed by the reset above.
        if (hour < advice.fromHour || hour > advice.toHour || today - S::AdviceDay < advice.days ||
            S::Advice == advice.subject)
            continue;
        const Words words = advice.find();
        if (!words) continue;
        // Recorded only when there are words, so a finder that declines doesn't use up the day.
        S::Advice = advice.subject;
        S::AdviceDay = today;
        screens::Open(screens::Talk{.talkId = advice.subject, .args = *words});
        return;
    }
}

}  // namespace game
