// One step of the store that is shown; the others stand still.

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Topics.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Purchasing.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

// The entries of an area's base_appearRate_
constexpr int kWaitAtTopTopic = 0, kWaitWithoutTopic = 1, kWaitRaised = 2, kWaitLowered = 3;

// Gathers everyone who could visit this area now; ChooseVisitor later picks from them.
std::vector<CustomerData*> WhoMayCome(int areaId) {
    // One roll serves all customers, so within a call they are measured against the same number.
    const int roll = Util::Random(100);
    std::vector<CustomerData*> candidates;
    for (CustomerData& customer : Data::customerData) {
        // Regulars and customers with area -1 may come to any area, others only to their own.
        const bool near = customer.regular_info_ == CustomerData::CUSTOMER_ID_REGULAR ||
                          customer.area_ == -1 || customer.area_ == areaId;
        // The player must have found the customer, and visits must be left for this area this
        // month. What is left in other areas doesn't matter.
        if (near && PlayerData::GetInstance().customer_find[customer.id_] &&
            port::At(customer.monthly_canComeLeft_, areaId) > 0 && customer.Ch_canAppear(roll))
            candidates.push_back(&customer);
    }
    return candidates;
}

/// Each job is as likely as any other, however many have it.
void KeepOneJob(std::vector<CustomerData*>& candidates) {
    std::vector<int> jobs;
    for (const CustomerData* customer : candidates) {
        if (IListExtension::IndexOf(jobs, customer->baseJob_) == -1) jobs.push_back(customer->baseJob_);
    }
    // With nine candidates of one job and one of another, the single one has a chance of 1 in 2
    // and each of the nine 1 in 18. There must be at least one candidate, which Appear makes sure
    // of.
    const int job = IListExtension::Random(jobs);
    std::erase_if(candidates, [&](const CustomerData* customer) { return customer->baseJob_ != job; });
}

/// Those who haven't come this month get their chance first, and the rare before the common.
CustomerData& ChooseVisitor(std::vector<CustomerData*>& candidates) {
    // A single candidate comes without a roll on the rate.
    if (candidates.size() == 1) return *candidates[0];
    const auto rate = [](const CustomerData* c) { return HumanManager::GetInstance().GetAppearRate(c->id_); };
    std::ranges::stable_sort(candidates, {}, [&](const CustomerData* c) {
        // False sorts before true, then the lower rate first. Customers as (came, rate) of (true,
        // 5), (false, 40) and (false, 10) are tried as (false, 10), (false, 40), (true, 5).
        return std::pair(c->Check2(CustomerData::FLAG2_MONTHLY_APPEARED), rate(c));
    });
    const auto chosen =
        std::ranges::find_if(candidates, [&](const CustomerData* c) { return Util::Hits(rate(c)); });
    if (chosen != candidates.end()) return **chosen;
    Trace(u"Can not find any candidate, make one with most appear rate as candidate");
    // If every roll misses, the last in the sorted order comes, so a non-empty list always yields
    // a visitor. In the example above that is the one with (true, 5).
    return *candidates.back();
}

/// Counted afresh, since customers turn back at the door, leave by the rival's, or are sent home.
void CountCustomersInStores() {
    PerStore<int>& inside = PlayerData::GetInstance().customerInStore_;
    // Cleared before counting, so stores that have emptied fall back to 0.
    inside = {};
    for (const Ref<Customer>& human : HumanManager::Everybody<Customer>()) {
        if (human->IsInStore() && !human->isRival()) port::At(inside, human->mapId_)++;
    }
}

}  // namespace

void MapManager::Update() {
    UpdateSky();
    CountCustomersInStores();
    const int mapId = S::CurrentMapId;
    // The sky and the customer counts move on even while the store is closed; everything below
    // waits until it opens.
    if (!PlayerData::GetInstance().IsOpen(mapId)) return;
    AreaData& area = PlayerData::GetInstance().CurrentArea();
    // Comes before the two steps below, which read their waiting times from the area.
    area.Update();
    StepCustomers(mapId, area);
    StepVehicles(mapId, area);

    GameMap& map = GetMap(mapId);
    for (const Ref<BreakRoom>& room : map.breakRoom_)
        room->Update();
    map.garbageManager_->Update();
    // Built anew on each step, so shelves filled or removed since the last one drop out. Only
    // chips of the shelf type are looked at, not register equipment.
    temp_restockableShelfList_.clear();
    for (Building* shelf : map.GetTypeMapChips(ChipModel::TYPE_SHELF)) {
        if (!shelf->IsRival() && BackRoom::CanFill(*shelf)) temp_restockableShelfList_.push_back(shelf);
    }
    // Set from the list just built, so the flag and the list agree.
    map.flag_.Put(GameMap::FLAG_HAS_RESOCKABLE_SHELF, !temp_restockableShelfList_.empty());
}

