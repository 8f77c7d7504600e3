// What the player does once, for the pleasure of it: the mini games, and a look into every corner.
#include "game/screens/customer/SubFormCustomerInfo.h"
#include "game/screens/hire/SubFormClerkMission.h"
#include "game/screens/layout/SubFormRegiEqiupSetting.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/ItemShop.h"
#include "game/store/business/MiniGameRules.h"
#include "game/store/business/SampleRules.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Purchasing.h"
#include "game/store/people/HumanManager.h"
#include "tests/game/playthrough/AutoPlayer.h"
#include "tests/support/game/MiniGameKit.h"

namespace game::playthrough {
namespace {

/// From the list of customers. False when it has no such one.
bool OpenCard(Hands& hands, const std::function<bool(const CustomerData&)>& test) {
    // Opens the list and takes the first customer who passes the test. The callers simply return
    // on false, which leaves the list open for whatever answers screens next.
    hands.OpenMenu(MenuData::CUSTOMERLIST);
    const auto& rows = hands.Reach<SubFormCustomerInfo>("CustomerInfo")->rows_;
    // The projection turns each row into the answer of the test, so the search for true stops at
    // the first match. RowWith gives -1 when nobody passes.
    if (!hands.TryRow(
            RowWith(rows, true, [&](const auto& row) { return test(Data::customerData[row.customerId_]); })))
        return false;
    hands.Reach("CustomerCard");
    return true;
}

/// The key that leads to the nearest garbage; "" for none.
std::string SteerToGarbage(CleaningWorld& road) {
    const CleaningWorld::MissionObject* runner = road.Runner();
    // Without a runner there is nothing to steer, and an empty key makes the caller release the
    // one it holds.
    if (!runner) return "";
    const CleaningWorld::MissionObject* nearest = nullptr;
    // The square is enough to compare distances, and needs no root.
    const auto distance = [&](const auto* object) { return (object->Position - runner->Position).Square(); };
    for (const auto& object : road.missionObjects_) {
        if (object.kind == CleaningWorld::Kind::Garbage &&
            (!nearest || distance(&object) < distance(nearest)))
            nearest = &object;
    }
    // Only the sideways part matters, as seen from above. With no garbage on the road it is 0,
    // which falls into the band below and gives no key.
    const float across =
        nearest ? CleaningWorld::IsometricToTopViewX(nearest->Position - runner->Position) : 0;
    // Within 6 to either side the runner counts as lined up: -7 gives "left", 5 gives "", 7 gives
    // "right". The band keeps the keys from alternating around the target.
    return across < -6 ? "left" : across > 6 ? "right" : "";
}

// --- The sights. Each does nothing while it can't be seen. -------------------------------------------------

void SeeFacility(Hands& hands, bool indoors) {
    // Only the store's own facilities on the current map count, and of those the last one found is
    // tapped.
    const auto found = MapManager::GetInstance().FindBuildings(S::CurrentMapId, [&](const Building& b) {
        return b.Type() == ChipModel::TYPE_FACILITY && !b.IsRival() &&
               b.Check(ChipModel::FLAG_INDOOR) == indoors;
    });
    if (!found.empty()) hands.TapWorld(found.back()->GetMapChip()->GetCenter());
}

/// A tap makes the camera follow somebody, and then a soft key shows the card.
void SeePerson(Hands& hands, int type) {
    for (const Ref<Human>& human : HumanManager::GetInstance().GetHumanInMap(S::CurrentMapId)) {
        // People who are hidden or outside the store are passed over, and the first who fits is
        // the only one tried.
        if (human->type_ != type || !human->Visible() || !human->IsInStore()) continue;
        hands.TapWorld(Point(human->Position) - Point(0, 10));
        hands.game.Frames(2);
        // If the tap has opened a screen instead, a soft key pressed now would go to that screen.
        if (Hands::IsPlaying()) hands.TrySoftKey(Soft::DETAIL);
        return;
    }
}

/// One register is enough for the night.
void SeeSchedule(Hands& hands) {
    const auto registers = MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId);
    // With a single register, closing it would leave none for the night.
    if (registers.size() < 2) return;
    hands.TapWorld(registers.front()->GetMapChip()->GetCenter());
    hands.Reach("BuildRegi2");
    hands.Button(Key::USER2);
    hands.Reach("RegiEqiupSetting");
    // The rows run shift by shift, MAX_REGI to each, so the 1 added to the start of the night's
    // block picks its second register. The first one keeps its night shift.
    hands.TryRow(CElapsedTime::SHIFT::NIGHT * SubFormRegiEqiupSetting::MAX_REGI + 1);
}

void SeeFirstShelf(Hands& hands) {
    // The common way in for the templates and the manual purchase. It ends with the shelf's
    // product screen on top, where both go on by its buttons.
    hands.OpenMenu(MenuData::SHELFLIST);
    hands.Reach("ShelfList");
    hands.TryRow(0);
    hands.Reach("ChipProductSetting");
}

void SeeTemplates(Hands& hands) {
    SeeFirstShelf(hands);
    hands.Button(Key::USER2);
    hands.Reach("ChipSelectProduct");
    hands.SoftKey(SoftLabel::TEMPLATE);
    hands.Reach("ShelfTemplate");
    hands.Button(Key::USER1);
}

/// And goes back to the automatic one.
void SeeManualPurchase(Hands& hands) {
    SeeFirstShelf(hands);
    hands.Button(Key::USER3);
    hands.Reach("PurchaseSelect");
    hands.Button(Key::_1);
    hands.Reach("PurchaseList");
    hands.SoftKey(SoftLabel::HELP);
    // Reach answers whatever the help has laid over the list, and returns once the list takes
    // input again.
    hands.Reach("PurchaseList");
    hands.Button(Key::USER1);
    hands.Reach("ChipProductSetting");
    hands.Button(Key::USER3);
    hands.Reach("Purchase");
    hands.Button(Key::USER1);
    hands.Button(Key::USER3);
    hands.OpenMenu(MenuData::PURCHASE);
    hands.Reach("PurchaseSelect");
    // The manual choice would otherwise outlast the visit, and the shelves would depend on orders
    // by hand.
    hands.Button(Key::_0);
}

void SeeLog(Hands& hands) {
    if (!hands.TrySoftKey(TfSoftLabel::MENU)) return;
    hands.Reach("GameMenu");
    // While the menu has no log to touch, nothing is pressed. The screen stays unseen, so its hour
    // brings another try.
    if (SubFormEx::GetTouchComponent(CUSTOM_KEY_ID::LOG)) hands.screen.TapButton(CUSTOM_KEY_ID::LOG);
}

void SeePurchases(Hands& hands) {
    if (!OpenCard(hands, [](const CustomerData&) { return true; })) return;
    hands.Button(Key::USER2);  // it opens on its second side
    hands.game.Frames(20);     // else the next press would be taken for a double click
    hands.Button(Key::USER1);
    hands.Reach("CustomerCard2");
}

void SeeDreams(Hands& hands) {
    if (!OpenCard(hands, [](const CustomerData& c) { return !c.isFinishDreamEvent(); })) return;
    hands.Button(Key::USER2);
    hands.Button(Key::USER1);
    hands.Reach("CustomerInfo");
    hands.Button(Key::USER1);
}

void SeeSamples(Hands& hands) {
    const auto hasRoom = [](const CustomerData& c) { return c.GetDreamProductBoughtNum() > 0; };
    // The stock of samples is checked first, so that the list isn't opened in vain. The customer
    // must have bought at least one dream product.
    if (SampleRules::GetAvailableItemList().empty() || !OpenCard(hands, hasRoom)) return;
    hands.TryRow(0);
    hands.Reach("CustomerItemList");
    hands.TryRow(1);
}

void SeeShop(Hands& hands) {
    if (!HasMenu(MenuData::MARZEL) || S::Kpoint() < 3) return;
    hands.OpenMenu(MenuData::MARZEL);
    hands.Reach("MarzelItem");
    // When the idea item isn't on offer, RowWith gives -1 and no row is meant.
    hands.TryRow(RowWith(ItemShop::GetOffer(), int{ItemData::IDEA}, &ItemData::id_));
}

}  // namespace

