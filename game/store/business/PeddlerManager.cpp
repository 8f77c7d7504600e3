/*
 * Runs a travelling peddler's visits: waiting for sold goods to return, putting goods on offer,
 * listing and selling them. UpdateHour drives it: it first runs the waits down, then checks
 * whether this is the hour of the notice or of the visit. A visit sets flags on the shared records
 * in Data, GetOffer reads those flags, and a sale clears them and restarts the wait. Purchase
 * counts and waits sit in PlayerData, indexed by record id, so the lists must be sized, as NewGame
 * does, before other methods use them. Once nothing is left to buy, a flag in PlayerData stops
 * UpdateHour.
 */
#include "game/store/business/PeddlerManager.h"

#include "game/data/Data.h"
#include "game/data/SaveStream.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"

namespace game {
namespace {

// GetMonth counts from 0 and the month table from 1, so a GetMonth of 3 matches an entry of 4. The
// hour must be equal, not merely passed, so a check that skips the hour misses the visit.
bool IsPeddlerDue(int hour) {
    return S::Rank >= Define::PEDDLER_COME_RANK && CElapsedTime::GetHour() == hour &&
           Contains(Define::PEDDLER_COME_MONTH, CElapsedTime::GetMonth() + 1);
}

// He has more of it to sell, and doesn't offer it now.
bool IsInReserve(const ChipModel& model) {
    const PlayerData& player = PlayerData::GetInstance();
    // A rank of -1 keeps the model out for good. Both limits must leave room: the number he may
    // sell, and the player's stock, which can fill up by other ways than his sales.
    return model.buyable_rank_ != -1 && S::Rank >= model.buyable_rank_ &&
           !(model.flag2_ & ChipModel::FLAG2_ON_PEDDLER_SELL) &&
           player.peddlerChipModel_buyNum_[model.id_] < model.max_purchase_ &&
           player.IsCanAddChipMaxStock(model.id_);
}

bool IsInReserve(const PeddlerData& item) {
    // An item has a single count, peddlerItem_maxStock, that stands for what was bought and is
    // held against the limit.
    return item.requireRank_ != -1 && S::Rank >= item.requireRank_ &&
           !item.Check2(PeddlerData::FLAG2_ON_PEDDLER_SELL) &&
           PlayerData::GetInstance().peddlerItem_maxStock[item.id_] < item.maxPurchase_;
}

// Takes one hour off each running wait. Wares that are on offer, sold out or above the player's
// rank keep their remaining hours, so a wait runs only while nothing else holds the ware back.
template <class Table>
void CountDown(const Table& wares, std::vector<int>& hours) {
    for (const auto& ware : wares) {
        int& left = port::At(hours, ware.id_);
        // Below 1 covers both 0, a wait that is over, and NOT_REAPPEAR, which must not be counted
        // further down.
        if (left < 1 || !IsInReserve(ware)) continue;
        left--;
        Trace(u"[Peddler] minus delay ", ware.name_, u" to ", left);
    }
}

}  // namespace

PeddlerManager& PeddlerManager::GetInstance() {
    static PeddlerManager instance;
    return instance;
}

void PeddlerManager::NewGame() {
    Trace(u"PeddlerManager INIT");
    PlayerData& player = PlayerData::GetInstance();
    const auto models = static_cast<std::size_t>(Data::chipModel.Size());
    player.peddlerChipModel_buyNum_.assign(models, 0);
    player.chipModel_reappear_hour.assign(models, NOT_REAPPEAR);
    for (const ChipModel& model : Data::chipModel) {
        if (model.buy_reappear_hour_ != NOT_REAPPEAR) player.chipModel_reappear_hour[model.id_] = 0;
    }
    player.pedderItem_reappear_hour.clear();
    player.peddlerItem_maxStock.clear();
    // Both lists are filled in table order but read by id_ elsewhere, so the ids in peddlerData
    // have to run from 0 without gaps.
    for (const PeddlerData& item : Data::peddlerData) {
        player.pedderItem_reappear_hour.push_back(item.reappear_delay_hour_ == NOT_REAPPEAR ? NOT_REAPPEAR
                                                                                            : 0);
        // With -1 the stock equals the limit, and -1 < -1 is false, so an unbuyable item is
        // neither in reserve nor counted as left to buy.
        player.peddlerItem_maxStock.push_back(item.maxPurchase_ == UNBUYABLE ? UNBUYABLE : 0);
    }
}

void PeddlerManager::UpdateHour() {
    if (PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_ALL_PEDDLER_ITEM_BOUGHT))
        return Trace(u" All available items sold, stop checking");
    // Before the visit, so that a ware with 1 hour left drops to 0 here and can go on offer within
    // the same hour.
    UpdateReappear();
    Ch_PeddlerCome();
}

void PeddlerManager::UpdateReappear() {
    PlayerData& player = PlayerData::GetInstance();
    // No wait runs before his first visit. NewGame has set them to 0 or -1, and that visit ignores
    // them anyway.
    if (!player.flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_PEDDLER)) return;
    CountDown(Data::chipModel, player.chipModel_reappear_hour);
    CountDown(Data::peddlerData, player.pedderItem_reappear_hour);
}

