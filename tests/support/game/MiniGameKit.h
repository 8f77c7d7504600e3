// Plays the mini games by touch.
#pragma once

#include "game/screens/minigame/SubFormMiniGame.h"
#include "game/screens/minigame/SubFormSlot.h"
#include "tests/support/game/ScreenDriver.h"

namespace support::minigame {

/// Makes the first customer a regular who offers that level, from 1, and finds all products and items.
game::CustomerData& Challenger(int level);
port::Ref<game::SubFormMiniGameSub> OpenGame(ScreenDriver& screen, int level);
/// Until the clock runs.
void Start(Game& game, ScreenDriver& screen, const game::SubFormMiniGameSub& play);
/// False when no pair can be made.
bool PairOnce(Game& game, const game::SubFormMiniGameSub& play);
/// Until the result stands.
void PlayToTheEnd(Game& game, ScreenDriver& screen, const game::SubFormMiniGameSub& play);

game::Building& FirstShelf();
port::Ref<game::SubFormSlotSub> OpenSlot(ScreenDriver& screen);

}  // namespace support::minigame
