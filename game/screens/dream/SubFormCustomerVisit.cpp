/*
 * Shows a customer walking in, with a jingle, and marks the customer as discovered if that hasn't
 * happened yet. The discovery is made in the constructor, so merely creating the form changes the
 * player's data.
 */
#include "game/screens/dream/SubFormCustomerVisit.h"

#include "framework/widgets/TfUtil.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"
#include "game/store/Finds.h"

namespace game {

// Picks the id at random and delegates, so a random customer is discovered in the same way.
SubFormCustomerVisitSub::SubFormCustomerVisitSub()
    : SubFormCustomerVisitSub(TfUtil::Random(Data::customerData.Size())) {}

SubFormCustomerVisitSub::SubFormCustomerVisitSub(int customerId) : customerId_(customerId) {
    customerName_ = Data::customerData[customerId].nickName_;
    PlayerData& player = PlayerData::GetInstance();
    if (!port::At(player.customer_find, customerId)) Finds::DiscoverCustomer(customerId);
}

bool SubFormCustomerVisitSub::Update() {
    constexpr int kJingleAt = 10;
    // OnClick can set frame_ back to 0, so frame 10 may come round again; sePlayed_ keeps the
    // jingle to one time.
    if (frame_ == kJingleAt && !std::exchange(sePlayed_, true))
        AppData::GetInstance().PlayJingle(SoundDefine::JingleCustomerVisit);
    return UpdateWalk();
}

bool SubFormCustomerVisitSub::OnClick(Key::ID keyId) {
    if (WalkOn(keyId)) frame_ = 0;
    SubFormCustomerVisit::OnClick(keyId);
    return false;
}

void SubFormCustomerVisitSub::OnDrawCustomer(const OnDrawData& data) {
    DrawCustomerFigure(data.g_, data.x_, data.y_, customerId_, R::Body::WALK_D, frame_, 1.5f);
}

}  // namespace game
