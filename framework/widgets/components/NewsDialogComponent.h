#pragma once

#include "base/graphics/text/TextLayout.h"
#include "base/port/Core.h"
#include "base/types/Size.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <optional>

namespace tarvex::framework {

/// A long text, page by page.
/// Nothing in this game uses it.
class NewsDialogComponent : public ComponentBase {
  public:
    static constexpr tarvex::Size DefaultWindowSize{180, 166};
    static constexpr int NEWS_LINES = 6;

    explicit NewsDialogComponent(tarvex::Text name);

    tarvex::Text ClassName() const override { return u"NewsDialogComponent"; }

    tarvex::Text Title = u"メッセージ";
    tarvex::Text Text = u"";  // laid out at the first draw
    bool ShowButtons = true;  // kept for the owner: the dialog has none
    int HeaderSize = 26, FooterSize = 8;
    framework::WindowInfo WindowInfo;  // of the last draw

    /// Before the first draw.
    void SetText(const tarvex::Text& text) { Text = text; }
    /// The reader went on after the last page.
    bool IsFinished() const noexcept { return finished_; }

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;

  private:
    void LayOut(int boxWidth, int lines);

    std::optional<TextLayout> textLay_;
    int page_ = 0, pagesNum_ = 1;
    bool finished_ = false;
};

}  // namespace tarvex::framework
