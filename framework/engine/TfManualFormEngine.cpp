/*
 * Shows one page of text at a time in a window that is fitted to the text. PostInit prepares one
 * layout for all pages, TurnTo loads a page into it, and PostUpdate picks the page from the keys.
 * PreDraw measures the layout and draws either its text or, on the last page, three fixed lines
 * placed by the measures of the text that isn't shown.
 */
#include "framework/engine/TfManualFormEngine.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/text/Language.h"
#include "base/types/Color.h"
#include "framework/core/TfFormBase.h"
#include "framework/widgets/Window.h"

#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kSide = 40, kEnds = 50;  // of the window around the text
constexpr Color kTextColor(30, 30, 30);

}  // namespace

TfManualFormEngine::TfManualFormEngine(std::vector<Text> manual)
    : Width(Language::Japanese() ? 186 : 226),
      LineSpace(Language::Japanese() ? 6 : 8),
      manual_(std::move(manual)) {}

void TfManualFormEngine::PostInit() {
    const bool japanese = Language::Japanese();
    textLay_ = Make<TextLayout>(!japanese, false);
    // The margins come off the outer size: a Width of 186 leaves 146 for the text, and a Height of
    // 170 leaves 120.
    textLay_->SetSize(static_cast<float>(Width - kSide), static_cast<float>(Height - kEnds));
    textLay_->SetLineSpace(LineSpace);
    if (!japanese) textLay_->SetFontSize(10);
    textLay_->SetTextCheckSize(-1);
    textLay_->SetColor(kTextColor);
    TurnTo(page_);
}

void TfManualFormEngine::TurnTo(int page) {
    textLay_->SetText(port::At(manual_, page));
    // Flush brings the text to its end at once, so a page appears whole.
    textLay_->Flush();
    page_ = page;
}

void TfManualFormEngine::PostUpdate() {
    Canvas& canvas = Canvas::GetInstance();
    const int pages = static_cast<int>(manual_.size());
    int page = page_;
    // Turning wraps at both ends: with 3 pages, right from page 2 gives 3 % 3 = 0, and left from
    // page 0 gives 2 % 3 = 2. The count is the divisor, so the manual needs at least one page.
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT) || canvas.CheckKeyRepeat(Canvas::KEY_RIGHT))
        page = (page + 1) % pages;
    if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) page = (page + pages - 1) % pages;
    if (page != page_) TurnTo(page);
    if (TfSoftLabel::MODORU.IsPush()) Checked(Form).Pop();
}

bool TfManualFormEngine::PreDraw(Graphics& g) {
    // The window follows the size of the text as laid out, not Width and Height, so it can change
    // from page to page.
    const int width = textLay_->GetRenderingWidth(), height = textLay_->GetRenderingHeight();
    WndInfo = Window::Draw(&g, width + kSide, height + kEnds,
                           {.title = u"遊び方",
                            .side = 8,
                            .header = 8,
                            .footer = 8,
                            .page = page_,
                            .pagesNum = static_cast<int>(manual_.size())});
    const WindowInfo::BoxInfo& box = WndInfo.Box;
    const int y = box.Top + box.Height() / 2 - height / 2;
    if (IsLastPage())
        DrawAbout(g, WndInfo.Center(), y);
    else
        textLay_->Draw(g, static_cast<float>(box.Left + box.Width() / 2 - width / 2), static_cast<float>(y));
    return true;
}

void TfManualFormEngine::DrawAbout(Graphics& g, int x, int y) const {
    const int step = textLay_->GetLineStep();
    const int title = y + textLay_->GetRenderingHeight() - textLay_->GetLineHeight() - step;
    g.SetColor(kTextColor);
    const auto draw = [&](const Text& text, int top) {
        g.DrawString(text, static_cast<float>(x), static_cast<float>(top), Graphics::ANCHOR_CENTER);
    };
    draw(u"このゲームについて", y);
    draw(Config::APPLI_TITLE, title);
    draw(u"(C) TARVEX", title + step);
}

}  // namespace tarvex::framework
