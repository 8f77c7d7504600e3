#pragma once

#include "base/graphics/text/TextLayout.h"
#include "base/port/Core.h"
#include "base/types/Size.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <optional>
#include <vector>

namespace tarvex::framework {

/// A message with buttons, as large as its text needs. The owner asks DecidedIndex.
class MessageDialogComponent : public ComponentBase {
  public:
    static constexpr tarvex::Size DefaultWindowSize{217, 104};

    explicit MessageDialogComponent(tarvex::Text name);

    tarvex::Text ClassName() const override { return u"MessageDialogComponent"; }

    tarvex::Text Title = u"メッセージ";
    tarvex::Text Text = u"";  // what SetText laid out
    std::vector<tarvex::Text> Buttons;
    int SelectionIndex = 0;
    int DecidedIndex = -1;  // -1: not yet
    int HeaderSize = 8, FooterSize = 27;
    bool ShowButtons = true;           // false: only the back key closes it
    framework::WindowInfo WindowInfo;  // of the last draw

    /// Without buttons it gets one.
    void SetText(const tarvex::Text& text, std::optional<std::vector<tarvex::Text>> buttons = {},
                 int selectionIndex = 0);
    void SetButton(std::optional<std::vector<tarvex::Text>> buttons = {}, int selectionIndex = 0);

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;
    TouchValue GetTouchValue(int type, int index) override;
    bool SetTouchValue(int type, int value) override;

  private:
    void FitSize(const tarvex::Text& text);
    void DrawButtons(Graphics& g);

    std::optional<TextLayout> textLay_;
};

}  // namespace tarvex::framework