/// One thing an hour, until it has been seen.
void AutoPlayer::LookAround() {
    // Menu entries come first, one to a call. The sights below get their turn only when no
    // available entry is left unnoted.
    for (const MenuData& entry : Data::menuData) {
        if (entry.category_ != MenuData::CATEGORY_MAIN && entry.id_ != MenuData::END && HasMenu(entry.id_) &&
            !memory.Has("menu", {entry.id_})) {
            hands.OpenMenu(static_cast<MenuData::ID>(entry.id_));
            // Noted only after the menu has opened: if OpenMenu throws, the entry is tried again.
            memory.Note("menu", {entry.id_});
            return;
        }
    }
    static constexpr struct {
        const char* screen;
        void (*see)(Hands&);
    } kSights[] = {
        {"ChipInfo2", [](Hands& h) { SeeFacility(h, true); }},
        {"ChipInfoOutside", [](Hands& h) { SeeFacility(h, false); }},
        {"CustomerCard", [](Hands& h) { SeePerson(h, Human::TYPE_CUSTOMER); }},
        {"ClerkCard", [](Hands& h) { SeePerson(h, Human::TYPE_CLERK); }},
        {"RegiEqiupSetting", SeeSchedule},
        {"ShelfTemplate", SeeTemplates},
        {"Purchase", SeeManualPurchase},
        {"CustomerLog", SeeLog},
        {"CustomerDreamList", SeeDreams},
        {"CustomerItemList", SeeSamples},
        {"MarzelItemConfirm", SeeShop},
        {"CustomerCard2", SeePurchases},
    };
    // The hour picks the sight, so each of the twelve comes up twice a day: 2 and 14 both give
    // "CustomerCard", as 14 % 12 is 2.
    const auto& sight = kSights[CElapsedTime::GetHour() % std::ssize(kSights)];
    // Nothing is noted here. A sight that found nothing to show is tried again when its hour
    // returns.
    if (!memory.Has(sight.screen)) sight.see(hands);
}

