/*
 * Answers two questions from the state of the running program: whether debug information may be
 * drawn, and how many frames a number of seconds takes.
 */
#include "game/shell/MainScreen.h"

#include "base/port/Config.h"
#include "framework/core/FormManager.h"
#include "game/shell/GamePad.h"

namespace game {

bool MainScreen::IsDrawDebug() {
    const GamePad* pad = GamePad::GetInstance();
    return Config::DEBUG && !Config::PTW && pad && pad->ShowDebug() && !FormManager::GetInstance().IsPause();
}

int MainScreen::FramesIn(int seconds) {
    // Until then 30 stands in, so 2 seconds make 60 frames.
    const int measured = FormManager::GetInstance().GetFps();  // 0 during the first second
    return seconds * (measured > 0 ? measured : 30);
}

}  // namespace game
