// What the player does from the menu.
#include "game/business/AllianceManager.h"
#include "game/business/CompetitionManager.h"
#include "game/business/PRManager.h"
#include "game/business/PeddlerManager.h"
#include "game/business/SampleRules.h"
#include "game/business/TypeDevelopManager.h"
#include "game/events/AchievementManager.h"
#include "game/people/ClerkTraining.h"
#include "game/people/HumanManager.h"
#include "game/player/CElapsedTime.h"
#include "game/player/PlayerData.h"
#include "game/save/S.h"
#include "game/screens/alliance/SubFormAlliance.h"
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/boot/SubFormSecondGameSelect.h"
#include "game/screens/compe/SubFormCompetitionList.h"
#include "game/screens/customer/SubFormCustomerInfo.h"
#include "game/screens/hire/SubFormClerkList.h"
#include "game/shell/GameView.h"

#include "game/screens/clerk/SubFormAvailableClerkList.h"
#include "game/screens/clerk/SubFormClerkAllList.h"
#include "game/screens/develop/SubFormDevlist.h"
#include "tests/game/playthrough/AutoPlayer.h"

namespace game::playthrough {
namespace {

bool HasMenu(int entry) {
    return PlayerData::GetInstance().menu_find[entry];
}

/// Null when there is none.
const TypeData* CheapestDevelopment() {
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
    const auto fee = [](const ClerkData& clerk) { return clerk.IsInContract() ? 0 : clerk.GetContract(); };
    const ClerkData* cheapest = nullptr;
    for (const ClerkData& clerk : Data::clerkData) {
        const Ref<Human> person = HumanManager::GetInstance().GetClerk(clerk.id_);
        if (PlayerData::GetInstance().clerk_find[clerk.id_] && (!person || person->shift_ == -1) &&
            clerk.Check(ClerkData::FLAG_SHIFT_NIGHT << shift) &&
            fee(clerk) <= std::max<std::int64_t>(money, 0) && (!cheapest || fee(clerk) < fee(*cheapest)))
            cheapest = &clerk;
    }
    return cheapest;
}

}  // namespace

void AutoPlayer::ClaimAchievements() {
    const auto& open = AchievementManager::GetInstance().available_archievement_l;
    if (!HasMenu(MenuData::ACHIEVEMENT) || std::ranges::none_of(open, &AchievementData::isCompleted)) return;
    hands.OpenMenu(MenuData::ACHIEVEMENT);
    hands.Reach("Achievement");
    hands.Button(Key::USER1);
}

void AutoPlayer::Develop() {
    const TypeData* type = CheapestDevelopment();
    if (!HasMenu(MenuData::DEVELOP) || !type || type->levelUp_cost_[type->lv_] > SpareIdeas() ||
        TypeDevelopManager::GetInstance().GetDevelopingNum() >= TypeDevelopManager::MAX_DEVELOPING)
        return;
    hands.OpenMenu(MenuData::DEVELOP);
    const auto& rows = hands.Reach<SubFormDevlist>("Devlist")->rows_;
    hands.TryRow(RowWith(rows, type->name_, &SubFormDevlist::Row::typeName_));
    hands.Reach("Development");
    hands.Button(Key::USER3);
    hands.Reach("TypeLevelup");
    hands.Button(Key::_0);
    hands.Button(Key::_1);
}

void AutoPlayer::SeatClerks() {
    using Shift = CElapsedTime::SHIFT;
    std::array<int, Shift::MAX> seated{};
    int total = 0;
    for (const Ref<Human>& clerk : HumanManager::GetInstance().GetClerkList(S::CurrentMapId)) {
        if (clerk->shift_ != -1) ++seated.at(clerk->shift_), ++total;
    }
    if (!HasMenu(MenuData::SHIFT) || total >= std::min<int>(4 + S::Rank() / 4, 18)) return;

    std::array shifts{Shift::NOON, Shift::EVENING, Shift::MORNING, Shift::NIGHT};
    std::ranges::stable_sort(shifts, {},
                             [&](int shift) { return seated[shift] * (shift == Shift::NIGHT ? 2 : 1); });
    for (const int shift : shifts) {
        const ClerkData* clerk = FreeClerk(shift, SpareMoney());
        if (!clerk || seated[shift] >= SubFormClerkAllList::SHIFT_COLUMN) continue;
        hands.OpenMenu(MenuData::SHIFT);
        hands.Reach("ClerkAllList");
        hands.TryRow(shift * SubFormClerkAllList::SHIFT_COLUMN + seated[shift]);
        const auto& rows = hands.Reach<SubFormAvailableClerkList>("AvailableClerkList")->rows_;
        hands.TryRow(RowWith(rows, clerk->id_, &ClerkRow::id_));
        if (clerk->IsInContract()) return;
        hands.Reach("ClerkHire");
        return hands.Button(Key::USER1);
    }
}

/// The list offers the lowest products that are on sale first.
void AutoPlayer::Advertise() {
    if (!HasMenu(MenuData::PR) || CElapsedTime::GetHour() != 21 || S::Month() % 2 != 0) return;
    hands.OpenMenu(MenuData::PR);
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
    if (!HasMenu(MenuData::ARRANGEMENT) || clerks.empty() || CElapsedTime::GetHour() % 6 != 3) return;
    const ClerkData& clerk = *std::ranges::min(clerks, {}, &ClerkData::lv_);
    if (clerk.lv_ >= ClerkData::MAX_LV || ClerkTraining::GetCost(clerk, 1) > S::Kpoint()) return;
    hands.OpenMenu(MenuData::ARRANGEMENT);
    hands.TryRow(RowWith(hands.Reach<SubFormClerkList>("ClerkList")->rows_, clerk.id_,
                         &SubFormClerkList::Row::clerkId));
    hands.Reach("ClerkCard");
    if (!chronicle.screens.contains("PreLvUp")) {
        hands.Button(Key::_1);
        hands.Reach("ClerkCard");
    }
    for (int levels = 2; levels <= 5 && ClerkTraining::GetCost(clerk, levels) <= S::Kpoint() / 2; ++levels)
        hands.TryButton(Key::_2);
    hands.Button(Key::USER1);
}

/// One a day, each in turn, with the clerk and the shelf that the screen suggests.
void AutoPlayer::EnterContest() {
    if (!HasMenu(MenuData::CONPE) || CElapsedTime::GetHour() != 10) return;
    const int open = CompetitionManager::GetInstance().GetAvailableCompetitionNum();
    if (open == 0) return;
    hands.OpenMenu(MenuData::CONPE);
    hands.Await("CompeSelect");
    hands.TryRow(contestsEntered_++ % open);
    if (!hands.Reach<SubFormCompetitionList>("CompetitionList")->canJoin_) return;
    hands.Button(SubFormCompetitionList::ENTER);
}

void AutoPlayer::Negotiate() {
    if (!HasMenu(MenuData::ALLIANCE) || CElapsedTime::GetHour() % 12 != 4) return;
    const AllianceManager& alliances = AllianceManager::GetInstance();
    const auto partners = alliances.GetAllianceList(-1);
    const std::int64_t budget = S::Money() / 10;
    const auto partner = std::ranges::find_if(partners, [&](const AllianceData* one) {
        return one->isFound() && !one->isCompleted() && alliances.GetInitAllianceCost(one->id_) < budget;
    });
    if (partner == partners.end()) return;
    const std::int64_t forEach = (budget - alliances.GetInitAllianceCost((*partner)->id_)) / 3;
    int method = 0;
    for (const AllianceNegotiationData& dearer : Data::allianceNegotiationData) {
        if (dearer.requireMoney_ <= forEach &&
            dearer.requireTopic_ < PlayerData::GetInstance().GetMapTopic(S::CurrentMapId))
            method = dearer.id_;
    }

    hands.OpenMenu(MenuData::ALLIANCE);
    hands.TryRow(RowWith(hands.Reach<SubFormAlliance>("Alliance")->rows_, (*partner)->GetName(),
                         &SubFormAlliance::Row::allianceName_));
    for (int slot = 0; slot < AllianceManager::MAX_COLLUMN; ++slot) {
        hands.Reach("AllianceChallenge");
        if (PlayerData::GetInstance().negotiation_id_.at(slot) == method) continue;
        hands.game.Frames(15);
        hands.TryRow(slot);
        hands.Reach("AllianceNegotiationList");
        hands.TryRow(method + 1);
    }
    hands.Reach("AllianceChallenge");
    hands.Button(Key::_0);
}

void AutoPlayer::HandOutSamples() {
    if (CElapsedTime::GetHour() != 15 || SampleRules::GetAvailableItemList().empty()) return;
    hands.OpenMenu(MenuData::CUSTOMERLIST);
    hands.Reach("CustomerInfo");
    hands.TryButton(Key::USER2);
}

/// Each is begun once, and the cards on the way to it are read.
void AutoPlayer::PlayMiniGames() {
    if (!chronicle.screens.contains("ClerkMission") && hands.TapSign(GameView::VALUE_MINIGAME_PEMKO)) return;
    if (chronicle.screens.contains("MiniGame") || CElapsedTime::GetHour() != 17 ||
        !(PlayerData::GetInstance().flg_game & PlayerData::GAME_MINIGAME_ENABLE))
        return;
    hands.OpenMenu(MenuData::CUSTOMERLIST);
    const auto list = hands.Reach<SubFormCustomerInfo>("CustomerInfo");
    const int row = RowWith(list->rows_, true, &SubFormCustomerInfo::Row::showMinigame_);
    if (row == -1) return;
    hands.TryRow(row);
    for (const Key::ID way : {Key::USER2, Key::USER1, Key::USER3}) {
        hands.Reach("CustomerCard");
        hands.TryButton(way);
    }
    hands.Reach("MiniGame");
    hands.TryButton(Key::USER1);
}

/// Opens each entry of the menu once.
void AutoPlayer::LookAround() {
    for (const MenuData& entry : Data::menuData) {
        if (entry.category_ != MenuData::CATEGORY_MAIN && entry.id_ != MenuData::END && HasMenu(entry.id_) &&
            visitedMenus_.insert(entry.id_).second)
            return hands.OpenMenu(static_cast<MenuData::ID>(entry.id_));
    }
}

// --- Decisions ---------------------------------------------------------------------------------------------

void AutoPlayer::ChooseBonus() {
    if (!hands.TryRow(0)) hands.game.PressSoft(TfSoftLabel::MODORU);
}

void AutoPlayer::BuyFromPeddler() {
    const auto offer = PeddlerManager::GetOffer();
    const auto goods = std::ranges::find_if(offer, [](const PeddlerManager::PeddlerItem& item) {
        return item.CalcPrice(PeddlerManager::PaymentMode::Money) < SpareMoney();
    });
    if (goods == offer.end() || !hands.TryRow(static_cast<int>(goods - offer.begin())))
        hands.game.PressSoft(TfSoftLabel::MODORU);
}

void AutoPlayer::ChooseCarryOver() {
    const auto& offers = hands.Reach<SubFormSecondGameSelect>("SecondGameSelect")->offers_;
    for (const int bonus : {SecondGameBonusData::CUSTOMER_REGULAR_NUM, SecondGameBonusData::MONEY})
        hands.TryRow(RowWith(offers, bonus, [](const auto& offer) { return offer.bonus->id_; }));
    hands.Button(Key::USER1);
    hands.Reach("SecondGameSelect");
    hands.Button(Key::USER1);
}

void AutoPlayer::ChooseLocation() {
    const bool isNewYear = S::ElapsedTime() < CElapsedTime::HOUR_FRAME;
    if (!isNewYear && hands.game.PressSoft(TfSoftLabel::MODORU)) return;
    const AreaData& area = NextArea() ? *NextArea() : PlayerData::GetInstance().CurrentArea();
    hands.TryRow(area.id_);
    if (Hands::TopName() == "MapSelect") ChooseArea();
}

void AutoPlayer::ChooseArea() {
    hands.Reach("MapSelect");
    hands.Button(Key::USER1);
    hands.Reach("MapSelect");
    hands.Button(Key::USER1);
}

}  // namespace game::playthrough
