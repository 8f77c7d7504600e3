/*
 * Opens the screens for one piece of customer news per call. The flags in the customer records
 * serve as the queue: a flag is cleared when its customer is picked, so each is told once. First
 * visits go before dreams, and dreams before new regulars, so a regular waits until no customer
 * has either of the others left.
 */
#include "game/store/people/CustomerNews.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/goals/RegularRewardManager.h"

namespace game {
namespace {

/// One who has it to tell, and then no longer has; null when there is none.
CustomerData* Take(int news) {
    for (CustomerData& customer : Data::customerData) {
        if (!customer.Check2(news)) continue;
        // Cleared before the customer is returned, so that the next call moves on to the next one
        // in the table.
        customer.SetFlag2(news, false);
        return &customer;
    }
    return nullptr;
}

void TellOfRegular(const CustomerData& regular) {
    // The very first regular is introduced by a general talk, later ones by the talk in their own
    // record.
    const bool isFirst = PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_REGULAR_UP);
    screens::Open(screens::Talk{.talkId = isFirst ? int{TalkData::INIT_REGULAR} : regular.regularTalkId_,
                                .charaType = TalkData::TYPE_CUSTOMER,
                                .charaId = regular.id_});
    screens::Open(screens::RegularUp{regular.id_});
    ScriptEvent::ExecuteScript(regular.rewardExecScript_);
    RegularRewardManager::GetInstance().Ch_RegularBonus();
}

}  // namespace

void CustomerNews::Tell() {
    constexpr int kAny =
        CustomerData::FLAG2_TELLS_VISIT | CustomerData::FLAG2_TELLS_DREAM | CustomerData::FLAG2_TELLS_REGULAR;
    if (std::ranges::none_of(Data::customerData, [](const CustomerData& each) { return each.Check2(kAny); }))
        return;
    if (const CustomerData* visitor = Take(CustomerData::FLAG2_TELLS_VISIT)) {
        screens::Open(screens::FirstVisit{visitor->id_});
        CustomerGroupManager::GetInstance().LookForFavourites();
    } else if (const CustomerData* dreamer = Take(CustomerData::FLAG2_TELLS_DREAM)) {
        screens::Open(screens::CustomerDream{dreamer->id_});
    } else if (const CustomerData* regular = Take(CustomerData::FLAG2_TELLS_REGULAR)) {
        TellOfRegular(*regular);
    }
}

}  // namespace game