void MapManager::StepCustomers(int mapId, const AreaData& area) {
    // Compares the count before lowering it: a wait of 3 lets three calls pass at 3, 2 and 1, and
    // the fourth goes on.
    if (spawnFrame_[mapId]-- > 0) return;
    // Restarted before the store is checked for room, so a full store waits out a whole turn
    // before the next try.
    spawnFrame_[mapId] = GetRespawnTime(mapId, area);
    const auto present = HumanManager::GetInstance().GetCustomerList(mapId, Human::STORE_TYPE::BOTH, false);
    if (std::ssize(present) >= PlayerData::GetInstance().map_maxAppearCustomer_[mapId])
        return Trace(u"Customer can't spawn [MAX CUSTOMER IN CONVENINECE]");
    Appear(mapId);
}

void MapManager::StepVehicles(int mapId, const AreaData& area) {
    const int hour = CElapsedTime::GetHour();
    // The hours are tested first, so the countdown stands still at night and resumes where it was.
    // Hours 3 and 21 themselves still count as day here.
    if (hour < 3 || hour > 21 || mapFrame_[mapId]-- > 0) return;
    mapFrame_[mapId] = port::At(area.base_appearRate_, kWaitWithoutTopic) + Util::Random(200);
    VehicleManager::GetInstance().VehicleAppear(mapId);
}

void MapManager::UpdateSky() {
    const int hour = CElapsedTime::GetHour();
    // Stores the new hour and compares the old one in one go, so the brightness and the redraw
    // come once an hour and not on each step.
    if (std::exchange(oldHour_, hour) != hour) {
        Trace(GameMap::IsNight() ? Text(u">> UPDATE NIGHT") : Text(u">> UPDATE DAY"));
        currentMap_().UpdateBrightness();
        MainScreen::RedrawMap();
    }

    // The dawn takes the last hour of the night, the dusk the last of the day.
    constexpr int kDark = CElapsedTime::HOUR_FRAME;
    int& sky = PlayerData::GetInstance().sky_frame_cnt;
    if (GameMap::IsNight())
        sky = hour == 5 && sky >= 1 ? sky - 1 : kDark;
    else
        sky = hour == 18 ? std::min(sky + 1, kDark) : 0;
}

int MapManager::GetRespawnTime(int mapId, const AreaData& area) {
    const auto wait = [&](int entry) { return port::At(area.base_appearRate_, entry); };
    // A running effect sets the wait by itself, and the store's topic then has no say.
    if (area.script_effect_type_ == AreaData::EFFECT_INCREASE) return wait(kWaitRaised);
    if (area.script_effect_type_ == AreaData::EFFECT_DECREASE) return wait(kWaitLowered);
    // A topic of 0 gives the wait without topic, topicMax_ the wait at top topic, and values
    // between them fall in between.
    return Util::RateConvert(Topics::GetMapTopic(mapId), 0, area.topicMax_, wait(kWaitWithoutTopic),
                             wait(kWaitAtTopTopic), true);
}

Customer* MapManager::Appear(int mapId) {
    const int areaId = PlayerData::GetInstance().GetAreaId(mapId);
    std::vector<CustomerData*> candidates = WhoMayCome(areaId);
    Trace(u"[Appear] Total able to come Customer  ", candidates.size());
    // The two steps that narrow the list down both need at least one candidate.
    if (candidates.empty()) return nullptr;
    const int moneyRoll = Util::Random(100);
    KeepOneJob(candidates);
    CustomerData& customer = ChooseVisitor(candidates);
    HumanManager& people = HumanManager::GetInstance();
    const Ref<Customer> human =
        people.CreateCustomer(mapId, customer, HumanManager::BringsMoney(customer, moneyRoll));
    // No visit has been used up yet, so a customer who couldn't be created keeps the full number.
    if (!human) return nullptr;
    human->SetMoneyTextIndex();
    // Counts for this area only. Once it reaches 0, WhoMayCome leaves the customer out here.
    customer.monthly_canComeLeft_[areaId]--;
    Trace(u"[残り来店回数] ID : ", customer.id_, u" AREA ID : ", areaId, u" LEFT ",
          customer.monthly_canComeLeft_[areaId]);
    return human.Get();
}

}  // namespace game
