/*
 * Counts a few frames during which a blur, switched through a callback, takes up the picture. The
 * callback and the one BlurControl are shared; SetOffscreen must store a callback before
 * GetInstance gives anything but null.
 */
#include "game/formkit/effects/BlurControl.h"

#include "framework/world/surfaces/TfGameView.h"

namespace MyFormEditor {
namespace {

BlurControl::Effect blurEffect;
BlurControl blurControl;

}  // namespace

void BlurControl::SetOffscreen(Effect effect) {
    blurEffect = std::move(effect);
    ResetInstance();
}

BlurControl* BlurControl::GetInstance() {
    return blurEffect ? &blurControl : nullptr;
}

void BlurControl::ResetInstance() {
    // Settings such as isEnableBlur_ and IsStopBlurOnCounterMax return to their defaults too.
    blurControl = {};
    blurControl.Switch(false);
}

void BlurControl::Switch(bool on) {
    isOn_ = on;
    if (blurEffect) blurEffect(on);
}

void BlurControl::UpdateMainBlur() {
    // While the blur is on, the width isn't asked for, so a change in that time is noticed only
    // after it is off.
    if (!isOn_ && IsChangedScreenSize()) blurFrame_ = -1;
    if (blurFrame_ == -1) {
        blurFrame_ = 0;
        isShowingBlur_ = true;
        Switch(isEnableBlur_);
    }
    if (blurFrame_ < kLastFrame) {
        ++blurFrame_;
    } else if (IsStopBlurOnCounterMax) {
        Switch(false);
    }
}

void BlurControl::FinishMainBlur() {
    Switch(false);
    blurFrame_ = -1;
    isShowingBlur_ = false;
}

void BlurControl::ForceBlur() {
    if (!isShowingBlur_) return;
    Switch(isEnableBlur_);
    // One short of the end: CheckMainBlurDraw holds until the next UpdateMainBlur counts to 3.
    blurFrame_ = kLastFrame - 1;
}

void BlurControl::SetEnableBlur(bool isEnable) {
    isEnableBlur_ = isEnable;
    Switch(isEnable && isShowingBlur_);
}

bool BlurControl::IsChangedScreenSize() {
    const int width = tarvex::framework::TfGameView::GameSize().Width;
    return std::exchange(screenWidth_, width) != width;
}

}  // namespace MyFormEditor
