#pragma once

#include "base/port/Core.h"
#include "framework/core/FormEngine.h"
#include "framework/widgets/Window.h"

#include <vector>

namespace tarvex {
class TextLayout;
}

namespace tarvex::framework {

/// How the game is played, on pages that the player turns; the last one tells about the game.
/// Nothing in this game uses it.
class TfManualFormEngine : public FormEngine {
  public:
    explicit TfManualFormEngine(std::vector<Text> manual);

    bool IsLastPage() const noexcept { return page_ + 1 == static_cast<int>(manual_.size()); }

    // By the language; to be changed before the form starts
    int Width, Height = 170, LineSpace;
    WindowInfo WndInfo{};  // as it was last drawn

    void PostInit() override;
    void PostUpdate() override;
    bool PreDraw(Graphics& g) override;

  private:
    void TurnTo(int page);
    void DrawAbout(Graphics& g, int x, int y) const;

    std::vector<Text> manual_;  // the text of the last page isn't shown
    int page_ = 0;
    Ref<TextLayout> textLay_;
};

}  // namespace tarvex::framework
