#pragma once

#include "base/port/Core.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"

#include <functional>

namespace tarvex {
class Graphics;
class TouchOption;
}  // namespace tarvex

namespace tarvex::framework {

class ScrollComponent;
struct WindowInfo;

/// Draws windows, which exist only while they are drawn. A window lies in the middle of the game view; what
/// lies around it is the back key, and arrows turn the pages of the form.
class Window {
  public:
    /// Draws what a row shows, in the row's colour.
    using TextRenderDelegate = std::function<void(Graphics& g, int x, int y, int width)>;

    enum Flags : int {
        Default = 0,
        HidePage = 1,  // no arrows
        HideWnd = 2,   // neither frame nor title
        HideBox = 4,
        HideAll = 7,  // layout only
        LowPage = 16,
        InvalidPageToKey = 32,   // the arrows press no keys
        InvalidTouchClose = 64,  // the surroundings are no back key
    };

    /// What a window looks like.
    struct Style {
        Text title{};                          // null: without a title bar
        int side = 0, header = 0, footer = 0;  // between the frame and the box
        int flag = Default;
        int page = 0, pagesNum = 0;  // 0: without pages
        Point offset{};
    };
    /// g may be null: layout only.
    static WindowInfo Draw(Graphics* g, int width, int height, const Style& style);
    /// With the usual margins, to which those given are added, and the usual size. A header or footer of -1
    /// is a small one.
    static WindowInfo Draw2(Graphics* g, int width, int height, const Style& style);
    static WindowInfo Draw2(Graphics* g, const Style& style);

    /// Frame and title bar; returns where the title is, empty without one.
    static Rect DrawWindow(Graphics& g, int x, int y, int width, int height, const Text& title);
    static void DrawBox(Graphics& g, int x, int y, int width, int height);
    /// With a tail toward a point outside.
    static void DrawTalk(Graphics& g, int x, int y, int width, int height);
    static void DrawTalk(Graphics& g, int x, int y, int width, int height, const Point& fukiPosition);

    /// A row that can be touched.
    struct Row {
        bool active = false;  // on a bar
        bool cursor = false;  // a hand points at it
        int touchValue = -1;  // -1: it can't be touched
        Ref<TouchOption> opt{};
        TextRenderDelegate render{};  // in place of the text
    };
    /// As wide as the text and the margins, centred on x. Return the row.
    static Rect DrawCommand(Graphics& g, const Text& text, int x, int y, int margin, const Row& row);
    static Rect DrawSelect(Graphics& g, const Text& text, int x, int y, int margin, const Row& row);
    static Rect DrawCommandBox(Graphics& g, const Text& text, int x, int y, int width, const Row& row);
    static Rect DrawSelectBox(Graphics& g, const Text& text, int x, int y, int width, const Row& row);

    // Of the pictures
    static int SelectBackColor();
    static int SelectTextColor();
    static int TextColor();
    static int CommandBackColor();
    static int CommandTextColor();
    static int BorderColor();

    /// The step of pages that the player asks of the current form.
    static int PageChange();

    // Settings of the game
    static inline int ScrollExpand = 0;  // room for a scroll bar on the right
    static inline int ScrollOffset = 0;
    static inline Point WindowOffset;
    static inline int DefaultSide = 8, DefaultHeader = 24, DefaultFooter = 21;
    static inline bool PageToKey = true;  // the arrows press the left and right key
};

/// Where the parts of a window are.
struct WindowInfo {
    struct BoxInfo {
        int Left = 0, Top = 0, Right = 0, Bottom = 0;

        constexpr int Width() const noexcept { return Right - Left; }
        constexpr int Height() const noexcept { return Bottom - Top; }
        /// The right or lower edge moves.
        constexpr void SetWidth(int width) noexcept { Right = Left + width; }
        constexpr void SetHeight(int height) noexcept { Bottom = Top + height; }
    };

    Graphics* g_ = nullptr;  // may be null
    int Left = 0, Top = 0, Right = 0, Bottom = 0;
    Point Header, Footer;  // the middle of what lies above and below the box
    Rect Title;
    Rect Area;  // for the contents
    BoxInfo Box;

    constexpr int Width() const noexcept { return Right - Left; }
    constexpr int Height() const noexcept { return Bottom - Top; }
    constexpr void SetWidth(int width) noexcept { Right = Left + width; }
    constexpr void SetHeight(int height) noexcept { Bottom = Top + height; }
    constexpr int Center() const noexcept { return Left + (Right - Left) / 2; }

    // As those of Window, in the window's context
    Rect DrawCommand(const Text& text, int x, int y, int margin, const Window::Row& row) const {
        return Window::DrawCommand(Checked(g_), text, x, y, margin, row);
    }
    Rect DrawSelect(const Text& text, int x, int y, int margin, const Window::Row& row) const {
        return Window::DrawSelect(Checked(g_), text, x, y, margin, row);
    }
    Rect DrawCommandBox(const Text& text, int x, int y, int width, const Window::Row& row) const {
        return Window::DrawCommandBox(Checked(g_), text, x, y, width, row);
    }
    Rect DrawSelectBox(const Text& text, int x, int y, int width, const Window::Row& row) const {
        return Window::DrawSelectBox(Checked(g_), text, x, y, width, row);
    }
    void DrawBox(int x, int y, int width, int height) const {
        Window::DrawBox(Checked(g_), x, y, width, height);
    }
    void DrawTalk(int x, int y, int width, int height) const {
        Window::DrawTalk(Checked(g_), x, y, width, height);
    }
    void DrawTalk(int x, int y, int width, int height, const Point& fukiPosition) const {
        Window::DrawTalk(Checked(g_), x, y, width, height, fukiPosition);
    }

    void SetTextColor(bool selected) const;
    /// In the current form.
    Ref<ScrollComponent> DrawScrollBar(int minimum, int maximum, int largeChange) const;
};

}  // namespace tarvex::framework
