/*
 * Shows the customer cards, lists, samples and visit log. Most samples call MeetTheCustomers,
 * which writes the finds, flags and purchases into PlayerData and the customer table and returns
 * the eight customers in id order. Variants change that state afterwards or pick a customer by
 * index. OfferSamples adds the sample list on top, and its variants tap or choose different rows.
 */
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/customer/SubFormCustomerCard.h"
#include "game/screens/customer/SubFormCustomerCard2.h"
#include "game/screens/customer/SubFormCustomerDreamList.h"
#include "game/screens/customer/SubFormCustomerInfo.h"
#include "game/screens/customer/SubFormCustomerItemList.h"
#include "game/screens/customer/SubFormCustomerLog.h"
#include "game/store/business/SampleRules.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

/// The first eight have come, each a little further on; the second is a regular. The player has found every
/// sample, and the fourth customer has the only copy of the first.
CustomerList MeetTheCustomers() {
    PlayerData& player = PlayerData::GetInstance();
    player.product_find.assign(player.product_find.size(), true);
    player.customerGroup_find_.assign(player.customerGroup_find_.size(), true);
    player.item_find.assign(player.item_find.size(), true);
    player.flg_game.Set(PlayerData::GAME_MINIGAME_ENABLE);
    CustomerList met;
    for (int id = 0; id < 8; ++id) {
        CustomerData& customer = *met.emplace_back(&Data::customerData[id]);
        player.customer_find[id] = true;
        customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT | CustomerData::FLAG2_ALREADY_REGULAR_BONUS_QUEUE);
        customer.SetFlag2(CustomerData::FLAG2_NEW, id == 2);
        customer.SetFinishDreamEvent(id == 1);
        // Customer 1 meets both conditions, customers 3, 5 and 7 the first one, and the even ids
        // neither.
        customer.condition_complete_ = {id % 2 == 1, id == 1};
        customer.regular_info_ = id == 1;
        // The id doubles as the type index, so each customer has bought 1234 of a different type.
        customer.buyTypeNum_[id] = 1234;
        // Writes product 0 into the first few slots: four for customer 1, and for ids 0, 2, 3 and
        // 4 it is 3, 1, 3 and 2.
        std::fill_n(customer.dreamProductIdBought_.begin(), id == 1 ? 4 : 3 - id % 3, 0);
    }
    const std::vector<ItemData*> samples = SampleRules::GetFoundItemList();
    // One copy if no customer is registered for the sample, otherwise none. This comes before the
    // samples are handed out below, so that it counts the holders from before.
    for (ItemData* sample : samples)
        player.item_procession[sample->id_] = sample->GetRegisteredCustomerIds().empty();
    SampleRules::AddItemToCustomer(*met[3], 0, *samples[0]);
    SampleRules::AddItemToCustomer(*met[0], 1, *samples[1]);
    // Customer 1 takes samples 2 to 5, one for each slot, so at least six samples must be found.
    for (int slot = 0; slot < 4; ++slot)
        SampleRules::AddItemToCustomer(*met[1], slot, *samples[2 + slot]);
    return met;
}

// Opens the list for customer 0, who has already been given samples[1].
Ref<SubFormCustomerItemListSub> OfferSamples(support::ScreenDriver& screen) {
    return screen.Open<SubFormCustomerItemListSub>(0, nullptr, *MeetTheCustomers()[0]);
}

}  // namespace