bool PeddlerManager::IsPeddlerComingSoon() const {
    return IsPeddlerDue(Define::PEDDLER_COME_HOUR - 1);
}

void PeddlerManager::Ch_PeddlerCome() {
    // The notice and the visit need different hours, so one call does at most one of them.
    if (IsPeddlerComingSoon()) MainScreen::ShowInfo(PopupData::PEDDLER_SOON, u"");
    if (!IsPeddlerDue(Define::PEDDLER_COME_HOUR)) return;
    Trace(u"Peddler come!");
    // The first visit offers all that is in reserve, whatever the waits. Later ones add to what is
    // still on offer, as no visit clears the flags.
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_PEDDLER)) {
        InitPeddlerChipModel();
        InitPeddlerItem();
        ScriptEvent::Tell(EventData::PEDDLER_00);
    } else {
        // The || stops at the first true, so the items are tried only when no chip model was
        // added. Goods left over from an earlier visit don't count as an addition.
        ScriptEvent::Tell(Ch_NewPeddlerChipModel() || Ch_NewPeddlerItem() ? EventData::PEDDLER_01
                                                                          : EventData::PEDDLER_02);
    }
}

// --- His offer -------------------------------------------------------------------------------------------

int PeddlerManager::OfferChipModels(bool waitForReturn) {
    // The result is what this call added, not the size of the whole offer. Without waitForReturn,
    // a model whose hours are still running is taken too.
    const auto models = RecordsOf(Data::chipModel, [&](const ChipModel& model) {
        return IsInReserve(model) &&
               !(waitForReturn && PlayerData::GetInstance().chipModel_reappear_hour[model.id_] > 0);
    });
    for (const ChipModel* model : models)
        SetFlgPeddler(TYPE::CHIPMODEL, model->id_);
    Trace(waitForReturn ? Text(u"Total new") : u"Total init", u" peddler chipmodel ", models.size());
    return static_cast<int>(models.size());
}

int PeddlerManager::OfferItems(bool waitForReturn) {
    const auto items = RecordsOf(Data::peddlerData, [&](const PeddlerData& item) {
        // The polisher is held back until the mop has been bought, whatever the rank.
        // AddPeddlerItemMaxStock sets that flag.
        return IsInReserve(item) && (item.id_ != PeddlerData::POLISHER || flag_.Has(FLAG_MOP_BOUGHT)) &&
               !(waitForReturn && PlayerData::GetInstance().pedderItem_reappear_hour[item.id_] > 0);
    });
    for (const PeddlerData* item : items)
        SetFlgPeddler(TYPE::ITEM, item->id_);
    Trace(waitForReturn ? Text(u"Total new") : u"Total init", u" peddler item ", items.size());
    return static_cast<int>(items.size());
}

void PeddlerManager::InitPeddlerChipModel() {
    OfferChipModels(false);
}

void PeddlerManager::InitPeddlerItem() {
    OfferItems(false);
}

// Changes the offer as well as answering: what it adds is no longer in reserve, so a second call
// straight after returns false.
bool PeddlerManager::Ch_NewPeddlerChipModel() {
    return OfferChipModels(true) > 0;
}

bool PeddlerManager::Ch_NewPeddlerItem() {
    return OfferItems(true) > 0;
}

void PeddlerManager::SetFlgPeddler(TYPE type, int id) {
    const PlayerData& player = PlayerData::GetInstance();
    // Fits both record types because each brings its own flag constants. The |= leaves the other
    // bits of flag2_ as they are.
    const auto offer = [&]<class Ware>(Ware& ware, bool isNew) {
        ware.flag2_ |= Ware::FLAG2_ON_PEDDLER_SELL | (isNew ? Ware::FLAG2_NEW_PEDDLER : 0);
        Trace(u"Add ", id, u" ", ware.name_, u" to peddler");
    };
    if (type == TYPE::CHIPMODEL) {
        ChipModel& model = Data::chipModel[id];
        // A model is new while the player's stock is below its initial number: with an initial 3,
        // a stock of 2 is new and a stock of 3 is not.
        offer(model, player.chipModel_stock[id] < model.init_buildable_num_);
    } else {
        PeddlerData& item = Data::peddlerData[id];
        offer(item, player.peddlerItem_maxStock[id] <= item.maxPurchase_);
    }
}

