// Where the keys of each style are.

#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/text/Language.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/world/surfaces/PadKeys.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

namespace System = R::Framework::System;

/// The boot form, or the title while it lives: they show the version.
bool IsStartUp() {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<TfFormBase> form = forms ? As<TfFormBase>(forms->GetDownForm()) : nullptr;
    return form && (form->IsBootForm || (form->FormStyle == FormStyles::Title && form->IsAlive()));
}

// Missing pieces count as shown: just a current setting with Show off hides the soft keys.
bool AreSoftKeysShown() {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<TfFormBase> form = forms ? As<TfFormBase>(forms->GetTopForm()) : nullptr;
    const FormState* setting = form ? form->CurrentSetting() : nullptr;
    return !setting || setting->Show;
}

}  // namespace

/// What the keys of a style are laid out with.
struct TfGamePad::Layout {
    // Built anew by each Draw, so these flags stay the same while one style is laid out.
    TfGamePad& pad;
    Graphics& g;
    const Canvas& canvas = Canvas::GetInstance();
    const bool web = PadKeys::IsWebName(canvas.GetSoftLabelL(), true);
    const bool startUp = IsStartUp(), shown = AreSoftKeysShown();
    const bool hasThird = !canvas.GetSoftLabel(2).IsNull(), hasFourth = !canvas.GetSoftLabel(3).IsNull();
    // SOFT is 0, so as a frame it is the off picture of that set. Its width is cut to a whole
    // number.
    const float keyWidth =
        static_cast<float>(ToInt(GetBRect(System::Get(System::BUTTON), PadKeys::SOFT).Width));

    // x is the middle of the key and y its top. A null label means no key at all; an empty one
    // gives the off picture without a touch area, except for the web site's key, which stays
    // enabled.
    void Key(int id, float x, float y) const {
        const Text label = GetSoftLabel(id);
        if (!label) return;
        pad.AddTouch(g, x, y, id, ValueOf(id), Graphics::ANCHOR_CENTER, id == ID_WEB || !label.IsEmpty());
    }
    void Left(float x, float y) const { Key(web ? ID_WEB : ID_SOFT1, x, y); }
    void Right(float x, float y) const { Key(ID_SOFT2, x, y); }

    void Copyright(float x, float y, float scale) const {
        const bool japanese = Language::GetLanguageCode() == u"ja";
        TfGamePad::Draw(g, x, y, System::Get(System::COPYRIGHT), japanese ? 0 : 1, Graphics::ANCHOR_CENTER,
                        scale);
    }

  private:
    int ValueOf(int id) const noexcept {
        switch (id) {
            case ID_SOFT2:
                return Canvas::KEY_SOFT2;
            case ID_SOFT3:
                return Canvas::KEY_SOFT3;
            case ID_SOFT4:
                return Canvas::KEY_SOFT4;
            case ID_SOFTM:
                // The lone key stands for whichever of the two exists, so it has to send that
                // one's code.
                return hasThird ? Canvas::KEY_SOFT3 : Canvas::KEY_SOFT4;
            default:
                return Canvas::KEY_SOFT1;
        }
    }
};

// Collects the state in a Layout and hands it to the style's method, which draws and, through
// AddTouch, registers the touch areas. Hide does neither here.
void TfGamePad::Draw(Graphics& g, const Rect& rect) {
    const Layout layout{*this, g};
    const RectF area(rect);
    switch (Style) {
        case Styles::Plain:
            DrawPlain(layout, area);
            break;
        case Styles::Overlap:
            DrawOverlap(layout, area);
            break;
        case Styles::Tiny:
            DrawTiny(layout, area);
            break;
        case Styles::Full:
            DrawFull(layout, area);
            break;
        case Styles::Hide:
            break;
    }
}

