/*
 * Puts the menu screens into fixed states for the gallery. Where a sample depends on the course of
 * a game, it first writes the shared singletons, then opens its screen, and last moves the
 * selection. That order lets a screen find the state in place when it opens.
 */
#include "game/player/PlayerData.h"
#include "game/screens/menu/SubFormGameMenu.h"
#include "game/screens/menu/SubFormManual.h"
#include "game/screens/menu/SubFormReview.h"
#include "game/store/business/PRManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

void DiscoverWholeMenu() {
    PlayerData& player = PlayerData::GetInstance();
    player.menu_find.assign(player.menu_find.size(), true);
    // Replaces the whole set of marks: bits 6, 7, 8 and 11 are on and the others off, whatever
    // stood there before.
    player.flg_newMark = 0b1001'1100'0000;
}

}  // namespace

SAMPLE(GameMenu) {
    DiscoverWholeMenu();
    PlayerData& player = PlayerData::GetInstance();
    player.customer_regularBonus_queue_l_ = {0, 1};
    player.flg_game.Set(PlayerData::GAME_IS_COMPETING);
    player.competition_clerkInfo_ = {5, 0, 0};
    screen.Open<SubFormGameMenuSub>();
    screen.ChooseRow(4, 2);
}

VARIANT(GameMenu, campaign) {
    DiscoverWholeMenu();
    PRManager& pr = PRManager::GetInstance();
    pr.SetCurrentPR(0);
    pr.productIds[0] = {0, 1, 2, -1};
    pr.elapsedMonth_ = 4;
    screen.Open<SubFormGameMenuSub>();
    screen.ChooseRow(4, 1);
}

VARIANT(GameMenu, tutorial) {
    screen.Open<SubFormGameMenuSub>(0);
}

SAMPLE(Manual) {
    screen.Open<SubFormManualSub>();
    screen.Keys("left");
}

SAMPLE(Review) {
    screen.Open<SubFormReviewSub>();
    game.Frames(60);
}

}  // namespace game::gallery
