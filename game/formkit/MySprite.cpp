/*
 * Draws an image part or a sheet frame at a kept position, with caption and touch area, and builds
 * a gauge on top of that. Drawing registers the touch area under an id and a value, and updating
 * looks for events that carry the same pair. The pushed state found there picks the button frame
 * and the caption offset of the next drawing. An image takes precedence over a sheet. Setting an
 * image or a UV part resets the drawn size, so a different width or height has to be set
 * afterwards.
 */
#include "game/formkit/MySprite.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/formkit/MyMath.h"
#include "game/formkit/SaveOrLoad.h"
#include "game/formkit/Shape.h"

#include <cmath>

namespace MyFormEditor {

// The sheet must exist, as its bounding rectangle gives the size. Frame -1 lets the sheet run by
// itself.
MySprite::MySprite(Ref<Seb> seb, std::vector<Ref<Image>> images, bool bButton)
    : seb_(std::move(seb)), images_(std::move(images)), sebFrame_(-1), bButton_(bButton) {
    width_ = GetOriginalWidth();
    height_ = GetOriginalHeight();
    UpdateUv();
}

void MySprite::SetImage(const Ref<Image>& image) {
    image_ = image;
    // Without an image the old sizes stay, and drawing falls back to the sheet.
    if (!image_) return;
    uW_ = width_ = image_->GetWidth();
    vH_ = height_ = image_->GetHeight();
}

int MySprite::GetOriginalWidth() const {
    return image_ ? image_->GetWidth() : seb_->GetBoundingRect().Width;
}

int MySprite::GetOriginalHeight() const {
    return image_ ? image_->GetHeight() : seb_->GetBoundingRect().Height;
}

void MySprite::SetUV(int u, int v, int uW, int vH) {
    u_ = u, v_ = v;
    uW_ = width_ = uW;
    vH_ = height_ = vH;
}

void MySprite::UpdateUv() {
    if (!seb_) return;
    const tarvex::Sprite first = seb_->GetSprite(0, 0);
    // The first sprite may lie away from the sheet's origin, so the touch area is shifted with it.
    // The drawn size isn't changed.
    offsetX_ = first.TransX, offsetY_ = first.TransY;
    uW_ = first.W, vH_ = first.H;
}

void MySprite::SetText(Text text, int fontColor, int plusX, int plusY, int textLimitWidth, int plusXPushing,
                       int plusYPushing) {
    strText_ = std::move(text);
    fontColor_ = fontColor;
    textLimitWidth_ = textLimitWidth;
    plusTextPos_ = {plusX, plusY};
    // Since -1 stands for the usual offset, a pushed offset of exactly -1 can't be set.
    plusTextPosPushing_ = {plusXPushing == -1 ? plusX : plusXPushing,
                           plusYPushing == -1 ? plusY : plusYPushing};
}

void MySprite::UpdatePosCenter() {
    // Uses the size of this moment; a later change of size doesn't centre it again.
    pos_ = MyMath::GetAnchorPos(width_, height_);
}

bool MySprite::Update(std::span<const TouchEvent> touchEvents) {
    // The sheet advances even when the sprite can't be touched.
    if (seb_) seb_->Frame();
    if (touchId_ == Key::STATE_MAX) return false;
    bool clicked = false;
    for (const TouchEvent& e : touchEvents) {
        if (!e.component || e.component->id != touchId_ || e.component->value != touchValue_) continue;
        if (bButton_ && e.type == TouchEvent::TYPE_DOWN) bPushing_ = true;
        if (bButton_ && e.type == TouchEvent::TYPE_LOST) bPushing_ = false;
        // There is no early return on a click, so that a later press or loss in the same frame
        // still changes bPushing_.
        clicked = clicked || e.type == TouchEvent::TYPE_CLICK;
    }
    return clicked;
}

void MySprite::Draw(Graphics& g) {
    if (!bVisible_) return;
    if (touchId_ != Key::STATE_MAX) {
        tarvex::framework::TfGameView::AddTouch(&g, touchId_, pos_.x + offsetX_, pos_.y + offsetY_, uW_, vH_,
                                                touchValue_);
    }
    // At alpha 64 the weights are 64 and 191. The mode also covers the caption and is taken back
    // on leaving the method.
    g.PushRenderMode(Graphics::OP_ADD, alpha_, 255 - alpha_);
    const Finally pop([&] { g.PopRenderMode(); });
    if (image_) {
        g.DrawScaledImage(image_, pos_.x, pos_.y, width_, height_, u_, v_, uW_, vH_);
    } else if (seb_) {
        const int frame = !bButton_ ? sebFrame_ : bPushing_ ? buttonFramePushing_ : buttonFrame_;
        if (frame != -1) seb_->SetCurFrame(frame);
        seb_->Draw(g, pos_.x, pos_.y, images_);
    }
    if (strText_) DrawCaption(g);
}

void MySprite::DrawCaption(Graphics& g) const {
    const int width = textLimitWidth_ == -1 ? width_ : textLimitWidth_;
    const Pos plus = bPushing_ ? plusTextPosPushing_ : plusTextPos_;
    // The caption's box is centred in the UV size, not in the drawn one: with uW_ 100 and a limit
    // of 60 it starts 20 pixels in.
    const int x = pos_.x + (uW_ - width) / 2 + plus.x,
              y = pos_.y + (vH_ - g.GetFont().GetHeight()) / 2 + plus.y;
    const int anchor = bTextCenter_ ? Graphics::ANCHOR_CENTER : Graphics::ANCHOR_LEFT;
    g.SetColor(fontColor_);
    if (bTextBold_) {
        g.DrawTextBold(strText_, x, y, width, textBoldColor_, anchor);
    } else {
        g.DrawText(strText_, x, y, width, anchor);
    }
}

void MySprite::SaveOrLoad(Stream stream) {
    // This order is the stored format for both directions; moving or inserting a field makes data
    // written earlier unreadable.
    MyFormEditor::SaveOrLoad::Set(stream, offsetX_, offsetY_, u_, v_, uW_, vH_, textLimitWidth_, pos_.x,
                                  pos_.y, plusTextPosPushing_.x, plusTextPosPushing_.y, touchId_, touchValue_,
                                  strText_, fontColor_, bButton_, sebFrame_, bPushing_, buttonFrame_,
                                  buttonFramePushing_, bTextBold_, bTextCenter_, textBoldColor_, alpha_,
                                  bVisible_, width_, height_);
}

// --- Gauge -------------------------------------------------------------------------------------------------

void Gauge::SetImage(const Ref<Image>& image) {
    MySprite::SetImage(image);
    // KindNum has to be set before the image. A horizontal gauge with 2 fillings and an image of
    // 100 x 30 gets three bands of 100 x 10.
    const int bands = std::max(KindNum + 1, 1);
    if (image) SetUV(0, 0, isVertical_ ? uW_ / bands : uW_, isVertical_ ? vH_ : vH_ / bands);
}

void Gauge::SetValue(float value) {
    // When looping, 2.25 becomes 0.25, while exactly 1 stays full. Negative values are kept here
    // and drawn as empty.
    value_ = value <= 1 ? value : isLoop_ ? value - std::trunc(value) : std::isnan(value) ? 0 : 1;
}

void Gauge::Draw(Graphics& g) {
    // Draws band 0, the empty bar, and the caption, so the fillings lie over both.
    MySprite::Draw(g);
    if (!image_ || !IsVisible()) return;
    g.PushRenderMode(Graphics::OP_ADD, alpha_, 255 - alpha_);
    const Finally pop([&] { g.PopRenderMode(); });
    const int size = isVertical_ ? height_ : width_, room = size - 2 * MarginSize;
    const int fill = std::max(ToInt(value_ * room), 0);
    // The difference can't run past the bar's end. With room 96, value 0.5 and difference value
    // 0.75, fill is 48 and more is 24. A lower difference value makes it negative, and nothing is
    // drawn.
    const int more = std::min(ToInt((defferenceValue_ - value_) * room), room - fill);
    const int start = isAlignLeft_ ? MarginSize : size - 1 - fill;
    DrawFilling(g, KindId, start, fill);
    DrawFilling(g, KindIdDefference, isAlignLeft_ ? start + fill : start - more, more);
}

void Gauge::DrawFilling(Graphics& g, int band, int at, int length) const {
    if (length <= 0) return;
    // The image may be longer or shorter than the bar.
    const int room = (isVertical_ ? height_ : width_) - 2 * MarginSize;
    const int sourceRoom = (isVertical_ ? vH_ : uW_) - 2 * MarginSize;
    // Scales the length to the image: 24 of 96 pixels on a source of 48 take 12. At least one
    // source pixel is used, so a short filling still shows.
    const int cut = std::max(length * sourceRoom / std::max(room, 1), 1);
    if (isVertical_) {
        Shape::DrawImageForNineSlice(g, image_, pos_.x, pos_.y + at, width_, length, band * uW_,
                                     v_ + MarginSize, uW_, cut);
    } else {
        Shape::DrawImageForNineSlice(g, image_, pos_.x + at, pos_.y, length, height_, u_ + MarginSize,
                                     band * vH_, cut, vH_);
    }
}

}  // namespace MyFormEditor
