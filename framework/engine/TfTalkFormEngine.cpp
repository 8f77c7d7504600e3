/*
 * Types out the pages of a talk in a window and moves on by the select key or message skipping.
 * SetText loads the pages and ShowPage puts the present one into the layout. PreUpdate finishes
 * the typing, turns the page or lets GoOn start the following talk or close the form. PreDraw
 * draws the window and advances the typing. The last speaker and the time they were shown are
 * shared by all talk windows, so that a change of speaker leaves a short gap.
 */
#include "framework/engine/TfTalkFormEngine.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/text/Language.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Clock.h"

#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kOtherSpeakerMs = 250;
constexpr int kFrameHeight = 38;  // of the window's own header and footer
constexpr int kTextWidth = 172, kTextHeight = 60;

}  // namespace

void TfTalkFormEngine::SetText(const ITalkData* data, const tarvex::Text& arguments) {
    // Only the pointer is kept, so the data must live until GoOn has asked it for the next talk.
    TalkData = data;
    SetText(Checked(data).GetChara(), data->GetText(), arguments);
}

// TalkData isn't touched here, so a talk set earlier still decides what follows these pages.
void TfTalkFormEngine::SetText(const Ref<TfDataPack>& chara, std::vector<tarvex::Text> pages,
                               const tarvex::Text& arguments) {
    textList_ = std::move(pages);
    textIndex_ = 0;
    arguments_ = arguments;
    Chara = chara;
    ShowPage();
}

void TfTalkFormEngine::ShowPage() {
    SetText(port::At(textList_, textIndex_), arguments_);
}

void TfTalkFormEngine::SetText(const tarvex::Text& text, const tarvex::Text& arguments) {
    if (!textLay_) {
        textLay_ = Make<TextLayout>(true, false);
        textLay_->SetSize(kTextWidth, kTextHeight);
        textLay_->SetSpeed(3000);
        textLay_->SetColor(ForeColor);
        textLay_->SetLineSpace(4);
    }
    // The text is translated with its arguments before it is laid out.
    textLay_->SetText(Language::LT(text, arguments));
    textLay_->SetTextCheckSize(-1);
}

bool TfTalkFormEngine::PreUpdate() {
    static const TfDataPack::Thing nobody;
    const TfDataPack::Thing& speaker = Chara ? Chara->Data : nobody;
    const std::int64_t now = host::clock::MonotonicMs();
    // The time is renewed in each update that shows the window, so the wait counts from the last
    // one. If that was at 1000, another speaker stays hidden at 1100 and appears from 1250 on; the
    // same speaker appears at once.
    show_ = speaker == lastTalkChara_ || now - lastTalkTime_ >= kOtherSpeakerMs;
    if (!show_) return false;
    lastTalkChara_ = speaker;
    lastTalkTime_ = now;

    // Also true when a single text was set without pages: keys then neither finish nor close it
    // here.
    if (textIndex_ >= static_cast<int>(textList_.size())) return true;
    Canvas& canvas = Canvas::GetInstance();
    if (!canvas.CheckKeyPulse(Canvas::KEY_SELECT) && !Canvas::IsMessageSkip()) return true;
    // The first press completes the typing, and only the next one turns the page.
    if (!textLay_->IsEnd()) {
        textLay_->Flush();
        return true;
    }
    if (++textIndex_ < static_cast<int>(textList_.size())) {
        ShowPage();
        return true;
    }
    return GoOn();
}

bool TfTalkFormEngine::GoOn() {
    if (const ITalkData* next = TalkData ? TalkData->GetNext() : nullptr) {
        // The arguments aren't handed on: the following talk starts with null ones.
        SetText(next);
        return true;
    }
    Checked(Form).Pop();
    return false;
}

bool TfTalkFormEngine::PreDraw(Graphics& g) {
    if (!show_) return false;
    WindowInfo = Window::Draw(
        &g, ToInt(Size.Width), HeaderSize + ToInt(Size.Height) + FooterSize - kFrameHeight,
        {.title = Title, .side = 8, .header = HeaderSize, .footer = FooterSize, .flag = Window::HideBox});
    const auto& box = WindowInfo.Box;
    Window::DrawTalk(g, box.Left, box.Top, box.Width(), box.Height(), Point(box.Right - 50, box.Bottom + 8));

    textLay_->Draw(g, static_cast<float>(box.Left + box.Width() / 2 - textLay_->GetRenderingWidth() / 2),
                   static_cast<float>(box.Top + box.Height() / 2 - textLay_->GetRenderingHeight() / 2));
    const Ref<Seb>& push = R::Framework::Component::Get(R::Framework::Component::PUSH);
    // The sign to go on appears once the text is typed out. The test for frames also keeps the
    // remainder from dividing by 0.
    if (const int frames = push->GetMaxFrame(); textLay_->IsEnd() && frames > 0)
        push->Draw(g, static_cast<float>(box.Right - 10), static_cast<float>(box.Bottom - 8),
                   IApplication::TotalFrames() % frames);

    NameArea = Rect(box.Left + 2, box.Bottom + 7, box.Width() - 42, g.GetFont().GetHeight());
    CharaPosition = Point(box.Right - 25, WindowInfo.Bottom - 10);
    if (Chara) {
        g.SetColor(28, 61, 25);
        DrawChara(g, static_cast<float>(CharaPosition.X), static_cast<float>(CharaPosition.Y), *Chara);
        DrawName(g, NameArea, *Chara);
    }
    // Typing advances only in a frame that was drawn, so no text is lost while the window waits
    // hidden.
    textLay_->Frame();
    TfGameView::AddTouch(TfGameView::ID_DLGCMD);
    return true;
}

void TfTalkFormEngine::DrawName(Graphics& g, const Rect& area, const TfDataPack& chara) {
    // A game can override this overload and still use the one below to draw a text of its own.
    DrawName(g, area, chara.Name());
}

void TfTalkFormEngine::DrawName(Graphics& g, const Rect& area, const tarvex::Text& text) {
    g.DrawText(text, static_cast<float>(area.X), static_cast<float>(area.Y), static_cast<float>(area.Width),
               Graphics::ANCHOR_CENTER);
}

}  // namespace tarvex::framework