// Built afresh from the record flags, with prices copied in, so a list fetched before a sale is
// out of date after it.
std::vector<PeddlerManager::PeddlerItem> PeddlerManager::GetOffer() {
    std::vector<PeddlerItem> offer;
    const auto add = [&]<class Ware>(TYPE type, const Ware& ware, int price) {
        if (ware.Check2(Ware::FLAG2_ON_PEDDLER_SELL))
            offer.push_back({type, ware.id_, price, ware.Check2(Ware::FLAG2_NEW_PEDDLER)});
    };
    for (const PeddlerData& item : Data::peddlerData)
        add(TYPE::ITEM, item, item.store_price_);
    for (const ChipModel& model : Data::chipModel) {
        // A reward may have filled the stock since it came on offer.
        if (PlayerData::GetInstance().IsCanAddChipMaxStock(model.id_))
            add(TYPE::CHIPMODEL, model, model.buy_price_);
    }
    // ITEM precedes CHIPMODEL in the enum and false precedes true, which gives the order; changing
    // the enum would change the list. The sort is stable, so equals stay in table order.
    std::ranges::stable_sort(offer, {},
                             [](const PeddlerItem& item) { return std::pair(item.type_, item.isNew_); });
    return offer;
}

// --- Buying ----------------------------------------------------------------------------------------------

std::int64_t PeddlerManager::PeddlerItem::CalcPrice(PaymentMode mode) const {
    constexpr std::int64_t kMoneyPerPoint = 30000;
    // Points are rounded up: 30000 gives 1, 30001 gives 60000 / 30000 = 2, and 0 gives 0. The
    // 64-bit constant keeps the sum from overflowing an int.
    return mode == PaymentMode::Money ? price_ : (price_ + kMoneyPerPoint - 1) / kMoneyPerPoint;
}

bool PeddlerManager::PeddlerItem::CanPay(PaymentMode mode) const {
    return (mode == PaymentMode::Money ? AppData::CheckMoney : AppData::CheckKpoint)(CalcPrice(mode));
}

// Takes the price without testing it, so CanPay has to be asked first, with the same mode.
void PeddlerManager::Sell(const PeddlerItem& item, PaymentMode mode) {
    PlayerData& player = PlayerData::GetInstance();
    const std::int64_t price = item.CalcPrice(mode);
    if (mode == PaymentMode::Money) {
        player.Invest(price, PlayerData::REPORTTYPE_ELSE);
    } else {
        AppData::SubKPoint(price);
    }
    if (item.type_ == TYPE::CHIPMODEL) {
        ChipModel& model = Data::chipModel[item.id_];
        // Only his own count, wait and flags change for a chip model; the player's chipModel_stock
        // is not raised here.
        port::At(player.peddlerChipModel_buyNum_, item.id_)++;
        port::At(player.chipModel_reappear_hour, item.id_) = model.buy_reappear_hour_;
        model.SetFlag2(ChipModel::FLAG2_ON_PEDDLER_SELL | ChipModel::FLAG2_NEW_PEDDLER, false);
    } else {
        AddPeddlerItemMaxStock(item.id_, 1);
    }
    // Last, because it reads the counts just raised. Its answer is also kept as a flag in
    // PlayerData, so the return value can be dropped.
    Ch_buyAllItem();
}

void PeddlerManager::AddPeddlerItemMaxStock(int itemId, int amount) {
    PlayerData& player = PlayerData::GetInstance();
    PeddlerData& good = Data::peddlerData[itemId];
    // With 2 held and a limit of 3, an amount of 5 gives 3. An unbuyable item stays at -1, as
    // min(-1 + 1, -1) is -1.
    player.peddlerItem_maxStock[itemId] =
        std::min(player.peddlerItem_maxStock[itemId] + amount, good.maxPurchase_);
    // The item leaves the offer even if the limit has room for more; a later visit has to put it
    // back.
    good.SetFlag2(PeddlerData::FLAG2_ON_PEDDLER_SELL | PeddlerData::FLAG2_NEW_PEDDLER, false);
    if (itemId == PeddlerData::MOP) flag_.Set(FLAG_MOP_BOUGHT);
    if (itemId == PeddlerData::POLISHER) flag_.Set(FLAG_POLISHER_BOUGHT);
    player.pedderItem_reappear_hour[itemId] = good.reappear_delay_hour_;
}

bool PeddlerManager::Ch_buyAllItem() {
    PlayerData& player = PlayerData::GetInstance();
    // Looks at the limits alone, so a ware that the rank doesn't allow yet still counts as left
    // and keeps him coming.
    const auto isModelLeft = [&](const ChipModel& model) {
        return player.peddlerChipModel_buyNum_[model.id_] < model.max_purchase_;
    };
    const auto isItemLeft = [&](const PeddlerData& item) {
        return player.peddlerItem_maxStock[item.id_] < item.maxPurchase_;
    };
    if (std::ranges::any_of(Data::chipModel, isModelLeft) ||
        std::ranges::any_of(Data::peddlerData, isItemLeft))
        return false;
    player.flg_game.Set(PlayerData::GAME_ALL_PEDDLER_ITEM_BOUGHT);
    return true;
}

void PeddlerManager::Serialize(OutputStream& stream) const {
    // Deserialize has to read the same values in the same order.
    WriteValues(stream, flag_);
    Trace(u"PeddlerManager Serialize ");
}

void PeddlerManager::Deserialize(InputStream& stream) {
    ReadValues(stream, flag_);
    Trace(u"PeddlerManager Deserialize ");
}

}  // namespace game
