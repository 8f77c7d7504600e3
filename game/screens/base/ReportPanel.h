#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/shell/GameView.h"
#include "game/state/Helpers.h"
#include "game/store/goals/MiddleWindowManager.h"

namespace game {

/// A screen as a panel of the month's report, with the uid of its window. It isn't on the stack, where a
/// form's updates are counted.
template <class Layout, int Window>
class ReportPanel : public Layout, public MiddleWindowManager::Panel {
  public:
    void UpdatePanel() override {
        Tick(this->frame_);
        this->Update();
    }
    void DrawPanel(Graphics& g) override {
        this->Draw(g);
        GameView::Cover(g, this->GetRect(Window), Canvas::KEY_SELECT);
    }
};

}  // namespace game