SAMPLE(CustomerCard) {
    screen.Open<SubFormCustomerCardSub>(MeetTheCustomers()[3]->id_);
    game.Frames(60);
}
VARIANT(CustomerCard, regular) {
    screen.Open<SubFormCustomerCardSub>(MeetTheCustomers()[1]->id_);
    game.Frames(60);
}
VARIANT(CustomerCard, samples) {
    const CustomerList met = MeetTheCustomers();
    screen.Open<SubFormCustomerCardSub>(0, CustomerList{met[0], met[1]})->showQueueBalloon_ = true;
}
VARIANT(CustomerCard, alone) {
    const CustomerList met = MeetTheCustomers();
    PlayerData& player = PlayerData::GetInstance();
    // Must follow MeetTheCustomers, which marks every group as found.
    player.customerGroup_find_.assign(player.customerGroup_find_.size(), false);
    screen.Open<SubFormCustomerCardSub>(0, CustomerList{met[1]});
}
VARIANT(CustomerCard, stranger) {
    // MeetTheCustomers is not called here, and customer 20 lies outside its eight anyway.
    PlayerData::GetInstance().customer_find[20] = false;
    screen.Open<SubFormCustomerCardSub>(0, CustomerList{&Data::customerData[20]});
}

SAMPLE(CustomerCard2) {
    screen.Open<SubFormCustomerCard2Sub>(0, CustomerList{MeetTheCustomers()[1]});
}

SAMPLE(CustomerInfo) {
    MeetTheCustomers();
    screen.Open<SubFormCustomerInfoSub>();
}

VARIANT(CustomerInfo, areas) {
    MeetTheCustomers();
    for (AreaData& area : Data::areaData) {
        PlayerData::GetInstance().area_find[area.id_] = true;
        area.SetOpenHereBefore(true);
    }
    screen.Open<SubFormCustomerInfoSub>();
}

SAMPLE(CustomerDreamList) {
    const CustomerList met = MeetTheCustomers();
    screen.Open<SubFormCustomerDreamListSub>(0, CustomerList{met[2], met[1]});
}

SAMPLE(CustomerItemList) {
    const auto list = OfferSamples(screen);
    // Looks for the first row whose value reads 1 and taps it. If there is no such row, end() is
    // not turned into an index and row 1 is tapped instead.
    const auto level =
        std::ranges::find(list->rows_, Text(u"1"), &SubFormCustomerItemList::Row::itemParamValue_);
    screen.TapRow(list->kSampleList, level == list->rows_.end() ? 1 : level - list->rows_.begin());
}
VARIANT(CustomerItemList, given) {
    screen.ChooseRow(OfferSamples(screen)->kSampleList, 1);
}
VARIANT(CustomerItemList, inUse) {
    const auto list = OfferSamples(screen);
    // Taps the last row, so the list must not be empty.
    screen.TapRow(list->kSampleList, std::ssize(list->rows_) - 1);
}
VARIANT(CustomerItemList, take) {
    const auto list = OfferSamples(screen);
    screen.ChooseRow(list->kSampleList, std::ssize(list->rows_) - 1);
}
VARIANT(CustomerItemList, none) {
    PlayerData& player = PlayerData::GetInstance();
    // Forgets every sample before the list opens, so there are none found to offer.
    player.item_find.assign(player.item_find.size(), false);
    screen.Open<SubFormCustomerItemListSub>(0, nullptr, Data::customerData[0]);
}

SAMPLE(CustomerLog) {
    PlayerData& player = PlayerData::GetInstance();
    MeetTheCustomers()[1]->SetFlag2(CustomerData::FLAG2_FINISH_REGULAR_BONUS);
    // Empties the log, so that what is shown comes from the five entries below.
    player.customer_logInfo_.clear();
    // Customers 0 to 3 get 480, 1180, 1880 and 2580 as the third argument, with 0, 9, 18 and 27
    // after it and -1 at the end.
    for (int id = 0; id < 4; ++id)
        player.RegistCustomerLog(0, id, 480 + 700 * id, id * 9, -1);
    // This last entry has -1 in the fourth place and a model id in the fifth, the other way round
    // from the loop. The table must hold a shelf, because the result is used without a check.
    const auto shelf = std::ranges::find(Data::chipModel, int{ChipModel::TYPE_SHELF}, &ChipModel::type_);
    player.RegistCustomerLog(0, 5, 120, -1, shelf->id_);
    screen.Open<SubFormCustomerLogSub>();
}

}  // namespace game::gallery
