#include "game/store/people/CustomerNews.h"

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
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

/// The pages that are read in a row: as many as one likes to. What has no room any more comes the next time.
class Sitting {
  public:
    bool HasRoom(int pages = 1) const { return pages <= room_ || room_ == kRoom; }
    void Fill(int pages) { room_ -= pages; }

    /// One who has it to tell, and then no longer has; null when there is none, or no room. The first visit
    /// comes before all else.
    CustomerData* Take(int news, int pages) {
        if (!HasRoom(pages)) return nullptr;
        constexpr int kVisit = CustomerData::FLAG2_TELLS_VISIT;
        const auto customer = std::ranges::find_if(Data::customerData, [news](const CustomerData& each) {
            return each.Check2(news) && (news == kVisit || !each.Check2(kVisit));
        });
        if (customer == Data::customerData.end()) return nullptr;
        customer->SetFlag2(news, false);
        Fill(pages);
        return &*customer;
    }

  private:
    static constexpr int kRoom = 5;
    int room_ = kRoom;
};

/// While he is there, with the view on him. False when there is none, or one has been before.
bool PointOutFirstCelebrity() {
    auto& done = PlayerData::GetInstance().flg_eventAct;
    if (done.Has(PlayerData::EVENT_ACT_INIT_RARE_CUSTOMER)) return false;
    for (const Ref<Human>& human : HumanManager::Everybody()) {
        if (human->type_ != Human::TYPE_CUSTOMER || human->mapId_ != S::CurrentMapId ||
            !human->c_data_->Check(CustomerData::FLAG_RARE))
            continue;
        done.Set(PlayerData::EVENT_ACT_INIT_RARE_CUSTOMER);
        ScriptEvent::ExecEvent(EventData::INIT_RARE_CUSTOMER);
        human->World->Camera.SetFollowTarget(human, 1, 6, 0);
        return true;
    }
    return false;
}

void TellOfNewcomers(Sitting& sitting) {
    const int before = screens::CountInterruptions();
    HumanManager::GetInstance().UpdateHour();
    sitting.Fill(screens::CountInterruptions() - before);
}

void TellOfFavourites(Sitting& sitting) {
    while (sitting.HasRoom() && CustomerGroupManager::GetInstance().AnnounceLikedProduct())
        sitting.Fill(1);
}

void TellOfRegulars(Sitting& sitting) {
    constexpr int kPages = 2;
    bool isAny = false;
    while (const CustomerData* regular = sitting.Take(CustomerData::FLAG2_TELLS_REGULAR, kPages)) {
        isAny = true;
        if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_REGULAR_UP)) {
            screens::Open(screens::Talk{.talkId = TalkData::INIT_REGULAR,
                                        .charaType = TalkData::TYPE_CUSTOMER,
                                        .charaId = regular->id_});
            sitting.Fill(kPages);
        }
        screens::Open(screens::RegularUp{regular->id_, regular->regularTalkId_});
    }
    if (isAny) RegularRewardManager::GetInstance().Ch_RegularBonus();
}

void TellOfDreams(Sitting& sitting) {
    while (const CustomerData* customer = sitting.Take(CustomerData::FLAG2_TELLS_DREAM, 4))
        screens::Open(screens::CustomerDream{customer->id_});
}

void TellOfVisits(Sitting& sitting) {
    screens::FirstVisit notice;
    while (CustomerData* customer = sitting.Take(CustomerData::FLAG2_TELLS_VISIT, 1)) {
        notice.visitors.push_back(
            {customer->id_, CustomerGroupManager::GetInstance().FindsFavourite(*customer)});
        sitting.Fill(notice.visitors.back().findsFavourite);
    }
    if (!notice.visitors.empty()) screens::Open(notice);
}

}  // namespace

void CustomerNews::Update() {
    if (PointOutFirstCelebrity()) return;
    constexpr int kHours = 3, kFirstHour = 2;
    const bool hasSold = PlayerData::GetInstance().flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_CLAIM);
    if (hasSold && CElapsedTime::GetHour() % kHours == kFirstHour) Tell();
}

void CustomerNews::Tell() {
    Sitting sitting;
    TellOfNewcomers(sitting);
    if (!MainScreen::Current()) return;
    TellOfFavourites(sitting);
    TellOfRegulars(sitting);
    TellOfDreams(sitting);
    TellOfVisits(sitting);
}

}  // namespace game
