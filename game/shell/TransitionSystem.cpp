/*
 * Covers the view with a colour, runs a callback at half time and uncovers it again. A frame
 * counter drives everything: Update advances it, and Draw turns it into the covered share, rising
 * up to HALF_FRAMES and falling after it. With a change of scene, the closing form is replaced at
 * half time by a second one that only opens.
 */
#include "game/shell/TransitionSystem.h"

#include "base/graphics/Graphics.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfFormBase.h"
#include "game/shell/GameView.h"

#include <cmath>
#include <utility>

namespace game {
namespace {

class TransitionForm : public TfFormBase {
  public:
    static constexpr int kHalf = TransitionSystem::HALF_FRAMES;

    TransitionForm(int type, TransitionSystem::DelegateFunction func, bool changeScene, int color, int frame)
        : TfFormBase(FormStyles::Popup),
          kind_(type),
          func_(std::move(func)),
          changeScene_(changeScene),
          color_(color),
          frame_(frame) {
        untilActiveHide_ = false;
    }

    Text ClassName() const override { return u"TransitionForm"; }

    bool Update() override {
        // One step past the full cover, so what the callback changes isn't seen while the view is
        // still closing.
        if (++frame_ == kHalf + 1) HalfTime();
        if (frame_ >= 2 * kHalf) FormBase::Pop();
        return true;
    }

    bool IsArriving() const override { return true; }

    void Draw(Graphics& g) override {
        const bool closing = frame_ <= kHalf;
        const float time = static_cast<float>(closing ? frame_ : 2 * kHalf - frame_) / kHalf;
        g.SetColor(color_);
        // Eases in and out: a time of 0.25 covers 0.15625 of the way, 0.5 exactly half.
        Cover(g, time * time * (3 - 2 * time), closing);
    }

  private:
    void HalfTime() {
        // Holds a reference to this form, which the callback or Pop may take off the stack while
        // the method still runs.
        const Ref<FormBase> self = Self(this);
        // Emptied before the call, so it can't run twice.
        if (const auto func = std::exchange(func_, nullptr)) func();
        if (!changeScene_) return;
        FormBase::Pop();
        // Pushed after the callback, to lie above any screen that it opened. Starting at kHalf +
        // 1, its first Update goes to kHalf + 2 and so never reaches HalfTime.
        FormManager::GetInstance().Push(Make<TransitionForm>(kind_, nullptr, false, color_, kHalf + 1));
    }

    /// What opens again goes on in the direction in which it closed.
    void Cover(Graphics& g, float share, bool closing) const {
        const SizeF view(TfGameView::GameSize());
        const float w = view.Width, h = view.Height;
        switch (kind_) {
            case TransitionSystem::CURTAIN:
                // Rounding outwards makes the halves meet: at full share a width of 241 gives 0 to
                // 121 and 120 to 241.
                g.FillRect(0, 0, std::ceil(w / 2 * share), h);
                g.FillRectPoint(std::floor(w - w / 2 * share), 0, w, h);
                break;
            case TransitionSystem::FALL:
                g.FillRect(0, closing ? 0 : h - h * share, w, h * share);
                break;
            case TransitionSystem::CIRCLE:
                CoverAroundCircle(g, view, share);
                break;
            default: {
                // Opening starts from the corner opposite the one that closing grew from: top
                // right becomes bottom left.
                const bool fromRight = (kind_ == TransitionSystem::DIAGONAL_RIGHT) == closing;
                // Legs of w + h are just long enough for the slanted edge to reach the far corner
                // at full share.
                const float x = fromRight ? w : 0, y = closing ? 0 : h, side = (w + h) * share;
                g.FillTriangle(x, y, x + (fromRight ? -side : side), y, x, y + (closing ? side : -side));
            }
        }
    }

    static void CoverAroundCircle(Graphics& g, const SizeF& view, float share) {
        // Half the diagonal leaves even the corners clear at share 0: a view of 240 by 320 starts
        // with a radius of 200.
        const float radius = std::hypot(view.Width, view.Height) / 2 * (1 - share);
        for (float y = 0; y < view.Height; ++y) {
            const float dy = y + 0.5f - view.Height / 2;
            // Rows wholly outside the circle would give a negative root; at 0 the two sides meet
            // and fill the row.
            const float gap = std::sqrt(std::max(radius * radius - dy * dy, 0.0f));
            const float side = std::ceil(view.Width / 2 - gap);
            if (side <= 0) continue;
            g.FillRect(0, y, side, 1);
            g.FillRect(view.Width - side, y, side, 1);
        }
    }

    int kind_;
    TransitionSystem::DelegateFunction func_;
    bool changeScene_;
    int color_;
    int frame_;
};

}  // namespace

void TransitionSystem::MakeTransition(int type, DelegateFunction func, bool changeScene, int baseColor) {
    FormManager& forms = FormManager::GetInstance();
    forms.Push(forms.GetCurrentForm(),
               Make<TransitionForm>(type, std::move(func), changeScene, baseColor, 0));
}

}  // namespace game
