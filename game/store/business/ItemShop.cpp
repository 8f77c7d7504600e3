/*
 * Lists the items that can be bought, prices them by how many times they are taken, and carries
 * out the purchase. A table of currencies, indexed by an item's price type and by the type of an
 * exchange, supplies the calls that check, charge and credit. GetOffer leaves out rows that don't
 * fit this table. Buy tests nothing itself, so GetRefusal has to be asked first.
 */
#include "game/store/business/ItemShop.h"

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/S.h"
#include "game/store/Finds.h"

namespace game::ItemShop {
namespace {

struct Currency {
    std::int64_t (*held)();
    bool (*canPay)(std::int64_t);
    std::int64_t (*pay)(std::int64_t);
    std::int64_t (*add)(std::int64_t, bool showAnim);
    int refusalEvent;
};
/// By an item's price type, and by the kind of an exchange.
constexpr std::array<Currency, 3> kCurrencies{{
    {[]() -> std::int64_t { return S::Money(); }, AppData::CheckMoney, AppData::SubMoney, AppData::AddMoney,
     EventData::NOT_ENOUGH_MONEY},
    {[]() -> std::int64_t { return S::Idea(); }, AppData::CheckIdea, AppData::SubIdea, AppData::AddIdea,
     EventData::NOT_ENOUGH_IDEA},
    {[]() -> std::int64_t { return S::Kpoint(); }, AppData::CheckKpoint, AppData::SubKPoint,
     AppData::AddKPoint, EventData::NOT_ENOUGH_POINT},
}};

bool IsExchange(const ItemData& item) {
    return Lib::CheckLength(kCurrencies, item.itemType_);
}

// The other functions index the currencies with these fields, so a row with either out of range
// must not reach the offer.
bool IsSound(const ItemData& item) {
    return item.itemType_ >= 0 && item.itemType_ < ItemData::ITEMTYPE::MAX &&
           Lib::CheckLength(kCurrencies, item.store_price_type_);
}

const Currency& PaidIn(const ItemData& item) {
    return port::At(kCurrencies, item.store_price_type_);
}

// Negative holdings count as 0, which also keeps the subtraction from INT64_MAX from overflowing.
// Goods held beyond the limit leave no room rather than a negative one.
std::int64_t GetRoom(const ItemData& item) {
    return Lib::Max((IsExchange(item) ? INT64_MAX : ItemData::MAX_PROCESSION) - Lib::Max(GetHeld(item), 0),
                    0);
}

}  // namespace

std::vector<ItemData*> GetOffer() {
    std::vector<ItemData*> items;
    for (ItemData& item : Data::itemData) {
        if (port::At(PlayerData::GetInstance().item_store, item.id_) && IsSound(item)) items.push_back(&item);
    }
    // False sorts before true, so new items lead. The negated price type puts Kpoint (2) before
    // ideas (1) before money (0), each from cheap to dear, and ties keep their order in the data.
    std::ranges::stable_sort(items, {}, [](const ItemData* item) {
        return std::tuple(!item->Check2(ItemData::FLAG2_NEW_MARZEL), -item->store_price_type_,
                          item->store_price_);
    });
    return items;
}

bool GetMenuState() {
    return std::ranges::any_of(GetOffer(),
                               [](const ItemData* item) { return item->Check2(ItemData::FLAG2_NEW_MARZEL); });
}

void ClearNewMarks() {
    for (ItemData& item : Data::itemData)
        item.SetFlag2(ItemData::FLAG2_NEW_MARZEL, false);
}

// At least 1, because GetMaxCount divides by it.
int GetUnits(const ItemData& item) {
    const PlayerData& player = PlayerData::GetInstance();
    if (item.id_ == ItemData::MONEY) return std::max(player.GetMarzelMoneyTrade(), 1);
    if (item.id_ == ItemData::IDEA) return std::max(player.GetMarzelIdeaTrade(), 1);
    return std::max(item.reward_num_, 1);
}

std::int64_t GetHeld(const ItemData& item) {
    if (IsExchange(item)) return kCurrencies[item.itemType_].held();
    return port::At(PlayerData::GetInstance().item_procession, item.id_);
}

// Rounds up: with room for 5 and units of 3 it gives (5 + 2) / 3 = 2 times. GetGain then credits
// 5, not 6, while GetCost charges both times in full.
int GetMaxCount(const ItemData& item) {
    const std::int64_t room = GetRoom(item), units = GetUnits(item);
    return room >= INT32_MAX ? INT32_MAX : static_cast<int>((room + units - 1) / units);
}

std::int64_t GetGain(const ItemData& item, int count) {
    return std::min(std::int64_t{GetUnits(item)} * count, GetRoom(item));
}

std::int64_t GetCost(const ItemData& item, int count) {
    return std::int64_t{std::max(item.store_price_, 0)} * count;
}

bool CanPay(const ItemData& item, int count) {
    return PaidIn(item).canPay(GetCost(item, count));
}

// A full stock is reported before a lack of funds.
int GetRefusal(const ItemData& item, int count) {
    if (!IsExchange(item) && GetRoom(item) == 0) return EventData::ITEM_MAX_PROCESSION;
    return CanPay(item, count) ? -1 : PaidIn(item).refusalEvent;
}

void Buy(const ItemData& item, int count) {
    // Taken before paying, since the room for an exchange depends on the balance held at that
    // moment.
    const std::int64_t gain = GetGain(item, count);
    PaidIn(item).pay(GetCost(item, count));
    if (IsExchange(item))
        kCurrencies[item.itemType_].add(gain, false);
    else
        Finds::ReceiveItem(item.id_, static_cast<int>(gain));
}

}  // namespace game::ItemShop
