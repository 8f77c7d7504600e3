/*
 * Runs the prize machine that a shelf can open: a full shelf with enough charm is marked as
 * available, GetSlotIdList() offers the prizes that can come up, and HandOver() runs the reward of
 * the one that did and closes the machine for that shelf. The state lives in the building's flags
 * and in the prize rows, whose hit marks UpdateMonth() takes away.
 */
#include "game/store/goals/SlotManager.h"

#include "framework/core/TfFormBase.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/shell/Util.h"
#include "game/store/Shorthand.h"

namespace game {

SlotManager& SlotManager::GetInstance() {
    static SlotManager instance;
    return instance;
}

void SlotManager::Ch_IsSlotActivate(Building& b) {
    const int required = b.Model()->slot_require_charm_;
    if (required <= 0 || b.flag_.Has(Building::FLAG_SLOT_AVAILABLE, Building::FLAG_SLOT_COMPLETED)) return;
    if (!b.IsFullShelf(true) || b.GetCharm(-1) < required) return;
    b.flag_.Set(Building::FLAG_SLOT_AVAILABLE);
    AppData::PlaySe(SoundDefine::SlotActivate);
    if (Player().FirstTime(PlayerData::EVENT_ACT_INIT_SLOT)) ScriptEvent::Tell(EventData::INIT_SLOT);
}

std::vector<int> SlotManager::GetSlotIdList() const {
    std::vector<int> ids;
    for (const SlotData& prize : Data::slotData) {
        // A big win that has been hit stays out until UpdateMonth() clears its mark; other enabled
        // prizes may come up again.
        if (prize.Check(SlotData::FLAG_ENABLE) && !(prize.Check(SlotData::FLAG_BIG_WIN) && prize.HitToday))
            ids.push_back(prize.id_);
    }
    MyExtensions::Shuffle(ids);
    return ids;
}

void SlotManager::ExecuteScript(int id) {
    ScriptEvent::ExecuteScript(Data::slotData[id].execsScriptReward_);
}

void SlotManager::HandOver(int slotId, Building& b) {
    b.flag_.Set(Building::FLAG_SLOT_COMPLETED);
    b.flag_.Clear(Building::FLAG_SLOT_AVAILABLE);
    ExecuteScript(slotId);
    Data::slotData[slotId].HitToday = true;
}

void SlotManager::UpdateMonth() {
    for (SlotData& prize : Data::slotData)
        prize.HitToday = false;
}

}  // namespace game
