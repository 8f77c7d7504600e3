// The people at a building, and what a facility gives for being used.

#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"

#include <limits>

namespace game {

// --- Places ------------------------------------------------------------------------------------------------

bool Building::isFreeSpace() const {
    // A place to eat has a layer of its sheet for each seat, and one more.
    const int offered = Model()->proc_id_ == ChipModel::CHIP_USESPACE_EAT
                            ? GetSeb()->GetLayersNum() - 1
                            : NUM_USEPOINT[std::clamp<int>(GetSize().Width, 1, NUM_USEPOINT.size()) - 1];
    // The first free place must lie within those on offer. With 2 offered and places 0 and 1
    // taken, the first free one is 2, so the building is full although the array has room. -1
    // means that the array itself is full.
    const int free = IListExtension::IndexOf(userSpace, USER_NONE);
    return free != -1 && free < offered;
}

int Building::GetTotalQueue() const {
    const auto& places = Checked(GetMapChip()).procession_;
    // Counts the places before the first empty one: 5, 8, -1 gives 2. A queue without a gap gives
    // its whole length.
    const int waiting = static_cast<int>(std::ranges::find(places, -1) - places.begin());
    return std::min(waiting,
                    port::At(Model()->line_procession_, PlayerData::GetInstance().flg_fever ? 1 : 0));
}

int Building::GetTotalCustomerInChip() const {
    // Counts the people in places together with those in the queue.
    return std::ssize(userSpace) - std::ranges::count(userSpace, USER_NONE) + GetTotalQueue();
}

void Building::CntCustomer() {
    // This count runs towards the next reward and is set to 0 by GetReward(), while the total
    // below is not touched there.
    Accumulate(chip_numCustomer, 1);
    // Wraps to 0 just before the largest int, so adding 1 can't overflow.
    chip_TotalCustomer = (chip_TotalCustomer + 1) % std::numeric_limits<int>::max();
    Accumulate(report_month_customer[0][CElapsedTime::GetMonth()], 1);
}

void Building::AddMovingCustomer(const Human* human) {
    // Ids are not tested for repeats, and the removal below takes out one entry, so each addition
    // needs its own removal.
    if (human) movingCustomerIds_.push_back(human->id_);
}

void Building::RemoveMovingCustomer(const Human* human) {
    if (!human) return;
    if (const auto entry = std::ranges::find(movingCustomerIds_, human->id_);
        entry != movingCustomerIds_.end())
        movingCustomerIds_.erase(entry);
}

// Empties the places, the queue and the customers' list without telling the people concerned.
// ClearHuman() does that as well, and is what Construction calls before a building moves or goes.
void Building::ReleasePlaces() {
    userSpace.fill(USER_NONE);
    if (MapChip* anchor = GetMapChip()) anchor->procession_.fill(-1);
    ClearCustomers();
}

void Building::ClearHuman() {
    ReleasePlaces();
    for (const Ref<Human>& human : HumanManager::Everybody()) {
        if (human->IsBusyWith(*this)) human->Interrupt();
    }
}

std::vector<Building*> Building::GetBuyableRegiList() const {
    std::vector<Building*> list;
    for (Building* equipment : tmp_nearbyRegiEquip_l) {
        // The list of nearby equipment may name the same one again, so repeats are dropped and the
        // first keeps its position. The pointers are borrowed, not owned.
        if (!equipment->IsClosedNow() && !equipment->isOutOfStockShelf() &&
            IListExtension::IndexOf(list, equipment) == -1)
            list.push_back(equipment);
    }
    return list;
}

// --- Rewards -----------------------------------------------------------------------------------------------

Point Building::RewardPosition() const {
    const MapChip& chip = Checked(GetMapChip());
    return Point(chip.X(), chip.Y()) + (chip.Frame() < 2 ? Point(20, -20) : Point(30, -25));
}

bool Building::isGetReward() const {
    // The uses are counted since the last reward.
    return chip_numCustomer >= Model()->GetRequireUseNum();
}

bool Building::isGetMoney() const {
    return Model()->isGetMoney();
}

int Building::GetRewardMoney(bool anim) const {
    const int money = Model()->GetRewardMoney();
    // The effect is all that `anim` decides. The amount is returned, and booking it is left to the
    // caller.
    if (const Point at = RewardPosition(); anim) MyEffect::AddSurplus(at.X, at.Y, 0, money, MapId(), true);
    return money;
}

void Building::GetReward(Customer* customer) {
    // Uses beyond the required number are not carried over: 12 where 10 were needed also go back
    // to 0.
    chip_numCustomer = 0;
    PlayerData& player = PlayerData::GetInstance();
    const int amount = Model()->GetRewardNum();
    const Point at = RewardPosition();
    switch (Model()->rewardType_) {
        case ChipModel::REWARD_K_POINT:
            // Points and ideas each take three steps: the effect on the map, the player's balance,
            // and the record of what this map gave.
            MyEffect::AddKpoint(at.X, at.Y, 0, 0, amount, MapId());
            AppData::AddKPoint(amount, true);
            player.RegistKPointGet(MapId(), amount);
            break;
        case ChipModel::REWARD_IDEA:
            MyEffect::AddIdea(at.X, at.Y, 0, 0, amount, MapId());
            AppData::AddIdea(amount, true);
            player.RegistIdeaGet(MapId(), amount);
            break;
        case ChipModel::REWARD_HASHIGO:
            // This reward goes to the customer who used the building, so without one nothing is
            // added.
            if (customer) customer->forceHashigoNum_ += amount;
            break;
    }
}

int Building::GetRequireExp(int level) const {
    return Model()->GetRequireExp(level);
}

bool Building::Ch_levelUp() const {
    return Model()->lv_ < ChipModel::MAX_LV && Model()->exp_ >= GetRequireExp();
}

void Building::LevelUp(bool popup) const {
    // Level and experience sit on the model, not on the building. That is why this method can be
    // const, and why buildings that share the model rise together.
    ChipModel& model = *Model();
    if (model.lv_ >= ChipModel::MAX_LV) return;
    // Taken off before the level changes, so that the amount is the one Ch_levelUp() tested. The
    // experience isn't tested again here, so the caller must have asked first.
    model.exp_ -= GetRequireExp();
    model.lv_++;
    if (model.type_ == ChipModel::TYPE_FACILITY && model.rewardType_ == ChipModel::REWARD_HASHIGO)
        MapManager::GetInstance().UpdateMapMaxHashigo(MapId());
    if (popup) MainScreen::ShowInfo(PopupData::CHIP_LVUP, GetBuildingName());
}

void Building::AddExp() const {
    if (Model()->lv_ > ChipModel::MAX_LV) return;
    Accumulate(Model()->exp_, Model()->exp_get_);
    Trace(u"[AddExp] ", Model()->name_, u"add ", Model()->exp_get_, u" exp.");
    // One call gives one level at most. Experience that would do for another waits for the next
    // call.
    if (Ch_levelUp()) LevelUp(true);
}

}  // namespace game
