/*
 * Prepares a challenger, opens the mini game screens and plays the pairing game by tapping. The
 * moves are read from the board of the open screen, so they fit whatever layout was dealt.
 * Challenger changes the shared game data in place, and OpenGame calls it before the screen is
 * made.
 */
#include "tests/support/game/MiniGameKit.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/store/map/MapManager.h"

namespace support::minigame {

using game::SubFormMiniGameSub;

game::CustomerData& Challenger(int level) {
    game::PlayerData& player = game::PlayerData::GetInstance();
    player.flg_game.Set(game::PlayerData::GAME_MINIGAME_ENABLE);
    // Assigning its own size keeps the length and sets each entry.
    player.product_find.assign(player.product_find.size(), true);
    player.item_find.assign(player.item_find.size(), true);
    game::CustomerData& customer = game::Data::customerData[0];
    customer.minigameLevel_ = level;
    customer.regular_info_ = game::CustomerData::CUSTOMER_ID_REGULAR;
    customer.flag2_ = game::CustomerData::FLAG2_FIRST_VISIT;
    return customer;
}

port::Ref<SubFormMiniGameSub> OpenGame(ScreenDriver& screen, int level) {
    return screen.Open<SubFormMiniGameSub>(Challenger(level));
}

void Start(Game& game, ScreenDriver& screen, const SubFormMiniGameSub& play) {
    screen.TapButton(game::Key::USER1);
    game.Until([&] { return !play.isPlayTimeLine_; });
}

bool PairOnce(Game& game, const SubFormMiniGameSub& play) {
    const game::PairingBoard& board = play.Board();
    const tarvex::Rect area = play.GetRect(SubFormMiniGameSub::kGameArea);
    for (int a = 0; a < std::ssize(board.Tiles()); ++a) {
        // With b below a, each pair comes up once and no tile meets itself: 4 tiles make 6 pairs.
        for (int b = 0; b < a; ++b) {
            const auto &one = port::At(board.Tiles(), a), &other = port::At(board.Tiles(), b);
            if (!one.hint_ || !other.hint_ || one.id_ != other.id_ || board.GetConnectedRoute(a, b).empty())
                continue;
            // Cell centres count from the game area, so its corner is added.
            for (const int tile : {a, b})
                game.Tap(play.CenterOf(board.CellOf(tile)) + tarvex::Point(area.X, area.Y));
            return true;
        }
    }
    return false;
}

void PlayToTheEnd(Game& game, ScreenDriver& screen, const SubFormMiniGameSub& play) {
    using Phase = SubFormMiniGameSub::Phase;
    while (play.GetPhase() != Phase::Perfect && play.GetPhase() != Phase::ResultEnd) {
        if (play.softId2_ == game::SoftLabel::NEXT) screen.PressSoft(game::SoftLabel::NEXT);
        // A frame passes whenever no pair was tapped, so the loop also moves on between phases.
        if (play.GetPhase() != Phase::Game || !PairOnce(game, play)) game.Frames();
    }
    game.Frames(35);
}

// The store needs a shelf already, for instance from NewStockedGame.
game::Building& FirstShelf() {
    return *game::MapManager::GetInstance().GetShelfList(0).at(0);
}

port::Ref<game::SubFormSlotSub> OpenSlot(ScreenDriver& screen) {
    return screen.Open<game::SubFormSlotSub>(*FirstShelf().GetMapChip());
}

}  // namespace support::minigame
