#pragma once

#include "base/graphics/BalloonArea.h"
#include "base/port/Core.h"
#include "base/resources/Seb.h"

#include <functional>

namespace tarvex {

class Graphics;

/// Draws into the spaces left and right of a balloon's text, whose top is y. `frame` counts the draws.
using BalloonRender = std::function<void(Graphics& g, float y, const RectangleF& leftSpace,
                                         const RectangleF& rightSpace, int frame)>;

/// A speech balloon of one line. Its tail points at where it is drawn.
class Balloon {
  public:
    static constexpr int COLOR_BLUE = -15972869, COLOR_RED = -51144, COLOR_BLACK = -14803426;
    static constexpr int COLOR_SHADOW = -5460820;
    enum Colors : int { Blue = COLOR_BLUE, Red = COLOR_RED, Black = COLOR_BLACK, Shadow = COLOR_SHADOW };

    Balloon(tarvex::Text text, int color);
    /// All but the greatest width.
    Balloon(const Balloon& other);
    Balloon& operator=(const Balloon&) = default;

    /// As it is drawn in this language.
    tarvex::Text Text() const;
    void SetText(tarvex::Text text) { text_ = std::move(text); }

    int TextColor = 0;
    float Scale = 1;
    /// Frames 0 to 8 are the parts of the box, row by row, 9 is the tail. Without it there is no box.
    Ref<tarvex::Seb> Seb;
    int FontSize = 9;
    int WidthMax = 0;  // a wider text is drawn smaller; 0: no limit
    int Frame = 0;     // draws so far

    /// Room around the text, and what is drawn in it.
    void SetSpace(int left, int right, int top, int bottom, BalloonRender render);
    /// With pictures beside the text, which may be null.
    void SetSpace(Ref<tarvex::Seb> leftSeb, int leftFrame, Ref<tarvex::Seb> rightSeb, int rightFrame, int top,
                  int bottom, BalloonRender render);
    void SetTail(bool show) noexcept { isTail_ = show; }
    void SetShadow(bool show, int color) noexcept {
        isShadow_ = show;
        shadowColor_ = color;
    }
    /// An area that stays free, and one that the balloon stays in. In the coordinates of Draw.
    void AddMask(int x, int y, int width, int height);
    void SetClip(int x, int y, int width, int height);

    /// In an image it is only noted there, and drawn whenever the image is. On the screen, `m` takes the clip
    /// and the masks to where it is drawn.
    void Draw(Graphics& g, float x, float y, const host::gpu::Matrix& m = {});

    /// Fills an area with the first line of a frame; -1 stands for the picture's own size.
    static void DrawRepeat(Graphics& g, float x, float y, int width, int height, const tarvex::Seb& seb,
                           int frame);

  private:
    struct Side {
        Ref<tarvex::Seb> seb;  // may be null
        int frame = 0;
        int space = 0;
    };
    struct Layout;
    struct Queued;

    /// The anchor is where clip and masks have it, after `m`.
    void DrawNow(Graphics& g, float x, float y, const PointF& anchor, float scale,
                 const host::gpu::Matrix& m) const;
    void Queue(Graphics& g, float x, float y) const;
    Layout Measure(Graphics& g, const tarvex::Text& text, float scale) const;
    void DrawBox(Graphics& g, const Layout& layout) const;
    void DrawText(Graphics& g, const Layout& layout, const tarvex::Text& text) const;
    void DrawSides(Graphics& g, const Layout& layout) const;

    tarvex::Text text_;
    Side left_, right_;
    int topSpace_ = 0, bottomSpace_ = 0;
    BalloonRender render_;
    bool isTail_ = true, isShadow_ = true;
    int shadowColor_ = COLOR_SHADOW;
    BalloonArea area_;
};

}  // namespace tarvex
