#pragma once

#include "base/types/Point.h"
#include "framework/core/FormEngine.h"

namespace tarvex::framework {

/// Offers the choice of a language on the title screen.
class TfTitleFormEngine : public FormEngine {
  public:
    /// After a change of the language the game boots again instead of ending.
    bool AllowReboot = false;

    /// The English title below the picture, in languages that have no picture of their own.
    void DrawSubtitlesIfNeeded(Graphics& g, float x, float y) const;
    /// At a corner, an edge or the centre of the view, unless the language is fixed.
    void DrawLanguageButtonIfNeeded(Graphics& g, int anchor) { DrawLanguageButtonIfNeeded(g, 0, 0, anchor); }
    void DrawLanguageButtonIfNeeded(Graphics& g, float offsetX, float offsetY, int anchor);
    static Point GetLanguageButtonPlace(int viewWidth, int viewHeight, int anchor);

    void PostFinish() override;
    bool OnTouchEvent(TouchEvent& e) override;

  private:
    void OnLanguageChanged();
};

}  // namespace tarvex::framework
