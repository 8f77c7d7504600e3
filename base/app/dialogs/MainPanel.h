#pragma once

#include "base/input/FepPanel.h"
#include "base/port/Core.h"

#include <array>
#include <functional>
#include <optional>
#include <vector>

namespace tarvex {

class Canvas;

/// Asks for a name: what is too long, empty or forbidden is explained, and the player tries again. A changed
/// name comes back with a mark at its end, U+0008.
class MainPanel : public FepPanel {
  public:
    /// The name; null when the player went back.
    using OnFinishMethod = std::function<void(const Text&)>;

    MainPanel() = default;
    /// A null item name is 名前. The input modes are those of TextBox.
    MainPanel(const Text& label, const Text& defaultText, int maxLength, int inputMode,
              const Text& itemName) {
        Init(label, defaultText, maxLength, inputMode, itemName);
    }
    void Init(const Text& label, const Text& defaultText, int maxLength, int inputMode, const Text& itemName);

    /// Waits for the answer, where the platform shows the panel.
    virtual Text Show(Canvas& canvas);
    virtual void Show(Canvas& canvas, OnFinishMethod onFinishMethod);
    void ReStart() { Start(); }

    /// In pixels, in the usual font.
    static int GetStringWidth(const Text& str);
    void SetProhibition(std::vector<char16_t> words) { prohibition_ = std::move(words); }
    void SetItemName(Text name) { itemName_ = std::move(name); }
    void SetEndMark(bool enable) noexcept { endMark_ = enable; }
    void SetTrim(bool enable) noexcept { trim_ = enable; }

    void ComponentAction(const Ref<Component>& c, int type, int param) override;

  private:
    void Confirm();
    /// Why the text is refused, or null.
    Text Check(const Text& s) const;
    void End(Text result);

    Ref<Label> lbl1;
    Ref<TextBox> txtBox;
    Ref<Button> btn, btn2;
    int maxLength_ = 0;  // half-width cells, in Japanese
    int maxWidth_ = 0;   // pixels, in other languages
    std::vector<char16_t> prohibition_{u'/', u'|', u'<', u'>'};
    Text itemName_;
    bool endMark_ = true, trim_ = false;
    int inputMode_ = TextBox::KANA;
    bool end_ = false, blocking_ = false;
    Text result_, defaultText_, originalText_;
    std::optional<std::array<Text, 4>> bkSoftLabels_;
    OnFinishMethod onFinishMethod_;
};

}  // namespace tarvex