void TfGamePad::DrawPlain(const Layout& layout, const RectF& rect) {
    Graphics& g = layout.g;
    g.PushOrigin(rect.X, rect.Y, true);
    const Finally pop([&] { g.PopOrigin(); });
    const bool mini = plainSize_ == PlainSize::Mini;
    const float face = GetBRect(System::Get(System::BUTTON), 1).Height;
    // Centres the key in the bar, but no lower than 7, or 4 with DEBUG. With a face of 30, a bar
    // of 40 gives 5 or 4, and a bar of 50 gives 7 or 4.
    const auto y =
        static_cast<float>(ToInt(std::min(rect.Height / 2 - face / 2, Config::DEBUG ? 4.0f : 7.0f)));
    const float left = layout.keyWidth / 2, right = rect.Width - layout.keyWidth / 2;
    if (hide_) {
        AddShowArea({0, g.GetOriginY() + ToInt(rect.Height) - 30, GetGameWidth(), 35},
                    TouchOption::FLAG_MIN_PRIORITY);
    }
    if (layout.shown) {
        layout.Left(left, y);
        layout.Right(right, y);
        if (layout.web) layout.Copyright(left, y + (mini ? 30 : 32), mini ? IMAGE_SCALE : 0.83f);
        if (layout.startUp) DrawVersion(g, right, y + (mini ? 30 : 32), mini ? 8 : 10);
        if (layout.hasThird && layout.hasFourth) {
            // The two middle cells of four, which leaves the outer ones to the left and right
            // keys.
            layout.Key(ID_SOFT3, GetDivisionArea(5, rect.Width - 5, 0, 1, 4).center, y);
            layout.Key(ID_SOFT4, GetDivisionArea(5, rect.Width - 5, 0, 2, 4).center, y);
        } else {
            layout.Key(ID_SOFTM, rect.Width / 2, y);
        }
    }
    // The pull key sits in the middle too, so it gives way to the third and fourth keys. With
    // DEBUG it appears just while hide_ is set.
    if ((!Config::DEBUG || hide_) && !mini && fullPadCapacity_ && GameScreen::FullPad && !layout.hasThird &&
        !layout.hasFourth) {
        AddTouch(g, rect.Width / 2, rect.Height + static_cast<float>(pullPadOffset_.Y) - 27, ID_PAD, 0,
                 Graphics::ANCHOR_CENTER);
    }
}

