#pragma once

#include "game/formkit/Key.h"
#include "game/formkit/Rect.h"

#include <span>
#include <vector>

namespace MyFormEditor {

/// A picture that keeps its place: a part of an image or a frame of a sheet, perhaps with a caption, perhaps
/// a button.
class MySprite {
  public:
    MySprite() = default;
    explicit MySprite(const Ref<Image>& image) { MySprite::SetImage(image); }
    MySprite(Ref<Seb> seb, std::vector<Ref<Image>> images, bool bButton);
    virtual ~MySprite() = default;

    virtual void SetImage(const Ref<Image>& image);
    int GetOriginalWidth() const;
    int GetOriginalHeight() const;
    /// The part of the image, drawn in its own size.
    void SetUV(int u, int v, int uW, int vH);
    /// Takes the touch area from the sheet's first sprite.
    void UpdateUv();
    void SetSebFrame(int frame) { sebFrame_ = frame, UpdateUv(); }
    void SetSebFrameForButton(int frame, int pushing) { buttonFrame_ = frame, buttonFramePushing_ = pushing; }

    /// A pushed offset of -1 is the usual one.
    void SetText(Text text, int fontColor, int plusX = 0, int plusY = 0, int textLimitWidth = -1,
                 int plusXPushing = -1, int plusYPushing = -1);
    void SetTextBold(bool bold, int color) { bTextBold_ = bold, textBoldColor_ = color; }
    void SetTextCenter(bool center) { bTextCenter_ = center; }
    /// STATE_MAX: it can't be touched.
    void SetTouch(Key::STATE id, int value) { touchId_ = id, touchValue_ = value; }
    int GetTouchValue() const { return touchValue_; }

    virtual void SetPos(Pos pos) { pos_ = pos; }
    void UpdatePosCenter();
    void SetX(int x) { pos_.x = x; }
    void SetY(int y) { pos_.y = y; }
    int GetX() const { return pos_.x; }
    int GetY() const { return pos_.y; }
    void SetWidth(int width) { width_ = width; }
    void SetHeight(int height) { height_ = height; }
    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    void SetAlpha(int alpha) { alpha_ = alpha; }
    void SetVisible(bool visible) { bVisible_ = visible; }
    bool IsVisible() const { return bVisible_; }

    /// True when one of the frame's events clicked it.
    bool Update(std::span<const TouchEvent> touchEvents);
    virtual void Draw(Graphics& g);
    /// All but the pictures and the caption's usual offset.
    void SaveOrLoad(Stream stream);

  protected:
    Ref<Image> image_;
    Pos pos_;
    int u_ = 0, v_ = 0, uW_ = 0, vH_ = 0;
    int width_ = 0, height_ = 0;
    int alpha_ = 255;

  private:
    void DrawCaption(Graphics& g) const;

    Ref<Seb> seb_;
    std::vector<Ref<Image>> images_;
    int sebFrame_ = 0;  // -1: the sheet's own
    bool bVisible_ = true;

    Key::STATE touchId_ = Key::STATE_MAX;
    int touchValue_ = -1;
    int offsetX_ = 0, offsetY_ = 0;  // of the touch area
    bool bButton_ = false, bPushing_ = false;
    int buttonFrame_ = 0, buttonFramePushing_ = 0;

    Text strText_;
    int fontColor_ = 0, textBoldColor_ = 0, textLimitWidth_ = -1;
    Pos plusTextPos_, plusTextPosPushing_;
    bool bTextBold_ = false, bTextCenter_ = false;
};

/// A bar. Its image holds the empty bar and then KindNum fillings, as equal bands.
class Gauge : public MySprite {
  public:
    explicit Gauge(bool isVertical = false, int kindNum = 1, bool isLoop = false)
        : KindNum(kindNum), isVertical_(isVertical), isLoop_(isLoop) {}

    void SetImage(const Ref<Image>& image) override;
    /// 1 is full. A looping gauge keeps the fraction of more.
    void SetValue(float value);
    /// What lies between the value and this one is drawn in another band.
    void SetDefValue(float value) { defferenceValue_ = value; }
    void SetAlignLeft(bool left) { isAlignLeft_ = left; }
    void Draw(Graphics& g) override;

    int MarginSize = 0;  // stays free at both ends
    int KindId = 1, KindIdDefference = 1, KindNum;

  private:
    /// Of a band, `length` pixels from `at` on.
    void DrawFilling(Graphics& g, int band, int at, int length) const;

    float value_ = 0, defferenceValue_ = 0;
    bool isVertical_, isLoop_, isAlignLeft_ = true;
};

}  // namespace MyFormEditor