/// Once at each level.
void AutoPlayer::PlayPairs() {
    using Phase = SubFormMiniGameSub::Phase;
    const auto offersNew = [&](const CustomerData& customer) {
        return customer.IsRegular() && !memory.Has("pairs", {customer.minigameLevel_}) &&
               MiniGameRules::CanPlay(customer);
    };
    // Asked before the list is opened, so that the hour isn't spent on it when no regular has a
    // new level to play.
    if (CElapsedTime::GetHour() != 17 || std::ranges::none_of(Data::customerData, offersNew)) return;
    int level = 0;
    // The test also keeps the level of the customer it stops at, for the note after the game. As
    // the assignment is part of the condition, a level of 0 counts as no match.
    if (!OpenCard(hands, [&](const CustomerData& c) { return offersNew(c) && (level = c.minigameLevel_); }))
        return;
    hands.Button(Key::USER3);
    const auto play = hands.Reach<SubFormMiniGameSub>("MiniGame");
    support::minigame::Start(hands.game, hands.screen, *play);
    hands.game.Until(
        [&] {
            // Until asks this again and again, so each pass does what the present phase needs: it
            // skips the shuffle, or turns one pair.
            if (play->GetPhase() == Phase::Shuffle) hands.TrySoftKey(SoftLabel::SoftButton(SoftLabel::NEXT));
            if (play->GetPhase() == Phase::Game) support::minigame::PairOnce(hands.game, *play);
            return play->GetPhase() == Phase::Perfect || play->GetPhase() == Phase::ResultEnd;
        },
        3000);
    // Both endings lead here, so a level counts as played even without a perfect result.
    memory.Note("pairs", {level});
}

void AutoPlayer::TrainCleaning() {
    if (S::CleanMiniGameRemainingNum < 1 || memory.Has("ClerkMission")) return;
    // The sign is sought at the break room, so the camera goes there first. With no sign to tap,
    // nothing is noted and a later call tries again.
    for (const Building* room : GameForm::Map().GetTypeMapChips(ChipModel::TYPE_BREAK_ROOM)) {
        if (!room->IsRival()) hands.LookAt(room->GetMapChip()->GetCenter());
    }
    if (!hands.TapSign(GameView::VALUE_MINIGAME_PEMKO)) return;
    // The world belongs to the screen, so this reference is good only while the game keeps that
    // screen.
    CleaningWorld& road = hands.Reach<SubFormClerkMissionSub>("ClerkMission")->world_;
    hands.Button(Key::USER1);
    std::string held;
    const auto hold = [&](const std::string& key) {
        // Only changes are sent. From "left" to "right" the script reads "0 keyup left" and then
        // "0 keydown right"; an empty key sends only the release.
        if (key == held) return;
        // In the next frame: after it another script may take this one's place, and a key would stay held.
        hands.game.Input((held.empty() ? "" : "0 keyup " + held + "\n") +
                         (key.empty() ? "" : "0 keydown " + key));
        held = key;
    };
    // The comma steers first and then asks whether the run is over, so the key is chosen anew at
    // each check.
    hands.game.Until([&] { return hold(SteerToGarbage(road)), road.IsOver(); }, 10'000);
    hands.game.Frames(60);
    hands.Button(Key::USER2);
}

}  // namespace game::playthrough
