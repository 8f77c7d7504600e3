/*
 * Queues customer groups by the hour and lets them into the store one member at a time. UpdateHour
 * appends the groups that are due, and Update works on the front of the queue alone, so a later
 * group waits until the earlier one is used up or its store has closed. Update also runs the
 * search for favourites when LookForFavourites has asked for it. The queue and its delay are
 * saved, but the request for favourites is not.
 */
#include "game/store/business/CustomerGroupManager.h"

#include "base/text/Language.h"
#include "framework/map/Reading.h"
#include "game/data/Data.h"
#include "game/data/SaveStream.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

// One saved group is five ints of four bytes, so this must change together with the fields that
// Serialize writes.
constexpr int kGroupBytes = 20;

}  // namespace

CustomerGroupManager& CustomerGroupManager::GetInstance() {
    static CustomerGroupManager instance;
    return instance;
}

bool CustomerGroupManager::Init() {
    delayCnt_ = 0;
    groupInfo_l_.clear();
    return true;
}

void CustomerGroupManager::UpdateHour() {
    const PlayerData& player = PlayerData::GetInstance();
    const int mapId = S::CurrentMapId;
    if (!player.IsOpen(mapId)) return;
    for (const CustomerGroupData& group : Data::customerGroupData) {
        const bool isDue =
            group.Check(CustomerGroupData::FLG_ENABLE) && player.customerGroup_find_[group.id_] &&
            group.appearHour_ == CElapsedTime::GetHour() &&
            (group.area_ == CustomerGroupData::AREA_ANY || group.area_ == player.GetAreaId(mapId));
        // The chance is rolled only for groups that are due.
        if (!isDue || !Util::Hits(group.GetGroupAppearRate())) continue;
        // Only the tile of the entrance is kept, which can be saved; CreateCustomerGroup looks the
        // building up again for each member. Without an entrance the tile is 0, 0.
        const Building* spawn = MapManager::GetInstance().GetMap(mapId).GetSpawnPointIn();
        groupInfo_l_.push_back(
            {group.id_, mapId, group.appearNum_, spawn ? spawn->xi_ : 0, spawn ? spawn->yi_ : 0});
    }
}

void CustomerGroupManager::Update() {
    if (!groupInfo_l_.empty()) {
        const CustomerGroupInfo& first = groupInfo_l_.front();
        // Dropping a finished group, or one whose store has closed, takes up this step. The next
        // group starts on a later one, after whatever delay is left.
        if (first.appearNumLeft_ < 1 || !PlayerData::GetInstance().IsOpen(first.mapId_)) {
            groupInfo_l_.erase(groupInfo_l_.begin());
        } else if (delayCnt_-- < 1) {
            // The old value is tested before it is lowered: after a member the counter is 10, the
            // next ten steps see 10 down to 1, and the eleventh sees 0 and sends another.
            CreateCustomerGroup();
            delayCnt_ = DELAY;
        }
    }
    // The request is cleared before the talks and scripts run, so one raised by them stays set for
    // the next step.
    if (std::exchange(mayFindFavourites_, false)) AnnounceLikedProduct();
}

void CustomerGroupManager::CreateCustomerGroup() {
    // The queue must not be empty; Update checks that first.
    CustomerGroupInfo& group = port::At(groupInfo_l_, 0);
    Trace(u">= Create group ID ", group.groupId_, u" :  left = ", group.appearNumLeft_);
    group.appearNumLeft_--;
    CustomerData& leader = Data::customerData[Data::customerGroupData[group.groupId_].customer_];
    Building* spawn = MapManager::GetInstance()
                          .GetMap(group.mapId_)
                          .GetBuildingFromLocation(group.spawnXi_, group.spawnYi_);
    const Ref<Customer> member = HumanManager::GetInstance().CreateCustomer(
        group.mapId_, leader, HumanManager::BringsMoney(leader, Util::Random(100)), spawn);
    member->flag_.Set(Human::FLAG_GROUP_APPEAR);
    member->SetMoneyTextIndex();
}

// --- Favourites --------------------------------------------------------------------------------------------

/// By those of whom the player has heard.
void CustomerGroupManager::AnnounceLikedProduct() {
    const auto& onSale = port::At(PlayerData::GetInstance().sellProduct_, S::CurrentMapId());  // by id
    for (CustomerData& customer : Data::customerData) {
        // Only the first entry of likeProductId_ counts. The binary search needs the list sorted
        // by id, and only an id found on sale goes on to index productData.
        const int liked = port::At(customer.likeProductId_, 0);
        if (!customer.Check2(CustomerData::FLAG2_FIRST_VISIT) ||
            customer.Check2(CustomerData::FLAG2_TELLS_VISIT | CustomerData::FLAG2_LIKE_PRODUCT_FOUND) ||
            !std::ranges::binary_search(onSale, liked, {}, &ProductData::id_))
            continue;
        customer.SetFlag2(CustomerData::FLAG2_LIKE_PRODUCT_FOUND);
        screens::OpenOnTop(screens::Talk{.talkId = customer.likeTalkId_,
                                         .args = Language::LT(Data::productData[liked].name_),
                                         .charaType = TalkData::TYPE_CUSTOMER,
                                         .charaId = customer.id_});
        ScriptEvent::ExecuteScript(customer.likeExecScript_);
    }
}

void CustomerGroupManager::Serialize(OutputStream& stream) const {
    Trace(u"CustomerGroupManager Serialize ");
    WriteValues(stream, delayCnt_, static_cast<int>(groupInfo_l_.size()));
    for (const CustomerGroupInfo& group : groupInfo_l_)
        WriteValues(stream, group.groupId_, group.mapId_, group.appearNumLeft_, group.spawnXi_,
                    group.spawnYi_);
}

void CustomerGroupManager::Deserialize(InputStream& stream) {
    Trace(u"CustomerGroupManager Deserialize ");
    ReadValues(stream, delayCnt_);
    // The list is replaced at its full length first, then filled in the order that Serialize
    // wrote.
    groupInfo_l_.assign(static_cast<std::size_t>(ReadLength(stream, kGroupBytes)), {});
    for (CustomerGroupInfo& group : groupInfo_l_)
        ReadValues(stream, group.groupId_, group.mapId_, group.appearNumLeft_, group.spawnXi_,
                   group.spawnYi_);
    // Groups with an unknown id or a store out of range are dropped, because CreateCustomerGroup
    // indexes the tables and maps with both.
    std::erase_if(groupInfo_l_, [](const CustomerGroupInfo& group) {
        return !Data::customerGroupData.Find(group.groupId_) || group.mapId_ < 0 ||
               group.mapId_ >= CountStores();
    });
}

}  // namespace game
