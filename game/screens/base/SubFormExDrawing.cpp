// What a screen draws besides its elements: the window's frame and what lies over everything.
#include "game/screens/base/SubFormEx.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/port/Config.h"
#include "framework/core/FormManager.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "game/formkit/MyMath.h"
#include "game/formkit/MySprite.h"
#include "game/formkit/Shape.h"
#include "game/formkit/effects/ButtonEffect.h"
#include "game/resid/Res.h"
#include "game/screens/base/View.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"

namespace game {

int SubFormEx::GetGameWidth() {
    return GameView::GetGameWidth();
}

int SubFormEx::GetGameHeight() {
    return GameView::GetGameHeight() + 1;
}

bool SubFormEx::IsScreenTate() {
    // A square view counts as upright too.
    return GameView::GetGameHeight() >= GameView::GetGameWidth();
}

// The tighter axis decides, and the result never exceeds 100. With a usual size of 960 by 640 and
// a view of 720 by 640, the axes give 75 and 100, so the answer is 75. Multiplying by 100 first
// keeps the percentage from being lost in whole numbers.
int SubFormEx::GetWindowScale(bool isExistWindow) {
    if (!isExistWindow) return 100;
    const Size view = TfGameView::GameSize(), usual = app_().GetViewport();
    return std::min(
        {port::Divide(view.Width * 100, usual.Width), port::Divide(view.Height * 100, usual.Height), 100});
}

// Call PopMatrix only after true, since false leaves nothing to pop. Negative scales pass, as only
// their size is tested.
bool SubFormEx::PushMatrix(Graphics& g, float scaleX, float scaleY) {
    if (std::abs(scaleX) < 0.1f || std::abs(scaleY) < 0.1f) return false;
    g.PushMatrix(Matrix::Scale(scaleX, scaleY));
    return true;
}

void SubFormEx::PopMatrix(Graphics& g) {
    g.PopMatrix();
}

// The position stays in leftX_ and topY_ for later draws as well.
void SubFormEx::Draw(Graphics& g, float x, float y) {
    leftX_ = ToInt(x);
    topY_ = ToInt(y);
    Draw(g);
}

void SubFormEx::Draw(Graphics& g) {
    // Set ahead of the early return, so that a screen which isn't drawn doesn't keep a false from
    // an earlier draw.
    isTouchEnableEx_ = true;
    const bool hasBegun = IsTop() || !IsStandalone() || loopCounterEx_ != layout_.counter;
    if (!IsVisibleEx || (opensByItself_ && !hasBegun)) return;  // it waits beneath others for its turn
    g.BeginState();
    // Runs on every way out, also when a hook throws, so the next form starts with the default
    // render mode and origin.
    const Finally unwind([&] {
        g.EndState();
        g.SetRenderMode();
        g.SetOrigin(0, 0);
    });
    g.SetOrigin(0, 0);
    UpdateScreenSize();
    DrawBefore(g);
    if (elements_->Draw(g) != layout::View::Outcome::Covered) DrawOverlays(g);
}

void SubFormEx::UpdateScreenSize() {
    // The exchange stores the new size and compares the old one. drawnSize_ starts at 0 by 0, so
    // the first draw with a real size reports a change, ahead of DrawBefore.
    if (std::exchange(drawnSize_, TfGameView::GameSize()) == TfGameView::GameSize()) return;
    OnChangedScreenSize();
}

/// It stays under the next screen until that one's window is open.
bool SubFormEx::IsCovered() const {
    if (!layout_.hidesWhenCovered || !isHideWhenNotTopForm_ || !formManager_ || IsTop()) return false;
    const Ref<SubFormEx> top = As<SubFormEx>(formMan_->GetTopForm());
    const int forms = formMan_->GetFormsNum();
    // Only the form directly beneath the top one may stay visible: of three forms, index 1 can,
    // index 0 can't. It too is covered once the top window stands open, or at once with
    // IsSpeedPriority.
    return IsSpeedPriority || (top && top->isNotEffectStartOrEnd_) || forms < 2 ||
           formMan_->GetForm(forms - 2) != this;
}

// --- The window --------------------------------------------------------------------------------------------

bool SubFormEx::DrawWindow(Graphics& g, const Ref<Image>& image, const MyFormEditor::Rect& area,
                           bool stretched) {
    const bool closes = finishFrame_ >= 0;
    isNotEffectStartOrEnd_ = !closes && loopCounterEx_ > 3;
    // OPENED is raised at counter 5. A true answer moves the counter to 6 before the effect reads
    // it, so this draw already uses the later frame.
    if (!closes && loopCounterEx_ == 5 && onEvent_ && onEvent_(subFormName_, *this, EVENT_ID::OPENED))
        ++loopCounterEx_;
    EffectData effect{.frame_ = loopCounterEx_};
    if (closes)
        WindowEffectClose(effect);
    else
        WindowEffectOpen(effect);
    // The window scales about its centre: an area 200 wide at x 20 with scale 80 becomes 160 wide
    // at x 40.
    const int width = area.width * effect.scale_ / 100, height = area.height * effect.scale_ / 100;
    const int x = area.x + (area.width - width) / 2, y = area.y + (area.height - height) / 2;
    if (stretched) {
        MyFormEditor::Shape::DrawNineSlice(g, image, x, y, width, height);
    } else {
        g.DrawScaledImage(image, x, y, width, height, 0, 0, area.width, area.height);
    }
    return isNotEffectStartOrEnd_;
}

void SubFormEx::DrawCancelButton(Graphics& g, const MyFormEditor::Rect& window) const {
    const Ref<Image>& cross = Res::GetImage(Res::RESFORMEDITOR_IMG::CANCEL_BUTTON);
    const bool isLeft = defaultSoftId1_ == SoftLabel::MODORU;
    // The cross appears only if one of the default soft keys is MODORU, and the left one wins if
    // both are.
    if (!cross || loopCounterEx_ < 5 || (!isLeft && defaultSoftId2_ != SoftLabel::MODORU)) return;
    const MyFormEditor::Rect area{window.x + window.width - cross->GetWidth() - 2, window.y + 2,
                                  cross->GetWidth(), cross->GetHeight()};
    if (buttonEffect_) g.SetRenderMode(Graphics::OP_ADD, buttonEffect_->alpha_);
    g.DrawImage(cross, area.x, area.y);
    g.SetRenderMode();
    // A touch presses that same soft key, over an area larger than the picture.
    Key::AddTouch(g, area.Grown(5, 15, 15, 15), isLeft ? Key::SOFT1 : Key::SOFT2, Key::KEYCLICK,
                  TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
}

// --- Over everything ---------------------------------------------------------------------------------------

void SubFormEx::DrawOverlays(Graphics& g) {
    if (isSubForm_) {
        DrawAfter(g);
        SubForm::Draw(g);
        if (finishFrame_ == -1) touchEffectManager_.Draw(g);
    }
    // The button effects are one shared instance, so only the front screen draws them. A hosted
    // screen counts as front while its host is on top.
    if (IsFront()) {
        if (finishFrame_ == -1) MyFormEditor::ButtonEffectManager::GetInstance().Draw(g);
        if (Config::DEBUG) DrawDebugAids(g);
        keyFocus_.Draw(g);
    }
    // Drawn last, so that the fade also darkens the focus and the debug aids.
    if (isSubForm_) DrawVeil(g);
}

void SubFormEx::DrawVeil(Graphics& g) const {
    using MyFormEditor::MyMath::GetPosByCos;
    int alpha = 0;
    if (GetState() == STATE::FADE_IN)
        alpha = GetPosByCos(START_SCREEN_EFFECT_FRAME, subFormState_.counter_, 255, 0);
    if (GetState() == STATE::FADE_OUT)
        alpha = GetPosByCos(FINISH_SCREEN_EFFECT_FRAME, subFormState_.counter_, 0, 255);
    // GetGameHeight already has its extra pixel, so only the width needs one here. While the
    // screen stays or hides, alpha is 0 and nothing is drawn.
    if (alpha > 0) g.FillRect(0, 0, GetGameWidth() + 1, GetGameHeight(), Color(0, 0, 0, alpha));
}

void SubFormEx::ShowDebugButton(const Text& subFormName, bool bShowButtons) {
    if (!Config::DEBUG) return;
    // ClassName and the onEvent_ calls report this name from now on.
    subFormName_ = subFormName;
    debug_ = bShowButtons;
}

void SubFormEx::DrawDebugAids(Graphics& g) {
    if (pad_ && pad_->ShowDebug() && !Config::PTW && !formMan_->IsCapturing()) {
        g.SetColor(Graphics::WHITE);
        g.DrawStringBold(subFormName_, 120, GameView::GetGameHeight() - 64, Graphics::BLACK,
                         Graphics::ANCHOR_CENTER);
        LastOpenedSubFormNameForDebug = subFormName_;
    }
    if (!debug_) return;
    for (const bool right : {false, true}) {
        MyFormEditor::MySprite arrow(Res::GetImage(Res::RESFORMEDITOR_IMG::ARW_BASE));
        // The picture holds both arrows side by side. If it is 80 wide, each is 40, and they span
        // 100 to 60 left of the centre and 60 to 100 right of it.
        const int width = arrow.GetWidth() / 2;
        arrow.SetUV(right ? width : 0, 0, width, arrow.GetHeight());
        arrow.SetPos({GetGameWidth() / 2 + (right ? 60 : -60 - width), GameView::GetGameHeight() - 80});
        arrow.SetTouch(Key::KEYCLICK, right ? Key::USER1 : Key::USER2);
        arrow.Draw(g);
    }
}

}  // namespace game
