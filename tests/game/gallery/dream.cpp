/*
 * Shows customer visits, dreams, satisfaction and regulars. Most samples open their screen
 * directly with customer ids, while ShowCarryOver prepares the choice of regulars for a second
 * game and serves both of its samples.
 */
#include "game/player/PlayerData.h"
#include "game/screens/dream/SubFormCustomerDream.h"
#include "game/screens/dream/SubFormCustomerRegularBonus.h"
#include "game/screens/dream/SubFormCustomerSetRegular.h"
#include "game/screens/dream/SubFormCustomerVisit.h"
#include "game/screens/dream/SubFormFirstVisit.h"
#include "game/screens/dream/SubFormRegularUp.h"
#include "game/screens/dream/SubFormSatisfaction.h"
#include "game/screens/dream/SubFormTownNewCustomer.h"
#include "game/store/Finds.h"
#include "game/turn/SecondGameManager.h"
#include "tests/game/gallery/Gallery.h"
#include "tests/support/game/StoreKit.h"

namespace game::gallery {
namespace {

void ShowCarryOver(support::ScreenDriver& screen) {
    // Makes the first sixteen customers regulars before the second game's parameters are created
    // from the state.
    for (int id = 0; id < 16; ++id)
        Data::customerData[id].regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
    // Clears just this flag, so customer 1 is a regular who cannot be carried over.
    Data::customerData[1].flag_ &= ~CustomerData::FLAG_CAN_TRANSFER_SECOND_GAME;
    SecondGameManager::GetInstance().CreateSecondGameParam();
    // Written after CreateSecondGameParam, so that the call cannot overwrite the 11.
    SecondGameManager::GetInstance().carryOverBonus_[SecondGameBonusData::CUSTOMER_REGULAR_NUM] = 11;
    screen.Open<SubFormCustomerSetRegularSub>();
}

}  // namespace

// clang-format off
SAMPLE(FirstVisit) { screen.Open<SubFormFirstVisitSub>(1); game.Frames(90); }
SAMPLE(CustomerVisit) { screen.Open<SubFormCustomerVisitSub>(7); game.Frames(70); }
SAMPLE(CustomerSetRegular) { ShowCarryOver(screen); }
VARIANT(CustomerSetRegular, chosen) { ShowCarryOver(screen); screen.TapButton(Key::USER1); }
SAMPLE(Satisfaction) { PlayerData::GetInstance().customer_regularBonus_queue_l_ = {0, 1, 2}; screen.Open<SubFormSatisfactionSub>(); }
SAMPLE(CustomerRegularBonus) { screen.Open<SubFormCustomerRegularBonusSub>(); screen.TapRow(4, 1); }
SAMPLE(RegularUp) { Finds::DiscoverCustomer(2); screen.Open<SubFormRegularUpSub>(2); }
SAMPLE(TownNewCustomer) { screen.Open<SubFormTownNewCustomerSub>(std::vector{5, 6, 7}); game.Frames(20); }
// clang-format on

SAMPLE(CustomerDream) {
    const auto onSale = MapManager::GetInstance().GetSellingProductList();
    Data::customerData[0].dream_ = {0};
    // The dream uses products that are on sale. At least two are needed, and with exactly two the
    // last repeats the second.
    Data::dreamData[0].dreamProduct_ = {onSale.at(0)->id_, onSale.at(1)->id_, onSale.back()->id_};
    screen.Open<SubFormCustomerDreamSub>(0);
    game.Frames(90);
}

}  // namespace game::gallery
