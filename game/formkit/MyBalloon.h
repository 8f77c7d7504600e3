#pragma once

#include "base/graphics/BalloonArea.h"
#include "base/types/Color.h"
#include "game/formkit/MyTextLayout.h"

#include <functional>
#include <optional>

namespace MyFormEditor {

/// A speech balloon that fits its text and points at a place. It may type its text.
class MyBalloon {
  public:
    static constexpr int COLOR_BLUE = Color(12, 69, 251), COLOR_RED = Color(255, 56, 56);
    static constexpr int COLOR_BLACK = Color(30, 30, 30), COLOR_SHADOW = Color(172, 172, 172);
    static constexpr int WAIT_FRAME = 2;  // for each character

    /// Draws into the room beside the text. The frame counts the balloon's draws.
    using BalloonRender = std::function<void(Graphics& g, float y, const tarvex::RectangleF& left,
                                             const tarvex::RectangleF& right, int frame)>;
    struct Margins {
        int left, right, top, bottom;
    };

    explicit MyBalloon(const Text& text = u"", int color = COLOR_BLUE);
    void Init(const Text& text, int color) { *this = MyBalloon(text, color); }
    /// From now on the text is laid out in a box of that size.
    void Init(int width, int height, int size);

    /// As it is shown.
    const Text& GetText() const { return text_; }
    /// It is translated. Another text is typed anew.
    void SetText(const Text& source);

    // Typing
    void Update();
    void Flush() { frameCounter_ = LastFrame(); }
    void ResetFrameCounter() { frameCounter_ = 0; }
    bool IsFinishedOneByOne() const { return frameCounter_ >= LastFrame(); }
    Text GetShownText() const;

    void SetTail(bool show) { isTail_ = show; }
    void SetShadow(bool show, int color) { isShadow_ = show, shadowColor_ = color; }
    /// It stays within the clip and out of the masks, or isn't drawn. In drawing coordinates.
    void SetClip(float x, float y, float width, float height) { Area().SetClip(x, y, width, height); }
    void AddMask(float x, float y, float width, float height) { Area().AddMask(x, y, width, height); }
    /// Room inside the frame: empty, or as wide as the pictures that stand there.
    void SetSpace(int left, int right, int top, int bottom, BalloonRender render = nullptr);
    void SetSpace(Ref<tarvex::Seb> leftSeb, int leftFrame, Ref<tarvex::Seb> rightSeb, int rightFrame, int top,
                  int bottom, BalloonRender render = nullptr);

    /// The anchor says where (x, y) lies: 66, bottom and centre, puts the balloon above it. The matrix is for
    /// clip and masks.
    void Draw(Graphics& g, float x, float y, int anchor, const Margins& margins = {},
              const host::gpu::Matrix& matrix = {});
    /// Tiles the first layer of a frame; a size of -1 is its own.
    static void DrawRepeat(Graphics& g, float x, float y, int width, int height, const tarvex::Seb& seb,
                           int frame);

    int TextColor = COLOR_BLUE;
    int FontSize = 9;
    int WidthMax = 0;  // above 0: the font shrinks to it
    float Scale = 1;
    bool IsDispOneByOne = false;
    bool IsKeptOnScreen = false;  // a long one moves aside, as far as its tail allows
    int Frame = 0;
    Ref<tarvex::Seb> Seb;  // gives the size of the corners; null: neither frame nor tail

  private:
    struct Caps {
        int left = 0, right = 0, height = 0;
    };
    struct Picture {
        Ref<tarvex::Seb> seb;
        int frame = 0;

        int Width() const;
        void Draw(Graphics& g, float x, float y) const;
    };
    /// What was found out for this text in this font size.
    struct Measure {
        int requestedSize = 0, widthMax = 0;
        int fontSize = 0, width = 0;
    };

    int LastFrame() const { return WAIT_FRAME * text_.Length(); }
    tarvex::BalloonArea& Area() { return area_ ? *area_ : area_.emplace(); }
    const Measure& GetMeasure(const Graphics& g);
    Caps GetCaps() const;
    tarvex::RectF Place(float x, float y, int anchor, int width, int height, const Caps& caps) const;
    void DrawFrame(Graphics& g, const tarvex::RectF& frame, float x, float y, int anchor,
                   const Margins& margins) const;
    void DrawPlainText(Graphics& g, const Text& text, float x, float y) const;
    void DrawSpaces(Graphics& g, const tarvex::RectF& frame, const Caps& caps) const;

    Text source_, text_;
    int addLineNum_ = 0, frameCounter_ = 0;
    Measure measure_;
    std::optional<MyTextLayout> textLayout_;
    Text laidOut_;  // in it
    bool isTail_ = true, isShadow_ = true;
    int shadowColor_ = COLOR_SHADOW;
    Margins space_{};
    Picture leftPicture_, rightPicture_;
    BalloonRender render_;
    std::optional<tarvex::BalloonArea> area_;
};

}  // namespace MyFormEditor
