#pragma once

#include "base/graphics/RenderContents.h"
#include "base/graphics/text/TextContents.h"
#include "base/input/Keys.h"
#include "base/port/Core.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <functional>
#include <optional>

namespace tarvex::framework {

/// What both image buttons share: a picture with a label that shrinks and lights up under a finger.
/// Nothing in this game uses it.
class ImageButton : public ComponentBase {
  public:
    /// True: the press is done with, and the button doesn't count as pressed.
    using PressedDelegate = std::function<bool(ImageButton& button)>;

    float Scale() const noexcept { return scale_; }
    void SetScale(float scale);
    const std::optional<RenderContents>& Image() const noexcept { return image_; }
    void SetImage(std::optional<RenderContents> image);
    /// While it is pushed; none: the same.
    const std::optional<RenderContents>& PushingImage() const noexcept { return pushingImage_; }
    void SetPushingImage(std::optional<RenderContents> image) { pushingImage_ = std::move(image); }
    /// To that of the picture.
    void UpdateSize();
    TextContents Text;
    TextContents PushingText;  // kept for the owner: the label is always Text

    PressedDelegate OnPressed;
    bool IsPressed = false;  // until someone takes notice
    bool IsPushing = false;  // a finger is on it

  protected:
    /// The effects that it has
    struct Looks {
        bool shrink, light, diffusion;
    };

    ImageButton(tarvex::Text name, RenderContents image, float scale, PressedDelegate press);

    virtual Looks GetLooks() const = 0;
    void OnPreDraw(Graphics& g, SurfaceBase* surface) override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    /// Sets IsPressed and leaves the effect behind, whose centre moves by the origin.
    void NotePress(const PointF& origin);

    /// The pushed flag of a drawn button, which is cleared.
    template <class T>
    static bool TakePressed(const tarvex::Text& name) {
        const Ref<T> button = FindDrawn<T>(name);
        return button && std::exchange(button->IsPressed, false);
    }

  private:
    static constexpr std::int64_t LENGTH = 300;  // ms until it is smallest

    float scale_;
    std::optional<RenderContents> image_, pushingImage_;
    StepClock clock_;
    std::int64_t touchTime_ = 0;
};

/// How a button is made that is only drawn.
struct ButtonOptions {
    int pushingFrame = -1;  // -1: the same
    TextContents label{};
    float scale = 1;
    int flag = 0;
    int anchor = 0;
    int key = Keys::None;
    int shortcutKey = Keys::None;
    bool enable = true;  // this and the anchor may change from draw to draw
    ImageButton::PressedDelegate onPress{};
};

/// A button that is pressed by touches and perhaps by a key.
class ButtonComponent : public ImageButton {
  public:
    enum Flags : int { NotPushingShrink = 1, NotPushingLight = 2, NotPressedDiffusion = 4 };

    explicit ButtonComponent(tarvex::Text name, RenderContents image, float scale = 1, int flag = 0,
                             PressedDelegate press = nullptr, int key = Keys::None,
                             int shortcutKey = Keys::None);

    tarvex::Text ClassName() const override { return u"ButtonComponent"; }

    int Flag;
    int Key;          // that it presses; None: none
    int ShortcutKey;  // that presses it; None: none
    bool PressEnable = true;
    /// Sees the events of its area first; false ends them.
    std::function<bool(TouchEvent&)> OnTouch;

    void Press();

    static Ref<ButtonComponent> Draw(Graphics& g, const tarvex::Text& name, float x, float y,
                                     const Ref<Seb>& seb, int frame, const ButtonOptions& options = {});
    static Ref<ButtonComponent> Draw(Graphics& g, const tarvex::Text& name, float x, float y,
                                     const RenderContents& image,
                                     const std::optional<RenderContents>& pushingImage,
                                     const ButtonOptions& options = {});
    /// Once for each press of a drawn button.
    static bool CheckPressed(const tarvex::Text& name) { return TakePressed<ButtonComponent>(name); }
    using UIComponent::Draw;

  protected:
    Looks GetLooks() const override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;
    bool OnTouchEvent(TouchEvent& e) override;

  private:
    PointF origin_;  // of the last draw
};

/// A button that the SELECT key presses; a touch clicks that key.
class BackButtonComponent : public ImageButton {
  public:
    enum Flags : int { NotPushingShrink = 1, NotPressedDiffusion = 2 };

    explicit BackButtonComponent(tarvex::Text name, RenderContents image, float scale = 1, int flag = 0,
                                 PressedDelegate press = nullptr);

    tarvex::Text ClassName() const override { return u"BackButtonComponent"; }

    int Flag;

    static void Draw(Graphics& g, const tarvex::Text& name, float x, float y, const Ref<Seb>& seb, int frame,
                     int pushingFrame = -1, const TextContents& label = {}, float scale = 1, int flag = 0);
    static bool CheckPressed(const tarvex::Text& name) { return TakePressed<BackButtonComponent>(name); }
    using UIComponent::Draw;

  protected:
    Looks GetLooks() const override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;
};

}  // namespace tarvex::framework
