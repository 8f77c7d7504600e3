/*
 * Lays out and draws windows, speech boxes and rows anew on each call, and registers their touch
 * areas in the same pass, so what can be touched matches what was drawn last. `Window::Draw` fixes
 * the geometry first, then adds the back-key areas, and only then draws frame, box and page
 * arrows, so a call without graphics still yields a layout and its touch areas. Rows go through
 * one shared routine that takes its pictures and colours from a sheet chosen by kind. State that
 * outlasts a call lives in the current form: the page step, which drawing the arrows resets and
 * `PageChange` reads, and the scroll bar.
 */
#include "framework/widgets/Window.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/TouchOption.h"
#include "base/port/JSystem.h"
#include "base/text/Language.h"
#include "base/types/Dir.h"
#include "base/types/Matrix.h"
#include "framework/core/FormManager.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/widgets/TfUtil.h"
#include "framework/widgets/components/MessageDialogComponent.h"
#include "framework/widgets/components/ScrollComponent.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"

#include <cstdlib>

namespace tarvex::framework {
namespace {

namespace Component = R::Framework::Component;

constexpr int kCentered = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
constexpr int kAreaInset = 10;
constexpr int kSkinFontSize = 12;  // the bars are drawn for it
// Colours that callers give to rows that can't be chosen
constexpr int kDisabled = Graphics::GetColorOfRGB(128, 128, 128);
constexpr int kWarning = Graphics::GetColorOfRGB(255, 0, 0);

Ref<TfFormBase> GetForm() {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    return forms ? As<TfFormBase>(forms->GetCurrentForm()) : nullptr;
}

/// The lower right corner of a line of the sheet's first frame.
Point CornerOf(const Sprite& part) {
    return {part.TransX + part.W, part.TransY + part.H};
}

/// The upper end of a window that is to be centred on y, without leaving the screen.
int StayOnScreen(int top, int height, int gameHeight) {
    // A window that nearly fills the screen is centred and `top` is ignored: 300 high on 320 gives
    // 10. A smaller one only gets a lower limit that leaves 5 free below it: 200 high on 320
    // starts at 115 at most. A `top` above the screen isn't corrected here.
    if (height > gameHeight - 25) return gameHeight / 2 - height / 2;
    return std::min(top, gameHeight - height - 5);
}

/// A click beside or below the window is one on the back key.
void AddBackTouches(Graphics* g, const WindowInfo& window, int top, const Size& game) {
    if (Canvas::GetInstance().GetShowBackSoftKey() == -1) return;
    // The window's coordinates are already relative to the origin of g, so the lower end of the
    // game is at its height less that origin.
    const int origin = g ? g->GetOriginY() : 0;
    const int height = game.Height - origin - top;
    // Left of, right of and below the window. The excess of 500 covers clicks beyond the game's
    // own width, and the minimum priority lets other touch areas win where they overlap.
    for (const Rect& area :
         {Rect(-500, top, window.Left + 500, height),
          Rect(window.Right, top, game.Width + window.Right + 500, height),
          Rect(window.Left, window.Bottom, window.Width(), game.Height - window.Bottom - origin)})
        TfGameView::AddTouch(g, TfGameView::ID_BACK, area, 0,
                             TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
}

// The step goes back to 0 at each drawing, so `PageChange` has to be asked before the window is
// drawn again.
void DrawPageArrows(Graphics& g, const WindowInfo& window, const Ref<TfFormBase>& form, int y, bool toKey) {
    if (!form->windowPage_) form->windowPage_.emplace();
    form->windowPage_->add_ = 0;
    form->windowPage_->keyEnable_ = toKey;
    const auto draw = [&](int x, int dir) {
        // The handler holds the form weakly, so a touch area that outlives the form neither keeps
        // it alive nor calls into it.
        TfGameView::DrawPageArrow(g, static_cast<float>(x), static_cast<float>(y), dir, -1, true, kCentered,
                                  [touched = Weak<TfFormBase>(form)](TouchEvent& e) {
                                      if (const Ref<TfFormBase> owner = Lock(touched))
                                          owner->OnTouchPagePress(e);
                                  });
    };
    draw(window.Left + 18, Dir::LEFT);
    draw(window.Right - 18, Dir::RIGHT);
}

// --- Rows -----------------------------------------------------------------------------------------------

struct RowKind {
    int sheet;  // frame 1 its bar, 2 pressed, 3 the colours of texts
    int touchId;
    int plainColor, activeColor;
};
// The last two numbers are positions in the sheet's frame 3, not colours. They have to agree with
// `CommandTextColor`, `TextColor` and `SelectTextColor`, which read the same places.
constexpr RowKind kCommand{Component::WINDOW, TfGameView::ID_DLGCMD, 1, 2};
constexpr RowKind kSelection{Component::BOX, TfGameView::ID_DLGSEL, 0, 1};

void DrawBar(Graphics& g, int sheet, const Rect& row, bool pressed) {
    const Ref<Seb>& seb = Component::Get(sheet);
    // The cast keeps fractions: a row 18 high gives 1.5, not 1.
    const float scale = static_cast<float>(row.Height) / kSkinFontSize;
    // The matrix enlarges what is drawn, so the width asked for is divided first: a row 120 wide
    // and 24 high has scale 2 and asks for a bar of 60.
    const RectF drawn = seb->GetBRect(1) * scale, unscaled = row / scale;
    const Rect bar(row.X, row.Center().Y - ToInt(drawn.Height / 2), ToInt(unscaled.Width), row.Height);
    g.PushMatrix(Matrix::Scale(scale, scale));
    const Finally pop([&] { g.PopMatrix(); });
    seb->DrawHorizontalLayer(g, bar, pressed ? 2 : 1, 0);
}

/// A hand at the right end, which moves to and fro.
void DrawCursor(Graphics& g, const Rect& row) {
    // Taken from the clock, so no state is needed: 0 or 2, changing every 200 ms. At 1000 ms it is
    // 2, at 1200 ms 0.
    const int nudge = static_cast<int>(port::JSystem::CurrentTimeMillis() / 200 % 2) * 2;
    Component::Get(Component::FINGER)->Draw(g, Point(row.Right() - 1 - nudge, row.Center().Y - 3), Dir::LEFT);
}

// The height is that of the current font, so the font must be set before the call. The bar comes
// first because text and hand lie on it.
Rect DrawRow(Graphics& g, const RowKind& kind, const Text& text, int x, int y, int width,
             const Window::Row& row) {
    const Rect rect(x, y, width, g.GetFont().GetHeight());
    const bool touchable = row.touchValue != -1;
    if (row.active) {
        const TfGameView* view = TfGameView::GetInstance();
        DrawBar(g, kind.sheet, rect, touchable && view && view->CheckTouch(kind.touchId, row.touchValue));
    }
    // The colour set before the call matters only if it is one of these two; any other is replaced
    // by the row's own. Nothing is restored afterwards, so a caller has to set another colour
    // after a grey or red row, or the next row keeps it too.
    if (g.GetColor() != kDisabled && g.GetColor() != kWarning)
        g.SetColor(Component::GetColor(kind.sheet, 3, row.active ? kind.activeColor : kind.plainColor));
    // `render` wins over the text. With neither, the row still has its bar and its touch area.
    if (row.render)
        row.render(g, x, y, width);
    else if (text)
        g.DrawText(text, rect, Graphics::ANCHOR_CENTER);
    // The hand shows only on an active row, and not while the current form is inactive.
    if (row.cursor && row.active) {
        const Ref<TfFormBase> form = GetForm();
        if (!form || form->IsActive()) DrawCursor(g, rect);
    }
    if (touchable) {
        // Command rows are denied the touch light even if the caller's option asks for it, and get
        // an option of their own when none is given. Selection rows pass on what the caller gave,
        // even null.
        Ref<TouchOption> option = row.opt;
        if (kind.touchId == TfGameView::ID_DLGCMD)
            option = (option ? option : TouchOption::Create())->DenyFlag(TouchOption::FLAG_TOUCH_LIGHT);
        TfGameView::AddTouch(&g, kind.touchId, rect, row.touchValue, option);
    }
    return rect;
}

Rect DrawCenteredRow(Graphics& g, const RowKind& kind, const Text& text, int x, int y, int margin,
                     const Window::Row& row) {
    // The text sets the width even when `render` draws in its place. A text 60 wide with margin 8
    // makes a row of 76, which for x = 120 starts at 82.
    const int width = g.StringWidth(text) + 2 * margin;
    const Point corner =
        Graphics::GetAnchorPosition(x, y, width, g.GetFont().GetHeight(), Graphics::ANCHOR_CENTER);
    return DrawRow(g, kind, text, corner.X, corner.Y, width, row);
}

}  // namespace

// --- Windows --------------------------------------------------------------------------------------------

WindowInfo Window::Draw(Graphics* g, int width, int height, const Style& style) {
    const Size game = TfGameView::GameSize();
    const Ref<TfFormBase> form = GetForm();
    const Rect titleBar = Component::Get(Component::WINDOW)->GetBRect(0, 10);
    const bool paged = style.pagesNum > 1 && !(style.flag & (HidePage | HideWnd));
    // The title bar is added to the height asked for, before the window is centred, so that a
    // title takes no room from the box.
    if (style.title) height += titleBar.Height;

    WindowInfo window;
    window.g_ = g;
    // The room for the scroll bar counts when centring: 200 wide with `ScrollExpand` 10 on a game
    // 240 wide goes from 15 to 225.
    window.Left = style.offset.X + game.Width / 2 + WindowOffset.X - (width + ScrollExpand) / 2;
    window.Top = WindowOffset.Y + style.offset.Y + game.Height / 2 - height / 2;
    const TfGamePad::Styles pad = TfGamePad::CurrentStyle();
    // In portrait format with one of these pads, the window moves up by half the height of the
    // soft keys.
    if (game.Height > game.Width && (pad == TfGamePad::Styles::Overlap || pad == TfGamePad::Styles::Tiny))
        window.Top -= TfGameView::GetInstance()->GetSideSoftHeight() / 2 + 1;
    // The limit works in coordinates of the screen, so it has to come before the origin is taken
    // off. Without g neither step is done, so a layout alone can differ from the window as drawn.
    if (g) {
        const IApplication* app = IApplication::GetCurrentApp();
        if (app && g->GetScale() == app->GetScaleRatio(false))
            window.Top = StayOnScreen(window.Top, height, game.Height);
        window.Left -= g->GetOriginX();
        window.Top -= g->GetOriginY();
    }
    window.Right = window.Left + width + ScrollExpand;
    window.Bottom = window.Top + height;

    WindowInfo::BoxInfo& box = window.Box;
    // The box starts below the place of the title bar even when there is no title; for the same
    // `height` it is then lower by the bar's height. `ScrollExpand` stays outside on the right.
    box = {window.Left + style.side, window.Top + titleBar.Bottom() + style.header,
           window.Right - style.side - ScrollExpand, window.Bottom - style.footer - 3};
    const int middle = box.Left + box.Width() / 2;
    window.Header = {middle, box.Top - 16};
    window.Footer = {middle, box.Bottom + 4};
    window.Area = {box.Left + kAreaInset, box.Top + kAreaInset, box.Width() - 2 * kAreaInset,
                   box.Height() - 2 * kAreaInset};

    // A choice isn't left by accident.
    const Ref<MessageDialogComponent> message = form ? form->GetComponent<MessageDialogComponent>() : nullptr;
    const bool isChoice = message && message->Buttons.size() >= 2;
    // Registered even without g. With pages the areas beside the window begin 30 below its top;
    // otherwise they begin at the upper end of the view.
    if (!(style.flag & InvalidTouchClose) && !isChoice)
        AddBackTouches(g, window, paged ? window.Top + 30 : g ? -g->GetOriginY() : 0, game);
    if (!g) return window;

    if (!(style.flag & HideWnd)) {
        // `page` counts from 0: page 0 of 3 reads "1/3". A single page is numbered too, but gets
        // no arrows.
        const Text title = style.pagesNum > 0
                               ? Concat(Language::LT(style.title), u" ", style.page + 1, u"/", style.pagesNum)
                               : style.title;
        window.Title = DrawWindow(*g, window.Left, window.Top, window.Width(), window.Height(), title);
    }
    if (!(style.flag & HideBox)) DrawBox(*g, box.Left, box.Top, box.Width(), box.Height());
    if (paged && form && form->IsActive())
        DrawPageArrows(*g, window, form, window.Top + titleBar.Y + titleBar.Height / 2,
                       PageToKey && !(style.flag & InvalidPageToKey));
    return window;
}

// `width` and `height` are added to the usual size, so 0 and 0 give 218 by 186 before the title. A
// header of 0 becomes `DefaultHeader`, while -1 becomes 8 whatever the default is.
WindowInfo Window::Draw2(Graphics* g, int width, int height, const Style& style) {
    constexpr int kWidth = 218, kHeight = 186, kSmall = 8;
    Style full = style;
    full.side += DefaultSide;
    full.header = style.header == -1 ? kSmall : style.header + DefaultHeader;
    full.footer = style.footer == -1 ? kSmall : style.footer + DefaultFooter;
    return Draw(g, width + kWidth, height + kHeight, full);
}

WindowInfo Window::Draw2(Graphics* g, const Style& style) {
    return Draw2(g, 0, 0, style);
}

Rect Window::DrawWindow(Graphics& g, int x, int y, int width, int height, const Text& title) {
    const Ref<Seb>& seb = Component::Get(Component::WINDOW);
    seb->DrawRectLayer(g, Rect(x, y, width, height), 0, 0);
    if (!title) return Rect::Null;

    // The bar ends as far from the window's edge as in the sheet.
    const Sprite corner = seb->GetSprite(0, 8), left = seb->GetSprite(0, 9), right = seb->GetSprite(0, 11);
    // If the sheet's bar starts at 4 and ends at 92 in a frame that ends at 96, a window 200 wide
    // gets a bar of 200 + 92 - 96 - 4 = 192, which leaves 4 on both sides.
    const Rect bar(x + left.TransX, y + left.TransY,
                   width + CornerOf(right).X - CornerOf(corner).X - left.TransX, left.H);
    seb->DrawHorizontalLayer(g, bar, 0, 9);
    g.SetColor(Component::GetColor(Component::WINDOW, 3, 0));
    const int fontHeight = g.GetFont().GetHeight();
    g.DrawText(title, Rect(bar.X, bar.Center().Y - fontHeight / 2, bar.Width, fontHeight),
               Graphics::ANCHOR_CENTER);
    return bar;
}

void Window::DrawBox(Graphics& g, int x, int y, int width, int height) {
    Component::Get(Component::BOX)->DrawRectLayer(g, Rect(x, y, width, height), 0, 0);
}

void Window::DrawTalk(Graphics& g, int x, int y, int width, int height) {
    // The centre is inside the box, so no tail is drawn.
    DrawTalk(g, x, y, width, height, Point(x + width / 2, y + height / 2));
}

void Window::DrawTalk(Graphics& g, int x, int y, int width, int height, const Point& fukiPosition) {
    const Ref<Seb>& seb = Component::Get(Component::TALK);
    seb->DrawRectLayer(g, Rect(x, y, width, height), 0, 0);
    const Point& p = fukiPosition;
    const int right = x + width, bottom = y + height;
    // How far outside the point is; 0 beside the window
    const int dx = p.X < x ? p.X - x - 1 : p.X >= right ? p.X - right + 1 : 0;
    // The far edge counts as outside: with y = 10 and height 40, a point at 49 gives 0 and one at
    // 50 gives 1.
    const int dy = p.Y < y ? p.Y - y - 1 : p.Y >= bottom ? p.Y - bottom + 1 : 0;
    if (dx == 0 && dy == 0) return;
    // The tail leaves on the side where the point is farther away; when both distances are equal,
    // it is left or right.
    const bool vertical = std::abs(dx) < std::abs(dy);
    const int dir = vertical ? (dy < 0 ? Dir::UP : Dir::DOWN) : (dx < 0 ? Dir::LEFT : Dir::RIGHT);

    const Point corner = CornerOf(seb->GetSprite(0, 8));
    // The tails follow the nine parts of the frame in the order of the `Dir` values, so the sheet
    // and `Dir` must change together.
    const Sprite tail = seb->GetSprite(0, 9 + dir);
    Point position(x, y);
    // The tail follows the point but keeps its margin at both ends. With x = 0, right = 100, an
    // inset of 6 and a width of 8, the limit is 80, so the tail ends at 94. In a box too small for
    // this, the near end wins.
    if (vertical)
        position.X = TfUtil::Clamp(p.X, x, right - 2 * tail.TransX - tail.W);
    else
        position.Y = TfUtil::Clamp(p.Y, y, bottom - 2 * tail.TransY - tail.H);
    // In the sheet the lower and right tails are placed for a box of the sheet's size, so they
    // move by the difference to the actual one. The upper and left ones need no shift.
    if (dir == Dir::DOWN) position.Y = bottom - corner.Y;
    if (dir == Dir::RIGHT) position.X = right - corner.X;
    seb->Draw(g, position, 0, 9 + dir);
}

Rect Window::DrawCommand(Graphics& g, const Text& text, int x, int y, int margin, const Row& row) {
    return DrawCenteredRow(g, kCommand, text, x, y, margin, row);
}
Rect Window::DrawSelect(Graphics& g, const Text& text, int x, int y, int margin, const Row& row) {
    return DrawCenteredRow(g, kSelection, text, x, y, margin, row);
}
Rect Window::DrawCommandBox(Graphics& g, const Text& text, int x, int y, int width, const Row& row) {
    return DrawRow(g, kCommand, text, x, y, width, row);
}
Rect Window::DrawSelectBox(Graphics& g, const Text& text, int x, int y, int width, const Row& row) {
    return DrawRow(g, kSelection, text, x, y, width, row);
}

// --- Colours --------------------------------------------------------------------------------------------

int Window::SelectBackColor() {
    return Component::GetColor(Component::BOX, 1, 0);
}
int Window::SelectTextColor() {
    return Component::GetColor(Component::BOX, 3, 1);
}
int Window::TextColor() {
    return Component::GetColor(Component::BOX, 3, 0);
}
int Window::CommandBackColor() {
    return Component::GetColor(Component::WINDOW, 1, 0);
}
int Window::CommandTextColor() {
    return Component::GetColor(Component::WINDOW, 3, 2);
}
int Window::BorderColor() {
    return Component::GetColor(Component::BOX, 0, 3, true);
}

int Window::PageChange() {
    const Ref<TfFormBase> form = GetForm();
    // Also 0 as long as the form has never drawn page arrows, since the first drawing creates
    // `windowPage_`.
    return form && form->windowPage_ ? form->windowPage_->add_ : 0;
}

// --- What lies in a window ------------------------------------------------------------------------------

void WindowInfo::SetTextColor(bool selected) const {
    Checked(g_).SetColor(selected ? Window::SelectTextColor() : Window::TextColor());
}

Ref<ScrollComponent> WindowInfo::DrawScrollBar(int minimum, int maximum, int largeChange) const {
    using Scroll = ScrollComponent;
    static constexpr Text kName = u"_scroll";
    const Ref<TfFormBase> form = GetForm();
    // Found by name, so the form keeps one bar from drawing to drawing, and all windows of that
    // form that ask for a bar share it. It is made at the first call, which needs a current form.
    Ref<Scroll> bar = form->GetComponent<Scroll>(kName);
    if (!bar)
        bar = form->AddComponent(
            Make<Scroll>(kName, Scroll::Orientations::Vertical, Scroll::ScrollStyles::ScrollBar),
            DisplayModes::Manual);
    // Range and place are set at each call, so the bar follows a list or window that changes.
    bar->Minimum = minimum;
    bar->SetMaximum(maximum);
    bar->LargeChange = largeChange;
    bar->AutoSelection = false;
    // The bar's area is wider than the box, so that it reaches into the room kept by
    // `ScrollExpand`: a box of 180 with `ScrollExpand` 10 and `ScrollOffset` 0 gives 194. It stays
    // 1 inside the box above and below.
    bar->SetPosition(static_cast<float>(Box.Left), static_cast<float>(Box.Top + 1),
                     static_cast<float>(Box.Width() + 4 + Window::ScrollOffset + Window::ScrollExpand),
                     static_cast<float>(Box.Height() - 2));
    bar->Draw(Checked(g_));
    return bar;
}

}  // namespace tarvex::framework
