#include "game/store/people/CustomerNews.h"

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

/// A turn begins at 2, 5, 8 … o'clock.
constexpr int kHours = 3, kFirstHour = 2;

int TurnAt(int totalFrame) {
    return (totalFrame / CElapsedTime::HOUR_FRAME + kHours - kFirstHour) / kHours;
}

/// The pages that are read in a row: as many as one likes to. What has no room any more comes the next time.
class Sitting {
  public:
    bool HasRoom(int pages = 1) const { return pages <= room_ || room_ == kRoom; }
    void Fill(int pages) { room_ -= pages; }

    /// One who has it to tell, and then no longer has; null when there is none, or no room. The first visit
    /// comes before all else, and whoever has come again most often before the others.
    CustomerData* Take(int news, int pages) {
        if (!HasRoom(pages)) return nullptr;
        constexpr int kVisit = CustomerData::FLAG2_TELLS_VISIT;
        CustomerData* next = nullptr;
        for (CustomerData& each : Data::customerData) {
            const bool tells = each.Check2(news) && (news == kVisit || !each.Check2(kVisit));
            if (tells && (!next || each.num_comeStore_ > next->num_comeStore_)) next = &each;
        }
        if (!next) return nullptr;
        next->SetFlag2(news, false);
        Fill(pages);
        return next;
    }

  private:
    static constexpr int kRoom = 5;
    int room_ = kRoom;
};

void TellOfNewcomers(Sitting& sitting) {
    const int before = screens::CountInterruptions();
    HumanManager::GetInstance().UpdateHour();
    sitting.Fill(screens::CountInterruptions() - before);
}

bool TellOfRegular(Sitting& sitting) {
    const CustomerData* regular = sitting.Take(CustomerData::FLAG2_TELLS_REGULAR, 4);
    if (!regular) return false;
    const bool isFirst = PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_REGULAR_UP);
    screens::Open(screens::Talk{.talkId = isFirst ? int{TalkData::INIT_REGULAR} : regular->regularTalkId_,
                                .charaType = TalkData::TYPE_CUSTOMER,
                                .charaId = regular->id_});
    screens::Open(screens::RegularUp{regular->id_});
    ScriptEvent::ExecuteScript(regular->rewardExecScript_);
    RegularRewardManager::GetInstance().Ch_RegularBonus();
    return true;
}

bool TellOfDream(Sitting& sitting) {
    const CustomerData* customer = sitting.Take(CustomerData::FLAG2_TELLS_DREAM, 4);
    if (customer) screens::Open(screens::CustomerDream{customer->id_});
    return customer != nullptr;
}

void TellOfFavourites(Sitting& sitting) {
    constexpr int kPages = 2;
    while (sitting.HasRoom(kPages) && CustomerGroupManager::GetInstance().AnnounceLikedProduct())
        sitting.Fill(kPages);
}

void TellOfVisits(Sitting& sitting) {
    screens::FirstVisit notice;
    while (const CustomerData* customer = sitting.Take(CustomerData::FLAG2_TELLS_VISIT, 1))
        notice.customerIds.push_back(customer->id_);
    if (!notice.customerIds.empty()) screens::Open(notice);
}

}  // namespace

void CustomerNews::Update() {
    const int now = CElapsedTime::GetTotalFrame();
    const bool hasSold = PlayerData::GetInstance().flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_CLAIM);
    const bool isNextNear = (CElapsedTime::GetHour() + 1) % kHours == kFirstHour;
    if (!hasSold || isNextNear || TurnAt(S::CustomersTold()) == TurnAt(now)) return;
    const int before = screens::CountInterruptions();
    Tell();
    if (screens::CountInterruptions() != before) S::CustomersTold = now;
}

void CustomerNews::Tell() {
    Sitting sitting;
    TellOfNewcomers(sitting);
    if (!MainScreen::Current()) return;
    // One joy at a time: the first visits would wait too long behind several.
    if (!TellOfRegular(sitting)) TellOfDream(sitting);
    TellOfVisits(sitting);
    TellOfFavourites(sitting);
}

}  // namespace game
