/*
 * Shows a long text as pages of a fixed number of lines, by moving one tall layout up a page at a
 * time. The first OnDraw makes the layout and counts the pages, because the width comes from the
 * window; until then OnUpdate takes no keys. Left and right go around the pages, while select goes
 * forward and finishes after the last.
 */
#include "framework/widgets/components/NewsDialogComponent.h"

#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/text/Language.h"
#include "base/types/Color.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kLineSpace = 6;
constexpr int kFrameHeight = 34;  // of the usual header and footer

bool IsThai() {
    return Language::GetLanguageCode() == u"th";
}

}  // namespace

NewsDialogComponent::NewsDialogComponent(tarvex::Text name) : ComponentBase(std::move(name)) {
    SetSize(DefaultWindowSize);
    ForeColor = Color(37, 35, 54);
    DefaultLayer = -1;
    KeyInputMode = KeyInputModes::Modeless;
}

void NewsDialogComponent::LayOut(int boxWidth, int lines) {
    TextLayout& layout = textLay_.emplace(false, false);
    const int lineHeight = layout.GetLineHeight();
    // The last line has no space below it: six lines of height 12 need 12 + 5 * 18 = 102.
    const int height = lineHeight + (lines - 1) * (lineHeight + kLineSpace) + (IsThai() ? 2 : 0);
    layout.SetSize(static_cast<float>(boxWidth - 18), static_cast<float>(height));
    layout.SetColor(ForeColor);
    layout.SetLineSpace(kLineSpace);
    layout.SetText(Text);
    layout.Flush();
    page_ = 0;
    const int step = std::max(layout.GetLineStep(), 1);
    // Both divisions serve to count whole lines and then round up to pages. A height of 228 with a
    // step of 18 gives 234 / 18 = 13 lines, and (13 + 5) / 6 = 3 pages. Even an empty text has one
    // page, which keeps the remainders in OnUpdate valid.
    pagesNum_ = std::max(((layout.GetHeight() + kLineSpace) / step + lines - 1) / lines, 1);
}

void NewsDialogComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    const int lines = IsThai() ? NEWS_LINES + 1 : NEWS_LINES;
    const int windowWidth = ToInt(width),
              windowHeight = ToInt(height) + HeaderSize + FooterSize - kFrameHeight;
    Window::Style style{.title = Title,
                        .side = 8,
                        .header = HeaderSize,
                        .footer = FooterSize,
                        .offset = Point(ToInt(x), ToInt(y))};
    // A hidden window of the same style gives the box width. This must come before the visible
    // one, which shows the number of pages.
    if (!textLay_) {
        Window::Style hidden = style;
        hidden.flag = Window::HideAll | Window::InvalidTouchClose;
        LayOut(Window::Draw(&g, windowWidth, windowHeight, hidden).Box.Width(), lines);
    }
    style.page = page_;
    style.pagesNum = pagesNum_;
    WindowInfo = Window::Draw(&g, windowWidth, windowHeight, style);

    const framework::WindowInfo::BoxInfo& box = WindowInfo.Box;
    const int step = textLay_->GetLineStep();
    // What the lines leave of the box, half of it above them. A box of 120 with a font height of
    // 12, a step of 18 and six lines leaves 18, so the text starts 9 down.
    const int free = box.Height() - textLay_->GetFont().GetHeight() - step * (lines - 1);
    textLay_->Draw(g, static_cast<float>(box.Left + 9), static_cast<float>(box.Top + free / 2),
                   lines * page_ * step);
    TfGameView::AddTouch(TfGameView::ID_DLGCMD, TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
}

void NewsDialogComponent::OnUpdate() {
    if (!textLay_) return;
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) page_ = (page_ + pagesNum_ - 1) % pagesNum_;
    if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) page_ = (page_ + 1) % pagesNum_;
    // The page advances only on a press, since && skips the increment otherwise.
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT) && ++page_ >= pagesNum_) finished_ = true;
}

}  // namespace tarvex::framework
