/*
 * Shows the minigame and the slot screen at chosen moments, reached through button taps or, for
 * the shuffle, by a jump in the timeline. OpenGame hands back the opened form, and the variants
 * that play on pass it to Start before any pair is played.
 */
#include "tests/game/gallery/Gallery.h"
#include "tests/support/game/MiniGameKit.h"

namespace game::gallery {

using support::minigame::OpenGame, support::minigame::OpenSlot, support::minigame::PairOnce,
    support::minigame::PlayToTheEnd, support::minigame::Start;

SAMPLE(MiniGame) {
    OpenGame(screen, 1);
}

VARIANT(MiniGame, finger) {
    OpenGame(screen, 1);
    screen.TapButton(Key::_9);
    game.Frames(20);
}

VARIANT(MiniGame, route) {
    OpenGame(screen, 1);
    screen.TapButton(Key::_9);
    screen.TapButton(Key::_9);
}

VARIANT(MiniGame, start) {
    OpenGame(screen, 1);
    screen.TapButton(Key::USER1);
}

VARIANT(MiniGame, board) {
    const auto play = OpenGame(screen, 3);
    Start(game, screen, *play);
    for (int pair = 0; pair < 3; ++pair)
        PairOnce(game, *play);
    screen.TapButton(Key::USER2);
}

VARIANT(MiniGame, shuffle) {
    OpenGame(screen, 1)->GotoTimeLineFrame(SubFormMiniGame::ShuffleEnd);
}

VARIANT(MiniGame, curtain) {
    const auto play = OpenGame(screen, 1);
    Start(game, screen, *play);
    // Stops once the timeline stands at 80; the limit of 1000 keeps the wait finite if that frame
    // doesn't come.
    game.Until([&] { return play->currentTimeLineFrameId_ == 80; }, 1000);
}

VARIANT(MiniGame, perfect) {
    const auto play = OpenGame(screen, 2);
    Start(game, screen, *play);
    PlayToTheEnd(game, screen, *play);
}

SAMPLE(Slot) {
    OpenSlot(screen);
}

VARIANT(Slot, stopped) {
    OpenSlot(screen);
    screen.TapButton(Key::USER1);
    game.Frames(50);
}

}  // namespace game::gallery
