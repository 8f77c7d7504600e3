#include "game/store/people/CustomerNews.h"

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/goals/RegularRewardManager.h"

namespace game {
namespace {

/// Those who have it to tell, who then no longer have.
std::vector<CustomerData*> Take(int news) {
    std::vector<CustomerData*> customers;
    for (CustomerData& customer : Data::customerData) {
        if (!customer.Check2(news)) continue;
        customer.SetFlag2(news, false);
        customers.push_back(&customer);
    }
    return customers;
}

void TellOfVisits() {
    screens::FirstVisit notice;
    for (CustomerData* customer : Take(CustomerData::FLAG2_TELLS_VISIT))
        notice.visitors.push_back(
            {customer->id_, CustomerGroupManager::GetInstance().FindsFavourite(*customer)});
    if (!notice.visitors.empty()) screens::Open(notice);
}

void TellOfRegulars() {
    const std::vector<CustomerData*> regulars = Take(CustomerData::FLAG2_TELLS_REGULAR);
    for (const CustomerData* regular : regulars) {
        if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_REGULAR_UP))
            screens::Open(screens::Talk{.talkId = TalkData::INIT_REGULAR,
                                        .charaType = TalkData::TYPE_CUSTOMER,
                                        .charaId = regular->id_});
        screens::Open(screens::RegularUp{regular->id_, regular->regularTalkId_});
    }
    if (!regulars.empty()) RegularRewardManager::GetInstance().Ch_RegularBonus();
}

}  // namespace

void CustomerNews::Update(bool isNewHour) {
    constexpr int kHours = 3, kFirstHour = 2;  // those of the town's newcomers are among them
    if (isNewHour && CElapsedTime::GetHour() % kHours == kFirstHour) isDue_ = true;
    MainScreen* main = MainScreen::Current();
    const bool isInterrupted = main && !AppData::IsTopForm(&main->Form());
    // The rest of a script comes first, such as the paper whose arrival it has told of.
    if ((isInterrupted || isDue_) && AppData::GetInstance().delayEvents_.empty()) Tell();
}

void CustomerNews::Tell() {
    isDue_ = false;
    TellOfVisits();
    for (const CustomerData* customer : Take(CustomerData::FLAG2_TELLS_DREAM))
        screens::Open(screens::CustomerDream{customer->id_});
    TellOfRegulars();
}

}  // namespace game
