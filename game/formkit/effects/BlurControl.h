#pragma once

#include <functional>
#include <optional>

namespace MyFormEditor {

/// Blurs the picture behind the screens, once somebody who owns that picture offers it.
class BlurControl {
  public:
    /// Switches the blur of the picture on and off, as Offscreen::SetBlur does.
    using Effect = std::function<void(bool on)>;
    /// Starts over; an empty effect takes the picture away.
    static void SetOffscreen(Effect effect);
    /// Null without a picture.
    static BlurControl* GetInstance();
    static void ResetInstance();

    /// Each frame of a screen that wants the blur.
    void UpdateMainBlur();
    void FinishMainBlur();
    /// Takes up one more frame of the picture.
    void ForceBlur();
    void SetEnableBlur(bool isEnable);
    /// The picture must still be drawn for the blur to take it up.
    bool CheckMainBlurDraw() const { return blurFrame_ >= 0 && blurFrame_ < kLastFrame; }
    /// Since it was last asked.
    bool IsChangedScreenSize();
    /// -1: no blur is under way.
    int BlurFrame() const { return blurFrame_; }

    bool IsStopBlurOnCounterMax = false;

  private:
    static constexpr int kLastFrame = 3;

    void Switch(bool on);

    int screenWidth_ = 0, blurFrame_ = -1;
    bool isOn_ = false, isShowingBlur_ = false, isEnableBlur_ = true;
};

}  // namespace MyFormEditor