void TfGamePad::DrawOverlap(const Layout& layout, const RectF& rect) {
    Graphics& g = layout.g;
    const float left = rect.X + layout.keyWidth / 2 - 1, right = rect.Right() - layout.keyWidth / 2 + 1;
    // A key without a label would only cover the view.
    const bool hasLeft = !layout.canvas.GetSoftLabelL().IsEmpty();
    const bool hasRight = !layout.canvas.GetSoftLabelR().IsEmpty();
    if (layout.shown) {
        const Ref<Seb>& tabs = System::Get(System::SOFT);
        // The screen may end within a unit.
        const float edge = static_cast<float>(GetWidth()) * 100 / GetScaleRatio();
        const float bottom = static_cast<float>(GetHeight()) * 100 / GetScaleRatio();
        if (hasLeft) Draw(g, rect.X, bottom, tabs, 0, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_BOTTOM);
        if (hasRight)
            Draw(g, rect.X + edge, bottom, tabs, 1, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
        if (hasLeft) layout.Left(left, rect.Y + 10);
        if (hasRight) layout.Right(right, rect.Y + 10);
        if (layout.web && hasLeft) layout.Copyright(left, rect.Y + 2, IMAGE_SCALE);
    }
    if (layout.startUp) {
        const float top = layout.shown ? rect.Y + 10 : rect.Y;
        // Above the right key if there is one, else near the bottom. With rect.Y at 200 and the
        // keys shown, top is 210 and the version stands at 203.5.
        DrawVersion(g, right, hasRight ? top - 6.5f : rect.Bottom() - 9, 8);
    }
}

/// The keys are narrower, each about its own place.
void TfGamePad::DrawTiny(const Layout& layout, const RectF& rect) {
    Graphics& g = layout.g;
    if (layout.shown) {
        const float half = layout.keyWidth * TINY_SCALE / 2;
        g.PushMatrix(Matrix::Scale(TINY_SCALE, 1));
        const Finally pop([&] { g.PopMatrix(); });
        const auto draw = [&](float x, auto key) {
            // Each key is drawn at 0, 0 of its own local system, so the squeeze across is about
            // the key and does not move it. AddKeyArea maps the touch area to match.
            g.BeginLocalCoordination(static_cast<float>(ToInt(x)), rect.Y);
            const Finally end([&] { g.EndLocalCoordination(); });
            key();
        };
        // With a keyWidth of 60 and a scale of 0.5, half is 15: the left key stands 24 from the
        // left edge and the right one 25 from the right edge.
        draw(layout.keyWidth - half - 1 + rect.X - 20, [&] { layout.Left(0, 0); });
        draw(half + (rect.Right() - layout.keyWidth) + 20, [&] { layout.Right(0, 0); });
    }
    // The matrix is popped by now, so the version is not squeezed.
    if (layout.startUp) DrawVersion(g, rect.X + rect.Width / 2, rect.Bottom() - 9, 8);
}

void TfGamePad::DrawFull(const Layout& layout, const RectF& rect) {
    Graphics& g = layout.g;
    g.PushOrigin(rect.X, rect.Y, true);
    const Finally pop([&] { g.PopOrigin(); });
    const auto margin = static_cast<float>(GetFullPadMargin());
    DrawWatch(g, rect.Width - 22, 106);
    DrawBattery(g, rect.Width - 21, 106);
    // These are corners, not middles, since AddTouch gets the anchor 0. The margin moves them
    // across but not down.
    constexpr struct {
        int id, key;
        float x, y;
    } kArrows[] = {{ID_UP, Canvas::KEY_UP, 78.039f, 0.667f},
                   {ID_DOWN, Canvas::KEY_DOWN, 78.039f, 78.706f},
                   {ID_LEFT, Canvas::KEY_LEFT, 58.696f, 18.009f},
                   {ID_RIGHT, Canvas::KEY_RIGHT, 140.07f, 18.009f},
                   {ID_SELECT, Canvas::KEY_SELECT, 86.71f, 27.347f}};
    for (const auto& arrow : kArrows)
        AddTouch(g, margin + arrow.x, arrow.y, arrow.id, arrow.key, 0);

    const float left = layout.keyWidth / 2, right = rect.Width - layout.keyWidth / 2;
    if (layout.shown) {
        layout.Left(left, 2);
        layout.Right(right, 2);
        if (layout.web) layout.Copyright(left, 36.5f, 0.83f);
        const bool both = layout.hasThird && layout.hasFourth;
        if (both) layout.Key(ID_SOFT3, left, 37);
        layout.Key(both ? ID_SOFT4 : ID_SOFTM, right, 37);
    }
    // Outside the test of shown, so the pad can be pushed back even while the soft keys are
    // hidden.
    AddTouch(g, 0, rect.Height - 27, ID_PAD, 0, 0);
    if (layout.startUp) DrawVersion(g, right, 37, 10);
}

// Splits the span into count cells with padding between them. An index beyond the last cell is
// taken as the last.
TfGamePad::DivisionArea TfGamePad::GetDivisionArea(float left, float right, float padding, int index,
                                                   int count) {
    if (count < 2) return {left, right, left + (right - left) * 0.5f};
    const float cell = (right - left - static_cast<float>(count - 1) * padding) / static_cast<float>(count);
    const float offset = (cell + padding) * static_cast<float>(std::min(index, count - 1));
    // The 0.1 keeps a sum just short of a whole number from being cut down by one. For 5 to 235 in
    // four cells without padding, a cell is 57.5: index 1 starts at 57 + 5 = 62, ends at 115 + 5 =
    // 120 and has its centre at 91.
    const float start = static_cast<float>(ToInt(offset + 0.1f)) + left;
    const float end = static_cast<float>(ToInt(cell + offset + 0.1f)) + left;
    return {start, end, start + (end - start) * 0.5f};
}

}  // namespace tarvex::framework
